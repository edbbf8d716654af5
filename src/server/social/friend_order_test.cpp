/*
 * Sorts the same five players in several orders and compares the resulting user ids. Player 3 is
 * the only current opponent, which shows where opponents are moved to the end and where they
 * aren't.
 */
#include "server/social/friend_order.h"

#include <gtest/gtest.h>

#include "platform/foundation/api/records/users.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/friends.h"

using namespace Lexaro;
using enum FriendSortOrder;
using enum FriendSource;

TEST(FriendOrder, FollowsTheRequestedSortOrder) {
    auto newUser = [](int id, const char* name, FriendSource source, int hour,
                       PlayerType type = PlayerType::Human) {
        auto user = Make<FriendsModuleUser>();
        user->User = Make<BasePlayer>();
        user->User->UserId = id;
        user->User->DisplayName = name;
        user->User->PlayerType = type;
        user->User->LastSeen = DateTime(2030, 1, 1, hour, 0, 0, 0, DateTimeKind::Utc);
        // The score grows with the id, from 10 to 50, so AVG_WORD_SCORE must give the ids in
        // descending order.
        user->User->PlayerAttributes.Set("Words.AverageScore", Concat(10 * id));
        user->Source = source;
        return user;
    };
    const std::vector<Ref<FriendsModuleUser>> users{
        newUser(1, "Robot", RECOMMENDED_MATCH, 23, PlayerType::Bot),
        newUser(2, "zora", FAVORITE, 8),
        newUser(3, "Anna", FAVORITE, 9),
        newUser(4, "Ben", RECENT_OPPONENTS, 10),
        newUser(5, "Cleo", MATCH_OF_THE_DAY, 7),
    };
    struct Case {
        FriendSortOrder order;
        FriendSortOptions options;
        std::vector<int> expected;
    };
    using enum FriendSortOptions;
    // In CAROUSEL, 4 and 2 share rank 1, and 4 was seen later, at 10 instead of 8 o'clock. In
    // ACTIVE_FIRST, the computer player 1 comes last although it was seen last, at 23 o'clock.
    const Case cases[] = {
        {DEFAULT, NONE, {5, 2, 1, 4, 3}},
        {CAROUSEL, NONE, {5, 4, 2, 1, 3}},
        {RECOMMENDED, NONE, {5, 1, 2, 4, 3}},
        {ALPHABETICALLY, NONE, {4, 5, 1, 2, 3}},
        {ALPHABETICALLY, NO_DEVALUATE_CURRENT_OPPONENTS, {3, 4, 5, 1, 2}},
        {ACTIVE_FIRST, NO_DEVALUATE_CURRENT_OPPONENTS, {4, 3, 2, 5, 1}},
        {AVG_WORD_SCORE, NONE, {5, 4, 3, 2, 1}},
    };
    for (auto& [order, options, expected] : cases) {
        // Sorting works in place, so each case needs its own copy of the list in the initial
        // order.
        auto sorted = users;
        Server::SortFriends(sorted, order, /*opponents=*/{3}, options);
        std::vector<int> ids;
        for (auto& user : sorted) ids.push_back(user->User->UserId);
        EXPECT_EQ(ids, expected) << EnumName(order);
    }
}
