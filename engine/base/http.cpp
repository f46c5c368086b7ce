#include "engine/base/http.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

#include "base/log.h"

static constexpr size_t c_mostBytes = 8 << 20;
static constexpr long c_mostSeconds = 30, c_mostRedirects = 5;

struct HttpGet::Request {
  std::string Address, Body;
  std::atomic<float> Progress = 0;
  std::atomic<bool> IsDone = false, HasBody = false, IsDropped = false;

  void Run();
  static size_t Receive(char* bytes, size_t size, size_t count, void* request);
  static int Watch(void* request, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t);
};

struct HttpGet::Requests {
  std::vector<std::pair<std::shared_ptr<Request>, std::jthread>> Running;

  Requests() { curl_global_init(CURL_GLOBAL_DEFAULT); }
  /// The program waits for its threads: they use libraries that are cleaned up when it ends.
  ~Requests() {
    for (const auto& [request, thread] : Running) request->IsDropped = true;
  }
  static Requests& The() {
    static Requests requests;
    return requests;
  }
};

size_t HttpGet::Request::Receive(char* bytes, size_t size, size_t count, void* request) {
  std::string& body = static_cast<Request*>(request)->Body;
  if (body.size() + size * count > c_mostBytes) return 0;  // ends it
  body.append(bytes, size * count);
  return size * count;
}

int HttpGet::Request::Watch(void* request, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t) {
  Request& self = *static_cast<Request*>(request);
  if (total > 0) self.Progress = std::min(float(received) / float(total), 1.f);
  return self.IsDropped;
}

void HttpGet::Request::Run() {
  CURL* const curl = curl_easy_init();
  curl_easy_setopt(curl, CURLOPT_URL, Address.c_str());
  curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(curl, CURLOPT_MAXREDIRS, c_mostRedirects);
  curl_easy_setopt(curl, CURLOPT_FAILONERROR, 1L);
  curl_easy_setopt(curl, CURLOPT_TIMEOUT, c_mostSeconds);
  curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);  // a name that is still looked up holds nobody up
  curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, Receive);
  curl_easy_setopt(curl, CURLOPT_WRITEDATA, this);
  curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
  curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, Watch);
  curl_easy_setopt(curl, CURLOPT_XFERINFODATA, this);
  const CURLcode result = curl_easy_perform(curl);
  curl_easy_cleanup(curl);

  if (result == CURLE_OK) Progress = 1, HasBody = true;
  else if (!IsDropped) Warn("no answer from ", Address.substr(0, Address.find('?')), ": ", curl_easy_strerror(result));
  IsDone = true;
}

HttpGet::HttpGet(const std::string& address) : m_request(std::make_shared<Request>()) {
  m_request->Address = address;
  auto& running = Requests::The().Running;
  std::erase_if(running, [](const auto& entry) { return entry.first->IsDone.load(); });
  running.emplace_back(m_request, [request = m_request] { request->Run(); });
}

HttpGet::~HttpGet() { m_request->IsDropped = true; }

bool HttpGet::Done() const { return m_request->IsDone; }
float HttpGet::Progress() const { return m_request->Progress; }
const std::string* HttpGet::Body() const { return Done() && m_request->HasBody ? &m_request->Body : nullptr; }
