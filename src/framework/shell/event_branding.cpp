/*
 * Loads an event's data asset and copies its logo, banner and further assets to where views and
 * callers read them. The LoadModel that takes a config starts the load and hands the result to the
 * one that takes data. Clear brings back the controller's own logo and removes the rest.
 */
#include "framework/shell/event_branding.h"

#include "engine/parts.h"
#include "framework/assets/api/asset_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void DLCDataCommon::Describe(PartFields& f) {
    PART_FIELDS(f, DLCDataCommon, _defaultData);
    // The names are spelled out because they differ from the members' names; renaming a member
    // doesn't change them.
    f.Field("_hasLogoConfiguration", &DLCDataCommon::HasLogoConfiguration);
    f.Field("_logoStaticPrefab", &DLCDataCommon::LogoStaticPrefab);
    f.Field("_logoAnimatedPrefab", &DLCDataCommon::LogoAnimatedPrefab);
    f.Field("_hasBannerConfiguration", &DLCDataCommon::HasBannerConfiguration);
    f.Field("_bannerText", &DLCDataCommon::BannerText);
    f.Field("_bannerColor", &DLCDataCommon::BannerColor);
    f.Field("_bannerShadowColor", &DLCDataCommon::BannerShadowColor);
    f.Field("_bannerTextColor", &DLCDataCommon::BannerTextColor);
    PART_FIELDS(f, DLCDataCommon, MainAsset);
}

BannerModel::BannerModel(const DLCDataCommon& data)
    : Text(data.Looks().BannerText),
      BannerColor(data.Looks().BannerColor),
      BannerShadowColor(data.Looks().BannerShadowColor),
      TextColor(data.Looks().BannerTextColor) {}

void DlcController::LoadModel(
    const AssetConfig& config, Function<void()> callback, const Text& assetContext) {
    if (!config.IsValid()) return;
    if (config.Equals(_loadedAssetConfig)) {
        if (callback) callback();
        return;
    }
    _load = Service<IAssetService>()->LoadAsset<DLCDataCommon>(
        config,
        [this, config, callback = std::move(callback)](auto& data) {
            // Remembered only if the data arrived, so a failed load is tried again by the next
            // call. The callback runs in both cases.
            if (data) _loadedAssetConfig = config;
            LoadModel(data);
            if (callback) callback();
        },
        assetContext);
}

void DlcController::Clear() {
    _load = {};
    // Without this, loading the same config again would return early and leave the branding
    // cleared.
    _loadedAssetConfig = {};
    MainAsset = {};
    _dynamicAssets.clear();
    InfoModel->BannerModel = nullptr;
    std::tie(InfoModel->LogoModel->LogoSprite, InfoModel->LogoModel->LogoAnimatedPrefab) = _ownLogo;
    InfoModel->LogoModel->RaiseChange();
}

void DlcController::LoadModel(const Ref<DLCDataCommon>& data) {
    if (!data) return;
    if (data->HasBannerConfiguration) InfoModel->BannerModel = Make<BannerModel>(*data);
    // The flag is read from this asset itself, but the logo comes from its default data, if it has
    // any.
    if (data->HasLogoConfiguration) {
        auto& logo = *InfoModel->LogoModel;
        logo.LogoSprite = data->Looks().LogoStaticPrefab;
        logo.LogoAnimatedPrefab = data->Looks().LogoAnimatedPrefab;
        logo.RaiseChange();
    }
    MainAsset = data->MainAsset;
    _dynamicAssets = data->DynamicData();
}

}
