#include "engine/dialog.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/scene.h"
#include "rooms.h"

using namespace Engine;

TEST(Dialog, AsksAndAnswersOnce) {
    Display::OpenHidden(366, 650);
    RegisterRooms();
    std::vector<bool> answers;
    auto ask = [&](Text refuse) {
        Dialog::Show("Connection lost", "The game server does not answer.", "Try again", refuse, [&](bool yes) { answers.push_back(yes); });
        App::Step(Hand::frame);
    };
    ask("Cancel");
    Hand::Tap("Accept");
    ask("Cancel");
    Hand::Tap("Refuse");
    ask("Cancel");
    if (auto* file = getenv("LEXARO_PICTURE")) Display::SaveScreenshot(file);
    Hand::Press(Key::Back);
    ask({});
    Hand::Press(Key::Back);
    App::Step(Hand::frame);
    EXPECT_EQ(answers, (std::vector<bool>{true, false, false, true}));
    EXPECT_FALSE(Scene::Lasting().Find("Dialog"));
    Scene::UnloadAll();
}
