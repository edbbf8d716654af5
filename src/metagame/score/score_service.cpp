#include "metagame/score/score_service.h"

#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/services/disk_cache_proxy.h"
#include "sdk/analytics/api/framework_events.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/rating_config.h"

namespace Lexaro {

static int OwnId() {
    return Service<ILexaroProfileService>()->Self()->UserId;
}
static CacheKey KeyOf(int userId) {
    return {Concat("ScoreCacheKey.", userId), 1};
}
static CacheKey PreviousKey() {
    return {"PreviousScoreCacheKey", 1};
}
static Text FetchedKey(int userId) {
    return Concat("ScorePlayerPrefsKey.", userId);
}

static Ref<LexaroScore> OwnKept(const CacheKey& key) {
    auto kept = Service<DiskBasedCache>()->Get<Ref<LexaroScoreResponse>>(key);
    return kept && kept->LexaroScore && kept->LexaroScore->UserId == OwnId() ? kept->LexaroScore : nullptr;
}

ScoreService::ScoreService() {
    _connections += DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>(
        [this](auto&) { _serviceCacheByUser.clear(); });
}

// ---- Settings ----

const ScoreConfig& ScoreService::Config() {
    if (!_config) {
        _config = Settings::ScoreRules();
        if (_config->ScoreTierConfig.empty()) {
            _config->ScoreTierConfig = ScoreConfig::GenerateDefault()->ScoreTierConfig;
        }
    }
    return *_config;
}

Ref<TierConfig> ScoreService::BandOf(int percentile) {
    auto& bands = Config().ScoreTierConfig;
    auto band = std::ranges::find_if(
        bands, [&](auto& tier) { return tier->Min <= percentile && percentile <= tier->Max; });
    return band == bands.end() ? nullptr : *band;
}

int ScoreService::GetPercentileTier(int percentile) {
    auto band = BandOf(percentile);
    return band ? band->TierIndex : std::numeric_limits<int>::max();
}

int ScoreService::GetSurfaceValue(int percentile) {
    auto band = BandOf(percentile);
    return band ? band->Surfaced : 100;
}

// ---- Ratings ----

ServiceCache<LexaroScoreResponse>& ScoreService::CacheOf(int userId) {
    if (auto found = _serviceCacheByUser.find(userId); found != _serviceCacheByUser.end()) {
        return found->second;
    }
    auto proxy = Make<DiskCacheProxy<LexaroScoreResponse>>(KeyOf(userId), [userId](NetworkRequestPriority) {
        return Api::GetRating(userId).At(NetworkRequestPriority::Alone);
    });
    auto onLoad = [userId](const auto& response, auto store) {
        if (response.State == HarbixDataState::SUCCESS) {
            PlayerPrefsProxy::PutDateTime(FetchedKey(userId), Clock::Instance()->ServerTime());
        }
        if (store) store(response.Data);
    };
    auto isFresh = [this, userId](const LexaroScoreResponse&) {
        const int limit = userId == OwnId() ? Config().PlayerScoreRepositoryExpiringTime
                                            : Config().OtherPlayersScoreRepositoryExpiringTime;
        if (limit <= 0) return false;
        const DateTime fetched = PlayerPrefsProxy::GetDateTime(FetchedKey(userId), DateTime::Min());
        return IsFresh(fetched, TimeSpan::FromSeconds(limit));
    };
    return _serviceCacheByUser.try_emplace(userId, proxy, onLoad, isFresh).first->second;
}

void ScoreService::RequestPlayerScore(int userId, Answer<Ref<LexaroScore>> callback) {
    CacheOf(userId).GetOrCreateAsync([callback = std::move(callback)](const auto& response) {
        callback(response.IsSuccess() && response.Data ? response.Data->LexaroScore : nullptr);
    });
}

void ScoreService::RequestSelfPlayerScore(Answer<PlayerScoreResult> callback) {
    RequestPlayerScore(OwnId(),
        [held = OwnKept(KeyOf(OwnId())), callback = std::move(callback)](const Ref<LexaroScore>& score) {
            const bool isNew =
                score && (!held || held->LastUpdate != score->LastUpdate || held->Score != score->Score);
            const bool hasOlder = isNew && held;
            if (hasOlder) {
                auto previous = Make<LexaroScoreResponse>();
                previous->LexaroScore = held;
                Service<DiskBasedCache>()->Set(PreviousKey(), previous);
            }
            callback({score, hasOlder ? held : OwnKept(PreviousKey()), isNew});
        });
}

PlayerScoreResult ScoreService::LoadCachedPlayerScore() {
    return {OwnKept(KeyOf(OwnId())), OwnKept(PreviousKey())};
}

// ---- Analytics ----

static void Report(int userId, const char* type, const char* entityCategory, const char* button = nullptr) {
    ScreenInteractionEvent event;
    event.PreviousScreenName = EnumName(Service<INavigationService>()->Current()->View);
    event.ScreenName = "PROFILE";
    event.InteractionCategory = "profile";
    event.InteractionType = type;
    event.EntityID = Concat(userId);
    event.EntityCategory = entityCategory;
    event.ButtonName = button;
    Service<IDataEventService>()->Publish(event);
}

void ScoreAnalytics::Transition(int userId) {
    Report(userId, "TRANSITION", "profile");
}
void ScoreAnalytics::Impression(int userId, const char* entityCategory) {
    Report(userId, "IMPRESSION", entityCategory);
}
void ScoreAnalytics::Click(int userId, const char* button) {
    Report(userId, "CLICK", "profile", button);
}

}
