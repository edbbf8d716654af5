/*
 * Decides whether to ask for a language, shows the choice and stores it. IsDue reads the two
 * preferences that Accept writes, so accepting is what stops the question from returning. The
 * caller's action waits until the popup has closed, when the new language is already set.
 */
#include "modes/adventures/language_popup.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "match/core/api/dictionary_service.h"
#include "metagame/api/profile_service.h"
#include "framework/assets/api/language_select_event.h"
#include "platform/services/user_service.h"

namespace Lexaro {

static constexpr const char* DoNotAskKey = "ADVENTURES_DO_NOT_ASK_SHOW_LANGUAGE_POPUP";
static constexpr const char* LastAskedAdventureKey = "ADVENTURES_SAVED_CONFIG_FOR_TREECLIMB";

bool AdventuresLanguagePopup::IsDue(const Text& treeClimbKey) {
    // Only the last adventure's key is kept. After accepting for A and then for B, the question is
    // due for A again, unless the player has opted out.
    return Service<ILexaroProfileService>()->GameLanguages().size() > 1 &&
        !PlayerPrefsProxy::GetBool(PlayerKey(DoNotAskKey)) &&
        PlayerPrefsProxy::GetString(PlayerKey(LastAskedAdventureKey)) != treeClimbKey;
}

void AdventuresLanguagePopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _doNotShowAgain, _onShowAgainToggle);
    BaseLanguagePopup::Fields(binder);
}

void AdventuresLanguagePopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    _doNotShowAgain.Set(PlayerPrefsProxy::GetBool(PlayerKey(DoNotAskKey)));
    AddLanguageRows(GameLocales);
    ShowCurrentLanguage(Service<ILexaroProfileService>()->PrimaryLanguage());
}

bool AdventuresLanguagePopup::IsAvailable(GameLocale locale) const {
    // A count above zero converts to true.
    return std::ranges::count(Service<ILexaroProfileService>()->GameLanguages(), locale);
}

void AdventuresLanguagePopup::Accept() {
    Service<ILexaroProfileService>()->SetPrimaryLanguage(_currentLocale);
    Service<IDictionaryService>()->PreloadDictionary(_currentLocale);
    // Written even when false, so clearing the tick also clears a stored opt-out.
    PlayerPrefsProxy::PutBool(PlayerKey(DoNotAskKey), _doNotShowAgain);
    PlayerPrefsProxy::PutString(PlayerKey(LastAskedAdventureKey), ConfigAs<Config>().TreeClimbKey);
    LexaroLanguageSelectEvent::Raise(_currentLocale.Value());
    // Comes last, so that the language and preferences are stored before closing begins.
    PopupContent::Accept();
}

void AdventuresLanguagePopup::OnOutroAfterAcceptComplete() {
    if (auto& onChosen = ConfigAs<Config>().OnChosen) onChosen();
}

}
