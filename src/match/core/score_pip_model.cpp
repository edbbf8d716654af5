/*
 * Holds what a score bubble shows and passes it on in two ways: colour, animation and validity
 * through observables, and index, layer and score through callbacks that may be unset. SetValues
 * fills everything and then asks for IDLE, while ClearValues takes the index away and hides the
 * bubble.
 */
#include "match/core/score_pip_model.h"

#include "rules/play/tile_placement.h"

namespace Lexaro {

namespace {

void NotifyView(const Function<void(int)>& view, int value) {
    if (view) view(value);
}

}

void ScorePipModel::SetValues(int index, int score, bool lastPlayed, BoardSubmitState submitState) {
    // Must come before SetColorState, which reads it to choose between YOUR_TURN and ERROR.
    IsValidWord.Set(submitState == BoardSubmitState::OK);
    SetSortingLayer(BoardRenderLayer);
    SetIndex(index);
    SetScore(score);
    SetColorState(lastPlayed);
    ChangeState(ScorePipAnimationStates::IDLE);
}

void ScorePipModel::ClearValues() {
    SetSortingLayer(BoardRenderLayer);
    SetIndex(-1);
    SetScore(0);
    ChangeState(ScorePipAnimationStates::HIDDEN);
}

void ScorePipModel::ChangeState(ScorePipAnimationStates newState) {
    using enum ScorePipAnimationStates;
    // Without a square the bubble can't appear, whatever state is asked for. SetValues therefore
    // sets the index before the state.
    if (Index == -1) newState = HIDDEN;
    if (newState == AnimationState.Value()) return;
    AnimationState.Set(newState);
    // Observers see the outro first and then HIDDEN, which is the state that stays.
    if (newState == SCORE_OUTRO) AnimationState.Set(HIDDEN);
    if (newState != IDLE && newState != FORCE_IDLE) return;
    NotifyView(IndexChange, Index);
    NotifyView(LayerChange, _sortingLayer);
    NotifyView(ScoreChange, Score);
    AnimationState.Set(IDLE);
}

void ScorePipModel::FinishAnimation() {
    if (AnimationState.Value() != ScorePipAnimationStates::HIDDEN) {
        // Plain IDLE would be ignored if the bubble is idle already. FORCE_IDLE passes that check,
        // sends all values again and ends as IDLE.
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
    NotifyView(LayerChange, layer);
}

void ScorePipModel::SetIndex(int index) {
    Index = index;
    NotifyView(IndexChange, index);
}

void ScorePipModel::SetScore(int score) {
    Score = score;
    NotifyView(ScoreChange, score);
}

}
