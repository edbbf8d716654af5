/*
 * Tests the shell's small services, models and view models, mostly with a clock that moves when a
 * test advances it. Tests of view models show a part from a template, bind a model or a field to
 * it, and compare its observable fields as text. Where a view would report the end of an animation
 * or a countdown, the test invokes the observed action itself. The last tests need no such clock:
 * they feed in screen sizes, input and new pictures.
 */
#include "engine/display.h"
#include "engine/input.h"
#include "engine/parts.h"
#include "framework/binders/testing.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/testing.h"
#include "framework/shell/config_enable_setting.h"
#include "framework/shell/delayed_callback.h"
#include "framework/shell/display_service.h"
#include "framework/shell/enum_flagger.h"
#include "framework/shell/generic_status_check.h"
#include "framework/shell/meter_model.h"
#include "framework/shell/network_views.h"
#include "framework/shell/progress_model.h"
#include "framework/shell/timer_model.h"
#include "framework/shell/transition_vm.h"
#include "platform/foundation/testing.h"
#include "sdk/config/api/config_settings_service.h"

using namespace Harbix;

namespace {

// The server's clock is ten seconds ahead of the device's.
struct SlowDeviceClock : Clock {
    DateTime now = DateTime(2024, 3, 5, 12);
    DateTime ServerTime() override { return now.AddSeconds(10); }
    DateTime DeviceTime() override { return now; }
};

// The clock is registered before the body of a test runs, because a TimerModel reads it through
// default arguments. The fixture keeps the same object, so a change of its time is seen at once.
struct Shell : BinderTest {
    Ref<SlowDeviceClock> clock = Make<SlowDeviceClock>();
    Shell() { CommonServiceFactory::Register<IClock>(clock); }
    void AdvanceClock(double seconds) {
        clock->now = clock->now.AddSeconds(seconds);
        // The time changes first, so whatever the update triggers sees the new time.
        clock->Update();
    }
    // Counts from the device's time, which TimerModel uses. Delays of a DelayedCallback are
    // compared with ServerTime instead.
    DateTime FromNow(double seconds) { return clock->now.AddSeconds(seconds); }

    // The value of a view model's field, as text.
    template <class T>
    static Text FieldText(ObservableBehaviour& vm, std::string_view field) {
        // T must be the exact type of the field: the cast to a reference throws std::bad_cast
        // otherwise.
        return Value(dynamic_cast<Observable<T>&>(*vm.Binder().GetObservable(field)).Value()).ToText();
    }
    // The values of several fields, each followed by a space.
    template <class T>
    static std::string FieldTexts(ObservableBehaviour& vm, std::initializer_list<std::string_view> fields) {
        std::string texts;
        for (auto field : fields) texts += Concat(FieldText<T>(vm, field), ' ');
        return texts;
    }
};

}

TEST_F(Shell, ScreensAreToldWhenTheConnectionChanges) {
    // Both events lead to the same action, so doneCount counts changes in either direction.
    Show(R"("ConnectionStatusVM": {"_onConnected": "@_done", "_onDisconnected": "@_done"})");
    using enum NetworkHealthStatus;
    std::string states;
    for (auto status :
        {CONNECTED_UNHEALTHY, CONNECTED_HEALTHY, DISCONNECTED, DISCONNECTED, CONNECTED_HEALTHY}) {
        NetworkHealthEvent::Raise(status);
        states += Concat(vm->doneCount, FieldText<bool>(Part<ConnectionStatusVM>(), "_isOnline"), ' ');
    }
    // Going from unhealthy to healthy is no change, as both are connected, and neither is a
    // repeated DISCONNECTED. Five events thus give three calls.
    EXPECT_EQ(states, "1True 1True 2False 2False 3True ");
}

TEST_F(Shell, DelayedCallbacksRunOnceAndCanBePaused) {
    int calls = 0;
    DelayedCallback callback([&] { ++calls; });
    // A time in the past doesn't call back from within Start. The callback waits for the next
    // update of the clock.
    callback.Start(clock->ServerTime().AddSeconds(-5));
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(callback.GetRemainingSeconds(), -5);

    AdvanceClock(0.1);
    // A further update must not call again.
    AdvanceClock(9);
    EXPECT_EQ(calls, 1);

    callback.Start(1e7);  // almost four months; the next call replaces it
    callback.Start(clock->ServerTime().AddSeconds(3));
    AdvanceClock(2);
    callback.Stop();
    AdvanceClock(5);
    // Two of the three seconds had passed before Stop. The five seconds after it don't count, so
    // one remains.
    EXPECT_EQ(callback.GetRemainingSeconds(), 1);

    callback.Resume();
    // A second Resume must neither restart the remaining second nor cause a second call: 0.9
    // seconds are too few, and another 0.1 complete it.
    callback.Resume();
    AdvanceClock(0.9);
    EXPECT_EQ(calls, 1);
    AdvanceClock(0.1);
    EXPECT_EQ(calls, 2);

    // The callback may destroy its own DelayedCallback.
    auto own = std::make_unique<std::optional<DelayedCallback>>();
    // The DelayedCallback is destroyed while its function is still running, so it must not touch
    // its own members after the call.
    own->emplace([&] { own->reset(); });
    (*own)->Start(1.0);
    AdvanceClock(1);
    EXPECT_FALSE(own->has_value());
}

TEST_F(Shell, ATimerKnowsWhetherItIsUpcomingActiveOrPast) {
    struct Case {
        std::optional<DateTime> begin, end;
        const char* expected;  // 1 for what is true: upcoming, active, past, expired, expiring soon, valid
    };
    // At the very end, a timer is active and expired but not yet past, hence 010111. The span from
    // -90 to 10 lasts 100 seconds, so "soon" means the last 10: with 10 left it is expiring soon,
    // with 11 left it isn't. Without a beginning there is no span to take a tenth of, so even one
    // second before the end isn't soon.
    const Case cases[] = {
        {{}, {}, "011000"},
        {{}, DateTime::Min(), "011000"},
        {FromNow(5), FromNow(10), "100001"},
        {FromNow(0), FromNow(10), "010001"},
        {FromNow(-10), FromNow(0), "010111"},
        {FromNow(-10), FromNow(-1), "001110"},
        {FromNow(-90), FromNow(10), "010011"},
        {FromNow(-89), FromNow(11), "010001"},
        {{}, FromNow(1), "010001"},
    };
    for (auto& [begin, end, expected] : cases) {
        TimerModel timer(begin, end);
        std::string answers;
        for (bool is : {timer.IsUpcoming(), timer.IsActive(), timer.IsPast(), timer.HasExpired(),
                 timer.IsExpiringSoon(), timer.IsTimeValid()}) {
            answers += is ? '1' : '0';
        }
        EXPECT_EQ(answers, expected) << (begin ? begin->ToString() : "") << " to "
                                     << (end ? end->ToString() : "");
    }

    // Seconds are rounded up, also below zero: 0.2 becomes 1 and -1.2 becomes -1.
    EXPECT_EQ(TimerModel(FromNow(0.2)).SecondsBeforeExpiration(), 1);
    EXPECT_EQ(TimerModel(FromNow(-1.2)).SecondsBeforeExpiration(), -1);
}

TEST_F(Shell, ATimerCountsDownToItsStartAndThenToItsEnd) {
    Show(R"("TimerVM": {})");
    auto& timer = Part<TimerVM>();
    // A step of no length lets the part start before the model is bound, without moving the time.
    App::Step(0);
    timer.Bind(Make<TimerModel>(FromNow(5), FromNow(10)));
    EXPECT_EQ(FieldText<DateTime>(timer, "_time"), Value(FromNow(5)).ToText());

    AdvanceClock(5);
    Observer(&timer, "_timeOut").InvokeAction();
    // Five seconds have passed, so FromNow(5) is now the end of the span, not its beginning.
    EXPECT_EQ(FieldText<DateTime>(timer, "_time"), Value(FromNow(5)).ToText());
    EXPECT_EQ(FieldText<bool>(timer, "_isUpcoming"), "False");
}

TEST_F(Shell, ProgressCountsFromItsInitialValue) {
    Show(R"("ProgressVM": {})");
    auto& vm = Part<ProgressVM>();
    auto progress = Make<ProgressModel>(/*progress=*/15, /*progressGoal=*/20, /*progressAcknowledged=*/12);
    // The bar starts at 10, so progress is 15 - 10 = 5 of 20 - 10 = 10. Of these 5, 12 - 10 = 2
    // are acknowledged, which gives 0.2, and 15 - 12 = 3 are not.
    progress->InitialProgress = 10;
    vm.Bind(progress);
    EXPECT_EQ(
        FieldTexts<int>(vm, {"_currentQuantity", "_totalQuantity", "_needed", "_nonAcknowledgedProgress"}),
        "5 10 5 3 ");
    EXPECT_EQ(FieldTexts<float>(vm, {"_progressPercent", "_acknowledgedProgressPercent"}), "0.5 0.2 ");
    EXPECT_EQ(FieldTexts<Text>(vm, {"_textKey", "_textPercentage"}), "5/10 50% ");

    // Progress beyond the goal fills the bar but doesn't overfill it, and the needed amount
    // doesn't become negative.
    progress->ForceUpdateProgress(25);
    progress->Acknowledge();
    EXPECT_EQ(FieldTexts<float>(vm, {"_progressPercent", "_acknowledgedProgressPercent"}), "1 1 ");
    EXPECT_EQ(FieldTexts<int>(vm, {"_needed", "_nonAcknowledgedProgress"}), "0 0 ");
    // A goal of 0 must give 0 instead of a division by zero.
    EXPECT_EQ(ProgressModel(5, 0).Percentage(), 0);
}

TEST_F(Shell, MilestonesAreEquallySpacedOnTheBar) {
    auto list = Make<MilestonesListModel>();
    for (int target : {10, 20, 40}) {
        auto milestone = Make<MilestoneModel>();
        milestone->Target = target;
        list->Add(milestone);
    }
    // Each of the three milestones takes a third of the bar, however far apart the targets are. 5
    // is halfway to 10, so it gives 1/6. 30 is halfway from 20 to 40, so it gives 2/3 + 1/6 = 5/6.
    // Progress beyond the last target stays at 1.
    const std::pair<int, float> cases[] = {
        {0, 0}, {5, 1 / 6.f}, {20, 2 / 3.f}, {30, 5 / 6.f}, {40, 1}, {50, 1}};
    for (auto& [progress, fraction] : cases) {
        EXPECT_FLOAT_EQ(list->CalculateFraction(progress), fraction) << progress;
    }
    EXPECT_EQ(std::ranges::count_if(
                  list->Milestones, &MilestoneModel::IsLast, [](auto& m) -> MilestoneModel& { return *m; }),
        1);
    EXPECT_EQ(MilestonesListModel().CalculateFraction(5), 0);
}

TEST_F(Shell, AMeterShowsAModelOrAFraction) {
    Show(R"("MeterVM": {"_meterModel": "@_float"})");
    auto& meter = Part<MeterVM>();
    vm->_float.Set(0.25f);
    App::Step(0);
    std::initializer_list<std::string_view> fields{
        "_meterProgress", "_meterProgressNormalized", "_meterMaximumProgressMinusMin"};
    // Without a model, the number is taken as progress on a range from 0 to 1.
    EXPECT_EQ(FieldTexts<float>(meter, fields), "0.25 0.25 1 ");

    auto model = Make<MeterModel>(/*progress=*/10.f, /*minProgress=*/5.f, /*maxProgress=*/20.f);
    meter.Bind(model);
    model->SetProgress(15);
    // The normalized progress is a share of the maximum, 15 / 20 = 0.75, and doesn't subtract the
    // minimum. The last field does: 20 - 5 = 15.
    EXPECT_EQ(FieldTexts<float>(meter, fields), "15 0.75 15 ");
}

TEST_F(Shell, ATransitionHidesItsScreenAfterTheOutro) {
    Show(R"("TransitionVM": {})");
    auto& transition = Part<TransitionVM>();
    auto endAnimation = [&](const char* which) { Observer(&transition, which).InvokeAction(); };

    transition.PlayIntro();
    endAnimation("_onIntroEnd");
    EXPECT_EQ(Observer(&transition, "state").GetValue<TransitionVM::State>(), TransitionVM::State::IDLE);

    transition.PlayOutro();
    endAnimation("_onOutroEnd");
    // The end of the intro just returns the state to IDLE, while the end of the outro deactivates
    // the whole screen.
    EXPECT_FALSE(screen->ActiveSelf());
}

TEST_F(Shell, ServerSwitchesAreSavedOnTheDevice) {
    static const Setting<bool> setting{"toasts"};
    auto settings = Kindrel::Testing::GiveSettings();

    {
        ConfigEnableSetting toasts(setting);
        EXPECT_TRUE(toasts.IsEnabled());
        settings->values.Set("toasts", "false");
        // A changed value has no effect until the event announces it.
        EXPECT_TRUE(toasts.IsEnabled());
        ConfigSettingsUpdatedEvent::Raise();
        EXPECT_FALSE(toasts.IsEnabled());
    }

    // Without settings from the server, the last state counts.
    settings->values.Clear();
    EXPECT_FALSE(ConfigEnableSetting(setting).IsEnabled());
    // The state is saved on the device, so without this the next run would start with false and
    // fail the first expectation.
    PlayerPrefsProxy::DeleteKey("local-config-enabled-settings:toasts");
}

TEST_F(Shell, AStatusCheckKeepsTheLatestResults) {
    GenericStatusCheck<int> status;
    std::vector<size_t> resultCounts;
    // This check has no event, so its result is there from the beginning. The other two give none
    // until their event is raised.
    status.AddCheck([] { return 1; });
    status.AddCheck<ApplicationPauseEvent>([](auto& e) { return e.IsPaused ? 2 : 3; },
        [&](int) { resultCounts.push_back(status.GetResults().size()); });
    status.AddCheck<ApplicationPauseEvent>([](auto&) { return 4; });

    EXPECT_EQ(status.GetResults(), std::vector{1});

    ApplicationPauseEvent::Raise(true);
    // Results of event checks come before those of checks without an event, although the latter
    // was added first.
    EXPECT_EQ(status.GetResults(), (std::vector{2, 4, 1}));
    // The callback runs once and already sees all three results, including that of the check added
    // after its own.
    EXPECT_EQ(resultCounts, std::vector<size_t>{3});
}

TEST_F(Shell, EnumFlagsAreTestedTogetherOrOneByOne) {
    using Flags = EnumFlagger<Weather>;
    const Flags wet{Weather::RAIN, Weather::SNOW};
    EXPECT_EQ(wet.value, 0b101000);

    EXPECT_TRUE(wet.HasFlag(Weather::RAIN));
    // The empty set is contained in any set, so HasFlag is true, but it shares no flag with one,
    // so HasAnyFlag is false.
    EXPECT_TRUE(wet.HasFlag({}));
    EXPECT_FALSE(wet.HasFlag({Weather::SUN, Weather::RAIN}));

    EXPECT_TRUE(wet.HasAnyFlag({Weather::SUN, Weather::RAIN}));
    EXPECT_FALSE(wet.HasAnyFlag({}));
    EXPECT_FALSE((wet - Weather::RAIN).HasAnyFlag(Weather::RAIN));
}

TEST_F(Shell, TheDisplayReportsItsSizeAndSafeArea) {
    Display::OpenHidden(800, 1300);
    DisplayService display;
    EXPECT_EQ(display.Height(), 1300);
    EXPECT_EQ(display.Width(), 800);
    EXPECT_FALSE(display.IsPortraitTall());

    int resizeCount = 0;
    auto resized = display.Resized.Connect([&] { ++resizeCount; });

    AdvanceClock(0.1);
    Display::OpenHidden(1080, 2200);
    AdvanceClock(0.1);
    AdvanceClock(0.1);
    // The service notices a new size when the clock updates. Just one of the three updates follows
    // a change.
    EXPECT_EQ(resizeCount, 1);
    EXPECT_EQ(display.Width(), 732);
    EXPECT_EQ(display.SafeArea().Height, display.Height());
    EXPECT_TRUE(display.IsPortraitTall());

    // In a wide window, the safe area is a column in the middle. In a very wide one, both sides are longer.
    for (auto [width, height, units, column] :
        {std::tuple{1600, 900, Vec2(2311.1f, 1300), 731.25f}, {2560, 1080, {4112.9f, 1735.1f}, 732}}) {
        // At 1600 by 900, the height is 1300 units and the width 1300 * 1600 / 900 = 2311.1. The
        // column is 1300 * 9 / 16 = 731.25 wide, which leaves a left margin of about 789.9.
        Display::OpenHidden(width, height);
        AdvanceClock(0.1);
        EXPECT_NEAR(display.Width(), units.x, 0.1f);
        EXPECT_NEAR(display.Height(), units.y, 0.1f);
        EXPECT_NEAR(display.SafeArea().Width, column, 0.1f);
        EXPECT_NEAR(display.SafeArea().LeftMargin, (units.x - column) / 2, 0.1f);
    }
}

TEST(DisplayClasses, DependOnTheShorterSideAndTheAspectRatio) {
    struct Device : QuietDisplay {
        Vec2 inches;
        Vec2 Inches() const override { return inches; }
        float AspectRatio() const override { return inches.x / inches.y; }
    } device;

    using enum ScreenForm;
    // The size follows the shorter side, so 8 by 4.3 inches is medium although 4.4 by 6 is large.
    // The form follows width / height: 0.45 is extra tall, 0.53 tall, 0.56 medium, and from 0.59
    // on it is short, also in landscape.
    const std::tuple<Vec2, const char*, ScreenForm> cases[] = {
        {{2.7f, 6}, "small", EXTRA_TALL},
        {{3.2f, 6}, "small", TALL},
        {{3.36f, 6}, "medium", MEDIUM},
        {{3.54f, 6}, "medium", SHORT},
        {{8, 4.3f}, "medium", SHORT},
        {{4.4f, 6}, "large", SHORT},
    };
    for (auto& [inches, size, form] : cases) {
        device.inches = inches;
        EXPECT_STREQ(device.DeviceSize(), size) << inches.x;
        EXPECT_EQ(device.ScreenType(), form) << inches.x;
    }
}

TEST(AdaptiveFrameRate, DropsWhenNothingHappens) {
    // Input left over from other tests would keep the rate high.
    Input::Reset();
    AdaptiveFrameRateService rate;
    // The frame rate after so many seconds without input.
    auto frameRateAfter = [&](int seconds) {
        for (int i = 0; i < seconds * 10; ++i) {
            App::Step(0.1);
            rate.OnUpdate();
        }
        return Time::targetFrameRate;
    };
    EXPECT_EQ(frameRateAfter(19), 60);
    EXPECT_EQ(frameRateAfter(2), 30);

    rate.EnableHighFPS(10);
    // A shorter request must not cut the longer one: the rate is still 60 after 9 seconds and
    // drops by 11.
    rate.EnableHighFPS(2);
    EXPECT_EQ(frameRateAfter(9), 60);
    EXPECT_EQ(frameRateAfter(2), 30);

    // After a mere move, the high rate ends sooner than at the start: 60 after 2 seconds, 30 after
    // 3 and 10 after 6.
    Input::Post({Input::Event::Move});
    EXPECT_EQ(frameRateAfter(2), 60);
    EXPECT_EQ(frameRateAfter(1), 30);
    EXPECT_EQ(frameRateAfter(3), 10);

    App::SetPaused(true);
    EXPECT_EQ(frameRateAfter(1), 1);
    App::SetPaused(false);
    // Resuming doesn't count as input, so the rate returns to 10 and not to 60.
    EXPECT_EQ(frameRateAfter(1), 10);

    // The frame rate after so many frames with a new picture each.
    auto afterNewPictures = [&](int count) {
        for (; count > 0; --count) {
            // The width differs in each round, so each picture is a new one.
            Display::OpenHidden(100 + count, 100);
            Display::Picture();
            rate.OnUpdate();
        }
        return Time::targetFrameRate;
    };
    EXPECT_EQ(afterNewPictures(1), 30);  // the beginning of a movement, or just a clock that ticks
    rate.OnUpdate();
    EXPECT_EQ(Time::targetFrameRate, 10);
    // A single new picture raises the rate to 30, and an update without one lowers it again. Two
    // in a row count as movement and give 60.
    EXPECT_EQ(afterNewPictures(2), 60);
}
