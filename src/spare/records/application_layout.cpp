/*
 * Gives the lobby layout records their descriptions. Each RECORD line supplies the static record
 * member that the header declares and pairs the struct's fields with numbers, and recordType()
 * then returns that object. ApplicationLayoutResponse is the root: its lists and its banner refer
 * to four of the other records.
 */
#include "spare/records/application_layout.h"

#include "app/lobby/api/enums/lobby.h"
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/records/game.h"
#include "social/api/enums/friends.h"

namespace Lexaro {

RECORD(CardSectionListConfigDto, HeaderText = 1, CollapsedCap = 2, ExpandedCap = 3, Cards = 4);
RECORD(DynamicButtonConfigurationDto, TopLevelRoute = 1, AssetBundle = 2, Prefab = 3,
    AnalyticsInteractionObject = 4, TopLevelRouteData = 5, GameObjectName = 6, FeatureLock = 7);
RECORD(PromotedGamesSectionConfig, GamesList = 1, BackgroundAssetName = 2, BackgroundAssetBundle = 3,
    LocalizedDescription = 4);
RECORD(ApplicationLayoutBotDifficultyDto, BotBasePlayer = 1, DifficultyKey = 2, AverageWordScore = 3);
// The first three fields have the same numbers as in CardSectionListConfigDto; number 4 is Reasons
// here and Cards there.
RECORD(FriendSectionListConfigDto, HeaderText = 1, CollapsedCap = 2, ExpandedCap = 3, Reasons = 4);
RECORD(ApplicationLayoutResponse, HomeCardSectionListConfig = 1, HomeBackgroundImageUrl = 2, HomeBanner = 3,
    HeaderButtons = 4, FooterButtons = 5, EoTTCardSectionListConfig = 6, EoTTButtons = 7, SidebarBanners = 8,
    SidebarButtons = 9, FriendsSectionListConfig = 10, FindFriendsCardSectionListConfig = 11,
    RecommendFriendsSectionListConfig = 12, BotDifficulties = 13);

}
