// Binders that change the opacity, the colour and the drawing order of nodes.
#include "engine/canvas.h"
#include "engine/image.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

// Sets the opacity and the input of a group by a flag. By default, the group is opaque and takes
// input while the flag is true, and is invisible and takes none otherwise.
class CanvasGroupStateBinder final : public WithTarget<StateBinderBase, CanvasGroup> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "target");
        PART_FIELDS(f, CanvasGroupStateBinder, _activeAlpha, _activeInteractable, _inactiveAlpha,
            _InactiveInteractable, _ignoreAlpha, _ignoreInteractable);
    }

private:
    void OnBind(bool state) override {
        if (!_target) return;
        if (!_ignoreAlpha) _target->alpha = state ? _activeAlpha : _inactiveAlpha;
        // Both flags get the same value, so a group that takes no input doesn't block it either.
        if (!_ignoreInteractable) {
            _target->interactable = _target->blocksRaycasts =
                state ? _activeInteractable : _InactiveInteractable;
        }
    }
    float _activeAlpha = 1, _inactiveAlpha = 0;
    bool _activeInteractable = true, _InactiveInteractable = false;
    bool _ignoreAlpha = false, _ignoreInteractable = false;
};

}

// Each call below needs a lambda of its own, because the tables store the field names by the
// lambda's type.
void RegisterAppearanceBinders() {
    REGISTER_PARTS(CanvasGroupStateBinder);

    Follows("ImageColorBinder", "color", "_control",
        [](Graphic& graphic, Color color) { graphic.color = color; });
    // With _disableInactiveColor, a false value leaves the colour as it is.
    Chooses("ImageColorStateBinder", {"_target", "_activeColor", "_inactiveColor", "_disableInactiveColor"},
        [](Graphic& graphic, Color color) { graphic.color = color; });
    REGISTER_PARTS(ColorMultiplier);

    // Only turns the override on or off; the order number itself stays unchanged.
    Switches("EnableCanvasSortingOverridingBinder", "_target",
        [](Canvas& canvas, bool hasOwnOrder) { canvas.overrideSorting = hasOwnOrder; });
}

}
