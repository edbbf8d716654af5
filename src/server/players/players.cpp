// What players see of each other, and what they set for themselves.
#include "server/players/players.h"

#include "base/numbers.h"
#include "base/strings.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/api/server_event_utils.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/character_mappings.h"
#include "server/core/call.h"
#include "server/economy/metagame.h"
#include "server/games/opponents.h"
#include "server/players/accounts.h"
#include "server/players/passwords.h"
#include "server/players/statistics.h"
#include "server/players/levels.h"
#include "server/social/blocks.h"
#include "server/social/contacts.h"
#include "social/api/records/friends_config.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/players.h"
#include "social/api/records/profile_stats.h"

namespace Lexaro::Server {

double HoursOnline() {
    return Settings::FriendsRules()->RecentlyOnlineMaxAgeHours;
}

bool IsFavorite(const Call& call, int other) {
    return !call.database.Run("SELECT 1 FROM favorites WHERE user = ? AND other = ?", {call.userId, other})
                .empty();
}

static void SetBlockFlags(Call& call, BasePlayer& other) {
    other.IsBlocked = HasBlocked(call.database, call.userId, other.UserId);
    other.HasBlockedMe = HasBlocked(call.database, other.UserId, call.userId);
}

static constexpr int AbsenceDays = 3;  // players who stay away for longer have returned when they come again

// Each new date has to wait for the disk, so the stored one may be some seconds old. In a live match, it must
// change with each of the player's regular requests (server/modes/live_matches.cpp).
static constexpr int64_t MaxVisitAge = 5 * TimeSpan::PerSecond;

void RecordVisit(Call& call) {
    call.database.Run(
        "INSERT INTO presence (user, seen, returned) VALUES (?1, ?2, ?2) "
        "ON CONFLICT DO UPDATE SET returned = iif(?2 - seen > ?3, ?2, returned), seen = ?2 "
        "WHERE (seen BETWEEN ?2 - ?4 AND ?2) IS NOT TRUE",
        {call.userId, Clock::Instance()->ServerTime().Ticks(), TimeSpan::FromDays(AbsenceDays).Ticks(),
            MaxVisitAge});
}

std::optional<DateTime> LastVisit(Database& database) {
    // This returns the moment after the last visit. The server's clock may continue from there, and the visit
    // must not count as one since then.
    //
    // Damaged rows may have any date, so only possible ones count. A damaged index would keep the server from
    // starting, so this doesn't use one.
    const auto seen =
        database.Run("SELECT max(seen) + ?1 + 1 FROM presence NOT INDEXED WHERE seen >= 0 AND seen < ?2 - ?1",
            {MaxVisitAge, DateTime::MaxTicks})[0][0];
    return seen.None() ? std::nullopt : std::optional(DateTime(seen.To<int64_t>(), DateTimeKind::Utc));
}

// The latest date of a last visit with which a player doesn't count as online.
static DateTime LatestOfflineDate() {
    return Clock::Instance()->ServerTime().AddHours(-HoursOnline()).AddMinutes(-1);
}

// If the clock was behind by more than AbsenceDays, the moved visits came after an absence, and the players
// count as returned. Visits in the future come from an earlier start of the server, when its clock was ahead.
// Those players count as offline.
void MoveVisits(Database& database, DateTime since, TimeSpan by) {
    database.Run(
        "UPDATE presence SET seen = seen + ?2, returned = iif(?2 > ?3, seen + ?2, min(returned, seen + ?2)) "
        "WHERE seen >= ?1",
        {(since - by).Ticks(), by.Ticks(), TimeSpan::FromDays(AbsenceDays).Ticks()});
    database.Run("UPDATE presence SET seen = ?1, returned = min(returned, ?1) WHERE seen > ?2",
        {LatestOfflineDate().Ticks(), Clock::Instance()->ServerTime().Ticks()});
}

std::optional<int> DaysSinceReturn(Database& database, const ProfileDTO& profile) {
    const auto rows = database.Run("SELECT seen, returned FROM presence WHERE user = ?", {profile.UserId});
    if (rows.empty() || !profile.Created) return std::nullopt;
    const DateTime now = Clock::Instance()->ServerTime();
    auto since = [&](const Database::Cell& ticks) {
        return (now - DateTime(ticks.To<int64_t>(), DateTimeKind::Utc)).TotalDays();
    };
    if (since(rows[0][0]) > AbsenceDays) return 0;  // the player is just coming back
    const double days = since(rows[0][1]);
    const bool hasBeenAway = (now - *profile.Created).TotalDays() - days > AbsenceDays;
    return hasBeenAway ? std::optional(int(days)) : std::nullopt;
}

// Computer players are always online. In lists they come after the people who are, and those whose level is
// closest to the caller's come first.
static DateTime LastSeen(Call& call, const Opponent& opponent) {
    // Clients show players as online for a minute. The sum of these must be less than that at any level.
    constexpr double SecondsBehindPeople = 30, SecondsALevel = 0.1;
    const auto self = FindBriefProfile(call.database, call.userId);
    const int levels = self ? std::abs(opponent.Level - self->Level) : 0;
    return Clock::Instance()->ServerTime().AddSeconds(-SecondsBehindPeople - SecondsALevel * levels);
}

// Players who hide their online status look as if they had left. At the first look, their date is stored, and
// doesn't change from then on. So others can't tell that they hide.
static std::optional<DateTime> LastSeen(
    Call& call, int userId, bool hides, const SqliteFile::Cell& seen, const SqliteFile::Cell& hidden) {
    // The player's client waits for events. It just has no requests to send.
    if (!hides && call.push.HasSubscriber(ServerEventUtils::GetUserChannelName(userId).View())) {
        return Clock::Instance()->ServerTime();
    }
    if (seen.None()) return std::nullopt;
    SqliteFile::Cell date = hides ? hidden : seen;
    if (date.None()) {
        date = call.database.Run("UPDATE presence SET hidden = min(seen, ?) WHERE user = ? RETURNING hidden",
            {LatestOfflineDate().Ticks(), userId})[0][0];
    }
    const DateTime last(date.To<int64_t>(), DateTimeKind::Utc);
    // A date in the future was stored while the clock was ahead.
    return last > Clock::Instance()->ServerTime() ? LatestOfflineDate() : last;
}

static std::optional<DateTime> LastSeen(Call& call, const ProfileDTO& profile) {
    if (auto* opponent = FindOpponent(profile.UserId)) return LastSeen(call, *opponent);
    const bool hides = profile.PrivacyOnlineStatus == OnlineStatus::Offline && profile.UserId != call.userId;
    const auto rows = call.database.Run("SELECT seen, hidden FROM presence WHERE user = ?", {profile.UserId});
    const SqliteFile::Cell seen = rows.empty() ? SqliteFile::Cell() : rows[0][0];
    const SqliteFile::Cell hidden = rows.empty() ? SqliteFile::Cell() : rows[0][1];
    return LastSeen(call, profile.UserId, hides, seen, hidden);
}

static void SetAverageWordScore(BasePlayer& player, int wordScore) {
    if (wordScore > 0) player.PlayerAttributes.Set("Words.AverageScore", Concat(wordScore));
}

Ref<BasePlayer> PublicProfile(Call& call, const ProfileDTO& profile) {
    auto player = Make<BasePlayer>();
    CopyFields(profile, *player);
    player->Level = ReachedLevel(profile);
    player->IsFavorite = IsFavorite(call, profile.UserId);
    player->IsAddressBookFriend = IsContact(call.database, call.userId, profile.UserId);
    SetBlockFlags(call, *player);
    player->LastSeen = LastSeen(call, profile);
    SetAverageWordScore(*player, ProfileStats(*StatisticsOf(call.database, profile)).WordAverageScore());
    player->LastRefresh = Clock::Instance()->ServerTime();
    return player;
}

std::vector<Outline> OutlinesOf(Call& call, const std::vector<int>& people) {
    const auto contacts = ContactsOf(call.database, call.userId);
    std::vector<Outline> outlines;
    for (auto& row : call.database.Run(
             "SELECT a.id, name, hides, created, average, seen, hidden, "
             "EXISTS (SELECT 1 FROM favorites f WHERE f.user = ?1 AND other = a.id) "
             "FROM json_each(?2) CROSS JOIN accounts a INDEXED BY accounts_in_outline ON a.id = value "
             "LEFT JOIN presence p ON p.user = a.id WHERE hides IS NOT NULL",
             {call.userId, Concat('[', Join(people, ","), ']')})) {
        auto& [player, hides] = outlines.emplace_back(Make<BasePlayer>(), row[2].To<int>());
        player->UserId = row[0].To<int>();
        player->DisplayName = row[1].ToText();
        player->Created = DateTime(row[3].To<int64_t>(), DateTimeKind::Utc);
        SetAverageWordScore(*player, row[4].To<int>());
        player->LastSeen = LastSeen(call, player->UserId, hides & HidesPresence, row[5], row[6]);
        player->IsFavorite = row[7].To<int>() != 0;
        player->IsAddressBookFriend = contacts.contains(player->UserId) && !(hides & HidesFromSearches);
    }
    return outlines;
}

// The profile as other players see it, without the player's settings.
static Ref<ProfileDTO> WithoutSettings(const ProfileDTO& profile) {
    BasePlayer player;
    CopyFields(profile, player);
    auto shown = Make<ProfileDTO>();
    CopyFields(player, *shown);
    shown->Level = ReachedLevel(profile);
    shown->Stats = profile.Stats;
    shown->LastDatePlayed = profile.LastDatePlayed;
    return shown;
}

static Ref<Response> GetProfile(Call& call) {
    auto profile = FindProfile(call.database, ParseNumber<int>(call.pathArguments[0]).value_or(0));
    if (!profile) return Response::Failure(Errors::General::UserNotFound);
    const auto lastSeen = LastSeen(call, *profile);
    if (profile->UserId == call.userId) {
        profile->DaysSinceReengagement = DaysSinceReturn(call.database, *profile);
    } else {
        profile = WithoutSettings(*profile);
        profile->UserMetagameObjects = TilesOf(call.database, profile->UserId);
        profile->IsAddressBookFriend = IsContact(call.database, call.userId, profile->UserId);
    }
    auto answer = Make<ProfileResponse>();
    profile->IsFavorite = IsFavorite(call, profile->UserId);
    SetBlockFlags(call, *profile);
    profile->LastSeen = lastSeen;
    AddStatistics(call, *profile);
    if (profile->UserId != call.userId) {
        SetAverageWordScore(*profile, ProfileStats(*profile->Stats).WordAverageScore());
    }
    answer->Profile = profile;
    answer->LastRefresh = answer->LastPlayerRefresh = Clock::Instance()->ServerTime();
    return Response::Success<ProfileResponse>(answer);
}

static Ref<Response> GetPlayer(Call& call) {
    auto profile = FindBriefProfile(call.database, call.Body<PlayerRequest>()->UserId);
    if (!profile) return Response::Failure(Errors::General::UserNotFound);
    auto answer = Make<PlayerResponse>();
    answer->Player = PublicProfile(call, *profile);
    return Response::Success<PlayerResponse>(answer);
}

// The secret is what opens an account: the code of a recovery link, or the token of a session.
static Ref<Response> GetBySecret(Call& call) {
    const Text& secret = call.pathArguments[0];
    int userId = FindUserByRecoveryCode(call.database, secret);
    if (!userId) userId = FindUserBySession(call.database, secret);
    auto profile = FindProfile(call.database, userId);
    if (!profile) return Response::Failure(Errors::General::UserNotFound);
    auto answer = Make<PlayerResponse>();
    answer->Player = PublicProfile(call, *profile);
    return Response::Success<PlayerResponse>(answer);
}

static Ref<Response> ListRandomPlayers(Call& call) {
    static constexpr int MaxPlayers = 100;
    static constexpr int DrawsPerPlayer = 10;  // some players hide
    std::vector<int> computerPlayers;
    for (auto* opponents : {&Opponents(), &Residents()}) {
        for (auto& opponent : *opponents) computerPlayers.push_back(opponent->UserId);
    }
    const auto people =
        call.database.Run("SELECT (SELECT min(id) FROM accounts), (SELECT max(id) FROM accounts)")[0];
    const int first = people[0].To<int>();
    const int count = people[1].To<int>() + 1 - first;
    auto answer = Make<PlayerListResponse>();
    std::set<int> drawnIds{call.userId};
    const int wantedCount = std::clamp(call.Body<PlayerRandomRequest>()->Take, 0, MaxPlayers);
    for (int draws = wantedCount * DrawsPerPlayer; draws > 0 && std::ssize(answer->Players) < wantedCount;
        --draws) {
        const int drawnNumber = ThreadSafeRandom::Random().Next(count + int(computerPlayers.size()));
        const int userId =
            drawnNumber < count ? first + drawnNumber : computerPlayers[size_t(drawnNumber - count)];
        const bool isNew = drawnIds.insert(userId).second;
        const auto profile = isNew ? FindBriefProfile(call.database, userId) : nullptr;
        if (profile && !profile->PrivacyHideFromSearches) {
            answer->Players.push_back(PublicProfile(call, *profile));
        }
    }
    return Response::Success<PlayerListResponse>(answer);
}

static Ref<Response> ListPlayers(Call& call) {
    auto request = call.Body<PlayerListRequest>();
    auto answer = Make<PlayerListResponse>();
    static constexpr size_t MaxPlayers = 1000;  // clients ask for 200
    std::set<int> listedIds;
    for (int userId : request->UserIds) {
        if (listedIds.size() == MaxPlayers) break;
        if (!listedIds.insert(userId).second) continue;
        if (auto profile = FindBriefProfile(call.database, userId)) {
            answer->Players.push_back(PublicProfile(call, *profile));
        }
    }
    return Response::Success<PlayerListResponse>(answer);
}

// ---- The caller's own profile ----

template <class R>
static Ref<Response> ChangeProfile(Call& call, void (*change)(ProfileDTO& profile, const R& request)) {
    auto profile = FindProfile(call.database, call.userId);
    change(*profile, *call.Body<R>());
    SaveProfile(call.database, *profile);
    return Response::Success();
}

static Ref<Response> UpdateUser(Call& call) {
    const auto update = call.Body<UserUpdateRequest>();
    for (auto& name : {update->Name, update->DisplayName}) {
        if (auto* refusal = name.Empty() ? nullptr : WhyNameRefused(call.database, call.userId, name)) {
            return Response::Failure(*refusal);
        }
    }
    if (!update->Email.Empty() || !update->Password.Empty()) {
        const bool hadPassword =
            !call.database.Run("SELECT 1 FROM passwords WHERE user = ?", {call.userId}).empty();
        if (auto* refusal = SetPassword(call.database, call.userId, update->Email, update->Password)) {
            return Response::Failure(*refusal);
        }
        if (!update->Password.Empty()) EndOtherSessions(call, hadPassword);
    }
    AttachIdentity(call.database, call.userId, SsoType::Facebook, update->FacebookAccessToken);
    ChangeProfile<UserUpdateRequest>(call, [](ProfileDTO& profile, const UserUpdateRequest& request) {
        profile.Name = Trim(request.Name.OrIfEmpty(profile.Name));
        profile.DisplayName = Trim(request.DisplayName.OrIfEmpty(profile.DisplayName));
    });
    return Response::Success<UserUpdateResponse>(Make<UserUpdateResponse>());
}

static Ref<Response> SetLanguages(Call& call) {
    return ChangeProfile<LanguageUpdateRequest>(
        call, [](ProfileDTO& profile, const LanguageUpdateRequest& request) {
            profile.PrimaryLanguage = request.PrimaryLanguage;
            profile.PlayedLanguages.clear();
            const auto supportedLocales = LocalesInUse();
            for (GameLocale locale : request.PlayedLanguages) {
                if (std::ranges::count(supportedLocales, locale) &&
                    !std::ranges::count(profile.PlayedLanguages, locale)) {
                    profile.PlayedLanguages.push_back(locale);
                }
            }
        });
}

static Ref<Response> SetGameRoomLanguage(Call& call) {
    if (!IsInUse(call.Body<LanguageRequest>()->Language)) {
        return Response::Failure(Errors::General::ParameterValidationFailed);
    }
    return ChangeProfile<LanguageRequest>(call, [](ProfileDTO& profile, const LanguageRequest& request) {
        profile.GameRoomsLanguage = request.Language;
    });
}

static Ref<Response> SetGameMode(Call& call) {
    return ChangeProfile<SetDefaultGameModeRequest>(
        call, [](ProfileDTO& profile, const SetDefaultGameModeRequest& request) {
            profile.DefaultGameMode = request.GameMode;
        });
}

static Ref<Response> SetSettings(Call& call) {
    return ChangeProfile<PlayerSettingsRequest>(
        call, [](ProfileDTO& profile, const PlayerSettingsRequest& request) {
            profile.SettingIsTileTrailEnabled = request.TileTrailEnabled;
            profile.SettingIsAudioEnabled = request.AudioEnabled;
        });
}

static Ref<Response> SetPrivacy(Call& call) {
    const bool hasChanged = FindProfile(call.database, call.userId)->PrivacyOnlineStatus !=
        call.Body<PrivacyRequest>()->OnlineStatus;
    if (hasChanged) call.database.Run("UPDATE presence SET hidden = NULL WHERE user = ?", {call.userId});
    return ChangeProfile<PrivacyRequest>(
        call, [](ProfileDTO& profile, const PrivacyRequest& request) { request.ApplyTo(profile); });
}

Routes PlayerRoutes() {
    return {
        {Api::GetProfile, GetProfile},
        {Api::GetPlayer, GetPlayer},
        {Api::GetPlayerBySecret, GetBySecret},
        {Api::GetRandomPlayers, ListRandomPlayers},
        {Api::GetPlayers, ListPlayers},
        {Api::UpdateUser, UpdateUser},
        {Api::SetLanguages, SetLanguages},
        {Api::SetGameRoomLanguage, SetGameRoomLanguage},
        {Api::SetGameMode, SetGameMode},
        {Api::SetSettings, SetSettings},
        {Api::SetPrivacy, SetPrivacy},
    };
}

}
