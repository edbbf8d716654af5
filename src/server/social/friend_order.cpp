/*
 * Puts a list of players into the order that the client asks for. SortFriends turns each entry
 * into a SortPosition, and a stable sort compares these, so entries with equal positions keep the
 * order in which they came. RankOf gives the main criterion for the order, and the last visit or
 * the name decides between equal ranks.
 */
#include "server/social/friend_order.h"

#include "base/numbers.h"
#include "base/unicode.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/friends.h"
#include "social/api/records/players.h"

namespace Lexaro::Server {

namespace {

// The fields are compared in the order of their declaration, so moving one changes all sorting. A
// current opponent with rank 0 still comes after another player with rank 5.
struct SortPosition {
    bool isOpponent = false;
    int rank = 0;         // the lowest comes first
    int64_t absence = 0;  // lower for players who were seen later
    std::string name;
    auto operator<=>(const SortPosition&) const = default;
};

// A source that isn't in the list gets the list's length, and so comes after all that are: with
// {FAVORITE}, a favourite has rank 0 and everyone else 1.
int RankOf(FriendSource source, std::initializer_list<FriendSource> sourcesInOrder) {
    return int(std::ranges::find(sourcesInOrder, source) - sourcesInOrder.begin());
}

int RankOf(const FriendsModuleUser& user, FriendSortOrder order) {
    using enum FriendSortOrder;
    using enum FriendSource;
    const auto source = user.Source;
    switch (order) {
        case DEFAULT:
            return RankOf(
                source, {MATCH_OF_THE_DAY, FAVORITE, FB_FRIEND, RECOMMENDED_MATCH, RECENT_OPPONENTS});
        case FB_FRIENDS: return RankOf(source, {FB_FRIEND, FAVORITE, MATCH_OF_THE_DAY});
        case FAVORITES: return RankOf(source, {FAVORITE});
        case RECOMMENDED: return RankOf(source, {MATCH_OF_THE_DAY, RECOMMENDED_MATCH, FAVORITE});
        case CAROUSEL:
            if (source == MATCH_OF_THE_DAY) return 0;
            return source == RECOMMENDED_MATCH ? 2 : 1;
        case FRIENDS: return RankOf(source, {FAVORITE, FB_FRIEND, ADDRESS_BOOK_FRIEND, MATCH_OF_THE_DAY});
        case WEIGHTED_SORT: return source == FB_FRIEND || source == ADDRESS_BOOK_FRIEND ? 0 : 1;
        // The reason must be set before sorting, otherwise everyone ends up with rank 2.
        case NEW_RECENT_FRIENDS:
            if (user.Reason == MatchReason::FRIEND_RECENTLY_JOINED) return 0;
            return user.Reason == MatchReason::FRIEND_IS_BACK ? 1 : 2;
        case ACTIVE_FIRST:
            // Computer players are always online, so they come after the people.
            return user.User->IsBot() ? 1 : 0;
        case AVG_WORD_SCORE:
            // Negated, so that high scores come first: 50 gives -50. A missing score gives 1,
            // which is behind a real score of 0.
            return -ParseNumber<int>(user.User->PlayerAttributes.Get("Words.AverageScore")).value_or(-1);
        case ALPHABETICALLY: return 0;
    }
    return 0;
}

}

void SortFriends(std::vector<Ref<FriendsModuleUser>>& users, FriendSortOrder order,
    const std::set<int>& opponents, FriendSortOptions options) {
    using enum FriendSortOrder;
    const bool isOptional = order == FAVORITES || order == ALPHABETICALLY || order == ACTIVE_FIRST;
    const bool ignoresOpponents = order == AVG_WORD_SCORE || order == WEIGHTED_SORT ||
        order == NEW_RECENT_FRIENDS ||
        (isOptional && options == FriendSortOptions::NO_DEVALUATE_CURRENT_OPPONENTS);
    auto positionOf = [&](const Ref<FriendsModuleUser>& user) {
        auto& player = *user->User;
        SortPosition position;
        position.isOpponent = !ignoresOpponents && opponents.contains(player.UserId);
        position.rank = RankOf(*user, order);
        const bool isNewOrBack = order == NEW_RECENT_FRIENDS && position.rank < 2;
        // Entries sorted by name keep absence 0, so that the name decides. Where an order mixes
        // both ways, the rank already separates them: in ACTIVE_FIRST, people have 0 and computer
        // players 1.
        const bool isSortedByName = order == FAVORITES || order == ALPHABETICALLY ||
            (order == ACTIVE_FIRST && player.IsBot()) || isNewOrBack;
        if (isSortedByName) {
            position.name = ToLower(player.DisplayName);
        } else if (order != AVG_WORD_SCORE) {
            position.absence = -player.LastSeen.value_or(DateTime()).Ticks();
        }
        return position;
    };
    std::ranges::stable_sort(users, {}, positionOf);
}

}
