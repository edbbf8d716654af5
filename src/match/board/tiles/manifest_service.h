// Keeps the tile styles in use.
#pragma once
#include "match/board/tiles/tile_config.h"

namespace Lexaro {

class LexaroManifestService {
public:
    const LexaroTileConfig& TileConfig() const { return _config; }

private:
    LexaroTileConfig _config;
};

}
