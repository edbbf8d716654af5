// The language in which the player's next games are played.
#pragma once
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct GameLocaleModel : ModelBase {
    ::Lexaro::GameLocale GameLocale{};
    bool IsAvailable = false;  // he plays in it already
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

class GameLanguagePopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Function<void(GameLocale)> Handler;  // hears at its close which one it is

        explicit Config(Function<void(GameLocale)> handler = nullptr)
            : PopupConfig("GameLanguagePopupContent", "popups/dictionary.ab"), Handler(std::move(handler)) {}
    };

    void ProcessConfig() override;
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;
    void Select(GameLocale locale);
    void ShowCurrent();

    Observable<GameLocale> _currentLocale;
    ObservableList<Ref<GameLocaleModel>> _dictionariesAvailability;
};

}
