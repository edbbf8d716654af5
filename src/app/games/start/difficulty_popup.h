// The popup in which the player chooses how well the practice opponent plays.
#pragma once
#include "framework/mvvm/view_interfaces.h"
#include "framework/shell/api/popup_content.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// The label of a strength, or nothing if the server doesn't offer it.
std::optional<Text> DifficultyLabel(const Text& key);

struct AIDifficultyModel : ModelBase {
    ::Base::Text Key;        // sent with the game
    ::Base::Text Text;       // the label
    int Rank = 0;            // from 1, the weakest
    bool IsRunning = false;  // the player's practice game has this strength
    GameLocale Language{};   // of the player's practice game, not of the next one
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
    void MarkRunningGame();

    ObservableList<Ref<AIDifficultyModel>> _models;
    Observable<GameLocale> _locale;
    Connections _connections;
};

}
