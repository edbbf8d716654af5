// Tests that no client can overload the server, or get into the accounts of others.
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>

#include "base/files.h"
#include "base/message_pack.h"
#include "base/strings.h"
#include "platform/foundation/api/common_constants.h"
#include "platform/foundation/api/records/account_recovery.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/sqlite_file.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/keep_doing.h"
#include "server/core/push.h"
#include "server/core/testing.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/friends.h"
#include "social/api/records/invite_routes.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Pack;
using Server::Unpack;

// Packs the given requests, followed by `times` requests for the route.
static Bytes Batch(int times, const char* route, std::vector<Ref<BatchedRequest>> requests = {}) {
    for (int i = 0; i < times; ++i) {
        requests.push_back(Make<BatchedRequest>());
        requests.back()->MethodName = route;
    }
    return Server::Serializer().Serialize(requests);
}

// Tests how much one request may cause: work, a long answer, and data that the server keeps. All of it is
// counted and not timed, because the machine may be busy.
TEST(Safety, OneRequestCannotOverloadTheServer) {
    TestServer server;
    Client client(server);
    auto kept = [&] {
        return SqliteFile(server.Folder() / "server.db")
            .Run("SELECT count(*), ifnull(sum(length(answer)), 0) FROM answers")[0];
    };
    auto send = [&](const char* route, const Record& body) {
        auto request = client.Build(HttpMethod::Post, route, Pack(body));
        // Otherwise curl declares the body to be a form, and forms must be short.
        request.headers.push_back("Content-Type: application/x-protobuf");
        return request.Send();
    };
    auto post = [&](const char* route, const Record& body) {
        return Unpack<Response>(send(route, body).body);
    };

    EXPECT_TRUE(Errors::General::BatchSizeLimitExceeded.Is(
        client.Failure(HttpMethod::Post, "$batch", Batch(51, "metagame/manifest"))));
    const auto whole = client.Build(HttpMethod::Post, "$batch", Batch(50, "metagame/manifest")).Send();
    EXPECT_EQ(Unpack<BatchedResponse>(whole.body)->Data.size(), 50u);
    EXPECT_LT(whole.body.size(), 9u << 20);
    EXPECT_EQ(kept()[0], Value(int64_t(0)));  // an answer is kept only if the request has changed something

    client.Register();
    FriendsModuleMultiRequest lists;
    for (int i = 0; i < 51; ++i) lists.Requests.push_back(Make<FriendsModuleRequest>());
    EXPECT_TRUE(Errors::General::BatchSizeLimitExceeded.Is(
        client.Failure(HttpMethod::Post, "me/friends/multiple", Pack(lists))));

    PlayerListRequest players;
    players.UserIds.assign(50, client.Register()->Id);
    EXPECT_EQ(client.Post<PlayerListResponse>("player/list", players)->Players.size(), 1u);
    // Only the first 1,000 ids are looked up, and nobody has them.
    const int self = players.UserIds[0];
    players.UserIds.clear();
    for (int nobody = 1; nobody <= 1000; ++nobody) players.UserIds.push_back(1'000'000 + nobody);
    players.UserIds.push_back(self);
    EXPECT_TRUE(client.Post<PlayerListResponse>("player/list", players)->Players.empty());
    players.UserIds.assign(1 << 20, self);
    EXPECT_TRUE(Errors::General::ParameterValidationFailed.Is(post("player/list", players)->Error));

    ChatRoomCountRequest rooms;
    for (int i = 0; i < 1001; ++i) {
        rooms.LastSeenMessages.emplace_back(Make<LastReadDto>())->RoomId = Concat("game-11-", 12 + i);
    }
    EXPECT_EQ(Client::Read<ChatRoomCountResponse>(send("chatroom/count", rooms))->Data->Unread.size(), 1000u);

    LanguageUpdateRequest languages;
    languages.PlayedLanguages.assign(10'000, GameLocale::English_US);
    EXPECT_FALSE(client.Failure(HttpMethod::Put, "me/languages", Pack(languages)));
    EXPECT_EQ(client.Get<ProfileResponse>(Concat("profile/get/", players.UserIds[0]))
                  ->Profile->PlayedLanguages.size(),
        1u);

    LexaroGameCreateRequest game;
    game.Metadata.Set("Theme", std::string(20'000, 'x'));
    EXPECT_TRUE(Errors::General::ParameterValidationFailed.Is(post("hxgame", game)->Error));
    client.token.clear();

    UserCreateRequest account;
    account.Email = "ann@example.org";
    for (auto [length, isTaken] : {std::pair(1'000'000, false), {101, false}, {100, true}}) {
        account.Password = std::string(size_t(length), 'x');
        EXPECT_EQ(post("users", account)->IsSuccess, isTaken) << length;
    }
}

TEST(Safety, OnlyTheLatestLongAnswersAreKept) {
    TestServer server;
    Client client(server);
    client.Register();
    auto change = Make<BatchedRequest>();
    change->Method = HttpMethod::Put;
    change->MethodName = "me/languages";
    change->Content = Pack(LanguageUpdateRequest());
    Client::Sent last;
    std::string answer;
    for (size_t sent = 0; sent < 48 << 20; sent += answer.size()) {
        last = client.Build(HttpMethod::Post, "$batch", Batch(49, "metagame/manifest", {change}));
        answer = last.Send().body;
    }

    const auto kept = SqliteFile(server.Folder() / "server.db")
                          .Run("SELECT sum(length(answer)) FROM answers")[0][0]
                          .To<int>();
    EXPECT_LT(kept, 32 << 20);
    EXPECT_GT(kept, int(answer.size()));
    // The answer contains the date. So it can only be the same if it was kept.
    EXPECT_TRUE(last.Send().body == answer);
}

TEST(Safety, RepeatedItemsInARequestAreAnsweredOnce) {
    TestServer server;
    Client client(server);
    const int userId = client.Register()->Id;
    ImageUpload picture;
    picture.ImageStream = Bytes(AsBytes("\x89PNG, and so on"));
    ASSERT_FALSE(client.Failure(HttpMethod::Put, "me/picture", Pack(picture)));
    // The request asks for the whole file three times.
    const auto pieces =
        Http("GET", client.Get<ProfileResponse>(Concat("profile/get/", userId))->Profile->PictureUrl.Str(),
            {}, {"Range: bytes=0-,0-,0-"});
    EXPECT_EQ(pieces.status, 200);
    EXPECT_EQ(pieces.body, AsChars(picture.ImageStream));

    ChatRoomCountRequest rooms;
    for (int i = 0; i < 100; ++i) rooms.LastSeenMessages.emplace_back(Make<LastReadDto>())->RoomId = "a room";
    EXPECT_EQ(client.Post<ChatRoomCountResponse>("chatroom/count", rooms)->Unread.size(), 1u);

    auto configured = [&](std::vector<Text> types, size_t spaces = 0) {
        return Http("POST", server.Url() + "/v1/apps/k/configuration",
            ToJson(Value::Map{{"configTypes", types}}) + std::string(spaces, ' '),
            {"Content-Type: application/json"});
    };
    const Text type = ParseJson(AsChars(*ReadFile("content/server/sdk/dynamic_config.json")))
                          .As<Value::Map>()
                          .begin()
                          ->first;
    const auto once = configured({type});
    EXPECT_GT(once.body.size(), type.Size());
    EXPECT_EQ(configured({type, type}).body, once.body);
    EXPECT_EQ(configured({type}, 10'000).body, once.body);
    EXPECT_NE(configured({type}, 100'000).status, 200);  // the body is too long
}

static int Connect(const TestServer& server) {
    const int port = ParseNumber<int>(server.Url().substr(server.Url().rfind(':') + 1)).value();
    const int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    EXPECT_EQ(connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    return line;
}

TEST(Safety, AnEndlessRequestIsCutOff) {
    // The server takes much less, but bytes in the system's buffers count as sent, too.
    static constexpr size_t Most = 64 << 20, Taken = 32 << 20;
    TestServer server;
    const std::string start = "POST /event HTTP/1.1\r\nHost: 127.0.0.1\r\n";
    const std::string piece(1 << 16, 'x');
    for (auto& [begin, more] : {std::pair(start, "A: " + piece + "\r\n"),
             {start + "Transfer-Encoding: chunked\r\n\r\n", "10000\r\n" + piece + "\r\n"}}) {
        const int line = Connect(server);
        EXPECT_GT(send(line, begin.data(), begin.size(), MSG_NOSIGNAL), 0);
        size_t sent = 0;
        while (sent < Most && send(line, more.data(), more.size(), MSG_NOSIGNAL) > 0) sent += more.size();
        EXPECT_LT(sent, Taken) << begin;
        close(line);
    }

    // The server refuses compressed bodies, because they could be huge when unpacked.
    EXPECT_EQ(Http("POST", server.Url() + "/event", "x", {"Content-Encoding: gzip"}).status, 415);
}

TEST(Safety, ARefusedRequestsBodyIsNotRunAsARequest) {
    TestServer server;
    const auto account = Client(server).Build(HttpMethod::Post, "users", Pack(UserCreateRequest()));
    const std::string inner =
        Concat("POST ", account.url.substr(server.Url().size()), " HTTP/1.1\r\nHost: 127.0.0.1\r\n",
            account.headers[0], "\r\nContent-Length: ", account.body.size(), "\r\n\r\n", account.body);
    auto accounts = [&] {
        return SqliteFile(server.Folder() / "server.db").Run("SELECT count(*) FROM accounts")[0][0].To<int>();
    };
    auto tell = [&](const std::string& bytes) {
        const int line = Connect(server);
        EXPECT_EQ(send(line, bytes.data(), bytes.size(), MSG_NOSIGNAL), ssize_t(bytes.size()));
        char answer[1 << 12];
        while (recv(line, answer, sizeof answer, 0) > 0) continue;  // until the server closes the connection
        close(line);
    };

    // The server refuses requests from web pages. It mustn't take the body for the next request.
    tell(Concat("POST /users HTTP/1.1\r\nHost: 127.0.0.1\r\nOrigin: http://example.org\r\nContent-Length: ",
        inner.size(), "\r\n\r\n", inner));
    EXPECT_EQ(accounts(), 0);
    tell(inner);  // by itself, the same text is a valid request
    EXPECT_EQ(accounts(), 1);
}

TEST(Safety, RepeatedLongEventsDoNotFillTheDisk) {
    TestServer server;
    auto post = [&](const char* path, Value::List words) {
        return Http("POST", server.Url() + path, AsChars(ToMessagePack(std::move(words))),
            {"x-corvane-quellon-auth: key", "Content-Type: application/x-msgpack"});
    };
    const Bytes device = ToMessagePack(Value::Map{{"sys.client_generated_id", "ann"}});
    const auto registered =
        Http("POST", server.Url() + "/register", AsChars(device), {"x-corvane-quellon-auth: key"});
    const Value token = FromMessagePack(registered.body).As<Value::List>().at(2);
    Value::List events;

    // The server remembers an id for each batch, with the name of its session. So the name mustn't be long.
    EXPECT_EQ(
        post("/event", {token, std::string(201, 's'), 1, "", events, "client", Value::Map{}}).status, 400);

    // An event without a name repeats an earlier one, here the first with its long word.
    events.push_back(
        Value::List{1, 1, "type", "played", Value(), Value::Map{{"word", std::string(10'000, 'x')}}});
    for (int i = 0; i < 10; ++i) events.push_back(Value::List{1, 1, "type", Value(), 0, Value::Map{}});
    auto batch = [&] {
        return Value::List{token, "session", int(events.size()), "", events, "client", Value::Map{}};
    };
    EXPECT_EQ(post("/event", batch()).status, 200);

    for (int i = 0; i < 1000; ++i) events.push_back(Value::List{1, 1, "type", Value(), 0, Value::Map{}});
    EXPECT_EQ(post("/event", batch()).status, 400);

    // This time, the body itself is too long.
    events.assign(
        100, Value::List{1, 1, "type", "played", Value(), Value::Map{{"word", std::string(3'000, 'x')}}});
    EXPECT_NE(post("/event", batch()).status, 200);
    EXPECT_LT(std::filesystem::file_size(server.Folder() / "events.jsonl"), 200'000u);
}

// Only the latest request for events waits. An older one is answered at once, without events.
TEST(Safety, OnlyTheLatestEventRequestOfAConnectionWaits) {
    Server::Push push;
    const Text socket = ParseJson(push.Handle("POST", "push", "key=lexaro", "").text)["socket"].ToText();
    std::array<std::future<std::string>, 2> answers;
    for (auto& answer : answers) {
        answer = std::async(
            std::launch::async, [&] { return push.Handle("GET", Concat("push/", socket), "", "").text; });
    }
    auto isThere = [](auto& answer) {
        return answer.wait_for(std::chrono::milliseconds(10)) == std::future_status::ready;
    };
    for (int tries = 0; tries < 500 && std::ranges::none_of(answers, isThere); ++tries) continue;
    ASSERT_EQ(std::ranges::count_if(answers, isThere), 1);
    push.SendToAll(UserCreateRequest());
    const std::string one = answers[0].get();
    const std::string other = answers[1].get();
    EXPECT_TRUE((one == "[]") != (other == "[]")) << one << other;
}

TEST(Safety, AConnectionWithTooManyUnreadEventsIsClosed) {
    Server::Push push;
    auto connect = [&] {
        return ParseJson(push.Handle("POST", "push", "key=lexaro", "").text)["socket"].ToText();
    };
    // Subscribes with a wrong authorisation. The answer is 403 while the connection exists, and then 404.
    auto status = [&](const Text& socket) {
        return push.Handle("POST", Concat("push/", socket, "/room"), "", R"({"auth": ""})").status;
    };

    const Text silent = connect();
    UserCreateRequest news;
    news.Name = std::string(100'000, 'x');
    for (int i = 0; i < 5; ++i) push.SendToAll(news);
    EXPECT_EQ(status(silent), 403);
    for (int i = 0; i < 5; ++i) push.SendToAll(news);
    EXPECT_EQ(status(silent), 404);

    // A player can have ten connections. One more closes the oldest.
    std::vector<Text> ofOnePlayer;
    for (int i = 0; i < 11; ++i) push.Authorise(7, ofOnePlayer.emplace_back(connect()), "private-7");
    EXPECT_EQ(status(ofOnePlayer[0]), 404);
    EXPECT_EQ(status(ofOnePlayer[1]), 403);
}

TEST(Safety, ClientsWaitingForEventsLeaveThreadsToOthers) {
    static constexpr size_t MostWaiting = 150;
    Server::Push push;
    std::vector<std::future<int>> answers;
    for (size_t i = 0; i <= MostWaiting; ++i) {
        const Text socket = ParseJson(push.Handle("POST", "push", "key=lexaro", "").text)["socket"].ToText();
        answers.push_back(std::async(std::launch::async,
            [&push, socket] { return push.Handle("GET", Concat("push/", socket), "", "").status; }));
    }
    auto isThere = [](auto& answer) {
        return answer.wait_for(std::chrono::milliseconds(1)) == std::future_status::ready;
    };
    // One request too many is refused at once.
    for (int tries = 0; tries < 100 && std::ranges::none_of(answers, isThere); ++tries) continue;
    push.SendToAll(UserCreateRequest());
    std::map<int, size_t> statuses;
    for (auto& answer : answers) ++statuses[answer.get()];
    EXPECT_EQ(statuses, (std::map<int, size_t>{{200, MostWaiting}, {503, 1}}));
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
    static std::promise<Clock::duration> rested;
    static constexpr std::chrono::milliseconds Work(20);
    Server::KeepDoing(
        0,
        [ended = Clock::time_point()]() mutable {
            if (ended != Clock::time_point()) {
                rested.set_value(Clock::now() - ended);
                // A promise takes only one value, so this thread does nothing more.
                for (;;) std::this_thread::sleep_for(std::chrono::hours(1));
            }
            std::this_thread::sleep_for(Work);
            ended = Clock::now();
        },
        10);
    EXPECT_GE(rested.get_future().get(), 10 * Work);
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

TEST(Safety, LoginTimesDoNotRevealWhichAccountsExist) {
    TestServer server;
    UserCreateRequest account;
    account.Email = "ann@example.org";
    account.Password = "seven tiles";
    ASSERT_FALSE(Client(server).Failure(HttpMethod::Post, "users", Pack(account)));
    // Sends a batch of so many wrong passwords.
    auto guess = [&](const char* email, int times) {
        std::vector<Ref<BatchedRequest>> guesses;
        for (int i = 0; i < times; ++i) {
            UserLoginRequest login;
            login.Email = email;
            login.Password = Concat("guess ", i);
            auto& one = *guesses.emplace_back(Make<BatchedRequest>());
            one.Method = HttpMethod::Post;
            one.MethodName = "me/sessions";
            one.Content = Pack(login);
        }
        return Client(server).Failure(HttpMethod::Post, "$batch", Server::Serializer().Serialize(guesses));
    };

    // The server computes a slow digest for each password, and refuses requests that need more than two. So a
    // refusal shows that it also does so for a locked account, and for one that doesn't exist.
    for (int tries = 0; tries < 12; ++tries) EXPECT_FALSE(guess("ann@example.org", 1));
    for (auto* email : {"ann@example.org", "nobody@example.org"}) {
        EXPECT_TRUE(Errors::General::BatchSizeLimitExceeded.Is(guess(email, 3))) << email;
    }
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
            if (slow.size() % 4 == 0) EXPECT_EQ(Http("GET", server.Url() + "/clientcheck").status, 200);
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

// After a start, the check of a very large database takes minutes. Requests that change something wait until
// then.
TEST(Safety, WaitingChangesLeaveThreadsToOtherRequests) {
    static constexpr int Held = 100, Refused = 5;
    TestServer server;
    server.mayFail = true;
    Client client(server);
    const int userId = client.Register()->Id;
    CommodityCreditRequest star;
    star.CommodityKey = "Stars";
    star.Quantity = 1;
    server.Set("setting=inventory-adjust-may-credit:true&check=on");
    std::vector<std::pair<Client::Sent, std::future<Reply>>> changes;
    auto send = [](Client::Sent sent) {
        return std::async(std::launch::async, [sent = std::move(sent)] { return sent.Send(); });
    };
    for (int i = 0; i < Held + Refused; ++i) {
        const auto gift = client.Build(HttpMethod::Post, "inventory/adjust", Pack(star));
        changes.emplace_back(gift, send(gift));
    }

    auto isThere = [](auto& change) {
        return change.second.wait_for(std::chrono::milliseconds(1)) == std::future_status::ready;
    };
    for (int tries = 0; tries < 100 && std::ranges::count_if(changes, isThere) < Refused; ++tries) continue;
    EXPECT_EQ(std::ranges::count_if(changes, isThere), Refused);
    EXPECT_EQ(Http("GET", server.Url() + "/clientcheck").status, 200);
    EXPECT_TRUE(client.Get<ProfileResponse>(Concat("profile/get/", userId)));

    server.Set("check=off");
    std::map<int, int> statuses;
    for (auto& [sent, answer] : changes) {
        const int status = answer.get().status;
        ++statuses[status];
        if (status == 503) EXPECT_EQ(sent.Send().status, 200);  // clients send such a request again
    }
    EXPECT_EQ(client.Get<InventoryResponse>("inventory/me/inventory")->OwnedItems.At("Stars")->Count,
        Held + Refused);
    EXPECT_EQ(statuses, (std::map<int, int>{{200, Held}, {503, Refused}}));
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
    const Listener spy(away, id);

    UserUpdateRequest change;
    change.Password = "eight tiles";
    ASSERT_FALSE(home.Failure(HttpMethod::Put, "me/profile", Pack(change)));

    EXPECT_FALSE(home.Failure(HttpMethod::Get, "bots"));
    EXPECT_TRUE(Errors::Sessions::SessionTokenInvalid.Is(away.Failure(HttpMethod::Get, "bots")));
    EXPECT_EQ(Http("GET", spy.address).status, 404);
    away.token.clear();
    UserLoginRequest back;
    back.SsoType = SsoType::GooglePlayGame;
    back.SsoToken = identity.AuthCode;
    EXPECT_TRUE(
        Errors::Sessions::SsoTokenHasNoAccount.Is(away.Failure(HttpMethod::Post, "me/sessions", Pack(back))));
    EXPECT_TRUE(Errors::Users::ExpiredAccountRecoveryLink.Is(home.Failure(HttpMethod::Get, link.Str())));
    EXPECT_TRUE(Errors::Autologin::NoDeviceMatch.Is(away.Failure(HttpMethod::Get, "me/sessions")));

    login.Password = change.Password;
    EXPECT_TRUE(away.Post<UserLoginResponse>("me/sessions", login));
}

TEST(Safety, AGuestsRecoveryLinkExpiresAtTheSecondPassword) {
    TestServer server;
    Client guest(server);
    guest.Register();
    const Text link =
        Concat("account-recovery-info/", guest.Get<AccountRecoveryInfo>("account-recovery-info")->Code);
    for (auto* password : {"seven tiles", "eight tiles"}) {
        const bool isFirst = std::string_view(password).starts_with("seven");
        UserUpdateRequest change;
        change.Email = "ann@example.org";
        change.Password = password;
        ASSERT_FALSE(guest.Failure(HttpMethod::Put, "me/profile", Pack(change)));
        EXPECT_EQ(!guest.Failure(HttpMethod::Get, link.Str()), isFirst) << password;
    }
}

TEST(Safety, ARecoveryLinkIsUsedUpWhenItsAccountIsOpened) {
    TestServer server;
    Client home(server);
    Client away(server);
    const int lost = home.Register()->Id;
    const int other = away.Register()->Id;
    const Text link =
        Concat("account-recovery-info/", home.Get<AccountRecoveryInfo>("account-recovery-info")->Code);
    // The link stays valid if the player decides against the account, or if the answer is lost.
    ASSERT_TRUE(away.Get<UserLoginResponse>(link.Str()));
    auto forgetful = away;
    forgetful.token.clear();
    EXPECT_EQ(forgetful.Get<UserLoginResponse>("me/sessions")->Id, other);

    // Once a client has opened the account, the device belongs to it, and the link has expired.
    auto found = away;
    found.token = away.Get<UserLoginResponse>(link.Str())->SecretKey.Str();
    EXPECT_EQ(found.Post<OpenResponse>("device/open", OpenRequest())->User->Id, lost);
    EXPECT_EQ(forgetful.Get<UserLoginResponse>("me/sessions")->Id, lost);
    EXPECT_TRUE(Errors::Users::ExpiredAccountRecoveryLink.Is(away.Failure(HttpMethod::Get, link.Str())));
}

TEST(Safety, WebPagesAndStrangersCannotChangeAnAccount) {
    TestServer server;
    Client anna(server);
    Client other(server);
    const int id = anna.Register()->Id;
    other.Register();
    const std::string consent = Concat(server.Url(), "/v1/apps/k/user/", id, "/data_sharing_consent");
    auto post = [&](const std::vector<std::string>& headers) {
        return Http("POST", consent, "true", headers).status;
    };

    EXPECT_EQ(post({}), 401);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + other.token}), 401);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + anna.token, "Origin: http://example.org"}), 403);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + anna.token, "Host: example.org"}), 403);
    EXPECT_EQ(Http("GET", consent).status, 404);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + anna.token}), 200);

    const auto event =
        ToMessagePack(Value::List{"guessed", "session", 1, "", Value::List{}, "client", Value::Map{}});
    EXPECT_EQ(Http("POST", server.Url() + "/event", AsChars(event)).status, 401);
    EXPECT_EQ(
        Http("POST", server.Url() + "/event", AsChars(event), {"x-corvane-quellon-auth: key"}).status, 401);
}

TEST(Safety, AVerifiedPhoneNumberCannotBeTakenOver) {
    TestServer server;
    Client anna(server);
    Client other(server);
    anna.Register();
    other.Register();
    AuthenticateRequest number;
    number.CountryCode = "47";
    number.PhoneNumber = "91234567";
    auto code = [&](int user) {
        return SqliteFile(server.Folder() / "server.db")
            .Run("SELECT code FROM phones WHERE user = ?", {user})[0][0]
            .ToText();
    };

    ASSERT_FALSE(anna.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));
    VerifyRequest proof;
    for (int tries = 0; tries < 5; ++tries) {
        proof.Code = "wrong";
        EXPECT_EQ(anna.Failure(HttpMethod::Post, "phone/verify", Pack(proof))->ErrorCode, 500000) << tries;
    }
    proof.Code = code(100'000'000);
    // After so many wrong codes, the right one doesn't count any more. Anna needs a new one.
    EXPECT_EQ(anna.Failure(HttpMethod::Post, "phone/verify", Pack(proof))->ErrorCode, 500002);
    ASSERT_FALSE(anna.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));
    proof.Code = code(100'000'000);
    ASSERT_FALSE(anna.Failure(HttpMethod::Post, "phone/verify", Pack(proof)));
    EXPECT_TRUE(other.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));

    // A player from the same country knows Anna's number without the country code.
    number.PhoneNumber = "98765432";
    ASSERT_FALSE(other.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));
    proof.Code = code(100'000'001);
    ASSERT_FALSE(other.Failure(HttpMethod::Post, "phone/verify", Pack(proof)));
    SynchronizeRequest contacts;
    contacts.PhoneNumbers = {"912 34 567"};
    EXPECT_EQ(other.Post<SynchronizeResponse>("address-book/sync", contacts)
                  ->PhoneNumbersToUserIds.Get("912 34 567"),
        100'000'000);
}
