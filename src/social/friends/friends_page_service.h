// Knows the sections of the friends page, and looks for friends who are new or have come back.
#pragma once
#include "base/record.h"
#include "framework/mvvm/of_player.h"
#include "social/api/contacts.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

enum class GameModuleType : int32_t {
    // These sections list players.
    NEW_AND_RECENTLY_RETURNED = 0,
    ONLINE_NOW = 1,
    RECOMMENDED = 2,
    ACTIVE = 3,
    // These offer other ways to play, or to find friends.
    QUICK_MATCH = 4,
    SOLO = 5,
    CLASSIC = 6,
    SOCIAL = 7,
    OTHER_OPPONENTS = 8,
    MORE_WAYS_TO_PLAY = 9,
    LEXARO_MULTIPLAYER = 10,
    EDUCATION = 11,
};
ENUM_NAMES(GameModuleType, NEW_AND_RECENTLY_RETURNED, ONLINE_NOW, RECOMMENDED, ACTIVE, QUICK_MATCH, SOLO,
    CLASSIC, SOCIAL, OTHER_OPPONENTS, MORE_WAYS_TO_PLAY, LEXARO_MULTIPLAYER, EDUCATION)

// The settings of one section.
struct GameModuleConfiguration : Record {
    ::Lexaro::GameModuleType GameModuleType{};
    bool IsActive = false;
    int Order = 0;
    int Cap = 0;  // how many players the section lists at most

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendsModuleClientConfig : Record {
    std::vector<Ref<GameModuleConfiguration>> GameModules;
    int SocialItemFacebookOrder = 0, SocialItemAddressbookOrder = 0, SocialItemRewardedInviteOrder = 0;

    static Ref<FriendsModuleClientConfig> Default();  // all sections, in the order of GameModuleType

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct NewFriends {
    bool _isFriendsPageOpen = false;
    int _totalNewFriends = 0;
    DateTime _lastDateNewFriendsRequest;  // friends who came after this date are new
};

class FriendsPageService final : public BaseService,
                                 OfPlayer<NewFriends>,
                                 public IFriendsPageService,
                                 public Tracked {
public:
    int RecentlyOnlineMaxAgeHours() const override { return _recentlyOnlineMaxAgeHours; }
    Ref<PopupConfig> PageConfig() const override;
    bool IsFriendsPageOpen() const override { return _isFriendsPageOpen; }

    // ---- For the page ----
    void SetFriendsPagePopupIsOpen(bool open) { _isFriendsPageOpen = open; }
    Ref<FriendsModuleClientConfig> SectionsConfig() const;
    // Returns nothing for sections that don't list players.
    std::optional<FriendsQuery> SectionQuery(GameModuleType section, int limit) const;
    int ConsumeTotalNewFriends();  // returns their number, and marks them as seen

private:
    void Init() override;
    void ReadSettings();
    void FetchNewAndReturnedFriendsTotalNumber();
    void ShowToast();
    void SetNewFriendsCount(int count);

    int _recentlyOnlineMaxAgeHours = DefaultOnlineHours;
};

}
