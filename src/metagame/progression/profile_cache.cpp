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

static CacheKey KeyOf(int userId) {
    return {Concat("ProfileModel.", userId), 4};
}

// The entry was made from a list of players. The whole profile has never been loaded.
static bool IsPlayerOnly(const ProfileResponse& entry) {
    return entry.LastRefresh == DateTime::Min();
}

ServiceCache<ProfileResponse>& ProfileCache::Entry(int userId) {
    auto found = _entries.find(userId);
    if (found == _entries.end()) {
        auto proxy = Make<DiskCacheProxy<ProfileResponse>>(KeyOf(userId), [userId](NetworkRequestPriority) {
            auto priority = GetIsSelf(userId) ? NetworkRequestPriority::Alone : NetworkRequestPriority::High;
            return Api::GetProfile(userId).At(priority);
        });
        auto onLoad = [this](const auto& response, auto store) {
            OnProfileLoad(response);
            if (store) store(response.Data);
        };
        auto isValid = [](const ProfileResponse& kept) { return kept.Profile && !IsPlayerOnly(kept); };
        found = _entries.try_emplace(userId, proxy, onLoad, isValid).first;
    }
    auto& entry = found->second;
    const bool own = GetIsSelf(userId);
    entry.StaleCacheTimeSpan = TimeSpan::FromSeconds(
        own ? Times->PlayerProfileRepositoryStaleTime : Times->OtherPlayersProfileStaleTime);
    entry.ExpiredCacheTimeSpan = TimeSpan::FromSeconds(
        own ? Times->PlayerProfileRepositoryExpiringTime : Times->OtherPlayersProfileExpiringTime);
    return entry;
}

void ProfileCache::OnProfileLoad(const HarbixResponse<Ref<ProfileResponse>>& response) {
    auto profile =
        response.State == HarbixDataState::SUCCESS && response.Data ? response.Data->Profile : nullptr;
    if (!profile) return;
    if (!profile->Stats) {
        Log::Warn("Received null stats from server for user_id", {{"user_id", profile->UserId}});
    }
    profile->LastRefresh = Clock::Instance()->ServerTime();
    BasePlayerUpdatedEvent::Raise(profile, true);
    ProfileUpdatedFromServer.Raise(profile);
}

void ProfileCache::GetOrCreate(int userId, Answer<HarbixResponse<Ref<ProfileDTO>>> callback) {
    Entry(userId).GetOrCreateAsync(
        [callback = std::move(callback)](const HarbixResponse<Ref<ProfileResponse>>& response) {
            auto profile = response.IsSuccess() && response.Data ? response.Data->Profile : nullptr;
            if (profile) {
                callback(response.ConvertResponseData(profile));
            } else {
                callback({HarbixDataState::ERROR, response.ErrorCode});
            }
        });
}

Ref<ProfileResponse> ProfileCache::Kept(int userId) {
    auto kept = Service<DiskBasedCache>()->Get<Ref<ProfileResponse>>(KeyOf(userId));
    return kept && kept->Profile ? kept : nullptr;
}

Ref<ProfileDTO> ProfileCache::TryGetCachedPlayer(int userId) {
    auto kept = Kept(userId);
    return kept ? kept->Profile : nullptr;
}

void ProfileCache::MarkAsDirty(int userId) {
    if (Constants::UserConstants::IsRealUser(userId)) Entry(userId).SetDirty();
}

void ProfileCache::Save(const Ref<ProfileDTO>& edited) {
    auto kept = Kept(edited->UserId);
    auto response = Make<ProfileResponse>();
    response->Profile = edited;
    response->LastRefresh = kept ? kept->LastRefresh : Clock::Instance()->ServerTime();
    Entry(edited->UserId).Rewrite(response);
}

// Tells whether a profile has to be written to the disk. Lists bring the same players every few minutes, and
// saving a move has to wait for all earlier writes. So the time of the refresh, LastSeen and the online
// status don't count as news. The profile is still written once a day, because PlayerRepository doesn't use
// profiles that are older than a week.
static bool IsNews(const ProfileDTO& now, ProfileDTO before) {
    if ((now.LastRefresh - before.LastRefresh).TotalDays() >= 1) return true;
    before.LastRefresh = now.LastRefresh;
    before.LastSeen = now.LastSeen;
    before.OnlineStatus = now.OnlineStatus;
    return !Equal(&now, &before);
}

void ProfileCache::HydrateFromPlayer(const BasePlayer& player) {
    auto response = Kept(player.UserId);
    const bool isKnown = response != nullptr;
    if (!isKnown) {
        response = Make<ProfileResponse>();
        response->LastRefresh = DateTime::Min();
        response->Profile = Make<ProfileDTO>();
    }
    ProfileDTO before = *response->Profile;
    response->Profile->ImportProperties(player);
    const DateTime written = before.LastRefresh;
    if (!isKnown || IsNews(*response->Profile, std::move(before))) {
        Entry(player.UserId).Rewrite(response);
    } else {
        // The file keeps the old time, so IsNews must go on comparing with it.
        response->Profile->LastRefresh = written;
    }
}

void ProfileCache::ForgetOld() {
    static constexpr std::string_view Beginning = "ProfileModel.";
    const auto longAgo = std::filesystem::file_time_type::clock::now() - std::chrono::weeks(8);
    std::vector<int> old;
    std::error_code failure;
    for (auto& file : std::filesystem::directory_iterator(
             Service<DiskBasedCache>()->FilePath(KeyOf(0)).parent_path(), failure)) {
        const std::string name = file.path().filename();
        if (!name.starts_with(Beginning) || file.last_write_time(failure) > longAgo) continue;
        const int userId = std::atoi(name.c_str() + Beginning.size());
        if (!GetIsSelf(userId)) old.push_back(userId);
    }
    for (int userId : old) Entry(userId).Reset();
}

}
