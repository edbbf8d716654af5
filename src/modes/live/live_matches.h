// Owns all parts of the live matches, through which they reach each other. It exists while the server offers
// live matches.
#pragma once
#include "modes/api/live_pvp_service.h"
#include "app/games/api/live_popups.h"
#include "framework/shell/enum_flagger.h"
#include "modes/live/analytics.h"
#include "modes/live/connection.h"
#include "modes/live/invites.h"
#include "modes/live/live_model.h"
#include "modes/live/match_me.h"
#include "modes/live/online_opponents.h"
#include "modes/live/presence.h"
#include "modes/live/rematch.h"
#include "modes/live/session.h"

namespace Lexaro {

struct LivePVPStateResponse;

bool IsAgainstPerson(const Ref<GameDetailDto>& game);
int OpponentOf(const GameDetailDto& game);  // the id of the other player in a game for two

// Whether the game can be played live: a running standard game between two people that doesn't belong to a
// game room.
bool IsGameLivePVPEligible(const Ref<GameDetailDto>& game);

// What the buttons of a popup about live matches do.
struct PopupActions {
    Action<> ok{}, cancel{}, close{};  // without `close`, closing the popup calls `cancel`
    Ref<TimerModel> timer{};
    bool mustChoose = false;
};

class LiveMatches : public Tracked {
public:
    LiveMatches();

    LivePVPSessionModel Model;
    LiveConnection Connection{*this};
    LiveAnalytics Analytics{*this};
    InviteBlocks Blocks{*this};
    LivePresence Presence{*this};
    LiveInvites Invites{*this};
    LiveRematch Rematch{*this};
    MatchMe Search{*this};
    LiveSession Session{*this};
    OnlineOpponents Online{*this};

    // ---- Starting a session for the game on the board ----

    void EnterSession();
    void OnSessionEntered(const LivePVPOpenSessionResponse& answer);
    void OnSessionNotEntered();
    // The game of an accepted invitation, while the player is taken to its board.
    Text AcceptedGameId;
    bool IsNavigatingToBoard() const { return !AcceptedGameId.Empty(); }
    // Whether opponents see the player as offline. The player's privacy settings decide that, but they don't
    // count during a live match or on the way into one.
    bool IsHidden() const;

    // ---- The state on the server ----

    // Players can search for live opponents after their first match against a person, but never in the
    // streamlined game.
    static bool IsUnlocked();
    static void Unlock();
    void RefreshState(bool leavesUnknown = true);  // requests the state; OnState takes the answer
    // `leavesUnknown` also leaves open sessions that this device doesn't take part in.
    void OnState(const LivePVPStateResponse& state, bool leavesUnknown);

    // ---- Popups ----

    void OpenPopup(LivePVPInfoType type, PopupActions actions);  // calls `cancel` if the popup can't be shown
    void OpenPopup(LivePVPInfoType type) { OpenPopup(type, PopupActions()); }
    EnumFlagger<LivePVPInfoType> BlockedPopups;

private:
    void OfferToContinue();
    void OnOpponentsAnswered();
    void OnOpponentsSilent();
    void ShowInviteQuestion(LivePVPInfoType type, Action<> onConfirmed);

    // Counts the attempts to enter a session. Popups of earlier attempts are ignored.
    int _attemptCount = 0;
    Connections _connections, _commands;
};

Connections AddLiveCommands(LiveMatches& live);

}
