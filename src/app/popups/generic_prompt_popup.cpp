/*
 * Fills a prompt popup from its config: title, description, cancel option and a button for each
 * entry in the button list. The first entries are bound to buttons that the popup already has, and
 * the others are instantiated into the container. Each button's callback is wrapped, so that a
 * press runs the configured action and then accepts the popup.
 */
#include "app/popups/api/generic_prompt_popup.h"

#include "engine/parts.h"
#include "engine/template.h"
#include "framework/shell/api/popup.h"
#include "platform/foundation/log.h"

namespace Lexaro {

void InstantiableGameButtonVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _callback, _text, _color);
}

void InstantiableGameButtonVM::Bind(const Config& config) {
    _text.Set(config.Text);
    _callback.Set(config.Callback);
    _color.Set(config.Color);
}

void GenericPromptPopup::Describe(PartFields& f) {
    DynamicGamePopupContent::Describe(f);
    PART_FIELDS(f, GenericPromptPopup, _buttonPrefab, _greenButtonPrefab, _buttonContainer,
        _alreadyInstantiatedButtons);
}

void GenericPromptPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _description, _descriptionParams);
    DynamicGamePopupContent::Fields(binder);
}

void GenericPromptPopup::ProcessConfig() {
    DynamicGamePopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    // An empty key or text in the config leaves the current title as it is.
    titleLocalizationKey = config.TitleKey.OrIfEmpty(titleLocalizationKey);
    titleString = config.DefaultTitleText.OrIfEmpty(titleString);
    if (!config.DescriptionParams.Null()) _descriptionParams.Set(config.DescriptionParams);
    _description.Set({config.DescriptionKey, config.DefaultDescriptionText});
    isCancelButtonVisible = bool(config.OnCancel);

    for (size_t i = 0; i < config.Buttons.size(); ++i) {
        // A copy, because the same config may be opened again.
        auto button = config.Buttons[i];
        // The configured callback runs first and may close or destroy the popup, so the weak
        // reference and the node are checked after it, just before Accept.
        button.Callback = [self = Weak(this), callback = button.Callback] {
            if (callback) callback();
            if (self && !self->PopupSkeleton->node->IsDestroying()) self->Accept();
        };
        // With two existing buttons and three configured ones, indices 0 and 1 are bound to the
        // existing buttons, and index 2 is instantiated.
        if (i >= _alreadyInstantiatedButtons.size()) {
            // Without a green prefab, a green button uses the ordinary one and still gets its
            // color through Bind.
            const bool isPressedByEnter = _greenButtonPrefab && button.Color == GameButtonColor::Green;
            auto& prefab = isPressedByEnter ? _greenButtonPrefab : _buttonPrefab;
            Node& instance = prefab->Instantiate(_buttonContainer.Get());
            instance.name = Concat("Button", i);
            instance.Get<InstantiableGameButtonVM>()->Bind(button);
            continue;
        }
        // The color is taken out before Bind, so an existing button receives NotSet whatever the
        // config says.
        const auto color = std::exchange(button.Color, GameButtonColor::NotSet);
        if (color != GameButtonColor::NotSet) {
            Log::Warn(
                "[GenericPromptPopup]: You are trying to set a color to a Prefab Button. Select the image in the inspector and set the color as NotSet");
        }
        _alreadyInstantiatedButtons[i]->Bind(button);
    }
    if (config.OnConfigProcessed) config.OnConfigProcessed();
}

void GenericPromptPopup::Cancel() {
    if (auto& onCancel = ConfigAs<Config>().OnCancel) onCancel();
    DynamicGamePopupContent::Cancel();
}

}
