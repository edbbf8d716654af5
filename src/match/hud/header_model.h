// What the header of a match shows: who plays, the scores, whose turn it is, and one line of text about the
// last turn or about the tiles that the player has laid.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/view_model.h"
#include "match/board/api/board_events.h"
#include "match/core/api/enums/turns.h"
#include "match/core/api/rules_types.h"
#include "match/core/turn_data.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Harbix {
class TimerModel;
}

namespace Lexaro {

class BlitzGameModel;
struct LexaroPlayerData;
struct LexaroPlayerModel;
struct TargetScoreMeterModel;

enum class LexaroTurnStatus : int32_t { UNKNOWN = 0, SELF = 1, OPPONENT = 2 };
ENUM_NAMES(LexaroTurnStatus, UNKNOWN, SELF, OPPONENT)

// What the line about the turn says. Comments such as "word, score" list the arguments of its text.
enum class TurnInfoState : int32_t {
    HIDDEN = 0,
    PREVIOUS_TURN_PLAY_SINGULAR_SELF = 1,  // name, word, score
    PREVIOUS_TURN_PLAY_PLURAL_SELF = 2,
    PREVIOUS_TURN_SWAP_SINGULAR_SELF = 3,  // name, tiles
    PREVIOUS_TURN_SWAP_PLURAL_SELF = 4,
    PREVIOUS_TURN_PASS_SELF = 5,  // name
    CURRENT_TURN_VALID_SINGULAR = 6,  // word, score
    CURRENT_TURN_VALID_PLURAL = 7,
    PREVIOUS_TURN_OUT_OF_TIME_SELF = 14,
    YOUR_TURN = 15,
    OPPONENTS_TURN = 16,
    PREVIOUS_TURN_PLAY_SINGULAR_OPPONENT = 17,
    PREVIOUS_TURN_PLAY_PLURAL_OPPONENT = 18,
    PREVIOUS_TURN_OUT_OF_TIME_OPPONENT = 19,
    PREVIOUS_TURN_PASS_OPPONENT = 20,
    PREVIOUS_TURN_SWAP_SINGULAR_OPPONENT = 21,
    PREVIOUS_TURN_SWAP_PLURAL_OPPONENT = 22,
    NEW_BOARD = 23,  // the player's turn on a new board of the gauntlet, which has some words already
    BUILD_ON = 24,   // the player's turn, when words lie on the board
    NO_WORD = 25,    // word: the tiles laid so far form a wrong one
    NO_ROOM = 26,    // word: it was typed, but has no valid place
    TYPED = 27,      // letters: the typed beginning of a word
};
ENUM_NAMES(TurnInfoState, HIDDEN, PREVIOUS_TURN_PLAY_SINGULAR_SELF, PREVIOUS_TURN_PLAY_PLURAL_SELF,
    PREVIOUS_TURN_SWAP_SINGULAR_SELF, PREVIOUS_TURN_SWAP_PLURAL_SELF, PREVIOUS_TURN_PASS_SELF,
    CURRENT_TURN_VALID_SINGULAR, CURRENT_TURN_VALID_PLURAL, PREVIOUS_TURN_OUT_OF_TIME_SELF, YOUR_TURN,
    OPPONENTS_TURN, PREVIOUS_TURN_PLAY_SINGULAR_OPPONENT, PREVIOUS_TURN_PLAY_PLURAL_OPPONENT,
    PREVIOUS_TURN_OUT_OF_TIME_OPPONENT, PREVIOUS_TURN_PASS_OPPONENT, PREVIOUS_TURN_SWAP_SINGULAR_OPPONENT,
    PREVIOUS_TURN_SWAP_PLURAL_OPPONENT, NEW_BOARD, BUILD_ON, NO_WORD, NO_ROOM, TYPED)

enum class VisibleTurnInfoState : int32_t { DEFAULT = 0, ERROR = 1 };
ENUM_NAMES(VisibleTurnInfoState, DEFAULT, ERROR)

// ---- One dot for each turn, in a match with a turn limit ----

enum class DuelsHeaderTurnPipState : int32_t { ON = 0, OFF = 1, IN_PROGRESS = 2 };
ENUM_NAMES(DuelsHeaderTurnPipState, ON, OFF, IN_PROGRESS)

struct DuelsHeaderTurnPipModel : ModelBase {
    explicit DuelsHeaderTurnPipModel(int index) : Index(index) {}

    const int Index;
    DuelsHeaderTurnPipState State{};
    bool IsPlayerTurn = false;
    bool IsOvertime = false;

    void ChangeState(DuelsHeaderTurnPipState newState, bool isPlayerTurn, bool isOvertime);
    bool Equals(const DuelsHeaderTurnPipModel& other) const { return Index == other.Index; }
    int CompareTo(const DuelsHeaderTurnPipModel& other) const { return Index - other.Index; }
};

// What a mode adds to the header.
class HeaderExtraDataModel : public ModelBase {};
class HeaderExtraDataController : public IController {
public:
    virtual Ref<::Harbix::ModelControllerPair<HeaderExtraDataModel, HeaderExtraDataController>>
    ModelControllerPair() = 0;
    virtual void Init() = 0;  // called when the header shows the pair
};

class LexaroHeaderModel : public ModelBase {
public:
    using Pips = std::vector<Ref<DuelsHeaderTurnPipModel>>;

    // The game, as of the last refresh.
    struct Match {
        Ref<LexaroPlayerData> SelfData, OpponentData;
        ::Lexaro::CurrentPlayer CurrentPlayer{};
        int CurrentPlayerId = 0;
        ::Lexaro::GameLocale GameLocale = ::Lexaro::GameLocale::English_US;
        ::Lexaro::LexaroRulesType LexaroRulesType{};
        ::Lexaro::GameMode GameMode{};
        bool ShowLogo = false;  // in place of the boosters, in a match without any
        // The opponents' turns that the board hasn't shown yet. Their points aren't shown yet either.
        std::vector<Ref<LexaroTurnData>> PendingTurns;
        bool IsOver = false;
        Text AIDifficultyText;  // text key for the strength of a computer opponent
        Text ChatRoomId;
    };

    explicit LexaroHeaderModel(bool extensionVisible) : ExtensionVisible(extensionVisible) {}
    void Init(Match match);  // without telling the views

    // ---- Who plays ----

    Match Game;
    bool AreRacksCounted = false;  // whether the scores include the tiles left on the racks at the end
    int UncountedBonus = 0;  // points for a win that aren't shown yet
    std::vector<Ref<LexaroPlayerData>> Players;  // empty in a match of two
    Ref<LexaroPlayerModel> Self() const;  // both null until they are known
    Ref<LexaroPlayerModel> Opponent() const;

    LexaroTurnStatus CalculateTurnStatus() const;
    Text CalculateSelfScore() const;
    Text CalculateOpponentScore(const Ref<LexaroPlayerData>& opponent) const;

    // ---- The line about the turn ----

    ::Lexaro::TurnInfoState TurnInfoState{};
    std::vector<Text> TurnInfoArgs;
    ::Lexaro::ErrorTurnInfoState ErrorTurnInfoState{};
    // The main word that was refused, and all words that were. Both are the letter if one can't be laid.
    Text ErrorTurnInfoArg, ErrorTurnInfoArgs;
    bool CanPlayRest() const;  // whether the other letters can be played without the missing one
    ::Lexaro::VisibleTurnInfoState VisibleTurnInfoState{};
    void SetErrorOnToast(bool isShown);  // while the toast shows the error, the header doesn't
    bool IsErrorOnToast() const { return _isErrorOnToast; }
    int DailyPointsEarned = 0, DailyPointsExpected = 0;

    void SetLexaroTurnData(Ref<LexaroTurnData> turn);  // the last turn, or the tiles as they lie; may be null
    void SetPossibleWordCount(int count);  // below 0 while the words are still being counted
    Text StringFormattedWord(WordRequestType type) const;
    Text StringFormattedWords(WordRequestType type) const;

    // ---- Limits ----

    int TurnCount = 0;  // how many the player has left
    bool IsOvertime = false;
    Pips SelfTurnPips, OpponentTurnPips;
    void InitTurnData(int selfTurnsRemaining, int selfMaxTurns, int opponentTurnsRemaining,
        int opponentMaxTurns, bool isOvertime);
    void HydrateTurnData(
        int selfTurnsRemaining, int opponentTurnsRemaining, CurrentPlayer current, bool isOvertime);

    double TimeLimit = 0;  // seconds
    std::optional<DateTime> EndTurnTime;  // by the device's clock
    void HydrateTimeData(double timeLimit, DateTime endTurnTime);
    Text CalculateTimeString(int seconds) const;

    // ---- Other parts of the header ----

    bool ExtensionVisible;  // whether there is room for the tall header
    // There is no chest for daily points, for example against a computer player.
    bool ShowDailyPointChest = false;
    BarState StartBoostState{}, StartOpponentState{};
    bool IsDifficultyHard = false;
    int CurrentLevel = 0;
    Ref<::Harbix::TimerModel> TimerModel;
    Ref<BlitzGameModel> BlitzClocks;
    Ref<TargetScoreMeterModel> TargetScoreMeter;  // null in a game without a target
    Ref<HeaderExtraDataModel> ExtraDataModel;
    void InitExtraData(Ref<HeaderExtraDataModel> model);

private:
    int ScoreOf(const LexaroPlayerData& player) const;
    void CalculateTurnInfo();
    void DescribePreview();
    void DescribePlayedTurn();
    void DescribeError(::Lexaro::ErrorTurnInfoState error);
    bool HasWordsToBuildOn() const;  // whether there are words on the board to build on

    Ref<LexaroTurnData> _turn;
    int _possibleWordCount = -1;
    bool _isErrorOnToast = false;
};

}
