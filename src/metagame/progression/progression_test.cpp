// Tests the player's profile and progress, with the whole client and the real game server.
#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "base/files.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/template.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/teardown_service.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/feature_enabled_helper.h"
#include "metagame/api/feature_locks.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/player_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/avatar/player_avatar.h"
#include "metagame/progression/feature_popups.h"
#include "metagame/progression/packaged_manifests.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/statistics.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/testing.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/triggers/api/records/rules.h"
#include "rules/triggers/api/rule_data_service.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/api/testing.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/records/profile.h"
#include "social/api/social_player_service.h"

using namespace Lexaro;

namespace {

constexpr int Tobias = 11, Amina = 12, Henrik = 13;  // user ids of computer players

// Every test gets its own fixture and so a newly started client. The player begins with 1,000
// coins, 50 gems and level 1, as the first test checks, and the sums in later tests build on these
// numbers.
struct Progression : testing::Test, RunningGame {
    Service<ILexaroProfileService> profile;
    Service<ILexaroPlayerService> players;
    Service<ILevelUpService> levels;
    Service<ISocialPlayerService> social;

    Progression() {
        Start();
        Wait(0.2);
    }
    // Asks the service each time, so that the result is also right after RestartClient.
    LexaroProfileModel& Self() { return *profile->Self(); }
    // The first pause lets waiting requests reach the server before the client quits, and the last
    // one lets the answers of the new start arrive.
    void RestartClient() {
        Wait(0.2);
        Quit();
        Start();
        Wait(0.2);
    }

    // These stars count on the server, too, unlike those of a LocalInventoryEvent, so it pays for
    // the levels that they reach.
    void EarnStars(int stars) { Give("Stars", stars); }

    // The next requests to this route get these faults, one each. The requests that are waiting are sent
    // first, because those in a batch get no faults.
    void Disturb(const char* route, const char* faults) {
        // A list such as "503,503,503" spoils three requests in a row, after which the route works
        // again.
        Service<NetworkService>()->Flush();
        Wait(0.2);
        ControlServer(Concat("route=", route, "&faults=", faults));
    }

    // Asks for the prizes of new levels. The result is set when their popups have closed.
    std::optional<LevelUpResult> levelUpResult;
    // Returns whether the client sees a level to claim, which the server may still deny: then the
    // result is NOLEVEL. The reset keeps a result of an earlier call from ending a later wait too
    // soon.
    bool ShowLevelup() {
        levelUpResult.reset();
        return levels->ShowLevelup([this](LevelUpResult shown) { levelUpResult = shown; });
    }
};

}

TEST_F(Progression, LocalInventoryChangesHoldUntilTheServerAnswers) {
    EXPECT_EQ(Self().Coins, 1000);
    EXPECT_EQ(Self().Gems, 50);
    EXPECT_EQ(Self().Level, 1);
    EXPECT_TRUE(Self().HasFlag(LexaroPlayerFlags::SELF));

    // The handlers run within Raise, so the new counts can be checked on the next lines without
    // waiting.
    DomainEvents::Raise(LocalInventoryEvent{.Credits{{"Stars", 150}}, .Debits{{"Coins", 300}}});
    // 50 gems don't cover 51, so the debit is refused as a whole and the count stays at 50.
    EXPECT_FALSE(profile->DebitInventory("Gems", 51));
    EXPECT_EQ(Self().Coins, 700);
    EXPECT_EQ(Self().Gems, 50);
    EXPECT_EQ(Self().Level, 2);
    auto header = Service<IRewardService>()->RewardHeaderModel();
    EXPECT_EQ(header->Coins, 700);
    // 150 stars give 25% if level 2 runs from 100 to 300 stars: (150 - 100) / 200.
    EXPECT_EQ(header->XpLabel, "25%");

    // The server doesn't know of these stars and coins. It grants no level, and its counts are taken over.
    EXPECT_TRUE(ShowLevelup());
    // An inventory from the server replaces the local counts, so the 150 stars vanish and the 300
    // spent coins come back.
    WaitUntil([&] { return Self().Level == 1; });
    EXPECT_EQ(levelUpResult, LevelUpResult::NOLEVEL);
    EXPECT_EQ(header->Coins, 1000);
}

TEST_F(Progression, LevelsAreShownWithTheirRewardsAndPaidOnce) {
    int reachedLevel = 0;
    auto levelConnection = DomainEvents::RegisterDomainEventHandler<LevelUpEvent>(
        [&](auto& event) { reachedLevel = event.CurrentLevel; });
    EXPECT_FALSE(ShowLevelup());

    // 320 stars lead past level 2 straight to level 3, so one popup has to cover two levels.
    EarnStars(320);
    EXPECT_TRUE(ShowLevelup());
    AwaitNode("Collect");
    WaitUntil([] { return TextOf("NewLevel/Ones/A") == "3"; });  // the digit rolls in
    EXPECT_EQ(reachedLevel, 3);  // the server has told of the new level
    // Level 2 alone brings 100 coins and 5 gems, as the test with the video shows, which leaves
    // 125 and 5 for level 3.
    EXPECT_EQ(TextOf("LevelRewards"), "+225 | +10");
    EXPECT_EQ(TextOf("Message"), "You have reached level 3");
    EXPECT_EQ(TextOf("Opened"), "New: Adventures, Albums, Gauntlet, Coach");
    EXPECT_EQ(Self().Coins, 1225);
    // The header holds the new amounts back until the player collects them: it still shows 1,000
    // coins and 50 gems while the profile already has 1,225 coins.
    EXPECT_EQ(TextOf("Purse"), "6% | 3 | 1,000 | 50");

    Tap("Collect");
    WaitUntil([&] { return TextOf("Purse") == "6% | 3 | 1,225 | 60"; });
    Tap("Close");  // closes the popup about a feature that this level unlocks
    WaitUntil([&] { return levelUpResult.has_value(); });
    EXPECT_EQ(levelUpResult, LevelUpResult::SUCCESS_EXIT);
    EXPECT_FALSE(ShowLevelup());

    // Had the levels been paid again, the player would now have 1,450 coins and 70 gems.
    RestartClient();
    EXPECT_EQ(Self().Coins, 1225);
    EXPECT_EQ(Self().Gems, 60);
    EXPECT_EQ(Self().Level, 3);
    WaitUntil([&] { return levels->CheckLevelup(); });
    EXPECT_FALSE(ShowLevelup());
}

TEST_F(Progression, ANewLevelListsItsFeaturesAndWaitingChests) {
    ReachLevel(3);
    // Tops the stars up to the exact start of level 6, so that the popup sums up levels 4 to 6.
    EarnStars(levels->GetMinMaxXP(6).Min - profile->GetInventory("Stars"));

    ShowLevelup();
    AwaitNode("Collect");
    EXPECT_EQ(TextOf("Opened"), "New: Arenas, Showdown, Duels, Exercises, Tile Masters");
    // The popup only announces these chests. They are opened from the inbox, not on the way out of
    // the popup.
    EXPECT_EQ(TextOf("ChestWaits"), "In your inbox: Silver chest, Wooden chest");
}

TEST_F(Progression, AFullyWatchedVideoBoostsLevelRewardsOnce) {
    const auto ads = FakeVideos::Install();
    EarnStars(100);
    ShowLevelup();
    // A video that is broken off pays nothing and leaves the offer in place, so the same button
    // can be tapped again.
    ads->IsWatched = false;
    Tap("WatchAd");
    WaitUntilStill();
    EXPECT_TRUE(TextOf("WatchAd").starts_with("+100 coins")) << TextOf("WatchAd");
    EXPECT_FALSE(IsShown("BoostedRewards"));
    ads->IsWatched = true;
    Tap("WatchAd");
    // 1,000 coins at the start, 100 for the level and 100 for the video make 1,200. The video
    // doubles the coins only; the gems stay at 5.
    WaitUntil([&] { return IsShown("BoostedRewards") && Self().Coins == 1200; });
    EXPECT_TRUE(TextOf("BoostedRewards").starts_with("+200 | +5"));

    // Subscribed only after the taps on the video button, so the list must contain the one tap on
    // Collect and nothing else.
    std::vector<Text> clicks;
    const Connection clickConnection = Service<IDataEventService>()->Subscribe<ScreenInteractionEvent>(
        [&](auto& event) { clicks.push_back(event.ButtonName); });
    Tap("Collect");
    EXPECT_EQ(clicks, std::vector<Text>{"collect"});

    // The server pays for the video only once.
    Testing::HeardLog refusal;
    // The optional tells an answer without rewards, which is expected here, from no answer yet.
    std::optional<size_t> secondRewardCount;
    // Asks the service directly, past the popup, which offers the boost no more.
    levels->BoostRewards(2, [&](const auto& rewards) { secondRewardCount = rewards.size(); });
    WaitUntil([&] { return secondRewardCount.has_value(); });
    EXPECT_EQ(secondRewardCount, 0u);
}

TEST_F(Progression, AnOutdatedInventoryDoesNotRemoveNewCoins) {
    auto database = ServerDatabase();
    // The inventory is requested some frames before the coins are earned, so the answer may lack them.
    for (int frames = 0; frames < 8; ++frames) {
        // Depending on the number of frames, the server reads the coins before or after the UPDATE
        // below. Taken over blindly, the first answer would lose 10 coins, and the second could
        // count them twice.
        profile->RefreshInventory();
        for (int i = 0; i < frames; ++i) Frame();
        database.Run(
            "UPDATE possessions SET count = count + 10 WHERE user = ? AND key = 'Coins'", {Self().UserId});
        // This raises _inventoryChangeCount, by which ApplyFetched notices that a request is older
        // than the coins. It then drops that inventory and fetches another.
        profile->CreditInventory("Coins", 10);
        Wait(0.5);
        // Coins from earlier rounds remain: the round with 0 frames ends at 1,010 and the one with
        // 7 at 1,080.
        EXPECT_EQ(Self().Coins, 1010 + 10 * frames) << frames;
    }
}

TEST_F(Progression, DataStillRefreshesAfterTheClockIsSetBack) {
    // Whether the data about Tobias comes from before the clock was set back.
    auto hasOldData = [this] { return players->GetPlayer(Tobias)->CacheTime >= SimulatedTime::Beginning(); };
    WaitUntil(hasOldData);

    // The clock goes to one hour before the beginning of the test, so anything stored from now on
    // has a time below Beginning.
    ControlServer("clock=" + SimulatedTime::Beginning().AddHours(-1).Format("yyyy-MM-ddTHH:mm:ssZ"));
    // The client learns of the server's new time from an answer, so it needs a request before the
    // wait.
    profile->RefreshInventory();
    WaitUntil([] { return Now() < SimulatedTime::Beginning(); });

    ServerDatabase().Run(
        "UPDATE possessions SET count = 1010 WHERE user = ? AND key = 'Coins'", {Self().UserId});
    // By its time, this inventory is older than the one that the client holds. It counts
    // nevertheless, because ApplyInventory forces the update.
    profile->RefreshInventory();
    // The old data about Tobias now has a time in the future. It must not pass for fresh until the
    // clock has caught up with it.
    WaitUntil([&] { return !hasOldData(); });
    Wait(0.1);
    EXPECT_EQ(Self().Coins, 1010);
}

TEST_F(Progression, AFeatureUnlocksAtItsLevelWithOnePopup) {
    constexpr auto Score = FeatureLocks::LEXARO_SCORE;
    EXPECT_TRUE(levels->CheckFeatureLocked(Score));
    EXPECT_FALSE(levels->PostFeature(nullptr));

    const int level = levels->GetLevelToUnlock(Score);
    // Gives exactly the stars at which the level before the unlocking one begins, so the feature
    // stays locked and the progress bar in its popup must be empty.
    EarnStars(levels->GetMinMaxXP(level - 1).Min);
    ShowLevelup();
    WaitUntil([] { return Service<IPopupsService>()->IsPopupOpen(); });
    Service<IPopupsService>()->DestroyAllPopups();
    Service<IPopupsService>()->OpenPopup(LockedFeaturePopupContent::ConfigFor(Score));
    AwaitNode("Way");
    WaitUntilStill();
    EXPECT_EQ(TextOf("Way"), Concat(level - 1, " | ", level));
    EXPECT_EQ(AwaitNode("Way/Bar/Fill").Rect()->anchorMax->x, 0)
        << "The player has only just reached this level";
    Service<IPopupsService>()->DestroyAllPopups();

    // Reports each prize box as finished at once, so that chests of the levels below don't stand
    // between the level popup and the one about the feature.
    struct Boxes : IPrizeBoxService {
        void Show(const Text&, std::vector<Ref<HarbixRewardModel>>, Answer<HarbixResponse<>> done) override {
            done(HarbixDataState::SUCCESS);
        }
        void ShowDisclosure(const Ref<HarbixRewardModel>&) override {}
        void SetLeagueBanner(bool /*showBanner*/) override {}
    };
    CommonServiceFactory::Register<IPrizeBoxService, Boxes>();

    EarnStarsFor(Score);
    ShowLevelup();
    Tap("Collect");
    AwaitNode("Close");
    WaitUntilStill();
    EXPECT_FALSE(levels->CheckFeatureLocked(Score));
    EXPECT_EQ(Self().MetagameInventory->Get("Lock.LexaroScore")->UserStatus, MetagameObjectStatus::UNLOCKED);

    // Accepting the offer leads to the feature itself, whose dial shows that it has opened.
    Tap("Accept");
    AwaitNode("Dial/Open");
    WaitUntil([&] { return levelUpResult.has_value(); });
    // The score opens in a popup, so that a match below it goes on.
    EXPECT_NE(levelUpResult, LevelUpResult::SUCCESS_NAVIGATE);

    // Case doesn't matter in these keys: the first one means the same lock as Lock.LexaroScore
    // above.
    for (const char* key : {"lock.lexaroscore", "Lock.Arenas", "Lock.Duels"}) {
        EXPECT_TRUE(levels->TryQueueFeatureUnlock(key));
    }
    EXPECT_FALSE(levels->PostFeature(nullptr))
        << "Features that were unlocked together with another one get no popup later";
}

TEST_F(Progression, AVideoIsPaidEvenIfItsPopupHasClosed) {
    // The video runs until the test calls `end`.
    struct Ads : QuietAds {
        // ShowRewardedVideo only stores its answer here. The video thus counts as running for as
        // long as the test needs.
        Answer<bool> end;
        bool IsRewardedVideoEligible(const Placement&) override { return true; }
        bool IsRewardedVideoLoaded() const override { return true; }
        void ShowRewardedVideo(const Placement&, Answer<bool> done) override { end = std::move(done); }
    };
    auto ads = Make<Ads>();
    CommonServiceFactory::Register<IAdsService>(ads);

    EarnStars(100);
    ShowLevelup();
    Tap("WatchAd");
    // The level has been paid by the time its popup is shown, so a later increase must come from
    // the video.
    const int coins = Self().Coins;

    Service<IPopupsService>()->DestroyAllPopups();
    EXPECT_FALSE(levelUpResult)
        << "The caller gets its answer only when the popups below have been removed, too";
    WaitUntil([&] { return levelUpResult.has_value(); });
    // The video ends when the popup that started it is long gone. The payment must not depend on
    // that popup.
    ads->end(true);
    WaitUntil([&] { return Self().Coins > coins; });
}

TEST_F(Progression, ASilentServerDoesNotBlockTheLevelPopup) {
    FakeVideos::Install();
    EarnStars(100);
    ShowLevelup();
    AwaitNode("WatchAd");
    // From here on the server gives no answers, so the request for the boosted rewards stays open.
    const Connection hold = HoldRequests();
    Tap("WatchAd");
    // Instead of waiting forever, the client tells the player about it, and the level popup can
    // then be left as usual.
    AwaitPopup("MessagePopupContent");
    Tap("Accept");
    CollectPrizes();
    EXPECT_EQ(levelUpResult, LevelUpResult::SUCCESS_EXIT);

    // The request wasn't given up: once the server answers again, the 100 coins for the video
    // still arrive.
    const int coins = Self().Coins;
    ControlServer("hold=off");
    WaitUntil([&] { return Self().Coins == coins + 100; });
}

TEST_F(Progression, ALevelsChestOpensAndItsPrizesAreKept) {
    ReachLevel(9);  // up to level 8, chests wait in the inbox
    // The chest of the level reached now is opened right after Collect, so its prizes can be
    // followed from here.
    EarnStars(900);
    ShowLevelup();
    AwaitNode("Collect");
    // Read while the popup is open, when the coins of the level itself are already counted. What
    // is added afterwards comes from the chest.
    const int coins = Self().Coins;

    Tap("Collect");
    Tap("Skip");
    AwaitNode("Done");
    std::string summary = TextOf("Prizes");
    // Thousands separators would end the number too early for stoi: "+1,250 | Coins" must become
    // "+1250 | Coins" to give 1250, not 1.
    std::erase(summary, ',');
    // Finds the last plus sign before the word Coins, as other prizes may be listed earlier. The
    // added 1 steps over the sign.
    const size_t amount = summary.rfind('+', summary.find(" | Coins")) + 1;
    const int inChest = std::stoi(summary.substr(amount));
    Tap("Done");
    WaitUntil([&] { return levelUpResult.has_value(); });
    const auto purse = std::tuple(Self().Coins, Self().Gems);
    EXPECT_EQ(Self().Coins, coins + inChest) << summary;

    // The chest's prizes must come back after a restart, so they can't be a mere estimate on the
    // device.
    RestartClient();
    EXPECT_EQ(std::tuple(Self().Coins, Self().Gems), purse);
}

TEST_F(Progression, InClassicModeALevelIsPaidWithoutAPopup) {
    profile->ChangeDefaultGameMode(::Lexaro::GameMode::CLASSIC, false);
    const int coins = profile->GetInventory("Coins");

    EarnStars(120);
    // There is a level to claim, so the answer is true, although this mode shows no popup for it.
    EXPECT_TRUE(ShowLevelup());
    WaitUntil([&] { return levelUpResult.has_value(); });
    // The gift in the inbox is collected separately, so it may arrive later than the result of the
    // level.
    Wait(0.5);
    EXPECT_FALSE(IsShown("Collect"));
    // The level brings 100 coins. In this mode, the gift of 200 coins in the inbox is collected by itself.
    EXPECT_EQ(profile->GetInventory("Coins"), coins + 100 + 200);
}

TEST_F(Progression, AModeThatTheServerRefusesIsNotKept) {
    // The 500 counts as a final refusal, in contrast to the 503 in the next tests, after which the
    // change is sent again.
    Disturb("me/defaultgamemode", "500");

    const auto before = Self().DefaultGameMode;
    // Becomes true only for a failed answer, so a success would let the wait below run out.
    bool isAnswered = false;
    profile->ChangeDefaultGameMode(
        ::Lexaro::GameMode::CLASSIC, false, [&](const auto& answer) { isAnswered = !answer.IsSuccess(); });
    // The edit shows at once, before the server has said anything. The refusal then brings the old
    // mode back.
    EXPECT_EQ(Self().DefaultGameMode, ::Lexaro::GameMode::CLASSIC);
    WaitUntil([&] { return isAnswered; });
    EXPECT_EQ(Self().DefaultGameMode, before);
}

TEST_F(Progression, TheServerKeepsTheLaterOfTwoSettingChanges) {
    Disturb("me/settings", "503");  // the first change is sent again later
    profile->ChangePlayerSettings({.EnableAudio = false, .EnableParticles = false});
    // Gives the first change time to go out and fail. If the second were sent without waiting for
    // its repetition, the repeated one would reach the server last and turn the sound off again.
    Wait(0.1);
    profile->ChangePlayerSettings({.EnableAudio = true, .EnableParticles = false});
    Wait(4);

    // Marks the saved profile as outdated, so that the restarted client shows what the server has
    // stored and not its own copy.
    profile->SetDirty(Self().UserId);
    RestartClient();
    EXPECT_TRUE(Self().SettingIsAudioEnabled);
    // EnableParticles in the request appears in the profile as SettingIsTileTrailEnabled.
    EXPECT_FALSE(Self().SettingIsTileTrailEnabled);
}

TEST_F(Progression, AnOlderProfileAnswerDoesNotUndoANewSetting) {
    // Three failures keep the change waiting while the profile is fetched, so the server's answer
    // still has the sound turned on.
    Disturb("me/settings", "503,503,503");

    profile->ChangePlayerSettings({.EnableAudio = false, .EnableParticles = false});
    profile->SetDirty(Self().UserId);
    std::optional<bool> isAudioEnabled;
    profile->GetProfile(
        Self().UserId, [&](const auto& answer) { isAudioEnabled = answer.Data->SettingIsAudioEnabled; });
    WaitUntil([&] { return isAudioEnabled.has_value(); });
    // Both must show the new setting: the profile given to the caller and the player's own. The
    // handler in Init ensures this by repeating the waiting edits on the received profile.
    EXPECT_FALSE(*isAudioEnabled || Self().SettingIsAudioEnabled);
}

TEST_F(Progression, AChangeLostInARestartDoesNotBlockTheNext) {
    // Posting the change delays it until the teardown is under way, so its request falls into the
    // restart and its answer is lost.
    const Connection restartConnection =
        DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
            MainThread::Post(
                [this] { profile->ChangePlayerSettings({.EnableAudio = false, .EnableParticles = false}); });
        });

    ControlServer("hold=on");
    Service<ITeardownService>()->Teardown("test", false);
    Wait(0.5);
    ControlServer("hold=off");
    WaitUntil([] { return IsShown("NewGame"); });

    // Changes are sent one after the other. If Init didn't clear the queue, this name would wait
    // forever behind the lost change.
    EXPECT_EQ(profile->SetDisplayName("Ann Berg"), LexaroUsernameResultCodes::OK);
    Wait(0.5);
    profile->SetDirty(Self().UserId);
    RestartClient();
    EXPECT_EQ(Self().DisplayName(), "Ann Berg");
}

TEST_F(Progression, CachedPlayersAreWrittenOnChangesAndExpire) {
    const auto file = Service<DiskBasedCache>()->FilePath({"ProfileModel.4711", 4});
    // A player as a list describes it, with no profile request involved.
    auto listed = Make<BasePlayer>();
    listed->UserId = 4711;
    // Whether the player's data is written to the disk when a list contains the player again.
    auto isWritten = [&] {
        // The file is removed first, so its presence afterwards proves that this very update has
        // written it. The flush is needed because writes are collected before they go to the disk.
        std::filesystem::remove(file);
        BasePlayerUpdatedEvent::Raise(listed, false);
        Service<LocalStorage>()->FlushToDisk();
        return std::filesystem::exists(file);
    };

    EXPECT_TRUE(isWritten());
    // New times alone, one hour later, aren't worth a write. A changed level is.
    listed->LastRefresh = listed->LastRefresh.AddHours(1);
    listed->LastSeen = listed->LastRefresh;
    EXPECT_FALSE(isWritten());
    listed->Level = 7;
    EXPECT_TRUE(isWritten());
    // Counted from the write for level 7, the first round is 13 hours later and writes nothing.
    // The second is 26 hours later, more than a day, and writes although only the time has
    // changed.
    for (const bool isNextDay : {false, true}) {
        listed->LastRefresh = listed->LastRefresh.AddHours(13);
        EXPECT_EQ(isWritten(), isNextDay);
    }

    // The age of a saved profile is judged by the file's time, so backdating it by ten weeks makes
    // DeleteOldProfiles remove it at the next start.
    std::filesystem::last_write_time(
        file, std::filesystem::file_time_type::clock::now() - std::chrono::weeks(10));
    RestartClient();
    Service<LocalStorage>()->FlushToDisk();
    EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_F(Progression, RandomPlayersExcludeSelfAndBadCodesFindNobody) {
    // A set drops repeated ids, so a size of 3 also proves that the three players differ.
    std::set<int> pickedIds;
    players->RandomPlayer(3, PlayerSearchRule::DEFAULT, [&](const auto& found) {
        for (auto& player : found) pickedIds.insert(player->UserId);
    });
    // Stays empty until the answer arrives. An unknown code is answered with a null player, which
    // gives false.
    std::optional<bool> isKnown;
    players->GetBySecret("nobody", [&](const auto& player, const auto&) { isKnown = player != nullptr; });
    WaitUntil([&] { return isKnown && !pickedIds.empty(); });

    EXPECT_EQ(pickedIds.size(), 3u);
    EXPECT_FALSE(pickedIds.contains(Self().UserId));
    EXPECT_FALSE(*isKnown);
}

TEST_F(Progression, ManifestsLoadByRootAndLocksCannotBeForced) {
    Service<IMetagameObjectService> metagame;
    Ref<ManifestResponse> manifest;
    std::optional<bool> completed;
    metagame->ManifestByRoot({2}, [&](const Ref<ManifestResponse>& answer) { manifest = answer; });
    // A lock opens by its rules, so the request to complete it directly must be refused.
    metagame->Complete("Lock.LexaroScore", [&](bool success) { completed = success; });
    WaitUntil([&] { return manifest && completed; });

    // An assertion that ends the test, since the next line reads the first object.
    ASSERT_EQ(manifest->Objects.size(), 1u);
    EXPECT_EQ(manifest->Objects[0]->Key, "Lock.QuestToasts");
    EXPECT_FALSE(*completed);
}

TEST_F(Progression, WhatTheServerNoLongerHasDisappears) {
    Service<DiskBasedCache> cache;
    auto saved = cache->Get<Ref<ManifestResponse>>(RootManifestKey());
    const auto phrase = std::ranges::find(saved->Objects, MetagameObjectType::QuickPhrase,
        [](auto& object) { return object->MetagameObjectType; });
    // Copies the object itself, not just the reference to it. Otherwise the new key would also
    // rename the real phrase.
    auto removed = Make<MetagameObjectDto>(**phrase);
    removed->Key = "QuickPhrase.999";
    saved->Objects.push_back(removed);
    cache->Set(RootManifestKey(), saved);
    // The client now starts from a saved manifest with a phrase that the server doesn't know, and
    // has to drop it after comparing the two.
    RestartClient();

    EXPECT_TRUE(Self().MetagameInventory->Get((*phrase)->Key));
    EXPECT_FALSE(Self().MetagameInventory->Get("QuickPhrase.999"));
    // The saved manifest must have been corrected as well, or the phrase would be back at the next
    // start.
    saved = cache->Get<Ref<ManifestResponse>>(RootManifestKey());
    EXPECT_EQ(
        std::ranges::count(saved->Objects, "QuickPhrase.999", [](auto& object) { return object->Key; }), 0);
}

TEST_F(Progression, OnlyRealPicturesCanBeUploaded) {
    // Turns the callback into a plain result: 0 for success, otherwise the error code.
    auto upload = [&](Bytes bytes) {
        std::optional<int> error;
        profile->UploadPicture(std::move(bytes),
            [&](const HarbixResponse<>& response) { error = response.IsSuccess() ? 0 : response.ErrorCode; });
        WaitUntil([&] { return error.has_value(); });
        return *error;
    };

    // A hundred bytes that form no picture are turned down with a validation error.
    EXPECT_EQ(upload(Bytes(100)), Errors::General::ParameterValidationFailed.ErrorCode);
    // The pictures lie beside the test program, so the path is taken from the program and not from
    // the working directory.
    const auto pictures = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/pictures";
    const auto anyPicture = *std::filesystem::directory_iterator(pictures);
    EXPECT_EQ(upload(*ReadFile(anyPicture)), 0);
    WaitUntil([&] { return AwaitNode("Header/Avatar/Face/Picture").Get<RawImage>()->enabled == true; });

    profile->DeletePicture();
    profile->EquipVanity("Tile.Space.Moon");  // the player doesn't own this tile
    Wait(0.2);
    // The server decides here: it has deleted the picture and refused the tile, and its profile
    // replaces whatever the device has saved.
    profile->SetDirty(Self().UserId);
    RestartClient();
    EXPECT_TRUE(Self().PictureUrl.Empty() && Self().EquippedItems.empty());
}

TEST_F(Progression, ALevelIsPaidEvenIfTheAnswerIsLost) {
    EarnStars(100);
    // The server completes the level and pays, but the client can't read the answer.
    Disturb("achievement/complete", "garbage");

    EXPECT_TRUE(ShowLevelup());
    // The 100 coins for level 2 arrive with a later inventory instead. Without the answer the
    // client can't list any rewards, so the result is NOLEVEL.
    WaitUntil([&] { return Self().Coins == 1100 && levels->CheckLevelup(); });
    EXPECT_EQ(levelUpResult, LevelUpResult::NOLEVEL);
    // Asking again must neither show the level nor pay for it a second time.
    EXPECT_FALSE(ShowLevelup());
}

TEST_F(Progression, ProfileEditsApplyAtOnceAndReachTheServer) {
    using enum LexaroUsernameResultCodes;
    // Spaces at the ends don't count: "  Ann " is too short with 3 letters, while the 5 of "Sofia"
    // below are enough. The second name has 21 characters, one of them more than allowed or worse,
    // and the third contains markup.
    for (auto [name, verdict] : {std::pair{"  Ann ", ERROR_TOOSHORT},
             {"Twenty-one characters", ERROR_TOOLONG}, {"Ann <b>", ERROR_UNKNOWN}, {"Ann Berg ", OK}}) {
        EXPECT_EQ(profile->SetDisplayName(name), verdict) << name;
    }

    std::optional<bool> isFree;
    // A computer player has this name.
    EXPECT_EQ(profile->SetDisplayName("Sofia", [&](bool answer) { isFree = answer; }), OK);
    // The checks on the device find nothing wrong, so the name shows at once. Only the server
    // knows that it is taken.
    EXPECT_EQ(Self().DisplayName(), "Sofia");
    WaitUntil([&] { return isFree.has_value(); });
    EXPECT_FALSE(*isFree);

    profile->SetPrimaryLanguage(GameLocale::German);
    // The refused name has given way to the last accepted one, stored without the space that was
    // typed after it.
    EXPECT_EQ(Self().DisplayName(), "Ann Berg");
    // The new primary language joins the list behind the existing one and doesn't replace it.
    EXPECT_EQ(Self().GameLanguages, (std::vector{GameLocale::English_US, GameLocale::German}));

    profile->SetDirty(Self().UserId);
    // This is saved on this device only. It must not make the outdated copy of the profile count as current.
    profile->SetMopubGdprStatus(AdsMopubGdprStatus::Accepted);
    RestartClient();

    // The server has never heard of this consent, so its absence proves that the profile was
    // loaded anew and not read from the outdated copy.
    EXPECT_FALSE(Self().HasAcceptedMopub());
    EXPECT_EQ(Self().DisplayName(), "Ann Berg");
    EXPECT_EQ(Self().PrimaryLanguage, GameLocale::German);
}

TEST_F(Progression, PlayersAreLoadedEvenAfterAFailedRequest) {
    // The first list of players can't be read, so the client has to ask for them again.
    Disturb("player/list", "garbage");
    std::vector<Text> loadedNames;
    auto recordName = [&](const Ref<LexaroPlayerModel>& player) {
        loadedNames.push_back(player->DisplayName());
    };
    auto tobias = players->GetPlayer(Tobias, recordName);
    // Besides a second real player, these are an id that nobody has, a negative one and the
    // tutorial's opponent.
    for (int userId : {Amina, 999, -5, 2}) players->GetPlayer(userId, recordName);
    // GetPlayer returns a model at once, with a placeholder name until the data arrives.
    EXPECT_EQ(tobias->DisplayName(), "Lexaror");

    WaitUntil([&] { return loadedNames.size() == 5; });
    // The ids -5 and 2 need no request and therefore come first, as Searching and Dovo. Tobias and
    // Amina follow from the server, and the unknown 999 keeps the placeholder name.
    EXPECT_EQ(loadedNames, (std::vector<Text>{"Searching", "Dovo", "Tobias", "Amina", "Lexaror"}));
    // The same object has been filled in, so whoever received it early sees the data, too.
    EXPECT_EQ(players->GetPlayer(Tobias), tobias);
    EXPECT_EQ(tobias->Level, 3);
    EXPECT_EQ(players->GetPlayer(Self().UserId), profile->Self());

    // What lists have told of a player is still known after a restart, but it isn't a whole profile.
    RestartClient();
    EXPECT_EQ(players->GetPlayer(Tobias)->DisplayName(), "Tobias");
    std::optional<HarbixDataState> state;
    profile->GetProfile(Tobias, [&](const auto& answer) { state = answer.State; });
    WaitUntil([&] { return state.has_value(); });
    // SUCCESS and not SUCCESS_CACHE: the profile came from the server, although the name was
    // already known on the device.
    EXPECT_EQ(state, HarbixDataState::SUCCESS);
}

TEST_F(Progression, AvatarsShowAPictureOrAnInitial) {
    const int practice = Service<IBotService>()->GetSingleBotByIdentity(BotIdentity::PRACTICE, true)->UserId;
    // Five avatars of different sizes on a canvas of their own. Only Own and Other have their
    // level switched on, which is why the other texts below contain no number.
    Node& row = Template::Parse(
        R"({"name": "Faces", "Canvas": {"sortingLayer": "Lasting"}, "Image": {"color": "pine"}, "children": [
        {"name": "Own", "template": "ui/common/Avatar", "rect": {"x": -170, "y": 200, "width": 280, "height": 280}, "set": {"Level": {"active": true}}},
        {"name": "Bot", "template": "ui/common/Avatar", "rect": {"x": 170, "y": 200, "width": 280, "height": 280}},
        {"name": "Other", "template": "ui/common/Avatar", "rect": {"x": -200, "y": -60, "width": 96, "height": 96}, "set": {"Level": {"active": true}}},
        {"name": "Nobody", "template": "ui/common/Avatar", "rect": {"y": -60, "width": 96, "height": 96}},
        {"name": "Stranger", "template": "ui/common/Avatar", "rect": {"x": 200, "y": -60, "width": 64, "height": 64}}]})")
                    ->Instantiate();

    auto show = [&](const char* name, Ref<LexaroPlayerModel> player) {
        row.Find(name)->Get<PlayerAvatar>()->Bind(player);
    };
    // The image is enabled only while there is a picture to show, so this also tells when loading
    // has finished.
    auto hasPicture = [&](const char* name) {
        return bool(row.Find(name)->FindDeep("Picture")->Get<RawImage>()->enabled);
    };
    show("Own", profile->Self());
    show("Bot", players->GetPlayer(practice));
    show("Other", players->GetPlayer(Henrik));
    show("Nobody", players->GetPlayer(-1));
    // This player is made by hand and has no picture, so the avatar must fall back to the initial.
    show("Stranger", Make<LexaroPlayerModel>(5, "émile"));
    WaitUntil([&] { return hasPicture("Bot") && hasPicture("Other"); });

    EXPECT_TRUE(players->GetPlayer(practice)->IsVisibleBot);
    // Without a picture, the avatar shows the initial and the level. With one, as for Other, only
    // the level remains.
    EXPECT_EQ(TextOf("Faces/Own"), "P | 1");
    EXPECT_EQ(TextOf("Faces/Other"), "12");
    EXPECT_EQ(TextOf("Faces/Nobody"), "");
    // The first letter takes two bytes in UTF-8, so both picking it and making it a capital must
    // work on characters, not bytes.
    EXPECT_EQ(TextOf("Faces/Stranger"), "É");

    // Binding another player to a used avatar must remove the old picture by the next frame, or a
    // player would appear with somebody else's face.
    show("Other", profile->Self());
    Frame();
    EXPECT_FALSE(hasPicture("Other"));
}

TEST_F(Progression, FriendsAreCachedUntilFavouritesChange) {
    const FriendsQuery favorites(FriendSortOrder::DEFAULT, 10, FriendFilters::FAVORITES, FriendTraits::NONE,
        ExpirationCacheType::LONG_EXPIRATION);
    std::vector<std::string> answers;
    // Records the state and the number of friends of each answer, so that the comparison below
    // shows where each one came from.
    auto requestFavorites = [&] {
        social->Get(favorites, [&](const auto& friends) {
            answers.push_back(Concat(EnumName(friends.State), " ", friends.Data.Items.size()));
        });
    };

    // Two equal requests before the first answer: both callers must get one, and neither counts as
    // coming from the cache.
    requestFavorites();
    requestFavorites();
    WaitUntil([&] { return answers.size() == 2; });
    // Answered from the cache, with the still empty list. Amina becomes a favourite only
    // afterwards, and that makes the cached list invalid.
    requestFavorites();
    players->FavoritePlayer(players->GetPlayer(Amina), true);
    WaitUntil([&] { return social->GetFavoritesCount() == 1; });
    requestFavorites();
    WaitUntil([&] { return answers.size() == 4; });
    // Marking the query forces another request, and clearing the cache while it is under way ends
    // it with an error. The answers are compared without a wait, so this must happen at once.
    social->SetDirty(favorites);
    requestFavorites();
    ClearSocialPlayerCacheEvent::Raise();
    EXPECT_EQ(answers,
        (std::vector<std::string>{"SUCCESS 0", "SUCCESS 0", "SUCCESS_CACHE 0", "SUCCESS 1", "ERROR 0"}));
    EXPECT_TRUE(players->GetPlayer(Amina)->IsFavorite());

    WaitUntil([&] { return !social->GetSuggestedOnlinePlayers().empty(); });
    // Each player is suggested once, and the practice opponent isn't among them.
    EXPECT_EQ(social->GetSuggestedOnlinePlayers().size(), 19u);
    EXPECT_EQ(social->GetSuggestedOnlinePlayers()[0]->User->UserId, Amina);
}

TEST_F(Progression, AFeatureTurnsOnWhenItsLockOpens) {
    // The lock opens at level 7 or higher. GetLevelToUnlock below has to read the 7 from this
    // rule.
    auto level = Make<PlayerRuleParams>();
    level->Operator = RuleOperators::MORE_EQUAL;
    level->Type = PlayerRuleType::LEVEL;
    level->Value = 7;

    auto lock = Make<MetagameObjectDto>();
    lock->Key = "Lock.DailyPuzzle";
    lock->MetagameObjectType = MetagameObjectType::Lock;
    lock->Active = true;
    lock->DateEnd = DateTime::Max();
    auto& rule = lock->EligibilityRules.emplace_back(Make<RuleDto>());
    rule->Key = RuleKeys::PLAYER;
    rule->Params = level;

    // Stands in for an inventory from the server that reports only this lock.
    auto setServerStatus = [&](MetagameObjectStatus status) {
        auto own = Make<UserMetagameObjectDto>();
        own->Key = lock->Key;
        own->Status = status;
        Service<IMetagameObjectService>()->LoadUserInventory(Self(), {own});
    };

    static const Setting<bool> isOn{"puzzle-of-this-test", true};
    FeatureEnabledHelper puzzle{{.IsOn = isOn, .Name = "puzzle", .Lock = FeatureLocks::DAILY_PUZZLE}};
    std::vector<bool> states;
    auto stateConnection =
        puzzle.EnabledStateChanged.Connect([&](bool enabled) { states.push_back(enabled); });
    // No lock for this feature is known yet, so the helper first reports it as on.
    puzzle.RefreshAndNotify();

    // The lock must be known before its status arrives, since the status from the server brings
    // only the key and no rules.
    Self().MetagameInventory->UpsertMetagameObjectDto(lock);
    setServerStatus(MetagameObjectStatus::LOCKED);
    EXPECT_TRUE(levels->CheckFeatureLocked({FeatureLocks::DUELS, FeatureLocks::DAILY_PUZZLE}));
    EXPECT_EQ(levels->GetLevelToUnlock(FeatureLocks::DAILY_PUZZLE), 7);
    setServerStatus(MetagameObjectStatus::UNLOCKED);
    // The end is set to the present moment, so the feature runs out although its lock is open.
    puzzle.SetExpireTime(Clock::Instance()->ServerTime());
    Wait(1.2);
    // On before there was a lock, off while it was locked, on when it was unlocked, off after its end.
    EXPECT_EQ(states, (std::vector{true, false, true, false}));
}

TEST_F(Progression, FeaturesUnlockedForAllOpenAtOnce) {
    // Collects the features whose lock has opened. Events about features that get locked are left
    // out.
    std::set<FeatureLocks> unlockedFeatures;
    auto lockConnection = DomainEvents::RegisterDomainEventHandler<FeatureLockDeltaEvent>([&](auto& change) {
        if (!change.IsLocked) unlockedFeatures.insert(change.Feature);
    });
    // The player is still at level 1 and earns no stars in this test, so only the changed setting
    // can open the lock.
    ASSERT_TRUE(levels->CheckFeatureLocked(FeatureLocks::ARENAS));

    ControlServer("setting=level-locks-hold:false");
    // Forces the client to fetch the settings now, as it would otherwise learn of the change only
    // later.
    Service<IConfigSettingsService>()->RefreshSettings(
        /*callback=*/nullptr, NetworkRequestPriority::High, /*forceRefresh=*/true);
    WaitUntil([&] { return unlockedFeatures.contains(FeatureLocks::ARENAS); });
}

TEST_F(Progression, RulesCanReadThePlayerFactsOfEachFeature) {
    Service<IRuleDataService> rules;
    // None would mean that no feature supplies the fact. A rule that asks for it could then not be
    // judged, so even a new player needs a value for each.
    for (const char* fact : {"LeagueTier", "LeagueTrophies", "HighestLeagueRank", "DailyPointChestAvailable",
             "UnclaimedTilesCount", "TilesCompleted", "FramesCollected", "InactiveCharms",
             "SuggestedMatchesCount", "DuelsCooldown", "InboxEntriesUnread", "InboxUnclaimedRewardsCount",
             "TournamentResultsReady", "LexaroTurnCount"}) {
        EXPECT_FALSE(rules->GetUserAttribute(0, fact).None()) << fact;
    }
    // The client has to ask the server for this.
    WaitUntil([&] { return rules->GetUserAttribute(0, "DailyPuzzleSolved") == Value(false); });
    // A made-up name gives None, which shows that the checks above can fail.
    EXPECT_TRUE(rules->GetUserAttribute(0, "ShoeSize").None());

    // No favourites is a known number, 0, and not a missing value. The count must then follow a
    // change without a restart.
    EXPECT_EQ(rules->GetUserAttribute(0, "FavoritesCount"), Value(0));
    players->FavoritePlayer(players->GetPlayer(Amina), true);
    WaitUntil([&] { return rules->GetUserAttribute(0, "FavoritesCount") == Value(1); });

    // The answer about yesterday's puzzle must not be kept for the new day, so the fact is unknown
    // again until the server has been asked.
    Skip(TimeSpan::FromDays(1));
    // The player may have solved the new day's puzzle on another device.
    WaitUntil([&] { return rules->GetUserAttribute(0, "DailyPuzzleSolved").None(); });
}
