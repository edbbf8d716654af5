#include "modes/ladders/duels/duels_styles.h"

#include "base/unicode.h"
#include "engine/parts.h"
#include "framework/assets/api/asset_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

Text DuelsStylePath(const Text& styleId) {
    if (styleId.Empty()) return "";
    std::string name = styleId.Str();
    // The folder of "default1" is called "default_1".
    const size_t digit = name.find_first_of("0123456789", 1);
    if (digit != name.npos && name[digit - 1] != '_') name.insert(digit, "_");
    return Concat(ToLower(name).starts_with("default") ? "lobby" : "dlc", "/duels/", name, ".ab");
}

void DuelsBackground::Describe(PartFields& f) {
    PART_FIELDS(f, DuelsBackground, _scroll);
}

void DuelsBackground::Show(const AssetConfig& style, Action<> failed) {
    if (_styleID == style.assetBundleName) return;
    _styleID = style.assetBundleName;
    _loads.Clear();
    _parallaxItems.clear();
    if (_style) _style->Destroy();
    const Text path = DuelsStylePath(_styleID);
    if (path.Empty()) return;
    if (style.assetName.Empty()) return Create({"BG", path}, failed);
    _loads += Service<IAssetService>()->LoadAsset<DLCDataCommon>(
        {style.assetName, path},
        [=, this](const Ref<DLCDataCommon>& data) {
            Create({data ? data->MainAsset.assetName : Text("BG"), path}, failed);
        },
        AssetContext::GetParentContext(*this));
}

void DuelsBackground::Create(const AssetConfig& asset, Action<> failed) {
    _loads += Service<IAssetService>()->CreateGameObjectAsync(
        asset,
        [=, this](Node* made) {
            if (made) return Prepare(*made);
            Log::Error("DuelsManifest::Create() Unable to create asset",
                {{"asset_config", Concat(asset.assetBundleName, '/', asset.assetName)}});
            failed();
        },
        node, AssetContext::GetParentContext(*this));
}

void DuelsBackground::Prepare(Node& style) {
    _style = &style;
    std::vector<Node*> rays;
    style.Walk([&](Node& marker) {
        if (marker.name == "_fxray") rays.push_back(&marker);
        if (marker.name != "_parallax") return true;
        if (auto* layer = marker.Parent()->Rect()) {
            _parallaxItems.push_back({layer, layer->anchoredPosition->y, marker.Rect()->anchoredPosition->y});
        }
        return true;
    });
    for (Node* marker : rays) {
        _loads += Service<IAssetService>()->CreateGameObjectAsync(
            {"Duels_FX_Rays", "lobby/duels/shared.ab"}, [](Node*) {}, marker,
            AssetContext::GetParentContext(*this));
    }
}

void DuelsBackground::OnLateTick() {
    const float maxScroll = std::max(_scroll->content->Size().y - _scroll->View().Size().y, 0.f);
    const float scrolled = _scroll->NormalizedY() * maxScroll;
    for (auto& layer : _parallaxItems) {
        const Vec2 position{layer.rect->anchoredPosition->x, layer.home - scrolled * layer.amount};
        if (position != *layer.rect->anchoredPosition) layer.rect->anchoredPosition = position;
    }
}

}
