/*
 * Maps a style id to its archive and puts the archive's main asset behind the ladder. Show removes
 * the former scenery and finds the asset's name, CreateScenery loads the asset, and SetUpScenery
 * collects the layers that OnLateTick moves with the scroll position. Loading is asynchronous, so
 * the list of layers stays empty until the scenery has arrived.
 */
#include "modes/ladders/duels/duels_styles.h"

#include "base/unicode.h"
#include "engine/parts.h"
#include "framework/assets/api/asset_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// A name without a digit after its first character stays as it is. "default1" gives
// "lobby/duels/default_1.ab", and "snow" gives "dlc/duels/snow.ab".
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

void DuelsBackground::Show(const AssetConfig& style, Action<> onFailed) {
    // The id is stored before loading starts, so a second call with the same style neither
    // restarts a running load nor repeats a failed one.
    if (_styleID == style.assetBundleName) return;
    _styleID = style.assetBundleName;
    _loadConnections.Clear();
    _parallaxItems.clear();
    if (_scenery) _scenery->Destroy();
    const Text path = DuelsStylePath(_styleID);
    if (path.Empty()) return;
    if (style.assetName.Empty()) return CreateScenery({"BG", path}, onFailed);
    _loadConnections += Service<IAssetService>()->LoadAsset<DLCDataCommon>(
        {style.assetName, path},
        [=, this](const Ref<DLCDataCommon>& data) {
            CreateScenery({data ? data->MainAsset.assetName : Text("BG"), path}, onFailed);
        },
        AssetContext::GetParentContext(*this));
}

void DuelsBackground::CreateScenery(const AssetConfig& asset, Action<> onFailed) {
    _loadConnections += Service<IAssetService>()->CreateGameObjectAsync(
        asset,
        [=, this](Node* scenery) {
            if (scenery) return SetUpScenery(*scenery);
            Log::Error("DuelsManifest::Create() Unable to create asset",
                {{"asset_config", Concat(asset.assetBundleName, '/', asset.assetName)}});
            onFailed();
        },
        node, AssetContext::GetParentContext(*this));
}

void DuelsBackground::SetUpScenery(Node& scenery) {
    _scenery = &scenery;
    std::vector<Node*> rays;
    scenery.Walk([&](Node& marker) {
        if (marker.name == "_fxray") rays.push_back(&marker);
        if (marker.name != "_parallax") return true;
        if (auto* layer = marker.Parent()->Rect()) {
            _parallaxItems.push_back({layer, layer->anchoredPosition->y, marker.Rect()->anchoredPosition->y});
        }
        return true;
    });
    // The rays are added after the walk, so that the tree doesn't get new children while it is
    // being walked.
    for (Node* marker : rays) {
        _loadConnections += Service<IAssetService>()->CreateGameObjectAsync(
            {"Duels_FX_Rays", "lobby/duels/shared.ab"}, [](Node*) {}, marker,
            AssetContext::GetParentContext(*this));
    }
}

void DuelsBackground::OnLateTick() {
    const float maxScroll = std::max(_scroll->content->Size().y - _scroll->View().Size().y, 0.f);
    // If the player pulls the ladder beyond its lower end, the hills stay on the ground.
    const float scrolled = std::max(_scroll->NormalizedY(), 0.f) * maxScroll;
    // With a content height of 3000, a view of 1000 and NormalizedY 0.25, `scrolled` is 500. A
    // layer with startY 40 and scrollFactor 0.2 then sits at 40 - 100 = -60.
    for (auto& layer : _parallaxItems) {
        const Vec2 position{layer.rect->anchoredPosition->x, layer.startY - scrolled * layer.scrollFactor};
        if (position != *layer.rect->anchoredPosition) layer.rect->anchoredPosition = position;
    }
}

}
