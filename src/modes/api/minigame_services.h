// The services that run the rounds of the minigames. Each minigame has a scene of its own.
#pragma once
#include "framework/mvvm/base_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

class DictionaryManager;
struct GameDetailDto;

class IMinigameService : public virtual IBaseService {
public:
    virtual void InitFromDTO(const Ref<GameDetailDto>&, const Ref<DictionaryManager>&) = 0;
    bool IsRejoined = false;  // the player returns to a round that has already begun
};
class IRaradidNetworkingService : public virtual IMinigameService {};
class IVadiRiveNetworkingService : public virtual IMinigameService {};

// Returns null for games that are played on the board.
inline Ref<IMinigameService> MinigameServiceOf(GameType type) {
    if (type == GameType::RARADID) return CommonServiceFactory::GetService<IRaradidNetworkingService>();
    if (type == GameType::WORD_FIND) return CommonServiceFactory::GetService<IVadiRiveNetworkingService>();
    return nullptr;
}

}
