/*
 * Tests the server's rules from both ends: when a rule is active, when its popup, toast or
 * notification appears, what taps and purchases count, and what the server sends and stores. Tests
 * with the LiveOps fixtures run the game itself; PushRule raises the event of an arriving rule,
 * and CheckTrigger then asks for its popup. The LiveOpsServer tests use a TestServer and a Client
 * without a game. Within a test the steps build on each other, since the clock, the counts and
 * open popups carry over from one to the next.
 */
#include <gtest/gtest.h>

#include "app/lobby/tooltips/visible_rects.h"
#include "app/popups/api/app_state_popups.h"
#include "app/startup/testing.h"
#include "base/json.h"
#include "education/api/ftue_service.h"
#include "education/tutorial/ftue_service.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/node.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/testing.h"
#include "match/hud/api/hint_service.h"
#include "match/hud/api/testing.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/inventory.h"
#include "metagame/liveops/dynamic_actions.h"
#include "metagame/liveops/dynamic_config_service.h"
#include "metagame/liveops/feature_stats_repository.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/triggers/api/records/rules.h"
#include "sdk/analytics/api/event_data_service.h"
#include "server/core/testing.h"

using namespace Lexaro;
using enum DynamicContentRuleState;

namespace {

// Ids of rules in content/server/features.
constexpr int LevelGift = 100, ChestOffer = 111, GroupGamesOffer = 115, CardPacksOffer = 147;

// A clock that stands still until a test moves it. The dates in the cases below are chosen around
// its start, 12:00 on January 30, and Noon().now gives that start again.
struct Noon : Clock {
    DateTime now{2024, 1, 30, 12};
    DateTime ServerTime() override { return now; }
};

// Reads the single member that the test of overridden settings changes.
struct CardOrder : DynamicConfigModel {
    int ARENAS = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
RECORD(CardOrder, ARENAS = 1);
const ComponentKind<CardOrder> cardOrderKind{DynamicComponentType::EVENTCARD_CONFIG};

struct LiveOps : testing::Test, RunningGame {
    Service<ITriggerService> triggers;
    Service<IDynamicContentRuleService> rules;
    Service<IPopupsService> popups;

    // Behaves as if the server had just sent a rule with one component.
    static void PushRule(const std::string& members, const char* type, const char* data) {
        PushDynamicContentDomainEvent pushed;
        // `members` is pasted between two commas, so it needs at least one member and no comma at
        // its end.
        pushed.DynamicDTO = FromJson<LocalTriggerDTO>(
            Concat("{'ContentType': 'DATA', ", members, ", 'ServerComponents': [{'Type': '", type, "'}]}"));
        // The data is JSON inside a string. Setting it after parsing saves escaping its quotes
        // within the outer text.
        pushed.DynamicDTO->ServerComponents[0]->Data = data;
        DomainEvents::Raise(pushed);
    }
    static constexpr const char* SomePopup = R"({"PopupConfig": "updateavailable"})";  // data for PushRule
    // Returns whether a rule accepts the trigger. `shown` is called when its popup opens.
    bool Check(const Text& trigger, Answer<bool> shown = nullptr) {
        return triggers->CheckTrigger(trigger, std::move(shown), /*allowDynamic=*/false);
    }
    // Goes to the store, and back to the home lobby. Toasts may appear there.
    void VisitStore() {
        for (auto view : {NavigationViews::LOBBY_STORE, NavigationViews::LOBBY_HOME}) {
            Service<INavigationService>()->Navigate(view);
            Wait(2);
        }
    }
};

}

TEST(DynamicContentRule, StateDependsOnDatesAndLimits) {
    auto clock = Make<Noon>();
    CommonServiceFactory::Register<IClock>(clock);
    // The dates are inclusive at both ends: a start at 13:00 is ACTIVE at 13:00, and an end at
    // 12:00 is still ACTIVE at 12:00. A rule with both session members is COMPLETE after one
    // impression and ACTIVE again an hour later, whereas SessionMinutes alone limits nothing.
    // EXPIRED, unlike COMPLETE, doesn't pass with time.
    const struct {
        const char* json;
        DynamicContentRuleState first, shown, later;  // at first, after one impression, an hour later
    } cases[] = {
        {"{}", ACTIVE, ACTIVE, ACTIVE},
        {"{'MaxImpressions': 1}", ACTIVE, EXPIRED, EXPIRED},
        {"{'MaxConversions': -1}", EXPIRED, EXPIRED, EXPIRED},
        {"{'MaxImpressionsPerSession': 5, 'SessionMinutes': 60}", ACTIVE, COMPLETE, ACTIVE},
        {"{'SessionMinutes': 60}", ACTIVE, ACTIVE, ACTIVE},
        {"{'StartDate': '2024-01-30T13:00:00Z'}", PENDING, PENDING, ACTIVE},
        {"{'EndDate': '2024-01-30T12:00:00Z'}", ACTIVE, ACTIVE, EXPIRED},
    };
    for (auto& [json, first, shown, later] : cases) {
        // The previous case has left the clock an hour ahead.
        clock->now = Noon().now;
        DynamicContentRule rule(FromJson<LocalTriggerDTO>(json));
        EXPECT_EQ(rule.UpdateRules(), first) << json;
        rule.Count(DynamicImpressionEvent());
        EXPECT_EQ(rule.UpdateRules(), shown) << json;
        clock->now = clock->now.AddHours(1);
        EXPECT_EQ(rule.UpdateRules(), later) << json;
    }

    DynamicContentRule rule(
        FromJson<LocalTriggerDTO>("{'MaxImpressionsPerSession': 5, 'SessionMinutes': 60}"));
    // The loop ends with the clock at 13:00 on January 30, so this impression lies a day in the
    // future once the clock is put back. The rule must not stay COMPLETE until the clock has
    // caught up.
    rule.Count(DynamicImpressionEvent());
    // The clock was ahead, and is put right.
    clock->now = clock->now.AddDays(-1);
    EXPECT_EQ(rule.UpdateRules(), ACTIVE);
}

TEST_F(LiveOps, ATipAtHomeLeadsToWaitingPrizesInTheInbox) {
    Start();
    ReachLevel(3);
    Quit();
    Skip(TimeSpan::FromDays(3));
    Start();

    AwaitNode("HintButton");
    WaitUntilStill();
    // Obstacle names what covers a node. An empty name means that the player can tap the button
    // although the tip is there.
    EXPECT_EQ(Hand::Obstacle("NewGame"), "");
    // A tap on the tip doesn't reach what lies behind it.
    Hand::Tap("BannerHint/HintBubble/Body/Card/Panel");
    // Leaves time for another page to open, in case the tap did go through. The button of the tip
    // couldn't be tapped then.
    Wait(0.5);
    Tap("HintButton");
    AwaitPopup("InboxPopupContent");
}

TEST_F(LiveOps, ACharmAmongGiftsIsReportedAtOnce) {
    Start();
    // Collects the keys of all credits that are announced. Coins are given as well, but must not
    // turn up here.
    std::vector<Text> reported;
    const auto connection = DomainEvents::RegisterDomainEventHandler<LocalInventoryEvent>([&](auto& change) {
        for (auto& line : change.Credits) reported.push_back(line.CommodityKey);
    });

    CreditInventoryDynamicActionDto gift;
    for (const char* commodity : {"Coins", "Charm.UnlimitedDuels.30m"}) {
        auto& line = *gift.Credits.emplace_back(Make<LineItemAdjustmentDto>());
        line.CommodityKey = commodity;
        line.Quantity = 1;
    }
    auto actions = Make<SerializedDynamicActionsDto>();
    // The gift travels as JSON text within an action, so this also covers the way from the text
    // back to the record.
    actions->Data.emplace_back(Make<SerializedDynamicActionResult>())->ActionData = ToJson(gift);
    // The check follows without any wait, so the charm has to be announced before HandleActions
    // returns.
    Service<DynamicActionService>()->HandleActions(actions);
    EXPECT_EQ(reported, std::vector<Text>{"Charm.UnlimitedDuels.30m"});
}

// The build checks the rules in content/server/features in this way.
TEST(ComponentData, MustBeWhatTheGameReads) {
    using enum DynamicComponentType;
    EXPECT_NO_THROW(ComponentKindBase::CheckData(DYNAMIC_TOAST, R"({"Title": "HELLO", "Theme": 5})"));
    // An unknown member is an error. If it were ignored, the toast would lose its title without
    // anyone noticing.
    EXPECT_THROW(ComponentKindBase::CheckData(DYNAMIC_TOAST, R"({"Titel": "HELLO"})"), FormatError);
    EXPECT_THROW(ComponentKindBase::CheckData(TOOLTIP_NOTIFICATION, "{}"), FormatError);
}

TEST_F(LiveOps, ComponentSettingsCanBeOverriddenAndReset) {
    Start();
    auto arenasPlace = [] {
        // Asks the service each time, since an override may replace the record. at(0) makes the
        // test fail if there is no such config.
        return Service<IDynamicConfigService>()->GetAll(cardOrderKind, true).at(0)->ARENAS;
    };
    // The value comes from the rules in use, so the test doesn't depend on a certain number there.
    const int before = arenasPlace();

    DomainEvents::Raise(DynamicConfigLPUpdate{R"({"ARENAS": 77})", DynamicComponentType::EVENTCARD_CONFIG});
    EXPECT_EQ(arenasPlace(), 77);
    // A reset needs no data. It has to bring back the value from before the override, not the 0 of
    // an empty record.
    DomainEvents::Raise(DynamicConfigLPUpdate{
        .Data = nullptr, .DCType = DynamicComponentType::EVENTCARD_CONFIG, .Reset = true});
    EXPECT_EQ(arenasPlace(), before);
}

TEST_F(LiveOps, ARulesPopupWaitsForAQuietMomentAndOpensOnce) {
    Start();
    Wait(1);
    PushRule(
        "'FeatureId': 9001, 'GameTriggers': ['ENTER_ATTIC'], 'MaxImpressions': 1", "GAME_POPUP", SomePopup);
    // The rule names the trigger in capitals, so this also shows that upper and lower case don't
    // matter.
    EXPECT_TRUE(Check("enter_attic"));
    // The player goes to another page before the popup opens.
    DomainEvents::Raise(NavigationEvent{});
    Wait(1);
    EXPECT_FALSE(popups->IsPopupOpen());

    // The trigger is accepted again, although the rule allows one impression. The popup that was
    // dropped above hasn't used it up.
    EXPECT_TRUE(Check("ENTER_ATTIC"));
    popups->OpenPopup(Make<QuitAppPopupContent::Config>());
    Wait(2);
    EXPECT_EQ(popups->PopupCount(), 1) << "The player has opened something else meanwhile";
    popups->DestroyAllPopups();
    Wait(2);
    // The popup that had to give way doesn't come later, when the screen is free again.
    EXPECT_FALSE(popups->IsPopupOpen());

    bool wasShown = false;
    EXPECT_TRUE(Check("ENTER_ATTIC", [&](bool shown) { wasShown = shown; }));
    // The popup isn't there yet after 0.3 seconds, but must come within the next second. This
    // pause is what gives the steps above time to get in its way.
    Wait(0.3);
    EXPECT_FALSE(popups->IsPopupOpen());
    WaitUntil([&] { return popups->IsPopupOpen(); }, 1);
    EXPECT_TRUE(wasShown);
    popups->DestroyAllPopups();
    EXPECT_FALSE(Check("ENTER_ATTIC")) << "The rule allows only one impression";
}

TEST_F(LiveOps, TheCallerLearnsThatAPopupHasOpenedAfterLoading) {
    Start();
    Wait(1);
    PushRule("'FeatureId': 9011, 'GameTriggers': ['ATTIC_NEWS'], 'MaxImpressions': 1",
        "LIVE_OPS_POPUP_CONFIG_R13", R"({"HeaderCopy": "LIVEOPS_GREETING"})");
    // Tells "no answer yet" from the answer false, which a plain bool couldn't do.
    std::optional<bool> isOpen;
    EXPECT_TRUE(Check("ATTIC_NEWS", [&](bool shown) { isOpen = shown; }));
    WaitUntil([&] { return isOpen.has_value(); }, 2);
    EXPECT_TRUE(*isOpen);
    WaitUntil([&] { return popups->IsPopupOpen(); }, 1);
}

TEST_F(LiveOps, ARuleWithoutATriggerOpensItsPopupAtOnce) {
    Start();
    Wait(1);
    // The rule has no GameTriggers, and nothing calls Check here. The arrival of the rule alone
    // has to open the popup.
    PushRule("'FeatureId': 9002", "GAME_POPUP", SomePopup);
    WaitUntil([&] { return popups->IsPopupOpen(); }, 1);
}

TEST_F(LiveOps, ARulesPopupHasPriorityOverHintsButNotOverTutorials) {
    // Accepts every trigger. When CheckTrigger returns false below, something else must have kept
    // the hint away.
    struct Hints : QuietHints {
        bool CheckHint(const Text&, bool) override { return true; }
    };
    // Starts a tutorial for LESSON alone. It runs until the test resets `running`, so the test
    // decides when it ends.
    struct Tutorials : FtueService {
        std::optional<FtueSequences> running;
        bool TryStartSequence(const Text& trigger) override {
            if (trigger != "LESSON") return false;
            running = FtueSequences::DAILY_CHEST;
            return true;
        }
        std::optional<FtueSequences> CurrentSequence() const override { return running; }
    };
    Start();
    Wait(1);
    auto tutorials = Make<Tutorials>();
    // Registered after Start(), so these replace the services of the running game.
    CommonServiceFactory::Register<IHintService, Hints>();
    CommonServiceFactory::Register<IFtueService>(tutorials);
    PushRule("'FeatureId': 9005, 'GameTriggers': ['LESSON', 'CELLAR']", "GAME_POPUP", SomePopup);
    // A tutorial begins, and no popup opens before its end.
    EXPECT_TRUE(triggers->CheckTrigger(Text("LESSON")));
    // The rule and the hints would both take CELLAR. The running tutorial holds back the two of
    // them.
    EXPECT_FALSE(triggers->CheckTrigger(Text("CELLAR")) || popups->IsPopupOpen());

    tutorials->running.reset();
    EXPECT_TRUE(triggers->CheckTrigger(Text("GARDEN"))) << "No rule has this trigger, so a hint is shown";
    // False although the rule takes this trigger: the hint is refused, and the popup opens a
    // moment later.
    EXPECT_FALSE(triggers->CheckTrigger(Text("CELLAR")));
    WaitUntil([&] { return popups->IsPopupOpen(); }, 1);
    EXPECT_FALSE(triggers->CheckTrigger(Text("GARDEN"))) << "The popup covers what the hint is about";
}

TEST_F(LiveOps, TheServerKeepsTheCountsOfClicks) {
    Start();
    Wait(1);
    // The gift is for players of a higher level.
    EXPECT_EQ(rules->GetById(LevelGift)->UpdateRules(), INVALID);
    PushRule("'FeatureId': 9001, 'GameTriggers': ['ENTER_ATTIC']", "GAME_POPUP", SomePopup);

    // Clicks on components with the same id are counted for each feature separately.
    for (int feature : {9001, LevelGift, LevelGift}) {
        // The three clicks share the ComponentId 2 and differ in the feature. The expected counts
        // are therefore 1 for 9001 and 2 for LevelGift, and a count by component alone would give
        // 3.
        DynamicClickEvent click;
        click.FeatureId = feature;
        click.ComponentId = 2;
        DomainEvents::Raise(click);
    }
    EXPECT_EQ(UserFeatureStatsRepository::Load(9001)->ActionCount.Get(2), 1);
    // The name ends in the id of the feature, here "dynamic_content_event.click.100".
    const Text clicks = Concat("dynamic_content_event.click.", LevelGift);
    EXPECT_EQ(Service<IEventDataService>()->GetEventSummary(clicks)->TotalOccurrences, 2);

    // When the device has lost its counts, it gets them from the server.
    Quit();
    Start();
    Wait(2);
    ClearUserFeatureStatsCacheEvent clear;
    clear.FeatureID = -1;
    clear.Actions = true;
    DomainEvents::Raise(clear);
    // Makes sure that the device has really lost its counts. Otherwise the 2 below could be the
    // old value and would prove nothing about the server.
    EXPECT_EQ(rules->GetById(LevelGift)->TotalActions(), 0);
    rules->Update();
    WaitUntil([&] { return rules->GetById(LevelGift)->TotalActions() == 2; }, 2);
    // PushRule made this rule on the device in the first run. The server doesn't know it, so it is
    // gone after the restart.
    EXPECT_FALSE(rules->GetById(9001));
}

// For tests that need a board. PushRule is static, so they can use it without the LiveOps fixture.
struct LiveOpsAtMatch : testing::Test, RunningMatch {};

TEST_F(LiveOpsAtMatch, APopupOpensIfItsRuleNamesTheBoard) {
    StartMatch();
    LiveOps::PushRule("'FeatureId': 9001, 'GameTriggers': ['ENTER_GAME_BOARD'], 'MaxImpressions': 1",
        "GAME_POPUP", R"({"PopupConfig": "updateavailable"})");
    EXPECT_TRUE(Service<ITriggerService>()->CheckTrigger(
        Text("ENTER_GAME_BOARD"), /*callback=*/nullptr, /*allowDynamic=*/false));
    WaitUntil([] { return Service<IPopupsService>()->IsPopupOpen(); }, 3);
}

TEST_F(LiveOpsAtMatch, ADuelsOfferNeverCoversTheOpponentSearch) {
    settings["level-locks-hold"] = "false";
    Start();
    WaitUntil([] { return !IsShown("Loading"); });
    LiveOps::PushRule("'FeatureId': 9001, 'GameTriggers': ['ENTER_DUELS_LOBBY'], 'MaxImpressions': 1",
        "GAME_POPUP", R"({"PopupConfig": "updateavailable"})");

    Service<INavigationService>()->Navigate(NavigationViews::POPUP_DUELS_MATCH_START);
    // The condition moves the mouse each time it is evaluated. It holds once the button is visible
    // and nothing lies over it.
    WaitUntil([] {
        // The player moves the mouse towards the button.
        Input::Post({Input::Event::Move, Input::Mouse, {5, 5}});
        return IsShown("Entry/Free/Play") && Hand::Obstacle("Entry/Free/Play").empty();
    });
    Tap("Entry/Free/Play");
    AwaitState(BoardManagerStates::READY_SELF_PLAYER);
    // The offer's trigger belongs to the page that was just passed. No popup may be left over it
    // when the match is ready.
    EXPECT_EQ(Service<IPopupsService>()->CurrentPopupName(), "");
}

TEST_F(LiveOps, APromotionShowsOnlyTheArtInItsArchive) {
    Start();
    // The archive "chests" has a logo, a content and an alert spot, and "friends" has none of
    // them. Both rounds use the same feature id, so the second rule also has to replace the first.
    for (auto [archive, hasPieces] : {std::pair("chests", true), {"friends", false}}) {
        const std::string data = Concat(
            R"({"HeaderCopy": "LIVEOPS_DAILY_DEAL", "DisableTimeModule": true, "AssetRepositoryPath": "dynamic/events/)",
            archive, R"(.ab"})");
        // Nothing checks the trigger NOWHERE, so the popup opens through OpenPopup() and at no
        // other time.
        PushRule("'FeatureId': 9006, 'GameTriggers': ['NOWHERE']", "EVENT_PROMO_CONFIG", data.c_str());
        const auto promo = Service<IDynamicEventPromoService>()->GetPromoModelById(9006);
        ASSERT_TRUE(promo);
        promo->OpenPopup();
        AwaitNode("Art/Logo");
        // Before the loading ends, a missing piece couldn't be told from one that is still on its
        // way.
        WaitUntil([&] { return promo->IsLoaded; });
        Wait(0.5);
        EXPECT_EQ(promo->Logo != nullptr, hasPieces);
        EXPECT_EQ(promo->ContentPrefab != nullptr, hasPieces);
        EXPECT_EQ(promo->AlertSpotPrefab != nullptr, hasPieces);
        EXPECT_EQ(IsShown("Content/Content"), hasPieces);
        popups->DestroyAllPopups();
        AwaitNoPopup();
    }
}

TEST_F(LiveOps, ASaleOfGemsTellsWhenItEnds) {
    Start();
    // The sale ends on March 12 at midnight.
    PushRule("'FeatureId': 9006, 'GameTriggers': ['NOWHERE']", "EVENT_PROMO_CONFIG",
        R"({"GemHeaderSaleEnabled": true, "GemHeaderSaleTimerEnabled": true, "EventEndDate": "1804809600"})");
    // The end is given in seconds since 1970, and 1804809600 is exactly 20889 days. The 32 hours
    // left mean that the game's clock stands at about 16:00 on March 10.
    AwaitText("Sale", "Gem sale | 1d 8h");
}

TEST_F(LiveOps, PopupButtonsFollowLinksAndOffersSell) {
    Start();
    const auto size = Screen::Size();
    // The wide window puts the notification near the cards of the lobby, which it must not cover.
    // The earlier size is kept to return to it below.
    Display::OpenHidden(1600, 900);
    Wait(1);
    PushRule(
        "'FeatureId': 9004, 'GameTriggers': ['HOME_LOBBY2_BOTTOM_BAR_NOTIFICATION'], 'MaxImpressions': 1",
        "EVENT_PROMO_CONFIG", R"({"HeaderCopy": "LIVEOPS_DAILY_DEAL", "CTADeeplinkPath": "GEM_STORE"})");
    WaitUntilStill();
    EXPECT_EQ(TextOf("Notice/Banner"), "A deal every day!");
    Node& lobby = Hand::Find("Lobby");
    const auto bubble = RectSeenFrom(Hand::Find("Banner/Bubble/Body/Card"), lobby);
    for (auto card : {"Practice", "MatchMe"}) {
        EXPECT_FALSE(RectSeenFrom(Hand::Find(card), lobby).Overlaps(bubble)) << card;
    }
    Display::OpenHidden(int(size.x), int(size.y));
    Wait(0.2);
    // After the change of size the bubble has to find its new place above the tab of the store.
    // Both are measured from the lobby, so that their centers can be compared.
    EXPECT_NEAR(RectSeenFrom(Hand::Find("Banner/Bubble"), lobby).Center().x,
        RectSeenFrom(Hand::Find("StoreTab"), lobby).Center().x, 1);
    // The notification was the one impression that the rule allows.
    EXPECT_FALSE(rules->CheckRuleActive(9004));

    PushRule("'FeatureId': 9010, 'MaxImpressions': 1", "LIVE_OPS_POPUP_CONFIG_R13",
        R"({"HeaderCopy": "LIVEOPS_GREETING", "BodyCopy": "TOAST_GREETING_TEXT", "CTAButtonLabel": "LOBBY_NEW_GAME", "CTADeeplinkPath": "CHALLENGES"})");
    AwaitNode("First");
    EXPECT_EQ(TextOf("First"), "New game");
    Tap("First");
    AwaitNode("QuestCards");
    AwaitNoPopup();
    // These popups report a close even after a link has been followed, so a single tap raises both
    // counts.
    auto stats = rules->GetById(9010)->Stats;
    EXPECT_EQ(stats->Conversions, 1);
    EXPECT_EQ(stats->Closes, 1);

    PushRule("'FeatureId': 9011, 'MaxImpressions': 1", "LIVE_OPS_GENERIC_POPUP_CONFIG",
        R"({"CTAButtonLabel": "LOBBY_NEW_GAME", "CTADeeplinkPath": "HOME_LOBBY"})");
    Tap("First");
    AwaitNoPopup();
    stats = rules->GetById(9011)->Stats;
    EXPECT_EQ(stats->Conversions, 1);
    // A generic popup whose link was followed doesn't count as closed, unlike the one before.
    EXPECT_EQ(stats->Closes, 0);

    PushRule(
        "'FeatureId': 9003", "LIVE_OPS_PURCHASE_POPUP_CONFIG_R13", R"({"StorefrontContext": "NoSuchStore"})");
    // The store has no products, so LoadDependencies refuses the offer. The pause gives a popup
    // the chance to open by mistake.
    Wait(1);
    EXPECT_FALSE(popups->IsPopupOpen());

    // Opens the offer by its id, without a trigger.
    EXPECT_TRUE(triggers->DynamicLinkToID(ChestOffer));
    EXPECT_EQ(AwaitNode("Products").Children().size(), 2);
    Tap("Products/WoodChest/Buy");
    Tap("Card/Accept");
    // The conversion is raised when the purchase has ended, which takes a while after the tap.
    WaitUntil([&] { return rules->GetById(ChestOffer)->Stats->Conversions == 1; });
}

TEST_F(LiveOps, ReturningPlayersAreGreetedAndOffersListAllGoods) {
    settings["collections-enabled"] = "true";
    Start();
    ReachLevel(5);
    Quit();
    // The first round greets the player after a day in the usual window, the second after ten more
    // days in a wide one, where the toast has another place to keep clear of.
    for (int daysAway : {1, 10}) {
        Skip(TimeSpan::FromDays(daysAway));
        const bool hasLargeWindow = daysAway > 1;
        if (hasLargeWindow) Display::OpenHidden(1600, 900);
        Start();
        Service<IToastService> toasts;
        WaitUntil([&] { return toasts->ToastVisible(); });
        Wait(10);  // the toast stays until the player has seen it
        EXPECT_EQ(TextOf("Toast"), "Welcome back! | Three new daily chests are waiting to be filled.");
        if (hasLargeWindow) {
            EXPECT_EQ(Hand::Obstacle("RightSpot/Body"), "")
                << "The toast doesn't cover the chests it speaks of";
        }

        Tap("HomeTab");
        WaitUntil([&] { return !toasts->ToastVisible(); });

        Skip(TimeSpan::FromHours(1));
        VisitStore();
        // The greeting comes once per return. An hour later, a visit to the store doesn't bring it
        // back.
        EXPECT_FALSE(toasts->ToastVisible());
        // The second session goes on, because the offer below is opened in it.
        if (daysAway == 1) Quit();
    }

    EXPECT_TRUE(triggers->DynamicLinkToID(CardPacksOffer));
    // Three goods are more than the two that a popup shows unless it is generic.
    EXPECT_EQ(AwaitNode("Products").Children().size(), 3);
    // The icon and the decoration are loaded from the popup's own archive after it has opened,
    // hence the wait.
    WaitUntil([] { return IsShown("Art/HeaderIcon") && IsShown("Art/Decoration"); });
    EXPECT_EQ(TextOf("Content/Gems"), "Your gems: 90");
    Give("Gems", 30);
    // The popup is still open while the gems arrive. Its handler for the profile event has to
    // bring the number from 90 to 120.
    WaitUntil([] { return TextOf("Content/Gems") == "Your gems: 120"; });
    Tap("Products/DailyPack/Buy");
    AwaitPopup("CardPackFlow");
}

TEST_F(LiveOps, AToastRemindsOfTheDailyPuzzleOnceAnEvening) {
    Start();
    ReachLevel(4);
    Quit();
    Skip(TimeSpan::FromDays(2));
    Start();
    Service<IToastService> toasts;
    Skip(TimeSpan::FromMinutes(10));
    // The toast needs a return to the home lobby, not just the right time.
    VisitStore();
    WaitUntil([&] { return toasts->ToastVisible(); });
    EXPECT_EQ(TextOf("Toast"), "Time for a little puzzle? | Today’s wheel hides new words.");
    Wait(10);
    Tap("HomeTab");
    WaitUntil([&] { return !toasts->ToastVisible(); });

    // Ten minutes later it is still the same evening, so another visit to the store must not
    // repeat the toast.
    Skip(TimeSpan::FromMinutes(10));
    VisitStore();
    EXPECT_FALSE(toasts->ToastVisible());
}

TEST_F(LiveOps, ClassicModeOffersNoGroupGames) {
    Start();
    ReachLevel(6);
    Quit();
    Skip(TimeSpan::FromDays(11));
    Start();
    // The offer must be active first, or the last check would hold even if the change of mode did
    // nothing.
    WaitUntil([&] { return rules->CheckRuleActive(GroupGamesOffer); });

    bool isClassic = false;
    Service<IStreamlineGameModeService>()->SetUserGameMode(
        StreamlineGameMode::Streamline, true, [&] { isClassic = true; });
    // Waits until the rule is there again as well. The check below then finds a rule that is
    // inactive, and not one that is missing.
    WaitUntil([&] { return isClassic && rules->GetById(GroupGamesOffer); });
    Wait(1);

    EXPECT_FALSE(rules->CheckRuleActive(GroupGamesOffer));
}

TEST(LiveOpsServer, SendsOnlyNewRulesAndGiftsOnlyToEligiblePlayers) {
    Server::Testing::TestServer server;
    Server::Testing::Client client(server);
    client.Register();
    TriggerRequest request;
    // The request names no known rules, so the server sends all that it has for this player.
    auto first = client.Post<TriggerResponse>("dynamiccontent/triggers", request);
    std::set<int> ids;
    for (auto& rule : first->Triggers) {
        EXPECT_TRUE(ids.insert(rule->FeatureId).second) << "Sent twice: " << rule->FeatureId;
    }

    request.FeatureIds.assign(ids.begin(), ids.end());
    request.FeatureIds.push_back(-5);  // doesn't exist
    // The time comes from the server's own answer, so the clock of the client plays no part.
    request.LastUpdated = first->LastUpdated;
    auto second = client.Post<TriggerResponse>("dynamiccontent/triggers", request);
    EXPECT_TRUE(second->Triggers.empty());
    // The server returns the ids it doesn't know, which lets the client drop them.
    EXPECT_EQ(second->ExpiredTriggers, std::vector{-5});

    // The player's level is still too low for the gift.
    const std::string giftRoute = Concat("dynamiccontent/actions/", LevelGift);
    auto gift = client.Get<LocalTriggerDTO>(giftRoute);
    // The server says that there is a gift, but gives no results as long as the player may not
    // have it.
    EXPECT_TRUE(gift->HasAction);
    EXPECT_FALSE(gift->ActionResults);

    client.ReachLevel(10);
    auto gems = [&] {
        return client.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")
            ->OwnedItems.Get("Gems")
            ->Count;
    };
    const int before = gems();
    // The server gives the gift only once, but confirms it each time that the client asks.
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(client.Get<LocalTriggerDTO>(giftRoute)->ActionResults);
        // Both rounds expect the same total. A second gift would make it 50 more instead of 25.
        EXPECT_EQ(gems(), before + 25);
    }

    // The server doesn't tell the next player what the first one has got.
    Server::Testing::Client next(server);
    next.Register();
    const auto response = next.Post<TriggerResponse>("dynamiccontent/triggers", TriggerRequest());
    // The rules may be shared between players on the server, so the results of one must not stick
    // to them.
    for (auto& rule : response->Triggers) EXPECT_FALSE(rule->ActionResults) << rule->FeatureId;
}

TEST(LiveOpsServer, DropsOldEventsAndUnknownFeatures) {
    Server::Testing::TestServer server;
    // The ages of the events are measured against this time. `now` below has to be the same
    // moment.
    server.Set("clock=2027-03-10T12:00:00Z");
    Server::Testing::Client client(server);
    client.Register();
    const DateTime now(2027, 3, 10, 12, 0, 0, 0, DateTimeKind::Utc);
    EventDataPushRequest request;
    for (int daysAgo : {90, 30, 0}) {
        auto& hour = request.EventOccurrences.emplace_back(Make<EventOccurrenceDto>());
        hour->EventName = Concat("played.", daysAgo);
        hour->DateHour = now.AddDays(-daysAgo);
    }

    // An event that is too old is dropped without an error, so the request as a whole succeeds. Of
    // the ages 90, 30 and 0 days, the last two are kept.
    EXPECT_FALSE(client.Failure(HttpMethod::Post, "eventdata", Server::Pack(request)));
    std::vector<Text> keptEvents;
    const auto answer = client.Get<EventDataResponse>("eventdata");
    for (auto& hour : answer->EventOccurrences) keptEvents.push_back(hour->EventName);
    EXPECT_EQ(keptEvents, (std::vector<Text>{"played.30", "played.0"}));

    SaveEventsRequest impressions;
    // The server has a rule for the first id and none for the second. One request carries both, so
    // the unknown one must not spoil the other.
    for (int feature : {LevelGift, 123'456}) {
        impressions.Events.emplace_back(Make<DynamicImpressionEvent>())->FeatureId = feature;
    }
    EXPECT_FALSE(client.Failure(HttpMethod::Post, "dynamiccontent/logevents", Server::Pack(impressions)));
    const auto stats =
        client.Post<TriggerResponse>("dynamiccontent/triggers", TriggerRequest())->UserFeatureStats;
    // Stops the test here if the size is wrong, since the next line reads the first element.
    ASSERT_EQ(stats.size(), 1);
    EXPECT_EQ(stats[0]->FeatureId, LevelGift);
}
