/*
 * Tells the effects of a tile's style what the tile is doing. Set raises a change only if a value
 * differs, and BoardTileFXVM then copies both values to its observables.
 */
#include "match/board/tiles/tile_effects.h"

#include "engine/template.h"

namespace Lexaro {

void BoardTileFXModel::Set(DragType drag, LandingType landing) {
    if (drag == DragState && landing == LandingState) return;
    DragState = drag;
    LandingState = landing;
    RaiseChange();
}

void BoardTileFXVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _dragState, _landingState);
    ViewModel::Fields(binder);
}

void BoardTileFXVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _dragState.Set(Model()->DragState);
    _landingState.Set(Model()->LandingState);
}

void BoardTileFXLoader::Show(const Ref<Template>& effect, const Ref<BoardTileFXModel>& model) {
    // The same template leaves the running effect alone, so frequent repaints don't restart it.
    // The model is ignored then too.
    const bool isSame = std::exchange(_effectTemplate, effect) == effect;
    if (isSame) return;
    if (_effect) _effect->Destroy();
    _effect = effect ? &effect->Instantiate(node) : nullptr;
    if (auto* effectView = _effect ? _effect->Get<BoardTileFXVM>() : nullptr) effectView->Bind(model);
}

}
