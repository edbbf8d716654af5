// What the player is told of a feature while it is locked, and when it opens.
#pragma once
#include "base/answer.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/navigation_views.h"
#include "metagame/api/enums/feature_locks.h"

namespace Lexaro {

struct FeatureModel {
    FeatureLocks Feature{};
    AssetConfig PopupContent;
    NavigationViews DeepLink{};  // where its button leads
};

class FeaturePopupContent final : public DynamicGamePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        FeatureModel Model;
        Answer<bool> Callback;  // whether the player leaves his screen for the feature

        Config(FeatureModel model, Answer<bool> callback)
            : DynamicGamePopupConfig(model.PopupContent.assetName, model.PopupContent.assetBundleName),
              Model(std::move(model)),
              Callback(std::move(callback)) {}
    };

    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override;
    void OnOutroAfterCancelComplete() override { ConfigAs<Config>().Callback(false); }
};

// Its file says of which feature it speaks; ui/common/LockedFeature is what they have in common.
class LockedFeaturePopupContent final : public DynamicGamePopupContent {
public:
    // null for one that has no such popup
    static Ref<DynamicGamePopupConfig> ConfigFor(FeatureLocks feature);
    // instead of its page, for links that come early; null once it is open
    static Ref<PopupConfig> WhileLocked(FeatureLocks feature);
    static void NameForRules();

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;

    FeatureLocks _feature{};
    Observable<int> _unlockLevel, _level;
    Observable<float> _progress;  // of the experience that it takes
    ObservableEvent _onPopupClose;
};

}
