// Which popup is to be opened, and with what. A popup's own config derives from it; popup_content.h has an example.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/shell/api/popup_analytics.h"
#include "framework/shell/api/triggers.h"

namespace Harbix {

class PopupConfig : public AssetConfig {
public:
    bool UnloadBanner = false;  // no advert is to be seen beside it
    Text gameTrigger = Triggers::EnterAnyPopup;  // fired once it is open
    Ref<::Harbix::PopupContentAnalyticsModel> PopupContentAnalyticsModel =
        Make<::Harbix::PopupContentAnalyticsModel>();

    PopupConfig() = default;
    PopupConfig(Text contentAssetName, Text contentAssetBundleName);

    // Configs with one id are one popup.
    virtual Text GetId() const { return IsValid() ? Concat(assetBundleName, '_', assetName) : "PopupConfig"; }
    void UpdateAnalyticsData(const Ref<::Harbix::PopupContentAnalyticsModel>& model);
};

}
