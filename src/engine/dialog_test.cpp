#include "engine/dialog.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/scene.h"
#include "rooms.h"

using namespace Engine;

TEST(Dialog, ReportsEachAnswerOnceAndThenCloses) {
    Display::OpenHidden(366, 650);
    RegisterRooms();
    using Answers = std::vector<std::optional<size_t>>;
    Answers answers;
    auto ask = [&](Text refuse) {
        Dialog::Show("Connection lost", "The game server does not answer.", {"Try again", refuse},
            [&](auto chosen) { answers.push_back(chosen); });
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

    EXPECT_EQ(answers, (Answers{0, 1, std::nullopt, std::nullopt}));
    EXPECT_FALSE(Scene::Lasting().Find("Dialog"));
    Scene::UnloadAll();
}
