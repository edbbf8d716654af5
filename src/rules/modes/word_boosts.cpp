/*
 * Searches the board for words that fit a player's rack and writes squares or tiles into the
 * boost's action. The handlers start from moves that came with the action or from a new scan of
 * the board. Hints and radars reduce the moves to the empty squares they would fill. The other two
 * boosts share QuickWord, which drops offensive words, narrows the rest by score and picks one at
 * random.
 */
#include "rules/modes/word_boosts.h"

#include "platform/foundation/random.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/rack_tiles.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/move_filters.h"

namespace Lexaro {

static LexaroPlayerStateDataParcel& GetPlayerOrFail(const ClassicLexaroDataParcel& game, int userId) {
    auto player = PlayerOf(game, userId);
    if (!player) throw CommonException(LexaroErrors::HarbixGame::MissingOrMistypedGameRulesPlayerState);
    return *player;
}

// A marker carries just a board index, since hints and radars show where tiles go but not which
// ones.
static Ref<TransferTile> MakeMarker(uint16_t square) {
    auto marker = Make<TransferTile>();
    marker->BoardIndex = square;
    return marker;
}

std::vector<Move> WordBoosts::GetPossibleMoves(int userId, bool avoidsOffensiveCrossings) const {
    auto rack = BotMoveHelper::CreateRack(_dictionary->Locale(), GetPlayerOrFail(*_game, userId).Rack);
    // Works on a copy of the shared preset, so that the change below stays within this search.
    ScanOptions options = ActualScores;
    options.AvoidsOffensiveCrossings = avoidsOffensiveCrossings;
    return DawgBoardScanner(_dictionary->Dawg()).Scan(*_game->BoardLayout, *_game->BoardState, rack, options);
}

std::vector<uint16_t> WordBoosts::EmptySquaresOf(const Move& move) const {
    auto squares = move.GetBoardIndexes(_dictionary->Locale(), _game->BoardLayout->Width);
    // A move also runs across tiles that already lie on the board. Only the squares that the
    // player would have to fill remain.
    std::erase_if(squares, [&](uint16_t square) { return _game->BoardState->HasTileOnIndex(square); });
    return squares;
}

void WordBoosts::Handle(WordHintAction& hint) const {
    // Empties the cached list in the action while taking it over, so the moves don't stay in the
    // action beside the result.
    auto moves = std::exchange(hint.CachedMoves, {});
    if (moves.empty()) moves = GetPossibleMoves(hint.UserId);
    if (moves.empty()) return;
    // Compares the score first and then the length: of two moves with 24 points, one of 7 letters
    // beats one of 5. If both are equal, the move found first wins.
    auto bestMove = std::ranges::max_element(
        moves, {}, [&](auto& move) { return std::pair(move.score, move.GetLength(_dictionary->Locale())); });
    hint.HintTiles.clear();
    for (uint16_t square : EmptySquaresOf(*bestMove)) hint.HintTiles.push_back(MakeMarker(square));
}

std::vector<Ref<TransferTile>> WordBoosts::MarkEmptySquares(
    int userId, const std::vector<Move>& cachedMoves) const {
    // Looks up the player even if cached moves make the rack unnecessary, because a user outside
    // the game must cause an exception in either case.
    const auto rack = BotMoveHelper::CreateRack(_dictionary->Locale(), GetPlayerOrFail(*_game, userId).Rack);
    // Many moves share squares. The set keeps each square once and puts the markers in ascending
    // order.
    std::set<uint16_t> squares;
    for (auto& move : cachedMoves) {
        for (uint16_t square : EmptySquaresOf(move)) squares.insert(square);
    }
    if (cachedMoves.empty()) {
        // The scan records covered squares in a map instead of collecting the moves, as the moves
        // themselves aren't needed here.
        MovesMapFilter coverage(*_game->BoardLayout, *_game->BoardState);
        DawgBoardScanner(_dictionary->Dawg()).Scan(*_game->BoardLayout, *_game->BoardState, rack, coverage);
        for (size_t square = 0; square < coverage.Result.size(); ++square) {
            if (coverage.Result[square]) squares.insert(uint16_t(square));
        }
    }
    std::vector<Ref<TransferTile>> markers;
    for (uint16_t square : squares) markers.push_back(MakeMarker(square));
    return markers;
}

void WordBoosts::Handle(WordRadarAction& radar) const {
    radar.RadarTiles = MarkEmptySquares(radar.UserId, std::exchange(radar.CachedMoves, {}));
}

void WordBoosts::Handle(VadiRiveerRadarAction& radar) const {
    radar.AvailableTiles = MarkEmptySquares(radar.UserId, std::exchange(radar.CachedMoves, {}));
    // Records the turn for which these squares were worked out.
    radar.Turn = _game->TurnCount();
}

void WordBoosts::Handle(VadiRiveerSelectAction& select) const {
    auto moves = GetPossibleMoves(select.UserId, /*avoidsOffensiveCrossings=*/true);
    auto pickedSquare = select.SelectedTile ? select.SelectedTile->BoardIndex : std::nullopt;
    // Without a picked square, all moves are dropped and the result is empty. A move must fill the
    // picked square itself; crossing a tile that already lies there isn't enough.
    std::erase_if(moves, [&](auto& move) {
        return !pickedSquare || std::ranges::count(EmptySquaresOf(move), *pickedSquare) == 0;
    });
    select.WordTiles = QuickWord(select.UserId, std::move(moves));
}

void WordBoosts::Handle(QuickWordAction& quick) const {
    auto moves = std::exchange(quick.CachedMoves, {});
    if (moves.empty()) moves = GetPossibleMoves(quick.UserId, /*avoidsOffensiveCrossings=*/true);
    quick.Tiles = QuickWord(quick.UserId, std::move(moves));
}

std::vector<Ref<TransferTile>> WordBoosts::QuickWord(int userId, std::vector<Move> moves) const {
    // Applies to cached moves as well. Must come before the choice by score, or an offensive word
    // could be the only one left to pick.
    std::erase_if(moves, [&](auto& move) { return IsOffensiveWord(_dictionary->Locale(), move.word); });
    if (moves.empty()) return {};
    auto& player = GetPlayerOrFail(*_game, userId);
    auto suitableMoves = FilterBasedOnScore(moves, *_boosts, player.AvgTurnScore);
    // The index is valid because FilterBasedOnScore returns at least one move when it gets any.
    const Move& chosenMove = suitableMoves[_random->Next(int(suitableMoves.size()))];
    auto rack = BotMoveHelper::CreateRack(_dictionary->Locale(), player.Rack);
    return BotMoveHelper::ToTransferTiles(
        MoveToPlayedTiles(rack, chosenMove, *_game->BoardLayout, *_game->BoardState, _dictionary->Locale()));
}

// `moves` must not be empty, since the last fallback dereferences its lowest element.
std::vector<Move> FilterBasedOnScore(
    const std::vector<Move>& moves, const BoostsDataParcel& limits, int averageScore) {
    const float absoluteLow = float(limits.AbsMinQuickWordScore);
    // With an average of 20, factors of 0.8 and 1.5, and absolute limits of 10 and 25, low is 16
    // and high is 30, cut to 25. With an average of 0, both start at the absolute minimum of 10.
    const float low = std::max(limits.MinPercentOfAvgScoreQuickWord * float(averageScore), absoluteLow);
    float high = std::max(limits.MaxPercentOfAvgScoreQuickWord * float(averageScore), absoluteLow);
    if (limits.AbsMaxQuickWordScore > 0) high = std::min(high, float(limits.AbsMaxQuickWordScore));

    std::vector<Move> movesWithinLimits, movesBelowLimits;
    for (auto& move : moves) {
        if (move.score >= low && move.score <= high) movesWithinLimits.push_back(move);
        if (move.score < low) movesBelowLimits.push_back(move);
    }
    if (!movesWithinLimits.empty()) return movesWithinLimits;
    // Moves below the limits take precedence over those above, even if the latter are closer: with
    // limits of 16 and 25, scores of 8 and 26 give 8.
    if (!movesBelowLimits.empty()) return {*std::ranges::max_element(movesBelowLimits, {}, &Move::score)};
    return {*std::ranges::min_element(moves, {}, &Move::score)};
}

}
