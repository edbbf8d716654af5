// Loads the tile styles in use: that of the player, and that of the opponent. If a style can't be loaded, the
// previous one stays, so tiles can always be shown.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/singleton_event.h"
#include "match/board/tiles/tile_config.h"

namespace Harbix {
struct AssetConfig;
}

namespace Lexaro {

struct TileConfigRegistered : SingletonEvent<TileConfigRegistered> {};  // raised when a style has changed

struct TilesOfPlayer {
    struct Style {
        Ref<BoardTileConfig> LexaroTileConfig::* styleInUse;
        Connection loading;
    };

    LexaroTileConfig _config;
    Style _self{&LexaroTileConfig::SelfTile, {}}, _opponent{&LexaroTileConfig::OpponentTile, {}};
    int _opponentId = 0;
};

class LexaroManifestService final : public BaseService, OfPlayer<TilesOfPlayer>, public Tracked {
public:
    const LexaroTileConfig& TileConfig() const { return _config; }

    void DownloadOpponentTile(int userId);
    // Replaces both styles, for modes that have their own.
    void UpdateTileConfig(const AssetConfig& self, const AssetConfig& opponent);

private:
    void Init() override;
    void DownloadSelfTile(Answer<> done);
    void LoadStyle(Style& style, const AssetConfig& asset, Answer<> done = nullptr);
};

}
