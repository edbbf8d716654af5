// Popups in which the player chooses a language.
#pragma once
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "match/core/api/dictionary_sources.h"

namespace Lexaro {

struct GameLocaleModel : ModelBase {
    ::Lexaro::GameLocale GameLocale{};
    bool IsAvailable = false;
    bool IsCurrent = false;
    Action<::Lexaro::GameLocale> SelectLocale;
};

class GameLocaleVM final : public ViewModel<GameLocaleModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<GameLocale> _locale;
    Observable<bool> _isAvailable, _isCurrent;
    Observable<Action<>> _selectFlag{[this] { Model()->SelectLocale(Model()->GameLocale); }};
};

// Shows a row for each language. Derived popups decide what a tap on a row does.
class BaseLanguagePopup : public PopupContent {
public:
    using enum GameLocale;
    static constexpr std::array GameLocales{
        English_US, English_NORVEX, English_GB, French, Italian, German, Spanish, Portuguese, Turkish};
    static constexpr std::array MenuLocales{
        English_US, English_GB, French, Italian, German, Spanish, Portuguese, Turkish};

protected:
    BaseLanguagePopup() { toggleHeader = true; }
    void Fields(ObservableBinder& binder) override;
    void AddLanguageRows(std::span<const GameLocale> locales);
    void ShowCurrentLanguage(GameLocale locale);

    virtual void SelectLanguage(GameLocale locale) = 0;
    virtual bool IsAvailable(GameLocale) const { return true; }
    virtual bool IsTicked(GameLocale locale) const { return locale == _currentLocale; }

    Observable<GameLocale> _currentLocale;

private:
    ObservableList<Ref<GameLocaleModel>> _dictionariesAvailability;
    ObservableList<Ref<DictionaryInfoModel>> _dictionaryInfos;  // the word lists of the current language
};

// The popup for the primary language of the player's profile, in which new games are played.
class GameLanguagePopupContent final : public BaseLanguagePopup {
public:
    struct Config : PopupConfig {
        Function<void(GameLocale)> Handler;  // called with the language when the popup closes

        explicit Config(Function<void(GameLocale)> handler = nullptr)
            : PopupConfig("GameLanguagePopupContent", "popups/dictionary.ab"), Handler(std::move(handler)) {}
    };

    void ProcessConfig() override;
    void Settle() override;

private:
    void SelectLanguage(GameLocale locale) override;
    bool IsAvailable(GameLocale locale) const override;
};

// The popup for the language of a single feature, which offers its own choice. The profile stays as it is.
class LanguageSelectorPopupContent : public BaseLanguagePopup {
public:
    struct Config : PopupConfig {
        std::vector<GameLocale> AvailableLocales;
        GameLocale PrimaryLocale{};
        Action<GameLocale> OnSelectHandler, OnAcceptHandler, OnCloseHandler;

        explicit Config(Text asset = "LanguageSelectorPopupContent", Text bundle = "popups/dictionary.ab")
            : PopupConfig(std::move(asset), std::move(bundle)) {}
    };

    void ProcessConfig() override;
    void Accept() override;
    void OnClose() override;

private:
    void SelectLanguage(GameLocale locale) override;
    bool IsAvailable(GameLocale locale) const override {
        return std::ranges::count(ConfigAs<Config>().AvailableLocales, locale);
    }
};

// The base of features that have a language of their own and a popup to choose it.
class LanguageSelectionController {
public:
    virtual ~LanguageSelectionController() = default;
    virtual GameLocale Locale() const = 0;
    void OpenDictionaryLanguage();

protected:
    virtual Ref<PopupConfig> CreatePopupConfig() = 0;
};

}
