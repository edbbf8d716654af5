// The order of players in lists of friends and of possible opponents.
#pragma once
#include "base/object.h"
#include "social/api/enums/friends.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {
struct FriendsModuleUser;
}

namespace Lexaro::Server {

// Sorts the users. In most orders, those who already play with the caller (`opponents`) come last. For the
// orders FAVORITES, ALPHABETICALLY and ACTIVE_FIRST, `options` can turn that off.
void SortFriends(std::vector<Ref<FriendsModuleUser>>& users, FriendSortOrder order,
    const std::set<int>& opponents, FriendSortOptions options);

}
