/*
 * Builds the events lobby from the events that features register, and keeps its tab, tutorials and
 * analytics up to date. Features hand in events through RegisterLobbyEventService, and
 * GetEventLobbyModel filters a copy of that list and gives it to one controller per configured
 * container. Init reads the settings that fix the layout and connects the domain events; the
 * layout then decides the view asset, the containers and the tutorials. When the lobby opens its
 * tutorials, LaunchFtues asks ChooseSequences what is still to be played and passes the result to
 * PlaySequences, which triggers one sequence after another.
 */
#include "modes/events/events_lobby_service.h"

#include "education/api/ftue_service.h"
#include "education/api/ftue_step.h"
#include "framework/assets/api/asset_service.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/match_events.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/event_card.h"
#include "modes/api/records/settings.h"
#include "modes/api/streamline_service.h"
#include "modes/events/register.h"

namespace Lexaro {

static constexpr std::string_view ColorsContext = "EventsLobbyService";

// ---- Tutorials ----

namespace {

struct Introduction {
    LobbyEventId Event;
    GameMode Mode;  // a player who has played this mode doesn't need the introduction
    // Variants of the same introduction. ChooseSequences takes those that are available, and
    // SkipIntroductions completes them together.
    std::vector<FtueSequences> Sequences;
};

// Both tables are built once, on the first call, so the returned reference stays valid for the
// rest of the run. The order of the entries is a priority: ChooseSequences stops at the first
// active event that still has something to play. The first layout therefore prefers Adventures to
// Duels, and the second prefers Duels.
const std::vector<Introduction>& Introductions(bool isSecondLayout) {
    using enum FtueSequences;
    using Id = LobbyEventId;
    static const std::vector<Introduction> first = {
        {Id::Adventures, GameMode::ADVENTURE, {EVENTSLOBBY_PROACTIVEHINT_ADVENTURES}},
        {Id::Duels, GameMode::DUEL,
            {EVENTSLOBBY_B_LEVELUNDER5_UNLOCKEDDUELS, EVENTSLOBBY_E_LEVELOVER5_DUELSCARD}},
        {Id::PuzzlePath, GameMode::GAUNTLET,
            {EVENTSLOBBY_C_LEVELUNDER5_UNLOCKEDPUZZLEPATH, EVENTSLOBBY_F_LEVELOVER5_PUZZLEPATHCARD}},
        {Id::DailyPuzzle, GameMode::DAILY_PUZZLE, {EVENTSLOBBY_I_DAILYPUZZLE}},
        {Id::Education, GameMode::EDUCATION, {EVENTSLOBBY_J_EDUCATION}},
    };
    static const std::vector<Introduction> second = {
        {Id::Duels, GameMode::DUEL, {EVENTSLOBBY_DUELS_UNLOCKED}},
        {Id::Adventures, GameMode::ADVENTURE, {EVENTSLOBBY_ADVENTURES_UNLOCKED}},
        {Id::PuzzlePath, GameMode::GAUNTLET, {EVENTSLOBBY_GAUNTLET_UNLOCKED}},
        {Id::DailyPuzzle, GameMode::DAILY_PUZZLE, {EVENTSLOBBY_DAILY_PUZZLE_UNLOCKED}},
        {Id::Education, GameMode::EDUCATION, {EVENTSLOBBY_EDUCATION_UNLOCKED}},
    };
    return isSecondLayout ? second : first;
}

}

// Decides from its arguments alone and starts nothing. At most one event is introduced per call,
// so further unlocked events wait for a later visit. The result is empty when nothing is left to
// play.
std::vector<FtueSequences> EventsLobbyFtueController::ChooseSequences(
    bool isSecondLayout, Callee<bool(LobbyEventId)> isActive, Callee<bool(FtueSequences)> isAvailable) {
    using enum FtueSequences;
    std::vector<FtueSequences> chosenSequences;
    // Adds those that are still to be played. Returns false if there are none.
    auto addAvailable = [&](const std::vector<FtueSequences>& sequences) {
        // The list may already hold the welcome, so success is measured by growth and not by
        // whether the list is empty.
        const size_t previousCount = chosenSequences.size();
        for (auto sequence : sequences) {
            if (isAvailable(sequence)) chosenSequences.push_back(sequence);
        }
        return chosenSequences.size() > previousCount;
    };
    // The layouts treat the welcome differently. The first ignores the result of addAvailable, so
    // a welcome and an introduction can follow each other in one visit. The second returns at once
    // after adding a welcome, and the introductions start on a later visit.
    if (!isSecondLayout) {
        addAvailable({EVENTSLOBBY_A_LEVELUNDER5_WELCOME, EVENTSLOBBY_D_LEVELOVER5_WELCOME});
    } else if (addAvailable({EVENTSLOBBY_WELCOME})) {
        return chosenSequences;
    }

    for (auto& introduction : Introductions(isSecondLayout)) {
        // An active event whose sequences have all been played adds nothing, so the search goes
        // on. If Duels has been introduced and Adventures is not active, the second layout reaches
        // PuzzlePath.
        if (isActive(introduction.Event) && addAvailable(introduction.Sequences)) break;
    }
    return chosenSequences;
}

void EventsLobbyFtueController::SkipIntroductions(GameMode playedMode) {
    // Both layouts are covered, so a player who is switched to the other one doesn't get the
    // introduction there. A game of GAUNTLET, for example, completes two sequences of the first
    // layout and one of the second. The welcomes are not in the tables and stay to be played.
    for (bool isSecondLayout : {false, true}) {
        for (auto& introduction : Introductions(isSecondLayout)) {
            if (introduction.Mode != playedMode) continue;
            for (auto sequence : introduction.Sequences) {
                Service<ITriggerService>()->FtueCompleteSequence(sequence);
            }
        }
    }
}

void EventsLobbyFtueController::PlaySequences(std::vector<FtueSequences> sequences) {
    // Replaces whatever an earlier visit left waiting, so old sequences don't mix with the new
    // choice.
    _waitingSequences.assign(sequences.begin(), sequences.end());
    // The queue moves on when a step reports completion, not as soon as a sequence has been
    // triggered. The handler has to be connected before PlayNext, which ends the connection again
    // if there is nothing to play.
    _stepConnection = DomainEvents::RegisterDomainEventHandler<FtueStepEvent>([this](auto& step) {
        if (step.IsComplete) PlayNext();
    });
    PlayNext();
}

void EventsLobbyFtueController::PlayNext() {
    // Cancels a timeout that is still pending, so two completions in quick succession don't take
    // two sequences from the queue.
    _timer.Dispose();
    if (_waitingSequences.empty()) return _stepConnection.End();
    _timer = TickerTimeout(0.1f, [this] {
        // The queue can't be empty here: PlayNext checked it before starting the timeout, and
        // PlaySequences, which replaces the queue, goes through PlayNext and cancels this timeout.
        const FtueSequences next = _waitingSequences.front();
        // Removed before the trigger runs, so that a completion reported during CheckTrigger
        // already finds the next sequence in front.
        _waitingSequences.pop_front();
        Service<ITriggerService>()->CheckTrigger(next, /*callback=*/nullptr, /*allowDynamic=*/false);
    });
}

// ---- The service ----

static void RegisterEvents() {
    RegisterEventsLobbyViews();
    RegisterEventCardViews();
    RegisterModePopups();
    RegisterAlertSpots();
}

static void RegisterEventServices() {
    auto lobby = Make<EventsLobbyService>();
    // One object is registered under the interface and under the class, so both lookups reach the
    // same state.
    CommonServiceFactory::Register<IEventsLobbyService>(lobby);
    CommonServiceFactory::Register<EventsLobbyService>(lobby);
    RegisterEventCardServices();
}

const Feature EventsFeature{
    .parts = RegisterEvents,
    .services = RegisterEventServices,
    .popups = RegisterModePopupNames,
    .start = {{StartStage::LATE, Initialize<IEventsLobbyService>},
        {StartStage::LATE, Initialize<IEventCardService>}},
    .links = {{TopLevelRoute::EVENTS_LOBBY, NavigationViews::LOBBY_EVENTS}},
};

void EventsLobbyService::Init() {
    _featureEnabled = Settings::EventsLobbyFeatureEnabled();
    _useV2 = Settings::UseLobbyEventsV2();
    // With the first layout the level is 0, which makes IsFeatureUnlocked impose no real limit.
    FeatureUnlockLevel = _useV2 ? Settings::EventsLobbyV2UnlockLevel() : 0;
    Service<IHomeLobbyService>()->SetPipCounter(TopLevelRoute::EVENTS_LOBBY, Weak(this));
    SubscribeToEvents();
    // The colours arrive later than Init. They are stored in the shared object that the container
    // controllers also hold, so a controller made before the load finishes can still find them
    // there.
    _connections += Service<IAssetService>()->LoadAsset<EventLobbyColorRepository>(
        {"EventLobbyColorRepository", "lobby/events.ab"}, [this](auto& colors) { _shared->Colors = colors; },
        ColorsContext);
}

void EventsLobbyService::SubscribeToEvents() {
    _connections += DomainEvents::RegisterDomainEventHandler<PendingEventRewardsChangedEvent>(
        [this](auto&) { UpdateFooter(); });
    _connections += DomainEvents::RegisterDomainEventHandler<CharmsUpdatedEvent>(
        [](auto&) { EventsLobbyChangedEvent::Raise(); });
    _connections += DomainEvents::RegisterDomainEventHandler<IngameBadgeChangeEvent>([this](auto& e) {
        // A change of the lobby's own badge refreshes the lobby and returns. Without this return,
        // adding the lobby's badge would lead back to AddPending below. A pending badge of another
        // category marks the lobby's badge as pending too.
        if (e.Category == EVENT_LOBBY_BADGE) {
            EventsLobbyChangedEvent::Raise();
            return UpdateFooter();
        }
        if (e.ChangesType == IngameBadgeChangeEvent::ADD_PENDING) {
            Service<IIngameBadgesService>()->AddPending(EVENT_LOBBY_BADGE, EVENT_LOBBY_BADGE, /*force=*/true);
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<GameDtoReadyEvent>(
        [](auto& game) { EventsLobbyFtueController::SkipIntroductions(game.GameMode); });
    _connections += DomainEvents::RegisterDomainEventHandler<OnLobbyFooterSelect>([this](auto& e) {
        // Tapping the tab that is already open is not counted as a visit.
        if (e.Tab == FooterTab::EVENTS && !e.IsSameTab) {
            _shared->Analytics.PublishTabTapped(EnumName(e.CurrentView), e.ScreenCategory, e.PipNumber > 0);
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>(
        [](auto&) { Service<IAssetService>()->UnloadAssetBundleCacheContext(ColorsContext); });
}

AssetConfig EventsLobbyService::ViewAssetConfig() const {
    return {_useV2 ? "EventsLobbyV2" : "EventsLobby", "lobby/events.ab"};
}

bool EventsLobbyService::IsFeatureUnlocked() const {
    return Service<ILexaroProfileService>()->Self()->Level >= FeatureUnlockLevel;
}

// If the events lobby is open, it shows the event only from the next visit on.
void EventsLobbyService::RegisterLobbyEventService(ILobbyEvent& event) {
    // An id occurs once in the list: a later registration replaces the earlier event, which lets
    // FindEvent stop at the first match.
    std::erase_if(_lobbyEvents, [id = event.GetEventFeatureModel().Id](auto* other) {
        return other->GetEventFeatureModel().Id == id;
    });
    _lobbyEvents.push_back(&event);
    // The list holds plain pointers and doesn't own the events. Erasing on Destroyed keeps the
    // lobby from calling an event that no longer exists.
    _endConnections[&event] =
        event.Destroyed.Connect([this, ended = &event] { std::erase(_lobbyEvents, ended); });
}

ILobbyEvent* EventsLobbyService::FindEvent(LobbyEventId id) const {
    auto found =
        std::ranges::find(_lobbyEvents, id, [](auto* event) { return event->GetEventFeatureModel().Id; });
    return found == _lobbyEvents.end() ? nullptr : *found;
}

ILobbyEvent* EventsLobbyService::FindActive(LobbyEventId id) const {
    auto* event = FindEvent(id);
    // The order matters: GetEventConfigModel is asked for a model only after ExistsModel has
    // confirmed that there is one.
    if (!event || !event->IsConfigEnabled() || event->IsLocked() || !event->ExistsModel()) return nullptr;
    return event->GetEventConfigModel()->IsActive() ? event : nullptr;
}

Ref<EventLobbyModel> EventsLobbyService::GetEventLobbyModel() {
    // A copy, so that the filters below don't unregister anything.
    auto enabledEvents = _lobbyEvents;
    std::erase_if(enabledEvents, [](auto* event) { return !event->IsConfigEnabled(); });
    if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
        // The streamlined game doesn't have these events.
        std::erase_if(enabledEvents, [](auto* event) {
            const LobbyEventId id = event->GetEventFeatureModel().Id;
            return id == LobbyEventId::Showdown || id == LobbyEventId::Masters ||
                id == LobbyEventId::Education;
        });
    }

    auto model = Make<EventLobbyModel>();
    const auto kinds = EventControllerConfig::All();
    const auto names = Settings::EventsLobbyList(_useV2 ? "containers-v2" : "containers");
    for (auto& name : names) {
        auto kind = std::ranges::find_if(kinds, [&](auto& k) {
            // A container can be configured by its name or its number, and must belong to the
            // current layout. A container of the other layout is logged as an error and skipped
            // like an unknown name.
            return k.IsOfSecondLayout == _useV2 && (name == EnumName(k.Id) || name == Concat(int(k.Id)));
        });
        if (kind == kinds.end()) {
            Log().Error(Concat("Unable to parse ", name, " as EventsLobbyContainerId"));
            continue;
        }
        // The flag marks the last configured name. It compares addresses, so an equal name earlier
        // in the list doesn't count as last; this needs the loop to go over references.
        auto container = Make<EventContainerModel>(kind->Id, &name == &names.back());
        auto controller = Make<EventContainerController>(*kind, enabledEvents, _shared);
        controller->Init(container);
        model->Containers.push_back(PairOf(container, controller.Get()));
    }
    return model;
}

// ---- The tab ----

int EventsLobbyService::NumberOfPendingRewards() const {
    int sum = 0;
    // Locked and disabled events count too, since the full list of registered events is summed.
    for (auto* event : _lobbyEvents) sum += event->NumberOfPendingRewards();
    return sum;
}

bool EventsLobbyService::HasPendingBadge() const {
    return IsFeatureUnlocked() &&
        Service<IIngameBadgesService>()->IsPending(EVENT_LOBBY_BADGE, EVENT_LOBBY_BADGE);
}

bool EventsLobbyService::HasActiveCharm() const {
    return Service<ICharmsService>()->HasActiveEventsLobbyCharm();
}

int EventsLobbyService::GetLobbyPipCount() const {
    // The badge counts as one but is not added to the rewards: three rewards and a badge give 3, a
    // badge alone gives 1.
    return std::max(NumberOfPendingRewards(), int(HasPendingBadge()));
}

void EventsLobbyService::UpdateFooter() {
    LobbyFooterCounterChangeEvent::Raise(FooterTab::EVENTS, NumberOfPendingRewards());
}

void EventsLobbyService::SaveBackNavigation() {
    Service<INavigationService>()->SaveBackNavigationView(NavigationViews::LOBBY_EVENTS);
}

void EventsLobbyService::LaunchFtues() {
    if (!IsFeatureUnlocked()) return;
    auto isAvailable = [](FtueSequences sequence) {
        return Service<IFtueService>()->IsSequenceAvailable(sequence);
    };
    // FindActive limits the introductions to events that the player can enter now.
    _ftueController.PlaySequences(EventsLobbyFtueController::ChooseSequences(
        _useV2, [this](LobbyEventId id) { return FindActive(id) != nullptr; }, isAvailable));
}

void EventsLobbyService::PublishLobbyImpression() {
    std::vector<Text> eventNames;
    if (_useV2) {
        const auto kinds = EventControllerConfig::All();
        // Relies on the configuration containing the PromotedGame kind, because the result is used
        // without a check for the end.
        const auto promoted =
            std::ranges::find(kinds, EventsLobbyContainerId::PromotedGame, &EventControllerConfig::Id);
        eventNames = promoted->GetEventsIds();
    }
    // Reports the first promoted event. The name is empty in the first layout, or when nothing is
    // promoted.
    _shared->Analytics.PublishLobbyImpression(eventNames.empty() ? "" : eventNames[0]);
}

void EventsLobbyService::OpenCalendar(const Ref<DynamicEventPromoModel>& promo) {
    _shared->Analytics.PublishEventTapped("LO_calendar", Concat(promo->FeatureId));
    promo->OpenPopup();
}

}
