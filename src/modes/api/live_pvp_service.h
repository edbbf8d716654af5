#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct LivePVPIsConnectedChangedEvent : SingletonEvent<LivePVPIsConnectedChangedEvent> {
    bool IsConnected = false;
};
struct LivePVPOnPendingInviteUpdatedEvent : SingletonEvent<LivePVPOnPendingInviteUpdatedEvent> {};
struct LivePVPOnOnlineUsersUpdatedEvent : SingletonEvent<LivePVPOnOnlineUsersUpdatedEvent> {};

enum class LivePVPUIAnalytics : int32_t {
    MATCH_ME_CAROUSEL = 1, MATCH_ME_GAMECARD_LOBBY, MATCH_ME_GAMECARD_EOTT, MATCH_ME_FRIEND_PAGE, MATCH_ME_FRIEND_PAGE_MATCH_ME,
    ONLINE_NOW_CAROUSEL, ONLINE_NOW_POPUP_LOADED, ONLINE_NOW_POPUP_ACCEPT, ONLINE_NOW_POPUP_CANCEL,
    ONLINE_NOW_TOAST_LOADED, ONLINE_NOW_TOAST_ACCEPT, ONLINE_NOW_TOAST_CANCEL,
    MATCH_ME_SCREEN_LOADED, MATCH_ME_SCREEN_CANCEL, MATCH_ME_SCREEN_TIMEOUT, MATCH_ME_SCREEN_SUCCESS,
};

// Matches in which both players are there.
class ILivePVPService : public virtual IBaseService {
public:
    virtual bool IsFeatureEnabled() const { return false; }
    virtual bool IsNavigatingToBoard() const { return false; }
    virtual bool IsSearchingForMatch() const { return false; }
    virtual void PublishSysUIAnalytics(LivePVPUIAnalytics) {}

    // ---- The game on the board ----

    virtual bool IsOfferedInGame() const { return false; }    // enabled, unlocked, and available for this one
    virtual bool IsInvitePending() const { return false; }    // its session waits briefly, or is loading
    virtual bool IsSessionStarting() const { return false; }  // it waits at all, or is loading
    virtual bool IsConnected() const { return false; }
    virtual void OpenLoadingPopup() {}
    virtual void Quit(Answer<> told) { told(); }  // the program ends: the other need not wait until his silence tells
    virtual void TryRematch(Action<> create) { create(); }  // unless the opponent creates the game
    Signal<bool> OnFeatureAvailabilityChanged;
    Signal<> OnSessionStatusChanged;

    // ---- In the lobby ----

    virtual std::vector<int> OnlineUsers() const { return {}; }  // none while the feature is not available
    virtual bool IsUserOnline(int /*userId*/) const { return false; }
    virtual bool IsInviteHeld() const { return false; }  // one to another game waits for the end of the player's turn
    virtual void ShowHeldInvite() {}                     // now, all the same
    virtual bool HasPendingInvite(const Text& /*gameId*/) const { return false; }  // to go on with it live

    virtual bool IsFeatureAndMatchMeAvailable() const { return false; }
    virtual void BeginMatchMeSearch(Answer<> /*ended*/) {}
    virtual void CancelMatchMeSearch(bool /*returns*/ = true) {}  // to where it began
};

}
