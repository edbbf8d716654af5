// Popups whose whole content a data rule brings.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/shell/api/popup_config.h"

namespace Harbix {

class ModelBase;

class FeaturePopupConfig : public PopupConfig {
public:
    using PopupConfig::PopupConfig;
    virtual int GetFeatureId() const = 0;
    virtual void LoadDependencies(Answer<bool> loaded) = 0;  // false: it has nothing to show
};

class ILiveOpsPopupService {
public:
    virtual ~ILiveOpsPopupService() = default;
    virtual Ref<FeaturePopupConfig> GetPopupConfigByTrigger(
        const Text& trigger, const std::set<int>& butNot = {}) = 0;
    // also of a rule that is not active
    virtual Ref<FeaturePopupConfig> GetPopupConfigByFeatureId(int featureId) = 0;
    // for one of the game's own popups
    virtual Ref<ModelBase> GetDynamicPopupModelByFeatureId(int featureId) = 0;
};

}
