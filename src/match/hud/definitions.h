// Shows what words mean: in a window over the ledger, or in a panel when a word on the board is held.
#pragma once
#include "framework/assets/api/asset_loading_state.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/view_model.h"
#include "match/core/api/dictionary_sources.h"
#include "match/core/api/rules_types.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

// ---- From the ledger ----

class DefinitionWindowModel : public ModelBase {
public:
    explicit DefinitionWindowModel(std::vector<Text> words) : Words(std::move(words)) {}

    const std::vector<Text> Words;
    Ref<WordDefinitionResponse> Response;  // the last answer

    // `onClose` has to destroy the window.
    void Hydrate(Action<> onClose) { _onClose = std::move(onClose); }
    void OnClose() const;

private:
    Action<> _onClose;
};

class DefinitionWindowVM final : public ViewModel<DefinitionWindowModel> {
public:
    static AssetConfig Asset() { return {"Lexaro_DefinitionWindow", "gamemodes/lexaro/prefabs.ab"}; }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void ShowDefinitions(const Ref<WordDefinitionResponse>& response);

    ObservableList<Ref<WordDefinition>> _definitionStrings;
    Observable<AssetLoadingState> _loadingState;
    Observable<Action<>> _onClose;
};

// ---- From the board. The panel is open while it is bound to a model. ----

struct WordDefinitionModel : ModelBase {
    std::vector<Text> Words;
    LexaroRulesType Rules{};

    void Hydrate(std::vector<Text> words, LexaroRulesType rules) {
        Words = std::move(words);
        Rules = rules;
    }
};

class WordDefinitionVM final : public ViewModel<WordDefinitionModel> {
public:
    enum class VisibleState : int32_t { HIDDEN = 0, VISIBLE = 1 };

    void RegisterLedgerCallback(Action<> callback) { _ledgerCallback = std::move(callback); }
    void Close() { Unbind(); }
    bool IsVisible() const { return _visibleState == VisibleState::VISIBLE; }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    void ShowDefinitions(const Ref<WordDefinitionResponse>& response);
    void OnLedgerClicked();

    Observable<VisibleState> _visibleState;
    ObservableList<Ref<WordDefinition>> _definitionList;
    Observable<bool> _isLoading;
    Observable<GameLocale> _gameLocale;
    Observable<LexaroRulesType> _rules;
    Observable<Action<>> _onLedgerButtonClicked, _onBackgroundClick;
    Action<> _ledgerCallback;
    int _requestCount = 0;  // so far; only the answer to the last one is shown
};
ENUM_NAMES(WordDefinitionVM::VisibleState, HIDDEN, VISIBLE)

// ---- The lines of both lists ----

class WordDefinitionItemVM final : public ViewModel<WordDefinition> {
public:
    // The definition, beginning with a capital letter. A long one is cut.
    static Text ShortDefinitionOf(const WordDefinition& definition);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<Text> _word, _wordDefinition, _function;
};

class DictionaryInfoVM final : public ViewModel<DictionaryInfoModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

    Observable<DictionarySource> _source;
    Observable<GameLocale> _locale;
};

// Fills the list with the dictionaries behind the words of a language.
void ShowDictionaries(ObservableList<Ref<DictionaryInfoModel>>& list, GameLocale locale);

}
