// What the player has to agree to, or may.
#pragma once
#include "base/answer.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "sdk/ads/api/ad_tracking_service.h"

namespace Lexaro {

struct TosPopupConfig : PopupConfig {
    Answer<bool> OnAcceptCallback;  // he can't refuse: false means that the popup was taken away
    bool IsNewPlayer;               // who also says who he is
    Text TermsOfServiceUrl, LearnMoreUrl;

    TosPopupConfig(Answer<bool> onAccept, bool isNewPlayer, Text termsOfServiceUrl, Text learnMoreUrl)
        : PopupConfig("ToSAgreementPopUp", "popups/tosagreement.ab"),
          OnAcceptCallback(std::move(onAccept)),
          IsNewPlayer(isNewPlayer),
          TermsOfServiceUrl(std::move(termsOfServiceUrl)),
          LearnMoreUrl(std::move(learnMoreUrl)) {}
};

// Invites him to allow notifications.
struct PushUpsellConfig : DynamicGamePopupConfig {
    enum class Variants : int32_t { DEFAULT = 0, ARENA = 1, DUELS = 2, LEXARO = 3 };
    Variants Option;
    Function<void(bool accepted)> Callback;

    explicit PushUpsellConfig(Variants option, Function<void(bool)> callback = nullptr)
        : DynamicGamePopupConfig("PushUpsellPopupContent", "popups/pushupsell.ab"),
          Option(option),
          Callback(std::move(callback)) {}
};

// Explains the phone's question whether he may be followed from one program to the next.
struct IDFAConsentConfig : DynamicGamePopupConfig {
    IDFAPrimerPopupLaunchType LaunchType;

    explicit IDFAConsentConfig(IDFAPrimerPopupLaunchType type)
        : DynamicGamePopupConfig("IDFAConsentPopupContent", "popups/idfaconsent.ab"), LaunchType(type) {}
};

}
