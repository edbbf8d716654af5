// The knock-out word tournament, as far as others lead to it or tell of it.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct ShowdownEventCardModel;

// From where the player comes into its lobby.
enum class ShowdownEntrance { None, Carousel, Events, GameCard, EndOfTurnTray, DynamicPopup };

class IShowdownService {
public:
    virtual ~IShowdownService() = default;

    virtual bool FeatureEnabled() const = 0;
    virtual bool IsLocked() const = 0;
    virtual bool IsEventActive() const = 0;  // LobbyEventChangedEvent tells when this may have changed
    virtual Ref<ShowdownEventCardModel> GetEventCardModel(int sort) const = 0;  // only while one is active
    virtual void OpenEventLobby(ShowdownEntrance entrance) = 0;

    // It is played in a popup of the lobby: who asks only for the place takes its player for idle.
    virtual bool IsPlaying() const = 0;  // from the entry to the result
    virtual bool IsRoundOn() const = 0;  // a round's goal is shown, or its clock runs
};

}
