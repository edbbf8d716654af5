/*
 * Numbers the fields of the requests and answers for friend lists. The header only declares
 * BasePlayer and LineItemAdjustmentDto, so the headers of other records are included here before
 * the fields that refer to them are described.
 */
#include "social/api/records/friends.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/records/game.h"
#include "social/api/enums/friends.h"
#include "social/api/records/profile.h"

namespace Lexaro {

RECORD(FriendsModuleRequest, Order = 1, Take = 2, Skip = 3, Locale = 4, Search = 5, Filter = 6, Traits = 7, FromDateTime = 8,
    SortOptions = 9);
RECORD(FriendsModuleMultiRequest, Requests = 1);
RECORD(FriendsModuleUser, User = 1, Source = 2, Reason = 3, Rewards = 4, ReasonSupportInfo = 5, Expiration = 6);
// The answer's own fields start at 101 because it derives from Response. The request's Order is
// called SortOrder here.
RECORD(FriendsModuleResponse, Friends = 101, Total = 102, Take = 103, Skip = 104, ShowFriendsInfoCard = 105, Locale = 106,
    SortOrder = 107, Search = 108, Filter = 109, LastRefresh = 110, Traits = 111, ReengagedFriend = 112);
RECORD(FriendsModuleMultiResponse, Responses = 101);

}
