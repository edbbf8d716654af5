// The player's hearts. A lost level costs one of them. The server counts them, and between its answers this
// class adds those that are due.
#pragma once
#include "framework/shell/delayed_callback.h"
#include "modes/api/adventures_models.h"

namespace Lexaro {

struct LexaroTreeClimbAdventureEnergy;

class AdventuresHeartsController {
public:
    static constexpr const char* COMMODITY = "AdventureHearts";

    const Ref<AdventuresHeartsModel> Model = Make<AdventuresHeartsModel>();

    // Does nothing if the record has no times.
    void Load(const Ref<LexaroTreeClimbAdventureEnergy>& energy);
    void Unload();
    // `isLost`: the level was already lost when it was opened, so the server has taken a heart for it.
    void OnLevelOpened(bool isLost) { _heartsBeforeLoss = Model->CurrentAmount + isLost; }
    // Takes a heart for a lost level, unless the server has done so already. The server does it before it
    // offers the player to go on.
    void LoseHeart();

    bool AreUnlimited() const { return UnlimitedHeartsTimer() != nullptr; }
    Ref<TimerModel> UnlimitedHeartsTimer() const;  // the timer of the charm for unlimited hearts, or null
    bool CanPlay() const { return Model->HasLives() || AreUnlimited(); }

private:
    void OnInventoryChanged();
    void OnHeartDue();
    void Publish();

    int _heartsBeforeLoss = 0;  // how many hearts the player would have if this level weren't lost
    DelayedCallback _nextHeart{[this] { OnHeartDue(); }};
    Connections _connections;
};

}
