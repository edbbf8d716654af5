#include <gtest/gtest.h>
#include <unistd.h>

#include "base/files.h"
#include "base/json.h"
#include "engine/app.h"
#include "engine/scene.h"
#include "platform/foundation/testing.h"
#include "sdk/core/background_work.h"
#include "sdk/core/common_config.h"
#include "sdk/core/corvane_platform.h"
#include "sdk/core/feature_flag.h"
#include "sdk/core/package_registry.h"
#include "sdk/core/service_factory.h"

using namespace Corvane;

namespace {

// What the services have done since the last call of ConsumeSteps().
std::vector<std::string> loggedSteps;
std::vector<std::string> ConsumeSteps() {
    return std::exchange(loggedSteps, {});
}
using Lines = std::vector<std::string>;

// Adds a line to `loggedSteps` when one of its functions is called.
struct Behaviour : IServiceBehaviour {
    int priority;
    std::string name;
    Function<void()> onUpdate;
    Behaviour(int priority, std::string name, Function<void()> onUpdate = nullptr)
        : priority(priority), name(name), onUpdate(std::move(onUpdate)) {}
    int Priority() const override { return priority; }
    void Start() override { loggedSteps.push_back(name + " start"); }
    void Update() override {
        loggedSteps.push_back(name);
        if (onUpdate) onUpdate();
    }
    void OnApplicationQuit() override { loggedSteps.push_back(name + " quit"); }
};

struct Sdk : testing::Test {
    ~Sdk() override {
        ServiceBehaviourRegister::UnRegisterAll();
        Engine::Scene::UnloadAll();
    }
};

}

TEST_F(Sdk, BehavioursRunByPriorityThenByAge) {
    Testing::HeardLog log;
    auto late = Make<Behaviour>(1, "late");
    ServiceBehaviourRegister::Add(Make<Behaviour>(20000, "d"));
    ServiceBehaviourRegister::Add(Make<Behaviour>(1, "a", [&] {
        ServiceBehaviourRegister::Add(late);
        throw InvalidOperation("an update that fails");
    }));
    ServiceBehaviourRegister::Add(Make<Behaviour>(10000, "c"));
    ServiceBehaviourRegister::Add(Make<Behaviour>(1, "b"));

    auto& platform = CorvanePlatform::Instance();
    EXPECT_EQ(&platform, &CorvanePlatform::Instance());
    Engine::App::Step(0.1);
    EXPECT_EQ(ConsumeSteps(), (Lines{"a start", "b start", "c start", "d start", "a", "b", "c", "d"}));
    EXPECT_EQ(log.Lines().size(), 1u);

    ServiceBehaviourRegister::Remove(ServiceBehaviourRegister::GetAll()->front());
    Engine::App::Step(0.1);
    EXPECT_EQ(ConsumeSteps(), (Lines{"b", "late", "c", "d"}));

    Engine::App::ShutDown();
    EXPECT_EQ(ConsumeSteps(), (Lines{"b quit", "late quit", "c quit", "d quit"}));
    EXPECT_TRUE(CorvanePlatform::Instance().node);
}

TEST_F(Sdk, LongJobsAreStoppedAndEveryJobIsCompleted) {
    Testing::HeardLog log;
    BackgroundWork worker;
    bool done = false;
    auto workUntilStopped = [](std::stop_token stop) {
        while (!stop.stop_requested()) std::this_thread::yield();
    };
    worker.ScheduleBackgroundWork({
        .Work = workUntilStopped,
        .Completion = [] { loggedSteps.push_back("completed"); },
        .Identifier = "long",
        .OnTimeExceeded = [] { MainThread::Post([] { loggedSteps.push_back("exceeded"); }); },
        .MaxTimeMilliseconds = 1,
    });
    worker.ScheduleBackgroundWork([] { throw InvalidOperation("no disk"); }, [&] { done = true; });

    while (!done) {
        worker.Update();
        MainThread::RunPostedWork();
    }
    EXPECT_EQ(ConsumeSteps(), (Lines{"exceeded", "completed"}));
    EXPECT_EQ(log.Messages(LogLevel::Error),
        (Lines{"[CORVANE-SDK] [BACKGROUND] Timed out gracefully job with id:  long",
            "[CORVANE-SDK] [BACKGROUND] Exception while running job with id :   \n no disk"}));
}

TEST_F(Sdk, PackagesStartByPriorityThenLatestFirst) {
    using Packages = PackageRegistry;
    Testing::HeardLog log;
    Packages::RegisterPackage({140, "A", "1", [] { loggedSteps.push_back("A"); }});
    Packages::RegisterPackage(
        {140, "B", "2", [] { throw InvalidOperation("no key"); }, [] { loggedSteps.push_back("after B"); }});
    Packages::RegisterPackage({1, "core", "6.2.2", [] { loggedSteps.push_back("core"); }});
    Packages::RegisterPackage({140, "A", "3"});
    EXPECT_EQ(Packages::GetPackages(), R"({"core":"6.2.2","B":"2","A":"1"})");

    Packages::Initialize();
    EXPECT_EQ(ConsumeSteps(), (Lines{"core", "A", "after B"}));
    EXPECT_EQ(log.Messages(LogLevel::Error),
        Lines{"[CORVANE-SDK] Error while doing the init of B with error: no key"});
}

TEST_F(Sdk, ServicesAreKeptAndClearedTogether) {
    struct Tokens {};
    auto tokens = CorvaneServiceFactory::GetService<Tokens>();
    EXPECT_EQ(CorvaneServiceFactory::GetService<Tokens>(), tokens);

    CorvaneServiceFactory::Register<Tokens, Tokens>(/*isTransient=*/true);
    tokens = CorvaneServiceFactory::GetService<Tokens>();
    EXPECT_EQ(CorvaneServiceFactory::GetService<Tokens>(), tokens);
    EXPECT_FALSE(CommonServiceFactory::ServiceExists<Tokens>());

    CorvaneServiceFactory::ShutDownAll();
    EXPECT_FALSE(CorvaneServiceFactory::ServiceExists<Tokens>());
}

TEST_F(Sdk, AFeatureFlagKeepsItsRandomNumber) {
    Engine::Preferences preferences(
        std::filesystem::path(testing::TempDir()) / Concat("feature-flag-test", getpid(), ".json"));
    preferences.DeleteAll();
    EXPECT_TRUE(FeatureFlag::ShouldEnableFeature(preferences, "Watchdog", 99));

    int drawn = preferences.GetInt("Corvane.FeatureFlag.Watchdog", -1);
    ASSERT_GE(drawn, 0);
    ASSERT_LT(drawn, 99);
    EXPECT_FALSE(FeatureFlag::ShouldEnableFeature(preferences, "Watchdog", drawn));
    EXPECT_TRUE(FeatureFlag::ShouldEnableFeature(preferences, "Watchdog", drawn + 1));
    EXPECT_EQ(preferences.GetInt("Corvane.FeatureFlag.Watchdog"), drawn);
}

TEST_F(Sdk, TheProgramsConfigurationIsComplete) {
    auto file = ReadFile("content/settings/CommonConfig.json");
    ASSERT_TRUE(file);
    EXPECT_FALSE(FromJson<CommonConfig>(AsChars(*file), true)->ApiKey.Empty());
}
