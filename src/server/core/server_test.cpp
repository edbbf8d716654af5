#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include "base/encoding.h"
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
#include "platform/foundation/storage_names.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/router.h"
#include "server/core/testing.h"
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
    EXPECT_TRUE(Errors::Autologin::NoDeviceMatch.Is(client.Failure(HttpMethod::Get, "me/sessions")));
    // Clients get the settings before they sign in.
    EXPECT_FALSE(client.Get<ConfigSettingsResponse>("config")->Settings.Empty());

    auto user = client.Register();
    const std::string profile = Concat("profile/get/", user->Id);
    EXPECT_TRUE(*user->FirstLoginForGame);
    EXPECT_EQ(client.Get<ProfileResponse>(profile)->Profile->PrimaryLanguage, GameLocale::French);
    LanguageUpdateRequest languages;
    languages.PrimaryLanguage = GameLocale::Italian;
    languages.PlayedLanguages = {GameLocale::French, GameLocale::Italian};
    EXPECT_FALSE(client.Failure(HttpMethod::Put, "me/languages", Pack(languages)));

    server.Restart();
    Client again(server);
    again.device = client.device;
    auto known = again.Get<UserLoginResponse>("me/sessions");
    EXPECT_EQ(known->Id, user->Id);
    EXPECT_EQ(known->Name, "Joueur 1");
    EXPECT_EQ(known->SecretKey, user->SecretKey);
    EXPECT_EQ(client.Get<ProfileResponse>(profile)->Profile->PlayedLanguages, languages.PlayedLanguages);

    Client other(server);
    EXPECT_NE(other.Register("Zora")->Id, user->Id);
    PlayerSearchRequest search;
    search.Query = "ZO";
    EXPECT_EQ(client.Post<PlayerListResponse>("player/search", search)->Players.size(), 1u);

    auto suggested = [&] {
        return client.Post<SuggestedUsersResponse>("me/suggested_players", SuggestedPlayersRequest())
            ->SuggestedUsers.size();
    };
    PrivacyRequest privacy;
    other.Failure(HttpMethod::Put, "me/privacy", Pack(privacy));
    const size_t withZora = suggested();
    privacy.HideFromSocial = true;
    other.Failure(HttpMethod::Put, "me/privacy", Pack(privacy));
    EXPECT_EQ(suggested(), withZora - 1);
}

TEST(Server, RefusesOverdraftsAndUnauthorisedCredits) {
    TestServer server;
    Client client(server);
    client.Register();
    CommodityCreditRequest request;
    request.CommodityKey = "Coins";
    request.Quantity = -300;
    EXPECT_EQ(client.Post<InventoryTransactionResponse>("inventory/adjust", request)
                  ->Inventory->OwnedItems.At("Coins")
                  ->Count,
        700);

    for (int refused : {-701, 1}) {
        request.Quantity = refused;
        EXPECT_TRUE(client.Failure(HttpMethod::Post, "inventory/adjust", Pack(request))) << refused;
    }

    EXPECT_EQ(
        client.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")->OwnedItems.At("Coins")->Count,
        700);
}

TEST(Server, RefusesUnsignedRequests) {
    TestServer server;
    Client client(server);
    EXPECT_TRUE(Errors::Sessions::SessionTokenRequired.Is(client.Failure(HttpMethod::Get, "bots")));
    EXPECT_TRUE(Errors::General::EntityNotFound.Is(client.Failure(HttpMethod::Get, "nothing/here")));

    client.Register();
    auto sent = client.Build(HttpMethod::Get, "bots");
    sent.url += "&more=1";  // not covered by the signature
    EXPECT_TRUE(Errors::General::RequestMustBeSigned.Is(Unpack<Response>(sent.Send().body)->Error));

    client.token = "somebody else's";
    EXPECT_TRUE(Errors::Sessions::SessionTokenInvalid.Is(client.Failure(HttpMethod::Get, "bots")));
}

TEST(Server, AScrambledRequestGetsAScrambledAnswer) {
    using Signing = RequestSigningUtility;
    TestServer server;
    UserCreateRequest account;
    account.Name = "Alma";
    Bytes body = Pack(account);
    Obfuscate(body);

    const std::string query = "c_app_data_id=device&c_nonce=1";
    const auto signature =
        Signing::ComputeSignature(Signing::DeriveSigningKey(Signing::GetDefaultSessionToken()),
            Signing::BuildMessageString("POST", "users", query, true, body));

    auto reply = Http("POST", Concat(server.Url(), "/users?", query), std::string(AsChars(body)),
        {"X-Kindrel-Signature: " + signature, "X-Kindrel-Encrypted: true"});
    Obfuscate({reinterpret_cast<uint8_t*>(reply.body.data()), reply.body.size()});
    EXPECT_EQ(Client::Read<UserLoginResponse>(reply)->Data->Name, "Alma");
}

TEST(Server, ARequestSentAgainGetsItsAnswerAndChangesNothing) {
    TestServer server;
    int users = 0;
    for (std::string fault : {"503", "twice", "cut", "garbage", "die"}) {
        server.Set("route=users&faults=" + fault);
        auto sent = Client(server).Build(HttpMethod::Post, "users");
        int status = 200;
        if (fault == "503") status = 503;
        if (fault == "cut" || fault == "die") status = 0;  // no whole answer
        EXPECT_EQ(sent.Send().status, status);

        if (fault == "die") server.Restart();
        ++users;
        EXPECT_EQ(Client::Read<UserLoginResponse>(sent.Send())->Data->Name, Concat("Joueur ", users))
            << fault;
    }
}

// If the computer was asleep before an answer came, the client sends its last request again, perhaps hours
// later. It has the answers to all earlier ones.
TEST(Server, KeepsTheLastAnswersOfEachSession) {
    TestServer server;
    Client client(server);
    client.Register();
    std::vector<Client::Sent> sent;
    for (int coins = 0; coins < 8; ++coins) {
        CommodityCreditRequest spent;
        spent.CommodityKey = "Coins";
        spent.Quantity = -1;
        sent.push_back(client.Build(HttpMethod::Post, "inventory/adjust", Pack(spent)));
        sent.back().Send();
    }
    SqliteFile database(server.Folder() / "server.db");
    auto kept = [&] {
        return database.Run("SELECT count(*) FROM answers WHERE session = ?", {Text(client.token)})[0][0]
            .To<int>();
    };
    ASSERT_EQ(kept(), 8);

    database.Run("UPDATE answers SET time = time - 7200");
    server.Restart();
    // The server deletes old answers while it answers other requests.
    for (int looks = 0; looks < 1000 && kept() == 8; ++looks) client.Get<ConfigSettingsResponse>("config");
    EXPECT_EQ(kept(), 5);

    sent.back().Send();
    EXPECT_EQ(
        client.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")->OwnedItems.At("Coins")->Count,
        992);
}

TEST(Server, EachRequestOfABatchGetsItsOwnAnswer) {
    TestServer server;
    Client client(server);
    client.Register();
    std::vector<Ref<BatchedRequest>> requests;
    for (auto [method, route] : {std::pair(HttpMethod::Post, "users/setDevice"),
             {HttpMethod::Get, "nothing/here"}, {HttpMethod::Get, "config"}}) {
        requests.push_back(Make<BatchedRequest>());
        requests.back()->Method = method;
        requests.back()->MethodName = route;
    }

    auto reply = client.Build(HttpMethod::Post, "$batch", Server::Serializer().Serialize(requests)).Send();
    auto answers = Unpack<BatchedResponse>(reply.body)->Data;
    ASSERT_EQ(answers.size(), 3u);
    EXPECT_EQ(answers[0], (Bytes{0x10, 1}));
    EXPECT_FALSE(Unpack<Response>(answers[1])->IsSuccess);
    EXPECT_TRUE(Unpack<ResponseOf<ConfigSettingsResponse>>(answers[2])->Data);
}

TEST(Server, TwoPlayersAreToldAboutEachOthersTurns) {
    TestServer server;
    Client ann(server);
    Client ben(server);
    Client eve(server);
    const int annId = ann.Register("Anna")->Id;
    const int benId = ben.Register("Benno")->Id;
    eve.Register("Evelyn");
    const Listener listener(ben, benId);
    const Listener own(ann, annId);
    EXPECT_EQ(Http("POST", server.Url() + "/push?key=wrong").status, 403);
    EXPECT_EQ(
        Http("POST", listener.address + "/private-3", ToJson(Value::Map{{"auth", "guessed"}})).status, 403);
    PusherAuthRequest channel;
    channel.SocketId = "any";
    channel.ChannelName = "private-3";
    EXPECT_TRUE(Errors::General::Unauthorized.Is(
        ben.Failure(HttpMethod::Post, "pusher/authenticate", Pack(channel))));

    LexaroGameCreateRequest request;
    request.SetOpponentName("Benno");
    auto game = ann.Post<GameDetailDto>("hxgame", request);
    ASSERT_TRUE(game);
    EXPECT_EQ(listener.Hear().size(), 1u);
    const std::string route = "hxgame/" + game->GameId.Str();
    auto post = [&](const Client& client, const Ref<ActionBase>& action, int userId) {
        action->UserId = userId;
        ProcessEventsRequest turn;
        turn.Actions = {action};
        return client.Failure(HttpMethod::Post, route, Pack(turn));
    };

    EXPECT_TRUE(Errors::Turns::NotYourTurn.Is(post(ben, Make<PassTurnAction>(), benId)));
    EXPECT_TRUE(Errors::Turns::NotYourTurn.Is(post(ben, Make<PassTurnAction>(), annId)));
    EXPECT_TRUE(Errors::Games::DoesntHaveGame.Is(eve.Failure(HttpMethod::Get, route)));
    // Anna doesn't have these tiles.
    auto foreign = Make<PlayTilesAction>();
    for (uint16_t square : {112, 113}) {
        foreign->Tiles.push_back(Make<TransferTile>());
        foreign->Tiles.back()->Flags = 26;
        foreign->Tiles.back()->BoardIndex = square;
    }
    EXPECT_TRUE(LexaroErrors::LexaroGame::UnavailableTilesUsed.Is(post(ann, foreign, annId)));
    EXPECT_FALSE(post(ann, Make<PassTurnAction>(), annId));

    auto heard = listener.Hear();
    ASSERT_EQ(heard.size(), 1u);
    Value event = ParseJson(heard[0]["data"].As<Text>());
    EXPECT_EQ(event["Type"], Value("GameUpdateDomainEvent"));
    auto update = Unpack<GameUpdateDomainEvent>(*FromBase64(event["Base64Data"].As<Text>()));
    EXPECT_EQ(update->GameId, game->GameId);
    EXPECT_TRUE(update->NextTurn);

    PeerDataRequest word;
    word.TargetPlayers = {benId};
    for (auto* sender : {&eve, &ann}) {
        EXPECT_FALSE(sender->Failure(HttpMethod::Post, "player/peer-data-update", Pack(word)));
    }
    heard = listener.Hear();
    ASSERT_EQ(heard.size(), 1u);  // only Anna's message, because Evelyn isn't in the match
    EXPECT_EQ(Unpack<PeerDataUpdaterEvent>(
                  *FromBase64(ParseJson(heard[0]["data"].As<Text>())["Base64Data"].As<Text>()))
                  ->InformedBy,
        annId);

    // The user of a ResignAction is the winner.
    EXPECT_TRUE(Errors::Turns::NotYourTurn.Is(post(ben, Make<ResignAction>(), benId)));
    EXPECT_FALSE(post(ben, Make<ResignAction>(), annId));
    for (auto& news : own.Hear()) {
        EXPECT_EQ(news["channel"], Value(Text(Concat("private-", annId))))
            << "Anna only hears what is sent to her own channel";
    }

    LexaroGameListRequest known;
    known.ExistingGames.Set(game->GameId, game->Version);
    known.ExistingGames.Set("long gone", 1);
    auto list = ann.Post<HarbixGamesListResponse>("hxgame/list", known);
    ASSERT_EQ(list->Games.size(), 1u);
    EXPECT_EQ(list->Games[0]->WinningPlayerId, annId);
    EXPECT_EQ(list->RemovedGameIds, std::vector<Text>{"long gone"});
    EXPECT_FALSE(ann.Get<GameDetailDto>(route + "/showgameresults"));
    EXPECT_TRUE(ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games.empty());
}

// The player always plays the best word, and some requests fail. With --gtest_shuffle --gtest_repeat=1000,
// this test plays 1000 different games.
TEST(Server, AGameCanBeFinishedDespiteFailedRequests) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    TestServer server;
    const std::string steady = Concat("seed=", 1 + testing::UnitTest::GetInstance()->random_seed() * 1000,
        "&clock=2024-01-31T12:00:00Z&setting=opponents-seconds-a-word:[0,0]");
    server.Set(steady);
    Client client(server);
    int userId = client.Register()->Id;
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    auto game = client.Post<GameDetailDto>("hxgame", request);
    ASSERT_TRUE(game);

    std::vector<Text> taken;
    std::deque<std::string> faults{"cut", "503", "twice", "die"};
    while (!game->IsGameOver()) {
        ASSERT_LT(taken.size(), 50u);
        ASSERT_EQ(game->CurrentPlayerId, userId);
        auto play = Make<PlayTilesAction>();
        play->Tiles = BotMoveHelper::SuggestCurrentPlayerMaxMove(*game);
        Ref<ActionBase> action = play->Tiles.empty() ? Ref<ActionBase>(Make<PassTurnAction>()) : play;
        action->UserId = userId;
        action->Id = taken.emplace_back(Guid::New().ToString());
        ProcessEventsRequest turn;
        turn.Actions = {action};
        auto sent = client.Build(HttpMethod::Post, "hxgame/" + game->GameId.Str(), Pack(turn));

        if (!faults.empty()) {
            server.Set("route=hxgame&faults=" + faults.front());
            sent.Send();
            if (faults.front() == "die") {
                server.Restart();
                server.Set(steady);
            }
            faults.pop_front();
        }
        ASSERT_TRUE(Client::Read<GameDetailDto>(sent.Send())->Data);
        game = client.Get<GameDetailDto>("hxgame/" + game->GameId.Str());  // now with the opponent's turn
        ASSERT_TRUE(game);
    }

    auto& actions = GetParcel<GameRulesDataParcel>(game->Data)->Actions;
    for (auto& id : taken) {
        EXPECT_EQ(std::ranges::count(actions, id, [](auto& action) { return action->Id; }), 1);
    }
    auto stats = client.Get<ProfileResponse>(Concat("profile/get/", userId))->Profile->Stats;
    EXPECT_EQ(stats->UserStats.Get("HighScore.LEXARO.NON_TOURNAMENT_STYLE"), game->Player(userId)->Score);
    EXPECT_EQ(stats->UserStats.Get("TurnBased.TurnsTaken"), int(taken.size()));
    EXPECT_GT(stats->UserStats.Get("LastDatePlayedDay.TurnBased.TurnsTaken.CLASSIC"), 0);

    int scored = 0;
    for (auto& action : actions) {
        scored += action->UserId == userId && action.Is<PlayTilesAction>() ? action->Score() : 0;
    }
    EXPECT_GT(scored, 0);
    EXPECT_EQ(
        client.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")->OwnedItems.At("Stars")->Count,
        scored);
    EXPECT_EQ(client.Get<PrizeBoxesResponse>("prizebox/unclaimed")->PrizeBoxes.size(),
        game->WinningPlayerId == userId ? 1u : 0u);
}

TEST(Server, IsSharedAndEndsWithItsLastClient) {
    auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    auto first = std::make_unique<ServerProcess>(folder);
    auto second = std::make_unique<ServerProcess>(folder);
    EXPECT_EQ(first->Port(), second->Port());
    first.reset();
    EXPECT_EQ(Http("GET", second->Url() + "/clientcheck").status, 200);

    second.reset();
    int lock = open((folder / "server").c_str(), O_RDWR);
    EXPECT_EQ(flock(lock, LOCK_EX), 0);  // waits until the server has ended
    close(lock);
    std::filesystem::remove_all(folder);
}

TEST(Server, EndsAtOnceIfNoClientIsRunning) {
    const auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    const auto program = std::filesystem::relative(
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "lexaro-server");
    const std::string command =
        Concat("timeout 60 ", program.string(), " --for-clients --data ", folder.string(), " > /dev/null");
    EXPECT_EQ(std::system(command.c_str()), 0) << "No client is running, so the server ends at once";
    std::filesystem::remove_all(folder);
}

TEST(Server, AnErrandThatKeepsCrashingTheServerIsGivenUp) {
    TestServer server;
    server.mayFail = true;
    // `tries`: how often the server has ended while it ran the errand.
    for (auto [tries, isGivenUp] : {std::pair(1, false), {2, true}}) {
        server.Restart([&, tries = tries] {
            SqliteFile(server.Folder() / "server.db")
                .Run(
                    "INSERT INTO errands (due, user, method, route, body, tried) VALUES (0, 1, 1, 'nowhere', x'', ?)",
                    {tries});
        });
        Client(server).Register();
        EXPECT_EQ(!ErrorsIn(server.Folder()).empty(), isGivenUp) << tries;
    }
}

TEST(Server, AnErrandIsRetriedWhileTheDiskIsFull) {
    static constexpr Endpoint<> Move{HttpMethod::Post, "move"};
    CommonServiceFactory::Register<IClock>(Make<Clock>());
    Server::Database database(":memory:");
    database.Run("INSERT INTO errands (due, user, method, route, body) VALUES (0, 1, ?, 'move', x'')",
        {int(HttpMethod::Post)});
    Server::Rooms rooms{};
    rooms.noteErrand = Server::NoteErrand;
    rooms.takeErrand = Server::TakeErrand;
    rooms.routes = {{Move, [](Server::Call&) -> Ref<Response> { throw DiskFullError("a whole game"); }}};

    for (int start = 1; start <= 4; ++start) {
        EXPECT_THROW(Server::Router(database, rooms).RunErrands(), DiskFullError) << start;
    }
}

TEST(Server, ADamagedErrandDoesNotBlockOthers) {
    static constexpr Endpoint<> Move{HttpMethod::Post, "move"};
    static int moves;
    CommonServiceFactory::Register<IClock>(Make<Clock>());
    Server::Database database(":memory:");
    for (auto* body : {"'a text'", "x''"}) {
        database.Run(Concat("INSERT INTO errands (due, user, method, route, body) VALUES (0, 1, ?, 'move', ",
                         body, ")")
                         .c_str(),
            {int(HttpMethod::Post)});
    }

    Server::Rooms rooms{};
    rooms.noteErrand = Server::NoteErrand;
    rooms.takeErrand = Server::TakeErrand;
    auto move = [](Server::Call&) {
        ++moves;
        return Response::Success();
    };
    rooms.routes = {{Move, move}};

    Server::Router(database, rooms).RunErrands();
    EXPECT_EQ(moves, 2);
}

TEST(Server, DeveloperCommandsWorkOnlyIfEnabled) {
    TestServer server;
    Client client(server);
    client.Register();
    auto run = [&](const char* key, std::vector<Text> words) {
        CommandEvent command;
        command.Key = key;
        command.Arguments = std::move(words);
        return Client::Read<CommandResponse>(
            client.Build(HttpMethod::Post, "debug-menu/commands", Pack(command)).Send());
    };
    auto stars = [&] {
        return client.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")->OwnedItems.Get("Stars");
    };

    EXPECT_TRUE(Errors::General::Unauthorized.Is(run("give", {"stars", "500"})->Error));
    EXPECT_TRUE(client.Get<CommandInfoList>("debug-menu/commands")->Commands.empty());

    server.Set("setting=developer-commands-enabled:true");
    EXPECT_FALSE(client.Get<CommandInfoList>("debug-menu/commands")->Commands.empty());
    const int before = stars() ? stars()->Count : 0;
    EXPECT_TRUE(run("give", {"stars", "500"})->IsSuccess);
    EXPECT_EQ(stars()->Count, before + 500);
    EXPECT_TRUE(Errors::General::ParameterValidationFailed.Is(run("give", {"nothing"})->Error));
    EXPECT_TRUE(run("puzzle-start", {"3", "German"})->IsSuccess);
    for (auto* command : {"nukeallgames", "social-leaderboards-rollover", "social-leaderboards-empty"}) {
        EXPECT_TRUE(run(command, {})->IsSuccess) << command;
    }

    LexaroGameCreateRequest group;
    LexaroGameCreateRequest::OpponentList others;
    for (int userId : {11, 12}) {
        others.emplace_back(Make<LexaroGameCreateOpponent>())->OpponentUserId = userId;
    }
    group.SetOpponents(others);
    const Text game = client.Post<GameDetailDto>("hxgame", group)->GameId;
    EXPECT_TRUE(run("multiplayer-eject-player", {game, "11"})->IsSuccess);
    EXPECT_TRUE(run("multiplayer-end-game-win", {game})->IsSuccess);
    EXPECT_TRUE(client.Get<GameDetailDto>("hxgame/" + game.Str())->IsGameOver());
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

    UserLoginRequest login;
    login.Email = "ann+tiles@example.online";
    login.Password = "eight tiles";
    EXPECT_TRUE(
        Errors::Sessions::InvalidLogin.Is(second.Failure(HttpMethod::Post, "me/sessions", Pack(login))));
    login.Password = account.Password;
    EXPECT_EQ(second.Post<UserLoginResponse>("me/sessions", login)->Id, user->Id);

    UserUpdateRequest change;
    change.Password = "eight tiles";
    change.DisplayName = "Greta";
    first.token = user->SecretKey.Str();
    EXPECT_FALSE(first.Failure(HttpMethod::Put, "me/profile", Pack(change)));
    EXPECT_TRUE(
        Errors::Sessions::InvalidLogin.Is(second.Failure(HttpMethod::Post, "me/sessions", Pack(login))));
    // At its next start, the client greets the player by this name.
    EXPECT_EQ(first.Post<OpenResponse>("device/open", OpenRequest())->User->DisplayName, "Greta");
}
