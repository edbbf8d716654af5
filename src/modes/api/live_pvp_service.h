// The interface to live matches, which the code calls LivePVP. A match is live while both players are at its
// board and connected to each other.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct LivePVPIsConnectedChangedEvent : SingletonEvent<LivePVPIsConnectedChangedEvent> {
    bool IsConnected = false;
};
struct LivePVPInviteShownEvent : SingletonEvent<LivePVPInviteShownEvent> {
    Text GameId;
    int InviterId = 0;
};
struct LivePVPOnPendingInviteUpdatedEvent : SingletonEvent<LivePVPOnPendingInviteUpdatedEvent> {};
struct LivePVPOnOnlineUsersUpdatedEvent : SingletonEvent<LivePVPOnOnlineUsersUpdatedEvent> {};

enum class LivePVPUIAnalytics : int32_t {
    MATCH_ME_CAROUSEL = 1,
    MATCH_ME_GAMECARD_LOBBY,
    MATCH_ME_GAMECARD_EOTT,
    MATCH_ME_FRIEND_PAGE,
    MATCH_ME_FRIEND_PAGE_MATCH_ME,
    ONLINE_NOW_CAROUSEL,
    ONLINE_NOW_POPUP_LOADED,
    ONLINE_NOW_POPUP_ACCEPT,
    ONLINE_NOW_POPUP_CANCEL,
    ONLINE_NOW_TOAST_LOADED,
    ONLINE_NOW_TOAST_ACCEPT,
    ONLINE_NOW_TOAST_CANCEL,
    MATCH_ME_SCREEN_LOADED,
    MATCH_ME_SCREEN_CANCEL,
    MATCH_ME_SCREEN_TIMEOUT,
    MATCH_ME_SCREEN_SUCCESS,
};

class ILivePVPService : public virtual IBaseService {
public:
    virtual bool IsFeatureEnabled() const = 0;
    virtual bool IsNavigatingToBoard() const = 0;
    virtual bool IsSearchingForMatch() const = 0;
    virtual void PublishSysUIAnalytics(LivePVPUIAnalytics) = 0;

    // ---- The game on the board ----

    virtual bool IsOfferedInGame() const = 0;  // the game can be played live
    // The player waits for the answer of an opponent who is available, or is entering the live match.
    virtual bool IsInvitePending() const = 0;
    // Like IsInvitePending, but also true if the invited opponent wasn't available.
    virtual bool IsSessionStarting() const = 0;
    virtual bool IsConnected() const = 0;
    virtual void OpenLoadingPopup() = 0;
    virtual void Quit() = 0;  // leaves the live match at once when the program ends
    // Calls `createGame` for a rematch, unless the opponent creates the game.
    virtual void TryRematch(Action<> createGame) = 0;
    Signal<bool> OnFeatureAvailabilityChanged;
    Signal<> OnSessionStatusChanged;

    // ---- In the lobby ----

    virtual std::vector<int> OnlineUsers() const = 0;  // empty while the feature isn't available
    virtual bool IsUserOnline(int userId) const = 0;
    // Whether an invitation to another game is held back until the player's turn is over.
    virtual bool IsInviteHeld() const = 0;
    virtual void ShowHeldInvite() = 0;  // without waiting for the end of the turn
    // Whether the player has an invitation to continue this game live.
    virtual bool HasPendingInvite(const Text& gameId) const = 0;

    virtual bool IsFeatureAndMatchMeAvailable() const = 0;
    // Searches for any opponent who wants to play live now.
    virtual void BeginMatchMeSearch(Answer<> ended) = 0;
    // `returns`: the player goes back to where the search has begun.
    virtual void CancelMatchMeSearch(bool returns = true) = 0;
};

}
