// The player's hearts. The server counts them; between its answers they come back here, too.
#pragma once
#include "framework/shell/delayed_callback.h"
#include "modes/api/adventures_models.h"

namespace Lexaro {

struct LexaroTreeClimbAdventureEnergy;

class AdventuresHeartsController {
public:
    static constexpr const char* COMMODITY = "AdventureHearts";

    const Ref<AdventuresHeartsModel> Model = Make<AdventuresHeartsModel>();

    // nothing happens for one that lacks its times
    void Load(const Ref<LexaroTreeClimbAdventureEnergy>& energy);
    void Unload();
    void OnLevelOpened(bool isLost) { _unlessLost = Model->CurrentAmount + isLost; }
    void LoseOne();  // the server may have counted it already: it does so before it offers to go on

    bool AreUnlimited() const { return UnlimitedUntil() != nullptr; }
    Ref<TimerModel> UnlimitedUntil() const;  // of the charm that runs, or null
    bool CanPlay() const { return Model->HasLives() || AreUnlimited(); }

private:
    void OnInventoryChanged();
    void OnHeartDue();
    void Publish();

    int _unlessLost = 0;  // what the player would have without the loss of this level
    DelayedCallback _nextHeart{[this] { OnHeartDue(); }};
    Connections _connections;
};

}
