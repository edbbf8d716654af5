// Small popups about games that other features use: questions, and a few messages.
#pragma once
#include "app/popups/api/generic_prompt_popup.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// Calls back when the player accepts.
class ConfirmationPopupContent : public PopupContent {
public:
    struct Config : PopupConfig {
        Action<> AcceptCallback;

        Config(Text asset, Text bundle, Action<> accepted)
            : PopupConfig(std::move(asset), std::move(bundle)), AcceptCallback(std::move(accepted)) {}
    };

    void Accept() override;
};

struct UnfavouritePopupContent : ConfirmationPopupContent {
    struct Config : ConfirmationPopupContent::Config {
        explicit Config(Action<> accepted)
            : ConfirmationPopupContent::Config(
                  "UnfavouritePopupContent", "globals/prefabs.ab", std::move(accepted)) {}
    };
};

// Asks before the player leaves a timed round. It closes by itself when the round is over.
class ForfeitPopupContent final : public ConfirmationPopupContent {
public:
    struct Config : ConfirmationPopupContent::Config {
        explicit Config(Action<> accepted)
            : ConfirmationPopupContent::Config(
                  "ForfeitPopupContent", "popups/gamemodes.ab", std::move(accepted)) {}
    };

    void ProcessConfig() override;

private:
    Connection _roundOver;
};

// Says that a mode isn't available in the player's language, and offers it in another one.
class LanguageUnavailablePopupContent final : public ConfirmationPopupContent {
public:
    struct Config : ConfirmationPopupContent::Config {
        GameLocale UserLanguage, DefaultGameLanguage;

        Config(GameLocale userLanguage, GameLocale gameLanguage, Action<> accepted)
            : ConfirmationPopupContent::Config(
                  "GameModeLanguageNotAvailablePopupContent", "popups/gamemodes.ab", std::move(accepted)),
              UserLanguage(userLanguage),
              DefaultGameLanguage(gameLanguage) {}
    };

    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<GameLocale> UserLanguage, DefaultGameLanguage;
};

// Greets the player after a change between the modern and the classic game, or after the server has ended the
// classic one (KILLSWITCH).
class WelcomeModePopup final : public GenericPromptPopup {
public:
    enum class WelcomeStates : int32_t { KILLSWITCH = 0, MODERN_TO_CLASSIC = 1, CLASSIC_TO_MODERN = 2 };

    struct Config : GenericPromptPopup::Config {
        WelcomeStates WelcomeState;

        explicit Config(WelcomeStates state);
    };

    void ProcessConfig() override;
};
ENUM_NAMES(WelcomeModePopup::WelcomeStates, KILLSWITCH, MODERN_TO_CLASSIC, CLASSIC_TO_MODERN)

}
