// What happened in a game, turn by turn, as board, header, ledger and summary show it.
#pragma once
#include "base/culture.h"
#include "match/core/api/enums/squares.h"
#include "match/core/api/enums/turns.h"
#include "rules/board/api/records/board.h"
#include "rules/board/tile.h"
#include "rules/play/api/enums/boosts.h"
#include "social/api/enums/statistics.h"

namespace Lexaro {

struct ActionBase;
struct BoostUsageAction;
struct DailyPointsEarnedAction;
struct LexaroPlayerData;
struct StatWordLetter;
struct TilePlacement;

struct LexaroTileData : Object {
    // `squareFlags` of the square that counts for this tile; 0 when the tile lay there before.
    LexaroTileData(Ref<Tile> tile, uint8_t squareFlags);

    int TileScore = 0;  // its share of the turn's score
    ::Lexaro::TileModifier TileModifier{};
    Ref<Tile> Data;

    int BoardIndex() const { return Data->BoardIndex; }
    Text Letter() const { return Data->Content.Letter; }
    bool IsBlank() const { return Data->IsBlank; }
    int Score() const { return Data->ScoreOverride.value_or(Data->Score); }
    SquareModifier CalculateSquareModifier() const;
};

struct LexaroWordData : Object {
    LexaroWordData(const PlayedWord& word, PlayWordStatus status, GameLocale locale);
    // that a boost shows; they need not form a word
    explicit LexaroWordData(const std::vector<Ref<Tile>>& tiles);

    ::Lexaro::PlayWordStatus PlayWordStatus{};
    bool IsBingo = false;
    int Score = 0;
    Text Word = "";  // one character a letter
    ::Lexaro::WordDirection WordDirection{};
    std::vector<Ref<LexaroTileData>> Tiles;  // in reading order

    std::array<int, 2> FirstAndLastTileIndicies() const {
        return {Tiles.front()->BoardIndex(), Tiles.back()->BoardIndex()};
    }
    bool ContainsTile(int boardIndex) const { return Find(boardIndex) != nullptr; }
    Ref<LexaroTileData> Find(int boardIndex) const;

private:
    void FindDirection();
};

// Why the tiles can't be played as they lie.
enum class ErrorTurnInfoState : int32_t {
    HIDDEN = 0,
    CURRENT_TURN_INVALID_SINGULAR = 8,
    CURRENT_TURN_INVALID_PLURAL = 9,
    ERROR_NOT_TOUCHING_TILES = 10,
    ERROR_FIRST_WORD_TOUCH_STAR = 11,
    ERROR_STRAIGHT_LINE = 12,
    ERROR_TWO_LETTER_MIN = 13,
    ERROR_NOT_YOUR_TURN = 14,
    ERROR_NO_VALID_MOVES = 15,
    ERROR_MISSING_LETTER = 16,  // letter: it was typed
    ERROR_NO_ROOM = 17,         // letter
    ERROR_FITS_NOWHERE = 18,    // word: it was typed
};
ENUM_NAMES(ErrorTurnInfoState, HIDDEN, CURRENT_TURN_INVALID_SINGULAR, CURRENT_TURN_INVALID_PLURAL,
    ERROR_NOT_TOUCHING_TILES, ERROR_FIRST_WORD_TOUCH_STAR, ERROR_STRAIGHT_LINE, ERROR_TWO_LETTER_MIN,
    ERROR_NOT_YOUR_TURN, ERROR_NO_VALID_MOVES, ERROR_MISSING_LETTER, ERROR_NO_ROOM, ERROR_FITS_NOWHERE)

// What keeps a word from being played as it was typed.
struct TypedFault {
    ErrorTurnInfoState Reason{};  // HIDDEN: nothing does
    Text About;                   // a letter or the word
    bool MayGoOn = false;         // more letters may mend it: until he tries to play it, it is no fault
    bool MayPlayRest = false;     // it is the only letter that is missing, and the others count

    explicit operator bool() const { return Reason != ErrorTurnInfoState::HIDDEN; }
};

struct LexaroTurnData : Object {
    using WordList = std::vector<Ref<LexaroWordData>>;

    // an attempt that came to nothing
    LexaroTurnData(Ref<LexaroPlayerData> player, ::Lexaro::PlayWordStatus status);
    LexaroTurnData(int index, Ref<LexaroPlayerData> player, ::Lexaro::TurnType type);
    // Tiles as they lie, to be played or not. Words that are not valid count in the score, too: it is what the player sees.
    LexaroTurnData(int index, Ref<LexaroPlayerData> player, const TilePlacement& placement,
        const BoardLayout& layout, GameLocale locale);
    // What the game's record says. A complete turn is given its index there, too.
    LexaroTurnData(int index, Ref<LexaroPlayerData> player, const Ref<ActionBase>& action, GameLocale locale);

    Ref<LexaroPlayerData> PlayerData;
    ::Lexaro::PlayWordStatus PlayWordStatus{};  // PLAYED once it is in the record
    bool WasTried = false;  // with Play: what is wrong is told only then
    TypedFault Typed;
    ::Lexaro::TurnType TurnType{};
    ::Lexaro::BoostType BoostType{};
    int TurnScore = 0;
    int TilesSwapped = 0;
    int TilesPlayed = 0;
    std::vector<int> LaidSquares;  // of the tiles that are new on the board
    CELEBRATION_STATES CelebrationState{};
    bool Bingo = false;
    bool CloseGame = false;  // of the last turn: the game was won by little
    Text ActionId;
    bool TimedModeSyncFailed = false;
    int DailyPointsEarned = 0;
    WordList Words;
    int TurnIndex = -1;  // counts the player's own complete turns
    bool DidThisTurnAnimate = false;

    ::Lexaro::CurrentPlayer CurrentPlayer() const;
    bool HasErrorStatus() const;
    bool IsCompleteTurn() const;

    void HydrateDailyPointsEarned(const Ref<DailyPointsEarnedAction>& action);
    void HydrateBoostData(const BoostUsageAction& boost, GameLocale locale);
    void HydrateVadiRiveerSelect(const Ref<ActionBase>& selection, GameLocale locale);

    WordList CalculateWords(WordRequestType type) const;
    Ref<LexaroWordData> CalculateMainWord(WordRequestType type) const;  // the one that scores most, or null
    // the one with most of the new tiles: it is what was meant
    Ref<LexaroWordData> CalculateLaidWord(WordRequestType type) const;
    // of more letters than that, or null
    Ref<LexaroWordData> CalculateLongestWord(int longestWordQualifier) const;
    int CalculateWordLength() const;  // of the longest; at least 1
    std::vector<int> CalculateTileIndicies(WordRequestType type) const;  // of each tile once
    // sorted, as often as a word has them
    std::vector<int> CalculateTileIndiciesForSmartCamera() const;
    // the tile's place in its word, from 1; or 0
    int CalculateWordIndex(int boardIndex) const;
    Ref<LexaroTileData> GetTileData(int boardIndex) const;  // or null
    std::vector<std::vector<Ref<StatWordLetter>>> CalculateStatWordLetters(const Culture& culture) const;

    float CalculateTimeDelay() const;  // seconds that the board takes to show it
    static CELEBRATION_STATES GetCelebrationState(int amount);

private:
    void ReadCompleteTurn(const Ref<ActionBase>& action, GameLocale locale);
    void CalculateTileScores();
    Ref<LexaroWordData> LastWordWith(int boardIndex) const;
};

}
