#pragma once

#include <curl/curl.h>

#include "engine/net/web.h"

namespace engine {

// One request, carried out by libcurl. Only one thread may use it at a time.
class Transfer {
 public:
  Transfer(int number, WebRequest request, WebSettings settings);
  Transfer(const Transfer&) = delete;
  ~Transfer();

  bool Begin(CURLM* transfers);  // false if it can't be started; `reply` then says why
  void End(CURLcode result);
  bool IsInQuitGrace(float secondsSinceTheEnd) const;
  CURL* Handle() const { return handle_; }

  const int id;
  WebReply reply;

 private:
  static size_t TakeBody(char* bytes, size_t, size_t count, void* self);
  static size_t TakeHeader(char* bytes, size_t, size_t count, void* self);

  bool ListHeaders();
  void PackBody();
  void SetOptions();
  void Release();

  WebRequest request_;
  WebSettings settings_;
  CURLM* transfers_ = nullptr;
  CURL* handle_ = nullptr;
  curl_slist* headers_ = nullptr;
  std::string statusLine_;
  bool isTooLong_ = false;
  char failure_[CURL_ERROR_SIZE] = "";
};

}  // namespace engine
