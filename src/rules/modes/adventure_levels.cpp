/*
 * Turns the text design of an adventure level into a level, and a level into a running game.
 * ToLevel reads and checks the design, Harden may then raise its goals, and NewAdventureGame
 * builds the game from the result. SquareMarks links both halves: it gives each character its
 * premium and its list of special squares when a board is read, and gives premiums their
 * characters again when the board becomes a layout.
 */
#include "rules/modes/adventure_levels.h"

#include "base/strings.h"
#include "modes/api/enums/adventures.h"
#include "platform/foundation/random_choices.h"
#include "rules/board/api/records/board.h"
#include "rules/board/board_design.h"
#include "rules/board/board_extra_features.h"
#include "rules/board/letter_sets.h"
#include "rules/modes/adventures.h"
#include "rules/modes/new_game.h"
#include "rules/modes/premium_squares.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"

namespace Lexaro {

RECORD(AdventureLevelDesign, Id = 1, Turns = 2, Score = 3, Hard = 4, Board = 5);
RECORD(AdventureTuning, Features = 1, Racks = 2, Runs = 3, GoldenTileScore = 4);

namespace {

using enum AdventuresTileType;
using Board = LexaroTreeClimbAdventureBoard;

constexpr int PremiumsPerGenerator = 3;

// A character that designs of levels can contain: the premium of the square, and the list to which it is
// added.
struct SquareMark {
    std::string_view symbol;
    AdventuresTileType premium;
    // Null for a mark that only sets a premium.
    std::vector<int> Board::* list = nullptr;
};
// "." must stand before the other marks with NONE: ToBoardLayout searches by premium and takes the
// first match, so special squares become plain ones in its design.
constexpr SquareMark SquareMarks[] = {
    {".", NONE},
    {"d", DL},
    {"t", TL},
    {"D", DW},
    {"T", TW},
    {"*", START_POINT},
    {"-", NONE, &Board::Disabled},
    {"F", NONE, &Board::FinishLineSquares},
    {"G", NONE, &Board::GoldenTileSquares},
    {"B", NONE, &Board::MultiplierGenerators},
    {"?", NONE, &Board::ChangingMultipliers},
};

// Mirroring swaps rows and columns, which reflects the board along its diagonal: the square in
// column 2 of row 0 then takes the symbol from column 0 of row 2. This works only because the
// board is square.
Ref<Board> ReadAdventureBoard(const std::vector<Text>& lines, bool isMirrored) {
    std::vector<std::vector<Text>> rows;
    for (auto& line : lines) rows.push_back(Split(line, " ", true));
    if (rows.empty() || std::ranges::any_of(rows, [&](auto& row) { return row.size() != rows.size(); })) {
        throw FormatError(
            "The board of a level must be as wide as it is high. Each row needs as many squares");
    }
    auto board = Make<Board>();
    board->Width = board->Height = int(rows.size());
    board->GeneratedMultipliersPerBonus = PremiumsPerGenerator;
    // Squares are visited row by row, so on a board 11 wide, index 25 is column 3 of row 2. The
    // lists of special squares are thus in ascending order.
    for (size_t index = 0; index < rows.size() * rows.size(); ++index) {
        const size_t y = index / rows.size();
        const size_t x = index % rows.size();
        auto& symbol = isMirrored ? rows[x][y] : rows[y][x];
        auto* mark = std::ranges::find(SquareMarks, symbol.View(), &SquareMark::symbol);
        if (mark == std::end(SquareMarks)) {
            throw FormatError(
                Concat("No square is called ", symbol, ". A board can have . d t D T * - F G B and ?"));
        }
        auto& square = *board->Squares.emplace_back(Make<LexaroTreeClimbAdventureSquareDto>());
        square.IsEnabled = mark->list != &Board::Disabled;
        square.PremiumType = int(mark->premium);
        // The mark names a member of Board, and this picks that list in the board at hand.
        if (mark->list) ((*board).*mark->list).push_back(int(index));
    }
    return board;
}

// Writes the premiums as a design for ReadBoardDesign, then adds through Extra what the design
// doesn't contain: disabled and special squares. Changing multipliers are left to
// AddSpecialSquares, which chooses their first premiums.
Ref<BoardLayout> ToBoardLayout(const Board& board) {
    std::string design;
    for (int index = 0; auto& square : board.Squares) {
        // The result of the search is used unchecked, so each PremiumType must be one that
        // SquareMarks contains.
        design +=
            std::ranges::find(SquareMarks, AdventuresTileType(square->PremiumType), &SquareMark::premium)
                ->symbol;
        // Counted up before the check, so that the line break follows the last square of a row:
        // with a width of 3, after the squares 2, 5 and 8.
        ++index;
        const bool isRowComplete = index % board.Width == 0;
        design += isRowComplete ? '\n' : ' ';
    }
    auto layout = ReadBoardDesign(design);
    layout->Extra = Make<BoardExtraFeatures>();
    auto& extra = *layout->Extra;
    extra.Board.resize(board.Squares.size());
    extra.FloatingMultipliers.resize(board.Squares.size());
    for (int index : board.Disabled) DisableSquareOnExtra(*layout, index);
    for (auto* specialSquares :
        {&board.FinishLineSquares, &board.GoldenTileSquares, &board.MultiplierGenerators}) {
        // Marks the squares as special, so that no premium square is created there.
        for (int index : *specialSquares) SetMultiplierOnExtra(*layout, index, BoardSquareMultiplier::None);
    }
    return layout;
}

// Adds an empty parcel for the caller to fill, and with it the module's name if one is given.
// Modules are listed in the order of these calls, which AddGoals relies on.
template <class Parcel>
Parcel& AddParcel(GameDetailDto& game, const char* module = nullptr) {
    if (module) game.Config->Modules.push_back(module);
    auto parcel = Make<Parcel>();
    game.Data.push_back(parcel);
    return *parcel;
}

void AddSpecialSquares(
    GameDetailDto& game, const BoardLayout& layout, const Board& board, int goldenTileScore) {
    AddParcel<DisabledSquaresDataParcel>(game).BoardIndexes = board.Disabled;
    auto& goldenTiles = AddParcel<GoldenTileDataParcel>(game, "GoldenTileGameModule");
    goldenTiles.BoardIndexes = board.GoldenTileSquares;
    goldenTiles.GoldenTileScore = goldenTileScore;
    auto& generators = AddParcel<PremiumSquareGeneratorDataParcel>(game, "PremiumSquareGeneratorGameModule");
    generators.BoardIndexes = board.MultiplierGenerators;
    generators.BonusAmount = board.GeneratedMultipliersPerBonus;

    auto& changingSquares = AddParcel<RandomPremiumSquareDataParcel>(game, "RandomPremiumSquareGameModule");
    // The seed comes from the game's id, so the same id and the same board give the same first
    // premiums. The numbers are used in the order of ChangingMultipliers.
    PseudoRandom random(StringToSeed(game.GameId));
    for (int index : board.ChangingMultipliers) {
        auto& entry = changingSquares.PremiumSquares[index];
        entry = Make<BoardRandomPremiumSquare>();
        auto& square = *entry;
        square.Type = GetRandomBoardSquareMultiplier(random, BoardSquareMultiplier::None);
        square.IsSpinning = true;
        // The parcel and the layout get the same premium, so they agree when the game starts.
        SetChangingMultiplierOnExtra(layout, index, square.Type);
    }
}

// The module for the goals is added before the one for the limit. So a player who reaches the goals with the
// last turn wins.
void AddGoals(
    GameDetailDto& game, const LexaroTreeClimbAdventureWinningConditionsDto& goals, const Board& board) {
    AddParcel<TargetScoreDataParcel>(game).TargetScore = goals.ScoreGoal;
    AddParcel<FinishLineDataParcel>(game).FinishLines = board.FinishLineSquares;
    auto& conditions = AddParcel<WinningConditionsDataParcel>(game, "WinningConditionsModule");
    // A goal that the level doesn't have adds no flag. With a ScoreGoal of 200 and no finish line,
    // TARGET_SCORE is the only condition.
    const int score = goals.ScoreGoal > 0 ? int(WinningCondition::TARGET_SCORE) : 0;
    const int finishLine = goals.FinishLine ? int(WinningCondition::FINISH_LINE) : 0;
    conditions.TargetConditions = WinningCondition(score | finishLine);
    conditions.AllConditions = goals.CompleteAllConditions;
    auto& limit = AddParcel<TurnLimitDataParcel>(game, "TurnLimitGameModule");
    limit.TurnLimit = goals.MovementsCount;
    limit.StatusOnExpire = GameStatus::Lost;
}

}

Ref<LexaroTreeClimbAdventureLevelDto> AdventureLevelDesign::ToLevel(int number, bool isMirrored) const {
    auto level = Make<LexaroTreeClimbAdventureLevelDto>();
    level->Number = number;
    level->LevelId = Id;
    level->Difficulty = Hard ? AdventuresDifficulty::HARD : AdventuresDifficulty::NORMAL;
    level->BaseRackType = Hard ? "hard" : AdventuresRackDifficultyConfig::CommonRackTypeLabel;
    level->Board = ReadAdventureBoard(Board, isMirrored);
    level->WinningConditions = Make<LexaroTreeClimbAdventureWinningConditionsDto>();
    auto& goals = *level->WinningConditions;
    goals.MovementsCount = Turns;
    goals.ScoreGoal = Score;
    // There is no setting for this goal: one F on the board is enough to require the finish line.
    goals.FinishLine = !level->Board->FinishLineSquares.empty();
    goals.CompleteAllConditions = true;
    const bool hasStart = std::ranges::count(level->Board->Squares, int(AdventuresTileType::START_POINT),
        [](auto& square) { return square->PremiumType; });
    // A level needs a start, at least one turn and at least one goal. A Score of 0 is therefore
    // allowed only with a finish line.
    if (!hasStart || Turns < 1 || (Score < 1 && !goals.FinishLine)) {
        throw FormatError(
            Concat("The level ", Id, " needs a start (*), Turns, and a Score or a finish line (F)"));
    }
    return level;
}

// Changes the level in place, so a second call would raise the goals again. Each use needs a level
// that hasn't been hardened yet.
void AdventureTuning::Harden(LexaroTreeClimbAdventureLevelDto& level, int run, int steps) const {
    static constexpr int StepsToDouble = 10;
    auto& goals = *level.WinningConditions;
    goals.ScoreGoal = CalculateRunTargetScore(Runs, goals.ScoreGoal, run);
    // Each step adds a tenth of the goal that was already adapted to the run: 250 points and 3
    // steps give 250 + 75 = 325, and 10 steps double the goal.
    goals.ScoreGoal += goals.ScoreGoal * steps / StepsToDouble;
    // The limit for a run never falls below one turn, the same minimum that ToLevel demands.
    goals.MovementsCount = std::max(1, CalculateRunTurnsLimit(Runs, goals.MovementsCount, run));
}

// Builds a classic game first and then makes an adventure of it. `tuning.Features` must be set,
// while `tuning.Racks` may be null, which selects the default racks.
Ref<GameDetailDto> NewAdventureGame(const Text& id, int userId, GameLocale locale,
    const LexaroTreeClimbAdventureLevelDto& level, const AdventureTuning& tuning) {
    auto layout = ToBoardLayout(*level.Board);
    // The bag and the bingo setting belong to the layout, so they are set before NewClassicGame
    // receives it.
    layout->TileBagState = LetterSets::NewBag({locale, GameType::LEXARO, GameMode::CLASSIC});
    layout->BingoDisabled = !tuning.Features->IsBingoEnabled;
    auto game = NewClassicGame(id, {userId}, layout, locale);
    // From here on, ModeRules treats the game as an adventure: played letters return to the bag,
    // and leaving counts as a loss from the first turn on.
    game->GameMode = GameMode::ADVENTURE;
    GetParcelOrFail<ClassicLexaroDataParcel>(game->Data)->DelegateRackRefill =
        tuning.Features->IsRackDelegateActive;

    auto& adventure = AddParcel<AdventureDataParcel>(*game, "AdventuresGameModule");
    adventure.Level = level.Number;
    adventure.LevelId = level.LevelId;
    adventure.QuarantineTurns = tuning.Features->QuarantineTileTurns;
    // This copies the list, so it stays valid even if the default configuration is a temporary
    // object.
    const auto types = (tuning.Racks ? tuning.Racks : AdventuresRackDifficultyConfig::Default())->RackTypes;
    auto rackType = std::ranges::find(types, level.BaseRackType, [](auto& type) { return type->Label; });
    adventure.AdventuresRackModifiers = Make<AdventuresRackModifiers>();
    auto& rackModifiers = *adventure.AdventuresRackModifiers;
    // A label that the configuration doesn't have falls back to the first rack type, so the list
    // must not be empty.
    rackModifiers.RackType = rackType != types.end() ? *rackType : types.at(0);
    rackModifiers.MaxRackRetries = tuning.Features->RackGenerationMaxRetries;

    // Called before AddGoals, so the modules for golden tiles and premium squares are listed ahead
    // of those for the goals and the turn limit.
    AddSpecialSquares(*game, *layout, *level.Board, tuning.GoldenTileScore);
    AddGoals(*game, *level.WinningConditions, *level.Board);
    return game;
}

}
