/*
 * Asks the dictionary service for word definitions and turns the answers into fields that the
 * screens show. The window asks once when a model is bound, the panel again at every model update.
 * Both clear their list and show loading before they call DefineWords, then drop an answer that no
 * longer belongs to them. ShowDefinitions ends the loading state, and the item view models format
 * the single lines.
 */
#include "match/hud/definitions.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "framework/assets/api/localizable_string.h"
#include "match/hud/letter_count.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

namespace {

GameLocale LocaleOfGame() {
    auto game = Service<ILexaroGameService>()->Game();
    // Without an open game, requests and lines fall back to US English.
    return game ? game->GameLocale : GameLocale::English_US;
}

}

// ---- From the ledger ----

void DefinitionWindowModel::OnClose() const {
    if (_onClose) _onClose();
}

void DefinitionWindowVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _definitionStrings, _loadingState, _onClose);
    ViewModel::Fields(binder);
}

void DefinitionWindowVM::OnModelBind() {
    ViewModel::OnModelBind();
    _onClose.Set([model = Model()] { model->OnClose(); });
    _definitionStrings.Clear();
    _loadingState.Set(AssetLoadingState::LOADING);
    Service<IDictionaryService>()->DefineWords(
        LocaleOfGame(), Model()->Words, [self = Weak(this), model = Model()](const auto& response) {
            // The window may be gone or bound to another model by the time the answer comes, so
            // the model of the request is compared with the present one.
            if (self && self->Model() == model) self->ShowDefinitions(response);
        });
}

void DefinitionWindowVM::ShowDefinitions(const Ref<WordDefinitionResponse>& response) {
    // Stored before the check, so a null or empty answer also replaces the last one in the model.
    Model()->Response = response;
    if (!response || response->Definitions.empty()) {
        Log::Warn("Failed to get definition for words");
        return _loadingState.Set(AssetLoadingState::FAILED);
    }
    _definitionStrings.AddRange(response->Definitions);
    _loadingState.Set(AssetLoadingState::LOADED);
}

// ---- From the board ----

void WordDefinitionVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _visibleState, _definitionList, _isLoading, _gameLocale, _rules,
        _onLedgerButtonClicked, _onBackgroundClick);
    ViewModel::Fields(binder);
}

void WordDefinitionVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _onBackgroundClick.Set({this, &WordDefinitionVM::Close});
    _onLedgerButtonClicked.Set({this, &WordDefinitionVM::OnLedgerClicked});
    _gameLocale.Set(LocaleOfGame());
    _rules.Set(Model()->Rules);
    _definitionList.Clear();
    _isLoading.Set(true);
    _visibleState.Set(VisibleState::VISIBLE);
    // The count is raised before DefineWords runs, so even an immediate answer matches. After two
    // updates the count is 2, and the late answer to request 1 is dropped. Model() is checked as
    // well, because the panel may have been closed meanwhile.
    Service<IDictionaryService>()->DefineWords(
        _gameLocale, Model()->Words, [self = Weak(this), request = ++_requestCount](const auto& response) {
            if (self && self->Model() && self->_requestCount == request) self->ShowDefinitions(response);
        });
}

void WordDefinitionVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _visibleState.Set(VisibleState::HIDDEN);
}

void WordDefinitionVM::ShowDefinitions(const Ref<WordDefinitionResponse>& response) {
    _isLoading.Set(false);
    // An answer with an empty list leaves the panel open without lines; a null one closes it. The
    // words are logged before Close, which unbinds the model they are read from.
    if (response) return _definitionList.AddRange(response->Definitions);
    Log::Warn("Got zero definitions for words", {{"list_words", Join(Model()->Words, ",")}});
    Close();
}

void WordDefinitionVM::OnLedgerClicked() {
    if (_ledgerCallback) _ledgerCallback();
    Close();
}

// ---- The lines of both lists ----

void WordDefinitionItemVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _word, _wordDefinition, _function);
    ViewModel::Fields(binder);
}

void WordDefinitionItemVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _word.Set(ReadableWord(LocaleOfGame(), Model()->Word));
    _function.Set(Model()->Function.Or(""));
    _wordDefinition.Set(ShortDefinitionOf(*Model()));
}

// "  a fruit " becomes "A fruit". The rest starts after the size of the original first character,
// so a letter of several bytes is replaced whole. Dots follow when Truncate has removed something,
// and they come on top of maxChars. Text that is blank after trimming gives the localized notice
// instead.
Text WordDefinitionItemVM::ShortDefinitionOf(const WordDefinition& definition) {
    constexpr size_t maxChars = 400;
    const std::string_view whole = Trim(definition.Definition);
    const std::string_view shown = Truncate(whole, maxChars);
    const std::string_view first = FirstCharacter(shown);
    if (whole.empty()) return "WORD_DEFINITION_NOT_AT_HAND"_text.Localize();
    return Concat(ToUpper(first), shown.substr(first.size()), shown.size() < whole.size() ? "..." : "");
}

void DictionaryInfoVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _source, _locale);
    ViewModel::Fields(binder);
}

void DictionaryInfoVM::OnModelBind() {
    ViewModel::OnModelBind();
    _source.Set(Model()->Source);
    _locale.Set(Model()->GameLocale);
}

void ShowDictionaries(ObservableList<Ref<DictionaryInfoModel>>& list, GameLocale locale) {
    list.Clear(false);
    list.AddRange(GetDictionarySourcesByLocale(locale));
}

}
