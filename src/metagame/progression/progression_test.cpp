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
#include "sdk/config/api/config_settings_service.h"
#include "social/api/records/profile.h"
#include "social/api/social_player_service.h"

using namespace Lexaro;

namespace {

constexpr int Tobias = 11, Amina = 12, Henrik = 13;  // user ids of computer players

struct Progression : testing::Test, RunningGame {
    Service<ILexaroProfileService> profile;
    Service<ILexaroPlayerService> players;
    Service<ILevelUpService> levels;
    Service<ISocialPlayerService> social;

    Progression() {
        Start();
        Wait(0.2);
    }
    LexaroProfileModel& Self() { return *profile->Self(); }
    void Restart() {
        Wait(0.2);
        Quit();
        Start();
        Wait(0.2);
    }

    void Earn(int stars) { Give("Stars", stars); }

    // The next requests to this route get these faults, one each. The requests that are waiting are sent
    // first, because those in a batch get no faults.
    void Disturb(const char* route, const char* faults) {
        Service<NetworkService>()->Flush();
        Wait(0.2);
        TellServer(Concat("route=", route, "&faults=", faults));
    }

    // Asks for the prizes of new levels. The result is set when their popups have closed.
    std::optional<LevelUpResult> result;
    bool ShowLevelup() {
        result.reset();
        return levels->ShowLevelup([this](LevelUpResult shown) { result = shown; });
    }
};

}

TEST_F(Progression, LocalInventoryChangesHoldUntilTheServerAnswers) {
    EXPECT_EQ(Self().Coins, 1000);
    EXPECT_EQ(Self().Gems, 50);
    EXPECT_EQ(Self().Level, 1);
    EXPECT_TRUE(Self().HasFlag(LexaroPlayerFlags::SELF));

    DomainEvents::Raise(LocalInventoryEvent{.Credits{{"Stars", 150}}, .Debits{{"Coins", 300}}});
    EXPECT_FALSE(profile->DebitInventory("Gems", 51));
    EXPECT_EQ(Self().Coins, 700);
    EXPECT_EQ(Self().Gems, 50);
    EXPECT_EQ(Self().Level, 2);
    auto header = Service<IRewardService>()->RewardHeaderModel();
    EXPECT_EQ(header->Coins, 700);
    EXPECT_EQ(header->XpLabel, "25%");

    // The server doesn't know of these stars and coins. It grants no level, and its counts are taken over.
    EXPECT_TRUE(ShowLevelup());
    Until([&] { return Self().Level == 1; });
    EXPECT_EQ(result, LevelUpResult::NOLEVEL);
    EXPECT_EQ(header->Coins, 1000);
}

TEST_F(Progression, LevelsAreShownWithTheirRewardsAndPaidOnce) {
    int reached = 0;
    auto heard = DomainEvents::RegisterDomainEventHandler<LevelUpEvent>(
        [&](auto& event) { reached = event.CurrentLevel; });
    EXPECT_FALSE(ShowLevelup());

    Earn(320);
    EXPECT_TRUE(ShowLevelup());
    Await("Collect");
    Look("level-up");
    Until([] { return Reads("NewLevel/Ones/A") == "3"; });  // the digit rolls in
    EXPECT_EQ(reached, 3);  // the server has told of the new level
    EXPECT_EQ(Reads("LevelRewards"), "+225 | +10");
    EXPECT_EQ(Reads("Message"), "You have reached level 3");
    EXPECT_EQ(Reads("Opened"), "New: Adventures, Albums, Gauntlet, Coach");
    EXPECT_EQ(Self().Coins, 1225);
    EXPECT_EQ(Reads("Purse"), "6% | 3 | 1,000 | 50");

    Tap("Collect");
    Look("level-up-flying");
    Until([&] { return Reads("Purse") == "6% | 3 | 1,225 | 60"; });
    Tap("Close");  // closes the popup about a feature that this level unlocks
    Until([&] { return result.has_value(); });
    EXPECT_EQ(result, LevelUpResult::SUCCESS_EXIT);
    EXPECT_FALSE(ShowLevelup());

    Restart();
    EXPECT_EQ(Self().Coins, 1225);
    EXPECT_EQ(Self().Gems, 60);
    EXPECT_EQ(Self().Level, 3);
    Until([&] { return levels->CheckLevelup(); });
    EXPECT_FALSE(ShowLevelup());
}

TEST_F(Progression, ANewLevelListsItsFeaturesAndWaitingChests) {
    ReachLevel(3);
    Earn(levels->GetMinMaxXP(6).Min - profile->GetInventory("Stars"));

    ShowLevelup();
    Await("Collect");
    Look("level-up-waiting-chests");
    EXPECT_EQ(Reads("Opened"), "New: Arenas, Showdown, Duels, Exercises, Tile Masters");
    EXPECT_EQ(Reads("ChestWaits"), "In your inbox: Silver chest, Wooden chest");
}

TEST_F(Progression, AFullyWatchedVideoBoostsLevelRewardsOnce) {
    const auto ads = FakeVideos::Install();
    Earn(100);
    ShowLevelup();
    ads->IsWatched = false;
    Tap("WatchAd");
    Look("level-up-offer");
    EXPECT_TRUE(Reads("WatchAd").starts_with("+100 coins")) << Reads("WatchAd");
    EXPECT_FALSE(Sees("BoostedRewards"));
    ads->IsWatched = true;
    Tap("WatchAd");
    Until([&] { return Sees("BoostedRewards") && Self().Coins == 1200; });
    EXPECT_TRUE(Reads("BoostedRewards").starts_with("+200 | +5"));

    // The server pays for the video only once.
    Testing::HeardLog refusal;
    std::optional<size_t> again;
    levels->BoostRewards(2, [&](const auto& rewards) { again = rewards.size(); });
    Until([&] { return again.has_value(); });
    EXPECT_EQ(again, 0u);
}

TEST_F(Progression, AnOutdatedInventoryDoesNotRemoveNewCoins) {
    auto database = ServerDatabase();
    // The inventory is requested some frames before the coins are earned, so the answer may lack them.
    for (int frames = 0; frames < 8; ++frames) {
        profile->RefreshInventory();
        for (int i = 0; i < frames; ++i) Frame();
        database.Run(
            "UPDATE possessions SET count = count + 10 WHERE user = ? AND key = 'Coins'", {Self().UserId});
        profile->CreditInventory("Coins", 10);
        Wait(0.5);
        EXPECT_EQ(Self().Coins, 1010 + 10 * frames) << frames;
    }
}

TEST_F(Progression, DataStillRefreshesAfterTheClockIsSetBack) {
    // Whether the data about Tobias comes from before the clock was set back.
    auto hasOldData = [this] { return players->GetPlayer(Tobias)->CacheTime >= SimulatedTime::Beginning(); };
    Until(hasOldData);

    TellServer("clock=" + SimulatedTime::Beginning().AddHours(-1).Format("yyyy-MM-ddTHH:mm:ssZ"));
    profile->RefreshInventory();
    Until([] { return Now() < SimulatedTime::Beginning(); });

    ServerDatabase().Run(
        "UPDATE possessions SET count = 1010 WHERE user = ? AND key = 'Coins'", {Self().UserId});
    profile->RefreshInventory();
    Until([&] { return !hasOldData(); });
    EXPECT_EQ(Self().Coins, 1010);
}

TEST_F(Progression, AFeatureUnlocksAtItsLevelWithOnePopup) {
    constexpr auto Score = FeatureLocks::LEXARO_SCORE;
    EXPECT_TRUE(levels->CheckFeatureLocked(Score));
    EXPECT_FALSE(levels->PostFeature(nullptr));

    const int level = levels->GetLevelToUnlock(Score);
    Earn(levels->GetMinMaxXP(level - 1).Min);
    ShowLevelup();
    Until([] { return Service<IPopupsService>()->IsPopupOpen(); });
    Service<IPopupsService>()->DestroyAllPopups();
    Service<IPopupsService>()->OpenPopup(LockedFeaturePopupContent::ConfigFor(Score));
    Await("Way");
    Look("locked-feature");
    EXPECT_EQ(Reads("Way"), Concat(level - 1, " | ", level));
    EXPECT_EQ(Await("Way/Bar/Fill").Rect()->anchorMax->x, 0) << "The player has only just reached this level";
    Service<IPopupsService>()->DestroyAllPopups();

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
    Await("Close");
    Look("unlocked-feature");
    EXPECT_FALSE(levels->CheckFeatureLocked(Score));
    EXPECT_EQ(Self().MetagameInventory->Get("Lock.LexaroScore")->UserStatus, MetagameObjectStatus::UNLOCKED);

    Tap("Accept");
    Await("Dial/Open");
    Until([&] { return result.has_value(); });
    // The score opens in a popup, so that a match below it goes on.
    EXPECT_NE(result, LevelUpResult::SUCCESS_NAVIGATE);

    for (const char* key : {"lock.lexaroscore", "Lock.Arenas", "Lock.Duels"}) {
        EXPECT_TRUE(levels->TryQueueFeatureUnlock(key));
    }
    EXPECT_FALSE(levels->PostFeature(nullptr))
        << "Features that were unlocked together with another one get no popup later";
}

TEST_F(Progression, AVideoIsPaidEvenIfItsPopupHasClosed) {
    // The video runs until the test calls `end`.
    struct Ads : QuietAds {
        Answer<bool> end;
        bool IsRewardedVideoEligible(const Placement&) override { return true; }
        bool IsRewardedVideoLoaded() const override { return true; }
        void ShowRewardedVideo(const Placement&, Answer<bool> done) override { end = std::move(done); }
    };
    auto ads = Make<Ads>();
    CommonServiceFactory::Register<IAdsService>(ads);

    Earn(100);
    ShowLevelup();
    Tap("WatchAd");
    const int coins = Self().Coins;

    Service<IPopupsService>()->DestroyAllPopups();
    EXPECT_FALSE(result) << "The caller gets its answer only when the popups below have been removed, too";
    Until([&] { return result.has_value(); });
    ads->end(true);
    Until([&] { return Self().Coins > coins; });
}

TEST_F(Progression, ASilentServerDoesNotBlockTheLevelPopup) {
    FakeVideos::Install();
    Earn(100);
    ShowLevelup();
    Await("WatchAd");
    const Connection hold = HoldRequests();
    Tap("WatchAd");
    AwaitPopup("MessagePopupContent");
    Look("level-up-delayed");
    Tap("Accept");
    TakePrizes();
    EXPECT_EQ(result, LevelUpResult::SUCCESS_EXIT);

    const int coins = Self().Coins;
    TellServer("hold=off");
    Until([&] { return Self().Coins == coins + 100; });
}

TEST_F(Progression, ALevelsChestOpensAndItsPrizesAreKept) {
    ReachLevel(9);  // up to level 8, chests wait in the inbox
    Earn(900);
    ShowLevelup();
    Await("Collect");
    Look("level-up-chest");
    const int coins = Self().Coins;

    Tap("Collect");
    Tap("Skip");
    Await("Done");
    std::string summary = Reads("Prizes");
    std::erase(summary, ',');
    const size_t amount = summary.rfind('+', summary.find(" | Coins")) + 1;
    const int inChest = std::stoi(summary.substr(amount));
    Look("level-up-chest-opened");
    Tap("Done");
    Until([&] { return result.has_value(); });
    const auto purse = std::tuple(Self().Coins, Self().Gems);
    EXPECT_EQ(Self().Coins, coins + inChest) << summary;

    Restart();
    EXPECT_EQ(std::tuple(Self().Coins, Self().Gems), purse);
}

TEST_F(Progression, InClassicModeALevelIsPaidWithoutAPopup) {
    profile->ChangeDefaultGameMode(::Lexaro::GameMode::CLASSIC, false);
    const int coins = profile->GetInventory("Coins");

    Earn(120);
    EXPECT_TRUE(ShowLevelup());
    Until([&] { return result.has_value(); });
    Wait(0.5);
    EXPECT_FALSE(Sees("Collect"));
    // The level brings 100 coins. In this mode, the gift of 200 coins in the inbox is collected by itself.
    EXPECT_EQ(profile->GetInventory("Coins"), coins + 100 + 200);
}

TEST_F(Progression, AModeThatTheServerRefusesIsNotKept) {
    Disturb("me/defaultgamemode", "500");

    const auto before = Self().DefaultGameMode;
    bool isAnswered = false;
    profile->ChangeDefaultGameMode(
        ::Lexaro::GameMode::CLASSIC, false, [&](const auto& answer) { isAnswered = !answer.IsSuccess(); });
    EXPECT_EQ(Self().DefaultGameMode, ::Lexaro::GameMode::CLASSIC);
    Until([&] { return isAnswered; });
    EXPECT_EQ(Self().DefaultGameMode, before);
}

TEST_F(Progression, TheServerKeepsTheLaterOfTwoSettingChanges) {
    Disturb("me/settings", "503");  // the first change is sent again later
    profile->ChangePlayerSettings({.EnableAudio = false, .EnableParticles = false});
    Wait(0.1);
    profile->ChangePlayerSettings({.EnableAudio = true, .EnableParticles = false});
    Wait(4);

    profile->SetDirty(Self().UserId);
    Restart();
    EXPECT_TRUE(Self().SettingIsAudioEnabled);
    EXPECT_FALSE(Self().SettingIsTileTrailEnabled);
}

TEST_F(Progression, AnOlderProfileAnswerDoesNotUndoANewSetting) {
    Disturb("me/settings", "503,503,503");

    profile->ChangePlayerSettings({.EnableAudio = false, .EnableParticles = false});
    profile->SetDirty(Self().UserId);
    std::optional<bool> answered;
    profile->GetProfile(
        Self().UserId, [&](const auto& answer) { answered = answer.Data->SettingIsAudioEnabled; });
    Until([&] { return answered.has_value(); });
    EXPECT_FALSE(*answered || Self().SettingIsAudioEnabled);
}

TEST_F(Progression, AChangeLostInARestartDoesNotBlockTheNext) {
    const Connection restarting = DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        MainThread::Post(
            [this] { profile->ChangePlayerSettings({.EnableAudio = false, .EnableParticles = false}); });
    });

    TellServer("hold=on");
    Service<ITeardownService>()->Teardown("test", false);
    Wait(0.5);
    TellServer("hold=off");
    Until([] { return Sees("NewGame"); });

    EXPECT_EQ(profile->SetDisplayName("Ann Berg"), LexaroUsernameResultCodes::OK);
    Wait(0.5);
    profile->SetDirty(Self().UserId);
    Restart();
    EXPECT_EQ(Self().DisplayName(), "Ann Berg");
}

TEST_F(Progression, CachedPlayersAreWrittenOnChangesAndExpire) {
    const auto file = Service<DiskBasedCache>()->FilePath({"ProfileModel.4711", 4});
    auto listed = Make<BasePlayer>();
    listed->UserId = 4711;
    // Whether the player's data is written to the disk when a list contains the player again.
    auto isWritten = [&] {
        std::filesystem::remove(file);
        BasePlayerUpdatedEvent::Raise(listed, false);
        Service<LocalStorage>()->Finish();
        return std::filesystem::exists(file);
    };

    EXPECT_TRUE(isWritten());
    listed->LastRefresh = listed->LastRefresh.AddHours(1);
    listed->LastSeen = listed->LastRefresh;
    EXPECT_FALSE(isWritten());
    listed->Level = 7;
    EXPECT_TRUE(isWritten());
    for (const bool isNextDay : {false, true}) {
        listed->LastRefresh = listed->LastRefresh.AddHours(13);
        EXPECT_EQ(isWritten(), isNextDay);
    }

    std::filesystem::last_write_time(
        file, std::filesystem::file_time_type::clock::now() - std::chrono::weeks(10));
    Restart();
    Service<LocalStorage>()->Finish();
    EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_F(Progression, RandomPlayersExcludeSelfAndBadCodesFindNobody) {
    std::set<int> picked;
    players->RandomPlayer(3, PlayerSearchRule::DEFAULT, [&](const auto& found) {
        for (auto& player : found) picked.insert(player->UserId);
    });
    std::optional<bool> known;
    players->GetBySecret("nobody", [&](const auto& player, const auto&) { known = player != nullptr; });
    Until([&] { return known && !picked.empty(); });

    EXPECT_EQ(picked.size(), 3u);
    EXPECT_FALSE(picked.contains(Self().UserId));
    EXPECT_FALSE(*known);
}

TEST_F(Progression, ManifestsLoadByRootAndLocksCannotBeForced) {
    Service<IMetagameObjectService> metagame;
    Ref<ManifestResponse> manifest;
    std::optional<bool> completed;
    metagame->ManifestByRoot({2}, [&](const Ref<ManifestResponse>& answer) { manifest = answer; });
    metagame->Complete("Lock.LexaroScore", [&](bool success) { completed = success; });
    Until([&] { return manifest && completed; });

    ASSERT_EQ(manifest->Objects.size(), 1u);
    EXPECT_EQ(manifest->Objects[0]->Key, "Lock.QuestToasts");
    EXPECT_FALSE(*completed);
}

TEST_F(Progression, OnlyRealPicturesCanBeUploaded) {
    auto upload = [&](Bytes bytes) {
        std::optional<int> error;
        profile->UploadPicture(std::move(bytes),
            [&](const HarbixResponse<>& response) { error = response.IsSuccess() ? 0 : response.ErrorCode; });
        Until([&] { return error.has_value(); });
        return *error;
    };

    EXPECT_EQ(upload(Bytes(100)), Errors::General::ParameterValidationFailed.ErrorCode);
    const auto pictures = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/pictures";
    const auto anyPicture = *std::filesystem::directory_iterator(pictures);
    EXPECT_EQ(upload(*ReadFile(anyPicture)), 0);
    Until([&] { return Await("Header/Avatar/Face/Picture").Get<RawImage>()->enabled == true; });

    profile->DeletePicture();
    profile->EquipVanity("Tile.Space.Moon");  // the player doesn't own this tile
    Wait(0.2);
    profile->SetDirty(Self().UserId);
    Restart();
    EXPECT_TRUE(Self().PictureUrl.Empty() && Self().EquippedItems.empty());
}

TEST_F(Progression, ALevelIsPaidEvenIfTheAnswerIsLost) {
    Earn(100);
    Disturb("achievement/complete", "garbage");

    EXPECT_TRUE(ShowLevelup());
    Until([&] { return Self().Coins == 1100 && levels->CheckLevelup(); });
    EXPECT_EQ(result, LevelUpResult::NOLEVEL);
    EXPECT_FALSE(ShowLevelup());
}

TEST_F(Progression, ProfileEditsApplyAtOnceAndReachTheServer) {
    using enum LexaroUsernameResultCodes;
    for (auto [name, verdict] : {std::pair{"  Ann ", ERROR_TOOSHORT},
             {"Twenty-one characters", ERROR_TOOLONG}, {"Ann <b>", ERROR_UNKNOWN}, {"Ann Berg ", OK}}) {
        EXPECT_EQ(profile->SetDisplayName(name), verdict) << name;
    }

    std::optional<bool> isFree;
    // A computer player has this name.
    EXPECT_EQ(profile->SetDisplayName("Sofia", [&](bool answer) { isFree = answer; }), OK);
    EXPECT_EQ(Self().DisplayName(), "Sofia");
    Until([&] { return isFree.has_value(); });
    EXPECT_FALSE(*isFree);

    profile->SetPrimaryLanguage(GameLocale::German);
    EXPECT_EQ(Self().DisplayName(), "Ann Berg");
    EXPECT_EQ(Self().GameLanguages, (std::vector{GameLocale::English_US, GameLocale::German}));

    profile->SetDirty(Self().UserId);
    // This is saved on this device only. It must not make the outdated copy of the profile count as current.
    profile->SetMopubGdprStatus(AdsMopubGdprStatus::Accepted);
    Restart();

    EXPECT_FALSE(Self().HasAcceptedMopub());
    EXPECT_EQ(Self().DisplayName(), "Ann Berg");
    EXPECT_EQ(Self().PrimaryLanguage, GameLocale::German);
}

TEST_F(Progression, PlayersAreLoadedEvenAfterAFailedRequest) {
    Disturb("player/list", "garbage");
    std::vector<Text> heard;
    auto hear = [&](const Ref<LexaroPlayerModel>& player) { heard.push_back(player->DisplayName()); };
    auto tobias = players->GetPlayer(Tobias, hear);
    for (int userId : {Amina, 999, -5, 2}) players->GetPlayer(userId, hear);
    EXPECT_EQ(tobias->DisplayName(), "Lexaror");

    Until([&] { return heard.size() == 5; });
    EXPECT_EQ(heard, (std::vector<Text>{"Searching", "Dovo", "Tobias", "Amina", "Lexaror"}));
    EXPECT_EQ(players->GetPlayer(Tobias), tobias);
    EXPECT_EQ(tobias->Level, 3);
    EXPECT_EQ(players->GetPlayer(Self().UserId), profile->Self());

    // What lists have told of a player is still known after a restart, but it isn't a whole profile.
    Restart();
    EXPECT_EQ(players->GetPlayer(Tobias)->DisplayName(), "Tobias");
    std::optional<HarbixDataState> state;
    profile->GetProfile(Tobias, [&](const auto& answer) { state = answer.State; });
    Until([&] { return state.has_value(); });
    EXPECT_EQ(state, HarbixDataState::SUCCESS);
}

TEST_F(Progression, AvatarsShowAPictureOrAnInitial) {
    const int practice = Service<IBotService>()->GetSingleBotByIdentity(BotIdentity::PRACTICE, true)->UserId;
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
    auto hasPicture = [&](const char* name) {
        return bool(row.Find(name)->FindDeep("Picture")->Get<RawImage>()->enabled);
    };
    show("Own", profile->Self());
    show("Bot", players->GetPlayer(practice));
    show("Other", players->GetPlayer(Henrik));
    show("Nobody", players->GetPlayer(-1));
    show("Stranger", Make<LexaroPlayerModel>(5, "émile"));
    Until([&] { return hasPicture("Bot") && hasPicture("Other"); });

    Shot("avatars");
    EXPECT_TRUE(players->GetPlayer(practice)->IsVisibleBot);
    EXPECT_EQ(Reads("Faces/Own"), "P | 1");
    EXPECT_EQ(Reads("Faces/Other"), "12");
    EXPECT_EQ(Reads("Faces/Nobody"), "");
    EXPECT_EQ(Reads("Faces/Stranger"), "É");

    show("Other", profile->Self());
    Frame();
    EXPECT_FALSE(hasPicture("Other"));
}

TEST_F(Progression, FriendsAreCachedUntilFavouritesChange) {
    const FriendsQuery favorites(FriendSortOrder::DEFAULT, 10, FriendFilters::FAVORITES, FriendTraits::NONE,
        ExpirationCacheType::LONG_EXPIRATION);
    std::vector<std::string> heard;
    auto ask = [&] {
        social->Get(favorites, [&](const auto& friends) {
            heard.push_back(Concat(EnumName(friends.State), " ", friends.Data.Items.size()));
        });
    };

    ask();
    ask();
    Until([&] { return heard.size() == 2; });
    ask();
    players->FavoritePlayer(players->GetPlayer(Amina), true);
    Until([&] { return social->GetFavoritesCount() == 1; });
    ask();
    Until([&] { return heard.size() == 4; });
    social->SetDirty(favorites);
    ask();
    ClearSocialPlayerCacheEvent::Raise();
    EXPECT_EQ(heard,
        (std::vector<std::string>{"SUCCESS 0", "SUCCESS 0", "SUCCESS_CACHE 0", "SUCCESS 1", "ERROR 0"}));
    EXPECT_TRUE(players->GetPlayer(Amina)->IsFavorite());

    Until([&] { return !social->GetSuggestedOnlinePlayers().empty(); });
    // Each player is suggested once, and the practice opponent isn't among them.
    EXPECT_EQ(social->GetSuggestedOnlinePlayers().size(), 19u);
    EXPECT_EQ(social->GetSuggestedOnlinePlayers()[0]->User->UserId, Amina);
}

TEST_F(Progression, AFeatureTurnsOnWhenItsLockOpens) {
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

    auto serverSays = [&](MetagameObjectStatus status) {
        auto own = Make<UserMetagameObjectDto>();
        own->Key = lock->Key;
        own->Status = status;
        Service<IMetagameObjectService>()->LoadUserInventory(Self(), {own});
    };

    static const Setting<bool> isOn{"puzzle-of-this-test", true};
    FeatureEnabledHelper puzzle{{.IsOn = isOn, .Name = "puzzle", .Lock = FeatureLocks::DAILY_PUZZLE}};
    std::vector<bool> told;
    auto listening = puzzle.EnabledStateChanged.Connect([&](bool enabled) { told.push_back(enabled); });
    puzzle.RefreshAndNotify();

    Self().MetagameInventory->UpsertMetagameObjectDto(lock);
    serverSays(MetagameObjectStatus::LOCKED);
    EXPECT_TRUE(levels->CheckFeatureLocked({FeatureLocks::DUELS, FeatureLocks::DAILY_PUZZLE}));
    EXPECT_EQ(levels->GetLevelToUnlock(FeatureLocks::DAILY_PUZZLE), 7);
    serverSays(MetagameObjectStatus::UNLOCKED);
    puzzle.SetExpireTime(Clock::Instance()->ServerTime());
    Wait(1.2);
    // On before there was a lock, off while it was locked, on when it was unlocked, off after its end.
    EXPECT_EQ(told, (std::vector{true, false, true, false}));
}

TEST_F(Progression, FeaturesUnlockedForAllOpenAtOnce) {
    std::set<FeatureLocks> opened;
    auto listening = DomainEvents::RegisterDomainEventHandler<FeatureLockDeltaEvent>([&](auto& change) {
        if (!change.IsLocked) opened.insert(change.Feature);
    });
    ASSERT_TRUE(levels->CheckFeatureLocked(FeatureLocks::ARENAS));

    TellServer("setting=level-locks-hold:false");
    Service<IConfigSettingsService>()->RefreshSettings(
        /*callback=*/nullptr, NetworkRequestPriority::High, /*forceRefresh=*/true);
    Until([&] { return opened.contains(FeatureLocks::ARENAS); });
}

TEST_F(Progression, RulesCanReadThePlayerFactsOfEachFeature) {
    Service<IRuleDataService> rules;
    for (const char* fact : {"LeagueTier", "LeagueTrophies", "HighestLeagueRank", "DailyPointChestAvailable",
             "UnclaimedTilesCount", "TilesCompleted", "FramesCollected", "InactiveCharms",
             "SuggestedMatchesCount", "DuelsCooldown", "InboxEntriesUnread", "InboxUnclaimedRewardsCount",
             "TournamentResultsReady", "LexaroTurnCount"}) {
        EXPECT_FALSE(rules->GetUserAttribute(0, fact).None()) << fact;
    }
    // The client has to ask the server for this.
    Until([&] { return rules->GetUserAttribute(0, "DailyPuzzleSolved") == Value(false); });
    EXPECT_TRUE(rules->GetUserAttribute(0, "ShoeSize").None());

    EXPECT_EQ(rules->GetUserAttribute(0, "FavoritesCount"), Value(0));
    players->FavoritePlayer(players->GetPlayer(Amina), true);
    Until([&] { return rules->GetUserAttribute(0, "FavoritesCount") == Value(1); });

    Skip(TimeSpan::FromDays(1));
    // The player may have solved the new day's puzzle on another device.
    Until([&] { return rules->GetUserAttribute(0, "DailyPuzzleSolved").None(); });
}
