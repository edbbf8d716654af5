// The base of the screens of duels and of the gauntlet. Such a screen fills the window, shows the player's
// currencies in the header, and scrolls along a ladder with prizes on the way. In the server's records, a
// ladder is called a TreeClimb. Adventures use one, too.
#pragma once
#include "engine/scroll_rect.h"
#include "framework/shell/api/popup_content.h"
#include "platform/foundation/domain_events.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

class LadderScreen : public PopupContent {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override { ApplyHeaderState(_wantsHeader); }
    void OnDisabled() override { ApplyHeaderState(false); }
    void OnTick() override;

    void ToggleHeader(bool isVisible);  // the header is hidden while another popup covers the screen
    bool IsOnTop() const { return node->ActiveInHierarchy() && !IsBeingClosed(); }
    void Leave();  // closes the screen, even if another popup covers it

    template <class Event>
    void On(std::type_identity_t<Function<void(const Event&)>> handler) {
        _connections += DomainEvents::RegisterDomainEventHandler<Event>(std::move(handler));
    }

    void ShowLanguage(GameLocale locale);
    virtual void SetLanguage(GameLocale locale) { ShowLanguage(locale); }

    Connections _connections;

private:
    void ApplyHeaderState(bool isShown);
    void OpenLanguagesPopup();

    bool _wantsHeader = false, _isHeaderShown = false;
    Observable<GameLocale> _locale;
    Observable<bool> _languagesVisible;
    Observable<Action<>> _openLanguagesPopup{{this, &LadderScreen::OpenLanguagesPopup}};
};

// Scrolls until the node is as near to the middle of the view as the content allows.
Routine ScrollToMiddle(Weak<ScrollRect> scroll, Weak<Node> target, float seconds);

}
