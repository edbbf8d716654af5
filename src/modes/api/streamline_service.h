// The plain experience: classic games, and nothing around them.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct StreamlineStartingPopupsClosedEvent {};  // a new player has chosen his experience

class IStreamlineGameModeService : public virtual IBaseService {
public:
    virtual bool IsGameStreamlineMode() const { return false; }
    FtueSequences GetFirstLobbyImpressionFtueSequence() const {
        return IsGameStreamlineMode() ? FtueSequences::LOBBY_FIRST_STREAMLINE : FtueSequences::LOBBY_FIRST;
    }
    virtual void PublishGameModeKillSwitchPopupShowEvent() {}
    virtual bool ShouldShowSettingsChoice() const { return false; }
    virtual void OpenSettingsChoice() {}
    virtual bool SkipNextAuthGate() const { return false; }  // the client starts anew only to change the experience
    virtual void OnAuthGateSkipped() {}
    // The opponent plays only classic games. True: the player will play one too.
    virtual void OpenStartMatchConflictPopup(Answer<bool> change) { change(true); }
};

}
