// The plain experience: classic games, and nothing around them.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

enum class StreamlineGameMode : int32_t { Modern = 0, Streamline = 1 };

struct StreamlineStartingPopupsClosedEvent {};  // a new player has chosen his experience

struct StreamlineModeSetEvent {
    enum class Source : int32_t { ProfileLoaded, StartingChoice, SwapModePopup };
    bool IsStreamlineGameMode = false;
    Source ChangeSource{};
};

// Only a phone can tell whether the game has taken the place of its earlier publisher's.
class IVaudryInstallDetectorService {
public:
    virtual ~IVaudryInstallDetectorService() = default;
    virtual bool IsInstallFromVaudry() const = 0;
};

class IStreamlineGameModeService : public virtual IBaseService {
public:
    virtual bool IsGameStreamlineMode() const = 0;
    virtual bool IsJustConvertedVaudryUser() const = 0;
    // A swap is a change from the settings: it is welcomed after the new start. The callback comes whether or not the server agrees.
    virtual void SetUserGameMode(StreamlineGameMode mode, bool isSwap, Answer<> callback = nullptr) = 0;

    virtual bool SkipNextAuthGate() const = 0;  // the client starts anew only to change the experience
    virtual void OnAuthGateSkipped() = 0;
    FtueSequences GetFirstLobbyImpressionFtueSequence() const {
        return IsGameStreamlineMode() ? FtueSequences::LOBBY_FIRST_STREAMLINE : FtueSequences::LOBBY_FIRST;
    }

    virtual bool ShouldShowSettingsChoice() const = 0;
    virtual void OpenSettingsChoice() = 0;
    // The opponent plays only classic games. True: the player will play one too.
    virtual void OpenStartMatchConflictPopup(Answer<bool> change) = 0;
    virtual void PublishGameModeKillSwitchPopupShowEvent() = 0;
};

}
