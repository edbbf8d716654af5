// The turns of a game, with their words and tiles, as the board, the header, the history and the summary
// show them.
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
    // `squareFlags` are those of the square if its modifier counts for this tile, or 0 if the tile was
    // already there.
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
    // For tiles that a boost shows. They needn't form a word.
    explicit LexaroWordData(const std::vector<Ref<Tile>>& tiles);

    ::Lexaro::PlayWordStatus PlayWordStatus{};
    bool IsBingo = false;
    int Score = 0;
    Text Word = "";  // one character for each letter
    ::Lexaro::WordDirection WordDirection{};
    std::vector<Ref<LexaroTileData>> Tiles;  // in reading order

    std::array<int, 2> FirstAndLastTileIndicies() const {
        return {Tiles.front()->BoardIndex(), Tiles.back()->BoardIndex()};
    }
    bool ContainsTile(int boardIndex) const { return FindTile(boardIndex) != nullptr; }
    Ref<LexaroTileData> FindTile(int boardIndex) const;

private:
    void CalculateDirection();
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
    ERROR_MISSING_LETTER = 16,  // the player has typed a letter without having a tile for it
    ERROR_NO_ROOM = 17,  // there is no place for a typed letter
    ERROR_FITS_NOWHERE = 18,  // there is no valid place for the typed word
};
ENUM_NAMES(ErrorTurnInfoState, HIDDEN, CURRENT_TURN_INVALID_SINGULAR, CURRENT_TURN_INVALID_PLURAL,
    ERROR_NOT_TOUCHING_TILES, ERROR_FIRST_WORD_TOUCH_STAR, ERROR_STRAIGHT_LINE, ERROR_TWO_LETTER_MIN,
    ERROR_NOT_YOUR_TURN, ERROR_NO_VALID_MOVES, ERROR_MISSING_LETTER, ERROR_NO_ROOM, ERROR_FITS_NOWHERE)

// What is wrong with a word that the player has typed.
struct TypedFault {
    ErrorTurnInfoState Reason{};  // HIDDEN: nothing is wrong
    Text Subject;  // the letter or the word in question
    // More letters may put it right, so the player isn't told before trying to play the word.
    bool CanBecomeValid = false;
    // Only this letter is missing, and the tiles that are laid can be played without it.
    bool CanPlayRest = false;

    explicit operator bool() const { return Reason != ErrorTurnInfoState::HIDDEN; }
};

struct LexaroTurnData : Object {
    using WordList = std::vector<Ref<LexaroWordData>>;

    // An attempt that was refused.
    LexaroTurnData(Ref<LexaroPlayerData> player, ::Lexaro::PlayWordStatus status);
    LexaroTurnData(int index, Ref<LexaroPlayerData> player, ::Lexaro::TurnType type);
    // Tiles as they lie on the board, whether they are played or not. TurnScore includes words that aren't
    // valid, as the player sees this score while laying tiles.
    LexaroTurnData(int index, Ref<LexaroPlayerData> player, const TilePlacement& placement,
        const BoardLayout& layout, GameLocale locale);
    // A turn from the game's record. If the action completes a turn, its TurnNumber is set to `index`.
    LexaroTurnData(int index, Ref<LexaroPlayerData> player, const Ref<ActionBase>& action, GameLocale locale);

    Ref<LexaroPlayerData> PlayerData;
    ::Lexaro::PlayWordStatus PlayWordStatus{};  // PLAYED if the turn is in the record
    bool WasSubmitted = false;  // the player has pressed Play, and is told what is wrong
    TypedFault TypingFault;
    ::Lexaro::TurnType TurnType{};
    ::Lexaro::BoostType BoostType{};
    int TurnScore = 0;
    int TilesSwapped = 0;
    int TilesPlayed = 0;
    std::vector<int> LaidSquares;  // squares of the new tiles
    CELEBRATION_STATES CelebrationState{};
    bool Bingo = false;
    bool CloseGame = false;  // the game is over, and was won by few points
    Text ActionId;
    bool TimedModeSyncFailed = false;
    int DailyPointsEarned = 0;
    WordList Words;
    int TurnIndex = -1;  // counts the player's own turns; -1 for others
    // The board has laid the tiles without showing the turn. The time for showing it is then added to the
    // next turn.
    bool DidThisTurnAnimate = false;

    ::Lexaro::CurrentPlayer CurrentPlayer() const;
    bool HasErrorStatus() const;
    bool IsCompleteTurn() const;

    void HydrateDailyPointsEarned(const Ref<DailyPointsEarnedAction>& action);
    void HydrateBoostData(const BoostUsageAction& boost, GameLocale locale);
    void HydrateVadiRiveerSelect(const Ref<ActionBase>& selection, GameLocale locale);

    WordList CalculateWords(WordRequestType type) const;
    // The word with the highest score, or null.
    Ref<LexaroWordData> CalculateMainWord(WordRequestType type) const;
    // The word that the player meant to lay: the one with the most new tiles. Null without words.
    Ref<LexaroWordData> CalculateLaidWord(WordRequestType type) const;
    // Null if no word has more letters than `longestWordQualifier`.
    Ref<LexaroWordData> CalculateLongestWord(int longestWordQualifier) const;
    int CalculateWordLength() const;  // of the longest word, at least 1
    std::vector<int> CalculateTileIndicies(WordRequestType type) const;  // each square once
    // Sorted. A square is listed once for each word that contains it.
    std::vector<int> CalculateTileIndiciesForSmartCamera() const;
    // The position of the tile in its word, counted from 1. 0 if no word contains it.
    int CalculateWordIndex(int boardIndex) const;
    Ref<LexaroTileData> GetTileData(int boardIndex) const;  // or null
    std::vector<std::vector<Ref<StatWordLetter>>> CalculateStatWordLetters(const Culture& culture) const;

    float CalculateTimeDelay() const;  // seconds that the board needs to show the turn
    static CELEBRATION_STATES GetCelebrationState(int score);

private:
    void ReadCompleteTurn(const Ref<ActionBase>& action, GameLocale locale);
    void CalculateTileScores();
    Ref<LexaroWordData> LastWordWith(int boardIndex) const;
};

}
