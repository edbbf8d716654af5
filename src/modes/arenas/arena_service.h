// The service for arenas. It keeps the rooms, starts rounds in them, and shows the results. Each new list
// from the server replaces all room models.
//
// Records and analytics call arenas "SitAndGo", "SNG" or "FastPlay". A tier is an arena, and an instance is
// one of its rooms.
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
    std::vector<Text> _seenRoomIds;    // ids of the rooms that the player has opened
    std::vector<Text> _notifiedRoomIds;  // ids of the rooms that the player wants to be notified of
    TickerTimeout _nextChange, _nextRank;
    RoutineHandle _entryRoutine, _continueRoutine;
    Routines _routines;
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
    // Finds a room that is open now. `linkId` can be the id of the room or of its tier, the name of its game,
    // or "ACTIVE" for any room.
    Room FindActiveRoom(const Text& linkId);
    Ref<AssetConfig> RoomLogoOf(const GameDetailDto& game) const override;
    static bool IsDisplayRestricted();  // false for developers who want to see all rooms
    std::vector<Room> RoomsWithPrizes() const;  // rooms that have ended, with prizes in the inbox
    void CollectPrizes(const Room& room);
    void Refresh(Answer<> done) override;
    void PostImpression(LexaroArenaModel& room);  // the player has opened the room
    void EnableNotification(LexaroArenaModel& room);  // tells the player when the room opens

    // ---- Entering ----

    // The price of the next round. This is a ticket, for example, if the player has one.
    Ref<HarbixCostModel> GetEntryCost(const LexaroArenaModel& room) const;
    // Loads the boosts that can be bought together with a round, unless the room has some already.
    void RefreshBoosts(const Room& room, Answer<> done);
    // Also buys the boosts that are selected in the room.
    void Purchase(const Room& room, Answer<bool> entered) override;
    static bool HasRound(const LexaroArenaModel& room);  // the player has an unfinished round in the room
    void NavigateGame(const Room& room, Answer<bool> entered);  // continues that round

    // ---- Results ----

    // The standings have a row for each seat, even if it is free. Answers with null if the request fails.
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
    void AwaitNextChange();
    void AwaitNextRank();
    void AnnounceStart(const LexaroArenaModel& room);
    // Adds a room to a list that is kept on disk.
    void StoreRoomId(std::vector<Text>& rooms, const CacheKey& key, LexaroArenaModel& room);
    void OnGamePosted(const Text& gameId);
    Ref<SitAndGoTierDto> TierOf(const LexaroArenaModel& room) const;
    // Shows the final standings of a room, then the rewards. Answers whether the inbox may claim them.
    void ShowStandings(const Ref<LexaroArenaRewardsModel>& results, Answer<bool> shown);
    using GameAnswer = Awaited<Ref<ResponseOf<GameDetailDto>>>;
    // The request for a new round.
    struct Entry : Object {
        Room TargetRoom;
        std::vector<PurchaseCommodityModel> Price;
        GameAnswer Created;
        Answer<bool> OnEntered;
        bool IsAwaited = true;  // false after the player has cancelled the loading screen
    };
    Routine CreateRound(Ref<Entry> entry, Ref<HarbixCostModel> entryCost);
    void StoreRound(const LexaroArenaModel& enteredRoom, const GameDetailDto& game);
    void OpenRound(Entry& entry, const Ref<GameDetailDto>& game);
    Routine FetchAndOpenRound(Text gameId, Answer<bool> entered);
    // Waits behind the loading screen. `wasCancelled` tells whether the player has cancelled it.
    Routine AwaitGame(GameAnswer answer, double timeoutSeconds, bool* wasCancelled);

    bool _preventsCollecting = false;  // set by developers: results are shown, but prizes stay in the inbox
    Weak<Entry> _roundRequest;  // the request that is running, if any
};

Ref<LexaroArenaService> TheArenas();

// The names and the looks of the game that is played in a room.
struct ArenaKind {
    const char* Name;  // in links and analytics
    const char* FromPath;  // the origin of purchases, for analytics
    const char* Archive;
    const char* Rules;
    const Trigger *LobbyTrigger, *InfoTrigger;
    NavigationViews View;
    ToastUITheme Theme;
    GameTypeEntryTypes Banner;  // shown on the entry to this game
};
const ArenaKind& KindOf(const LexaroArenaModel& room);

Ref<LexaroArenaModel> DeserializeRoom(const SitAndGoTierDto& tier, DateTime now);
std::vector<Ref<HarbixRewardModel>> GetJackpotReward(
    const LexaroArenaModel& room, const SitAndGoTierDto& tier, int rank);

}
