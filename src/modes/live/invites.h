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
    int ToastCount = 0;  // how many toasts on the screen show this invitation; LivePVPToastVM counts them
    Ref<TimerModel> QuestionTimer;  // the timer of the popup at the board, if any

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
    bool HasHeldInvite() const;
    void ShowHeldInvite();
    void Answer(const Invite& invite, bool isAccepted);
    // Removes the invitations to the game, and sends the answer to the server.
    void AnswerAll(const Text& gameId, bool isAccepted);
    // Called when the inviting player has withdrawn the invitation.
    void OnClosed(Guid sessionId);
    void Reconcile(const std::vector<Ref<LivePVPInviteDto>>& serverInvites);  // takes over the server's list

private:
    void AddOrUpdate(Invite invite);
    void OpenBoardAndAccept(const Invite& invite);
    void ShowAtBoard(const Invite& invite, bool isRematch);
    Ref<LivePVPToastModel> CreateToast(const Invite& invite);
    Invite FindHeldInvite() const;
    void RemoveExpired();
    // Called when the server has taken the player's "yes", or hasn't answered in time.
    void OnAcceptanceAnswered(const Ref<Error>& error);

    LiveMatches& _live;
    std::vector<Invite> _pendingInvites;
    // Counts the accepted invitations, so that late answers of the server can be ignored.
    int _acceptedCount = 0;
    DelayedCallback _expiryTimer{[this] { RemoveExpired(); }};
    DelayedCallback _answerTimeout{[this] { OnAcceptanceAnswered(Errors::General::NetworkRequestTimedOut); }};
};

}
