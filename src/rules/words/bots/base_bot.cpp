/*
 * Runs one turn of a simple computer player: it scans for all moves, lets the derived class choose
 * one, and turns the choice into laid tiles, an exchange or a pass. Initialize() stores the rack
 * and the board that Run() reads, so it has to come first. The selection helpers work directly on
 * Moves and remove offensive words from it, which also changes what MoveCount() returns
 * afterwards.
 */
#include "rules/words/bots/base_bot.h"

#include "base/numbers.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/log.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/bots/laid_tiles.h"

namespace Lexaro {

void BaseBot::Initialize(std::vector<Ref<Tile>> rack, Ref<BoardLayout> layout, Ref<BoardState> state) {
    _rack = std::move(rack);
    _layout = std::move(layout);
    _state = std::move(state);
    // Full racks are assumed for all players. If TilesLeft() is 100, 30 tiles lie on the board and
    // full racks take 14, the estimate is 56. Near the end the difference can fall below 0, hence
    // the lower limit.
    bagTileCount = std::max(0,
        _layout->TileBagState->TilesLeft() - int(_state->Tiles().size()) -
            BoardLayout::MAX_PLAYERS * BoardLayout::RACK_TILE_MAX);
}

BotTurn BaseBot::Run(
    GameLocale locale, double winProbability, int scoreDiff, bool useCommonWords, bool isFirstGame) {
    _locale = locale;
    Moves = DawgBoardScanner(DawgFile{locale, useCommonWords ? DawgType::Common : DawgType::Full})
                .Scan(*_layout, *_state, _rack);
    if (isFirstGame) std::erase_if(Moves, [](auto& move) { return move.isBingo; });
    // A small list may yield no move where the locale's default list still does, so the bot tries
    // that before it exchanges or passes.
    if (useCommonWords && Moves.empty()) {
        Moves = DawgBoardScanner(DawgFile{locale}).Scan(*_layout, *_state, _rack);
    }

    auto move = Moves.empty() ? std::nullopt : SelectWords(winProbability, scoreDiff);
    if (!move) return TrySwapOrPassTurn();
    return {.turnType = TurnActionType::PlaceWord,
        .move = move,
        .tileSubmissions = MoveToPlayedTiles(_rack, *move, *_layout, *_state, locale)};
}

// Empty rack slots are dropped first. With no tiles, or none thought to be in the bag, the default
// BotTurn is returned, which is a pass. Shuffling before the cut makes it random which tiles go.
BotTurn BaseBot::TrySwapOrPassTurn() const {
    std::vector<Ref<Tile>> tiles;
    std::ranges::copy_if(_rack, std::back_inserter(tiles), [](auto& tile) { return bool(tile); });
    int maxTiles = std::min(int(tiles.size()), bagTileCount);
    if (maxTiles < 1) return {};
    tiles = SimpleShuffle(std::move(tiles));
    tiles.resize(ThreadSafeRandom::Random().Next(1, maxTiles));
    return {.turnType = TurnActionType::SwapLetters, .swappingTiles = std::move(tiles)};
}

bool BaseBot::IsOffensive(const Move& move) const {
    return IsOffensiveWord(_locale, move.word);
}

std::optional<Move> BaseBot::TrySelectRandom(double strength) {
    while (!Moves.empty()) {
        // With 20 moves and a strength of 0.75, count is 5. It is worked out again after each
        // removal, as Moves has become shorter.
        int count = std::max(0, RoundToInt((1 - strength) * double(Moves.size())));
        auto chosen = Moves.begin() + ThreadSafeRandom::Random().Next(0, count);
        if (!IsOffensive(*chosen)) return *chosen;
        Moves.erase(chosen);
    }
    return std::nullopt;
}

std::optional<Move> BaseBot::TrySelect(int score, int bounds, bool allowBingo, bool favorLongerWords) {
    std::erase_if(Moves, [&](auto& move) { return IsOffensive(move); });
    if (Moves.empty()) return std::nullopt;
    auto distance = [&](auto& move) { return std::abs(move.score - float(score)); };
    auto& nearest = *std::ranges::min_element(Moves, {}, distance);
    // Widens the range so that it reaches the nearest score. For scores of 10, 14 and 40, a target
    // of 25 and bounds of 5, the nearest distance is 11, so only the 14 qualifies.
    bounds = std::max(bounds, int(distance(nearest)));

    std::vector<Move> nearMoves;
    std::ranges::copy_if(Moves, std::back_inserter(nearMoves),
        [&](auto& move) { return distance(move) <= float(bounds) && (allowBingo || !move.isBingo); });
    auto& random = ThreadSafeRandom::Random();
    // All moves near the score are bingos, which aren't allowed. So the bot takes any move.
    if (nearMoves.empty()) return PickRandom(Moves, random);
    if (!favorLongerWords) return PickRandom(nearMoves, random);
    std::ranges::stable_sort(nearMoves, std::greater(), &Move::rackLettersUsed);
    // Squaring makes small numbers more likely, which stand for the moves with the most tiles.
    double share = std::pow(random.NextDouble(), 2);
    // A random number of 0.5 gives a share of 0.25, which picks index 2 out of nine moves.
    return nearMoves[RoundToInt(share * double(nearMoves.size() - 1))];
}

}
