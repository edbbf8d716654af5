// Reports that the player has tried to connect an account of the social network.
#pragma once
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

struct FacebookConnectEvent : AnalyticsEvent {
    // The numbers follow from the order, and the event reports them as text: Quest is sent as "6".
    // Add new origins at the end, since one inserted earlier would shift the meaning of all that
    // follow.
    enum InteractionOrigin : int32_t {
        Undefined,
        GameTray,
        HomeLobby,
        FTUEConnectPrompt,
        ProfilePopupOptions,
        SocialFeed,
        Quest,
        FacebookPopup,
        UploadPhoto,
        FriendsModule,
        Inbox,
        SocialButterflyPopup,
        SocialButterflyCongratulationsPopup,
        SocialPlayer,
        SearchPlayer,
    };
    Text Context, Action;  // the numbers of an InteractionOrigin and an InteractionType
    bool Connected;

    FacebookConnectEvent(
        int userId, InteractionOrigin origin, InteractionType interactionType, bool connected)
        : Context(Concat(int(origin))), Action(Concat(int(interactionType))), Connected(connected) {
        // UserId belongs to the base class, so it can't be set in the initializer list.
        UserId = userId;
    }
    Text GetAnalyticsEventName() const override { return "facebook_connect"; }
    int GetPriority() const override { return PRIORITY_MEDIUM; }
    // Context and Action go out as strings of digits, Connected as a boolean.
    Value::Map ToEventSpec() const override {
        return {{"context", Context}, {"action", Action}, {"connected", Connected}};
    }
};

}
