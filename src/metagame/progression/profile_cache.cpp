/*
 * Keeps one cache entry for each user id, backed by a file, and decides what is loaded, reused or
 * written. EntryFor builds an entry on first use, and loads and writes go through it. A loaded
 * profile is stamped with the time and announced by events before it is stored. Reads of saved
 * data go directly to the disk cache and ignore its age. Data from player lists shares the same
 * files, marked by a LastRefresh of DateTime::Min() until a whole profile arrives.
 */
#include "metagame/progression/profile_cache.h"

#include "metagame/api/player_service.h"
#include "platform/foundation/clock.h"
#include "platform/services/disk_cache_proxy.h"
#include "rules/board/api/constants/user_ids.h"
#include "social/api/records/player_routes.h"

namespace Lexaro {

using LexaroPlayerServiceHelper::GetIsSelf;

RECORD(ProfileExpirationTimesConfig, PlayerProfileRepositoryStaleTime = 1,
    PlayerProfileRepositoryExpiringTime = 2, OtherPlayersProfileStaleTime = 3,
    OtherPlayersProfileExpiringTime = 4);

// User 42 gets "ProfileModel.42". DeleteOldProfiles finds the files by this prefix and reads the
// id behind it, so both places must change together.
static CacheKey ProfileKey(int userId) {
    return {Concat("ProfileModel.", userId), 4};
}

// The entry was made from a list of players. The whole profile has never been loaded.
static bool IsPlayerOnly(const ProfileResponse& entry) {
    return entry.LastRefresh == DateTime::Min();
}

ServiceCache<ProfileResponse>& ProfileCache::EntryFor(int userId) {
    auto found = _entries.find(userId);
    if (found == _entries.end()) {
        auto proxy =
            Make<DiskCacheProxy<ProfileResponse>>(ProfileKey(userId), [userId](NetworkRequestPriority) {
                // The priority that the cache passes in is ignored. It depends only on whose
                // profile is requested.
                auto priority =
                    GetIsSelf(userId) ? NetworkRequestPriority::Alone : NetworkRequestPriority::High;
                return Api::GetProfile(userId).At(priority);
            });
        auto onLoad = [this](const auto& response, auto store) {
            // Must run before store: it sets LastRefresh on the same profile object that is then
            // written.
            OnProfileLoad(response);
            if (store) store(response.Data);
        };
        auto isValid = [](const ProfileResponse& kept) { return kept.Profile && !IsPlayerOnly(kept); };
        found = _entries.try_emplace(userId, proxy, onLoad, isValid).first;
    }
    auto& entry = found->second;
    const bool isOwn = GetIsSelf(userId);
    // Set on each call, not just for a new entry, so that changed Times also reach existing
    // entries. With the defaults, the own profile is stale after 300 seconds (5 minutes) and
    // others after 3600 (1 hour). Both expire after 864,000 seconds (10 days).
    entry.StaleCacheTimeSpan = TimeSpan::FromSeconds(
        isOwn ? Times->PlayerProfileRepositoryStaleTime : Times->OtherPlayersProfileStaleTime);
    entry.ExpiredCacheTimeSpan = TimeSpan::FromSeconds(
        isOwn ? Times->PlayerProfileRepositoryExpiringTime : Times->OtherPlayersProfileExpiringTime);
    return entry;
}

void ProfileCache::OnProfileLoad(const HarbixResponse<Ref<ProfileResponse>>& response) {
    auto profile =
        response.State == HarbixDataState::SUCCESS && response.Data ? response.Data->Profile : nullptr;
    if (!profile) return;
    // Missing stats are only logged. The profile is still stamped and announced.
    if (!profile->Stats) {
        Log::Warn("Received null stats from server for user_id", {{"user_id", profile->UserId}});
    }
    profile->LastRefresh = Clock::Instance()->ServerTime();
    BasePlayerUpdatedEvent::Raise(profile, true);
    ProfileUpdatedFromServer.Raise(profile);
}

void ProfileCache::GetOrCreate(int userId, Answer<HarbixResponse<Ref<ProfileDTO>>> callback) {
    EntryFor(userId).GetOrCreateAsync(
        [callback = std::move(callback)](const HarbixResponse<Ref<ProfileResponse>>& response) {
            // A success without a profile is turned into an error below, so callers needn't handle
            // a success with a null profile.
            auto profile = response.IsSuccess() && response.Data ? response.Data->Profile : nullptr;
            if (profile) {
                callback(response.ConvertResponseData(profile));
            } else {
                callback({HarbixDataState::ERROR, response.ErrorCode});
            }
        });
}

// Doesn't use EntryFor, so it starts no request. A file without a profile counts as no file, which
// lets callers use Profile unchecked.
Ref<ProfileResponse> ProfileCache::ReadSavedProfile(int userId) {
    auto savedResponse = Service<DiskBasedCache>()->Get<Ref<ProfileResponse>>(ProfileKey(userId));
    return savedResponse && savedResponse->Profile ? savedResponse : nullptr;
}

Ref<ProfileDTO> ProfileCache::TryGetCachedPlayer(int userId) {
    auto savedResponse = ReadSavedProfile(userId);
    return savedResponse ? savedResponse->Profile : nullptr;
}

void ProfileCache::MarkAsDirty(int userId) {
    if (Constants::UserConstants::IsRealUser(userId)) EntryFor(userId).SetDirty();
}

void ProfileCache::Save(const Ref<ProfileDTO>& edited) {
    auto savedResponse = ReadSavedProfile(edited->UserId);
    auto response = Make<ProfileResponse>();
    response->Profile = edited;
    // Carries the old time over. If the file was made from a list, DateTime::Min() survives the
    // edit and the whole profile still counts as never loaded.
    response->LastRefresh = savedResponse ? savedResponse->LastRefresh : Clock::Instance()->ServerTime();
    EntryFor(edited->UserId).Rewrite(response);
}

// Tells whether a profile has to be written to the disk. Lists bring the same players every few minutes, and
// saving a move has to wait for all earlier writes. So the time of the refresh, LastSeen and the online
// status don't count as news. The profile is still written once a day, because PlayerRepository doesn't use
// profiles that are older than a week.
static bool MustBeSaved(const ProfileDTO& now, ProfileDTO before) {
    if ((now.LastRefresh - before.LastRefresh).TotalDays() >= 1) return true;
    // From here the copy takes over the fields that don't count, so any difference left is real
    // news. If only LastSeen changed within five minutes, the two are equal and nothing is
    // written.
    before.LastRefresh = now.LastRefresh;
    before.LastSeen = now.LastSeen;
    before.OnlineStatus = now.OnlineStatus;
    return !Equal(&now, &before);
}

void ProfileCache::HydrateFromPlayer(const BasePlayer& player) {
    auto response = ReadSavedProfile(player.UserId);
    const bool hasFile = response != nullptr;
    if (!hasFile) {
        response = Make<ProfileResponse>();
        response->LastRefresh = DateTime::Min();
        response->Profile = Make<ProfileDTO>();
    }
    // Has to be a copy made before ImportProperties, which changes the saved profile itself.
    // Otherwise the profile would be compared with itself.
    ProfileDTO before = *response->Profile;
    response->Profile->ImportProperties(player);
    // Read now because before is moved away in the next statement.
    const DateTime savedTime = before.LastRefresh;
    if (!hasFile || MustBeSaved(*response->Profile, std::move(before))) {
        EntryFor(player.UserId).Rewrite(response);
    } else {
        // The file keeps the old time, so MustBeSaved must go on comparing with it.
        response->Profile->LastRefresh = savedTime;
    }
}

void ProfileCache::DeleteOldProfiles() {
    static constexpr std::string_view FilePrefix = "ProfileModel.";
    const auto deletionTime = std::filesystem::file_time_type::clock::now() - std::chrono::weeks(8);
    // The ids are collected first and reset after the loop, so the directory doesn't change while
    // it is being walked.
    std::vector<int> oldIds;
    std::error_code failure;
    // With the error code, a missing directory gives an empty loop instead of an exception.
    for (auto& file : std::filesystem::directory_iterator(
             Service<DiskBasedCache>()->FilePath(ProfileKey(0)).parent_path(), failure)) {
        const std::string name = file.path().filename();
        if (!name.starts_with(FilePrefix) || file.last_write_time(failure) > deletionTime) continue;
        // Skips the 13 characters of the prefix. The number ends at the first character that isn't
        // a digit.
        const int userId = std::atoi(name.c_str() + FilePrefix.size());
        if (!GetIsSelf(userId)) oldIds.push_back(userId);
    }
    for (int userId : oldIds) EntryFor(userId).Reset();
}

}
