// What one client may do to a server that others use, too.
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "base/files.h"
#include "base/message_pack.h"
#include "platform/foundation/api/records/account_recovery.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/sqlite_file.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/testing.h"
#include "social/api/records/friends.h"
#include "social/api/records/invite_routes.h"
#include "social/api/records/players.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Pack;
using Server::Unpack;

static Bytes Batch(int times, const char* route) {
    std::vector<Ref<BatchedRequest>> requests;
    for (int i = 0; i < times; ++i) {
        requests.push_back(Make<BatchedRequest>());
        requests.back()->MethodName = route;
    }
    return Server::Serializer().Serialize(requests);
}

// Counted, so that a busy machine says nothing: what is done for one request, what it answers, and what is kept of it.
TEST(Safety, OneRequestCostsOnlySoMuch) {
    TestServer server;
    Client client(server);
    auto kept = [&] { return SqliteFile(server.Folder() / "server.db").Run("SELECT count(*), ifnull(sum(length(answer)), 0) FROM answers")[0]; };
    auto post = [&](const char* route, const Record& body) {
        auto request = client.Build(HttpMethod::Post, route, Pack(body));
        request.headers.push_back("Content-Type: application/x-protobuf");  // or so long a body is none
        return Unpack<Response>(request.Send().body);
    };
    EXPECT_TRUE(Errors::General::BatchSizeLimitExceeded.Is(client.Failure(HttpMethod::Post, "$batch", Batch(51, "metagame/manifest"))));
    const auto whole = client.Build(HttpMethod::Post, "$batch", Batch(50, "metagame/manifest")).Send();
    EXPECT_EQ(Unpack<BatchedResponse>(whole.body)->Data.size(), 50u);
    EXPECT_LT(whole.body.size(), 9u << 20);
    EXPECT_EQ(kept()[0], Value(int64_t(0)));  // it has changed nothing
    client.Register();
    FriendsModuleMultiRequest lists;
    for (int i = 0; i < 51; ++i) lists.Requests.push_back(Make<FriendsModuleRequest>());
    EXPECT_TRUE(Errors::General::BatchSizeLimitExceeded.Is(client.Failure(HttpMethod::Post, "me/friends/multiple", Pack(lists))));
    PlayerListRequest players;
    players.UserIds.assign(50, client.Register()->Id);
    EXPECT_EQ(client.Post<PlayerListResponse>("player/list", players)->Players.size(), 1u);
    players.UserIds.resize(1 << 20);
    EXPECT_TRUE(Errors::General::ParameterValidationFailed.Is(post("player/list", players)->Error));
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

TEST(Safety, SlowConnectionsKeepNobodyOut) {
    TestServer server;
    const int port = ParseNumber<int>(server.Url().substr(server.Url().rfind(':') + 1)).value();
    std::vector<int> slow;
    for (int i = 0; i < 60; ++i) {
        slow.push_back(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
        sockaddr_in address{};
        address.sin_family = AF_INET, address.sin_port = htons(uint16_t(port)), address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        ASSERT_EQ(connect(slow.back(), reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        ASSERT_EQ(write(slow.back(), "GET / HT", 8), 8);
    }
    EXPECT_EQ(Http("GET", server.Url() + "/clientcheck").status, 200);
    char byte;
    EXPECT_EQ(recv(slow.back(), &byte, 1, MSG_DONTWAIT), -1);  // it was answered while they waited
    for (int connection : slow) close(connection);
}

TEST(Safety, ANewPasswordEndsAllOtherSessions) {
    TestServer server;
    Client home(server), away(server), stranger(server);
    UserCreateRequest account;
    account.Email = "ann@example.org", account.Password = "seven tiles";
    home.token = home.Post<UserLoginResponse>("users", account)->SecretKey.Str();
    UserLoginRequest login;
    login.Email = account.Email, login.Password = account.Password;
    away.token = away.Post<UserLoginResponse>("me/sessions", login)->SecretKey.Str();
    EXPECT_NE(home.token, away.token);

    UserUpdateRequest change;
    change.Password = "eight tiles";
    ASSERT_FALSE(home.Failure(HttpMethod::Put, "me/profile", Pack(change)));
    EXPECT_FALSE(home.Failure(HttpMethod::Get, "bots"));
    EXPECT_TRUE(Errors::Sessions::SessionTokenInvalid.Is(away.Failure(HttpMethod::Get, "bots")));
    away.token.clear();
    EXPECT_TRUE(Errors::Autologin::NoDeviceMatch.Is(away.Failure(HttpMethod::Get, "me/sessions")));
    login.Password = change.Password;
    EXPECT_TRUE(away.Post<UserLoginResponse>("me/sessions", login));
}

TEST(Safety, ARecoveryLinkIsUsedUpWhenItsAccountIsOpened) {
    TestServer server;
    Client home(server), away(server);
    const int lost = home.Register()->Id, other = away.Register()->Id;
    const Text link = Concat("account-recovery-info/", home.Get<AccountRecoveryInfo>("account-recovery-info")->Code);
    ASSERT_TRUE(away.Get<UserLoginResponse>(link.Str()));  // he calls it off, or hears nothing of it
    auto forgetful = away;
    forgetful.token.clear();
    EXPECT_EQ(forgetful.Get<UserLoginResponse>("me/sessions")->Id, other);

    auto found = away;
    found.token = away.Get<UserLoginResponse>(link.Str())->SecretKey.Str();
    EXPECT_EQ(found.Post<OpenResponse>("device/open", OpenRequest())->User->Id, lost);
    EXPECT_EQ(forgetful.Get<UserLoginResponse>("me/sessions")->Id, lost);
    EXPECT_TRUE(Errors::Users::ExpiredAccountRecoveryLink.Is(away.Failure(HttpMethod::Get, link.Str())));
}

TEST(Safety, PagesInABrowserAndStrangersChangeNothing) {
    TestServer server;
    Client anna(server), other(server);
    const int id = anna.Register()->Id;
    other.Register();
    const std::string consent = Concat(server.Url(), "/v1/apps/k/user/", id, "/data_sharing_consent");
    auto post = [&](const std::vector<std::string>& headers) { return Http("POST", consent, "true", headers).status; };
    EXPECT_EQ(post({}), 401);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + other.token}), 401);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + anna.token, "Origin: http://example.org"}), 403);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + anna.token, "Host: example.org"}), 403);
    EXPECT_EQ(Http("GET", consent).status, 404);
    EXPECT_EQ(post({"X-Kindrel-SessionToken: " + anna.token}), 200);

    const auto event = ToMessagePack(Value::List{"guessed", "session", 1, "", Value::List{}, "client", Value::Map{}});
    EXPECT_EQ(Http("POST", server.Url() + "/event", AsChars(event)).status, 401);
    EXPECT_EQ(Http("POST", server.Url() + "/event", AsChars(event), {"x-corvane-quellon-auth: key"}).status, 401);
}

TEST(Safety, AProvedNumberStaysItsOwners) {
    TestServer server;
    Client anna(server), other(server);
    anna.Register(), other.Register();
    AuthenticateRequest number;
    number.CountryCode = "47", number.PhoneNumber = "91234567";
    auto code = [&](int user) { return SqliteFile(server.Folder() / "server.db").Run("SELECT code FROM phones WHERE user = ?", {user})[0][0].ToText(); };
    ASSERT_FALSE(anna.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));
    VerifyRequest proof;
    for (int tries = 0; tries < 5; ++tries) {
        proof.Code = "wrong";
        EXPECT_EQ(anna.Failure(HttpMethod::Post, "phone/verify", Pack(proof))->ErrorCode, 500000) << tries;
    }
    proof.Code = code(100'000'000);
    EXPECT_EQ(anna.Failure(HttpMethod::Post, "phone/verify", Pack(proof))->ErrorCode, 500002);  // now he needs another one
    ASSERT_FALSE(anna.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));
    proof.Code = code(100'000'000);
    ASSERT_FALSE(anna.Failure(HttpMethod::Post, "phone/verify", Pack(proof)));
    EXPECT_TRUE(other.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));

    // Who lives there, too, writes it without the country.
    number.PhoneNumber = "98765432";
    ASSERT_FALSE(other.Failure(HttpMethod::Post, "phone/authenticate", Pack(number)));
    proof.Code = code(100'000'001);
    ASSERT_FALSE(other.Failure(HttpMethod::Post, "phone/verify", Pack(proof)));
    SynchronizeRequest contacts;
    contacts.PhoneNumbers = {"912 34 567"};
    EXPECT_EQ(other.Post<SynchronizeResponse>("address-book/sync", contacts)->PhoneNumbersToUserIds.Get("912 34 567"), 100'000'000);
}
