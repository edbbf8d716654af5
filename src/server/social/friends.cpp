// How players find each other. A player's friends are those whom the player has marked as favourites.
#include "social/api/records/friends.h"

#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "metagame/api/records/costs.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/names.h"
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

static constexpr double MaxAbsenceHours = 7 * 24;  // people who stay away for longer aren't suggested
static constexpr double ReturnNewsDays = 3;  // how long a friend's return is news
static constexpr int MaxOpenGames = 12;  // players with as many games aren't offered as opponents
static constexpr int MaxStrangersPerReason = 25;  // strangers who are suggested for the same reason
static constexpr size_t MaxSearchLength = 100, MaxSearchResults = 100, MaxListsPerRequest = 50;

static bool WasSeenWithin(const BasePlayer& player, double hours) {
    return player.LastSeen && (Clock::Instance()->ServerTime() - *player.LastSeen).TotalHours() < hours;
}

// Whether the player is beyond the first screen, where people accept the terms. On that screen, they may go
// on with another account, and then nobody plays with the new one.
static bool HasBegun(const Call& call, int userId) {
    return !IsPerson(userId) || !Settings::TermsOfServiceFeatureEnabled() ||
        !call.database.Run("SELECT 1 FROM accepted_terms WHERE user = ?", {userId}).empty();
}

namespace {

// Finds other players, as far as the caller may see them. All lists in a request share what this has found.
class VisiblePlayers {
public:
    explicit VisiblePlayers(Call& call) : _call(call) {}

    // Finds people only in outline, which is enough to choose whom to show.
    std::vector<Ref<BasePlayer>> FindOutlines(const std::vector<int>& ids) {
        std::vector<int> people;
        for (int userId : ids) {
            const auto [entry, isNew] = _outlines.try_emplace(userId);
            if (!isNew || userId == _call.userId) continue;
            if (IsPerson(userId)) {
                people.push_back(userId);
            } else {
                entry->second = FindPlayer(userId);
            }
        }
        const auto blockedIds = FindBlockedEitherWay(_call.database, _call.userId, people);
        for (auto& [player, hideFlags] : OutlinesOf(_call, people)) {
            const bool canBeFound = player->IsFavorite || !(hideFlags & HidesFromSearches);
            if (!canBeFound || blockedIds.contains(player->UserId)) continue;
            _outlines[player->UserId] = player;
            if (hideFlags & HidesFromSocial) _refusingSuggestions.insert(player->UserId);
        }
        std::vector<Ref<BasePlayer>> outlines;
        for (int userId : ids) {
            if (auto& player = _outlines[userId]) outlines.push_back(player);
        }
        return outlines;
    }

    // Everything that clients show of a player, or null if the caller may not see the player.
    Ref<BasePlayer> FindPlayer(int userId) {
        auto [entry, isNew] = _players.try_emplace(userId);
        if (isNew) entry->second = LoadPlayer(userId);
        return entry->second;
    }

    // Whether the player can be suggested as an opponent: people who still play and don't mind, and computer
    // players who are always ready for a game.
    bool IsRecommended(const BasePlayer& player) const {
        auto* opponent = FindOpponent(player.UserId);
        if (opponent) return opponent->Identity == BotIdentity::ONLINE_NOW || IsResident(player.UserId);
        return !_refusingSuggestions.contains(player.UserId) && WasSeenWithin(player, MaxAbsenceHours) &&
            HasBegun(_call, player.UserId);
    }

private:
    // Players who hide from searches can be found only by those who have them as a friend already.
    Ref<BasePlayer> LoadPlayer(int userId) const {
        const auto profile = userId == _call.userId ? nullptr : FindBriefProfile(_call.database, userId);
        auto player = profile ? PublicProfile(_call, *profile) : nullptr;
        if (!player || player->IsBlocked || player->HasBlockedMe) return nullptr;
        return player->IsFavorite || !profile->PrivacyHideFromSearches ? player : nullptr;
    }

    Call& _call;
    std::map<int, Ref<BasePlayer>> _outlines, _players;  // null if the caller may not see the player
    std::set<int> _refusingSuggestions;  // players who don't want to be suggested
};

}

static std::vector<int> QueryUserIds(Call& call, const char* query, const std::vector<Value>& arguments) {
    std::vector<int> people;
    for (auto& row : call.database.Run(query, arguments)) people.push_back(row[0].To<int>());
    return people;
}

// Some people for each reason to suggest them, and all computer players. The reasons are: a friend's friends,
// the same league, a new account, a recent visit.
static std::vector<int> FindStrangers(Call& call) {
    static constexpr const char* reasonQueries[] = {
        "SELECT other FROM (SELECT b.other FROM favorites a JOIN favorites b ON b.user = a.other "
        "WHERE a.user = ?1 LIMIT 1000) JOIN presence ON user = other ORDER BY seen DESC LIMIT ?2",
        "SELECT user FROM (SELECT user FROM leagues WHERE tier = (SELECT tier FROM leagues WHERE user = ?1) "
        "ORDER BY round DESC LIMIT 1000) JOIN presence USING (user) ORDER BY seen DESC LIMIT ?2",
        "SELECT id FROM accounts WHERE id != ?1 ORDER BY id DESC LIMIT ?2",
        "SELECT user FROM presence WHERE user != ?1 ORDER BY seen DESC LIMIT ?2",
    };
    std::set<int> people;
    for (auto* query : reasonQueries) {
        std::ranges::copy(QueryUserIds(call, query, {call.userId, MaxStrangersPerReason}),
            std::inserter(people, people.end()));
    }
    std::vector<int> candidates(people.begin(), people.end());
    for (auto* computerPlayers : {&Opponents(), &Residents()}) {
        for (auto& opponent : *computerPlayers) candidates.push_back(opponent->UserId);
    }
    return candidates;
}

// ---- Searching ----

// Returns what a player looks for: the name as typed, and as people have to write it, because names can't
// have accents: "Jürgen" plays as "Jurgen" or "Juergen". Returns nothing if the text is too long.
static std::vector<Text> SearchedNames(const Text& search) {
    if (search.Size() > MaxSearchLength) return {};
    const Text typedName = Trim(search);
    std::vector<Text> names{typedName};
    // PlainName leaves out emojis, quotation marks and the like. The rest of the text would match too many
    // names. Only apostrophes may go: "O'Neill" plays as "ONeill".
    const bool hasPlainForm = std::ranges::all_of(CodePoints(typedName),
        [](char32_t c) { return c == '\'' || c == U'’' || !PlainName(FromCodePoints({&c, 1})).empty(); });
    if (!hasPlainForm) return names;
    for (bool isGerman : {false, true}) {
        const Text plainName = Trim(PlainName(typedName, isGerman));
        if (!plainName.Empty() && !std::ranges::count(names, plainName)) names.push_back(plainName);
    }
    return names;
}

// Whether the player has one of these parts in the name, or as the user id, which players find in their
// settings.
static bool MatchesSearch(const BasePlayer& player, const std::vector<Text>& searchedNames) {
    const Text userId = Concat(player.UserId);
    const std::string playerName = ToLower(player.DisplayName);
    return std::ranges::any_of(searchedNames, [&](const Text& name) {
        return name == userId || playerName.find(ToLower(name)) != std::string::npos;
    });
}

// Players with exactly this name come first.
static std::vector<int> SearchUserIds(Call& call, const Text& search) {
    static constexpr int MaxCandidates = 2 * int(MaxSearchResults);  // some players may hide
    const auto searchedNames = SearchedNames(search);
    if (searchedNames.empty()) return {};
    std::vector<int> userIds;
    auto add = [&](const std::vector<int>& found) {
        for (int userId : found) {
            if (!std::ranges::count(userIds, userId)) userIds.push_back(userId);
        }
    };
    if (auto number = ParseNumber<int>(searchedNames[0])) add({*number});
    for (auto& name : searchedNames) add(FindUsersNamed(call.database, name));
    for (auto& name : searchedNames) add(FindUsersByNamePart(call.database, name, MaxCandidates));
    return userIds;
}

static Ref<Response> SearchPlayers(Call& call) {
    auto request = call.Body<PlayerSearchRequest>();
    auto answer = Make<PlayerListResponse>();
    const size_t skipCount = std::min(size_t(std::max(request->Skip, 0)), MaxSearchResults);
    const size_t maxCount = request->Take > 0 ? size_t(request->Take) : MaxSearchResults;
    VisiblePlayers visiblePlayers(call);
    for (int userId : SearchUserIds(call, request->Query)) {
        if (answer->Players.size() >= std::min(skipCount + maxCount, MaxSearchResults)) break;
        const bool isWanted = HasBegun(call, userId) && !(request->SkipBots && FindOpponent(userId));
        const auto player = isWanted ? visiblePlayers.FindPlayer(userId) : nullptr;
        if (player) answer->Players.push_back(player);
    }
    answer->Players.erase(answer->Players.begin(),
        answer->Players.begin() + ptrdiff_t(std::min(skipCount, answer->Players.size())));
    return Response::Success<PlayerListResponse>(answer);
}

// Computer players play in all languages.
static bool PlaysInLanguage(const BasePlayer& player, GameLocale language) {
    return language == GameLocale::Unknown || FindOpponent(player.UserId) ||
        std::ranges::count(player.PlayedLanguages, language);
}

// Two types ask for computer players: those who behave like people, and all others.
static bool IsOfType(int userId, SuggestedPlayersType type) {
    if (type == SuggestedPlayersType::HIDDEN_BOTS) return IsResident(userId);
    return type != SuggestedPlayersType::CHARACTERS_BOTS || (FindOpponent(userId) && !IsResident(userId));
}

static Ref<Response> SuggestPlayers(Call& call) {
    const auto request = call.Body<SuggestedPlayersRequest>();
    auto answer = Make<SuggestedUsersResponse>();
    const size_t maxCount = request->Size > 0 ? size_t(request->Size) : std::numeric_limits<size_t>::max();
    VisiblePlayers visiblePlayers(call);
    for (auto& outline : visiblePlayers.FindOutlines(FindStrangers(call))) {
        if (answer->SuggestedUsers.size() >= maxCount) break;
        const bool isWanted =
            visiblePlayers.IsRecommended(*outline) && IsOfType(outline->UserId, request->Type);
        const auto player = isWanted ? visiblePlayers.FindPlayer(outline->UserId) : nullptr;
        if (player && PlaysInLanguage(*player, request->Language)) answer->SuggestedUsers.push_back(player);
    }
    return Response::Success<SuggestedUsersResponse>(answer);
}

// ---- Favourites ----

static Ref<Response> AddFavorite(Call& call) {
    auto other = FindProfile(call.database, ParseNumber<int>(call.pathArguments[0]).value_or(0));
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
        {call.userId, ParseNumber<int>(call.pathArguments[0]).value_or(0)});
    return Response::Success();
}

static Ref<Response> CountFavorites(Call& call) {
    auto answer = Make<FavoritesCountResponse>();
    answer->Count =
        call.database.Run("SELECT count(*) FROM favorites WHERE user = ?", {call.userId})[0][0].To<int>();
    return Response::Success<FavoritesCountResponse>(answer);
}

// ---- Lists ----

static bool Includes(FriendFilters filter, FriendFilters kind) {
    return (int(filter) & int(kind)) != 0;
}

// The players who can be in a list with this filter, computer players last.
static std::vector<int> FindCandidates(
    Call& call, FriendFilters filter, const std::set<int>& recentOpponents) {
    std::vector<int> candidates;
    auto add = [&](const std::vector<int>& userIds) {
        candidates.insert(candidates.end(), userIds.begin(), userIds.end());
    };
    if (Includes(filter, FriendFilters::FAVORITES)) {
        add(QueryUserIds(call, "SELECT other FROM favorites WHERE user = ?", {call.userId}));
    }
    if (Includes(filter, FriendFilters::ADDRESS_BOOK_FRIENDS)) {
        std::ranges::copy(ContactsOf(call.database, call.userId), std::back_inserter(candidates));
    }
    if (Includes(filter, FriendFilters::RECOMMENDED) || Includes(filter, FriendFilters::MATCH_OF_THEDAY)) {
        add(FindStrangers(call));
    }
    if (Includes(filter, FriendFilters::MATCH_OF_THEDAY)) candidates.push_back(FindOpponentOfTheDay(call));
    add({recentOpponents.begin(), recentOpponents.end()});
    std::ranges::sort(
        candidates, {}, [](int userId) { return std::pair(FindOpponent(userId) != nullptr, userId); });
    candidates.erase(std::ranges::unique(candidates).begin(), candidates.end());
    return candidates;
}

static FriendSource SourceOf(const VisiblePlayers& visiblePlayers, const BasePlayer& player,
    FriendFilters filter, const std::set<int>& recentOpponents) {
    if (Includes(filter, FriendFilters::FAVORITES) && player.IsFavorite) return FriendSource::FAVORITE;
    if (Includes(filter, FriendFilters::ADDRESS_BOOK_FRIENDS) && player.IsAddressBookFriend) {
        return FriendSource::ADDRESS_BOOK_FRIEND;
    }
    if (recentOpponents.contains(player.UserId)) return FriendSource::RECENT_OPPONENTS;
    return Includes(filter, FriendFilters::RECOMMENDED) && visiblePlayers.IsRecommended(player)
        ? FriendSource::RECOMMENDED_MATCH
        : FriendSource::UNKNOWN;
}

// When the player came back, in ticks, if that was after this date. For others, players who hide their online
// status are still away.
static std::optional<int64_t> ReturnTicksAfter(Call& call, const BasePlayer& player, DateTime date) {
    const auto rows = call.database.Run(
        "SELECT returned FROM presence JOIN accounts INDEXED BY accounts_in_outline ON id = user "
        "WHERE user = ? AND returned > ? AND hides & ? = 0",
        {player.UserId, date.Ticks(), HidesPresence});
    return rows.empty() ? std::nullopt : std::optional(rows[0][0].To<int64_t>());
}

static bool HasTraits(
    Call& call, const BasePlayer& player, const FriendsModuleRequest& query, const std::set<int>& opponents) {
    using enum FriendTraits;
    auto isWanted = [&](FriendTraits trait) { return (int(query.Traits) & int(trait)) != 0; };
    auto hasReturned = [&] {
        return ReturnTicksAfter(call, player, query.FromDateTime.value_or(DateTime())).has_value();
    };
    if (isWanted(ONLINE) && !WasSeenWithin(player, HoursOnline())) return false;
    if (isWanted(REMOVE_BOTS) && player.IsBot()) return false;
    const bool mustBeActive = isWanted(ACTIVE_ONLY) || isWanted(ACTIVE_FRIENDS_ONLY);
    if (mustBeActive && !WasSeenWithin(player, Settings::FriendsRules()->ActiveFriendMaxMinutes / 60.0)) {
        return false;
    }
    if (isWanted(ACTIVE_GAMES_LIMIT) && !FindOpponent(player.UserId) &&
        GameStore(call.database).CountOpen(player.UserId) >= MaxOpenGames) {
        return false;
    }
    if (isWanted(NOT_ACTIVE_OPPONENT) && opponents.contains(player.UserId)) return false;
    return !isWanted(NEW_AND_RETURNED_FRIENDS) || (player.LastSeen && hasReturned());
}

static bool HasReturnedWithin(Call& call, const BasePlayer& player, double days) {
    const auto returned = ReturnTicksAfter(call, player, Clock::Instance()->ServerTime().AddDays(-days));
    // New players haven't returned, they have just begun.
    return returned && player.Created && *returned > player.Created->AddDays(days).Ticks();
}

static int AverageWordScoreOf(const BasePlayer& player) {
    return ParseNumber<int>(player.PlayerAttributes.Get("Words.AverageScore")).value_or(0);
}

// A friend of the caller who also has the other player as a friend. Both queries find the same. Few players
// have a certain person as a friend, so the first query begins with those. Everybody may have a computer
// player as a friend, so the second one begins with the friends of the caller.
static std::optional<int> FindMutualFriend(Call& call, int other) {
    const auto mutualFriends = QueryUserIds(call,
        IsPerson(other)
            ? "SELECT a.other FROM favorites b INDEXED BY favorites_by_other "
              "CROSS JOIN favorites a ON a.other = b.user WHERE a.user = ? AND b.other = ? LIMIT 1"
            : "SELECT a.other FROM favorites a "
              "CROSS JOIN favorites b ON b.user = a.other WHERE a.user = ? AND b.other = ? LIMIT 1",
        {call.userId, other});
    return mutualFriends.empty() ? std::nullopt : std::optional(mutualFriends[0]);
}

// Sets the reason for which a player is suggested, such as a friend's friend or a strong opponent.
static void SetReason(
    Call& call, const BasePlayer& self, const FriendsModuleConfig& config, FriendsModuleUser& user) {
    using enum MatchReason;
    auto& player = *user.User;
    const bool isNew = player.IsHuman() && player.Created &&
        (Clock::Instance()->ServerTime() - *player.Created).TotalDays() < config.RecentlyInstalledMaxDays;
    const int average = AverageWordScoreOf(player);
    const int scoreLead = average - AverageWordScoreOf(self);
    const bool areBothGood =
        std::min(average, AverageWordScoreOf(self)) >= config.MinAvgWordScoreForMatchReasons;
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
    } else if (areBothGood && scoreLead >= config.MinAvgWordScoreDiffForToughOpponentMatchReason &&
        scoreLead <= config.MaxAvgWordScoreDiffForToughOpponentMatchReason) {
        user.Reason = TOUGH_OPPONENT;
        user.ReasonSupportInfo = Concat(average);
    } else if (areBothGood && std::abs(scoreLead) <= config.MaxAvgWordScoreDiffForSimilarMatchReason) {
        user.Reason = SIMILAR_TURN_SCORE;
        user.ReasonSupportInfo = Concat(average);
    } else if (isNew) {
        user.Reason = RECENTLY_JOINED;
    } else if (WasSeenWithin(player, HoursOnline())) {
        user.Reason = ONLINE_NOW;
    }
}

// A friend who has come back after some days, and with whom the caller has no running game.
static Ref<FriendsModuleUser> FindReturnedFriend(
    Call& call, VisiblePlayers& visiblePlayers, const std::set<int>& opponents) {
    const auto returnedIds = QueryUserIds(call,
        "SELECT other FROM favorites JOIN presence ON presence.user = other "
        "WHERE favorites.user = ? AND returned > ? ORDER BY other",
        {call.userId, Clock::Instance()->ServerTime().AddDays(-ReturnNewsDays).Ticks()});
    for (auto& outline : visiblePlayers.FindOutlines(returnedIds)) {
        const bool isNews =
            !opponents.contains(outline->UserId) && HasReturnedWithin(call, *outline, ReturnNewsDays);
        const auto player = isNews ? visiblePlayers.FindPlayer(outline->UserId) : nullptr;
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
    Call& call, const VisiblePlayers& visiblePlayers, std::vector<Ref<BasePlayer>> candidates) {
    std::erase_if(candidates, [&, drawnOpponent = FindOpponentOfTheDay(call)](auto& player) {
        return !visiblePlayers.IsRecommended(*player) ||
            (player->UserId != drawnOpponent && !WasSeenWithin(*player, HoursOnline()));
    });
    return OfferMatchOfTheDay(call, candidates);
}

static Ref<FriendsModuleResponse> FindFriends(
    Call& call, const FriendsModuleRequest& query, VisiblePlayers& visiblePlayers) {
    std::vector<Ref<FriendsModuleUser>> users;
    const GameStore games(call.database);
    auto setOf = [](const std::vector<int>& ids) { return std::set(ids.begin(), ids.end()); };
    const auto opponents = setOf(games.OpponentsOf(call.userId));
    const auto recentOpponents = Includes(query.Filter, FriendFilters::RECENT_OPPONENTS)
        ? setOf(games.OpponentsOf(call.userId, /*includeLeftGames=*/true))
        : std::set<int>();
    const auto candidates = visiblePlayers.FindOutlines(FindCandidates(call, query.Filter, recentOpponents));
    const auto self = PublicProfile(call, *FindBriefProfile(call.database, call.userId));
    const auto config = Settings::FriendsRules();
    const auto searchedNames = SearchedNames(query.Search);
    for (auto& player : candidates) {
        auto source = SourceOf(visiblePlayers, *player, query.Filter, recentOpponents);
        if (source == FriendSource::UNKNOWN || !MatchesSearch(*player, searchedNames) ||
            !HasTraits(call, *player, query, opponents)) {
            continue;
        }
        auto& user = *users.emplace_back(Make<FriendsModuleUser>());
        user.User = player;
        user.Source = source;
        // The list is sorted by the reason, so it is needed now.
        if (query.Order == FriendSortOrder::NEW_RECENT_FRIENDS) SetReason(call, *self, *config, user);
    }
    SortFriends(users, query.Order, opponents, query.SortOptions.value_or(FriendSortOptions::NONE));
    if (Includes(query.Filter, FriendFilters::MATCH_OF_THEDAY) && query.Search.Empty()) {
        if (auto match = DrawMatchOfTheDay(call, visiblePlayers, candidates)) {
            std::erase_if(users, [&](auto& user) { return user->User == match->User; });
            users.insert(users.begin(), match);
        }
    }

    auto answer = Make<FriendsModuleResponse>();
    answer->SortOrder = query.Order;
    answer->Locale = query.Locale;
    answer->Take = query.Take;
    answer->Skip = query.Skip;
    answer->Search = query.Search;
    answer->Filter = query.Filter;
    answer->Traits = query.Traits;
    answer->LastRefresh = Clock::Instance()->ServerTime();
    answer->Total = int(users.size());
    answer->ReengagedFriend = FindReturnedFriend(call, visiblePlayers, opponents);
    for (auto& user :
        users | std::views::drop(std::max(query.Skip, 0)) | std::views::take(std::max(query.Take, 0))) {
        user->User = visiblePlayers.FindPlayer(user->User->UserId);
        if (!user->User) continue;  // the disk has damaged the profile
        if (user->Source != FriendSource::MATCH_OF_THE_DAY) SetReason(call, *self, *config, *user);
        answer->Friends.push_back(user);
    }
    return answer;
}

static Ref<Response> ListFriends(Call& call) {
    VisiblePlayers visiblePlayers(call);
    return Response::Success<FriendsModuleResponse>(
        FindFriends(call, *call.Body<FriendsModuleRequest>(), visiblePlayers));
}

static Ref<Response> ListFriendsMulti(Call& call) {
    const auto request = call.Body<FriendsModuleMultiRequest>();
    if (request->Requests.size() > MaxListsPerRequest) {
        return Response::Failure(Errors::General::BatchSizeLimitExceeded);
    }
    auto answer = Make<FriendsModuleMultiResponse>();
    VisiblePlayers visiblePlayers(call);
    for (auto& query : request->Requests) {
        answer->Responses.push_back(FindFriends(call, *query, visiblePlayers));
    }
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
