// The service behind the events lobby. It knows the events that features have registered, and builds the
// lobby from them.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/of_player.h"
#include "modes/api/events_lobby_service.h"
#include "modes/events/containers.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

struct DynamicEventPromoModel;
enum class GameMode : int32_t;

// Plays the tutorials when the player opens the events lobby: a welcome, and the introduction of an event
// that has been unlocked.
class EventsLobbyFtueController {
public:
    static std::vector<FtueSequences> ChooseSequences(
        bool isSecondLayout, Callee<bool(LobbyEventId)> isActive, Callee<bool(FtueSequences)> isAvailable);
    static void SkipIntroductions(
        GameMode playedMode);  // the player has played the mode, and needs no introduction to it
    void PlaySequences(std::vector<FtueSequences> sequences);

private:
    void PlayNext();

    std::deque<FtueSequences> _waitingSequences;
    TickerTimeout _timer;
    Connection _stepConnection;
};

struct EventLobbyModel : ModelBase {
    std::vector<Ref<ModelControllerPair<EventContainerModel, EventContainerController>>> Containers;
};

struct EventsLobbyOfPlayer {
    std::vector<ILobbyEvent*> _lobbyEvents;
    std::map<ILobbyEvent*, Connection> _endConnections;
    Ref<EventContainerController::Shared> _shared = Make<EventContainerController::Shared>();
    EventsLobbyFtueController _ftueController;
};

class EventsLobbyService final : public BaseService,
                                 OfPlayer<EventsLobbyOfPlayer>,
                                 public IEventsLobbyService,
                                 public IHomeLobbyPipCounter,
                                 public Tracked {
public:
    static constexpr const char* EVENT_LOBBY_BADGE = "events_lobby";  // the badge's category and its id

    bool FeatureEnabled() const override { return _featureEnabled; }
    AssetConfig ViewAssetConfig() const override;
    bool IsFeatureUnlocked() const;
    int FeatureUnlockLevel = 0;

    void RegisterLobbyEventService(ILobbyEvent& event) override;
    ILobbyEvent* FindEvent(LobbyEventId id) const override;
    ILobbyEvent* FindActive(LobbyEventId id) const;  // null if the player can't enter the event now
    Ref<EventLobbyModel> GetEventLobbyModel();  // a new model with the current state of all events

    bool HasPendingBadge() const override;
    bool HasActiveCharm() const override;
    int GetLobbyPipCount() const override;
    void SaveBackNavigation() override;
    void LaunchFtues();
    void PublishLobbyImpression();
    void OpenCalendar(const Ref<DynamicEventPromoModel>& promo);

private:
    void Init() override;
    void SubscribeToEvents();
    int NumberOfPendingRewards() const;
    void UpdateFooter();

    bool _featureEnabled = false, _useV2 = false;
};

}
