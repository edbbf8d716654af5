// Keeps the invitations to live matches that the player has received, until they are answered or expire.
#pragma once
#include "base/guid.h"
#include "base/signal.h"
#include "framework/mvvm/action.h"
#include "framework/shell/delayed_callback.h"
#include "framework/shell/timer_model.h"
#include "platform/foundation/errors.h"

namespace Lexaro {

class LiveMatches;
struct LexaroPlayerModel;
struct LivePVPInviteDto;
class LivePVPToastModel;

struct LivePVPInviteModel : Object {
    Ref<LexaroPlayerModel> PlayerModel;  // the player who invites
    Text GameId;
    Text RematchGameId;  // for a rematch, the id of the game before it
    Guid SessionId;
    DateTime ExpirationTime;
    Signal<> OnExpirationTimeUpdated;
    int Toasts = 0;  // how many toasts on the screen show this invitation; LivePVPToastVM counts them
    Ref<TimerModel> Question;  // the timer of the popup at the board, if any

    bool IsExpired() const;
};

class LiveInvites : public Tracked {
public:
    using Invite = Ref<LivePVPInviteModel>;
    explicit LiveInvites(LiveMatches& live) : _live(live) {}

    // Returns null if there is none, or if it has expired. Without `inviterId`, any player may have sent it.
    Invite Find(const Text& gameId, int inviterId = 0) const;
    void OnReceived(Ref<LivePVPInviteDto> invite);
    void Show(const Invite& invite);
    // While toasts are paused, invitations are held back, unless the player asks for them.
    bool IsAnyHeld() const;
    void ShowHeld();
    void Answer(const Invite& invite, bool accepted);
    // Removes the invitations to the game, and sends the answer to the server.
    void Clear(const Text& gameId, bool accepted);
    // Called when the inviting player has withdrawn the invitation.
    void OnClosed(Guid sessionId);
    void Reconcile(const std::vector<Ref<LivePVPInviteDto>>& listed);  // takes over the server's list

private:
    void Process(Invite invite);
    void AcceptAtBoard(const Invite& invite);
    void ShowAtBoard(const Invite& invite, bool isRematch);
    Ref<LivePVPToastModel> ToastFor(const Invite& invite);
    Invite FirstHeld() const;
    void DropLapsed();
    // Called when the server has taken the player's "yes", or hasn't answered in time.
    void OnTaken(const Ref<Error>& error);

    LiveMatches& _live;
    std::vector<Invite> _pending;
    // Counts the accepted invitations, so that late answers of the server can be ignored.
    int _accepted = 0;
    DelayedCallback _lapse{[this] { DropLapsed(); }};
    DelayedCallback _patience{[this] { OnTaken(Errors::General::NetworkRequestTimedOut); }};
};

}
