// The quick word on the screen: its wheel, the spark that flies from there to the word's place, and the offer of another spin.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/view_model.h"
#include "match/hud/boosts/quick_word.h"

namespace Engine {
class CanvasGroup;
class Image;
}

namespace Lexaro {

// Angles are clockwise from the top, in degrees.
struct WheelSliceModel : ModelBase {
    int Score = 0;
    int Rank = 0;  // 0: the best
    float SumWeight = 0;  // the share of the wheel before it
    float FillPercentage = 0;  // its own

    float Angle() const { return FillPercentage * 180; }  // from an edge to its middle

    static std::vector<Ref<WheelSliceModel>> Of(const Wheel& wheel);
};

// How far a wheel turns to stop somewhere in the slice with that score.
float SpinDegrees(const std::vector<Ref<WheelSliceModel>>& slices, int score);

class QuickWordWheelVM final : public ViewModel<QuickWordV2Model, QuickWordV2Controller> {
public:
    static AssetConfig Asset() { return {"Lexaro_Boost_QuickWord_SpinWheel", "globals/prefabs.ab"}; }
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;
    Routine Open();
    Routine Spin();
    Routine FlyTo(int square);
    void Pose(float presence);

    ObservableList<Ref<WheelSliceModel>> _slices;
    Observable<QuickWordV2State> _state{QuickWordV2State::HIDE};
    Observable<int> _respinPrice;
    Observable<bool> _canAfford, _costsIAC;
    Observable<Action<>> _onRespin, _closeRespin;

    Weak<CanvasGroup> _stage;  // all that covers the board
    Weak<Node> _wheel, _disc, _pointer, _trail, _trailEndExplosion;
    float _spinSeconds = 2.4f;
    float _spinDegrees = 0;
    bool _isBoardCovered = false;  // then nothing is offered
    Connection _covering;
};

class QuickWordWheelSliceVM final : public ViewModel<WheelSliceModel> {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<int> _score;
    std::vector<Color> _colorsList;  // by rank
    Weak<Image> _sliceImage;
    Weak<Node> _numberTransform;
};

}
