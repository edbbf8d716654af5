/*
 * Lays new tiles over the board in thought, and derives the words and scores from both together.
 * PlaceTiles checks the squares first, then finds the words, checks their contact with the board,
 * scores them and looks them up. Each step relies on the ones before it, and the board changes
 * only at the end, if the caller wants that and every word is valid. GetPotentialScore uses the
 * same search and scoring but skips most of the checks.
 */
#include "rules/play/tile_placement.h"

#include "rules/board/board_extra_features.h"

namespace Lexaro {

namespace {

// The new tiles of one play on top of a board. It keeps references to the layout and the board, so
// both must outlive it.
class Placement {
public:
    Placement(const BoardLayout& layout, const BoardState& board, std::span<const Ref<Tile>> tiles)
        : _layout(layout), _board(board), _placed(tiles.begin(), tiles.end()) {
        // Sorting puts tiles on the same square side by side, gives CheckSquares its first and
        // last square, and allows the binary search in TileAt.
        std::ranges::stable_sort(_placed, {}, BoardIndex);
    }

    // Must succeed before FindWords, CheckContact or SetScore are used, because these use the
    // squares of the tiles without a range check. Without tiles the result is true.
    bool AreSquaresFree() const {
        for (size_t i = 0; i < _placed.size(); ++i) {
            const int square = _placed[i]->BoardIndex;
            const bool isOnBoard = square >= 0 && size_t(square) < _layout.Squares.size();
            // The range test comes first so that the other two never see a square outside the
            // board.
            if (!isOnBoard || _board.HasTileOnIndex(square) || IsSquareDisabledOnExtra(_layout, square)) {
                return false;
            }
            if (i > 0 && _placed[i - 1]->BoardIndex == square) return false;
        }
        return true;
    }

    BoardSubmitState CheckSquares() const {
        using enum BoardSubmitState;
        if (_placed.empty()) return NO_PLACED_TILES;
        if (!AreSquaresFree()) return ERROR_NON_LINEAR;
        const int first = _placed.front()->BoardIndex;
        const int last = _placed.back()->BoardIndex;
        auto areAllOnSame = [&](auto line) {
            return std::ranges::all_of(_placed, [&](auto& t) { return line(t->BoardIndex) == line(first); });
        };
        // A single tile is in one row and in one column. It counts as a row here, and the loop for
        // gaps then has nothing to check.
        const bool isInRow = areAllOnSame([&](int square) { return _layout.GetRow(square); });
        if (!isInRow && !areAllOnSame([&](int square) { return _layout.GetColumn(square); })) {
            return ERROR_NON_LINEAR;
        }
        // Tiles already on the board may fill the gaps. On a board 9 squares wide, new tiles on 12
        // and 30 are in one column, so 12 and 21 are checked, and an old tile on 21 closes the
        // gap.
        for (int square = first; square < last; square += isInRow ? 1 : _layout.Width) {
            if (!TileAt(square)) return ERROR_GAPS_IN_PLACEMENT;
        }
        return OK;
    }

    // All words of two letters or more with a new tile. They are ordered by that tile, across before down.
    std::vector<TilePlacedEventArgs> FindWords() const {
        std::vector<TilePlacedEventArgs> words;
        for (auto& tile : _placed) {
            for (bool isVertical : {false, true}) {
                auto word = WordThrough(tile->BoardIndex, isVertical);
                // The main word is found again through each of its new tiles, so words with known
                // ends are dropped. If "so" is laid downwards with its "s" after "cat", the "s"
                // gives "cats" and "so". The "o" gives a single letter across and "so" again, and
                // neither is added.
                bool isKnown = std::ranges::any_of(words, [&](auto& other) {
                    return other.StartIndex == word.StartIndex && other.EndIndex == word.EndIndex;
                });
                if (word.ActivatedTiles.size() > 1 && !isKnown) words.push_back(std::move(word));
            }
        }
        return words;
    }

    // Checks that the play touches tiles on the board or covers a start square.
    BoardSubmitState CheckContact(const std::vector<TilePlacedEventArgs>& words) const {
        using enum BoardSubmitState;
        bool isFirstWord = _board.Tiles().empty();
        // No words means that a single tile has no neighbours. This is tested before the start
        // square, so one letter on a start square is still refused, and words[0] below is sure to
        // exist.
        if (words.empty()) return isFirstWord ? ERROR_SINGLE_LETTER : ERROR_NOT_BUILT_FROM_EXISTING_LETTERS;
        bool coversStart = std::ranges::any_of(
            _placed, [&](auto& tile) { return _layout.Squares[tile->BoardIndex].IsStart; });
        // With a second word, or a word longer than the placed tiles, the play touches tiles on the board.
        if (coversStart || words.size() > 1 || words[0].ActivatedTiles.size() > _placed.size()) return OK;
        return isFirstWord ? ERROR_INVALID_START_POSITION : ERROR_NOT_BUILT_FROM_EXISTING_LETTERS;
    }

    // Multipliers apply only to squares covered in this play, but the word multiplier also raises
    // the points of old tiles. Several word multipliers are multiplied: "cat" with 5 points on two
    // doubling squares scores 5 * 2 * 2 = 20.
    void SetScore(TilePlacedEventArgs& word) const {
        int letterScore = 0, multiplier = 1;
        size_t placedCount = 0;
        for (auto& tile : word.ActivatedTiles) {
            if (!IsPlaced(tile)) {
                letterScore += tile->Score;
                continue;
            }
            ++placedCount;
            auto& square = _layout.Squares[tile->BoardIndex];
            letterScore +=
                tile->Score * square.TileMultiplier * GetSpecialFeatureTileMultiplier(_layout, square.Index);
            multiplier *= square.WordMultiplier * GetSpecialFeatureWordMultiplier(_layout, square.Index);
        }
        // All tiles of a full rack must be in this very word. A crossing word has just one of them
        // and gets no bonus.
        word.IsPotentialBingo = placedCount == BoardLayout::RACK_TILE_MAX && _placed.size() == placedCount &&
            _layout.IsBingoEnabled();
        // The bonus is added after the multiplication: 12 points times 4 plus 50 make 98.
        word.WordScore = letterScore * multiplier + (word.IsPotentialBingo ? BoardLayout::BINGO_SCORE : 0);
    }

private:
    static int BoardIndex(const Ref<Tile>& tile) { return tile->BoardIndex; }

    // Looks among the new tiles first, then on the board, so that callers see the position as if
    // the play had been made.
    Ref<Tile> TileAt(int square) const {
        auto placed = std::ranges::lower_bound(_placed, square, {}, BoardIndex);
        return placed != _placed.end() && (*placed)->BoardIndex == square ? *placed
                                                                          : _board.GetTileOnIndex(square);
    }
    bool IsPlaced(const Ref<Tile>& tile) const { return std::ranges::count(_placed, tile) > 0; }

    TilePlacedEventArgs WordThrough(int square, bool isVertical) const {
        int step = isVertical ? _layout.Width : 1;
        // The limits keep a word within its row or column. On a board 9 squares wide, squares 8
        // and 9 have neighbouring numbers but lie in different rows. For square 23 the row runs
        // from 18 to 26.
        int lineStart = isVertical ? _layout.GetColumn(square) : square - _layout.GetColumn(square);
        int lineEnd = lineStart + step * ((isVertical ? _layout.Height : _layout.Width) - 1);
        int start = square;
        while (start > lineStart && TileAt(start - step)) start -= step;

        TilePlacedEventArgs word;
        word.StartIndex = start;
        word.Word = "";
        for (; start <= lineEnd; start += step) {
            auto tile = TileAt(start);
            if (!tile) break;
            word.ActivatedTiles.push_back(tile);
            word.Word +=
                CharacterMappings::ConvertAllMultiCharacters(tile->Content.Locale, tile->Content.Letter);
            word.EndIndex = start;
        }
        for (auto& tile : _placed) word.ActivatedSquares.push_back(tile->BoardIndex);
        return word;
    }

    const BoardLayout& _layout;
    const BoardState& _board;
    std::vector<Ref<Tile>> _placed;  // sorted by square
};

// Two tiles must not spell a letter that has a tile of its own, such as "c" and "h" in Spanish.
bool HasOneTilePerLetter(const TilePlacedEventArgs& word) {
    // WordThrough has already converted the letter of each tile by itself. A second conversion
    // changes the word only where neighbouring tiles combine, so a changed word is refused.
    return CharacterMappings::ConvertAllMultiCharacters(word.ActivatedTiles[0]->Content.Locale, word.Word) ==
        word.Word;
}

}

TilePlacement PlaceTiles(const BoardLayout& layout, BoardState& board, std::span<const Ref<Tile>> tiles,
    const DictionaryManager* dictionary, bool commit) {
    Placement placement(layout, board, tiles);
    TilePlacement result;
    result.State = placement.CheckSquares();
    if (result.State != BoardSubmitState::OK) return result;
    auto words = placement.FindWords();
    result.State = placement.CheckContact(words);
    if (result.State != BoardSubmitState::OK) return result;

    // The loop goes on after an invalid word, so that both lists are complete and all words have
    // scores. A valid word stays in ValidWords even if another one makes the play fail.
    for (auto& word : words) {
        placement.SetScore(word);
        // Without a dictionary, a word is still refused if two of its tiles spell one letter.
        const bool isValid = dictionary ? dictionary->Dawg()->HasWord(word.Word) : HasOneTilePerLetter(word);
        if (isValid) {
            word.IsBingo = word.IsPotentialBingo;
            result.ValidWords.push_back(std::move(word));
        } else {
            result.State = BoardSubmitState::ERROR_INVALID_WORD_FORMED;
            result.InvalidWords.push_back(std::move(word));
        }
    }
    if (commit && result.State == BoardSubmitState::OK) {
        for (auto& tile : tiles) {
            if (tile->ScoreOverride) board.ScoreOverrides.Set(tile->BoardIndex, *tile->ScoreOverride);
        }
        board.AddTiles(tiles);
    }
    return result;
}

// Tiles may be scattered, have gaps or touch nothing, but one square that is taken, disabled or
// off the board makes the whole score 0.
int GetPotentialScore(const BoardLayout& layout, const BoardState& board, std::span<const Ref<Tile>> tiles) {
    const Placement placement(layout, board, tiles);
    if (!placement.AreSquaresFree()) return 0;
    int score = 0;
    for (auto& word : placement.FindWords()) {
        placement.SetScore(word);
        // SetScore has included the bonus, so it is taken off again. Seven tiles worth 10 points
        // on plain squares give 10, not 60.
        score += word.WordScore - (word.IsPotentialBingo ? BoardLayout::BINGO_SCORE : 0);
    }
    return score;
}

Ref<PlayedWord> TilePlacedEventArgs::GetPlayedWord(const BoardLayout& layout) const {
    auto playedWord = Make<PlayedWord>();
    playedWord->Word = Word;
    for (auto& tile : ActivatedTiles) {
        playedWord->Tiles.push_back(TransferTile::FromTile(*tile));
        // Squares covered in earlier turns get 0, as their multipliers no longer apply. Tiles and
        // SquareFlags stay the same length, with one entry per letter.
        bool isPlayed = std::ranges::count(ActivatedSquares, tile->BoardIndex) > 0;
        playedWord->SquareFlags.push_back(isPlayed ? layout.Squares[tile->BoardIndex].Flags() : 0);
    }
    playedWord->Score = WordScore;
    // PlaceTiles sets IsBingo only for valid words, so an invalid word with a potential bonus is
    // reported as false.
    playedWord->IsBingoWord = IsBingo;
    return playedWord;
}

}
