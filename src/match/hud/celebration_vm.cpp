/*
 * Picks an effect for a turn, plays it and tells the caller when the game can go on. Requests come
 * either directly with a turn or as an event with a ready-made state, and both end in Celebrate.
 * That chooses one of the effects at random and hands it a callback, which leads to
 * EndCelebration. If there is no effect to play, EndCelebration follows at once, so the caller
 * isn't left waiting.
 */
#include "match/hud/celebration_vm.h"

#include "engine/canvas.h"
#include "engine/parts.h"
#include "engine/random.h"
#include "match/board/view/motion.h"
#include "match/hud/api/score_events.h"
#include "match/core/turn_data.h"
#include "platform/foundation/common_service_factory.h"
#include "match/core/api/records/settings.h"

namespace Lexaro {

using enum CELEBRATION_STATES;

void CelebrationView::Describe(PartFields& f) {
    PART_FIELDS(f, CelebrationView, _timer, _lingering);
}

void CelebrationView::Play(Action<> onComplete) {
    node->SetActive(false);  // restarts the effect if it is still playing
    node->SetActive(true);
    // The previous run faded this to 0, so without the reset the effect would play unseen.
    node->Get<CanvasGroup>()->alpha = 1;
    Start(Show(std::move(onComplete)));
}

Routine CelebrationView::Show(Action<> onComplete) {
    co_await Seconds(_timer);
    // Called before the fade, so the game goes on while the effect lingers. The next celebration
    // can therefore begin before this routine ends.
    onComplete();
    co_await AnimateProgress(_lingering, EquationEnum::CubicEaseIn,
        [this](float progress) { node->Get<CanvasGroup>()->alpha = 1 - progress; });
    node->SetActive(false);
}

void CelebrationVM::Describe(PartFields& f) {
    PART_FIELDS(f, CelebrationVM, _tierOneCelebrations, _tierTwoCelebrations, _tierThreeCelebrations,
        _tierFourCelebrations, _bingoCelebrations, _gauntletBonusCelebrations, _bestMoveFoundBooster,
        _luckyWordBooster, _belowHighWords);
}

void CelebrationVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _score);
}

void CelebrationVM::OnCreated() {
    _showEventConnection =
        DomainEvents::RegisterDomainEventHandler<ShowCelebrationEvent>([this](auto& event) {
            _score.Set(event.Score);
            // The effects are moved before one starts, so it doesn't jump while it plays.
            AvoidCoveringWord(event.IsWordHigh);
            Hydrate(event.CelebrationState, event.CelebrationEndCallback);
        });
}

// The player has left the match, so nothing waits for the end of the celebration any more.
void CelebrationVM::OnDisabled() {
    _celebrationOver = nullptr;
    _state.Set(NONE);
    // Otherwise, the effect would still be visible in the next match.
    for (Node* view : node->Children()) view->SetActive(false);
}

void CelebrationVM::AvoidCoveringWord(bool isWordHigh) {
    for (Node* view : node->Children()) {
        view->Rect()->anchoredPosition = {0, isWordHigh ? _belowHighWords : 0};
    }
}

void CelebrationVM::Hydrate(
    const Ref<LexaroTurnData>& turn, CELEBRATION_STATES boosterCelebrationState, Action<> celebrationOver) {
    // Without a turn there is nothing to celebrate: the callback runs before this returns, and the
    // shown score stays as it was.
    if (!turn) return Celebrate(NONE, false, std::move(celebrationOver));
    _score.Set(turn->TurnScore);
    // A booster's effect takes precedence over the one for the score, unless the setting turns it
    // off. Then the points decide, as in a turn without a booster.
    const bool isForBooster = boosterCelebrationState != NONE && Settings::ShowBoostersCelebration();
    const auto state =
        isForBooster ? boosterCelebrationState : LexaroTurnData::GetCelebrationState(turn->TurnScore);
    Celebrate(state, turn->Bingo, std::move(celebrationOver));
}

void CelebrationVM::Hydrate(CELEBRATION_STATES state, Action<> celebrationOver) {
    Celebrate(state, false, std::move(celebrationOver));
}

// A word of all seven tiles always gets the effect for a bingo, whatever `state` is.
void CelebrationVM::Celebrate(CELEBRATION_STATES state, bool isBingo, Action<> celebrationOver) {
    _celebrationOver = std::move(celebrationOver);
    // For a bingo, this still holds the state for the score or the booster; only the choice of
    // effect differs.
    _state.Set(state);
    auto* views = isBingo ? &_bingoCelebrations : ViewsOf(state);
    CelebrationView* view = nullptr;
    if (views && !views->empty()) view = (*views)[size_t(Random::Range(0, int(views->size())))].Get();
    // Raised even when no effect follows, which cuts off an earlier one: if number 4 is still
    // running when 5 begins, the end of 4 finds a count of 5 and does nothing.
    int celebrationNumber = ++_celebrationCount;
    if (!view || !IsActiveAndEnabled()) return EndCelebration();
    view->Play([this, celebrationNumber] {
        if (celebrationNumber == _celebrationCount) EndCelebration();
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
        // NONE ends up here, as do states without an effect of their own; for Celebrate, null
        // means to finish at once.
        default: return nullptr;
    }
}

void CelebrationVM::EndCelebration() {
    _state.Set(CELEBRATION_OVER);
    // The member is emptied before the call, so the callback runs once and may itself start a
    // celebration, whose own callback then stays in place.
    if (auto celebrationOver = std::exchange(_celebrationOver, nullptr)) celebrationOver();
}

}
