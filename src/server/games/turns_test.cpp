// Tests the server with turns that its games don't expect.
#include <gtest/gtest.h>

#include "base/strings.h"
#include "modes/api/records/adventures.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/posted_actions.h"
#include "server/core/testing.h"
#include "wire/testing.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using GameModes = Lexaro::GameMode;

namespace {

struct OldHand : Client {
    using Client::Client;
    int userId = Register()->Id;

    // Brings the player to a level where all modes are open, and gives hearts for adventures.
    void Equip() {
        ReachLevel(12);
        CommodityCreditRequest hearts;
        hearts.CommodityKey = "AdventureHearts";
        hearts.Quantity = 5;
        Failure(HttpMethod::Post, "inventory/adjust", Server::Pack(hearts));
    }
    Ref<GameDetailDto> Begin(GameModes mode, int tier = 0) {
        LexaroGameCreateRequest request;
        request.GameMode = mode;
        request.SitAndGoTierId = tier;
        if (mode == GameModes::EDUCATION) {
            request.SetOpponentUserId(30);
            request.Metadata.Set("education-coaching-level-id", "beginner");
        }
        if (mode == GameModes::LEXARO_DOT_COM) request.Metadata.Set("TurnChallengeType", "FivePoint");
        if (mode == GameModes::DUEL) {
            request.TreeClimbKey = Get<LexaroTreeClimbResponse>("treeclimbs")->Trees.at(0)->Key;
        }
        if (mode == GameModes::GAUNTLET) {
            request.TreeClimbKey = Get<LexaroTreeClimbGauntletResponse>("gauntlet")->Trees.at(0)->Key;
        }
        if (mode == GameModes::ADVENTURE) {
            request.TreeClimbKey = Get<LexaroTreeClimbAdventureResponse>("adventure")->Trees.at(0)->Key;
        }
        return Post<GameDetailDto>("hxgame", request);
    }
    Ref<Error> Take(GameDetailDto& game, const std::vector<Ref<ActionBase>>& actions) {
        ProcessEventsRequest turn;
        turn.Actions = actions;
        for (auto& action : actions) {
            action->Id = Guid::New().ToString();
            action->UserId = userId;
        }
        auto sent = Build(HttpMethod::Post, Concat("hxgame/", game.GameId), Server::Pack(turn));
        // Otherwise curl declares the body to be a form, and forms must be short.
        sent.headers.push_back("Content-Type: application/x-protobuf");
        const auto reply = sent.Send();
        if (reply.status == 0) throw InvalidOperation("The server has gone");
        return Read<GameDetailDto>(reply)->Error;
    }
};

// Makes squares, letters and users that exist in a game, and others that are close to them.
struct NearlyRight {
    template <class T>
    static T Some(std::mt19937_64& random) {
        if constexpr (std::same_as<T, Text>) {
            return random() % 2 ? "" : "Coins";
        } else if constexpr (std::same_as<T, DateTime>) {
            return DateTime(2027, 3, 10, 12, 0, int(random() % 60));
        } else if constexpr (std::same_as<T, bool>) {
            return random() % 2;
        } else if constexpr (std::integral<T>) {
            return random() % 8 ? T(random() % 230) : T(random());
        } else {
            return T();
        }
    }
};

}

TEST(StrangeTurns, NonsenseBreaksNoGame) {
    const std::tuple<GameModes, Posts, int> modes[] = {
        {GameModes::CLASSIC, Posted::OnBoards, 0},
        {GameModes::MODERN, Posted::WithBoosts, 0},
        {GameModes::EXPRESS, Posted::WithBoosts, 0},
        {GameModes::BLITZ, Posted::WithBoosts, 0},
        {GameModes::EDUCATION, Posted::InCoachedGames, 0},
        {GameModes::LEXARO_DOT_COM, Posted::WithChallenges, 0},
        {GameModes::DUEL, Posted::InDuels, 0},
        {GameModes::GAUNTLET, Posted::InGauntlets, 0},
        {GameModes::ADVENTURE, Posted::InAdventures, 0},
        {GameModes::SIT_N_GO, Posted::InMinigames, 1},
        {GameModes::SIT_N_GO, Posted::InMinigames, 2},
        {GameModes::SIT_N_GO, Posted::InRushes, 3},
        {GameModes::DAILY_PUZZLE, Posted::InDailyPuzzles, 0},
    };
    TestServer server;
    server.mayFail = true;  // the rules log an error for each hint that isn't due
    server.Set("clock=2027-03-10T12:00:00Z&seed=1");
    Filler<NearlyRight> filler;
    for (auto& [mode, posts, tier] : modes) {
        OldHand player(server);
        player.Equip();
        auto game = player.Begin(mode, tier);
        ASSERT_TRUE(game) << EnumName(mode);
        for (auto* type : RecordType::All()) {
            if (type->Abstract() || !type->DerivesFrom(ActionBase::record) ||
                type->DerivesFrom(GameOverAction::record)) {
                continue;
            }
            if (!posts(*type->New().As<ActionBase>())) continue;
            for (int i = 0; i < 3; ++i) {
                auto action = filler.Make(*type).As<ActionBase>();
                if (auto question = action.As<AssessMoveAction>()) question->MoveKind = AssessMoveKind(i);
                auto refusal = player.Take(*game, {action});
                EXPECT_FALSE(Errors::General::InternalServerError.Is(refusal))
                    << EnumName(mode) << ": " << ToJson(*action);
            }
        }
    }
}

TEST(StrangeTurns, TheCoachRefusesTilesThatAreNotOnTheRack) {
    TestServer server;
    server.Set("seed=1");
    OldHand player(server);
    player.Equip();
    auto game = player.Begin(GameModes::EDUCATION);
    ASSERT_TRUE(game);

    auto question = Make<AssessMoveAction>();
    question->MoveKind = AssessMoveKind::Swap;
    for (int i = 0; i < 8; ++i) question->Tiles.push_back(Make<TransferTile>());

    EXPECT_TRUE(LexaroErrors::LexaroGame::UnavailableTilesUsed.Is(player.Take(*game, {question})));
}

// If the server took the date as it is, the computer player would have no time left, and the server would try
// to answer for ever.
TEST(StrangeTurns, ABackdatedTurnTakesNoTimeFromTheOpponent) {
    TestServer server;
    OldHand player(server);
    LexaroGameCreateRequest request;
    request.GameMode = GameModes::LEXARO_DOT_COM;
    request.Metadata.Set("OverTime", "OVERTIME_3_1");
    auto game = player.Post<GameDetailDto>("hxgame", request);
    ASSERT_TRUE(game);

    auto pass = Make<PassTurnAction>();
    pass->TurnDate = game->StartDate.AddMinutes(-10);
    ASSERT_FALSE(player.Take(*game, {pass}));
    game = player.Get<GameDetailDto>("hxgame/" + game->GameId.Str());
    EXPECT_EQ(game->CurrentPlayerId, player.userId);
    EXPECT_EQ(GetParcelOrFail<GameRulesDataParcel>(game->Data)->TurnCount(), 2);
}

TEST(StrangeTurns, ARequestWithTooManyActionsIsRefused) {
    TestServer server;
    OldHand player(server);
    auto game = player.Begin(GameModes::CLASSIC);
    std::vector<Ref<ActionBase>> actions;
    for (int i = 0; i < 2000; ++i) actions.push_back(Make<PassTurnAction>());
    EXPECT_TRUE(Errors::Turns::InvalidStateTransition.Is(player.Take(*game, actions)));
}

// A device was offline, and now sends a turn from then. Meanwhile, the player has played on with another one.
TEST(StrangeTurns, AnOutdatedTurnIsRefused) {
    TestServer server;
    OldHand player(server);
    auto game = player.Begin(GameModes::LEXARO_DOT_COM);  // here, the opponent answers at once
    auto pass = [&](int turn) {
        auto action = Make<PassTurnAction>();
        action->TurnNumber = turn;
        return player.Take(*game, {action});
    };
    EXPECT_FALSE(pass(0));
    EXPECT_TRUE(Errors::Turns::NotYourTurn.Is(pass(0)));
    EXPECT_FALSE(pass(1));
}

TEST(StrangeTurns, ATurnDatedInTheFutureIsAccepted) {
    TestServer server;
    OldHand player(server);
    auto game = player.Begin(GameModes::CLASSIC);
    auto pass = Make<PassTurnAction>();
    pass->TurnDate = game->StartDate.AddDays(1);
    EXPECT_FALSE(player.Take(*game, {pass}));
}
