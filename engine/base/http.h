#pragma once

#include <memory>
#include <string>

#include "engine/base/ref.h"

/// Fetches a page or a picture, on a thread of its own. Ask it every frame. Destroying it drops a running request
/// without waiting.
class HttpGet : public Tracked {
 public:
  /// http and https only, also after a redirect; at most 8 MB and 30 seconds.
  explicit HttpGet(const std::string& address);
  ~HttpGet() override;

  bool Done() const;
  float Progress() const;  // 0 to 1
  /// Null while it is under way, and after any failure.
  const std::string* Body() const;

 private:
  struct Request;
  struct Requests;
  std::shared_ptr<Request> m_request;  // the thread has it too
};
