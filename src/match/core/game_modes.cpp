#include "match/core/api/game_modes.h"

#include "framework/assets/api/asset_config.h"
#include "platform/foundation/log.h"

namespace Lexaro {

Ref<AssetConfig> GameModeExtensions::GetCustomAssetConfig(GameMode mode) {
    static const auto rush = Make<AssetConfig>("Rush_Header", "gamemodes/lexaro/prefabs.ab");
    static const auto gauntlet = Make<AssetConfig>("Gauntlet_header", "gamemodes/lexaro/prefabs.ab");
    static const auto adventures = Make<AssetConfig>("Adventures_header", "gamemodes/adventures/prefabs.ab");
    switch (mode) {
    case SIT_N_GO: return rush;
    case GAUNTLET: return gauntlet;
    case ADVENTURE: return adventures;
    default: Log::Error("Trying to load custom header from GameMode without one", {{"game_mode", mode}}); return nullptr;
    }
}

}
