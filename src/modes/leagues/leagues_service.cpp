/*
 * Keeps the player's league in step with the server and leads the player from one week to the
 * next. Tiers and standings are fetched separately and may arrive in either order; nothing is
 * published until both are there. When a week has ended, lobby visits, closed popups and the
 * league's own views all lead to one rollover, which asks the server for the result, shows it and
 * then moves on to the new status. _requestingRollover marks a rollover that is on its way, and
 * _rolloverAnswer holds its result until the player has seen it.
 */
#include "modes/leagues/leagues_service.h"

#include "app/popups/api/interruptions.h"
#include "app/startup/environment_config.h"
#include "base/json.h"
#include "education/api/ftue_service.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/progression.h"
#include "modes/api/records/arena_routes.h"
#include "modes/api/records/leagues.h"
#include "modes/api/records/settings.h"
#include "modes/api/streamline_service.h"
#include "modes/api/triggers.h"
#include "modes/leagues/register.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "sdk/analytics/api/records/client_events.h"
#include "sdk/care/api/local_notifications.h"
#include "social/api/inbox_model.h"
#include "social/api/inbox_service.h"
#include "social/api/records/profile.h"

namespace Lexaro {

namespace {

constexpr const char* SILENT_ROLLOVER_KEY = "forceSilentRollover";  // 0: the player isn't shown the result
constexpr const char* LEAGUE_OVER_TPS_ID = "6f1d3c52-8a47-4e09-b3d6-2c95e07a41f8";

// Compares tier ids: from 2 to 3 is "promoted", from 3 to 2 "relegated", and from 3 to 3 "safe".
const char* OutcomeOf(int previousTier, int currentTier) {
    if (previousTier < currentTier) return "promoted";
    return previousTier > currentTier ? "relegated" : "safe";
}

// Carries the tier in which the week was played, not the one reached. The outcome tells in which
// direction the player went from there.
struct LeaguePeriodEndedEvent : AnalyticsEvent {
    int TierId;
    Text Outcome;

    LeaguePeriodEndedEvent(int previous, int current)
        : TierId(previous), Outcome(OutcomeOf(previous, current)) {}
    Text GetAnalyticsEventName() const override { return "leagues_period_ended"; }
    int GetPriority() const override { return 0; }
    bool TrackMarketing() const override { return true; }
    Value::Map ToEventSpec() const override { return {{"tier_id", TierId}, {"outcome", Outcome}}; }
    Value GetDefaultValue() const override { return Outcome; }
};

// Sends the request. `onAnswer` gets the answer's data, or null if the request has failed.
template <class R>
void SendRequest(TypedRequest<R> request, std::type_identity_t<Function<void(const Ref<R>&)>> onAnswer) {
    // R is deduced from the request alone, because type_identity_t keeps the callback out of the
    // deduction. That is what lets callers pass a plain lambda.
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [onAnswer = std::move(onAnswer)](const Ref<ResponseOf<R>>& answer) {
            onAnswer(answer->IsSuccess ? answer->Data : nullptr);
        });
}

// Counts the trophies in the player's inventory, which can differ from the count in the league
// status. The event handlers use such differences to notice that the standings are out of date.
int TrophiesOwned() {
    return Service<ILexaroProfileService>()->GetInventory(CommodityKeys::LEXARO_TROPHIES);
}

}

static void RegisterLeaguesService() {
    // One object is registered under three types, so that all users share the same league and the
    // same rollover flags.
    auto service = Make<LeaguesService>();
    CommonServiceFactory::Register<LeaguesService>(service);
    CommonServiceFactory::Register<ILeaguesService>(service);
    CommonServiceFactory::Register<ICommonLeagueService>(service);
}

// ---- The start ----

void LeaguesService::Init() {
    // The setting of the console command "leagues-force-silent-rollover" ends with the session.
    if (EnvironmentConfig::Current != Environment::PREVIEW) PlayerPrefsProxy::PutInt(SILENT_ROLLOVER_KEY, 1);
    // Subscribes before the two requests go out, so that no event is missed while they are
    // pending.
    SubscribeToEvents();
    AddConsoleCommands();
    LoadTiers();
    UpdateLeaderboard();
}

void LeaguesService::SubscribeToEvents() {
    _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& e) {
        if (e.Route != NavigationRoute::LOBBY) return;
        // The state is still INITIALIZING if an answer of the server was lost.
        if (State() == LeagueState::INITIALIZING && e.View != NavigationViews::LOBBY_HOME) {
            // Asks for both again, since the state doesn't tell whether the tiers or the standings
            // were lost. A visit to the home page doesn't repeat the requests.
            LoadTiers();
            UpdateLeaderboard();
        }
        // These pages show the player's rank, which rivals can take at any time.
        const bool showsRank =
            e.View == NavigationViews::LOBBY_ARENA || e.View == NavigationViews::LOBBY_EVENTS;
        if (showsRank && State() == LeagueState::ONGOING) UpdateLeaderboard();
        // Put off with a zero timeout, so that it doesn't open popups from within the handling of
        // the navigation itself.
        _openTimer = TickerTimeout(0, [this, view = e.View] {
            // The league's own page opens the league at once. Other lobby pages only give an ended
            // week a chance to roll over.
            if (view == NavigationViews::LOBBY_LEAGUES) {
                OpenLeague();
            } else {
                TryRollover();
            }
        });
    });
    _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([this](auto& e) {
        // RollOver and ShowOutcome give up when another popup is open. This is the occasion on
        // which they get their next try.
        if (e.Popups.empty() && _league->Status.IsLeagueEnded()) {
            _openTimer = TickerTimeout(0, [this] { TryRollover(); });
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) {
        // Compares with the count noted at the last request, so one change causes one request:
        // going from 40 to 45 asks once, and further profile events at 45 do nothing.
        // PublishStatus updates the profile too, so without this test an update could set off the
        // next.
        if (State() == LeagueState::ONGOING && TrophiesOwned() != _trophiesOwned) UpdateLeaderboard();
    });
    // The prizes of an arena are shown before the server hears that they are claimed. So the table that was
    // requested when the player's trophies changed may not have them yet.
    _connections += DomainEvents::RegisterDomainEventHandler<InboxUpdatedEvent>([this](auto&) {
        // Compares with the server's count, unlike the handler above. That one has already noted
        // the new inventory and would see no change here.
        if (State() == LeagueState::ONGOING && TrophiesOwned() != _league->Status.Trophies()) {
            UpdateLeaderboard();
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<FeatureLockDeltaEvent>([this](auto& e) {
        // The state depends on the lock, and fresh standings lead to PublishStatus, which tells
        // the views about it.
        if (e.Feature == FeatureLocks::LEAGUES) UpdateLeaderboard();
    });
}

void LeaguesService::LoadTiers() {
    // Two steps, first the manifest from the server and then the themes from the assets; a tier
    // needs both. If either fails, no tiers are created and the next lobby visit can try again
    // while the state is INITIALIZING.
    SendRequest(Api::ListLeagueTiers(), [self = Weak(this)](auto& manifest) {
        if (!self || !manifest) return;
        // The load's connection is kept in the service's own _connections, on which the plain
        // service pointer in the callback relies. The callback also holds the manifest until the
        // themes are there.
        self->_connections += Service<IAssetService>()->LoadAsset<LeagueTiersRepositoryR15>(
            {"LeagueTiersRepositoryR15", "dlc/leaguetiersr15/shared.ab"},
            [service = self.Get(), manifest](auto& themes) {
                service->_themes = themes;
                if (service->_themes) service->CreateTiers(*manifest);
            },
            "LeagueTiers");
    });
}

void LeaguesService::CreateTiers(const LeagueTiersManifest& manifest) {
    AvailableTiers.clear();
    // Ids have to run from 0 without a gap. With 0, 1, 2 and 4 the loop ends at 3, so tier 4 is
    // left out and tier 2 is marked as the last one.
    for (int id = 0; manifest.Tiers.Contains(id); ++id) {
        auto theme = std::ranges::find(_themes->Config, id, &LeagueTierTheme::Id);
        // A tier without a theme is skipped, but the loop goes on with higher ids. The list can
        // thus have gaps, which FindTier allows for.
        if (theme == _themes->Config.end()) {
            Log().WithDimension("tier_id", id).Warn("League tier not found, removing...");
        } else {
            AvailableTiers.push_back(
                Make<LeaguesTierModel>(id, !manifest.Tiers.Contains(id + 1), manifest.Tiers.Get(id), *theme));
        }
    }
    // Standings that came before the tiers couldn't be published, so this makes up for it. The
    // rollover is tried next because their week may be over already.
    PublishStatus();
    TryRollover();
}

// If this client doesn't know the tier yet, the next lower one stands in for it.
Ref<LeaguesTierModel> LeaguesService::FindTier(int tierId) const {
    // Searches from the highest tier down, which needs the ascending order from CreateTiers. With
    // tiers 0 to 3, id 5 finds tier 3; with an empty list the result is null.
    auto found = std::ranges::find_if(
        AvailableTiers.rbegin(), AvailableTiers.rend(), [&](auto& tier) { return tier->TierId <= tierId; });
    return found == AvailableTiers.rend() ? nullptr : *found;
}

Ref<LeaguesTierModel> LeaguesService::ReachedTier() const {
    // During a rollover _league still stands for the ended week, so the new tier has to come from
    // the server's answer.
    return _rolloverAnswer ? FindTier(_rolloverAnswer->CurrentStatus->Tier) : _league->Tier;
}

OrderedMap<int, Ref<LexaroLeagueTierDto>> LeaguesService::GetAllTiers() {
    OrderedMap<int, Ref<LexaroLeagueTierDto>> tiers;
    for (auto& tier : AvailableTiers) tiers.Add(tier->TierId, tier->Dto);
    return tiers;
}

// ---- The running week ----

LeagueState LeaguesService::State() const {
    // Without a tier the other tests would have nothing to go by. The result then only tells
    // whether the service has started.
    if (!_league->Tier) return IsInitialized() ? LeagueState::INITIALIZING : LeagueState::NONE;
    // The lock comes before the end of the week, so a locked league whose week has ended is LOCKED
    // and not OVER. The rollover therefore tests IsLeagueEnded() itself instead of this state.
    if (Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::LEAGUES)) return LeagueState::LOCKED;
    return _league->Status.IsLeagueEnded() ? LeagueState::OVER : LeagueState::ONGOING;
}

void LeaguesService::UpdateLeaderboard() {
    // Noted when the request is sent, not when it is answered, so profile events in between don't
    // send the same request again.
    _trophiesOwned = TrophiesOwned();
    SendRequest(Api::GetLeagueStandings().With("startRank", "0").With("pageSize", "100"),
        [self = Weak(this)](auto& standings) {
            // During a rollover, the final standings stay until the player has seen them.
            if (!self || !standings || self->_rolloverAnswer) return;
            // Has to be read before ApplyStandings, which sets the status.
            const bool isFirst = !self->_league->Status.Dto;
            self->ApplyStandings(*standings);
            // The week may have ended while the player was away. Later standings don't need this,
            // since navigation and closing popups try the rollover from then on.
            if (isFirst) self->TryRollover();
        });
}

void LeaguesService::ApplyStandings(const LeagueLeaderboardResponse& standings) {
    // An answer without a leaderboard empties the table instead of leaving old rows in it.
    _league->SetLeaderboard(standings.Leaderboard ? *standings.Leaderboard : LeaderboardResponse());
    // An answer without a status keeps the previous one, so the table can be renewed on its own.
    if (standings.Status) _league->Status = {standings.Status, standings.LastUpdateBeforeRollover};
    PublishStatus();
}

// Every change of the status or the tiers comes through here. It does nothing until both are
// known, and the views hear of a change only after the tier, the profile and the notification are
// up to date.
void LeaguesService::PublishStatus() {
    const auto& status = _league->Status;
    if (!status.Dto) return;
    // Looked up anew each time, because the status may name another tier and CreateTiers may have
    // replaced the tier objects.
    _league->Tier = FindTier(status.TierId());
    if (!_league->Tier) return;
    Service<ILexaroProfileService> profile;
    // The profile is touched only if a value differs, which spares needless updates of the profile
    // and the header.
    if (profile->Self()->Trophies != status.Trophies() || profile->Self()->LeagueTierId != status.TierId()) {
        profile->UpdateLeagueStatus(status.Trophies(), status.TierId());
        Service<IRewardService>()->UpdateHeader();
    }
    ScheduleNotification();
    // Both signals are needed: the change on the model reaches views bound to the league, such as
    // the table, and the event reaches those that look the league up in the service.
    _league->RaiseChange();
    LeagueStatusUpdatedEvent::Raise();
}

void LeaguesService::ScheduleNotification() {
    const auto end = _league->Status.EndDate();
    // Only a running week with a known end gets a notification. A locked league gets none, as its
    // state isn't ONGOING.
    if (State() != LeagueState::ONGOING || !end ||
        Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
        return;
    }
    // Comes ten minutes after the end: a week that ends at 12:00 is announced at 12:10.
    Service<ILocalNotificationService>()->Set("next_league_start", end->AddMinutes(10),
        "LOCAL_PUSH_NEXT_LEAGUE_START"_text.Localize(),
        IDeepLinkService::FormatDeepLink(LEAGUE_OVER_TPS_ID, TopLevelRoute::GAME_TYPES_LOBBY));
}

void LeaguesService::OpenLeague() {
    // An ended week is tested first and shows its result instead of the table. Starting twice does
    // no harm, since StartLeagueRollover ignores a call while a request is on its way.
    if (_league->Tier && _league->Status.IsLeagueEnded()) {
        TryCompleteFTUE();
        StartLeagueRollover();
        return;
    }
    // Covers a locked league and one whose data hasn't arrived. The player then gets an
    // explanation from the trigger, not a popup without content.
    if (State() != LeagueState::ONGOING) {
        Service<ITriggerService>()->CheckTrigger(
            Triggers::ClickInfoLeagues, /*callback=*/nullptr, /*allowDynamic=*/false);
        return;
    }
    // The popup opens with the standings at hand and doesn't wait for these. They reach it through
    // the change signals once they arrive.
    UpdateLeaderboard();
    Service<IPopupsService>()->OpenPopup(Make<PopupConfig>("LeaguePopupContent", LEAGUE_VIEWS));
}

// ---- The end of a week ----

void LeaguesService::TryCompleteFTUE() {
    // The result of the week takes the place of the table that the sequence would lead to, so the
    // sequence is completed here.
    if (State() == LeagueState::OVER &&
        Service<IFtueService>()->IsSequenceAvailable(FtueSequences::LEAGUES)) {
        Service<ITriggerService>()->FtueCompleteSequence(FtueSequences::LEAGUES);
    }
}

void LeaguesService::TryRollover() {
    // Many events lead here. Stopping the earlier routine first leaves at most one waiting for a
    // quiet moment.
    _rolloverRoutines.StopAll();
    if (_league->Tier && _league->Status.IsLeagueEnded()) _rolloverRoutines.Start(RollOverOnceQuiet());
}

// Starts the rollover when the player is only browsing in the lobby.
Routine LeaguesService::RollOverOnceQuiet() {
    using enum NavigationViews;
    static constexpr NavigationViews quietViews[] = {
        LOBBY_STORE, LOBBY_HOME, LOBBY_TILES, LOBBY_SOCIAL, LOBBY_ARENA, LOBBY_EVENTS, LOBBY_GAME_ROOMS};
    // Waits for as long as it takes. Both conditions must hold at the same time: the player may be
    // interrupted, and the current view is one of those listed. LOBBY_LEAGUES isn't among them, as
    // it starts the rollover by itself.
    co_await Until([] {
        return MayInterruptPlayer() &&
            std::ranges::count(quietViews, Service<INavigationService>()->Current()->View);
    });
    // The player may have opened the league meanwhile, which also starts the rollover.
    if (_league->Status.IsLeagueEnded()) StartLeagueRollover();
}

void LeaguesService::StartLeagueRollover() {
    // A second call while a request is on its way does nothing, so the server isn't asked twice
    // for the same week.
    if (_requestingRollover || !_league->Tier) return;
    // The server has already answered, but the result hasn't been seen to its end. It is shown
    // again without another request.
    if (_rolloverAnswer) return ShowOutcome();
    // Stays set through the inbox query, the popup about trophies and the request itself. Each way
    // out has to clear it, or no later rollover could start.
    _requestingRollover = true;
    // The week's own dates bound the search for inbox trophies. A missing date is passed as the
    // earliest possible one.
    const auto status = _league->Status.Dto;
    Service<IInboxService>()->GetArenaTrophies(/*allowCached=*/false,
        status->StartDate.value_or(DateTime::Min()), status->EndDate.value_or(DateTime::Min()),
        [self = Weak(this)](int trophies) {
            if (self && self->_requestingRollover) self->RollOver(trophies);
        });
}

// Trophies that are still in the inbox count for the week that has ended, which the player is told first.
void LeaguesService::RollOver(int inboxTrophies) {
    const bool isSilent = IsRolloverSilent(inboxTrophies);
    // With nothing to tell beforehand the request goes out at once. With 30 trophies in the inbox
    // and no reason for silence, the popup about them comes first.
    if (isSilent || inboxTrophies == 0) return RequestEndLeagueData(isSilent);
    if (!IsAllQuiet()) {
        // PopupServiceChangedEvent starts the rollover again when the other popup has closed.
        _requestingRollover = false;
        return;
    }
    // The popup calls this when it is destroyed, so the request follows however the player closes
    // it. The flag is tested again because the attempt may have been given up by then.
    auto config = Make<LeagueOverConfig>(inboxTrophies, [self = Weak(this)] {
        if (self && self->_requestingRollover) self->RequestEndLeagueData(/*isSilent=*/false);
    });
    Service<IPopupsService>()->OpenPopup(
        std::move(config), /*forceNew=*/false, [self = Weak(this)](PopupContent* opened) {
            if (!opened && self) self->_requestingRollover = false;  // a later occasion tries again
        });
}

// Whether the rollover takes place without showing the player how the week has ended.
bool LeaguesService::IsRolloverSilent(int inboxTrophies) const {
    const auto& status = _league->Status;
    // A negative setting turns this test off. With 14 days and a server time of the 20th, the
    // limit is the 6th: a player last active on the 5th counts as inactive, one active on the 7th
    // doesn't. An unknown last time doesn't count as inactive.
    const int days = Settings::HideArenaDemotionInactiveDays();
    const bool isInactive = days >= 0 && status.LastTimePlayed &&
        Clock::Instance()->ServerTime().AddDays(-days) > *status.LastTimePlayed;
    // A missing setting reads as 1, so silence is forced only after a 0 has been stored.
    const bool isForced = PlayerPrefsProxy::GetInt(SILENT_ROLLOVER_KEY, 1) == 0;
    // Trophies in the inbox are enough to make the result worth showing, even if the status has
    // nothing to show.
    const bool hasNothingToShow = !status.CanShowEndOfLeague() && inboxTrophies == 0;
    return isInactive || isForced || hasNothingToShow ||
        Service<IStreamlineGameModeService>()->IsGameStreamlineMode() ||
        Service<ILexaroProfileService>()->Self()->IsRecentlyReengaged;
}

void LeaguesService::RequestEndLeagueData(bool isSilent) {
    // The flag is cleared as it is read, so a forced rollover applies to one request and the next
    // is a normal one.
    const bool isDebug = std::exchange(_forceDebugRollover, false);
    SendRequest(isDebug ? Api::DebugLeagueRollover() : Api::RollLeagueOver(),
        [self = Weak(this), isSilent](auto& answer) {
            if (self) self->OnRolloverReceived(answer, isSilent);
        });
}

void LeaguesService::OnRolloverReceived(const Ref<LeagueRolloverResponse>& answer, bool isSilent) {
    // Cleared before the answer is examined, so that a failed attempt doesn't block the next one.
    // An answer nobody waits for is dropped.
    const bool isAwaited = std::exchange(_requestingRollover, false);
    if (!isAwaited) return;
    // ShowOutcome and EndLeagueRollover dereference these parts without a test, so an answer that
    // lacks one of them must not be stored.
    if (!answer || !answer->CurrentStatus || !answer->Leaderboard || !answer->Leaderboard->Status) {
        Log().Warn("LeaguesService.OnRolloverResponse");
        // The next occasion tries again, unless the new standings show that the server has done the rollover.
        return UpdateLeaderboard();
    }
    // From here on the answers to UpdateLeaderboard are ignored, until EndLeagueRollover takes
    // this one away.
    _rolloverAnswer = answer;
    _isOutcomeReported = false;
    // The inbox has the prize.
    Service<IInboxService>()->Refresh(/*force=*/true, [self = Weak(this), isSilent](auto&&) {
        // The outcome waits for the refresh, so that the prize is in the inbox when the popup
        // claims it. If the rollover has been ended meanwhile, nothing is left to do.
        if (!self || !self->_rolloverAnswer) return;
        if (isSilent) {
            self->EndLeagueRollover();
        } else {
            self->ShowOutcome();
        }
    });
    // A silent rollover never shows the final standings; EndLeagueRollover goes straight to the
    // new status.
    if (isSilent) return;
    // If a developer has forced the rollover, the week isn't over yet, but the league has to count as ended.
    auto& endDate = answer->Leaderboard->Status->EndDate;
    // An end in the future becomes now, a missing one counts as the latest date and also becomes
    // now, and one in the past stays as it is.
    endDate = std::min(endDate.value_or(DateTime::Max()), Clock::Instance()->ServerTime());
    // Applied directly, since UpdateLeaderboard drops its answers while _rolloverAnswer is set.
    ApplyStandings(*answer->Leaderboard);
}

// If another popup is open, the result is shown on the next occasion.
void LeaguesService::ShowOutcome() {
    // The answer stays stored, so the next StartLeagueRollover comes back here.
    if (!IsAllQuiet()) return;
    const int nextTierId = _rolloverAnswer->CurrentStatus->Tier;
    // The popup can be shown more than once for the same answer. The event is published and the
    // prize's id handed over on the first showing only.
    const bool isFirstTime = !std::exchange(_isOutcomeReported, true);
    if (isFirstTime) {
        Service<IDataEventService>()->Publish(
            LeaguePeriodEndedEvent(_rolloverAnswer->Leaderboard->Status->Tier, nextTierId));
    }
    Service<IPopupsService>()->OpenPopup(
        Make<EndLeagueConfig>(isFirstTime ? _rolloverAnswer->RewardInboxId : "", FindTier(nextTierId)));
}

void LeaguesService::EndLeagueRollover() {
    // Takes the answer away as it reads it, so a second call skips the change of week and merely
    // asks for new standings.
    if (auto rollover = std::exchange(_rolloverAnswer, nullptr)) {
        _league->Status.Dto = rollover->CurrentStatus;
        // These players belong to the ended week. They have to go before PublishStatus tells the
        // views, or the old table would appear under the new status.
        _league->Players.clear();
        PublishStatus();
        LeagueJoinedEvent::Raise(_league->Status.TierId());
    }
    // The answer must be gone by the time these standings arrive, or they would be ignored as
    // during a rollover.
    UpdateLeaderboard();
}

// ---- Console commands for developers ----

void LeaguesService::AddConsoleCommands() {
    using Kindrel::Log;
    // Puts the common prefix before the name, so "status" is called as "leagues-status". The last
    // argument adds the parameters for the help text. The connections are kept with those of the
    // events.
    auto addCommand = [this](const char* name, auto command, const char* arguments = "") {
        _connections +=
            GameConsole::AddCallback(Concat("leagues-", name), command, Concat("leagues-", name, arguments));
    };
    addCommand("manifest", [] {
        SendRequest(Api::ListLeagueTiers(), [](auto& manifest) {
            Log::Info("Manifest", {{"success", manifest != nullptr}});
            if (!manifest) return;
            for (auto& [id, tier] : manifest->Tiers) {
                Log::Info("Data tier",
                    {{"Name", tier->Name}, {"Promotions", tier->Promotions}, {"Demotions", tier->Demotions},
                        {"Metadata", ToJson(Value(tier->Metadata))},
                        {"Rank Rewards Count", int(tier->RankRewards.size())}});
            }
        });
    });
    addCommand("status", [] {
        SendRequest(Api::GetLeagueStatus(), [](auto& status) {
            if (!status) return Log::Info("Status", {{"success", false}});
            Log::Info("PrintStatus",
                {{"Tier", status->Tier}, {"Points", status->Points}, {"rank", status->Rank.value_or(0)},
                    {"EndDate", status->EndDate.value_or(DateTime()).ToString()},
                    {"PeriodEnded", status->PeriodEnded}});
        });
    });
    addCommand("debug-force-rollover", [this] {
        // Needs a running week, as the end date below is written into its status.
        if (!_league->Tier || _league->Status.IsLeagueEnded()) return;
        _forceDebugRollover = true;
        // Lets the week end in five seconds, so the rollover then takes its usual course, timers
        // and popups included. _forceDebugRollover makes its request the debug one.
        _league->Status.Dto->EndDate = Clock::Instance()->ServerTime().AddSeconds(5);
        PublishStatus();
    });
    addCommand(
        "debug-grant",
        [](int points) {
            SendRequest(Api::DebugLeagueGrant().With("points", Concat(points)),
                [](auto& status) { Log::Info("DebugGrant", {{"success", status != nullptr}}); });
        },
        " [points]");
    addCommand(
        "debug-fill-leaderboard",
        [this](Text count, Text minScore, Text maxScore) {
            auto request = Api::DebugLeagueFill()
                               .With("numBots", count)
                               .With("minScore", minScore)
                               .With("maxScore", maxScore);
            SendRequest(std::move(request), [self = Weak(this)](auto& standings) {
                Log::Info("DebugFillLeaderboard", {{"success", standings != nullptr}});
                // The answer already has the filled table, so it is applied without another
                // request.
                if (self && standings) self->ApplyStandings(*standings);
            });
        },
        " [count] [minScore] [maxScore]");
    addCommand("force-silent-rollover", [] {
        const bool wasForced = PlayerPrefsProxy::GetInt(SILENT_ROLLOVER_KEY, 1) == 0;
        // Switches between the two states: a stored 0 becomes 1, which ends the silence, and a 1
        // becomes 0, which forces it.
        PlayerPrefsProxy::PutInt(SILENT_ROLLOVER_KEY, wasForced);
        Log::Info(wasForced ? "Silent rollover disabled" : "Silent rollover enabled");
    });
}

// The service is started late through one of its interfaces, which is the same object as the
// others. The first two facts read the profile, where PublishStatus has put the tier and the
// trophies, so they follow the last published status.
const Feature LeaguesFeature{
    .parts = RegisterLeagues,
    .services = RegisterLeaguesService,
    .start = {{StartStage::LATE, Initialize<ILeaguesService>}},
    .links = {{.route = TopLevelRoute::LEAGUES,
        .view = NavigationViews::LOBBY_LEAGUES,
        .lock = FeatureLocks::LEAGUES}},
    .facts = {{"LeagueTier", [] { return Service<ILexaroProfileService>()->Self()->LeagueTierId; }},
        {"LeagueTrophies", [] { return Service<ILexaroProfileService>()->Self()->Trophies; }},
        {"HighestLeagueRank",
            [] {
                return Service<ILexaroProfileService>()->Self()->Stats->UserStats.Get(
                    "Leagues.HighestLeague");
            }}},
};

}
