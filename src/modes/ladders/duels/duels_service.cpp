/*
 * Keeps the player's current duels ladder and supplies it to the lobby and to the duels screens. A
 * list of ladders comes from the disk cache or from the server; OnDuelsListReceived chooses one,
 * and SetCurrentLadder installs it and sets the timers for its end and for the waiting time.
 * Callers that can't be answered at once queue in _waitingCallers until a request has finished.
 * Actions that make the cached list out of date, such as a claim or a new duel, clear the cache.
 * While the stored match flag is set, RefreshDuels has the list of games updated before it asks
 * for the ladder.
 */
#include "modes/ladders/duels/duels_service.h"

#include "app/popups/api/toasts.h"
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/server_clock.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/feature_locks.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/events_lobby_service.h"
#include "modes/api/records/ladder_routes.h"
#include "modes/api/streamline_service.h"
#include "modes/ladders/duels/duels_styles.h"
#include "modes/ladders/duels/duels_summary.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/triggers/api/rules_hold.h"
#include "sdk/care/api/local_notifications.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

using Requests = Service<INetworkRequestService>;

static constexpr const char* LOCAL_PUSH_DUEL_TIMER_RESET = "duel_timer_reset";
static constexpr const char* FREE_DUEL_READY_TPS_ID = "5b0e7c52-3f1d-4a86-9d27-c41f08a6e3b9";
static constexpr const char* DUELS_BADGE_CATEGORY = "duels";

static CacheKey LeaderboardCache() {
    return {"DuelsLeaderboardCachekey", 1};
}
// DuelsMatchmaking sets this flag when an opponent is found. It is a stored preference, so it is
// still there after a restart, which LoadDuelsData relies on.
static bool IsMatched() {
    return PlayerPrefsProxy::GetBool(MATCHED_WITH_USER_PREF);
}

Ref<DuelsLeaderboardService> TheDuels() {
    return Service<IDuelsLeaderboardService>().Get().As<DuelsLeaderboardService>();
}

void DuelsLeaderboardService::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { NotifyLobby(); });
    // May be raised repeatedly without harm, since LoadDuelsData returns at once if there is a
    // ladder, a running request or a lock.
    _connections +=
        DomainEvents::RegisterDomainEventHandler<FeatureLockEvent>([this](auto&) { LoadDuelsData(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) {
        // If the player has reached the level on another device, there is no FeatureLockEvent.
        if (_wasLocked) LoadDuelsData();
    });
    // Continues what RefreshDuels has postponed.
    _connections += DomainEvents::RegisterDomainEventHandler<GamesListUpdatedEvent>([this](auto&) {
        // Without a waiting caller the flag stays set, so that the next RefreshDuels still updates
        // the games first.
        if (!IsMatched() || _waitingCallers.empty()) return;
        // Has to be cleared before the call, or RefreshDuels would postpone itself again.
        PlayerPrefsProxy::PutBool(MATCHED_WITH_USER_PREF, false);
        RefreshDuels();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        // The flag and the cache are stored outside this object, so without this they would still
        // be there for the next session.
        PlayerPrefsProxy::PutBool(MATCHED_WITH_USER_PREF, false);
        ClearCache();
    });
    _connections += GameConsole::AddCallback("ftue-duels-stop", [this] { StopDuelsFtue(); }, "");
    Service<IEventsLobbyService>()->RegisterLobbyEventService(*this);
    LoadDuelsData();
}

// The rules that come with the current ladder take precedence over the general settings.
Ref<DuelModuleConfig> DuelsLeaderboardService::Config() const {
    if (_current && _current->ConfigOverride) return _current->ConfigOverride;
    return Settings::DuelRules();
}

// ---- The ladder ----

void DuelsLeaderboardService::ClearCache() {
    Service<DiskBasedCache>()->Remove(LeaderboardCache());
}

void DuelsLeaderboardService::LoadDuelsData() {
    // Noted before the early return, because the handler of LexaroProfileEvent uses it to decide
    // whether loading has to be tried again.
    _wasLocked = IsLocked();
    if (_current || !_pendingRequest.expired() || _wasLocked) return;
    if (IsMatched()) {
        // The program has ended in the middle of a duel, so the cached ladder is out of date.
        PlayerPrefsProxy::PutBool(MATCHED_WITH_USER_PREF, false);
        ClearCache();
    }
    if (auto cachedList = Service<DiskBasedCache>()->Get<Ref<LexaroTreeClimbResponse>>(LeaderboardCache())) {
        // A cached list goes through the same selection as a fresh one, so eligibility and dates
        // are judged by the present state and not by that of the time when it was stored.
        OnDuelsListReceived(*cachedList);
    }
    if (_current && !_current->HasExpired()) {
        NotifyLobby();
    } else {
        // If the cached ladder has ended, the server has already moved its prizes to the inbox.
        RefreshDuels();
    }
}

// Calls back immediately if a ladder is there, no refresh is demanded and no request is running.
// Otherwise the caller waits, even without forceRefresh, because the running request may replace
// the ladder. The callback can get null if there is no ladder to show.
void DuelsLeaderboardService::GetCurrentDuels(Answer<Ladder> callback, bool forceRefresh) {
    const bool isRequestRunning = !_pendingRequest.expired();
    if (_current && !forceRefresh && !isRequestRunning) return callback(_current);
    _waitingCallers.push_back(std::move(callback));
    RefreshDuels();
}

// All waiting callers get the answer.
void DuelsLeaderboardService::RefreshDuels() {
    static constexpr double RetrySeconds = 60;
    if (!_pendingRequest.expired()) return;
    if (IsMatched()) {
        // The result of a duel is still open, so the list of games is updated first. After that,
        // GamesListUpdatedEvent leads back here.
        ClearCache();
        Service<IGameDataService>()->Refresh();
        // The callers stay in the queue, and the handler of GamesListUpdatedEvent recognizes by
        // them that a refresh is due.
        return;
    }
    // The handler of the answer owns this token, and _pendingRequest only observes it. If the
    // handler is discarded without being called, the token expires and a new request is possible.
    auto pendingRequest = std::make_shared<char>();
    _pendingRequest = pendingRequest;
    Requests()->SendNetworkRequest(Api::ListDuels(),
        [self = Weak(this), pendingRequest](const Ref<ResponseOf<LexaroTreeClimbResponse>>& answer) {
            if (!self) return;
            // The token is still alive while the handler runs. Without this reset, a callback
            // below that asks for a refresh would be taken for one that joins a running request.
            self->_pendingRequest.reset();
            if (answer->IsSuccess && answer->Data) {
                Service<DiskBasedCache>()->Set(LeaderboardCache(), answer->Data);
                self->OnDuelsListReceived(*answer->Data);
            } else {
                self->Log().Error(Concat("OnDuelsListReceived() ERROR:",
                    answer->Error ? answer->Error->Message : Text("no error message")));
                // After a failure the old ladder stays. If it is still running, the timer for its
                // end remains in place; if it has ended, that timer has been used up, so another
                // attempt is scheduled here.
                if (self->_current && self->_current->HasExpired()) self->RefreshAfter(RetrySeconds);
            }
            self->NotifyLobby();
            // The queue is emptied before the calls, so a callback that asks again enters a new
            // queue and doesn't change the one being iterated. After a failure the callers get the
            // previous ladder, or null.
            for (auto& callback : std::exchange(self->_waitingCallers, {})) callback(self->_current);
        });
}

// The earliest ladder that is running, or that has prizes to claim, becomes the current one.
void DuelsLeaderboardService::OnDuelsListReceived(const LexaroTreeClimbResponse& list) {
    auto self = Service<ILexaroProfileService>()->Self();
    // Without the profile's data the list is ignored, and the current ladder stays.
    if (!self->Dto) return;
    auto trees = list.Trees;
    std::erase_if(
        trees, [&](auto& tree) { return !tree || !RulesHold(tree->EligibilityRules, self->UserId); });
    // Ladders with the same start are ordered by score and then by weight: of two that start
    // together, one with score 0 comes before one with score 2. If all three are equal, the
    // server's order is kept.
    std::ranges::stable_sort(
        trees, {}, [](auto& tree) { return std::tuple(tree->StartDate, tree->CurrentScore, tree->Weight); });
    if (trees.empty()) {
        Log().Error("OnDuelsListReceived() ERROR: Was unable to find any tiers for this user. [0]");
    }
    // The list is sorted by start, so the first ladder that starts later than now is also the
    // nearest one.
    auto upcoming = std::ranges::find_if(trees, [](auto& tree) { return tree->StartDate > Now(); });
    if (upcoming != trees.end()) NextEventTime = (*upcoming)->StartDate;
    for (auto& tree : trees) {
        auto ladder = Make<DuelsLeaderboardModel>(*tree);
        if (ladder->Active() || ladder->HasUnclaimedRewards()) return SetCurrentLadder(ladder);
    }
    SetCurrentLadder(nullptr);
}

void DuelsLeaderboardService::SetCurrentLadder(Ladder ladder) {
    Service<IIngameBadgesService> badges;
    // The new ladder is in place before the Schedule methods run, because both read _current. With
    // null they only cancel what was set for the old ladder. The old badge is removed under the
    // old ladder's own id.
    if (auto old = std::exchange(_current, ladder)) {
        badges->RemovePending(DUELS_BADGE_CATEGORY, old->TreeId);
        old->Dispose();
    }
    ScheduleCooldownEnd();
    ScheduleNextLadder();
    PendingEventRewardsChangedEvent::Raise();
    if (!ladder) return;
    badges->AddPending(DUELS_BADGE_CATEGORY, ladder->TreeId);
    _dlcController.LoadModel(AssetConfig(ladder->AssetConfig.assetName, DuelsStylePath(ladder->StyleID())));
    if (!ladder->MatchHistoryIds.empty()) {
        // Requests the opponents of the won duels ahead of time. Nothing here waits for the
        // answer, hence the null callback.
        Service<ILexaroPlayerService>()->GetPlayers(ladder->MatchHistoryIds, nullptr);
    }
}

// When the current ladder ends, the next one is requested.
void DuelsLeaderboardService::ScheduleNextLadder() {
    // Dropped in any case, so that no timer of the previous ladder remains if the new one has no
    // end.
    _eventTimeout.Dispose();
    if (_current && _current->HasExpirationDate() && !_current->HasExpired()) {
        // The extra second makes sure that the ladder is over when the request goes out: 90
        // seconds before the end, the timer is set to 91.
        RefreshAfter((_current->ExpireTime() - Now()).TotalSeconds() + 1);
    }
}

// The end of a ladder and the retry after a failure share this one timer, so setting it for one
// replaces the other.
void DuelsLeaderboardService::RefreshAfter(double seconds) {
    _eventTimeout = TickerTimeout(seconds, [this] { RefreshCurrentDuels(); });
}

// Needs a current ladder. The handler keeps the ladder it was called for, so a late answer can't
// update another one that has become current in the meantime. onDone is called after a failure
// too, but not if the service is gone.
void DuelsLeaderboardService::AcknowledgePosition(Answer<> onDone) {
    Requests()->SendNetworkRequest(Api::AcknowledgeDuels(_current->TreeId),
        [self = Weak(this), ladder = _current, onDone = std::move(onDone)](const auto& answer) {
            if (!self) return;
            if (answer->IsSuccess && answer->Data && answer->Data->Tree) {
                // The temporary model only carries the new values. The existing ladder and its
                // rows stay, so views bound to them remain valid.
                ladder->UpdateLeaderboardModel(DuelsLeaderboardModel(*answer->Data->Tree));
                self->ClearCache();
                DuelsUpdatedEvent::Raise();
            } else {
                self->Log().Error(Concat("OnDuelsAcknowledged() ERROR:",
                    answer->Error ? answer->Error->Message : Text(" Data is null or tree is null.")));
            }
            onDone();
            self->NotifyLobby();
        });
}

// ---- Prizes ----

Function<void(const Ref<ResponseOf<TreeClimbRewardResponse>>&)> DuelsLeaderboardService::CreateRewardHandler(
    Answer<Rewards> callback) {
    // Shared by the claim of a single prize and by both ways of completing a ladder. The cache is
    // cleared even after a failed answer, so the next start can't show a claimed prize as open.
    // The caller gets the rewards before the lobby is notified.
    return [self = Weak(this), callback = std::move(callback)](
               const Ref<ResponseOf<TreeClimbRewardResponse>>& answer) {
        if (!self) return;
        self->ClearCache();
        callback(TreeClimbHelper::OnTreeClimbRewardResponse(answer));
        self->NotifyLobby();
        PendingEventRewardsChangedEvent::Raise();
    };
}

void DuelsLeaderboardService::ClaimPosition(
    const Text& treeId, const Text& rewardKey, Answer<Rewards> callback) {
    Requests()->SendNetworkRequest(
        Api::ClaimDuelPrize(treeId, rewardKey), CreateRewardHandler(std::move(callback)));
}

void DuelsLeaderboardService::CompleteLeaderboard(const Text& treeId, Answer<Rewards> callback) {
    Requests()->SendNetworkRequest(Api::CompleteDuels(treeId), CreateRewardHandler(std::move(callback)));
}

// Needs a current ladder, which StopDuelsFtue checks before the call.
void DuelsLeaderboardService::ForceCompleteLeaderboard(Answer<Rewards> callback) {
    Requests()->SendNetworkRequest(
        Api::ForceCompleteDuels(_current->TreeId), CreateRewardHandler(std::move(callback)));
}

void DuelsLeaderboardService::StopDuelsFtue() {
    using enum FtueSequences;
    for (auto sequence : {DUELS, EVENTSLOBBY_B_LEVELUNDER5_UNLOCKEDDUELS, EVENTSLOBBY_DUELS_UNLOCKED,
             EVENTSLOBBY_E_LEVELOVER5_DUELSCARD, EVENTSLOBBY_PROACTIVEHINT_DUELS}) {
        Service<ITriggerService>()->FtueCompleteSequence(sequence);
    }
    if (_current) {
        // The refresh waits for the answer, because a list requested earlier could still contain
        // the ladder that is being completed.
        ForceCompleteLeaderboard([](const Rewards&) {
            TheDuels()->RefreshCurrentDuels();
            DuelsUpdatedEvent::Raise();
        });
    }
    LogInfo().Message("Duels FTUE stopped");
}

// ---- The waiting time between two duels ----

void DuelsLeaderboardService::ScheduleCooldownEnd() {
    Service<ILocalNotificationService> notifications;
    // The old notification is removed first, since the waiting time may have changed or there may
    // be none any more.
    notifications->Clear(LOCAL_PUSH_DUEL_TIMER_RESET);
    if (!_current || _current->IsFree()) return _cooldownTimeout.Dispose();
    const DateTime end = _current->CooldownExpireTime();
    // The timer serves the running program with a toast, and the notification below is set for the
    // same moment. In streamline mode only the timer is set.
    _cooldownTimeout = TickerTimeout((end - Now()).TotalSeconds(), [this] { OnCooldownOver(); });
    if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) return;
    const LocalizableString message{"LOCAL_PUSH_DUEL_TIMER_RESET"_text};
    notifications->Set(LOCAL_PUSH_DUEL_TIMER_RESET, end, message.Localize(),
        IDeepLinkService::FormatDeepLink(
            FREE_DUEL_READY_TPS_ID, TopLevelRoute::DUELS_EVENT_MATCH_START_POPUP));
}

void DuelsLeaderboardService::OnCooldownOver() {
    auto toast = Make<LexaroToastModel>();
    toast->Priority = ToastPriorities::DUEL_COOLDOWN_OVER;
    // The ladder exists here, because SetCurrentLadder reschedules on each change and thereby
    // drops this timer when there is no ladder.
    toast->RefId = _current->TreeId;
    toast->Theme = ToastUITheme::DUELS;
    toast->ToastType = ToastType::Duel;
    toast->ToastMessage = ToastMessage::DUEL_COOLDOWN_FINISHED;
    toast->ToastSelected = [] { Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::DUELS_LOBBY); };
    Service<IToastService>()->QueueToast(toast);
    NotifyLobby();
}

// DuelsMatchmaking calls this when the server has created a game. The cooldown has to be reset
// before ScheduleCooldownEnd, which reads its new end.
void DuelsLeaderboardService::ResetNextEntryCooldown() {
    if (!_current) return;
    ClearCache();
    _current->ResetCooldown();
    ScheduleCooldownEnd();
    NotifyLobby();
}

// Needs a current ladder when it is called.
void DuelsLeaderboardService::PayAhead(Ref<PayAheadRequest> request, Answer<bool> callback) {
    Requests()->SendNetworkRequest(Api::PayAheadInDuels(std::move(request), _current->TreeId),
        [self = Weak(this), callback = std::move(callback)](const auto& answer) {
            // The ladder may have gone while the request was running, so it is checked again. The
            // callback gets false even if the service itself is gone, so the caller isn't left
            // waiting.
            if (!self || !self->_current || !answer->IsSuccess || !answer->Data) return callback(false);
            for (auto& tree : answer->Data->Trees) {
                // The answer can list several ladders, and only the entry with the current
                // ladder's key may change its date.
                if (tree->Key == self->_current->TreeId) self->_current->UpdateNextEntryDate(*tree);
            }
            self->ClearCache();
            // Follows the new entry date, or the timer and the notification would still be set for
            // the old one.
            self->ScheduleCooldownEnd();
            self->NotifyLobby();
            callback(true);
        });
}

Ref<IModeSummary> DuelsLeaderboardService::ShowMatchSummary(
    const DuelsMatchSummaryModel& model, Engine::Node& parent) {
    return ShowDuelsMatchSummary(model, parent);
}

// ---- The tile in the events lobby ----

bool DuelsLeaderboardService::IsLocked() const {
    return Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::DUELS);
}
// The pending entry is added by SetCurrentLadder under the ladder's id.
bool DuelsLeaderboardService::GetIsNew() const {
    return _current && Service<IIngameBadgesService>()->IsPending(DUELS_BADGE_CATEGORY, _current->TreeId);
}
void DuelsLeaderboardService::OnActiveClicked(EventsLobbyContainerId) {
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_DUELS_MATCH_START);
}

Text DuelsLeaderboardService::GetDescriptionText() const {
    return "EVENTS_LOBBY_DUELS_DESCRIPTION"_text.Localize();
}

// Needs a current ladder. The tile shares the ladder's progress model, so the progress that
// UpdateLeaderboardModel sets shows up in it without a new tile.
Ref<EventConfigModel> DuelsLeaderboardService::GetEventConfigModel() {
    auto tile = Make<EventConfigModel>();
    tile->ProgressModel = _current->ProgressModel;
    tile->CooldownModel = _current->CooldownModel;
    tile->RewardsPendingToCollect = NumberOfPendingRewards();
    // Without a chest in the completion prize, the tile's reward fields keep their defaults.
    if (auto& chest = _current->CompletionTier->Chest) {
        tile->Reward = chest->GetBestIcon(1);
        tile->RewardCategory = chest->Category();
    }
    // A ladder that has ended can still be current because of its prizes. It gets an empty timer
    // instead of one that has run out.
    tile->TimerModel = _current->HasExpired() ? Make<TimerModel>() : _current->TimerModel;
    return tile;
}

}
