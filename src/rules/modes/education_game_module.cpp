/*
 * Passes the first player's actions on to the coach, whose data in _education is shared with the
 * context builder _contexts. BeforeAction() saves the state before a real turn, and
 * ProcessAction() then assesses a move, fills in the result of a boost or records the turn. The
 * flags decide how much of this happens: a replay computes no assessments or boost moves, and
 * statistics change only if no flag is set. Recording a turn uses up the suggestions and rack
 * leaves that were prepared for it.
 */
#include "rules/modes/education_game_module.h"

#include "base/unicode.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

void EducationGameModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _education = GetParcelOrFail<EducationDataParcel>(parcels);
    _contexts = {_game, _education, parameters.DictionaryManager};
}

static bool IsByFirstPlayer(const ClassicLexaroDataParcel& classic, const ActionBase& action) {
    if (classic.Players.empty()) throw InvalidOperation("Missing player information.");
    return action.UserId == classic.Players[0]->UserId;
}

// Keeps the board and the rack for RecordTurn(): other modules change them before this one processes the
// turn.
bool EducationGameModule::BeforeAction(const Ref<ActionBase>& action, Flags flags) {
    // The same conditions lead to RecordTurn() in ProcessAction(), so simulated and replayed turns
    // don't overwrite the saved state.
    if (flags == Flags::None && action.Is<CompleteTurnActionBase>() && IsByFirstPlayer(*_game, *action)) {
        // Without the copy, _boardBeforeTurn would refer to the board that the turn is about to
        // change.
        _boardBeforeTurn = _game->BoardState->Copy();
        _rackBeforeTurn = _game->Players[0].As<LexaroPlayerStateDataParcel>()->Rack;
    }
    return true;
}

Ref<ActionBase> EducationGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    const bool isReplay = HasFlag(flags, Flags::Replay);
    const bool isReal = flags == Flags::None;
    // Comes before the check of the player, so that progress is updated no matter whose UserId the
    // action carries.
    if (action.Is<GameOverAction>()) {
        if (isReal) UpdateProgress();
        return nullptr;
    }
    if (!IsByFirstPlayer(*_game, *action)) return nullptr;

    if (auto assessment = action.As<AssessMoveAction>()) {
        if (!isReplay) AssessMove(*assessment, !isReal);
    } else if (action.Is<CompleteTurnActionBase>()) {
        if (isReal) RecordTurn(action);
    } else if (action.Is<EducationUndoBoostAction>()) {
        _education->LastAssessment = nullptr;
    } else if (auto quickWord = action.As<EducationQuickWordBoostAction>()) {
        _education->LastAssessment = nullptr;
        if (isReplay) return nullptr;
        // Must come before the next line: BestMove() throws if there is no MoveAssessor, which is
        // dereferenced there. As it also runs in a simulation, a boost without suggestions fails
        // there too.
        auto bestMove = BestMove();
        // The last suggestion is preferred as the result. The best move replaces it only if it
        // holds no move.
        auto mediumMove = _education->MoveAssessor->SuggestedMoves.back()->Move;
        if (isReal) quickWord->ResultMove = mediumMove ? mediumMove : bestMove;
    } else if (auto wordSpy = action.As<EducationWordSpyBoostAction>()) {
        _education->LastAssessment = nullptr;
        if (isReplay) return nullptr;
        auto bestMove = BestMove();
        if (!isReal) return nullptr;
        wordSpy->ResultMove = bestMove;
        // Counts code points, not units of storage, so that a letter such as "é", stored as one
        // code point, covers one square.
        const int length = int(CodePoints(bestMove->Word).size());
        wordSpy->ResultHighlightBoardIndexes =
            _game->BoardLayout->ProjectBoardIndexes(bestMove->X, bestMove->Y, bestMove->IsVertical, length);
    }
    return nullptr;
}

Ref<EducationMoveDto> EducationGameModule::BestMove() const {
    auto bestSuggestion = _education->MoveAssessor ? _education->MoveAssessor->BestSuggestedMove() : nullptr;
    if (!bestSuggestion || !bestSuggestion->Move) {
        throw CommonException(LexaroErrors::Education::NoSuggestedMovesAvailable);
    }
    return bestSuggestion->Move;
}

void EducationGameModule::AssessMove(AssessMoveAction& action, bool isPreview) {
    auto context = _contexts.CreateContext(action);
    if (isPreview) return;
    // Cleared first, so that WasPraised can't come from an earlier move. Without a suggestion
    // there is no new assessment, and WasPraised becomes false.
    _education->LastAssessment = nullptr;
    auto bestSuggestion = _education->MoveAssessor->BestSuggestedMove();
    if (bestSuggestion && bestSuggestion->Move) context.PerformAssessment();
    action.WasPraised = _education->LastAssessment && _education->LastAssessment->IsPraise;
}

// Records how good a turn was. A turn that the player makes before the coach is ready isn't recorded.
void EducationGameModule::RecordTurn(const Ref<ActionBase>& turn) {
    if (!_education->RackLeaves || !_education->MoveAssessor) return;
    // Stays empty for a play without a best suggestion, for a play that TryCreateContext() can't
    // handle and for other kinds of turns. Such a turn leaves the assessment, the rack leaves and
    // the suggestions as they are.
    std::optional<EducationMoveContext> context;
    if (auto play = turn.As<PlayTilesAction>()) {
        if (_education->MoveAssessor->BestSuggestedMove()) {
            context = _contexts.TryCreateContext(play->Tiles, _boardBeforeTurn, _rackBeforeTurn);
        }
    } else if (auto swap = turn.As<SwapTilesAction>()) {
        context = _contexts.CreateSwapTilesContext(_rackBeforeTurn, swap->Tiles);
    } else if (turn.Is<PassTurnAction>()) {
        context = _contexts.CreatePassTurnContext(_rackBeforeTurn);
    }
    if (!context) return;
    // Recording comes before the coach's data is cleared. As RackLeaves is then null, the check at
    // the top skips further turns until it is set again.
    context->RecordMoveStatistics();
    _education->LastAssessment = nullptr;
    _education->RackLeaves = nullptr;  // valid for one turn only
    _education->MoveAssessor->SuggestedMoves.clear();
}

// Compares each current value with the stored value of the same key, then overwrites the stored
// one. If 10 is stored and the current value is 12, the progress is Improves and 12 is stored. A
// second call would compare 12 with 12 and reset the progress to None, so this should run once per
// game. Keys that an aggregation doesn't have are skipped.
void EducationGameModule::UpdateProgress() {
    auto& statistics = _education->Statistics;
    if (!statistics || !statistics->Current) return;
    for (auto& current : statistics->Current->Aggregate()) {
        for (auto& aggregation : statistics->Aggregations) {
            auto stat = std::ranges::find(
                aggregation->AggregatedStats, current->Key, [](auto& stat) { return stat->Key; });
            if (stat == aggregation->AggregatedStats.end()) continue;
            using enum EducationAggregatedStatProgress;
            if (current->Value < (*stat)->Value) {
                (*stat)->Progress = Worsens;
            } else if (current->Value > (*stat)->Value) {
                (*stat)->Progress = Improves;
            } else {
                (*stat)->Progress = None;
            }
            (*stat)->Value = current->Value;
        }
    }
}

}
