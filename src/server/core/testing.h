// A server for tests and benchmarks, and a client that builds its requests like the real one.
#pragma once
#include <curl/curl.h>

#include <fstream>
#include <source_location>

#include "base/encoding.h"
#include "base/guid.h"
#include "base/json.h"
#include "base/unicode.h"
#include "platform/foundation/api/enums/batches.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/batches.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/session.h"
#include "platform/foundation/api/records/sign_in.h"
#include "platform/foundation/request_signing.h"
#include "server/api/server_process.h"
#include "server/core/packing.h"

namespace Lexaro::Server::Testing {

struct Reply {
    int status = 0;  // 0 if the answer is missing or incomplete
    std::string body;
};

// Called by curl for each part of an answer.
inline size_t AppendToBody(char* data, size_t, size_t size, std::string* to) {
    to->append(data, size);
    return size;
}

inline Reply SendHttp(const std::string& method, const std::string& url, std::string_view body = {},
    const std::vector<std::string>& headers = {}) {
    Reply reply;
    CURL* curl = curl_easy_init();
    curl_slist* list = nullptr;
    for (auto& header : headers) list = curl_slist_append(list, header.c_str());
    curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
    curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, method.c_str());
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, list);
    if (method != "GET") {
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE, long(body.size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, body.empty() ? "" : body.data());
    }
    curl_easy_setopt(curl, CURLOPT_TIMEOUT, 120L);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &reply.body);
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, &AppendToBody);
    long status = 0;
    if (curl_easy_perform(curl) == CURLE_OK) curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    reply.status = int(status);
    curl_slist_free_all(list);
    curl_easy_cleanup(curl);
    return reply;
}

// The errors in the log of a server that has run in this folder. Its clients may not have noticed them.
inline std::vector<std::string> ErrorsIn(const std::filesystem::path& data) {
    static constexpr size_t date = std::string_view("2030-01-01 12:00:00.000").size();
    std::vector<std::string> errors;
    std::ifstream log(data / "log" / "log.txt");
    for (std::string line; std::getline(log, line);) {
        if (line.find(" Error ") == date) errors.push_back("The server: " + line.substr(date + 7));
    }
    return errors;
}
// Errors in the logs of servers that have ended. Each of them fails the test.
inline std::vector<std::string> complaints;

// A server with --test. Its folder is removed at the end.
class TestServer {
public:
    TestServer() { Start(0); }
    ~TestServer() {
        _process->Kill();
        if (!allowsErrors) std::ranges::copy(ErrorsIn(_folder), std::back_inserter(complaints));
        std::filesystem::remove_all(_folder);
    }
    bool allowsErrors = false;  // set by tests that cause errors in the server's log
    std::string Url() const { return _process->Url(); }
    const std::filesystem::path& Folder() const { return _folder; }

    // Controls the server, as test_control.h describes: Set("clock=2024-01-31T12:00:00Z&seed=42").
    void Set(const std::string& parameters) const {
        if (SendHttp("POST", Concat(Url(), "/test?", parameters)).status != 200) {
            throw InvalidOperation("The server does not take " + parameters);
        }
    }
    // Kills the server, and starts it again at the same address.
    void Restart(const std::function<void()>& whileDown = [] {}) {
        _process->Kill();
        whileDown();
        Start(_process->Port());
    }

private:
    void Start(int port) {
        _process = std::make_unique<ServerProcess>(
            _folder, std::vector<std::string>{"--test", "--port", Concat(port)});
    }
    const std::filesystem::path _folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    std::unique_ptr<ServerProcess> _process;
};

// A client with a device and a session of its own.
struct Client {
    explicit Client(std::string url) : url(std::move(url)) {}
    explicit Client(const TestServer& server) : Client(server.Url()) {}
    const std::string url;
    std::string device = Guid::New().ToString();
    std::string token;  // of the session. Empty until the player registers or signs in

    // A request that can be sent several times. The server carries it out only once.
    struct PreparedRequest {
        std::string method, url, body;
        std::vector<std::string> headers;
        Reply Send() const { return SendHttp(method, url, body, headers); }
    };
    PreparedRequest Build(HttpMethod method, const std::string& route, const Bytes& body = {}) const {
        using Signing = RequestSigningUtility;
        std::string verb = ToUpper(EnumName(method));
        std::string query =
            Concat("c_locale=fr_FR&c_app_data_id=", device, "&c_nonce=", Guid::New().ToString());
        std::string key =
            Signing::DeriveSigningKey(token.empty() ? Signing::GetDefaultSessionToken() : token);
        std::string signature =
            Signing::ComputeSignature(key, Signing::BuildMessageString(verb, route, query, false, body));
        PreparedRequest request{verb, Concat(url, "/", route, "?", query), std::string(AsChars(body)),
            {"X-Kindrel-Signature: " + signature}};
        if (!token.empty()) request.headers.push_back("X-Kindrel-SessionToken: " + token);
        return request;
    }

    template <class T>
    static Ref<ResponseOf<T>> Read(const Reply& reply) {
        return Unpack<ResponseOf<T>>(reply.body);
    }
    template <class T>
    Ref<T> Get(const std::string& route) const {
        return Read<T>(Build(HttpMethod::Get, route).Send())->Data;
    }
    template <class T>
    Ref<T> Post(const std::string& route, const Record& body) const {
        return Read<T>(Build(HttpMethod::Post, route, Pack(body)).Send())->Data;
    }

    // Sends a request, and returns the server's error, or null if it has succeeded.
    Ref<Error> Failure(HttpMethod method, const std::string& route, const Bytes& body = {}) const {
        return Unpack<Response>(Build(method, route, body).Send().body)->Error;
    }
    // Sends a request whose answer doesn't matter.
    void Send(HttpMethod method, const std::string& route, const Bytes& body = {}) const {
        Build(method, route, body).Send();
    }

    int OwnedCount(const Text& commodityKey) const {
        const auto line = Get<InventoryResponse>("inventory/me/inventory")->OwnedItems.Get(commodityKey);
        return line ? line->Count : 0;
    }
    // Gives the player something. From then on, the server lets all clients do this.
    void Give(const Text& commodityKey, int quantity = 1) const {
        SendHttp("POST", url + "/test?setting=inventory-adjust-may-credit:true");
        CommodityCreditRequest gift;
        gift.CommodityKey = commodityKey;
        gift.Quantity = quantity;
        const auto error = Failure(HttpMethod::Post, "inventory/adjust", Pack(gift));
        if (error) throw InvalidOperation(Concat("The server does not give ", commodityKey));
    }
    // Gives the player this level, with all levels before it and enough stars.
    void ReachLevel(int level) const {
        Give("Stars", std::max(100'000, 10'000 * level));
        AchievementCompleteRequest levels;
        for (int next = 2; next <= level; ++next) levels.Ids.push_back(next);
        Send(HttpMethod::Post, "achievement/complete", Pack(levels));
    }

    // Creates an account and accepts the terms, as players do on the first screen.
    Ref<UserLoginResponse> Register(const Text& name = "") {
        UserCreateRequest request;
        request.Name = name;
        auto user = Post<UserLoginResponse>("users", request);
        token = user->SecretKey.Str();
        Send(HttpMethod::Post, "terms-of-service");
        return user;
    }
};

// A client whose player has an account.
struct Player : Client {
    explicit Player(const TestServer& server, const Text& name = "") : Player(server.Url(), name) {}
    Player(std::string url, const Text& name) : Client(std::move(url)), userId(Register(name)->Id) {}
    // Goes on with a session that another client has begun.
    Player(std::string url, int userId, const Text& session) : Client(std::move(url)), userId(userId) {
        token = session.Str();
    }
    int userId;
};

// How many the player has of each commodity.
inline OrderedMap<Text, int> PossessionsOf(const Client& client) {
    OrderedMap<Text, int> owned;
    const auto list = client.Get<InventoryResponse>("inventory/me/inventory");
    for (auto& [key, line] : list->OwnedItems) owned.Set(key, line->Count);
    return owned;
}

// Receives the events that the server sends to a player.
struct Listener {
    std::string address;  // of the connection

    Listener(const Client& client, int userId) {
        auto opened = client.Post<OpenResponse>("device/open", OpenRequest());
        Value connected =
            ParseJson(SendHttp("POST", Concat(opened->PusherCluster, "?key=", opened->PusherKey)).body);
        _socket = connected["socket"].As<Text>();
        address = Concat(opened->PusherCluster, "/", _socket);
        Subscribe(client, Concat("private-", userId));
    }
    // Receives the events of another channel, too.
    void Subscribe(const Client& client, const Text& channel) const {
        PusherAuthRequest request;
        request.SocketId = _socket;
        request.ChannelName = channel;
        auto auth = client.Post<PusherAuthResponse>("pusher/authenticate", request)->Auth;
        if (SendHttp("POST", Concat(address, "/", channel), ToJson(Value::Map{{"auth", auth}})).status !=
            200) {
            throw InvalidOperation(Concat("No subscription to ", channel));
        }
    }
    // Waits until there are events, and returns them. Each event is returned once.
    std::vector<Value> AwaitEvents() const {
        return ParseJson(SendHttp("GET", address).body).As<Value::List>();
    }

    // Waits for an event of this type, for at most two minutes, and returns it. Events before it are dropped.
    template <class R>
    Ref<R> AwaitEvent(std::source_location where = std::source_location::current()) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
        for (;;) {
            while (_pendingEvents.empty()) {
                if (std::chrono::steady_clock::now() > end) {
                    throw InvalidOperation(
                        Concat(where.file_name(), ":", where.line(), ": No ", R::record.Name(), " has come"));
                }
                std::ranges::copy(AwaitEvents(), std::back_inserter(_pendingEvents));
            }
            const Value data = ParseJson(_pendingEvents.front()["data"].As<Text>());
            _pendingEvents.pop_front();
            if (data["Type"].As<Text>() == R::record.Name()) {
                return Unpack<R>(*FromBase64(data["Base64Data"].As<Text>()));
            }
        }
    }

private:
    Text _socket;
    std::deque<Value> _pendingEvents;
};

}
