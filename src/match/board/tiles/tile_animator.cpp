/*
 * Moves one tile on the screen as its model changes. OnMove() sets the visual state for the new
 * place, makes the node a child of its new cell, and starts the routine that MovementFor() picks.
 * Poses are relative to that parent, and an empty Pose means at rest in the cell. One movement
 * runs at a time, in _movement, and PlayMovement() replaces it; Dance() and Sparkle() run beside
 * it in _routines. Bind() has to come first, because the other methods use _tile without a check.
 */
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
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

using enum EquationEnum;

namespace {

constexpr Color ALPHA_HIDE_COLOR{1, 1, 1, 0}, GHOST_START_COLOR{1, 1, 1, 0.55f};
constexpr Color LONG_TAP_HIGHLIGHT_COLOR{0.625f, 0.99f, 0.603f, 1},
    SCHOLAR_START_ONBOARD_COLOR{0.5f, 0.5f, 0.5f, 1};
constexpr Vec2 ZeroSize{0, 0};
constexpr float MoveSeconds = 0.2f;
constexpr int HeightAbovePanels = 500;

Ref<GlobalTilesData> GlobalTiles() {
    return Service<LexaroManifestService>()->TileConfig().GlobalTilesData;
}

}

void TileAnimator::Describe(PartFields& f) {
    PART_FIELDS(f, TileAnimator, _viewModel, _colorMultiplier, _foreground, _shadow);
}

// ---- Following the model ----

void TileAnimator::Bind(Ref<TileModel> tile) {
    // The routines read _tile while they run, so they are stopped before it is replaced. Binding
    // null leaves the animator without connections or routines.
    _connections.Clear();
    _routines.StopAll();
    _tile = std::move(tile);
    if (!_tile) return;
    _connections += _tile->OnMove.Connect([this] { OnMove(); });
    _connections += _tile->OnVisualState.Connect([this](TileVisualState state) { OnVisualState(state); });
    // In the hand, DrawInHand() sets the pose. A movement that went on would overwrite it.
    _connections += _tile->OnDragState.Connect([this](bool isDragging) {
        if (isDragging) _movement.Stop();
    });
    _connections += _tile->OnStopAnimations.Connect([this] {
        if (_tile->AnimateState == TileAnimationType::SHUFFLE) PlayMovement(AnimateTo({}, 0));
    });
    OnMove();
}

// For a tile whose cell didn't exist yet when it moved. Once it has a cell, further calls do
// nothing.
void TileAnimator::RetryPlacement() {
    if (!_hasCell && FindCell()) OnMove();
}

void TileAnimator::OnMove() {
    if (_tile->DragState) return;
    ApplyStateOfPlace();
    // An opponent's tile waits on the opponent's rack. Flip() moves it to its square later.
    bool waitsOnRack = _tile->AnimateState == TileAnimationType::UI_FLIP && _hasCell && FindCell();
    // If the tile waits, MoveToCell() isn't called at all, so the node keeps its parent on the
    // rack. A tile without a cell gets no movement.
    if (waitsOnRack || MoveToCell()) PlayMovement(MovementFor(_tile->AnimateState));
}

void TileAnimator::OnVisualState(TileVisualState state) {
    if (state == TileVisualState::DANCE) _routines.Start(Dance());
    if (state == TileVisualState::INVALID && _tile->IsPlayable && !_tile->DragState) PlayMovement(Shake());
}

// Sets the state that belongs to the tile's new place. This can't wait for the end of the movement, because
// another movement may begin before.
void TileAnimator::ApplyStateOfPlace() {
    using enum TileVisualState;
    using Animation = TileAnimationType;
    auto state = _tile->VisualState;
    auto animation = _tile->AnimateState;
    if (animation == Animation::UI_FLIP) return _tile->SetTurnStartState(RECENTLY_PLAYED);
    if (animation == Animation::BOARD_GHOST || animation == Animation::BOARD_SCHOLAR) {
        _tile->SetVisualState(PLACING);
        return _tile->SetEnabledMovement(false);
    }
    if (!_tile->IsPlayable || state == DISABLE || animation == Animation::LONG_TAP_HIGHLIGHT_START ||
        animation == Animation::LONG_TAP_HIGHLIGHT_END) {
        return;
    }
    if (_tile->IsBoard()) return _tile->SetVisualState(PLACING);
    if (!_tile->IsRack()) return _tile->SetVisualState(EXCHANGE_ESCROW);
    if (animation == Animation::EXCHANGE_TILE_ESCROW || animation == Animation::TILE_SWAP) return;
    // A tile that comes back from the exchange stays marked for it, unless it snaps. From
    // EXCHANGE_ESCROW, ANIMATE leads to EXCHANGE_SALE, but SNAP leads to DEFAULT_RACK.
    bool isExchanged = animation != Animation::SNAP &&
        (state == EXCHANGE_SALE || state == EXCHANGE_ESCROW || state == TAPPY_TAP_SWAP);
    _tile->SetVisualState(isExchanged ? EXCHANGE_SALE : DEFAULT_RACK);
}

Routine TileAnimator::MovementFor(TileAnimationType type) {
    using enum TileAnimationType;
    const float slot = float(_tile->Index);
    // The rate is a factor in some cases and plain seconds in others. With a rate of 2, RECALL
    // waits 0.07 seconds and NEW_BOARD_TILE 0.18, but MOVE_AND_PLACE waits 2 seconds.
    const float delayRate = _tile->MoveDelayRate;
    switch (type) {
        case SNAP:
        case UI_SNAP:
        case UI_FLIP_DEACTIVE:
        case VIEW_BOARD: return AnimateTo({}, 0);
        case UI_CAMERAZOOM_IN:
        case UI_CAMERAZOOM_OUT:
        case FTUE_HIGHLIGHT_TILE: return AnimateTo({}, MoveSeconds);

        case ANIMATE:
        case SLIDE_BOARD_ANIM:
        case SLIDE_RACK_ANIM: return Fly({.seconds = 0.16f});
        case RECALL: return Fly({.delay = delayRate * 0.035f, .seconds = 0.24f});
        case BOOST_QUICK_WORD: return Fly({.seconds = 0.35f, .arc = 60});
        case MOVE_AND_PLACE: return Fly({.delay = delayRate, .seconds = 0.45f, .arc = 60});
        case SHUFFLE: return Shuffle();

        case NEW_TILE:
        case UP_ON_RACK:
        case FADE_IN: return Deal();
        case DOWN_OFF_RACK:
            return AnimateTo({.at = {0, -80}, .tint = ALPHA_HIDE_COLOR}, MoveSeconds, CubicEaseIn);
        case INTRO_HIDE:
        case MATCH_SUMMARY_HIDE:
        case FTUE_RACK_GHOST_HIDE: return AnimateTo({.scale = ZeroSize}, 0);
        case INTRO_SHOW: return AnimateFrom({.scale = ZeroSize}, 0, MoveSeconds, BackEaseOut, {});
        case INTRO_FADEOUT: return AnimateTo({.scale = ZeroSize}, MoveSeconds);

        case EXCHANGE_TILE_ESCROW: return AnimateTo({.at = {0, 30}}, 0.25f, CubicEaseInOut);
        case EXCHANGE_TILE_SALE: return AnimateTo({}, 0.25f, CubicEaseInOut);
        case EXCHANGE_WIGGLE: return Wiggle();
        case EXCHANGE_SLIDE:
            // Tiles come in from the left, so the right one leads: slot 6 starts at once, slot 0
            // after 0.24 seconds. TILE_SWAP leaves to the left and has the opposite order, with
            // slot 0 first.
            return AnimateFrom(
                {.at = {-900, 0}, .tint = ALPHA_HIDE_COLOR}, (6 - slot) * 0.04f, 0.4f, CubicEaseOut, {});
        case TILE_SWAP:
        case GAUNTLET_OFF_TRANSITION:
            return AnimateLater(slot * 0.03f, {.at = {-900, 0}, .tint = ALPHA_HIDE_COLOR}, 0.5f, CubicEaseIn);

        case UI_SCALE: return AnimateFrom({.scale = ZeroSize}, slot * 0.05f, MoveSeconds, BackEaseOut, {});
        case UI_MOVE_TO_RIGHT: return AnimateTo({}, 0.5f, CubicEaseInOut);
        case UI_SWAP: return Swap();
        case UI_FLIP: return Flip();
        case NEW_BOARD_TILE: return Drop(delayRate * 0.09f);
        case OPPONENT_BOARD:
            return AnimateFrom({.scale = ZeroSize}, delayRate * 0.1f, MoveSeconds, BackEaseOut, {});

        case BOARD_GHOST:
            return AnimateFrom(
                {.scale = ZeroSize}, delayRate * 0.1f, MoveSeconds, BackEaseOut, {.tint = GHOST_START_COLOR});
        case FTUE_RACK_GHOST: return Suggest();
        case BOARD_SCHOLAR: return AnimateFrom({.scale = ZeroSize}, delayRate, MoveSeconds, BackEaseOut, {});
        case BOARD_SCHOLAR_ONBOARD:
            return AnimateFrom({.tint = SCHOLAR_START_ONBOARD_COLOR}, delayRate, 0.33f, CubicEaseOut, {});
        case LONG_TAP_HIGHLIGHT_START:
            // The tint takes as long as the long tap itself, so it is complete when the tap counts
            // as long.
            return AnimateTo({.tint = LONG_TAP_HIGHLIGHT_COLOR}, BoardGestures::LongTapSeconds, QuadEaseIn);
        case LONG_TAP_HIGHLIGHT_END: return AnimateTo({}, 0.1f);

        case MATCH_SUMMARY_MOVE:
            // Without a place to collect them, the tiles gather at the left: slot 3 moves three
            // target sizes to the left, slot 0 stays.
            if (!Grid || !Grid->CollectingPlace) {
                return Vanish({.at = {-slot * TileDropTarget::Size, 0}}, 0.75f);
            }
            return Collect(
                node->Parent()->Place().ToLocal(Grid->CollectingPlace->Place().WorldPosition()).Flat());
        case FALL: return Vanish({.at = {0, -100}, .tint = ALPHA_HIDE_COLOR}, 0.45f);
    }
    // Reached only with a value that has no case above. The switch has no default label, so
    // compilers can warn about a forgotten enumerator.
    return AnimateTo({}, 0);
}

// A stopped movement doesn't reach its own last steps, so lift and face are reset here, for
// example if Flip() is stopped while the tile is face down. The pose stays as it is, so that the
// next movement can go on from there.
void TileAnimator::PlayMovement(Routine movement) {
    _movement.Stop();
    SetLifted(false);
    _viewModel->SetFaceDown(false);
    _movement = _routines.Start(std::move(movement));
}

// ---- The tile's place ----

TileDropTarget* TileAnimator::FindCell() const {
    return Grid ? Grid->GetDropTarget(_tile->Index)
                : TileDropManager::GetDropTarget(_tile->LayerState, _tile->Index);
}

// Makes the tile a child of its cell, without moving it on the screen. Returns false if there is no cell.
bool TileAnimator::MoveToCell() {
    auto* target = FindCell();
    // Only a tile that had a cell before keeps its position on the screen, which lets the movement
    // start at the old place. At the first placement there is no such place, so the tile is put at
    // rest in the cell.
    const bool hadCell = std::exchange(_hasCell, target != nullptr);
    node->SetActive(_hasCell);
    if (!target) return false;
    node->SetParent(target->node, hadCell);
    if (!hadCell) ApplyPose({});
    return true;
}

void TileAnimator::DrawInHand(Vec2 world, float size, float alpha) {
    auto& cell = *node->Parent()->Rect();
    // The cell's width is the measure, because the tile's own is already scaled. A size of 90 over
    // a cell of 60 gives the scale 1.5.
    float scale = size / cell.WorldRect().width;
    ApplyPose({.at = cell.ToLocal(world).Flat(), .scale = {scale, scale}, .tint = Color().WithAlpha(alpha)});
    SetLifted(true);
}

bool TileAnimator::IsLifted() const {
    return _foreground->enabled;
}

void TileAnimator::SetLifted(bool isLifted) {
    _foreground->enabled = isLifted;
    // While a blank still lands on the board, the panel with the letters already opens above it.
    const bool isAwaitingLetter = _tile->IsBlank && _tile->IsBoard() && !_tile->IsValidContent();
    // A tile in the hand gets 501 and so lies above other playable tiles, which have 500.
    // Opponents' tiles and a blank without a letter stay at 1, below the panels.
    int height = 1;
    if (_tile->DragState) {
        height = HeightAbovePanels + 1;
    } else if (_tile->IsPlayable && !isAwaitingLetter) {
        height = HeightAbovePanels;
    }
    _foreground->height = height;
    _shadow->anchoredPosition = isLifted ? Vec2{3, -12} : Vec2{0, -4};
    UpdateEffects(isLifted);
}

void TileAnimator::UpdateEffects(bool isLifted) {
    using enum TileAnimationType;
    using Drag = BoardTileFXModel::DragType;
    using Landing = BoardTileFXModel::LandingType;
    auto animation = _tile->AnimateState;
    // The order of the cases matters: the hand comes before the animation type. The landing effect
    // is chosen while the tile is still lifted, which works because the model already has the new
    // place.
    if (isLifted && _tile->DragState) {
        Effects->Set(Drag::Manual, Landing::None);
    } else if (isLifted &&
        (animation == BOOST_QUICK_WORD || animation == MOVE_AND_PLACE || animation == UI_FLIP)) {
        Effects->Set(Drag::AI, Landing::None);
    } else if (!isLifted || animation != ANIMATE) {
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

TileAnimator::Pose TileAnimator::CurrentPose() const {
    // Brings the turn into the range from -180 to 180. A stored 353 becomes -7, so the tile turns
    // back by 7 degrees and not almost all the way round.
    return {Rect()->anchoredPosition, Place()->scale->Flat(), std::remainder(Place()->rotation->z, 360.f),
        _colorMultiplier->color};
}

void TileAnimator::ApplyPose(const Pose& pose) {
    Rect()->anchoredPosition = pose.at;
    Place()->scale = Vec3(pose.scale, 1);
    Place()->rotation = Vec3(0, 0, pose.turn);
    _colorMultiplier->color = pose.tint;
}

// `arc` is like that of a Flight.
Routine TileAnimator::AnimateTo(Pose to, float seconds, EquationEnum equation, float arc) {
    Pose from = CurrentPose();
    co_await AnimateProgress(seconds, equation, [&](float progress) {
        // 4 * p * (1 - p) is 0 at both ends and 1 in the middle, so an arc of 60 lifts the tile by
        // 60 at half of the eased progress. BackEaseOut goes beyond 1, which position and scale
        // follow as a bounce, but the tint is clamped to stay a valid mix.
        ApplyPose({Lerp(from.at, to.at, progress) + Vec2{0, arc * 4 * progress * (1 - progress)},
            Lerp(from.scale, to.scale, progress), Lerp(from.turn, to.turn, progress),
            Lerp(from.tint, to.tint, std::clamp(progress, 0.f, 1.f))});
    });
}

Routine TileAnimator::AnimateLater(float delay, Pose pose, float seconds, EquationEnum equation) {
    if (delay > 0) co_await Seconds(delay);
    co_await AnimateTo(pose, seconds, equation);
}

Routine TileAnimator::AnimateFrom(Pose pose, float delay, float seconds, EquationEnum equation, Pose end) {
    // The pose is applied before the delay, so that a tile that starts hidden is also hidden while
    // it waits.
    ApplyPose(pose);
    co_await AnimateLater(delay, end, seconds, equation);
}

// ---- The player's tiles ----

Routine TileAnimator::Fly(Flight flight) {
    SetLifted(true);
    if (flight.delay > 0) co_await Seconds(flight.delay);
    co_await AnimateTo({}, flight.seconds, flight.arc > 0 ? CubicEaseInOut : CubicEaseOut, flight.arc);
    SetLifted(false);
    // The state was set in ApplyStateOfPlace() when the movement began, so it already tells
    // whether the tile landed in the exchange.
    if (_tile->VisualState == TileVisualState::EXCHANGE_ESCROW) co_await Wiggle();
}

// Tiles that go right jump over those that go left. Shuffling again and again makes it faster.
Routine TileAnimator::Shuffle() {
    const double lastShuffle = std::exchange(_lastShuffleTime, Frame::Now());
    const bool isRepeated = Frame::Now() - lastShuffle < 1;
    // The tile is already a child of its new slot, so its offset is the way still to go. At x =
    // -100 it goes 100 to the right, with an arc of 30 + 12 = 42. To the left, the arc is -12,
    // which dips below the row.
    const float distance = -CurrentPose().at.x;
    SetLifted(true);
    // SetLifted() gives the tiles the same height, so those that go left are put one lower to pass
    // beneath the others.
    if (distance < 0) _foreground->height -= 1;
    const float seconds = isRepeated ? 0.18f : 0.32f;
    const float arc = distance >= 0 ? 30 + distance * 0.12f : -12;
    co_await AnimateTo({}, seconds, QuadEaseInOut, arc);
    SetLifted(false);
    co_await AnimateFrom({.at = {0, -4}, .scale = {1.05f, 0.92f}}, 0, 0.16f, BackEaseOut, {});
}

Routine TileAnimator::Deal() {
    float delay = float(_tile->Index) * 0.05f;
    // The sound gets the same delay as the movement, so in slot 4 both start after 0.2 seconds.
    LexaroAudioConfig::PlaySound(LexaroAudioType::NewTile, delay);
    co_await AnimateFrom(
        {.at = {0, -56}, .scale = {0.6f, 0.6f}, .tint = ALPHA_HIDE_COLOR}, delay, 0.3f, BackEaseOut, {});
}

Routine TileAnimator::Shake() {
    for (float x : {-12.f, 10.f, -6.f, 0.f}) co_await AnimateTo({.at = {x, 0}}, 0.06f, SineEaseInOut);
}

Routine TileAnimator::Wiggle() {
    // Swings between 2 and -2 degrees until the tile leaves the escrow state. That is checked
    // after each swing, so the tile comes to rest up to 0.14 seconds late.
    for (float turn = 2; _tile->VisualState == TileVisualState::EXCHANGE_ESCROW; turn = -turn) {
        co_await AnimateTo({.turn = turn}, 0.14f, SineEaseInOut);
    }
    co_await AnimateTo({}, 0.1f);
}

// Shows the player where the tile should go, again and again.
Routine TileAnimator::Suggest() {
    SetLifted(true);
    // The target is read anew in each round, so a changed suggestion shows in the next one. An
    // empty list ends the loop.
    while (!_tile->IndexToMove.empty()) {
        auto* square = TileDropManager::GetDropTarget(TileLayer::BOARD, _tile->IndexToMove[0]);
        if (!square) co_return;
        auto& slot = *node->Parent()->Rect();
        float scale = square->Rect()->WorldRect().width / slot.WorldRect().width;
        Pose targetPose{
            .at = slot.ToLocal(square->Middle()).Flat(), .scale = {scale, scale}, .tint = GHOST_START_COLOR};
        co_await AnimateFrom({.tint = GHOST_START_COLOR}, 0, 2, CubicEaseInOut, targetPose);
    }
}

Routine TileAnimator::Collect(Vec2 at) {
    SetLifted(true);
    co_await Vanish({.at = at, .scale = {0.6f, 0.6f}}, 0.4f);
    SetLifted(false);
}

Routine TileAnimator::Vanish(Pose pose, float seconds) {
    co_await AnimateTo(pose, seconds, CubicEaseInOut);
    // Hides the tile by its scale and leaves the node active, so a later movement can show it
    // again.
    ApplyPose({.scale = ZeroSize});
    LexaroAudioConfig::PlaySound(LexaroAudioType::TileTransfer);
}

// ---- The opponent's tiles ----

Routine TileAnimator::Drop(float delay) {
    SetLifted(true);
    co_await AnimateFrom(
        {.at = {0, 60}, .scale = {1.7f, 1.7f}, .tint = ALPHA_HIDE_COLOR}, delay, 0.22f, QuadEaseIn, {});
    SetLifted(false);
    LexaroAudioConfig::PlaySound(LexaroAudioType::TileDrop);
}

// The tile turns its face up on the opponent's rack and flies to its square. In a live match, the player has
// already seen it face down on the board, so it turns there.
Routine TileAnimator::Flip() {
    float delay = _tile->MoveDelayRate * 0.12f;
    const bool isLive = Service<ILivePVPService>()->IsConnected();
    // The opponent's rack isn't shown, so the tile is in its cell already.
    if (!isLive && node->Parent() == FindCell()->node) {
        co_await Drop(delay);
        co_return;
    }
    SetLifted(true);
    _viewModel->SetFaceDown(true);
    if (isLive) {
        MoveToCell();
        ApplyPose({});
    }
    // The face is changed while the width is 0, when the tile is seen from its edge and the change
    // can't be noticed.
    co_await AnimateLater(delay, {.at = {0, isLive ? 0.f : -20.f}, .scale = {0, 1.3f}}, 0.1f, QuadEaseIn);
    _viewModel->SetFaceDown(false);
    if (!isLive) {
        co_await AnimateTo({.at = {0, -50}, .scale = {1.7f, 1.7f}}, 0.12f, QuadEaseOut);
        // The tile changes its parent but not its place on the screen. The next AnimateTo()
        // therefore starts above the rack and becomes the flight to the square.
        MoveToCell();
    }
    co_await AnimateTo({.scale = {1.35f, 1.35f}}, 0.36f, CubicEaseInOut);
    co_await AnimateTo({}, 0.08f, QuadEaseIn);
    SetLifted(false);
    LexaroAudioConfig::PlaySound(LexaroAudioType::TileDrop);
    _routines.Start(Sparkle());
}

Routine TileAnimator::Swap() {
    // After the first delay, the three steps take 0.2 + 0.9 + 0.9 = 2 seconds with their pauses.
    // The tile returns to its own cell, not to the place where it vanished.
    co_await AnimateLater(_tile->MoveDelayRate, {.at = {0, 15}}, MoveSeconds, BounceEaseOut);
    co_await AnimateLater(0.5f, {.at = {400, 15}, .tint = ALPHA_HIDE_COLOR}, 0.4f, SineEaseIn);
    co_await AnimateFrom({.scale = ZeroSize}, 0.5f, 0.4f, BackEaseOut, {});
}

// ---- After a word was played ----

Routine TileAnimator::Dance() {
    using enum TileVisualState;
    auto tile = _tile;
    co_await Seconds(tile->DanceDelay);
    // Dance() itself runs in _routines and not as the movement, because PlayMovement() would stop
    // it here.
    PlayMovement(Hop());
    co_await _movement;
    // The state may have changed during the waits, and then it is left alone. RECENTLY_PLAYED
    // survives the dance; other turn start states become RECENTLY_USED.
    if (tile->VisualState == DANCE) {
        tile->SetTurnStartState(tile->TurnStartState == RECENTLY_PLAYED ? RECENTLY_PLAYED : RECENTLY_USED);
    }
    _routines.Start(Sparkle());
    if (tile->DanceScore > 0) co_await FlyScore();
    // Reported after the score has arrived, or right after the hop if there is no score. The
    // sparks aren't waited for.
    tile->RackUpFinished();
}

Routine TileAnimator::Hop() {
    SetLifted(true);
    co_await AnimateTo({.at = {0, 34}, .scale = {1.4f, 1.4f}, .turn = Random::Range(-7.f, 7.f)}, 0.14f);
    co_await AnimateTo({}, 0.12f, QuadEaseIn);
    SetLifted(false);
    LexaroAudioConfig::PlaySound(LexaroAudioType::ScatterPickup);
}

Routine TileAnimator::Sparkle() {
    Weak<Node> sparks = &GlobalTiles()->Sparks->Instantiate(node);
    co_await Seconds(0.6);
    sparks->Destroy();
}

Routine TileAnimator::FlyScore() {
    constexpr float secondsPerUnit = 0.0006f;
    Weak<Node> points = &GlobalTiles()->ScoreFlight->Instantiate(node);
    points->GetFirstInChildren<Label>(true)->text = Concat("+", _tile->DanceScore);
    const Vec2 from = Place()->WorldPosition().Flat();
    const Vec2 to = _tile->RackUpFlyLocation;
    float bend = Random::Range(-90.f, 90.f);
    // A way of 1000 units takes 0.6 seconds. Below about 667 units, the minimum of 0.4 applies, so
    // that short flights can still be seen.
    co_await AnimateProgress(
        std::max(0.4f, (to - from).Length() * secondsPerUnit), QuadEaseIn, [&](float progress) {
            // Both ends are in world coordinates, so the points keep to their path even if the
            // tile moves. The bend is greatest halfway, up to 90 units to either side.
            points->Place().SetWorldPosition(
                Lerp(from, to, progress) + Vec2{bend * 4 * progress * (1 - progress), 0});
        });
    points->Destroy();
}

}
