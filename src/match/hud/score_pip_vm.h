// The bubble with a word's score. It sits on the corner of a square and moves along with the square.
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "match/core/score_pip_model.h"

namespace Lexaro {

class ScorePipVM : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    // `model` belongs to the board model, which may be destroyed before or after this view.
    void Bind(ScorePipModel& model);
    void Unbind();
    void Refresh();

protected:
    void Fields(ObservableBinder& binder) override;

private:
    void OnCreated() override;
    void OnIndexChange(int index);  // -1: the bubble is on no square
    void OnScoreChange(int score);

    Observable<Text> _score;
    Observable<ScorePipColorStates> _colorState;
    Observable<ScorePipAnimationStates> _animationState;
    Observable<bool> _isValidWord;
    Observable<TileLayer> _layer;
    Observable<Action<>> _triggerIdle;  // called when the bubble has popped up

    // From the screen file, in hundredths of a square
    Vec2 _positionOffset;
    // Move the bubble onto the board when its square lies at an edge.
    float _edgeBottomOffset = 0, _edgeTopOffset = 0, _edgeRightOffset = 0, _edgeLeftOffset = 0;
    Weak<RectTransform> _backgroundTransform;
    std::vector<float> _widths;  // for one digit, for two, and for more

    Weak<ScorePipModel> _model;
    Weak<Node> _originalParent;  // the parent while the bubble is on no square
};

}
