// The events lobby consists of containers, and each container of tiles for events. EventControllerConfig
// lists the kinds of containers, and tells which events each of them shows. An EventContainerController keeps
// the tiles of one container up to date.
#pragma once
#include "app/lobby/api/lobby_events.h"
#include "base/signal.h"
#include "engine/label.h"
#include "framework/mvvm/model_controller_pair.h"
#include "framework/mvvm/view_interfaces.h"
#include "modes/api/lobby_event.h"

namespace Lexaro {

// ---- How the tiles look ----

struct EventLook {
    LobbyEventId Id{};
    Color Top, Bottom;
    AssetConfig Emblem;  // used if the event has no logo of its own
    static void Describe(PartFields& f);
};

struct EventLobbyColorRepository final : Asset {
    std::vector<EventLook> Dictionary;
    static void Describe(PartFields& f);
};

// ---- Analytics of a visit, in numbered steps ----

class EventsLobbyAnalyticsModule {
public:
    void PublishTabTapped(const Text& source, const Text& category, bool hasPip);
    void PublishLobbyImpression(const Text& promotedGameMode);
    void PublishLastElementShown();
    void PublishEventTapped(const Text& buttonId, const Text& eventId);

private:
    void Publish(std::string_view type, const Text& object, const Text& content);

    int _flowOrder = 0;
    Text _prevScreenName, _prevScreenCategory;
};

// ---- A tile ----

// The state of an event, as its feature last reported it. Timers are compared with the server's time.
struct EventModel : ModelBase {
    enum class VisualState : int32_t { LOCKED, ACTIVE, COLLECT, INACTIVE, COMPLETE, INACTIVE_UPCOMING };

    const ::Lexaro::LobbyEventId LobbyEventId;
    int Index = 0;  // in the list of the container's events in the settings
    bool HasData = false, AddWhenNoData = true, IsNew = false, IsLocked = false, IsLastElement = false;
    FeatureLocks FeatureLock{};
    int LevelToUnlock = 0;
    Text DescriptionText;
    Ref<EventConfigModel> Config = Make<EventConfigModel>();
    Ref<EventInfoModel> InfoModel;

    explicit EventModel(::Lexaro::LobbyEventId id) : LobbyEventId(id) {}
    void UpdateFrom(ILobbyEvent& event);
    void SetSeen();  // the event isn't new any more, until its feature has something new again

    bool IsVisible() const { return HasData || AddWhenNoData; }
    bool IsActive() const;
    bool IsUpcoming() const;
    bool IsInCooldown() const;
    bool IsPendingToCollect() const { return Config->RewardsPendingToCollect > 0; }
    bool IsComplete() const { return Config->ProgressModel && Config->ProgressModel->IsComplete(); }
    bool IsFullyRedeemed() const { return IsComplete() && !IsPendingToCollect(); }
    bool HasExpirationDate() const;
    bool HasAnyTimerExpired() const;
    Ref<TimerModel> GetNextEventTimer() const;  // until the event starts, or until its cooldown ends
    VisualState GetEventState() const;

    bool ComesBefore(const EventModel& other) const;  // active events come first
};
ENUM_NAMES(EventModel::VisualState, LOCKED, ACTIVE, COLLECT, INACTIVE, COMPLETE, INACTIVE_UPCOMING)
using EventModels = std::vector<Ref<EventModel>>;

class EventContainerController;

class EventController final : public IController {
public:
    EventController(Ref<EventModel> model, ILobbyEvent* event, Weak<EventContainerController> container);

    void UpdateTimers();  // called every frame while the tile is on the screen
    void Shown();
    void OpenEvent();
    const EventLook* Look() const;

private:
    const Ref<EventModel> _model;
    ILobbyEvent* const _lobbyEvent;  // null for a tile that only fills a gap
    const Weak<EventContainerController> _container;
    bool _wasUpcoming = false, _lastElementShown = false;
    Connection _localizationConnection;
};

// ---- A container ----

struct EventControllerConfig {
    EventsLobbyContainerId Id;
    bool IsOfSecondLayout = false;
    const char* List =
        nullptr;  // names the container's events in the settings; null: only the quest is shown
    const char* ButtonName = nullptr;  // a tile's name for analytics; {0} is the tile's position
    bool MustOrder = false, MustRefreshOnEventFinished = false;

    static std::span<const EventControllerConfig> All();
    std::vector<Text> GetEventsIds(std::optional<LobbyEventId> featured = {}) const;
    // Removes the events that the container doesn't show. Active ones come first.
    void ProcessEventModels(EventModels& models) const;
};

struct EventContainerModel : ModelBase, IViewTemplateModel {
    const EventsLobbyContainerId Template;
    const bool IsLastSection;
    EventModels Events;

    EventContainerModel(EventsLobbyContainerId kind, bool isLast) : Template(kind), IsLastSection(isLast) {}
    int ViewTemplateValue() const override { return int(Template); }
};

class EventContainerController final : public IController, public Tracked {
public:
    // Shared by all containers of the lobby.
    struct Shared {
        EventsLobbyAnalyticsModule Analytics;
        Ref<EventLobbyColorRepository> Colors;
        std::optional<LobbyEventId> Featured;  // the event in PromotedGame, which AllGames leaves out
        Signal<> FeaturedChanged;
    };
    using Tile = Ref<ModelControllerPair<EventModel, EventController>>;

    EventContainerController(
        const EventControllerConfig& config, std::vector<ILobbyEvent*> events, Ref<Shared> shared);

    const EventControllerConfig& Config;
    const Ref<Shared> Lobby;

    // Fills the container with the current state of the features.
    void Init(Ref<EventContainerModel> container);
    std::vector<Tile> GetVisibleEventPairs() const;
    void OpenEvent(ILobbyEvent& event);

private:
    ILobbyEvent* FindEvent(LobbyEventId id) const;
    EventModels BuildModels() const;
    void LoadControllers();
    void Reload();
    void HandleEventChanged(LobbyEventId id);

    const std::vector<ILobbyEvent*> _services;
    Ref<EventContainerModel> _containerModel;
    std::vector<Tile> _tiles;
    // While this controller asks the features for their state, it ignores their change events.
    bool _isUpdating = false;
    Connections _connections;
};

}
