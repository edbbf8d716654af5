#include "metagame/progression/profile_service.h"

#include "platform/services/disk_cache_proxy.h"

namespace Lexaro {

void LexaroProfileService::LoadSelf(Answer<HarbixResponse<>> callback) {
    int userId = _user->User ? _user->User->Id : 0;
    if (userId <= 0) {
        Log().Error("Nobody is signed in whose profile could be loaded");
        return callback(HarbixDataState::ERROR);
    }
    if (std::exchange(_userId, userId) != userId) {
        _self = nullptr;
        _cache.emplace(Make<DiskCacheProxy<ProfileResponse>>(CacheKey(Concat("Profile.", userId), 1), [userId](NetworkRequestPriority priority) {
            return NetworkRequestConfig::Get(Concat("profile/get/", userId), priority);
        }), [this](const HarbixResponse<Ref<ProfileResponse>>& response, auto store) {
            if (!response.IsSuccess() || !response.Data || !response.Data->Profile) return;  // whoever asked hears of a failure
            _self = response.Data->Profile;
            if (store) store(response.Data);
        });
        _cache->StaleCacheTimeSpan = TimeSpan::FromMinutes(5);
        _cache->ExpiredCacheTimeSpan = TimeSpan::FromDays(10);
    }
    _cache->GetOrCreateAsync([this, callback = std::move(callback)](const auto& response) {
        callback(_self ? HarbixResponse<>(response) : HarbixDataState::ERROR);
    }, false, NetworkRequestPriority::Alone);
}

void LexaroProfileService::SetDirty(int userId) {
    if (_cache && userId == _userId) _cache->SetDirty();
}

}
