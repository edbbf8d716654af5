/*
 * Tests the events lobby, the carousel of event cards and the tutorials, mostly in a running game
 * that is operated by taps, drags and skipped time. Scripted events take the place of real ones: a
 * test sets their times, progress and locks, registers them with the lobby service and then reads
 * the tiles. Events that change silently are picked up after time has passed, while a new run is
 * announced by a domain event. Two plain tests check the spreading of recommendations and the
 * choice of tutorials without starting a game.
 */
#include <gmock/gmock.h>

#include "app/startup/testing.h"
#include "engine/hand.h"
#include "engine/scroll_rect.h"
#include "framework/assets/api/localization_service.h"
#include "framework/binders/snapping_scrollers.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "modes/api/mode_popups.h"
#include "modes/events/event_cards.h"
#include "modes/events/events_lobby_service.h"
#include "platform/foundation/testing.h"

using namespace Lexaro;
using testing::ElementsAre, testing::HasSubstr;

namespace {

// An event in the events lobby, whose state the test sets.
struct ScriptedEvent : ILobbyEvent {
    LobbyEventId id;
    bool locked = false;
    Ref<EventConfigModel> config = Make<EventConfigModel>();
    int taps = 0;

    explicit ScriptedEvent(LobbyEventId id) : id(id) {}
    // Lets the event run between two times, which are relative to now.
    void RunBetween(double fromHours, double toHours, int progress = 0) {
        // Server time is the base, so a window stays fixed once set, and skipping the game's time
        // moves the event through it.
        const DateTime now = Clock::Instance()->ServerTime();
        config->TimerModel =
            Make<TimerModel>(now.Add(TimeSpan::FromHours(fromHours)), now.Add(TimeSpan::FromHours(toHours)));
        // Progress is out of 10: a value of 4 is shown as 4/10, and 10 means finished.
        config->ProgressModel = Make<ProgressModel>(progress, 10);
        config->Reward = Make<AssetConfig>("gem", "ui/common.ab");
    }

    EventFeatureModel GetEventFeatureModel() const override { return {id, "scripted"}; }
    FeatureLocks FeatureLock() const override { return FeatureLocks::SHOWDOWN; }
    bool IsConfigEnabled() const override { return true; }
    bool IsLocked() const override { return locked; }
    // Reads the timer, which these tests set in RunBetween, so that has to be called before the
    // event is registered. An event that hasn't started yet already has a model; one that is over
    // has none.
    bool ExistsModel() const override { return !config->TimerModel->HasExpired(); }
    Ref<EventConfigModel> GetEventConfigModel() override { return config; }
    Text GetDescriptionText() const override { return "Quick games against one opponent"; }
    // Stays true for Duels however often the tile is seen. When the New mark disappears, the lobby
    // must have remembered the visit itself.
    bool GetIsNew() const override { return id == LobbyEventId::Duels; }
    int NumberOfPendingRewards() const override { return config->RewardsPendingToCollect; }
    // Counts the taps that reach the event, so a test can tell them from taps that the lobby
    // handles on its own.
    void OnActiveClicked(EventsLobbyContainerId) override { ++taps; }
};

struct Events : testing::Test {
    using enum LobbyEventId;
    // The events are declared before the game and are therefore destroyed after it. The lobby
    // service keeps plain pointers to them, so they have to outlive the game.
    ScriptedEvent duels{Duels};
    ScriptedEvent gauntlet{PuzzlePath};
    ScriptedEvent adventures{Adventures};
    ScriptedEvent showdown{Showdown};
    ScriptedEvent masters{Masters};
    ScriptedEvent education{Education};
    RunningGame game;
    // Declared after the game, so that it is constructed when the game already exists.
    Service<IPopupsService> popups;

    // The names of the tiles that a section shows, without the prefix EventCard.
    static std::vector<std::string> Tiles(std::string_view section) {
        std::vector<std::string> names;
        for (auto* tile : Hand::Find(Concat(section, "/Body/Tiles")).Children()) {
            // The size of the literal includes its terminating zero, hence the subtraction: 10 - 1
            // = 9 characters are cut, and EventCardDuels becomes Duels.
            if (tile->ActiveSelf()) names.push_back(Concat(tile->name).substr(std::size("EventCard") - 1));
        }
        return names;
    }
    void ScrollDown(std::string_view list, float by) {
        auto content = Hand::Find(list).Get<ScrollRect>()->content;
        content->anchoredPosition = Vec2(0, by);
        // Gives the list time to settle before the next tap looks for a node.
        game.Wait(0.6);
    }
    // Turns the carousel to the first card of this kind.
    void TurnTo(EventCardBase::ViewTemplate kind) {
        auto& cards = Service<IEventCardService>()->Cache();
        // The position in the cache serves as the index in the carousel. The kind must be present,
        // since a failed search would give an index one past the last card.
        const auto card = std::ranges::find(cards, kind, [](auto& each) { return each->Template; });
        Hand::Find("Carousel")
            .GetFirstInChildren<InfiniteScroller>()
            ->GoToIndex(int(card - cards.begin()), /*tween=*/true);
        game.Wait(0.6);
    }
    void AwaitAndClose(std::string_view popup) {
        game.WaitUntil([&] { return popups->CurrentPopupName() == popup; });
        Hand::Press(Key::Back);
        // Waiting until the popup has gone keeps the next tap from landing on it.
        game.AwaitNoPopup();
    }
};

}

TEST_F(Events, TilesShowTheCurrentStateOfTheirEvents) {
    // The settings have to be in place before the game starts and the lobby service reads its
    // configuration.
    game.settings["events-lobby-containers-v2-configuration"] = R"(["PromotedGame", "AllGames"])";
    game.settings["events-lobby-promoted-event-configuration"] = R"(["Showdown", "Duels", "Adventures"])";
    // The list contains Duels twice and once in lower case. The tiles expected below show Duels at
    // most once, and the log must stay free of errors.
    game.settings["events-lobby-all-games-configuration"] =
        R"(["Showdown", "Education", "Masters", "duels", "Duels", "PuzzlePath", "Duels", "Adventures", )"
        R"("DailyPuzzle"])";
    game.Start();
    game.AwaitNode("PuzzleCard");
    Testing::HeardLog log;
    // The times are in hours from now.
    duels.RunBetween(-1, 2);
    adventures.RunBetween(-1, 50, /*progress=*/4);
    gauntlet.RunBetween(1, 30);
    showdown.RunBetween(-1, 9);
    masters.RunBetween(-1, 99, /*progress=*/10);
    education.RunBetween(-1, 99, /*progress=*/10);
    showdown.locked = true;
    masters.config->RewardsPendingToCollect = 2;
    // Registering replaces an event that the game itself may have registered under the same id. It
    // is done before the tab is opened, because an open lobby doesn't take in new events.
    // DailyPuzzle has no scripted event here.
    for (auto* event : {&duels, &gauntlet, &adventures, &showdown, &masters, &education}) {
        Service<IEventsLobbyService>()->RegisterLobbyEventService(*event);
    }
    // Registration alone doesn't update the footer. This event does, and the two rewards of
    // Masters are enough for the alert.
    PendingEventRewardsChangedEvent::Raise();
    game.Wait(0.5);
    EXPECT_TRUE(game.IsShown("EventsTab/Alert"));

    game.Tap("EventsTab");
    game.Tap("Promoted/Body/Tiles/EventCardDuels");
    EXPECT_EQ(duels.taps, 1);
    EXPECT_TRUE(game.IsShown("Promoted/Body/Tiles/EventCardDuels/New"));

    // Once the player has seen a tile, it isn't new any more.
    game.Tap("HomeTab");
    game.Wait(0.5);
    game.Tap("EventsTab");
    game.Wait(0.5);
    EXPECT_FALSE(game.IsShown("Promoted/Body/Tiles/EventCardDuels/New"));
    // Masters comes first with rewards to collect, then the running Adventures. The finished
    // Education, PuzzlePath, which hasn't started, and the locked Showdown follow further down.
    // Duels is missing here because it is the promoted tile.
    EXPECT_THAT(Tiles("AllGames"),
        ElementsAre("Masters", "Adventures", "DailyPuzzle", "Education", "PuzzlePath", "Showdown", "None"));
    EXPECT_THAT(game.TextOf("EventCardMasters"), HasSubstr("Collect"));
    EXPECT_THAT(game.TextOf("EventCardAdventures"), HasSubstr("4/10"));
    EXPECT_THAT(game.TextOf("EventCardDailyPuzzle"), HasSubstr("A new puzzle every day"));

    ScrollDown("EventsLobbyV2/List", 1000);
    // The start was set one hour ahead, and a little of that has passed since, so the remaining
    // time is shown as 59 minutes.
    EXPECT_THAT(game.TextOf("EventCardPuzzlePath"), HasSubstr("Starts in 59m"));
    game.Tap("EventCardPuzzlePath");
    game.Tap("EventCardShowdown");
    AwaitAndClose("LockedShowdownPopupContent");
    // Neither tap reaches its event: PuzzlePath hasn't started, and the locked Showdown opens its
    // popup instead.
    EXPECT_EQ(gauntlet.taps + showdown.taps, 0);

    // The duels end and the gauntlet begins, although no event tells the lobby.
    game.Skip(TimeSpan::FromHours(3));
    game.Wait(0.5);
    // Three hours later, Duels, which ended after two, has lost its promoted place to Adventures,
    // which runs for 50. PuzzlePath began after one hour and moves up among the other games, where
    // Duels now appears as well.
    EXPECT_THAT(Tiles("Promoted"), ElementsAre("Adventures"));
    EXPECT_THAT(Tiles("AllGames"),
        ElementsAre("Masters", "PuzzlePath", "DailyPuzzle", "Education", "Duels", "Showdown"));
    EXPECT_THAT(game.TextOf("EventCardDuels"), HasSubstr("Back soon"));

    duels.RunBetween(0, 2);
    // The new times alone are not announced, so the change is raised by hand. The New mark returns
    // although the player saw the tile during the previous run.
    LobbyEventChangedEvent::Raise(Duels);
    game.WaitUntil([&] { return game.IsShown("EventCardDuels/New"); });
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(Events, TheCarouselTurnsAndItsCardsOpenPopups) {
    game.Start();
    Testing::HeardLog log;
    game.AwaitNode("CarouselRECOMMENDED");
    auto& cards = Service<IEventCardService>()->Cache();
    auto isRecommendation = [](auto& card) {
        return card->Template == EventCardBase::ViewTemplate::RECOMMENDED;
    };
    // A third opponent is shown as the match of the day.
    EXPECT_EQ(std::ranges::count_if(cards, isRecommendation), 2);

    ScrollDown("Home/Games", 2000);
    TurnTo(EventCardBase::ViewTemplate::QUEST);

    auto& row = *Hand::Find("Carousel").GetFirstInChildren<InfiniteScroller>();
    const int before = row.CurrentIndex();
    // Drags to the left by 60% of the x of the row's middle: with the middle at 500, that is 300.
    // The test expects just a different index, not a particular card.
    Hand::Drag(row.node->Path(), {Hand::Middle(*row.node).x * -0.6f, 0}, 30);
    game.Wait(1);
    EXPECT_NE(row.CurrentIndex(), before);

    TurnTo(EventCardBase::ViewTemplate::MULTIPLAYER);
    game.Tap("CarouselMULTIPLAYER");
    AwaitAndClose("Multiplayer_CustomMatch_Popup");

    Service<IPopupsService>()->OpenPopup(
        Service<IDynamicContentRuleService>()->GetRegisteredPopup("InfoPopupDuels"));
    AwaitAndClose("InfoDuelsPopupContent");

    // Counts the calls of the close callback: going back must run it exactly once.
    int closedCount = 0;
    popups->OpenPopup(DuelsEventOverPopup([&] { ++closedCount; }));
    AwaitAndClose("DuelsEventOverPopupContent");
    EXPECT_EQ(closedCount, 1);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(Events, ARefreshedCardKeepsItsArtAndIsTranslated) {
    game.Start();
    game.ReachLevel(4);
    game.AwaitNode("CarouselSHOWDOWN");
    TurnTo(EventCardBase::ViewTemplate::DYNAMIC_CONTENT);
    // The art has to be there before the refresh. Otherwise the check afterwards could pass
    // through a first load that finished late.
    game.AwaitNode("CarouselDYNAMIC_CONTENT/Art/Logo/Logo");

    Service<IEventCardService>()->Refresh();
    game.Wait(1);
    EXPECT_TRUE(game.IsShown("CarouselDYNAMIC_CONTENT/Art/Logo/Logo"));

    // No callback is passed, so the test polls the card until the translated text appears, without
    // restarting the game.
    Service<ILocalizationService>()->ChangeLocale(GameLocale::French, nullptr);
    game.WaitUntil([&] { return game.TextOf("CarouselSHOWDOWN").ends_with("Joue et monte au sommet"); });
}

TEST(EventCards, RecommendationsWithTheSameReasonAreSpreadOut) {
    // Each letter stands for a player who is recommended for this reason.
    for (auto [given, spread] :
        {std::pair{"AAABBC", "ABABAC"}, {"AAA", "AAA"}, {"BAAAA", "ABAAA"}, {"", ""}}) {
        std::vector<Ref<FriendsModuleUser>> users;
        // The view ends before the terminating zero, so an empty string gives no users and must
        // come back empty.
        for (char reason : std::string_view(given)) {
            users.emplace_back(Make<FriendsModuleUser>())->Reason = MatchReason(reason);
        }
        std::string spreadReasons;
        for (auto& user : SpreadByReason(users)) spreadReasons += char(user->Reason);
        // Equal reasons are kept apart as far as their numbers allow. Three A, two B and one C
        // alternate completely as ABABAC. With four A and one B, the B can separate just the first
        // A from the rest, which gives ABAAA.
        EXPECT_EQ(spreadReasons, spread);
    }
}

TEST(EventsGuide, TheWelcomeComesFirstAndThenOneFeatureAtATime) {
    using enum FtueSequences;
    // The two sequences for players over level 5 are marked as played, which leaves their
    // counterparts for lower levels to be chosen.
    std::set played{EVENTSLOBBY_D_LEVELOVER5_WELCOME, EVENTSLOBBY_E_LEVELOVER5_DUELSCARD};
    auto isActive = [](LobbyEventId id) { return id != LobbyEventId::Adventures; };
    auto isAvailable = [&](FtueSequences sequence) { return !played.contains(sequence); };
    auto choose = [&](bool secondLayout) {
        return EventsLobbyFtueController::ChooseSequences(secondLayout, isActive, isAvailable);
    };

    // The first layout gives the welcome and an introduction together. Adventures comes first in
    // its table but isn't active, so the choice falls on Duels.
    EXPECT_THAT(choose(/*secondLayout=*/false),
        ElementsAre(EVENTSLOBBY_A_LEVELUNDER5_WELCOME, EVENTSLOBBY_B_LEVELUNDER5_UNLOCKEDDUELS));

    // The second layout gives one sequence per call. Marking it as played uncovers the next: the
    // welcome, then Duels, then the gauntlet, because Adventures is passed over as inactive.
    for (auto next : {EVENTSLOBBY_WELCOME, EVENTSLOBBY_DUELS_UNLOCKED, EVENTSLOBBY_GAUNTLET_UNLOCKED}) {
        EXPECT_THAT(choose(/*secondLayout=*/true), ElementsAre(next));
        played.insert(next);
    }
}

TEST_F(Events, TheGuideShowsAWelcomeAndThenTheOpenEvents) {
    game.settings["tutorials-enabled"] = "true";
    game.Start();
    duels.RunBetween(-1, 2);
    Service<IEventsLobbyService>()->RegisterLobbyEventService(duels);

    // Each text needs its own visit, since the second layout shows the welcome alone and starts
    // the introductions on a later opening.
    for (auto* text : {"where events live", "Duels are open"}) {
        game.Tap("EventsTab");
        game.WaitUntil(
            [&] { return game.IsShown("Ftue_VM") && game.TextOf("Ftue_VM").find(text) != std::string::npos; },
            5);
        // Completes the step on screen, so that the sequence isn't offered again when the tab is
        // reopened.
        Service<ITriggerService>()->FtueNextStep();
        game.Tap("HomeTab");
        game.Wait(0.5);
    }
}
