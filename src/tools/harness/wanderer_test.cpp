// Somebody who taps, drags, types and lays whatever there is, for hours of his time, with days between them; in the end he wants to
// play a word after all. Not among the tests, for every new screen changes his way. When a lot has changed, let him loose with
// several seeds: what he breaks is a fault, and he says how he came there.
//
//   SEED=7 MINUTES=60 build/check/lexaro-tests --gtest_also_run_disabled_tests --gtest_filter='Wanderer.*'
#include <gtest/gtest.h>

#include "engine/display.h"
#include "engine/hand.h"
#include "engine/input.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "match/core/game_data.h"
#include "platform/foundation/testing.h"

using namespace Lexaro;

namespace {

// The default is only for a variable that isn't set; one that is set to something other than a
// number gives 0, as atoi does.
int Given(const char* name, int otherwise) {
    const char* set = std::getenv(name);
    return set ? std::atoi(set) : otherwise;
}

struct Wanderer : testing::Test, RunningMatch {
    // The choices and points all come from this one generator, so the same seed draws the same
    // numbers. An additional draw anywhere changes everything after it.
    std::mt19937 random{uint32_t(Given("SEED", 1))};
    std::deque<std::string> way;  // the last steps
    std::map<std::string, int> taps;
    int errors = 0;

    Wanderer() { hasRealEconomy = true; }

    // Ten frames a second are enough for him.
    void Pass(double seconds) {
        // Measured by the game's unscaled time and not by counting frames, so frames drawn
        // elsewhere in between don't matter.
        for (double end = Time::Unscaled() + seconds; Time::Unscaled() < end;) Frame(0.1);
    }
    Vec2 Somewhere() {
        const Vec2 size = Screen::Size();
        // The remainder keeps the point on the screen: with a width of 366, x runs from 0 to 365.
        return {float(random() % uint32_t(size.x)), float(random() % uint32_t(size.y))};
    }
    static std::string Place() {
        Service<IPopupsService> popups;
        // An open popup goes before the view beneath it, since it is what he deals with first.
        return popups->IsPopupOpen() ? popups->CurrentPopupName().Str() : Service<INavigationService>()->Current()->ToString();
    }
    static bool Listens(Node* node) {
        // The hit is often on a picture or a label inside a button, so the parents are asked too.
        for (; node; node = node->Parent()) {
            if (!node->GetAll<IPointerClick>().empty() || !node->GetAll<IPointerDown>().empty()) return true;
        }
        return false;
    }
    void Note(const std::string& what) {
        // The place is the one at the time of the note, so a step must be noted before it is done,
        // or it would appear under the screen that it led to.
        way.push_back(Concat(Place(), ": ", what));
        if (way.size() > 12) way.pop_front();
    }
    void Tell(std::string_view what) {
        std::cout << what << ", after these steps:\n";
        for (auto& step : way) std::cout << "    " << step << '\n';
    }
    void Point(Input::Event::Kind kind, Vec2 at) {
        Input::Post({kind, Input::Mouse, at});
        // A frame after each event lets the game handle a press before the release arrives.
        Frame();
    }

    void Press(Key key) {
        Note(Concat("the key ", EnumName(key)));
        Hand::Press(key);
    }
    void Drag() {
        // In here `way` is the distance of the drag and hides the list of steps of the same name.
        const Vec2 from = Somewhere(), way = Somewhere() - from;
        Note("drags");
        Point(Input::Event::Move, from);
        Point(Input::Event::Down, from);
        for (float part : {0.3f, 0.7f, 1.f}) Point(Input::Event::Move, from + way * part);
        Point(Input::Event::Up, from + way);
    }
    // Of what he happens to see, that which he has tapped least.
    void Tap() {
        // The key is how often a node has been tapped, and the map is sorted by it, so its first
        // entry is the least tapped. With counts of 3, 0 and 0, the first node seen with 0 is
        // taken, for try_emplace keeps what is already there.
        std::map<int, std::pair<std::string, Vec2>> seen;
        for (int tries = 0; tries < 12; ++tries) {
            const Vec2 at = Somewhere();
            const auto hits = EventSystem::RaycastAll(at);
            if (hits.empty() || !Listens(hits[0].component->node)) continue;
            const auto node = hits[0].component->node->Path();
            seen.try_emplace(taps[node], node, at);
        }
        // None of the twelve points met anything that can be tapped, so he tries to leave instead.
        if (seen.empty()) return Press(Key::Back);
        auto& [node, at] = seen.begin()->second;
        ++taps[node];
        Note(Concat("taps ", node));
        Point(Input::Event::Move, at);
        Point(Input::Event::Down, at);
        Point(Input::Event::Up, at);
    }
    bool IsHisTurn() { return IsOnBoard() && Manager().State() == BoardManagerStates::READY_SELF_PLAYER && !Board().Tiles.IsBusy; }
    void PlayIfHeCan() {
        // When it isn't his turn or a popup is in front, the step becomes a tap and isn't lost.
        if (!IsHisTurn() || Service<IPopupsService>()->IsPopupOpen()) return Tap();
        Note("lays a word");
        try {
            LayWord(0.5);
        } catch (const Exception&) {
            // A word that can't be laid is no failure while he wanders, just a step that came to
            // nothing.
            return Note("which something prevents");
        }
        Pass(0.5);
        Press(Key::Enter);
        Pass(2);
    }
    void Step() {
        if (Place().starts_with("Quit")) return Press(Key::Back);  // he stays
        // Ten of the sixteen numbers fall to the default and tap. Number 5 nearly always taps as
        // well: only one in 40 of its draws jumps ahead by five hours, about one step in 640.
        switch (random() % 16) {
            case 0: return Press(Key::Back);
            case 1: return Press(Key::Enter);
            case 2: return Drag();
            case 3: return Pass(2);
            case 4: return PlayIfHeCan();
            case 5:
                if (random() % 40) return Tap();
                Note("comes back hours later");
                return Skip(TimeSpan::FromHours(5));
            default: return Tap();
        }
    }

    void Wander() {
        std::map<std::string, int> visits;
        // Takes the count as it stands, so that errors from the way here aren't blamed on the
        // first step.
        errors = Testing::UnheardErrors();
        // The minutes are those of the game's unscaled clock, on which every step takes at least
        // the 0.3 seconds below.
        for (const double end = Time::Unscaled() + 60 * Given("MINUTES", 60); Time::Unscaled() < end;) {
            Step();
            Pass(0.3);
            // Names are cut to 40 characters, so places that differ only after that are counted
            // together.
            ++visits[Place().substr(0, 40)];
            if (std::exchange(errors, Testing::UnheardErrors()) == errors) continue;
            // This marks the test as failed but doesn't end it, so he wanders on and one run can
            // tell of several errors.
            ADD_FAILURE();
            Tell("An error in the log");
        }
        for (auto& [place, count] : visits) std::cout << count << " steps in " << place << '\n';
    }
    // By the keyboard: what is open is closed, and what asks is answered.
    void GoHome() {
        Service<INavigationService> navigation;
        auto isHome = [&] {
            // The lobby alone isn't enough: while it is still moving, lies under a popup or shows
            // the introduction, he goes on trying.
            return navigation->Current()->View == NavigationViews::LOBBY_HOME && !navigation->IsBusy() && !Service<IPopupsService>()->IsPopupOpen() && !Sees("Ftue_VM");
        };
        Tell("He wants to go home");
        for (int tries = 0; !isHome(); ++tries) {
            // Each try is followed by a second, so he gives up after at least 150 seconds of the
            // game's time, with a picture and the place where he is stuck.
            if (tries == 150) {
                Tell("He doesn't come home");
                Shot("lost");
                throw InvalidOperation(Concat("He is lost in ", Place()));
            }
            // The Tap above, which takes no name, hides the inherited one, so that has to be
            // called by its class.
            if (Sees("Guest")) RunningGame::Tap("Guest");
            else if (tries % 8 == 5) PlayIfHeCan();
            else Press(tries % 2 && !Place().starts_with("Quit") ? Key::Enter : Key::Back);
            Pass(1);
        }
    }
    void PlayAWordAfterAll() {
        GoHome();
        Enter(Create()->GameId);
        AwaitTurn();
        ASSERT_TRUE(LayWord());
        Pass(0.5);
        RunningGame::Tap("Play");
        // First the state has to leave his turn. Otherwise AwaitTurn could take the turn that he
        // has just played for the next one, and nobody would have answered.
        Until([] { return Manager().State() != BoardManagerStates::READY_SELF_PLAYER; });
        try {
            AwaitTurn();
        } catch (const Exception&) {
            Shot("unanswered");
            // The new exception names the state and the place, which the one from waiting may not
            // tell.
            throw InvalidOperation(Concat("Nobody answers: ", EnumName(Manager().State()), " in ", Place()));
        }
        EXPECT_EQ(Manager().State(), BoardManagerStates::READY_SELF_PLAYER);
        EXPECT_GE(Board().Tiles.GetTilesOfLayer(TileLayer::BOARD).size(), 4u);
    }
};

}

TEST_F(Wanderer, DISABLED_PlaysInTheEndWhenHeIsNew) {
    WalkTheRoad();
    Begin();
    RunningGame::Tap("NameField");
    Hand::Type("Walter");
    Hand::Press(Key::Enter);
    // The walk begins only when this button is there, after the name has been entered.
    Await("ONBOARDING_play_button");
    Wander();
    PlayAWordAfterAll();
}

TEST_F(Wanderer, DISABLED_PlaysInTheEndWhenAllIsOpen) {
    // Here he doesn't begin as a new player: the settings are made before the start, and gems,
    // coins and level 20 are given after it, before he sets out.
    settings = {{"ftue-flow-config-abtest", "{}"}, {"terms-of-service-feature-enabled", "false"}};
    Start();
    Give("Gems", 500);
    Give("Coins", 5000);
    ReachLevel(20);
    Wander();
    PlayAWordAfterAll();
}
