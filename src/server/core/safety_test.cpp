// Tests that no client can overload the server, or get into the accounts of others.
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>

#include "base/files.h"
#include "base/message_pack.h"
#include "base/simulated_time.h"
#include "base/strings.h"
#include "platform/foundation/api/common_constants.h"
#include "platform/foundation/api/records/account_recovery.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/testing.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/database.h"
#include "server/core/repeated_task.h"
#include "server/core/push.h"
#include "server/core/router.h"
#include "server/core/testing.h"
#include "server/core/web.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/friends.h"
#include "social/api/records/invite_routes.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Pack;
using Server::Unpack;

// Packs the given requests, followed by `count` requests for the route.
static Bytes PackBatch(size_t count, const char* route, std::vector<Ref<BatchedRequest>> requests = {}) {
    for (size_t i = 0; i < count; ++i) {
        requests.push_back(Make<BatchedRequest>());
        requests.back()->MethodName = route;
    }
    return Server::Serializer().Serialize(requests);
}

// Tests how much one request may cause: work, a long answer, and data that the server keeps. All of it is
// counted and not timed, because the machine may be busy.
TEST(Safety, OneRequestCannotOverloadTheServer) {
    static constexpr size_t MaxBatchSize = 50, MaxLists = 50, MaxPlayers = 1000, MaxChatRooms = 1000,
                            MaxChannels = 1000;
    TestServer server;
    Client client(server);
    auto send = [&](const char* route, const Record& body) {
        auto request = client.Build(HttpMethod::Post, route, Pack(body));
        // Otherwise curl declares the body to be a form, and forms must be short.
        request.headers.push_back("Content-Type: application/x-protobuf");
        return request.Send();
    };
    auto errorOf = [&](const char* route, const Record& body) {
        return Unpack<Response>(send(route, body).body)->Error;
    };

    EXPECT_TRUE(Errors::General::BatchSizeLimitExceeded.Is(
        client.Failure(HttpMethod::Post, "$batch", PackBatch(MaxBatchSize + 1, "metagame/manifest"))));
    const auto largest =
        client.Build(HttpMethod::Post, "$batch", PackBatch(MaxBatchSize, "metagame/manifest")).Send();
    EXPECT_EQ(Unpack<BatchedResponse>(largest.body)->Data.size(), MaxBatchSize);
    EXPECT_LT(largest.body.size(), 9u << 20);
    EXPECT_TRUE(SqliteFile(server.Folder() / "server.db").Run("SELECT 1 FROM answers").empty())
        << "An answer is kept only if the request has changed something";

    const int userId = client.Register()->Id;
    FriendsModuleMultiRequest lists;
    while (lists.Requests.size() <= MaxLists) lists.Requests.push_back(Make<FriendsModuleRequest>());
    EXPECT_TRUE(Errors::General::BatchSizeLimitExceeded.Is(
        client.Failure(HttpMethod::Post, "me/friends/multiple", Pack(lists))));

    PlayerListRequest players;
    players.UserIds.assign(50, userId);
    EXPECT_EQ(client.Post<PlayerListResponse>("player/list", players)->Players.size(), 1u);
    // The player comes behind as many ids as are looked up. Nobody has these ids.
    players.UserIds.clear();
    for (int nobody = 1; nobody <= int(MaxPlayers); ++nobody) players.UserIds.push_back(1'000'000 + nobody);
    players.UserIds.push_back(userId);
    EXPECT_TRUE(client.Post<PlayerListResponse>("player/list", players)->Players.empty());
    players.UserIds.assign(1 << 20, userId);
    EXPECT_TRUE(Errors::General::ParameterValidationFailed.Is(errorOf("player/list", players)));

    ChatRoomCountRequest rooms;
    for (size_t i = 0; i <= MaxChatRooms; ++i) {
        rooms.LastSeenMessages.emplace_back(Make<LastReadDto>())->RoomId = Concat("game-11-", 12 + i);
    }
    EXPECT_EQ(Client::Read<ChatRoomCountResponse>(send("chatroom/count", rooms))->Data->Unread.size(),
        MaxChatRooms);

    PusherMultiAuthRequest channels;
    channels.ChannelNames.assign(MaxChannels + 1, "private-1");
    EXPECT_EQ(Client::Read<PusherMultiAuthResponse>(send("pusher/authenticate-multi", channels))
                  ->Data->Channels.size(),
        MaxChannels);

    LanguageUpdateRequest languages;
    languages.PlayedLanguages.assign(10'000, GameLocale::English_US);
    EXPECT_FALSE(client.Failure(HttpMethod::Put, "me/languages", Pack(languages)));
    const auto profile = client.Get<ProfileResponse>(Concat("profile/get/", userId))->Profile;
    EXPECT_EQ(profile->PlayedLanguages.size(), 1u);

    LexaroGameCreateRequest game;
    game.Metadata.Set("Theme", std::string(20'000, 'x'));
    EXPECT_TRUE(Errors::General::ParameterValidationFailed.Is(errorOf("hxgame", game)));

    client.token.clear();
    UserCreateRequest account;
    account.Email = "ann@example.org";
    for (auto [passwordLength, isAccepted] : {std::pair(1'000'000, false), {101, false}, {100, true}}) {
        account.Password = std::string(size_t(passwordLength), 'x');
        EXPECT_EQ(!errorOf("users", account), isAccepted) << passwordLength;
    }
}

TEST(Safety, OnlyTheLatestLongAnswersAreKept) {
    static constexpr size_t MaxKeptBytes = 32 << 20;
    TestServer server;
    const Player player(server);
    auto change = Make<BatchedRequest>();
    change->Method = HttpMethod::Put;
    change->MethodName = "me/languages";
    change->Content = Pack(LanguageUpdateRequest());
    Client::PreparedRequest last;
    std::string answer;
    for (size_t received = 0; received < MaxKeptBytes * 3 / 2; received += answer.size()) {
        last = player.Build(HttpMethod::Post, "$batch", PackBatch(49, "metagame/manifest", {change}));
        answer = last.Send().body;
    }

    const auto keptBytes = SqliteFile(server.Folder() / "server.db")
                               .Run("SELECT sum(length(answer)) FROM answers")[0][0]
                               .To<size_t>();
    EXPECT_LT(keptBytes, MaxKeptBytes);
    EXPECT_GT(keptBytes, answer.size());
    // The answer contains the date. So it can only be the same if it was kept.
    EXPECT_TRUE(last.Send().body == answer);
}

TEST(Safety, RepeatedItemsInARequestAreAnsweredOnce) {
    TestServer server;
    const Player player(server);
    ImageUpload picture;
    picture.ImageStream = Bytes(AsBytes("\x89PNG, and so on"));
    ASSERT_FALSE(player.Failure(HttpMethod::Put, "me/picture", Pack(picture)));
    const auto profile = player.Get<ProfileResponse>(Concat("profile/get/", player.userId))->Profile;
    // The request asks for the whole file three times.
    const auto pieces = SendHttp("GET", profile->PictureUrl.Str(), {}, {"Range: bytes=0-,0-,0-"});
    EXPECT_EQ(pieces.status, 200);
    EXPECT_EQ(pieces.body, AsChars(picture.ImageStream));

    ChatRoomCountRequest rooms;
    for (int i = 0; i < 100; ++i) rooms.LastSeenMessages.emplace_back(Make<LastReadDto>())->RoomId = "a room";
    EXPECT_EQ(player.Post<ChatRoomCountResponse>("chatroom/count", rooms)->Unread.size(), 1u);

    // Requests these types of settings, with spaces behind the request's body.
    auto requestSettings = [&](std::vector<Text> types, size_t spaces = 0) {
        return SendHttp("POST", server.Url() + "/v1/apps/k/configuration",
            ToJson(Value::Map{{"configTypes", types}}) + std::string(spaces, ' '),
            {"Content-Type: application/json"});
    };
    const Text type = ParseJson(AsChars(*ReadFile("content/server/sdk/dynamic_config.json")))
                          .As<Value::Map>()
                          .begin()
                          ->first;
    const auto once = requestSettings({type});
    EXPECT_GT(once.body.size(), type.Size());
    EXPECT_EQ(requestSettings({type, type}).body, once.body);
    EXPECT_EQ(requestSettings({type}, 10'000).body, once.body);
    EXPECT_NE(requestSettings({type}, 100'000).status, 200);  // the body is too long
}

static int Connect(const TestServer& server) {
    const int port = ParseNumber<int>(server.Url().substr(server.Url().rfind(':') + 1)).value();
    const int connection = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    EXPECT_EQ(connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    return connection;
}

TEST(Safety, AnEndlessRequestIsCutOff) {
    // The server reads much less, but bytes in the system's buffers count as sent, too.
    static constexpr size_t BytesToSend = 64 << 20, MaxSentBytes = 32 << 20;
    TestServer server;
    const std::string start = "POST /event HTTP/1.1\r\nHost: 127.0.0.1\r\n";
    const std::string piece(1 << 16, 'x');
    for (auto& [begin, more] : {std::pair(start, "A: " + piece + "\r\n"),
             {start + "Transfer-Encoding: chunked\r\n\r\n", "10000\r\n" + piece + "\r\n"}}) {
        const int connection = Connect(server);
        auto send = [&](const std::string& bytes) {
            return ::send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL) > 0;
        };
        EXPECT_TRUE(send(begin));
        size_t sentBytes = 0;
        while (sentBytes < BytesToSend && send(more)) sentBytes += more.size();
        EXPECT_LT(sentBytes, MaxSentBytes) << begin;
        close(connection);
    }

    // The server refuses compressed bodies, because they could be huge when unpacked.
    EXPECT_EQ(SendHttp("POST", server.Url() + "/event", "x", {"Content-Encoding: gzip"}).status, 415);
}

TEST(Safety, ARefusedRequestsBodyIsNotRunAsARequest) {
    TestServer server;
    const auto account = Client(server).Build(HttpMethod::Post, "users", Pack(UserCreateRequest()));
    const std::string hiddenRequest =
        Concat("POST ", account.url.substr(server.Url().size()), " HTTP/1.1\r\nHost: 127.0.0.1\r\n",
            account.headers[0], "\r\nContent-Length: ", account.body.size(), "\r\n\r\n", account.body);
    auto countAccounts = [&] {
        return SqliteFile(server.Folder() / "server.db").Run("SELECT count(*) FROM accounts")[0][0].To<int>();
    };
    // Sends these bytes, and waits until the server closes the connection.
    auto sendBytes = [&](const std::string& bytes) {
        const int connection = Connect(server);
        EXPECT_EQ(send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL), ssize_t(bytes.size()));
        char answer[1 << 12];
        while (recv(connection, answer, sizeof answer, 0) > 0) continue;
        close(connection);
    };

    // The server refuses requests from web pages. It mustn't take the body for the next request.
    sendBytes(
        Concat("POST /users HTTP/1.1\r\nHost: 127.0.0.1\r\nOrigin: http://example.org\r\nContent-Length: ",
            hiddenRequest.size(), "\r\n\r\n", hiddenRequest));
    EXPECT_EQ(countAccounts(), 0);
    sendBytes(hiddenRequest);  // by itself, the same text is a valid request
    EXPECT_EQ(countAccounts(), 1);
}

TEST(Safety, RepeatedLongEventsDoNotFillTheDisk) {
    TestServer server;
    const Bytes device = ToMessagePack(Value::Map{{"sys.client_generated_id", "ann"}});
    const auto registered =
        SendHttp("POST", server.Url() + "/register", AsChars(device), {"x-corvane-quellon-auth: key"});
    const Value token = FromMessagePack(registered.body).As<Value::List>().at(2);
    // Sends the events in one batch. Returns the status of the answer.
    auto sendEvents = [&](const Value::List& events, const std::string& session = "session") {
        const int batchNumber = int(events.size());  // must be another one each time
        const Value::List batch{token, session, batchNumber, "", events, "client", Value::Map{}};
        return SendHttp("POST", server.Url() + "/event", AsChars(ToMessagePack(batch)),
            {"x-corvane-quellon-auth: key", "Content-Type: application/x-msgpack"})
            .status;
    };
    // server/core/collector.cpp names the values in an event.
    auto eventWithWord = [](size_t length) {
        return Value::List{1, 1, "type", "played", Value(), Value::Map{{"word", std::string(length, 'x')}}};
    };
    const Value::List repetitionOfFirst{1, 1, "type", Value(), 0, Value::Map{}};

    // The server remembers an id for each batch, with the name of its session. So the name mustn't be long.
    EXPECT_EQ(sendEvents({}, std::string(201, 's')), 400);

    // If a long event is repeated too often, the server refuses the batch, although its body is short.
    Value::List events;
    events.push_back(eventWithWord(10'000));
    events.insert(events.end(), 10, repetitionOfFirst);
    EXPECT_EQ(sendEvents(events), 200);
    events.insert(events.end(), 1000, repetitionOfFirst);
    EXPECT_EQ(sendEvents(events), 400);

    // This time, the body itself is too long.
    EXPECT_NE(sendEvents(Value::List(100, eventWithWord(3'000))), 200);
    EXPECT_LT(std::filesystem::file_size(server.Folder() / "events.jsonl"), 200'000u);
}

// Opens a connection for events. Returns its id.
static Text OpenSocket(Server::Push& push) {
    return ParseJson(push.Handle("POST", "push", "key=lexaro", "").text)["socket"].ToText();
}

// Waits until `count` of the answers have come, but at most 15 seconds. Returns how many there are then.
static int AwaitAnswers(auto& answers, int count) {
    auto isReady = [](auto& answer) {
        return answer.wait_for(std::chrono::milliseconds(1)) == std::future_status::ready;
    };
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(15);
    for (;;) {
        const int readyCount = int(std::ranges::count_if(answers, isReady));
        if (readyCount >= count || std::chrono::steady_clock::now() > end) return readyCount;
    }
}

// Only the latest request for events waits. An older one is answered at once, without events.
TEST(Safety, OnlyTheLatestEventRequestOfAConnectionWaits) {
    Server::Push push;
    const Text socket = OpenSocket(push);
    std::array<std::future<std::string>, 2> answers;
    for (auto& answer : answers) {
        answer = std::async(
            std::launch::async, [&] { return push.Handle("GET", Concat("push/", socket), "", "").text; });
    }
    ASSERT_EQ(AwaitAnswers(answers, 1), 1);

    push.SendToAll(UserCreateRequest());
    const std::string one = answers[0].get();
    const std::string other = answers[1].get();
    EXPECT_TRUE((one == "[]") != (other == "[]")) << one << other;
}

TEST(Safety, AConnectionWithTooManyUnreadEventsIsClosed) {
    static constexpr int Open = 403, Closed = 404;
    Server::Push push;
    // Subscribes with a wrong authorisation, which is refused in one way or the other.
    auto stateOf = [&](const Text& socket) {
        return push.Handle("POST", Concat("push/", socket, "/room"), "", R"({"auth": ""})").status;
    };

    const Text silent = OpenSocket(push);
    UserCreateRequest news;
    news.Name = std::string(100'000, 'x');
    for (int i = 0; i < 5; ++i) push.SendToAll(news);
    EXPECT_EQ(stateOf(silent), Open);
    for (int i = 0; i < 5; ++i) push.SendToAll(news);
    EXPECT_EQ(stateOf(silent), Closed);

    // A player can have ten connections. One more closes the oldest.
    std::vector<Text> ofOnePlayer;
    for (int i = 0; i < 11; ++i) push.Authorise(7, ofOnePlayer.emplace_back(OpenSocket(push)), "private-7");
    EXPECT_EQ(stateOf(ofOnePlayer[0]), Closed);
    EXPECT_EQ(stateOf(ofOnePlayer[1]), Open);
}

TEST(Safety, AClientIsOnlineForAsLongAsItAsksForEvents) {
    const auto file = std::filesystem::temp_directory_path() / Guid::New().Digits() / "time";
    SimulatedTime time(file);
    Server::Push push;
    const Text socket = OpenSocket(push);
    const auto auth = ToJson(Value::Map{{"auth", push.Authorise(7, socket, "private-7")}});
    ASSERT_EQ(push.Handle("POST", Concat("push/", socket, "/private-7"), "", auth).status, 200);

    for (int minute = 0; minute < 3; ++minute) {
        time.Advance(TimeSpan::FromSeconds(50));
        EXPECT_TRUE(push.HasSubscriber("private-7"));
        push.Handle("GET", Concat("push/", socket), "", "");
    }
    time.Advance(TimeSpan::FromSeconds(70));
    EXPECT_FALSE(push.HasSubscriber("private-7"));
    std::filesystem::remove_all(file.parent_path());
}

TEST(Safety, ClientsWaitingForEventsLeaveThreadsToOthers) {
    static constexpr size_t MaxWaiting = 150;
    Server::Push push;
    std::vector<std::future<int>> answers;
    for (size_t i = 0; i <= MaxWaiting; ++i) {
        answers.push_back(std::async(std::launch::async, [&push, socket = OpenSocket(push)] {
            return push.Handle("GET", Concat("push/", socket), "", "").status;
        }));
    }
    AwaitAnswers(answers, 1);  // one request too many is refused at once

    push.SendToAll(UserCreateRequest());
    std::map<int, size_t> statuses;
    for (auto& answer : answers) ++statuses[answer.get()];
    EXPECT_EQ(statuses, (std::map<int, size_t>{{200, MaxWaiting}, {503, 1}}));
}

TEST(Safety, ABackgroundTaskGoesOnAfterAFailure) {
    static std::promise<void> again;
    Server::KeepDoing(0.01, [times = 0]() mutable {
        ++times;
        if (times == 1) throw IoError("The disk is full");
        again.set_value();
        // A promise takes only one value, so this thread does nothing more.
        for (;;) std::this_thread::sleep_for(std::chrono::hours(1));
    });
    EXPECT_EQ(again.get_future().wait_for(std::chrono::minutes(1)), std::future_status::ready);
}

TEST(Safety, ASlowBackgroundTaskPausesLonger) {
    using Clock = std::chrono::steady_clock;
    static std::promise<Clock::duration> pause;
    static constexpr std::chrono::milliseconds Work(20);
    static constexpr int PauseFactor = 10;
    Server::KeepDoing(
        0,
        [ended = Clock::time_point()]() mutable {
            if (ended != Clock::time_point()) {
                pause.set_value(Clock::now() - ended);
                // A promise takes only one value, so this thread does nothing more.
                for (;;) std::this_thread::sleep_for(std::chrono::hours(1));
            }
            std::this_thread::sleep_for(Work);
            ended = Clock::now();
        },
        PauseFactor);
    EXPECT_GE(pause.get_future().get(), PauseFactor * Work);
}

TEST(Safety, NewAccountsAndPasswordGuessesAreLimited) {
    TestServer server;
    server.Set("clock=2024-01-31T12:00:00Z&setting=new-accounts-an-hour:2");
    Client home(server);
    Client away(server);
    UserCreateRequest account;
    account.Email = "ann@example.org";
    account.Password = std::string("seven tiles");

    // The third account within an hour is refused, and so is one for a guest.
    ASSERT_FALSE(home.Failure(HttpMethod::Post, "users", Pack(account)));
    ASSERT_FALSE(away.Failure(HttpMethod::Post, "users", Pack(UserCreateRequest())));
    EXPECT_TRUE(Errors::General::TooManyRequests.Is(
        Client(server).Failure(HttpMethod::Post, "users", Pack(UserCreateRequest()))));
    auto guest = Client(server).Build(HttpMethod::Post, "device/open", Pack(OpenRequest()));
    guest.headers.push_back(Concat(CommonConstants::Api::GuestIdHeaderKey, ": ", Guid::New().ToString()));
    EXPECT_TRUE(Errors::General::TooManyRequests.Is(Unpack<Response>(guest.Send().body)->Error));

    server.Set("clock=2024-01-31T13:00:01Z");
    EXPECT_FALSE(Client(server).Failure(HttpMethod::Post, "users", Pack(UserCreateRequest())));

    auto signIn = [&](const Client& from, const char* password) {
        UserLoginRequest login;
        login.Email = account.Email;
        login.Password = password;
        return from.Failure(HttpMethod::Post, "me/sessions", Pack(login)) == nullptr;
    };
    // After ten wrong guesses, only a device on which the player is signed in can still sign in.
    for (int guess = 0; guess < 10; ++guess) EXPECT_FALSE(signIn(away, "eight tiles"));
    EXPECT_FALSE(signIn(away, "seven tiles"));
    EXPECT_TRUE(signIn(home, "seven tiles"));

    // Others can try again after a minute.
    for (int guess = 0; guess < 10; ++guess) EXPECT_FALSE(signIn(away, "eight tiles"));
    server.Set("clock=2024-01-31T13:01:02Z");
    EXPECT_TRUE(signIn(away, "seven tiles"));
}

// The server computes a slow digest for each password.
TEST(Safety, ABatchCannotTryManyPasswords) {
    TestServer server;
    UserCreateRequest account;
    account.Email = "ann@example.org";
    account.Password = "seven tiles";
    ASSERT_FALSE(Client(server).Failure(HttpMethod::Post, "users", Pack(account)));
    // Sends a batch of so many wrong passwords. Returns the server's error, or null.
    auto guess = [&](int count) {
        std::vector<Ref<BatchedRequest>> guesses;
        for (int i = 0; i < count; ++i) {
            UserLoginRequest login;
            login.Email = account.Email;
            login.Password = Concat("guess ", i);
            auto& request = *guesses.emplace_back(Make<BatchedRequest>());
            request.Method = HttpMethod::Post;
            request.MethodName = "me/sessions";
            request.Content = Pack(login);
        }
        return Client(server).Failure(HttpMethod::Post, "$batch", Server::Serializer().Serialize(guesses));
    };

    EXPECT_FALSE(guess(2));
    EXPECT_TRUE(Errors::General::BatchSizeLimitExceeded.Is(guess(3)));
}

TEST(Safety, SlowConnectionsKeepNobodyOut) {
    TestServer server;
    std::vector<pollfd> slow;
    auto connectUpTo = [&](size_t count) {
        while (slow.size() < count) {
            slow.push_back({Connect(server), POLLIN, 0});
            EXPECT_EQ(write(slow.back().fd, "GET / HT", 8), 8);
            // An answer shows that the server has accepted the connections before. So none of them is lost in
            // the system's short queue.
            if (slow.size() % 4 == 0) EXPECT_EQ(SendHttp("GET", server.Url() + "/clientcheck").status, 200);
        }
    };
    auto isAnyCutOff = [&](int milliseconds) { return poll(slow.data(), slow.size(), milliseconds) > 0; };

    connectUpTo(60);
    EXPECT_FALSE(isAnyCutOff(0)) << "Some slow connections disturb nobody, and may stay";
    connectUpTo(200);
    EXPECT_TRUE(isAnyCutOff(5000))
        << "When there are many connections, those that send only half a request are closed soon";
    for (auto& line : slow) close(line.fd);
}

TEST(Safety, AConnectionWaitsWhileTheSystemRefusesThreads) {
    const Kindrel::Testing::HeardLog log;
    CommonServiceFactory::Register<IClock>(Make<Kindrel::Testing::TestClock>(DateTime(2024, 1, 31)));
    const auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    std::filesystem::create_directories(folder);
    // This server runs until the test program ends, so nothing that it uses is ever destroyed.
    auto& database = *new Server::Database(folder / "server.db");
    auto& router = *new Server::Router(database, {});
    auto& web = *new Server::Web(router, folder, /*test=*/nullptr);
    const std::string address = Concat("http://127.0.0.1:", web.Bind(0), "/clientcheck");
    std::thread([&web] { web.Serve(); }).detach();
    std::promise<void> threadsAreRefused;
    auto status = std::async(std::launch::async, [&] {
        threadsAreRefused.get_future().wait();
        return SendHttp("GET", address).status;
    });

    // A stack of this size is larger than the memory that any process may use.
    pthread_attr_t usual, impossible;
    pthread_getattr_default_np(&usual);
    pthread_getattr_default_np(&impossible);
    pthread_attr_setstacksize(&impossible, size_t(1) << 50);
    pthread_setattr_default_np(&impossible);
    threadsAreRefused.set_value();
    const auto hasAnswered = [&] {
        return status.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    while (log.Messages(LogLevel::Error).empty() && !hasAnswered()) std::this_thread::yield();
    pthread_setattr_default_np(&usual);

    EXPECT_FALSE(log.Messages(LogLevel::Error).empty()) << "The server has got a thread at once";
    EXPECT_EQ(status.get(), 200);
    std::filesystem::remove_all(folder);
}

// After a start, the check of a very large database takes minutes. Requests that change something wait until
// then.
TEST(Safety, WaitingChangesLeaveThreadsToOtherRequests) {
    static constexpr int MaxWaiting = 100, Refused = 5;
    TestServer server;
    server.allowsErrors = true;
    const Player player(server);
    CommodityCreditRequest star;
    star.CommodityKey = "Stars";
    star.Quantity = 1;
    server.Set("setting=inventory-adjust-may-credit:true&check=on");
    std::vector<Client::PreparedRequest> gifts;
    std::vector<std::future<int>> statuses;
    for (int i = 0; i < MaxWaiting + Refused; ++i) {
        gifts.push_back(player.Build(HttpMethod::Post, "inventory/adjust", Pack(star)));
        statuses.push_back(
            std::async(std::launch::async, [gift = gifts.back()] { return gift.Send().status; }));
    }

    EXPECT_EQ(AwaitAnswers(statuses, Refused), Refused);
    EXPECT_EQ(SendHttp("GET", server.Url() + "/clientcheck").status, 200);
    EXPECT_TRUE(player.Get<ProfileResponse>(Concat("profile/get/", player.userId)));

    server.Set("check=off");
    std::map<int, int> counts;
    for (size_t i = 0; i < gifts.size(); ++i) {
        const int status = statuses[i].get();
        ++counts[status];
        if (status == 503) EXPECT_EQ(gifts[i].Send().status, 200);  // clients send such a request again
    }
    EXPECT_EQ(player.OwnedCount("Stars"), MaxWaiting + Refused);
    EXPECT_EQ(counts, (std::map<int, int>{{200, MaxWaiting}, {503, Refused}}));
}

TEST(Safety, ANewPasswordEndsAllOtherSessions) {
    TestServer server;
    Client home(server);
    Client away(server);
    Client stranger(server);
    UserCreateRequest account;
    account.Email = "ann@example.org";
    account.Password = "seven tiles";
    home.token = home.Post<UserLoginResponse>("users", account)->SecretKey.Str();
    UserLoginRequest login;
    login.Email = account.Email;
    login.Password = account.Password;
    away.token = away.Post<UserLoginResponse>("me/sessions", login)->SecretKey.Str();
    EXPECT_NE(home.token, away.token);
    const int id = home.Post<OpenResponse>("device/open", OpenRequest())->User->Id;
    // The other device prepares several ways back into the account.
    const Text link =
        Concat("account-recovery-info/", away.Get<AccountRecoveryInfo>("account-recovery-info")->Code);
    GooglePlayGamesRequest identity;
    identity.AuthCode = "a way back";
    ASSERT_FALSE(away.Failure(HttpMethod::Post, "me/googleplaygames", Pack(identity)));
    const Listener listener(away, id);

    UserUpdateRequest change;
    change.Password = "eight tiles";
    ASSERT_FALSE(home.Failure(HttpMethod::Put, "me/profile", Pack(change)));

    EXPECT_FALSE(home.Failure(HttpMethod::Get, "bots"));
    EXPECT_TRUE(Errors::Sessions::SessionTokenInvalid.Is(away.Failure(HttpMethod::Get, "bots")));
    EXPECT_EQ(SendHttp("GET", listener.address).status, 404);
    away.token.clear();
    UserLoginRequest byIdentity;
    byIdentity.SsoType = SsoType::GooglePlayGame;
    byIdentity.SsoToken = identity.AuthCode;
    EXPECT_TRUE(Errors::Sessions::SsoTokenHasNoAccount.Is(
        away.Failure(HttpMethod::Post, "me/sessions", Pack(byIdentity))));
    EXPECT_TRUE(Errors::Users::ExpiredAccountRecoveryLink.Is(home.Failure(HttpMethod::Get, link.Str())));
    EXPECT_TRUE(Errors::Autologin::NoDeviceMatch.Is(away.Failure(HttpMethod::Get, "me/sessions")));

    login.Password = change.Password;
    EXPECT_TRUE(away.Post<UserLoginResponse>("me/sessions", login));
}

// Several profiles of one computer can open the same account, each with the session of another one.
TEST(Safety, ANewPasswordSignsOutOtherProfilesOfTheComputer) {
    TestServer server;
    const Player first(server);
    const Player newcomer(server);
    const Text link =
        Concat("account-recovery-info/", first.Get<AccountRecoveryInfo>("account-recovery-info")->Code);
    const std::string bySession = Concat("account-recovery-info/", first.token);

    Client second = newcomer;
    const auto user = newcomer.Get<UserLoginResponse>(bySession);
    EXPECT_FALSE(user->FirstLoginForGame.value_or(true)) << "The player would count as new";
    second.token = user->SecretKey.Str();
    EXPECT_EQ(second.Post<OpenResponse>("device/open", OpenRequest())->User->Id, first.userId);
    EXPECT_FALSE(first.Failure(HttpMethod::Get, "bots"));
    EXPECT_FALSE(newcomer.Failure(HttpMethod::Get, link.Str())) << "The recovery link has been used up";

    UserUpdateRequest change;
    change.Email = "ann@example.org";
    change.Password = "seven tiles";
    ASSERT_FALSE(second.Failure(HttpMethod::Put, "me/profile", Pack(change)));
    EXPECT_FALSE(second.Failure(HttpMethod::Get, "bots"));
    EXPECT_TRUE(Errors::Sessions::SessionTokenInvalid.Is(first.Failure(HttpMethod::Get, "bots")));
    EXPECT_TRUE(Errors::Users::ExpiredAccountRecoveryLink.Is(newcomer.Failure(HttpMethod::Get, bySession)));
}

TEST(Safety, AGuestsRecoveryLinkExpiresAtTheSecondPassword) {
    TestServer server;
    Client guest(server);
    guest.Register();
    const Player away(server);
    const Text link =
        Concat("account-recovery-info/", guest.Get<AccountRecoveryInfo>("account-recovery-info")->Code);
    for (auto* password : {"seven tiles", "eight tiles"}) {
        const bool isFirst = std::string_view(password).starts_with("seven");
        UserUpdateRequest change;
        change.Email = "ann@example.org";
        change.Password = password;
        ASSERT_FALSE(guest.Failure(HttpMethod::Put, "me/profile", Pack(change)));
        EXPECT_EQ(!away.Failure(HttpMethod::Get, link.Str()), isFirst) << password;
    }
}

TEST(Safety, ARecoveryLinkIsUsedUpWhenItsAccountIsOpened) {
    TestServer server;
    const Player home(server);
    const Player away(server);
    const Text link =
        Concat("account-recovery-info/", home.Get<AccountRecoveryInfo>("account-recovery-info")->Code);
    // The link stays valid if the player decides against the account, or if the answer is lost.
    ASSERT_TRUE(away.Get<UserLoginResponse>(link.Str()));
    // Has the same device, but no session, so the server tells it which account the device belongs to.
    Client newcomer = away;
    newcomer.token.clear();
    EXPECT_EQ(newcomer.Get<UserLoginResponse>("me/sessions")->Id, away.userId);

    // Once a client has opened the account, the device belongs to it, and the link has expired.
    Client recovered = away;
    recovered.token = away.Get<UserLoginResponse>(link.Str())->SecretKey.Str();
    EXPECT_EQ(recovered.Post<OpenResponse>("device/open", OpenRequest())->User->Id, home.userId);
    EXPECT_EQ(newcomer.Get<UserLoginResponse>("me/sessions")->Id, home.userId);
    EXPECT_TRUE(Errors::Users::ExpiredAccountRecoveryLink.Is(away.Failure(HttpMethod::Get, link.Str())));
}

TEST(Safety, ARecoveryLinkGivesOnlyOneDeviceTheAccount) {
    TestServer server;
    const Player home(server);
    const Player away(server);
    const Player stranger(server);
    const Text link =
        Concat("account-recovery-info/", home.Get<AccountRecoveryInfo>("account-recovery-info")->Code);
    auto redeemOn = [&](const Client& device) {
        Client recovered = device;
        recovered.token = device.Get<UserLoginResponse>(link.Str())->SecretKey.Str();
        return recovered;
    };
    redeemOn(home);  // keeps its session
    const Client first = redeemOn(stranger);
    const Client second = redeemOn(away);
    EXPECT_TRUE(Errors::Sessions::SessionTokenInvalid.Is(first.Failure(HttpMethod::Get, "bots")));

    ASSERT_FALSE(second.Failure(HttpMethod::Post, "users/setDevice"));
    EXPECT_TRUE(Errors::Users::ExpiredAccountRecoveryLink.Is(stranger.Failure(HttpMethod::Get, link.Str())));
    EXPECT_FALSE(home.Failure(HttpMethod::Get, "bots"));
}

TEST(Safety, WebPagesAndStrangersCannotChangeAnAccount) {
    TestServer server;
    const Player anna(server);
    const Player other(server);
    const std::string consent =
        Concat(server.Url(), "/v1/apps/k/user/", anna.userId, "/data_sharing_consent");
    // Consents in Anna's name. Returns the status of the answer.
    auto post = [&](const std::vector<std::string>& headers) {
        return SendHttp("POST", consent, "true", headers).status;
    };

    EXPECT_EQ(post({}), 401);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + other.token}), 401);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + anna.token, "Origin: http://example.org"}), 403);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + anna.token, "Host: example.org"}), 403);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + anna.token, "Sec-Fetch-Site: cross-site"}), 403);
    EXPECT_EQ(SendHttp("GET", consent).status, 404);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + anna.token}), 200);

    const auto event =
        ToMessagePack(Value::List{"guessed", "session", 1, "", Value::List{}, "client", Value::Map{}});
    EXPECT_EQ(SendHttp("POST", server.Url() + "/event", AsChars(event)).status, 401);
    EXPECT_EQ(
        SendHttp("POST", server.Url() + "/event", AsChars(event), {"x-corvane-quellon-auth: key"}).status,
        401);
}

TEST(Safety, AVerifiedPhoneNumberCannotBeTakenOver) {
    TestServer server;
    using namespace LexaroErrors::PhoneNumbers;
    const Player anna(server);
    const Player other(server);
    AuthenticateRequest number;
    number.CountryCode = "47";
    number.PhoneNumber = "91234567";
    auto codeOf = [&](const Player& player) {
        return SqliteFile(server.Folder() / "server.db")
            .Run("SELECT code FROM phones WHERE user = ?", {player.userId})[0][0]
            .ToText();
    };

    ASSERT_FALSE(anna.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));
    VerifyRequest proof;
    for (int tries = 0; tries < 5; ++tries) {
        proof.Code = "wrong";
        EXPECT_TRUE(WrongCode.Is(anna.Failure(HttpMethod::Post, "phone/verify", Pack(proof)))) << tries;
    }
    proof.Code = codeOf(anna);
    // After so many wrong codes, the right one doesn't count any more. Anna needs a new one.
    EXPECT_TRUE(ExpiredCode.Is(anna.Failure(HttpMethod::Post, "phone/verify", Pack(proof))));
    ASSERT_FALSE(anna.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));
    proof.Code = codeOf(anna);
    ASSERT_FALSE(anna.Failure(HttpMethod::Post, "phone/verify", Pack(proof)));
    EXPECT_TRUE(other.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));

    // A player from the same country knows Anna's number without the country code.
    number.PhoneNumber = "98765432";
    ASSERT_FALSE(other.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));
    proof.Code = codeOf(other);
    ASSERT_FALSE(other.Failure(HttpMethod::Post, "phone/verify", Pack(proof)));
    SynchronizeRequest contacts;
    contacts.PhoneNumbers = {"912 34 567"};
    EXPECT_EQ(other.Post<SynchronizeResponse>("address-book/sync", contacts)
                  ->PhoneNumbersToUserIds.Get("912 34 567"),
        anna.userId);
}
