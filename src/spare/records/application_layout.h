// Records with which a server can arrange the lobby: its cards, buttons, banners and lists of friends. This
// game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "app/lobby/api/enums/lobby.h"
#include "metagame/api/enums/feature_locks.h"
#include "rules/play/api/enums/bots.h"
#include "social/api/enums/friends.h"

namespace Lexaro {

// A forward declaration is enough here, because this header just names BasePlayer inside a Ref and
// never looks into it.
struct BasePlayer;

// The static record is one description shared by all instances. recordType() is virtual, so code
// that holds a plain Record reference still gets the description of the concrete struct. A new
// struct needs both members and a RECORD line in the .cpp, or record is declared but has no
// definition to link against.
struct CardSectionListConfigDto : Record {
    Text HeaderText;
    // The initializers matter: without them a default-initialized record would hold indeterminate
    // numbers in the two caps. The struct itself sets no order between them.
    int CollapsedCap = 0;
    int ExpandedCap = 0;
    std::vector<GameCardType> Cards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// TopLevelRoute is both a type and a member name, so the type is written with its full namespace.
// Unqualified, the name would change its meaning inside the struct, which compilers may reject.
struct DynamicButtonConfigurationDto : Record {
    ::Lexaro::TopLevelRoute TopLevelRoute{};
    Text AssetBundle;
    Text Prefab;
    Text AnalyticsInteractionObject;
    Text TopLevelRouteData;
    Text GameObjectName;
    FeatureLocks FeatureLock{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PromotedGamesSectionConfig : Record {
    std::vector<Text> GamesList;
    Text BackgroundAssetName;
    Text BackgroundAssetBundle;
    Text LocalizedDescription;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ApplicationLayoutBotDifficultyDto : Record {
    Ref<BasePlayer> BotBasePlayer;
    BotDifficultyKey DifficultyKey{};
    int AverageWordScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendSectionListConfigDto : Record {
    Text HeaderText;
    int CollapsedCap = 0;
    int ExpandedCap = 0;
    std::vector<FriendReason> Reasons;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ApplicationLayoutResponse : Record {
    std::vector<Ref<CardSectionListConfigDto>> HomeCardSectionListConfig;
    Text HomeBackgroundImageUrl;
    // A single button record, where the header, footer and sidebar fields are lists. It shares
    // DynamicButtonConfigurationDto with them, so a change to that struct affects banners and
    // buttons alike.
    Ref<DynamicButtonConfigurationDto> HomeBanner;
    std::vector<Ref<DynamicButtonConfigurationDto>> HeaderButtons;
    std::vector<Ref<DynamicButtonConfigurationDto>> FooterButtons;
    std::vector<Ref<CardSectionListConfigDto>> EoTTCardSectionListConfig;
    std::vector<Ref<DynamicButtonConfigurationDto>> EoTTButtons;
    std::vector<Ref<DynamicButtonConfigurationDto>> SidebarBanners;
    std::vector<Ref<DynamicButtonConfigurationDto>> SidebarButtons;
    std::vector<Ref<FriendSectionListConfigDto>> FriendsSectionListConfig;
    std::vector<Ref<CardSectionListConfigDto>> FindFriendsCardSectionListConfig;
    std::vector<Ref<FriendSectionListConfigDto>> RecommendFriendsSectionListConfig;
    std::vector<Ref<ApplicationLayoutBotDifficultyDto>> BotDifficulties;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
