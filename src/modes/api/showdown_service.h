// The interface to the showdown, a knock-out tournament in which players form words.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct ShowdownEventCardModel;

// From where the player has opened the lobby of the showdown, for analytics.
enum class ShowdownEntrance { None, Carousel, Events, GameCard, EndOfTurnTray, DynamicPopup };

class IShowdownService {
public:
    virtual ~IShowdownService() = default;

    virtual bool FeatureEnabled() const = 0;
    virtual bool IsLocked() const = 0;
    virtual bool IsEventActive() const = 0;  // LobbyEventChangedEvent is raised when this may have changed
    virtual Ref<ShowdownEventCardModel> GetEventCardModel(int sort) const = 0;  // requires an active event
    virtual void OpenEventLobby(ShowdownEntrance entrance) = 0;

    // A showdown is played in a popup of the lobby, so the navigation service doesn't know about it.
    virtual bool IsPlaying() const = 0;  // from the entry to the result
    virtual bool IsRoundRunning() const = 0;  // the goal of a round is shown, or its clock is running
};

}
