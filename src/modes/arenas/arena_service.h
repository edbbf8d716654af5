// The arenas as the server lists them, and the ways into a room and out of it. Each list makes all rooms anew.
#pragma once
#include "app/popups/api/toasts.h"
#include "base/awaited.h"
#include "framework/mvvm/service_cache.h"
#include "framework/shell/api/navigation_views.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/records/arena.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class LexaroArenaService final : public CachedDataService<SitAndGoTiersResponse>, public ILexaroArenaService, public Tracked {
public:
    using Room = Ref<LexaroArenaModel>;

    // ---- Rooms ----

    std::vector<Room> GetRooms() const override;
    Room GetRoomByID(const Text& roomId) const override;
    Room FindActiveRoom(const Text& linkId);  // by its id, its room's or its tier's, or by its game's name
    Ref<AssetConfig> RoomLogoOf(const GameDetailDto& game) const override;
    void Refresh(Answer<> done) override;
    void PostImpression(LexaroArenaModel& room);  // it is not new any more

    // ---- Entering ----

    Ref<HarbixCostModel> GetEntryCost(const LexaroArenaModel& room) const;  // a ticket, if he has one
    void RefreshBoosts(const Room& room, Answer<> done);
    void Purchase(const Room& room, Answer<bool> entered) override;         // with the boosts that are selected
    void NavigateGame(const Room& room, Answer<bool> entered);              // back into the round that runs

    // ---- Results ----

    // A row for each seat, also those that are free. Null when the server can't be asked.
    void GetResults(const Room& room, Answer<Ref<LexaroArenaRewardsModel>> results);
    void RefreshScore(const Room& room, Answer<> done) override;
    void OpenSummary(const ArenaSummary& summary) override;
    void ShowResults(const InboxModel& item, Answer<bool> shown) override;

private:
    void Init() override;
    Ref<IDiskCacheProxy> MakeCacheProxy() override;
    bool CacheValidator(const SitAndGoTiersResponse& cached) override;
    void OnLoad(const HarbixResponse<Ref<SitAndGoTiersResponse>>& response, Harbix::ServiceCache<SitAndGoTiersResponse>::Store store) override;

    void NotifyHandlers();
    void WatchNextChange();
    void AnnounceStart(const LexaroArenaModel& room) const;
    Ref<SitAndGoTierDto> TierOf(const LexaroArenaModel& room) const;
    void FetchStandings(int tierId, const Text& roomId, Answer<Ref<LexaroArenaRewardsModel>> results);
    using GameAnswer = Awaited<Ref<ResponseOf<GameDetailDto>>>;
    Routine Enter(Room room, std::vector<PurchaseCommodityModel> price, bool isForVideo, Answer<bool> entered);
    Routine GoOn(Text gameId, Answer<bool> entered);
    Routine Receive(GameAnswer answer, Ref<GameDetailDto>* game, double limit = std::numeric_limits<double>::infinity());  // null when none has come

    std::vector<Ref<SitAndGoTierDto>> _tiers;
    std::vector<Room> _cache;
    std::vector<Text> _impressions;
    TickerTimeout _nextTimeout;
    bool _preventsCollecting = false;
    RoutineHandle _entering;
    Routines _routines;
    Connections _connections;
};

Ref<LexaroArenaService> TheArenas();

// What goes with the game of a room.
struct ArenaKind {
    const char* Name;      // in links and analytics
    const char* FromPath;  // of its purchases
    const char* Archive;
    const char* Rules;
    const char *LobbyTrigger, *InfoTrigger;
    NavigationViews View;
    ToastUITheme Theme;
};
const ArenaKind& KindOf(const LexaroArenaModel& room);

Ref<LexaroArenaModel> DeserializeRoom(const SitAndGoTierDto& tier, DateTime now);
std::vector<Ref<HarbixRewardModel>> GetJackpotReward(const LexaroArenaModel& room, const SitAndGoTierDto& tier, int rank);

}
