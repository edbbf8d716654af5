// What the popups in this folder share: their registration, and helpers that open popups and check names.
#pragma once
#include "app/popups/api/error_popups.h"
#include "engine/parts.h"
#include "framework/shell/api/popups_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void RegisterProfileOptionsPopups();
void RegisterLanguagePopups();
void RegisterAccountPopups();
void RegisterPrivacyPopups();
void RegisterPhotoPopups();
void NamePrivacyPopups();  // lets the server's rules open them by name

inline Ref<PopupConfig> ProfilePopup(Text name) {
    return Make<PopupConfig>(std::move(name), "popups/profile.ab");
}
inline void OpenPopup(Ref<PopupConfig> config) {
    Service<IPopupsService>()->OpenPopup(std::move(config));
}

inline void OpenErrorPopup(LocalizableString title, LocalizableString message) {
    auto error = Make<ErrorPopupContent::Config>();
    error->localizedTitle = std::move(title);
    error->localizedMessage = std::move(message);
    OpenPopup(error);
}

enum class LexaroUsernameResultCodes : int32_t;

// The reason why a name was refused, as a text for the player.
LocalizableString NameErrorMessage(LexaroUsernameResultCodes result);
// Tells the player why a name was refused, and suggests a similar one if possible. Does nothing for OK.
void OpenNameError(LexaroUsernameResultCodes result, const Text& name);
// Opens an error popup if the name is taken. SetDisplayName calls it with the server's answer.
void ShowErrorIfNameIsTaken(bool isFree);
// The valid name that comes closest to one with forbidden characters. Null if there is none.
Text ClosestValidName(const Text& name);

struct EmailAccountConfig : PopupConfig {
    // true: links the player's account and offers a recovery link. false: signs in to an existing account.
    bool OffersLink;

    explicit EmailAccountConfig(bool offersLink)
        : PopupConfig("EmailAccountPopupContent", "popups/profile.ab"), OffersLink(offersLink) {}
};

struct ProfileOptionsConfig : PopupConfig {
    bool InstantNameSelection;  // the name field has the keyboard focus from the start

    explicit ProfileOptionsConfig(bool instantNameSelection)
        : PopupConfig("ProfileOptionsPopupContent", "popups/profile.ab"),
          InstantNameSelection(instantNameSelection) {}
};

}
