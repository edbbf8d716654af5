/*
 * Serves players' ratings from a cache per user that is backed by the disk, and asks the server
 * when the saved copy is too old. The time of the last successful fetch is kept apart from the
 * rating, in the player preferences, and the settings decide how long it counts. For the player's
 * own rating, the service also compares the answer with the saved copy, so that callers learn
 * whether it is new and what it was before. The tier lookups and the analytics reports at the end
 * stand apart from this flow.
 */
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

static int SelfUserId() {
    return Service<ILexaroProfileService>()->Self()->UserId;
}
static CacheKey ScoreCacheKey(int userId) {
    return {Concat("ScoreCacheKey.", userId), 1};
}
// Unlike the key above, this one has no user id, so after a change of account it may still lead to
// another player's rating. LoadOwnScore checks the owner for that reason.
static CacheKey PreviousScoreCacheKey() {
    return {"PreviousScoreCacheKey", 1};
}
static Text FetchTimeKey(int userId) {
    return Concat("ScorePlayerPrefsKey.", userId);
}

// Gives null if nothing is saved, if the response holds no rating, or if the rating belongs to
// someone other than the current player.
static Ref<LexaroScore> LoadOwnScore(const CacheKey& key) {
    auto savedResponse = Service<DiskBasedCache>()->Get<Ref<LexaroScoreResponse>>(key);
    return savedResponse && savedResponse->LexaroScore && savedResponse->LexaroScore->UserId == SelfUserId()
        ? savedResponse->LexaroScore
        : nullptr;
}

ScoreService::ScoreService() {
    // Drops the caches in memory. The next request for a user builds a new one through
    // GetOrCreateCache.
    _lasting += DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>(
        [this](auto&) { _serviceCacheByUser.clear(); });
}

// ---- Settings ----

const ScoreConfig& ScoreService::Config() {
    // Read on first use and then kept. Settings without tiers get the default ones, while their
    // other values stay as they are.
    if (!_config) {
        _config = Settings::ScoreRules();
        if (_config->ScoreTierConfig.empty()) {
            _config->ScoreTierConfig = ScoreConfig::GenerateDefault()->ScoreTierConfig;
        }
    }
    return *_config;
}

Ref<TierConfig> ScoreService::FindTier(int percentile) {
    auto& tiers = Config().ScoreTierConfig;
    // Both ends of a band belong to it, and the first match wins. A percentile in a gap between
    // bands gives null.
    auto found = std::ranges::find_if(
        tiers, [&](auto& tier) { return tier->Min <= percentile && percentile <= tier->Max; });
    return found == tiers.end() ? nullptr : *found;
}

int ScoreService::GetPercentileTier(int percentile) {
    auto tier = FindTier(percentile);
    // Without a band the result is larger than any normal index, so a check for "this tier or
    // lower" fails.
    return tier ? tier->TierIndex : std::numeric_limits<int>::max();
}

int ScoreService::GetSurfaceValue(int percentile) {
    auto tier = FindTier(percentile);
    return tier ? tier->Surfaced : 100;
}

// ---- Ratings ----

ServiceCache<LexaroScoreResponse>& ScoreService::GetOrCreateCache(int userId) {
    if (auto found = _serviceCacheByUser.find(userId); found != _serviceCacheByUser.end()) {
        return found->second;
    }
    auto proxy =
        Make<DiskCacheProxy<LexaroScoreResponse>>(ScoreCacheKey(userId), [userId](NetworkRequestPriority) {
            return Api::GetRating(userId).At(NetworkRequestPriority::Alone);
        });
    auto onLoad = [userId](const auto& response, auto store) {
        // A failed request leaves the old time in place, so a stale rating doesn't pass for a
        // fresh one.
        if (response.State == HarbixDataState::SUCCESS) {
            PlayerPrefsProxy::PutDateTime(FetchTimeKey(userId), Clock::Instance()->ServerTime());
        }
        if (store) store(response.Data);
    };
    auto isFresh = [this, userId](const LexaroScoreResponse&) {
        // With a limit of 600, a rating counts as fresh for ten minutes. Zero or less turns this
        // off and every request goes on to the server. A user without a stored time gets the
        // earliest date, which is long past any usual limit.
        const int maxAgeSeconds = userId == SelfUserId() ? Config().PlayerScoreRepositoryExpiringTime
                                                         : Config().OtherPlayersScoreRepositoryExpiringTime;
        if (maxAgeSeconds <= 0) return false;
        const DateTime fetchTime = PlayerPrefsProxy::GetDateTime(FetchTimeKey(userId), DateTime::Min());
        return IsFresh(fetchTime, TimeSpan::FromSeconds(maxAgeSeconds));
    };
    return _serviceCacheByUser.try_emplace(userId, proxy, onLoad, isFresh).first->second;
}

void ScoreService::RequestPlayerScore(int userId, Answer<Ref<LexaroScore>> callback) {
    GetOrCreateCache(userId).GetOrCreateAsync([callback = std::move(callback)](const auto& response) {
        // Callers can't tell a failed request from a player without a rating: both arrive as null.
        callback(response.IsSuccess() && response.Data ? response.Data->LexaroScore : nullptr);
    });
}

void ScoreService::RequestSelfPlayerScore(Answer<PlayerScoreResult> callback) {
    RequestPlayerScore(SelfUserId(),
        [savedScore = LoadOwnScore(ScoreCacheKey(SelfUserId())), callback = std::move(callback)](
            const Ref<LexaroScore>& score) {
            const bool isNew = score &&
                (!savedScore || savedScore->LastUpdate != score->LastUpdate ||
                    savedScore->Score != score->Score);
            const bool replacesSavedScore = isNew && savedScore;
            if (replacesSavedScore) {
                auto previous = Make<LexaroScoreResponse>();
                previous->LexaroScore = savedScore;
                Service<DiskBasedCache>()->Set(PreviousScoreCacheKey(), previous);
            }
            callback({score, replacesSavedScore ? savedScore : LoadOwnScore(PreviousScoreCacheKey()), isNew});
        });
}

PlayerScoreResult ScoreService::LoadCachedPlayerScore() {
    // The third member is left at its default, as a rating read from the disk isn't an
    // announcement.
    return {LoadOwnScore(ScoreCacheKey(SelfUserId())), LoadOwnScore(PreviousScoreCacheKey())};
}

// ---- Analytics ----

static void ReportInteraction(
    int userId, const char* type, const char* entityCategory, const char* button = nullptr) {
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

void ScoreAnalytics::ReportTransition(int userId) {
    ReportInteraction(userId, "TRANSITION", "profile");
}
void ScoreAnalytics::ReportImpression(int userId, const char* entityCategory) {
    ReportInteraction(userId, "IMPRESSION", entityCategory);
}
void ScoreAnalytics::ReportClick(int userId, const char* button) {
    ReportInteraction(userId, "CLICK", /*entityCategory=*/nullptr, button);
}

}
