// Says which popup to open. A popup that needs data derives
// its own config from this; popup_content.h has an example.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/shell/api/popup_analytics.h"
#include "framework/shell/api/triggers.h"

namespace Harbix {

class PopupConfig : public AssetConfig {
public:
    bool UnloadBanner = false;  // no banner advert should be shown beside the popup
    Text gameTrigger = Triggers::EnterAnyPopup;  // fired when the popup has opened
    Ref<::Harbix::PopupContentAnalyticsModel> PopupContentAnalyticsModel =
        Make<::Harbix::PopupContentAnalyticsModel>();

    PopupConfig() = default;
    PopupConfig(Text contentAssetName, Text contentAssetBundleName);

    // Configs with the same id stand for the same popup.
    virtual Text GetId() const { return IsValid() ? Concat(assetBundleName, '_', assetName) : "PopupConfig"; }
    void UpdateAnalyticsData(const Ref<::Harbix::PopupContentAnalyticsModel>& model);
};

}
