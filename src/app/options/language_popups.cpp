// Popups for the language of the menus, and for the languages in which the player plays.
#include "app/games/start/game_language_popup.h"
#include "app/options/popups.h"
#include "framework/assets/api/localization_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

namespace {

// Asks the player before the menus change their language. UILanguagePopupContent opens it with
// both locales, and the change starts in Accept. The popup stays until the localization service
// has answered, because PopupContent::Accept is called from that answer.
class UILanguageChangeConfirmationPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        GameLocale CurrentLocale, SelectedLocale;

        Config(GameLocale current, GameLocale selected)
            : PopupConfig("UILanguageChangeConfirmationPopupContent", "popups/profile.ab"),
              CurrentLocale(current),
              SelectedLocale(selected) {}
    };

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _currentLocale, _selectedLocale);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _currentLocale.Set(ConfigAs<Config>().CurrentLocale);
        _selectedLocale.Set(ConfigAs<Config>().SelectedLocale);
    }

    void Accept() override {
        // std::exchange returns the old value, so a second tap during the change does nothing. The
        // flag is never reset, since the popup is accepted whether the change succeeds or fails.
        if (std::exchange(_isChangingLocale, true)) return;
        // The answer may come after the popup is gone. The weak reference guards the popup, while
        // the copied locale still reaches the profile and the analytics.
        Service<ILocalizationService>()->ChangeLocale(
            _selectedLocale, [self = Weak(this), locale = _selectedLocale.Value()](const auto& changed) {
                // An unqualified Accept would call this override again and stop at
                // _isChangingLocale.
                if (self) self->PopupContent::Accept();
                if (!changed.IsSuccess()) return;
                Service<ILexaroProfileService>()->SetPrimaryLanguage(locale);
                Service<IAnalyticsEventApi>()->TrackDeviceProperty("player.ui_locale", EnumName(locale));
            });
        // The server's catalogue may hold texts in the new language.
        Service<IHarbixCommodityService>()->RefreshFromServer();
    }

    Observable<GameLocale> _currentLocale, _selectedLocale;
    bool _isChangingLocale = false;
};

// A tap on a row changes nothing here but opens the confirmation. The marked row follows when the
// menus have really changed.
class UILanguagePopupContent final : public BaseLanguagePopup {
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        AddLanguageRows(MenuLocales);
        ShowCurrentLanguage(_texts->Locale());
        // The change is made by the confirmation popup, so this one learns of it from the event.
        // The handler captures this, so the connection belongs to the popup.
        _languageChanged = DomainEvents::RegisterDomainEventHandler<MenuLanguageChangedEvent>(
            [this](auto&) { ShowCurrentLanguage(_texts->Locale()); });
    }
    void SelectLanguage(GameLocale locale) override {
        // The order matters: a tap on the current language returns before the network check, which
        // may open a popup of its own.
        if (locale == _currentLocale ||
            !NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) {
            return;
        }
        OpenPopup(Make<UILanguageChangeConfirmationPopupContent::Config>(_currentLocale, locale));
    }

    Service<ILocalizationService> _texts;
    Connection _languageChanged;
};

class DictionaryLanguagesAboutPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Config() : PopupConfig("DictionaryLanguagesAboutPopupContent", "popups/dictionary.ab") {}
    };

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, sources);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        sources.AddRange(GetDictionarySources());
    }

    ObservableList<Ref<DictionaryInfoModel>> sources;
};

// Ticks change only _selected. The profile is written in Accept, after the checks there.
class DictionaryLanguagesPopupContent final : public BaseLanguagePopup {
    // The order of the rows. If the player unticks the primary language, the first ticked one replaces it.
    // That is why British English comes before the international one.
    static constexpr auto RowOrder = [] {
        // Works on a copy, so GameLocales keeps its own order. Whoever reorders its first entries
        // must check the two indices below.
        auto locales = GameLocales;
        std::swap(locales[1], locales[2]);
        return locales;
    }();

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _onAbout);
        BaseLanguagePopup::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // IsTicked reads this set, so it is filled before the rows are added.
        _selected = {_profiles->GameLanguages().begin(), _profiles->GameLanguages().end()};
        AddLanguageRows(RowOrder);
        ShowCurrentLanguage(_profiles->PrimaryLanguage());
    }
    bool IsTicked(GameLocale locale) const override { return _selected.contains(locale); }
    void SelectLanguage(GameLocale locale) override {
        // erase returns 1 for a ticked language and 0 for any other, so each tap toggles the tick.
        if (!_selected.erase(locale)) _selected.insert(locale);
        ShowCurrentLanguage(locale);
    }

    void Accept() override {
        if (!NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) return;
        std::vector<GameLocale> locales;
        // Filters RowOrder instead of copying the set, because locales[0] may become the primary
        // language and has to follow the order of the rows.
        std::ranges::copy_if(
            RowOrder, std::back_inserter(locales), [this](auto locale) { return IsTicked(locale); });
        // Keeps the popup open for another choice, and guarantees that locales[0] exists below.
        if (locales.empty()) {
            return OpenErrorPopup(
                "NO_DICTIONARIES_SELECTED_TITLE"_text, "NO_DICTIONARIES_SELECTED_MESSAGE"_text);
        }
        _profiles->SetLanguages(
            IsTicked(_profiles->PrimaryLanguage()) ? _profiles->PrimaryLanguage() : locales[0], locales);
        PopupContent::Accept();
        // Raised after SetLanguages, so that listeners find the new languages in the profile.
        LexaroProfileEvent::Raise(_profiles->Self());
    }

    Observable<Action<>> _onAbout{[] { OpenPopup(Make<DictionaryLanguagesAboutPopupContent::Config>()); }};
    // Sorted by enum value, not by row, so use it only to look up ticks.
    std::set<GameLocale> _selected;
    Service<ILexaroProfileService> _profiles;
};

}

// The names in this list equal the strings that the configs pass to PopupConfig. Rename both
// together.
void RegisterLanguagePopups() {
    REGISTER_PARTS(DictionaryLanguagesAboutPopupContent, DictionaryLanguagesPopupContent,
        LanguageSelectorPopupContent, UILanguageChangeConfirmationPopupContent, UILanguagePopupContent);
}

}
