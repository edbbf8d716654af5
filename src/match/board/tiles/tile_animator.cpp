#include "match/board/tiles/tile_animator.h"

#include "engine/label.h"
#include "engine/parts.h"
#include "engine/random.h"
#include "engine/template.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/binders/color_multiplier.h"
#include "match/board/tiles/manifest_service.h"
#include "match/board/tiles/tile_vm.h"
#include "match/board/view/board_gestures.h"
#include "match/board/view/drop_targets.h"
#include "match/board/view/motion.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

using enum EquationEnum;

namespace {

constexpr Color ALPHA_HIDE_COLOR{1, 1, 1, 0}, GHOST_START_COLOR{1, 1, 1, 0.55f};
constexpr Color LONG_TAP_HIGHLIGHT_COLOR{0.625f, 0.99f, 0.603f, 1},
    SCHOLAR_START_ONBOARD_COLOR{0.5f, 0.5f, 0.5f, 1};
constexpr Vec2 nothing{0, 0};
constexpr float moveSeconds = 0.2f;
constexpr int overPanels = 500;

Ref<GlobalTilesData> Global() {
    return Service<LexaroManifestService>()->TileConfig().GlobalTilesData;
}

}

void TileAnimator::Describe(PartFields& f) {
    PART_FIELDS(f, TileAnimator, _viewModel, _colorMultiplier, _foreground, _shadow);
}

// ---- Following the model ----

void TileAnimator::Bind(Ref<TileModel> tile) {
    _connections.Clear();
    _routines.StopAll();
    _tile = std::move(tile);
    if (!_tile) return;
    _connections += _tile->OnMove.Connect([this] { OnMove(); });
    _connections += _tile->OnVisualState.Connect([this](TileVisualState state) { OnVisualState(state); });
    _connections += _tile->OnDragState.Connect([this](bool isDragging) {
        if (isDragging) _movement.Stop();
    });
    _connections += _tile->OnStopAnimations.Connect([this] {
        if (_tile->AnimateState == TileAnimationType::SHUFFLE) Play(To({}, 0));
    });
    OnMove();
}

void TileAnimator::FindPlace() {
    if (!_hasPlace && Target()) OnMove();
}

void TileAnimator::OnMove() {
    if (_tile->DragState) return;
    TakeStateOfPlace();
    // An opponent's tile waits on the opponent's rack. Flip() moves it to its square later.
    bool waits = _tile->AnimateState == TileAnimationType::UI_FLIP && _hasPlace && Target();
    if (waits || Hang()) Play(Movement(_tile->AnimateState));
}

void TileAnimator::OnVisualState(TileVisualState state) {
    if (state == TileVisualState::DANCE) _routines.Start(Dance());
    if (state == TileVisualState::INVALID && _tile->IsPlayable && !_tile->DragState) Play(Shake());
}

// Sets the state that belongs to the tile's new place. This can't wait for the end of the movement, because
// another movement may begin before.
void TileAnimator::TakeStateOfPlace() {
    using enum TileVisualState;
    using Way = TileAnimationType;
    auto state = _tile->VisualState;
    auto way = _tile->AnimateState;
    if (way == Way::UI_FLIP) return _tile->SetTurnStartState(RECENTLY_PLAYED);
    if (way == Way::BOARD_GHOST || way == Way::BOARD_SCHOLAR) {
        _tile->SetVisualState(PLACING);
        return _tile->SetEnabledMovement(false);
    }
    if (!_tile->IsPlayable || state == DISABLE || way == Way::LONG_TAP_HIGHLIGHT_START ||
        way == Way::LONG_TAP_HIGHLIGHT_END) {
        return;
    }
    if (_tile->IsBoard()) return _tile->SetVisualState(PLACING);
    if (!_tile->IsRack()) return _tile->SetVisualState(EXCHANGE_ESCROW);
    if (way == Way::EXCHANGE_TILE_ESCROW || way == Way::TILE_SWAP) return;
    bool isExchanged =
        way != Way::SNAP && (state == EXCHANGE_SALE || state == EXCHANGE_ESCROW || state == TAPPY_TAP_SWAP);
    _tile->SetVisualState(isExchanged ? EXCHANGE_SALE : DEFAULT_RACK);
}

Routine TileAnimator::Movement(TileAnimationType type) {
    using enum TileAnimationType;
    const float slot = float(_tile->Index);
    const float rate = _tile->MoveDelayRate;
    switch (type) {
        case SNAP:
        case UI_SNAP:
        case UI_FLIP_DEACTIVE:
        case VIEW_BOARD: return To({}, 0);
        case UI_CAMERAZOOM_IN:
        case UI_CAMERAZOOM_OUT:
        case FTUE_HIGHLIGHT_TILE: return To({}, moveSeconds);

        case ANIMATE:
        case SLIDE_BOARD_ANIM:
        case SLIDE_RACK_ANIM: return Fly({.seconds = 0.16f});
        case RECALL: return Fly({.delay = rate * 0.035f, .seconds = 0.24f});
        case BOOST_QUICK_WORD: return Fly({.seconds = 0.35f, .arc = 60});
        case MOVE_AND_PLACE: return Fly({.delay = rate, .seconds = 0.45f, .arc = 60});
        case SHUFFLE: return Shuffle();

        case NEW_TILE:
        case UP_ON_RACK:
        case FADE_IN: return Deal();
        case DOWN_OFF_RACK: return To({.at = {0, -80}, .tint = ALPHA_HIDE_COLOR}, moveSeconds, CubicEaseIn);
        case INTRO_HIDE:
        case MATCH_SUMMARY_HIDE:
        case FTUE_RACK_GHOST_HIDE: return To({.scale = nothing}, 0);
        case INTRO_SHOW: return From({.scale = nothing}, 0, moveSeconds, BackEaseOut, {});
        case INTRO_FADEOUT: return To({.scale = nothing}, moveSeconds);

        case EXCHANGE_TILE_ESCROW: return To({.at = {0, 30}}, 0.25f, CubicEaseInOut);
        case EXCHANGE_TILE_SALE: return To({}, 0.25f, CubicEaseInOut);
        case EXCHANGE_WIGGLE: return Wiggle();
        case EXCHANGE_SLIDE:
            return From(
                {.at = {-900, 0}, .tint = ALPHA_HIDE_COLOR}, (6 - slot) * 0.04f, 0.4f, CubicEaseOut, {});
        case TILE_SWAP:
        case GAUNTLET_OFF_TRANSITION:
            return Later(slot * 0.03f, {.at = {-900, 0}, .tint = ALPHA_HIDE_COLOR}, 0.5f, CubicEaseIn);

        case UI_SCALE: return From({.scale = nothing}, slot * 0.05f, moveSeconds, BackEaseOut, {});
        case UI_MOVE_TO_RIGHT: return To({}, 0.5f, CubicEaseInOut);
        case UI_SWAP: return Swap();
        case UI_FLIP: return Flip();
        case NEW_BOARD_TILE: return Drop(rate * 0.09f);
        case OPPONENT_BOARD: return From({.scale = nothing}, rate * 0.1f, moveSeconds, BackEaseOut, {});

        case BOARD_GHOST:
            return From(
                {.scale = nothing}, rate * 0.1f, moveSeconds, BackEaseOut, {.tint = GHOST_START_COLOR});
        case FTUE_RACK_GHOST: return Suggest();
        case BOARD_SCHOLAR: return From({.scale = nothing}, rate, moveSeconds, BackEaseOut, {});
        case BOARD_SCHOLAR_ONBOARD:
            return From({.tint = SCHOLAR_START_ONBOARD_COLOR}, rate, 0.33f, CubicEaseOut, {});
        case LONG_TAP_HIGHLIGHT_START:
            return To({.tint = LONG_TAP_HIGHLIGHT_COLOR}, BoardGestures::LongTapSeconds, QuadEaseIn);
        case LONG_TAP_HIGHLIGHT_END: return To({}, 0.1f);

        case MATCH_SUMMARY_MOVE:
            if (!Grid || !Grid->CollectingPlace) {
                return Vanish({.at = {-slot * TileDropTarget::Size, 0}}, 0.75f);
            }
            return Collect(
                node->Parent()->Place().ToLocal(Grid->CollectingPlace->Place().WorldPosition()).Flat());
        case FALL: return Vanish({.at = {0, -100}, .tint = ALPHA_HIDE_COLOR}, 0.45f);
    }
    return To({}, 0);
}

void TileAnimator::Play(Routine movement) {
    _movement.Stop();
    Lift(false);
    _viewModel->SetFaceDown(false);
    _movement = _routines.Start(std::move(movement));
}

// ---- The tile's place ----

TileDropTarget* TileAnimator::Target() const {
    return Grid ? Grid->GetDropTarget(_tile->Index)
                : TileDropManager::GetDropTarget(_tile->LayerState, _tile->Index);
}

// Makes the tile a child of its cell, without moving it on the screen. Returns false if there is no cell.
bool TileAnimator::Hang() {
    auto* target = Target();
    const bool wasSeen = std::exchange(_hasPlace, target != nullptr);
    node->SetActive(_hasPlace);
    if (!target) return false;
    node->SetParent(target->node, wasSeen);
    if (!wasSeen) Take({});
    return true;
}

void TileAnimator::Hold(Vec2 world, float size, float alpha) {
    auto& cell = *node->Parent()->Rect();
    float scale = size / cell.WorldRect().width;
    Take({.at = cell.ToLocal(world).Flat(), .scale = {scale, scale}, .tint = Color().WithAlpha(alpha)});
    Lift(true);
}

bool TileAnimator::IsLifted() const {
    return _foreground->enabled;
}

void TileAnimator::Lift(bool isLifted) {
    _foreground->enabled = isLifted;
    int height = 1;
    if (_tile->DragState) {
        height = overPanels + 1;
    } else if (_tile->IsPlayable) {
        height = overPanels;
    }
    _foreground->height = height;
    _shadow->anchoredPosition = isLifted ? Vec2{3, -12} : Vec2{0, -4};
    TellEffects(isLifted);
}

void TileAnimator::TellEffects(bool isLifted) {
    using enum TileAnimationType;
    using Drag = BoardTileFXModel::DragType;
    using Landing = BoardTileFXModel::LandingType;
    auto way = _tile->AnimateState;
    if (isLifted && _tile->DragState) {
        Effects->Set(Drag::Manual, Landing::None);
    } else if (isLifted && (way == BOOST_QUICK_WORD || way == MOVE_AND_PLACE || way == UI_FLIP)) {
        Effects->Set(Drag::AI, Landing::None);
    } else if (!isLifted || way != ANIMATE) {
        Effects->Set(Drag::None, Landing::None);
    } else {
        auto landing = Landing::SwapRack;
        if (_tile->IsBoard()) {
            landing = Landing::Board;
        } else if (_tile->IsRack()) {
            landing = Landing::Rack;
        }
        Effects->Set(Drag::None, landing);
    }
}

// ---- Poses ----

TileAnimator::Pose TileAnimator::Current() const {
    return {Rect()->anchoredPosition, Place()->scale->Flat(), std::remainder(Place()->rotation->z, 360.f),
        _colorMultiplier->color};
}

void TileAnimator::Take(const Pose& pose) {
    Rect()->anchoredPosition = pose.at;
    Place()->scale = Vec3(pose.scale, 1);
    Place()->rotation = Vec3(0, 0, pose.turn);
    _colorMultiplier->color = pose.tint;
}

// `arc` is like that of a Flight.
Routine TileAnimator::To(Pose to, float seconds, EquationEnum equation, float arc) {
    Pose from = Current();
    co_await Over(seconds, equation, [&](float done) {
        Take({Lerp(from.at, to.at, done) + Vec2{0, arc * 4 * done * (1 - done)},
            Lerp(from.scale, to.scale, done), Lerp(from.turn, to.turn, done),
            Lerp(from.tint, to.tint, std::clamp(done, 0.f, 1.f))});
    });
}

Routine TileAnimator::Later(float delay, Pose pose, float seconds, EquationEnum equation) {
    if (delay > 0) co_await Seconds(delay);
    co_await To(pose, seconds, equation);
}

Routine TileAnimator::From(Pose pose, float delay, float seconds, EquationEnum equation, Pose end) {
    Take(pose);
    co_await Later(delay, end, seconds, equation);
}

// ---- The player's tiles ----

Routine TileAnimator::Fly(Flight flight) {
    Lift(true);
    if (flight.delay > 0) co_await Seconds(flight.delay);
    co_await To({}, flight.seconds, flight.arc > 0 ? CubicEaseInOut : CubicEaseOut, flight.arc);
    Lift(false);
    if (_tile->VisualState == TileVisualState::EXCHANGE_ESCROW) co_await Wiggle();
}

// Tiles that go right jump over those that go left. Shuffling again and again makes it faster.
Routine TileAnimator::Shuffle() {
    const double lastShuffle = std::exchange(_lastShuffle, Frame::Now());
    const bool isRepeated = Frame::Now() - lastShuffle < 1;
    const float way = -Current().at.x;
    Lift(true);
    if (way < 0) _foreground->height -= 1;
    const float seconds = isRepeated ? 0.18f : 0.32f;
    const float arc = way >= 0 ? 30 + way * 0.12f : -12;
    co_await To({}, seconds, QuadEaseInOut, arc);
    Lift(false);
    co_await From({.at = {0, -4}, .scale = {1.05f, 0.92f}}, 0, 0.16f, BackEaseOut, {});
}

Routine TileAnimator::Deal() {
    float delay = float(_tile->Index) * 0.05f;
    if (_tile->MoveDelayRate == 0) LexaroAudioConfig::PlaySound(LexaroAudioType::NewTile, delay);
    co_await From(
        {.at = {0, -56}, .scale = {0.6f, 0.6f}, .tint = ALPHA_HIDE_COLOR}, delay, 0.3f, BackEaseOut, {});
}

Routine TileAnimator::Shake() {
    for (float x : {-12.f, 10.f, -6.f, 0.f}) co_await To({.at = {x, 0}}, 0.06f, SineEaseInOut);
}

Routine TileAnimator::Wiggle() {
    for (float turn = 2; _tile->VisualState == TileVisualState::EXCHANGE_ESCROW; turn = -turn) {
        co_await To({.turn = turn}, 0.14f, SineEaseInOut);
    }
    co_await To({}, 0.1f);
}

// Shows the player where the tile should go, again and again.
Routine TileAnimator::Suggest() {
    Lift(true);
    while (!_tile->IndexToMove.empty()) {
        auto* square = TileDropManager::GetDropTarget(TileLayer::BOARD, _tile->IndexToMove[0]);
        if (!square) co_return;
        auto& slot = *node->Parent()->Rect();
        float scale = square->Rect()->WorldRect().width / slot.WorldRect().width;
        Pose there{
            .at = slot.ToLocal(square->Middle()).Flat(), .scale = {scale, scale}, .tint = GHOST_START_COLOR};
        co_await From({.tint = GHOST_START_COLOR}, 0, 2, CubicEaseInOut, there);
    }
}

Routine TileAnimator::Collect(Vec2 at) {
    Lift(true);
    co_await Vanish({.at = at, .scale = {0.6f, 0.6f}}, 0.4f);
    Lift(false);
}

Routine TileAnimator::Vanish(Pose pose, float seconds) {
    co_await To(pose, seconds, CubicEaseInOut);
    Take({.scale = nothing});
    LexaroAudioConfig::PlaySound(LexaroAudioType::TileTransfer);
}

// ---- The opponent's tiles ----

Routine TileAnimator::Drop(float delay) {
    Lift(true);
    co_await From(
        {.at = {0, 60}, .scale = {1.7f, 1.7f}, .tint = ALPHA_HIDE_COLOR}, delay, 0.22f, QuadEaseIn, {});
    Lift(false);
    LexaroAudioConfig::PlaySound(LexaroAudioType::TileDrop);
}

// The tile turns its face up on the opponent's rack and flies to its square.
Routine TileAnimator::Flip() {
    float delay = _tile->MoveDelayRate * 0.12f;
    // The opponent's rack isn't shown, so the tile is in its cell already.
    if (node->Parent() == Target()->node) {
        co_await Drop(delay);
        co_return;
    }
    Lift(true);
    _viewModel->SetFaceDown(true);
    co_await Later(delay, {.at = {0, -20}, .scale = {0, 1.3f}}, 0.1f, QuadEaseIn);
    _viewModel->SetFaceDown(false);
    co_await To({.at = {0, -50}, .scale = {1.7f, 1.7f}}, 0.12f, QuadEaseOut);
    Hang();
    co_await To({.scale = {1.35f, 1.35f}}, 0.36f, CubicEaseInOut);
    co_await To({}, 0.08f, QuadEaseIn);
    Lift(false);
    LexaroAudioConfig::PlaySound(LexaroAudioType::TileDrop);
    _routines.Start(Sparkle());
}

Routine TileAnimator::Swap() {
    co_await Later(_tile->MoveDelayRate, {.at = {0, 15}}, moveSeconds, BounceEaseOut);
    co_await Later(0.5f, {.at = {400, 15}, .tint = ALPHA_HIDE_COLOR}, 0.4f, SineEaseIn);
    co_await From({.scale = nothing}, 0.5f, 0.4f, BackEaseOut, {});
}

// ---- After a word was played ----

Routine TileAnimator::Dance() {
    using enum TileVisualState;
    auto tile = _tile;
    co_await Seconds(tile->DanceDelay);
    Play(Hop());
    co_await _movement;
    if (tile->VisualState == DANCE) {
        tile->SetTurnStartState(tile->TurnStartState == RECENTLY_PLAYED ? RECENTLY_PLAYED : RECENTLY_USED);
    }
    _routines.Start(Sparkle());
    if (tile->DanceScore > 0) co_await FlyScore();
    tile->RackUpFinished();
}

Routine TileAnimator::Hop() {
    Lift(true);
    co_await To({.at = {0, 34}, .scale = {1.4f, 1.4f}, .turn = Random::Range(-7.f, 7.f)}, 0.14f);
    co_await To({}, 0.12f, QuadEaseIn);
    Lift(false);
    LexaroAudioConfig::PlaySound(LexaroAudioType::ScatterPickup);
}

Routine TileAnimator::Sparkle() {
    Weak<Node> sparks = &Global()->Sparks->Instantiate(node);
    co_await Seconds(0.6);
    sparks->Destroy();
}

Routine TileAnimator::FlyScore() {
    constexpr float secondsPerUnit = 0.0006f;
    Weak<Node> points = &Global()->ScoreFlight->Instantiate(node);
    points->GetFirstInChildren<Label>(true)->text = Concat("+", _tile->DanceScore);
    const Vec2 from = Place()->WorldPosition().Flat();
    const Vec2 to = _tile->RackUpFlyLocation;
    float bend = Random::Range(-90.f, 90.f);
    co_await Over(std::max(0.4f, (to - from).Length() * secondsPerUnit), QuadEaseIn, [&](float done) {
        points->Place().SetWorldPosition(Lerp(from, to, done) + Vec2{bend * 4 * done * (1 - done), 0});
    });
    points->Destroy();
}

}
