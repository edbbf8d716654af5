/*
 * Opens four dialogs one after another in a hidden display, answers them by tap or back key, and
 * compares the collected answers at the end.
 */
#include "engine/dialog.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/scene.h"
#include "all_features.h"

using namespace Engine;

TEST(Dialog, ReportsEachAnswerOnceAndThenCloses) {
    Display::OpenHidden(366, 650);
    RegisterAllFeatures();
    using Answers = std::vector<std::optional<size_t>>;
    Answers answers;
    auto showDialog = [&](Text refuse) {
        Dialog::Show("Connection lost", "The game server does not answer.", {"Try again", refuse},
            [&](auto chosen) { answers.push_back(chosen); });
        App::Step(Hand::FrameSeconds);
    };

    showDialog("Cancel");
    Hand::Tap("Accept");
    showDialog("Cancel");
    Hand::Tap("Refuse");
    showDialog("Cancel");
    Hand::Press(Key::Back);
    // The empty text hides the second button; the back key must work without it.
    showDialog({});
    Hand::Press(Key::Back);
    App::Step(Hand::FrameSeconds);

    // An answer reported twice would make this list longer.
    EXPECT_EQ(answers, (Answers{0, 1, std::nullopt, std::nullopt}));
    EXPECT_FALSE(Scene::Lasting().Find("Dialog"));
    Scene::UnloadAll();
}
