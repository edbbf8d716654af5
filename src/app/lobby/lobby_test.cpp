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
    std::vector<UIAnalyticsModel> all;
    void TrackUI(const UIAnalyticsModel& event) override { all.push_back(event); }
    std::string Last() const {
        return Concat(all.back().InteractionObject, ' ', all.back().ScreenSection, ' ', all.back().FlowName);
    }
};

struct Lobby : LobbyTest {
    Ref<Reports> reports = Make<Reports>();

    void SetUp() override { settings["home-lobby-enabled"] = "true"; }
    void StartAtHome() {
        LobbyTest::StartAtHome();
        CommonServiceFactory::Register<IAnalyticsEventApi>(reports);
    }
    static Node& Add(std::string_view json) {
        return Template::Parse(json)->Instantiate(&Hand::Find("Lobby"));
    }
    template <class T>
    static T Read(Node& node, const char* field) {
        return Observer(node.Get<ObservableBehaviour>(), field).GetValue<T>();
    }
};

}

TEST(LobbyPanelData, SlidesInFromTheSideOfItsTab) {
    using enum LobbyPanelState;
    struct {
        LobbyPanelState state;
        NavigationViews from, to;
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

    Hand::Press(Key::Back);
    Wait(0.5);
    EXPECT_EQ(Service<IPopupsService>()->CurrentPopupName(), "QuitAppPopupContent");
    Shot("quit");
    Hand::Press(Key::Back);
    AwaitNoPopup();
}

TEST_F(Lobby, ClosingTheWindowAsksFirstIfAGameWouldBeLost) {
    StartAtHome();
    navigation->Navigate(GAME_ARENA_DUELS, NewGame()->GameId);
    AwaitMatchOpening();
    board->intro(true);
    Wait(0.3);

    for (int click = 0; click < 2; ++click) Display::CloseButton();  // a double click
    AwaitPopup("QuitAppPopupContent");
    Look("quit-duel");
    EXPECT_EQ(Service<IPopupsService>()->PopupCount(), 1);
    EXPECT_EQ(Reads("Message"), "What you have begun here would be lost.");
    EXPECT_FALSE(App::Quitting());

    // The player closes the window once more, and means it.
    Wait(0.5);
    Display::CloseButton();
    EXPECT_TRUE(App::Quitting());

    // At home, nothing would be lost.
    Quit();
    StartAtHome();
    ASSERT_FALSE(App::Quitting());
    Display::CloseButton();
    EXPECT_TRUE(App::Quitting());
}

TEST_F(Lobby, TabsWorkBeforeTheLevelsAreLoaded) {
    struct Levels : QuietLevels {
        bool CheckLevelup() override { return false; }
    };
    StartAtHome();
    navigation->Navigate(LOBBY_STORE);
    Wait(0.5);
    CommonServiceFactory::Register<ILevelUpService>(Make<Levels>());
    Service<IDeepLinkService>()->SetPaused(true);  // as during the program's start

    navigation->Navigate(LOBBY_HOME);
    Wait(0.5);
    Tap("StoreTab");
    Until([&] { return navigation->Current()->View == LOBBY_STORE; }, 1);
}

TEST_F(Lobby, NoLevelUpIsShownWhileAMatchOpens) {
    struct Levels : QuietLevels {
        int asked = 0;
        bool CheckLevelup() override { return true; }
        bool ShowLevelup(Answer<LevelUpResult> shown) override {
            ++asked;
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
    EXPECT_EQ(levels->asked, 0);

    Service<IPopupsService>()->DestroyAllPopups();
    navigation->NavigateToGame(game);
    AwaitMatchOpening();
    Wait(3);  // the match is still opening
    EXPECT_EQ(levels->asked, 0);
    board->intro(true);
}

TEST_F(Lobby, OutdatedClientsGetTheClassicVersion) {
    settings["home-lobby-min-client-version"] = "99.0.0";
    StartAtHome();
    EXPECT_TRUE(Scene::Named("Lobby") && !Scene::Named("Lobby2"));
    Look("classic-home");
    for (auto [tab, view] : {std::pair{"StoreTab", LOBBY_STORE}, {"HomeTab", LOBBY_HOME}}) {
        Tap(tab);
        Look(Concat("classic-", tab));
        EXPECT_EQ(navigation->Current()->View, view);
    }

    int asked = 0;
    Service<GlobalPopupManager>()->Add(POPUP_START_GAME_MODE_SELECTION, [&](auto&, auto) { ++asked; });
    Tap("NewGame");
    Until([&] { return asked == 1; });
    EXPECT_EQ(reports->Last(), "new_game_button center home_lobby_interaction");
}

TEST_F(Lobby, ServerSettingsDefineTheButtons) {
    settings["home-lobby-footer-buttons"] = R"({"HomeLobbyButtons": [
        {"TopLevelRoute": "HOME_LOBBY", "AssetBundle": "ui/common.ab", "Image": "play", "Text": "LOBBY_NEW_GAME"}, null,
        {"TopLevelRoute": 112, "AssetBundle": "ui/common.ab", "Image": "cart", "AnalyticsInteractionObject": "shop", "FeatureLock": "?"}]})";
    settings["home-lobby-header-buttons"] = R"({"HomeLobbyButtons": [
        {"TopLevelRoute": "POPUP", "TopLevelRouteData": "POPUP_QUIT_APPLICATION", "AssetBundle": "ui/common.ab", "Image": "close", "GameObjectName": "Leave"}]})";
    settings["home-lobby-new-games-buttons"] = R"({"HomeLobbyButtons": [
        {"TopLevelRoute": "GEM_STORE", "AssetBundle": "ui/common.ab", "Image": "cart", "Text": "FOOTER_STORE", "GameObjectName": "ToStore"},
        {"TopLevelRoute": "CHALLENGES", "AssetBundle": "ui/common.ab", "Image": "target", "Text": "FOOTER_QUESTS", "GameObjectName": "ToQuests"}]})";
    StartAtHome();

    HomeLobbyPipCardsLoadedEvent::Raise(3);
    Frame();
    Shot("buttons");
    EXPECT_EQ(Reads("BTN_HOME_LOBBY"), "New game | 3");
    EXPECT_TRUE(Read<bool>(Hand::Find("BTN_HOME_LOBBY"), "_selected"));

    Tap("BTN_SHOP_GEMS");
    Until([&] { return Place() == "LOBBY/LOBBY_STORE/GemStore"; });
    EXPECT_EQ(reports->Last(), "shop footer_1 footer_menu_interaction");
    EXPECT_TRUE(Read<bool>(Hand::Find("BTN_SHOP_GEMS"), "_selected"));
    EXPECT_FALSE(Read<bool>(Hand::Find("BTN_HOME_LOBBY"), "_selected"));

    navigation->Navigate(POPUP_START_GAME_MODE_SELECTION);
    Look("new-game-buttons");
    Tap("ToQuests");
    auto isAtQuests = [&] {
        return navigation->Current()->View == LOBBY_CHALLENGES && !Service<IPopupsService>()->IsPopupOpen();
    };
    Until(isAtQuests, 3);
    navigation->Navigate(LOBBY_HOME);

    Tap("Leave");
    Until([] { return Service<IPopupsService>()->IsPopupOpen(); });
}

TEST_F(Lobby, TheHomeTabCountsWaitingMatches) {
    StartAtHome();
    Tap("StoreTab");
    Wait(0.5);
    EXPECT_EQ(Reads("HomeTab"), "Home");
    NewGame();
    Until([] { return Reads("HomeTab") == "Home | 1"; }, 1);
}

TEST_F(Lobby, ComingHomeFetchesTheGamesAtMostEveryTwelveSeconds) {
    struct Triggers : QuietTriggers {
        std::string offered;
        bool CheckTriggers(const std::vector<Text>& triggers, Answer<bool>, bool, bool) override {
            if (triggers.size() > 1) offered += triggers.back() + " ";
            return false;
        }
    };
    settings["lexaro-express-enabled"] = "false";
    StartAtHome();
    auto triggers = Make<Triggers>();
    CommonServiceFactory::Register<ITriggerService>(triggers);
    int fetched = 0;
    auto counting =
        DomainEvents::RegisterDomainEventHandler<GamesListUpdatedEvent>([&](auto&) { ++fetched; });
    // Comes home after so many seconds elsewhere, and returns how often the client fetches the games then.
    auto comeHomeAfter = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) Frame(1);
        navigation->Navigate(LOBBY_HOME);
        Wait(0.3);
        return std::exchange(fetched, 0);
    };

    EXPECT_EQ(comeHomeAfter(5), 0);
    EXPECT_EQ(comeHomeAfter(8), 1);
    EXPECT_EQ(comeHomeAfter(5), 0);
    EXPECT_EQ(triggers->offered, "RETURN_TO_LOBBY RETURN_TO_LOBBY RETURN_TO_LOBBY ");
}

TEST_F(Lobby, PanelsLoadWhenShownAndUnloadForAMatch) {
    StartAtHome();
    auto& panel = Add(R"({"name": "Store", "LobbyPanelVM": {}})");
    auto data = Make<LobbyPanelData>(
        AssetConfig("Card", "ui/common.ab"), LOBBY_STORE, std::vector{LOBBY_STORE, LOBBY_HOME});
    panel.Get<LobbyPanelVM>()->Bind(data);
    EXPECT_FALSE(panel.ActiveSelf());

    data->ChangeState(LobbyPanelState::SLIDE_IN, Make<NavigationModel>(LOBBY_STORE), LOBBY_HOME, false);
    EXPECT_EQ(panel.Rect()->anchoredPosition->x, -Hand::Find("Lobby").Rect()->Size().x);
    Wait(0.4);
    EXPECT_EQ(panel.Rect()->anchoredPosition->x, 0);
    EXPECT_TRUE(panel.Find("Card"));

    data->ChangeState(LobbyPanelState::SLIDE_OUT, Make<NavigationModel>(LOBBY_HOME), LOBBY_STORE, false);
    Wait(0.4);
    EXPECT_FALSE(panel.ActiveSelf());

    navigation->NavigateToGame(NewGame());
    Frame();
    EXPECT_FALSE(panel.Find("Card"));
}

TEST_F(Lobby, AnInterruptedColourFadeEndsAtItsTarget) {
    StartAtHome();
    Node& lobby = Hand::Find("Lobby");
    auto color = [&]() -> Color { return lobby.Find("Backdrop/Lower")->Get<UIGradient>()->_bottomLeftColor; };
    navigation->Navigate(LOBBY_CHALLENGES);
    EXPECT_GT(Hand::Find("Panels/Panel").Rect()->anchoredPosition->x, 0)
        << "The panel comes from the side on which its tab lies";
    Wait(0.5);
    const Color quests = color();
    auto isQuests = [&] {
        const float difference =
            std::abs(color().r - quests.r) + std::abs(color().g - quests.g) + std::abs(color().a - quests.a);
        return difference < 0.01f;
    };

    navigation->Navigate(LOBBY_HOME);
    Wait(0.5);
    EXPECT_FALSE(isQuests());

    navigation->Navigate(LOBBY_CHALLENGES);
    Frame();
    lobby.SetActive(false);
    Frame();
    lobby.SetActive(true);
    EXPECT_TRUE(isQuests()) << color().a;
}

TEST_F(Lobby, AFadedBackgroundIsReplacedByTheNext) {
    StartAtHome();
    auto& both = Add(R"({"children": [
        {"name": "Next", "Image": {"sprite": "ui/common/glow"}},
        {"name": "Shown", "Image": {"sprite": "ui/common/panel"}, "CanvasGroup": {}, "LobbyBGFade": {"_next": "../Next"},
         "Tweener": {"_startSequenceOnEnable": true, "_tweenerSequences": [
             {"duration": 0.3, "tweenTypeValues": [["CanvasGroupAlpha", 0]], "onCompleteObserver": {"vm": ".:LobbyBGFade", "field": "_onTweenEnd"}}]}}]})");
    auto& shown = *both.Find("Shown");

    Wait(0.2);
    EXPECT_LT(*shown.Get<CanvasGroup>()->alpha, 1);
    Wait(0.3);
    EXPECT_EQ(*shown.Get<CanvasGroup>()->alpha, 1);
    EXPECT_EQ(*shown.Get<Image>()->sprite, *both.Find("Next")->Get<Image>()->sprite);
}

TEST_F(Lobby, TheClassicFooterHighlightsATabUntilItIsTapped) {
    struct Rules : IDynamicConfigService {
        std::vector<Ref<DynamicConfigModel>> Read(Type type, const RecordType&, bool) override {
            if (type != Type::LOBBY_FOOTER_CONFIG) return {};
            auto hint = Make<LobbyFooterConfig>();
            hint->FeatureId = 7;
            hint->Rule = Make<DynamicContentRule>(Make<LocalTriggerDTO>());
            hint->PanelID = FooterTab::STORE;
            hint->Highlight = true;
            return {hint};
        }
    };
    StartAtHome();
    CommonServiceFactory::Register<IDynamicConfigService>(Make<Rules>());
    Service<LobbyFooterConfigService>()->Initialize();
    int conversions = 0;
    auto counting =
        DomainEvents::RegisterDomainEventHandler<DynamicConversionEvent>([&](auto&) { ++conversions; });
    auto& footer = Add(R"({"LobbyFooterVM": {"Tabs": ["Store", "Home", "Arena"]}, "children": [
        {"name": "Store", "LobbyFooterTabVM": {"PanelId": "STORE"}}, {"name": "Home", "LobbyFooterTabVM": {"PanelId": "HOME"}},
        {"name": "Arena", "LobbyFooterTabVM": {"PanelId": "FASTPLAY"}}]})");
    auto& store = *footer.Find("Store");
    auto& arena = *footer.Find("Arena");
    auto tap = [&](FooterTab tab) { Read<Action<FooterTab>>(footer, "_onTabClick")(tab); };

    Wait(0.3);
    EXPECT_TRUE(Read<bool>(store, "_highlightEnabled"));
    // The selected tab takes 0.33, each of the others 0.1675. Together they fill the row.
    EXPECT_FLOAT_EQ(arena.Rect()->anchorMin->x, (0.1675f + 0.33f) / 0.665f);
    Service<LobbyBadgeService>()->IncrementBadge(LOBBY_ARENA);
    EXPECT_TRUE(Read<bool>(arena, "_badgeEnabled"));

    LobbyFooterCounterChangeEvent::Raise(FooterTab::STORE, 2);
    tap(FooterTab::STORE);
    tap(FooterTab::FASTPLAY);  // ignored, because it comes too soon after the other tap
    Wait(0.3);
    EXPECT_EQ(navigation->Current()->View, LOBBY_STORE);
    EXPECT_EQ(reports->Last(), "store_tab_pip footer home_lobby_2_interaction");
    EXPECT_FLOAT_EQ(store.Rect()->anchorMax->x, 0.33f / 0.665f);
    EXPECT_FALSE(Read<bool>(store, "_highlightEnabled"));
    EXPECT_EQ(conversions, 1);
}

TEST_F(Lobby, WithoutAlbumsTheClassicTabOpensTileStyles) {
    settings["home-lobby-enabled"] = "false";
    settings["collections-enabled"] = "false";
    settings["FeatureAccessPointLocation_META"] = R"("FOOTER")";
    StartAtHome();
    Look("classic-lobby");
    EXPECT_FALSE(Sees("RoomsTab"));
    Tap("AlbumsTab");
    Await("VanityLobby/List");
    Look("classic-tiles");
    Tap("FriendsTab");
    Until([] { return Service<IPopupsService>()->IsPopupOpen(); });
    Look("classic-friends");
}

TEST_F(Lobby, ABannerClosesAfterItsTimeOrWhenTapped) {
    struct Promo : DynamicEventPromoModel {
        int seen = 0, followed = 0;
        void OnImpression() override { ++seen; }
        void CTAButtonClick() override { ++followed; }
    };
    struct Promos : IDynamicEventPromoService {
        std::vector<Ref<DynamicEventPromoModel>> all;
        std::vector<Ref<DynamicEventPromoModel>> GetEventPromos(std::string_view) const override {
            return all;
        }
        std::vector<Ref<DynamicEventPromoModel>> GetAll() const override { return {}; }
        Ref<DynamicEventPromoModel> GetPromoModelById(int /*featureId*/) const override { return nullptr; }
    };
    auto promos = Make<Promos>();
    auto substitute = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([&](auto& e) {
        if (e.State == StartupState::REGISTER_SERVICES_EXIT) {
            CommonServiceFactory::Register<IDynamicEventPromoService>(promos);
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
    promos->all = {first, second};
    promos->OnUpdate.Raise();

    Wait(2);
    Service<IPopupsService>()->OpenPopup(
        Make<PopupConfig>("RestoreTransactionPopupContent", "popups/profile.ab"));
    Wait(6);  // while the popup covers the banner, its time doesn't run
    Hand::Press(Key::Back);
    Wait(2);
    Look("banner");
    EXPECT_EQ(Reads("Bubble"), "Gems on offer");

    Wait(2);
    EXPECT_EQ(Reads("Bubble"), "A new puzzle");
    Tap("Bubble/Body/Card");
    Wait(1);
    EXPECT_FALSE(Sees("Bubble/Body"));
    EXPECT_EQ(first->seen, 1);
    EXPECT_EQ(first->followed, 0);
    EXPECT_EQ(second->seen, 1);
    EXPECT_EQ(second->followed, 1);
}
