// Reports invitations to analytics: the screens that the player sees, the buttons that are clicked, and the
// links that are sent.
#pragma once
#include "framework/mvvm/base_service.h"
#include "social/api/rewarded_invites_service.h"

namespace Lexaro {

// Where the player came from.
enum class InviteSource : int32_t {
    LobbyCarouselCard,
    SocialFeedPermanentHeader,
    ActiveGameCard,
    Prompt,
    FriendsModule,
    Other,
    Board,
    DeepLink,
    BotBadge,
    Profile,
    Collections,
};
// The place of a screen or click in a flow. NextFlow stands for every step between the first and the last.
enum class InviteStep : int32_t { StartFlow, FinishFlow, NextFlow };

enum class RewardedInviteContext : int32_t {
    NONE,
    SHARE_LEXARO_IN_PROGRESS,
    SHARE_DUELS_RESULT,
    SHARE_LEXARO_RESULT,
    SHARE_BIG_WORDS,
    SHARE_LEXARO_SCORE,
    GAME_ROOMS,
    SHARE_USER_PROFILE,
    SHARE_COMPLETED_COLLECTION,
};
ENUM_NAMES(RewardedInviteContext, NONE, SHARE_LEXARO_IN_PROGRESS, SHARE_DUELS_RESULT, SHARE_LEXARO_RESULT,
    SHARE_BIG_WORDS, SHARE_LEXARO_SCORE, GAME_ROOMS, SHARE_USER_PROFILE, SHARE_COMPLETED_COLLECTION)

class InviteAnalytics {
public:
    static constexpr const char *InviteFlow = "friend_invite_flow", *PhoneFlow = "verify_phone_flow";

    struct Screen {
        InviteSource Source = InviteSource::Other;
        Text Entity;
        Text Name = nullptr;  // if absent, the name of the current scene is reported
        Text Flow = "";
    };
    void TrackImpression(const Screen& screen, InviteStep step) { Publish(screen, step, "IMPRESSION", ""); }
    void TrackClick(const Screen& screen, InviteStep step, const Text& button) {
        Publish(screen, step, "CLICK", button);
    }
    void TrackShare(const Screen& screen, InviteStep step, ShareApplication application);
    // The player has clicked a button that opens the popup with the invitations. This begins a flow. All
    // these buttons report the same source, and only `place` tells them apart.
    void TrackEntry(const Text& place);
    void TrackSent(const RewardedInviteData& invite, RewardedInviteContext context, bool hasPicture);

    // Whether the player is between the first and the last step of a flow.
    bool IsFollowingRewardInviteFlow() const { return _isInFlow; }

private:
    void Publish(const Screen& screen, InviteStep step, const char* interaction, const Text& button);

    bool _isInFlow = false;
    int _flowOrder = 0;
};

}
