#include "match/core/score_pip_model.h"

#include "rules/play/tile_placement.h"

namespace Lexaro {

namespace {

void Tell(const Function<void(int)>& view, int value) {
    if (view) view(value);
}

}

void ScorePipModel::SetValues(int index, int score, bool lastPlayed, BoardSubmitState submitState) {
    IsValidWord.Set(submitState == BoardSubmitState::OK);
    SetSortingLayer(boardRenderLayer);
    SetIndex(index);
    SetScore(score);
    SetColorState(lastPlayed);
    ChangeState(ScorePipAnimationStates::IDLE);
}

void ScorePipModel::ClearValues() {
    SetSortingLayer(boardRenderLayer);
    SetIndex(-1);
    SetScore(0);
    ChangeState(ScorePipAnimationStates::HIDDEN);
}

void ScorePipModel::ChangeState(ScorePipAnimationStates newState) {
    using enum ScorePipAnimationStates;
    if (Index == -1) newState = HIDDEN;
    if (newState == AnimationState.Value()) return;
    AnimationState.Set(newState);
    if (newState == SCORE_OUTRO) AnimationState.Set(HIDDEN);
    if (newState != IDLE && newState != FORCE_IDLE) return;
    Tell(IndexChange, Index);
    Tell(LayerChange, _sortingLayer);
    Tell(ScoreChange, Score);
    AnimationState.Set(IDLE);
}

void ScorePipModel::Settle() {
    if (AnimationState.Value() != ScorePipAnimationStates::HIDDEN) {
        ChangeState(ScorePipAnimationStates::FORCE_IDLE);
    }
}

void ScorePipModel::SetColorState(bool lastPlayed) {
    using enum ScorePipColorStates;
    if (lastPlayed) {
        ColorState.Set(OPPONENT_TURN);
    } else {
        ColorState.Set(IsValidWord.Value() ? YOUR_TURN : ERROR);
    }
}

void ScorePipModel::ChangePipLayer(TileLayer layer) {
    PipLayer = layer;
    RaiseChange();
}

void ScorePipModel::SetSortingLayer(int layer) {
    if (layer == _sortingLayer) return;
    _sortingLayer = layer;
    Tell(LayerChange, layer);
}

void ScorePipModel::SetIndex(int index) {
    Index = index;
    Tell(IndexChange, index);
}

void ScorePipModel::SetScore(int score) {
    Score = score;
    Tell(ScoreChange, score);
}

}
