/*
 * Draws one tile from its model and keeps the picture up to date. Binding connects the model's
 * events and then hands the model to the animator, which moves the node. Nearly every event ends
 * in Paint, which works out the whole look anew from the model, the tile styles and three things
 * kept by the view: the stamp, the light and whether the tile lies face down. Paint needs a bound
 * model, and so do the setters that call it.
 */
#include "match/board/tiles/tile_vm.h"

#include "base/culture.h"
#include "engine/label.h"
#include "engine/parts.h"
#include "engine/template.h"
#include "match/board/tiles/manifest_service.h"
#include "match/board/tiles/tile_animator.h"
#include "match/board/view/drop_targets.h"
#include "match/board/view/square_vm.h"
#include "match/board/view/stamp.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

using enum TileVisualState;

void TileVM::Describe(PartFields& f) {
    PART_FIELDS(f, TileVM, _animator, _shadow, _body, _topper, _stamp, _letter, _score, _behindFXLoader,
        _frontFXLoader, _premium, _squares);
}

// ---- Creating and removing views ----

TileVM& TileVM::Create(Node& parent) {
    return *Service<LexaroManifestService>()
                ->TileConfig()
                .GlobalTilesData->GlobalTile->Instantiate(&parent)
                .Get<TileVM>();
}

TileVM& TileVM::Show(Ref<TileModel> tile, GridLayout3D& grid) {
    auto& view = Create(*grid.node);
    // The grid has to be set before Bind, because binding also binds the animator, which uses it.
    view._animator->Grid = &grid;
    view.Bind(std::move(tile));
    return view;
}

TileVM& TileVM::Show(Ref<TileModel> tile, Node& parent) {
    auto& view = Create(parent);
    view.Bind(std::move(tile));
    return view;
}

void TileVM::RetryPlacement() {
    _animator->RetryPlacement();
}

void TileVM::Remove() {
    // Unbinding first disconnects the handlers and releases the animator from the model, so no
    // event can reach a view that is being removed.
    Unbind();
    node->SetActive(false);
    node->Destroy();
}

void TileVM::OnModelBind() {
    ViewModel::OnModelBind();
    auto& tile = *Model();
    _connections += tile.OnVisualState.Connect([this](TileVisualState state) { OnVisualState(state); });
    // A move changes the square under the tile, so the premium alone is painted again.
    _connections += tile.OnMove.Connect([this] { PaintPremium(); });
    _connections += tile.OnContent.Connect([this](const Text&) { Paint(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<TileConfigRegistered>([this](auto&) { Paint(); });
    tile.SetEnabledMovement(tile.IsPlayable);
    _animator->Bind(Model());
}

void TileVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _connections.Clear();
    // The animator is held weakly and may already be gone when the view is torn down.
    if (_animator) _animator->Bind(nullptr);
}

// ---- How the tile looks ----

void TileVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    Paint();
}

// These three states make even a tile that isn't playable movable, and any other state takes that
// away again. A playable tile keeps its current setting in the other states.
void TileVM::OnVisualState(TileVisualState state) {
    if (state == DEFAULT_RACK || state == PLACING || state == EXCHANGE_SALE) {
        Model()->SetEnabledMovement(true);
    } else if (!Model()->IsPlayable) {
        Model()->SetEnabledMovement(false);
    }
    Paint();
}

// True for a tile being placed, and for a dancing one that began the turn as RECENTLY_PLAYED.
// Paint shows both as PLACING, and neither can be stamped yet.
bool TileVM::WaitsToDance() const {
    auto& tile = *Model();
    return tile.VisualState == PLACING ||
        (tile.VisualState == DANCE && tile.TurnStartState == RECENTLY_PLAYED);
}

// A stamp is only for a tile that lies still on the board for good. One that is lifted, fading out
// or waiting to dance has to finish first.
bool TileVM::IsStampable() const {
    auto& tile = *Model();
    bool isAway = tile.AnimateState == TileAnimationType::INTRO_FADEOUT;
    return tile.IsBoard() && !tile.IsPlayable && !tile.IsGhost && !isAway && !WaitsToDance() &&
        !_animator->IsLifted();
}

bool TileVM::IsStamped() const {
    return _stamp->node->ActiveSelf();
}

void TileVM::SetStamp(const std::optional<StampCalculateData>& shape) {
    // The shape is updated even if the tile is already stamped, but a repaint follows only when
    // the stamp appears or goes.
    if (shape) _stamp->shape = *shape;
    if (IsStamped() == shape.has_value()) return;
    // The node's active flag is the only record of being stamped. Paint reads it through
    // IsStamped, so it has to change first.
    _stamp->node->SetActive(shape.has_value());
    Paint();
}

void TileVM::SetLight(Color light) {
    const bool isNew = std::exchange(_light, light) != light;
    if (isNew) Paint();
}

void TileVM::SetFaceDown(bool isFaceDown) {
    const bool isNew = std::exchange(_isFaceDown, isFaceDown) != isFaceDown;
    if (isNew) Paint();
}

void TileVM::Paint() {
    auto& tile = *Model();
    auto manifest = Service<LexaroManifestService>().Get();
    auto& config = manifest->TileConfig();
    auto& global = *config.GlobalTilesData;
    // An opponent's tile keeps that player's style until it has landed.
    const bool isArriving = tile.AnimateState == TileAnimationType::UI_FLIP &&
        tile.VisualState == RECENTLY_PLAYED && !IsStamped();
    // This local state selects the look and may differ from the model's. A RECENTLY_PLAYED tile
    // would get the global style, but while it arrives it is painted as DEFAULT_UI, which StyleOf
    // maps to OpponentTile.
    auto state = tile.VisualState;
    if (_isFaceDown || isArriving) {
        state = DEFAULT_UI;
    } else if (WaitsToDance()) {
        state = PLACING;
    }
    auto& style = config.StyleOf(state);
    const auto colors = config.ColorsOf(state);

    _shadow->node->SetActive(!IsStamped());
    if (IsStamped()) {
        _body->sprite = global.StampedFace;
    } else {
        _body->sprite = style.Body ? style.Body : global.Body;
    }
    // A special tile borrows only the body colour of RECENTLY_PLAYED. Its letter and score keep
    // the colours of the state.
    const bool isSpecial = tile.HasSpecialTile() && (tile.IsPlayable || state == PLACING);
    _body->color = (isSpecial ? config.ColorsOf(RECENTLY_PLAYED) : colors).MeshColor * _light;
    _stamp->color = _body->color;
    _topper->sprite = style.Topper;
    // On the board, the ornament would cover the tiles beside it.
    _topper->node->SetActive(style.Topper && !tile.IsBoard());
    const bool hasEffects = config.SettingsFXAreEnabled &&
        (tile.IsPlayable || tile.AnimateState == TileAnimationType::UI_FLIP) && !IsStamped();
    // Passing null removes a running effect, for example as soon as the tile is stamped.
    _behindFXLoader->Show(hasEffects ? style.BehindFX : nullptr, _animator->Effects);
    _frontFXLoader->Show(hasEffects ? style.FrontFX : nullptr, _animator->Effects);

    const bool hasLetter = !_isFaceDown && tile.IsValidContent();
    const Text letter = hasLetter ? Culture::Of(ToIsoString(tile.Locale)).ToUpper(tile.Content) : "";
    _letter->text = letter;
    // Two digits need more room. A score of 10 moves the letter 9 to the left instead of 4, and a
    // score size of 20 shrinks to 18. A score of 0 isn't written, so the letter stays in the
    // middle.
    const bool hasWideScore = tile.Score >= 10;
    _letter->maxFontSize = style.LetterSize > 0 ? style.LetterSize : global.LetterSize;
    // The letter moves to the left to make room for the score.
    float letterX = 0;
    if (hasWideScore) {
        letterX = -9;
    } else if (tile.Score != 0) {
        letterX = -4;
    }
    _letter->Rect()->anchoredPosition = style.LetterOffset + Vec2{letterX, 3};
    // A blank has its own letter colour, unless the tile is invalid or the style has ink, which
    // take precedence.
    _letter->color = tile.IsBlank && state != INVALID && style.InkColor.a == 0
        ? config.ColorsOf(BLANK_TILE).LabelColor
        : colors.LabelColor;
    _score->text = !_isFaceDown && tile.Score != 0 ? Concat(tile.Score) : "";
    const float scoreSize = style.ScoreSize > 0 ? style.ScoreSize : global.ScoreSize;
    _score->fontSize = scoreSize * (hasWideScore ? 0.9f : 1);
    _score->characterSpacing = hasWideScore ? -10 : -5;
    _score->Rect()->anchoredPosition = style.ScoreOffset + Vec2{21, -25};
    _score->color = colors.LabelColor;
    for (auto& label : {_letter, _score}) {
        label->font = style.Font.OrIfEmpty(global.Font);
        label->material = style.FontMaterial ? style.FontMaterial : global.FontMaterial;
    }
    node->name = hasLetter ? Concat("Tile ", letter) : "Tile";
    PaintPremium();
}

// Shows the premium of the square under the tile, as long as the tile belongs to the last word.
void TileVM::PaintPremium() {
    auto& premium = _squares->GetItem(Model()->Premium());
    // This tests the model's state, not the one Paint may have put in its place, because OnMove
    // also calls this method directly.
    const bool isOfLastWord = Model()->VisualState == PLACING || Model()->VisualState == DANCE ||
        Model()->VisualState == RECENTLY_PLAYED;
    _premium->node->SetActive(isOfLastWord && !premium.label.Empty());
    _premium->color = premium.color;
}

}
