/*
 * Shows a ScorePipModel as a bubble in the node above a square. Bind puts callbacks into the model
 * and pulls the current index and score; after that the model pushes its changes. The view also
 * writes back: it asks the model for the pop-up and idle states, which return through the bound
 * animation state.
 */
#include "match/hud/score_pip_vm.h"

#include "engine/parts.h"
#include "match/board/view/drop_targets.h"

namespace Lexaro {

void ScorePipVM::Describe(PartFields& f) {
    PART_FIELDS(f, ScorePipVM, _positionOffset, _edgeBottomOffset, _edgeTopOffset, _edgeRightOffset,
        _edgeLeftOffset, _backgroundTransform, _widths);
}

void ScorePipVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _score, _colorState, _animationState, _isValidWord, _layer, _triggerIdle);
}

void ScorePipVM::OnCreated() {
    _originalParent = node->Parent();
    _triggerIdle.Set([this] {
        // The model may be gone or in another state by the time the pop-up ends, so only a bubble
        // that is still scaling up becomes idle.
        if (_model && _animationState == ScorePipAnimationStates::PLACEMENT_SCALE_UP) {
            _model->ChangeState(ScorePipAnimationStates::IDLE);
        }
    });
}

void ScorePipVM::Bind(ScorePipModel& model) {
    // Takes the callbacks out of the previous model, which would otherwise keep driving this view.
    Unbind();
    _model = &model;
    _colorState.BindAdapter(model.ColorState);
    _animationState.BindAdapter(model.AnimationState);
    _isValidWord.BindAdapter(model.IsValidWord);
    model.IndexChange = Action<int>(this, &ScorePipVM::OnIndexChange);
    model.ScoreChange = Action<int>(this, &ScorePipVM::OnScoreChange);
    Refresh();
}

void ScorePipVM::Unbind() {
    if (_model) {
        _model->IndexChange = nullptr;
        _model->ScoreChange = nullptr;
    }
    _model = nullptr;
    _colorState.UnBindAdapter();
    _isValidWord.UnBindAdapter();
    _animationState.UnBindAdapter();
    _animationState.Set(ScorePipAnimationStates::HIDDEN);
    // Works without a model, because the path for -1 returns before it reads `_model`.
    OnIndexChange(-1);
}

void ScorePipVM::Refresh() {
    if (!_model) return;
    OnIndexChange(_model->Index);
    OnScoreChange(_model->Score);
}

void ScorePipVM::OnIndexChange(int index) {
    if (index == -1) {
        if (_originalParent && node->Parent() != _originalParent.Get()) {
            node->SetParent(_originalParent.Get(), false);
        }
        return;
    }
    _layer.Set(_model->PipLayer);
    auto* square = TileDropManager::GetDropTarget(_model->PipLayer, index);
    if (!square) return;
    // In the lower right corner of the board, x becomes `_edgeRightOffset` + 0 and y becomes
    // `_edgeBottomOffset` + 0.
    auto edgeOffset = [&](TileDropEdge edge, float offset) { return square->IsOnEdge(edge) ? offset : 0; };
    Node& newParent = square->NodeAbove();
    const bool isNewSquare = node->Parent() != &newParent;
    if (isNewSquare) node->SetParent(&newParent, false);
    newParent.SetSiblingIndex(int(newParent.Parent()->ChildCount()));  // above the marks of other squares
    const float x =
        edgeOffset(TileDropEdge::RIGHT, _edgeRightOffset) + edgeOffset(TileDropEdge::LEFT, _edgeLeftOffset);
    const float y =
        edgeOffset(TileDropEdge::BOTTOM, _edgeBottomOffset) + edgeOffset(TileDropEdge::TOP, _edgeTopOffset);
    Rect()->anchoredPosition = _positionOffset + Vec2(x, y);
    // A refresh on the same square doesn't replay the pop-up.
    if (isNewSquare) _model->ChangeState(ScorePipAnimationStates::PLACEMENT_SCALE_UP);
}

void ScorePipVM::OnScoreChange(int score) {
    _score.Set(Concat(score));
    if (!_backgroundTransform || _widths.empty()) return;
    // With three widths, "7" takes the first, "42" the second, and "128" and "1000" both the
    // third. The text has at least one character, so the index can't fall below 0.
    float width = _widths[std::min(_score.Value().Size(), _widths.size()) - 1];
    _backgroundTransform->sizeDelta = Vec2(width, _backgroundTransform->sizeDelta->y);
}

}
