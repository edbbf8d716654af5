/*
 * Turns a snapshot of the game into the values that the header displays: scores, the line about
 * the turn, turn pips and limits. Init stores the snapshot without raising a change, and later
 * setters put in a turn or a count of possible words. Both kinds of input go through
 * CalculateTurnInfo, which clears the old description and then picks one branch: no turn, a played
 * turn, or a preview of laid or typed tiles. Scores are worked out on demand from Game,
 * AreRacksCounted and UncountedBonus, so code that changes those fields has to raise the change
 * itself.
 */
#include "match/hud/header_model.h"

#include "base/strings.h"
#include "framework/assets/api/localizable_string.h"
#include "match/hud/letter_count.h"
#include "match/core/api/game_modes.h"
#include "match/core/player_data.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/player_model.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

namespace {

Text Bold(std::string_view text) {
    return Concat("<b>", text, "</b>");
}

// With five pips, three turns remaining and the player on turn, pips 0 and 1 are ON, pip 2 is
// IN_PROGRESS, and pips 3 and 4 are OFF. With none remaining, no pip has index -1, so the whole
// row is OFF.
void ShowTurnsLeft(const LexaroHeaderModel::Pips& pips, int remaining, bool isOnTurn, bool isOvertime) {
    using enum DuelsHeaderTurnPipState;
    for (auto& pip : pips) {
        auto state = pip->Index >= remaining ? OFF : ON;
        if (isOnTurn && pip->Index == remaining - 1) state = IN_PROGRESS;
        pip->ChangeState(state, isOnTurn, isOvertime);
    }
}

// Indices start at 0 because ShowTurnsLeft compares them with the number of turns remaining. A
// count of zero or less gives an empty row.
LexaroHeaderModel::Pips MakePips(int count) {
    LexaroHeaderModel::Pips pips;
    for (int i = 0; i < count; ++i) pips.push_back(Make<DuelsHeaderTurnPipModel>(i));
    return pips;
}

// Whether the laid tiles are wrong as they lie, but may become right with more of them.
bool IsAboutLaidTiles(ErrorTurnInfoState error) {
    switch (error) {
        using enum ErrorTurnInfoState;
        case CURRENT_TURN_INVALID_SINGULAR:
        case CURRENT_TURN_INVALID_PLURAL:
        case ERROR_NOT_TOUCHING_TILES:
        case ERROR_FIRST_WORD_TOUCH_STAR:
        case ERROR_STRAIGHT_LINE:
        case ERROR_TWO_LETTER_MIN: return true;
        // Errors that aren't listed can't be cured by laying more tiles, so DescribeError shows
        // them at once.
        default: return false;
    }
}

}

void DuelsHeaderTurnPipModel::ChangeState(
    DuelsHeaderTurnPipState newState, bool isPlayerTurn, bool isOvertime) {
    State = newState;
    // Holds only for pips that are ON. The IN_PROGRESS pip gets false here even on the player's
    // own turn, so a view has to look at State to tell it apart.
    IsPlayerTurn = isPlayerTurn && newState == DuelsHeaderTurnPipState::ON;
    IsOvertime = isOvertime;
    // Each pip reports its own change, since the view model leaves its list alone while the pips
    // in it are the same.
    RaiseChange();
}

void LexaroHeaderModel::Init(Match match) {
    // Has to come first: Opponent() and the rest of this method read Game, not the parameter.
    Game = std::move(match);
    bool hasChest = LexaroRulesTypeExtensions::ShouldShowDailyPointChest(Game.LexaroRulesType) &&
        !Game.ShowLogo && !Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
    // True means that the chest is left out, either because this kind of match has none or because
    // the opponent is a visible bot. The view model copies the flag to _isVisibleBot and shows the
    // chest only while it is false.
    ShowDailyPointChest = !hasChest || (Opponent() && Opponent()->IsVisibleBot);
    // While opponents' turns still wait to be shown, the header starts on the opponent's side,
    // even if the game already says that it is the player's turn.
    bool isOwnTurn = Game.CurrentPlayer == CurrentPlayer::SELF && Game.PendingTurns.empty();
    StartBoostState = isOwnTurn ? BarState::IDLE : BarState::HIDDEN;
    StartOpponentState = isOwnTurn ? BarState::HIDDEN : BarState::IDLE;
    CalculateTurnInfo();
}

void LexaroHeaderModel::InitExtraData(Ref<HeaderExtraDataModel> model) {
    ExtraDataModel = std::move(model);
    RaiseChange();
}

// ---- Who plays ----

Ref<LexaroPlayerModel> LexaroHeaderModel::Self() const {
    return Game.SelfData ? Game.SelfData->LexaroPlayerModel : nullptr;
}
Ref<LexaroPlayerModel> LexaroHeaderModel::Opponent() const {
    return Game.OpponentData ? Game.OpponentData->LexaroPlayerModel : nullptr;
}

LexaroTurnStatus LexaroHeaderModel::CalculateTurnStatus() const {
    return Game.CurrentPlayer == CurrentPlayer::SELF ? LexaroTurnStatus::SELF : LexaroTurnStatus::OPPONENT;
}

// During the game, and again once the racks are counted, this is the plain score. In between it
// needs both state records of the player to be set. A recorded score of 250 with an offset of -8,
// for example, gives 258.
int LexaroHeaderModel::ScoreOf(const LexaroPlayerData& player) const {
    if (!Game.IsOver || AreRacksCounted) return player.Score;
    // Leaves out the tiles on the racks until the result is shown. The last word changes the score and the
    // offset at once, so both come from the record.
    return player.LexaroPlayerStateBase->Score - player.LexaroPlayerStateDataParcel->RackTilesOffset;
}

Text LexaroHeaderModel::CalculateSelfScore() const {
    // LocalRackUp in the view model parses this text back into a number, so the score is written
    // without the N0 format that the opponent's score gets.
    return Game.SelfData ? Concat(ScoreOf(*Game.SelfData) - UncountedBonus) : "";
}

// Takes back the points of turns that the board hasn't shown yet. A score of 120 with two pending
// turns of 14 and 20 points shows as 86. Turns are matched by user id, so with several opponents
// each loses only the points of their own turns.
Text LexaroHeaderModel::CalculateOpponentScore(const Ref<LexaroPlayerData>& opponent) const {
    if (!opponent) return "";
    int score = ScoreOf(*opponent);
    for (auto& turn : Game.PendingTurns) {
        if (turn->PlayerData && turn->PlayerData->UserId == opponent->UserId) score -= turn->TurnScore;
    }
    return Format("{0:N0}", score);
}

// ---- The line about the turn ----

void LexaroHeaderModel::SetLexaroTurnData(Ref<LexaroTurnData> turn) {
    _turn = std::move(turn);
    // Without a turn or a current challenge, both daily numbers keep their earlier values.
    if (auto challenge = _turn ? Service<IDailyPointChestService>()->CurrentChallenge() : nullptr) {
        DailyPointsEarned = _turn->DailyPointsEarned;
        // The total that the chest should reach with this turn: a progress of 40 and 12 points
        // earned give 52.
        DailyPointsExpected = challenge->Progress + DailyPointsEarned;
    }
    CalculateTurnInfo();
    RaiseChange();
}

void LexaroHeaderModel::SetPossibleWordCount(int count) {
    // Only a count of exactly 0 changes the text, in DescribePreview. A negative count means that
    // the answer isn't known yet and must not be reported as a lack of moves.
    _possibleWordCount = count;
    CalculateTurnInfo();
    RaiseChange();
}

void LexaroHeaderModel::SetErrorOnToast(bool isShown) {
    const bool wasShown = std::exchange(_isErrorOnToast, isShown);
    // Raises a change only when the value differs, so repeated calls with the same value don't
    // refresh the views.
    if (wasShown != isShown) RaiseChange();
}

bool LexaroHeaderModel::CanPlayRest() const {
    return _turn && _turn->TypingFault.CanPlayRest;
}

void LexaroHeaderModel::CalculateTurnInfo() {
    // The branches below set only the fields they need, so everything is reset first. Otherwise an
    // old error or argument would stay beside the new state.
    TurnInfoState = TurnInfoState::HIDDEN;
    ErrorTurnInfoState = ErrorTurnInfoState::HIDDEN;
    VisibleTurnInfoState = VisibleTurnInfoState::DEFAULT;
    TurnInfoArgs.clear();
    ErrorTurnInfoArg = ErrorTurnInfoArgs = nullptr;

    // Modes that change boards get their own text before the question of whose turn it is comes
    // up.
    if (!_turn && GameModeExtensions::ChangesBoards(Game.GameMode)) {
        TurnInfoState = TurnInfoState::NEW_BOARD;
    } else if (!_turn) {
        TurnInfoState = Game.CurrentPlayer == CurrentPlayer::OPPONENT ? TurnInfoState::OPPONENTS_TURN
                                                                      : TurnInfoState::YOUR_TURN;
    } else if (_turn->PlayWordStatus == PlayWordStatus::PLAYED) {
        DescribePlayedTurn();
    } else {
        DescribePreview();
    }
}

void LexaroHeaderModel::DescribePreview() {
    using Error = ::Lexaro::ErrorTurnInfoState;
    const auto& typed = _turn->TypingFault;
    // Faults about one letter say more than "no valid moves", so they take precedence over that
    // message below.
    const bool isAboutLetter =
        typed.Reason == Error::ERROR_MISSING_LETTER || typed.Reason == Error::ERROR_NO_ROOM;
    if (_possibleWordCount == 0 && Game.CurrentPlayer == CurrentPlayer::SELF && !isAboutLetter) {
        return DescribeError(Error::ERROR_NO_VALID_MOVES);
    }
    if (typed) {
        // Describes the typed word, not the words that its tiles form with their neighbours.
        ErrorTurnInfoArg = ErrorTurnInfoArgs = Bold(typed.Subject.View());
        // A typed word is shown as an error once it is submitted or can no longer become valid.
        // Until then it gets a mild state, and ErrorTurnInfoState stays HIDDEN.
        if (!typed.CanBecomeValid || _turn->WasSubmitted) return DescribeError(typed.Reason);
        TurnInfoState =
            typed.Reason == Error::ERROR_FITS_NOWHERE ? TurnInfoState::NO_ROOM : TurnInfoState::TYPED;
        TurnInfoArgs = {ErrorTurnInfoArg};
        return;
    }
    switch (_turn->PlayWordStatus) {
        using enum PlayWordStatus;
        case VALID:
            // Only a score of exactly 1 takes the singular text, so 0 points read as plural.
            TurnInfoState = _turn->TurnScore == 1 ? TurnInfoState::CURRENT_TURN_VALID_SINGULAR
                                                  : TurnInfoState::CURRENT_TURN_VALID_PLURAL;
            TurnInfoArgs = {StringFormattedWord(WordRequestType::ALL), Concat(_turn->TurnScore)};
            return;
        case ERROR_INVALID_WORD_FORMED:
            // Both arguments must be set before DescribeError runs, because it may copy
            // ErrorTurnInfoArg into TurnInfoArgs.
            ErrorTurnInfoArg = StringFormattedWord(WordRequestType::ERROR);
            ErrorTurnInfoArgs = StringFormattedWords(WordRequestType::ERROR);
            // The number of refused words decides here, not the score: one wrong word is singular,
            // two or more are plural.
            return DescribeError(_turn->CalculateWords(WordRequestType::ERROR).size() == 1
                    ? Error::CURRENT_TURN_INVALID_SINGULAR
                    : Error::CURRENT_TURN_INVALID_PLURAL);
        case ERROR_NON_LINEAR:
        case ERROR_GAPS_IN_PLACEMENT: return DescribeError(Error::ERROR_STRAIGHT_LINE);
        case ERROR_SINGLE_LETTER: return DescribeError(Error::ERROR_TWO_LETTER_MIN);
        case ERROR_INVALID_START_POSITION: return DescribeError(Error::ERROR_FIRST_WORD_TOUCH_STAR);
        case ERROR_NOT_BUILT_FROM_EXISTING_LETTERS: return DescribeError(Error::ERROR_NOT_TOUCHING_TILES);
        case ERROR_NOT_YOUR_TURN: return DescribeError(Error::ERROR_NOT_YOUR_TURN);
        // Leaves the line HIDDEN, as CalculateTurnInfo has reset it.
        default: return;
    }
}

void LexaroHeaderModel::DescribeError(::Lexaro::ErrorTurnInfoState error) {
    // Recorded even when the line below stays mild, so the reason is available before the player
    // submits. VisibleTurnInfoState alone tells whether to present it as an error.
    ErrorTurnInfoState = error;
    if (!IsAboutLaidTiles(error) || _turn->WasSubmitted) {
        VisibleTurnInfoState = VisibleTurnInfoState::ERROR;
        return;
    }
    // The player is still laying tiles, so this isn't an error yet.
    const bool isWrongWord =
        _turn->PlayWordStatus == PlayWordStatus::ERROR_INVALID_WORD_FORMED && _turn->LaidSquares.size() > 1;
    // A single laid tile is hardly a word yet, so even if it forms a wrong one, the player still
    // gets the usual prompt.
    if (isWrongWord) {
        TurnInfoState = TurnInfoState::NO_WORD;
        TurnInfoArgs = {ErrorTurnInfoArg};
    } else {
        TurnInfoState = HasWordsToBuildOn() ? TurnInfoState::BUILD_ON : TurnInfoState::YOUR_TURN;
    }
}

// Judges by the scores instead of looking at the board: if someone has points, a word must have
// been played. Players is empty in a match of two, so the two sides are checked separately.
bool LexaroHeaderModel::HasWordsToBuildOn() const {
    auto hasPoints = [](const Ref<LexaroPlayerData>& player) { return player && player->Score > 0; };
    return GameModeExtensions::ChangesBoards(Game.GameMode) || hasPoints(Game.SelfData) ||
        hasPoints(Game.OpponentData) || std::ranges::any_of(Players, hasPoints);
}

void LexaroHeaderModel::DescribePlayedTurn() {
    using enum ::Lexaro::TurnInfoState;
    // Without a player there is nobody to name, and the line stays HIDDEN.
    if (!_turn->PlayerData) return;
    auto player = _turn->PlayerData->LexaroPlayerModel;
    Text name = player ? player->DisplayNameOrYou() : Text("");
    // Picks the wording by who played. The arguments fill the text by position, so their order
    // must match the one listed at the enumerators: name, then word or tiles, then score.
    auto describe = [&](::Lexaro::TurnInfoState ofSelf, ::Lexaro::TurnInfoState ofOpponent,
                        std::vector<Text> arguments) {
        TurnInfoState = _turn->PlayerData->IsSelf ? ofSelf : ofOpponent;
        TurnInfoArgs = std::move(arguments);
    };
    switch (_turn->TurnType) {
        case TurnType::PLAY: {
            std::vector<Text> arguments{
                name, StringFormattedWord(WordRequestType::ALL), Concat(_turn->TurnScore)};
            if (_turn->TurnScore == 1) {
                return describe(
                    PREVIOUS_TURN_PLAY_SINGULAR_SELF, PREVIOUS_TURN_PLAY_SINGULAR_OPPONENT, arguments);
            }
            return describe(PREVIOUS_TURN_PLAY_PLURAL_SELF, PREVIOUS_TURN_PLAY_PLURAL_OPPONENT, arguments);
        }
        case TurnType::SWAP: {
            std::vector<Text> arguments{name, Concat(_turn->TilesSwapped)};
            if (_turn->TilesSwapped == 1) {
                return describe(
                    PREVIOUS_TURN_SWAP_SINGULAR_SELF, PREVIOUS_TURN_SWAP_SINGULAR_OPPONENT, arguments);
            }
            return describe(PREVIOUS_TURN_SWAP_PLURAL_SELF, PREVIOUS_TURN_SWAP_PLURAL_OPPONENT, arguments);
        }
        case TurnType::PASS: return describe(PREVIOUS_TURN_PASS_SELF, PREVIOUS_TURN_PASS_OPPONENT, {name});
        case TurnType::AUTOPASS:
            return describe(PREVIOUS_TURN_OUT_OF_TIME_SELF, PREVIOUS_TURN_OUT_OF_TIME_OPPONENT, {name});
        default: return;
    }
}

// Some letters of two characters are a single tile, such as the Spanish RR. If the player has laid its
// characters as two tiles, this explains why the word was refused.
static Text SplitLetterHint(GameLocale locale, std::string_view word) {
    // Returns a hint for the first mapped letter found in the word. It needs the word as spelled
    // by its tiles, before ReadableWord is applied. The hint starts with a space, since it is
    // appended directly to the bold word.
    for (auto& [letter, character] : CharacterMappings::CharacterConversion(locale)) {
        if (word.find(letter) != word.npos) {
            return Concat(' ', Format("REFUSED_SPLIT_LETTER"_text.Localize(), ReadableWord(locale, letter)));
        }
    }
    return "";
}

// Gives the single main word of the given kind, or empty text if there is no turn or no such word.
// The hint about split letters follows outside the bold tags, and only for refused words.
Text LexaroHeaderModel::StringFormattedWord(WordRequestType type) const {
    auto word = _turn ? _turn->CalculateLaidWord(type) : nullptr;
    if (!word) return "";
    return Concat(Bold(ReadableWord(Game.GameLocale, word->Word)),
        type == WordRequestType::ERROR ? SplitLetterHint(Game.GameLocale, word->Word) : "");
}

Text LexaroHeaderModel::StringFormattedWords(WordRequestType type) const {
    if (!_turn) return "";
    std::vector<Text> words;
    Text splitLetter = "";
    for (auto& word : _turn->CalculateWords(type)) {
        words.push_back(ReadableWord(Game.GameLocale, word->Word));
        // One hint is enough for the whole list, so the search stops at the first word that yields
        // one.
        if (type == WordRequestType::ERROR && splitLetter.Empty()) {
            splitLetter = SplitLetterHint(Game.GameLocale, word->Word);
        }
    }
    return Concat(Bold(Join(words, ", ")), splitLetter);
}

// ---- Limits ----

void LexaroHeaderModel::InitTurnData(int selfTurnsRemaining, int selfMaxTurns, int opponentTurnsRemaining,
    int opponentMaxTurns, bool isOvertime) {
    // The rows must exist before HydrateTurnData, which only changes the state of pips already
    // there. Later refreshes can call that method alone, as long as the maximum number of turns
    // stays the same.
    SelfTurnPips = MakePips(selfMaxTurns);
    OpponentTurnPips = MakePips(opponentMaxTurns);
    HydrateTurnData(selfTurnsRemaining, opponentTurnsRemaining, Game.CurrentPlayer, isOvertime);
    RaiseChange();
}

// The pips report their own changes, but the header doesn't raise one here. The new TurnCount and
// IsOvertime reach the screen with the next change that the header raises.
void LexaroHeaderModel::HydrateTurnData(
    int selfTurnsRemaining, int opponentTurnsRemaining, CurrentPlayer current, bool isOvertime) {
    TurnCount = selfTurnsRemaining;
    IsOvertime = isOvertime;
    ShowTurnsLeft(SelfTurnPips, selfTurnsRemaining, current == CurrentPlayer::SELF, isOvertime);
    ShowTurnsLeft(OpponentTurnPips, opponentTurnsRemaining, current == CurrentPlayer::OPPONENT, isOvertime);
}

// Raises no change either. The clock reads EndTurnTime once when it starts, so a new end time
// takes effect only when the clock is started again.
void LexaroHeaderModel::HydrateTimeData(double timeLimit, DateTime endTurnTime) {
    TimeLimit = timeLimit;
    EndTurnTime = endTurnTime;
}

Text LexaroHeaderModel::CalculateTimeString(int seconds) const {
    // If the device's clock puts the end further away than the limit, the limit is shown instead.
    seconds = std::min(seconds, int(TimeLimit));
    if (Game.LexaroRulesType != LexaroRulesType::ONE_PLAYER_TIMED) return Concat(seconds);
    // 125 seconds become "02:05".
    return FormatInvariant("{0:00}:{1:00}", seconds / 60, seconds % 60);
}

}
