/*
 * Turns raw progress counts into fractions for a bar and passes them on to screens. The models
 * keep plain integers, and their update methods end with RaiseChange. Each view model gets its
 * model through `_observer`, and OnModelUpdate then copies the model's values into the observables
 * that Fields lists. A bar with milestones gives every milestone an equal share, however far apart
 * the targets are.
 */
#include "framework/shell/progress_model.h"

#include "base/culture.h"
#include "engine/parts.h"

namespace Harbix {

// The place of `at` between `from` and `to`, from 0 to 1. If both are equal, the result is 0 below them, and
// 1 from there on.
static float FractionBetween(int at, int from, int to) {
    // Without this case, the division below would be by zero.
    if (from == to) return at >= to;
    // Widening to 64 bits before subtracting avoids int overflow. For 15 between 10 and 30, this
    // is 5 / 20 = 0.25.
    return std::clamp(float(double(int64_t(at) - from) / double(int64_t(to) - from)), 0.f, 1.f);
}

float ProgressModel::CalculateFraction(int progress) const {
    // A goal of 0 keeps the bar empty. Without this case, 0 of 0 would give a full one.
    return ProgressGoal == 0 ? 0 : FractionBetween(progress, InitialProgress, ProgressGoal);
}

void ProgressModel::ForceUpdateProgress(int progress) {
    Progress = progress;
    RaiseChange();
}
void ProgressModel::Acknowledge() {
    ProgressAcknowledged = Progress;
    RaiseChange();
}
void ProgressModel::ResetAcknowledge() {
    ProgressAcknowledged = 0;
    RaiseChange();
}

void MilestonesListModel::Add(const Ref<MilestoneModel>& milestone) {
    // Only the newest milestone may have IsLast, so the previous one loses it first.
    if (!Milestones.empty()) Milestones.back()->IsLast = false;
    Milestones.push_back(milestone);
    milestone->IsLast = true;
}

// With targets 10 and 50, a progress of 30 has passed one milestone and is halfway to the next: (1
// + 20 / 40) / 2 = 0.75.
float MilestonesListModel::CalculateFraction(int progress) const {
    if (progress <= 0) return 0;
    float passedMilestones = 0;
    for (int previousTarget = 0; auto& milestone : Milestones) {
        // The search stops at the first target not below `progress`, so the targets must ascend.
        if (milestone->Target >= progress) {
            return (passedMilestones + FractionBetween(progress, previousTarget, milestone->Target)) /
                float(Milestones.size());
        }
        previousTarget = milestone->Target;
        ++passedMilestones;
    }
    // Beyond the last target the bar is full, but a list without milestones gives 0.
    return !Milestones.empty();
}

// ---- View models ----

void ProgressVM::Describe(PartFields& f) {
    PART_FIELDS(f, ProgressVM, _observer);
}

void ProgressVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _progressPercent, _isComplete, _currentQuantity, _totalQuantity, _textKey,
        _textPercentage, _nonAcknowledgedProgress, _needed, _acknowledgedProgress,
        _acknowledgedProgressPercent);
    ViewModel::Fields(binder);
}

void ProgressVM::OnStarted() {
    _observer.BindModel([this](const Ref<Object>& model) { Bind(model); });
}

void ProgressVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& model = *Model();
    constexpr bool forceSet = true;  // notifies the views of unchanged values, too
    // Both quantities count from InitialProgress: with 10 at the start, 15 now and a goal of 30,
    // the text gets 5 and 20.
    int current = model.Progress - model.InitialProgress;
    int total = model.ProgressGoal - model.InitialProgress;
    _progressPercent.Set(model.Percentage(), forceSet);
    _isComplete.Set(model.IsComplete(), forceSet);
    _currentQuantity.Set(current, forceSet);
    _totalQuantity.Set(total, forceSet);
    _nonAcknowledgedProgress.Set(model.NonAcknowledgedProgress(), forceSet);
    // Stays at 0 once the goal is exceeded.
    _needed.Set(std::max(model.ProgressGoal - model.Progress, 0), forceSet);
    _acknowledgedProgress.Set(model.ProgressAcknowledged, forceSet);
    _acknowledgedProgressPercent.Set(model.AcknowledgedPercentage(), forceSet);
    _textKey.Set(Format(model.ProgressbarTextKey.Localize(), current, total));
    _textPercentage.Set(FormatPercentage(RoundToInt(model.Percentage() * 100)));
}

void MilestoneVM::Describe(PartFields& f) {
    PART_FIELDS(f, MilestoneVM, _observer);
}

void MilestoneVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _reward, _isCollected, _isCompleted, _target, _isLast);
    ViewModel::Fields(binder);
}

void MilestoneVM::OnStarted() {
    _observer.BindModel([this](const Ref<Object>& model) { Bind(model); });
}

void MilestoneVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _reward.Set(Model()->Reward);
    _target.Set(Model()->Target);
    _isCollected.Set(Model()->IsCollected);
    _isCompleted.Set(Model()->IsCompleted);
    _isLast.Set(Model()->IsLast);
}

void MilestonesListVM::Describe(PartFields& f) {
    PART_FIELDS(f, MilestonesListVM, _observer);
}

void MilestonesListVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _milestoneAsset, _milestones);
    ViewModel::Fields(binder);
}

void MilestonesListVM::OnStarted() {
    _observer.BindModel([this](const Ref<Object>& model) { Bind(model); });
}

void MilestonesListVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _milestoneAsset.Set(Model()->MilestoneAsset);
    // Without this, each further update would append all the milestones again.
    _milestones.Clear();
    for (auto& milestone : Model()->Milestones) _milestones.Add(milestone);
}

}
