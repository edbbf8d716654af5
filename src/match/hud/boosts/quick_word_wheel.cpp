/*
 * Draws the wheel, turns it to the slice of the chosen word's score and reports back to the
 * controller. The model's state drives everything: SHOW starts the opening, which works out the
 * slices and the distance to turn, and SPINNING starts the turn, which uses that stored distance.
 * So a spin needs an opening before it. Each of the two routines ends with a call to the
 * controller, and any other state takes the stage off the screen. A state change stops whatever
 * routine is still running.
 */
#include "match/hud/boosts/quick_word_wheel.h"

#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/particles.h"
#include "engine/parts.h"
#include "engine/random.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "match/board/api/board_events.h"
#include "match/board/view/drop_targets.h"
#include "match/board/view/motion.h"

namespace Lexaro {

using enum EquationEnum;

// ---- Slices ----

std::vector<Ref<WheelSliceModel>> WheelSliceModel::Of(const Wheel& wheel) {
    // Slices follow the order of the wheel's data. With scores 10, 20 and 40 of weights 2, 1 and
    // 1, the shares are 0.5, 0.25 and 0.25, the slices begin at 0, 0.5 and 0.75, and the ranks are
    // 2, 1 and 0.
    float totalWeight = 0, sumBefore = 0;
    for (auto& [score, weight] : wheel.Data) totalWeight += weight;
    std::vector<Ref<WheelSliceModel>> slices;
    for (auto& [score, weight] : wheel.Data) {
        auto& slice = *slices.emplace_back(Make<WheelSliceModel>());
        slice.Score = int(score);
        slice.Rank =
            int(std::ranges::count_if(wheel.Data.Keys(), [&](float other) { return other > score; }));
        // If the weights add up to nothing, all slices get the same share instead of a division by
        // zero.
        slice.FillPercentage = totalWeight > 0 ? weight / totalWeight : 1 / float(wheel.Data.Count());
        slice.SumWeight = sumBefore;
        sumBefore += slice.FillPercentage;
    }
    return slices;
}

float SpinDegrees(const std::vector<Ref<WheelSliceModel>>& slices, int score) {
    // Four full turns. A score that no slice has gets just these, so the disc ends where it began.
    static constexpr float DEFAULT_SPIN_DEGREES = 1440;
    // In a wide slice, the pointer stops near the number in the middle, and never beside an edge.
    static constexpr float MaxFromMiddle = 30, MinFromEdge = 3;
    auto slice = std::ranges::find(slices, score, [](auto& each) { return each->Score; });
    if (slice == slices.end()) return DEFAULT_SPIN_DEGREES;
    // The lower bound of 0 matters for slices narrower than 6 degrees: they'd give a negative
    // stray, and the wheel stops exactly in their middle instead.
    const float maxStray = std::clamp((*slice)->Angle() - MinFromEdge, 0.f, MaxFromMiddle);
    const float stray = Random::Range(-maxStray, maxStray);
    // A slice that begins at 0.5 and takes 0.25 of the wheel has its middle at 180 + 45 degrees.
    // The disc then turns 1665 degrees, give or take up to 30.
    return DEFAULT_SPIN_DEGREES + (*slice)->SumWeight * 360 + (*slice)->Angle() + stray;
}

void QuickWordWheelSliceVM::Describe(PartFields& f) {
    PART_FIELDS(f, QuickWordWheelSliceVM, _colorsList, _sliceImage, _numberTransform, _number);
}

void QuickWordWheelSliceVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _score);
    ViewModel::Fields(binder);
}

void QuickWordWheelSliceVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& slice = *Model();
    _score.Set(slice.Score);
    // Slice angles run clockwise but positive rotation runs counterclockwise, hence the minus. The
    // disc turns the positive way, which brings the slice back up to the top.
    Place()->rotation = Vec3(0, 0, -360 * slice.SumWeight);
    _numberTransform->Place().rotation = Vec3(0, 0, -slice.Angle());
    _sliceImage->fillAmount = slice.FillPercentage;
    // Colours repeat if there are more ranks than colours. The list needs at least one, as its
    // size is the divisor.
    _sliceImage->color = _colorsList.at(size_t(slice.Rank) % _colorsList.size());
}

// The number stays upright while the wheel turns.
void QuickWordWheelSliceVM::OnLateTick() {
    _number->Place().SetWorldRotation({});
}

// ---- The wheel ----

void QuickWordWheelVM::Describe(PartFields& f) {
    PART_FIELDS(
        f, QuickWordWheelVM, _stage, _wheel, _disc, _pointer, _trail, _trailEndExplosion, _spinSeconds);
}

void QuickWordWheelVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _slices, _state, _respinPrice, _canAfford, _costsIAC, _onRespin, _closeRespin);
    ViewModel::Fields(binder);
}

void QuickWordWheelVM::OnModelBind() {
    ViewModel::OnModelBind();
    _onRespin.Set({Controller().Get(), &QuickWordV2Controller::RepurchaseQuickWord});
    _closeRespin.Set({Controller().Get(), &QuickWordV2Controller::DeclineRespin});
    _coverConnection = DomainEvents::RegisterDomainEventHandler<BoardCoveredEvent>([this](auto& board) {
        _isBoardCovered = board.IsCovered;
        // The event can arrive while no model is bound. Otherwise the update runs again, because
        // the visible state depends on the cover too.
        if (HasModel()) OnModelUpdate();
    });
}

void QuickWordWheelVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _respinPrice.Set(Model()->SpinPrice);
    _canAfford.Set(Model()->CanAfford);
    _costsIAC.Set(Model()->SpinCostsIAC);
    // Only the view's state changes here. The model stays at CAN_RESPIN, so the offer returns once
    // the board is uncovered.
    const bool isHidden = _isBoardCovered && Model()->State == QuickWordV2State::CAN_RESPIN;
    const auto state = isHidden ? QuickWordV2State::HIDE : Model()->State;
    // The model also reports changes of price or funds. Without this return, each of them would
    // restart the animation of the current state.
    if (_state == state) return;
    _state.Set(state);
    StopAll();
    // A stopped flight can leave the spark in mid-air, and a finished one leaves it at its goal,
    // so it's put away here.
    _trail->SetActive(false);
    if (_state == QuickWordV2State::SHOW) {
        Start(OpenWheel());
    } else if (_state == QuickWordV2State::SPINNING) {
        Start(SpinWheel());
    } else {
        ShowStage(0);
    }
}

void QuickWordWheelVM::ShowStage(float presence) {
    _stage->node->SetActive(presence > 0);
    // Opacity is capped at 1 but size isn't: a presence of 1.1 gives a size of 1.04, which makes
    // the swing visible.
    _stage->alpha = std::min(presence, 1.f);
    float size = 0.6f + 0.4f * presence;
    _wheel->Place().scale = Vec3(size, size, 1);
}

Routine QuickWordWheelVM::OpenWheel() {
    auto slices = WheelSliceModel::Of(*Model()->Wheel);
    // The random stopping place is drawn once per opening and kept for SpinWheel. Scores are cut
    // to whole numbers here as in the slices, so that they match.
    _spinDegrees = SpinDegrees(slices, int(Model()->Word->Score));
    _slices.Clear();
    _slices.AddRange(slices);
    // The turn is measured from zero, so the rotation left by an earlier spin must go.
    _disc->Place().rotation = Vec3();
    co_await AnimateProgress(0.3f, BackEaseOut, [this](float progress) { ShowStage(progress); });
    // Must stay last: a state change in response leads to StopAll, which ends this routine.
    Controller()->OnWheelOpened();
}

// Each peg that passes the pointer flicks it.
Routine QuickWordWheelVM::SpinWheel() {
    static constexpr float PegDegrees = 30, FlickDegrees = 16;
    int clickCount = 0;
    co_await AnimateProgress(_spinSeconds, QuartEaseOut, [&](float progress) {
        const float turned = _spinDegrees * progress;
        // The pointer is pushed furthest just as a peg passes and sinks back until the next one.
        // At 45 degrees it is halfway between two pegs, so it leans 8 degrees.
        const float sincePeg = std::fmod(turned, PegDegrees) / PegDegrees;  // 0 to 1
        // Full strength until 97.5% of the animation, then down to 0, so the pointer rests
        // straight even if the wheel stops just after a peg.
        const float flickStrength = std::min(1.f, 40 * (1 - progress));     // fades out at the end
        _disc->Place().rotation = Vec3(0, 0, turned);
        _pointer->Place().rotation = Vec3(0, 0, -FlickDegrees * (1 - sincePeg) * flickStrength);
        // Only every second peg clicks.
        const int passedPairs = int(turned / (2 * PegDegrees));
        // A frame in which several pairs pass still plays one click.
        if (passedPairs > clickCount) LexaroAudioConfig::PlayButtonSound(LexaroButtonAudioType::ButtonClick);
        clickCount = passedPairs;
    });
    LexaroAudioConfig::PlaySound(LexaroAudioType::ValidWord);
    co_await Seconds(0.5);
    co_await FlyTo(Model()->Word->BoardIndexes.empty() ? -1 : Model()->Word->BoardIndexes[0]);
    Controller()->OnSpinCompleted();
}

Routine QuickWordWheelVM::FlyTo(int square) {
    auto* target = TileDropManager::GetDropTarget(TileLayer::BOARD, square);
    const Vec3 from = _pointer->Place().WorldPosition();
    // Without a target, the spark stays at the pointer and bursts there, and the routine still
    // runs to its end, so the controller gets its call.
    const Vec3 to = target ? target->Place()->WorldPosition() : from;
    _trail->Place().SetWorldPosition(from);
    _trail->SetActive(true);
    co_await AnimateProgress(0.4f, QuadEaseInOut, [&](float progress) {
        // The wheel is gone by the middle of the flight: at a progress of 0.25 its presence is
        // 0.5, and from 0.5 on it is 0.
        ShowStage(1 - std::min(1.f, 2 * progress));
        _trail->Place().SetWorldPosition(from + (to - from) * progress);
    });
    _trailEndExplosion->Place().SetWorldPosition(to);
    _trailEndExplosion->Get<UiParticles>()->Play();
}

}
