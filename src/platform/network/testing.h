// A game server for tests. It answers every request with a success, or with what the test has set for its
// route, also in batches. It remembers the requests, and the test can let some of them fail.
#pragma once
#include <httplib.h>

#include "base/pool.h"
#include "engine/http.h"
#include "platform/foundation/api/records/batches.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"
#include "platform/network/network_service.h"
#include "wire/serializers.h"

namespace Kindrel::Testing {

class PretendServer {
public:
    using Handler = std::function<void(const httplib::Request&, httplib::Response&)>;
    struct Call {
        std::string method, route, nonce, signature, token;
        Bytes body;
    };

    PretendServer() {
        CommonServiceFactory::Register<ISerializer>(_serializer);
        auto handle = [this](auto& request, auto& response) { Handle(request, response); };
        _server.Get(".*", handle).Post(".*", handle).Put(".*", handle).Delete(".*", handle);
        _server.set_keep_alive_max_count(1);  // otherwise it couldn't stop before the client disconnects
        _port = _server.bind_to_any_port("127.0.0.1");
        _thread = std::thread([this] { _server.listen_after_bind(); });
        while (!_server.is_running()) std::this_thread::yield();

        auto network = Network();
        network->BaseUrl = Address();
        // The time of a test runs faster than the network, so requests would time out too early.
        network->NetworkTimeoutSeconds = 1e9;
    }
    ~PretendServer() {
        Release();
        _server.stop();
        _thread.join();
    }

    std::string Address() const { return Concat("http://127.0.0.1:", _port); }
    static Ref<NetworkService> Network() { return CommonServiceFactory::GetService<NetworkService>(); }

    // Sets the answer to all further requests to this route.
    void Answer(const std::string& route, Ref<Response> answer) {
        std::lock_guard hold(_lock);
        _answers[route] = _serializer->Serialize(*answer);
    }
    // Sets what happens to the next calls instead of an answer. With nullptr, the server answers normally.
    // Calls that only check the connection don't count.
    void SetFaults(std::vector<Handler> faults) {
        std::lock_guard hold(_lock);
        _faults.assign(faults.begin(), faults.end());
    }

    // ---- Faults ----

    static Handler Reply(const Response& answer, int status = 200) {
        const Bytes body = Serializers().Serialize(answer);
        return [body = std::string(AsChars(body)), status](auto&, auto& response) {
            response.status = status;
            response.set_content(body, "application/x-protobuf");
        };
    }
    // An error without content, an answer that breaks off, and no answer at all.
    static Handler Status(int status) {
        return [status](auto&, auto& response) { response.status = status; };
    }
    static Handler CutShort() {
        return [](auto&, auto& response) {
            response.set_content_provider(100, "application/x-protobuf", [](size_t, size_t, auto& sink) {
                sink.write("\x10", 1);
                return false;
            });
        };
    }
    Handler Silence() {
        return Held([](auto&, auto&) {});
    }
    // This answer waits until Release(). So the test decides what happens while the request is under way.
    Handler Held(Handler answer) {
        return [this, answer = std::move(answer)](auto& request, auto& response) {
            {
                std::unique_lock hold(_lock);
                _released.wait(hold, [this] { return _isReleased; });
            }
            answer(request, response);
        };
    }
    void Release() {
        {
            std::lock_guard hold(_lock);
            _isReleased = true;
        }
        _released.notify_all();
    }

    // The HTTP calls, without those that only check the connection.
    std::vector<Call> Calls() const {
        std::lock_guard hold(_lock);
        return _calls;
    }
    // The requests in these calls. A batch contains several.
    std::vector<std::string> Routes() const {
        std::lock_guard hold(_lock);
        return _routes;
    }
    // How many calls have only checked the connection, and the status of the answers to them.
    int CheckCount() const { return _checks; }
    std::atomic<int> CheckStatus = 200;

    static void RunUntil(const std::function<bool()>& condition, double secondsAFrame = 0.001,
        std::source_location where = std::source_location::current()) {
        Testing::RunUntil(condition, secondsAFrame, where);
    }
    // Makes frames in which something could happen that mustn't. After each, all answers arrive.
    static void Pass(int frames, double secondsAFrame = 0.01,
        std::source_location where = std::source_location::current()) {
        for (int i = 0; i < frames; ++i) {
            Frame::Step(secondsAFrame);
            RunUntil([] { return Engine::Http::IsIdle() && TryFinishPoolWork(); }, 0, where);
        }
    }

private:
    void Handle(const httplib::Request& request, httplib::Response& response) {
        auto route = request.path.substr(1);
        response.set_header("Date", "Sat, 01 Jan 2050 12:00:00 GMT");
        if (route == "clientcheck") {
            ++_checks;
            response.status = CheckStatus;
            return;
        }
        Handler fault;
        {
            std::lock_guard hold(_lock);
            _calls.push_back({request.method, route, request.get_param_value("c_nonce"),
                request.get_header_value("X-Kindrel-Signature"),
                request.get_header_value("X-Kindrel-SessionToken"), AsBytes(request.body)});
            if (!_faults.empty()) {
                fault = std::move(_faults.front());
                _faults.pop_front();
            }
        }
        if (fault) return fault(request, response);
        response.set_content(
            std::string(AsChars(ProcessRequest(route, AsBytes(request.body)))), "application/x-protobuf");
    }

    Bytes ProcessRequest(const std::string& route, const Bytes& body) {
        if (route.starts_with("$batch")) {
            BatchedResponse batch;
            for (auto& part : _serializer->Deserialize<std::vector<Ref<BatchedRequest>>>(body)) {
                batch.Data.push_back(ProcessRequest(part->MethodName.Str(), part->Content));
            }
            return _serializer->Serialize(batch);
        }
        std::lock_guard hold(_lock);
        _routes.push_back(route);
        auto found = _answers.find(route);
        return found == _answers.end() ? _serializer->Serialize(Response()) : found->second;
    }

    Ref<ISerializer> _serializer = Make<Serializers>();
    httplib::Server _server;
    int _port = 0;
    std::thread _thread;
    mutable std::mutex _lock;
    std::condition_variable _released;
    bool _isReleased = false;
    std::map<std::string, Bytes> _answers;
    std::deque<Handler> _faults;
    std::vector<Call> _calls;
    std::vector<std::string> _routes;
    std::atomic<int> _checks = 0;
};

}
