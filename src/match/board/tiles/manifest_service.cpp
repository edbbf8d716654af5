/*
 * Keeps the tile styles of the player and the opponent in one configuration. Both go through
 * LoadStyle(), which puts a loaded style in place and then raises TileConfigRegistered. Profile
 * events load the player's style again, and the unloading of asset bundles clears the player data.
 */
#include "match/board/tiles/manifest_service.h"

#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/measured_step.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/constants/commodity_keys.h"

namespace Lexaro {

namespace {

AssetConfig TileStyleOf(const LexaroPlayerModel& player) {
    auto tiles = player.GetEquipped(CommodityKeys::CategoryKeys::Tiles);
    if (!tiles) tiles = Service<IHarbixCommodityService>()->GetCommodity(CommodityKeys::DEFAULT_TILE, true);
    return {"Tile", tiles ? tiles->GetTileAssetBundleNameFromCommodity() : Text()};
}

}

void LexaroManifestService::Init() {
    ClearPlayerData();
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>(
        [this](auto&) { DownloadSelfTile(nullptr); });
    _connections += DomainEvents::RegisterDomainEventHandler<AssetBundlesUnloadedEvent>(
        [this](auto&) { ClearPlayerData(); });
    DownloadSelfTile(Measured("LexaroManifestService.Init", std::move(OnInitCallback)));
}

void LexaroManifestService::DownloadSelfTile(Answer<> done) {
    auto self = Service<ILexaroProfileService>()->Self();
    // The new setting is stored before the event is raised, so handlers that read the
    // configuration find the new value.
    const bool hadEffects = std::exchange(_config.SettingsFXAreEnabled, self->SettingIsTileTrailEnabled);
    if (hadEffects != self->SettingIsTileTrailEnabled) TileConfigRegistered::Raise();
    LoadStyle(_self, TileStyleOf(*self), std::move(done));
}

// Until the new opponent's style is loaded, the opponent's tiles have the default style, not the one of the
// last opponent.
void LexaroManifestService::DownloadOpponentTile(int userId) {
    // The id is stored before the profile is requested. If the opponent changes from 5 to 8
    // meanwhile, the answer for 5 no longer matches _opponentId and is dropped.
    const int lastOpponentId = std::exchange(_opponentId, userId);
    if (lastOpponentId != userId) {
        _opponent.loading = {};
        _config.OpponentTile = _config.GlobalTilesData;
    }
    Service<ILexaroProfileService>()->GetProfile(userId, [self = Weak(this), userId](const auto& profile) {
        if (self && self->_opponentId == userId && profile.IsSuccess()) {
            self->LoadStyle(self->_opponent, TileStyleOf(*profile.Data));
        }
    });
}

void LexaroManifestService::UpdateTileConfig(const AssetConfig& self, const AssetConfig& opponent) {
    LoadStyle(_self, self);
    LoadStyle(_opponent, opponent);
}

void LexaroManifestService::LoadStyle(Style& style, const AssetConfig& asset, Answer<> done) {
    // The connection to an earlier load is given up even if the requested style turns out to be in
    // use already.
    style.loading = {};
    auto& styleInUse = _config.*style.styleInUse;
    if (!asset.IsValid() || asset.Equals({styleInUse->name, styleInUse->archive})) return done();
    style.loading = Service<IAssetService>()->LoadAsset<BoardTileConfig>(
        asset, [&styleInUse, done = std::move(done)](auto& loaded) mutable {
            // Without a result, the style in use stays and no event is raised. `done` is called in
            // both cases, so the start doesn't hang on a missing style.
            if (loaded) {
                styleInUse = loaded;
                TileConfigRegistered::Raise();
            }
            done();
        });
}

}
