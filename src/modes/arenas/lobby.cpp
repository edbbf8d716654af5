// The arenas' page in the lobby with its list of rooms, and the popup that shows one room.
#include "app/games/start/game_language_popup.h"
#include "app/lobby/api/lobby_badge_service.h"
#include "app/lobby/api/lobby_events.h"
#include "app/lobby/lobby_panel.h"
#include "app/options/api/privacy_popups.h"
#include "base/awaited.h"
#include "base/culture.h"
#include "engine/layout.h"
#include "engine/scroll_rect.h"
#include "framework/mvvm/animated_view_model.h"
#include "framework/mvvm/time_texts.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/collections/pack_mania.h"
#include "modes/api/leagues_service.h"
#include "modes/api/mode_popups.h"
#include "modes/api/records/settings.h"
#include "modes/api/triggers.h"
#include "modes/arenas/arena_service.h"
#include "modes/arenas/popups.h"
#include "modes/arenas/register.h"
#include "modes/shared/motion.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/network_health_service.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/care/api/customer_care.h"

namespace Lexaro {

// Shows the rooms as cards with countdowns, and a popup for the room that the player opens. The
// list asks the arena service for a refresh and rebuilds its cards when an update event brings the
// rooms. A tap on a card or a navigation with a room's id opens the popup. The popup listens to
// the same event to swap in the newest model of its room, and on each tick works out how the next
// round is entered: continued, paid for, free or for a video.
enum class ArenaEntryState : int32_t { PURCHASE = 0, PLAY = 1, FREE = 2, VIDEOADS = 3 };
ENUM_NAMES(ArenaEntryState, PURCHASE, PLAY, FREE, VIDEOADS)

namespace {

using enum LexaroArenaModel::ArenaGameStates;

void OpenRoom(const Ref<LexaroArenaModel>& room) {
    Service<IPopupsService>()->OpenPopup(Make<ArenaRoomConfig>(room));
}

// A room can replace the rules of its kind of game with a text of its own (FlavorCopy).
LocalizableString RulesOf(const LexaroArenaModel& room) {
    return {room.FlavorCopy.OrIfEmpty(KindOf(room).Rules), room.FlavorCopy};
}

// ---- The list ----

class LexaroArenaCardVM final : public ViewModel<LexaroArenaModel> {
    static constexpr size_t NUM_REWARDS_DEFAULT = 3;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _name, _rules, _roundTurns, _logo, _mode, _state, _timer, _isNew, _hasPlayed,
            _rankPosition, _isRankProvisional, _rewards, _isNoted, _isVureDuvid, _price, _isPaid, _isUnderWay,
            _open);
        ViewModel::Fields(binder);
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& room = *Model();
        // An upcoming room with TierId 3 gives the name "Arena3Upcoming". An open room gets no
        // ending, and all states besides these two count as over.
        node->name = Concat("Arena", room.TierId, NameEnding(room.GameState));
        _name.Set({room.Name, room.Name});
        _rules.Set(RulesOf(room));
        _roundTurns.Set(room.RoundTurns);
        _logo.Set(Make<AssetConfig>(room.AssetStaticLogo));
        _mode.Set(int(room.GameType));
        _state.Set(int(room.GameState));
        _timer.Set(CountdownEnd(room));
        _isNoted.Set(room.NoticeState);
        _isVureDuvid.Set(room.IsVureDuvid());
        // The mark for new rooms goes as soon as the player has a rank in the room.
        _isNew.Set(room.GameState == ACTIVE && room.RibbonState && !room.HasRank);
        _hasPlayed.Set(room.HasRank);
        _rankPosition.Set(room.Rank);
        _isRankProvisional.Set(room.IsRankProvisional());
        // This method runs again on each change of the model, so without the Clear the prizes
        // would pile up.
        _rewards.Clear();
        for (auto& reward : room.Rewards | std::views::take(NUM_REWARDS_DEFAULT)) _rewards.Add(reward);
        // Has to be set before the price, because the next line reads it back. A round that is
        // under way costs nothing to continue, so no price is looked up for it.
        _isUnderWay.Set(LexaroArenaService::HasRound(room));
        const auto price = _isUnderWay ? nullptr : TheArenas()->GetEntryCost(room);
        _isPaid.Set(price && price->Quantity > 0 && !price->IsVideoAds());
        // With nothing to pay, _price keeps its last value, so it only counts while _isPaid is
        // true.
        if (_isPaid) _price.Set(price);
    }

    static const char* NameEnding(LexaroArenaModel::ArenaGameStates state) {
        switch (state) {
            case ACTIVE: return "";
            case INACTIVE_UPCOMING: return "Upcoming";
            default: return "Over";
        }
    }

    // The time to which the card counts down: when the room opens, closes, or has its results.
    static DateTime CountdownEnd(const LexaroArenaModel& room) {
        if (room.GameState == INACTIVE_UPCOMING) return room.StartsOn;
        // An open room has to have ExpiresOn and one that is over FinalizedOn, since both are
        // dereferenced here.
        return room.GameState == ACTIVE ? *room.ExpiresOn : *room.FinalizedOn;
    }

    // Brings the state up to date first, because the room may have opened or closed since the card
    // was last drawn. An open room is shown, and one with prizes pays them out. Any other room
    // only answers with a short animation, and an upcoming one also offers a notification unless
    // the player already has one.
    void Open() {
        Model()->Update(Now());
        if (Model()->GameState == ACTIVE) {
            DismissBanner();
            OpenRoom(Model());
            return;
        }
        if (Model()->IsReward()) return TheArenas()->CollectPrizes(Model());
        // Further taps don't start a second animation while the first is running.
        if (!_refusalAnimation.IsRunning()) _refusalAnimation = Start(Bump(node, 0.02f));
        if (Model()->GameState == INACTIVE_UPCOMING && !Model()->NoticeState) OfferNotification();
    }

    // Opening a room counts as a tap on the banner of its kind of game, which then disappears.
    void DismissBanner() {
        Service<IGameTypeEntryConfigService> banners;
        if (auto banner = banners->GetConfig(KindOf(*Model()).Banner); banner && banner->Enabled) {
            banners->HandleAction(banner);
        }
    }

    // Notifies the player when the room opens. If notifications are off, a popup asks to allow them first.
    void OfferNotification() {
        // Holds its own reference to the room, because the player may answer the popup when this
        // card is gone or shows another room.
        const Action<> enable = [room = Model()] { TheArenas()->EnableNotification(*room); };
        if (Service<IPushNotificationService>()->IsPushEnabled()) return enable();
        Service<IPopupsService>()->OpenPopup(
            Make<PushUpsellConfig>(PushUpsellConfig::Variants::ARENA, [enable](bool accepted) {
                if (accepted) enable();
            }));
    }

    Observable<LocalizableString> _name, _rules;
    Observable<Ref<AssetConfig>> _logo;
    Observable<int> _mode, _state, _rankPosition;
    Observable<int> _roundTurns;  // parameter {0} of _rules
    Observable<DateTime> _timer;
    Observable<bool> _isNew, _hasPlayed, _isRankProvisional;
    Observable<bool> _isNoted;  // the player will be notified when the room opens
    Observable<bool> _isVureDuvid;  // the room has a pack mania event
    ObservableList<Ref<HarbixRewardModel>> _rewards;
    Observable<Ref<HarbixCostModel>> _price;
    Observable<bool> _isPaid;
    Observable<bool> _isUnderWay;  // the player has an unfinished round in the room
    Observable<Action<>> _open{{this, &LexaroArenaCardVM::Open}};
    RoutineHandle _refusalAnimation;
};

// The page with the list of rooms. Requesting and showing are separate: Load only sends a request,
// and ShowRooms runs when the page is enabled and on each update event. An id from the navigation
// waits in _linkId until there are rooms to search.
class LexaroArenaListVM final : public ObservableBehaviour, public ILobbyPanel {
public:
    // A navigation that names a room skips the tutorials and triggers and goes straight to
    // TryExpand. That does nothing while the rooms are still loading; ShowRooms then calls it
    // again.
    void OnNavigationUpdated(const Ref<NavigationModel>& nav) override {
        _linkId = nav->Id;
        if (_linkId.Empty()) {
            Service<ILeaguesService>()->TryCompleteFTUE();
            const bool isOnline = NetworkHealthHelper::IsInternetReachable();
            // These two tutorials only start with a connection.
            auto ifOnline = [isOnline](FtueSequences tutorial) { return isOnline ? EnumName(tutorial) : ""; };
            Service<ITriggerService>()->CheckTriggers({ifOnline(FtueSequences::ARENAS),
                Triggers::EnterGameTypeLobby, ifOnline(FtueSequences::LEAGUES)});
        }
        TryExpand();
    }
    void OnNavigationShow() override {}
    // Forgets the link, so that rooms arriving late don't open a popup after the player has left
    // the page.
    void OnNavigationHide() override { _linkId = ""; }
    void OnNavigationShowComplete() override {}

private:
    static constexpr int DEBUG_MAX = 100;  // rooms in the list, for developers
    static constexpr double LOAD_THROTTLE = 30;  // seconds

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _arenas, _showLoading, _isLocked, _lockedMessage, _tickets, _trophies, _buyTickets);
    }

    void OnEnabled() override {
        // OnDisabled drops these handlers, so a disabled page misses updates. ShowRooms below
        // makes up for that with the rooms that the service has by now.
        _connections += DomainEvents::RegisterDomainEventHandler<LexaroArenaUpdateEvent>(
            [this](auto& event) { ShowRooms(event.Cards); });
        // The locked message is stored as finished text, so it has to be fetched again when the
        // texts change.
        _connections += DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>(
            [this](auto&) { UpdateLock(); });
        Service<LobbyBadgeService>()->ClearBadge(NavigationViews::LOBBY_ARENA);
        ShowRooms(TheArenas()->GetRooms());
        Load();
    }
    void OnDisabled() override { _connections.Clear(); }

    void OnTick() override {
        UpdateTickets();
        _trophies.Set(_profile->GetInventory("LexaroTrophies"));
        // Tries again on each tick until there is something to show; the throttle in Load keeps
        // this from sending a request every time.
        if (_showLoading) Load();
    }

    // The entry price on a card can depend on the player's tickets, so the cards are updated, too.
    void UpdateTickets() {
        const int tickets = _profile->GetInventory("Tickets");
        // Without this return, all cards would be updated on each tick.
        if (tickets == _tickets) return;
        _tickets.Set(tickets);
        for (auto& room : TheArenas()->GetRooms()) room->RaiseChange();
    }

    // Sends at most one request in LOAD_THROTTLE seconds: after one at frame time 100, the next
    // can go out at 130. The time is set before the request, so a failed one has to wait as well,
    // and so does a page that is closed and opened again.
    void Load() {
        if (Frame::Now() < _nextRequestTime) return;
        _nextRequestTime = Frame::Now() + LOAD_THROTTLE;
        TheArenas()->Refresh(nullptr);
    }

    // Takes the rooms by value, because it removes and inserts some, which must not change the
    // list of the event.
    void ShowRooms(std::vector<Ref<LexaroArenaModel>> rooms) {
        // Rooms that are over are taken out first, so that one which comes back through
        // RoomsWithPrizes appears just once.
        std::erase_if(rooms, [](auto& room) {
            return room->GameState == INACTIVE_REWARDS || room->GameState == INACTIVE_FINALIZED;
        });
        const int maxRooms =
            LexaroArenaService::IsDisplayRestricted() ? Settings::MaxArenasListCount() : DEBUG_MAX;
        // The min keeps resize from growing the list and filling it with null rooms. With a limit
        // of 5, 8 rooms become 5 and 3 rooms stay 3; two rooms with prizes then make it 7 or 5.
        rooms.resize(std::min(rooms.size(), size_t(maxRooms)));
        // Rooms with prizes to collect come first, and don't count towards the limit.
        std::ranges::copy(TheArenas()->RoomsWithPrizes(), std::inserter(rooms, rooms.begin()));
        _arenas.Clear();
        for (size_t i = 0; i < rooms.size(); ++i) _arenas.Insert(int(i), rooms[i]);
        // Comes before _showLoading is set, which depends on the lock: while arenas are locked, an
        // empty list is no sign of loading, and OnTick has no reason to ask again.
        UpdateLock();
        _showLoading.Set(rooms.empty() && !_isLocked);
        // An update can arrive while another view is on the screen, whose background must not
        // change.
        if (!rooms.empty() &&
            Service<INavigationService>()->Current()->View == NavigationViews::LOBBY_ARENA) {
            LobbyBackgroundColorChangeEvent::Raise(FooterTab::FASTPLAY, Color());
        }
        TryExpand();
    }

    void UpdateLock() {
        Service<ILevelUpService> levels;
        _isLocked.Set(levels->CheckFeatureLocked(FeatureLocks::ARENAS));
        if (_isLocked) _lockedMessage.Set(levels->GetLockedMessage(FeatureLocks::ARENAS));
    }

    // Opens the room that the last navigation asked for, as soon as the list of rooms is there.
    void TryExpand() {
        if (_linkId.Empty() || _showLoading) return;
        // Uses up the link even if no open room has this id, so that later updates don't open the
        // popup once more.
        const Text linkId = std::exchange(_linkId, "");
        if (auto room = TheArenas()->FindActiveRoom(linkId)) {
            // Opens the popup in a call of its own, not in the middle of the navigation or update
            // that led here. The lambda holds the room and doesn't need this page.
            After(0, [room] { OpenRoom(room); });
        }
    }

    Service<ILexaroProfileService> _profile;
    ObservableList<Ref<LexaroArenaModel>> _arenas;
    Observable<bool> _showLoading, _isLocked;
    Observable<Text> _lockedMessage;
    Observable<int> _tickets, _trophies;
    Observable<Action<>> _buyTickets{[] {
        Service<IPopupsService>()->OpenPopup(Make<PopupConfig>("TicketsPopupContent", "popups/gamemodes.ab"));
    }};
    Text _linkId;  // names the room to open, if any
    double _nextRequestTime = 0;  // frame time before which no further request is sent
    Connections _connections;
};

// ---- A room ----

class LexaroArenaRowVM final : public ViewModel<LexaroArenaRewardsRowModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _place, _name, _score, _player, _isSelf, _isTaken, _canShowProfile, _rewards);
        ViewModel::Fields(binder);
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& row = *Model();
        node->name = row.IsSelf ? "OwnRow" : Concat("Place", row.Place);
        _place.Set(row.Place);
        _name.Set(row.DisplayName);
        _score.Set(row.Score);
        _player.Set(row.Player);
        _isSelf.Set(row.IsSelf);
        // A row without a player is a place that nobody holds; it still shows its number and
        // prizes.
        _isTaken.Set(bool(row.Player));
        _canShowProfile.Set(row.Player && !row.IsSelf && !row.IsRewardFlow);
        _rewards.Clear();
        _rewards.AddRange(row.Rewards);
    }

    // Scrolls the player's own row into view.
    void OnStarted() override {
        // Each row runs this, but only the player's own may move the list.
        if (!Model() || !Model()->IsSelf) return;
        auto* scroll = node->GetInParents<ScrollRect>();
        auto& content = *scroll->content;
        // The size of the content and the position of the row are measured below, so the layout
        // has to be up to date first.
        Layout::Rebuild(content.node);
        const float windowHeight = scroll->Rect()->Size().y;
        // The y axis points up, so a row below the origin of the content has a negative y, and the
        // minus turns it into a depth.
        const float depth = -content.ToLocal(Place()->WorldPosition()).y;
        // Never below 0, even if the list is shorter than the window, because clamp needs an upper
        // bound that isn't less than the lower one.
        const float maxOffset = std::max(content.Size().y - windowHeight, 0.f);
        // Puts the row at the middle of the window as far as the ends of the list allow. With a
        // window of 600 and a content of 2000, depth 1000 gives offset 700, depth 200 gives 0, and
        // depth 1900 gives the maximum of 1400.
        content.anchoredPosition = Vec2{0, std::clamp(depth - windowHeight / 2, 0.f, maxOffset)};
    }

    Observable<int> _place, _score;
    Observable<Text> _name;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<bool> _isSelf, _isTaken, _canShowProfile;
    ObservableList<Ref<HarbixRewardModel>> _rewards;
};

// A boost that the player can buy together with the next round. While it is selected, the currency counter at
// the top already shows its price as spent.
class LexaroArenaBoostVM final : public AnimatedViewModel<LexaroArenaBoostsModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _powerup, _name, _cost, _isSelected, _invokeSelect);
        AnimatedViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        node->name = Concat("Ahead", EnumName(Model()->Boost));
        _powerup.Set(Model()->Boost);
        _name.Set({Concat("MINIGAME_BOOST_", EnumName(Model()->Boost)), ""});
        _cost.Set(Model()->Cost);
        // The selection is stored in the model, which can outlast this view, so the model and the
        // view are reset together.
        Model()->IsSelected = false;
        _isSelected.Set(false);
    }

    // Buys nothing yet: it marks the boost in the model and moves the counter by its price.
    void Toggle() {
        auto& boost = *Model();
        Service<IRewardService> counters;
        // A price in anything but Gems is treated as coins.
        const RewardFlyUpTarget currency =
            boost.Cost->CommodityKey == "Gems" ? RewardFlyUpTarget::GEMS : RewardFlyUpTarget::COINS;
        // Only selecting needs enough currency; a selected boost can be given back at any time.
        if (!boost.IsSelected && !counters->CanAfford(currency, boost.Cost->Quantity)) {
            return Service<ILexaroPurchaseService>()->DisplayUpsell(
                boost.Cost->CommodityKey, boost.Cost->Quantity, "boost", "arena");
        }
        boost.IsSelected = !boost.IsSelected;
        _isSelected.Set(boost.IsSelected);
        // IsSelected already has its new value here. For a boost that costs 50, selecting passes
        // -50 and deselecting passes 50.
        counters->UpdateHeader(currency, boost.IsSelected ? -boost.Cost->Quantity : boost.Cost->Quantity);
    }

    Observable<BoostType> _powerup;
    Observable<LocalizableString> _name;
    Observable<Ref<HarbixCostModel>> _cost;
    Observable<bool> _isSelected;
    Observable<Action<>> _invokeSelect{{this, &LexaroArenaBoostVM::Toggle}};
};

// Shows one room: its rules, standings and prizes, the boosts on offer, and the button that starts a round.
class LexaroArenaPopup final : public ArenaPopupContent {
public:
    // Fills in what is set once for the room, then requests the boosts and the standings, which
    // arrive through callbacks. The entry price and the state of the button aren't set here but in
    // OnTick.
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _room = ConfigAs<ArenaRoomConfig>().Model;
        TheArenas()->PostImpression(*_room);
        ShowRoom(*_room);
        _rules.Set(RulesOf(*_room));
        _roundTurns.Set(_room->RoundTurns);
        // Every update rule other than CUMULATIVE is explained as a high score.
        const bool addsScores = _room->UpdateRule == LeaderboardUpdateRule::CUMULATIVE;
        _scoringRule.Set({addsScores ? "TOOLTIP_ARENA_TOTAL_SCORE" : "TOOLTIP_ARENA_HIGH_SCORE", ""});
        _roundTime.Set(LongToMinutes(_room->RoundTime * 1000));
        _timer.Set(*_room->ExpiresOn);
        _isProgressivePrize.Set(_room->HasProgressivePrize());
        _jackpot.Set(_room->CalculateJackpot());
        // The mark on the room isn't enough: its event has to be found, too.
        _hasPackMania.Set(_room->IsVureDuvid() &&
            Service<ICollectionsService>()->PackMania().GetEvent(_room->VureDuvidFixedEventId));
        _enableLocale.Set(Service<ILexaroProfileService>()->GameLanguages().size() > 1);
        _locale.Set(Service<ILexaroProfileService>()->PrimaryLanguage());
        // The answer may come after the popup is gone, hence the weak reference. The boosts are
        // read from the model that was sent with the request, not from _room, which may be another
        // one by then.
        TheArenas()->RefreshBoosts(_room, [self = Weak(this), requestedRoom = _room] {
            if (self) self->ShowBoosts(requestedRoom->Boosts);
        });
        LoadLeaderboard();
        // A score that was posted for the player's round in this room changes the standings; games
        // played elsewhere don't matter here.
        _connections += DomainEvents::RegisterDomainEventHandler<GamePostedEvent>([this](auto& event) {
            if (event.GameId == _room->GameId) LoadLeaderboard();
        });
        _connections += DomainEvents::RegisterDomainEventHandler<LexaroArenaUpdateEvent>(
            [this](auto& event) { UpdateRoom(event.Cards); });
    }

    void OnIntroComplete() override {
        Service<INavigationService>()->Preload(KindOf(*_room).View, nullptr);
        Service<ITriggerService>()->CheckTriggers({*KindOf(*_room).LobbyTrigger, Triggers::EnterAnyArenaLobby,
            EnumName(FtueSequences::ARENAS_SECOND)});
    }

    void OnDestroyed() override {
        // The boosts belong to the room's model, which can outlast the popup. Without this, a
        // boost would still be marked as selected although no popup shows it.
        if (_room) std::ranges::for_each(_room->Boosts, [](auto& boost) { boost->IsSelected = false; });
        ArenaPopupContent::OnDestroyed();
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rules, _roundTurns, _scoringRule, _roundTime, _timer, _locale, _enableLocale,
            _rows, _isLoading, _hasFailed, _boosts, _offersBoosts, _entryState, _entryCost, _pendingRanking,
            _isProgressivePrize, _jackpot, _invokePlay, _invokeLocale, _invokeInfo, _invokeInternetSync,
            _hasPackMania, _invokePackMania, _takesTickets, _tickets);
        ArenaPopupContent::Fields(binder);
    }

    // The boosts were loaded for the model that _room was at the time. UpdateRoom may have replaced it since.
    void ShowBoosts(const std::vector<Ref<LexaroArenaBoostsModel>>& boosts) {
        // Puts the same boost objects on the current model that the view shows, so that a
        // selection made in the view is also found through _room when a round is bought, and is
        // reset in OnDestroyed.
        _room->Boosts = boosts;
        _boosts.AddRange(boosts);
    }

    // Each update brings new models for all rooms. A different RoomId means that the player has entered the
    // room meanwhile, and that there are other standings to show.
    void UpdateRoom(const std::vector<Ref<LexaroArenaModel>>& rooms) {
        auto newRoom = std::ranges::find(rooms, _room->Id, [](auto& room) { return room->Id; });
        // If the update no longer has the room, the popup keeps its old model, and OnTick finds
        // out from that one when the room closes.
        if (newRoom == rooms.end() || *newRoom == _room) return;
        const auto oldRoom = std::exchange(_room, *newRoom);
        // The boosts are requested only once, in ProcessConfig, so the new model takes them over
        // together with the player's selection.
        _room->Boosts = oldRoom->Boosts;
        if (_room->RoomId != oldRoom->RoomId) LoadLeaderboard();
    }

    // Standings that are already on the screen stay there until new ones arrive, so the loading
    // sign and the error only appear while there are no rows. A null result means that the request
    // failed.
    void LoadLeaderboard() {
        _isLoading.Set(_rows.Count() == 0);
        TheArenas()->GetResults(_room, [self = Weak(this)](const Ref<LexaroArenaRewardsModel>& results) {
            if (!self) return;
            self->_isLoading.Set(false);
            self->_hasFailed.Set(!results && self->_rows.Count() == 0);
            if (!results) return;
            self->_rows.Clear();
            self->_rows.AddRange(results->Rows);
        });
    }

    // Other players can join until the room closes, so the player's final place is requested once more. If
    // that takes too long, the player is told the place that this popup shows.
    Routine ShowRoomClosed() {
        static constexpr double TimeoutSeconds = 3;
        Awaited<Ref<LexaroArenaRewardsModel>> results;
        TheArenas()->GetResults(_room, results.Callback());
        co_await Until([results] { return results.Ready(); }, TimeoutSeconds);
        // The player may have closed the popup during the wait.
        if (IsBeingClosed()) co_return;
        // Without an answer in time, after a failure, or if the answer has no row for the player,
        // ownRow stays null and the loop below takes the row from the rows on display.
        auto ownRow = results.Ready() && results.Result() ? results.Result()->GetSelf() : nullptr;
        for (auto row : _rows) {
            if (!ownRow && row->IsSelf) ownRow = row;
        }
        // A place counts only with a score: place 4 with 1200 points gives 4, but place 4 with 0
        // points gives 0, as does a player without a row.
        const int place = ownRow && ownRow->Score > 0 ? ownRow->Place : 0;
        // Stays true from here on. Otherwise OnTick would start the notice again as soon as this
        // routine has ended, because the room remains closed.
        _isBusy = true;
        Service<IPopupsService>()->OpenPopup(
            LexaroArenaOverPopup(place, {this, &LexaroArenaPopup::DestroyPopup}));
    }

    // Follows everything that can change without an event, such as the time, the player's tickets
    // and the state of the round. While a round is being entered or the notice is running, it
    // leaves the popup as it is.
    void OnTick() override {
        if (!_room || _isBusy || _closedNotice.IsRunning() || IsBeingClosed()) return;
        _room->Update(Now());
        if (!_room->CanPlay) {
            _closedNotice = Start(ShowRoomClosed());
            return;
        }
        const bool hasRound = LexaroArenaService::HasRound(*_room);
        // Only matters between rounds: GameId then still names the last game, whose result may be
        // waiting to be sent.
        _pendingRanking.Set(!hasRound && !_room->GameId.Empty() && _games->HasPendingAction(_room->GameId));
        auto cost = TheArenas()->GetEntryCost(*_room);
        if (cost != _entryCost.Value()) _entryCost.Set(cost);
        _entryState.Set(EntryState(hasRound, cost));
        // Boosts are bought along with a new round, so there are none on offer for one that is
        // under way.
        _offersBoosts.Set(!hasRound && _boosts.Count() > 0);
        const auto isTicket = [](auto& price) { return price && price->CommodityKey == "Tickets"; };
        // Checks both prices of the room and not cost, so that tickets are shown as a way to pay
        // even while GetEntryCost returns another price.
        _takesTickets.Set(!hasRound && (isTicket(_room->EntryCost) || isTicket(_room->EntryCostOverride)));
        _tickets.Set(Service<ILexaroProfileService>()->GetInventory("Tickets"));
    }

    // The order of the tests matters. A round under way is continued whatever the price, and a
    // quantity below 1 is free even if the price is a video. A price of 5 tickets gives PURCHASE,
    // and a video with quantity 1 gives VIDEOADS.
    static ArenaEntryState EntryState(bool hasRound, const Ref<HarbixCostModel>& cost) {
        using enum ArenaEntryState;
        if (hasRound) return PLAY;
        if (!cost || cost->Quantity < 1) return FREE;
        return cost->IsVideoAds() ? VIDEOADS : PURCHASE;
    }

    // Continues the round that is under way, or buys a new one. _isBusy blocks further taps until
    // the answer is there, so a double tap can't buy two rounds.
    void Play() {
        if (_closedNotice.IsRunning() || _isBusy) return;
        _isBusy = true;
        auto onEntered = [self = Weak(this)](bool entered) {
            if (!self) return;
            // A failed attempt frees the button for another try. After a successful one it stays
            // blocked while the popups are taken down.
            self->_isBusy = entered;
            if (!entered) return;
            Service<IPopupsService>()->DestroyAllPopups();
            Service<IPopupsService>()->ForceBlackOutFadeOutImmediately();
        };
        if (LexaroArenaService::HasRound(*_room)) {
            TheArenas()->NavigateGame(_room, onEntered);
        } else {
            TheArenas()->Purchase(_room, onEntered);
        }
    }

    // Tries again to send a result that is still waiting. Once it is posted, the GamePostedEvent
    // handler reloads the standings, and OnTick clears _pendingRanking when nothing is waiting any
    // more.
    void SendScore() {
        if (!NetworkHealthHelper::IsServerReachable()) {
            return NetworkHealthHelper::ShowNetworkTimeoutPopup();
        }
        _games->TryPostPendingGameActions(_room->GameId);
    }

    void ChooseLocale() {
        Service<IPopupsService>()->OpenPopup(
            Make<GameLanguagePopupContent::Config>([self = Weak(this)](GameLocale locale) {
                // The choice can arrive after this popup is gone.
                if (self) self->_locale.Set(locale);
            }));
    }

    Ref<LexaroArenaModel> _room;
    // True while a round is being entered, and once the player is told that the room has closed.
    bool _isBusy = false;
    // Runs ShowRoomClosed. It ends when another popup covers this one; OnTick starts it again afterwards.
    RoutineHandle _closedNotice;
    Observable<LocalizableString> _rules, _scoringRule;
    Observable<Text> _roundTime;
    Observable<int> _roundTurns;  // parameter {0} of _rules
    Observable<DateTime> _timer;
    Observable<GameLocale> _locale;
    Observable<bool> _enableLocale, _isLoading, _hasFailed, _offersBoosts, _hasPackMania;
    ObservableList<Ref<LexaroArenaRewardsRowModel>> _rows;
    ObservableList<Ref<LexaroArenaBoostsModel>> _boosts;
    Observable<ArenaEntryState> _entryState;
    Observable<Ref<HarbixCostModel>> _entryCost;
    Observable<bool> _pendingRanking;  // the player's last score hasn't reached the server yet
    Observable<bool> _isProgressivePrize;  // each round that is played adds to the prizes
    Observable<int> _jackpot;
    Observable<bool> _takesTickets;  // the next round can be paid with a ticket
    Observable<int> _tickets;
    Observable<Action<>> _invokePlay{{this, &LexaroArenaPopup::Play}};
    Observable<Action<>> _invokeLocale{{this, &LexaroArenaPopup::ChooseLocale}};
    // Looks up the room at the time of the tap, so it follows a model that UpdateRoom has swapped
    // in. The same goes for _invokePackMania.
    Observable<Action<>> _invokeInfo{
        [this] { Service<ITriggerService>()->CheckTrigger(*KindOf(*_room).InfoTrigger); }};
    Observable<Action<>> _invokeInternetSync{{this, &LexaroArenaPopup::SendScore}};
    Observable<Action<>> _invokePackMania{[this] {
        Service<IPopupsService>()->OpenPopup(
            VureDuvidController::MakeInfoPopup(_room->VureDuvidFixedEventId));
    }};
    Service<IGameDataService> _games;
    Connections _connections;
};

}

// The classes are local to this source file, so they can only be made known to the engine from
// here. A new view model of the lobby has to be added to the list.
void RegisterArenaLobby() {
    REGISTER_PARTS(
        LexaroArenaCardVM, LexaroArenaListVM, LexaroArenaRowVM, LexaroArenaBoostVM, LexaroArenaPopup);
}

}
