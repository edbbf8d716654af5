// Asks players who use several languages in which one they want to play an adventure. Its levels are played
// in the player's primary language, so the popup changes that.
#pragma once
#include "app/games/start/game_language_popup.h"

namespace Lexaro {

class AdventuresLanguagePopup final : public BaseLanguagePopup {
public:
    struct Config : PopupConfig {
        Text TreeClimbKey;
        Action<> OnChosen;  // may be null
        Config(Text treeClimbKey, Action<> onChosen)
            : PopupConfig("GameLanguagePopupContent", "popups/adventures/gamelanguagepopup.ab"),
              TreeClimbKey(std::move(treeClimbKey)),
              OnChosen(std::move(onChosen)) {}
    };

    static bool IsDue(const Text& treeClimbKey);  // false if the player was asked already, or needn't be

    void ProcessConfig() override;
    void Accept() override;
    void OnOutroAfterAcceptComplete() override;

private:
    void Fields(ObservableBinder& binder) override;
    void SelectLanguage(GameLocale locale) override { ShowCurrentLanguage(locale); }
    bool IsAvailable(GameLocale locale) const override;

    Observable<bool> _doNotShowAgain;
    Observable<Action<>> _onShowAgainToggle{[this] { _doNotShowAgain.Set(!_doNotShowAgain); }};
};

}
