/*
 * Searches the computer player's moves once at the start of a turn and answers questions about
 * them and the player's replies. The constructor fixes the order of Moves, and after that an index
 * in Moves stands for a move in the blocking lists, the board after a move and the reply searches.
 * Questions about replies run their own move generation, either on the present board or on a copy
 * with one move laid. PlacedTiles links the two sides: it turns a word on the board into the
 * squares and flag bytes of the newly laid tiles.
 */
#include "rules/words/bots/ai_turn.h"

#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/tile.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/word_dictionary_factory.h"

namespace Lexaro {

static Ref<Dawg> GetWordList(GameLocale locale, const Text& suffix) {
    return Service<IWordDictionaryFactory>()->GetDictionaryForLocale({locale, FromSuffix(suffix)});
}

// The constructor calls this for Moves before _layout, _state and _locale are initialized, so it
// takes all it needs as parameters. Without allowBadWords, two steps are needed: the scan option
// deals with the crossing words, and the erase with the main word.
static std::vector<Move> FindMovesBestFirst(
    const BoardLayout& layout, const BoardState& state, Rack rack, const Text& suffix, bool allowBadWords) {
    const GameLocale locale = ToGameLocale(layout.TileBagState->Locale);
    auto moves = DawgBoardScanner(GetWordList(locale, suffix))
                     .Scan(layout, state, rack, {.AvoidsOffensiveCrossings = !allowBadWords});
    if (!allowBadWords) std::erase_if(moves, [&](auto& move) { return IsOffensiveWord(locale, move.word); });
    SortByScore(moves);
    return moves;
}

// The layout, the state and the phase are kept as references and must outlive this object. The
// player's rack is copied, because Replies() may search with it long after the constructor has
// returned.
AiTurn::AiTurn(const BoardLayout& layout, const BoardState& state, Rack rack, Rack playersRack,
    const AiPhaseData& phase, int scoreDelta)
    : Phase(phase),
      ScoreDelta(scoreDelta),
      Moves(FindMovesBestFirst(layout, state, rack, phase.DawgSuffix, /*allowBadWords=*/false)),
      BotLetters(LettersOf(rack)),
      PlayersLetters(LettersOf(playersRack)),
      _layout(layout),
      _state(state),
      _playersRack(playersRack.begin(), playersRack.end()),
      _locale(ToGameLocale(layout.TileBagState->Locale)),
      _tiles(state.FlagsBySquare(layout)),
      _movesBySquare(layout.Squares.size()) {
    // Moves is complete and sorted here, so the indices stay valid. They are added in ascending
    // order.
    for (int i = 0; i < int(Moves.size()); ++i) {
        for (auto& tile : PlacedTiles(Moves[i])) _movesBySquare[tile.square].push_back(i);
    }
}

// The first call does the search and stores the result, and later calls return the same vector.
// Since this const method writes to the object, two threads must not make the first call at once.
const std::vector<Move>& AiTurn::Replies() const {
    if (!_replies) {
        _replies = FindMovesBestFirst(_layout, _state, _playersRack, /*suffix=*/"", /*allowBadWords=*/true);
    }
    return *_replies;
}

// Cheaper than Replies(): nothing is collected or sorted, and the finder reports that it has
// enough after the first match. With clearsRack, a reply must use as many letters as the player
// holds. Otherwise the minimum is 0, and any reply that crosses no closed border will do.
bool AiTurn::HasReply(bool clearsRack) const {
    struct MoveFinder : IDawgScannerMoveFilter {
        MoveFinder(const BoardLayout& layout, int minLetters) : layout(layout), minLetters(minLetters) {}
        void Add(const FoundMove& move) override {
            isFound |= move.rackLettersUsed >= minLetters && !CrossesClosedBorder(layout, move);
        }
        bool HasEnough() const override { return isFound; }

        const BoardLayout& layout;
        const int minLetters;
        bool isFound = false;
    } finder(_layout, clearsRack ? int(PlayersLetters.size()) : 0);
    GenerateMoves(*GetWordList(_locale, ""), _layout, _tiles, PlayersLetters, finder);
    return finder.isFound;
}

// Walks along the word on the board as it is before the move, and skips letters whose square
// already has a tile. In a layout 15 squares wide, a word at x = 6, y = 7 starts at square 7 * 15
// + 6 = 111, and a vertical one goes on at 126.
std::vector<AiTurn::PlacedTile> AiTurn::PlacedTiles(const Move& move) const {
    std::vector<PlacedTile> placed;
    int square = move.y * _layout.Width + move.x;
    int bit = 1;
    const auto letters = CharacterMappings::ToLetterIds(_locale, move.word).value();
    for (uint8_t letter : letters) {
        if (!_tiles[square]) {
            const bool isBlank = move.blankBitMap & bit;
            placed.push_back({square, uint8_t(isBlank ? letter | Tile::BLANK_TILE_FLAG : letter)});
        }
        square += move.isVertical ? _layout.Width : 1;
        // The bit moves on for letters that already lie on the board, too, because blankBitMap
        // counts the letters of the whole word. If the A of CAT is already there, a map of 4 still
        // means that the T is a blank.
        bit <<= 1;
    }
    return placed;
}

// ---- The value of tiles ----

int AiTurn::ScoreOfTile(uint8_t flags) const {
    // Blanks must be sorted out first. Their flag bit would otherwise become part of the index
    // into the score map.
    return Tile::IsBlankTile(flags) ? 0 : CharacterMappings::CharacterScoreMap(_locale)[flags];
}

int AiTurn::RackScore(const RackLetters& rack) const {
    int score = 0;
    for (int letter : rack) {
        // Rack letters count from 0 but flag bytes from 1, as 0 means an empty square. So letter 0
        // is looked up as 1.
        score += ScoreOfTile(letter == Dawg::Blank ? Tile::BLANK_TILE_FLAG : uint8_t(letter + 1));
    }
    return score;
}

int AiTurn::PlacedScore(const Move& move) const {
    int score = 0;
    for (auto& tile : PlacedTiles(move)) score += ScoreOfTile(tile.flags);
    return score;
}

constexpr int HighTileScoreValue = 4;

bool AiTurn::HasHighScoreTile(const Move& move) const {
    return std::ranges::any_of(
        PlacedTiles(move), [&](auto& tile) { return ScoreOfTile(tile.flags) >= HighTileScoreValue; });
}

bool AiTurn::HasHighScoreTile(const RackLetters& rack) const {
    return std::ranges::any_of(rack, [&](int letter) { return RackScore({letter}) >= HighTileScoreValue; });
}

// ---- Against the player ----

bool AiTurn::IsBingoWord(const Move& move) const {
    // If both suffixes are the same, the words in Moves already come from this list, and no lookup
    // is needed.
    return Phase.BingoDawgSuffix == Phase.DawgSuffix ||
        GetWordList(_locale, Phase.BingoDawgSuffix)->HasWord(move.word);
}

// Collects the moves through the squares that the reply would fill. On an empty board the result
// is empty, even if moves share squares with the reply.
std::vector<int> AiTurn::GetBlockingMoves(const Move& reply) const {
    const bool isBoardEmpty = std::ranges::count(_tiles, 0) == ptrdiff_t(_tiles.size());
    if (isBoardEmpty) return {};
    std::vector<bool> isBlocking(Moves.size());
    for (auto& tile : PlacedTiles(reply)) {
        // Marking instead of appending keeps a move from being listed twice when it covers several
        // of the reply's squares, and the loop below then yields ascending indices.
        for (int move : _movesBySquare[tile.square]) isBlocking[move] = true;
    }
    std::vector<int> moves;
    for (int i = 0; i < int(isBlocking.size()); ++i) {
        if (isBlocking[i]) moves.push_back(i);
    }
    return moves;
}

// Works on a copy, so _tiles keeps showing the present board, which PlacedTiles relies on. The
// index isn't checked against the size of Moves.
std::vector<uint8_t> AiTurn::BoardAfter(int move) const {
    auto tiles = _tiles;
    for (auto& tile : PlacedTiles(Moves[move])) tiles[tile.square] = tile.flags;
    return tiles;
}

namespace {

// Keeps the score of the best reply, and whether any reply is a bingo.
struct BestReplyFilter : IDawgScannerMoveFilter {
    BestReplyFilter(const BoardLayout& layout, int sufficientScore, bool stopsAtBingo = false)
        : layout(layout), sufficientScore(sufficientScore), stopsAtBingo(stopsAtBingo) {}
    void Add(const FoundMove& move) override {
        if (CrossesClosedBorder(layout, move)) return;
        score = std::max(score, move.score);
        hasBingo |= move.isBingo;
    }
    // A limit of 0 or less is reached before any reply has been added, since the score starts at
    // 0.
    bool HasEnough() const override { return score >= sufficientScore || (stopsAtBingo && hasBingo); }

    const BoardLayout& layout;
    const int sufficientScore;
    const bool stopsAtBingo;
    int score = 0;
    bool hasBingo = false;
};

}

// The result is exact only while it is below sufficientScore. With a limit of 30 and replies of
// 12, 34 and 50 points found in this order, the search stops at 34 and never sees the 50.
int AiTurn::BestReplyScore(int move, int sufficientScore) const {
    BestReplyFilter bestReply(_layout, sufficientScore);
    GenerateMoves(*GetWordList(_locale, ""), _layout, BoardAfter(move), PlayersLetters, bestReply);
    return bestReply.score;
}

bool AiTurn::AllowsBingo(int move) const {
    // The largest int as the limit keeps high scores from ending the search before a bingo turns
    // up.
    BestReplyFilter bestReply(_layout, std::numeric_limits<int>::max(), /*stopsAtBingo=*/true);
    GenerateMoves(*GetWordList(_locale, ""), _layout, BoardAfter(move), PlayersLetters, bestReply);
    return bestReply.hasBingo;
}

// Adds up the values of the premium squares that are still free. Each counts as often as there are tiles at
// the smallest distance from it. Only tiles in its own row or column, or in the next one, are considered.
int AiTurn::OpenPremiumValue(int move) const {
    auto tiles = BoardAfter(move);
    int sum = 0;
    for (auto& square : _layout.Squares) {
        if (tiles[square.Index] || !square.IsPremium()) continue;
        int nearest = std::numeric_limits<int>::max();
        int count = 0;
        for (int i = 0; i < int(tiles.size()); ++i) {
            int columns = std::abs(_layout.GetColumn(i) - _layout.GetColumn(square.Index));
            int rows = std::abs(_layout.GetRow(i) - _layout.GetRow(square.Index));
            const int distance = columns + rows;
            if (!tiles[i] || std::min(columns, rows) > 1 || distance > nearest) continue;
            // A nearer tile starts the count again, and an equally near one adds to it. Distances
            // of 5, 3, 3 and 4 give a count of 2. On a board without tiles the count stays 0, and
            // so does the sum.
            count = distance == nearest ? count + 1 : 1;
            nearest = distance;
        }
        // So a square is worth from 1 for a double letter to 4 for a triple word.
        const int wordValue = square.WordMultiplier == 1 ? -1 : square.WordMultiplier;
        // Double and triple letters give 2 - 1 = 1 and 3 - 1 = 2, double and triple words 1 + 2 =
        // 3 and 1 + 3 = 4. A triple word with two nearest tiles thus adds 8.
        sum += count * (square.TileMultiplier + wordValue);
    }
    return sum;
}

}
