// The archives and assets that code names, rather than a screen's file.
#pragma once
#include "base/strings.h"
#include "framework/assets/api/asset_config.h"

namespace Lexaro::AssetConfigs {
inline constexpr std::string_view LOCALIZATION_STRINGS = "localization/strings/";

// The texts of a language: "en-us".
inline AssetConfig LocalizationStringsBundle(std::string_view isoCode) {
    return {"strings.txt", Concat(LOCALIZATION_STRINGS, Replace(isoCode, "-", "_"), ".ab")};
}

// The server's content: an archive for each icon, and one for each set of tiles.
inline constexpr std::string_view DLC_TILE_PATH = "dlc/tiles/";
inline AssetConfig DownloadedIcon(std::string_view id) {
    return {"Icon", Concat("dlc/icons/", id, ".ab")};
}

// Those that only ever come with the program: no server replaces them.
inline bool IsFromGlobalsImmediate(std::string_view name) {
    return name.find("immediate") != name.npos && name.find("globals/") != name.npos;
}
inline bool IsFromAtlases(std::string_view name) {
    return name.find("atlases/") != name.npos;
}

}
