// Levels are played in the player's primary language. Who has several is asked once for each adventure.
#pragma once
#include "app/games/start/game_language_popup.h"

namespace Lexaro {

class AdventuresLanguagePopup final : public BaseLanguagePopup {
public:
    struct Config : PopupConfig {
        Text TreeClimbKey;
        Action<> OnChosen;  // may be missing
        Config(Text treeClimbKey, Action<> onChosen)
            : PopupConfig("GameLanguagePopupContent", "popups/adventures/gamelanguagepopup.ab"),
              TreeClimbKey(std::move(treeClimbKey)),
              OnChosen(std::move(onChosen)) {}
    };

    static bool IsDue(const Text& treeClimbKey);

    void ProcessConfig() override;
    void Accept() override;
    void OnOutroAfterAcceptComplete() override;

private:
    void Fields(ObservableBinder& binder) override;
    void Select(GameLocale locale) override { ShowCurrent(locale); }
    bool IsAvailable(GameLocale locale) const override;

    Observable<bool> _doNotShowAgain;
    Observable<Action<>> _onShowAgainToggle{[this] { _doNotShowAgain.Set(!_doNotShowAgain); }};
};

}
