// What a client that does not play fair gets from the ladders.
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
    const int userId = (server.Set("clock=2027-03-10T12:00:00Z&seed=3"), client.Register()->Id);
    ServerLadders() { client.ReachLevel(5); }
    Ref<GameDetailDto> game;

    Ref<LexaroTreeClimbDto> Duels() { return client.Get<LexaroTreeClimbResponse>("treeclimbs")->Trees.at(0); }
    Ref<LexaroTreeClimbGauntletDto> Gauntlet() {
        return client.Get<LexaroTreeClimbGauntletResponse>("gauntlet")->Trees.at(0);
    }
    void ExpectInboxOfDuels() {
        std::set<Text> prizes;
        const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
        for (auto& entry : inbox->UnclaimedRewards) {
            if (entry->Title != "DUELS_INBOX_TITLE") continue;
            EXPECT_LE(entry->Rewards.size(), 4u) << "a card has no room for more";
            for (auto& line : entry->Rewards) {
                EXPECT_TRUE(prizes.insert(line->CommodityKey).second)
                    << line->CommodityKey.Str() << " comes twice";
            }
        }
        EXPECT_EQ(prizes.size(), 4u);
    }
    void ClockAt(DateTime time) { server.Set("clock=" + time.Format("yyyy-MM-ddTHH:mm:ssZ")); }
    Ref<GameDetailDto> Known() { return client.Get<GameDetailDto>("hxgame/" + game->GameId.Str()); }
    bool IsRefused(const std::string& route, const Bytes& body = {}) {
        return client.Failure(HttpMethod::Post, route, body) != nullptr;
    }

    Ref<Error> Enter(Lexaro::GameMode mode, const Text& key, int gems = 0) {
        LexaroGameCreateRequest request;
        request.GameMode = mode, request.TreeClimbKey = key;
        request.ExpectedEntryCost = Make<LineItemAdjustmentDto>();
        request.ExpectedEntryCost->CommodityKey = "Gems", request.ExpectedEntryCost->Quantity = gems;
        auto answer = Client::Read<GameDetailDto>(
            client.Build(HttpMethod::Post, "hxgame", Server::Pack(request)).Send());
        if (answer->Data) game = answer->Data;
        return answer->Error;
    }
    bool Does(const Ref<ActionBase>& action, std::optional<int> inTheNameOf = std::nullopt) {
        action->Id = Guid::New().ToString();
        action->UserId = inTheNameOf.value_or(userId);
        ProcessEventsRequest request;
        request.Actions = {action};
        return !IsRefused(Concat("hxgame/", game->GameId), Server::Pack(request));
    }
};

}

TEST_F(ServerLadders, NothingIsClaimedThatIsNotEarned) {
    const std::string duels = Concat("treeclimbs/", Duels()->Key),
                      gauntlet = Concat("gauntlet/", Gauntlet()->Key);
    for (auto& route : {duels + "/claim/1", duels + "/claim/-1", duels + "/complete",
             duels + "/force-complete", duels + "/payahead", gauntlet + "/claim-v2", gauntlet + "/payahead",
             Concat("treeclimbs/", Gauntlet()->Key, "/acknowledge"),
             std::string("treeclimbs/duels-99999999/acknowledge")}) {
        EXPECT_TRUE(IsRefused(route)) << route;
    }
}

TEST_F(ServerLadders, WhatWasEarnedAndLeftBehindComesToTheInboxOnce) {
    server.Set("setting=duels-force-complete-allowed:true");
    const std::string ladder = Concat("treeclimbs/", Duels()->Key);
    EXPECT_FALSE(IsRefused(ladder + "/force-complete"));
    EXPECT_TRUE(Duels()->Complete);
    EXPECT_TRUE(IsRefused(ladder + "/complete"));
    EXPECT_FALSE(IsRefused(ladder + "/claim/1"));
    EXPECT_TRUE(IsRefused(ladder + "/claim/1"));

    server.Set("clock=2027-03-14T12:00:00Z");
    EXPECT_EQ(Duels()->CurrentScore, 0);
    Duels();
    ExpectInboxOfDuels();
    EXPECT_TRUE(IsRefused(ladder + "/claim/2"));
}

TEST_F(ServerLadders, WhoWalksAwayFromADuelHasLostItAndPaysThePriceOfTheWait) {
    const Text key = Duels()->Key;
    ASSERT_FALSE(Enter(Lexaro::GameMode::DUEL, key));
    ASSERT_TRUE(Does(Make<AnteUpAction>()));
    EXPECT_FALSE(Does(Make<ResetTimerAction>()));
    EXPECT_FALSE(Duels()->NextEntryDate);
    ASSERT_TRUE(Does(Make<PassTurnAction>()));
    const auto price = Duels()->NextEntryDate;  // of leaving it
    ASSERT_TRUE(price);
    EXPECT_EQ(Known()->Status, GameStatus::Playing);

    server.Set("clock=2027-03-10T12:05:00Z");
    EXPECT_EQ(Duels()->NextEntryDate, price);
    EXPECT_TRUE(LexaroErrors::TreeClimb::InvalidPayAheadAmount.Is(Enter(Lexaro::GameMode::DUEL, key, 1)));
    EXPECT_TRUE(Errors::Economy::InsufficientFunds.Is(Enter(Lexaro::GameMode::DUEL, key, 1000)));
    ASSERT_FALSE(Enter(Lexaro::GameMode::DUEL, key, 2));

    // A failed start is no excuse once he has moved.
    ASSERT_TRUE(Does(Make<AnteUpAction>()));
    ASSERT_TRUE(Does(Make<PassTurnAction>()));
    auto excuse = Make<ResignAction>();
    excuse->TimedModeSyncFailed = true, excuse->Reason = GameOverReason::UNKNOWN;
    ASSERT_TRUE(Does(excuse, 0));
    EXPECT_TRUE(Duels()->NextEntryDate);
    const Text rival = Concat("profile/get/", game->Players.at(0)->UserId);
    EXPECT_EQ(client.Get<ProfileResponse>(rival.Str())->Profile->HeadToHead->Wins, 0) << "nor a victory";
}

TEST_F(ServerLadders, WhoWatchesAVideoAfterLeavingADuelBeginsAnewForNothing) {
    const Text key = Duels()->Key;
    ASSERT_FALSE(Enter(Lexaro::GameMode::DUEL, key));
    ASSERT_TRUE(Does(Make<AnteUpAction>()));
    ASSERT_TRUE(Does(Make<PassTurnAction>()));
    PayAheadRequest video;
    video.ListingId = "DuelsVideo";
    ASSERT_FALSE(IsRefused(Concat("treeclimbs/", key, "/payahead"), Server::Pack(video)));
    EXPECT_FALSE(Enter(Lexaro::GameMode::DUEL, key));
}

TEST_F(ServerLadders, AWordCountsThatTheBoardPlaysWhenTheShownClockHasRunOut) {
    static constexpr double SecondsToWatch = 3, MostAddedByTheBoard = 3;
    ASSERT_FALSE(Enter(Lexaro::GameMode::DUEL, Duels()->Key));
    ASSERT_TRUE(Does(Make<AnteUpAction>()));
    ASSERT_TRUE(Does(Make<PassTurnAction>()));  // the rival has answered at once
    const double shown = SecondsToWatch +
        GetParcelOrFail<TimeLimitDataParcel>(Known()->Data)->TimeLimit / 1000.0 + MostAddedByTheBoard;
    ClockAt(DateTime(2027, 3, 10, 12, 0, 0, 0, DateTimeKind::Utc).AddSeconds(shown + 1));
    ASSERT_TRUE(Does(Make<PassTurnAction>()));
    const auto actions = GetParcelOrFail<GameRulesDataParcel>(Known()->Data)->Actions;
    EXPECT_EQ(
        std::ranges::count_if(actions, [](auto& action) { return action.template Is<AutoPassAction>(); }), 0);
}

TEST_F(ServerLadders, AClockThatWasAheadOrOtherHoursShutNobodyOut) {
    const DateTime now(2027, 3, 10, 12, 0, 0, 0, DateTimeKind::Utc), ahead = now.AddDays(4);
    server.Set("setting=duels-force-complete-allowed:true");
    ClockAt(ahead);
    EXPECT_FALSE(IsRefused(Concat("treeclimbs/", Duels()->Key, "/force-complete")));
    ASSERT_FALSE(Enter(Lexaro::GameMode::GAUNTLET, Gauntlet()->Key));
    ASSERT_TRUE(client.Get<LeagueProgressionDto>("leagues/status"));
    ClockAt(ahead.AddDays(21));
    client.Post<LeagueRolloverResponse>("leagues/rollover", PayAheadRequest());

    ClockAt(now);
    EXPECT_EQ(Duels()->CurrentScore, 0);
    EXPECT_EQ(Gauntlet()->CurrentLevel, 0);
    const auto league = client.Get<LeagueProgressionDto>("leagues/status");
    EXPECT_TRUE(league->StartDate <= now && now < league->EndDate);
    ExpectInboxOfDuels();
    ClockAt(ahead);  // at last
    EXPECT_EQ(Duels()->CurrentScore, 0);
}

TEST_F(ServerLadders, AWaitOfAClockThatWasAheadIsNoLongerThanOthers) {
    const DateTime now(2027, 3, 10, 12, 0, 0, 0, DateTimeKind::Utc), ahead = now.AddHours(3);
    ClockAt(ahead);
    ASSERT_FALSE(Enter(Lexaro::GameMode::DUEL, Duels()->Key));
    ASSERT_TRUE(Does(Make<AnteUpAction>()));
    ASSERT_TRUE(Does(Make<PassTurnAction>()));
    ClockAt(ahead.AddMinutes(5));
    const auto next = Duels()->NextEntryDate;
    ASSERT_TRUE(next);
    ClockAt(now);
    EXPECT_LE(Duels()->NextEntryDate, now + (*next - ahead));
}

TEST_F(ServerLadders, ADuelThatRunsWhenItsLadderEndsMayBePlayedOnForAnHour) {
    const auto ladder = Duels();
    const DateTime end = ladder->EndDate;
    ClockAt(end.AddSeconds(-5));
    ASSERT_FALSE(Enter(Lexaro::GameMode::DUEL, ladder->Key));
    ASSERT_TRUE(Does(Make<AnteUpAction>()));
    ASSERT_TRUE(Does(Make<PassTurnAction>()));
    ClockAt(end.AddSeconds(2));
    Duels();
    EXPECT_FALSE(Known()->IsGameOver());
    ClockAt(end.AddHours(2));
    Duels();
    EXPECT_EQ(Known()->Status, GameStatus::Resigned);
}

TEST_F(ServerLadders, AVideoLiftsTheWaitOnlySoManyTimesADay) {
    PayAheadRequest video;
    video.ListingId = "DuelsVideo";
    const std::string payAhead = Concat("treeclimbs/", Duels()->Key, "/payahead");
    for (int watched = 0; watched < 3; ++watched) EXPECT_FALSE(IsRefused(payAhead, Server::Pack(video)));
    EXPECT_TRUE(IsRefused(payAhead, Server::Pack(video)));
    server.Set("clock=2027-03-11T00:00:01Z");
    EXPECT_FALSE(IsRefused(Concat("treeclimbs/", Duels()->Key, "/payahead"), Server::Pack(video)));
}

// At the most a board expects its best word.
TEST_F(ServerLadders, AGauntletsBoardCanBeWonWithoutItsBlank) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    server.Set(
        R"(setting=gauntlet-module-config:{"AvailablePurchases":[9,9],"ScorePercentilePerBoardDifficulty":[{"Difficulty":"Easy","Percentile":1}]})");
    ASSERT_FALSE(Enter(Lexaro::GameMode::GAUNTLET, Gauntlet()->Key));
    int withBlank = 0;
    for (auto& board : GetParcelOrFail<GauntletDataParcel>(game->Data)->ExtraBoards) {
        auto letters = board->Rack;
        withBlank += std::erase(letters, Text(Tile::BLANK_LETTER)) > 0;
        const auto rack = BotMoveHelper::CreateRack(GameLocale::English_US, letters);
        const auto moves = DawgBoardScanner(DawgFile{GameLocale::English_US})
                               .GetSortedMoves(*board->BoardLayout, *board->BoardState, rack);
        ASSERT_FALSE(moves.empty());
        EXPECT_LE(board->ExpectedScore, moves[0].score);
    }
    EXPECT_GT(withBlank, 0);
}

TEST_F(ServerLadders, AGauntletsLevelIsNotBegunAnewExtendedForNothingOrWonByAWord) {
    const Text key = Gauntlet()->Key;
    ASSERT_FALSE(Enter(Lexaro::GameMode::GAUNTLET, key));
    EXPECT_TRUE(Enter(Lexaro::GameMode::GAUNTLET, key));

    auto extension = Make<ExtendGameAction>();
    extension->CommodityKey = "RoundExtension.Turn";
    extension->PurchasedStorefrontContext = "OvertimeUpsell_LEXARO_GAUNTLET",
    extension->PurchasedListing = "GauntletExtraBoard";
    EXPECT_FALSE(Does(extension));

    auto claim = Make<ResignAction>();
    claim->Reason = GameOverReason::TARGET_SCORE_REACHED;
    Does(claim, 0);
    EXPECT_EQ(Gauntlet()->CurrentLevel, 0);
}

TEST_F(ServerLadders, ALossIsForgottenWhereAnEditHasLeftNothingToLose) {
    const auto gauntlet = Gauntlet();
    Server::ClimbState lost;
    lost.Position = 1 + int(gauntlet->LevelDefinitions.size()), lost.PendingLoss = true;
    SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO ladder_climbs (user, key, kind, state) VALUES (?, ?, 'gauntlet', ?)",
            {userId, gauntlet->Key, Server::Pack(lost)});
    EXPECT_FALSE(Gauntlet()->HasPendingLossAversion);
}

TEST_F(ServerLadders, AStagesPrizesAreSentToTheInboxOnceItIsWon) {
    const auto gauntlet = Gauntlet();
    const std::string claim = Concat("gauntlet/", gauntlet->Key, "/claim-v2");
    Server::ClimbState won;
    while (!gauntlet->LevelDefinitions.at(size_t(++won.Position))->IsSafeZone) {}
    SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO ladder_climbs (user, key, kind, state) VALUES (?, ?, 'gauntlet', ?)",
            {userId, gauntlet->Key, Server::Pack(won)});
    TreeClimbClaimMultipleRequest request;
    request.TreeLevel = won.Position + 1;
    EXPECT_TRUE(IsRefused(claim + "/send-to-inbox", Server::Pack(request)));
    request.TreeLevel = won.Position;
    for (int times = 0; times < 2; ++times) {
        EXPECT_FALSE(IsRefused(claim + "/send-to-inbox", Server::Pack(request)));
    }
    EXPECT_TRUE(IsRefused(claim));
    const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    EXPECT_EQ(std::ranges::count(inbox->UnclaimedRewards, Text("GAUNTLET_INBOX_TITLE"),
                  [](auto& entry) { return entry->Title; }),
        1);
}

TEST_F(ServerLadders, NobodyPaysGemsForAPlaceThatACharmWasToKeepOrThatIsNoMore) {
    const auto gauntlet = Gauntlet();
    Server::ClimbState lost;
    lost.Position = 1, lost.PendingLoss = true;
    SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO ladder_climbs (user, key, kind, state) VALUES (?, ?, 'gauntlet', ?)",
            {userId, gauntlet->Key, Server::Pack(lost)});
    auto gems = [&] {
        return client.Get<InventoryResponse>("inventory/me/inventory")->OwnedItems.At("Gems")->Count;
    };
    auto keep = [&](const Text& charm) {
        PayAheadRequest request;
        request.BypassCharmId = charm;
        return client.Failure(HttpMethod::Post, Concat("gauntlet/", gauntlet->Key, "/lossaversion/True"),
            Server::Pack(request));
    };
    const int before = gems();
    EXPECT_TRUE(LexaroErrors::Gauntlet::PayLossAversionFailed.Is(keep("BF.Charms.UnlimitedGauntlet.30m")))
        << "it has run out";
    ClockAt(gauntlet->EndDate);
    EXPECT_TRUE(LexaroErrors::Gauntlet::PayLossAversionFailed.Is(keep("")));
    ClockAt(gauntlet->EndDate.AddSeconds(-1));
    EXPECT_EQ(gems(), before);
    EXPECT_TRUE(Gauntlet()->HasPendingLossAversion);
    EXPECT_FALSE(keep(""));
    EXPECT_LT(gems(), before);
}
