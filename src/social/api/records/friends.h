// Requests for lists of friends and suggested opponents.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/enums/friends.h"

namespace Kindrel {

struct LineItemAdjustmentDto;

}

namespace Lexaro {

// Declared and not included, which keeps the header light; users of the User field need the full
// type.
struct BasePlayer;

// One page of one list. The answer has fields for the same order, filter, traits, search and page,
// so a caller can compare them with what was asked.
struct FriendsModuleRequest : Record {
    FriendSortOrder Order{};
    int Take = 0;
    int Skip = 0;
    GameLocale Locale{};
    Text Search;
    FriendFilters Filter{};
    FriendTraits Traits{};
    // Empty means that no starting time was given, so test it before use.
    std::optional<DateTime> FromDateTime;
    // Separate from Order and optional, so a request can give an order without any further
    // options.
    std::optional<FriendSortOptions> SortOptions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Bundles several lists into one call, each with its own filter and page.
struct FriendsModuleMultiRequest : Record {
    std::vector<Ref<FriendsModuleRequest>> Requests;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendsModuleUser : Record {
    Ref<BasePlayer> User;
    FriendSource Source{};
    MatchReason Reason{};
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    Text ReasonSupportInfo;
    // Empty if the entry has no end. Test it before comparing it with the current time.
    std::optional<DateTime> Expiration;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FriendsModuleResponse : Response {
    std::vector<Ref<FriendsModuleUser>> Friends;
    // Kept apart from the size of Friends, which holds just the entries of this answer.
    int Total = 0;
    int Take = 0;
    int Skip = 0;
    bool ShowFriendsInfoCard = false;
    GameLocale Locale{};
    FriendSortOrder SortOrder{};
    Text Search;
    FriendFilters Filter{};
    DateTime LastRefresh;
    FriendTraits Traits{};
    // Stands outside Friends, so code that walks the list does not meet this entry through it.
    Ref<FriendsModuleUser> ReengagedFriend;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Holds whole answers, each with its own Response part, so look at the inner ones as well as the
// outer one.
struct FriendsModuleMultiResponse : Response {
    std::vector<Ref<FriendsModuleResponse>> Responses;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
