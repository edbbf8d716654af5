// The names of archives and assets that the code uses itself.
#pragma once
#include "base/strings.h"
#include "framework/assets/api/asset_config.h"

namespace Lexaro::AssetConfigs {
inline constexpr std::string_view LOCALIZATION_STRINGS = "localization/strings/";

// The texts of a language, such as "en-us".
inline AssetConfig LocalizationStringsBundle(std::string_view isoCode) {
    return {"strings.txt", Concat(LOCALIZATION_STRINGS, Replace(isoCode, "-", "_"), ".ab")};
}

// Content that the server offers: icons, and the archives of tile styles.
inline constexpr std::string_view DLC_TILE_PATH = "dlc/tiles/";
inline AssetConfig DownloadedIcon(std::string_view id) {
    return {"Icon", Concat("dlc/icons/", id, ".ab")};
}

// Whether an archive always comes with the program. The server can't replace archives for which one of these
// two functions returns true.
inline bool IsFromGlobalsImmediate(std::string_view name) {
    return name.find("immediate") != name.npos && name.find("globals/") != name.npos;
}
inline bool IsFromAtlases(std::string_view name) {
    return name.find("atlases/") != name.npos;
}

}
