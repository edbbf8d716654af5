// The interface to the streamlined game, which has classic matches and only a few other features.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

enum class StreamlineGameMode : int32_t { Modern = 0, Streamline = 1 };

// The popups about the streamlined game, which can appear at the start, have been closed.
struct StreamlineStartingPopupsClosedEvent {};

// Tells after the start, and after a change, whether the game is streamlined.
struct StreamlineModeSetEvent {
    enum class Source : int32_t { ProfileLoaded, StartingChoice, SwapModePopup };
    bool IsStreamlineGameMode = false;
    Source ChangeSource{};
};

// Whether this installation has replaced the game of the former publisher. Only phones can find that out.
class IVaudryInstallDetectorService {
public:
    virtual ~IVaudryInstallDetectorService() = default;
    virtual bool IsInstallFromVaudry() const = 0;
};

class IStreamlineGameModeService : public virtual IBaseService {
public:
    virtual bool IsGameStreamlineMode() const = 0;
    virtual bool IsJustConvertedVaudryUser() const = 0;
    // `isSwap` is true if the player changes the mode in the settings. After the restart, a popup then
    // welcomes the player. `callback` is also called if the server refuses the change.
    virtual void SetUserGameMode(StreamlineGameMode mode, bool isSwap, Answer<> callback = nullptr) = 0;

    // Whether the client is restarting because the mode has changed. The player then needn't sign in again.
    virtual bool SkipNextAuthGate() const = 0;
    virtual void OnAuthGateSkipped() = 0;
    FtueSequences GetFirstLobbyImpressionFtueSequence() const {
        return IsGameStreamlineMode() ? FtueSequences::LOBBY_FIRST_STREAMLINE : FtueSequences::LOBBY_FIRST;
    }

    virtual bool ShouldShowSettingsChoice() const = 0;
    virtual void OpenSettingsChoice() = 0;
    // Warns that the opponent only plays classic matches. Answers true if the player agrees to play one.
    virtual void OpenStartMatchConflictPopup(Answer<bool> accepted) = 0;
    virtual void PublishGameModeKillSwitchPopupShowEvent() = 0;
};

}
