/*
 * Keeps the list of arena rooms and takes the player through them, from the first sight of a room
 * to its prizes. A server answer passes through OnLoad into `_tiers`, and NotifyHandlers builds
 * `_rooms` from it, restarts the timers and raises the update event. Most actions therefore end
 * with Refresh instead of editing the rooms themselves. Purchase and CreateRound share one Entry,
 * which lets the player cancel the wait for a new round and come back to it. Init has to run
 * first, because it loads the stored room ids and connects the events that trigger a refresh.
 */
#include "modes/arenas/arena_service.h"

#include "app/lobby/api/lobby_badge_service.h"
#include "app/popups/api/toasts.h"
#include "base/awaited.h"
#include "base/unicode.h"
#include "framework/mvvm/cached_record.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/feature_locks.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/records/progression.h"
#include "modes/api/league_models.h"
#include "modes/api/leagues_service.h"
#include "modes/api/mode_popups.h"
#include "modes/api/records/arena_routes.h"
#include "modes/api/records/leagues.h"
#include "modes/arenas/popups.h"
#include "modes/arenas/requests.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/errors.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/disk_cache_proxy.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/store_front_contexts.h"
#include "rules/play/boost_costs.h"
#include "rules/triggers/api/rule_engine_service.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/care/api/local_notifications.h"
#include "social/api/inbox_model.h"
#include "social/api/inbox_service.h"

namespace Lexaro {

namespace {

using enum LexaroArenaModel::ArenaGameStates;

constexpr int DEFAULT_TOP_RANK = 1, LEADERBOARD_SIZE = 100;

// Asked anew on each call, so GetRooms starts to return rooms as soon as the feature is unlocked.
bool IsLocked() {
    return Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::ARENAS);
}
// Disk entry for the ids of rooms whose ribbon the player has already seen. Init reads it, and
// StoreRoomId writes it.
CacheKey SeenRoomsKey() {
    return {"LexaroArenaService.Impressions", 1};
}
CacheKey NotifiedRoomsKey() {
    return {"LexaroArenaService.Notifications", 1};
}

// Reported when the final standings of a room have been shown, unlike FastPlayRoundCompletedEvent,
// which OpenSummary sends after a single round.
struct FastPlayCompletedEvent : AnalyticsEvent {
    int Place, TierId;
    FastPlayCompletedEvent(int place, int tierId) : Place(place), TierId(tierId) {}
    Text GetAnalyticsEventName() const override {
        // First place counts as won, and any other place as completed. That includes place 0,
        // which ShowStandings passes if the player has no row.
        return Place == 1 ? "fastplay_last_won" : "fastplay_last_completed";
    }
    Value::Map ToEventSpec() const override {
        return {{"tier_id", TierId}, {"place", Place}, {"place_tier", Text()}};
    }
    bool TrackMarketing() const override { return true; }
    Value GetDefaultValue() const override { return TierId; }
};

struct FastPlayRoundCompletedEvent : AnalyticsEvent {
    Text ArenaType;
    explicit FastPlayRoundCompletedEvent(const LexaroArenaModel& room) : ArenaType(KindOf(room).Name) {}
    Text GetAnalyticsEventName() const override { return "fastplay_round_completed"; }
    bool TrackMarketing() const override { return true; }
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName(), ArenaType}; }
};

// Builds the row of a free seat. DeserializeResults overwrites the template, the id and the
// player's data if somebody sits there. `index` counts from 0 and `place` from 1, so the first row
// gets the id -1.
Ref<LexaroArenaRewardsRowModel> CreateRow(
    const LexaroArenaModel& room, const SitAndGoTierDto& tier, int index, int place) {
    auto row = Make<LexaroArenaRewardsRowModel>();
    row->Id = -1 - index;  // different from all user ids
    row->Index = index;
    row->Place = place;
    // The prize depends on the place and not on the index, so two players who share a rank are
    // shown the same prize.
    row->Rewards = GetJackpotReward(room, tier, place);
    row->Template = tier.Entry ? LexaroArenaRewardsRowModel::Templates::EMPTY
                               : LexaroArenaRewardsRowModel::Templates::EMPTY_NEVERPLAYED;
    return row;
}

// Puts the ranked players first and fills the remaining seats with empty rows. An empty
// leaderboard is allowed, and GetResults uses that for a room the player hasn't entered.
Ref<LexaroArenaRewardsModel> DeserializeResults(
    const SitAndGoTierDto& tier, const std::vector<Ref<LeaderboardEntry>>& leaderboard) {
    auto results = Make<LexaroArenaRewardsModel>();
    results->Room = DeserializeRoom(tier, Now());
    auto& rows = results->Rows;
    for (auto& entry : leaderboard) {
        auto row = CreateRow(*results->Room, tier, int(rows.size()), int(entry->Rank));
        row->Template = LexaroArenaRewardsRowModel::Templates::REAL;
        row->Player = Make<LexaroPlayerModel>(*entry->Player);
        row->Id = entry->UserId;
        row->Score = int(entry->Score);
        row->IsSelf = row->Player->IsSelf();
        row->DisplayName = row->Player->DisplayNameOrYou();
        rows.push_back(row);
    }
    // With three entries and MaxPlayers 5, this adds the indices 3 and 4 with the places 4 and 5.
    // If the leaderboard already fills the room, nothing is added, and nothing is cut off either.
    // These rows have no Player, by which ShowStandings recognizes them.
    for (int index = int(rows.size()); index < tier.MaxPlayers; ++index) {
        rows.push_back(CreateRow(*results->Room, tier, index, index + 1));
    }
    return results;
}

}

Ref<LexaroArenaService> TheArenas() {
    return CommonServiceFactory::GetService<ILexaroArenaService>().As<LexaroArenaService>();
}

// ---- Rooms ----

void LexaroArenaService::Init() {
    // Ends entry and continue routines that an earlier Init may have left running.
    _routines.StopAll();
    _connections += DomainEvents::RegisterDomainEventHandler<FeatureLockDeltaEvent>([this](auto& event) {
        // Nothing is loaded below while the arenas are locked, so unlocking them has to request
        // the list.
        if (event.Feature == FeatureLocks::ARENAS && !event.IsLocked) Refresh(nullptr);
    });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroSitAndGoEndEvent>([this](auto&) { Refresh(nullptr); });
    _connections += DomainEvents::RegisterDomainEventHandler<CommoditiesUpdatedEvent>([this](auto&) {
        // The rooms are built again, because only now are the commodities of their prizes known.
        if (!_tiers.empty()) NotifyHandlers();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<GamePostedEvent>(
        [this](auto& event) { OnGamePosted(event.GameId); });
    _connections += GameConsole::AddCallback(
        "arena-prevent-collecting",
        [this] {
            // ShowStandings reads this flag when it starts. While it is set, the inbox is told
            // that nothing was shown and the entry isn't hidden on the server, so the same results
            // can be opened again.
            _preventsCollecting = !_preventsCollecting;
            Log::Info(_preventsCollecting ? "Arena Rewards Locked." : "Arena Rewards Unlocked.");
        },
        "Does not collect reward. for replay of animation.");
    // Both lists are read before the first load, because NotifyHandlers compares the rooms with
    // them. Otherwise rooms the player has already seen would get their ribbon back.
    _seenRoomIds = Service<DiskBasedCache>()->Get<std::vector<Text>>(SeenRoomsKey());
    _notifiedRoomIds = Service<DiskBasedCache>()->Get<std::vector<Text>>(NotifiedRoomsKey());
    if (!IsLocked()) {
        ServiceCache().GetOrCreateAsync(
            /*done=*/nullptr, /*lazyLoadOnCache=*/true, NetworkRequestPriority::Low);
    }
}

Ref<IDiskCacheProxy> LexaroArenaService::MakeCacheProxy() {
    return Make<DiskCacheProxy<SitAndGoTiersResponse>>(
        CacheKey("LexaroArenaService.Tiers", 2), [](NetworkRequestPriority) { return Api::ListArenas(); });
}

// One tier that ends in the future is enough to keep the cached list. An empty list, or one whose
// tiers have all ended, isn't valid.
bool LexaroArenaService::CacheValidator(const SitAndGoTiersResponse& cached) {
    return std::ranges::any_of(cached.Tiers, [](auto& tier) { return tier->EndDate > Now(); });
}

// The result is dropped, so `done` tells the caller that the request has ended, not that it
// succeeded.
void LexaroArenaService::Refresh(Answer<> done) {
    ServiceCache().Refresh([done = std::move(done)](auto&&) { done(); });
}

// A failed answer leaves the previous tiers in place, so the player keeps seeing the rooms known
// so far.
void LexaroArenaService::OnLoad(const HarbixResponse<Ref<SitAndGoTiersResponse>>& response,
    Harbix::ServiceCache<SitAndGoTiersResponse>::Store store) {
    if (response.IsSuccess() && response.Data) {
        // Tiers without a real start date are removed from the response itself, so the copy that
        // is stored at the end lacks them, too.
        std::erase_if(response.Data->Tiers, [](auto& tier) { return tier->StartDate == DateTime::Min(); });
        _tiers = response.Data->Tiers;
    } else {
        Log().Warn("Failed to get tiers");
    }
    // Runs after a failure as well, because the rooms' states depend on the current time even if
    // the tiers are unchanged.
    NotifyHandlers();
    if (store) store(response.Data);
}

// Replaces the room models with new ones. Whoever still holds an older model doesn't see later
// changes of the list, which is why GetEntryCost and Purchase look up the room again.
void LexaroArenaService::NotifyHandlers() {
    _rooms.clear();
    auto self = Service<ILexaroProfileService>()->Self();
    for (auto& tier : _tiers) {
        // The exception is caught for each tier separately, so one that can't be read is logged
        // and left out while the others still appear.
        try {
            auto room = DeserializeRoom(*tier, Now());
            room->RibbonState = !std::ranges::count(_seenRoomIds, room->Id);
            room->NoticeState = std::ranges::count(_notifiedRoomIds, room->Id);
            // Without rules, a room is open to everybody. A room the player isn't eligible for
            // never gets into `_rooms`, so GetRoomByID doesn't find it either.
            const bool isEligible = room->EligibilityRules.empty() ||
                Service<IRuleEngineService>()->Eval(room->EligibilityRules, self->UserId);
            if (isEligible) _rooms.push_back(room);
        } catch (const Exception& failure) {
            Log::Error(failure, {{"tier_id", tier->TierId}, {"tier_name", tier->TierName}});
        }
    }
    // Both timers are computed from `_rooms`, so they have to be set after the loop.
    AwaitNextChange();
    AwaitNextRank();
    // Listeners get the filtered and sorted list of GetRooms, not the raw `_rooms`.
    LexaroArenaUpdateEvent::Raise(GetRooms());
}

// While the player has a rank in an open room, rivals can take it at any time. The cards show ranks that are
// at most ten minutes old, which leaves a minute for the server's answer.
void LexaroArenaService::AwaitNextRank() {
    static constexpr double WaitSeconds = 9 * 60;
    const bool canLoseRank =
        std::ranges::any_of(_rooms, [](auto& room) { return room->HasRank && room->GameState == ACTIVE; });
    // The old timer goes first, so repeated calls leave at most one running. A list built at 12:00
    // is requested again at 12:09, and the next NotifyHandlers starts the wait anew.
    _nextRank.Dispose();
    if (canLoseRank) _nextRank = TickerTimeout(WaitSeconds, [this] { Refresh(nullptr); });
}

// Waits for the next time at which a room opens, closes, or has its results.
void LexaroArenaService::AwaitNextChange() {
    std::optional<DateTime> next;
    for (auto& room : _rooms) {
        // The time of the results matters only to a player with a rank, so other rooms don't cause
        // a refresh then.
        for (auto time : {std::optional(room->StartsOn), room->ExpiresOn,
                 room->HasRank ? room->FinalizedOn : std::nullopt}) {
            // Times that have passed are skipped. At 12:30, a room that opened at 12:00 and closes
            // at 18:00 contributes 18:00.
            if (time && *time > Now() && (!next || *time < *next)) next = time;
        }
    }
    // Comes before the return, so that an outdated timer doesn't survive when no change lies
    // ahead.
    _nextChange.Dispose();
    if (!next) return;
    // The extra second makes sure that the clock has passed the moment when the callback runs. A
    // change 90 seconds away is handled after 91, and GetRooms then already sees the new state.
    _nextChange = TickerTimeout((*next - Now()).TotalSeconds() + 1, [this, next] {
        for (auto& room : GetRooms()) {
            // A timer can also stand for a closing or for results, so the start time is compared.
            // Several rooms that open at the same moment are each announced.
            if (room->StartsOn == *next && room->GameState == ACTIVE) AnnounceStart(*room);
        }
        Refresh(nullptr);
        NotifyHandlers();  // the server may be out of reach
    });
}

void LexaroArenaService::AnnounceStart(const LexaroArenaModel& room) {
    auto toast = Make<LexaroToastModel>();
    toast->ToastMessage = ToastMessage::ARENA_STARTING;
    toast->ToastType = ToastType::Tournament;
    toast->Theme = KindOf(room).Theme;
    toast->Title = "FOOTER_ARENAS"_text;
    toast->Message = "ARENA_STARTING"_text;
    toast->MessageParameters = LocalizableString{room.Name, room.Name}.Localize();
    toast->Priority = ToastPriorities::TOURNAMENT_UPDATE;
    toast->RefId = room.Id;
    // Captures the id and not the room, because the toast can be tapped long after the model has
    // been replaced.
    toast->ToastSelected = [id = room.Id] {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_ARENA, id);
    };
    Service<IToastService>()->QueueToast(toast);
    Service<LobbyBadgeService>()->SetBadge(NavigationViews::LOBBY_ARENA, 1);
    Service<IDataEventService>()->Publish(LexaroArenaNotificationEvent(room));
}

// What the player may see at this moment. Code that needs hidden or finished rooms reads `_rooms`
// instead.
std::vector<Ref<LexaroArenaModel>> LexaroArenaService::GetRooms() const {
    if (IsLocked()) return {};
    // Copies the references, not the models: Update below also changes the models in `_rooms`,
    // while the filter and the sorting leave that list untouched.
    auto rooms = _rooms;
    // The filter and the sorting need current states, so the update has to come before them.
    for (auto& room : rooms) room->Update(Now());
    std::erase_if(rooms, [](auto& room) {
        return room->GameState == HIDDEN || (room->FinalizedOn && *room->FinalizedOn <= Now());
    });
    // Rooms that compare as equal keep the order in which the server sent them.
    std::ranges::stable_sort(rooms, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
    // Of several rooms of an arena that begin at the same time, the player only sees the first one.
    if (IsDisplayRestricted()) {
        // `unique` compares only neighbours, so it relies on the sorting to bring rooms with the
        // same start and tier together.
        const auto others = std::ranges::unique(
            rooms, [](auto& a, auto& b) { return a->StartsOn == b->StartsOn && a->TierId == b->TierId; });
        rooms.erase(others.begin(), others.end());
    }
    return rooms;
}

// With the ArenaDebug preference on, GetRooms also returns the rooms that are otherwise merged
// into the first one.
bool LexaroArenaService::IsDisplayRestricted() {
    return !PlayerPrefsProxy::GetBool("ArenaDebug");
}

// Searches all rooms, including those that GetRooms hides, so the summary of a round is found even
// if the room has been finalized.
Ref<LexaroArenaModel> LexaroArenaService::GetRoomByID(const Text& roomId) const {
    auto room = std::ranges::find(_rooms, roomId, [](auto& room) { return room->RoomId; });
    // Rooms the player hasn't entered have an empty RoomId. Without the check for an empty
    // argument, a search for nothing would return the first of them.
    return roomId.Empty() || room == _rooms.end() ? nullptr : *room;
}

// A link may name a room by its id, its tier number or its kind, without regard to case. The word
// ACTIVE fits every open room, so it gives the first one in display order.
Ref<LexaroArenaModel> LexaroArenaService::FindActiveRoom(const Text& linkId) {
    for (auto& room : GetRooms()) {
        for (const Text& name :
            {room->Id, room->RoomId, Text(Concat(room->TierId)), Text(KindOf(*room).Name), Text("ACTIVE")}) {
            // Empty names are skipped, because otherwise an empty link would match a room that has
            // no RoomId yet.
            if (room->GameState == ACTIVE && !name.Empty() && EqualIgnoreCase(name.View(), linkId.View())) {
                return room;
            }
        }
    }
    return nullptr;
}

Ref<AssetConfig> LexaroArenaService::RoomLogoOf(const GameDetailDto& game) const {
    // Games that weren't played in an arena have no such parcel and get no logo, and neither does
    // a game whose room has left the list.
    auto seat = GetParcel<SitNGoDataParcel>(game.Data);
    auto room = seat ? GetRoomByID(seat->RoomId) : nullptr;
    return room ? Make<AssetConfig>(room->AssetStaticLogo) : nullptr;
}

// The same tier can come again with another start, so the tier id alone isn't enough. The result
// is null once the list has moved on, and callers have to check for that.
Ref<SitAndGoTierDto> LexaroArenaService::TierOf(const LexaroArenaModel& room) const {
    auto tier = std::ranges::find_if(
        _tiers, [&](auto& tier) { return tier->TierId == room.TierId && tier->StartDate == room.StartsOn; });
    return tier == _tiers.end() ? nullptr : *tier;
}

// Shared by the lists of seen and of announced rooms. The caller has already changed the flag in
// the model, so listeners of RaiseChange see the new value.
void LexaroArenaService::StoreRoomId(std::vector<Text>& rooms, const CacheKey& key, LexaroArenaModel& room) {
    rooms.push_back(room.Id);
    // Forgets the rooms that don't exist any more.
    std::erase_if(rooms,
        [&](auto& id) { return !std::ranges::count(_rooms, id, [](auto& other) { return other->Id; }); });
    Service<DiskBasedCache>()->Set(key, rooms);
    room.RaiseChange();
}

void LexaroArenaService::PostImpression(LexaroArenaModel& room) {
    // The ribbon is cleared before anything is stored, so further impressions of the same model
    // don't write to the disk again.
    if (std::exchange(room.RibbonState, false)) StoreRoomId(_seenRoomIds, SeenRoomsKey(), room);
}

void LexaroArenaService::EnableNotification(LexaroArenaModel& room) {
    // The flag is set on the first call, and later calls end here, without a second request or
    // notification.
    if (std::exchange(room.NoticeState, true)) return;
    ArenaRequests::EnableNotification(room.Id, nullptr);
    const Text name = LocalizableString{room.Name, room.Name}.Localize();
    // The id contains the room's id, so the notifications of different rooms don't replace each
    // other.
    Service<ILocalNotificationService>()->Set("arena-" + room.Id, room.StartsOn,
        Format("ARENA_STARTING"_text.Localize().View(), name),
        IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::GAME_TYPES_LOBBY, room.Id), room.ExpiresOn);
    StoreRoomId(_notifiedRoomIds, NotifiedRoomsKey(), room);
}

// ---- Prizes ----

std::vector<Ref<LexaroArenaModel>> LexaroArenaService::RoomsWithPrizes() const {
    // Starts from `_rooms`, because GetRooms leaves out finalized rooms and returns nothing while
    // the arenas are locked.
    auto rooms = _rooms;
    std::erase_if(rooms, [](const Room& room) { return !room->IsReward(); });
    return rooms;
}

// The server lists a room as long as its prizes are in the inbox, so the list is requested again afterwards.
void LexaroArenaService::CollectPrizes(const Room& room) {
    // The service may be gone when the inbox answers, so the callback holds it weakly.
    Service<IInboxService>()->Claim(room->InboxId, [self = Weak(this)] {
        if (self) self->Refresh(nullptr);
    });
}

// ---- Entering ----

// Looks up the room again, because the next round can have another price than the one in `oldModel`.
Ref<HarbixCostModel> LexaroArenaService::GetEntryCost(const LexaroArenaModel& oldModel) const {
    const auto newModel = GetRoomByID(oldModel.RoomId);
    auto& room = newModel ? *newModel : oldModel;
    auto& alternative = room.EntryCostOverride;
    // A video comes first, even if the player could afford the alternative.
    if (room.EntryCost && room.EntryCost->IsVideoAds()) return room.EntryCost;
    // The alternative price applies only if the player owns enough of it. If it asks for 2 and the
    // inventory has 1, the normal price is returned, which can be null.
    const bool canAfford = alternative &&
        Service<ILexaroProfileService>()->GetInventory(alternative->CommodityKey) >= alternative->Quantity;
    return canAfford ? alternative : room.EntryCost;
}

static void SetBoosts(LexaroArenaModel& room, const ILexaroPurchaseService::Products& listings) {
    // Clearing first means that a second answer replaces the boosts instead of doubling them.
    room.Boosts.clear();
    for (auto& listing : listings) {
        const BoostType type =
            BoostCommodityMapping::GetBoostTypeFromCommodityKey(listing->FirstCreditCommodityKey());
        // This boost is only offered during the round, when the player knows the first tiles.
        if (type == BoostType::SwapAllTilesBoost) continue;
        auto& boost = *room.Boosts.emplace_back(Make<LexaroArenaBoostsModel>());
        boost.Id = listing->FirstCreditCommodityKey();
        boost.Boost = type;
        boost.PurchaseItemModel = listing;
        // Shows just the first debit of the listing, whereas PriceOf charges all of its debits.
        boost.Cost = Make<HarbixCostModel>(listing->FirstDebit().CommodityKey, listing->FirstDebitQuantity());
    }
}

void LexaroArenaService::RefreshBoosts(const Room& room, Answer<> done) {
    auto tier = TierOf(*room);
    // Boosts are loaded once for each model. Loading them again would throw away the player's
    // selection.
    if (!tier || !room->Boosts.empty()) return done();
    // A tier can name its own storefront. Otherwise the one for its game type is used.
    const Text storefront = tier->BoostStorefrontOverride.OrIfEmpty(
        StoreFrontContexts::GameBoosts(tier->GameType, GameMode::SIT_N_GO));
    Service<ILexaroPurchaseService>()->GetProducts(
        StoreFrontContexts::PreGameBoosts(storefront), [room, done = std::move(done)](const auto& listings) {
            SetBoosts(*room, listings);
            done();
        });
}

// What the player pays for a round with the selected boosts. A video costs nothing.
static std::vector<PurchaseCommodityModel> PriceOf(
    const LexaroArenaModel& room, const Ref<HarbixCostModel>& entryCost) {
    // An entry for 2 tickets with one selected boost for 5 gems gives two items. Debits of the
    // same commodity stay separate, and a free entry without boosts gives an empty list.
    std::vector<PurchaseCommodityModel> price;
    const bool isPaid = entryCost && entryCost->Quantity > 0 && !entryCost->IsVideoAds();
    if (isPaid) price.push_back(entryCost->ToPurchaseCommodityModel());
    for (auto& boost : room.Boosts) {
        if (boost->IsSelected) std::ranges::copy(boost->PurchaseItemModel->Debits, std::back_inserter(price));
    }
    return price;
}

// Either continues a round that exists, rejoins a request the player has cancelled, or pays for a
// new round. The order matters: the first two cost nothing, so they are tried before any price is
// computed.
void LexaroArenaService::Purchase(const Room& room, Answer<bool> entered) {
    if (_continueRoutine.IsRunning()) return entered(false);
    // Compares Id and not RoomId, because the RoomId can still be empty, and StoreRound changes it
    // when the player enters.
    const auto listed = std::ranges::find(_rooms, room->Id, [](auto& other) { return other->Id; });
    if (listed != _rooms.end()) {
        // The listed model may have a round that `room` lacks.
        (*listed)->Update(Now());
        // The player has already paid for this round, so it is just opened.
        if (HasRound(**listed)) return NavigateGame(*listed, std::move(entered));
    }
    room->Update(Now());
    // A request that is still awaited doesn't count here. The check further down refuses a second
    // tap in that case.
    const bool hasCancelledEntry = _roundRequest && !_roundRequest->IsAwaited;
    if (hasCancelledEntry && _roundRequest->TargetRoom->Id == room->Id) {
        // The request that the player has cancelled is still running. Now the player waits for the same round
        // again, and pays only once.
        _roundRequest->OnEntered = std::move(entered);
        _roundRequest->IsAwaited = true;
        return;
    }
    if (hasCancelledEntry) {
        // It is for another room. Until it has ended, no other round can begin.
        entered(false);
        Service<IPopupsService>()->OpenPopup(ArenaEntryErrorPopup());
        return;
    }
    if (_roundRequest || _entryRoutine.IsRunning() || !room->CanPlay) return entered(false);
    // A new round needs the server, so the connection is checked before the player pays or watches a video.
    if (!NetworkHealthHelper::IsServerReachable()) {
        entered(false);
        return NetworkHealthHelper::ShowNetworkTimeoutPopup();
    }
    // Computed as late as possible, so that the price comes from the newest list and the inventory
    // as it is now.
    const auto cost = GetEntryCost(*room);
    auto price = PriceOf(*room, cost);
    const char* from = KindOf(*room).FromPath;
    const bool canPay =
        Service<ILexaroPurchaseService>()->EnsureCanAfford(*PurchaseItemModel::FromDebits(price), from, from);
    if (!canPay) return entered(false);
    auto entry = Make<Entry>();
    _roundRequest = entry;
    // Keeps the caller's model and not the listed one, because the boosts were selected in it.
    entry->TargetRoom = room;
    entry->Price = std::move(price);
    entry->OnEntered = std::move(entered);
    // The entry cost is passed on its own, because the server compares it with its own price for
    // the entry, while `Price` also contains the boosts.
    _entryRoutine = _routines.Start(CreateRound(std::move(entry), cost));
}

Routine LexaroArenaService::CreateRound(Ref<Entry> entry, Ref<HarbixCostModel> entryCost) {
    const Room room = entry->TargetRoom;
    if (entryCost && entryCost->IsVideoAds()) {
        const Awaited<bool> watched;
        Service<IAdsService>()->ShowRewardedVideo(AdsPlacement::ARENA_ENTRY, watched.Callback());
        // Nothing has been requested yet, so a video that isn't watched to its end costs the
        // player nothing.
        if (!co_await watched) co_return entry->OnEntered(false);
    }
    auto request = Make<LexaroGameCreateRequest>();
    request->StartContext = StartContext::SitAndGoEventLobby;
    request->SitAndGoTierId = room->TierId;
    request->SitAndGoRoomId = room->RoomId;
    request->Locale = Service<ILexaroProfileService>()->PrimaryLanguage();
    request->GameMode = GameMode::SIT_N_GO;
    if (auto tier = TierOf(*room)) request->GameType = tier->GameType;
    if (entryCost) {
        // The server refuses the round if it has another price.
        request->ExpectedEntryCost = Make<LineItemAdjustmentDto>();
        request->ExpectedEntryCost->CommodityKey = entryCost->CommodityKey;
        request->ExpectedEntryCost->Quantity = entryCost->Quantity;
    }
    // The server gets the names of the selected listings, not their prices.
    for (auto& boost : room->Boosts) {
        if (boost->IsSelected) request->PreGameBoostListings.push_back(boost->PurchaseItemModel->Name);
    }

    // If the player cancels the loading screen, the request goes on. Once there is a round, the button of the
    // room leads to it.
    Service<IGameDataService>()->CreateGame(request, entry->Created.Callback());
    // Each pass is one stretch of waiting behind the loading screen. A cancel leads to a silent
    // wait, and a return of the player to the next pass, until there is an answer.
    while (!entry->Created.Ready()) {
        bool wasCancelled = false;
        // Without a time limit, this ends only with an answer or a cancel, so `wasCancelled` alone
        // tells the two apart.
        co_await AwaitGame(entry->Created, std::numeric_limits<double>::infinity(), &wasCancelled);
        if (!wasCancelled) break;
        entry->IsAwaited = false;
        // If the player comes back, Purchase sets a new callback.
        std::exchange(entry->OnEntered, nullptr)(false);
        // Wakes up when Purchase sets IsAwaited again, or when the answer arrives while nobody
        // waits. In the second case the loop ends with IsAwaited still false.
        co_await Until([&] { return entry->IsAwaited || entry->Created.Ready(); });
    }
    const auto answer = entry->Created.Result();
    if (answer->IsSuccess && answer->Data) {
        // The round is stored even if the player has left, so that the next Purchase continues it
        // instead of paying again.
        StoreRound(*room, *answer->Data);
        if (entry->IsAwaited) co_return OpenRound(*entry, answer->Data);
    }
    if (!answer->IsSuccess) {
        Log().WithDimension("model_tier", room->TierId).Warn("The arena's game was not made");
    }
    // The arenas' page is still open, and shows the player's tickets and trophies.
    Service<ILexaroProfileService>()->RefreshInventory();
    // Also reached if the round was made after a cancel. OpenRound, which takes the price out of
    // the local inventory, doesn't run then, so the new balance has to come from the server.
    Refresh(nullptr);
    // After a cancel, the callback has already been used and is null, so it must not be called
    // again. The player has moved on and gets no error popup.
    if (!entry->IsAwaited) co_return;
    entry->OnEntered(false);
    Service<IPopupsService>()->OpenPopup(ArenaEntryErrorPopup());
}

// Updates the models right away, because the server's list with the new round comes later. It goes
// through `_rooms`, since the list may have been rebuilt while the request was running.
void LexaroArenaService::StoreRound(const LexaroArenaModel& enteredRoom, const GameDetailDto& game) {
    for (auto& room : _rooms) {
        if (room->Id != enteredRoom.Id) continue;
        room->GameId = game.GameId;
        // A room the player enters for the first time gets its RoomId here. From then on,
        // GetRoomByID finds it.
        room->RoomId = GetParcelOrFail<SitNGoDataParcel>(game.Data)->RoomId;
        if (auto limit = GetParcel<TimeLimitDataParcel>(game.Data)) room->RoundExpiresOn = limit->Expiration;
    }
}

void LexaroArenaService::OpenRound(Entry& entry, const Ref<GameDetailDto>& game) {
    // The selection was for this round. If it stayed, the boosts would be added to the price of
    // the next one.
    for (auto& boost : entry.TargetRoom->Boosts) boost->IsSelected = false;
    DomainEvents::Raise(LocalInventoryEvent{.Debits = std::move(entry.Price)});
    // The callback runs before the navigation, while the page that asked for the round is still
    // open.
    entry.OnEntered(true);
    Service<INavigationService>()->NavigateToGame(game);
    Refresh(nullptr);
}

// Shows the loading screen until the answer arrives, the time is up or the player cancels. After a
// timeout, `wasCancelled` is false and the answer still isn't ready, so a caller with a limit has
// to check both.
Routine LexaroArenaService::AwaitGame(GameAnswer answer, double timeoutSeconds, bool* wasCancelled) {
    Service<ILoadingScreenService> loading;
    loading->StartLoading(this, [] {}, LoadingScreenType::SERVER);
    // A cancel is noticed by the fact that the screen no longer loads for this service.
    co_await Until([&] { return answer.Ready() || !loading->IsLoading(this); }, timeoutSeconds);
    *wasCancelled = !loading->IsLoading(this);
    // Has to follow the line above. Once loading is stopped here, every wait would look cancelled.
    loading->StopLoading(this);
}

// The server's list may be older than the end of the round, so the game is checked, too.
bool LexaroArenaService::HasRound(const LexaroArenaModel& room) {
    // If the device doesn't know the game, the list alone decides. A room listed with an active
    // round whose game is over has no round.
    const auto game = room.ActiveRound ? Service<IGameDataService>()->GetGameById(room.GameId) : nullptr;
    return room.ActiveRound && !(game && game->IsGameOver());
}

void LexaroArenaService::OnGamePosted(const Text& gameId) {
    auto room = std::ranges::find(_rooms, gameId, [](auto& room) { return room->GameId; });
    const auto game = Service<IGameDataService>()->GetGameById(gameId);
    // A move in a game that goes on changes nothing here. A game the device doesn't know counts as
    // over.
    if (room == _rooms.end() || (game && !game->IsGameOver())) return;
    (*room)->RoundExpiresOn.reset();
    Refresh(nullptr);
}

void LexaroArenaService::NavigateGame(const Room& room, Answer<bool> entered) {
    // Both routines show the loading screen for this same service, so one of them would end the
    // other's wait. A cancelled entry shows no screen and doesn't block.
    if (_continueRoutine.IsRunning() || (_roundRequest && _roundRequest->IsAwaited)) return entered(false);
    _continueRoutine = _routines.Start(FetchAndOpenRound(room->GameId, std::move(entered)));
}

// Asks the server for the game. Without an answer, the player continues the copy on this device.
Routine LexaroArenaService::FetchAndOpenRound(Text gameId, Answer<bool> entered) {
    // After a failure, GetGameFromServer doesn't call back until another request brings the game.
    static constexpr double TimeoutSeconds = 10;
    Service<IGameDataService> games;
    const GameAnswer fetched;
    games->GetGameFromServer(gameId, fetched.Callback());
    bool wasCancelled = false;
    // If the answer is there at once, the loading screen doesn't flash up.
    if (!fetched.Ready()) co_await AwaitGame(fetched, TimeoutSeconds, &wasCancelled);
    // Ready is checked first, because after a timeout or a cancel there may be no result to read.
    const bool hasAnswer = fetched.Ready() && fetched.Result()->Data;
    auto game = hasAnswer ? fetched.Result()->Data : games->GetGameById(gameId);
    // The server may know that the round has ended while the room still lists it. Such a game
    // isn't opened, and the player sees the error popup instead.
    if (game && game->IsGameOver()) game = nullptr;
    // After a cancel, the caller gets false even if the game has been found, and neither a game
    // nor a popup opens.
    entered(!wasCancelled && game);
    if (wasCancelled) co_return;
    if (game) {
        Service<INavigationService>()->NavigateToGame(game, true);
    } else {
        Service<IPopupsService>()->OpenPopup(ArenaEntryErrorPopup());
    }
}

// ---- Results ----

static void RequestStandings(
    int tierId, const Text& roomId, Answer<HarbixResponse<Ref<LexaroArenaRewardsModel>>> results) {
    // Asks for a single page of 100 entries that begins at rank 1. GetResults and ShowResults both
    // build on it.
    auto request = Make<TierWithLeaderboardRequest>();
    request->StartRank = DEFAULT_TOP_RANK;
    request->PageSize = LEADERBOARD_SIZE;
    request->TierId = tierId;
    request->RoomId = roomId;
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::GetArenaStandings(request, tierId, roomId),
        [results = std::move(results)](const Ref<ResponseOf<TierWithLeaderboardResponse>>& answer) {
            const HarbixResponse<Ref<TierWithLeaderboardResponse>> response(answer);
            const bool hasStandings = response.IsSuccess() && response.Data && response.Data->Tier;
            if (!hasStandings) Log::Warn("An arena's leaderboard can't be had");
            // Also called after a failure, with null instead of results. The response keeps its
            // error code, by which ShowResults recognizes a room the server has forgotten.
            results(response.ConvertResponseData(
                hasStandings ? DeserializeResults(*response.Data->Tier, response.Data->Entries) : nullptr));
        }));
}

void LexaroArenaService::GetResults(const Room& room, Answer<Ref<LexaroArenaRewardsModel>> results) {
    if (!room->RoomId.Empty()) {
        return RequestStandings(room->TierId, room->RoomId,
            [results = std::move(results)](const auto& answer) { results(answer.Data); });
    }
    // The player hasn't entered the room yet, so only its free seats and their prizes are shown.
    auto tier = TierOf(*room);
    // This branch answers before GetResults returns, whereas the one above answers later. The
    // result is null if the tier has left the list.
    results(tier ? DeserializeResults(*tier, {}) : nullptr);
}

// Writes the new rank and points into the caller's model, which the board then hands to the
// summary. If there are no results or the player has no row, the old values stay.
void LexaroArenaService::RefreshScore(const Room& room, Answer<> done) {
    GetResults(room,
        [self = Weak(this), room, done = std::move(done)](
            const Ref<LexaroArenaRewardsModel>& results) mutable {
            if (auto own = results ? results->GetSelf() : nullptr) {
                room->HasRank = true;
                room->Rank = own->Place;
                room->Points = own->Score;
            }
            // The list is requested again, because it must know that the round is over.
            if (self) {
                // `done` is passed on, so the board's loading screen stays until the list has been
                // requested, too.
                self->Refresh(std::move(done));
            } else {
                // The board waits for this callback, so it must be called even if the service is
                // gone.
                done();
            }
        });
}

void LexaroArenaService::OpenSummary(const ArenaSummary& summary) {
    Service<IDataEventService>()->Publish(FastPlayRoundCompletedEvent(*summary.Arena));
    Service<IPopupsService>()->OpenPopup(
        Make<ArenaSummaryConfig>(summary), false, [close = summary.OnClose](PopupContent* opened) {
            // Without a popup, nobody would call OnClose, and the player would be stuck on the
            // finished board.
            if (!opened) close();
        });
}

// Afterwards, the inbox claims the rewards, and opens the chests among them.
void LexaroArenaService::ShowResults(const InboxModel& item, Answer<bool> shown) {
    // The rewards and trophies are copied out of the item, because the answer arrives after this
    // method has returned. `shown` gets true if the inbox may go on to claim.
    RequestStandings(item.ArenaTierId, item.ArenaInstanceId,
        [self = Weak(this), rewards = item.Rewards, trophies = item.ArenaTrophyQuantity,
            shown = std::move(shown)](const auto& answer) mutable {
            if (auto results = answer.Data; results && self) {
                results->Rewards = std::move(rewards);
                results->Trophies = trophies;
                return self->ShowStandings(results, std::move(shown));
            }
            // After any other error, such as a lost connection, the inbox gets false and the
            // rewards aren't shown.
            if (answer.ErrorCode != Errors::General::EntityNotFound.ErrorCode) return shown(false);
            // The server doesn't know the room any more, so the rewards are shown without its standings.
            std::erase_if(rewards, [](auto& reward) { return reward->IsChest() || reward->IsCardPack(); });
            Service<IPrizeBoxService>()->Show(PrizeBoxPlace::INBOX, std::move(rewards),
                [shown = std::move(shown)](auto&&) { shown(true); });
        });
}

void LexaroArenaService::ShowStandings(const Ref<LexaroArenaRewardsModel>& results, Answer<bool> shown) {
    // Read once, so that using the console command while the popup is open can't change how this
    // showing ends.
    const bool isOnlyShown = _preventsCollecting;
    const auto own = results->GetSelf();
    // Captures the room and the place but not `results`, because `results` will own this callback
    // and the two would keep each other alive.
    auto done = [self = Weak(this), isOnlyShown, room = results->Room, place = own ? own->Place : 0,
                    shown = std::move(shown)] {
        shown(!isOnlyShown);
        // In a mere replay, no event is sent and the entry stays on the server.
        if (isOnlyShown) return;
        Service<IDataEventService>()->Publish(FastPlayCompletedEvent(place, room->TierId));
        Service<NetworkService>()->QueueNetworkRequest(
            NetworkRequestFactory::CreateNetworkRequest(Api::HideArenaEntry(room->RoomId), [self](auto&&) {
                // The list is requested once the server has answered, so that the hidden entry can
                // disappear from it.
                if (self) self->Refresh(nullptr);
            }));
    };
    // Without a row of their own, players get no popup. The callback runs at once, with place 0.
    if (!own) return done();
    // Free seats have no Player, so only the real players remain in the final standings.
    std::erase_if(results->Rows, [](auto& row) { return !row->Player; });
    // The league's icon and bonus are filled in only if the player has reached a tier.
    if (const auto tier = Service<ILeaguesService>()->ReachedTier()) {
        results->LeagueIcon = tier->Theme.GemImageAsset;
        results->LeageBonus = float(tier->GetBonusXpPercent());
    }
    // Moved at the very end, since the early return above still needs `done`. From here on, the
    // popup decides when the results count as shown.
    results->Callback = std::move(done);
    auto popup = Make<ArenaRewardConfig>(results);
    popup->IsOnlyShown = isOnlyShown;
    Service<IPopupsService>()->OpenPopup(popup);
}

}
