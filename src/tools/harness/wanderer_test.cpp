// Somebody who taps, drags and types whatever there is. Not among the tests, for every new screen changes his way. When a lot
// has changed, let him loose with several seeds: what he breaks is a fault, and he says how he came there.
//
//   SEED=7 STEPS=500 build/check/lexaro-tests --gtest_also_run_disabled_tests --gtest_filter=Wanderer.DISABLED_BreaksNothing
#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/input.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "platform/foundation/testing.h"

using namespace Lexaro;

namespace {

int Given(const char* name, int otherwise) {
    const char* set = std::getenv(name);
    return set ? std::atoi(set) : otherwise;
}

struct Wanderer : testing::Test, RunningGame {
    std::mt19937 random{uint32_t(Given("SEED", 1))};
    std::deque<std::string> way;  // the last steps

    Vec2 Somewhere() {
        const Vec2 size = Screen::Size();
        return {float(random() % uint32_t(size.x)), float(random() % uint32_t(size.y))};
    }
    static std::string Place() {
        Service<IPopupsService> popups;
        return popups->IsPopupOpen() ? popups->CurrentPopupName().Str() : Service<INavigationService>()->Current()->ToString();
    }
    static bool Listens(Node* node) {
        for (; node; node = node->Parent()) {
            if (!node->GetAll<IPointerClick>().empty() || !node->GetAll<IPointerDown>().empty()) return true;
        }
        return false;
    }
    void Note(const std::string& what) {
        way.push_back(Concat(Place(), ": ", what));
        if (way.size() > 10) way.pop_front();
    }
    void Point(Input::Event::Kind kind, Vec2 at) {
        Input::Post({kind, Input::Mouse, at});
        Frame();
    }

    void Press(Key key) {
        Note(Concat("the key ", EnumName(key)));
        Hand::Press(key);
    }
    void Drag() {
        const Vec2 from = Somewhere(), way = Somewhere() - from;
        Note("drags");
        Point(Input::Event::Move, from);
        Point(Input::Event::Down, from);
        for (float part : {0.3f, 0.7f, 1.f}) Point(Input::Event::Move, from + way * part);
        Point(Input::Event::Up, from + way);
    }
    void Tap() {
        for (int tries = 0; tries < 30; ++tries) {
            const Vec2 at = Somewhere();
            const auto hits = EventSystem::RaycastAll(at);
            if (hits.empty() || !Listens(hits[0].component->node)) continue;
            Note(Concat("taps ", hits[0].component->node->Path()));
            Point(Input::Event::Move, at);
            Point(Input::Event::Down, at);
            return Point(Input::Event::Up, at);
        }
        Press(Key::Back);
    }
    void Step() {
        if (Place().starts_with("Quit")) return Press(Key::Back);  // he stays
        switch (random() % 14) {
            case 0: return Press(Key::Back);
            case 1: return Press(Key::Enter);
            case 2: return Drag();
            case 3: return Wait(1.5);
            default: return Tap();
        }
    }
};

}

TEST_F(Wanderer, DISABLED_BreaksNothing) {
    Start();
    Give("Gems", 500);
    Give("Coins", 5000);
    ReachLevel(14);
    std::map<std::string, int> visits;
    for (int left = Given("STEPS", 300), errors = Testing::UnheardErrors(); left > 0; --left) {
        Step();
        Wait(0.3);
        ++visits[Place().substr(0, 40)];
        if (std::exchange(errors, Testing::UnheardErrors()) == errors) continue;
        ADD_FAILURE() << "An error in the log, after these steps:";
        for (auto& step : way) std::cout << "    " << step << '\n';
    }
    for (auto& [place, count] : visits) std::cout << count << " steps in " << place << '\n';
}
