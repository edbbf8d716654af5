#include "devtools/console/console.h"

#include <gtest/gtest.h>

#include "engine/display.h"
#include "engine/hand.h"
#include "engine/input_field.h"
#include "engine/label.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/testing.h"
#include "framework/shell/toast_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"
#include "all_features.h"
#include "devtools/console/console_log.h"

using namespace Harbix;

TEST(ConsoleLog, WrapsCutsAndFilters) {
    ConsoleLog log;
    log.width = 32;
    auto write = [&](LogLevel level, const std::string& text) { log.Write({level, text, {}, {}, {}}); };
    // With the time in front of it, this text fills 25 rows. All but the first one are indented by 2, so they
    // have room for 30 characters.
    write(LogLevel::Info, std::string(25 * 30 - 15, 'x'));
    write(LogLevel::Error, "No\nLuck");
    write(LogLevel::Info, "GameConsoleDebug");  // left out
    int errors = 0;
    log.AddNewRows([&](auto&) { ++errors; });
    EXPECT_EQ(errors, 1);
    // The first ten rows, the mark that the rest was cut off, and the two lines of the error.
    ASSERT_EQ(log.Rows().size(), 10u + 1 + 2);
    EXPECT_EQ(log.Rows()[10].text, "  ...truncated...");

    log.isTruncating = false;
    log.isLevelHidden[size_t(LogLevel::Error)] = true;
    log.RebuildRows();
    EXPECT_EQ(log.Rows().size(), 25u);
    log.isLevelHidden = {};
    log.filter = "luck";
    log.RebuildRows();
    EXPECT_EQ(log.Rows().size(), 2u);
}

TEST(Console, CompletesRunsAndRemembersCommands) {
    RegisterAllFeatures();
    Display::OpenHidden(549, 975);
    ConsoleService::Start();
    Text greeted;
    auto command = GameConsole::AddCallback(
        "greet",
        [&](Text name) {
            greeted = name;
            Log::Info("Hello " + name);
        },
        "");
    Log::Warn("While it was closed");
    auto typed = [] { return *Hand::Find("Command").Get<InputField>()->text; };

    Hand::Type("`");
    Hand::Type("gre");
    Hand::Press(Key::Tab);
    Hand::Type("ann");
    Hand::Press(Key::Enter);
    EXPECT_EQ(greeted, "ann");
    EXPECT_EQ(typed(), "");

    Log::Info("And hello to you");
    App::Step(5);
    Log::Info("Nobody has asked");
    Hand::Tap("ConsoleSend");
    App::Step(Hand::FrameSeconds);

    auto rows = Hand::Find("Rows").Get<Label>()->text->Str();
    EXPECT_LT(rows.find("WARNING! While it was closed"), rows.find("Hello ann"));
    EXPECT_NE(rows.find("Hello ann"), rows.npos);
    // For a few seconds after a command, the log keeps info entries, because the server may answer only then.
    EXPECT_NE(rows.find("And hello to you"), rows.npos);
    EXPECT_EQ(rows.find("Nobody has asked"), rows.npos);

    Hand::Press(Key::Up);
    EXPECT_EQ(typed(), "greet ann");
    Hand::Press(Key::Back);
    EXPECT_FALSE(Hand::TryFind("Console"));

    Hand::Type("`");
    Input::Post({Input::Event::Type, 0, {}, {.key = Key::Back}});
    App::Step(Hand::FrameSeconds);
    EXPECT_FALSE(Hand::TryFind("Console"));
    EXPECT_FALSE(Input::WasBackKeyPressed());  // the game behind the console doesn't get the key

    struct Toasts : ToastService {
        void ShowToast(Ref<ToastModel>) override {}
        bool ValidToast(const ToastModel&) override { return true; }
    };
    CommonServiceFactory::Register<ITriggerService, QuietTriggers>();
    CommonServiceFactory::Register<IToastService, Toasts>();
    Hand::Type("`");
    Hand::Type("toast-game-test 7");
    Hand::Press(Key::Enter);
    EXPECT_FALSE(Hand::TryFind("Console")) << "The console would cover the toast";

    App::ShutDown();
    Testing::Reset();
    Display::Close();
}
