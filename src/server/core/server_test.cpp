/*
 * Plays the part of clients against a running server and checks its answers, its pushed events
 * and, in places, the SQLite file in its folder. A test sends packed requests through a Client or
 * Player, and Failure hands back the error of an answer, or null if there is none. Server.Set
 * changes settings or makes the next answers go wrong, and Restart shows what outlives the
 * process. Tests of starting, sharing and ending use ServerProcess directly and remove their own
 * folders. The errand tests in the middle need no server: they run a Router on a database in
 * memory.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include "base/encoding.h"
#include "base/files.h"
#include "base/json.h"
#include "metagame/api/records/inventory.h"
#include "platform/foundation/api/records/batches.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/session.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/storage_files.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/router.h"
#include "server/core/match_testing.h"
#include "server/social/residents.h"
#include "social/api/records/invites.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"
#include "social/api/records/reactions.h"
#include "devtools/api/records/diagnostics.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Pack;
using Server::Unpack;

TEST(Server, APlayerRegistersAndIsKnownAfterARestart) {
    TestServer server;
    Client client(server);
    // No account belongs to this device yet, so the sign-in that succeeds after the restart below
    // fails here.
    EXPECT_TRUE(Errors::Autologin::NoDeviceMatch.Is(client.Failure(HttpMethod::Get, "me/sessions")));
    // Clients get the settings before they sign in.
    EXPECT_FALSE(client.Get<ConfigSettingsResponse>("config")->Settings.Empty());

    const auto user = client.Register();
    const std::string profile = Concat("profile/get/", user->Id);
    EXPECT_TRUE(*user->FirstLoginForGame);
    EXPECT_EQ(client.Get<ProfileResponse>(profile)->Profile->PrimaryLanguage, GameLocale::French);
    LanguageUpdateRequest languages;
    languages.PrimaryLanguage = GameLocale::Italian;
    languages.PlayedLanguages = {GameLocale::French, GameLocale::Italian};
    EXPECT_FALSE(client.Failure(HttpMethod::Put, "me/languages", Pack(languages)));

    // After this, the answers can only come from what was stored, not from the memory of the
    // process.
    server.Restart();
    Client sameDevice(server);
    // The device is all that the second client shares with the first, and it is enough to get the
    // same account and the same secret key. The first client goes on with its old token further
    // down, so its session has to outlive the restart too.
    sameDevice.device = client.device;
    const auto recognised = sameDevice.Get<UserLoginResponse>("me/sessions");
    EXPECT_EQ(recognised->Id, user->Id);
    EXPECT_EQ(recognised->Name, "Joueur1");
    EXPECT_EQ(recognised->SecretKey, user->SecretKey);
    EXPECT_EQ(client.Get<ProfileResponse>(profile)->Profile->PlayedLanguages, languages.PlayedLanguages);

    // Another player can be found, and is suggested unless she hides.
    const Player zora(server, "Zora");
    EXPECT_NE(zora.userId, user->Id);
    PlayerSearchRequest search;
    // Capitals don't matter and the start of a name is enough: "ZO" finds Zora but not Joueur1,
    // hence one result.
    search.Query = "ZO";
    EXPECT_EQ(client.Post<PlayerListResponse>("player/search", search)->Players.size(), 1u);

    // The test compares two counts rather than expecting a fixed number, because others than Zora
    // may be suggested as well.
    auto countSuggestions = [&] {
        return client.Post<SuggestedUsersResponse>("me/suggested_players", SuggestedPlayersRequest())
            ->SuggestedUsers.size();
    };
    PrivacyRequest privacy;
    zora.Send(HttpMethod::Put, "me/privacy", Pack(privacy));
    const size_t withZora = countSuggestions();
    privacy.HideFromSocial = true;
    zora.Send(HttpMethod::Put, "me/privacy", Pack(privacy));
    EXPECT_EQ(countSuggestions(), withZora - 1);
}

TEST(Server, RefusesOverdraftsAndUnauthorisedCredits) {
    TestServer server;
    const Player player(server);  // has 1,000 coins at first
    CommodityCreditRequest request;
    request.CommodityKey = "Coins";
    request.Quantity = -300;
    EXPECT_EQ(player.Post<InventoryTransactionResponse>("inventory/adjust", request)
                  ->Inventory->OwnedItems.At("Coins")
                  ->Count,
        700);

    // With 700 coins left, taking 701 would leave -1, and adding even 1 is something a client may
    // not do by itself. Both limits are tested with the nearest number that has to be refused.
    for (int refusedQuantity : {-701, 1}) {
        request.Quantity = refusedQuantity;
        EXPECT_TRUE(player.Failure(HttpMethod::Post, "inventory/adjust", Pack(request))) << refusedQuantity;
    }

    // Read through another route than the one that changed it, so this shows the stored count:
    // neither refused request has left a trace.
    EXPECT_EQ(
        player.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")->OwnedItems.At("Coins")->Count,
        700);
}

TEST(Server, RefusesUnsignedRequests) {
    TestServer server;
    Client client(server);
    EXPECT_TRUE(Errors::Sessions::SessionTokenRequired.Is(client.Failure(HttpMethod::Get, "bots")));
    // A route that doesn't exist is reported as such even without a session, before any token is
    // asked for.
    EXPECT_TRUE(Errors::General::EntityNotFound.Is(client.Failure(HttpMethod::Get, "nothing/here")));

    client.Register();
    // Build signs the request as it is at that moment. Changing the URL afterwards keeps the old
    // signature, which then no longer fits.
    auto request = client.Build(HttpMethod::Get, "bots");
    request.url += "&more=1";  // not covered by the signature
    EXPECT_TRUE(Errors::General::RequestMustBeSigned.Is(Unpack<Response>(request.Send().body)->Error));

    // A token that is there but belongs to no session gives another error than no token at all, as
    // in the first request of this test.
    client.token = "somebody else's";
    EXPECT_TRUE(Errors::Sessions::SessionTokenInvalid.Is(client.Failure(HttpMethod::Get, "bots")));
}

TEST(Server, AScrambledRequestGetsAScrambledAnswer) {
    using Signing = RequestSigningUtility;
    TestServer server;
    UserCreateRequest account;
    account.Name = "Alma";
    Bytes body = Pack(account);
    // Scrambles the bytes in place, and this has to come before signing: the signature covers the
    // body as it is sent, not the readable one.
    Obfuscate(body);

    // One string serves both the signature and the URL. If they differed in a single character,
    // the signature would not fit.
    const std::string query = "c_app_data_id=device&c_nonce=1";
    // There is no session before the account exists, so the key is derived from the default token
    // instead of the player's own.
    const auto signature =
        Signing::ComputeSignature(Signing::DeriveSigningKey(Signing::GetDefaultSessionToken()),
            Signing::BuildMessageString("POST", "users", query, true, body));

    auto reply = SendHttp("POST", Concat(server.Url(), "/users?", query), std::string(AsChars(body)),
        {"X-Kindrel-Signature: " + signature, "X-Kindrel-Encrypted: true"});
    // The same function that scrambled the request makes the answer readable, again in place, so
    // it has to run before Read and only once.
    Obfuscate({reinterpret_cast<uint8_t*>(reply.body.data()), reply.body.size()});
    EXPECT_EQ(Client::Read<UserLoginResponse>(reply)->Data->Name, "Alma");
}

TEST(Server, ARequestSentAgainGetsItsAnswerAndChangesNothing) {
    TestServer server;
    const struct {
        std::string fault;
        int status;  // 0 if there is no whole answer
    } cases[] = {{"503", 503}, {"twice", 200}, {"cut", 0}, {"garbage", 200}, {"die", 0}};
    // Each case may create just one account, and the names are numbered. In the second case,
    // "twice", the repeated request has to return Joueur2; a higher number would mean that it was
    // carried out again.
    int accounts = 0;
    for (auto& [fault, status] : cases) {
        server.Set("route=users&faults=" + fault);
        // A prepared request is kept so that both calls of Send transmit the very same one. The
        // server can't recognise a repeat that was built anew.
        const auto request = Client(server).Build(HttpMethod::Post, "users");
        EXPECT_EQ(request.Send().status, status);

        // This fault ends the server, so the repeat needs a new process, which has to find the
        // account or its answer in the database.
        if (fault == "die") server.Restart();
        ++accounts;
        EXPECT_EQ(Client::Read<UserLoginResponse>(request.Send())->Data->Name, Concat("Joueur", accounts))
            << fault;
    }
}

// If the computer was asleep before an answer came, the client sends its last request again, perhaps hours
// later. It has the answers to all earlier ones.
TEST(Server, KeepsTheLastAnswersOfEachSession) {
    TestServer server;
    const Player player(server);  // has 1,000 coins at first
    CommodityCreditRequest oneCoin;
    oneCoin.CommodityKey = "Coins";
    oneCoin.Quantity = -1;
    Client::PreparedRequest last;
    // After the loop, `last` still holds the eighth request, the only one that is sent again
    // below.
    for (int spent = 0; spent < 8; ++spent) {
        last = player.Build(HttpMethod::Post, "inventory/adjust", Pack(oneCoin));
        last.Send();
    }
    // A second connection to the file that the running server uses, to look at and change what no
    // request can reach.
    SqliteFile database(server.Folder() / "server.db");
    auto countAnswers = [&] {
        return database.Run("SELECT count(*) FROM answers WHERE session = ?", {Text(player.token)})[0][0]
            .To<int>();
    };
    ASSERT_EQ(countAnswers(), 9) << "One for each coin, and one for the accepted terms";

    // Makes all nine answers older by the same amount, so they keep their order and the test
    // needn't wait for them to age.
    database.Run("UPDATE answers SET time = time - 7200");
    server.Restart();
    // The server deletes old answers while it answers other requests.
    for (int tries = 0; tries < 1000 && countAnswers() == 9; ++tries) {
        // These requests store no answers themselves, or the count would move away from 9 and end
        // the loop too early. The limit of 1000 makes the test fail instead of running forever if
        // nothing is deleted.
        player.Get<ConfigSettingsResponse>("config");
    }
    // Age alone doesn't remove an answer: all nine are equally overdue, yet five stay, so that a
    // late repeat can still be answered.
    EXPECT_EQ(countAnswers(), 5);

    last.Send();
    // If the answer to the last request had been deleted as well, the repeat would cost a ninth
    // coin and leave 991 instead of 992.
    EXPECT_EQ(player.OwnedCount("Coins"), 1000 - 8) << "The last request isn't carried out again";
}

TEST(Server, EachRequestOfABatchGetsItsOwnAnswer) {
    TestServer server;
    const Player player(server);
    std::vector<Ref<BatchedRequest>> requests;
    // The unknown route is in the middle on purpose: its failure must neither stop the request
    // after it nor shift the answers. Only the first element names std::pair, which gives the list
    // its type.
    for (auto [method, route] : {std::pair(HttpMethod::Post, "users/setDevice"),
             {HttpMethod::Get, "nothing/here"}, {HttpMethod::Get, "config"}}) {
        requests.push_back(Make<BatchedRequest>());
        requests.back()->Method = method;
        requests.back()->MethodName = route;
    }

    auto reply = player.Build(HttpMethod::Post, "$batch", Server::Serializer().Serialize(requests)).Send();
    // Each element is a whole packed response of its own, with its own error or data, so each has
    // to be unpacked separately.
    auto answers = Unpack<BatchedResponse>(reply.body)->Data;
    ASSERT_EQ(answers.size(), 3u);
    EXPECT_EQ(answers[0], Pack(Response()));
    EXPECT_FALSE(Unpack<Response>(answers[1])->IsSuccess);
    EXPECT_TRUE(Unpack<ResponseOf<ConfigSettingsResponse>>(answers[2])->Data);
}

TEST(Server, TwoPlayersAreToldAboutEachOthersTurns) {
    TestServer server;
    const Player ann(server, "Anna");
    const Player ben(server, "Benno");
    const Player eve(server, "Evelyn");
    const Listener bennosListener(ben, ben.userId);
    const Listener annasListener(ann, ann.userId);

    // Nobody can listen to the events of others.
    EXPECT_EQ(SendHttp("POST", server.Url() + "/push?key=wrong").status, 403);
    EXPECT_EQ(SendHttp("POST", bennosListener.address + "/private-3", ToJson(Value::Map{{"auth", "guessed"}}))
                  .status,
        403);
    // Benno asks the server to authorise him for a channel that isn't his. Without this refusal,
    // he could get by proper means what the guessed value above didn't give him.
    PusherAuthRequest channel;
    channel.SocketId = "any";
    channel.ChannelName = "private-3";
    EXPECT_TRUE(Errors::General::Unauthorized.Is(
        ben.Failure(HttpMethod::Post, "pusher/authenticate", Pack(channel))));

    LexaroGameCreateRequest request;
    request.SetOpponentName("Benno");
    const auto game = ann.Post<GameDetailDto>("hxgame", request);
    ASSERT_TRUE(game);
    // This also takes the event about the new match out of the listener. Otherwise it would be
    // counted together with the one about Anna's turn further down.
    EXPECT_EQ(bennosListener.AwaitEvents().size(), 1u);
    const std::string route = "hxgame/" + game->GameId.Str();
    // The user named in the action is set apart from the client that sends it, so a test can let
    // one player act in the name of another.
    auto postAndGetError = [&](const Client& client, const Ref<ActionBase>& action, int userId) {
        action->UserId = userId;
        ProcessEventsRequest turn;
        turn.Actions = {action};
        return client.Failure(HttpMethod::Post, route, Pack(turn));
    };

    // Anna begins. Benno is refused under his own id and also when he claims to be Anna, so the
    // server goes by the session and not only by the action.
    EXPECT_TRUE(Errors::Turns::NotYourTurn.Is(postAndGetError(ben, Make<PassTurnAction>(), ben.userId)));
    EXPECT_TRUE(Errors::Turns::NotYourTurn.Is(postAndGetError(ben, Make<PassTurnAction>(), ann.userId)));
    EXPECT_TRUE(Errors::Games::DoesntHaveGame.Is(eve.Failure(HttpMethod::Get, route)));
    // Anna doesn't have these tiles.
    auto foreign = Make<PlayTilesAction>();
    for (uint16_t square : {112, 113}) {
        foreign->Tiles.push_back(Make<TransferTile>());
        foreign->Tiles.back()->Flags = 26;
        foreign->Tiles.back()->BoardIndex = square;
    }
    EXPECT_TRUE(LexaroErrors::LexaroGame::UnavailableTilesUsed.Is(postAndGetError(ann, foreign, ann.userId)));
    // None of the refused attempts has used up Anna's turn, so she can still pass.
    EXPECT_FALSE(postAndGetError(ann, Make<PassTurnAction>(), ann.userId));

    // Benno is told about Anna's turn.
    auto events = bennosListener.AwaitEvents();
    // Exactly one event: the refused turns before it were not announced to Benno.
    ASSERT_EQ(events.size(), 1u);
    // The event is wrapped twice: its "data" is a text that is JSON again, and in there the packed
    // event is written in base64.
    Value event = ParseJson(events[0]["data"].As<Text>());
    EXPECT_EQ(event["Type"], Value("GameUpdateDomainEvent"));
    auto update = Unpack<GameUpdateDomainEvent>(*FromBase64(event["Base64Data"].As<Text>()));
    EXPECT_EQ(update->GameId, game->GameId);
    EXPECT_TRUE(update->NextTurn);

    // Evelyn and Anna send messages to Benno's client. Evelyn isn't in the match, so only Anna's arrives.
    PeerDataRequest message;
    message.TargetPlayers = {ben.userId};
    // Both senders get a success, so Evelyn doesn't learn that her message goes nowhere. Only the
    // listener shows the difference.
    for (auto* sender : {&eve, &ann}) {
        EXPECT_FALSE(sender->Failure(HttpMethod::Post, "player/peer-data-update", Pack(message)));
    }
    events = bennosListener.AwaitEvents();
    ASSERT_EQ(events.size(), 1u);
    event = ParseJson(events[0]["data"].As<Text>());
    EXPECT_EQ(
        Unpack<PeerDataUpdaterEvent>(*FromBase64(event["Base64Data"].As<Text>()))->InformedBy, ann.userId);

    // The user of a ResignAction is the winner.
    EXPECT_TRUE(Errors::Turns::NotYourTurn.Is(postAndGetError(ben, Make<ResignAction>(), ben.userId)));
    EXPECT_FALSE(postAndGetError(ben, Make<ResignAction>(), ann.userId));
    for (auto& news : annasListener.AwaitEvents()) {
        EXPECT_EQ(news["channel"], Value(Text(Concat("private-", ann.userId))))
            << "Anna only hears what is sent to her own channel";
    }

    // The client's list of games is updated, and the match leaves it when Anna has seen the result.
    LexaroGameListRequest known;
    // The version is the one from the start of the match. The server has a newer one by now, so it
    // sends the match again. The second id is unknown to it and comes back as removed.
    known.ExistingGames.Set(game->GameId, game->Version);
    known.ExistingGames.Set("long gone", 1);
    const auto news = ann.Post<HarbixGamesListResponse>("hxgame/list", known);
    ASSERT_EQ(news->Games.size(), 1u);
    EXPECT_EQ(news->Games[0]->WinningPlayerId, ann.userId);
    EXPECT_EQ(news->RemovedGameIds, std::vector<Text>{"long gone"});
    // Asking for the results has an effect despite being a Get: it marks them as seen. Only then
    // does the list below come back empty, although that request names no known games.
    EXPECT_FALSE(ann.Get<GameDetailDto>(route + "/showgameresults"));
    EXPECT_TRUE(ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games.empty());
}

// The player always plays the best word, and some requests fail. With --gtest_shuffle --gtest_repeat=1000,
// this test plays 1000 different games.
TEST(Server, AGameCanBeFinishedDespiteFailedRequests) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    TestServer server;
    // Without --gtest_shuffle, random_seed() is 0 and the seed is 1, the same in each run. A
    // random seed of 3 gives 3001, which leaves room between the seeds of different runs.
    const std::string settings = Concat("seed=", 1 + testing::UnitTest::GetInstance()->random_seed() * 1000,
        "&clock=2024-01-31T12:00:00Z&setting=opponents-seconds-a-word:[0,0]");
    server.Set(settings);
    const Player player(server);
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    auto game = player.Post<GameDetailDto>("hxgame", request);
    ASSERT_TRUE(game);

    std::vector<Text> turnIds;
    // The first four turns meet one fault each, and the rest of the game is played without any.
    std::deque<std::string> faults{"cut", "503", "twice", "die"};
    while (!game->IsGameOver()) {
        // A turn that is answered but not carried out would leave the game unfinished, and this
        // keeps the loop from running forever.
        ASSERT_LT(turnIds.size(), 50u);
        // Computer players need no time here because of the setting above, so the opponent's turn
        // is already over when the game is read again.
        ASSERT_EQ(game->CurrentPlayerId, player.userId);
        const auto turn = BestTurn(*game);
        turnIds.push_back(turn.Actions[0]->Id);
        // Built once for both attempts. Packing a new turn would give it another identity, and the
        // server would take it for a further move.
        const auto sent = player.Build(HttpMethod::Post, "hxgame/" + game->GameId.Str(), Pack(turn));

        if (!faults.empty()) {
            server.Set("route=hxgame&faults=" + faults.front());
            sent.Send();
            if (faults.front() == "die") {
                server.Restart();
                // The settings have to be given to the new process before the turn is repeated, or
                // the opponent might not answer at once and the clock would no longer stand still.
                server.Set(settings);
            }
            faults.pop_front();
        }
        ASSERT_TRUE(Client::Read<GameDetailDto>(sent.Send())->Data);
        game = player.Get<GameDetailDto>("hxgame/" + game->GameId.Str());  // now with the opponent's turn
        ASSERT_TRUE(game);
    }

    // Each turn counts once.
    auto& actions = GetParcel<GameRulesDataParcel>(game->Data)->Actions;
    // A turn that was carried out twice would be found twice, and one that was lost with its
    // answer not at all.
    for (auto& id : turnIds) {
        EXPECT_EQ(std::ranges::count(actions, id, [](auto& action) { return action->Id; }), 1);
    }
    auto stats = player.Get<ProfileResponse>(Concat("profile/get/", player.userId))->Profile->Stats;
    // This is the player's first finished game, so its score is also the highest one.
    EXPECT_EQ(
        stats->UserStats.Get("HighScore.LEXARO.NON_TOURNAMENT_STYLE"), game->Player(player.userId)->Score);
    EXPECT_EQ(stats->UserStats.Get("TurnBased.TurnsTaken"), int(turnIds.size()));
    EXPECT_GT(stats->UserStats.Get("LastDatePlayedDay.TurnBased.TurnsTaken.CLASSIC"), 0);

    // The player gets a star for each point, and a prize box for a victory.
    int points = 0;
    for (auto& action : actions) {
        const bool isOwnWord = action->UserId == player.userId && action.Is<PlayTilesAction>();
        if (isOwnWord) points += action->Score();
    }
    EXPECT_GT(points, 0);
    EXPECT_EQ(player.OwnedCount("Stars"), points);
    EXPECT_EQ(player.Get<PrizeBoxesResponse>("prizebox/unclaimed")->PrizeBoxes.size(),
        game->WinningPlayerId == player.userId ? 1u : 0u);
}

TEST(Server, IsSharedAndEndsWithItsLastClient) {
    auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    auto first = std::make_unique<ServerProcess>(folder);
    auto second = std::make_unique<ServerProcess>(folder);
    // The same port means that the second process object joined the running server instead of
    // starting another for the same folder.
    EXPECT_EQ(first->Port(), second->Port());
    first.reset();
    EXPECT_EQ(SendHttp("GET", second->Url() + "/clientcheck").status, 200);

    second.reset();
    // The server holds a lock on this file as long as it runs. Getting the lock proves that it has
    // ended, and only then can the folder be removed without the server writing to it.
    int lock = open((folder / "server").c_str(), O_RDWR);
    EXPECT_EQ(flock(lock, LOCK_EX), 0);  // waits until the server has ended
    close(lock);
    std::filesystem::remove_all(folder);
}

// Several computers may use the same home folder, but only one of them reaches the server.
TEST(Server, IsNotSharedWithAnotherComputer) {
    const auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    const auto computer = folder / "computer";
    auto first = std::make_unique<ServerProcess>(folder, std::vector<std::string>{"--test"});

    // The file says which computer the server runs on. Other contents make this computer look like
    // a different one.
    WriteFile(computer, AsBytes("another number"));
    try {
        const ServerProcess second(folder);
        ADD_FAILURE() << "The other computer's port is of no use here";
    } catch (const IoError& failure) {
        EXPECT_STREQ(failure.what(), OpenOnAnotherComputer);
    }

    // Earlier versions of the server don't write this file.
    std::filesystem::remove(computer);
    // Without the file, the folder is taken to be this computer's. The temporary object is gone
    // after this line, but the server stays because `first` still uses it.
    EXPECT_EQ(ServerProcess(folder).Port(), first->Port());

    // The server was killed, so its files are still there.
    WriteFile(computer, AsBytes("another number"));
    // The file names another computer, but nobody runs a server there any more, so a new one may
    // start here.
    first->Kill();
    const auto next = std::make_unique<ServerProcess>(folder, std::vector<std::string>{"--test"});
    // Joining works only if the new server has replaced the number in the file. With the old one,
    // this would throw as it did above.
    EXPECT_EQ(ServerProcess(folder).Port(), next->Port());
    next->Kill();
    std::filesystem::remove_all(folder);
}

TEST(Server, DoesNotReplaceAPortThatIsTaken) {
    const TestServer other;
    const auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    // The port follows the last colon; the first one in a URL belongs to the scheme.
    const auto port = other.Url().substr(other.Url().rfind(':') + 1);
    EXPECT_THROW(ServerProcess(folder, {"--port", port}), IoError);
    std::filesystem::remove_all(folder);
}

TEST(Server, EndsAtOnceIfNoClientIsRunning) {
    const auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    // The server program lies next to this test's own binary, which is found through /proc,
    // whatever the working directory is.
    const auto program = std::filesystem::relative(
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "lexaro-server");
    // If the server keeps running, timeout stops it after 60 seconds and returns a code other than
    // 0, so the test fails instead of hanging.
    const std::string command =
        Concat("timeout 60 ", program.string(), " --for-clients --data ", folder.string(), " > /dev/null");
    EXPECT_EQ(std::system(command.c_str()), 0) << "No client is running, so the server ends at once";
    std::filesystem::remove_all(folder);
}

TEST(Server, AnErrandThatKeepsCrashingTheServerIsGivenUp) {
    TestServer server;
    server.allowsErrors = true;
    // The number is how often the errand has been tried already. After one crash it gets another
    // chance without an error being reported; after two it is given up, and that is written down
    // as an error.
    for (auto [crashes, isGivenUp] : {std::pair(1, false), {2, true}}) {
        server.Restart([&, crashes = crashes] {
            SqliteFile(server.Folder() / "server.db")
                .Run(
                    "INSERT INTO errands (due, user, method, route, body, tried) VALUES (0, 1, 1, 'nowhere', x'', ?)",
                    {crashes});
        });
        Client(server).Register();
        EXPECT_EQ(!ErrorsIn(server.Folder()).empty(), isGivenUp) << crashes;
    }
}

// Runs the errands in the database that are due. `runMove` handles those for the route "move".
static void RunMoves(Server::Database& database, Ref<Response> (*runMove)(Server::Call&)) {
    static constexpr Endpoint<> Move{HttpMethod::Post, "move"};
    CommonServiceFactory::Register<IClock>(Make<Clock>());
    Server::RouterHooks rooms{};
    rooms.countErrandTries = Server::CountErrandTries;
    rooms.popNextErrand = Server::PopNextErrand;
    rooms.routes = {{Move, runMove}};
    Server::Router(database, rooms).RunErrands();
}

// Adds an errand that is due. `body` is an SQL literal.
static void AddMove(Server::Database& database, std::string_view body) {
    // The body is inserted as a literal and not bound, so that a test can choose its type in
    // SQLite: x'' is an empty blob, 'a text' is a text.
    const std::string statement =
        Concat("INSERT INTO errands (due, user, method, route, body) VALUES (0, 1, ?, 'move', ", body, ")");
    database.Run(statement.c_str(), {int(HttpMethod::Post)});
}

TEST(Server, AnErrandIsRetriedWhileTheDiskIsFull) {
    Server::Database database(":memory:");
    AddMove(database, "x''");
    // The return type has to be written out: a lambda that only throws would return void and not
    // fit the type of `runMove`.
    auto fail = [](Server::Call&) -> Ref<Response> { throw DiskFullError("a whole game"); };

    // An errand that crashes the server is given up after two tries. Four starts go beyond that,
    // and each has to throw again, which shows that a full disk doesn't count as a try and the
    // errand stays.
    for (int start = 1; start <= 4; ++start) {
        EXPECT_THROW(RunMoves(database, fail), DiskFullError) << start;
    }
}

TEST(Server, ADamagedErrandDoesNotBlockOthers) {
    // `runMove` is a plain function pointer, so the lambda can't capture anything. A static
    // variable can be used without that.
    static int moves;
    moves = 0;  // the test may run several times
    Server::Database database(":memory:");
    for (auto* body : {"'a text'", "x''"}) AddMove(database, body);

    RunMoves(database, [](Server::Call&) {
        ++moves;
        return Response::Success();
    });
    // Both errands have to be handled: the one whose body has the wrong type doesn't stop the
    // other, nor is it dropped.
    EXPECT_EQ(moves, 2);
}

TEST(Server, DeveloperCommandsWorkOnlyIfEnabled) {
    TestServer server;
    const Player player(server);
    auto run = [&](const char* key, std::vector<Text> arguments) {
        CommandEvent command;
        command.Key = key;
        command.Arguments = std::move(arguments);
        return Client::Read<CommandResponse>(
            player.Build(HttpMethod::Post, "debug-menu/commands", Pack(command)).Send());
    };

    EXPECT_TRUE(Errors::General::Unauthorized.Is(run("give", {"stars", "500"})->Error));
    EXPECT_TRUE(player.Get<CommandInfoList>("debug-menu/commands")->Commands.empty());

    // Takes effect at once, for a player who is already signed in.
    server.Set("setting=developer-commands-enabled:true");
    EXPECT_FALSE(player.Get<CommandInfoList>("debug-menu/commands")->Commands.empty());
    const int stars = player.OwnedCount("Stars");
    EXPECT_TRUE(run("give", {"stars", "500"})->IsSuccess);
    EXPECT_EQ(player.OwnedCount("Stars"), stars + 500);
    EXPECT_TRUE(Errors::General::ParameterValidationFailed.Is(run("give", {"nothing"})->Error));
    EXPECT_TRUE(run("puzzle-start", {"3", "German"})->IsSuccess);
    for (auto* command : {"nukeallgames", "social-leaderboards-rollover", "social-leaderboards-empty"}) {
        EXPECT_TRUE(run(command, {})->IsSuccess) << command;
    }

    // With two opponents, two players are left after one is ejected, so the command that ends the
    // match still has one to end.
    LexaroGameCreateRequest group;
    LexaroGameCreateRequest::OpponentList others;
    for (int userId : {11, 12}) {
        others.emplace_back(Make<LexaroGameCreateOpponent>())->OpponentUserId = userId;
    }
    group.SetOpponents(others);
    const Text gameId = player.Post<GameDetailDto>("hxgame", group)->GameId;
    EXPECT_TRUE(run("multiplayer-eject-player", {gameId, "11"})->IsSuccess);
    EXPECT_TRUE(run("multiplayer-end-game-win", {gameId})->IsSuccess);
    EXPECT_TRUE(player.Get<GameDetailDto>("hxgame/" + gameId.Str())->IsGameOver());
}

TEST(Server, AnAccountIsFoundByEmailAndPassword) {
    TestServer server;
    UserCreateRequest account;
    account.Email = "Ann+Tiles@Example.online";
    account.Password = "seven tiles";
    Client first(server);
    Client second(server);
    const auto user = first.Post<UserLoginResponse>("users", account);
    EXPECT_TRUE(Errors::Users::EmailInUse.Is(second.Failure(HttpMethod::Post, "users", Pack(account))));

    // The address differs from the registered one only in its capitals, and these don't count. The
    // password is wrong at first, to show that the address alone isn't enough.
    UserLoginRequest login;
    login.Email = "ann+tiles@example.online";
    login.Password = "eight tiles";
    EXPECT_TRUE(
        Errors::Sessions::InvalidLogin.Is(second.Failure(HttpMethod::Post, "me/sessions", Pack(login))));
    login.Password = account.Password;
    EXPECT_EQ(second.Post<UserLoginResponse>("me/sessions", login)->Id, user->Id);

    // This is how the same password was stored when fewer rounds were enough. The first sign-in adds rounds.
    // The second digest includes a blank: the end of a pasted line, which the player doesn't know of.
    SqliteFile database(server.Folder() / "server.db");
    for (auto* digest : {"0840e45c5b84065d55348f2e8f1c410c61bb3429240cfc0036eb4ae5a48ce1fb",
             "b7129e1efaa58098d91cf5b6623b35fff87e332c626b244128ae79c7ffedef16"}) {
        // No WHERE is needed, since only one account here has a password. The second digest starts
        // again from 20,000 rounds.
        database.Run("UPDATE passwords SET salt = 'salt', rounds = 20000, digest = ?", {*FromHex(digest)});
        // The first sign-in is checked against the old digest and stores a new one with 600,000
        // rounds. The second shows that the new digest fits the password as the player types it.
        for (int times = 0; times < 2; ++times) {
            EXPECT_EQ(second.Post<UserLoginResponse>("me/sessions", login)->Id, user->Id);
            EXPECT_EQ(database.Run("SELECT rounds FROM passwords")[0][0].To<int>(), 600'000);
        }
    }

    UserUpdateRequest change;
    change.Password = "eight tiles";
    change.DisplayName = "Greta";
    // The account was created with a plain Post, so the client has to be given its token before it
    // can change the profile.
    first.token = user->SecretKey.Str();
    EXPECT_FALSE(first.Failure(HttpMethod::Put, "me/profile", Pack(change)));
    // `login` still holds "seven tiles", which worked until the change.
    EXPECT_TRUE(
        Errors::Sessions::InvalidLogin.Is(second.Failure(HttpMethod::Post, "me/sessions", Pack(login))));
    // At its next start, the client greets the player by this name.
    EXPECT_EQ(first.Post<OpenResponse>("device/open", OpenRequest())->User->DisplayName, "Greta");
}
