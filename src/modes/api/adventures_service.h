// The interface to adventures, a mode in which the player goes from one level to the next.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

class AdventuresTreeClimbModel;

// From where the player has opened the lobby of adventures, for analytics.
enum class AdventuresEntrance { Carousel, EventsLobby, GameCard };

// Raised when the number of hearts, or the time of the next one, may have changed.
struct AdventuresCurrencyUpdated : SingletonEvent<AdventuresCurrencyUpdated> {};

class IAdventuresService : public virtual IBaseService {
public:
    virtual bool HasActiveEvent() const = 0;
    virtual Ref<AdventuresTreeClimbModel> TreeClimbModel() const = 0;  // always the same object
    virtual void OpenLobby(AdventuresEntrance entrance) = 0;

    virtual bool GetIsStartGameNew() const = 0;  // whether the button for a new game has a badge
    virtual void SeenStartGame() = 0;
};

}
