// Tests the server with turns that its games don't expect.
#include <gtest/gtest.h>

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

// A player who can open a game of any mode and send it raw turns. Unlike Post, which gives null
// when the server refuses, SendTurnAndGetError hands back the error itself, so that tests can tell
// one refusal from another.
struct StrangePlayer : Player {
    using Player::Player;

    // Brings the player to a level where all modes are open, and gives hearts for adventures.
    void UnlockAllModes() const {
        ReachLevel(12);
        Give("AdventureHearts", 5);
    }
    // Returns null if the server refuses the game. `arena` is sent in all modes, but the cases
    // below set it for SIT_N_GO alone; elsewhere it stays 0.
    Ref<GameDetailDto> BeginGame(GameModes mode, int arena = 0) const {
        LexaroGameCreateRequest request;
        request.GameMode = mode;
        request.SitAndGoTierId = arena;
        if (mode == GameModes::EDUCATION) {
            request.SetOpponentUserId(30);
            request.Metadata.Set("education-coaching-level-id", "beginner");
        }
        if (mode == GameModes::LEXARO_DOT_COM) request.Metadata.Set("TurnChallengeType", "FivePoint");
        if (mode == GameModes::DUEL) {
            // The key must belong to a tree that the server offers this player, so it is fetched
            // first instead of being written here. If the server offers none, at(0) throws, and
            // the test ends before a game is made.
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
    // Returns the server's error, or null.
    Ref<Error> SendTurnAndGetError(
        const GameDetailDto& game, const std::vector<Ref<ActionBase>>& actions) const {
        // The caller's actions are changed in place: each gets a new id and this player as its
        // user, whatever the filler had put there. Other fields, such as TurnNumber and TurnDate,
        // go out as the caller has set them.
        ProcessEventsRequest turn;
        turn.Actions = actions;
        for (auto& action : actions) {
            action->Id = Guid::New().ToString();
            action->UserId = userId;
        }
        auto request = Build(HttpMethod::Post, Concat("hxgame/", game.GameId), Server::Pack(turn));
        // Otherwise curl declares the body to be a form, and forms must be short.
        request.headers.push_back("Content-Type: application/x-protobuf");
        const auto reply = request.Send();
        // Status 0 means that no HTTP reply came at all, as after a crash. It must not pass for an
        // accepted turn, so it ends the test. A refusal does come as a reply, with its error
        // inside the game.
        if (reply.status == 0) throw InvalidOperation("The server has gone");
        return Read<GameDetailDto>(reply)->Error;
    }
};

// Makes squares, letters and users that exist in a game, and others that are close to them.
struct NearlyRight {
    // The type picks the branch at compile time. The branch for bool must precede the one for
    // integral types, which would also match it. An enum matches none of them and gets its zero
    // value.
    template <class T>
    static T RandomValue(std::mt19937_64& random) {
        if constexpr (std::same_as<T, Text>) {
            return random() % 2 ? "" : "Coins";
        } else if constexpr (std::same_as<T, DateTime>) {
            // From 12:00:00 to 12:00:59, the first minute on the clock that NonsenseBreaksNoGame
            // sets. If one of the two changes, the other must follow, or the dates are no longer
            // close to the game's.
            return DateTime(2027, 3, 10, 12, 0, int(random() % 60));
        } else if constexpr (std::same_as<T, bool>) {
            return random() % 2;
        } else if constexpr (std::integral<T>) {
            // Seven of eight values lie between 0 and 229, where they have a chance to match
            // something in the game. The eighth takes any bits that fit the type, so it may be
            // huge or, in a signed type, negative.
            return random() % 8 ? T(random() % 230) : T(random());
        } else {
            return T();
        }
    }
};

}

// Refusals are fine here: the server may answer nonsense with any error but an internal one.
TEST(StrangeTurns, NonsenseBreaksNoGame) {
    const struct {
        GameModes mode;
        ActionFilter isPosted;  // whether clients send the action in these games
        int arena = 0;
    } cases[] = {
        {GameModes::CLASSIC, Posted::OnBoards},
        {GameModes::MODERN, Posted::WithBoosts},
        {GameModes::EXPRESS, Posted::WithBoosts},
        {GameModes::BLITZ, Posted::WithBoosts},
        {GameModes::EDUCATION, Posted::InCoachedGames},
        {GameModes::LEXARO_DOT_COM, Posted::WithChallenges},
        {GameModes::DUEL, Posted::InDuels},
        {GameModes::GAUNTLET, Posted::InGauntlets},
        {GameModes::ADVENTURE, Posted::InAdventures},
        {GameModes::SIT_N_GO, Posted::InMinigames, 1},
        {GameModes::SIT_N_GO, Posted::InMinigames, 2},
        {GameModes::SIT_N_GO, Posted::InRushes, 3},
        {GameModes::DAILY_PUZZLE, Posted::InDailyPuzzles},
    };
    // Starts from all registered record types, so a new kind of action is tested without a change
    // here. Abstract types have no instances to send. Actions that end a game are left out,
    // because one game has to take all the turns of its mode.
    std::vector<const RecordType*> actionTypes = RecordType::All();
    std::erase_if(actionTypes, [](auto* type) {
        return type->IsAbstract() || !type->DerivesFrom(ActionBase::record) ||
            type->DerivesFrom(GameOverAction::record);
    });
    TestServer server;
    server.allowsErrors = true;  // the rules log an error for each hint that isn't due
    server.Set("clock=2027-03-10T12:00:00Z&seed=1");
    Filler<NearlyRight> filler;
    for (auto& [mode, isPosted, arena] : cases) {
        const StrangePlayer player(server);
        player.UnlockAllModes();
        const auto game = player.BeginGame(mode, arena);
        ASSERT_TRUE(game) << EnumName(mode);
        for (auto* type : actionTypes) {
            // The filter sees a new, empty action, so its answer depends on the type and not on
            // random contents.
            if (!isPosted(*type->New().As<ActionBase>())) continue;
            for (int i = 0; i < 3; ++i) {
                auto action = filler.Make(*type).As<ActionBase>();
                // The filler would leave this enum at one value. The loop's counter gives the
                // kinds 0, 1 and 2 instead, one a round. For other types of action, `question` is
                // null.
                if (auto question = action.As<AssessMoveAction>()) question->MoveKind = AssessMoveKind(i);
                const auto error = player.SendTurnAndGetError(*game, {action});
                EXPECT_FALSE(Errors::General::InternalServerError.Is(error))
                    << EnumName(mode) << ": " << ToJson(*action);
            }
        }
    }
}

TEST(StrangeTurns, TheCoachRefusesTilesThatAreNotOnTheRack) {
    TestServer server;
    server.Set("seed=1");
    const StrangePlayer player(server);
    player.UnlockAllModes();
    auto game = player.BeginGame(GameModes::EDUCATION);
    ASSERT_TRUE(game);

    auto question = Make<AssessMoveAction>();
    question->MoveKind = AssessMoveKind::Swap;
    // Eight tiles with default values, none of them taken from the rack that the game has dealt.
    for (int i = 0; i < 8; ++i) question->Tiles.push_back(Make<TransferTile>());

    EXPECT_TRUE(
        LexaroErrors::LexaroGame::UnavailableTilesUsed.Is(player.SendTurnAndGetError(*game, {question})));
}

// If the server took the date as it is, the computer player would have no time left, and the server would try
// to answer for ever.
TEST(StrangeTurns, ABackdatedTurnTakesNoTimeFromTheOpponent) {
    TestServer server;
    const StrangePlayer player(server);
    // BeginGame isn't used, because it would set a TurnChallengeType and has no way to ask for
    // overtime.
    LexaroGameCreateRequest request;
    request.GameMode = GameModes::LEXARO_DOT_COM;
    request.Metadata.Set("OverTime", "OVERTIME_3_1");
    auto game = player.Post<GameDetailDto>("hxgame", request);
    ASSERT_TRUE(game);

    auto pass = Make<PassTurnAction>();
    pass->TurnDate = game->StartDate.AddMinutes(-10);
    ASSERT_FALSE(player.SendTurnAndGetError(*game, {pass}));
    // `game` still shows the state before the pass, and SendTurnAndGetError returns only the
    // error, so the game is loaded again.
    game = player.Get<GameDetailDto>("hxgame/" + game->GameId.Str());
    EXPECT_EQ(game->CurrentPlayerId, player.userId);
    // Two turns, the player's pass and the opponent's answer. With the player to move again, this
    // shows that the opponent still had time to play.
    EXPECT_EQ(GetParcelOrFail<GameRulesDataParcel>(game->Data)->TurnCount(), 2);
}

TEST(StrangeTurns, ARequestWithTooManyActionsIsRefused) {
    TestServer server;
    const StrangePlayer player(server);
    auto game = player.BeginGame(GameModes::CLASSIC);
    std::vector<Ref<ActionBase>> actions;
    // This body is far too long for a form, so the test also depends on the content type that
    // SendTurnAndGetError declares.
    for (int i = 0; i < 2000; ++i) actions.push_back(Make<PassTurnAction>());
    EXPECT_TRUE(Errors::Turns::InvalidStateTransition.Is(player.SendTurnAndGetError(*game, actions)));
}

// A device was offline, and now sends a turn from then. Meanwhile, the player has played on with another one.
TEST(StrangeTurns, AnOutdatedTurnIsRefused) {
    TestServer server;
    const StrangePlayer player(server);
    auto game = player.BeginGame(GameModes::LEXARO_DOT_COM);  // here, the opponent answers at once
    // Only the id of `game` is used for sending, so it needn't be loaded again between the turns.
    auto passAndGetError = [&](int turn) {
        auto action = Make<PassTurnAction>();
        action->TurnNumber = turn;
        return player.SendTurnAndGetError(*game, {action});
    };
    EXPECT_FALSE(passAndGetError(0));
    // The opponent has already answered, so it is the player's turn again, and only the old number
    // is wrong. The next line shows that the refused turn hasn't used up the player's move.
    EXPECT_TRUE(Errors::Turns::NotYourTurn.Is(passAndGetError(0)));
    EXPECT_FALSE(passAndGetError(1));
}

TEST(StrangeTurns, ATurnDatedInTheFutureIsAccepted) {
    TestServer server;
    const StrangePlayer player(server);
    auto game = player.BeginGame(GameModes::CLASSIC);
    auto pass = Make<PassTurnAction>();
    // A whole day after the start of the game. Only the acceptance is checked, not which date the
    // server keeps.
    pass->TurnDate = game->StartDate.AddDays(1);
    EXPECT_FALSE(player.SendTurnAndGetError(*game, {pass}));
}
