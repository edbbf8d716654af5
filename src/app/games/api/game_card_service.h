// The lists of game cards, and what happens when the player taps a card.
#pragma once
#include "app/games/api/game_card.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class IGameCardService : public virtual IBaseService {
public:
    // Updates the list and returns its cards, unsorted. Cards that have to wait for an answer follow with a
    // GameCardUpdateEvent.
    virtual GameCards Get(GameCardContext context) = 0;
    // Returns the cards without updating them, or nothing before the first call of Get.
    virtual std::optional<GameCards> GetCachedCards(GameCardContext context) const = 0;
    virtual void Refresh() = 0;

    virtual void HandleImpression(const Ref<GameCardModelBase>& card) = 0;
    virtual void HandleInteraction(const Ref<GameCardModelBase>& card) = 0;
};

}
