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
#include "platform/foundation/tellable_route.h"
#include "server/core/archives.h"
#include "server/core/collector.h"
#include "server/core/content.h"
#include "server/core/downloads.h"
#include "server/core/router.h"

namespace Lexaro::Server {

static constexpr const char* MimeType = "application/x-protobuf";

namespace {

// What comes and goes on a connection. A request has to come in time: who sends it byte by byte keeps nobody waiting. Nor may it
// be longer than any that a client sends, whatever it says of its own length. Nothing here says "override": the library's versions
// ask by different names.
class Line : public httplib::Stream {
    using Clock = std::chrono::steady_clock;

public:
    explicit Line(int socket) : _socket(socket) {}

    void MayTake(Clock::duration time) { _end = Clock::now() + time; }
    void MayBring(size_t bytes) { _left = bytes; }
    bool is_readable() const { return _from < _to; }
    bool is_writable() const { return IsReady(POLLOUT, Clock::now() + std::chrono::seconds(5)); }
    bool wait_readable() const { return is_readable() || IsReady(POLLIN, _end); }
    bool wait_writable() const { return is_writable(); }
    time_t duration() const { return 0; }
    ssize_t read(char* to, size_t most) {
        if (_left == 0) return -1;
        if (_from == _to) {
            const ssize_t got = wait_readable() ? recv(_socket, _bytes, sizeof _bytes, 0) : -1;
            if (got <= 0) return got;
            _from = 0, _to = size_t(got);
        }
        const size_t size = std::min({most, _to - _from, _left});
        std::copy_n(_bytes + _from, size, to);
        _from += size, _left -= size;
        return ssize_t(size);
    }
    bool IsUsedUp() const { return _left == 0; }
    ssize_t write(const char* from, size_t size) {
        return is_writable() ? send(_socket, from, size, MSG_NOSIGNAL) : -1;
    }
    void get_remote_ip_and_port(std::string&, int&) const {}
    void get_local_ip_and_port(std::string&, int&) const {}
    socket_t socket() const { return _socket; }

private:
    bool IsReady(short what, Clock::time_point end) const {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now());
        pollfd waiting{_socket, what, 0};
        return left.count() > 0 && poll(&waiting, 1, int(left.count())) > 0;
    }

    const int _socket;
    Clock::time_point _end;
    char _bytes[1 << 12];
    size_t _from = 0, _to = 0, _left = 0;
};

// As it was sent, without the line's beginning: what stands before the question mark, and behind it.
std::pair<std::string_view, std::string_view> PathAndQuery(const httplib::Request& request) {
    std::string_view path = request.target, query;
    if (size_t mark = path.find('?'); mark != path.npos) {
        query = path.substr(mark + 1);
        path = path.substr(0, mark);
    }
    path.remove_prefix(std::min(size_t(1), path.size()));
    return {path, query};
}

// JSON and MessagePack can take a hundred times as much memory as they have bytes. All else is records, and pictures.
size_t LongestBody(std::string_view path) {
    if (path == "event") return 256 << 10;  // clients send a hundred events at most
    const bool isShort =
        path == "register" || path.starts_with("v1/") || path == "push" || path.starts_with("push/");
    return isShort ? 64 << 10 : 9 << 20;
}

constexpr int MostThreads = 300;  // then others wait
std::atomic<int> runningThreads = 0;

// The body of a request that was refused hasn't been read: it would be taken for the next one.
thread_local bool isRefused = false;

class HttpServer : public httplib::Server {
    bool process_and_close_socket(socket_t socket) override {
        static constexpr auto LongestPause = std::chrono::milliseconds(5000),
                              PauseInACrowd = std::chrono::milliseconds(500);
        static constexpr auto LongestRequest = std::chrono::seconds(10),
                              RequestInACrowd = std::chrono::seconds(1);
        static constexpr size_t LongestHeaders = 64 << 10;
        Line line(socket);
        isRefused = false;
        auto begin = [&](httplib::Request& request) {
            line.MayBring(LongestBody(PathAndQuery(request).first));
            if (request.ranges.size() <= 1) return;
            // or the same piece, asked for a hundred times, would be joined in memory: all of it is sent once
            request.ranges.clear();
            request.headers.erase("Range");
        };
        for (bool isOver = false; !isOver && !isRefused;) {
            line.MayTake(runningThreads > MostThreads / 2 ? PauseInACrowd : LongestPause);
            if (!line.wait_readable()) break;
            line.MayTake(runningThreads > MostThreads / 2 ? RequestInACrowd : LongestRequest);
            line.MayBring(LongestHeaders);
            if (!Process(*this, line, isOver, begin) || line.IsUsedUp()) break;
        }
        shutdown(socket, SHUT_RDWR);
        close(socket);
        return true;
    }

    // Newer versions of the library want to be told both ends of the connection, too.
    static bool Process(auto& server, Line& line, bool& isOver, const auto& begin) {
        if constexpr (requires { server.process_request(line, false, isOver, begin); }) {
            return server.process_request(line, false, isOver, begin);
        } else {
            return server.process_request(line, "", 0, "", 0, false, isOver, begin);
        }
    }
};

// Each connection has a thread to itself: many only wait for news.
class Threads : public httplib::TaskQueue {
    // newer versions of the library ask whether it was
    using Taken = decltype(std::declval<httplib::TaskQueue>().enqueue({}));

public:
    Taken enqueue(std::function<void()> serve) override {
        std::unique_lock hold(_lock);
        _ended.wait(hold, [] { return runningThreads < MostThreads; });
        ++runningThreads;
        std::thread([this, serve = std::move(serve)] {
            try {
                serve();
            } catch (const std::exception& failure) {
                Log::Error(failure);
            }
            std::lock_guard ending(_lock);
            --runningThreads;
            _ended.notify_all();
        }).detach();
        return Taken(true);
    }
    void shutdown() override {}

private:
    std::mutex _lock;
    std::condition_variable _ended;
};

}

struct Web::Library {
    Router& router;
    TestControl* test;
    Collector collector;
    HttpServer http;

    void Answer(const httplib::Request& request, httplib::Response& response);
    void AnswerCall(const httplib::Request& request, std::string_view path, std::string_view query,
        httplib::Response& response);
};

// A page in a browser on this machine may send requests here, too; but it can't hide where it comes from.
static bool IsFromHere(const httplib::Request& request) {
    static const std::regex here("(http://)?(127\\.0\\.0\\.1|localhost)(:[0-9]+)?");
    auto isHere = [&](const char* header) {
        return !request.has_header(header) || std::regex_match(request.get_header_value(header), here);
    };
    return isHere("Host") && isHere("Origin");
}

Web::Web(Router& router, const std::filesystem::path& data, TestControl* test)
    : _library(new Library{router, test, Collector(data), {}}) {
    auto& http = _library->http;
    auto answer = [this](const httplib::Request& request, httplib::Response& response) {
        _library->Answer(request, response);
    };
    http.set_mount_point("/pictures", (ContentFolder() / "pictures").string());
    http.set_mount_point("/uploads", (data / "uploads").string());
    http.set_mount_point("/pages", (ContentFolder() / "server" / "pages").string());
    http.set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        // no client packs anything, and a little could unpack to a lot
        const bool isPacked = request.has_header("Content-Encoding");
        if (IsFromHere(request) && !isPacked) return httplib::Server::HandlerResponse::Unhandled;
        response.status = isPacked ? 415 : 403;
        isRefused = true;
        return httplib::Server::HandlerResponse::Handled;
    });
    http.Get(".*", answer).Post(".*", answer).Put(".*", answer).Delete(".*", answer).Patch(".*", answer);
    http.set_tcp_nodelay(true);
    http.set_payload_max_length(8 << 20);
    http.new_task_queue = [] { return new Threads(); };
    http.set_socket_options([](int socket) {
        int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
}

Web::~Web() = default;

// The library must not be refused one: newer versions don't try another.
static bool IsFree(int port) {
    const int probe = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), yes = 1;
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
    auto& http = _library->http;
    if (port > 0 && IsFree(port) && http.bind_to_port("127.0.0.1", port)) return port;
    port = http.bind_to_any_port("127.0.0.1");
    if (port <= 0) throw IoError("No port is free on this machine");
    return port;
}

void Web::Serve() {
    _library->http.listen_after_bind();
}

// In whichever pieces the client asks for. One may reach beyond the end, which the library doesn't expect: it would promise too much.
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

void Web::Library::Answer(const httplib::Request& request, httplib::Response& response) try {
    const auto [path, query] = PathAndQuery(request);
    if (path == "clientcheck") {
        response.status = 200;
        // a client that never gets through its start: yes, if it has seen errors
    } else if (path.starts_with("device/CanCleanCache/")) {
        response.set_content(
            path.ends_with("/True") ? R"({"Data": "clear-cache"})" : R"({"Data": ""})", "application/json");
    } else if (auto package =
                   path.starts_with("downloads/") ? DownloadNamed(path.substr(10)) : std::nullopt) {
        SendFile(*package, request, response);
    } else if (auto archive = path.starts_with("archives/") ? ArchiveAt(path.substr(9)) : std::nullopt) {
        SendFile(*archive, request, response);
    } else if (test && path == "test") {
        test->Set(request.params);
    } else if (test && path == "test/routes") {
        std::string lines;
        for (auto& route : router.AllRoutes()) {
            lines += Concat(EnumName(route.endpoint.Method), ' ', route.endpoint.Path, ' ',
                route.body ? route.body->FullName() : "", '\n');
        }
        response.set_content(lines, "text/plain");
    } else if (path == "push" || path.starts_with("push/")) {
        if (SimulatedTime::Elapsed()) router.RunErrands();  // nobody else does while clients only wait
        auto answer = router.push.Handle(request.method, path, query, request.body);
        response.status = answer.status;
        response.set_content(answer.text, "application/json");
    } else {
        AnswerCall(request, path, query, response);
    }
    // the request may have met a step of the clock
    response.set_header("Date", Clock::Instance()->ServerTime().ToString());
} catch (const std::exception& failure) {  // the client tries again
    Log::Error(failure, {{"path", TellableRoute(request.path)}});
    response.status = 503;
}

// What a test has happen to an answer on its way.
static void Spoil(const std::string& fault, httplib::Response& response) {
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

void Web::Library::AnswerCall(const httplib::Request& request, std::string_view path, std::string_view query,
    httplib::Response& response) {
    std::string token = request.get_header_value("X-Kindrel-SessionToken"),
                signature = request.get_header_value("X-Kindrel-Signature");
    auto answer = [&] {
        if (auto taken = collector.Handle({request.method, path, request.body,
                request.get_header_value("x-corvane-quellon-auth"), [&] { return router.UserOf(token); }})) {
            response.status = taken->status;
            return response.set_content(taken->body, taken->type);
        }
        const Text guest =
            token.empty() ? request.get_header_value(CommonConstants::Api::GuestIdHeaderKey) : "";
        int64_t purse = 0;
        Bytes bytes = router.Answer(
            {*ParseEnum<HttpMethod>(request.method, true), path, query, token, signature, request.body, guest,
                request.get_header_value(CommonConstants::Api::EncryptedHeaderKey) == "true", &purse});
        if (purse) response.set_header(CommonConstants::Api::PurseHeaderKey, std::to_string(purse));
        response.set_content(std::string(AsChars(bytes)), MimeType);
        if (auto account = guest.Empty() ? std::nullopt : router.FindGuest(guest)) {
            response.set_header(CommonConstants::Api::GuestUserIdHeaderKey, std::to_string(account->first));
            response.set_header(CommonConstants::Api::SessionTokenHeaderKey, account->second.Str());
        }
    };
    Fault fault = test ? test->Next(path) : Fault{};
    if (fault.status) {
        response.status = fault.status;
        if (fault.status == 569) {
            response.set_content(
                std::string(AsChars(Pack(*Response::Failure(Errors::General::Maintenance)))), MimeType);
        }
        return;
    }
    answer();
    if (fault.kind == "twice") answer();
    Spoil(fault.kind, response);
}

}
