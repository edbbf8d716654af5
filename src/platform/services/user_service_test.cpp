/*
 * Signs users in, out and across accounts against a server that answers from prepared replies, and
 * checks what the user service, session token, cache and domain events hold afterwards. A test
 * first sets an answer for a route, then starts a call, and then runs the loop until the callback
 * has stored a result. The services come from a shared factory, so the fixture flushes the cache
 * before each test. Handlers append to one list of events, which shows the order of sign-ins and
 * sign-outs. The offline test points the network at a real test server instead, and the last test
 * starts the whole platform.
 */
#include "platform/services/user_service.h"

#include <gtest/gtest.h>

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/network/testing.h"
#include "platform/services/device_info.h"
#include "platform/services/kindrel_services.h"
#include "server/core/testing.h"

using namespace Kindrel;
using Testing::PretendServer;
using Strings = std::vector<std::string>;

namespace {

// The token is built from the id, so LoginAnswer(7, "Ann") carries "token7". Tests compare the
// network's session token with that text to see whose session is active.
Ref<ResponseOf<UserLoginResponse>> LoginAnswer(int id, const char* name) {
    auto user = Make<UserLoginResponse>();
    user->Id = id;
    user->Name = name;
    user->SecretKey = Concat("token", id);
    user->IsGuest = true;
    return Response::Success<UserLoginResponse>(user);
}
Ref<Response> ErrorAnswer(const ErrorRow& error) {
    return Response::Failure(error);
}

struct UserServiceTest : testing::Test {
    // Members are constructed in the order of declaration, so the server exists before the
    // services are fetched, and it is destroyed after them.
    PretendServer server;
    Ref<UserService> users = CommonServiceFactory::GetService<UserService>();
    Ref<DiskBasedCache> cache = CommonServiceFactory::GetService<DiskBasedCache>();
    Strings events;
    Connections connections;
    std::optional<int> result;  // of the latest call: 0 or the error's code

    UserServiceTest() {
        cache->Flush();
        connections += DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>(
            [this](auto& e) { events.push_back("in " + e.User->Name.Str()); });
        connections += DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>(
            [this](auto&) { events.push_back("out"); });
    }
    // Returns a callback that stores the result of a call.
    UserService::ErrorCallback StoreResult() {
        // A null error means success and is stored as 0, which lets tests compare success and
        // failure as plain numbers.
        return [this](Ref<Error> error) { result = error ? error->ErrorCode : 0; };
    }
    int AwaitResult() {
        PretendServer::RunUntil([this] { return result.has_value(); });
        // The exchange empties the result again. Otherwise the next wait would end at once with
        // the code of the previous call.
        return *std::exchange(result, std::nullopt);
    }
    void SignIn(int id, const char* name) {
        // The answer has to be in place before Create sends its request.
        server.Answer("users", LoginAnswer(id, name));
        users->Create(StoreResult());
        EXPECT_EQ(AwaitResult(), 0);
    }
    int OpenSession() {
        users->Open(
            "push", /*facebookAccessToken=*/"", [this](auto, Ref<Error> error) { StoreResult()(error); });
        return AwaitResult();
    }
};

}

TEST_F(UserServiceTest, AGuestAccountIsRememberedAtTheNextStart) {
    SignIn(7, "Ann");
    EXPECT_EQ(users->User->Id, 7);
    EXPECT_EQ(server.Network()->SessionToken, "token7");
    EXPECT_EQ(events, Strings{"in Ann"});

    users = Make<UserService>();
    cache->ShutDown();
    // With the token cleared, the "token7" expected below has to come from Initialize and can't be
    // left over from the sign-in.
    server.Network()->SessionToken = nullptr;
    bool isReady = false;
    users->Initialize([&] { isReady = true; });
    PretendServer::RunUntil([&] { return isReady; });
    EXPECT_EQ(users->User->Name, "Ann");
    EXPECT_EQ(server.Network()->SessionToken, "token7");
    // Still one event: restoring a remembered user doesn't announce another login.
    EXPECT_EQ(events.size(), 1u);
}

TEST_F(UserServiceTest, SigningInAbortsTheAutomaticLogin) {
    server.Answer("me/sessions", LoginAnswer(7, "Ann"));
    server.Answer("users", LoginAnswer(8, "Bob"));
    std::optional<int> autoLoginResult;
    auto attemptAutoLogin = [&] {
        users->AttemptAutoLogin([&](Ref<UserLoginResponse> user, Ref<Error> error) {
            // The callback gets either a user or an error. Ids and error codes share one variable,
            // so 7 means that Ann was found.
            autoLoginResult = user ? user->Id : error->ErrorCode;
        });
    };

    attemptAutoLogin();
    PretendServer::RunUntil([&] { return autoLoginResult.has_value(); });
    EXPECT_EQ(autoLoginResult, 7);
    // An automatic login reports the account it found but doesn't sign it in. That is why a second
    // attempt is allowed below.
    EXPECT_FALSE(users->IsLoggedIn());

    autoLoginResult.reset();
    attemptAutoLogin();
    // Create starts before the loop runs again, so the second attempt is still pending and gets
    // the Aborted error instead of user 7.
    users->Create(StoreResult());
    EXPECT_EQ(AwaitResult(), 0);
    EXPECT_EQ(autoLoginResult, Errors::Autologin::Aborted.ErrorCode);
    EXPECT_EQ(users->User->Name, "Bob");
    // Bob is signed in by now, and an automatic login is refused with an exception rather than
    // through the callback.
    EXPECT_THROW(attemptAutoLogin(), InvalidOperation);
}

TEST_F(UserServiceTest, SwitchingAccountsClearsTheOldAccountsData) {
    SignIn(7, "Ann");
    // The value doesn't matter here. The entry stands for data of the old account, which has to be
    // gone after the switch.
    cache->Set(CacheKey("Inventory", 1), users->User);
    // The slash can reach the server in either form.
    server.Answer("account-recovery-info/a%2Fb", LoginAnswer(8, "Bob"));
    server.Answer("account-recovery-info/a/b", LoginAnswer(8, "Bob"));

    users->RecoverAccount("a/b", StoreResult());
    EXPECT_EQ(AwaitResult(), 0);
    // The old user is logged out before the new one is logged in, so handlers can drop Ann's state
    // before they see Bob.
    EXPECT_EQ(events, (Strings{"in Ann", "out", "in Bob"}));

    EXPECT_FALSE(cache->Exists(CacheKey("Inventory", 1)));
    cache->ShutDown();
    EXPECT_EQ(cache->Get<Ref<DeviceUserDto>>(CacheKey::UserKey())->Name, "Bob");

    // A failed recovery must leave the current user in place.
    server.Answer("account-recovery-info/x", ErrorAnswer(Errors::Users::ExpiredAccountRecoveryLink));
    users->RecoverAccount("x", StoreResult());
    EXPECT_EQ(AwaitResult(), Errors::Users::ExpiredAccountRecoveryLink.ErrorCode);
    EXPECT_EQ(users->User->Name, "Bob");
}

TEST_F(UserServiceTest, OpeningTheSessionUpdatesTheUser) {
    // Without a user there is no session to open, so the call throws at once.
    EXPECT_THROW(users->Open("push", "", nullptr), InvalidOperation);
    SignIn(7, "Ann");

    auto open = Make<OpenResponse>();
    open->PusherKey = "key";
    // This user has no secret key. The check for "token7" below shows that the update changes the
    // name but keeps the key from the login.
    open->User = Make<UserDto>();
    open->User->Id = 7;
    open->User->Name = "Anna";
    server.Answer("device/open", Response::Success<OpenResponse>(open));
    Text pusherKey;
    connections += DomainEvents::RegisterDomainEventHandler<AppOpenEvent>(
        [&](auto& e) { pusherKey = e.Response->PusherKey; });

    EXPECT_EQ(OpenSession(), 0);
    EXPECT_EQ(pusherKey, "key");
    EXPECT_EQ(users->User->Name, "Anna");
    EXPECT_EQ(users->User->SecretKey, "token7");

    server.Answer("device/open", ErrorAnswer(Errors::Sessions::SessionTokenInvalid));
    // Unless asked for details, Open reports each failure as this error.
    EXPECT_EQ(OpenSession(), Errors::General::SerializationError.ErrorCode);
}

TEST_F(UserServiceTest, AnIdentityIsAttachedOrItsAccountIsOffered) {
    SignIn(7, "Ann");
    auto identity = Make<GameCenterAuthRequest>();
    identity->PlayerId = "G:1";
    Answer<bool> decide;
    auto attach = [&] {
        users->AttachGameCenter(
            identity,
            [&](Ref<UserLoginResponse>, Answer<bool> shouldSwitch) { decide = std::move(shouldSwitch); },
            StoreResult());
    };

    // Attaching first tries to log in with the identity. As no account has it, a second request to
    // me/gamecenter links it to Ann.
    server.Answer("me/sessions", ErrorAnswer(Errors::Sessions::GameCenterPlayerIdHasNoAccount));
    attach();
    EXPECT_EQ(AwaitResult(), 0);
    EXPECT_EQ(users->User->GameCenterUserId, "G:1");
    EXPECT_EQ(users->User->SsoId.Get(SsoType::GameCenter), "G:1");
    EXPECT_EQ(server.Routes().back(), "me/gamecenter");

    // The identity already belongs to the signed-in account 7, so the login is the last request
    // and nobody is asked to switch.
    server.Answer("me/sessions", LoginAnswer(7, "Ann"));
    attach();
    EXPECT_EQ(AwaitResult(), 0);
    EXPECT_EQ(server.Routes().back(), "me/sessions");

    server.Answer("me/sessions", LoginAnswer(8, "Bob"));
    // Declining comes first because it leaves Ann signed in. After a switch to Bob, answer 8 would
    // name the current account and there would be no choice to offer.
    for (bool shouldSwitch : {false, true}) {
        attach();
        PretendServer::RunUntil([&] { return bool(decide); });
        decide(shouldSwitch);
        EXPECT_EQ(AwaitResult(), shouldSwitch ? 0 : Errors::General::UserCancelledOperation.ErrorCode);
        EXPECT_EQ(users->User->Name, shouldSwitch ? "Bob" : "Ann");
    }
}

TEST_F(UserServiceTest, AKnownEmailAddressNeedsItsPassword) {
    std::optional<bool> isNewAccount;
    auto loginOrCreate = [&] {
        users->LoginOrCreate(
            "ann@example.org", [](auto signIn) { signIn("seven tiles"); },
            [&](bool isNew, Ref<Error> error) {
                isNewAccount = isNew;
                StoreResult()(error);
            });
        return AwaitResult();
    };

    // The address is taken, so the service asks for the password through the second argument and
    // logs in at me/sessions. That login fails, and isNew is false because the account existed.
    server.Answer("users", ErrorAnswer(Errors::Users::EmailInUse));
    server.Answer("me/sessions", ErrorAnswer(Errors::Sessions::InvalidLogin));
    EXPECT_EQ(loginOrCreate(), Errors::Sessions::InvalidLogin.ErrorCode);
    EXPECT_EQ(isNewAccount, false);

    // Creation succeeds now. The failing answer for me/sessions is still set, so a result of 0
    // shows that no login was needed.
    server.Answer("users", LoginAnswer(7, "Ann"));
    EXPECT_EQ(loginOrCreate(), 0);
    EXPECT_EQ(isNewAccount, true);
}

TEST_F(UserServiceTest, AnEmailAddressMakesAGuestAMember) {
    SignIn(7, "Ann");
    users->User->IsGuest = true;
    // The first round changes just the name and leaves a guest. The second sends an empty name,
    // which keeps "Anna", and an address, which ends the guest status.
    for (auto [name, address] : {std::pair("Anna", ""), {"", "anna@example.org"}}) {
        auto change = Make<UserUpdateRequest>();
        change->Name = name;
        change->Email = address;
        users->Update(change, StoreResult());
        EXPECT_EQ(AwaitResult(), 0);
        EXPECT_EQ(users->User->Name, "Anna");
        EXPECT_EQ(users->User->IsGuest, change->Email.Empty());
    }
}

TEST_F(UserServiceTest, AnOfflineGuestGetsAnAccountOnceOnline) {
    const Lexaro::Server::Testing::TestServer realServer;
    users->CreateOffline(StoreResult());
    EXPECT_EQ(AwaitResult(), 0);
    EXPECT_EQ(events, Strings{"in Guest"});
    // The network gets the real address after the offline guest exists, so the account is created
    // by the first OpenSession.
    server.Network()->BaseUrl = realServer.Url();

    // The first request creates the account. The second one uses it.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(OpenSession(), 0);
        EXPECT_GT(users->User->Id, 0);
        EXPECT_EQ(server.Network()->SessionToken, users->User->SecretKey);
        // Once the server knows the account, the secret key identifies the user and the guest id
        // is cleared.
        EXPECT_TRUE(server.Network()->GuestId.Empty());
    }
}

TEST_F(UserServiceTest, ThePlatformStartsWithASavedUser) {
    SignIn(7, "Ann");
    users->User = nullptr;  // as at the next start of the program
    KindrelServices platform;
    bool started = false;
    // The handler is registered before Initialize, so the event can't be missed.
    connections += DomainEvents::RegisterDomainEventHandler<KindrelServicesInitializedEvent>(
        [&](auto&) { started = true; });

    platform.Initialize({.ServerUrl = server.Address()});
    PretendServer::RunUntil([&] { return started; });
    EXPECT_TRUE(platform.IsInitialized());
    EXPECT_EQ(users->User->Name, "Ann");

    auto id = Service<DeviceInfo>()->AppDataId;
    EXPECT_EQ(id.Size(), 36u);
    EXPECT_NE(Service<DeviceInfo>()->ToQueryString().find("&c_app_data_id=" + id.Str()), std::string::npos);

    bool drained = false;
    // Pending work is finished while the platform and the local variables still exist.
    platform.DrainAllPendingWork([&] { drained = true; });
    PretendServer::RunUntil([&] { return drained; });
}
