#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

// A real server on a free port of the loopback, with its own threads. It records every request.
class WebServer {
 public:
  enum class Kind { Http, Https, HttpsOfAnotherHost };  // each HTTPS server makes its own certificate

  struct Request {
    std::string Line() const { return method + " " + target + (body.empty() ? "" : " " + body); }

    std::string method, target;
    std::string body;  // decompressed
    std::map<std::string, std::string> headers;
  };
  struct Reply {
    std::string body{};
    int status = 200;
    std::map<std::string, std::string> headers{};
    bool isHeld = false;  // not sent before Release
  };

  static constexpr const char* kDeadHost = "127.0.0.1:1";  // nobody listens there

  explicit WebServer(Kind kind = Kind::Http);
  ~WebServer();

  std::string Host() const;  // with the port
  std::string Url() const;
  std::string Certificate() const;  // PEM

  void Answer(std::function<Reply(const Request&)> answer);  // called for one request at a time
  void Answer(const Reply& reply);
  void Release();

  std::vector<Request> Requests() const;
  std::vector<std::string> Lines() const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};
