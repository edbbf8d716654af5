// "TreeClimb" is what duels, the gauntlet and adventures climb: a ladder with prizes on the way.
// What the screens of duels and of the gauntlet have in common: they fill the window, show the player's purse, and scroll
// along a ladder.
#pragma once
#include "engine/scroll_rect.h"
#include "framework/shell/api/popup_content.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

class LadderScreen : public PopupContent {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override { ShowPurse(_wantsPurse); }
    void OnDisabled() override { ShowPurse(false); }
    void OnTick() override;

    void ToggleHeader(bool wanted);  // it makes way for popups by itself
    bool IsOnTop() const { return node->ActiveInHierarchy() && !IsBeingClosed(); }
    void Leave();  // also from under another popup

    template <class Event>
    void On(std::type_identity_t<Function<void(const Event&)>> handler) {
        _connections += DomainEvents::RegisterDomainEventHandler<Event>(std::move(handler));
    }

    void ShowLanguage(GameLocale locale);
    virtual void SetLanguage(GameLocale locale) { ShowLanguage(locale); }

    Connections _connections;

private:
    void ShowPurse(bool shown);
    void OpenLanguagesPopup();

    bool _wantsPurse = false, _headerSet = false;
    Observable<GameLocale> _locale;
    Observable<bool> _languagesVisible;
    Observable<Action<>> _openLanguagesPopup{{this, &LadderScreen::OpenLanguagesPopup}};
};

// Brings the node as near to the middle of the view as the content allows.
Routine ScrollToMiddle(Weak<ScrollRect> scroll, Weak<Node> target, float seconds);

}
