// How players find each other. Friends are those whom a player has made his favourites.
#include "social/api/records/friends.h"

#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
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
#include "server/social/friend_order.h"
#include "server/social/inbox.h"
#include "server/social/match_of_the_day.h"
#include "social/api/records/friends_config.h"
#include "social/api/records/invites.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/players.h"

namespace Lexaro::Server {

static constexpr double HoursRecommended = 7 * 24, DaysBack = 3;
static constexpr int MostOpenGames = 12;  // of somebody who is still offered as an opponent
static constexpr size_t LongestSearch = 100, MostLists = 50;

static bool WasSeenWithin(const BasePlayer& player, double hours) {
    return player.LastSeen && (Clock::Instance()->ServerTime() - *player.LastSeen).TotalHours() < hours;
}

// Who hides is found only by those who have him as a friend already.
static std::vector<Ref<BasePlayer>> Others(Call& call) {
    std::vector<Ref<BasePlayer>> others;
    for (auto& profile : AllProfiles(call.database)) {
        auto player = PublicPart(call, *profile);
        if (player->UserId == call.userId || player->IsBlocked || player->HasBlockedMe) continue;
        if (player->IsFavorite || !profile->PrivacyHideFromSearches) others.push_back(player);
    }
    return others;
}

// People who still play and do not mind, and the computer opponents who are always there for a game.
static bool IsRecommended(Call& call, const BasePlayer& player) {
    if (FindProfile(call.database, player.UserId)->PrivacyHideFromSocial) return false;
    auto* opponent = FindOpponent(player.UserId);
    return opponent ? opponent->Identity == BotIdentity::ONLINE_NOW || IsResident(player.UserId) : WasSeenWithin(player, HoursRecommended);
}

// ---- Searching ----

// By a part of the name, or by the number that a player reads in his settings.
static bool IsCalled(const BasePlayer& player, const Text& part) {
    if (part.Size() > LongestSearch) return false;
    return (!part.Empty() && Trim(part) == Text(Concat(player.UserId))) || ToLower(player.DisplayName).find(ToLower(Trim(part))) != std::string::npos;
}

static Ref<Response> SearchPlayers(Call& call) {
    auto request = call.Body<PlayerSearchRequest>();
    auto answer = Make<PlayerListResponse>();
    answer->Players = Others(call);
    std::erase_if(answer->Players, [&](auto& player) { return !IsCalled(*player, request->Query); });
    size_t first = std::min(size_t(std::max(request->Skip, 0)), answer->Players.size());
    answer->Players.erase(answer->Players.begin(), answer->Players.begin() + ptrdiff_t(first));
    if (request->Take > 0 && answer->Players.size() > size_t(request->Take)) answer->Players.resize(size_t(request->Take));
    return Response::Success<PlayerListResponse>(answer);
}

static Ref<Response> SuggestPlayers(Call& call) {
    auto answer = Make<SuggestedUsersResponse>();
    answer->SuggestedUsers = Others(call);
    std::erase_if(answer->SuggestedUsers, [&](auto& player) { return !IsRecommended(call, *player); });
    int most = call.Body<SuggestedPlayersRequest>()->Size;
    if (most > 0 && answer->SuggestedUsers.size() > size_t(most)) answer->SuggestedUsers.resize(size_t(most));
    return Response::Success<SuggestedUsersResponse>(answer);
}

// ---- Favourites ----

static Ref<Response> AddFavorite(Call& call) {
    auto other = FindProfile(call.database, ParseNumber<int>(call.names[0]).value_or(0));
    if (!other || other->UserId == call.userId) return Response::Failure(Errors::General::UserNotFound);
    if (HasBlocked(call.database, other->UserId, call.userId)) return Response::Failure(LexaroErrors::Favorites::UnqualifiedFavorite);
    const auto added = call.database.Run("INSERT OR IGNORE INTO favorites VALUES (?, ?) RETURNING user", {call.userId, other->UserId});
    if (!added.empty() && !FindOpponent(other->UserId)) {
        auto message = InboxEntry(Concat("friend-", call.userId), "INBOX_NEW_FRIEND", "Message");  // the first time only
        message.ReferenceId = Concat(call.userId);
        PostToInbox(call.database, other->UserId, message);
    }
    return Response::Success();
}

static Ref<Response> RemoveFavorite(Call& call) {
    call.database.Run("DELETE FROM favorites WHERE user = ? AND other = ?", {call.userId, ParseNumber<int>(call.names[0]).value_or(0)});
    return Response::Success();
}

static Ref<Response> CountFavorites(Call& call) {
    auto answer = Make<FavoritesCountResponse>();
    answer->Count = call.database.Run("SELECT count(*) FROM favorites WHERE user = ?", {call.userId})[0][0].To<int>();
    return Response::Success<FavoritesCountResponse>(answer);
}

// ---- Lists ----

static bool HasPlayed(Call& call, int other, bool onlyRunning) {
    return !GameStore(call.database).Shared(call.userId, other, !onlyRunning).empty();
}

static FriendSource SourceOf(Call& call, const BasePlayer& player, FriendFilters filter) {
    auto wanted = [&](FriendFilters kind) { return (int(filter) & int(kind)) != 0; };
    if (wanted(FriendFilters::FAVORITES) && player.IsFavorite) return FriendSource::FAVORITE;
    if (wanted(FriendFilters::ADDRESS_BOOK_FRIENDS) && player.IsAddressBookFriend) return FriendSource::ADDRESS_BOOK_FRIEND;
    if (wanted(FriendFilters::RECENT_OPPONENTS) && HasPlayed(call, player.UserId, false)) return FriendSource::RECENT_OPPONENTS;
    return wanted(FriendFilters::RECOMMENDED) && IsRecommended(call, player) ? FriendSource::RECOMMENDED_MATCH : FriendSource::UNKNOWN;
}

static bool HasTraits(Call& call, const BasePlayer& player, const FriendsModuleRequest& query) {
    using enum FriendTraits;
    auto wanted = [&](FriendTraits trait) { return (int(query.Traits) & int(trait)) != 0; };
    auto hasReturned = [&] {
        return !call.database.Run("SELECT 1 FROM presence WHERE user = ? AND returned > ?",
                                  {player.UserId, query.FromDateTime.value_or(DateTime()).Ticks()}).empty();
    };
    return (!wanted(ONLINE) || WasSeenWithin(player, HoursOnline)) && (!wanted(REMOVE_BOTS) || !player.IsBot()) &&
           (!(wanted(ACTIVE_ONLY) || wanted(ACTIVE_FRIENDS_ONLY)) || WasSeenWithin(player, Settings::FriendsRules()->ActiveFriendMaxMinutes / 60.0)) &&
           (!wanted(ACTIVE_GAMES_LIMIT) || FindOpponent(player.UserId) || GameStore(call.database).CountOpen(player.UserId) < MostOpenGames) &&
           (!wanted(NOT_ACTIVE_OPPONENT) || !HasPlayed(call, player.UserId, true)) &&
           (!wanted(NEW_AND_RETURNED_FRIENDS) || (player.LastSeen && hasReturned()));
}

static bool HasReturnedWithin(Call& call, const BasePlayer& player, double days) {
    const int64_t lately = Clock::Instance()->ServerTime().AddDays(-days).Ticks();
    const auto rows = call.database.Run("SELECT returned FROM presence WHERE user = ? AND returned > ?", {player.UserId, lately});
    return !rows.empty() && player.Created && rows[0][0].To<int64_t>() > player.Created->AddDays(days).Ticks();  // he has not only just begun
}

static int AverageOf(const BasePlayer& player) { return ParseNumber<int>(player.PlayerAttributes.Get("Words.AverageScore")).value_or(0); }

// Why somebody is suggested, in the player's own words: a friend, a friend's friend, a rival.
static void GiveReason(Call& call, const BasePlayer& self, const FriendsModuleConfig& config, FriendsModuleUser& user) {
    using enum MatchReason;
    auto& player = *user.User;
    const bool isNew = player.IsHuman() && player.Created && (Clock::Instance()->ServerTime() - *player.Created).TotalDays() < config.RecentlyInstalledMaxDays;
    const int average = AverageOf(player), lead = average - AverageOf(self);
    const bool areGood = std::min(average, AverageOf(self)) >= config.MinAvgWordScoreForMatchReasons;
    const auto mutualFriend = call.database.Run("SELECT a.other FROM favorites a JOIN favorites b ON b.user = a.other WHERE a.user = ? AND b.other = ? LIMIT 1",
                                                {call.userId, player.UserId});
    if (player.IsFavorite) {
        const bool isBack = player.IsHuman() && HasReturnedWithin(call, player, config.RecentlyReengagedMaxAgeDays);
        user.Reason = isNew ? FRIEND_RECENTLY_JOINED : isBack ? FRIEND_IS_BACK : FAVORITE;
    } else if (player.IsAddressBookFriend) {
        user.Reason = ADDRESS_BOOK_FRIEND;
    } else if (!mutualFriend.empty()) {
        user.Reason = FRIEND_OF_FRIEND;
        user.ReasonSupportInfo = Concat(mutualFriend[0][0].To<int>());
    } else if (player.IsHuman() && self.LeagueTierId >= config.MinLeagueTierForSameMatchReason && player.LeagueTierId == self.LeagueTierId) {
        user.Reason = SAME_LEAGUE_TIER;
    } else if (areGood && lead >= config.MinAvgWordScoreDiffForToughOpponentMatchReason && lead <= config.MaxAvgWordScoreDiffForToughOpponentMatchReason) {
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

// A friend who has come back after some days, and with whom no game is running.
static Ref<FriendsModuleUser> FindWhoIsBack(Call& call, const std::vector<Ref<BasePlayer>>& others) {
    for (auto& player : others) {
        if (!player->IsFavorite || player->IsBot() || HasPlayed(call, player->UserId, true) || !HasReturnedWithin(call, *player, DaysBack)) continue;
        auto back = Make<FriendsModuleUser>();
        back->User = player;
        back->Source = FriendSource::FAVORITE;
        back->Reason = MatchReason::REENGAGED;
        return back;
    }
    return nullptr;
}

static Ref<FriendsModuleResponse> FindFriends(Call& call, const FriendsModuleRequest& query) {
    std::vector<Ref<FriendsModuleUser>> users;
    const auto others = Others(call);
    const auto self = PublicPart(call, *FindProfile(call.database, call.userId));
    const auto config = Settings::FriendsRules();
    for (auto& player : others) {
        auto source = SourceOf(call, *player, query.Filter);
        if (source == FriendSource::UNKNOWN || !IsCalled(*player, query.Search) || !HasTraits(call, *player, query)) continue;
        auto& user = *users.emplace_back(Make<FriendsModuleUser>());
        user.User = player;
        user.Source = source;
        GiveReason(call, *self, *config, user);
    }
    const auto opponents = GameStore(call.database).Opponents(call.userId);
    SortFriends(users, query.Order, {opponents.begin(), opponents.end()}, query.SortOptions.value_or(FriendSortOptions::NONE));
    if ((int(query.Filter) & int(FriendFilters::MATCH_OF_THEDAY)) && query.Search.Empty()) {
        auto ready = others;
        std::erase_if(ready, [&](auto& player) { return !IsRecommended(call, *player) || !WasSeenWithin(*player, HoursOnline); });
        if (auto match = FindMatchOfTheDay(call, ready)) {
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
    answer->ReengagedFriend = FindWhoIsBack(call, others);
    for (auto& user : users | std::views::drop(std::max(query.Skip, 0)) | std::views::take(std::max(query.Take, 0))) answer->Friends.push_back(user);
    return answer;
}

static Ref<Response> ListFriends(Call& call) {
    return Response::Success<FriendsModuleResponse>(FindFriends(call, *call.Body<FriendsModuleRequest>()));
}

static Ref<Response> ListFriendsMulti(Call& call) {
    const auto request = call.Body<FriendsModuleMultiRequest>();
    if (request->Requests.size() > MostLists) return Response::Failure(Errors::General::BatchSizeLimitExceeded);
    auto answer = Make<FriendsModuleMultiResponse>();
    for (auto& query : request->Requests) answer->Responses.push_back(FindFriends(call, *query));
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
