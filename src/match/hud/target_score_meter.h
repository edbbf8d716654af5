// A bar that fills up to the score that the player has to reach in a game.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"

namespace Lexaro {

struct TargetScoreDataParcel;

struct TargetScoreMeterModel : Object {
    int Score = 0, TargetScore = 0;

    void Hydrate(const TargetScoreDataParcel& parcel, int currentScore);
    bool HasReachedTarget() const { return Score >= TargetScore; }
};

// How far the bar is filled, for views that follow it frame by frame.
struct TargetScoreMeterState : Object {
    float FillPercent = 0;
    int FrameScore = 0;
    bool IsFillComplete = false, IsRewarding = false;
    Ref<TargetScoreMeterModel> Model;
};

class TargetScoreMeterVM final : public ViewModel<TargetScoreMeterModel> {
public:
    enum class FillStates : int32_t { OFF = 0, GLOW = 1, FADE = 2 };

    static void Describe(PartFields& f);
    void Configure(float fillTime, bool enableGap, bool disableAudio, bool rackupAudio);
    void Play();  // fills the bar from the score that it shows to the model's score
    void Skip();
    void FlyUp();

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelBind() override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;

    Routine FillBar(int fromScore);
    void ShowStep(int fromScore, float progress);
    float PartOfTarget(int score) const;
    void PublishState();

    Observable<int> _score, _targetScore;
    Observable<float> _percent, _fillPercent, _glowPercent;
    Observable<FillStates> _fillState;
    Observable<bool> _targetReached, _fillComplete, _isRewarding, _showRewards, _showGap, _playAudio,
        _playRackupAudio, _scoreRackingUp;
    ObservableEvent _starEarned, _onScoreChanged, _scoreRackingUpComplete;
    Observable<Ref<TargetScoreMeterState>> OnUpdate;

    // From the screen file
    ObserverOf<ObservableValue> _source;
    ObserverOf<ObservableEvent> _playSource, _skipSource, _flyUpSource;
    ActionObserver _completeSource;
    float _fillTime = 3, _minCompleteTime = 1;  // seconds
    float _minFusePercent = 0.1f;               // the bar glows only above this
    bool _disableGap = false, _disableAudio = false, _rackupAudio = false, _autoPlay = true;

    Ref<TargetScoreMeterState> _state = Make<TargetScoreMeterState>();
    RoutineHandle _fillRoutine;
    bool _isSkipRequested = false, _hasCompleted = false;
    Connection _scoreConnection;
};
ENUM_NAMES(TargetScoreMeterVM::FillStates, OFF, GLOW, FADE)

// Loads the meter as soon as there is a model for it to show.
class TargetScoreMeterLoader final : public Component {
public:
    static void Describe(PartFields& f);

private:
    void OnStarted() override;
    void BindMeter();

    ObserverOf<ObservableValue> _source;
    AssetConfig _assetConfig;
    float _tweenTime = 0;
    bool _disableGap = false, _disableAudio = false, _rackupAudio = false;

    Ref<TargetScoreMeterModel> _model;
    Weak<TargetScoreMeterVM> _meter;
    Connection _loadConnection;
};

}
