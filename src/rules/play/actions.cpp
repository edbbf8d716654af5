// Functions of the action records: the type of each kind of action, its name, its score and its text in logs.
#include "base/strings.h"
#include "metagame/api/records/metagame_state.h"
#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/puzzle_boost_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

namespace {

// Classifies action records by their runtime class. ActionType(), TurnType(), BoostType() and
// GetActionType() each keep a static table keyed by the address of a class's RecordType, and
// KindOf() walks from the record's class up through its bases until a row matches. A subclass
// without a row of its own thus takes the answer of its nearest listed base.
// SwapTilesBaseBoostAction refines two of these answers with its own flags, and ToString()
// combines types, scores and fields into text for logs.
template <class K>
using Kinds = std::unordered_map<const RecordType*, K>;

// Looks up the record's class in the table, or else its nearest base class that the table has.
template <class K>
K KindOf(const Record& record, const Kinds<K>& kinds, K otherwise) {
    // The walk starts at the record's own class, so a row for a subclass wins over a row for its
    // base, whatever the order of the rows. The loop ends once Base() gives null.
    for (auto* type = &record.recordType(); type; type = type->Base()) {
        if (auto found = kinds.find(type); found != kinds.end()) return found->second;
    }
    return otherwise;
}

}

ActionType ActionBase::ActionType() const {
    using enum ::Lexaro::ActionType;
    // The method's name hides the enum inside the class, hence the full ::Lexaro::ActionType.
    // SkipBoostVariablePriceAction and VadiRiveerSelectAction are registered directly under
    // ActionBase, so the walk from them would not reach the BoostUsageAction row, and they need
    // USE_BOOST rows of their own.
    static const Kinds<::Lexaro::ActionType> kinds = {
        {&StartGameAction::record, START_GAME},
        {&PlayerJoinGameAction::record, PLAYER_JOIN_GAME},
        {&CompleteTurnActionBase::record, COMPLETE_TURN},
        {&BoostUsageAction::record, USE_BOOST},
        {&SkipBoostVariablePriceAction::record, USE_BOOST},
        {&VadiRiveerSelectAction::record, USE_BOOST},
        {&GameOverAction::record, GAME_OVER},
        {&GameOverWaitingAction::record, GAME_OVER_WAITING},
        {&PlayerLeaveAction::record, LEAVE},
        {&StartTimerAction::record, TOURNAMENT_ACTION},
        {&ResetTimerAction::record, TOURNAMENT_ACTION},
        {&ExtendGameAction::record, TOURNAMENT_ACTION},
        {&RackReshuffleAction::record, TOURNAMENT_ACTION},
        {&DailyPointsEarnedAction::record, MINIGAME},
        {&DailyPuzzlePiecesEarnedAction::record, META_GAME},
        {&SwitchMetaViewAction::record, META_GAME},
        {&TurnChallengeRewardAction::record, CHALLENGE_REWARD},
        {&RevertLastTurnAction::record, REVERT_LAST_TURN},
        {&ChallengeWordAction::record, CHALLENGE_WORD},
        {&PlayerReadyAction::record, SYNCHRONIZATION},
        {&AnteUpAction::record, SYNCHRONIZATION},
        {&ResolveAntesAction::record, SYNCHRONIZATION},
        {&OverTimeLimitAction::record, OVERTIME_LIMIT},
        {&OverTimeScoreCalculationAction::record, SCORE_CALCULATION},
        {&ScoreCalculationAction::record, SCORE_CALCULATION},
        {&CheckOverTimeAction::record, CHECK_OVERTIME_CALCULATION},
    };
    // An action class with neither a row nor a listed base, such as AcceptGameAction, ends here as
    // UNKNOWN.
    return KindOf(*this, kinds, UNKNOWN);
}

TurnActionType CompleteTurnActionBase::TurnType() const {
    using enum TurnActionType;
    static const Kinds<TurnActionType> kinds = {
        {&PlayTilesAction::record, PlaceWord},
        {&PassTurnAction::record, Pass},
        {&SwapTilesAction::record, SwapLetters},
        {&WordSubmitAction::record, WordPuzzleWordSubmit},
        {&BoardResetAction::record, WordPuzzleBoardReset},
    };
    // A turn class without a row counts as a Pass, so a new kind of turn needs a row above to be
    // told apart.
    return KindOf(*this, kinds, Pass);
}

BoostType BoostUsageAction::BoostType() const {
    using enum ::Lexaro::BoostType;
    // SwapAllTilesBoost has no row because it depends on a flag, not on a class:
    // SwapTilesBaseBoostAction returns it when IsFullRackSwap is set.
    static const Kinds<::Lexaro::BoostType> kinds = {
        {&SwapTilesBoostAction::record, SwapTileBoost},
        {&SwapTilesV2BoostAction::record, SwapTilesV2Boost},
        {&WordRadarAction::record, WordRadarBoost},
        {&WordHintAction::record, WordHintBoost},
        {&QuickWordAction::record, QuickWordBoost},
        {&QuickWordV2Action::record, QuickWordV2Boost},
        {&QuickWordV3Action::record, QuickWordV3Boost},
        {&ScholarBoostAction::record, ScholarBoost},
        {&VadiRiveerRadarAction::record, VadiRiveerBoost},
        {&BlankTileBoostAction::record, BlankTileBoost},
        {&WordSpyAction::record, WordSpyBoost},
        {&SwapBoardAction::record, SwapBoard},
        {&RaradidRespinBoostAction::record, RaradidRespin},
        {&RaradidUpgradeBoostAction::record, RaradidUpgrade},
        {&RaradidHintBoostAction::record, RaradidHint},
        {&VadiRiveVortexBoostAction::record, VadiRiveVortex},
        {&VadiRiveUpgradeBoostAction::record, VadiRiveUpgrade},
        {&VadiRiveHintBoostAction::record, VadiRiveHint},
        {&DailyPuzzleHintBoostAction::record, DailyPuzzleHint},
        {&ShowdownGilderAction::record, ShowdownGilder},
        {&ShowdownQuickWordAction::record, ShowdownQuickWord},
        {&ShowdownVortexAction::record, ShowdownVortex},
        {&EducationQuickWordBoostAction::record, EducationQuickWordBoost},
        {&EducationWordSpyBoostAction::record, EducationWordSpyBoost},
        {&EducationUndoBoostAction::record, EducationUndoBoost},
    };
    // The fallback is the value 0, which no BoostType enumerator has, so it can't be mistaken for
    // a listed boost.
    return KindOf(*this, kinds, ::Lexaro::BoostType{});
}

BoostType SwapTilesBaseBoostAction::BoostType() const {
    // The call has to name the base class: a plain BoostType() would find this method again and
    // recurse without end.
    return IsFullRackSwap ? ::Lexaro::BoostType::SwapAllTilesBoost : BoostUsageAction::BoostType();
}

std::string ActionBase::GetActionType() const {
    // A row here replaces the record's own name. A class with no row and no listed base reports
    // recordType().Name().
    static const Kinds<const char*> names = {
        {&ShowdownGilderAction::record, "ShowdownGilderBoostAction"},
        {&ShowdownQuickWordAction::record, "ShowdownQuickWordBoostAction"},
        {&ShowdownVortexAction::record, "ShowdownVortexBoostAction"},
        {&SwapBoardAction::record, "SwapBoardBoostAction"},
    };
    return KindOf(*this, names, recordType().Name());
}

std::string SwapTilesBaseBoostAction::GetActionType() const {
    const char* extent = IsFullRackSwap ? ".FullRack" : "";
    const char* moment = IsPreGame ? ".PreGame" : "";
    // With both flags set the name ends in ".FullRack.PreGame", in that order; with neither it
    // stays as the base class gives it.
    return BoostUsageAction::GetActionType() + extent + moment;
}

std::string ActionBase::ToString() const {
    // The casts are tried in turn and the first match returns. Subclasses of BoostUsageAction
    // share this label, so the type and the listing are what tell them apart in a log.
    if (auto* boost = dynamic_cast<const BoostUsageAction*>(this)) {
        return Concat(
            "BoostUsageAction: Type:", EnumName(boost->BoostType()), " Listing:", boost->BoostListing);
    }
    if (auto* over = dynamic_cast<const GameOverAction*>(this)) {
        return Concat("GameOverAction: Score:", over->Score(), " Reason:", EnumName(over->Reason),
            " Status:", EnumName(over->ResultingStatus));
    }
    if (auto* start = dynamic_cast<const StartGameAction*>(this)) {
        return Concat("StartGameAction: GameId:", start->GameId, " Players:", Join(start->Players, ","));
    }
    if (auto* join = dynamic_cast<const PlayerJoinGameAction*>(this)) {
        return Concat("PlayerJoinGameAction: GameId:", join->GameId, " PlayerId:", UserId);
    }
    if (auto* submit = dynamic_cast<const WordSubmitAction*>(this)) {
        // An action without a played word gets an empty result in its place, so that the reads of
        // Tiles and Word below need no null checks. Score() handles the missing word itself.
        const auto word = submit->PlayedWord ? submit->PlayedWord : Make<WordSubmissionResult>();
        // The view reads the tiles only when Join() runs, so word has to stay alive until then.
        const auto letters =
            word->Tiles | std::views::transform([](auto& tile) -> auto& { return tile->Letter; });
        return Concat("WordSubmitAction: Score:", submit->Score(),
            " SelectedIndices:", Join(submit->SelectedIndices, ","), " Word:", word->Word,
            " Tiles:", Join(letters, ","));
    }
    return recordType().Name();
}

// By the header's formula 11200 is 1 × 10000 + 12 × 100 + 0, which is version 1.12.0. Other
// actions give 0, which sets no lower limit.
int ActionBase::MinClientVersionNumber() const {
    static constexpr int FirstVersionWithScholar = 11200;
    return dynamic_cast<const ScholarBoostAction*>(this) ? FirstVersionWithScholar : 0;
}

int WordSubmitAction::Score() const {
    return PlayedWord ? PlayedWord->Score : 0;
}

// Adds up the words of one move: two words worth 12 and 7 give 19, and an empty list gives 0. The
// entries must not be null, since they are read without a check.
int PlayTilesAction::Score() const {
    int score = 0;
    for (auto& word : WordsPlayed) score += word->Score;
    return score;
}

}
