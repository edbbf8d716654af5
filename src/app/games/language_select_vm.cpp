/*
 * Fills the list of the player's languages and keeps exactly the chosen one marked. OnEnabled
 * builds a model for each language in the profile. A tap on a row runs LanguageItemVM::OnSelect,
 * which finds the list above it and calls Select; that remembers the choice, updates the marks and
 * announces the language.
 */
#include "app/games/language_select_vm.h"

#include "engine/parts.h"
#include "framework/assets/api/language_select_event.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

int LexaroLanguageModel::CompareTo(const LexaroLanguageModel& other) const {
    using enum GameLocale;
    static constexpr GameLocale order[] = {English_US, French, Italian, German, Spanish, Portuguese, Turkish};
    const auto ownPlace = std::ranges::find(order, Language);
    const auto otherPlace = std::ranges::find(order, other.Language);
    const bool haveFixedPlaces = ownPlace != std::end(order) && otherPlace != std::end(order);
    // Italian against Spanish gives 2 - 4 = -2, so Italian comes first.
    return haveFixedPlaces ? int(ownPlace - otherPlace) : int(Language) - int(other.Language);
}

void LanguageSelectVM::Describe(PartFields& f) {
    PART_FIELDS(f, LanguageSelectVM, _overrideVisibility);
}

void LanguageSelectVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _locales, _isVisible);
}

void LanguageSelectVM::OnEnabled() {
    auto self = Service<ILexaroProfileService>()->Self();
    std::vector<Ref<LexaroLanguageModel>> models;
    for (GameLocale language : self->GameLanguages) {
        auto& model = models.emplace_back(Make<LexaroLanguageModel>());
        model->Language = language;
        // An earlier choice on this screen wins over the profile's primary language, so it
        // survives when the screen is enabled again.
        model->IsLastPlayed = language == _chosenLanguage.value_or(self->PrimaryLanguage);
    }
    _isVisible.Set(_overrideVisibility || models.size() > 1);
    _locales.Clear();
    _locales.AddRange(models);
}

void LanguageSelectVM::Select(const LexaroLanguageModel& chosen) {
    _chosenLanguage = chosen.Language;
    for (auto model : _locales) {
        // The models are changed in place, so each row has to be told through RaiseChange.
        model->IsLastPlayed = model->Language == chosen.Language;
        model->RaiseChange();
    }
    LexaroLanguageSelectEvent::Raise(chosen.Language);
}

void LanguageItemVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _locale, _isSelected, _selectHandler);
    ViewModel::Fields(binder);
}

void LanguageItemVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _selectHandler.Set({this, &LanguageItemVM::OnSelect});
    _locale.Set(Model()->Language);
    _isSelected.Set(Model()->IsLastPlayed);
}

void LanguageItemVM::OnSelect() {
    // A row outside a list ignores the tap.
    if (auto* list = node->GetInParents<LanguageSelectVM>()) list->Select(*Model());
}

}
