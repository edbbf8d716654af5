// The popups that ask for the player's consent: to the terms of service, notifications and tracking.
#pragma once
#include "base/answer.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "sdk/ads/api/ad_tracking_service.h"

namespace Lexaro {

// A preference that exists when the player has accepted the terms of service.
inline constexpr const char* TermsAcceptedKey = "IsLastKnownTermsOfServiceAccepted";

struct TosPopupConfig : PopupConfig {
    Answer<bool> OnAcceptCallback;  // true: accepted, false: the popup was removed
    bool IsNewPlayer;               // the popup also asks for a name and a language
    Text TermsOfServiceUrl, LearnMoreUrl;

    TosPopupConfig(Answer<bool> onAccept, bool isNewPlayer, Text termsOfServiceUrl, Text learnMoreUrl)
        : PopupConfig("ToSAgreementPopUp", "popups/tosagreement.ab"),
          OnAcceptCallback(std::move(onAccept)),
          IsNewPlayer(isNewPlayer),
          TermsOfServiceUrl(std::move(termsOfServiceUrl)),
          LearnMoreUrl(std::move(learnMoreUrl)) {}
};

// Invites the player to allow notifications.
struct PushUpsellConfig : DynamicGamePopupConfig {
    enum class Variants : int32_t { DEFAULT = 0, ARENA = 1, DUELS = 2, LEXARO = 3 };
    Variants Option;
    Function<void(bool accepted)> Callback;

    explicit PushUpsellConfig(Variants option, Function<void(bool)> callback = nullptr)
        : DynamicGamePopupConfig("PushUpsellPopupContent", "popups/pushupsell.ab"),
          Option(option),
          Callback(std::move(callback)) {}
};
ENUM_NAMES(PushUpsellConfig::Variants, DEFAULT, ARENA, DUELS, LEXARO)

// Explains why the game wants to track the player across apps, before the phone asks for the permission.
struct IDFAConsentConfig : DynamicGamePopupConfig {
    IDFAPrimerPopupLaunchType LaunchType;

    explicit IDFAConsentConfig(IDFAPrimerPopupLaunchType type)
        : DynamicGamePopupConfig("IDFAConsentPopupContent", "popups/idfaconsent.ab"), LaunchType(type) {}
};

}
