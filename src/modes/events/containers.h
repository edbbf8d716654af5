// The events lobby is a list of sections, called containers, and each of those a list of tiles. A container's kind says which
// events it asks for and which of them it keeps; its controller keeps the tiles current.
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
    AssetConfig Emblem;  // unless the event brings a logo
    static void Describe(PartFields& f);
};

struct EventLobbyColorRepository final : Asset {
    std::vector<EventLook> Dictionary;
    static void Describe(PartFields& f);
};

// ---- What is reported of a visit, in numbered steps ----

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

// What its feature last reported. Times are the server's.
struct EventModel : ModelBase {
    enum class VisualState : int32_t { LOCKED, ACTIVE, COLLECT, INACTIVE, COMPLETE, INACTIVE_UPCOMING };

    const ::Lexaro::LobbyEventId LobbyEventId;
    int Index = 0;  // of its entry in the settings
    bool HasData = false, AddWhenNoData = true, IsNew = false, IsLocked = false, IsLastElement = false;
    FeatureLocks FeatureLock{};
    int LevelToUnlock = 0;
    Text DescriptionText;
    Ref<EventConfigModel> Config = Make<EventConfigModel>();
    Ref<EventInfoModel> InfoModel;

    explicit EventModel(::Lexaro::LobbyEventId id) : LobbyEventId(id) {}
    void UpdateFrom(ILobbyEvent& event);
    void SetSeen();  // it is new no longer, until its feature has something new again

    bool IsVisible() const { return HasData || AddWhenNoData; }
    bool IsActive() const;
    bool IsUpcoming() const;
    bool IsInCooldown() const;
    bool IsPendingToCollect() const { return Config->RewardsPendingToCollect > 0; }
    bool IsComplete() const { return Config->ProgressModel && Config->ProgressModel->IsComplete(); }
    bool IsFullyRedeemed() const { return IsComplete() && !IsPendingToCollect(); }
    bool HasExpirationDate() const;
    bool HasAnyTimerExpired() const;
    Ref<TimerModel> GetNextEventTimer() const;  // to its start, or to the end of its cooldown
    VisualState GetEventState() const;

    bool ComesBefore(const EventModel& other) const;  // what the player can do something with stands first
};
using EventModels = std::vector<Ref<EventModel>>;

class EventContainerController;

class EventController final : public IController {
public:
    EventController(Ref<EventModel> model, ILobbyEvent* event, Weak<EventContainerController> container);

    void UpdateTimers();  // every frame, while the tile is on the screen
    void Shown();
    void OpenEvent();
    const EventLook* Look() const;

private:
    const Ref<EventModel> _model;
    ILobbyEvent* const _lobbyEvent;  // none for a placeholder
    const Weak<EventContainerController> _container;
    bool _wasUpcoming = false, _lastElementShown = false;
    Connection _translation;
};

// ---- A container ----

struct EventControllerConfig {
    EventsLobbyContainerId Id;
    bool IsOfSecondLayout;
    const char* List;  // of its events, in the settings; none: only the quest
    const char* ButtonName;  // for analytics; {0} is the tile's place
    bool MustOrder, MustRefreshOnEventFinished;

    static std::span<const EventControllerConfig> All();
    std::vector<Text> GetEventsIds(std::optional<LobbyEventId> featured = {}) const;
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
    struct Shared {  // by all containers of a lobby
        EventsLobbyAnalyticsModule Analytics;
        Ref<EventLobbyColorRepository> Colors;
        std::optional<LobbyEventId> Featured;  // stands in its own container only
        Signal<> FeaturedChanged;
    };
    using Tile = Ref<ModelControllerPair<EventModel, EventController>>;

    EventContainerController(
        const EventControllerConfig& config, std::vector<ILobbyEvent*> events, Ref<Shared> shared);

    const EventControllerConfig& Config;
    const Ref<Shared> Lobby;

    void Init(Ref<EventContainerModel> container);  // fills it, as the features stand now
    std::vector<Tile> GetVisibleEventPairs() const;
    void Open(ILobbyEvent& event);

private:
    ILobbyEvent* Find(LobbyEventId id) const;
    EventModels BuildModels() const;
    void LoadControllers();
    void Reload();
    void HandleEventChanged(LobbyEventId id);

    const std::vector<ILobbyEvent*> _services;
    Ref<EventContainerModel> _containerModel;
    std::vector<Tile> _tiles;
    bool _isAsking = false;  // a feature that is asked may say that it has changed
    Connections _connections;
};

}
