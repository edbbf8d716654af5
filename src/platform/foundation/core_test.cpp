/*
 * Tests the service registry, domain events, the clock with its timers, and the log. Most tests
 * let handlers, callbacks or sinks record what reaches them, and then compare the record,
 * including its order. Clock tests step a clock by hand, so they don't wait for real time.
 * Registrations, handlers and timers are kept in state that the whole program shares, so the order
 * of the steps within a test matters.
 */
#include <gtest/gtest.h>

#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/event_hooks.h"
#include "platform/foundation/log_output.h"
#include "platform/foundation/testing.h"

using namespace Kindrel;

// ---- Services ----

namespace {

// Not abstract, so the registry could make an IThing even without a registration. The tests
// register Thing to get the number 7 instead of 0.
struct IThing {
    virtual ~IThing() = default;
    virtual int Number() { return 0; }
};
struct Thing : IThing {
    int number = 7;
    int Number() override { return number; }
};
// A service that needs itself, so it can't be created.
struct Narcissus {
    // Runs while the registry is making the first Narcissus, so this second look-up finds the slot
    // marked as being made and throws.
    Ref<Narcissus> mirror = CommonServiceFactory::GetService<Narcissus>();
};
// Abstract, so it has no default maker, and a look-up without a registration must throw.
struct IUnknown {
    virtual ~IUnknown() = default;
    virtual void Do() = 0;
};

}

TEST(CommonServiceFactory, CreatesAServiceOnceAtItsFirstUse) {
    using Factory = CommonServiceFactory;
    Factory::Register<IThing, Thing>();
    EXPECT_TRUE(Factory::ServiceRegistered<IThing>());
    // Registering a class only stores how to make it. The object appears with the first
    // GetService.
    EXPECT_FALSE(Factory::ServiceExists<IThing>());
    EXPECT_EQ(Factory::GetServiceIfExists<IThing>(), nullptr);
    auto thing = Factory::GetService<IThing>();
    EXPECT_EQ(thing, Factory::GetServiceIfExists<IThing>());

    Factory::Register<IThing>(Make<Thing>());
    // The variable still holds the old object, so the new one can't have the same address by
    // chance.
    EXPECT_NE(thing, Factory::GetService<IThing>());
    EXPECT_THROW(Factory::Register<IThing>(Ref<IThing>()), NullReference);

    auto single = Factory::GetService<Thing>();  // a concrete class, which was never registered
    // Drops the registered IThing but keeps the Thing that was only looked up, because ClearsFound
    // is false for this registry. ResetAll below drops that one too.
    Factory::ShutDownAll();
    EXPECT_FALSE(Factory::ServiceRegistered<IThing>());
    EXPECT_EQ(single, Factory::GetService<Thing>());
    ServiceSlots::ResetAll();
    EXPECT_FALSE(Factory::ServiceExists<Thing>());

    EXPECT_THROW(Factory::GetService<IUnknown>(), InvalidOperation);
    EXPECT_THROW(Factory::GetService<Narcissus>(), InvalidOperation);
}

TEST(CommonServiceFactory, TransientServicesAreNewForEachLookUpOrMember) {
    CommonServiceFactory::Register<IThing, Thing>(/*isTransient=*/true);
    EXPECT_NE(CommonServiceFactory::GetService<IThing>(), CommonServiceFactory::GetService<IThing>());
    // A transient service isn't stored in the slot, even after it has been looked up.
    EXPECT_FALSE(CommonServiceFactory::ServiceExists<IThing>());
    Service<IThing> member;
    // The member keeps the transient service that it got first, so both calls return the same
    // object.
    EXPECT_EQ(member.Get(), member.Get());

    CommonServiceFactory::Register<IThing>([] { return Make<Thing>(); });
    // This look-up puts the new service into its slot. From then on the member returns it instead
    // of the transient one that it kept.
    auto created = CommonServiceFactory::GetService<IThing>();
    EXPECT_EQ(member.Get(), created);
}

TEST(CommonServiceFactory, ReportsDuplicateAndMissingRegistrations) {
    using Factory = CommonServiceFactory;
    Testing::HeardLog log;
    Factory::LogDuplicates(true);
    auto thing = Make<Thing>();
    Factory::Register<IThing>(thing);
    // The same object under a second type isn't a duplicate, so there is no warning yet.
    Factory::Register<Thing>(thing);
    EXPECT_TRUE(log.Messages(LogLevel::Warn).empty());
    // The first new Thing differs from the object above and causes the warning. The second causes
    // none, because a class is reported only once.
    for (int i = 0; i < 2; ++i) Factory::Register<IThing>(Make<Thing>());
    ASSERT_EQ(log.Messages(LogLevel::Warn).size(), 1u);
    EXPECT_TRUE(log.Messages(LogLevel::Warn)[0].ends_with("Thing were registered with CommonServiceFactory."))
        << log.Messages(LogLevel::Warn)[0];

    // Needed for the check below: a service that is still in its slot is returned before the
    // registry asks whether it was registered.
    Factory::Unregister<Thing>();
    Factory::ThrowIfGettingNonRegisteredService(true);
    EXPECT_THROW(Factory::GetService<Thing>(), InvalidOperation);
    ServiceSlots::ResetAll();
    EXPECT_TRUE(Factory::GetService<Thing>());
}

TEST(CommonServiceFactory, CreatesOneServiceForManyThreads) {
    // Static, because the local class can't use the test's ordinary variables. It keeps its value
    // if the test is repeated, so it is set to 0 below.
    static std::atomic<int> createdCount;
    createdCount = 0;
    struct Counted : Thing {
        Counted() { ++createdCount; }
    };
    CommonServiceFactory::Register<IThing, Counted>();
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([] { EXPECT_EQ(CommonServiceFactory::GetService<IThing>()->Number(), 7); });
    }
    // Destroying the threads joins them, so the count is final when it is read.
    threads.clear();
    EXPECT_EQ(createdCount, 1);
}

// The factory runs while the registry's lock is held. The other thread may be the one that creates
// the slot of NewThing, while this thread waits for that slot. If adding a slot needed the
// registry's lock, the two threads would wait for each other forever.
TEST(CommonServiceFactory, TwoThreadsMayLookUpANewTypeWhileAServiceIsBeingMade) {
    struct NewThing : Thing {};  // nothing else looks up this type
    std::thread otherThread;
    std::atomic<bool> isOtherRunning = false;
    Ref<NewThing> foundByOther;
    CommonServiceFactory::Register<IThing>([&] {
        otherThread = std::thread([&] {
            isOtherRunning = true;
            foundByOther = CommonServiceFactory::GetService<NewThing>();
        });
        while (!isOtherRunning) std::this_thread::yield();
        // Meanwhile the other thread begins its look-up, and waits until this service has been made.
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        return CommonServiceFactory::GetService<NewThing>();
    });

    auto found = CommonServiceFactory::GetService<IThing>();
    // The other thread writes foundByOther, so it must have ended before the comparison.
    otherThread.join();
    EXPECT_EQ(found, foundByOther);
}

// ---- Events ----

namespace {

struct Rain : Record {
    using ServerEventData = Rain;
    int Drops = 0;
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(Rain, Drops = 1);
struct Storm : Rain {};
struct Sun {};

// Storm inherits the alias ServerEventData, but the alias still names Rain, so Storm itself must
// not count as a server event.
static_assert(ServerEventData<Rain> && !ServerEventData<Storm> && !ServerEventData<Sun>);

using Heard = std::vector<std::string>;

// Writes its name and the drops into a list shared by several listeners, such as "a0", so that the
// list shows who heard what in which order.
struct Listener : IDomainEventHandler<Rain>, IDomainEventHandler<Sun> {
    std::string name;
    Heard& heard;
    std::function<void()> then;
    Listener(std::string name, Heard& heard, std::function<void()> then = {})
        : name(name), heard(heard), then(then) {}
    void Handle(const Rain& rain) override {
        heard.push_back(Concat(name, rain.Drops));
        // Runs after the entry is made, so even a listener that throws here leaves its trace.
        if (then) then();
    }
    void Handle(const Sun&) override { heard.push_back(name + " sun"); }
};

}

TEST(DomainEvents, AFailingHandlerDoesNotStopOthers) {
    Testing::HeardLog log;
    Heard heard;
    Listener a("a", heard);
    Listener b("b", heard, [] { throw InvalidOperation("wet"); });
    Listener c("c", heard);
    for (auto* listener : {&a, &b, &c}) DomainEvents::RegisterDomainEventHandler(listener);
    DomainEvents::Raise(Rain());
    DomainEvents::Raise(Sun());
    // The entry "c0" shows that the raise went on after b had thrown. There is one error and not
    // two, because only the handler of Rain runs the throwing function.
    EXPECT_EQ(heard, (Heard{"a0", "b0", "c0", "a sun", "b sun", "c sun"}));
    ASSERT_EQ(log.Messages(LogLevel::Error).size(), 1);
    EXPECT_TRUE(log.Messages(LogLevel::Error)[0].starts_with("Error handler Handle"));
}

TEST(DomainEvents, OnlyDestroyedHandlersStopDuringARaise) {
    Heard heard;
    auto destroyed = std::make_unique<Listener>("dead", heard);
    Listener unregistered("left", heard);
    Connection connection;
    // Runs in the middle of the first raise, before the other handlers get their turn. It
    // unregisters one handler, destroys another and adds a third.
    Listener first("first", heard, [&] {
        DomainEvents::UnregisterDomainEventHandler<Rain>(&unregistered);
        destroyed.reset();
        connection =
            DomainEvents::RegisterDomainEventHandler<Rain>([&](const Rain&) { heard.push_back("new"); });
    });
    DomainEvents::RegisterDomainEventHandler<Rain>(&first);
    DomainEvents::RegisterDomainEventHandler(destroyed.get());
    DomainEvents::RegisterDomainEventHandler<Rain>(&unregistered);
    // Registered twice on purpose: the single unregistration above removes only one of the two.
    DomainEvents::RegisterDomainEventHandler<Rain>(&unregistered);

    DomainEvents::Raise(Rain());
    // A handler unregistered during a raise is still called in it, here twice. The destroyed one
    // isn't called, and the new one has to wait for the next raise.
    EXPECT_EQ(heard, (Heard{"first0", "left0", "left0"}));
    heard.clear();
    // Otherwise the next raise would unregister the handler a second time.
    first.then = {};
    DomainEvents::Raise(Rain());
    EXPECT_EQ(heard, (Heard{"first0", "left0", "new"}));

    heard.clear();
    connection = {};
    DomainEvents::Raise(Storm());  // handlers of Rain don't hear this type
    EXPECT_EQ(heard, Heard{});
    // The explicit type decides which handlers are called, not the class of the object.
    DomainEvents::Raise<Rain>(Storm());
    EXPECT_EQ(heard, (Heard{"first0", "left0"}));
}

TEST(EventHooks, HoldTheFirstEventUntilItIsReplayed) {
    Testing::HeardLog log;
    Heard heard;
    Listener listener("a", heard);
    DomainEvents::RegisterDomainEventHandler(&listener);
    int seen = 0;
    int handled = 0;
    EventHooks::Observe(
        [&](auto& type, auto*) { seen += type == typeid(Rain); }, [&](auto&, auto*) { ++handled; });
    EventHooks::Replay replay;
    // Returning false holds the event back. The replay is moved to a variable outside, so that it
    // can be called after the raise has ended.
    EventHooks::OnFirstRaise<Rain>([&](const Rain&, EventHooks::Replay later) {
        replay = std::move(later);
        return false;
    });

    DomainEvents::Raise(Rain());
    EXPECT_EQ(heard, Heard{});
    replay();
    DomainEvents::Raise(Rain());
    EXPECT_EQ(heard, (Heard{"a0", "a0"}));
    // Before this came a held raise, its replay and an ordinary raise. Both counters are 2, so an
    // event that is held and replayed counts once.
    EXPECT_EQ(seen, 2);
    EXPECT_EQ(handled, 2);

    // An observer that throws must not keep the event from the handlers: the listener hears its
    // third event, and the failure is logged.
    EventHooks::Observe([](auto&, auto*) { throw InvalidOperation("blind"); });
    DomainEvents::Raise(Rain());
    EXPECT_EQ(heard.size(), 3u);
    DomainEvents::ShutDown();
    DomainEvents::Raise(Rain());
    // The one error is from the raise before ShutDown. The raise after it must not add another.
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 1u);
}

TEST(ServerEvents, AreFoundByNameOnceACallbackIsRegistered) {
    Heard heard;
    Listener listener("a", heard);
    DomainEvents::RegisterDomainEventHandler(&listener);
    // Registering a listener object doesn't make the event known by its name. The callback
    // registered below does, even though it ignores the event.
    EXPECT_EQ(ServerEvents::Find("Rain"), nullptr);
    auto connection = DomainEvents::RegisterDomainEventHandler<Rain>([](const Rain&) {});
    auto* event = ServerEvents::Find("Rain");
    ASSERT_TRUE(event);
    // Makes and raises the event without naming its type at the raise, as is needed if only the
    // event's name is known. The entry "a3" shows that the listener got the changed field.
    auto pushed = event->type->New();
    pushed.As<Rain>()->Drops = 3;
    event->raise(*pushed);
    EXPECT_EQ(heard, Heard{"a3"});
}

// ---- Clock ----

namespace {
// Update takes its time from DeviceTime(), so overriding that is enough to control the ticks.
struct SteppedClock : Clock {
    DateTime now = DateTime(2024, 1, 1);
    DateTime DeviceTime() override { return now; }
    void Step(double seconds) {
        now = now.AddSeconds(seconds);
        Update();
    }
};
}

TEST(Clock, TicksOnceEvenAfterSeveralSeconds) {
    SteppedClock clock;
    int seconds = 0;
    std::vector<float> deltas;
    // Connected first, so the count below also shows that a failing handler doesn't stop the next
    // one.
    auto fails = clock.SecondTicker.Connect([] { throw InvalidOperation("tick"); });
    auto second = clock.SecondTicker.Connect([&] { ++seconds; });
    auto update = clock.UpdateTicker.Connect([&](float delta) {
        deltas.push_back(delta);
        clock.Step(10);  // a nested update does nothing
    });
    for (double step : {5.0, 0.5, 2.0, 0.25}) {
        clock.Step(step);
        clock.now = clock.now.AddSeconds(-10);  // undoes the nested step
    }
    // The first update only sets the starting time, so the step of 5 seconds gives 0. The seconds
    // then add up to 0.5 and 2.5, which raises one tick and leaves 0.5, and then to 0.75. The step
    // of 0.25 below completes the next second.
    EXPECT_EQ(deltas, (std::vector<float>{0, 0.5, 2, 0.25}));
    EXPECT_EQ(seconds, 1);
    clock.Step(0.25);
    EXPECT_EQ(seconds, 2);
}

TEST(Clock, ADateTooFarInTheFutureIsNotFresh) {
    const DateTime now(2024, 1, 1);
    // A date one second ahead is fresh, because the server's time may have been set back.
    const std::pair<double, bool> cases[] = {{-61, false}, {-60, true}, {0, true}, {1, true}, {61, false}};
    // A date exactly one minute old is still fresh, but one second more is too old.
    for (auto& [seconds, isFresh] : cases) {
        EXPECT_EQ(IsFresh(now.AddSeconds(seconds), TimeSpan::FromMinutes(1), now), isFresh) << seconds;
    }
}

TEST(TickerTimeout, CallsBackOnceUnlessItWasDestroyed) {
    SteppedClock clock;
    // Sets the starting time. Without it the first step would count as 0 seconds.
    clock.Update();
    Heard heard;
    TickerTimeout nested, replaced;
    TickerTimeout timeout(1, [&] {
        heard.push_back("timeout");
        nested = TickerTimeout(0, [&] { heard.push_back("nested"); });
        // Both timers are due in the same update. This one was started later, so its turn comes
        // later, and it can still be cancelled here.
        replaced = {};
    });
    replaced = TickerTimeout(1, [&] { heard.push_back("never"); });
    // The temporary object is destroyed at the end of this statement, which would cancel the timer
    // without Detach.
    TickerTimeout(2, [&] { heard.push_back("detached"); }).Detach();

    clock.Step(0.75);
    EXPECT_EQ(timeout.SecondsLeft(), 0.25);
    EXPECT_EQ(heard, Heard{});
    clock.Step(0.25);
    EXPECT_EQ(heard, Heard{"timeout"});
    EXPECT_FALSE(timeout);
    // The nested timer was started during the last update, so even with 0 seconds it had to wait
    // for this one.
    clock.Step(0);
    clock.Step(1);
    EXPECT_EQ(heard, (Heard{"timeout", "nested", "detached"}));
}

TEST(TickerTimeout, CountsDownAWeekFrameByFrame) {
    SteppedClock clock;
    clock.Update();
    TickerTimeout week(7 * 24 * 3600, [] {});
    // These frames add up to 10 seconds. Near 604800 a float has steps of 0.0625, so subtracting
    // 0.02 would leave it unchanged.
    for (int frame = 0; frame < 500; ++frame) clock.Step(0.02);
    EXPECT_NEAR(week.SecondsLeft(), 7 * 24 * 3600 - 10, 0.01);
}

// ---- Log ----

TEST(Log, DimensionsBecomeTextsAndTheLastValueCounts) {
    Testing::HeardLog log;
    // The second "a" replaces the value of the first but keeps its place, so four calls give three
    // dimensions.
    Log::WithDimension("a", 1)
        .WithDimension("yes", true)
        .WithDimension("none", std::optional<int>())
        .WithDimension("a", LogLevel::Warn)
        .Error("m");
    ASSERT_EQ(log.Lines().size(), 1);
    auto line = log.Lines()[0];
    ASSERT_EQ(line.dimensions.size(), 3);
    EXPECT_EQ(line.dimensions[0].value, "Warn");
    EXPECT_EQ(line.dimensions[1].value, "True");
    // An empty optional is kept as a dimension with a null value, not left out.
    EXPECT_EQ(line.dimensions[2].value, nullptr);
    Log::Error(InvalidOperation("broken"));
    EXPECT_EQ(log.Lines()[1].exception, "Base::InvalidOperation");
    Log::Info().WithDimension("a", 1).Message("info");
    EXPECT_EQ(log.Messages(LogLevel::Info), std::vector<std::string>{"info"});
}

TEST(Log, AFailingSinkIsSkipped) {
    struct Failing : ILog {
        void Write(const LogEntry&) override { throw IoError(); }
    };
    struct Hearing : ILog {
        int heard = 0;
        void Write(const LogEntry&) override { ++heard; }
    };
    struct Sinks : ILogService {
        Ref<Hearing> hearing = Make<Hearing>();
        bool IsInfoEnabled() const override { return false; }
        // The failing sink comes first, so the other one hears the message only if the log goes on
        // after the exception.
        std::vector<Ref<ILog>> Loggers() const override { return {Make<Failing>(), hearing}; }
    };
    auto sinks = Make<Sinks>();
    Log::Initialize(sinks);
    Log::Info("off");
    Log::Info().Message("off");
    Log::Warn("on");
    // Only the warning counts, because both forms of Info are off.
    EXPECT_EQ(sinks->hearing->heard, 1);
}

TEST(LogOutput, SecretsAreRedacted) {
    // Pairs of a text and its redacted form. Only the value is replaced, up to a delimiter such as
    // & or a quote. The last two texts must stay unchanged, because they have no value behind
    // "token" and no mail address around the @.
    const std::pair<const char*, const char*> cases[] = {
        {"Mail to ann.b+c@mail.example.org failed", "Mail to *** failed"},
        {"GET /me?sessionToken=abc123&id=7", "GET /me?sessionToken=***&id=7"},
        {R"({"refreshToken": "a.b-c", "n": 1})", R"({"refreshToken": "***", "n": 1})"},
        {"Authorization: Bearer abc", "Authorization: Bearer ***"},
        {"password:x@y.zz", "password:***"},
        {"3 tokens @ 5, no token here", "3 tokens @ 5, no token here"},
        {"token=", "token="},
    };
    for (auto& [text, expected] : cases) EXPECT_EQ(LogOutput::Redacted(text), expected);

    Testing::HeardLog log;
    // The first value is recognized only by its dimension's name, the second by its own form.
    Log::Warn("m", {{"accessToken", "abc"}, {"mail", "a@b.cc"}, {"move", 3}});
    EXPECT_EQ(log.Lines()[0].dimensions[0].value, "***");
    EXPECT_EQ(log.Lines()[0].dimensions[1].value, "***");
    EXPECT_EQ(log.Lines()[0].dimensions[2].value, "3");
}

TEST(LogOutput, FilesRotate) {
    // The new Guid gives each run a folder of its own, so files of another run can't disturb the
    // counts.
    auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    LogOutput::Open(folder, 300);
    for (int i = 0; i < 20; ++i) Log::Warn(Concat("line ", i));
    // The log must be closed before its files are read, so that they are complete.
    LogOutput::Close();
    std::ostringstream all;
    int files = 0;
    for (auto name : {"log.2.txt", "log.1.txt", "log.txt"}) {
        all << std::ifstream(folder / name).rdbuf();
        // Adds 1 if the file keeps within 300 bytes. For a missing file file_size throws, so a
        // total of 3 means that all three exist and none is too large.
        files += std::filesystem::file_size(folder / name) <= 300;
    }
    std::filesystem::remove_all(folder);
    EXPECT_EQ(files, 3);
    EXPECT_NE(all.str().find("line 19 "), std::string::npos);
    // The oldest line must be gone, because the files that held it have been rotated out.
    EXPECT_EQ(all.str().find("line 0 "), std::string::npos);
}
