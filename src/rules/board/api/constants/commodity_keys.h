// What the inventory, the store and rewards call the things that a player can own. The value counts, not the name.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace CommodityKeys {
inline constexpr std::string_view Coins = "Coins";
inline constexpr std::string_view XP = "Stars";
inline constexpr std::string_view Boost = "Boost";
inline constexpr std::string_view Gems = "Gems";
inline constexpr std::string_view VideoAd = "VideoAd";
inline constexpr std::string_view Tickets = "Tickets";
inline constexpr std::string_view Tickets_Free = "Tickets.Free";
inline constexpr std::string_view LexaroMastersCurrency = "LexaroMastersCurrency";
inline constexpr std::string_view AdventureHearts = "AdventureHearts";
inline constexpr std::string_view EXTEND_ROUND_TIME_60 = "Extend.Round.Time.60";
inline constexpr std::string_view EXTEND_ROUND_TURNS_1 = "Extend.Round.Turns.1";
inline constexpr std::string_view EXTEND_ROUND_TURNS_5 = "Extend.Round.Turns.5";
inline constexpr std::string_view EXTEND_ROUND_TIME_30_TURNS_1 = "Extend.Round.1.30";
inline constexpr std::string_view EXCHANGE_TILE_BOOST = "Exchange.Tile.Boost";
inline constexpr std::string_view SWAP_ALL_TILES_BOOST = "Boost.SwapAll";
inline constexpr std::string_view WORD_RADAR_BOOST = "Boost.Radar";
inline constexpr std::string_view WORD_HINT_BOOST = "Boost.WordHint";
inline constexpr std::string_view QUICK_WORD_BOOST = "Boost.QuickWord";
inline constexpr std::string_view RANDOM_UPSELL_BOOST = "Boost.RandomUpsell";
inline constexpr std::string_view SCHOLAR_BOOST = "Boost.Scholar";
inline constexpr std::string_view WORD_FINDER_BOOST = "Boost.VadiRiveer";
inline constexpr std::string_view BLANK_TILE_BOOST = "Boost.BlankTile";
inline constexpr std::string_view WORD_SPY_BOOST = "Boost.WordSpy";
inline constexpr std::string_view QUICK_WORD_V2_BOOST = "Boost.QuickWordV2";
inline constexpr std::string_view EDUCATION_WORD_SPY_BOOST = "Boost.EducationWordSpy";
inline constexpr std::string_view EDUCATION_QUICK_WORD_BOOST = "Boost.EducationQuickWord";
inline constexpr std::string_view EDUCATION_UNDO_BOOST = "Boost.EducationUndo";
inline constexpr std::string_view QUICK_WORD_V3_BOOST = "Boost.QuickWordV3";
inline constexpr std::string_view RESPIN_BOOST = "RaradidBoost.Respin";
inline constexpr std::string_view UPGRADE_BOOST = "RaradidBoost.Upgrade";
inline constexpr std::string_view HINT_BOOST = "RaradidBoost.Hint";
inline constexpr std::string_view WF_VORTEX_BOOST = "VadiRive.Vortex";
inline constexpr std::string_view WF_UPGRADE_BOOST = "VadiRive.Upgrade";
inline constexpr std::string_view WF_HINT_BOOST = "VadiRive.Hint";
inline constexpr std::string_view DP_HINT_BOOST = "DailyPuzzle.Hint";
inline constexpr std::string_view SHOWDOWN_QUICKWORD_BOOST = "Showdown.QuickWord";
inline constexpr std::string_view SHOWDOWN_GILDER_BOOST = "Showdown.Gilder";
inline constexpr std::string_view SHOWDOWN_VORTEX_BOOST = "Showdown.Vortex";
inline constexpr std::string_view GL_SWAP_BOARD = "Gauntlet.SwapBoard";
inline constexpr std::string_view SHOWDOWN_TICKETS = "ShowdownTickets";
inline constexpr std::string_view SHOWDOWN_TICKETS_FREE = "ShowdownTickets.Free";
inline constexpr std::string_view SHOWDOWN_FREE_ENTRY = "FreeEntry.Showdown";
inline constexpr std::string_view SHOWDOWN_VIDEOAD_ENTRY = "Showdown.VideoAdEntry";
inline constexpr std::string_view SHOWDOWN_IMPROVED_REWARDS = "Showdown.ImprovedRewards";
inline constexpr std::string_view COLLECTION_PREFIX = "Collection.";
inline constexpr std::string_view COLLECTION_SHARD_SUFFIX = ".Shard";
inline constexpr std::string_view COLLECTION_TICKET_SUFFIX = ".Ticket";
inline constexpr std::string_view DEFAULT_BOARD = "Board.Classic";
inline constexpr std::string_view COMING_SOON_BOARD = "Board.ComingSoon";
inline constexpr std::string_view DEFAULT_TILE = "Tile.Global";
inline constexpr std::string_view DEFAULT_VANITY_TILE = "VT.Default";
inline constexpr std::string_view DEFAULT_AVATAR = "VP.Default";
inline constexpr std::string_view DEFAULT_BACKGROUND = "BG.Default";
inline constexpr std::string_view DEFAULT_FRAME = "VF.Default";
inline constexpr std::string_view FREE_DAILY_TOURNAMENT_ENTRY = "FreeEntry.DailyTournament";
inline constexpr std::string_view FREE_SNG_ENTRY_LEXARO = "FreeEntry.SNG.Lexaro";
inline constexpr std::string_view FREE_SNG_ENTRY_RARADID = "FreeEntry.SNG.Veruvov";
inline constexpr std::string_view FREE_SNG_ENTRY_VADIRIVE = "FreeEntry.SNG.VadiRive";
inline constexpr std::string_view FREE_DUELS_BYPASS = "FreeEntry.DUEL.Bypass";
inline constexpr std::string_view FREE_GAUNTLET_BYPASS = "FreeEntry.GAUNTLET.Bypass";
inline constexpr std::string_view FREE_GAUNTLET_LOSSAVERSION = "FreeEntry.GAUNTLET.LossAversionBypass";
inline constexpr std::string_view FREE_ADVENTURES_BYPASS = "FreeEntry.ADVENTURES.Bypass";
inline constexpr std::string_view FREE_ADVENTURES_ROUND_EXT_BYPASS = "FreeEntry.ADVENTURES.RoundExtensionBypass";
inline constexpr std::string_view LOCK_DAILY_TOURNAMENT = "Lock.DailyTournament";
inline constexpr std::string_view LOCK_RUSH = "Lock.Rush";
inline constexpr std::string_view LOCK_RARADID = "Lock.Veruvov";
inline constexpr std::string_view LOCK_VADIRIVE = "Lock.VadiRive";
inline constexpr std::string_view LOCK_CLUBS = "Lock.Clubs";
inline constexpr std::string_view LOCK_PROFILE = "Lock.Profile";
inline constexpr std::string_view LOCK_CHALLENGES = "Lock.Challenges";
inline constexpr std::string_view LOCK_INBOX = "Lock.Inbox";
inline constexpr std::string_view LOCK_BOARDS = "Lock.Boards";
inline constexpr std::string_view QUICK_REACTION_WELL_PLAYED = "QP.WellPlayed";
inline constexpr std::string_view NO_ADS_MINUTE = "NoAds.Minute";
inline constexpr std::string_view NO_ADS_HOUR = "NoAds.Hour";
inline constexpr std::string_view NO_ADS_DAY = "NoAds.Day";
inline constexpr std::string_view NO_ADS_FOREVER = "NoAds.Forever";
inline constexpr std::string_view NO_ADS_UNLIMITED = "NoAds";
inline constexpr std::string_view LEXARO_TROPHIES = "LexaroTrophies";
inline constexpr std::string_view LEAGUES_AVATAR_FRAME = "AvatarFrame.0014";
inline constexpr std::string_view LEAGUE_CARD = "LeagueCards.LeagueCard";
inline constexpr std::string_view LEAGUE_BONUS_XP = "Bonuses.League.Stars";
inline constexpr std::string_view CollectionsMasterCoin = "CollectionsMasterCoin";
inline constexpr std::string_view WordPowerHour = "WPM.Hour";
inline constexpr std::string_view WordPowerMinute = "WPM.Minute";
inline constexpr std::string_view WordPowerDay = "WPM.Day";
}

namespace CommodityKeys::CategoryKeys {
inline constexpr std::string_view FreeEntries = "FreeEntries";
inline constexpr std::string_view CoinsCategory = "Coins";
inline constexpr std::string_view XPCategory = "Achievements";
inline constexpr std::string_view GemsCategory = "Gems";
inline constexpr std::string_view BoostsCategory = "Boosts";
inline constexpr std::string_view CustomBoardCategory = "CustomBoards";
inline constexpr std::string_view CustomTilesCategory = "CustomTiles";
inline constexpr std::string_view VanityFramesCategory = "VanityFrames";
inline constexpr std::string_view VanityBackgroundsCategory = "VanityBackgrounds";
inline constexpr std::string_view VanityPortraitsCategory = "VanityPortraits";
inline constexpr std::string_view VanityTilesCategory = "VanityTiles";
inline constexpr std::string_view HomeTurfItemsCategory = "HomeTurfItems";
inline constexpr std::string_view CollectionShardsCategory = "CollectionShards";
inline constexpr std::string_view CollectionTicketsCategory = "CollectionTickets";
inline constexpr std::string_view RoundExtensions = "RoundExtensions";
inline constexpr std::string_view PrizeBoxes = "PrizeBoxes";
inline constexpr std::string_view Emoticons = "Emoticons";
inline constexpr std::string_view QuickReactions = "QuickReactions";
inline constexpr std::string_view QuickEmotes = "QuickEmotes";
inline constexpr std::string_view QuickPhrases = "QuickPhrases";
inline constexpr std::string_view Boards = "Boards";
inline constexpr std::string_view BoardXp = "BoardXp";
inline constexpr std::string_view BoardStars = "BoardStars";
inline constexpr std::string_view Collectibles = "Collectibles";
inline constexpr std::string_view CollectibleShards = "CollectibleShards";
inline constexpr std::string_view CollectibleSkins = "CollectibleSkins";
inline constexpr std::string_view CollectibleSkinShards = "CollectibleSkinShards";
inline constexpr std::string_view Tiles = "Tiles";
inline constexpr std::string_view UpgradeableTile = "UpgradeableTile";
inline constexpr std::string_view Tiers = "Tiers";
inline constexpr std::string_view Locks = "Locks";
inline constexpr std::string_view VideoAds = "Ads";
inline constexpr std::string_view Free = "Free";
inline constexpr std::string_view NoAds = "NoAds";
inline constexpr std::string_view Cards = "Cards";
inline constexpr std::string_view CardCollectionsItem = "CardCollectionsItem";
inline constexpr std::string_view Collections = "Collections";
inline constexpr std::string_view AvatarFrames = "AvatarFrames";
inline constexpr std::string_view Progressions = "Progression";
inline constexpr std::string_view CardsByRarity = "CardsByRarity";
inline constexpr std::string_view Vouchers = "Vouchers";
inline constexpr std::string_view LeagueCards = "LeagueCards";
inline constexpr std::string_view Bonuses = "Bonuses";
inline constexpr std::string_view PBLeagueCards = "PBLeagueCards";
inline constexpr std::string_view LexaroMastersCurrencies = "LexaroMastersCurrencies";
inline constexpr std::string_view UpgradeableCollections = "UpgradeableCollections";
inline constexpr std::string_view MutableCommodities = "MutableCommodities";
inline constexpr std::string_view InboxTokens = "InboxTokens";
inline constexpr std::string_view Charms = "Charms";
inline constexpr std::string_view CardScrap = "CardScrap";
inline constexpr std::string_view Invite = "Invite";
inline constexpr std::string_view ThemedCoins = "ThemedCoins";
inline constexpr std::string_view WordPowerMeter = "WPM";
inline constexpr std::string_view LexaroTrophy = "LexaroTrophy";
}

namespace CommodityKeys::PrizeBoxCategoryKeys {
inline constexpr std::string_view Chests = "Chests";
inline constexpr std::string_view DailyRetention = "DailyRetention";
inline constexpr std::string_view MysteryBox = "MysteryBox";
inline constexpr std::string_view PrizeBoxes = "PrizeBoxes";
inline constexpr std::string_view SitAndGoLoot = "SitAndGoLoot";
}

namespace CommodityKeys::Denominations {
inline constexpr std::string_view USP = "USP";
}

namespace CommodityKeys::MetagameObjectKeys {
inline constexpr std::string_view BoardStars = "BoardStars.All";
}

}
