// Invitations to go on live, until they are answered or lapse.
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
    Ref<LexaroPlayerModel> PlayerModel;  // who invites
    Text GameId, RematchGameId;          // a rematch follows the game of that id
    Guid SessionId;
    DateTime ExpirationTime;
    Signal<> OnExpirationTimeUpdated;
    int Toasts = 0;  // on the screen, that ask him
    Ref<TimerModel> Question;  // at the board, that asks him until then

    bool IsExpired() const;
};

class LiveInvites : public Tracked {
public:
    using Invite = Ref<LivePVPInviteModel>;
    explicit LiveInvites(LiveMatches& live) : _live(live) {}

    Invite Find(const Text& gameId, int inviterId = 0) const;  // of anybody, or null
    void OnReceived(Ref<LivePVPInviteDto> invite);
    void Show(const Invite& invite);
    bool IsAnyHeld() const;  // one to another game waits for an answer, and no toast asks for it
    void ShowHeld();
    void Answer(const Invite& invite, bool accepted);
    // of that game; the server hears the answer
    void Clear(const Text& gameId, bool accepted);
    // whoever has invited him has taken it back
    void OnClosed(Guid sessionId);
    void Reconcile(const std::vector<Ref<LivePVPInviteDto>>& listed);  // with what the server knows

private:
    void Process(Invite invite);
    void AcceptAtBoard(const Invite& invite);
    Ref<LivePVPToastModel> ToastFor(const Invite& invite);
    Invite FirstHeld() const;
    void DropLapsed();
    void OnTaken(const Ref<Error>& error);  // the server has answered his "yes", or he has waited long enough

    LiveMatches& _live;
    std::vector<Invite> _pending;
    int _accepted = 0;
    DelayedCallback _lapse{[this] { DropLapsed(); }},
        _patience{[this] { OnTaken(Errors::General::NetworkRequestTimedOut); }};
};

}
