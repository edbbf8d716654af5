// What the files of this room share.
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
void NamePrivacyPopups();

inline Ref<PopupConfig> ProfilePopup(Text name) {
    return Make<PopupConfig>(std::move(name), "popups/profile.ab");
}
inline void OpenPopup(Ref<PopupConfig> config) {
    Service<IPopupsService>()->OpenPopup(std::move(config));
}

inline void OpenErrorPopup(LocalizableString title, LocalizableString message) {
    auto error = Make<ErrorPopupContent::Config>();
    error->localizedTitle = std::move(title), error->localizedMessage = std::move(message);
    OpenPopup(error);
}

enum class LexaroUsernameResultCodes : int32_t;
LocalizableString WhatIsWrongWithName(LexaroUsernameResultCodes result);
void OpenNameError(LexaroUsernameResultCodes result, const Text& name);  // nothing opens if all is right
void TellWhetherNameIsFree(bool isFree);                              // only if it isn't
// as near to one with foreign characters as the rules allow; null when that is none, either
Text NameOffer(const Text& name);

struct EmailAccountConfig : PopupConfig {
    bool OffersLink;  // to this account

    explicit EmailAccountConfig(bool offersLink)
        : PopupConfig("EmailAccountPopupContent", "popups/profile.ab"), OffersLink(offersLink) {}
};

struct ProfileOptionsConfig : PopupConfig {
    bool InstantNameSelection;  // he can type at once

    explicit ProfileOptionsConfig(bool instantNameSelection)
        : PopupConfig("ProfileOptionsPopupContent", "popups/profile.ab"),
          InstantNameSelection(instantNameSelection) {}
};

}
