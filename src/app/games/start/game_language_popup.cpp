/*
 * Fills a popup with one row per language, marks the current and the available ones, and handles a
 * tap on a row. The base class builds and refreshes the rows, while the derived popups supply the
 * starting language and the effect of a tap: one changes the profile and then closes, the other
 * reports to its config's handlers. Rows must be added before the first refresh, which updates
 * existing rows only.
 */
#include "app/games/start/game_language_popup.h"

#include "engine/node.h"
#include "framework/assets/api/language_select_event.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/dictionary_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/dictionary_manager.h"

namespace Lexaro {

void GameLocaleVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _locale, _isAvailable, _isCurrent, _selectFlag);
    ViewModel::Fields(binder);
}

void GameLocaleVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    node->name = EnumName(Model()->GameLocale);
    _locale.Set(Model()->GameLocale);
    _isAvailable.Set(Model()->IsAvailable);
    _isCurrent.Set(Model()->IsCurrent);
}

void BaseLanguagePopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _currentLocale, _dictionariesAvailability, _dictionaryInfos);
    PopupContent::Fields(binder);
}

void BaseLanguagePopup::AddLanguageRows(std::span<const GameLocale> locales) {
    for (auto locale : locales) {
        auto model = Make<GameLocaleModel>();
        model->GameLocale = locale;
        // The call is virtual, so a tap on the row ends up in the derived popup's SelectLanguage.
        model->SelectLocale = {this, &BaseLanguagePopup::SelectLanguage};
        _dictionariesAvailability.Add(model);
    }
}

void BaseLanguagePopup::ShowCurrentLanguage(GameLocale locale) {
    // This comes first because IsTicked compares each row with it: after a switch from French to
    // German, the old value would leave the tick on French.
    _currentLocale.Set(locale);
    for (auto model : _dictionariesAvailability) {
        model->IsAvailable = IsAvailable(model->GameLocale);
        model->IsCurrent = IsTicked(model->GameLocale);
        model->RaiseChange();
    }
    _dictionaryInfos.Clear();
    for (auto& source : GetDictionarySourcesByLocale(locale)) _dictionaryInfos.Add(source);
}

// ---- The profile's language ----

void GameLanguagePopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    AddLanguageRows(GameLocales);
    ShowCurrentLanguage(Service<ILexaroProfileService>()->PrimaryLanguage());
}

bool GameLanguagePopupContent::IsAvailable(GameLocale locale) const {
    return std::ranges::count(Service<ILexaroProfileService>()->GameLanguages(), locale);
}

void GameLanguagePopupContent::SelectLanguage(GameLocale locale) {
    Service<ILexaroProfileService>()->SetPrimaryLanguage(locale);
    ShowCurrentLanguage(locale);
    LexaroLanguageSelectEvent::Raise(locale);
    // The popup may be gone when the callback comes, hence the weak reference. The closing check
    // keeps the callback of a second tap from accepting again.
    Service<IDictionaryService>()->UseManager(locale, false, [self = Weak(this)](auto) {
        if (self && !self->IsBeingClosed()) self->Accept();
    });
}

void GameLanguagePopupContent::Settle() {
    if (auto& handler = ConfigAs<Config>().Handler) handler(_currentLocale);
}

// ---- A feature's language ----

void LanguageSelectorPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    AddLanguageRows(GameLocales);
    ShowCurrentLanguage(ConfigAs<Config>().PrimaryLocale);
}

void LanguageSelectorPopupContent::SelectLanguage(GameLocale locale) {
    // If French is current and only French and Italian are available, a tap on Italian passes,
    // while French and German end here without calling the handler.
    if (locale == _currentLocale || !IsAvailable(locale)) return;
    ShowCurrentLanguage(locale);
    if (auto& handler = ConfigAs<Config>().OnSelectHandler) handler(locale);
}

void LanguageSelectorPopupContent::Accept() {
    if (auto& handler = ConfigAs<Config>().OnAcceptHandler) handler(_currentLocale);
    PopupContent::Accept();
}

void LanguageSelectorPopupContent::OnClose() {
    if (auto& handler = ConfigAs<Config>().OnCloseHandler) handler(_currentLocale);
    PopupContent::OnClose();
}

void LanguageSelectionController::OpenDictionaryLanguage() {
    Service<IPopupsService>()->OpenPopup(CreatePopupConfig());
}

}
