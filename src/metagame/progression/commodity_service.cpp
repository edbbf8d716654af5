/*
 * Builds the catalogue of commodities from the server's manifest and gives each model its art.
 * OnLoad makes a new model for each entry, copies the data into it, lets the theme repository add
 * the art and then announces the new catalogue. Models that were created elsewhere get their data
 * from the catalogue through Hydrate. The repository prefers a listed entry, by key and then by
 * style, and otherwise follows a rule for the category.
 */
#include "metagame/progression/commodity_service.h"

#include "base/unicode.h"
#include "engine/parts.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/progression/commodity_themes.h"
#include "metagame/progression/packaged_manifests.h"
#include "modes/api/masters_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_cache_proxy.h"

namespace Lexaro {

// ---- Art ----

void CommodityThemeRepository::CommodityConfig::Describe(PartFields& f) {
    PART_FIELDS(f, CommodityConfig, Id, Icon, HeaderIcon, Prefab, TMP_SpriteAsset, Icons);
}

void CommodityThemeRepository::Describe(PartFields& f) {
    PART_FIELDS(
        f, CommodityThemeRepository, Commodities, Chests, Charms, MetaCardCard, Unknown, Chest, FramePrefab);
}

Ref<CommodityThemeRepository> CommodityThemeRepository::Load() {
    return Assets::Load<CommodityThemeRepository>("globals/data/commodities/CommodityThemeRepository");
}

// The result points into the repository's own lists, so it must not outlive them. An empty id
// finds nothing, even if an entry has no Id, so each entry found has a filled Id.
const CommodityThemeRepository::CommodityConfig* CommodityThemeRepository::Find(const Text& id) const {
    for (auto* configs : {&Commodities, &Chests, &Charms}) {
        auto found = std::ranges::find_if(
            *configs, [&](auto& config) { return !id.Empty() && EqualIgnoreCase(config.Id, id); });
        if (found != configs->end()) return &*found;
    }
    return nullptr;
}

// Returns a copy that the caller may keep. Its Id is filled if it is a listed entry, and Hydrate
// uses that to tell listed art from art that was made up by category.
CommodityThemeRepository::CommodityConfig CommodityThemeRepository::GetConfig(
    const HarbixCommodityModel& model) const {
    for (auto& id : {model.CommodityKey, model.StyleId}) {
        // The picture of a themed coin comes from the server, so the lists can't have it.
        if (auto* listed = Find(id); listed && !model.IsThemedCoin()) return *listed;
    }
    switch (model.Category()) {
        using enum HarbixCategoryEnum;
        // The file is named after the asset, or after the model if it has no asset name. Without
        // an asset name, a model named Gold gets "dlc/Frames/Gold.ab".
        case VANITY_FRAME:
            return {.Icon{"Frame", Concat("dlc/Frames/", model.AssetName().OrIfEmpty(model.Name), ".ab")},
                .Prefab = FramePrefab};
        case CHESTS:
            // A chest without a style brings its own icon. A style such as Owl leads to
            // "dlc/prizebox/Owl/Logo.ab" instead. The prefab is the same for both.
            if (model.StyleId.Empty()) {
                return {.Icon{model.AssetName(), model.AssetBundle()}, .Prefab = Chest.Prefab};
            }
            return {
                .Icon{"Icon", Concat("dlc/prizebox/", model.StyleId, "/Logo.ab")}, .Prefab = Chest.Prefab};
        case META_CARD:
            return model.AssetName().Empty() ? MetaCardCard : CommodityConfig{.Icon = *model.Asset};
        case VANITY_TILE: return {.Icon{"Tile", model.GetTilePartialPath() + "/Lobby.ab"}};
        case CARD_PACK: return {.Icon{model.StyleId.OrIfEmpty("PACK_BRONZE"), "globals/collections2.ab"}};
        case THEMED_COINS:
            return {.Icon{"themed_coin", "globals/collections2.ab"},
                .CompressedImageDto = Service<ICollectionsService>()->GetThemedCoinAsset(model.CommodityKey)};
        case LEXARO_MASTERS:
            if (auto masters = model.Metadata.As<LexaroMastersCurrencyMetadataAdapter>()) {
                return {.Icon{masters->AssetNameCurrencyImage, masters->AssetBundleCurrencyImage}};
            }
            // The event's own art hasn't been loaded yet.
            if (auto* generic = Find("LexaroMastersCurrency")) {
                // Only the art is copied and not the Id, so that Hydrate still asks for the
                // event's own art.
                return {.Icon = generic->Icon, .Prefab = generic->Prefab};
            }
            return {};
        default: return Unknown;
    }
}

// Overwrites all art of the model, also with null where the configuration has none. It takes a Ref
// because the art of a masters' event can arrive later, and the callback has to keep the model
// alive until then.
void CommodityThemeRepository::Hydrate(const Ref<HarbixCommodityModel>& hydrated) const {
    auto& model = *hydrated;
    auto assetOrNull = [](const AssetConfig& asset) {
        return asset.IsValid() ? Make<AssetConfig>(asset) : nullptr;
    };
    const CommodityConfig config = GetConfig(model);
    model.IconConfig = assetOrNull(config.Icon);
    model.HeaderIconConfig = assetOrNull(config.HeaderIcon);
    model.PrefabConfig = assetOrNull(config.Prefab);
    model.RichTextSpriteSheetConfig = assetOrNull(config.TMP_SpriteAsset);
    model.IconConfigs = config.Icons;
    model.CompressedImageDto = config.CompressedImageDto;
    // A masters' currency that is listed by its own key or style has a filled Id and keeps the
    // listed art. The others go on to load the event's art.
    if (model.Category() != HarbixCategoryEnum::LEXARO_MASTERS || !config.Id.Empty()) return;
    Service<ILexaroMastersService>()->LoadLexaroMastersDLCData(model.CommodityKey, [hydrated](auto& art) {
        // Replaces the generic art that was set above, so a reader of the model can see both, one
        // after the other.
        hydrated->IconConfig = art.CurrencySprite;
        hydrated->Asset = hydrated->IconConfig;
        hydrated->PrefabConfig = art.CurrencyPrefab;
    });
}

// ---- The catalogue ----

Ref<IDiskCacheProxy> CommodityService::MakeCacheProxy() {
    return Make<DiskCacheProxy<Manifest>>(CommoditiesKey(), [this](NetworkRequestPriority priority) {
        auto savedCatalogue = ServiceCache().Get(false);
        // If no catalogue is saved, the start is waiting for this request.
        auto request =
            Api::GetCommodities().At(savedCatalogue ? NetworkRequestPriority::Background : priority);
        // The version tells the server which catalogue is saved here. OnLoad takes an empty list
        // in the answer to mean that nothing has changed.
        if (savedCatalogue && !savedCatalogue->Version.Empty()) {
            request.AddParameter("version", savedCatalogue->Version);
        }
        return request;
    });
}

// The caller learns only whether the load succeeded, and reads the commodities through
// GetCommodity.
void CommodityService::LoadManifest(Answer<bool> callback) {
    ServiceCache().GetOrCreateAsync(
        [callback = std::move(callback)](const auto& response) { callback(response.IsSuccess()); },
        /*lazyLoadOnCache=*/true);
}

void CommodityService::OnLoad(
    const HarbixResponse<Ref<Manifest>>& response, Harbix::ServiceCache<Manifest>::Store store) {
    // An empty list means that the saved catalogue is up to date.
    if (!response.IsSuccess() || !response.Data || response.Data->AllCommodities.Empty()) return;
    // The themes are loaded with the first catalogue that has entries, and then kept. If their
    // file is missing, the models get no art, and the next such catalogue tries again.
    if (!_themes) _themes = CommodityThemeRepository::Load();
    for (auto& [key, dto] : response.Data->AllCommodities) {
        auto model = Make<HarbixCommodityModel>();
        // The new model takes the old one's place in the map. Whoever still holds the old Ref
        // keeps the old data until asking again.
        _commodities[dto->Key] = model;
        // The data must be copied before Hydrate, which chooses the art by the model's key, style
        // and category.
        model->CopyFrom(*dto);
        if (_themes) _themes->Hydrate(model);
    }
    // Raised once after the loop, so that handlers find the whole catalogue and not a part of it.
    CommoditiesUpdatedEvent::Raise();
    if (store) store(response.Data);
}

// Returns null for an unknown key in either case; `allowMissing` only suppresses the warning.
Ref<HarbixCommodityModel> CommodityService::GetCommodity(const Text& key, bool allowMissing) {
    if (auto found = _commodities.find(key); found != _commodities.end()) return found->second;
    if (!allowMissing) Log().WithDimension("commodity", key).Warn("Unknown GetCommodity ");
    return nullptr;
}

// Leaves the model as it is if the catalogue doesn't know its key. A missing coin picture is added
// to the shared catalogue entry first, so that later calls find it there.
void CommodityService::Hydrate(HarbixCommodityModel& model) {
    auto commodity = GetCommodity(model.CommodityKey, true);
    if (!commodity) return;
    // The picture of a themed coin comes with its album, which may have been loaded since.
    if (commodity->IsThemedCoin() && !commodity->CompressedImageDto && _themes) _themes->Hydrate(commodity);
    model.CopyDataFrom(*commodity);
}

// Nothing is returned both before the catalogue has tickets and if the tickets have no capacity
// set.
std::optional<int> CommodityService::TicketCap() {
    auto tickets = GetCommodity("Tickets", true);
    return tickets ? tickets->Capacity : std::nullopt;
}

// An unknown key belongs to no category, and it is logged by GetCommodity.
bool CommodityService::CommodityKeyIsOfCategory(const Text& key, std::string_view category) {
    auto commodity = GetCommodity(key);
    return commodity && commodity->CategoryKey == category;
}

}
