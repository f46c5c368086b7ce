#include "client/player/news.h"

#include <utility>

#include "client/player/settings.h"

namespace {

struct NewsDocument {
  std::vector<NewsManager::NewsData> Items;
  void Io(Json& j) { j("items", Items); }
};

}  // namespace

void NewsManager::Fetch(const std::string& address) {
  m_items.clear();
  m_images.clear();
  m_document = std::make_unique<HttpGet>(address);
}

void NewsManager::Update() {
  if (!m_document || !m_document->Done()) return;
  NewsDocument document;
  if (const std::string* const text = m_document->Body()) Json::Read(*text, document);
  m_items = std::move(document.Items);
  if (m_items.size() > MaxItems) m_items.erase(m_items.begin(), m_items.end() - MaxItems);
  m_document = nullptr;
}

/// Ids rise.
static int GetMaxNewsId(const std::vector<NewsManager::NewsData>& items) {
  return items.empty() ? 0 : items.back().GlobalId;
}

int NewsManager::GetNumUnread() const {
  const int64_t unseen = int64_t(GetMaxNewsId(m_items)) - ClientSettingsManager::Instance->Values.LastNewsItemSeen;
  return int(std::clamp<int64_t>(unseen, 0, std::ssize(m_items)));
}

void NewsManager::MarkAsRead() const {
  int& seen = ClientSettingsManager::Instance->Values.LastNewsItemSeen;
  const int id = GetMaxNewsId(m_items);
  if (id < 1 || std::exchange(seen, id) == id) return;
  ClientSettingsManager::Instance->SaveSettings();
}

bool NewsManager::IsDoneDownloading(float& progress) {
  if (m_document) {
    progress = m_document->Progress();
    return false;
  }
  for (const NewsData& item : m_items)
    if (!item.ImageAddress.empty() && !m_images.contains(item.ImageAddress))
      m_images[item.ImageAddress].Operation = std::make_unique<HttpGet>(item.ImageAddress);
  int numRunning = 0;
  float sum = 0;
  for (auto& [address, image] : m_images) {
    if (!image.Operation) continue;
    if (!image.Operation->Done()) {
      ++numRunning;
      sum += image.Operation->Progress();
      continue;
    }
    if (const std::string* const file = image.Operation->Body()) image.CachedImage = Photo::Decode(*file);
    image.Operation = nullptr;
  }
  progress = numRunning ? sum / float(numRunning) : 1;
  return numRunning == 0;
}

std::shared_ptr<Photo> NewsManager::GetImage(const std::string& address) const {
  const auto image = m_images.find(address);
  return image == m_images.end() ? nullptr : image->second.CachedImage;
}
