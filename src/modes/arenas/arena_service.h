// "SitAndGo", "SNG" and "FastPlay" are the arenas; a tier is one of them, an instance a room in it.
// The arenas as the server lists them, and the ways into a room and out of it. Each list makes all rooms anew.
#pragma once
#include "app/popups/api/toasts.h"
#include "base/awaited.h"
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/service_cache.h"
#include "framework/shell/api/navigation_views.h"
#include "framework/shell/api/triggers.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/game_type_entry_service.h"
#include "modes/api/records/arena.h"
#include "platform/foundation/clock.h"
#include "platform/services/disk_based_cache.h"

namespace Lexaro {

struct ArenasOfPlayer {
    std::vector<Ref<SitAndGoTierDto>> _tiers;
    std::vector<Ref<LexaroArenaModel>> _rooms;
    std::vector<Text> _impressions, _notifications;
    TickerTimeout _nextTimeout;
    RoutineHandle _entering, _goingOn;
    Routines _routines;
    Connections _connections;
};

class LexaroArenaService final : public CachedDataService<SitAndGoTiersResponse>,
                                 OfPlayer<ArenasOfPlayer>,
                                 public ILexaroArenaService,
                                 public Tracked {
public:
    using Room = Ref<LexaroArenaModel>;

    // ---- Rooms ----

    std::vector<Room> GetRooms() const override;
    Room GetRoomByID(const Text& roomId) const override;
    Room FindActiveRoom(const Text& linkId);  // by its id, its room's or its tier's, or by its game's name
    Ref<AssetConfig> RoomLogoOf(const GameDetailDto& game) const override;
    static bool IsDisplayRestricted();  // developers may see all there are
    std::vector<Room> RoomsWithPrizes() const;  // that have ended, and whose prizes wait in the inbox
    void Collect(const Room& room);
    void Refresh(Answer<> done) override;
    void PostImpression(LexaroArenaModel& room);  // it is not new any more
    void EnableNotification(LexaroArenaModel& room);  // of its opening

    // ---- Entering ----

    Ref<HarbixCostModel> GetEntryCost(const LexaroArenaModel& room) const;  // a ticket, if he has one
    void RefreshBoosts(const Room& room, Answer<> done);
    // with the boosts that are selected
    void Purchase(const Room& room, Answer<bool> entered) override;
    static bool HasRound(const LexaroArenaModel& room);  // that can be gone on with
    void NavigateGame(const Room& room, Answer<bool> entered);  // back into it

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
    void OnLoad(const HarbixResponse<Ref<SitAndGoTiersResponse>>& response,
        Harbix::ServiceCache<SitAndGoTiersResponse>::Store store) override;

    void NotifyHandlers();
    void WatchNextChange();
    void AnnounceStart(const LexaroArenaModel& room) const;
    void Note(std::vector<Text>& rooms, const CacheKey& key, LexaroArenaModel& room) const;
    void OnPosted(const Text& gameId);
    Ref<SitAndGoTierDto> TierOf(const LexaroArenaModel& room) const;
    void FetchStandings(int tierId, const Text& roomId, Answer<Ref<LexaroArenaRewardsModel>> results);
    using GameAnswer = Awaited<Ref<ResponseOf<GameDetailDto>>>;
    // A round that the server has been asked for.
    struct Entry : Object {
        Room For;
        std::vector<PurchaseCommodityModel> Price;
        GameAnswer Created;
        Answer<bool> Entered;
        bool IsAwaited = true;  // by the player
    };
    Routine Enter(Ref<Entry> entry, bool isForVideo);
    void NoteRound(const LexaroArenaModel& entered, const GameDetailDto& game);
    void Begin(Entry& entry, const Ref<GameDetailDto>& game);
    Routine GoOn(Text gameId, Answer<bool> entered);
    // behind the loading screen, with which the player may end it
    Routine WaitFor(GameAnswer answer, double limit, bool* wasEnded);

    bool _preventsCollecting = false;
    Weak<Entry> _entry;  // until the server has answered
};

Ref<LexaroArenaService> TheArenas();

// What goes with the game of a room.
struct ArenaKind {
    const char* Name;  // in links and analytics
    const char* FromPath;  // of its purchases
    const char* Archive;
    const char* Rules;
    const Trigger *LobbyTrigger, *InfoTrigger;
    NavigationViews View;
    ToastUITheme Theme;
    GameTypeEntryTypes Banner;  // on its cards
};
const ArenaKind& KindOf(const LexaroArenaModel& room);

Ref<LexaroArenaModel> DeserializeRoom(const SitAndGoTierDto& tier, DateTime now);
std::vector<Ref<HarbixRewardModel>> GetJackpotReward(
    const LexaroArenaModel& room, const SitAndGoTierDto& tier, int rank);

}
