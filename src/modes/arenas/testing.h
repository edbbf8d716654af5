// For tests of arenas: opens them, and asks the server for the player's counts.
#pragma once
#include "app/startup/testing.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro {

template <std::derived_from<RunningGame> Game = RunningGame>
struct InTheArenas : Game {
    using Where = RunningGame::Where;
    Service<IPopupsService> popups;
    Service<ILexaroProfileService> profile;

    // Goes to the arenas. If they are locked, the player first earns the level for them.
    void OpenArenas() {
        Service<ILevelUpService> levels;
        this->Until([&] { return levels->ReadyToCheck(); });
        if (levels->CheckFeatureLocked(FeatureLocks::ARENAS)) {
            this->EarnStarsFor(FeatureLocks::ARENAS);
            levels->ShowLevelup(nullptr);
            this->Until([&] { return popups->IsPopupOpen(); });
            popups->DestroyAllPopups();
        }
        this->Tap("ArenasTab");
        this->Await("Arena1");
    }

    // How many of these goods the player has, according to the server.
    int OnTheServer(const Text& commodityKey) {
        profile->RefreshInventory();
        this->Wait(0.3);
        return profile->GetInventory(commodityKey);
    }

    void Look(std::string_view name, double after = 0.5) {
        this->Wait(after);
        this->Shot(name);
    }
};

}
