// In which order players are offered to each other.
#pragma once
#include "social/api/enums/friends.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {
struct FriendsModuleUser;
}

namespace Lexaro::Server {

// Those with whom the player plays already come last; in the plain lists only when he wants that.
void SortFriends(std::vector<Ref<FriendsModuleUser>>& users, FriendSortOrder order,
    const std::set<int>& opponents, FriendSortOptions options);

}
