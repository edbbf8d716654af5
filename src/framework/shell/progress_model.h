// The player's progress towards a goal, with or without milestones on the way.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"

namespace Harbix {

// Keeps only counts and computes fractions and completion when asked, so these can't become stale.
// The fields are plain integers: writing one directly notifies nobody, unlike the methods that
// call RaiseChange.
class ProgressModel : public ModelBase {
public:
    int InitialProgress = 0;  // where the progress bar begins
    int Progress = 0;
    // At 0, CalculateFraction returns 0 for any progress.
    int ProgressGoal = 0;
    int ProgressAcknowledged = 0;  // the progress that the player has already seen
    LocalizableString ProgressbarTextKey{"GENERIC_COUNT"_text};

    ProgressModel() = default;
    // InitialProgress is no parameter. It stays 0 unless it is set afterwards.
    ProgressModel(int progress, int progressGoal, int progressAcknowledged = 0)
        : Progress(progress), ProgressGoal(progressGoal), ProgressAcknowledged(progressAcknowledged) {}

    // Percentage and AcknowledgedPercentage both go through this, so one override changes both.
    virtual float CalculateFraction(int progress) const;  // 0 to 1
    float Percentage() const { return CalculateFraction(Progress); }
    float AcknowledgedPercentage() const { return CalculateFraction(ProgressAcknowledged); }
    // Compares the counts, not the fraction: 0 of 0 is complete, although its fraction is 0.
    bool IsComplete() const { return Progress >= ProgressGoal; }
    bool IsAcknowledgedComplete() const { return ProgressAcknowledged >= ProgressGoal; }
    // Negative if Progress has fallen below what was acknowledged.
    int NonAcknowledgedProgress() const { return Progress - ProgressAcknowledged; }

    // These call RaiseChange.
    void ForceUpdateProgress(int progress);
    // Leaves NonAcknowledgedProgress at 0.
    void Acknowledge();
    // Sets the acknowledged count to 0, not to InitialProgress.
    void ResetAcknowledge();
};

struct MilestoneModel : ModelBase {
    int Target = 0;  // the progress at which the milestone is reached
    Ref<AssetConfig> Reward;  // the asset that shows the reward
    bool IsCompleted = false, IsCollected = false;
    // Maintained by MilestonesListModel::Add.
    bool IsLast = false;
};

struct MilestonesListModel : ModelBase {
    // Must be in ascending order of Target, because CalculateFraction measures each stretch from
    // the target before it. Fill it through Add, which doesn't sort but keeps IsLast right.
    std::vector<Ref<MilestoneModel>> Milestones;
    Ref<AssetConfig> MilestoneAsset;  // the view of a milestone

    void Add(const Ref<MilestoneModel>& milestone);
    float CalculateFraction(int progress) const;  // for a bar with equal distances between the milestones
};

// Takes its fraction from the milestones alone. InitialProgress and ProgressGoal don't affect the
// bar here, but still decide IsComplete and the quantities that ProgressVM shows.
class MilestonesProgressModel : public ProgressModel {
public:
    // Must be set before a fraction is requested, as CalculateFraction dereferences it.
    Ref<MilestonesListModel> MilestonesList;
    float CalculateFraction(int progress) const override {
        return MilestonesList->CalculateFraction(progress);
    }
};

// ---- View models ----

class ProgressVM final : public ViewModel<ProgressModel> {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;

private:
    ObserverOf<ObservableValue> _observer;
    Observable<float> _progressPercent, _acknowledgedProgressPercent;
    Observable<bool> _isComplete;
    Observable<int> _currentQuantity, _totalQuantity, _nonAcknowledgedProgress, _needed,
        _acknowledgedProgress;
    Observable<Text> _textKey, _textPercentage;
};

class MilestoneVM final : public ViewModel<MilestoneModel> {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;

private:
    ObserverOf<ObservableValue> _observer;
    Observable<Ref<AssetConfig>> _reward;
    Observable<int> _target;
    Observable<bool> _isCollected, _isCompleted, _isLast;
};

class MilestonesListVM final : public ViewModel<MilestonesListModel> {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;

private:
    ObserverOf<ObservableValue> _observer;
    Observable<Ref<AssetConfig>> _milestoneAsset;
    // Holds the milestone models themselves and is refilled at each model update.
    ObservableList<Ref<MilestoneModel>> _milestones;
};

}
