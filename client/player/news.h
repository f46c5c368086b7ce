#pragma once

#include <map>

#include "engine/base/http.h"
#include "engine/base/json.h"
#include "engine/draw/photo.h"

/// The news of the game, fetched once for each start. Nobody waits for them: what does not come is not there.
class NewsManager {
 public:
  struct NewsData {
    std::string Title, Description, ImageAddress;
    int GlobalId = 0, Month = 0, Day = 0;
    void Io(Json& j) {
      j("title", Title), j("descr", Description), j("image", ImageAddress);
      j("global_id", GlobalId), j("month", Month), j("day", Day);
    }
  };

  NewsManager() { Instance = this; }
  ~NewsManager() { Instance = nullptr; }
  static inline NewsManager* Instance = nullptr;

  void Fetch(const std::string& address);
  void Update();  // every frame
  bool IsFetching() const { return m_document != nullptr; }

  /// The oldest first.
  const std::vector<NewsData>& GetItems() const { return m_items; }
  int GetNumUnread() const;
  void MarkAsRead() const;

  /// Also fetches the pictures, while somebody wants to see them. True once no more will come.
  bool IsDoneDownloading(float& progress);
  /// None when there is none.
  std::shared_ptr<Photo> GetImage(const std::string& address) const;

 private:
  static constexpr size_t MaxItems = 50;
  struct DownloadedImage {
    std::unique_ptr<HttpGet> Operation;  // until it has ended
    std::shared_ptr<Photo> CachedImage;
  };

  std::unique_ptr<HttpGet> m_document;  // likewise
  std::vector<NewsData> m_items;
  std::map<std::string, DownloadedImage> m_images;
};
