// The choice of how well the practice opponent is to play.
#pragma once
#include "framework/mvvm/view_interfaces.h"
#include "framework/shell/api/popup_content.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

std::optional<Text> DifficultyLabel(const Text& key);  // none for one that the server does not offer

struct AIDifficultyModel : ModelBase {
    ::Base::Text Key;        // sent with the game
    ::Base::Text Text;       // as the player reads it
    int Rank = 0;            // from 1, the weakest
    bool IsRunning = false;  // the player's game of practice has it
    GameLocale Language{};   // of that game, whatever is chosen for the next one
};

class SelectAIDifficultyPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Config() : PopupConfig("SelectAIDifficultyPopupContent", "popups/selectaidifficulty.ab") {}
    };

    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void MarkRunning();

    ObservableList<Ref<AIDifficultyModel>> _models;
    Observable<GameLocale> _locale;
    Connections _connections;
};

}
