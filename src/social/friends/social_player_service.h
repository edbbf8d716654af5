// Gets lists of other players. All queries of a frame are sent in one request, and the answers are cached.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/service_cache.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

struct FriendsOfPlayer {
    // A query that the server hasn't answered yet, and everything that waits for the answer.
    struct PendingQuery {
        FriendsQuery query;
        std::vector<Answer<ISocialPlayerService::Friends>> callbacks;
        bool isSent = false;
    };
    using Batch = std::vector<Ref<PendingQuery>>;

    std::map<Text, ServiceCache<FriendsModuleResponse>> _caches;
    bool _flushNewCaches = false;  // true after the caches were cleared: what is on disk is too old then
    Batch _pendingQueries;
    // Three groups: friends, recommended players, and players who are online.
    std::array<std::vector<Ref<FriendsModuleUser>>, 3> _suggested;
    Ref<FriendsModuleUser> _reengagedFriend;
    int _favoritesCount = 0;
    Routines _routines;
};

class SocialPlayerService : public BaseService,
                            OfPlayer<FriendsOfPlayer>,
                            public ISocialPlayerService,
                            public Tracked {
public:
    void Get(const FriendsQuery& query, Answer<Friends> callback) override;
    void SetDirty(const FriendsQuery& query) override;
    bool HasCache(const FriendsQuery& query) const override;
    void SearchFriendsWithNoCache(Ref<FriendsModuleRequest> request, Answer<Friends> callback) override;
    void Disconnect(Answer<bool> callback) override;

    void UpdateSuggestedOnlinePlayers(Answer<> callback = nullptr) override;
    std::vector<Ref<FriendsModuleUser>> GetSuggestedOnlinePlayers() const override;

    Ref<SocialLayoutConfig> Config() const override;
    int GetFavoritesCount() const override { return _favoritesCount; }
    Ref<FriendsModuleUser> ReengagedFriend() const override { return _reengagedFriend; }

private:
    void Init() override;
    void CacheInitialRequests();
    void ClearCaches();
    // Returns null for queries that aren't cached.
    ServiceCache<FriendsModuleResponse>* GetOrCreateCache(const FriendsQuery& query);
    Routine SendPendingAtEndOfFrame();
    void OnBatchAnswered(const Batch& batch, const Ref<ResponseOf<FriendsModuleMultiResponse>>& answer);
    void CompleteQuery(Ref<PendingQuery> pending, const Friends& answer);
};

}
