/*
 * Checks the rules that games and their actions work out from their own contents: chat rooms,
 * summaries, turn order, the end of a game, and the types and log texts of actions. The games are
 * built in memory with just the fields a rule reads. Several tests change one object step by step,
 * so the order of their lines matters.
 */
#include <gtest/gtest.h>

#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_summary.h"

using namespace Lexaro;

static Ref<GameDetailDto> GameBetween(std::vector<int> players, GameStatus status = GameStatus::Playing) {
    auto game = Make<GameDetailDto>();
    game->GameId = "g1";
    game->Status = status;
    for (int player : players) {
        game->Players.push_back(Make<PlayerStateBase>());
        game->Players.back()->UserId = player;
    }
    return game;
}

TEST(Game, ChatRoomAndMultiplayerDependOnThePlayers) {
    // Both games have three seats, and only the 0 in the middle one makes the difference.
    EXPECT_FALSE(GameBetween({5, 0, 7})->IsMultiplayer());
    EXPECT_TRUE(GameBetween({5, 9, 7})->IsMultiplayer());
    // The ids appear in ascending order although the seats are 30, 10, so the seating doesn't
    // affect the room's name.
    EXPECT_EQ(GameBetween({30, 10})->ChatRoomId(), "game-10-30");

    auto random = GameBetween({30, 10, 20});
    random->StartContext = StartContext::Random;
    EXPECT_EQ(random->ChatRoomId(), "ChatRoomTemp-3-g1");
}

TEST(Game, ASummaryHasTheBoardOnlyIfRequested) {
    auto game = GameBetween({1, 2});
    auto classic = Make<ClassicLexaroDataParcel>();
    classic->BoardState = Make<BoardState>();
    classic->TileBag = Make<TileBagState>();
    // One parcel of each kind: the header is on the summary's type list, the duel parcel isn't,
    // and the classic parcel hasn't set its flag. That leaves one.
    game->Data = {Make<GameHeaderDataParcel>(), classic, Make<LexaroDuelDataParcel>()};

    auto summary = Summarize(*game);
    EXPECT_EQ(summary->GameId, "g1");
    EXPECT_EQ(summary->SummaryData.size(), 1u);

    // With the flag set, the classic parcel goes through its own Summarize, which keeps the board
    // but drops the tile bag.
    classic->IncludeInSummaryInternal = true;
    auto board = GetParcel<ClassicLexaroDataParcel>(Summarize(*game)->SummaryData);
    EXPECT_EQ(board->BoardState, classic->BoardState);
    EXPECT_FALSE(board->TileBag);
}

TEST(Game, AnEarlyResignationHasNoWinnerExceptInDuels) {
    // Each row holds the mode, the number of turns taken and the expected winner. Three turns in a
    // classic game are still too few, so the summary resets winner 2 to 0, while the fourth turn
    // lets the result stand. A duel keeps its winner even with no turns.
    const std::tuple<Lexaro::GameMode, int, int> cases[] = {
        {Lexaro::GameMode::CLASSIC, 3, 0},
        {Lexaro::GameMode::CLASSIC, 4, 2},
        {Lexaro::GameMode::DUEL, 0, 2},
    };
    for (auto [mode, turns, winner] : cases) {
        auto game = GameBetween({1, 2}, GameStatus::Resigned);
        game->GameMode = mode;
        game->WinningPlayerId = 2;
        game->ResigningPlayerId = 1;
        auto classic = Make<ClassicLexaroDataParcel>();
        // Passes are enough here, because they count as turns too.
        for (int i = 0; i < turns; ++i) classic->Actions.push_back(Make<PassTurnAction>());
        game->Data = {classic};

        EXPECT_EQ(Summarize(*game)->WinningPlayerId, winner) << turns;
    }
}

TEST(ClassicGame, SkipsPlayersWhoHaveLeft) {
    ClassicLexaroDataParcel game;
    for (int user : {1, 2, 3}) {
        game.Players.push_back(Make<LexaroPlayerStateDataParcel>());
        game.Players.back()->UserId = user;
    }
    auto leave = [&](int seat) {
        game.Players[seat].As<LexaroPlayerStateDataParcel>()->Status = LexaroPlayerStatus::Left;
    };

    // Seats count from 0, so this is user 2. Going back from user 1 then wraps around to user 3,
    // and going back from user 3 skips the empty place and reaches user 1.
    leave(1);
    EXPECT_EQ(game.GetNextPlayingUserId(1), 3);
    EXPECT_EQ(game.GetPreviousPlayingUserId(1), 3);
    EXPECT_EQ(game.GetPreviousPlayingUserId(3), 1);

    leave(2);
    // Nobody else is left, so the search comes round to the user it started from. An id without a
    // seat throws instead.
    EXPECT_EQ(game.GetNextPlayingUserId(1), 1);
    EXPECT_THROW(game.GetNextPlayingUserId(9), InvalidArgument);

    // The order of the actions decides: an extension reopens a game that was over, and a later
    // resignation ends it again.
    game.Actions = {Make<GameOverAction>(), Make<ExtendGameAction>()};
    EXPECT_FALSE(game.IsGameOver());
    game.Actions.push_back(Make<ResignAction>());
    EXPECT_TRUE(game.IsGameOver());
}

TEST(Actions, TypesAreInheritedFromTheNearestClass) {
    EXPECT_EQ(Make<ResignAction>()->ActionType(), ActionType::GAME_OVER);
    EXPECT_EQ(Make<OverTimeScoreCalculationAction>()->ActionType(), ActionType::SCORE_CALCULATION);
    EXPECT_EQ(Make<ExtraOverTimeLimitAction>()->ActionType(), ActionType::OVERTIME_LIMIT);

    SwapTilesV2BoostAction swap;
    EXPECT_EQ(swap.BoostType(), BoostType::SwapTilesV2Boost);
    // With both flags set, the same object reports another boost type, and its type name gains a
    // part for each flag. Neither result is fixed when the action is made.
    swap.IsFullRackSwap = swap.IsPreGame = true;
    EXPECT_EQ(swap.BoostType(), BoostType::SwapAllTilesBoost);
    EXPECT_EQ(swap.GetActionType(), "SwapTilesV2BoostAction.FullRack.PreGame");
}

TEST(Actions, DescribeThemselvesForTheLog) {
    auto submit = Make<WordSubmitAction>();
    // Without a played word the score reads 0, and the other labels stay with nothing behind them.
    EXPECT_EQ(submit->ToString(), "WordSubmitAction: Score:0 SelectedIndices: Word: Tiles:");
    submit->SelectedIndices = {4, 7};
    submit->PlayedWord = Make<WordSubmissionResult>();
    submit->PlayedWord->Score = 9;
    submit->PlayedWord->Word = "so";
    for (auto letter : {"s", "o"}) {
        // The list and this variable refer to the same tile, so the letter set below reaches the
        // played word.
        auto tile = submit->PlayedWord->Tiles.emplace_back(Make<PremiumTile>());
        tile->Letter = letter;
    }
    auto start = Make<StartGameAction>();
    start->GameId = "g1";
    start->Players = {5, 9};
    auto scholar = Make<ScholarBoostAction>();
    scholar->BoostListing = "Scholar";

    // Some texts start with the name of a base class: a resignation appears as GameOverAction and
    // a scholar boost as BoostUsageAction, with the details telling them apart. The resignation
    // has its reason and status without the test setting them.
    const std::vector<std::pair<Ref<ActionBase>, std::string>> cases{
        {submit, "WordSubmitAction: Score:9 SelectedIndices:4,7 Word:so Tiles:s,o"},
        {start, "StartGameAction: GameId:g1 Players:5,9"},
        {scholar, "BoostUsageAction: Type:ScholarBoost Listing:Scholar"},
        {Make<ResignAction>(), "GameOverAction: Score:0 Reason:USER_RESIGNED Status:Resigned"},
        {Make<PassTurnAction>(), "PassTurnAction"},
    };
    for (auto& [action, text] : cases) {
        EXPECT_EQ(action->ToString(), text);
    }
}
