// A popup that asks a question, for features that need no popup of their own.
//
//   auto config = Make<GenericPromptPopup::Config>();
//   config->DescriptionKey = "RESIGN_QUESTION";
//   config->Buttons = {{"GENERAL_YES"_text, {this, &Menu::Resign}, GameButtonColor::Orange},
//       {"GENERIC_CTA_CANCEL"_text}};
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/dynamic_game_popup.h"

namespace Lexaro {

enum class GameButtonColor : int32_t { NotSet = 0, Blue = 1, Green = 2, Orange = 3 };
ENUM_NAMES(GameButtonColor, NotSet, Blue, Green, Orange)

struct GameButtonConfig {
    LocalizableString Text;
    Action<> Callback{};
    GameButtonColor Color = GameButtonColor::NotSet;
};

class InstantiableGameButtonVM : public ObservableBehaviour {
public:
    using Color = GameButtonColor;
    using Config = GameButtonConfig;

    void Bind(const Config& config);

private:
    void Fields(ObservableBinder& binder) override;

    Observable<Action<>> _callback;
    Observable<LocalizableString> _text;
    Observable<Color> _color;
};

class GenericPromptPopup : public DynamicGamePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        Text TitleKey, DefaultTitleText;
        Text DescriptionKey, DefaultDescriptionText, DescriptionParams;
        Action<> OnConfigProcessed;
        Action<> OnCancel;                      // if set, the popup has a close button
        std::vector<GameButtonConfig> Buttons;  // each closes the popup

        explicit Config(Text asset = "GenericPromptPopupContent", Text bundle = "popups/genericprompt.ab")
            : DynamicGamePopupConfig(std::move(asset), std::move(bundle)) {}
    };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void Cancel() override;

protected:
    void Fields(ObservableBinder& binder) override;

private:
    Observable<LocalizableString> _description;
    Observable<Text> _descriptionParams;
    Ref<Template> _buttonPrefab, _greenButtonPrefab;  // Enter presses the green one
    Weak<Node> _buttonContainer;
    // Buttons that the screen file contains. The first buttons of the config use them.
    std::vector<Weak<InstantiableGameButtonVM>> _alreadyInstantiatedButtons;
};

}
