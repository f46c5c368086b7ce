#include "client/app/applocale.h"

#include <algorithm>
#include <iterator>

static constexpr std::pair<std::string_view, std::string_view> c_languages[] = {
    {"af", "afrikaans"},     {"ar", "arabic"},    {"eu", "basque"},    {"be", "belarusian"},    {"bg", "bulgarian"},
    {"ca", "catalan"},       {"zh", "chinese"},   {"cs", "czech"},     {"da", "danish"},        {"nl", "dutch"},
    {"en", "english"},       {"et", "estonian"},  {"fo", "faroese"},   {"fi", "finnish"},       {"fr", "french"},
    {"de", "german"},        {"el", "greek"},     {"he", "hebrew"},    {"hu", "hungarian"},     {"is", "icelandic"},
    {"id", "indonesian"},    {"it", "italian"},   {"ja", "japanese"},  {"ko", "korean"},        {"lv", "latvian"},
    {"lt", "lithuanian"},    {"no", "norwegian"}, {"nb", "norwegian"}, {"nn", "norwegian"},     {"pl", "polish"},
    {"pt", "portuguese"},    {"ro", "romanian"},  {"ru", "russian"},   {"sr", "serbocroatian"}, {"hr", "serbocroatian"},
    {"bs", "serbocroatian"}, {"sk", "slovak"},    {"sl", "slovenian"}, {"es", "spanish"},       {"sv", "swedish"},
    {"th", "thai"},          {"tr", "turkish"},   {"uk", "ukrainian"}, {"vi", "vietnamese"}};

std::string GetAppLocale(std::string_view languageCode) {
  const auto* const found = std::ranges::find(c_languages, languageCode, [](const auto& entry) { return entry.first; });
  return std::string(found == std::end(c_languages) ? "unknown" : found->second);
}
