// One exchange over HTTP or HTTPS, as everything in this folder makes them: peer and host are always verified, no other
// scheme is spoken, and a redirect never leads from https to http. A worker fills in the request, names where the bytes
// go, and runs it, alone or together with others in a TransferGroup.
#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct curl_slist;

namespace engine::network {

class Worker;

std::string firstLine(std::string_view text);   // a line end in a header or a URL would begin a header of its own
std::string sendableUrl(std::string_view url);  // its first line, with blanks encoded

// The file of certificates to name to a library: the game's own or, on machines where the libraries do not find the
// system's by themselves, those. Empty: no file is needed.
std::string certificatesFile(const std::string& own);

class Transfer {
 public:
  enum class Method { GET, POST, PUT, DELETE };
  struct Request {
    std::string url;
    Method method = Method::GET;
    std::string body;
    std::vector<std::string> headers;
    int mostRedirects = 20;  // with 0, a redirect is the answer
    int connectSeconds = 0;  // 0: the library's own five minutes
    int totalSeconds = 0;    // 0: as long as it takes
    // An answer outside 2xx is a failure whose body goes nowhere, and so are five seconds without a byte.
    bool wantsFile = false;
    std::int64_t resumeFrom = 0;
    std::string caFile;  // trusted beside the system's certificates
    std::string cookieFile;
  };
  struct Result {
    int code = 0;      // the library's; 0 when the exchange was completed
    long status = 0;   // of the last answer
    std::string text;  // what went wrong, in detail
  };
  static constexpr int NOT_STARTED = 2, WRITE_FAILED = 23, NO_RANGES = 33;  // among the codes
  static std::string textOfCode(int code);

  Transfer() = default;
  Transfer(const Transfer&) = delete;
  ~Transfer();

  Request request;
  std::function<bool(std::string_view bytes)> onBody;  // false ends the transfer with WRITE_FAILED
  std::function<void(std::string_view line)> onHeader;
  Result result;

  bool run(Worker& worker);            // alone, to its end; whether it was completed
  std::int64_t announcedSize() const;  // inside onBody: of the body; 0 when the server names none

 private:
  friend class TransferGroup;
  bool prepare(const Worker& worker);
  void finish(int code);
  void close();
  long status() const;
  static int admitRequest(void* transfer, char*, char*, int, int);
  static std::size_t receiveBody(char* bytes, std::size_t, std::size_t count, void* transfer);
  static std::size_t receiveHeader(char* bytes, std::size_t, std::size_t count, void* transfer);

  void* handle = nullptr;
  curl_slist* headerList = nullptr;
  bool wasSecure = false;  // the last request that went out
  char errorText[256] = {};
};

// Transfers that run side by side on one thread. Connections stay open for those that are added later.
class TransferGroup {
 public:
  static std::string textOfCode(int code);

  explicit TransferGroup(Worker& worker);
  TransferGroup(const TransferGroup&) = delete;
  ~TransferGroup();

  // These two answer the library's code for the group, 0 when all is well.
  // A transfer that was added lives until `ended` has been called, which may add it once more.
  int add(Transfer& transfer, std::function<void()> ended);
  int run();  // until each one has ended, with a result; soon after the worker is cancelled

 private:
  struct Member {
    Transfer* transfer;
    std::function<void()> ended;
  };
  void end(const void* handle, int code);

  Worker& worker;
  void* group = nullptr;
  std::vector<Member> members;
};

}  // namespace engine::network
