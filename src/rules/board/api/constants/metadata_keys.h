// Keys of the metadata that records carry as texts.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace Constants::AchievementMetadataKeys {
// Being texts, numeric values such as a level must be parsed before they are compared: as texts,
// "10" sorts before "9".
inline constexpr std::string_view Level = "Level";
inline constexpr std::string_view IconSpriteName = "IconSpriteName";
inline constexpr std::string_view LeagueTier = "LeagueTier";
}

namespace Constants::SitAndGoMetadataKeys {
inline constexpr std::string_view GameType = "GameType";
inline constexpr std::string_view UpdateRule = "UpdateRule";
// "time" and "turns" are in lower case, unlike the other keys in this group. A lookup that
// respects case won't find "Time".
inline constexpr std::string_view Time = "time";
inline constexpr std::string_view Turns = "turns";
// A count that is stored as text, like Weight and TotalWinners below.
inline constexpr std::string_view NumExtensions = "NumExtensions";
inline constexpr std::string_view LocalizedName = "LocalizedName";
inline constexpr std::string_view BoostStorefrontOverride = "BoostStorefrontOverride";
inline constexpr std::string_view OvertimeStorefrontOverride = "OvertimeStorefrontOverride";
inline constexpr std::string_view Weight = "Weight";
// The text has "Rules" in the plural, the constant has "Rule".
inline constexpr std::string_view EligibilityRuleConfigId = "EligibilityRulesConfigId";
inline constexpr std::string_view StyleId = "StyleId";
inline constexpr std::string_view FlavorCopy = "FlavorCopy";
inline constexpr std::string_view ThresholdRewardsConfigId = "ThresholdRewardsConfigId";
inline constexpr std::string_view TotalWinners = "TotalWinners";
inline constexpr std::string_view GetNotifiedTpsId = "GetNotifiedTpsId";
inline constexpr std::string_view LeaderboardSegmentationId = "LeaderboardSegmentationId";
inline constexpr std::string_view VureDuvidFixedEventId = "VureDuvidFixedEventId";
}

namespace Constants::CharmsGroups {
// The same text as the category of commodities without ads. Here it names a group of charms, so
// keep the two constants apart even though their values are equal.
inline constexpr std::string_view NoAds = "NoAds";
inline constexpr std::string_view TrophiesMultiplier = "TrophiesMultiplier";
inline constexpr std::string_view UnlimitedGauntlet = "UnlimitedGauntlet";
inline constexpr std::string_view UnlimitedDuels = "UnlimitedDuels";
inline constexpr std::string_view UnlimitedAdventureHearts = "UnlimitedAdventureHearts";
}

namespace Constants::CharmsMetadataKeys {
inline constexpr std::string_view TransactionId = "TransactionId";
// The text has the prefix "Charm", which the constant lacks. TransactionId above has no such
// prefix.
inline constexpr std::string_view UniqueId = "CharmUniqueId";
}

namespace Constants::BlitzGameParametersMetadataKeys {
// The player time of blitz games has its own key and is not stored under "time".
inline constexpr std::string_view BlitzPlayerTime = "BlitzPlayerTime";
}

namespace StoreListingDisplayDetailsKeys {
// These keys describe how a listing looks in the store. Some texts, such as "Icon" and
// "Description", also occur in other groups, so a key has a meaning only together with the kind of
// record that carries it.
inline constexpr std::string_view Icon = "Icon";
inline constexpr std::string_view Tier = "Tier";
inline constexpr std::string_view Subtitle = "Subtitle";
inline constexpr std::string_view BannerText = "BannerText";
inline constexpr std::string_view Title = "Title";
inline constexpr std::string_view PopupDescription = "PopupDescription";
inline constexpr std::string_view Duration = "Duration";
// Singular and plural are separate entries, since a plural can't be derived from the singular in
// every language.
inline constexpr std::string_view CustomDisplayName = "CustomDisplayName";
inline constexpr std::string_view CustomDisplayNamePlural = "CustomDisplayNamePlural";
inline constexpr std::string_view Description = "Description";
inline constexpr std::string_view ImageUrl = "ImageUrl";
}

namespace VanityFrameMetadataKeys {
inline constexpr std::string_view FrameLevel = "FrameLevel";
inline constexpr std::string_view Description = "Description";
// The text is "SocialFrameIcon", without "Vanity" and "Name".
inline constexpr std::string_view SocialVanityFrameIconName = "SocialFrameIcon";
inline constexpr std::string_view FrameCategory = "FrameCategory";
// The text leaves out "Flag". The flag is carried as text, so its presence alone doesn't tell
// whether it is set.
inline constexpr std::string_view FrameFeaturedFlag = "FrameFeatured";
inline constexpr std::string_view SortOrder = "SortOrder";
}

namespace InventoryMetadataKeys {
// Equal to the store's "Icon" but read from inventory records. Changing one doesn't change the
// other.
inline constexpr std::string_view Icon = "Icon";
}

}
