// Saves profiles on this device, with one file for each player. A stale profile is still used while a new one
// is fetched. The player's own profile becomes stale sooner than those of others.
#pragma once
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/service_cache.h"
#include "platform/foundation/api/setting.h"
#include "social/api/records/profile.h"

namespace Lexaro {

// The server's setting "profile-expiration-times", in seconds.
struct ProfileExpirationTimesConfig : Record {
    int PlayerProfileRepositoryStaleTime = 300, PlayerProfileRepositoryExpiringTime = 864'000;
    int OtherPlayersProfileStaleTime = 3600, OtherPlayersProfileExpiringTime = 864'000;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
inline const Setting<Ref<ProfileExpirationTimesConfig>> ProfileExpirationTimes{
    "profile-expiration-times", Make<ProfileExpirationTimesConfig>};
}

struct ProfilesOfPlayer {
    // When this record is replaced, callbacks that are still waiting get an error. The files stay.
    std::map<int, ServiceCache<ProfileResponse>> _entries;  // by user id
};

class ProfileCache : OfPlayer<ProfilesOfPlayer> {
public:
    Ref<ProfileExpirationTimesConfig> Times = Make<ProfileExpirationTimesConfig>();
    // Raised before the callbacks that wait for the profile are called.
    Signal<Ref<ProfileDTO>> ProfileUpdatedFromServer;

    void GetOrCreate(int userId, Answer<HarbixResponse<Ref<ProfileDTO>>> callback);
    Ref<ProfileDTO> TryGetCachedPlayer(int userId);  // however old it is; null if nothing is saved
    void MarkAsDirty(int userId);

    // Saves a profile that has been edited on this device. The edit doesn't make the profile fresher.
    void Save(const Ref<ProfileDTO>& edited);
    // Saves what a list of players says about this player. If the whole profile has never been loaded,
    // GetOrCreate will still ask the server for it.
    void HydrateFromPlayer(const BasePlayer& player);
    void DeleteOldProfiles();  // deletes other players' files that weren't updated for eight weeks

private:
    ServiceCache<ProfileResponse>& EntryFor(int userId);
    Ref<ProfileResponse> ReadSavedProfile(int userId);
    void OnProfileLoad(const HarbixResponse<Ref<ProfileResponse>>& response);
};

}
