/*
 * Turns what the player does with invitations into analytics events and hands them to the data
 * event service. Impressions, clicks and shares all end in Publish, which also numbers the steps
 * of a flow. It keeps that number, and whether a flow is open, between calls, so the order of the
 * calls shapes what is reported. TrackSent stands apart: it builds a different event for an
 * invitation that was sent and numbers it with a counter in the player prefs, without touching the
 * flow.
 */
#include "social/invites/invite_analytics.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

namespace {

constexpr const char* InvitesSentCountKey = "rewarded_invites:invites_sent_count";

struct SysInviteEvent final : AnalyticsEvent {
    int SourceUserId = 0, AcceptingUserId = 0, NInvites = 0;
    Text Action, Type, Channel, InviteId, Context;

    Text GetAnalyticsEventName() const override { return "sys.invite"; }
    Value::Map ToEventSpec() const override {
        return {{"accepting_user_id", AcceptingUserId}, {"source_user_id", SourceUserId}, {"action", Action},
            {"type", Type}, {"channel", Channel}, {"n_invites", NInvites}, {"invited_id", InviteId},
            {"context", Context}};
    }
};

// Other, BotBadge and Collections have no text of their own here, so they report the scene that
// the navigation service names as the previous one.
Text PreviousScreen(InviteSource source) {
    switch (source) {
        case InviteSource::LobbyCarouselCard: return "lobby_carousel_card";
        case InviteSource::SocialFeedPermanentHeader: return "social_feed_permanent_header";
        case InviteSource::ActiveGameCard: return "active_game_card";
        case InviteSource::Prompt: return "prompt";
        case InviteSource::FriendsModule: return "friends_module";
        case InviteSource::Board: return "board";
        case InviteSource::DeepLink: return "deeplink";
        case InviteSource::Profile: return "profile";
        default: return EnumName(Service<INavigationService>()->PreviousScene());
    }
}

// Applications without a case of their own, such as Facebook and Messenger, are reported as
// fb_connect. These names aren't the channel names that go with a link: the address book is
// "contacts" here and "address_book" there.
const char* ButtonFor(ShareApplication application) {
    switch (application) {
        case ShareApplication::WhatsApp: return "whatsapp";
        case ShareApplication::AddressBook: return "contacts";
        case ShareApplication::Share: return "os_share";
        default: return "fb_connect";
    }
}

}

// The steps of a flow have the numbers 1, 2, 3, … The last step has the number −1.
void InviteAnalytics::Publish(
    const Screen& screen, InviteStep step, const char* interaction, const Text& button) {
    // NextFlow leaves the flag alone, so a step in the middle neither opens nor closes a flow.
    if (step != InviteStep::NextFlow) _isInFlow = step == InviteStep::StartFlow;
    if (step == InviteStep::StartFlow) {
        _flowOrder = 1;
    } else if (step == InviteStep::FinishFlow) {
        _flowOrder = -1;
    } else {
        // StartFlow, NextFlow, NextFlow, FinishFlow are reported as 1, 2, 3 and −1. Only StartFlow
        // sets the count back to 1.
        ++_flowOrder;
    }
    ScreenInteractionEvent event;
    event.InteractionType = interaction;
    event.InteractionCategory = "social";
    event.ScreenName =
        screen.Name.Null() ? EnumName(Service<INavigationService>()->CurrentScene()) : screen.Name;
    event.PreviousScreenName = PreviousScreen(screen.Source);
    event.EntityName = screen.Entity;
    event.ButtonName = button;
    event.FlowIdentifier = screen.Flow;
    event.FlowOrder = _flowOrder;
    Service<IDataEventService>()->Publish(event);
}

void InviteAnalytics::TrackShare(const Screen& screen, InviteStep step, ShareApplication application) {
    TrackClick(screen, step, ButtonFor(application));
}

void InviteAnalytics::TrackEntry(const Text& place) {
    TrackClick({.Source = InviteSource::LobbyCarouselCard, .Entity = place, .Flow = InviteFlow},
        InviteStep::StartFlow, "friend_invite_entry");
}

void InviteAnalytics::TrackSent(
    const RewardedInviteData& invite, RewardedInviteContext context, bool hasPicture) {
    SysInviteEvent event;
    event.SourceUserId = Service<ILexaroProfileService>()->Self()->UserId;
    event.UserId = event.SourceUserId;
    event.Action = hasPicture ? "SHARE_SENT" : "SEND";
    event.Type = hasPicture ? "SHARE_MY_BOARD" : "GAME_INVITE";
    event.Context = EnumName(context);
    event.Channel = invite.Channel;
    event.InviteId = invite.InviteId;
    // The count includes this invitation: with 4 stored, the event says 5, and 5 is stored for the
    // next time.
    event.NInvites = PlayerPrefsProxy::GetInt(InvitesSentCountKey) + 1;
    PlayerPrefsProxy::PutInt(InvitesSentCountKey, event.NInvites);
    Service<IDataEventService>()->Publish(event);
}

}
