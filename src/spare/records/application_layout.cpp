#include "spare/records/application_layout.h"

#include "app/lobby/api/enums/lobby.h"
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/records/game.h"
#include "social/api/enums/friends.h"

namespace Lexaro {

const RecordType CardSectionListConfigDto::record = RecordType::Of<CardSectionListConfigDto>("CardSectionListConfigDto", nullptr, {
    {1, "HeaderText", &CardSectionListConfigDto::HeaderText},
    {2, "CollapsedCap", &CardSectionListConfigDto::CollapsedCap},
    {3, "ExpandedCap", &CardSectionListConfigDto::ExpandedCap},
    {4, "Cards", &CardSectionListConfigDto::Cards},
});

const RecordType DynamicButtonConfigurationDto::record = RecordType::Of<DynamicButtonConfigurationDto>("DynamicButtonConfigurationDto", nullptr, {
    {1, "TopLevelRoute", &DynamicButtonConfigurationDto::TopLevelRoute},
    {2, "AssetBundle", &DynamicButtonConfigurationDto::AssetBundle},
    {3, "Prefab", &DynamicButtonConfigurationDto::Prefab},
    {4, "AnalyticsInteractionObject", &DynamicButtonConfigurationDto::AnalyticsInteractionObject},
    {5, "TopLevelRouteData", &DynamicButtonConfigurationDto::TopLevelRouteData},
    {6, "GameObjectName", &DynamicButtonConfigurationDto::GameObjectName},
    {7, "FeatureLock", &DynamicButtonConfigurationDto::FeatureLock},
});

const RecordType PromotedGamesSectionConfig::record = RecordType::Of<PromotedGamesSectionConfig>("PromotedGamesSectionConfig", nullptr, {
    {1, "GamesList", &PromotedGamesSectionConfig::GamesList},
    {2, "BackgroundAssetName", &PromotedGamesSectionConfig::BackgroundAssetName},
    {3, "BackgroundAssetBundle", &PromotedGamesSectionConfig::BackgroundAssetBundle},
    {4, "LocalizedDescription", &PromotedGamesSectionConfig::LocalizedDescription},
});

const RecordType ApplicationLayoutBotDifficultyDto::record = RecordType::Of<ApplicationLayoutBotDifficultyDto>("ApplicationLayoutBotDifficultyDto", nullptr, {
    {1, "BotBasePlayer", &ApplicationLayoutBotDifficultyDto::BotBasePlayer},
    {2, "DifficultyKey", &ApplicationLayoutBotDifficultyDto::DifficultyKey},
    {3, "AverageWordScore", &ApplicationLayoutBotDifficultyDto::AverageWordScore},
});

const RecordType FriendSectionListConfigDto::record = RecordType::Of<FriendSectionListConfigDto>("FriendSectionListConfigDto", nullptr, {
    {1, "HeaderText", &FriendSectionListConfigDto::HeaderText},
    {2, "CollapsedCap", &FriendSectionListConfigDto::CollapsedCap},
    {3, "ExpandedCap", &FriendSectionListConfigDto::ExpandedCap},
    {4, "Reasons", &FriendSectionListConfigDto::Reasons},
});

const RecordType ApplicationLayoutResponse::record = RecordType::Of<ApplicationLayoutResponse>("ApplicationLayoutResponse", nullptr, {
    {1, "HomeCardSectionListConfig", &ApplicationLayoutResponse::HomeCardSectionListConfig},
    {2, "HomeBackgroundImageUrl", &ApplicationLayoutResponse::HomeBackgroundImageUrl},
    {3, "HomeBanner", &ApplicationLayoutResponse::HomeBanner},
    {4, "HeaderButtons", &ApplicationLayoutResponse::HeaderButtons},
    {5, "FooterButtons", &ApplicationLayoutResponse::FooterButtons},
    {6, "EoTTCardSectionListConfig", &ApplicationLayoutResponse::EoTTCardSectionListConfig},
    {7, "EoTTButtons", &ApplicationLayoutResponse::EoTTButtons},
    {8, "SidebarBanners", &ApplicationLayoutResponse::SidebarBanners},
    {9, "SidebarButtons", &ApplicationLayoutResponse::SidebarButtons},
    {10, "FriendsSectionListConfig", &ApplicationLayoutResponse::FriendsSectionListConfig},
    {11, "FindFriendsCardSectionListConfig", &ApplicationLayoutResponse::FindFriendsCardSectionListConfig},
    {12, "RecommendFriendsSectionListConfig", &ApplicationLayoutResponse::RecommendFriendsSectionListConfig},
    {13, "BotDifficulties", &ApplicationLayoutResponse::BotDifficulties},
});

}
