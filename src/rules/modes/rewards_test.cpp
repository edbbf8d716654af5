// Tests what modes add to the classic game: goals, rewards, special squares and golden tiles.
#include <gmock/gmock.h>

#include "rules/board/board_extra_features.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/modes/premium_squares.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"

using namespace Lexaro;
using testing::ElementsAre;

namespace {

// Index 112, the centre of a board with 15 squares per row, counted from 0.
constexpr int Middle = 7 * 15 + 7;

// Starts games between the players 11 and 22, where 11 holds the letters for "cat". Word("cat", 6,
// 7) puts them on the squares Middle - 1, Middle and Middle + 1, which the goals and special
// squares below rely on.
struct Extras : testing::Test, TestGame {
    void StartWith(std::vector<Text> modules, DataParcels parcels) {
        Start({11, 22}, std::move(modules), std::move(parcels));
        Player(0).Rack = {"c", "a", "t", "x", "x", "x", "x"};
    }
    // Prepares the board for multipliers that appear or change.
    void AddExtraFeatures() {
        // Needs a started game, as it changes that game's layout. With either array empty, the
        // generators would do nothing.
        auto& layout = *Data().BoardLayout;
        layout.Extra = Make<BoardExtraFeatures>();
        layout.Extra->Board.resize(layout.Squares.size());
        layout.Extra->FloatingMultipliers.resize(layout.Squares.size());
    }
};

}

// Plays the same word in each case and varies only the modules and goals. A target of 0 doesn't
// end the game, and Middle + 15 is the square below the middle, which the word misses. When both
// goals are needed, the square alone isn't enough: 10 points miss a target of 99. If
// WinningConditionsModule runs together with FinishLineModule, the reason is that of the former.
TEST_F(Extras, ReachedGoalsEndTheGame) {
    using enum GameOverReason;
    struct {
        std::vector<Text> modules;
        int score, finishSquare;  // what must be reached: this score, and this square
        bool needsBoth;  // whether both goals must be reached
        GameOverReason reason;
    } cases[] = {
        {{"TargetScoreModule"}, 10, 0, false, TARGET_SCORE_REACHED},
        {{"TargetScoreModule"}, 99, 0, false, UNKNOWN},
        {{"TargetScoreModule"}, 0, 0, false, UNKNOWN},
        {{"FinishLineModule"}, 0, Middle, false, FINISH_LINE_REACHED},
        {{"FinishLineModule"}, 0, Middle + 15, false, UNKNOWN},
        {{"WinningConditionsModule", "FinishLineModule"}, 99, Middle, false, WINNING_CONDITIONS_REACHED},
        {{"WinningConditionsModule"}, 99, Middle, true, UNKNOWN},
        {{"WinningConditionsModule"}, 10, Middle, true, WINNING_CONDITIONS_REACHED},
    };
    for (auto& [modules, score, finish, all, reason] : cases) {
        auto target = Make<TargetScoreDataParcel>();
        target->TargetScore = score;
        auto line = Make<FinishLineDataParcel>();
        line->FinishLines = {finish};
        auto conditions = Make<WinningConditionsDataParcel>();
        conditions->TargetConditions =
            WinningCondition(int(WinningCondition::TARGET_SCORE) | int(WinningCondition::FINISH_LINE));
        conditions->AllConditions = all;
        DataParcels parcels{target, line};
        if (modules[0] == "WinningConditionsModule") parcels.push_back(conditions);

        StartWith(modules, parcels);
        EXPECT_TRUE(manager->ProcessAction(Word("cat", 6, 7)));  // 10 points
        EXPECT_EQ(game->GameOverReason, reason) << modules[0] << score;
        if (reason != UNKNOWN) EXPECT_EQ(game->WinningPlayerId, 11);
    }
}

// Gives player 22 a score, ends the game through a forfeit and checks the stars. 320 points reach
// level 2, whose commodity leaves the multiplier of 2 from level 1 in force, so the bonus is 320.
// 501 points reach level 3, where 1.5 replaces 2: half of 501 is 250.5, rounded down to 250.
TEST_F(Extras, StarsMultiplyTheScoreAtTheEnd) {
    auto rewards = Make<ThresholdRewardsDataParcel>();
    auto addStar = [&](int level, int score, RewardType type, float amount) {
        auto threshold = rewards->ScoreThresholds.emplace_back(Make<ScoreThreshold>());
        threshold->RewardLevel = level;
        threshold->Score = score;
        auto reward = rewards->RewardThresholds.emplace_back(Make<RewardThreshold>());
        reward->RewardLevel = level;
        reward->Rewards = {Make<ThresholdReward>()};
        reward->Rewards[0]->Type = type;
        reward->Rewards[0]->Amount = amount;
    };
    addStar(1, 100, RewardType::ScoreMultiplier, 2);
    addStar(2, 300, RewardType::CommodityGranted, 10);
    addStar(3, 500, RewardType::ScoreMultiplier, 1.5);
    struct {
        int score, stars, bonus;
    } cases[] = {{99, 0, 0}, {100, 1, 100}, {320, 2, 320}, {501, 3, 250}};
    for (auto [score, stars, bonus] : cases) {
        StartWith({"ThresholdRewardsModule"}, {rewards});
        auto earlierReward = By(22, Make<TurnChallengeRewardAction>());
        earlierReward->RewardScore = score;
        manager->ProcessAction(earlierReward);
        manager->Forfeit(11);

        // The rewards follow the order of the players, so the one for player 22 comes last.
        auto last = Data().Actions.back().As<ThresholdRewardAction>();
        ASSERT_TRUE(last);
        EXPECT_EQ(last->UserId, 22);
        EXPECT_EQ(last->RewardLevel, stars);
        EXPECT_EQ(last->ScoreBonus, bonus);
        EXPECT_EQ(game->Players[1]->Score, score + bonus);
    }
}

TEST_F(Extras, TurnsEarnDailyPoints) {
    auto points = Make<DailyPointsDataParcel>();
    points->ScoreScalar = 0.5;
    StartWith({"DailyPointsModule"}, {points});

    manager->ProcessAction(Word("cat", 6, 7));
    // The module's action follows the play, so it is the last one. With 10 points and a scalar of
    // 0.5, it holds 5 points.
    auto earned = Data().Actions.back().As<DailyPointsEarnedAction>();
    ASSERT_TRUE(earned);
    EXPECT_EQ(earned->DailyPointsEarned, Data().TotalScore(11) / 2);
}

TEST_F(Extras, CoveredGeneratorsMakePremiumSquares) {
    auto generators = Make<PremiumSquareGeneratorDataParcel>();
    generators->BoardIndexes = {Middle, 0, Middle - 1};
    generators->BonusAmount = 2;
    StartWith({"PremiumSquareGeneratorGameModule"}, {generators});
    AddExtraFeatures();

    auto cat = Word("cat", 6, 7);
    manager->ProcessAction(cat, GameModuleProcessFlags::Simulate);
    EXPECT_TRUE(generators->PlayerGenerated.Empty());
    manager->ProcessAction(cat);

    auto& squaresBySource = generators->PlayerGenerated[11]->SourceSquareGenerated;
    // The sources come in the order of BoardIndexes. Square 0 is missing because no tile covers
    // it.
    EXPECT_THAT(squaresBySource.Keys(), ElementsAre(Middle, Middle - 1));
    for (auto& [source, squares] : squaresBySource) {
        EXPECT_EQ(squares.size(), 2u);
        for (int square : squares) {
            // The new multiplier is stored in Extra, so the square itself still counts as plain.
            // The product covers letter and word multipliers, as either may have been drawn.
            EXPECT_FALSE(Data().BoardLayout->Squares[square].IsPremium());
            const int multiplier = GetSpecialFeatureTileMultiplier(*Data().BoardLayout, square) *
                GetSpecialFeatureWordMultiplier(*Data().BoardLayout, square);
            EXPECT_GT(multiplier, 1);
        }
    }
}

TEST_F(Extras, GeneratorsUpgradeSquaresWhenNoPlainOneIsLeft) {
    auto generators = Make<PremiumSquareGeneratorDataParcel>();
    generators->BoardIndexes = {Middle};
    // More than the 225 squares of the board, so plain and premium squares both run out.
    generators->BonusAmount = 300;
    StartWith({"PremiumSquareGeneratorGameModule"}, {generators});
    AddExtraFeatures();

    manager->ProcessAction(Word("cat", 6, 7));

    auto& layout = *Data().BoardLayout;
    for (auto& square : layout.Squares) {
        auto floating = layout.Extra->FloatingMultipliers[square.Index];
        const bool isCovered = Data().BoardState->HasTileOnIndex(square.Index);
        // Triple word squares can't get better, and covered squares and the start are never
        // chosen.
        const bool stays = isCovered || square.IsStart || square.WordMultiplier == 3;
        EXPECT_EQ(floating == BoardSquareMultiplier::None, stays) << square.Index;
        if (!stays && square.TileMultiplier == 2) EXPECT_EQ(floating, BoardSquareMultiplier::TL);
    }
}

TEST_F(Extras, SpinningSquaresStopUnderATile) {
    auto spinning = Make<RandomPremiumSquareDataParcel>();
    for (int index : {0, Middle}) {
        auto square = Make<BoardRandomPremiumSquare>();
        square->Type = BoardSquareMultiplier::DL;
        square->IsSpinning = true;
        spinning->PremiumSquares.Set(index, square);
    }
    StartWith({"RandomPremiumSquareGameModule"}, {spinning});
    AddExtraFeatures();

    manager->ProcessAction(Word("cat", 6, 7));
    EXPECT_FALSE(spinning->PremiumSquares[Middle]->IsSpinning);
    // The square stops before new types are drawn, so it still has its first type.
    EXPECT_EQ(spinning->PremiumSquares[Middle]->Type, BoardSquareMultiplier::DL);

    auto firstType = spinning->PremiumSquares[0]->Type;
    EXPECT_NE(firstType, BoardSquareMultiplier::DL);
    EXPECT_EQ(Data().BoardLayout->Extra->ChangingMultipliers.Get(0), firstType);
    // A pass completes a turn as well. The new type must differ from the last one but may return
    // to DL.
    manager->ProcessAction(By(22, Make<PassTurnAction>()));
    EXPECT_NE(spinning->PremiumSquares[0]->Type, firstType);
}

TEST_F(Extras, GoldenTilesAreEarnedOnSquaresAndLostBySwaps) {
    auto golden = Make<GoldenTileDataParcel>();
    // The word covers the first two squares, so player 11 earns two golden tiles. Their letters
    // are among those drawn to refill the rack.
    golden->BoardIndexes = {Middle, Middle + 1, 0};
    golden->GoldenTileScore = 20;
    StartWith({"GoldenTileGameModule"}, {golden});

    auto cat = Word("cat", 6, 7);
    manager->ProcessAction(cat);
    auto ownTiles = golden->GeneratedTilesPerPlayer[11];
    ASSERT_EQ(ownTiles.size(), 2u);
    EXPECT_EQ(ownTiles[1]->SourceBoardIndex, Middle + 1);
    EXPECT_EQ(ownTiles[0]->Score, 20);
    EXPECT_GT(std::ranges::count(cat->TilesReceived, ownTiles[0]->Letter), 0);

    manager->ProcessAction(By(22, Make<PassTurnAction>()));
    // Exchanges a golden tile. `source` is the square that has made it golden.
    auto swap = [&](int source, Text letter) {
        auto action = By(11, Make<SwapTilesAction>());
        action->Tiles = {Make<TransferTile>()};
        action->Tiles[0]->Flags =
            Lexaro::Tile::GetFlagForLetter(GameLocale::English_US, letter, letter == " ");
        auto clear = Make<ClearGoldenTileSubAction>();
        // The square is named twice, yet the accepted swap below costs one golden tile, not two.
        clear->GoldenTileSourceBoardIds = {source, source};
        action->SubActions.Add(clear);
        return action;
    };

    const std::string unavailable = RefusalCode(LexaroErrors::GoldenTile::UnavailableGoldenTile);
    // Square 0 was never covered, so it has made no golden tile. In the next check the source is
    // right, but x isn't the letter that it made golden.
    EXPECT_EQ(TryAction(swap(0, ownTiles[0]->Letter)), unavailable);
    EXPECT_EQ(TryAction(swap(Middle, "x")), RefusalCode(LexaroErrors::GoldenTile::NotInPlayedTiles));

    auto cheat = swap(Middle, ownTiles[0]->Letter);
    // A golden tile scores 20 here, so a claim of 99 matches none that the player has.
    cheat->Tiles[0]->ScoreOverride = 99;
    EXPECT_EQ(TryAction(cheat), unavailable);

    // An empty code means that the swap is accepted. The refused ones before it have left both
    // golden tiles in place.
    EXPECT_EQ(TryAction(swap(Middle, ownTiles[0]->Letter)), "");
    EXPECT_EQ(golden->GeneratedTilesPerPlayer[11].size(), 1u);
}
