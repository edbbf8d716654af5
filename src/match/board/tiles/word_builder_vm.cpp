/*
 * Shows a word as a row of tiles that is narrowed to fit, then brings the tiles in one at a time.
 * Binding lays out the row, creates the tile views and starts a routine, which animates them in
 * order and hangs the pip on the last cell. Unbinding stops the routine and removes the views.
 */
#include "match/board/tiles/word_builder_vm.h"

#include "engine/parts.h"
#include "match/board/tiles/tile_vm.h"
#include "match/board/view/drop_targets.h"

namespace Lexaro {

void WordBuilder3DVM::Describe(PartFields& f) {
    PART_FIELDS(f, WordBuilder3DVM, _gridWord, _pipTransform, _maxWidth);
}

void WordBuilder3DVM::Fields(ObservableBinder& binder) {
    FIELDS(binder, _wordScore);
    ViewModel::Fields(binder);
}

void WordBuilder3DVM::OnModelBind() {
    ViewModel::OnModelBind();
    auto& word = *Model();
    int length = int(word.Letters.size());
    _wordScore.Set(word.TotalScore);
    if (_pipTransform) _pipTransform->SetActive(false);
    if (length == 0) return;

    // Measured once, because SetSize below overwrites the height: after a word shrunk to 72, a
    // shorter word would otherwise start from 72 too.
    if (_tileSize == 0) _tileSize = _gridWord->Rect()->Size().y;
    float side = std::min(_tileSize, std::floor(_maxWidth / float(length)));
    _gridWord->Rect()->SetSize({side * float(length), side});
    _gridWord->Arrange(length, 1, TileLayer::CUSTOM);
    for (int index = 0; auto& letter : word.Letters) {
        auto tile = Make<TileModel>(letter.Content, letter.Score, word.Locale, letter.Score == 0, index++, TileLayer::CUSTOM);
        tile->VisualState = TileVisualState::DEFAULT_RACK;
        tile->AnimateState = TileAnimationType::MATCH_SUMMARY_HIDE;
        _tiles.push_back(&TileVM::Show(tile, *_gridWord));
    }
    _routines.Start(Build());
}

void WordBuilder3DVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    // Stopped before _tiles is emptied, since Build may be suspended in the middle of its loop
    // over that vector.
    _routines.StopAll();
    for (auto& tile : std::exchange(_tiles, {})) {
        if (tile) tile->Remove();
    }
}

Routine WordBuilder3DVM::Build() {
    co_await Seconds(0.6);
    for (auto& tile : _tiles) {
        tile->Model()->SetAnimationState(TileAnimationType::INTRO_SHOW, true);
        co_await Seconds(0.08);
    }
    if (!_pipTransform || _tiles.size() < 2) co_return;
    _pipTransform->SetParent(&_gridWord->GetDropTargets().back()->Above(), false);
    _pipTransform->Place().position = Vec3(35, -50);
    _pipTransform->SetActive(true);
}

}
