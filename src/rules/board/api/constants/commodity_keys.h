// The keys of the commodities that players can own, in the inventory, the store and rewards. Some keys differ
// from the names of their constants.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace CommodityKeys {
// Keys are matched as whole texts, including case and dots. Changing a text would separate the
// code from inventories and store entries that use the old one.
inline constexpr std::string_view Coins = "Coins";
// The constant says XP but the key is "Stars". A search for "XP" in data won't find it.
inline constexpr std::string_view XP = "Stars";
inline constexpr std::string_view Gems = "Gems";
inline constexpr std::string_view VideoAd = "VideoAd";
inline constexpr std::string_view Tickets = "Tickets";
inline constexpr std::string_view LexaroMastersCurrency = "LexaroMastersCurrency";
// Here "Boost" is the last part, so a test for the prefix "Boost." accepts "Boost.SwapAll" but
// misses this key.
inline constexpr std::string_view EXCHANGE_TILE_BOOST = "Exchange.Tile.Boost";
inline constexpr std::string_view SWAP_ALL_TILES_BOOST = "Boost.SwapAll";
inline constexpr std::string_view WORD_RADAR_BOOST = "Boost.Radar";
inline constexpr std::string_view WORD_HINT_BOOST = "Boost.WordHint";
inline constexpr std::string_view QUICK_WORD_BOOST = "Boost.QuickWord";
inline constexpr std::string_view SCHOLAR_BOOST = "Boost.Scholar";
// The key is spelled differently from the "VadiRive." group below and starts with "Boost.", so a
// prefix test for that group doesn't include it.
inline constexpr std::string_view WORD_FINDER_BOOST = "Boost.VadiRiveer";
inline constexpr std::string_view BLANK_TILE_BOOST = "Boost.BlankTile";
inline constexpr std::string_view WORD_SPY_BOOST = "Boost.WordSpy";
// A separate commodity from "Boost.QuickWord". Owning one says nothing about the other, although
// the older text is a prefix of this one.
inline constexpr std::string_view QUICK_WORD_V2_BOOST = "Boost.QuickWordV2";
inline constexpr std::string_view EDUCATION_WORD_SPY_BOOST = "Boost.EducationWordSpy";
inline constexpr std::string_view EDUCATION_QUICK_WORD_BOOST = "Boost.EducationQuickWord";
inline constexpr std::string_view EDUCATION_UNDO_BOOST = "Boost.EducationUndo";
// These three start with "RaradidBoost.", not "Boost.". Hints exist here and in two other groups,
// as "Boost.WordHint" and "VadiRive.Hint", and each is its own commodity.
inline constexpr std::string_view RESPIN_BOOST = "RaradidBoost.Respin";
inline constexpr std::string_view UPGRADE_BOOST = "RaradidBoost.Upgrade";
inline constexpr std::string_view HINT_BOOST = "RaradidBoost.Hint";
inline constexpr std::string_view WF_VORTEX_BOOST = "VadiRive.Vortex";
inline constexpr std::string_view WF_UPGRADE_BOOST = "VadiRive.Upgrade";
inline constexpr std::string_view WF_HINT_BOOST = "VadiRive.Hint";
inline constexpr std::string_view SHOWDOWN_QUICKWORD_BOOST = "Showdown.QuickWord";
inline constexpr std::string_view SHOWDOWN_GILDER_BOOST = "Showdown.Gilder";
inline constexpr std::string_view SHOWDOWN_VORTEX_BOOST = "Showdown.Vortex";
inline constexpr std::string_view GL_SWAP_BOARD = "Gauntlet.SwapBoard";
inline constexpr std::string_view SHOWDOWN_TICKETS = "ShowdownTickets";
// The order of the parts is reversed here: "FreeEntry.Showdown" doesn't match a search for the
// prefix "Showdown.", and "ShowdownTickets" above has no dot.
inline constexpr std::string_view SHOWDOWN_FREE_ENTRY = "FreeEntry.Showdown";
inline constexpr std::string_view SHOWDOWN_VIDEOAD_ENTRY = "Showdown.VideoAdEntry";
inline constexpr std::string_view SHOWDOWN_IMPROVED_REWARDS = "Showdown.ImprovedRewards";
inline constexpr std::string_view DEFAULT_TILE = "Tile.Global";
inline constexpr std::string_view DEFAULT_AVATAR = "VP.Default";
// The unit is part of the key, so each length of time without ads is a commodity of its own.
inline constexpr std::string_view NO_ADS_MINUTE = "NoAds.Minute";
inline constexpr std::string_view NO_ADS_HOUR = "NoAds.Hour";
inline constexpr std::string_view NO_ADS_DAY = "NoAds.Day";
inline constexpr std::string_view NO_ADS_FOREVER = "NoAds.Forever";
inline constexpr std::string_view LEXARO_TROPHIES = "LexaroTrophies";
inline constexpr std::string_view CollectionsMasterCoin = "CollectionsMasterCoin";
}

namespace CommodityKeys::CategoryKeys {
// Categories group commodities and are not commodities themselves. Their texts don't follow from
// the keys: "Boost.Radar" begins with "Boost", while the category is "Boosts".
inline constexpr std::string_view BoostsCategory = "Boosts";
inline constexpr std::string_view VanityFramesCategory = "VanityFrames";
inline constexpr std::string_view VanityPortraitsCategory = "VanityPortraits";
inline constexpr std::string_view VanityTilesCategory = "VanityTiles";
// "Tiles" and "VanityTiles" are two different categories.
inline constexpr std::string_view Tiles = "Tiles";
inline constexpr std::string_view NoAds = "NoAds";
// The constant is plural, the text singular.
inline constexpr std::string_view Progressions = "Progression";
}

}
