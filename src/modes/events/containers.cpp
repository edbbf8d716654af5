/*
 * Turns the event ids from the settings into tiles and keeps these up to date. BuildModels makes
 * the models, UpdateFrom copies each feature's state into its model, and LoadControllers gives the
 * visible ones a controller for timers and taps. Changes return as LobbyEventChangedEvent, after
 * which HandleEventChanged updates one model or rebuilds the container. The containers share the
 * analytics step counter and the featured event. Changes that arrive before Init are ignored.
 */
#include "modes/events/containers.h"

#include "base/culture.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/level_up_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/clock.h"
#include "platform/services/user_service.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

namespace {
// Clears the flag on every way out of a scope. Scopes for the same flag must not be nested,
// because the inner one would clear it too early.
struct ScopedFlag {
    bool& flag;
    explicit ScopedFlag(bool& flag) : flag(flag) { flag = true; }
    ~ScopedFlag() { flag = false; }
};
}

void EventLook::Describe(PartFields& f) {
    PART_FIELDS(f, EventLook, Id, Top, Bottom, Emblem);
}

void EventLobbyColorRepository::Describe(PartFields& f) {
    PART_FIELDS(f, EventLobbyColorRepository, Dictionary);
}

// ---- Analytics ----

static UIAnalyticsModel StepOfVisit(
    int order, const Text& screen, const Text& category, std::string_view type, const Text& object) {
    return {.ScreenId = screen,
        .ScreenName = screen,
        .ScreenType = UIScreenType::Screen,
        .ScreenCategory = category,
        .InteractionType = type,
        .InteractionObject = object,
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = "events_lobby",
        .FlowOrder = order};
}

// Restarts the numbering of a visit and keeps the screen that the player came from for the later
// steps. After this tap, the lobby's impression becomes step 2.
void EventsLobbyAnalyticsModule::PublishTabTapped(const Text& source, const Text& category, bool hasPip) {
    _prevScreenName = source;
    _prevScreenCategory = category;
    _flowOrder = 1;
    AnalyticsModule().Publish(StepOfVisit(
        _flowOrder, source, category, UIInteractionType::Tap, hasPip ? "events_tab_pip" : "events_tab"));
}

void EventsLobbyAnalyticsModule::PublishLobbyImpression(const Text& promotedGameMode) {
    Publish(UIInteractionType::Load, "screen", "promo_section:" + promotedGameMode);
}

void EventsLobbyAnalyticsModule::PublishLastElementShown() {
    Publish(UIInteractionType::Load, "all_tiles", nullptr);
}

void EventsLobbyAnalyticsModule::PublishEventTapped(const Text& buttonId, const Text& eventId) {
    Publish(UIInteractionType::Tap, buttonId, "button_content:" + eventId);
}

void EventsLobbyAnalyticsModule::Publish(std::string_view type, const Text& object, const Text& content) {
    ++_flowOrder;
    auto step = StepOfVisit(_flowOrder, EnumName(NavigationViews::LOBBY_EVENTS), "events", type, object);
    step.PreviousScreenName = _prevScreenName;
    step.PreviousScreenId = _prevScreenName;
    step.PreviousScreenCategory = _prevScreenCategory;
    step.ScreenContent = content;
    AnalyticsModule().Publish(step);
}

// ---- A tile ----

// The key of the preference that stores when the last round ends that the player has seen.
static Text SeenKey(LobbyEventId id) {
    return PlayerKey(Concat("events_lobby_seen_", EnumName(id)));
}

// Without a timer or an end, this gives the smallest date, which is never later than a stored one.
// Such an event stays seen while its key exists.
static DateTime EndOfRound(const EventConfigModel& config) {
    return config.TimerModel ? config.TimerModel->ExpireTime().value_or(DateTime::Min()) : DateTime::Min();
}

void EventModel::SetSeen() {
    if (std::exchange(IsNew, false)) {
        PlayerPrefsProxy::PutDateTime(SeenKey(LobbyEventId), EndOfRound(*Config));
    }
}

void EventModel::UpdateFrom(ILobbyEvent& event) {
    HasData = event.ExistsModel();
    // A past event loses its config, because the old timer would count as expired in every frame.
    Config = HasData ? event.GetEventConfigModel() : Make<EventConfigModel>();
    // Otherwise HasAnyTimerExpired would report the expired cooldown in each frame, and
    // UpdateTimers would raise an event each time.
    if (Config->CooldownModel && Config->CooldownModel->HasExpired(Now())) Config->CooldownModel = nullptr;
    const bool isNew = HasData && event.GetIsNew();
    // When the feature has data but nothing new, the stored date is dropped, so the next new thing
    // is marked whatever its end is. Without data the key stays, so a pause doesn't mark a seen
    // round as new again.
    if (!isNew && HasData) PlayerPrefsProxy::DeleteKey(SeenKey(LobbyEventId));
    const Text seenKey = SeenKey(LobbyEventId);
    IsNew = isNew;
    if (isNew && PlayerPrefsProxy::HasKey(seenKey)) {
        // After a round was seen, only one that ends later is new. If the stored end is 100, the
        // same round gives 100 > 100, which is false, while a round that ends at 200 is new.
        IsNew = EndOfRound(*Config) > PlayerPrefsProxy::GetDateTime(seenKey, DateTime::Min());
    }
    DescriptionText = event.GetDescriptionText();
    AddWhenNoData = event.GetEventFeatureModel().AddWhenNoData;
    InfoModel = event.GetEventInfoModel();
    IsLocked = event.IsLocked();
    FeatureLock = event.FeatureLock();
    LevelToUnlock = Service<ILevelUpService>()->GetLevelToUnlock(FeatureLock);
}

bool EventModel::IsActive() const {
    return HasData && !IsLocked && (!Config->TimerModel || Config->TimerModel->IsActive(Now()));
}
bool EventModel::IsUpcoming() const {
    return Config->TimerModel && Config->TimerModel->IsUpcoming(Now());
}

bool EventModel::IsInCooldown() const {
    return Config->CooldownModel && Config->CooldownModel->HasExpirationDate() &&
        Config->CooldownModel->IsActive(Now());
}

bool EventModel::HasExpirationDate() const {
    return Config->TimerModel && Config->TimerModel->HasExpirationDate() && (IsActive() || IsUpcoming());
}

bool EventModel::HasAnyTimerExpired() const {
    auto hasExpired = [](const Ref<TimerModel>& timer) { return timer && timer->HasExpired(Now()); };
    return hasExpired(Config->TimerModel) || hasExpired(Config->CooldownModel);
}

// An upcoming event gets a new timer that ends when the event starts. Otherwise the result is the
// cooldown, which can be null.
Ref<TimerModel> EventModel::GetNextEventTimer() const {
    return IsUpcoming() ? Make<TimerModel>(Config->TimerModel->InitTime) : Config->CooldownModel;
}

// The order of the checks matters: an active event that is complete but has 1 reward left to
// collect gives COLLECT, not COMPLETE.
EventModel::VisualState EventModel::GetEventState() const {
    using enum VisualState;
    if (IsLocked) return LOCKED;
    if (!IsActive()) return IsUpcoming() ? INACTIVE_UPCOMING : INACTIVE;
    if (IsPendingToCollect()) return COLLECT;
    return IsComplete() ? COMPLETE : ACTIVE;
}

bool EventModel::ComesBefore(const EventModel& other) const {
    // Tuples compare from left to right, with false before true. An unlocked active event with
    // Index 3 therefore comes before an unlocked inactive one with Index 1, as Index only breaks
    // ties. The level orders locked events and is 0 for the others, so that it can't affect them.
    auto sortKey = [](const EventModel& m) {
        return std::tuple(m.LobbyEventId == LobbyEventId::None, m.IsLocked, m.IsLocked ? m.LevelToUnlock : 0,
            !m.IsActive(), m.IsFullyRedeemed(), m.Index);
    };
    return sortKey(*this) < sortKey(other);
}

EventController::EventController(
    Ref<EventModel> model, ILobbyEvent* event, Weak<EventContainerController> container)
    : _model(std::move(model)), _lobbyEvent(event), _container(std::move(container)) {
    // The placeholder has no event, and the handler below dereferences the pointer.
    if (!event) return;
    _localizationConnection =
        DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>([this](auto&) {
            _model->DescriptionText = _lobbyEvent->GetDescriptionText();
            _model->RaiseChange();
        });
}

// An event begins when IsUpcoming turns from true to false between two calls. The flag starts as
// false, so the first call can't be taken for a beginning.
void EventController::UpdateTimers() {
    const bool wasUpcoming = std::exchange(_wasUpcoming, _model->IsUpcoming());
    const bool hasBegun = wasUpcoming && !_wasUpcoming;
    if (hasBegun || _model->HasAnyTimerExpired()) LobbyEventChangedEvent::Raise(_model->LobbyEventId);
}

void EventController::Shown() {
    if (!_container || !_model->IsLastElement || _lastElementShown) return;
    _lastElementShown = true;
    _container->Lobby->Analytics.PublishLastElementShown();
}

void EventController::OpenEvent() {
    if (!_model->IsLocked) {
        // The placeholder has no data and so isn't active, which keeps its null _lobbyEvent from
        // being dereferenced. A tap on an unlocked but inactive event does nothing.
        if (_model->IsActive() && _container) _container->OpenEvent(*_lobbyEvent);
    } else if (!ITriggerService::GetTriggerForFeature(_model->FeatureLock).Empty()) {
        Service<ITriggerService>()->CheckTrigger(
            _model->FeatureLock, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
}

// Points into the shared Dictionary, so the result is valid only while that vector is unchanged.
// It is null if the container, the colors or the event's entry is missing.
const EventLook* EventController::Look() const {
    if (!_container || !_container->Lobby->Colors) return nullptr;
    auto& looks = _container->Lobby->Colors->Dictionary;
    auto found = std::ranges::find(looks, _model->LobbyEventId, &EventLook::Id);
    return found == looks.end() ? nullptr : &*found;
}

// ---- The kinds of containers ----

using enum EventsLobbyContainerId;

std::span<const EventControllerConfig> EventControllerConfig::All() {
    static constexpr EventControllerConfig kinds[] = {
        {.Id = Header, .ButtonName = "header_{0}"},
        {.Id = GameModes, .List = "game-modes", .ButtonName = "game_modes_section_{0}", .MustOrder = true},
        {.Id = SpecialEvents,
            .List = "special-events",
            .ButtonName = "special_events_section_{0}",
            .MustOrder = true},
        {.Id = PromotedGame,
            .IsOfSecondLayout = true,
            .List = "promoted-event",
            .ButtonName = "promo_section",
            .MustRefreshOnEventFinished = true},
        {.Id = RecommendedGames,
            .IsOfSecondLayout = true,
            .List = "recommended-events",
            .ButtonName = "recommended_section_{0}",
            .MustOrder = true,
            .MustRefreshOnEventFinished = true},
        {.Id = AllGames,
            .IsOfSecondLayout = true,
            .List = "all-games",
            .ButtonName = "all_games_section_{0}",
            .MustOrder = true,
            .MustRefreshOnEventFinished = true},
    };
    return kinds;
}

std::vector<Text> EventControllerConfig::GetEventsIds(std::optional<LobbyEventId> featured) const {
    if (!List) return {EnumName(LobbyEventId::Quest)};
    auto ids = Settings::EventsLobbyList(List);
    // Must come before the count below. If 6 ids include the featured one, 5 remain, and the
    // placeholder makes them 6 again.
    if (Id == AllGames && featured) std::erase(ids, EnumName(*featured));
    // The tiles are in two columns. A placeholder fills the last row.
    if (Id == AllGames && ids.size() % 2) ids.push_back(EnumName(LobbyEventId::None));
    return ids;
}

void EventControllerConfig::ProcessEventModels(EventModels& models) const {
    static constexpr size_t MaxRecommendedGames = 4;
    if (Id != PromotedGame && Id != RecommendedGames) return;
    const bool isPromo = Id == PromotedGame;
    std::erase_if(models, [&](auto& model) {
        if (model->IsFullyRedeemed()) return true;
        return isPromo ? !model->IsActive() : !model->IsVisible();
    });
    // Active events move to the front, and the order is otherwise kept, so the cut below drops
    // inactive ones first. If the last 2 of 6 recommended events are active, they stay together
    // with the first 2 of the others.
    std::ranges::stable_partition(models, [](auto& model) { return model->IsActive(); });
    models.resize(std::min(models.size(), isPromo ? 1 : MaxRecommendedGames));
}

// ---- A container ----

EventContainerController::EventContainerController(
    const EventControllerConfig& config, std::vector<ILobbyEvent*> events, Ref<Shared> shared)
    : Config(config), Lobby(std::move(shared)), _services(std::move(events)) {
    // The handlers are connected before Init, which is why HandleEventChanged and Reload check for
    // a null model.
    _connections += DomainEvents::RegisterDomainEventHandler<LobbyEventChangedEvent>(
        [this](auto& e) { HandleEventChanged(e.LobbyEventId); });
    _connections += DomainEvents::RegisterDomainEventHandler<IngameBadgeChangeEvent>([this](auto& e) {
        for (auto* event : _services) {
            const auto feature = event->GetEventFeatureModel();
            if (feature.BadgeCategory == e.Category) HandleEventChanged(feature.Id);
        }
    });
    if (Config.Id == AllGames) _connections += Lobby->FeaturedChanged.Connect([this] { Reload(); });
}

ILobbyEvent* EventContainerController::FindEvent(LobbyEventId id) const {
    auto found =
        std::ranges::find(_services, id, [](auto* event) { return event->GetEventFeatureModel().Id; });
    return found == _services.end() ? nullptr : *found;
}

EventModels EventContainerController::BuildModels() const {
    EventModels models;
    std::set<LobbyEventId> addedIds;
    for (int index = -1; auto& name : Config.GetEventsIds(Lobby->Featured)) {
        // Skipped names count too, so Index is the position in the configured list. If the first
        // name is unknown, the first model gets Index 1.
        ++index;
        const auto id = ParseEnum<LobbyEventId>(name);
        if (!id) continue;
        const bool isFirst = addedIds.insert(*id).second;
        if (!isFirst) continue;
        // The placeholder says that more events are to come, which isn't true for the streamlined game.
        if (id == LobbyEventId::None && Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
            continue;
        }
        auto* event = FindEvent(*id);
        if (!event && id != LobbyEventId::None) {
            Log::Info(
                "Event lobby container not able to find the selected service. "
                "The service needs to implement ILobbyEvent, and the feature be config enabled");
            continue;
        }
        auto& model = *models.emplace_back(Make<EventModel>(*id));
        model.Index = index;
        if (event) model.UpdateFrom(*event);
    }
    Config.ProcessEventModels(models);
    if (Config.MustOrder) {
        std::ranges::stable_sort(models, [](auto& a, auto& b) { return a->ComesBefore(*b); });
    }
    // Has to wait until the filter and the sort have settled which model is last.
    if (!models.empty()) models.back()->IsLastElement = _containerModel->IsLastSection;
    return models;
}

void EventContainerController::Init(Ref<EventContainerModel> container) {
    _containerModel = std::move(container);
    LoadControllers();
}

void EventContainerController::LoadControllers() {
    const ScopedFlag updating(_isUpdating);
    _containerModel->Events = BuildModels();
    _tiles.clear();
    for (auto& model : _containerModel->Events) {
        // Hidden models get no tile but stay in Events, so HandleEventChanged can still find them
        // and show them once their feature has data.
        if (model->IsVisible()) {
            _tiles.push_back(PairOf(
                model, Make<EventController>(model, FindEvent(model->LobbyEventId), Weak(this)).Get()));
        }
    }
    if (Config.Id != PromotedGame) return;
    const auto featured = _tiles.empty() ? std::nullopt : std::optional(_tiles[0]->Model->LobbyEventId);
    if (Lobby->Featured == featured) return;
    // Must be set before the signal, because AllGames reads it when it reloads.
    Lobby->Featured = featured;
    Lobby->FeaturedChanged.Raise();
}

void EventContainerController::Reload() {
    if (!_containerModel) return;
    LoadControllers();
    _containerModel->RaiseChange();
}

std::vector<EventContainerController::Tile> EventContainerController::GetVisibleEventPairs() const {
    return _tiles;
}

void EventContainerController::HandleEventChanged(LobbyEventId id) {
    auto* event = FindEvent(id);
    if (!_containerModel || !event || _isUpdating) return;
    auto found =
        std::ranges::find(_containerModel->Events, id, [](auto& model) { return model->LobbyEventId; });
    if (found == _containerModel->Events.end()) return;
    Log::Info("Event container update",
        {{"file_name", "EventContainerController"}, {"event_id", id}, {"container_id", Config.Id}});

    const Ref<EventModel> model = *found;
    auto isOpen = [&] { return model->IsActive() && !model->IsFullyRedeemed(); };
    // Both values must be read before UpdateFrom overwrites the model.
    const bool wasOpen = isOpen();
    const bool wasVisible = model->IsVisible();
    {
        const ScopedFlag updating(_isUpdating);
        model->UpdateFrom(*event);
    }
    // These sections skip the rebuild only if the event was open before the update and still is.
    // If its timer has just run out, IsActive is already false here, so wasOpen is false and the
    // section is rebuilt.
    const bool mustRefresh = Config.MustRefreshOnEventFinished && !(wasOpen && isOpen());
    // While the tile neither appears nor disappears, it keeps its controller and its place, and
    // only its model reports the change.
    if (!mustRefresh && wasVisible == model->IsVisible()) return model->RaiseChange();
    Reload();
}

// The position counts visible tiles from 0, so the second tile of GameModes is reported as
// "game_modes_section_1". It is -1 if the event has no tile.
void EventContainerController::OpenEvent(ILobbyEvent& event) {
    const LobbyEventId id = event.GetEventFeatureModel().Id;
    auto tile = std::ranges::find(_tiles, id, [](auto& pair) { return pair->Model->LobbyEventId; });
    const int tileIndex = tile == _tiles.end() ? -1 : int(tile - _tiles.begin());
    Lobby->Analytics.PublishEventTapped(Format(Config.ButtonName, tileIndex), EnumName(id));
    event.OnActiveClicked(Config.Id);
}

}
