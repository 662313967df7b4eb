/*
 * Runs HTTP exchanges through libcurl, which is loaded at first use. TransferGroup::add lets a
 * Transfer prepare its handle and joins it to the group. TransferGroup::run then drives all
 * members on the calling thread, while libcurl calls back into the static receive functions with
 * the bytes. An ended member leaves the group, stores its result, closes its handle and calls its
 * ended function, in this order. Transfer::run is the same path with a group of one. Cancelling
 * the worker stops both the progress callback and the loop.
 */
#include "engine/network/transfer/Transfer.h"

#include <curl/curl.h>
#include <strings.h>

#include <algorithm>
#include <filesystem>

#include "engine/network/transfer/SharedLibrary.h"
#include "engine/network/transfer/Worker.h"

namespace engine::network {

namespace {

// The header repeats these numbers so that its users need not include curl's. A mismatch must stop
// the build, because result codes and the size of errorText depend on them.
static_assert(Transfer::NOT_STARTED == CURLE_FAILED_INIT && Transfer::WRITE_FAILED == CURLE_WRITE_ERROR &&
              Transfer::NO_RANGES == CURLE_RANGE_ERROR && CURL_ERROR_SIZE == 256);

struct Curl : SharedLibrary {
  Curl() : SharedLibrary("libcurl.so.4") {}
  LIBRARY_FUNCTION(curl_global_init);
  LIBRARY_FUNCTION(curl_easy_init);
  LIBRARY_FUNCTION(curl_easy_setopt);
  LIBRARY_FUNCTION(curl_easy_getinfo);
  LIBRARY_FUNCTION(curl_easy_strerror);
  LIBRARY_FUNCTION(curl_easy_cleanup);
  LIBRARY_FUNCTION(curl_slist_append);
  LIBRARY_FUNCTION(curl_slist_free_all);
  LIBRARY_FUNCTION(curl_multi_init);
  LIBRARY_FUNCTION(curl_multi_add_handle);
  LIBRARY_FUNCTION(curl_multi_perform);
  LIBRARY_FUNCTION(curl_multi_poll);
  LIBRARY_FUNCTION(curl_multi_wakeup);
  LIBRARY_FUNCTION(curl_multi_info_read);
  LIBRARY_FUNCTION(curl_multi_remove_handle);
  LIBRARY_FUNCTION(curl_multi_strerror);
  LIBRARY_FUNCTION(curl_multi_cleanup);
  // Must stay the last member: members are initialized in the order of declaration, and this one
  // already calls a loaded function.
  const bool ready = isComplete() && curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
};
const Curl& curl() {
  // A local static is initialized once even when several workers arrive together, which matters
  // for curl_global_init.
  static const Curl library;
  return library;
}

constexpr const char* noLibrary = "libcurl.so.4 can't be loaded";

bool isSuccess(long status) { return status / 100 == 2; }

int abortWhenCancelled(void* worker, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
  // Anything but 0 makes libcurl end the transfer with CURLE_ABORTED_BY_CALLBACK.
  return static_cast<const Worker*>(worker)->isCancelled();
}

}  // namespace

// Without a line end, find_first_of gives npos and the whole text is kept. "A: b\r\nC: d" becomes
// "A: b".
std::string firstLine(std::string_view text) { return std::string(text.substr(0, text.find_first_of("\r\n"))); }

std::string sendableUrl(std::string_view url) {
  std::string result;
  // Only blanks are replaced: "a b" becomes "a%20b", and a "%20" already there is left alone.
  for (const char letter : firstLine(url)) result += letter == ' ' ? "%20" : std::string_view(&letter, 1);
  return result;
}

std::string certificatesFile(const std::string& own) {
  // Debian's libraries look in this folder, and a bundle takes them to other kinds of Linux.
  std::error_code error;
  // The error argument keeps exists from throwing. A path that can't be examined counts as absent.
  if (!own.empty() || std::filesystem::exists("/usr/lib/ssl/certs", error)) return own;
  for (const char* file :
       {"/etc/ssl/certs/ca-certificates.crt", "/etc/pki/tls/certs/ca-bundle.crt", "/etc/ssl/ca-bundle.pem"})
    if (std::filesystem::exists(file, error)) return file;
  return "";
}

// ---- One transfer ----

std::string Transfer::textOfCode(int code) {
  return curl().ready ? curl().curl_easy_strerror(CURLcode(code)) : noLibrary;
}

Transfer::~Transfer() { close(); }

bool Transfer::run(Worker& worker) {
  TransferGroup group(worker);
  // When add fails it has already stored a result through finish, so result.code is meaningful
  // either way.
  if (group.add(*this, [] {}) == 0) group.run();
  return result.code == 0;
}

std::int64_t Transfer::announcedSize() const {
  curl_off_t size = 0;
  curl().curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
  // libcurl reports -1 for an unknown size, which becomes 0 here.
  return std::max<curl_off_t>(size, 0);
}

long Transfer::status() const {
  long status = 0;
  // Gives 0 once the handle is closed, so finish has to ask before it calls close.
  if (handle) curl().curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
  return status;
}

bool Transfer::prepare(const Worker& worker) {
  errorText[0] = 0;
  // Reset for each start, as the same Transfer may be added again after it has ended.
  wasSecure = false;
  handle = curl().curl_easy_init();
  if (!handle) return false;
  bool good = true;
  const auto set = [&](CURLoption option, auto value) {
    // After the first refused option the later ones are skipped and good stays false, so add never
    // starts a transfer that lacks one of its settings, such as the verification of the peer.
    good = good && curl().curl_easy_setopt(handle, option, value) == CURLE_OK;
  };
  const std::string url = sendableUrl(request.url);
  set(CURLOPT_ERRORBUFFER, errorText);
  set(CURLOPT_URL, url.c_str());
  set(CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));  // later ones lower the names of headers, and lack the text

  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_PREREQFUNCTION, admitRequest);
  set(CURLOPT_PREREQDATA, this);
  set(CURLOPT_FOLLOWLOCATION, long(request.mostRedirects > 0));
  set(CURLOPT_MAXREDIRS, long(request.mostRedirects));
  set(CURLOPT_SSL_VERIFYPEER, 1L);
  set(CURLOPT_SSL_VERIFYHOST, 2L);
  // The system's certificates are looked up in their folder, one by one. Their bundle, which this takes the place of,
  // would be parsed whole for each transfer, and not even the program's end interrupts that.
  const std::string caFile = certificatesFile(request.caFile);
  set(CURLOPT_CAINFO, caFile.empty() ? nullptr : caFile.c_str());

  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_CONNECTTIMEOUT, long(std::min(request.connectSeconds, 1'000'000)));  // it refuses much more
  set(CURLOPT_TIMEOUT, long(request.totalSeconds));
  set(CURLOPT_QUICK_EXIT, 1L);  // or an aborted transfer waits for its name look-up
  set(CURLOPT_NOPROGRESS, 0L);
  set(CURLOPT_XFERINFOFUNCTION, abortWhenCancelled);
  set(CURLOPT_XFERINFODATA, &worker);
  if (request.wantsFile) {
    set(CURLOPT_FAILONERROR, 1L);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, 5L);
    set(CURLOPT_RESUME_FROM_LARGE, curl_off_t(request.resumeFrom));
  }

  for (const std::string& header : request.headers) {
    // On failure the old list remains valid and stays in headerList, where close frees it. The
    // list must live as long as the handle uses it.
    curl_slist* longer = curl().curl_slist_append(headerList, firstLine(header).c_str());
    if (!longer) return false;
    headerList = longer;
  }
  set(CURLOPT_HTTPHEADER, headerList);
  // The same file is read at the start and written back when the handle is cleaned up, so new
  // cookies reach it in close.
  if (!request.cookieFile.empty()) {
    set(CURLOPT_COOKIEFILE, request.cookieFile.c_str());
    set(CURLOPT_COOKIEJAR, request.cookieFile.c_str());
  }
  if (request.method == Method::PUT) set(CURLOPT_CUSTOMREQUEST, "PUT");
  if (request.method == Method::DELETE) set(CURLOPT_CUSTOMREQUEST, "DELETE");
  // libcurl copies the other strings but not this body, so request.body must stay unchanged until
  // the transfer has ended. The size is given apart, so the body may contain 0 bytes. A PUT is
  // sent as a POST whose method name was replaced above.
  if (request.method == Method::POST || request.method == Method::PUT) {
    set(CURLOPT_POSTFIELDS, request.body.data());  // never null: the library would read the standard input
    set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
  }

  set(CURLOPT_WRITEFUNCTION, receiveBody);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_HEADERFUNCTION, receiveHeader);
  set(CURLOPT_HEADERDATA, this);
  return good;
}

// Before the first request and each redirected one: once it is https, it stays so.
int Transfer::admitRequest(void* transfer, char*, char*, int, int) {
  auto& self = *static_cast<Transfer*>(transfer);
  const char* url = "";
  curl().curl_easy_getinfo(self.handle, CURLINFO_EFFECTIVE_URL, &url);
  const bool secure = strncasecmp(url, "https:", 6) == 0;
  // exchange stores the new scheme and returns the one before. From https to http gives true and
  // true, so the request is aborted. From http to https passes, and so does a first request over
  // http, since wasSecure starts as false.
  return std::exchange(self.wasSecure, secure) && !secure ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
}

std::size_t Transfer::receiveBody(char* bytes, std::size_t, std::size_t count, void* transfer) {
  const auto& self = *static_cast<Transfer*>(transfer);
  // The body of an error page or a redirect must not end up in the wanted file. It is reported as
  // consumed, because any count but the given one makes libcurl fail with CURLE_WRITE_ERROR, which
  // is also how a false from onBody ends the transfer.
  const bool unwanted = !self.onBody || (self.request.wantsFile && !isSuccess(self.status()));
  return unwanted || self.onBody({bytes, count}) ? count : 0;
}

std::size_t Transfer::receiveHeader(char* bytes, std::size_t, std::size_t count, void* transfer) {
  const auto& self = *static_cast<Transfer*>(transfer);
  if (self.onHeader) self.onHeader({bytes, count});
  return count;
}

void Transfer::finish(int code) {
  // CURLOPT_FAILONERROR only catches statuses from 400 on. This turns the rest outside 2xx, such
  // as a 304, into a failure too.
  if (code == CURLE_OK && request.wantsFile && !isSuccess(status())) code = CURLE_HTTP_RETURNED_ERROR;
  // errorText holds the details when libcurl wrote some; otherwise the general text of the code
  // serves.
  result = {code, status(), code == CURLE_OK ? "" : errorText[0] ? errorText : textOfCode(code)};
  close();
}

void Transfer::close() {
  // The handle goes before the list it refers to. The exchanges leave null behind, so the
  // destructor can call this again after finish.
  if (handle) curl().curl_easy_cleanup(std::exchange(handle, nullptr));
  if (headerList) curl().curl_slist_free_all(std::exchange(headerList, nullptr));
}

// ---- Several ----

std::string TransferGroup::textOfCode(int code) {
  return curl().ready ? curl().curl_multi_strerror(CURLMcode(code)) : noLibrary;
}

TransferGroup::TransferGroup(Worker& worker) : worker(worker) {
  if (curl().ready) group = curl().curl_multi_init();
  // Lets another thread interrupt the wait in run, which would otherwise last up to a second.
  if (group) worker.setWaker([this] { curl().curl_multi_wakeup(group); });
}

TransferGroup::~TransferGroup() {
  // The waker goes first, since it uses the group that is cleaned up next.
  worker.setWaker({});
  if (group) curl().curl_multi_cleanup(group);
}

int TransferGroup::add(Transfer& transfer, std::function<void()> ended) {
  // Without the library or a group, prepare is not called and the failure takes the same way out.
  // In that case `ended` is not called: the caller learns of it from the returned code and the
  // result.
  const bool prepared = group && transfer.prepare(worker);
  const int code = prepared ? curl().curl_multi_add_handle(group, transfer.handle) : CURLM_BAD_EASY_HANDLE;
  if (code == CURLM_OK)
    members.push_back({&transfer, std::move(ended)});
  else
    transfer.finish(Transfer::NOT_STARTED);
  return code;
}

int TransferGroup::run() {
  int code = CURLM_OK;
  // Each round moves the data on, ends what is done, then waits for activity for at most 1000 ms.
  // Members are checked again before the wait, because an ended function may have added one or the
  // last may have gone. Those left after an error or a cancellation are ended as aborted.
  while (!members.empty() && code == CURLM_OK && !worker.isCancelled()) {
    int count = 0;
    code = curl().curl_multi_perform(group, &count);
    while (const CURLMsg* message = curl().curl_multi_info_read(group, &count))
      if (message->msg == CURLMSG_DONE) end(message->easy_handle, message->data.result);
    if (code == CURLM_OK && !members.empty()) code = curl().curl_multi_poll(group, nullptr, 0, 1000, nullptr);
  }
  while (!members.empty()) end(members.back().transfer->handle, CURLE_ABORTED_BY_CALLBACK);
  return code;
}

void TransferGroup::end(const void* handle, int code) {
  const auto found = std::ranges::find(members, handle, [](const Member& each) { return each.transfer->handle; });
  // The member is moved out and erased before anything else happens: ended may add the same
  // transfer again, which changes the vector and would make found invalid. The handle leaves the
  // group before finish cleans it up, as libcurl requires.
  const Member member = std::move(*found);
  members.erase(found);
  curl().curl_multi_remove_handle(group, member.transfer->handle);
  member.transfer->finish(code);
  member.ended();
}

}  // namespace engine::network
