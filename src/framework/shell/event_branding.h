// The logo and the banner of a timed event, from the data asset that comes with it.
#pragma once
#include "engine/asset.h"
#include "engine/math.h"
#include "framework/assets/api/asset_config.h"
#include "framework/assets/api/asset_context.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/logo_model.h"

namespace Lexaro {

// An event's own data derive from it.
class DLCDataCommon : public Asset {
public:
    using Key = std::pair<std::type_index, int>;  // a member of any enumeration
    template <class E>
    static Key KeyOf(E member) {
        return {typeid(E), int(member)};
    }

    bool HasLogoConfiguration = false, HasBannerConfiguration = false;
    AssetConfig LogoStaticPrefab, LogoAnimatedPrefab;
    LocalizableString BannerText;
    Color BannerColor, BannerShadowColor, BannerTextColor;
    AssetConfig MainAsset;

    // whose logo and banner count
    const DLCDataCommon& Looks() const { return _defaultData ? _defaultData->Looks() : *this; }
    virtual std::map<Key, AssetConfig> DynamicData() const { return {}; }
    static void Describe(PartFields& f);

private:
    Ref<DLCDataCommon> _defaultData;
};

struct BannerModel : ModelBase {
    LocalizableString Text;
    Color BannerColor, BannerShadowColor, TextColor;

    BannerModel() = default;
    explicit BannerModel(const DLCDataCommon& data);
};

struct EventInfoModel : ModelBase {
    Ref<::Harbix::LogoModel> LogoModel;
    Ref<::Lexaro::BannerModel> BannerModel;
};

// Each event has one.
class DlcController {
public:
    explicit DlcController(Ref<LogoModel> logo = Make<LogoModel>())
        : _ownLogo{logo->LogoSprite, logo->LogoAnimatedPrefab} {
        InfoModel->LogoModel = std::move(logo);
    }

    const Ref<EventInfoModel> InfoModel = Make<EventInfoModel>();
    AssetConfig MainAsset;

    // Nothing happens for a config that names nothing.
    void LoadModel(const AssetConfig& config, Function<void()> callback = nullptr,
        const Text& assetContext = AssetContext::OTHER);
    void LoadModel(const Ref<DLCDataCommon>& data);  // what it lacks stays as it was
    void Clear();                                    // for an event that brings none

    template <class E>
    const AssetConfig* GetDynamicAsset(E key) const {
        auto found = _dynamicAssets.find(DLCDataCommon::KeyOf(key));
        return found == _dynamicAssets.end() ? nullptr : &found->second;
    }

private:
    const std::pair<AssetConfig, AssetConfig> _ownLogo;  // still, and moving: for events that bring none
    AssetConfig _loadedAssetConfig;
    std::map<DLCDataCommon::Key, AssetConfig> _dynamicAssets;
    Connection _load;
};

}
