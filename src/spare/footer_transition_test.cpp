/*
 * Raises lobby events against a FooterTransition on screen and reads its private flag through an
 * Observer: a footer tap sets the flag, and navigation clears it only once it has completed.
 */
#include "spare/footer_transition.h"

#include "framework/binders/testing.h"

using namespace Lexaro;

struct FooterTransitions : BinderTest {};

TEST_F(FooterTransitions, LastFromTheTapUntilThePanelHasArrived) {
    REGISTER_PARTS(FooterTransition);
    Show(R"("FooterTransition": {})");
    auto isOn = [&] {
        return Observer(screen->Get<FooterTransition>(), "_isTransitioning").GetValue<bool>();
    };
    EXPECT_FALSE(isOn());
    DomainEvents::Raise(OnLobbyFooterSelect{});
    EXPECT_TRUE(isOn());
    // An event in its default state must leave the flag set.
    DomainEvents::Raise(LobbyPanelNavigationEvent{});
    EXPECT_TRUE(isOn());
    DomainEvents::Raise(
        LobbyPanelNavigationEvent{LobbyPanelNavigationEvent::NavigationState::NAVIGATION_COMPLETED});
    EXPECT_FALSE(isOn());
}
