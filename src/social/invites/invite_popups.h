// The popups that invite friends, and the one that welcomes a player who was invited.
#pragma once
#include "framework/shell/api/dynamic_game_popup.h"
#include "platform/foundation/api/records/response.h"
#include "social/invites/invite_analytics.h"

namespace Lexaro {

struct FriendsModuleUser;

// Shows the rewards for friends who join, and lets the player invite more.
struct InvitePopupConfig : DynamicGamePopupConfig {
    InviteSource Source;

    explicit InvitePopupConfig(InviteSource source)
        : DynamicGamePopupConfig("InviteFriendPopupContent", "rewardedinvite/shared.ab"), Source(source) {}
};

// Shown to a player who has opened an invitation link. Tells who has sent it, or why it isn't valid.
struct InvitationAcceptedConfig : PopupConfig {
    Ref<FriendsModuleUser> Friend;
    Ref<Error> Refusal;

    explicit InvitationAcceptedConfig(const Ref<FriendsModuleUser>& inviter)
        : InvitationAcceptedConfig(inviter, nullptr) {}
    explicit InvitationAcceptedConfig(const Ref<Error>& refusal)
        : InvitationAcceptedConfig(nullptr, refusal) {}

private:
    InvitationAcceptedConfig(const Ref<FriendsModuleUser>& inviter, const Ref<Error>& refusal)
        : PopupConfig("InvitationAcceptedPopupContent", "rewardedinvite/shared.ab"),
          Friend(inviter),
          Refusal(refusal) {}
};

void RegisterInvitePopups();

}
