/*
 * Ties the reward header to a ladder screen's active state, closes the screen, offers a choice of
 * language and scrolls the ladder. One flag holds whether the header is wanted, another what the
 * service was last told, and ApplyHeaderState compares against the latter. A chosen language
 * returns through the virtual SetLanguage.
 */
#include "modes/ladders/ladder_screen.h"

#include "app/games/start/game_language_popup.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/profile_service.h"
#include "modes/shared/motion.h"

namespace Lexaro {

void LadderScreen::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _locale, _languagesVisible, _openLanguagesPopup);
    PopupContent::Fields(binder);
}

void LadderScreen::ToggleHeader(bool isVisible) {
    // Remembered even while the screen is inactive, so that OnEnabled can apply it later.
    _wantsHeader = isVisible;
    ApplyHeaderState(isVisible && IsActiveAndEnabled());
}

void LadderScreen::ApplyHeaderState(bool isShown) {
    if (_isHeaderShown == isShown) return;
    _isHeaderShown = isShown;
    Service<IRewardService>()->UpdateHeaderState(isShown);
}

// When the lobby appears, it resets the header, even if this screen covers the lobby. The header is then
// shown again.
void LadderScreen::OnTick() {
    if (!_isHeaderShown || Service<IRewardService>()->GetSortingLayer() != "Default") return;
    // Without this, ApplyHeaderState would see no change and return early.
    _isHeaderShown = false;
    ApplyHeaderState(true);
}

void LadderScreen::Leave() {
    if (IsBeingClosed()) return;
    // A popup that is covered by another one is inactive, and can't play its outro.
    if (node->ActiveInHierarchy()) {
        Accept();
    } else {
        DestroyPopup();
    }
}

void LadderScreen::ShowLanguage(GameLocale locale) {
    _locale.Set(locale);
    _languagesVisible.Set(Service<ILexaroProfileService>()->GameLanguages().size() > 1);
}

void LadderScreen::OpenLanguagesPopup() {
    Service<IPopupsService>()->OpenPopup(
        Make<GameLanguagePopupContent::Config>([self = Weak(this)](GameLocale locale) {
            // The screen may be gone by the time a language is chosen.
            if (self) self->SetLanguage(locale);
        }));
}

Routine ScrollToMiddle(Weak<ScrollRect> scroll, Weak<Node> target, float seconds) {
    if (!scroll || !target) co_return;
    auto& content = *scroll->content;
    const float viewHeight = scroll->View().Size().y;
    const float range = content.Size().y - viewHeight;
    // Content that fits the view can't scroll, and a zero range would break the division below.
    if (range <= 0) co_return;
    const float targetHeight =
        content.ToLocal(target->Place().WorldPosition()).y - content.LocalRect().Min().y;
    const float from = scroll->NormalizedY();
    // With a view of 800 and content of 2000, a target at 1000 gives (1000 - 400) / 1200 = 0.5;
    // one at 300 is clamped to 0.
    const float to = std::clamp((targetHeight - viewHeight / 2) / range, 0.f, 1.f);
    co_await Animate(seconds, EquationEnum::SineEaseInOut, [scroll, from, to](float progress) {
        if (!scroll) return;
        scroll->Stop();
        scroll->SetNormalizedY(std::lerp(from, to, progress));
    });
}

}
