// Loads the ratings of players, and keeps them on this device for a while.
#pragma once
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/service_cache.h"
#include "metagame/api/score_service.h"
#include "social/api/records/rating.h"
#include "social/api/records/rating_config.h"

namespace Lexaro {

struct ScoresOfPlayer {
    Ref<ScoreConfig> _config;
    std::map<int, ServiceCache<LexaroScoreResponse>> _serviceCacheByUser;
};

class ScoreService final : public BaseService, OfPlayer<ScoresOfPlayer>, public IScoreService {
public:
    ScoreService();

    const ScoreConfig& Config() override;
    bool IsFeatureEnabled() override { return Config().FeatureEnabled; }
    int GetPercentileTier(int percentile) override;
    int GetSurfaceValue(int percentile) override;

    void RequestPlayerScore(int userId, Answer<Ref<LexaroScore>> callback) override;
    void RequestSelfPlayerScore(Answer<PlayerScoreResult> callback) override;
    PlayerScoreResult LoadCachedPlayerScore() override;

private:
    Ref<TierConfig> FindTier(int percentile);  // null if there is no such band
    ServiceCache<LexaroScoreResponse>& GetOrCreateCache(int userId);

    Connections _lasting;
};

// Reports what the player does on the screens of a profile.
namespace ScoreAnalytics {
void ReportTransition(int userId);
void ReportImpression(int userId, const char* entityCategory);
void ReportClick(int userId, const char* button);
}

}
