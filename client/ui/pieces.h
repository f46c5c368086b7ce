#pragma once

#include "client/ui/texts.h"
#include "engine/base/spring.h"
#include "engine/ui/panel.h"

// The pieces of which screens are made. A text that begins with "TID_" is looked up in the player's language.

/// How resources look, by the numbers that data and dialogs use.
struct ResourceLook {
  const char *Icon, *Ink;
};
inline constexpr ResourceLook c_resources[] = {{"icons/credits", "YellowPreset_Light"},
                                               {"icons/hydrogen", "PurplePreset_Light"},
                                               {"icons/crystals", "GreenPreset_Light"},
                                               {"icons/fragments", "BluePreset_Light"}};
/// Texts set an amount off in its resource's colour: <c1>{0}</color> credits, <c2> is hydrogen, and so on.
std::string InkAmounts(std::string text);

N Button(std::string_view text, std::string_view tint, std::function<void()> click);
N Button(std::string_view icon, std::string_view text, std::string_view tint, std::function<void()> click);
void SetButtonText(const Widget& button, std::string_view text);
/// A small picture to press.
N IconButton(std::string_view icon, std::string_view tint, std::function<void()> click);
/// One that goes on by a step, however quickly it is pressed.
N StepButton(std::string_view icon, std::function<void()> click);
/// The number of new things, as long as there are any. It stands in a row, or at the corner of a control.
N Count(Widget& count);
N WithCount(Widget& count, N control);
void SetCount(const Widget& count, int number);
N Heading(std::string_view text);
N Heading(std::string_view text, Widget& right);  // with a note at its right end
/// A picture with a number or a short text.
N IconText(std::string_view icon, Widget& text);
N Bar(Widget& bar);  // see SetFill
/// A text whose links lead to a page or a place in the game.
N LinkText(Widget& text);
/// Goes where such a link leads. The program sets it: only there all screens are known.
inline std::function<void(std::string_view name)> FollowLink;
