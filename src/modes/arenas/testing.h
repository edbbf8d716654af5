// For tests of arenas: opens them, and asks the server for the player's counts. On the screen, the arenas are
// called Arena1 (Word Trail), Arena2 (Word Reels), Arena3 (a rush) and Arena4 (a marathon).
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
        RunningGame& game = *this;
        Service<ILevelUpService> levels;
        game.WaitUntil([&] { return levels->ReadyToCheck(); });
        if (levels->CheckFeatureLocked(FeatureLocks::ARENAS)) {
            game.EarnStarsFor(FeatureLocks::ARENAS);
            levels->ShowLevelup(nullptr);
            game.WaitUntil([&] { return popups->IsPopupOpen(); });
            popups->DestroyAllPopups();
        }
        game.Tap("ArenasTab");
        game.AwaitNode("Arena1");
    }

    // How many of these goods the player has, according to the server.
    int CountOnServer(const Text& commodityKey) {
        RunningGame& game = *this;
        profile->RefreshInventory();
        game.Wait(0.3);
        return profile->GetInventory(commodityKey);
    }
};

}
