// The toasts of live matches: invitations, offers to continue a match, and opponents who are online now.
#pragma once
#include "app/popups/api/toasts.h"
#include "modes/live/invites.h"

namespace Lexaro {

enum class LivePVPToastType : int32_t { INVITE_ANSWER = 0, INVITE_BACK = 1, INVITE_ONLINENOW = 2, GO_ON = 3 };
ENUM_NAMES(LivePVPToastType, INVITE_ANSWER, INVITE_BACK, INVITE_ONLINENOW, GO_ON)

class LivePVPToastModel final : public PlayerToastModel {
public:
    LivePVPToastModel(Ref<LexaroPlayerModel> player, const Text& gameId, LivePVPToastType type);
    explicit LivePVPToastModel(const Ref<LivePVPInviteModel>& invite);

    LivePVPToastType Kind;
    Ref<LivePVPInviteModel> Invite;  // null if the toast doesn't show an invitation
    Function<void()> OnAccept, OnCancel, OnClose;
    // Called if an invitation's toast is removed without one of the other calls.
    Function<void()> OnRemoved;

    bool Equals(const ToastModel& other) const override {
        return dynamic_cast<const LivePVPToastModel*>(&other) && PlayerToastModel::Equals(other);
    }
};

}
