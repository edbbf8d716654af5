// How players find each other. A player's friends are those whom the player has marked as favourites.
#include "social/api/records/friends.h"

#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "metagame/api/records/costs.h"
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "server/core/content.h"
#include "server/games/game_store.h"
#include "server/games/opponents.h"
#include "server/players/accounts.h"
#include "server/players/players.h"
#include "server/players/statistics.h"
#include "server/social/blocks.h"
#include "server/social/contacts.h"
#include "server/social/friend_order.h"
#include "server/social/inbox.h"
#include "server/social/match_of_the_day.h"
#include "social/api/records/friends_config.h"
#include "social/api/records/invites.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/players.h"

namespace Lexaro::Server {

static constexpr double HoursRecommended = 7 * 24;  // people who stay away for longer aren't suggested
static constexpr double DaysBack = 3;  // how long a friend's return is news
static constexpr int MostOpenGames = 12;  // players with as many games aren't offered as opponents
static constexpr int MostOfAReason = 25;  // strangers who are suggested for the same reason
static constexpr size_t LongestSearch = 100, MostFound = 100, MostLists = 50;

static bool WasSeenWithin(const BasePlayer& player, double hours) {
    return player.LastSeen && (Clock::Instance()->ServerTime() - *player.LastSeen).TotalHours() < hours;
}

namespace {

// Finds other players, as far as the caller may see them. All lists in a request share what this has found.
class Others {
public:
    explicit Others(Call& call) : _call(call) {}

    // Finds people only in outline, which is enough to choose whom to show.
    std::vector<Ref<BasePlayer>> Find(const std::vector<int>& ids) {
        std::vector<int> people;
        for (int userId : ids) {
            const auto [known, isNew] = _outlines.try_emplace(userId);
            if (!isNew || userId == _call.userId) continue;
            if (IsPerson(userId)) {
                people.push_back(userId);
            } else {
                known->second = FindWhole(userId);
            }
        }
        const auto apart = FindApart(_call.database, _call.userId, people);
        for (auto& [player, hides] : OutlinesOf(_call, people)) {
            const bool isSeen = player->IsFavorite || !(hides & HidesFromSearches);
            if (!isSeen || apart.contains(player->UserId)) continue;
            _outlines[player->UserId] = player;
            if (hides & HidesFromSocial) _shy.insert(player->UserId);
        }
        std::vector<Ref<BasePlayer>> found;
        for (int userId : ids) {
            if (auto& player = _outlines[userId]) found.push_back(player);
        }
        return found;
    }

    // Everything that clients show of a player, or null if the caller may not see the player.
    Ref<BasePlayer> FindWhole(int userId) {
        auto [known, isNew] = _whole.try_emplace(userId);
        if (isNew) known->second = Look(userId);
        return known->second;
    }

    // Whether the player can be suggested as an opponent: people who still play and don't mind, and computer
    // players who are always ready for a game.
    bool IsRecommended(const BasePlayer& player) const {
        auto* opponent = FindOpponent(player.UserId);
        if (opponent) return opponent->Identity == BotIdentity::ONLINE_NOW || IsResident(player.UserId);
        return !_shy.contains(player.UserId) && WasSeenWithin(player, HoursRecommended);
    }

private:
    // Players who hide from searches can be found only by those who have them as a friend already.
    Ref<BasePlayer> Look(int userId) const {
        const auto profile = userId == _call.userId ? nullptr : FindBrief(_call.database, userId);
        auto player = profile ? PublicPart(_call, *profile) : nullptr;
        if (!player || player->IsBlocked || player->HasBlockedMe) return nullptr;
        return player->IsFavorite || !profile->PrivacyHideFromSearches ? player : nullptr;
    }

    Call& _call;
    std::map<int, Ref<BasePlayer>> _outlines, _whole;  // null if the caller may not see the player
    std::set<int> _shy;  // players who don't want to be suggested
};

}

static std::vector<int> People(Call& call, const char* query, const std::vector<Value>& arguments) {
    std::vector<int> people;
    for (auto& row : call.database.Run(query, arguments)) people.push_back(row[0].To<int>());
    return people;
}

// Some people for each reason to suggest them, and all computer players. The reasons are: a friend's friends,
// the same league, a new account, a recent visit.
static std::vector<int> Strangers(Call& call) {
    static constexpr const char* reasons[] = {
        "SELECT other FROM (SELECT b.other FROM favorites a JOIN favorites b ON b.user = a.other "
        "WHERE a.user = ?1 LIMIT 1000) JOIN presence ON user = other ORDER BY seen DESC LIMIT ?2",
        "SELECT user FROM (SELECT user FROM leagues WHERE tier = (SELECT tier FROM leagues WHERE user = ?1) "
        "ORDER BY round DESC LIMIT 1000) JOIN presence USING (user) ORDER BY seen DESC LIMIT ?2",
        "SELECT id FROM accounts WHERE id != ?1 ORDER BY id DESC LIMIT ?2",
        "SELECT user FROM presence WHERE user != ?1 ORDER BY seen DESC LIMIT ?2",
    };
    std::set<int> people;
    for (auto* reason : reasons) {
        std::ranges::copy(
            People(call, reason, {call.userId, MostOfAReason}), std::inserter(people, people.end()));
    }
    std::vector<int> all(people.begin(), people.end());
    for (auto* some : {&Opponents(), &Residents()}) {
        for (auto& opponent : *some) all.push_back(opponent->UserId);
    }
    return all;
}

// ---- Searching ----

// Whether the player has this part in the name, or this user id, which players find in their settings.
static bool IsCalled(const BasePlayer& player, const Text& part) {
    if (part.Size() > LongestSearch) return false;
    return (!part.Empty() && Trim(part) == Text(Concat(player.UserId))) ||
        ToLower(player.DisplayName).find(ToLower(Trim(part))) != std::string::npos;
}

// Players with exactly this name come first.
static std::vector<int> SearchFor(Call& call, const Text& part) {
    static constexpr int MostLookedAt = 2 * int(MostFound);  // some players may hide
    if (part.Size() > LongestSearch) return {};
    std::vector<int> found = FindCalled(call.database, part);
    if (auto number = ParseNumber<int>(Trim(part))) found.insert(found.begin(), *number);
    for (int userId : FindByPart(call.database, part, MostLookedAt)) {
        if (!std::ranges::count(found, userId)) found.push_back(userId);
    }
    return found;
}

static Ref<Response> SearchPlayers(Call& call) {
    auto request = call.Body<PlayerSearchRequest>();
    auto answer = Make<PlayerListResponse>();
    const size_t skipped = std::min(size_t(std::max(request->Skip, 0)), MostFound);
    const size_t taken = request->Take > 0 ? size_t(request->Take) : MostFound;
    Others others(call);
    for (int userId : SearchFor(call, request->Query)) {
        if (answer->Players.size() >= std::min(skipped + taken, MostFound)) break;
        if (auto player = others.FindWhole(userId)) answer->Players.push_back(player);
    }
    answer->Players.erase(answer->Players.begin(),
        answer->Players.begin() + ptrdiff_t(std::min(skipped, answer->Players.size())));
    return Response::Success<PlayerListResponse>(answer);
}

// Computer players play in all languages.
static bool Plays(const BasePlayer& player, GameLocale language) {
    return language == GameLocale::Unknown || FindOpponent(player.UserId) ||
        std::ranges::count(player.PlayedLanguages, language);
}

static Ref<Response> SuggestPlayers(Call& call) {
    const auto request = call.Body<SuggestedPlayersRequest>();
    auto answer = Make<SuggestedUsersResponse>();
    const size_t most = request->Size > 0 ? size_t(request->Size) : std::numeric_limits<size_t>::max();
    Others others(call);
    for (auto& outline : others.Find(Strangers(call))) {
        if (answer->SuggestedUsers.size() >= most) break;
        const auto player = others.IsRecommended(*outline) ? others.FindWhole(outline->UserId) : nullptr;
        if (player && Plays(*player, request->Language)) answer->SuggestedUsers.push_back(player);
    }
    return Response::Success<SuggestedUsersResponse>(answer);
}

// ---- Favourites ----

static Ref<Response> AddFavorite(Call& call) {
    auto other = FindProfile(call.database, ParseNumber<int>(call.names[0]).value_or(0));
    if (!other || other->UserId == call.userId) return Response::Failure(Errors::General::UserNotFound);
    if (HasBlocked(call.database, other->UserId, call.userId)) {
        return Response::Failure(LexaroErrors::Favorites::UnqualifiedFavorite);
    }
    const auto added = call.database.Run(
        "INSERT OR IGNORE INTO favorites VALUES (?, ?) RETURNING user", {call.userId, other->UserId});
    if (!added.empty() && !FindOpponent(other->UserId)) {
        // The inbox takes this message only the first time that the caller adds the player.
        auto message = InboxEntry(Concat("friend-", call.userId), "INBOX_NEW_FRIEND", "Message");
        message.ReferenceId = Concat(call.userId);
        PostToInbox(call.database, other->UserId, message);
        // Without any rewards, this event only makes the client look into the inbox.
        call.push.Send(other->UserId, RewardsGrantedDomainEvent());
    }
    return Response::Success();
}

static Ref<Response> RemoveFavorite(Call& call) {
    call.database.Run("DELETE FROM favorites WHERE user = ? AND other = ?",
        {call.userId, ParseNumber<int>(call.names[0]).value_or(0)});
    return Response::Success();
}

static Ref<Response> CountFavorites(Call& call) {
    auto answer = Make<FavoritesCountResponse>();
    answer->Count =
        call.database.Run("SELECT count(*) FROM favorites WHERE user = ?", {call.userId})[0][0].To<int>();
    return Response::Success<FavoritesCountResponse>(answer);
}

// ---- Lists ----

static bool Wants(FriendFilters filter, FriendFilters kind) {
    return (int(filter) & int(kind)) != 0;
}

// The players who can be in a list with this filter, computer players last.
static std::vector<int> Candidates(Call& call, FriendFilters filter, const std::set<int>& recent) {
    std::vector<int> all;
    auto add = [&](const std::vector<int>& some) { all.insert(all.end(), some.begin(), some.end()); };
    if (Wants(filter, FriendFilters::FAVORITES)) {
        add(People(call, "SELECT other FROM favorites WHERE user = ?", {call.userId}));
    }
    if (Wants(filter, FriendFilters::ADDRESS_BOOK_FRIENDS)) {
        std::ranges::copy(ContactsOf(call.database, call.userId), std::back_inserter(all));
    }
    if (Wants(filter, FriendFilters::RECOMMENDED) || Wants(filter, FriendFilters::MATCH_OF_THEDAY)) {
        add(Strangers(call));
    }
    if (Wants(filter, FriendFilters::MATCH_OF_THEDAY)) all.push_back(OpponentOfTheDay(call));
    add({recent.begin(), recent.end()});
    std::ranges::sort(all, {}, [](int userId) { return std::pair(FindOpponent(userId) != nullptr, userId); });
    all.erase(std::ranges::unique(all).begin(), all.end());
    return all;
}

static FriendSource SourceOf(
    const Others& others, const BasePlayer& player, FriendFilters filter, const std::set<int>& recent) {
    if (Wants(filter, FriendFilters::FAVORITES) && player.IsFavorite) return FriendSource::FAVORITE;
    if (Wants(filter, FriendFilters::ADDRESS_BOOK_FRIENDS) && player.IsAddressBookFriend) {
        return FriendSource::ADDRESS_BOOK_FRIEND;
    }
    if (recent.contains(player.UserId)) return FriendSource::RECENT_OPPONENTS;
    return Wants(filter, FriendFilters::RECOMMENDED) && others.IsRecommended(player)
        ? FriendSource::RECOMMENDED_MATCH
        : FriendSource::UNKNOWN;
}

// When the player came back, in ticks, if that was after this date. For others, players who hide their online
// status are still away.
static std::optional<int64_t> ReturnAfter(Call& call, const BasePlayer& player, DateTime date) {
    const auto rows = call.database.Run(
        "SELECT returned FROM presence JOIN accounts INDEXED BY accounts_in_outline ON id = user "
        "WHERE user = ? AND returned > ? AND hides & ? = 0",
        {player.UserId, date.Ticks(), HidesPresence});
    return rows.empty() ? std::nullopt : std::optional(rows[0][0].To<int64_t>());
}

static bool HasTraits(
    Call& call, const BasePlayer& player, const FriendsModuleRequest& query, const std::set<int>& opponents) {
    using enum FriendTraits;
    auto wanted = [&](FriendTraits trait) { return (int(query.Traits) & int(trait)) != 0; };
    auto hasReturned = [&] {
        return ReturnAfter(call, player, query.FromDateTime.value_or(DateTime())).has_value();
    };
    if (wanted(ONLINE) && !WasSeenWithin(player, HoursOnline)) return false;
    if (wanted(REMOVE_BOTS) && player.IsBot()) return false;
    const bool mustBeActive = wanted(ACTIVE_ONLY) || wanted(ACTIVE_FRIENDS_ONLY);
    if (mustBeActive && !WasSeenWithin(player, Settings::FriendsRules()->ActiveFriendMaxMinutes / 60.0)) {
        return false;
    }
    if (wanted(ACTIVE_GAMES_LIMIT) && !FindOpponent(player.UserId) &&
        GameStore(call.database).CountOpen(player.UserId) >= MostOpenGames) {
        return false;
    }
    if (wanted(NOT_ACTIVE_OPPONENT) && opponents.contains(player.UserId)) return false;
    return !wanted(NEW_AND_RETURNED_FRIENDS) || (player.LastSeen && hasReturned());
}

static bool HasReturnedWithin(Call& call, const BasePlayer& player, double days) {
    const auto returned = ReturnAfter(call, player, Clock::Instance()->ServerTime().AddDays(-days));
    // New players haven't returned, they have just begun.
    return returned && player.Created && *returned > player.Created->AddDays(days).Ticks();
}

static int AverageOf(const BasePlayer& player) {
    return ParseNumber<int>(player.PlayerAttributes.Get("Words.AverageScore")).value_or(0);
}

// A friend of the caller who also has the other player as a friend. Both queries find the same. Few players
// have a certain person as a friend, so the first query begins with those. Everybody may have a computer
// player as a friend, so the second one begins with the friends of the caller.
static std::optional<int> FindMutualFriend(Call& call, int other) {
    const auto mutualFriends = People(call,
        IsPerson(other)
            ? "SELECT a.other FROM favorites b INDEXED BY favorites_by_other "
              "CROSS JOIN favorites a ON a.other = b.user WHERE a.user = ? AND b.other = ? LIMIT 1"
            : "SELECT a.other FROM favorites a "
              "CROSS JOIN favorites b ON b.user = a.other WHERE a.user = ? AND b.other = ? LIMIT 1",
        {call.userId, other});
    return mutualFriends.empty() ? std::nullopt : std::optional(mutualFriends[0]);
}

// Sets the reason for which a player is suggested, such as a friend's friend or a strong opponent.
static void GiveReason(
    Call& call, const BasePlayer& self, const FriendsModuleConfig& config, FriendsModuleUser& user) {
    using enum MatchReason;
    auto& player = *user.User;
    const bool isNew = player.IsHuman() && player.Created &&
        (Clock::Instance()->ServerTime() - *player.Created).TotalDays() < config.RecentlyInstalledMaxDays;
    const int average = AverageOf(player);
    const int lead = average - AverageOf(self);
    const bool areGood = std::min(average, AverageOf(self)) >= config.MinAvgWordScoreForMatchReasons;
    const auto mutualFriend = player.IsFavorite || player.IsAddressBookFriend
        ? std::nullopt
        : FindMutualFriend(call, player.UserId);
    if (player.IsFavorite) {
        const bool isBack =
            player.IsHuman() && HasReturnedWithin(call, player, config.RecentlyReengagedMaxAgeDays);
        if (isNew) {
            user.Reason = FRIEND_RECENTLY_JOINED;
        } else {
            user.Reason = isBack ? FRIEND_IS_BACK : FAVORITE;
        }
    } else if (player.IsAddressBookFriend) {
        user.Reason = ADDRESS_BOOK_FRIEND;
    } else if (mutualFriend) {
        user.Reason = FRIEND_OF_FRIEND;
        user.ReasonSupportInfo = Concat(*mutualFriend);
    } else if (player.IsHuman() && self.LeagueTierId >= config.MinLeagueTierForSameMatchReason &&
        player.LeagueTierId == self.LeagueTierId) {
        user.Reason = SAME_LEAGUE_TIER;
    } else if (areGood && lead >= config.MinAvgWordScoreDiffForToughOpponentMatchReason &&
        lead <= config.MaxAvgWordScoreDiffForToughOpponentMatchReason) {
        user.Reason = TOUGH_OPPONENT;
        user.ReasonSupportInfo = Concat(average);
    } else if (areGood && std::abs(lead) <= config.MaxAvgWordScoreDiffForSimilarMatchReason) {
        user.Reason = SIMILAR_TURN_SCORE;
        user.ReasonSupportInfo = Concat(average);
    } else if (isNew) {
        user.Reason = RECENTLY_JOINED;
    } else if (WasSeenWithin(player, HoursOnline)) {
        user.Reason = ONLINE_NOW;
    }
}

// A friend who has come back after some days, and with whom the caller has no running game.
static Ref<FriendsModuleUser> FindWhoIsBack(Call& call, Others& others, const std::set<int>& opponents) {
    const auto back = People(call,
        "SELECT other FROM favorites JOIN presence ON presence.user = other "
        "WHERE favorites.user = ? AND returned > ? ORDER BY other",
        {call.userId, Clock::Instance()->ServerTime().AddDays(-DaysBack).Ticks()});
    for (auto& outline : others.Find(back)) {
        const bool isMeant =
            !opponents.contains(outline->UserId) && HasReturnedWithin(call, *outline, DaysBack);
        const auto player = isMeant ? others.FindWhole(outline->UserId) : nullptr;
        if (!player) continue;
        auto user = Make<FriendsModuleUser>();
        user->User = player;
        user->Source = FriendSource::FAVORITE;
        user->Reason = MatchReason::REENGAGED;
        return user;
    }
    return nullptr;
}

// Chooses from the players who are online now. If today's opponent was drawn already, it stays the same for
// the whole day, also when that player is offline.
static Ref<FriendsModuleUser> DrawMatchOfTheDay(
    Call& call, const Others& all, std::vector<Ref<BasePlayer>> others) {
    std::erase_if(others, [&, drawn = OpponentOfTheDay(call)](auto& player) {
        return !all.IsRecommended(*player) ||
            (player->UserId != drawn && !WasSeenWithin(*player, HoursOnline));
    });
    return FindMatchOfTheDay(call, others);
}

static Ref<FriendsModuleResponse> FindFriends(Call& call, const FriendsModuleRequest& query, Others& all) {
    std::vector<Ref<FriendsModuleUser>> users;
    const GameStore games(call.database);
    auto setOf = [](const std::vector<int>& ids) { return std::set(ids.begin(), ids.end()); };
    const auto opponents = setOf(games.Opponents(call.userId));
    const auto recent = Wants(query.Filter, FriendFilters::RECENT_OPPONENTS)
        ? setOf(games.Opponents(call.userId, /*includeLeftGames=*/true))
        : std::set<int>();
    const auto others = all.Find(Candidates(call, query.Filter, recent));
    const auto self = PublicPart(call, *FindBrief(call.database, call.userId));
    const auto config = Settings::FriendsRules();
    for (auto& player : others) {
        auto source = SourceOf(all, *player, query.Filter, recent);
        if (source == FriendSource::UNKNOWN || !IsCalled(*player, query.Search) ||
            !HasTraits(call, *player, query, opponents)) {
            continue;
        }
        auto& user = *users.emplace_back(Make<FriendsModuleUser>());
        user.User = player;
        user.Source = source;
        // The list is sorted by the reason, so it is needed now.
        if (query.Order == FriendSortOrder::NEW_RECENT_FRIENDS) GiveReason(call, *self, *config, user);
    }
    SortFriends(users, query.Order, opponents, query.SortOptions.value_or(FriendSortOptions::NONE));
    if (Wants(query.Filter, FriendFilters::MATCH_OF_THEDAY) && query.Search.Empty()) {
        if (auto match = DrawMatchOfTheDay(call, all, others)) {
            std::erase_if(users, [&](auto& user) { return user->User == match->User; });
            users.insert(users.begin(), match);
        }
    }

    auto answer = Make<FriendsModuleResponse>();
    answer->SortOrder = query.Order;
    answer->Take = query.Take;
    answer->Skip = query.Skip;
    answer->Search = query.Search;
    answer->Filter = query.Filter;
    answer->Traits = query.Traits;
    answer->LastRefresh = Clock::Instance()->ServerTime();
    answer->Total = int(users.size());
    answer->ReengagedFriend = FindWhoIsBack(call, all, opponents);
    for (auto& user :
        users | std::views::drop(std::max(query.Skip, 0)) | std::views::take(std::max(query.Take, 0))) {
        user->User = all.FindWhole(user->User->UserId);
        if (!user->User) continue;  // the disk has damaged the profile
        if (user->Source != FriendSource::MATCH_OF_THE_DAY) GiveReason(call, *self, *config, *user);
        answer->Friends.push_back(user);
    }
    return answer;
}

static Ref<Response> ListFriends(Call& call) {
    Others others(call);
    return Response::Success<FriendsModuleResponse>(
        FindFriends(call, *call.Body<FriendsModuleRequest>(), others));
}

static Ref<Response> ListFriendsMulti(Call& call) {
    const auto request = call.Body<FriendsModuleMultiRequest>();
    if (request->Requests.size() > MostLists) {
        return Response::Failure(Errors::General::BatchSizeLimitExceeded);
    }
    auto answer = Make<FriendsModuleMultiResponse>();
    Others others(call);
    for (auto& query : request->Requests) answer->Responses.push_back(FindFriends(call, *query, others));
    return Response::Success<FriendsModuleMultiResponse>(answer);
}

Routes FriendRoutes() {
    return {
        {Api::SearchPlayers, SearchPlayers},
        {Api::SuggestPlayers, SuggestPlayers},
        {Api::CountFavorites, CountFavorites},
        {Api::AddFavorite, AddFavorite},
        {Api::RemoveFavorite, RemoveFavorite},
        {Api::ListFriends, ListFriends},
        {Api::ListFriendsBatch, ListFriendsMulti},
    };
}

}
