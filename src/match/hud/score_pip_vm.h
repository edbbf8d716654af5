// The bubble with a word's score. It sits on the corner of a square, and goes wherever that goes.
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "match/core/score_pip_model.h"

namespace Lexaro {

class ScorePipVM : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    void Bind(ScorePipModel& model);  // which is part of the board model: it may go before or after
    void Unbind();
    void Refresh();

protected:
    void Fields(ObservableBinder& binder) override;

private:
    void OnCreated() override;
    void OnIndexChange(int index);
    void OnScoreChange(int score);

    Observable<Text> _score;
    Observable<ScorePipColorStates> _colorState;
    Observable<ScorePipAnimationStates> _animationState;
    Observable<bool> _isValidWord;
    Observable<TileLayer> _layer;
    Observable<Action<>> _triggerIdle;  // the view has popped up

    // From the file, in hundredths of a square
    Vec2 _positionOffset;
    // keep it on the board
    float _edgeBottomOffset = 0, _edgeTopOffset = 0, _edgeRightOffset = 0, _edgeLeftOffset = 0;
    Weak<RectTransform> _backgroundTransform;
    std::vector<float> _widths;  // for one digit, two, more

    Weak<ScorePipModel> _model;
    Weak<Node> _home;  // where it waits while it is on no square
};

}
