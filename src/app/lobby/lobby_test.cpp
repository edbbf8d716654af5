/*
 * Drives a running lobby by taps, keys and navigation, lets time pass, and checks the views,
 * popups, texts and analytics that come of it. The test of LobbyPanelData alone does without a
 * running lobby. Client settings are changed before StartAtHome, so that the lobby starts with
 * them. Substitute services are registered after the start, except in the banner test, which adds
 * its own while the start is still registering services. The waits are matched to animations and
 * delays, so a change of those durations can make a test fail.
 */
#include "app/lobby/api/global_popup_manager.h"
#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/api/lobby_badge_service.h"
#include "app/lobby/lobby_footer.h"
#include "app/lobby/lobby_scene.h"
#include "app/lobby/testing.h"
#include "app/popups/api/app_state_popups.h"
#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/parts.h"
#include "engine/template.h"
#include "framework/binders/gradient_image.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/testing.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/testing.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_events.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/testing.h"

using namespace Lexaro;
using enum NavigationViews;

namespace {

struct Reports : QuietAnalytics {
    std::vector<UIAnalyticsModel> events;
    void TrackUI(const UIAnalyticsModel& event) override { events.push_back(event); }
    // Joins object, section and flow, as in "store_tab footer_0 footer_menu_interaction". At least
    // one event must have been tracked before, because back() of an empty vector is undefined.
    std::string DescribeLast() const {
        return Concat(
            events.back().InteractionObject, ' ', events.back().ScreenSection, ' ', events.back().FlowName);
    }
};

struct Lobby : LobbyTest {
    Ref<Reports> reports = Make<Reports>();

    // Runs before the body of a test, which can therefore still override the setting, as
    // WithoutAlbumsTheClassicTabOpensTileStyles does.
    void SetUp() override { clientSettings["home-lobby-enabled"] = "true"; }
    // Registers the reports only once the base has brought the lobby home, so that a test sees
    // what its own steps track.
    void StartAtHome() {
        LobbyTest::StartAtHome();
        CommonServiceFactory::Register<IAnalyticsEventApi>(reports);
    }
    static Node& AddToLobby(std::string_view json) {
        return Template::Parse(json)->Instantiate(&Hand::Find("Lobby"));
    }
    // Reads a bound field by its name, which also reaches fields that a test has no other access
    // to. T has to be the type of the field's value, and the node needs an ObservableBehaviour.
    template <class T>
    static T FieldOf(Node& node, const char* field) {
        return Observer(node.Get<ObservableBehaviour>(), field).GetValue<T>();
    }
};

}

TEST(LobbyPanelData, SlidesInFromTheSideOfItsTab) {
    using enum LobbyPanelState;
    struct {
        LobbyPanelState state;
        NavigationViews from, to;
        // For a panel that slides in, 1 means a movement to the right: the store coming from home
        // has 1 here, and in PanelsLoadWhenShownAndUnloadForAMatch it starts one width to the left
        // and ends at 0.
        float direction;
    } cases[] = {
        {SLIDE_IN, LOBBY_STORE, LOBBY_HOME, -1},
        {SLIDE_OUT, LOBBY_STORE, LOBBY_HOME, 1},
        {SLIDE_IN, LOBBY_HOME, LOBBY_STORE, 1},
        {SLIDE_OUT, LOBBY_HOME, LOBBY_STORE, -1},
        {SLIDE_IN, LOBBY_LEAGUES, LOBBY_STORE, -1},
        {APPEAR, LOBBY_STORE, LOBBY_HOME, 1},
    };
    for (auto [state, from, to, direction] : cases) {
        // In this order the store has place 0 and home place 1. Leagues has no place, yet coming
        // from there must give a definite sign: -1 for the store, as if leagues lay to its left.
        LobbyPanelData panel({}, to, {LOBBY_STORE, LOBBY_HOME});
        panel.ChangeState(state, Make<NavigationModel>(to), from, false);
        EXPECT_EQ(panel.DirectionToAnimate, direction) << int(state) << " from " << EnumName(from);
    }
}

TEST_F(Lobby, TheBackKeyLeadsHomeAndThenAsksWhetherToQuit) {
    StartAtHome();
    navigation->Navigate(LOBBY_STORE);
    Hand::Press(Key::Back);
    EXPECT_EQ(navigation->Current()->View, LOBBY_HOME);

    // The same key now has nothing to go back to, so it asks. A third press then has to close the
    // question instead of quitting or asking again.
    Hand::Press(Key::Back);
    Wait(0.5);
    EXPECT_EQ(Service<IPopupsService>()->CurrentPopupName(), "QuitAppPopupContent");
    Hand::Press(Key::Back);
    AwaitNoPopup();
}

TEST_F(Lobby, ClosingTheWindowAsksFirstIfAGameWouldBeLost) {
    StartAtHome();
    navigation->Navigate(GAME_ARENA_DUELS, NewGame()->GameId);
    AwaitMatchOpening();
    // Ends the opening of the match, so that the window is closed during a running game.
    board->reportOpened(true);
    Wait(0.3);

    // Both calls come without a frame between them. The second must neither open another popup nor
    // pass for the player's confirmation.
    for (int click = 0; click < 2; ++click) Display::HandleCloseButton();  // a double click
    AwaitPopup("QuitAppPopupContent");
    WaitUntilStill();
    EXPECT_EQ(Service<IPopupsService>()->PopupCount(), 1);
    EXPECT_EQ(TextOf("Message"), "What you have begun here would be lost.");
    EXPECT_FALSE(App::IsQuitting());

    // The player closes the window once more, and means it.
    Wait(0.5);
    // The question is still open and has been visible for a while, so this request counts as the
    // answer to it.
    Display::HandleCloseButton();
    EXPECT_TRUE(App::IsQuitting());

    // At home, nothing would be lost.
    Quit();
    StartAtHome();
    // Makes sure that the restart has cleared the quitting state. Otherwise the last check would
    // pass without the close button doing anything.
    ASSERT_FALSE(App::IsQuitting());
    Display::HandleCloseButton();
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(Lobby, TabsWorkBeforeTheLevelsAreLoaded) {
    struct Levels : QuietLevels {
        bool CheckLevelup() override { return false; }
    };
    // The store is visited first, so that home is entered afresh once the substitute is registered
    // and the deep links are paused.
    StartAtHome();
    navigation->Navigate(LOBBY_STORE);
    Wait(0.5);
    CommonServiceFactory::Register<ILevelUpService>(Make<Levels>());
    Service<IDeepLinkService>()->SetPaused(true);  // as during the program's start

    navigation->Navigate(LOBBY_HOME);
    Wait(0.5);
    // Neither the level check on coming home nor the paused deep links may leave the tabs blocked.
    // The tap gets one second to take effect.
    Tap("StoreTab");
    WaitUntil([&] { return navigation->Current()->View == LOBBY_STORE; }, 1);
}

TEST_F(Lobby, NoLevelUpIsShownWhileAMatchOpens) {
    struct Levels : QuietLevels {
        int offers = 0;
        // A new level is always ready here, so only the lobby's own conditions can keep
        // ShowLevelup from being called.
        bool CheckLevelup() override { return true; }
        bool ShowLevelup(Answer<LevelUpResult> shown) override {
            // Counts the offer and answers at once that there was no level, so that no caller is
            // left waiting for a popup.
            ++offers;
            shown(LevelUpResult::NOLEVEL);
            return false;
        }
    };
    StartAtHome();
    const auto game = NewGame();
    navigation->Navigate(LOBBY_STORE);
    Wait(1);
    auto levels = Make<Levels>();
    CommonServiceFactory::Register<ILevelUpService>(levels);

    // While a popup is open, a new level has to wait, too.
    Service<IPopupsService>()->OpenPopup(Make<QuitAppPopupContent::Config>());
    navigation->Navigate(LOBBY_HOME);
    Wait(1);
    EXPECT_EQ(levels->offers, 0);

    // Removes the first obstacle. From here on, the opening match is the only thing that holds the
    // level back.
    Service<IPopupsService>()->DestroyAllPopups();
    navigation->NavigateToGame(game);
    AwaitMatchOpening();
    Wait(3);  // the match is still opening
    EXPECT_EQ(levels->offers, 0);
    // Lets the match finish opening before the test ends. The offers are no longer counted after
    // this.
    board->reportOpened(true);
}

TEST_F(Lobby, OutdatedClientsGetTheClassicVersion) {
    // A minimum version far above the client's own makes the client count as outdated.
    clientSettings["home-lobby-min-client-version"] = "99.0.0";
    clientSettings["events-lobby-feature-enabled"] = "false";
    StartAtHome();
    EXPECT_TRUE(Scene::Named("Lobby") && !Scene::Named("Lobby2"));
    WaitUntilStill();
    EXPECT_FALSE(IsShown("EventsTab"));
    // With the events tab hidden, the right edge of the store tab must meet the left edge of the
    // home tab, leaving no gap.
    EXPECT_EQ(Hand::Find("StoreTab").Rect()->anchorMax->x, Hand::Find("HomeTab").Rect()->anchorMin->x);
    // The store comes first because the lobby is already at home, where a tap on the home tab
    // would prove nothing.
    for (auto [tab, view] : {std::pair{"StoreTab", LOBBY_STORE}, {"HomeTab", LOBBY_HOME}}) {
        Tap(tab);
        WaitUntilStill();
        EXPECT_EQ(navigation->Current()->View, view);
    }

    int openings = 0;
    Service<GlobalPopupManager>()->Add(POPUP_START_GAME_MODE_SELECTION, [&](auto&, auto) { ++openings; });
    Tap("NewGame");
    WaitUntil([&] { return openings == 1; });
    // The classic lobby reports its own flow, home_lobby_interaction, where the newer one has
    // home_lobby_2_interaction.
    EXPECT_EQ(reports->DescribeLast(), "new_game_button center home_lobby_interaction");

    Tap("Coach");
    AwaitPopup("EducationLobbyPopup");
}

TEST_F(Lobby, ServerSettingsDefineTheButtons) {
    clientSettings["events-lobby-feature-enabled"] = clientSettings["game-rooms-enabled"] = "false";
    // The list mixes in a null entry, a route given as a number and an odd feature lock, none of
    // which may keep the other buttons from appearing. A button without a GameObjectName is found
    // as BTN_ and the name of its route, so 112 shows up as BTN_SHOP_GEMS.
    clientSettings["home-lobby-footer-buttons"] = R"({"HomeLobbyButtons": [
        {"TopLevelRoute": "HOME_LOBBY", "AssetBundle": "ui/common.ab", "Image": "play", "Text": "LOBBY_NEW_GAME"}, null,
        {"TopLevelRoute": "EVENTS_LOBBY"}, {"TopLevelRoute": "GAMEROOMS"},
        {"TopLevelRoute": 112, "AssetBundle": "ui/common.ab", "Image": "cart", "AnalyticsInteractionObject": "shop", "FeatureLock": "?"}]})";
    clientSettings["home-lobby-header-buttons"] = R"({"HomeLobbyButtons": [
        {"TopLevelRoute": "POPUP", "TopLevelRouteData": "POPUP_QUIT_APPLICATION", "AssetBundle": "ui/common.ab", "Image": "close", "GameObjectName": "Leave"}]})";
    clientSettings["home-lobby-new-games-buttons"] = R"({"HomeLobbyButtons": [
        {"TopLevelRoute": "GEM_STORE", "AssetBundle": "ui/common.ab", "Image": "cart", "Text": "FOOTER_STORE", "GameObjectName": "ToStore"},
        {"TopLevelRoute": "CHALLENGES", "AssetBundle": "ui/common.ab", "Image": "target", "Text": "FOOTER_QUESTS", "GameObjectName": "ToQuests"}]})";
    StartAtHome();

    // The count comes with the event rather than from real games. The frame after it lets the text
    // of the button follow.
    HomeLobbyPipCardsLoadedEvent::Raise(3);
    Frame();
    EXPECT_EQ(TextOf("BTN_HOME_LOBBY"), "New game | 3");
    EXPECT_TRUE(FieldOf<bool>(Hand::Find("BTN_HOME_LOBBY"), "_selected"));
    EXPECT_FALSE(IsShown("BTN_EVENTS_LOBBY") || IsShown("BTN_GAMEROOMS")) << "They are switched off";
    // A view whose feature is switched off can't be reached by navigation either: the player stays
    // at home.
    navigation->Navigate(LOBBY_EVENTS);
    Wait(0.5);
    EXPECT_EQ(navigation->Current()->View, LOBBY_HOME);

    Tap("BTN_SHOP_GEMS");
    WaitUntil([&] { return CurrentPlace() == "LOBBY/LOBBY_STORE/GemStore"; });
    // The number is the button's place among those shown. Home has 0, and the null entry and the
    // two hidden buttons don't count, so the store has 1 although it is fifth in the list.
    EXPECT_EQ(reports->DescribeLast(), "shop footer_1 footer_menu_interaction");
    EXPECT_TRUE(FieldOf<bool>(Hand::Find("BTN_SHOP_GEMS"), "_selected"));
    EXPECT_FALSE(FieldOf<bool>(Hand::Find("BTN_HOME_LOBBY"), "_selected"));

    navigation->Navigate(POPUP_START_GAME_MODE_SELECTION);
    Tap("ToQuests");
    // Both parts matter: the tapped button lies in a popup, which has to close as well as lead to
    // the quests.
    auto isAtQuests = [&] {
        return navigation->Current()->View == LOBBY_CHALLENGES && !Service<IPopupsService>()->IsPopupOpen();
    };
    WaitUntil(isAtQuests, 3);
    navigation->Navigate(LOBBY_HOME);

    Tap("Leave");
    WaitUntil([] { return Service<IPopupsService>()->IsPopupOpen(); });
}

TEST_F(Lobby, TheButtonForTheLengthOfGamesIsReported) {
    StartAtHome();
    navigation->Navigate(POPUP_START_GAME_MODE_SELECTION);
    Tap("Options/Mode");
    EXPECT_EQ(reports->DescribeLast(), "start_game_mode_selection_button central home_lobby_2_interaction");
}

TEST_F(Lobby, TheHomeTabCountsWaitingMatches) {
    StartAtHome();
    Tap("StoreTab");
    Wait(0.5);
    // The store is the leftmost tab, hence footer_0. The home tab shows no number as long as no
    // match is waiting.
    EXPECT_EQ(reports->DescribeLast(), "store_tab footer_0 footer_menu_interaction");
    EXPECT_EQ(TextOf("HomeTab"), "Home");
    NewGame();
    WaitUntil([] { return TextOf("HomeTab") == "Home | 1"; }, 1);
}

TEST_F(Lobby, ComingHomeFetchesTheGamesAtMostEveryTwelveSeconds) {
    struct Triggers : QuietTriggers {
        std::string offered;
        bool CheckTriggers(const std::vector<Text>& triggers, Answer<bool>, bool, bool) override {
            // Calls with a single trigger are left out. Of the longer lists only the last entry is
            // noted, which is enough to recognize a return to the lobby.
            if (triggers.size() > 1) offered += triggers.back() + " ";
            return false;
        }
    };
    clientSettings["lexaro-express-enabled"] = "false";
    StartAtHome();
    auto triggers = Make<Triggers>();
    CommonServiceFactory::Register<ITriggerService>(triggers);
    int fetched = 0;
    auto counting =
        DomainEvents::RegisterDomainEventHandler<GamesListUpdatedEvent>([&](auto&) { ++fetched; });
    // Comes home after so many seconds elsewhere, and returns how often the client fetches the games then.
    auto countFetchesAfter = [&](int seconds) {
        // Passes the time in frames of one second each.
        for (int i = 0; i < seconds; ++i) Frame(1);
        navigation->Navigate(LOBBY_HOME);
        Wait(0.3);
        // Hands over the count and sets it back to 0, so that each call reports only its own
        // fetches.
        return std::exchange(fetched, 0);
    };

    // Five seconds are too few. The next call brings the time to 5 + 0.3 + 8 = 13.3 seconds, which
    // is over twelve, so it fetches. That fetch starts the time anew, and five more seconds are
    // again too few.
    EXPECT_EQ(countFetchesAfter(5), 0);
    EXPECT_EQ(countFetchesAfter(8), 1);
    EXPECT_EQ(countFetchesAfter(5), 0);
    // The trigger is offered on all three returns, whether or not the games are fetched.
    EXPECT_EQ(triggers->offered, "RETURN_TO_LOBBY RETURN_TO_LOBBY RETURN_TO_LOBBY ");
}

TEST_F(Lobby, PanelsLoadWhenShownAndUnloadForAMatch) {
    StartAtHome();
    auto& panel = AddToLobby(R"({"name": "Store", "LobbyPanelVM": {}})");
    auto data = Make<LobbyPanelData>(
        AssetConfig("Card", "ui/common.ab"), LOBBY_STORE, std::vector{LOBBY_STORE, LOBBY_HOME});
    panel.Get<LobbyPanelVM>()->Bind(data);
    // Binding alone doesn't show the panel. It stays inactive until its data changes state.
    EXPECT_FALSE(panel.ActiveSelf());

    data->ChangeState(LobbyPanelState::SLIDE_IN, Make<NavigationModel>(LOBBY_STORE), LOBBY_HOME, false);
    // The store lies left of home in the order given above, so the panel starts one lobby width to
    // the left and slides to 0.
    EXPECT_EQ(panel.Rect()->anchoredPosition->x, -Hand::Find("Lobby").Rect()->Size().x);
    Wait(0.4);
    EXPECT_EQ(panel.Rect()->anchoredPosition->x, 0);
    EXPECT_TRUE(panel.Find("Card"));

    data->ChangeState(LobbyPanelState::SLIDE_OUT, Make<NavigationModel>(LOBBY_HOME), LOBBY_STORE, false);
    Wait(0.4);
    EXPECT_FALSE(panel.ActiveSelf());

    // The panel is already hidden but still holds its card. Going to a match must unload the
    // content, while the panel's own node stays.
    navigation->NavigateToGame(NewGame());
    Frame();
    EXPECT_FALSE(panel.Find("Card"));
}

TEST_F(Lobby, AnInterruptedColourFadeEndsAtItsTarget) {
    StartAtHome();
    Node& lobby = Hand::Find("Lobby");
    // One corner of the lower backdrop serves as a sample of the lobby's colour.
    auto currentColor = [&]() -> Color {
        return lobby.Find("Backdrop/Lower")->Get<UIGradient>()->_bottomLeftColor;
    };
    navigation->Navigate(LOBBY_CHALLENGES);
    EXPECT_GT(Hand::Find("Panels/Panel").Rect()->anchoredPosition->x, 0)
        << "The panel comes from the side on which its tab lies";
    Wait(0.5);
    const Color questsColor = currentColor();
    auto hasQuestsColor = [&] {
        // Adds up the differences in red, green and alpha, so that tiny rounding errors pass:
        // 0.002 + 0.003 + 0.001 = 0.006 still counts as equal.
        const float difference = std::abs(currentColor().r - questsColor.r) +
            std::abs(currentColor().g - questsColor.g) + std::abs(currentColor().a - questsColor.a);
        return difference < 0.01f;
    };

    navigation->Navigate(LOBBY_HOME);
    Wait(0.5);
    // Home must differ from the quests, or the final check would say nothing about the fade.
    EXPECT_FALSE(hasQuestsColor());

    navigation->Navigate(LOBBY_CHALLENGES);
    // After a single frame the fade has only begun. Deactivating the lobby interrupts it there,
    // and the target colour must be in place as soon as the lobby is active again, without a
    // further frame.
    Frame();
    lobby.SetActive(false);
    Frame();
    lobby.SetActive(true);
    EXPECT_TRUE(hasQuestsColor()) << currentColor().a;
}

TEST_F(Lobby, AFadedBackgroundIsReplacedByTheNext) {
    StartAtHome();
    // The tween takes the alpha of the shown image to 0 in 0.3 seconds and then reports its end to
    // the _onTweenEnd field of LobbyBGFade, which starts the replacement.
    auto& backdrops = AddToLobby(R"({"children": [
        {"name": "Next", "Image": {"sprite": "ui/common/glow"}},
        {"name": "Shown", "Image": {"sprite": "ui/common/panel"}, "CanvasGroup": {}, "LobbyBGFade": {"_next": "../Next"},
         "Tweener": {"_startSequenceOnEnable": true, "_tweenerSequences": [
             {"duration": 0.3, "tweenTypeValues": [["CanvasGroupAlpha", 0]], "onCompleteObserver": {"vm": ".:LobbyBGFade", "field": "_onTweenEnd"}}]}}]})");
    auto& shown = *backdrops.Find("Shown");

    // At 0.2 of 0.3 seconds the image is partly faded. At 0.5 the fade is over, and the image must
    // be opaque again with the sprite of the next one.
    Wait(0.2);
    EXPECT_LT(*shown.Get<CanvasGroup>()->alpha, 1);
    Wait(0.3);
    EXPECT_EQ(*shown.Get<CanvasGroup>()->alpha, 1);
    EXPECT_EQ(*shown.Get<Image>()->sprite, *backdrops.Find("Next")->Get<Image>()->sprite);
}

TEST_F(Lobby, TheClassicFooterHighlightsATabUntilItIsTapped) {
    struct Rules : IDynamicConfigService {
        std::vector<Ref<DynamicConfigModel>> Read(Type type, const RecordType&, bool) override {
            // Other kinds of configuration stay empty, so the store hint is the only one the
            // footer can get.
            if (type != Type::LOBBY_FOOTER_CONFIG) return {};
            auto hint = Make<LobbyFooterConfig>();
            hint->FeatureId = 7;
            hint->Rule = Make<DynamicContentRule>(Make<LocalTriggerDTO>());
            hint->PanelID = FooterTab::STORE;
            hint->Highlight = true;
            return {hint};
        }
    };
    clientSettings["active-unselected-footer-text"] = "false";
    StartAtHome();
    CommonServiceFactory::Register<IDynamicConfigService>(Make<Rules>());
    // Has to follow the registration, so that the service reads the substitute's rules.
    Service<LobbyFooterConfigService>()->Initialize();
    int conversions = 0;
    auto counting =
        DomainEvents::RegisterDomainEventHandler<DynamicConversionEvent>([&](auto&) { ++conversions; });
    auto& footer = AddToLobby(R"({"LobbyFooterVM": {"Tabs": ["Store", "Home", "Arena"]}, "children": [
        {"name": "Store", "LobbyFooterTabVM": {"PanelId": "STORE"}}, {"name": "Home", "LobbyFooterTabVM": {"PanelId": "HOME"}},
        {"name": "Arena", "LobbyFooterTabVM": {"PanelId": "FASTPLAY"}}]})");
    auto& store = *footer.Find("Store");
    auto& arena = *footer.Find("Arena");
    // Calls the footer's bound click action directly, so the order and timing of the taps are
    // exactly those of the test.
    auto tap = [&](FooterTab tab) { FieldOf<Action<FooterTab>>(footer, "_onTabClick")(tab); };

    Wait(0.3);
    EXPECT_TRUE(FieldOf<bool>(store, "_highlightEnabled"));
    // The selected tab takes 0.33, each of the others 0.1675. Together they fill the row.
    EXPECT_FLOAT_EQ(arena.Rect()->anchorMin->x, (0.1675f + 0.33f) / 0.665f);
    // The badge is set for a view, but shown by a tab: that of the arena has the panel id
    // FASTPLAY.
    Service<LobbyBadgeService>()->IncrementBadge(LOBBY_ARENA);
    EXPECT_TRUE(FieldOf<bool>(arena, "_badgeEnabled"));

    // The counter is set before the tap, which is then reported as store_tab_pip instead of
    // store_tab.
    LobbyFooterCounterChangeEvent::Raise(FooterTab::STORE, 2);
    tap(FooterTab::STORE);
    tap(FooterTab::FASTPLAY);  // ignored, because it comes too soon after the other tap
    Wait(0.3);
    EXPECT_EQ(navigation->Current()->View, LOBBY_STORE);
    EXPECT_EQ(reports->DescribeLast(), "store_tab_pip footer home_lobby_2_interaction");
    // Now the store is selected and comes first. It ends at 0.33 of 0.33 + 2 * 0.1675 = 0.665, or
    // about 0.496 of the row.
    EXPECT_FLOAT_EQ(store.Rect()->anchorMax->x, 0.33f / 0.665f);
    EXPECT_FALSE(FieldOf<bool>(store, "_highlightEnabled"));
    EXPECT_EQ(FieldOf<Color>(store, "_footerTextColor").a, 1) << "Only the other tabs lose their names";
    EXPECT_EQ(FieldOf<Color>(arena, "_footerTextColor").a, 0);
    // Only the tap on the highlighted store counts as a conversion, and it counts once.
    EXPECT_EQ(conversions, 1);
}

TEST_F(Lobby, WithoutAlbumsTheClassicTabOpensTileStyles) {
    clientSettings["home-lobby-enabled"] = "false";
    clientSettings["collections-enabled"] = "false";
    // The value is JSON, so the inner quotes belong to it.
    clientSettings["FeatureAccessPointLocation_META"] = R"("FOOTER")";
    StartAtHome();
    WaitUntilStill();
    EXPECT_FALSE(IsShown("RoomsTab"));
    Tap("AlbumsTab");
    AwaitNode("VanityLobby/List");
    WaitUntilStill();
    // The tab must be back at full size after the tap, and the next tab must still respond.
    EXPECT_EQ(Hand::Find("AlbumsTab").Place().scale->x, 1) << "The tab still looks pressed";
    Tap("FriendsTab");
    WaitUntil([] { return Service<IPopupsService>()->IsPopupOpen(); });
    WaitUntilStill();
}

TEST_F(Lobby, ABannerClosesAfterItsTimeOrWhenTapped) {
    struct Promo : DynamicEventPromoModel {
        int impressions = 0, clicks = 0;
        void OnImpression() override { ++impressions; }
        void CTAButtonClick() override { ++clicks; }
    };
    struct Promos : IDynamicEventPromoService {
        std::vector<Ref<DynamicEventPromoModel>> promos;
        // Returns the same promos for whatever place is asked about.
        std::vector<Ref<DynamicEventPromoModel>> GetEventPromos(std::string_view) const override {
            return promos;
        }
        std::vector<Ref<DynamicEventPromoModel>> GetAll() const override { return {}; }
        Ref<DynamicEventPromoModel> GetPromoModelById(int /*featureId*/) const override { return nullptr; }
    };
    auto promoService = Make<Promos>();
    auto substitute = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([&](auto& e) {
        // At this point the regular services are registered, and the substitute can take their
        // place before the lobby is shown.
        if (e.State == StartupState::REGISTER_SERVICES_EXIT) {
            CommonServiceFactory::Register<IDynamicEventPromoService>(promoService);
        }
    });

    StartAtHome();
    auto first = Make<Promo>();
    first->HeaderCopy = "Gems on offer";
    first->DeepLinkPath = "GEM_STORE";
    auto second = Make<Promo>();
    second->FeatureId = 2;
    second->HeaderCopy = "A new puzzle";
    second->DeepLinkPath = "DAILY_PUZZLE";
    promoService->promos = {first, second};
    // The list was empty during the start. Raising the update makes the lobby read it again.
    promoService->OnUpdate.Raise();

    // The first banner is visible for 2 seconds before the popup and 2 after it, which isn't
    // enough to close it. Were the 6 covered seconds counted, it would have had 10.
    Wait(2);
    Service<IPopupsService>()->OpenPopup(
        Make<PopupConfig>("RestoreTransactionPopupContent", "popups/profile.ab"));
    Wait(6);  // while the popup covers the banner, its time doesn't run
    Hand::Press(Key::Back);
    Wait(2);
    EXPECT_EQ(TextOf("Bubble"), "Gems on offer");

    // With 6 visible seconds in all, the first banner's time is over and the second takes its
    // place.
    Wait(2);
    EXPECT_EQ(TextOf("Bubble"), "A new puzzle");
    Tap("Bubble/Body/Card");
    Wait(1);
    EXPECT_FALSE(IsShown("Bubble/Body"));
    // Closing by time leaves an impression without a click, and the popup in between doesn't add a
    // second impression. The tap counts as a click for the second banner only.
    EXPECT_EQ(first->impressions, 1);
    EXPECT_EQ(first->clicks, 0);
    EXPECT_EQ(second->impressions, 1);
    EXPECT_EQ(second->clicks, 1);
}
