// The popups about a feature: one explains why it is locked, the other celebrates that it has been unlocked.
#pragma once
#include "base/answer.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/navigation_views.h"
#include "metagame/api/enums/feature_locks.h"

namespace Lexaro {

struct FeatureModel {
    FeatureLocks Feature{};
    AssetConfig PopupContent;
    NavigationViews DeepLink{};  // where the popup's button leads
};

// Celebrates an unlocked feature.
class FeaturePopupContent final : public DynamicGamePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        FeatureModel Model;
        Answer<bool> Callback;  // true if the player leaves the current screen for the feature

        Config(FeatureModel model, Answer<bool> callback)
            : DynamicGamePopupConfig(model.PopupContent.assetName, model.PopupContent.assetBundleName),
              Model(std::move(model)),
              Callback(std::move(callback)) {}
    };

    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override;
    void OnOutroAfterCancelComplete() override { ConfigAs<Config>().Callback(false); }
};

// Explains how to unlock a feature. Each feature has its own screen file, which sets _feature. What they
// have in common is in ui/common/LockedFeature.
class LockedFeaturePopupContent final : public DynamicGamePopupContent {
public:
    // Null if there is no popup for the feature.
    static Ref<DynamicGamePopupConfig> ConfigFor(FeatureLocks feature);
    // For links to a feature: the popup that replaces its page while it is locked. Otherwise null.
    static Ref<PopupConfig> ConfigIfLocked(FeatureLocks feature);
    static void RegisterPopupsForRules();  // registers these popups for the server's rules

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;

    FeatureLocks _feature{};
    Observable<int> _unlockLevel, _level;
    Observable<float> _progress;  // 0 to 1: the experience gained on the way to the feature's level
    ObservableEvent _onPopupClose;
};

}
