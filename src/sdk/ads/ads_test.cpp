// Tests adverts in the whole client, with a real server.
#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/scene.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/house_network.h"

using namespace Lexaro;

namespace {

using Trouble = HouseNetwork::Trouble;

struct Adverts : testing::Test, RunningMatch {
    Service<IAdsService> ads;
    Service<IPopupsService> popups;

    Adverts() {
        settings["ads-enabled"] = "true";
        HouseNetwork::simulatedTrouble = Trouble::NONE;
        Start();
        WaitUntil([&] { return ads->IsReady(); });
    }
    ~Adverts() override { HouseNetwork::simulatedTrouble = Trouble::NONE; }

    // What the callers of ShowRewardedVideo have been told, in order.
    std::vector<bool> answers;
    void RequestVideo() {
        ads->ShowRewardedVideo(
            AdsPlacement::STORE_REWARDED, [this](bool watched) { answers.push_back(watched); });
    }
    using Answers = std::vector<bool>;
};

}

TEST_F(Adverts, AVideoIsRewardedOnlyIfWatchedToTheEnd) {
    WaitUntil([&] { return ads->IsRewardedVideoLoaded(); });
    RequestVideo();
    RequestVideo();  // refused, because the first video is still being shown
    EXPECT_EQ(answers, Answers{false});

    Wait(2);
    // Before the end, this only asks whether to leave. Escape and "KeepWatching" both return to the video.
    Tap("CloseAdvert");
    Wait(0.3);
    Hand::Press(Key::Back);
    Wait(0.3);
    Tap("CloseAdvert");
    Wait(0.3);
    Tap("KeepWatching");
    Wait(15);
    EXPECT_EQ(answers, Answers{false});
    Tap("CloseAdvert");
    WaitUntil([&] { return answers.size() == 2; });
    EXPECT_EQ(answers, (Answers{false, true}));

    // The next video has to be loaded first. The player leaves it before its end.
    RequestVideo();
    Tap("CloseAdvert");
    Tap("LeaveAdvert");
    WaitUntil([&] { return answers.size() == 3; });
    EXPECT_FALSE(answers.back());
    Wait(1);
    EXPECT_FALSE(IsShown("AdsOverlay"));
}

TEST_F(Adverts, DoNotCoverQuestionsOrTheKeyboardFocus) {
    CreateGame(Lexaro::GameMode::BLITZ);  // the player's clock is running
    WaitUntil([&] { return ads->IsRewardedVideoLoaded(); });
    RequestVideo();
    Tap("CloseAdvert");
    Wait(0.3);
    // Counts the golden pixels. The frame of the keyboard focus is golden.
    const auto countGoldenPixels = [] {
        return std::ranges::count_if(
            Display::Picture().pixels, [](auto& pixel) { return pixel.r > 200 && pixel.b < 100; });
    };
    const auto goldenBefore = countGoldenPixels();
    Hand::Press(Key::Tab);
    Frame();
    EXPECT_GT(countGoldenPixels(), goldenBefore + 500) << "The frame of the keyboard focus is missing.";

    for (int click = 0; click < 2; ++click) Display::HandleCloseButton();  // a double click
    Wait(0.6);
    EXPECT_LE(countGoldenPixels(), goldenBefore);
    EXPECT_EQ(
        TextOf("Dialog/Box/Message"), "The clock keeps running. If your time runs out, you lose the game.");
    Tap("Dialog/Box/Accept");
    EXPECT_FALSE(App::IsQuitting());

    Display::HandleCloseButton();
    Wait(0.6);
    Display::HandleCloseButton();
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(Adverts, AdvertiseOnlyWhatThePlayerHasUnlocked) {
    HouseNetwork network;
    for (int i = 0; i < 3; ++i) {
        network.Load(AdType::REWARDED);
        WaitUntil([&] { return network.IsAvailable(AdType::REWARDED); });
        EXPECT_EQ(network.PopAdvert(AdType::REWARDED)->Link, "DAILY_PUZZLE");
    }
}

TEST_F(Adverts, ANoticeAppearsIfNoVideoIsAvailable) {
    struct Case {
        Trouble trouble;
        double timeoutSeconds;  // seconds
    };
    const Case cases[] = {{Trouble::NOTHING_TO_SHOW, 10.5}, {Trouble::FAILS_TO_SHOW, 2}};
    for (auto [trouble, within] : cases) {
        // Uses up the video that has already been loaded.
        HouseNetwork::simulatedTrouble = Trouble::FAILS_TO_SHOW;
        answers.clear();
        RequestVideo();
        WaitUntil([&] { return !answers.empty(); });
        Tap("Accept");
        HouseNetwork::simulatedTrouble = trouble;
        AwaitNoPopup();

        answers.clear();
        RequestVideo();
        WaitUntil([&] { return !answers.empty(); }, within);
        EXPECT_EQ(answers, Answers{false});
        WaitUntil([&] { return popups->IsPopupOpen(); });
        Tap("Accept");
        AwaitNoPopup();
    }
}

TEST_F(Adverts, AVideoThatNeverEndsCanBeLeftOrTimesOut) {
    HouseNetwork::simulatedTrouble = Trouble::NEVER_ENDS;
    RequestVideo();
    AwaitNode("CloseAdvert");
    Wait(8);
    EXPECT_TRUE(answers.empty());
    Tap("CloseAdvert");
    Wait(30);  // the question stays until the player answers it
    EXPECT_TRUE(answers.empty());
    Tap("LeaveAdvert");
    WaitUntil([&] { return !answers.empty(); });
    EXPECT_EQ(answers, Answers{false});

    // If the player does nothing, the video is ended after a while.
    RequestVideo();
    WaitUntil([&] { return answers.size() == 2; }, 15);
    EXPECT_FALSE(answers.back());
    WaitUntil([&] { return !IsShown("AdsOverlay"); });
}
