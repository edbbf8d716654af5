// Shows a dot on the store's tab while there is a chest that the player can get for watching a video. The dot
// disappears when the player visits the store.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/of_player.h"
#include "metagame/store/store_models.h"

namespace Lexaro {

struct ChestsOfPlayer {
    std::vector<Ref<StoreItemModel>> _chests;
    std::optional<bool> _isAnyReady;  // empty until the chests are loaded
    Connections _chestConnections;  // to the chests
};

class FreeChests final : public BaseService,
                         OfPlayer<ChestsOfPlayer>,
                         public IHomeLobbyPipCounter,
                         public Tracked {
public:
    bool HasNewChests() const;
    void MarkSeen() {
        if (HasNewChests()) SetHasNewChests(false);
    }
    int GetLobbyPipCount() const override { return HasNewChests(); }

private:
    void Init() override;
    void LoadChests();
    void OnChestsChanged();
    void SetHasNewChests(bool areNew);
};

}
