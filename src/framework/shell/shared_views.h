// Small view models that many screens use.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/model_base.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

// The model of a DynamicContentButtonVM: a button that opens content chosen by the server. The button is
// marked as new until the player presses it.
struct DynamicContentInfoModel : ModelBase {
    Ref<::Harbix::AssetConfig> AssetConfig;  // the button's picture; may be null
    int FeatureId = 0;
    UIAnalyticsModel AnalyticsModel;
    Text NewBadgeCategory, NewBadgeId;
};

void RegisterSharedViews();

}

namespace Harbix {

void RegisterDropdown();

}
