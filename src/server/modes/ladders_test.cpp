// Tests of the ladders in duels and the gauntlet: their prizes, the wait after a loss, and what the server
// refuses to cheating clients.
#include <gtest/gtest.h>

#include "metagame/api/records/progression.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/cooldown_bypass.h"
#include "modes/api/records/leagues.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/sqlite_file.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/tile.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/dawg_board_scanner.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/match_testing.h"
#include "server/core/testing.h"
#include "server/modes/ladders.h"
#include "social/api/records/profile.h"
#include "social/api/records/statistics.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

namespace {

struct ServerLadders : testing::Test {
    TestServer server;
    Client client{server};
    int userId = 0;
    Ref<GameDetailDto> game;  // the last one that the player has entered

    ServerLadders() {
        server.Set("clock=2027-03-10T12:00:00Z&seed=3");
        userId = client.Register()->Id;
        client.ReachLevel(5);
    }

    // If a ladder is over, these requests settle it.
    Ref<LexaroTreeClimbDto> LoadDuels() {
        return client.Get<LexaroTreeClimbResponse>("treeclimbs")->Trees.at(0);
    }
    Ref<LexaroTreeClimbGauntletDto> LoadGauntlet() {
        return client.Get<LexaroTreeClimbGauntletResponse>("gauntlet")->Trees.at(0);
    }
    // Expects four kinds of prizes from duels in the inbox, each kind only once.
    void ExpectInboxOfDuels() {
        std::set<Text> prizes;
        const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
        for (auto& entry : inbox->UnclaimedRewards) {
            if (entry->Title != "DUELS_INBOX_TITLE") continue;
            EXPECT_LE(entry->Rewards.size(), 4u) << "An inbox card has room for only four prizes";
            for (auto& line : entry->Rewards) {
                const bool isNew = prizes.insert(line->CommodityKey).second;
                EXPECT_TRUE(isNew) << line->CommodityKey.Str() << " is there twice";
            }
        }
        EXPECT_EQ(prizes.size(), 4u);
    }
    void SetClock(DateTime time) { server.Set("clock=" + time.Format("yyyy-MM-ddTHH:mm:ssZ")); }
    Ref<GameDetailDto> ReadGame() { return client.Get<GameDetailDto>("hxgame/" + game->GameId.Str()); }
    // Returns whether the server accepts the request.
    bool TryPost(const std::string& route, const Bytes& body = {}) {
        return client.Failure(HttpMethod::Post, route, body) == nullptr;
    }

    // Starts a game on a ladder. Returns the server's error, or null.
    Ref<Error> EnterAndGetError(Lexaro::GameMode mode, const Text& key, int gems = 0) {
        LexaroGameCreateRequest request;
        request.GameMode = mode;
        request.TreeClimbKey = key;
        request.ExpectedEntryCost = Make<LineItemAdjustmentDto>();
        request.ExpectedEntryCost->CommodityKey = "Gems";
        request.ExpectedEntryCost->Quantity = gems;
        auto answer = Client::Read<GameDetailDto>(
            client.Build(HttpMethod::Post, "hxgame", Server::Pack(request)).Send());
        if (answer->Data) game = answer->Data;
        return answer->Error;
    }
    // Returns whether the server accepts the action. An action that ends the game carries the winner's id.
    bool TryAction(const Ref<ActionBase>& action, std::optional<int> winner = std::nullopt) {
        action->Id = Guid::New().ToString();
        action->UserId = winner.value_or(userId);
        ProcessEventsRequest request;
        request.Actions = {action};
        return TryPost(Concat("hxgame/", game->GameId), Server::Pack(request));
    }
    // Begins a duel and passes once. From then on, the player loses it by leaving. Returns whether the server
    // accepts all of this.
    bool BeginDuel(const Text& key) {
        return !EnterAndGetError(Lexaro::GameMode::DUEL, key) && TryAction(Make<AnteUpAction>()) &&
            TryAction(Make<PassTurnAction>());
    }
    // Puts the player on a step of the gauntlet.
    void SaveClimb(const Text& key, const Server::ClimbState& climb) {
        SqliteFile(server.Folder() / "server.db")
            .Run("INSERT INTO ladder_climbs (user, key, kind, state) VALUES (?, ?, 'gauntlet', ?)",
                {userId, key, Server::Pack(climb)});
    }
};

}

TEST_F(ServerLadders, UnearnedPrizesCannotBeClaimed) {
    const std::string duels = Concat("treeclimbs/", LoadDuels()->Key);
    const std::string gauntlet = Concat("gauntlet/", LoadGauntlet()->Key);
    const std::string routes[] = {
        duels + "/claim/1",
        duels + "/claim/-1",
        duels + "/complete",
        duels + "/force-complete",
        duels + "/payahead",
        gauntlet + "/claim-v2",
        gauntlet + "/payahead",
        Concat("treeclimbs/", LoadGauntlet()->Key, "/acknowledge"),
        "treeclimbs/duels-99999999/acknowledge",
    };
    for (auto& route : routes) EXPECT_FALSE(TryPost(route)) << route;
}

TEST_F(ServerLadders, UnclaimedPrizesGoToTheInboxOnce) {
    server.Set("setting=duels-force-complete-allowed:true");
    const std::string ladder = Concat("treeclimbs/", LoadDuels()->Key);

    EXPECT_TRUE(TryPost(ladder + "/force-complete"));
    EXPECT_TRUE(LoadDuels()->Complete);
    EXPECT_FALSE(TryPost(ladder + "/complete"));
    EXPECT_TRUE(TryPost(ladder + "/claim/1"));
    EXPECT_FALSE(TryPost(ladder + "/claim/1"));

    // After the end of the ladder, the remaining prizes are in the inbox and can't be claimed any more.
    server.Set("clock=2027-03-14T12:00:00Z");
    EXPECT_EQ(LoadDuels()->CurrentScore, 0);
    LoadDuels();  // this request doesn't post the same prizes again
    ExpectInboxOfDuels();
    EXPECT_FALSE(TryPost(ladder + "/claim/2"));
}

TEST_F(ServerLadders, PlayersGetThePrizesOfTheEventThatTheyHavePlayed) {
    const Text key = LoadGauntlet()->Key;
    Server::ClimbState climb;
    // The other event belongs to this round now.
    climb.EventName = LoadGauntlet()->Name == "Long Trail" ? "Forest Trail" : "Long Trail";
    climb.Position = climb.EventName == "Long Trail" ? 14 : 12;
    SaveClimb(key, climb);

    const auto gauntlet = LoadGauntlet();
    EXPECT_EQ(gauntlet->Name, climb.EventName);
    EXPECT_EQ(gauntlet->Goal, climb.Position);
    std::map<Text, int> expectedPrizes, prizes;
    for (auto& step : gauntlet->FixedRewards) {
        for (auto& line : step->Rewards) expectedPrizes[line->CommodityKey] += line->Quantity;
    }
    server.Set("clock=2027-03-20T12:00:00Z");
    LoadGauntlet();
    const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    for (auto& entry : inbox->UnclaimedRewards) {
        if (entry->Title != "GAUNTLET_INBOX_TITLE") continue;
        for (auto& line : entry->Rewards) prizes[line->CommodityKey] += line->Quantity;
    }
    EXPECT_EQ(prizes, expectedPrizes);
}

TEST_F(ServerLadders, ALeftDuelIsLostAndSkippingTheWaitCostsGems) {
    const Text key = LoadDuels()->Key;
    ASSERT_FALSE(EnterAndGetError(Lexaro::GameMode::DUEL, key));
    ASSERT_TRUE(TryAction(Make<AnteUpAction>()));
    EXPECT_FALSE(TryAction(Make<ResetTimerAction>()));
    EXPECT_FALSE(LoadDuels()->NextEntryDate);

    // Once the player has moved, the list shows the wait that would follow if the player left the duel now.
    ASSERT_TRUE(TryAction(Make<PassTurnAction>()));
    const auto waitEnd = LoadDuels()->NextEntryDate;
    ASSERT_TRUE(waitEnd);
    EXPECT_EQ(ReadGame()->Status, GameStatus::Playing);

    // The player has left the duel. Until the wait is over, starting another one costs gems.
    server.Set("clock=2027-03-10T12:05:00Z");
    EXPECT_EQ(LoadDuels()->NextEntryDate, waitEnd);
    EXPECT_TRUE(
        LexaroErrors::TreeClimb::InvalidPayAheadAmount.Is(EnterAndGetError(Lexaro::GameMode::DUEL, key, 1)));
    EXPECT_TRUE(Errors::Economy::InsufficientFunds.Is(EnterAndGetError(Lexaro::GameMode::DUEL, key, 1000)));
    ASSERT_FALSE(EnterAndGetError(Lexaro::GameMode::DUEL, key, 2));

    // Once the player has moved, the duel is lost even if the client claims that it couldn't start it.
    ASSERT_TRUE(TryAction(Make<AnteUpAction>()));
    ASSERT_TRUE(TryAction(Make<PassTurnAction>()));
    auto excuse = Make<ResignAction>();
    excuse->TimedModeSyncFailed = true;
    excuse->Reason = GameOverReason::UNKNOWN;
    ASSERT_TRUE(TryAction(excuse, /*winner=*/0));
    EXPECT_TRUE(LoadDuels()->NextEntryDate);
    const Text rival = Concat("profile/get/", game->Players.at(0)->UserId);
    EXPECT_EQ(client.Get<ProfileResponse>(rival.Str())->Profile->HeadToHead->Wins, 0)
        << "The player hasn't won against the rival either";
}

TEST_F(ServerLadders, AVideoSkipsTheWaitAfterALeftDuel) {
    const Text key = LoadDuels()->Key;
    ASSERT_TRUE(BeginDuel(key));

    PayAheadRequest video;
    video.ListingId = "DuelsVideo";
    ASSERT_TRUE(TryPost(Concat("treeclimbs/", key, "/payahead"), Server::Pack(video)));
    // No gems are needed now.
    EXPECT_FALSE(EnterAndGetError(Lexaro::GameMode::DUEL, key));
}

TEST_F(ServerLadders, ATurnJustAfterTheShownClockEndsCounts) {
    // The player's clock starts when the board has shown the rival's word, and may run some seconds longer
    // than the time limit. Only then does the board play the word that the player has laid.
    static constexpr double SecondsToWatch = 3, MaxSecondsAddedByTheBoard = 3;
    ASSERT_TRUE(BeginDuel(LoadDuels()->Key));  // the rival has answered at once
    const double timeLimit = GetParcelOrFail<TimeLimitDataParcel>(ReadGame()->Data)->TimeLimit / 1000.0;
    const double shownSeconds = SecondsToWatch + timeLimit + MaxSecondsAddedByTheBoard;

    SetClock(DateTime(2027, 3, 10, 12, 0, 0, 0, DateTimeKind::Utc).AddSeconds(shownSeconds + 1));
    ASSERT_TRUE(TryAction(Make<PassTurnAction>()));

    const auto actions = GetParcelOrFail<GameRulesDataParcel>(ReadGame()->Data)->Actions;
    const auto automaticPasses =
        std::ranges::count_if(actions, [](auto& action) { return action.template Is<AutoPassAction>(); });
    EXPECT_EQ(automaticPasses, 0);
}

TEST_F(ServerLadders, CorrectingAClockThatWasAheadLocksNobodyOut) {
    const DateTime now(2027, 3, 10, 12, 0, 0, 0, DateTimeKind::Utc);
    const DateTime ahead = now.AddDays(4);
    server.Set("setting=duels-force-complete-allowed:true");
    SetClock(ahead);
    EXPECT_TRUE(TryPost(Concat("treeclimbs/", LoadDuels()->Key, "/force-complete")));
    ASSERT_FALSE(EnterAndGetError(Lexaro::GameMode::GAUNTLET, LoadGauntlet()->Key));
    ASSERT_TRUE(client.Get<LeagueProgressionDto>("leagues/status"));
    SetClock(ahead.AddDays(21));
    client.Post<LeagueRolloverResponse>("leagues/rollover", PayAheadRequest());

    // The clock is put right. The player begins at the bottom of today's ladders.
    SetClock(now);
    EXPECT_EQ(LoadDuels()->CurrentScore, 0);
    EXPECT_EQ(LoadGauntlet()->CurrentLevel, 0);
    const auto league = client.Get<LeagueProgressionDto>("leagues/status");
    EXPECT_TRUE(league->StartDate <= now && now < league->EndDate);
    ExpectInboxOfDuels();

    // When the later date really comes, the player begins at the bottom.
    SetClock(ahead);
    EXPECT_EQ(LoadDuels()->CurrentScore, 0);
}

TEST_F(ServerLadders, CorrectingAClockThatWasAheadExtendsNoWait) {
    const DateTime now(2027, 3, 10, 12, 0, 0, 0, DateTimeKind::Utc);
    const DateTime ahead = now.AddHours(3);
    SetClock(ahead);
    ASSERT_TRUE(BeginDuel(LoadDuels()->Key));
    SetClock(ahead.AddMinutes(5));
    const auto waitEnd = LoadDuels()->NextEntryDate;
    ASSERT_TRUE(waitEnd);

    SetClock(now);
    EXPECT_LE(LoadDuels()->NextEntryDate, now + (*waitEnd - ahead));
}

TEST_F(ServerLadders, ARunningDuelMayBeFinishedAfterItsLadderEnds) {
    const auto ladder = LoadDuels();
    const DateTime end = ladder->EndDate;
    SetClock(end.AddSeconds(-5));
    ASSERT_TRUE(BeginDuel(ladder->Key));

    SetClock(end.AddSeconds(2));
    LoadDuels();
    EXPECT_FALSE(ReadGame()->IsGameOver());

    SetClock(end.AddHours(2));
    LoadDuels();
    EXPECT_EQ(ReadGame()->Status, GameStatus::Resigned);
}

TEST_F(ServerLadders, AGauntletLevelThatStaysOpenOvernightStillWinsItsStage) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    const auto gauntlet = LoadGauntlet();
    Server::ClimbState lastLevelOfStage;
    while (!gauntlet->LevelDefinitions.at(size_t(lastLevelOfStage.Position) + 1)->IsSafeZone) {
        ++lastLevelOfStage.Position;
    }
    SaveClimb(gauntlet->Key, lastLevelOfStage);
    SetClock(gauntlet->EndDate.AddHours(-1));
    ASSERT_FALSE(EnterAndGetError(Lexaro::GameMode::GAUNTLET, gauntlet->Key));

    SetClock(gauntlet->EndDate.AddHours(9));
    EXPECT_NE(LoadGauntlet()->Key, gauntlet->Key);
    while (game && !game->IsGameOver()) {
        game = client.Post<GameDetailDto>(Concat("hxgame/", game->GameId), BestTurn(*game));
    }

    const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    const auto entries = std::ranges::count(
        inbox->UnclaimedRewards, Text("GAUNTLET_INBOX_TITLE"), [](auto& entry) { return entry->Title; });
    EXPECT_EQ(entries, 1);
}

TEST_F(ServerLadders, AVideoSkipsTheWaitThreeTimesADay) {
    PayAheadRequest video;
    video.ListingId = "DuelsVideo";
    const std::string payAhead = Concat("treeclimbs/", LoadDuels()->Key, "/payahead");
    for (int videos = 0; videos < 3; ++videos) EXPECT_TRUE(TryPost(payAhead, Server::Pack(video)));
    EXPECT_FALSE(TryPost(payAhead, Server::Pack(video)));

    server.Set("clock=2027-03-11T00:00:01Z");
    EXPECT_TRUE(TryPost(Concat("treeclimbs/", LoadDuels()->Key, "/payahead"), Server::Pack(video)));
}

TEST_F(ServerLadders, AGauntletsBoardCanBeWonWithoutItsBlank) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    // With percentile 1 or more, each board expects the score of its best word.
    server.Set(
        R"(setting=gauntlet-module-config:{"AvailablePurchases":[9,9],"ScorePercentilePerBoardDifficulty":[{"Difficulty":"Easy","Percentile":30}]})");
    ASSERT_FALSE(EnterAndGetError(Lexaro::GameMode::GAUNTLET, LoadGauntlet()->Key));

    int boardsWithBlank = 0;
    for (auto& board : GetParcelOrFail<GauntletDataParcel>(game->Data)->ExtraBoards) {
        auto letters = board->Rack;
        const auto blanks = std::erase(letters, Text(Tile::BLANK_LETTER));
        if (blanks > 0) ++boardsWithBlank;
        const auto rack = BotMoveHelper::CreateRack(GameLocale::English_US, letters);
        const auto moves = DawgBoardScanner(DawgFile{GameLocale::English_US})
                               .GetSortedMoves(*board->BoardLayout, *board->BoardState, rack);
        ASSERT_FALSE(moves.empty());
        EXPECT_LE(board->ExpectedScore, moves[0].score);
    }
    EXPECT_GT(boardsWithBlank, 0);
}

TEST_F(ServerLadders, ALowTargetDoesNotFillAGauntletsBoards) {
    // With percentile 0, each board expects the score of its worst word.
    server.Set(
        R"(setting=gauntlet-module-config:{"AvailablePurchases":[9,9],"ScorePercentilePerBoardDifficulty":[{"Difficulty":"Easy","Percentile":0}]})");
    ASSERT_FALSE(EnterAndGetError(Lexaro::GameMode::GAUNTLET, LoadGauntlet()->Key));

    const auto boards = GetParcelOrFail<GauntletDataParcel>(game->Data)->ExtraBoards;
    int tilesLeft = 0;
    for (auto& board : boards) tilesLeft += board->TileBag->TilesLeft();
    // On average, the bags have 71 tiles left, but only 62 after eight words on each board.
    EXPECT_GT(tilesLeft / std::ssize(boards), 66);
}

TEST_F(ServerLadders, AWordFitsOnEachGauntletBoard) {
    // With this seed, no word fits on the first board that the server prepares.
    server.Set("seed=253");
    ASSERT_FALSE(EnterAndGetError(Lexaro::GameMode::GAUNTLET, LoadGauntlet()->Key));

    for (auto& board : GetParcelOrFail<GauntletDataParcel>(game->Data)->Boards) {
        EXPECT_GT(board->ExpectedScore, 0);
    }
}

TEST_F(ServerLadders, CheatsCannotRestartExtendOrWinAGauntletLevel) {
    const Text key = LoadGauntlet()->Key;
    ASSERT_FALSE(EnterAndGetError(Lexaro::GameMode::GAUNTLET, key));
    EXPECT_TRUE(EnterAndGetError(Lexaro::GameMode::GAUNTLET, key));

    auto extension = Make<ExtendGameAction>();
    extension->CommodityKey = "RoundExtension.Turn";
    extension->PurchasedStorefrontContext = "OvertimeUpsell_LEXARO_GAUNTLET";
    extension->PurchasedListing = "GauntletExtraBoard";
    EXPECT_FALSE(TryAction(extension));

    auto claim = Make<ResignAction>();
    claim->Reason = GameOverReason::TARGET_SCORE_REACHED;
    TryAction(claim, /*winner=*/0);
    EXPECT_EQ(LoadGauntlet()->CurrentLevel, 0);
}

TEST_F(ServerLadders, ALossOnARemovedGauntletLevelIsForgotten) {
    const auto gauntlet = LoadGauntlet();
    // The player has lost a level that was later removed from gauntlet.json.
    Server::ClimbState lost;
    lost.Position = 1 + int(gauntlet->LevelDefinitions.size());
    lost.PendingLoss = true;
    SaveClimb(gauntlet->Key, lost);
    EXPECT_FALSE(LoadGauntlet()->HasPendingLossAversion);
}

TEST_F(ServerLadders, OnlyAWonStagesPrizesCanBeSentToTheInbox) {
    const auto gauntlet = LoadGauntlet();
    const std::string claim = Concat("gauntlet/", gauntlet->Key, "/claim-v2");
    // The player has won a stage, because the next level begins another one.
    Server::ClimbState won;
    won.Position = 1;
    while (!gauntlet->LevelDefinitions.at(size_t(won.Position))->IsSafeZone) ++won.Position;
    SaveClimb(gauntlet->Key, won);

    TreeClimbClaimMultipleRequest request;
    request.TreeLevel = won.Position + 1;
    EXPECT_FALSE(TryPost(claim + "/send-to-inbox", Server::Pack(request)));
    request.TreeLevel = won.Position;
    for (int times = 0; times < 2; ++times) {
        EXPECT_TRUE(TryPost(claim + "/send-to-inbox", Server::Pack(request)));
    }
    EXPECT_FALSE(TryPost(claim));

    const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    const auto entries = std::ranges::count(
        inbox->UnclaimedRewards, Text("GAUNTLET_INBOX_TITLE"), [](auto& entry) { return entry->Title; });
    EXPECT_EQ(entries, 1);
}

TEST_F(ServerLadders, NoGemsAreTakenIfAPositionCannotBeKept) {
    const auto gauntlet = LoadGauntlet();
    Server::ClimbState lost;
    lost.Position = 1;
    lost.PendingLoss = true;
    SaveClimb(gauntlet->Key, lost);
    // Pays to keep the position after the loss. Returns the server's error, or null.
    auto payAndGetError = [&](const Text& charm) {
        PayAheadRequest request;
        request.BypassCharmId = charm;
        return client.Failure(HttpMethod::Post, Concat("gauntlet/", gauntlet->Key, "/lossaversion/True"),
            Server::Pack(request));
    };

    const int gems = client.OwnedCount("Gems");
    EXPECT_TRUE(
        LexaroErrors::Gauntlet::PayLossAversionFailed.Is(payAndGetError("BF.Charms.UnlimitedGauntlet.30m")))
        << "The charm has run out";
    SetClock(gauntlet->EndDate);
    EXPECT_TRUE(LexaroErrors::Gauntlet::PayLossAversionFailed.Is(payAndGetError("")));
    SetClock(gauntlet->EndDate.AddSeconds(-1));
    EXPECT_EQ(client.OwnedCount("Gems"), gems);
    EXPECT_TRUE(LoadGauntlet()->HasPendingLossAversion);

    EXPECT_FALSE(payAndGetError(""));
    EXPECT_LT(client.OwnedCount("Gems"), gems);
}
