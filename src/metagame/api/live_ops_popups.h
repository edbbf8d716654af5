// Popups whose whole content comes from the server's data rules.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/shell/api/popup_config.h"

namespace Harbix {

class ModelBase;

class FeaturePopupConfig : public PopupConfig {
public:
    using PopupConfig::PopupConfig;
    virtual int GetFeatureId() const = 0;
    virtual void LoadDependencies(Answer<bool> loaded) = 0;  // answers false if there is nothing to show
};

class ILiveOpsPopupService {
public:
    virtual ~ILiveOpsPopupService() = default;
    virtual Ref<FeaturePopupConfig> GetPopupConfigByTrigger(
        const Text& trigger, const std::set<int>& excludedIds = {}) = 0;
    // The rule doesn't need to be active.
    virtual Ref<FeaturePopupConfig> GetPopupConfigByFeatureId(int featureId) = 0;
    // The model for one of the game's own popups.
    virtual Ref<ModelBase> GetDynamicPopupModelByFeatureId(int featureId) = 0;
};

}
