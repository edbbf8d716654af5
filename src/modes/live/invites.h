// Invitations to go on live, until they are answered or lapse.
#pragma once
#include "base/guid.h"
#include "base/signal.h"
#include "framework/mvvm/action.h"
#include "framework/shell/delayed_callback.h"
#include "framework/shell/timer_model.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class LiveMatches;
struct LexaroPlayerModel;
struct LivePVPInviteDto;

struct LivePVPInviteModel : Object {
    Ref<LexaroPlayerModel> PlayerModel;  // who invites
    Text GameId, RematchGameId;          // a rematch follows the game of that id
    Guid SessionId;
    DateTime ExpirationTime;
    Signal<> OnExpirationTimeUpdated;

    bool IsExpired() const;
};

class LiveInvites : public Tracked {
public:
    using Invite = Ref<LivePVPInviteModel>;
    explicit LiveInvites(LiveMatches& live) : _live(live) {}

    Invite Find(const Text& gameId, int inviterId = 0) const;  // of anybody, or null
    void OnReceived(Ref<LivePVPInviteDto> invite);
    void Show(const Invite& invite);
    void Answer(const Invite& invite, bool accepted);
    void Clear(const Text& gameId, bool accepted);                     // of that game; the server hears the answer
    void Reconcile(const std::vector<Ref<LivePVPInviteDto>>& listed);  // with what the server knows

private:
    void Process(Invite invite);
    void AcceptAtBoard(const Invite& invite);
    void ShowToast(const Invite& invite);
    void DropLapsed();

    LiveMatches& _live;
    std::vector<Invite> _pending;
    DelayedCallback _lapse{[this] { DropLapsed(); }};
};

}
