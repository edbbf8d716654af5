// The logo and the banner of a timed event. They come from a data asset that belongs to the event.
#pragma once
#include "engine/asset.h"
#include "engine/math.h"
#include "framework/assets/api/asset_config.h"
#include "framework/assets/api/asset_context.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/logo_model.h"

namespace Lexaro {

// An event's data asset. Events with further data derive from it.
class DLCDataCommon : public Asset {
public:
    using Key = std::pair<std::type_index, int>;  // the type and value of any enumeration's member
    template <class E>
    static Key KeyOf(E member) {
        return {typeid(E), int(member)};
    }

    bool HasLogoConfiguration = false, HasBannerConfiguration = false;
    AssetConfig LogoStaticPrefab, LogoAnimatedPrefab;
    LocalizableString BannerText;
    Color BannerColor, BannerShadowColor, BannerTextColor;
    AssetConfig MainAsset;

    // The data whose logo and banner are used: the default data, if there is one.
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

// Loads an event's branding into InfoModel, which views show. Each event has its own controller.
class DlcController {
public:
    explicit DlcController(Ref<LogoModel> logo = Make<LogoModel>())
        : _ownLogo{logo->LogoSprite, logo->LogoAnimatedPrefab} {
        InfoModel->LogoModel = std::move(logo);
    }

    const Ref<EventInfoModel> InfoModel = Make<EventInfoModel>();
    AssetConfig MainAsset;

    // Does nothing, and doesn't call `callback`, if `config` names no asset.
    void LoadModel(const AssetConfig& config, Function<void()> callback = nullptr,
        const Text& assetContext = AssetContext::OTHER);
    void LoadModel(const Ref<DLCDataCommon>& data);  // keeps the old logo or banner if `data` has none
    void Clear();  // for an event without branding

    template <class E>
    const AssetConfig* GetDynamicAsset(E key) const {
        auto found = _dynamicAssets.find(DLCDataCommon::KeyOf(key));
        return found == _dynamicAssets.end() ? nullptr : &found->second;
    }

private:
    const std::pair<AssetConfig, AssetConfig> _ownLogo;  // static and animated; Clear restores them
    AssetConfig _loadedAssetConfig;
    std::map<DLCDataCommon::Key, AssetConfig> _dynamicAssets;
    Connection _load;
};

}
