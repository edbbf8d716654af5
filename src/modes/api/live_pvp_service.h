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

// Matches in which both players are there.
class ILivePVPService : public virtual IBaseService {
public:
    virtual bool IsFeatureEnabled() const = 0;
    virtual bool IsNavigatingToBoard() const = 0;
    virtual bool IsSearchingForMatch() const = 0;
    virtual void PublishSysUIAnalytics(LivePVPUIAnalytics) = 0;

    // ---- The game on the board ----

    virtual bool IsOfferedInGame() const = 0;  // enabled, unlocked, and available for this one
    virtual bool IsInvitePending() const = 0;  // its session waits briefly, or is loading
    virtual bool IsSessionStarting() const = 0;  // it waits at all, or is loading
    virtual bool IsConnected() const = 0;
    virtual void OpenLoadingPopup() = 0;
    virtual void Quit() = 0;  // the program ends: the other need not wait until his silence tells
    virtual void TryRematch(Action<> create) = 0;  // unless the opponent creates the game
    Signal<bool> OnFeatureAvailabilityChanged;
    Signal<> OnSessionStatusChanged;

    // ---- In the lobby ----

    virtual std::vector<int> OnlineUsers() const = 0;  // none while the feature is not available
    virtual bool IsUserOnline(int userId) const = 0;
    virtual bool IsInviteHeld() const = 0;  // one to another game waits for the end of the player's turn
    virtual void ShowHeldInvite() = 0;  // now, all the same
    virtual bool HasPendingInvite(const Text& gameId) const = 0;  // to go on with it live

    virtual bool IsFeatureAndMatchMeAvailable() const = 0;
    virtual void BeginMatchMeSearch(Answer<> ended) = 0;
    virtual void CancelMatchMeSearch(bool returns = true) = 0;  // to where it began
};

}
