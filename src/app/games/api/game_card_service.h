// The lists of cards, and what happens when one is tapped.
#pragma once
#include "app/games/api/game_card.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class IGameCardService : public virtual IBaseService {
public:
    // As they are now, in no order. Cards that wait for something follow with a GameCardUpdateEvent.
    virtual GameCards Get(GameCardContext context) { return (void)context, GameCards(); }
    // Without bringing them up to date. None before the first Get.
    virtual std::optional<GameCards> GetCachedCards(GameCardContext context) const { return (void)context, std::nullopt; }
    virtual void Refresh() {}

    virtual void HandleImpression(const Ref<GameCardModelBase>& card) { (void)card; }
    virtual void HandleInteraction(const Ref<GameCardModelBase>& card) { (void)card; }
};

}
