/*
 * Plays the levels of the content file with a simulated player to check that they can be won, and
 * tests how a level is mirrored and hardened. ModestPlayer sends actions to HxGameProgressManager
 * and then reads racks, board and finish line back from the parcels of the game they share. The
 * start action has to come first, and the loop runs until the rules declare the game over. The
 * second test plays no game and works on a level from inline JSON.
 */
#include "rules/modes/adventure_levels.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "base/json.h"
#include "platform/foundation/random_choices.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/dawg_board_scanner.h"

using namespace Lexaro;

namespace {

// Plays an adventure level like a modest player: knows only common words, sees only `maxMoves` of the
// possible moves, and plays the one of these that helps most.
class ModestPlayer {
public:
    ModestPlayer(const LexaroTreeClimbAdventureLevelDto& level, const AdventureTuning& tuning, int attempt,
        size_t maxMoves)
        : _game(NewAdventureGame(
              Concat(level.LevelId, attempt), UserId, GameLocale::English_US, level, tuning)),
          _maxMoves(maxMoves),
          _random(attempt + 1) {}

    // Plays the game to its end. Returns whether the player has won.
    bool PlayToEnd() {
        // With DelegateRackRefill set, the racks are dealt while the start action is processed, so
        // it must precede the first ChooseAction.
        _rules.Init(DictionaryManager::ForLocale(GameLocale::English_US));
        _rules.ProcessAction(MakeStartAction(*_game));
        while (!_game->IsGameOver()) {
            auto action = ChooseAction();
            action->UserId = UserId;
            if (!_rules.ProcessAction(action)) throw InvalidOperation("A move was refused");
        }
        return _game->GameOverReason == GameOverReason::WINNING_CONDITIONS_REACHED;
    }

private:
    static constexpr int UserId = 11;

    Ref<ActionBase> ChooseAction() {
        auto& classic = *GetParcel<ClassicLexaroDataParcel>(_game->Data);
        auto rack = BotMoveHelper::CreateRack(
            GameLocale::English_US, classic.Players[0].As<LexaroPlayerStateDataParcel>()->Rack);
        auto moves = DawgBoardScanner(DawgFile{GameLocale::English_US, DawgType::Common})
                         .Scan(*classic.BoardLayout, *classic.BoardState, rack);
        if (moves.empty()) return Make<PassTurnAction>();
        // Shuffled before the cut, so that the player sees a random sample and not just the first
        // moves of the scan. Of 200 moves, 30 remain.
        ShuffleInPlace(moves, _random);
        moves.resize(std::min(moves.size(), _maxMoves));
        // Each step closer to the finish line is worth as much as 8 points.
        auto value = [&](const Move& move) {
            // A word of 20 points that is 3 steps away is worth 20 - 24 = -4, less than one of 10
            // points on the line.
            return move.score - 8 * float(StepsToFinishLine(move, classic.BoardLayout->Width));
        };
        auto best = std::ranges::max(moves, {}, value);
        auto play = Make<PlayTilesAction>();
        play->Tiles = BotMoveHelper::ToTransferTiles(
            MoveToPlayedTiles(rack, best, *classic.BoardLayout, *classic.BoardState, GameLocale::English_US));
        UseGoldenTiles(*play);
        return play;
    }

    // The number of steps from the word to the finish line, around the disabled squares. 0 if the line has
    // been reached, or if there is none.
    int StepsToFinishLine(const Move& move, int width) const {
        auto reached = GetParcel<WinningConditionsDataParcel>(_game->Data)->ReachedConditions;
        auto frontier = GetParcel<FinishLineDataParcel>(_game->Data)->FinishLines;
        if (int(reached) & int(WinningCondition::FINISH_LINE)) return 0;

        auto& disabledSquares = GetParcel<DisabledSquaresDataParcel>(_game->Data)->BoardIndexes;
        std::set<int> visited(disabledSquares.begin(), disabledSquares.end());
        auto wordSquares = move.GetBoardIndexes(GameLocale::English_US, width);
        // Searches breadth-first from the finish line outwards: each round takes the squares at
        // distance `steps` and collects their neighbours for the next one, so the first square of
        // the word that turns up gives the shortest distance.
        for (int steps = 0; !frontier.empty(); ++steps) {
            for (int square : std::exchange(frontier, {})) {
                if (square < 0 || square >= width * width) continue;
                const bool isNew = visited.insert(square).second;
                if (!isNew) continue;
                if (std::ranges::count(wordSquares, square)) return steps;
                const int column = square % width;
                // At the left or right edge the square stands in for its missing neighbour and is
                // then dropped as visited. With a width of 5, square 4 would otherwise lead to
                // square 5 in the next row.
                const int left = column > 0 ? square - 1 : square;
                const int right = column < width - 1 ? square + 1 : square;
                frontier.insert(frontier.end(), {square - width, square + width, left, right});
            }
        }
        return 0;
    }

    // Uses the player's golden tiles in the move, as far as it contains their letters.
    void UseGoldenTiles(PlayTilesAction& play) const {
        auto usedTiles = Make<ClearGoldenTileSubAction>();
        for (auto& golden :
            GetParcel<GoldenTileDataParcel>(_game->Data)->GeneratedTilesPerPlayer.Get(UserId)) {
            const uint8_t flags = Tile::GetFlagForLetter(GameLocale::English_US, golden->Letter, false);
            // A tile that already has an override is passed over, so two golden tiles with the
            // same letter need two laid tiles.
            auto tile = std::ranges::find_if(
                play.Tiles, [&](auto& laid) { return laid->Flags == flags && !laid->ScoreOverride; });
            if (tile == play.Tiles.end()) continue;
            (*tile)->ScoreOverride = golden->Score;
            usedTiles->GoldenTileSourceBoardIds.push_back(golden->SourceBoardIndex);
        }
        play.SubActions.Add(usedTiles);
    }

    // Must be declared before _rules, whose initializer uses it.
    Ref<GameDetailDto> _game;
    HxGameProgressManager _rules{_game};
    size_t _maxMoves;
    PseudoRandom _random;
};

}

TEST(AdventureLevels, EachCanBeWonWithCommonWordsInFiveTries) {
    RegisterRules();
    const Value file = ParseJson(AsChars(*ReadFile("content/server/adventures.json")), true);
    auto tuning = FromJson<AdventureTuning>(ToJson(file["Tuning"]), true);
    for (auto& design : FromJson<std::vector<Ref<AdventureLevelDesign>>>(ToJson(file["Levels"]), true)) {
        auto level = design->ToLevel(/*number=*/1);
        // Levels are played as designed, without Harden. Attempts 0 to 4 differ in game id and
        // shuffle, and the first win ends the search.
        auto wins = [&](int attempt) {
            return ModestPlayer(*level, *tuning, attempt, /*maxMoves=*/30).PlayToEnd();
        };
        EXPECT_TRUE(std::ranges::any_of(std::views::iota(0, 5), wins)) << design->Id.Str();
    }
}

TEST(AdventureLevels, CanBeMirroredAndMadeHarder) {
    auto design = FromJson<AdventureLevelDesign>(
        R"({"Id": "a", "Turns": 3, "Score": 50, "Board": ["* F -", ". . G", "? B D"]})");
    auto level = design->ToLevel(1, /*isMirrored=*/true);
    // F is in row 0, column 1. Mirrored, it is in row 1, column 0, which is square 1 * 3 + 0 = 3.
    // The missing square moves from 2 to 6, and G from 5 to 7.
    EXPECT_EQ(level->Board->FinishLineSquares, std::vector{3});
    EXPECT_EQ(level->Board->Disabled, std::vector{6});
    EXPECT_EQ(level->Board->GoldenTileSquares, std::vector{7});

    auto tuning =
        FromJson<AdventureTuning>(R"({"Runs": {"ScoreIncrement": {"Interval": 10, "Maximum": 50}}})");
    // Two runs at 10 percent each raise the goal of 50 by 20 percent.
    tuning->Harden(*level, /*run=*/2, /*steps=*/0);
    EXPECT_EQ(level->WinningConditions->ScoreGoal, 60);
    // Harden changes the level in place, so this call starts from 60 and takes off a tenth.
    tuning->Harden(*level, /*run=*/0, /*steps=*/-1);  // for a player who keeps losing
    EXPECT_EQ(level->WinningConditions->ScoreGoal, 54);

    // Leaves two rows of three squares, which ToLevel refuses.
    design->Board.pop_back();
    EXPECT_THROW(design->ToLevel(1), FormatError);
}
