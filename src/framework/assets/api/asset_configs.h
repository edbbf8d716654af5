// The archives and assets that code names, rather than a screen's file.
#pragma once
#include "base/strings.h"
#include "framework/assets/api/asset_config.h"

namespace Lexaro::AssetConfigs {
inline constexpr const char* GLOBALS_IMMEDIATE_AB = "globals/immediate/all.ab";
inline constexpr std::string_view LOCALIZATION_STRINGS = "localization/strings/";

inline const AssetConfig GameAuthGate{"Ftue_AuthGate", GLOBALS_IMMEDIATE_AB};
inline const AssetConfig Scene_Lexaro{"Lexaro", "gamemodes/lexaro/scenes.ab"};
inline const AssetConfig Scene_Raradid{"Veruvov", "gamemodes/arena/tumblerscene.ab"};
inline const AssetConfig Scene_VadiRive{"VadiRive", "gamemodes/arena/wordfindscene.ab"};
inline const AssetConfig Panel_EventsLobby{"EventsLobby", "lobby/events.ab"};
inline const AssetConfig Panel_EventsLobby_v2{"EventsLobbyV2", "lobby/events.ab"};

// The texts of a language: "en-us".
inline AssetConfig LocalizationStringsBundle(std::string_view isoCode) {
    return {"strings.txt", Concat(LOCALIZATION_STRINGS, Replace(isoCode, "-", "_"), ".ab")};
}

// Those that only ever come with the program: no server replaces them.
inline bool IsFromGlobalsImmediate(std::string_view name) { return name.find("immediate") != name.npos && name.find("globals/") != name.npos; }
inline bool IsFromAtlases(std::string_view name) { return name.find("atlases/") != name.npos; }

}

// What the server's content is called: an archive for each event, icon and set of tiles, and the assets in it.
namespace Lexaro::DLCAssetConfigs {
inline std::string EventsBundle(std::string_view id) { return Concat("dlc/events/", id, ".ab"); }
inline std::string IconsBundle(std::string_view id) { return Concat("dlc/icons/", id, ".ab"); }

inline constexpr const char
    *DLC_TILE_PATH = "dlc/tiles/",
    *ASSETBUNDLENAME_DLC_MAINLEADERBOARD = "dlc/socialleaderboards/score.ab",
    *ASSETNAME_CONFIG_LEADERBOARD = "SocialLeaderboardsConfig",
    *ASSETNAME_ICON = "Icon",
    *ASSETNAME_LOGO_STATIC = "Logo_Static",
    *ASSETNAME_LOGO_PREFAB = "Logo",
    *ASSETNAME_COLLECTIONS_CARD = "Card",
    *ASSETNAME_CONTENT_STATIC = "Content_Static",
    *ASSETNAME_CONTENT_PREFAB = "Content",
    *ASSETNAME_ALERTSPOT_PREFAB = "AlertSpot",
    *ASSETNAME_BG = "BG",
    *ASSETNAME_BG_HEADER = "Header",
    *ASSETNAME_BG_PREFAB = "Background",
    *ASSETNAME_BG_MATERIAL = "BG_Material",
    *ASSETNAME_BG_GRADIENT = "BG_Gradient",
    *ASSETNAME_HEADER_GRADIENT = "BG_Header_Gradient",
    *ASSETNAME_COLOR = "Color",
    *ASSETNAME_BG_GRADIENT_ASSET = "BG_GradientAsset",
    *ASSETNAME_LOBBY_BG = "Lobby_BG",
    *ASSETNAME_LOBBY_SHADOW = "Lobby_Shadow",
    *ASSETNAME_BANNER_BG_PREFAB = "BannerBackground",
    *ASSETNAME_GAUNTLET_STAGES_BUNDLE = "dlc/gauntlet/stages.ab",
    *ASSETNAME_GAUNTLET_STAGES_CONFIG = "GauntletStageMapper";

}

// The game's own contexts (asset_context.h).
namespace Harbix::AssetContext {
inline constexpr std::string_view
    SHOWDOWN = "Showdown",
    GAME_BOARD = "GameBoard",
    DUELS_MATCH_SUMMARY = "DuelsMatchSummary",
    VIDEO_ADS = "VideoAds",
    HINT_SERVICE = "HintService",
    HINT_PREFAB = "HintPrefab",
    TOAST = "Toast",
    FTUE = "Ftue",
    ALERT_SPOT = "AlertSpot",
    EVENTS_LOBBY_SERVICE = "EventsLobbyService",
    LOBBY_BACKGROUND_COLOR = "LobbyBackgroundColor",
    SOCIAL_STORIES = "SocialStories",
    LEAGUE_TIERS = "LeagueTiers",
    COMMODITY_THEMES = "CommodityThemes",
    LOBBY_PANEL = "LobbyPanel",
    LOBBY_FOOTER = "LobbyFooter",
    LEXARO_HEADER = "LexaroHeader",
    STORE_ITEM_CONFIG = "StoreItemConfig",
    DYNAMIC_EVENT_PROMO_MODEL = "DynamicEventPromoModel",
    GAME_DATA = "GameData",
    LEXARO_DICTIONARY = "LexaroDictionary",
    STORE_SECTION = "StoreSection",
    GRAPHIC_COLOR_BINDER = "GraphicColorBinder",
    ARENA_LIST_LOBBY_BACKGROUND_COLOR = "ArenaListLobbyBackgroundColor",
    ARENA_EVENT_CARD_LOBBY_BACKGROUND_COLOR = "ArenaGameCardLobbyBackgroundColor",
    ARENA_EVENT_CARD_LOBBY_DROP_SHADOW_COLOR = "ArenaEventCardLobbyDropShadowColor",
    ARENA_GAME_CARD_LOBBY_DROP_SHADOW_COLOR = "ArenaGameCardLobbyDropShadowColor",
    GAME_ROOMS_FOOTER_LOBBY = "GameRoomsFooterLobby";

}
