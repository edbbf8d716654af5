// What players see of each other, and what they set for themselves.
#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "server/accounts.h"
#include "server/call.h"
#include "server/opponents.h"
#include "social/api/records/friends.h"
#include "social/api/records/invites.h"
#include "social/api/records/players.h"

namespace Lexaro::Server {

// Answers requests in which players look each other up, keep favourites, find friends and change
// their own profile. Lookups start from FindProfile or AllProfiles, and PublicPart turns a
// ProfileDTO into a BasePlayer, marked with whether the caller has it as a favourite. Search,
// suggestions and friends all filter or cut the list that Others builds in memory. The setters
// share Change, which loads the caller's profile, alters it and saves it. PlayerRoutes ties the
// handlers to their paths, and what must last between requests goes through the database.
static bool IsFavorite(Call& call, int other) {
    return !call.database.Run("SELECT 1 FROM favorites WHERE user = ? AND other = ?", {call.userId, other}).empty();
}

// The result is meant for this caller alone, because the favourite flag depends on who asks. Each
// player costs one more query.
static Ref<BasePlayer> PublicPart(Call& call, const ProfileDTO& profile) {
    auto player = Make<BasePlayer>();
    CopyFields(profile, *player);
    player->IsFavorite = IsFavorite(call, profile.UserId);
    return player;
}

static Ref<Response> GetProfile(Call& call) {
    // Text that isn't a number is looked up as id 0.
    auto profile = FindProfile(call.database, ParseNumber<int>(call.names[0]).value_or(0));
    if (!profile) return Response::Failure(Errors::General::UserNotFound);
    auto answer = Make<ProfileResponse>();
    // This answer carries the ProfileDTO itself instead of a BasePlayer, so the flag has to be set
    // here.
    profile->IsFavorite = IsFavorite(call, profile->UserId);
    answer->Profile = profile;
    answer->LastRefresh = answer->LastPlayerRefresh = Clock::Instance()->ServerTime();
    return Response::Success<ProfileResponse>(answer);
}

static Ref<Response> GetPlayer(Call& call) {
    auto profile = FindProfile(call.database, call.Body<PlayerRequest>()->UserId);
    if (!profile) return Response::Failure(Errors::General::UserNotFound);
    auto answer = Make<PlayerResponse>();
    answer->Player = PublicPart(call, *profile);
    return Response::Success<PlayerResponse>(answer);
}

// Ids without a profile are left out, so the answer can be shorter than the request. Clients must
// match players by UserId, not by position. An id that is sent twice comes back twice.
static Ref<Response> ListPlayers(Call& call) {
    auto request = call.Body<PlayerListRequest>();
    auto answer = Make<PlayerListResponse>();
    for (int userId : request->UserIds) {
        if (auto profile = FindProfile(call.database, userId)) answer->Players.push_back(PublicPart(call, *profile));
    }
    return Response::Success<PlayerListResponse>(answer);
}

// Loads all profiles and runs a favourites query for each, so the cost grows with the number of
// players, even if the handler then keeps only a few.
static std::vector<Ref<BasePlayer>> Others(Call& call) {
    std::vector<Ref<BasePlayer>> others;
    for (auto& profile : AllProfiles(call.database)) {
        if (profile->UserId != call.userId) others.push_back(PublicPart(call, *profile));
    }
    return others;
}

// Finds the part anywhere in the display name, ignoring case and spaces around the part: " Ann "
// matches "Joanna". An empty part matches everybody.
static bool IsCalled(const BasePlayer& player, const Text& part) {
    return ToLower(player.DisplayName).find(ToLower(Trim(part))) != std::string::npos;
}

static Ref<Response> SearchPlayers(Call& call) {
    auto request = call.Body<PlayerSearchRequest>();
    auto answer = Make<PlayerListResponse>();
    answer->Players = Others(call);
    std::erase_if(answer->Players, [&](auto& player) { return !IsCalled(*player, request->Query); });
    // Skip counts matches, so this must follow the filter. It is clamped to 0 and the list's size,
    // since erasing past the end would be undefined. With 5 matches, Skip 3 leaves 2, and Skip 9
    // becomes 5 and leaves none.
    size_t first = std::min(size_t(std::max(request->Skip, 0)), answer->Players.size());
    answer->Players.erase(answer->Players.begin(), answer->Players.begin() + ptrdiff_t(first));
    // A Take of 0 or less means no limit here, unlike in FindFriends.
    if (request->Take > 0 && answer->Players.size() > size_t(request->Take)) answer->Players.resize(size_t(request->Take));
    return Response::Success<PlayerListResponse>(answer);
}

static Ref<Response> SuggestPlayers(Call& call) {
    auto answer = Make<SuggestedUsersResponse>();
    answer->SuggestedUsers = Others(call);
    int most = call.Body<SuggestedPlayersRequest>()->Size;
    // The suggestions are simply the first ones in the order of AllProfiles. A Size of 0 or less
    // returns them all.
    if (most > 0 && answer->SuggestedUsers.size() > size_t(most)) answer->SuggestedUsers.resize(size_t(most));
    return Response::Success<SuggestedUsersResponse>(answer);
}

// ---- Friends: favourites, and the computer opponents, who are always there for a game ----

static Ref<Response> AddFavorite(Call& call) {
    auto other = FindProfile(call.database, ParseNumber<int>(call.names[0]).value_or(0));
    // Players can't be their own favourite, and get the same error as for an unknown id.
    if (!other || other->UserId == call.userId) return Response::Failure(Errors::General::UserNotFound);
    call.database.Run("INSERT OR IGNORE INTO favorites VALUES (?, ?)", {call.userId, other->UserId});
    return Response::Success();
}

static Ref<Response> RemoveFavorite(Call& call) {
    // Succeeds even if there was no such favourite, so a repeated request does no harm.
    call.database.Run("DELETE FROM favorites WHERE user = ? AND other = ?", {call.userId, ParseNumber<int>(call.names[0]).value_or(0)});
    return Response::Success();
}

static Ref<Response> CountFavorites(Call& call) {
    auto answer = Make<FavoritesCountResponse>();
    // count(*) yields a row even when nothing matches, so [0][0] exists and the count is then 0.
    answer->Count = call.database.Run("SELECT count(*) FROM favorites WHERE user = ?", {call.userId})[0][0].To<int>();
    return Response::Success<FavoritesCountResponse>(answer);
}

static Ref<FriendsModuleResponse> FindFriends(Call& call, const FriendsModuleRequest& query) {
    auto answer = Make<FriendsModuleResponse>();
    answer->SortOrder = query.Order;
    answer->Take = query.Take;
    answer->Skip = query.Skip;
    answer->Search = query.Search;
    answer->Filter = query.Filter;
    answer->Traits = query.Traits;
    answer->LastRefresh = Clock::Instance()->ServerTime();
    // The filter is a set of bits, so one query can ask for several kinds at once.
    auto wanted = [&](FriendFilters kind) { return (int(query.Filter) & int(kind)) != 0; };
    for (auto& player : Others(call)) {
        auto* opponent = FindOpponent(player->UserId);
        const bool favorite = wanted(FriendFilters::FAVORITES) && player->IsFavorite;
        const bool recommended = wanted(FriendFilters::RECOMMENDED) && opponent && opponent->Identity == BotIdentity::ONLINE_NOW;
        if (!(favorite || recommended) || !IsCalled(*player, query.Search)) continue;
        // The order of the two tests matters: Total must rise for every match, including those
        // outside the page. With Skip 2, Take 2 and 5 matches, the third and fourth are added, and
        // Total ends at 5. A Take of 0 returns no friends, but still the Total.
        if (++answer->Total <= query.Skip || std::ssize(answer->Friends) >= query.Take) continue;
        auto& found = answer->Friends.emplace_back(Make<FriendsModuleUser>());
        found->User = player;
        // A player who qualifies in both ways is listed once, as a favourite. If the query doesn't
        // ask for favourites, the same player counts as recommended.
        found->Source = favorite ? FriendSource::FAVORITE : FriendSource::RECOMMENDED_MATCH;
        found->Reason = favorite ? MatchReason::FAVORITE : MatchReason::ONLINE_NOW;
    }
    return answer;
}

static Ref<Response> ListFriends(Call& call) {
    return Response::Success<FriendsModuleResponse>(FindFriends(call, *call.Body<FriendsModuleRequest>()));
}

static Ref<Response> ListFriendsMulti(Call& call) {
    const auto request = call.Body<FriendsModuleMultiRequest>();
    auto answer = Make<FriendsModuleMultiResponse>();
    // Each query walks through all players again. The responses keep the order of the requests.
    for (auto& query : request->Requests) answer->Responses.push_back(FindFriends(call, *query));
    return Response::Success<FriendsModuleMultiResponse>(answer);
}

// ---- Their own profile ----

template <class R>
static Ref<Response> Change(Call& call, void (*change)(ProfileDTO& profile, const R& request)) {
    // The id comes from the call and not from the body, so a setter changes the caller's own
    // profile. Fields that `change` leaves alone are saved as they were loaded.
    auto profile = FindProfile(call.database, call.userId);
    change(*profile, *call.Body<R>());
    SaveProfile(call.database, *profile);
    return Response::Success();
}

static Ref<Response> SetNames(Call& call) {
    // The request type must be named, as it can't be deduced from a lambda. The lambda can't
    // capture anything, because Change takes a plain function pointer.
    return Change<UserUpdateRequest>(call, [](ProfileDTO& profile, const UserUpdateRequest& request) {
        // An empty name in the request keeps the present one, so a client can change just one of
        // the two.
        profile.Name = request.Name.OrIfEmpty(profile.Name);
        profile.DisplayName = request.DisplayName.OrIfEmpty(profile.DisplayName);
    });
}

static Ref<Response> SetLanguages(Call& call) {
    return Change<LanguageUpdateRequest>(call, [](ProfileDTO& profile, const LanguageUpdateRequest& request) {
        // Both values are replaced, and the played languages are not merged with the earlier ones.
        profile.PrimaryLanguage = request.PrimaryLanguage;
        profile.PlayedLanguages = request.PlayedLanguages;
    });
}

static Ref<Response> SetGameRoomLanguage(Call& call) {
    return Change<LanguageRequest>(call, [](ProfileDTO& profile, const LanguageRequest& request) { profile.GameRoomsLanguage = request.Language; });
}

static Ref<Response> SetGameMode(Call& call) {
    return Change<SetDefaultGameModeRequest>(call, [](ProfileDTO& profile, const SetDefaultGameModeRequest& request) { profile.DefaultGameMode = request.GameMode; });
}

static Ref<Response> SetSettings(Call& call) {
    return Change<PlayerSettingsRequest>(call, [](ProfileDTO& profile, const PlayerSettingsRequest& request) {
        // Both switches are overwritten together, so a client has to send the one it doesn't want
        // to change too.
        profile.SettingIsTileTrailEnabled = request.TileTrailEnabled;
        profile.SettingIsAudioEnabled = request.AudioEnabled;
    });
}

static Ref<Response> SetPrivacy(Call& call) {
    return Change<PrivacyRequest>(call, [](ProfileDTO& profile, const PrivacyRequest& request) { request.ApplyTo(profile); });
}

// A "{}" in a path reaches the handler as call.names[0]. Adding and removing a favourite share a
// path and differ only in the method.
Routes PlayerRoutes() {
    return {
        {HttpMethod::Get, "profile/get/{}", GetProfile},
        {HttpMethod::Post, "player/get", GetPlayer},
        {HttpMethod::Post, "player/list", ListPlayers},
        {HttpMethod::Post, "player/search", SearchPlayers},
        {HttpMethod::Post, "me/suggested_players", SuggestPlayers},
        {HttpMethod::Get, "me/favorites/count", CountFavorites},
        {HttpMethod::Post, "me/favorites/{}", AddFavorite},
        {HttpMethod::Delete, "me/favorites/{}", RemoveFavorite},
        {HttpMethod::Post, "me/friends", ListFriends},
        {HttpMethod::Post, "me/friends/multiple", ListFriendsMulti},
        {HttpMethod::Put, "me/profile", SetNames},
        {HttpMethod::Put, "me/languages", SetLanguages},
        {HttpMethod::Put, "me/language/gameroom", SetGameRoomLanguage},
        {HttpMethod::Put, "me/defaultgamemode", SetGameMode},
        {HttpMethod::Put, "me/settings", SetSettings},
        {HttpMethod::Put, "me/privacy", SetPrivacy},
    };
}

}
