/*
 * Keeps the look of one square in step with its model. An update sets the sprite, colour and
 * label, and passes the state of each mark to ShowMark, which creates, shapes and fades it.
 * Special animations arrive through a separate signal and run as routines that move and scale the
 * node, starting and ending at the place of the cell. Unbinding ends the connections, routines and
 * marks, so that the view can take another square.
 */
#include "match/board/view/square_vm.h"

#include "engine/label.h"
#include "engine/parts.h"
#include "framework/binders/color_multiplier.h"
#include "match/board/api/board_events.h"
#include "match/board/view/drop_targets.h"
#include "match/board/view/motion.h"
#include "match/board/view/stamp.h"
#include "match/core/board_tiles.h"

namespace Lexaro {

namespace {

// Starts from the current colour, so a fade that replaces an unfinished one goes on without a
// jump. The node has to be active even for fading out, and is switched off only when the target is
// transparent.
Routine FadeMark(Weak<StampImage> image, Color to) {
    Color from = image->color;
    image->node->SetActive(true);
    co_await AnimateProgress(
        0.12f, EquationEnum::QuadEaseOut, [&](float progress) { image->color = Lerp(from, to, progress); });
    image->node->SetActive(to.a > 0);
}

}

// ---- What squares look like ----

void BoardSquareItem::Describe(PartFields& f) {
    PART_FIELDS(f, BoardSquareItem, state, image, color, label, labelColor);
}

void SquareOutlineData::Describe(PartFields& f) {
    PART_FIELDS(f, SquareOutlineData, stamp, color);
}

void BoardSquareConfig::Describe(PartFields& f) {
    PART_FIELDS(f, BoardSquareConfig, _squares);
    f.Field("changing", &BoardSquareConfig::Changing);
    f.Field("hover", &BoardSquareConfig::Hover);
    f.Field("outline", &BoardSquareConfig::Outline);
    f.Field("wordRadar", &BoardSquareConfig::WordRadar);
    f.Field("radarFrame", &BoardSquareConfig::RadarFrame);
    f.Field("highlight", &BoardSquareConfig::Highlight);
}

// The first item is the fallback, so the list must not be empty: at(0) would throw.
const BoardSquareItem& BoardSquareConfig::GetItem(SquareModifier modifier) const {
    auto item = std::ranges::find(_squares, modifier, &BoardSquareItem::state);
    return item == _squares.end() ? _squares.at(0) : *item;
}

// ---- The view ----

void SquareVM::Describe(PartFields& f) {
    PART_FIELDS(f, SquareVM, _config, _image, _label, _light);
}

void SquareVM::Show(Ref<SquareModel> square, BoardTiles& board) {
    // Set before Bind, because ShowMark needs the board's squares as soon as an update shows a
    // mark.
    _board = &board;
    Bind(std::move(square));
    if (HasModel()) MoveToCell();
}

// Takes position and scale from the cell's drop target, which must exist by now. It also undoes
// what an animation has changed, including the raised drawing order.
void SquareVM::MoveToCell() {
    auto& cell = *TileDropManager::GetDropTarget(TileLayer::BOARD, Model()->Index)->Rect();
    Rect()->anchoredPosition = *cell.anchoredPosition;
    Rect()->scale = *cell.scale;
    node->Get<Foreground>()->enabled = false;
}

void SquareVM::SetLight(Color light) {
    _light->color = light;
}

void SquareVM::OnModelBind() {
    ViewModel::OnModelBind();
    _animated =
        Model()->OnSpecialAnimation.Connect([this](auto& animation) { _routines.Start(Animate(animation)); });
}

void SquareVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& square = *Model();
    auto& look = _config->GetItem(square.Modifier);
    node->name = square.FtueGameObjectName.OrIfEmpty(Concat("Square ", square.Index));
    _image->enabled = !square.IsHidden;
    // The template goes before the modifier here: a square with a changing premium has its own
    // sprite whatever its present modifier is.
    _image->sprite = square.Template == SquareTemplate::RandomPremiumSquare ? _config->Changing : look.image;
    _image->color = look.color.WithAlpha(square.IsDisabled ? 0.25f : 1);
    _label->node->SetActive(!look.label.Empty() && !square.IsHidden && !square.IsDisabled);
    if (!look.label.Empty()) _label->text = look.label.Localize();
    _label->color = look.labelColor;
    FollowBoardState(square.Modifier == SquareModifier::START);

    ShowMark(
        _highlight, _config->Highlight, square.Highlight.State == GlowStates::ON, square.Highlight.Squares);
    // The radar has two marks with the same state: this one is a child of the square itself, while
    // the frame goes to the node above the cell.
    ShowMark(_wordRadar, _config->WordRadar, square.WordRadar.State == GlowStates::ON,
        square.WordRadar.Squares, node);
    ShowMark(
        _radarFrame, _config->RadarFrame, square.WordRadar.State == GlowStates::ON, square.WordRadar.Squares);
    ShowMark(_outline, _config->Outline, square.Outline.State == GlowStates::ON, square.Outline.Squares);
    // Borrows the shape of the hover mark, but the model chooses the colour.
    ShowMark(_feedback, {_config->Hover.stamp, square.EducationFeedbackColor},
        square.EducationFeedback.State == GlowStates::ON, square.EducationFeedback.Squares);
    // The empty group makes all four corners outer ones, so the mark is a closed shape around this
    // square alone.
    ShowMark(_hover, _config->Hover, square.IsTileHovering, {});
}

void SquareVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _animated = {};
    _boardState = {};
    // Stopped before the marks are destroyed, because a running fade still uses their images.
    _routines.StopAll();
    for (Mark* mark : {&_hover, &_outline, &_wordRadar, &_radarFrame, &_highlight, &_feedback}) {
        // Most marks hang on the cell's node above, not on this view, so they have to be removed
        // one by one.
        if (mark->image) mark->image->node->Destroy();
        *mark = {};
    }
}

// A mark that disappears keeps its shape while it fades out.
void SquareVM::ShowMark(
    Mark& mark, const SquareOutlineData& look, bool isOn, std::span<const int> group, Node* parent) {
    if (isOn && !mark.image) {
        Node& markNode = Node::New("Mark",
            parent ? parent : &TileDropManager::GetDropTarget(TileLayer::BOARD, Model()->Index)->NodeAbove());
        markNode.SetSiblingIndex(0);
        mark.image = &markNode.Add<StampImage>();
        mark.image->sprite = look.stamp;
        mark.image->color = look.color.WithAlpha(0);
        mark.image->raycastTarget = false;
    }
    // Done on each update and before the comparison of colours, since the group can change while
    // the colour stays the same.
    if (isOn) mark.image->shape = StampCalculateData::Calculate(Model()->Index, group, _board->Squares);
    Color color = isOn ? look.color : mark.color.WithAlpha(0);
    // A mark that was never shown has a transparent colour already, so it returns here and
    // FadeMark never gets a missing image.
    const bool isSame = std::exchange(mark.color, color) == color;
    if (isSame) return;
    // Two fades at once would both write the colour.
    mark.fading.Stop();
    mark.fading = _routines.Start(FadeMark(mark.image, color));
}

// Only the start square follows the board's state: it moves at the beginning of a turn to show where the
// first word goes.
void SquareVM::FollowBoardState(bool follows) {
    if (!follows) {
        _boardState = Connection();
        return;
    }
    _boardState = DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>([this](auto& event) {
        // The state can be announced again during a pulse; a second routine would compete for the
        // node's scale.
        if (event.State == BoardManagerStates::READY_SELF_PLAYER && !_pulsing.IsRunning()) {
            _pulsing = _routines.Start(PulseUntilCovered());
        }
    });
}

Routine SquareVM::PulseUntilCovered() {
    // Looks for a tile before each beat, so a beat that has begun is finished. A beat takes 0.6 s
    // of delay and 0.3 s of movement, so three take about 2.7 s.
    for (int beats = 0; beats < 3 && _board && !_board->GetTile(Model()->Index, TileLayer::BOARD); ++beats) {
        co_await Animate(
            {.SquareAnimationType = SquareAnimationType::ACTIVATE, .Delay = 0.6f, .Callback = {}});
    }
}

Routine SquareVM::Animate(SquareAnimationModel animation) {
    using enum SquareAnimationType;
    constexpr float pi = 3.14159265f;
    co_await Seconds(animation.Delay);
    const auto kind = animation.SquareAnimationType;
    // A spinning square shows its new look from the moment when it is seen edge-on.
    bool isUpToDate = kind != SPIN;
    if (isUpToDate) OnModelUpdate();
    // Position and size are read below as the resting values, so whatever another animation left
    // behind must be reset first.
    MoveToCell();
    node->SetSiblingIndex(int(node->Parent()->ChildCount()));
    const bool isFlying = kind == FLY;
    node->Get<Foreground>()->enabled = isFlying;
    auto* origin = TileDropManager::GetDropTarget(TileLayer::BOARD, animation.FlyingFromIndex);
    const Vec2 to = Rect()->anchoredPosition;
    // Without a square to fly from, start and end are the same and the node stays in place.
    const Vec2 from = origin ? *origin->Rect()->anchoredPosition : to;
    const float size = Place()->scale->x;
    float seconds = 0.6f;
    if (kind == NONE) {
        // AnimateProgress then makes just its final step, and the callback still follows.
        seconds = 0;
    } else if (kind == ACTIVATE) {
        seconds = 0.3f;
    }
    co_await AnimateProgress(seconds, EquationEnum::QuadEaseInOut, [&](float progress) {
        // A spin's width follows |cos(2π · progress)|, which is first 0 at 0.25. Frames rarely hit
        // that value exactly, hence the comparison with >= and the flag.
        if (progress >= 0.25f && !isUpToDate) {
            isUpToDate = true;
            OnModelUpdate();
        }
        // A flying premium grows out of the tile that covers its generator.
        const float growth = isFlying ? std::min(1.f, 5 * progress) : 1;
        // Swells to 1.4 times the size at half the way and returns to normal at the end. In
        // flight, progress 0.1 gives 0.5 · 1.12, about 0.56 of the size; from 0.2 on the growth is
        // complete.
        const float swollenSize = size * growth * (1 + 0.4f * std::sin(pi * progress));
        Rect()->anchoredPosition = Lerp(from, to, progress);
        Place()->scale =
            Vec3(swollenSize * (kind == SPIN ? std::abs(std::cos(2 * pi * progress)) : 1), swollenSize, 1);
    });
    MoveToCell();
    // Comes last, when the square is at rest in its cell.
    if (animation.Callback) animation.Callback(Model()->Index);
}

}
