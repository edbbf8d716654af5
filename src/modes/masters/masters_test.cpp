/*
 * Plays the Masters event in a running game, from the level that unlocks it to the steps that
 * arrive in the inbox after its end. The fixture combines the game with helpers that tap, press
 * keys and wait for a condition, since server answers, art and popups arrive with a delay. The
 * tests give the player items, refresh the inventory so that the client notices, and then compare
 * the service's state with what the screen shows. Skipping days moves the game from one event to
 * the next.
 */
#include <gmock/gmock.h>

#include "app/startup/testing.h"
#include "engine/hand.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_model.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/api/records/economy_routes.h"
#include "modes/masters/masters_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/api/records/client_storage.h"
#include "platform/services/disk_based_cache.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"
#include "social/api/inbox_model.h"
#include "social/api/inbox_service.h"

using namespace Lexaro;
using testing::HasSubstr;

namespace {

// The services are members so that each test can reach them by short names. What a test looks up
// through Service itself is fetched at the time of use.
struct Masters : testing::Test, RunningGame {
    Service<IPopupsService> popups;
    Service<LexaroMastersService> masters;
    Service<ILexaroProfileService> profile;

    // Taps the buttons that lead from popup to popup, until `done` returns true.
    void TapThrough(Callee<bool()> done) {
        // done is asked again before each button, so that a tap that reaches the goal isn't
        // followed by another one in the same round.
        WaitUntil([&] {
            for (const char* button : {"Accept", "Collect", "Skip", "Done"}) {
                if (!done()) TryTap(button);
            }
            return done();
        });
    }
    // Gives the player the level that unlocks the tile masters.
    void UnlockMasters() {
        Give("Stars", 4500);
        profile->RefreshInventory();
        // The level alone isn't enough: IsReady also needs the event's art, which is loaded after
        // the feature has been unlocked.
        WaitUntil([&] { return masters->IsReady(); });
    }
    // Returns when the player has also collected the prizes of the new levels.
    void UnlockMastersAndCollect() {
        UnlockMasters();
        AwaitPopup("LevelUp");
        CollectPrizes();
    }
    void AwaitEquippedTiles(const Text& key) {
        WaitUntil([&] {
            // The equipped tiles can be missing for a while, hence the test for null before the
            // key is compared.
            const auto tiles = profile->Self()->GetEquipped("Tiles");
            return tiles && tiles->CommodityKey == key;
        });
    }
    // Needs an open popup. With none, the count can't fall below its old value and the wait can't
    // succeed.
    void CloseTopPopup() {
        const int before = popups->PopupCount();
        Hand::Press(Key::Back);
        WaitUntil([&] { return popups->PopupCount() < before; });
    }
};

}

// Follows one player through a whole event: medals from a chest, a collected step, bought medals,
// and a second step that is left uncollected on purpose.
TEST_F(Masters, MedalsEarnStepsAndUncollectedOnesReachTheInbox) {
    Start();
    EXPECT_FALSE(masters->IsReady());
    Give("Gems", 200);
    UnlockMasters();
    // This reference keeps the first event alive after the next one has replaced it in the
    // service. The steps below and the comparison of currencies near the end depend on that.
    const auto event = masters->CurrentEvent();
    const auto& steps = event->Tile->Upgrades;

    // The last of the player's new levels brings a golden chest, which contains medals.
    Service<ILevelUpService>()->ShowLevelup(nullptr);
    TapThrough([&] { return IsShown("Done"); });
    Tap("Done");
    Wait(1);
    while (popups->IsPopupOpen()) {
        Hand::Press(Key::Back);  // closes a popup about something that the levels have unlocked
        Wait(1);
    }
    // The content of the chest varies within this range, so the next line tops it up to exactly
    // 100: after 75 medals, it gives 25.
    EXPECT_THAT(masters->CurrentProgress(), testing::AllOf(testing::Ge(60), testing::Le(90)));
    Give("LexaroMastersCurrency", 100 - masters->CurrentProgress());
    profile->RefreshInventory();
    WaitUntil([&] { return masters->CurrentProgress() == 100 && masters->NumberOfPendingRewards() == 1; });

    Tap("EventsTab");
    EXPECT_THAT(TextOf("EventCardMasters"), HasSubstr("Collect"));
    masters->OnActiveClicked({});
    AwaitNode("Details/Actions/Collect");
    // Opening the event's popup has removed the badge that marked the event as new.
    EXPECT_FALSE(masters->GetIsNew());
    Tap("Head/Info");
    CloseTopPopup();
    Tap("Details/Actions/Collect");
    WaitUntil([&] { return popups->PopupCount() == 2; });
    Wait(2.5);
    CloseTopPopup();
    Tap("Details/Actions/Equip");
    AwaitEquippedTiles(steps[0]->Dto->Key);
    CloseTopPopup();

    masters->OpenMastersPopup();
    // Collecting a step doesn't use up medals. The meter stays at 100 and now shows the 120 that
    // the second step needs.
    EXPECT_THAT(TextOf(AwaitNode("Details/Meter").name.View()), HasSubstr("100/120"));
    Tap("Earn");
    AwaitNode("Medals40/Buy");
    Tap("Medals40/Buy");
    // 100 medals and the 40 bought ones make 140. That is past the 120 of the second step, which
    // is why one reward is pending below.
    TapThrough([&] { return masters->CurrentProgress() == 140; });
    Wait(1);
    while (popups->PopupCount() > 1) {
        Hand::Press(Key::Back);
        Wait(1);
    }
    EXPECT_EQ(masters->NumberOfPendingRewards(), 1);

    // The event ends. The step that the player has earned, but not collected, comes by the inbox.
    Skip(TimeSpan::FromDays(7));
    AwaitNode("LexaroMastersExpiredEventPopupContentPopup");
    EXPECT_THAT(TextOf("LexaroMastersExpiredEventPopupContentPopup"), HasSubstr("Aurora medal"));
    // A copy of the key, because the lambda below is used again after the game has been restarted.
    const Text stepKey = steps[1]->Dto->Key;
    auto isStepInInbox = [&] {
        return std::ranges::any_of(Service<IInboxService>()->GetInbox(),
            [&](auto& item) { return item->Rewards[0]->CommodityKey == stepKey; });
    };
    WaitUntil(isStepInInbox);
    WaitUntil([&] { return masters->IsReady(); });
    // The next event has a currency of its own, so the 140 medals don't carry over and progress
    // starts at 0.
    EXPECT_NE(masters->CurrentEvent()->Currency, event->Currency);
    EXPECT_EQ(masters->CurrentProgress(), 0);

    // The lobby promotes the next event.
    while (popups->IsPopupOpen()) CloseTopPopup();
    Tap("HomeTab");
    AwaitNode("LeftSpot/Body/Promotion");

    // The player leaves the step in the inbox until it expires there. Six weeks later, the same event has
    // just ended again, and the step comes again.
    Quit();
    Skip(TimeSpan::FromDays(42));
    Start();
    WaitUntil(isStepInInbox);
}

// Covers the places that advertise the event, namely the reminders, the alert spot and the
// carousel, first for a player who lacks steps and then for one who owns them all.
TEST_F(Masters, TheLobbyPromotesTheEventUntilThePlayerOwnsAllSteps) {
    // Set before Start, so that the game has this configuration from the beginning. The spot on
    // the right then has several features to show in turn.
    settings["MultiAlertSpotConfig-EVENT_ALERT_SPOT_RIGHT"] =
        R"({"WaitingTimeSeconds": 2, "Features": ["DynamicContent", "DailyPuzzle", "DPC"]})";
    Start();
    UnlockMastersAndCollect();

    // When the player changes to another window, reminders of what ends soon are scheduled.
    auto hasReminder = [](const char* key) {
        // Losing the focus makes the service schedule its reminders, so the stored schedule is
        // read right after it. The focus is then given back, so that the game goes on as before.
        auto& focusChanged = Corvane::SdkService<Corvane::CoreApi>()->OnApplicationFocusChanged;
        focusChanged.Raise(false);
        const auto notes = Service<DiskBasedCache>()->Get<Ref<LocalNotificationSchedule>>(
            CacheKey("scheduled_local_notes", 2));
        focusChanged.Raise(true);
        return notes->Schedule.Contains(key);
    };
    EXPECT_TRUE(hasReminder("lexaro_masters:ends_soon"));
    EXPECT_TRUE(hasReminder("local_quest_notes:ending_soon"));

    // The alert spots in the lobby show several features in turn.
    std::set<Text> seenSpots;
    // The spots change while the test watches, and the three needn't be visible together. The set
    // remembers those seen so far, and the wait gets a longer limit for the turns.
    WaitUntil(
        [&] {
            for (const char* spot :
                {"RightSpot/Body/Puzzle", "RightSpot/Body/Chest", "LeftSpot/Body/Promotion"}) {
                if (IsShown(spot)) seenSpots.insert(spot);
            }
            return seenSpots.size() == 3;
        },
        150);
    Tap("LeftSpot/Body");
    AwaitNode("LexaroMastersPromotionPopupContentPopup");
    CloseTopPopup();

    // A player who owns all steps isn't shown the event's promotion any more.
    AwaitNode("LeftSpot/Body/Promotion");
    // Giving the steps themselves makes the player their owner without collecting them one by one.
    for (auto& step : masters->CurrentEvent()->Tile->Upgrades) Give(step->Dto->Key, 1);
    Give("LexaroMastersCurrency", 1500);
    profile->RefreshInventory();
    WaitUntil([&] { return !IsShown("LeftSpot/Body/Promotion"); }, 30);
    WaitUntil([&] { return TextOf("CarouselLEXARO_MASTERS").find("Completed") != std::string::npos; });
    // The last step is now owned, so the next scheduling clears the reminder that was found
    // earlier in this test.
    EXPECT_FALSE(hasReminder("lexaro_masters:ends_soon"));
}

// Leaves two earned steps uncollected and takes them from the inbox one after the other, in a
// German game, to check their names there.
TEST_F(Masters, EachInboxStepShowsItsNameAndCanBeEquipped) {
    setenv("LANG", "de_DE.UTF-8", 1);
    Start();
    // The variable is needed just for the start. Removing it keeps the language from affecting the
    // tests that run later in this process.
    unsetenv("LANG");
    UnlockMastersAndCollect();

    const auto event = masters->CurrentEvent();
    const auto& steps = event->Tile->Upgrades;
    Give("LexaroMastersCurrency", 250);
    profile->RefreshInventory();
    // 250 medals are enough for the first two steps, and these are the ones looked for after the
    // event's end.
    WaitUntil([&] { return masters->NumberOfPendingRewards() > 1; });
    CollectPrizes();

    Skip(TimeSpan::FromDays(7));
    for (int step : {0, 1}) {
        const Text key = steps[size_t(step)]->Dto->Key;
        Ref<InboxModel> inboxItem;
        WaitUntil([&] {
            for (auto& item : Service<IInboxService>()->GetInbox()) {
                // Messages without a reward can be in the inbox as well, so the list is tested
                // before its first element is read.
                if (!item->Rewards.empty() && item->Rewards[0]->CommodityKey == key) inboxItem = item;
            }
            return bool(inboxItem);
        });
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_INBOX);
        WaitUntil([&] {
            return IsShown("Entries") &&
                TextOf("Entries").find(": " + CommodityName(key, 1).Str()) != std::string::npos;
        });

        // The inbox has served its purpose once the name was seen. It is closed so that the choice
        // after the claim isn't mixed up with it.
        popups->DestroyAllPopups();
        Service<IInboxService>()->Claim(inboxItem, nullptr);
        Tap("Choice/Actions/Equip");
        AwaitEquippedTiles(key);
        // The next round opens the inbox anew and must not start while a popup of this round is
        // still there.
        AwaitNoPopup();
    }
}

// Switches one setting in the profile options and checks that another one keeps its value. The
// trails have to be on at the start, or the wait would prove nothing.
TEST_F(Masters, SwitchingTheTileTrailsOffLeavesTheSoundsOn) {
    Start();
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE_OPTIONS);
    Tap("Rows/Trails");
    WaitUntil([&] { return !profile->Self()->SettingIsTileTrailEnabled; });
    EXPECT_TRUE(profile->Self()->SettingIsAudioEnabled);
}
