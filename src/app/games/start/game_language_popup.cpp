#include "app/games/start/game_language_popup.h"

#include "engine/node.h"
#include "framework/assets/api/language_select_event.h"
#include "match/core/api/dictionary_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

using Services = CommonServiceFactory;

void GameLocaleVM::Fields(ObservableBinder& binder) {
    binder.Field("_locale", _locale);
    binder.Field("_isAvailable", _isAvailable);
    binder.Field("_isCurrent", _isCurrent);
    binder.Field("_selectFlag", _selectFlag);
    ViewModel::Fields(binder);
}

void GameLocaleVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    node->name = EnumName(Model()->GameLocale);
    _locale.Set(Model()->GameLocale);
    _isAvailable.Set(Model()->IsAvailable);
    _isCurrent.Set(Model()->IsCurrent);
}

void GameLanguagePopupContent::Fields(ObservableBinder& binder) {
    binder.Field("_currentLocale", _currentLocale);
    binder.Field("_dictionariesAvailability", _dictionariesAvailability);
    PopupContent::Fields(binder);
}

void GameLanguagePopupContent::ProcessConfig() {
    using enum GameLocale;
    PopupContent::ProcessConfig();
    for (auto locale : {English_US, English_NORVEX, English_GB, French, Italian, German, Spanish, Portuguese, Turkish}) {
        auto model = Make<GameLocaleModel>();
        model->GameLocale = locale;
        model->SelectLocale = {this, &GameLanguagePopupContent::Select};
        _dictionariesAvailability.Add(model);
    }
    ShowCurrent();
}

void GameLanguagePopupContent::ShowCurrent() {
    Service<ILexaroProfileService> profiles;
    _currentLocale.Set(profiles->PrimaryLanguage());
    for (auto model : _dictionariesAvailability) {
        model->IsAvailable = std::ranges::count(profiles->GameLanguages(), model->GameLocale);
        model->IsCurrent = model->GameLocale == _currentLocale;
        model->RaiseChange();
    }
}

void GameLanguagePopupContent::Select(GameLocale locale) {
    Services::GetService<ILexaroProfileService>()->SetPrimaryLanguage(locale);
    ShowCurrent();
    LexaroLanguageSelectEvent::Raise(locale);
    Services::GetService<IDictionaryService>()->UseManager(locale, false, [self = Weak(this)](auto) {
        if (self && !self->IsBeingClosed()) self->Accept();
    });
}

void GameLanguagePopupContent::OnClose() {
    if (auto& handler = ConfigAs<Config>().Handler) handler(_currentLocale);
    PopupContent::OnClose();
}

}
