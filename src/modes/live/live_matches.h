// All that live matches are made of, while the server offers them. The parts know each other by this.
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

// Ordinary games between two people are played live: none that is over, and none of a game room.
bool IsGameLivePVPEligible(const Ref<GameDetailDto>& game);

// What a live match's popup leads to.
struct PopupActions {
    Action<> ok{}, cancel{}, close{};  // without `close`, it is `cancel`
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

    // ---- Into a session, for the game on the board ----

    void Enter();
    void OnEntered(const LivePVPOpenSessionResponse& answer);
    void OnNotEntered();
    Text AcceptedGameId;  // its invitation was accepted elsewhere, and leads to its board
    bool IsNavigatingToBoard() const { return !AcceptedGameId.Empty(); }
    // he appears offline to everybody, or wants no live matches, unless he is on his way to one, or at it
    bool IsHidden() const;

    // ---- What the server knows ----

    // once he has met a person, a player may look for others; not in the plain experience
    static bool IsUnlocked();
    static void Unlock();
    void Refresh(bool leavesUnknown = true);
    void OnState(const LivePVPStateResponse& state, bool leavesUnknown);

    // ---- Popups ----

    void OpenPopup(LivePVPInfoType type, PopupActions actions);  // one that can't be shown is cancelled
    void OpenPopup(LivePVPInfoType type) { OpenPopup(type, PopupActions()); }
    EnumFlagger<LivePVPInfoType> BlockedPopups;

private:
    void OfferToGoOn();
    void OnOpponentsKnown();
    void OnOpponentsSilent();
    void AskToInvite(LivePVPInfoType type, Action<> invite);

    int _attempt = 0;  // popups of earlier ones have no effect any more
    Connections _connections, _commands;
};

Connections AddLiveCommands(LiveMatches& live);

}
