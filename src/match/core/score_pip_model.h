// The small bubble beside a word that shows its score.
#pragma once
#include "base/enum_names.h"
#include "engine/math.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/observable.h"
#include "match/core/api/enums/tiles.h"

namespace Lexaro {

enum class BoardSubmitState : int32_t;

enum class ScorePipColorStates : int32_t { YOUR_TURN = 0, OPPONENT_TURN = 1, ERROR = 2 };
ENUM_NAMES(ScorePipColorStates, YOUR_TURN, OPPONENT_TURN, ERROR)

enum class ScorePipAnimationStates : int32_t {
    HIDDEN = 0,
    SCORE_INTRO = 1,
    SCORE_FLY_UP = 2,
    SCORE_OUTRO = 3,
    IDLE = 4,
    PLACEMENT_SCALE_UP = 5,
    FORCE_IDLE = 6,  // IDLE, but the view gets all values again
};
ENUM_NAMES(ScorePipAnimationStates, HIDDEN, SCORE_INTRO, SCORE_FLY_UP, SCORE_OUTRO, IDLE, PLACEMENT_SCALE_UP,
    FORCE_IDLE)

class ScorePipModel : public ModelBase, public Tracked {
public:
    explicit ScorePipModel(TileLayer layer) : PipLayer(layer) {}

    int Index = -1;  // the square beside which it stands; -1 while it is hidden
    int Score = 0;
    TileLayer PipLayer;
    Observable<ScorePipColorStates> ColorState;
    Observable<ScorePipAnimationStates> AnimationState;
    Observable<bool> IsValidWord{true};
    Vec2 EdgeViewport;  // where it is on the screen, for the board's camera

    // Set by the view, which is called with the new value.
    Function<void(int)> LayerChange, IndexChange, ScoreChange;

    // `lastPlayed`: the score of the last turn, not of the tiles that are being laid.
    void SetValues(int index, int score, bool lastPlayed, BoardSubmitState submitState);
    void ClearValues();
    void ChangeState(ScorePipAnimationStates newState);  // the view calls it, too, after an animation
    void FinishAnimation();  // ends the animation that is running
    void SetColorState(bool lastPlayed);
    void ChangePipLayer(TileLayer layer);
    void SetSortingLayer(int layer);
    void SetIndex(int index);
    void SetScore(int score);

private:
    static constexpr int BoardRenderLayer = 9;
    int _sortingLayer = 0;
};

}
