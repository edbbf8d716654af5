// Profiles on this device, a file for each player. A stale one is used once more while a new one comes; the player's own
// goes stale sooner than those of others.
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
    // whoever waits when it goes is told of a failure; the files stay
    std::map<int, ServiceCache<ProfileResponse>> _entries;
};

class ProfileCache : OfPlayer<ProfilesOfPlayer> {
public:
    Ref<ProfileExpirationTimesConfig> Times = Make<ProfileExpirationTimesConfig>();
    Signal<Ref<ProfileDTO>> ProfileUpdatedFromServer;  // before who asked hears of it

    void GetOrCreate(int userId, Answer<HarbixResponse<Ref<ProfileDTO>>> callback);
    Ref<ProfileDTO> TryGetCachedPlayer(int userId);  // whatever is there
    void MarkAsDirty(int userId);

    void Save(const Ref<ProfileDTO>& edited);  // it gets no younger by that
    // what a list knows of him; that alone is never answered as a profile
    void HydrateFromPlayer(const BasePlayer& player);
    void ForgetOld();  // whom no list has brought for weeks

private:
    ServiceCache<ProfileResponse>& Entry(int userId);
    Ref<ProfileResponse> Kept(int userId);
    void OnProfileLoad(const HarbixResponse<Ref<ProfileResponse>>& response);
};

}
