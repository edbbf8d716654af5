/*
 * Drives the screen parts through frames, pointer calls and raised events, and checks the rotation
 * or the observed flag after each step.
 */
#include "spare/screen_parts.h"

#include "framework/binders/testing.h"

using namespace Harbix;

struct ScreenParts : BinderTest {
    ScreenParts() { REGISTER_PARTS(MeshDragToRotate, OccludingOverlayEventListenerVM); }
};

TEST_F(ScreenParts, AFlickReversesTheTurningObject) {
    Show(R"("MeshDragToRotate": {})");
    // Lets the frames pass, and returns by how many degrees the object has turned.
    auto stepAndMeasure = [&](int frames) {
        const float before = screen->Place().rotation->y;
        for (int i = 0; i < frames; ++i) App::Step(0.1);
        return screen->Place().rotation->y - before;
    };
    stepAndMeasure(1);
    // The object starts at -25 degrees per second, and Turn subtracts the speed, so the angle
    // grows by 2.5 in each frame of 0.1 seconds.
    EXPECT_NEAR(stepAndMeasure(10), 25, 0.01);

    auto& object = Part<MeshDragToRotate>();
    PointerEvent drag;
    drag.delta = {8, 0};
    object.OnBeginDrag(drag);
    object.OnDrag(drag);
    EXPECT_EQ(stepAndMeasure(5), 0) << "The pointer holds the object";
    object.OnEndDrag(drag);
    // The drag set the speed to 8 * 25 = 200. Each frame now multiplies it by 0.92, which adds up
    // to about -130 degrees in ten frames.
    EXPECT_LT(stepAndMeasure(10), -100);
    // The speed needs 25 frames to fall below 25 and is then held at exactly 25, so these 20
    // frames after the first ten are enough.
    stepAndMeasure(20);
    EXPECT_NEAR(stepAndMeasure(10), -25, 0.01);
}

TEST_F(ScreenParts, ExpandedCardsAndPopupsHideTheLobby) {
    Show(R"("OccludingOverlayEventListenerVM": {})");
    App::Step(0);
    Observer isHidden(&Part<OccludingOverlayEventListenerVM>(), "_isBlackoutVisible");
    auto& card = screen->Add<Expando>();
    card.CurrentState.Set(Expando::State::EXPANDED);
    // The handler reads the state from the card, so the state must be set before the event is
    // raised.
    ExpandoChangedEvent::Raise(&card);
    EXPECT_TRUE(isHidden.GetValue<bool>());

    using enum LobbyPanelNavigationEvent::NavigationState;
    DomainEvents::Raise(LobbyPanelNavigationEvent{NAVIGATION_STARTED});
    EXPECT_FALSE(isHidden.GetValue<bool>());
    DomainEvents::Raise(LobbyPanelNavigationEvent{NAVIGATION_COMPLETED});
    // The card's state was remembered during the navigation, so the lobby is hidden again without
    // another card event.
    EXPECT_TRUE(isHidden.GetValue<bool>());

    card.CurrentState.Set(Expando::State::COLLAPSED);
    ExpandoChangedEvent::Raise(&card);
    EXPECT_FALSE(isHidden.GetValue<bool>());

    PopupBlackoutFadeCompleteEvent::Raise(true);
    EXPECT_TRUE(isHidden.GetValue<bool>());
}
