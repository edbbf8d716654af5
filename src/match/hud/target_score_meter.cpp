/*
 * Animates a bar from the score it shows to the model's score. A score event or a model update
 * ends in OnModelUpdate, which calls Play if `_autoPlay` is set. Play starts the FillBar routine,
 * whose frames go through ShowStep; that sets the observables and publishes the state for views
 * that follow the bar. After the last step the routine waits a moment and then invokes the
 * complete action. The loader puts a meter on the screen and hands it the model.
 */
#include "match/hud/target_score_meter.h"

#include "base/numbers.h"
#include "engine/parts.h"
#include "framework/assets/api/asset_service.h"
#include "framework/binders/tween_equation.h"
#include "match/hud/api/score_events.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/ladder_parcels.h"

namespace Lexaro {

void TargetScoreMeterModel::Hydrate(const TargetScoreDataParcel& parcel, int currentScore) {
    Score = currentScore;
    TargetScore = parcel.TargetScore;
}

// ---- The meter ----

void TargetScoreMeterVM::Describe(PartFields& f) {
    PART_FIELDS(f, TargetScoreMeterVM, _source, _playSource, _skipSource, _flyUpSource, _completeSource,
        _fillTime, _minCompleteTime, _minFusePercent, _disableGap, _disableAudio, _rackupAudio, _autoPlay);
}

void TargetScoreMeterVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _score, _targetScore, _percent, _fillPercent, _glowPercent, _fillState,
        _targetReached, _fillComplete, _isRewarding, _showRewards, _showGap, _playAudio, _playRackupAudio,
        _scoreRackingUp, _starEarned, _onScoreChanged, _scoreRackingUpComplete, OnUpdate);
    ViewModel::Fields(binder);
}

// The audio flags reach the screen through OnModelBind, so on a bound meter they take effect at
// the next bind.
void TargetScoreMeterVM::Configure(float fillTime, bool enableGap, bool disableAudio, bool rackupAudio) {
    _fillTime = fillTime;
    _disableGap = !enableGap;
    _disableAudio = disableAudio;
    _rackupAudio = rackupAudio;
}

void TargetScoreMeterVM::OnStarted() {
    _source.BindModel([this](const Ref<Object>& model) { Bind(model); });
    _playSource.Bind([this] { Play(); });
    _skipSource.Bind([this] { Skip(); });
    _flyUpSource.Bind([this] { FlyUp(); });
}

void TargetScoreMeterVM::OnModelBind() {
    ViewModel::OnModelBind();
    _isRewarding.Set(false);
    _fillComplete.Set(false);
    _playAudio.Set(!_disableAudio);
    _playRackupAudio.Set(_rackupAudio);
    _scoreConnection = DomainEvents::RegisterDomainEventHandler<GameScoreUpdatedEvent>([this](auto& event) {
        // Events carry either a gain or a total. At a score of 40, a gain of 15 makes 55, and a
        // total of 55 that follows is dropped as nothing new.
        if (!event.IsAdditive && event.Score == Model()->Score) return;
        Model()->Score = event.Score + (event.IsAdditive ? Model()->Score : 0);
        if (event.IsAdditive) _onScoreChanged.Raise();
        // Called by hand, because Score is a plain field and writing it notifies nobody.
        OnModelUpdate();
    });
}

void TargetScoreMeterVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _targetScore.Set(Model()->TargetScore);
    _showGap.Set(false);
    if (_autoPlay) Play();
}

void TargetScoreMeterVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _scoreConnection = {};
    // The routine reads Model() after its waits, so it must not run on past the binding.
    _fillRoutine.Stop();
    for (auto* part : {&_percent, &_fillPercent, &_glowPercent}) part->Set(0);
    // The next model fills from 0. If its score is 0 too, Play finds nothing to do and no fill
    // starts.
    _score.Set(0);
    _fillState.Set(FillStates::OFF);
    _targetReached.Set(false);
    _scoreRackingUp.Set(false);
    OnUpdate.Set(nullptr);
}

void TargetScoreMeterVM::Play() {
    // An inactive meter keeps its old `_score`, so a later Play still fills the whole difference.
    if (!Model() || !IsActiveAndEnabled()) return;
    if (_score == Model()->Score) return;
    // From 30 to 80 the bar goes on from 30, but from 80 to 30 it starts again at 0, so it never
    // runs backwards.
    const int fromScore = _score > Model()->Score ? 0 : _score.Value();
    _fillRoutine.Stop();
    _fillRoutine = Start(FillBar(fromScore));
}

void TargetScoreMeterVM::Skip() {
    _isSkipRequested = true;
    if (_hasCompleted) FlyUp();
}

void TargetScoreMeterVM::FlyUp() {
    _isRewarding.Set(true);
    PublishState();
}

Routine TargetScoreMeterVM::FillBar(int fromScore) {
    _isSkipRequested = false;
    _scoreRackingUp.Set(_fillTime > 0 && Model()->Score > 0);
    // Starts at one frame's time, so the first step already moves the bar. With a fill time of 0
    // the loop is passed over and the final values appear at once.
    for (float time = Frame::Delta(); time < _fillTime && !_isSkipRequested; time += Frame::Delta()) {
        ShowStep(fromScore, TweenEquation::Evaluate(EquationEnum::SineEaseInOut, time / _fillTime));
        co_await NextFrame();
    }
    // Set before the last step, so that the state which ShowStep publishes has the full score and
    // this flag together.
    _fillComplete.Set(Model()->HasReachedTarget());
    ShowStep(fromScore, 1);
    // Comes after the last ShowStep, which may set GLOW again.
    if (_fillComplete || _fillState == FillStates::GLOW) _fillState.Set(FillStates::FADE);
    _showGap.Set(!_fillComplete && !_disableGap && _percent > _minFusePercent);
    if (_scoreRackingUp) _scoreRackingUpComplete.Raise();
    _scoreRackingUp.Set(false);

    co_await Seconds(_minCompleteTime);
    _hasCompleted = true;
    _completeSource.InvokeAction();
}

void TargetScoreMeterVM::ShowStep(int fromScore, float progress) {
    // With a target of 200, going from 50 to 100 at progress 0.5 shows a score of 75 and a fill of
    // 0.375.
    _score.Set(RoundToInt(float(fromScore) + progress * float(Model()->Score - fromScore)));
    _percent.Set(progress * PartOfTarget(Model()->Score));
    _fillPercent.Set(PartOfTarget(_score));
    _glowPercent.Set(_fillPercent);
    if (_fillPercent > _minFusePercent) _fillState.Set(FillStates::GLOW);
    bool wasReached = _targetReached;
    _targetReached.Set(_score > 0 && _score >= Model()->TargetScore);
    // Raised on the step that crosses the target: at a target of 100, the steps 90, 105 and 120
    // raise it at 105.
    if (_targetReached && !wasReached) _starEarned.Raise();
    PublishState();
}

float TargetScoreMeterVM::PartOfTarget(int score) const {
    // These two checks also cover a target of 0: no score gives 0, a positive score gives 1, and
    // the division is not reached.
    if (score <= 0) return 0;
    if (score >= Model()->TargetScore) return 1;
    return float(score) / float(Model()->TargetScore);
}

void TargetScoreMeterVM::PublishState() {
    // The same state object is filled again at each step, so whoever needs an older value has to
    // copy it.
    _state->FillPercent = _fillPercent;
    _state->FrameScore = _score;
    _state->IsFillComplete = _fillComplete;
    _state->IsRewarding = _isRewarding;
    _state->Model = Model();
    OnUpdate.Set(_state);
}

// ---- The loader ----

void TargetScoreMeterLoader::Describe(PartFields& f) {
    PART_FIELDS(f, TargetScoreMeterLoader, _source, _assetConfig, _tweenTime, _disableGap, _disableAudio,
        _rackupAudio);
}

void TargetScoreMeterLoader::OnStarted() {
    _source.BindModel([this](const Ref<Object>& model) {
        _model = model.As<TargetScoreMeterModel>();
        // An existing meter is bound again instead of loaded again, also when the new model is
        // null.
        if (_meter || !_model) return BindMeter();
        _loadConnection = Service<IAssetService>()->CreateGameObjectAsync(
            _assetConfig,
            [this](Node* createdNode) {
                // If no node was created, the meter stays empty and the next model starts another
                // load.
                _meter = createdNode ? createdNode->Get<TargetScoreMeterVM>() : nullptr;
                // Binds the model that is current now, which may have changed during the load.
                BindMeter();
            },
            node, AssetContext::GetParentContext(*this));
    });
}

void TargetScoreMeterLoader::BindMeter() {
    if (!_meter) return;
    // Comes before Bind, which can start the fill at once and needs the time and flags for it.
    _meter->Configure(_tweenTime, /*enableGap=*/!_disableGap, _disableAudio, _rackupAudio);
    _meter->Bind(_model);
}

}
