// Offers a list of players, and starts a game with each one that is ticked.
#pragma once
#include "app/lobby/api/enums/lobby.h"
#include "education/api/onboarding_analytics.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "social/api/enums/players.h"

namespace Lexaro {

// What the server's rule says of it: whom it offers, and in which words.
struct DynamicStartGamesPopupModel : ModelBase {
    SuggestedPlayersType Recommendation{};
    int RecommendationSize = 0, Size = 0;
    Text Title, Subtitle;
    bool CloseButtonActive = true, IconActive = true;
    Gradient BackgroundGradient{};
    ::Lexaro::Icon Icon{};
};

struct PlayMultiFriendsPopupConfig : DynamicGamePopupConfig {
    bool UsingLexaroOnboarding = false;
    bool ShowFbButton = false;  // to a new player, too
    bool IsFirstLogin = false;
    Ref<IOnboardingAnalyticsController> OnboardingAnalyticsController =
        Make<IOnboardingAnalyticsController>();
    Action<> OnClosePlayMultiFriendsPopup;

    PlayMultiFriendsPopupConfig()
        : DynamicGamePopupConfig("PlayWithMultiFriendsPopup", "popups/playmultifriends.ab") {}
};

}
