/*
 * Connects invitations and sharing with the rest of the application through one Feature, which
 * holds three registration functions and two late start steps. The first function registers popups
 * and the share panel, the second the services and two ways into the invitation popup, and the
 * third makes that popup available to content rules. The start steps initialize two of the
 * services, which must have been registered by then.
 */
#include "social/invites/register.h"

#include "app/games/cards/game_card_kinds.h"
#include "app/lobby/api/global_popup_manager.h"
#include "engine/parts.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "platform/foundation/common_service_factory.h"
#include "social/invites/invite_popups.h"
#include "social/invites/invites_service.h"
#include "social/invites/sharing.h"
#include "social/invites/viral_invite.h"

namespace Lexaro {

static void RegisterInvites() {
    RegisterInvitePopups();
    RegisterSharePanel();
    RegisterSharePopups();
    RegisterViralInvite();
}

static void RegisterInviteServices() {
    CommonServiceFactory::Register<InviteAnalytics>(Make<InviteAnalytics>());
    CommonServiceFactory::Register<IRewardedInvitesService, RewardedInvitesService>();
    CommonServiceFactory::Register<INativeShareService, NativeShareService>();
    CommonServiceFactory::Register<ViralFriendInviteService, ViralFriendInviteService>();
    CommonServiceFactory::Register<IShareService, ShareService>();
    // The config is made each time the popup is requested, here and for the game card below, and
    // its source tells where the player came from.
    Service<GlobalPopupManager>()->AddPopup(NavigationViews::POPUP_REWARDED_INVITES,
        [](auto&) { return Make<InvitePopupConfig>(InviteSource::DeepLink); });
    Service<GameCardKinds> cards;
    cards->AddSingleCardKind(
        {.kind = GameCardTemplates::NATIVE_INVITE, .section = HomeLobbyCards::NATIVE_INVITE});
    cards->AddHandler(GameCardTemplates::NATIVE_INVITE, [](auto&) {
        Service<IPopupsService>()->OpenPopup(Make<InvitePopupConfig>(InviteSource::ActiveGameCard));
    });
}

static void RegisterInvitePopupsForRules() {
    // Here one config is made at registration and handed over as an object.
    Service<IDynamicContentRuleService>()->RegisterGamePopup(
        "POPUP_REWARDED_INVITES_DEFAULT", Make<InvitePopupConfig>(InviteSource::Other));
}

const Feature InvitesFeature{
    .parts = RegisterInvites,
    .services = RegisterInviteServices,
    .popups = RegisterInvitePopupsForRules,
    .start = {{StartStage::LATE, Initialize<IRewardedInvitesService>},
        {StartStage::LATE, Initialize<ViralFriendInviteService>}},
};

}
