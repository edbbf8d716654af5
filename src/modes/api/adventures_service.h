// Travels from board to board.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

class AdventuresTreeClimbModel;

// Where the player has tapped, for the analytics.
enum class AdventuresEntrance { Carousel, EventsLobby, GameCard };

// the hearts, or when the next one comes
struct AdventuresCurrencyUpdated : SingletonEvent<AdventuresCurrencyUpdated> {};

class IAdventuresService : public virtual IBaseService {
public:
    virtual bool HasActiveEvent() const = 0;
    virtual Ref<AdventuresTreeClimbModel> TreeClimbModel() const = 0;  // always the same object
    virtual void OpenLobby(AdventuresEntrance entrance) = 0;

    virtual bool GetIsStartGameNew() const = 0;  // its button among the ways to start has a badge
    virtual void SeenStartGame() = 0;
};

}
