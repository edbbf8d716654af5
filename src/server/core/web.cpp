#include "server/core/web.h"

#include <httplib.h>
#include <poll.h>
#include <sys/socket.h>

#include <fstream>
#include <regex>

#include "base/simulated_time.h"
#include "platform/foundation/api/common_constants.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/foundation/route_without_secrets.h"
#include "server/core/archives.h"
#include "server/core/collector.h"
#include "server/core/content.h"
#include "server/core/downloads.h"
#include "server/core/router.h"

namespace Lexaro::Server {

static constexpr const char* MimeType = "application/x-protobuf";

namespace {

// The data of one connection, within limits for each request. A request has to arrive in time, so that a
// client that sends single bytes doesn't occupy a thread. It can't be longer than those of real clients,
// whatever length it claims.
//
// The functions aren't marked "override", because versions of the library have different names for them.
class LimitedStream : public httplib::Stream {
    using Clock = std::chrono::steady_clock;

public:
    explicit LimitedStream(int socket) : _socket(socket) {}

    // Reading fails after this time.
    void SetTimeLimit(Clock::duration time) { _deadline = Clock::now() + time; }
    // Reading fails after so many bytes.
    void SetByteLimit(size_t bytes) { _bytesLeft = bytes; }
    bool is_readable() const { return _from < _to; }
    bool is_writable() const { return IsReady(POLLOUT, Clock::now() + std::chrono::seconds(5)); }
    bool wait_readable() const { return is_readable() || IsReady(POLLIN, _deadline); }
    bool wait_writable() const { return is_writable(); }
    time_t duration() const { return 0; }
    ssize_t read(char* to, size_t maxBytes) {
        if (_bytesLeft == 0) return -1;
        if (_from == _to) {
            const ssize_t received = wait_readable() ? recv(_socket, _bytes, sizeof _bytes, 0) : -1;
            if (received <= 0) return received;
            _from = 0;
            _to = size_t(received);
        }
        const size_t size = std::min({maxBytes, _to - _from, _bytesLeft});
        std::copy_n(_bytes + _from, size, to);
        _from += size;
        _bytesLeft -= size;
        return ssize_t(size);
    }
    bool HasReachedByteLimit() const { return _bytesLeft == 0; }
    ssize_t write(const char* from, size_t size) {
        return is_writable() ? send(_socket, from, size, MSG_NOSIGNAL) : -1;
    }
    void get_remote_ip_and_port(std::string&, int&) const {}
    void get_local_ip_and_port(std::string&, int&) const {}
    socket_t socket() const { return _socket; }

private:
    bool IsReady(short event, Clock::time_point end) const {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now());
        pollfd waiting{_socket, event, 0};
        return left.count() > 0 && poll(&waiting, 1, int(left.count())) > 0;
    }

    const int _socket;
    Clock::time_point _deadline;
    // Bytes that were received. Those from _from to _to haven't been read yet.
    char _bytes[1 << 12];
    size_t _from = 0, _to = 0;
    size_t _bytesLeft = 0;  // how many bytes may still be read
};

// The path without its first slash, and the query behind the question mark, both as they were sent.
std::pair<std::string_view, std::string_view> PathAndQuery(const httplib::Request& request) {
    std::string_view path = request.target, query;
    if (size_t mark = path.find('?'); mark != path.npos) {
        query = path.substr(mark + 1);
        path = path.substr(0, mark);
    }
    path.remove_prefix(std::min(size_t(1), path.size()));
    return {path, query};
}

// The longest body that a request may have, in bytes. When JSON and MessagePack are read, they can take a
// hundred times as much memory as they are long. All other bodies are records, which may hold pictures.
size_t MaxBodyBytes(std::string_view path) {
    if (path == "event") return 256 << 10;  // clients send a hundred events at most
    const bool isShort =
        path == "register" || path.starts_with("v1/") || path == "push" || path.starts_with("push/");
    return isShort ? 64 << 10 : 9 << 20;
}

constexpr int MaxThreads = 300;  // then new connections wait
std::atomic<int> runningThreads = 0;
bool IsCrowded() {
    return runningThreads > MaxThreads / 2;
}

// Set when the current request was refused before its body was read. The connection is closed then, because
// the body would be taken for the next request.
thread_local bool isRefused = false;

class HttpServer : public httplib::Server {
    bool process_and_close_socket(socket_t socket) override {
        static constexpr auto MaxPause = std::chrono::milliseconds(5000);
        static constexpr auto MaxPauseInACrowd = std::chrono::milliseconds(500);
        static constexpr auto MaxRequestTime = std::chrono::seconds(10);
        static constexpr auto MaxRequestTimeInACrowd = std::chrono::seconds(1);
        static constexpr size_t MaxHeaderBytes = 64 << 10;
        LimitedStream line(socket);
        isRefused = false;
        // The library calls this when it has read the headers of a request.
        auto prepareForBody = [&](httplib::Request& request) {
            line.SetByteLimit(MaxBodyBytes(PathAndQuery(request).first));
            if (request.ranges.size() <= 1) return;
            // If a client asks for several parts of a file, it gets the whole file. The library would join
            // the parts in memory, and they may be the same part a hundred times.
            request.ranges.clear();
            request.headers.erase("Range");
        };
        for (bool isOver = false; !isOver && !isRefused;) {
            line.SetTimeLimit(IsCrowded() ? MaxPauseInACrowd : MaxPause);
            if (!line.wait_readable()) break;
            line.SetTimeLimit(IsCrowded() ? MaxRequestTimeInACrowd : MaxRequestTime);
            line.SetByteLimit(MaxHeaderBytes);
            const bool isAnswered = Process(*this, line, isOver, prepareForBody);
            if (!isAnswered || line.HasReachedByteLimit()) break;
        }
        shutdown(socket, SHUT_RDWR);
        close(socket);
        return true;
    }

    // Newer versions of the library also take the addresses of both ends of the connection.
    static bool Process(auto& server, LimitedStream& line, bool& isOver, const auto& prepareForBody) {
        if constexpr (requires { server.process_request(line, false, isOver, prepareForBody); }) {
            return server.process_request(line, /*close_connection=*/false, isOver, prepareForBody);
        } else {
            return server.process_request(line, /*remote_addr=*/"", /*remote_port=*/0, /*local_addr=*/"",
                /*local_port=*/0, /*close_connection=*/false, isOver, prepareForBody);
        }
    }
};

// Gives each connection a thread of its own, because many connections only wait for events.
class ThreadPerConnection : public httplib::TaskQueue {
    // This is void, or bool in newer versions of the library, which ask whether the connection was accepted.
    using EnqueueResult = decltype(std::declval<httplib::TaskQueue>().enqueue({}));

public:
    EnqueueResult enqueue(std::function<void()> serve) override {
        std::unique_lock hold(_lock);
        _ended.wait(hold, [] { return runningThreads < MaxThreads; });
        if (!TryToStartThread(serve)) {
            Log::Error("The system refuses a new thread, so a connection has to wait");
            do {
                _ended.wait_for(hold, std::chrono::milliseconds(100));
            } while (!TryToStartThread(serve));
        }
        return EnqueueResult(true);
    }
    void shutdown() override {}

private:
    // To be called with the lock.
    static bool TryToStartThread(const std::function<void()>& serve) {
        try {
            std::thread(&Run, serve).detach();
        } catch (const std::system_error&) {
            return false;
        }
        ++runningThreads;
        return true;
    }
    static void Run(const std::function<void()>& serve) {
        try {
            serve();
        } catch (const std::exception& failure) {
            Log::Error(failure);
        }
        std::lock_guard ending(_lock);
        --runningThreads;
        _ended.notify_all();
    }

    // Static, because the threads may go on when the library has destroyed this object.
    static inline std::mutex _lock;
    static inline std::condition_variable _ended;
};

}

struct Web::Implementation {
    Router& router;
    TestControl* test;
    Collector collector;
    HttpServer http;

    void Answer(const httplib::Request& request, httplib::Response& response);
    void AnswerCall(const httplib::Request& request, std::string_view path, std::string_view query,
        httplib::Response& response);
    void AnswerWithFaults(const httplib::Request& request, std::string_view path, std::string_view query,
        httplib::Response& response);
};

// Whether a request comes from a program on this machine, and not from a web page. Pages in a browser can
// reach this server, too, but the browser adds these headers. When a page loads a picture or a script, only
// "Sec-Fetch-Site" tells.
static bool IsFromThisMachine(const httplib::Request& request) {
    static const std::regex localAddress("(http://)?(127\\.0\\.0\\.1|localhost)(:[0-9]+)?");
    auto isLocal = [&](const char* header) {
        return !request.has_header(header) ||
            std::regex_match(request.get_header_value(header), localAddress);
    };
    return isLocal("Host") && isLocal("Origin") && request.get_header_value("Sec-Fetch-Site") != "cross-site";
}

Web::Web(Router& router, const std::filesystem::path& data, TestControl* test)
    : _implementation(new Implementation{router, test, Collector(data), {}}) {
    auto& http = _implementation->http;
    auto answer = [this](const httplib::Request& request, httplib::Response& response) {
        _implementation->Answer(request, response);
    };
    http.set_mount_point("/pictures", (ContentFolder() / "pictures").string());
    http.set_mount_point("/uploads", (data / "uploads").string());
    http.set_mount_point("/pages", (ContentFolder() / "server" / "pages").string());
    http.set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        // Clients don't compress anything, and a small compressed body could unpack to a huge one.
        const bool isPacked = request.has_header("Content-Encoding");
        if (IsFromThisMachine(request) && !isPacked) return httplib::Server::HandlerResponse::Unhandled;
        response.status = isPacked ? 415 : 403;
        isRefused = true;
        return httplib::Server::HandlerResponse::Handled;
    });
    http.Get(".*", answer).Post(".*", answer).Put(".*", answer).Delete(".*", answer).Patch(".*", answer);
    http.set_tcp_nodelay(true);
    http.set_payload_max_length(8 << 20);
    http.new_task_queue = [] { return new ThreadPerConnection(); };
    http.set_socket_options([](int socket) {
        int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
}

Web::~Web() = default;

// The library must only be given a free port: after a failure, its newer versions don't try another one.
static bool IsFree(int port) {
    const int probe = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(probe, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    const sockaddr_in place{.sin_family = AF_INET,
        .sin_port = htons(uint16_t(port)),
        .sin_addr = {htonl(INADDR_LOOPBACK)},
        .sin_zero = {}};
    const bool isFree = bind(probe, reinterpret_cast<const sockaddr*>(&place), sizeof place) == 0;
    close(probe);
    return isFree;
}

int Web::Bind(int port) {
    auto& http = _implementation->http;
    if (port > 0 && IsFree(port) && http.bind_to_port("127.0.0.1", port)) return port;
    port = http.bind_to_any_port("127.0.0.1");
    if (port <= 0) throw IoError("No port is free on this machine");
    return port;
}

void Web::Serve() {
    _implementation->http.listen_after_bind();
}

// Sends a file, or the ranges of it that the client asks for. A range may reach beyond the end of the
// file. The library doesn't expect that, and would announce more bytes than it sends.
// So such a range is shortened here.
static void SendFile(
    const std::filesystem::path& file, const httplib::Request& request, httplib::Response& response) {
    const auto size = ssize_t(std::filesystem::file_size(file));
    auto& ranges = const_cast<httplib::Ranges&>(request.ranges);
    for (auto& [first, last] : ranges) last = std::min(last, size - 1);
    if (std::ranges::any_of(ranges, [&](auto& range) { return range.first >= size; })) {
        ranges.clear();
        response.status = 416;
        return;
    }
    auto stream = std::make_shared<std::ifstream>(file, std::ios::binary);
    response.set_content_provider(size_t(size), "application/octet-stream",
        [stream](size_t from, size_t length, httplib::DataSink& sink) {
            std::string piece(std::min(length, size_t(1) << 16), '\0');
            return stream->seekg(std::streamoff(from)).read(piece.data(), std::streamsize(piece.size())) &&
                sink.write(piece.data(), piece.size());
        });
}

// Returns the package or archive that a client downloads with this path, or nothing for other paths.
static std::optional<std::filesystem::path> FindDownloadedFile(std::string_view path) {
    static constexpr std::string_view Packages = "downloads/", Archives = "archives/";
    if (path.starts_with(Packages)) return FindDownload(path.substr(Packages.size()));
    if (path.starts_with(Archives)) return FindArchive(path.substr(Archives.size()));
    return std::nullopt;
}

void Web::Implementation::Answer(const httplib::Request& request, httplib::Response& response) try {
    const auto [path, query] = PathAndQuery(request);
    if (path == "clientcheck") {
        response.status = 200;
    } else if (path.starts_with("device/CanCleanCache/")) {
        // A client that has failed to start several times asks whether to clear its cache.
        // It should if it has met errors.
        response.set_content(
            path.ends_with("/True") ? R"({"Data": "clear-cache"})" : R"({"Data": ""})", "application/json");
    } else if (auto file = FindDownloadedFile(path)) {
        SendFile(*file, request, response);
    } else if (test && path == "test") {
        test->Apply(request.params);
    } else if (test && path == "test/routes") {
        std::string lines;
        for (auto& route : router.AllRoutes()) {
            lines += Concat(EnumName(route.endpoint.Method), ' ', route.endpoint.Path, ' ',
                route.bodyType ? route.bodyType->FullName() : "", '\n');
        }
        response.set_content(lines, "text/plain");
    } else if (path == "push" || path.starts_with("push/")) {
        // In simulated time, nothing else runs the errands while clients only wait for events.
        if (SimulatedTime::Elapsed()) router.RunErrands();
        auto answer = router.push.Handle(request.method, path, query, request.body);
        response.status = answer.status;
        response.set_content(answer.text, "application/json");
    } else {
        AnswerWithFaults(request, path, query, response);
    }
    // Set at the end, because the clock may have moved during the request.
    response.set_header("Date", Clock::Instance()->ServerTime().ToString());
} catch (const std::exception& failure) {
    Log::Error(failure, {{"path", RouteWithoutSecrets(request.path)}});
    response.status = 503;  // the client tries again
}

// Damages an answer on its way to the client, as a test has requested.
static void DamageAnswer(const std::string& fault, httplib::Response& response) {
    if (fault == "die") std::_Exit(1);
    if (fault == "silence") std::this_thread::sleep_for(std::chrono::seconds(15));
    if (fault == "garbage") std::ranges::fill(response.body, '\xFF');
    if (fault == "cut") {
        std::string body = std::exchange(response.body, {});
        response.set_content_provider(body.size(), MimeType, [body](size_t, size_t, httplib::DataSink& sink) {
            sink.write(body.data(), body.size() / 2);
            return false;
        });
    }
}

void Web::Implementation::AnswerCall(const httplib::Request& request, std::string_view path,
    std::string_view query, httplib::Response& response) {
    using namespace CommonConstants::Api;
    const std::string token = request.get_header_value("X-Kindrel-SessionToken");
    const std::string signature = request.get_header_value("X-Kindrel-Signature");
    const std::string apiKey = request.get_header_value("x-corvane-quellon-auth");
    auto findCaller = [&] { return router.FindUserBySession(token); };
    const auto collected = collector.Handle({.method = request.method,
        .path = path,
        .body = request.body,
        .apiKey = apiKey,
        .findCaller = findCaller});
    if (collected) {
        response.status = collected->status;
        response.set_content(collected->body, collected->type);
        return;
    }
    const Text guest = token.empty() ? request.get_header_value(GuestIdHeaderKey) : "";
    int64_t purse = 0;
    const Bytes answer = router.Answer({.method = *ParseEnum<HttpMethod>(request.method, true),
        .route = path,
        .query = query,
        .token = token,
        .signature = signature,
        .body = request.body,
        .guest = guest,
        .isObfuscated = request.get_header_value(EncryptedHeaderKey) == "true",
        .purse = &purse});
    if (purse) response.set_header(PurseHeaderKey, std::to_string(purse));
    response.set_content(std::string(AsChars(answer)), MimeType);
    // A guest learns from these headers which account it has got.
    if (auto account = guest.Empty() ? std::nullopt : router.FindGuest(guest)) {
        response.set_header(GuestUserIdHeaderKey, std::to_string(account->first));
        response.set_header(SessionTokenHeaderKey, account->second.Str());
    }
}

// Answers a request, and disturbs the answer as a test has requested.
void Web::Implementation::AnswerWithFaults(const httplib::Request& request, std::string_view path,
    std::string_view query, httplib::Response& response) {
    static constexpr int MaintenanceStatus = 569;
    const Fault fault = test ? test->NextFault(path) : Fault{};
    if (fault.status) {
        response.status = fault.status;
        // The client expects this error in the body, too.
        if (fault.status == MaintenanceStatus) {
            response.set_content(
                std::string(AsChars(Pack(*Response::Failure(Errors::General::Maintenance)))), MimeType);
        }
        return;
    }
    AnswerCall(request, path, query, response);
    if (fault.kind == "twice") AnswerCall(request, path, query, response);
    DamageAnswer(fault.kind, response);
}

}
