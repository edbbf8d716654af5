// Runs one tournament, from the entry to the rewards. This controller has all the timers, because the screen
// stands still while a popup covers it.
#pragma once
#include "framework/shell/api/popup.h"
#include "modes/showdown/network.h"
#include "modes/showdown/rewards.h"
#include "modes/showdown/round_flow.h"

namespace Lexaro {

class ShowdownTournamentLobbyController final : public IController,
                                                public IShowdownTournamentLobbyController,
                                                public Tracked {
public:
    enum class Ending { Regular, Kicked, Refused };  // Refused: the player never got in.

    ShowdownTournamentLobbyController(
        Ref<ShowdownEventModel> event, GameLocale language, Function<void(Ending)> onFinish);

    const Ref<ShowdownTournamentLobbyModel> Model;
    const Ref<ShowdownGameplayController> GameplayController;
    ShowdownAvatarMatrixController AvatarMatrix;
    const Ref<ShowdownEmoteController> EmoteController;
    Weak<Popup> TournamentPopup;  // the tournament's screen, while it is open
    Signal<> EliminationsMarked;  // all eliminated players have been marked on the screen

    void StartGame(Ref<LineItemAdjustmentDto> entryCost);
    bool IsOver() const { return _isOver; }
    void QuitMatch(DisconnectionType type, Ending ending = Ending::Regular);
    void Dispose();  // ends the tournament without calling onFinish
    // Whether the player has entered this tournament on this device, perhaps before a restart.
    static bool WasPlayedHere(const ShowdownPlayerEventResponse& data);

private:
    using PlayerAnswer = Ref<ResponseOf<ShowdownPlayerEventResponse>>;
    using Status = ShowdownEventStatusResponse;

    // Wraps a callback so that it does nothing once the tournament is over.
    template <class F>
    auto UnlessOver(F call) {
        return [self = Weak(this), call = std::move(call)](auto&&... arguments) {
            if (self && !self->_isOver) call(arguments...);
        };
    }
    // Calls `call` when the server's clock has reached the time.
    RoutineHandle ScheduleAt(DateTime time, Function<void()> call);
    int RoundNumber() const { return Model->GameplayModel->CurrentRound; }

    // ---- Joining ----
    void OnJoinFailed(const Ref<Error>& error, const Ref<LineItemAdjustmentDto>& entryCost);
    void OnJoined(const ShowdownPlayerEventResponse& data);
    void AwaitFirstRound(const ShowdownPlayerEventResponse& data);
    void GetPlayerEventInfo();
    void SubscribeToEvents(const Text& tournamentId);

    // ---- The server's view ----
    void RequestStatus(ShowdownNetworkModule::Callback<Status> callback);
    void PollEventStatusUpdate(Function<void(const Status&)> onSuccess = nullptr);
    void ProcessEventStatusUpdateResponse(const Status& status);
    void AdoptEarlyEnd();
    void CheckRoundTimes(int retriesLeft);
    std::optional<DateTime> GetNextRoundStartTime() const;  // when the preparation of that round begins
    void TryDisplayLostConnectionPopup();

    // ---- A round ----
    void StartGoalPresentation() override;
    void StartRound();
    void StartSpectatorState() override;
    void StartTopPlayersState() override;
    void DisplayTopPlayers();
    void StartRoundTransitionState() override;
    Routine ShowEliminations();
    void JoinNextRound();

    // ---- The ways out ----
    void StartBuybackFlow() override;
    void OnBuybackDecided(bool accepts);
    Ref<LineItemAdjustmentDto> GetBuybackCost() const;
    void StartEliminationFlow() override;
    void StartGetRewardsFlow() override { StartRewards(false); }
    void StartRewards(bool isWinner);
    OrderedMap<Text, Text> AdvertDetails() const;
    void StartJackpotTopPlayersState() override;
    void JackpotPollEventStatusUpdate();
    void ShowJackpotResult();
    void StartInterstitialFlow() override;
    void QuitMatchAfterBeingKicked() { QuitMatch(DisconnectionType::BAD_CONNECTION, Ending::Kicked); }
    void FinishShowdown(Ending ending);

    void AddConsoleCommands();

    ShowdownNetworkModule _network;
    ShowdownMatchNetworkModule _channel;
    ShowdownRewardsController _rewards;
    Function<void(Ending)> _onFinish;
    Ref<NetworkRequest> _joinRequest;  // the request to enter, until it is answered
    std::optional<ShowdownStateMachine> _stateMachine;
    Weak<PopupContent> _networkErrorPopup;
    Function<void(const Status&)> _onNextStatus;  // called with the next status from the server
    Text _tournamentId;  // empty until the player has joined
    int _pollCount = 0;  // the number of status requests; only the last one's answer counts
    int _joinAttempts = 0;  // the number of attempts to enter
    bool _isOver = false;
    Connections _connections, _commands;
    RoutineHandle _firstRoundTimer, _avatarSweep;
    Routines _routines;
};

}
