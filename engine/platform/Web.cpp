/*
 * Sends web requests from one background thread and gives each finished one's reply to
 * AnswerLater. Send turns away what it cannot send, or asks the peer if one is set; the rest
 * becomes a Transfer in the queue of Network. The thread takes it up, lets curl run it with
 * Receive and Progress as callbacks, and closes it in Finish. A download grows in a ".part" file
 * and gets its real name after a complete answer and, where a seal is asked for, a valid
 * signature. Transfers still open when Network is destroyed end without an answer.
 */
#include "engine/platform/Web.h"

#include <curl/curl.h>

#include <cstdio>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/platform/Answers.h"
#include "engine/platform/Build.h"
#include "engine/platform/Ciphers.h"
#include "engine/platform/Log.h"

namespace {
// While this is empty, requests go to the network.
std::function<WebReply(const WebRequest&)>& Peer() {
  static std::function<WebReply(const WebRequest&)> peer;
  return peer;
}

// One request on its way.
struct Transfer {
  WebRequest request;
  std::function<void(const WebReply&)> answer;
  WebReply reply;
  // curl keeps the pointer and does not copy the list, so it is freed with the Transfer, after the
  // handle is gone.
  curl_slist* headers = nullptr;
  std::FILE* file = nullptr;
  Sha256Sum sum;  // of what went into it
  size_t received = 0;
  int64_t told = 0;  // bytes
  // As they were when it was sent; none: the authorities that this machine trusts
  const std::string trusted = Build::Text("trustedCertificates");
  const int silence = secondsOfSilence;

  // In the same folder as the target, so that the rename in Keep stays within one file system.
  std::filesystem::path Beside() const { return request.file.native() + ".part"; }
  // Also clears up after failure and shutdown. After a successful rename there is no ".part" left
  // to remove.
  ~Transfer() {
    curl_slist_free_all(headers);
    if (file) std::fclose(file);
    std::error_code none;
    if (!request.file.empty()) std::filesystem::remove(Beside(), none);
  }
};

// Returning less than `count` makes curl stop with CURLE_WRITE_ERROR. The unnamed size is always
// 1.
size_t Receive(char* bytes, size_t, size_t count, void* to) {
  auto& transfer = *static_cast<Transfer*>(to);
  transfer.received += count;
  if (transfer.received > transfer.request.largest) {
    // This text also tells Finish that the write error was not the disk's.
    transfer.reply.error = "the answer is too long";
    return 0;
  }
  if (transfer.request.file.empty()) {
    transfer.reply.body.append(bytes, count);
    return count;
  }
  transfer.sum.Add({bytes, count});
  // A file that could not be opened takes 0 bytes, which ends the transfer as a disk fault.
  return transfer.file ? std::fwrite(bytes, 1, count, transfer.file) : 0;
}

int Progress(void* to, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
  auto& transfer = *static_cast<Transfer*>(to);
  const auto& tell = transfer.request.progress;
  // Tells after at least another hundredth of the whole: of 5000 bytes, every 50 or more. The
  // total is 0 as long as curl does not know it.
  if (tell && total > 0 && (now - transfer.told) * 100 >= total) {
    transfer.told = now;
    // The function is copied, since the Transfer may be gone when this runs.
    AnswerLater([tell, now, total] { tell(now, total); });
  }
  return 0;
}

// All transfers run side by side on one thread of their own.
class Network {
 public:
  Network() : multi_(curl_multi_init()), thread_([this](std::stop_token stop) { Work(stop); }) {}
  ~Network() {
    // The order matters: the stop is asked for first, the wakeup then ends a poll that could last
    // a second, and curl's handle is freed once the thread no longer uses it.
    thread_.request_stop();
    curl_multi_wakeup(multi_);
    thread_.join();
    curl_multi_cleanup(multi_);
  }

  void Start(std::unique_ptr<Transfer> transfer) {
    {
      std::lock_guard guard(lock_);
      asked_.push_back(std::move(transfer));
    }
    // One of the few curl calls allowed from another thread. A wakeup that comes before the poll
    // is not lost: the next poll returns at once.
    curl_multi_wakeup(multi_);
  }

 private:
  void Work(std::stop_token stop) {
    while (!stop.stop_requested()) {
      TakeUp();
      int running = 0;
      curl_multi_perform(multi_, &running);
      int left = 0;
      // Handle and result are read out of the message before Finish runs, because removing the
      // handle makes the message invalid.
      while (const CURLMsg* message = curl_multi_info_read(multi_, &left))
        if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
      curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
    }
    // Easy handles must leave the multi handle before the destructor frees it.
    for (auto& [handle, transfer] : running_) {
      curl_multi_remove_handle(multi_, handle);
      curl_easy_cleanup(handle);
    }
  }

  void TakeUp() {
    std::vector<std::unique_ptr<Transfer>> fresh;
    {
      std::lock_guard guard(lock_);
      // The lock is held for the swap alone, so Send does not wait while files are opened here.
      fresh.swap(asked_);
    }
    for (auto& transfer : fresh) {
      CURL* handle = Prepare(*transfer);
      // The map moves the pointer, not the Transfer, so the addresses that Prepare gave to curl
      // stay valid.
      running_[handle] = std::move(transfer);
      curl_multi_add_handle(multi_, handle);
    }
  }

  // curl keeps pointers into the Transfer, to the body, the headers and the callbacks' data, so it
  // must outlive the handle.
  static CURL* Prepare(Transfer& transfer) {
    const WebRequest& request = transfer.request;
    CURL* handle = curl_easy_init();
    curl_easy_setopt(handle, CURLOPT_URL, request.address.c_str());
    // Send has checked the first address; this holds redirects to https as well.
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    if (!transfer.trusted.empty())
      curl_easy_setopt(handle, CURLOPT_CAINFO, transfer.trusted.c_str());
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, static_cast<long>(transfer.silence));
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // never waits for a name to be looked up
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);  // bytes a second: the line is dead
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, static_cast<long>(transfer.silence));
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeLimit * 1000));
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, Receive);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, Progress);
    curl_easy_setopt(handle, CURLOPT_XFERINFODATA, &transfer);
    // curl does not call Progress unless this is 0.
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, request.progress ? 0L : 1L);
    for (const std::string& header : request.headers)
      transfer.headers = curl_slist_append(transfer.headers, header.c_str());
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.headers);
    if (request.post) {
      curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE,
                       static_cast<curl_off_t>(request.body.size()));
      curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.data());
    }
    if (!request.file.empty()) transfer.file = std::fopen(transfer.Beside().c_str(), "wb");
    // The signature covers these bytes followed by the file, so they go into the sum before the
    // first byte arrives.
    if (request.seal) transfer.sum.Add(request.seal->before);
    return handle;
  }

  void Finish(CURL* handle, CURLcode result) {
    std::unique_ptr<Transfer> transfer = std::move(running_[handle]);
    running_.erase(handle);
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    const char* method = nullptr;
    curl_easy_getinfo(handle, CURLINFO_EFFECTIVE_METHOD, &method);
    // After 307 and 308 the text is posted again, after 301 to 303 a page is read instead.
    const bool isPostLost = transfer->request.post && method && std::string_view(method) != "POST";
    // `method` points into the handle's memory and must not be used after the cleanup.
    curl_multi_remove_handle(multi_, handle);
    curl_easy_cleanup(handle);

    WebReply& reply = transfer->reply;
    reply.status = static_cast<int>(status);
    if (result != CURLE_OK) {
      // Receive gives a reason when the answer is too long. A write error without one means that
      // the file did not take the bytes.
      const bool isDiskFull = result == CURLE_WRITE_ERROR && reply.error.empty();
      reply.fault = isDiskFull ? WebReply::Fault::Disk : WebReply::Fault::Line;
      if (reply.error.empty()) reply.error = curl_easy_strerror(result);
      // A status may have come before the line broke; 0 keeps a broken answer from looking like a
      // 200.
      reply.status = 0;
    } else if (isPostLost) {
      reply.error = "the server is elsewhere, and the text did not get there";
      reply.fault = WebReply::Fault::Line;
      reply.status = 0;
    } else if (status >= 400) {
      reply.error = fmt::format("HTTP {}", status);
      reply.fault = WebReply::Fault::Line;
    }
    if (!transfer->request.file.empty()) Keep(*transfer);
    // The reply is copied because the Transfer ends on the next line. It ends before the answer is
    // handed on, so that a new request for the same file cannot have its ".part" removed by this
    // one.
    std::function<void()> told = [answer = std::move(transfer->answer), reply] { answer(reply); };
    transfer.reset();  // with what is left of a failed download
    AnswerLater(std::move(told));
  }

  static void Keep(Transfer& transfer) {
    // Closing writes out what is still buffered and can fail on a full disk. The exchange leaves
    // null, so the destructor does not close the file again.
    const bool written = transfer.file && std::fclose(std::exchange(transfer.file, nullptr)) == 0;
    WebReply& reply = transfer.reply;
    // An earlier fault keeps its own text, and the destructor removes the ".part".
    if (!reply.IsGood()) return;
    const WebRequest& request = transfer.request;
    const auto& seal = request.seal;
    std::error_code error;
    if (seal && !IsSigned(transfer.sum.Digest(), seal->signature, seal->key)) {
      reply.error = "the signature does not hold";
      reply.fault = WebReply::Fault::Seal;
    } else if (written) {
      std::filesystem::rename(transfer.Beside(), request.file, error);
    }
    // A refused signature leaves here too, with its own fault, since no rename was tried and
    // `error` is empty. If the file was not fully written, the disk is named instead, as the sum
    // proves nothing about it.
    if (written && !error) return;
    reply.error = "the file cannot be written";
    reply.fault = WebReply::Fault::Disk;
  }

  CURLM* multi_;
  std::mutex lock_;
  std::vector<std::unique_ptr<Transfer>> asked_;        // not yet seen by the thread
  std::map<CURL*, std::unique_ptr<Transfer>> running_;  // the thread's own
  std::jthread thread_;                                 // last: it uses all of the above
};
}  // namespace

void Send(WebRequest request, std::function<void(const WebReply&)> answer) {
  if (!request.address.starts_with("https://")) {
    AnswerLater([answer = std::move(answer)] { answer({0, "not an https address", ""}); });
    return;
  }
  if (Peer()) {
    // The peer is asked at once, inside Send; its reply still takes the way through AnswerLater.
    AnswerLater([answer = std::move(answer), reply = Peer()(request)] { answer(reply); });
    return;
  }
  if (!Build::Flag("online")) {
    AnswerLater([answer = std::move(answer)] { answer({0, "this build has no server", ""}); });
    return;
  }
  // Made by the first request that gets this far, so the thread does not exist before.
  static Network network;
  auto transfer = std::make_unique<Transfer>();
  transfer->request = std::move(request);
  transfer->answer = std::move(answer);
  network.Start(std::move(transfer));
}

// An empty function leads back to the network.
void UseWebPeer(std::function<WebReply(const WebRequest&)> peer) { Peer() = std::move(peer); }
