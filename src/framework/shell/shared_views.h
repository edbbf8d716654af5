// Small view models that many screens use.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/model_base.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

// For DynamicContentButtonVM: a button that opens something of the server's, and is marked as new until it is pressed.
struct DynamicContentInfoModel : ModelBase {
    Ref<::Harbix::AssetConfig> AssetConfig;  // its picture, if any
    int FeatureId = 0;
    UIAnalyticsModel AnalyticsModel;
    Text NewBadgeCategory, NewBadgeId;
};

void RegisterSharedViews();

}

namespace Harbix {

void RegisterDropdown();

}
