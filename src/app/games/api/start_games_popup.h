// A popup that offers a list of players and starts a game with each one that is selected.
#pragma once
#include "app/lobby/api/enums/lobby.h"
#include "education/api/onboarding_analytics.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "social/api/enums/players.h"

namespace Lexaro {

// What the popup offers and says when a rule of the server opens it.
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
    bool ShowFbButton = false;  // also to a new player
    bool IsFirstLogin = false;
    Ref<IOnboardingAnalyticsController> OnboardingAnalyticsController =
        Make<IOnboardingAnalyticsController>();
    Action<> OnClosePlayMultiFriendsPopup;

    PlayMultiFriendsPopupConfig()
        : DynamicGamePopupConfig("PlayWithMultiFriendsPopup", "popups/playmultifriends.ab") {}
};

}
