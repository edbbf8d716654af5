/*
 * Runs HTTP transfers through curl on one background thread and hands the answers back. Http::Send
 * queues a State and wakes the thread, which starts the transfer, gathers headers and body through
 * callbacks and finally sets `done`. The sender then either finds its HttpCall ready or gets its
 * callback posted to the main thread. Both sides share ownership of the State, so dropping an
 * HttpCall only asks for the end of the transfer and never frees memory that curl still uses.
 */
#include "engine/http.h"

#include <curl/curl.h>

#include "base/main_thread.h"
#include "base/numbers.h"
#include "base/simulated_time.h"
#include "base/wake.h"

namespace Engine {

// Until `done` is set, `response` belongs to the HTTP thread. Setting that atomic last also makes
// the finished response visible to a thread that has read it as true.
struct HttpCall::State {
    HttpRequest request;
    HttpResponse response;
    std::atomic<bool> done = false;
    std::atomic<bool> cancelled = false;
    std::atomic<uint64_t> transferredBytes = 0;
    Function<void(HttpResponse)> callback;
    CURL* curl = nullptr;
    curl_slist* headers = nullptr;
    char reason[CURL_ERROR_SIZE] = "";
    // Tells an answer that was refused for its length from a cancelled one, as both end by
    // ReceiveBody returning 0.
    bool isTooLong = false;
    bool wasReadyCalled = false;
};

namespace {

using State = HttpCall::State;

// curl gives the byte count in the third parameter; the second is always 1. Returning less than
// that count makes curl fail the transfer.
size_t ReceiveBody(char* data, size_t, size_t size, void* to) {
    auto& state = *static_cast<State*>(to);
    auto& body = state.response.body;
    // With a maxBytes of 10, a body of 8 bytes may take 2 more but not 3.
    if (state.cancelled || body.size() + size > state.request.maxBytes) {
        state.isTooLong = !state.cancelled;
        return 0;
    }
    body.insert(body.end(), data, data + size);
    return size;
}

size_t ReceiveHeader(char* data, size_t, size_t size, void* to) {
    auto& headers = static_cast<State*>(to)->response.headers;
    std::string_view line(data, size);
    if (line.starts_with("HTTP/")) headers.clear();  // so far they were those of a redirect
    // The blank line after the headers has no colon, nor has an ordinary status line.
    size_t colon = line.find(':');
    if (colon == line.npos) return size;
    std::string name(line.substr(0, colon));
    // Header() compares names exactly, so they are stored in one form, whatever the server sent.
    std::ranges::transform(
        name, name.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    auto value = line.substr(colon + 1);
    while (!value.empty() && (value.front() == ' ' || value.front() == '\t')) value.remove_prefix(1);
    while (!value.empty() && (value.back() == '\r' || value.back() == '\n' || value.back() == ' ')) {
        value.remove_suffix(1);
    }
    // The length is only a hint that saves growing the buffer. It is capped by maxBytes, so a huge
    // claim can't reserve more than the body may fill. Without a valid number, nothing is
    // reserved.
    if (name == "content-length") {
        auto& state = *static_cast<State*>(to);
        state.response.body.reserve(
            std::min<size_t>(ParseNumber<uint64_t>(value).value_or(0), state.request.maxBytes));
    }
    headers.emplace_back(std::move(name), value);
    return size;
}

// Also ends a cancelled request for which no data arrives, where ReceiveBody isn't called.
int ReportProgress(void* of, curl_off_t, curl_off_t down, curl_off_t, curl_off_t up) {
    auto& state = *static_cast<State*>(of);
    state.transferredBytes = uint64_t(down + up);
    return state.cancelled;  // true ends the transfer
}

// Runs all requests on one thread. Connections are kept and used again.
class HttpThread {
public:
    HttpThread() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        _multi = curl_multi_init();
        // As many as browsers open. If a server gets too many connections at once, it drops some of them,
        // and each of these is only tried again after a second.
        curl_multi_setopt(_multi, CURLMOPT_MAX_HOST_CONNECTIONS, 6L);
        // One less is kept for later requests. If the server has been started again meanwhile, newer versions
        // of curl try up to six connections, and one of them has to be new.
        curl_multi_setopt(_multi, CURLMOPT_MAXCONNECTS, 5L);
        // Started last, because Run uses _multi at once.
        std::thread([this] { Run(); }).detach();
    }

    std::atomic<int> expectedAnswers = 0;  // without long polls

    void Add(std::shared_ptr<State> state) {
        if (SimulatedTime::Elapsed()) state->request.isLongPoll = false;  // then servers answer at once
        // Counted before the request is queued. Otherwise the thread could finish it and count
        // down first, and IsIdle could be true just after a Send.
        if (!state->request.isLongPoll) ++expectedAnswers;
        {
            std::lock_guard hold(_lock);
            _newRequests.push_back(std::move(state));
        }
        // If the thread isn't polling at this moment, its next poll returns at once, so a request
        // added in between doesn't wait.
        curl_multi_wakeup(_multi);
    }
    void Wake() { curl_multi_wakeup(_multi); }

private:
    void Run() {
        for (;;) {
            std::vector<std::shared_ptr<State>> added;
            {
                std::lock_guard hold(_lock);
                // Taking the whole list keeps the lock short; senders don't wait while the
                // requests are set up.
                added.swap(_newRequests);
            }
            for (auto& state : added) BeginRequest(std::move(state));
            int active = 0;
            curl_multi_perform(_multi, &active);
            int left = 0;
            while (CURLMsg* message = curl_multi_info_read(_multi, &left)) {
                if (message->msg == CURLMSG_DONE) EndRequest(message->easy_handle, message->data.result);
            }
            // Sleeps until a connection has something to do, a wakeup comes or a second has
            // passed.
            curl_multi_poll(
                _multi, /*extra_fds=*/nullptr, /*extra_nfds=*/0, /*timeout_ms=*/1000, /*numfds=*/nullptr);
        }
    }

    void BeginRequest(std::shared_ptr<State> state) {
        auto& s = *state;
        CURL* curl = curl_easy_init();
        s.curl = curl;
        auto& request = s.request;
        curl_easy_setopt(curl, CURLOPT_URL, request.url.c_str());
        // Other schemes, such as file, fail in curl and are reported as HttpError::Connection.
        curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
        // Keeps curl from using signals for timeouts, which don't go well with several threads.
        curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, s.reason);
        // Other methods get the redirect itself as their answer. Its status is below 400, so Ok()
        // is true for it.
        curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, request.method == "GET" ? 1L : 0L);
        curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 5L);
        // 1.5 seconds become 1500; 0 stays 0, which curl takes as no limit.
        curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, long(request.timeoutSeconds * 1000));
        const bool isLocal = request.url.starts_with("http://127.");
        // A proxy that is set in the environment is only meant for other machines.
        if (isLocal) curl_easy_setopt(curl, CURLOPT_PROXY, "");
        // Compressing the answer only pays if it crosses a network.
        curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, isLocal ? "identity" : "");
        curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, ReceiveBody);
        curl_easy_setopt(curl, CURLOPT_WRITEDATA, &s);
        curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, ReceiveHeader);
        curl_easy_setopt(curl, CURLOPT_HEADERDATA, &s);
        curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, ReportProgress);
        curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &s);
        // Without this curl never calls ReportProgress.
        curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
        if (request.method != "GET") {
            curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.c_str());
            // The size is given explicitly because the body may contain zero bytes. curl doesn't
            // copy the body, so it has to stay unchanged in the State during the transfer.
            curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
            curl_easy_setopt(curl, CURLOPT_POSTFIELDS,
                request.body.empty() ? "" : reinterpret_cast<const char*>(request.body.data()));
        }
        s.headers = curl_slist_append(nullptr, "Expect:");  // sends the body without asking the server first
        for (auto& [name, value] : request.headers) {
            s.headers = curl_slist_append(s.headers, (name + ": " + value).c_str());
        }
        curl_easy_setopt(curl, CURLOPT_HTTPHEADER, s.headers);
        // Keeps the State alive while curl holds raw pointers into it. `s` stays valid, as only
        // the pointer is moved.
        _runningRequests[curl] = std::move(state);
        curl_multi_add_handle(_multi, curl);
    }

    void EndRequest(CURL* curl, CURLcode result) {
        // Takes over the ownership, so the State lives to the end of this method even if the
        // sender has dropped it.
        auto state = std::move(_runningRequests[curl]);
        _runningRequests.erase(curl);
        auto& response = state->response;
        long status = 0;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        response.status = int(status);
        if (result != CURLE_OK) {
            // These are failures after an answer had begun. A receive error with status 0 means
            // that nothing came, so it counts as a connection error, and so does a timeout at
            // whatever point.
            const bool isDataError = state->isTooLong || result == CURLE_PARTIAL_FILE ||
                result == CURLE_BAD_CONTENT_ENCODING || (result == CURLE_RECV_ERROR && status != 0);
            response.error = isDataError ? HttpError::Data : HttpError::Connection;
            if (state->isTooLong) {
                response.message = "The answer is too long";
            } else if (state->reason[0]) {
                response.message = state->reason;
            } else {
                response.message = curl_easy_strerror(result);
            }
        } else if (status >= 400) {
            response.error = HttpError::Protocol;
            response.message = Concat("HTTP status ", status);
        }
        // curl wants the handle removed before it is cleaned up, and the header list kept until
        // the transfer is over.
        curl_multi_remove_handle(_multi, curl);
        curl_easy_cleanup(curl);
        curl_slist_free_all(state->headers);
        // From here on the sender may move the response away, so this thread no longer touches it.
        state->done = true;
        if (state->callback) {
            MainThread::Post([state] {
                if (!state->cancelled) state->callback(std::move(state->response));
            });
        }
        // Comes after the post, so when IsIdle turns true the callback is at least queued, though
        // it may not have run.
        if (!state->request.isLongPoll) --expectedAnswers;
        MainThread::Wake();
    }

    CURLM* _multi;
    std::mutex _lock;
    // Guarded by _lock. _runningRequests needs no lock, as only the HTTP thread uses it.
    std::vector<std::shared_ptr<State>> _newRequests;
    std::unordered_map<CURL*, std::shared_ptr<State>> _runningRequests;
};

HttpThread& SharedThread() {
    static HttpThread& thread = *new HttpThread;  // never destroyed, because its thread goes on until the end
    return thread;
}

}

// Gives the first of several headers with the same name. A missing header looks the same as an
// empty one.
std::string_view HttpResponse::Header(std::string_view name) const {
    for (auto& [header, value] : headers) {
        if (header == name) return value;
    }
    return {};
}

HttpCall& HttpCall::operator=(HttpCall&& other) noexcept {
    if (this != &other) {
        // The request being replaced would otherwise go on with nobody to take its answer.
        Cancel();
        _state = std::move(other._state);
    }
    return *this;
}

bool HttpCall::Ready() const {
    // An empty or cancelled call counts as ready, so a loop that waits for it ends; Result() then
    // throws.
    if (!_state) return true;
    // In simulated time, the first call always returns false. So the frame that gets the answer doesn't
    // depend on how fast the threads run.
    const bool isFirstCall = !std::exchange(_state->wasReadyCalled, true);
    if (isFirstCall && SimulatedTime::Elapsed()) return false;
    return _state->done;
}

HttpResponse HttpCall::Result() {
    if (!_state || !_state->done) throw InvalidOperation("The request has no answer yet");
    return std::move(_state->response);
}

uint64_t HttpCall::TransferredBytes() const {
    return _state ? _state->transferredBytes.load() : 0;
}

void HttpCall::Cancel() {
    // Empties this call at once, while the thread ends the transfer later, when a callback sees
    // the flag. Waking it avoids waiting for the poll to time out.
    auto state = std::exchange(_state, nullptr);
    if (!state || state->done) return;
    state->cancelled = true;
    SharedThread().Wake();
}

HttpCall Http::Send(HttpRequest request) {
    auto state = std::make_shared<State>();
    state->request = std::move(request);
    SharedThread().Add(state);
    return HttpCall(std::move(state));
}

// Gives out no HttpCall, so such a request can't be cancelled.
void Http::Send(HttpRequest request, Function<void(HttpResponse)> done) {
    auto state = std::make_shared<State>();
    state->request = std::move(request);
    state->callback = std::move(done);
    SharedThread().Add(std::move(state));
}

bool Http::IsIdle() {
    return SharedThread().expectedAnswers == 0;
}

}
