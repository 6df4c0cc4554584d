/*
 * Runs a real HTTP or HTTPS server on the loopback, which records the requests it gets and answers
 * them with a function that the test can replace at any time. The library calls State::Serve on
 * its own threads while the test calls the public methods, so the mutex guards the answer, the
 * recorded requests and the release flag. The server, certificate and port are set in the
 * constructor before the listening thread starts, and are read without the lock. Replies marked as
 * held wait until Release, which the destructor also calls.
 */
#include "support/web_server.h"

// Debian builds the library with these options.
#define CPPHTTPLIB_OPENSSL_SUPPORT
#define CPPHTTPLIB_ZLIB_SUPPORT
#define CPPHTTPLIB_BROTLI_SUPPORT
#include <httplib.h>
#include <openssl/pem.h>

namespace {

constexpr const char* kLoopback = "127.0.0.1";
constexpr long kDaySeconds = 24 * 60 * 60;
constexpr time_t kPatienceSeconds = 60;  // the machine may be busy

// The deleter is a function pointer, so each owner must be given the free function that matches
// its OpenSSL type.
template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

// Subject and issuer are the same name and the certificate is signed with its own key, so a client
// accepts it only if it is told to trust this very certificate. The growing serial gives each one
// in the process its own number and name.
Owned<X509> SelfSigned(EVP_PKEY* key, const std::string& address) {
  static int serial = 0;
  Owned<X509> certificate(X509_new(), X509_free);
  X509* made = certificate.get();
  X509_set_version(made, X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(made), ++serial);
  // Valid from a day ago until a day ahead, so a clock that is some hours off does not matter.
  X509_gmtime_adj(X509_getm_notBefore(made), -kDaySeconds);
  X509_gmtime_adj(X509_getm_notAfter(made), kDaySeconds);
  const std::string name = "Test server " + std::to_string(serial);
  X509_NAME_add_entry_by_txt(X509_get_subject_name(made), "CN", MBSTRING_ASC,
                             reinterpret_cast<const unsigned char*>(name.c_str()), -1, -1, 0);
  X509_set_issuer_name(made, X509_get_subject_name(made));
  X509_set_pubkey(made, key);
  const Owned<X509_EXTENSION> names(
      X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("IP:" + address).c_str()),
      X509_EXTENSION_free);
  // The certificate takes a copy of the extension, so `names` still frees its own.
  X509_add_ext(made, names.get(), -1);
  // The signature covers all the fields above, so signing has to come last.
  X509_sign(made, key, EVP_sha256());
  return certificate;
}

std::string PemOf(X509* certificate) {
  const Owned<BIO> memory(BIO_new(BIO_s_mem()), BIO_free_all);
  PEM_write_bio_X509(memory.get(), certificate);
  char* text = nullptr;
  const long length = BIO_get_mem_data(memory.get(), &text);
  // The text lies inside the BIO and has no terminating zero, so it is copied by length before the
  // BIO is freed.
  return std::string(text, length);
}

}  // namespace

struct WebServer::State {
  // The lock is held while the answer function runs, so that function must not call Answer,
  // Release, Requests or Lines of the same server: it would wait for itself.
  void Serve(const httplib::Request& asked, httplib::Response& response) {
    std::unique_lock lock(mutex);
    requests.push_back(
        {asked.method, asked.target, asked.body, {asked.headers.begin(), asked.headers.end()}});
    const Reply reply = answer ? answer(requests.back()) : Reply{};
    // Waiting gives up the lock, so other requests are served and recorded meanwhile. The flag is
    // never reset: after a Release, held replies go out at once.
    if (reply.isHeld) news.wait(lock, [this] { return isReleased; });
    response.status = reply.status;
    response.body = reply.body;
    response.headers.insert(reply.headers.begin(), reply.headers.end());
    // Newer versions of the library would take the next request for this one's body.
    if (asked.method == "DELETE") response.set_header("Connection", "close");
  }

  std::unique_ptr<httplib::Server> server;
  std::string certificate;
  int port = 0;
  std::thread thread;

  std::mutex mutex;
  std::condition_variable news;
  std::function<Reply(const Request&)> answer;
  std::vector<Request> requests;
  bool isReleased = false;
};

WebServer::WebServer(Kind kind) : state_(std::make_unique<State>()) {
  // Keeps clients that obey this variable from sending loopback requests through a proxy. It
  // applies to the whole process.
  setenv("no_proxy", kLoopback, /*overwrite=*/1);
  if (kind == Kind::Http) {
    state_->server = std::make_unique<httplib::Server>();
  } else {
    const Owned<EVP_PKEY> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    // For the remaining kind the certificate names an address other than the one served, so a
    // client that checks it must refuse the connection.
    const Owned<X509> certificate = SelfSigned(key.get(), kind == Kind::Https ? kLoopback : "192.0.2.1");
    state_->certificate = PemOf(certificate.get());
    state_->server = std::make_unique<httplib::SSLServer>(certificate.get(), key.get());
  }
  httplib::Server& server = *state_->server;
  // The handlers keep a bare pointer to the state, which is valid because the destructor joins the
  // thread before the state is freed.
  const httplib::Server::Handler serve = std::bind_front(&State::Serve, state_.get());
  server.Get(".*", serve).Post(".*", serve).Put(".*", serve).Delete(".*", serve);
  server.set_tcp_nodelay(true).set_keep_alive_timeout(kPatienceSeconds).set_read_timeout(kPatienceSeconds);
  server.set_socket_options([](socket_t) {});  // the default options would let two servers share a port
  // Binding here rather than on the thread makes the port known when the constructor returns. A
  // failure throws before there is a thread to join.
  state_->port = server.bind_to_any_port(kLoopback);
  if (state_->port < 0) throw std::runtime_error("no port on the loopback");
  state_->thread = std::thread([&server] { server.listen_after_bind(); });
  while (!server.is_running()) std::this_thread::yield();  // a stop before that would be lost
}

// Waits until all connections are closed, so quit the game first.
WebServer::~WebServer() {
  // Must come before the stop: a request still held would never finish, and the join would wait
  // forever.
  Release();
  state_->server->stop();
  state_->thread.join();
}

std::string WebServer::Host() const { return kLoopback + (":" + std::to_string(state_->port)); }
// Only the HTTPS kinds fill in the certificate, so an empty one means plain HTTP.
std::string WebServer::Url() const { return (state_->certificate.empty() ? "http://" : "https://") + Host(); }
std::string WebServer::Certificate() const { return state_->certificate; }

void WebServer::Answer(std::function<Reply(const Request&)> answer) {
  const std::lock_guard lock(state_->mutex);
  // Applies from the next request on; a reply that is already held stays as it was chosen.
  state_->answer = std::move(answer);
}

void WebServer::Answer(const Reply& reply) {
  Answer([reply](const Request&) { return reply; });
}

void WebServer::Release() {
  const std::lock_guard lock(state_->mutex);
  state_->isReleased = true;
  state_->news.notify_all();
}

std::vector<WebServer::Request> WebServer::Requests() const {
  const std::lock_guard lock(state_->mutex);
  // Returns a copy made under the lock, so the caller can read it while more requests arrive.
  return state_->requests;
}

std::vector<std::string> WebServer::Lines() const {
  std::vector<std::string> lines;
  for (const Request& request : Requests()) lines.push_back(request.Line());
  return lines;
}
