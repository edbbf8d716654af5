// The views of the quick word booster: the wheel, the spark that flies from the wheel to the word's place on
// the board, and the offer of another spin.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/view_model.h"
#include "match/hud/boosts/quick_word.h"

namespace Engine {
class CanvasGroup;
class Image;
}

namespace Lexaro {

// One slice of the wheel. Angles are in degrees, clockwise from the top.
struct WheelSliceModel : ModelBase {
    int Score = 0;
    int Rank = 0;  // 0 for the best score
    float SumWeight = 0;  // how much of the wheel lies before this slice, from 0 to 1
    float FillPercentage = 0;  // how much of the wheel this slice takes, from 0 to 1

    float Angle() const { return FillPercentage * 180; }  // from an edge of the slice to its middle

    static std::vector<Ref<WheelSliceModel>> Of(const Wheel& wheel);
};

// How far the wheel turns to stop at a random place in the slice with that score.
float SpinDegrees(const std::vector<Ref<WheelSliceModel>>& slices, int score);

class QuickWordWheelVM final : public ViewModel<QuickWordV2Model, QuickWordV2Controller> {
public:
    static AssetConfig Asset() { return {"Lexaro_Boost_QuickWord_SpinWheel", "globals/prefabs.ab"}; }
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;
    Routine OpenWheel();
    Routine SpinWheel();
    Routine FlyTo(int square);
    // `presence`: 0 hides the wheel, 1 shows it. While the wheel opens, it swings a little above 1.
    void ShowStage(float presence);

    ObservableList<Ref<WheelSliceModel>> _slices;
    Observable<QuickWordV2State> _state{QuickWordV2State::HIDE};
    Observable<int> _respinPrice;
    Observable<bool> _canAfford, _costsIAC;
    Observable<Action<>> _onRespin, _closeRespin;

    Weak<CanvasGroup> _stage;  // everything that covers the board
    Weak<Node> _wheel, _disc, _pointer, _trail, _trailEndExplosion;
    float _spinSeconds = 2.4f;
    float _spinDegrees = 0;
    bool _isBoardCovered = false;  // hides the offer of another spin
    Connection _coverConnection;
};

class QuickWordWheelSliceVM final : public ViewModel<WheelSliceModel> {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnLateTick() override;

    Observable<int> _score;
    std::vector<Color> _colorsList;  // by rank
    Weak<Image> _sliceImage;
    Weak<Node> _numberTransform, _number;
};

}
