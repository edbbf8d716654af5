#include "match/hud/celebration_vm.h"

#include "engine/parts.h"
#include "engine/random.h"
#include "match/hud/api/aids_events.h"
#include "match/core/turn_data.h"
#include "platform/foundation/common_service_factory.h"
#include "match/core/api/records/settings.h"

namespace Lexaro {

using enum CELEBRATION_STATES;

void CelebrationView::Describe(PartFields& f) {
    PART_FIELDS(f, CelebrationView, _timer, _lingering);
}

void CelebrationView::Play(Action<> onComplete) {
    node->SetActive(false);  // what is still running begins anew
    node->SetActive(true);
    Start(Show(std::move(onComplete)));
}

Routine CelebrationView::Show(Action<> onComplete) {
    co_await Seconds(_timer);
    onComplete();
    co_await Seconds(_lingering);
    node->SetActive(false);
}

void CelebrationVM::Describe(PartFields& f) {
    PART_FIELDS(f, CelebrationVM, _tierOneCelebrations, _tierTwoCelebrations, _tierThreeCelebrations,
        _tierFourCelebrations, _bingoCelebrations, _gauntletBonusCelebrations, _bestMoveFoundBooster,
        _luckyWordBooster, _belowHighWords);
}

void CelebrationVM::Fields(ObservableBinder& binder) {
    FIELDS(binder, _state, _score);
}

void CelebrationVM::OnCreated() {
    _asked = DomainEvents::RegisterDomainEventHandler<ShowCelebrationEvent>([this](auto& event) {
        _score.Set(event.Score);
        LeaveInSight(event.IsWordHigh);
        Hydrate(event.CelebrationState, event.CelebrationEndCallback);
    });
}

// The match has been left; what was to follow has gone with it.
void CelebrationVM::OnDisabled() {
    _celebrationOver = nullptr;
    _state.Set(NONE);
    for (Node* view : node->Children()) view->SetActive(false);  // or it would stand over the next match
}

void CelebrationVM::LeaveInSight(bool isWordHigh) {
    for (Node* view : node->Children()) {
        view->Rect()->anchoredPosition = {0, isWordHigh ? _belowHighWords : 0};
    }
}

void CelebrationVM::Hydrate(
    const Ref<LexaroTurnData>& turn, CELEBRATION_STATES boosterCelebrationState, Action<> celebrationOver) {
    if (!turn) return Celebrate(NONE, false, std::move(celebrationOver));
    _score.Set(turn->TurnScore);
    bool isBoosters = boosterCelebrationState != NONE && Settings::ShowBoostersCelebration();
    Celebrate(isBoosters ? boosterCelebrationState : LexaroTurnData::GetCelebrationState(turn->TurnScore),
        turn->Bingo, std::move(celebrationOver));
}

void CelebrationVM::Hydrate(CELEBRATION_STATES state, Action<> celebrationOver) {
    Celebrate(state, false, std::move(celebrationOver));
}

// All seven tiles outshine whatever else there is to say.
void CelebrationVM::Celebrate(CELEBRATION_STATES state, bool isBingo, Action<> celebrationOver) {
    _celebrationOver = std::move(celebrationOver);
    _state.Set(state);
    auto* views = isBingo ? &_bingoCelebrations : ViewsOf(state);
    auto* view =
        views && !views->empty() ? (*views)[size_t(Random::Range(0, int(views->size())))].Get() : nullptr;
    int number = ++_celebrations;
    if (!view || !IsActiveAndEnabled()) return End();
    view->Play([this, number] {
        if (number == _celebrations) End();
    });
}

const CelebrationVM::Views* CelebrationVM::ViewsOf(CELEBRATION_STATES state) const {
    switch (state) {
        case TIER_ONE: return &_tierOneCelebrations;
        case TIER_TWO: return &_tierTwoCelebrations;
        case TIER_THREE: return &_tierThreeCelebrations;
        case TIER_FOUR: return &_tierFourCelebrations;
        case CELEBRATION_GAUNTLET_BONUS: return &_gauntletBonusCelebrations;
        case BEST_MOVE_FOUND_BOOSTER: return &_bestMoveFoundBooster;
        case LUCKY_WORD_BOOSTER: return &_luckyWordBooster;
        default: return nullptr;
    }
}

void CelebrationVM::End() {
    _state.Set(CELEBRATION_OVER);
    if (auto over = std::exchange(_celebrationOver, nullptr)) over();
}

}
