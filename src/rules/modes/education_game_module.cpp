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
    _classic = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _education = GetParcelOrFail<EducationDataParcel>(parcels);
    _contexts = {_classic, _education, parameters.DictionaryManager};
}

static bool IsOfPlayer1(const ClassicLexaroDataParcel& classic, const ActionBase& action) {
    if (classic.Players.empty()) throw InvalidOperation("Missing player information.");
    return action.UserId == classic.Players[0]->UserId;
}

// Keeps the board and the rack for Record(): other modules change them before this one processes the turn.
bool EducationGameModule::BeforeAction(const Ref<ActionBase>& action, Flags flags) {
    if (flags == Flags::None && action.Is<CompleteTurnActionBase>() && IsOfPlayer1(*_classic, *action)) {
        _board = _classic->BoardState->Copy();
        _rack = _classic->Players[0].As<LexaroPlayerStateDataParcel>()->Rack;
    }
    return true;
}

Ref<ActionBase> EducationGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    const bool isReplay = Has(flags, Flags::Replay);
    const bool isReal = flags == Flags::None;
    if (action.Is<GameOverAction>()) {
        if (isReal) UpdateProgress();
        return nullptr;
    }
    if (!IsOfPlayer1(*_classic, *action)) return nullptr;

    if (auto assess = action.As<AssessMoveAction>()) {
        if (!isReplay) Assess(*assess, !isReal);
    } else if (action.Is<CompleteTurnActionBase>()) {
        if (isReal) Record(action);
    } else if (action.Is<EducationUndoBoostAction>()) {
        _education->LastAssessment = nullptr;
    } else if (auto quick = action.As<EducationQuickWordBoostAction>()) {
        _education->LastAssessment = nullptr;
        if (isReplay) return nullptr;
        auto best = BestMove();
        auto last = _education->MoveAssessor->SuggestedMoves.back()->Move;
        if (isReal) quick->ResultMove = last ? last : best;
    } else if (auto spy = action.As<EducationWordSpyBoostAction>()) {
        _education->LastAssessment = nullptr;
        if (isReplay) return nullptr;
        auto best = BestMove();
        if (!isReal) return nullptr;
        spy->ResultMove = best;
        const int length = int(CodePoints(best->Word).size());
        spy->ResultHighlightBoardIndexes =
            _classic->BoardLayout->ProjectBoardIndexes(best->X, best->Y, best->IsVertical, length);
    }
    return nullptr;
}

Ref<EducationMoveDto> EducationGameModule::BestMove() const {
    auto best = _education->MoveAssessor ? _education->MoveAssessor->BestSuggestedMove() : nullptr;
    if (!best || !best->Move) throw CommonException(LexaroErrors::Education::NoSuggestedMovesAvailable);
    return best->Move;
}

void EducationGameModule::Assess(AssessMoveAction& action, bool isPreview) {
    auto context = _contexts.CreateContext(action);
    if (isPreview) return;
    _education->LastAssessment = nullptr;
    auto best = _education->MoveAssessor->BestSuggestedMove();
    if (best && best->Move) context.PerformAssessment();
    action.WasPraised = _education->LastAssessment && _education->LastAssessment->IsPraise;
}

// Records how good a turn was. A turn that the player makes before the coach is ready isn't recorded.
void EducationGameModule::Record(const Ref<ActionBase>& turn) {
    if (!_education->RackLeaves || !_education->MoveAssessor) return;
    std::optional<EducationMoveContext> context;
    if (auto play = turn.As<PlayTilesAction>()) {
        if (_education->MoveAssessor->BestSuggestedMove()) {
            context = _contexts.TryCreateContext(play->Tiles, _board, _rack);
        }
    } else if (auto swap = turn.As<SwapTilesAction>()) {
        context = _contexts.CreateSwapTilesContext(_rack, swap->Tiles);
    } else if (turn.Is<PassTurnAction>()) {
        context = _contexts.CreatePassTurnContext(_rack);
    }
    if (!context) return;
    context->RecordMoveStatistics();
    _education->LastAssessment = nullptr;
    _education->RackLeaves = nullptr;  // valid for one turn only
    _education->MoveAssessor->SuggestedMoves.clear();
}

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
