// The lists of cards, and what happens when one is tapped.
#pragma once
#include "app/games/api/game_card.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class IGameCardService : public virtual IBaseService {
public:
    // As they are now, in no order. Cards that wait for something follow with a GameCardUpdateEvent.
    virtual GameCards Get(GameCardContext context) = 0;
    // Without bringing them up to date. None before the first Get.
    virtual std::optional<GameCards> GetCachedCards(GameCardContext context) const = 0;
    virtual void Refresh() = 0;

    virtual void HandleImpression(const Ref<GameCardModelBase>& card) = 0;
    virtual void HandleInteraction(const Ref<GameCardModelBase>& card) = 0;
};

}
