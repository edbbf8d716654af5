#pragma once
#include "framework/shell/api/dynamic_game_popup.h"
#include "platform/foundation/api/records/response.h"
#include "social/invites/invite_analytics.h"

namespace Lexaro {

struct FriendsModuleUser;

// What friends who join bring, and ways to ask them.
struct InvitePopupConfig : DynamicGamePopupConfig {
    InviteSource Source;

    explicit InvitePopupConfig(InviteSource source)
        : DynamicGamePopupConfig("InviteFriendPopupContent", "rewardedinvite/shared.ab"), Source(source) {}
};

// To who has opened a friend's link: whose it was, or why it leads nowhere.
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
