// Somebody who taps, drags, types and lays whatever there is, for hours of his time, while days pass, the connection breaks, the
// server dies and links arrive; again and again he comes home and wants to play a word after all. Not among the tests, for
// every new screen changes his way. When a lot has changed, let him loose with several seeds: what he breaks is a fault, and
// he says how he came there.
//
//   SEED=7 STEPS=8000 build/check/lexaro-tests --gtest_also_run_disabled_tests --gtest_filter='Wanderer.*'
#include <gtest/gtest.h>

#include "app/lobby/api/enums/lobby.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/input.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "match/board/testing.h"
#include "match/core/game_data.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/testing.h"
#include "platform/games/api/deep_link_service.h"

using namespace Lexaro;

namespace {

int Given(const char* name, int otherwise) {
    const char* set = std::getenv(name);
    return set ? std::atoi(set) : otherwise;
}

struct Wanderer : testing::Test, RunningMatch {
    std::mt19937 random{uint32_t(Given("SEED", 1))};
    std::map<std::string, int> taps;
    std::map<std::string, int> silent;  // taps on what has never answered; -1 for what has
    int errors = 0;
    double online = 0;  // when the connection comes back

    // Ten frames a second are enough for him.
    void Pass(double seconds) {
        for (double end = Time::Unscaled() + seconds; Time::Unscaled() < end;) Frame(0.1);
    }
    Vec2 Somewhere() {
        const Vec2 size = Screen::Size();
        return {float(random() % uint32_t(size.x)), float(random() % uint32_t(size.y))};
    }
    static std::string Place() {
        Service<IPopupsService> popups;
        return popups->IsPopupOpen() ? popups->CurrentPopupName().Str()
                                     : Service<INavigationService>()->Current()->ToString();
    }
    static bool Listens(Node* node) {
        for (; node; node = node->Parent()) {
            if (!node->GetAll<IPointerClick>().empty() || !node->GetAll<IPointerDown>().empty()) return true;
        }
        return false;
    }
    // His way stands in the output, between what the log says.
    void Note(const std::string& what) { std::cout << "    " << Place() << ": " << what << std::endl; }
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
    // He taps that which he has tapped least of what he happens to see.
    void Tap() {
        std::map<int, std::pair<std::string, Vec2>> seen;
        for (int tries = 0; tries < 12; ++tries) {
            const Vec2 at = Somewhere();
            const auto hits = EventSystem::RaycastAll(at);
            if (hits.empty() || !Listens(hits[0].component->node)) continue;
            const auto node = hits[0].component->node->Path();
            seen.try_emplace(taps[node], node, at);
        }
        if (seen.empty()) return Press(Key::Back);
        auto& [node, at] = seen.begin()->second;
        const bool isHasty = random() % 8 == 0, looks = ++taps[node] <= 3;
        Note(Concat(isHasty ? "double-clicks " : "taps ", node));
        Point(Input::Event::Move, at);
        const auto before = looks ? Display::Picture().pixels : Pixels();
        for (int times = 0; times <= isHasty; ++times) {
            Point(Input::Event::Down, at);
            Point(Input::Event::Up, at);
        }
        if (!looks) return;
        Pass(0.6);
        int& count = silent[node];
        count = count >= 0 && Display::Picture().pixels == before ? count + 1 : -1;
    }
    bool IsHisTurn() {
        return IsOnBoard() && Manager().State() == BoardManagerStates::READY_SELF_PLAYER &&
            !Board().Tiles.IsBusy;
    }
    void PlayIfHeCan() {
        if (!IsHisTurn() || Service<IPopupsService>()->IsPopupOpen()) return Tap();
        Note("lays a word");
        try {
            LayWord(0.5);
        } catch (const Exception&) {
            return Note("which something prevents");
        }
        Pass(0.5);
        Press(Key::Enter);
        Pass(2);
    }

    // ---- What happens to him, whatever he is doing ----

    void ComeOnline() {
        online = 0;
        Device::SetNetwork(Reachability::LocalNetwork);
    }
    void SpoilAnswers(const Text& faults) {
        Note(Concat("the server's next answers: ", faults));
        try {
            TellServer(Concat("faults=", faults));
        } catch (const Exception&) {
            Note("which is gone");
        }
    }
    void StartAgain() {
        Note("closes the game and starts it again");
        ComeOnline();
        const size_t known = complaints.size();
        Quit();
        for (size_t i = known; i < complaints.size(); ++i) std::cout << complaints[i] << std::endl;
        Begin();
        const auto startup = CommonServiceFactory::GetService<IStartupService>();
        for (const double end = Time::Unscaled() + 120; !startup->IsComplete(); Pass(1)) {
            if (Sees("Guest")) {
                RunningGame::Tap("Guest");
            } else if (Sees("Accept")) {
                RunningGame::Tap("Accept");  // a server that has died asks for his terms
            } else if (Sees("Dialog")) {
                Hand::Press(Key::Enter);
            }
            if (Time::Unscaled() < end) continue;
            Shot("no-start");
            throw InvalidOperation(Concat("The start ends in ", EnumName(startup->State())));
        }
    }
    void Suffer() {
        switch (random() % 8) {
            case 0: return Note("comes back hours later"), Skip(TimeSpan::FromHours(5));
            case 1: return Note("comes back the next day"), Skip(TimeSpan::FromDays(1));
            case 2: {
                constexpr std::pair<int, int> sizes[] = {{366, 650}, {800, 450}, {450, 450}, {300, 640}};
                const auto [width, height] = sizes[random() % std::size(sizes)];
                Note(Concat("makes the window ", width, " x ", height));
                return Display::OpenHidden(width, height);
            }
            case 3:
                Note("loses the connection");
                online = Time::Unscaled() + double(1 + random() % 20);
                return Device::SetNetwork(Reachability::None);
            case 4: return SpoilAnswers("503,cut,twice");
            case 5: return SpoilAnswers("die");
            case 6: {
                auto places = EnumValues<TopLevelRoute>();
                std::erase(places, TopLevelRoute::GAMEROOMS_TOURNAMENT);  // its links name one
                const auto place = places[random() % places.size()];
                Note(Concat("follows a notice to ", EnumName(place)));
                return DomainEvents::Raise(DeepLinkActivatedDomainEvent{
                    Make<DeepLinkRoute>(IDeepLinkService::FormatDeepLink(nullptr, place), true)});
            }
            default: return StartAgain();
        }
    }

    // ---- His time ----

    void Step() {
        if (online && Time::Unscaled() > online) ComeOnline();
        if (Place().starts_with("Quit")) return Press(Key::Back);  // he stays
        if (random() % 150 == 0) return Suffer();
        if (random() % 5 == 0 && IsHisTurn()) return PlayIfHeCan();  // or he would never see a match's end
        switch (random() % 16) {
            case 0: return Press(Key::Back);
            case 1: return Press(Key::Enter);
            case 2: return Drag();
            case 3: return Pass(2);
            case 4:
                return Note("turns the wheel"), Point(Input::Event::Wheel, {0, random() % 2 ? 3.f : -3.f});
            case 5: return Note("types"), Hand::Type(random() % 2 ? "tea" : "x");
            default: return Tap();
        }
    }

    void Wander(int steps) {
        std::map<std::string, int> visits;
        errors = Testing::UnheardErrors();
        while (steps-- > 0) {
            Step();
            if (random() % 4) Pass(0.3);
            ++visits[Place().substr(0, 40)];
            if (std::exchange(errors, Testing::UnheardErrors()) == errors) continue;
            ADD_FAILURE() << "An error in the log";
        }
        for (auto& [place, count] : visits) std::cout << count << " steps in " << place << '\n';
    }
    // By the keyboard: what is open is closed, and what asks is answered.
    void GoHome() {
        Service<INavigationService> navigation;
        auto isHome = [&] {
            return navigation->Current()->View == NavigationViews::LOBBY_HOME && !navigation->IsBusy() &&
                !Service<IPopupsService>()->IsPopupOpen() && !Sees("Ftue_VM");
        };
        Note("he wants to go home");
        ComeOnline();
        SpoilAnswers("");
        for (int tries = 0; !isHome(); ++tries) {
            if (tries == 150) {
                Shot("lost");
                throw InvalidOperation(Concat("He is lost in ", Place()));
            }
            if (Sees("Guest")) {
                RunningGame::Tap("Guest");
            } else if (Sees("Accept")) {
                RunningGame::Tap("Accept");  // a server that has died asks for his terms
            } else if (Sees("Buttons/Button1")) {
                RunningGame::Tap("Button1");  // yes, he wants to leave
            } else if (tries % 8 == 5) {
                PlayIfHeCan();
            } else {
                Press(tries % 2 && !Place().starts_with("Quit") ? Key::Enter : Key::Back);
            }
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
        Until([] { return Manager().State() != BoardManagerStates::READY_SELF_PLAYER; });
        // What he has won meanwhile is celebrated first, and waits for him.
        for (const double end = Time::Unscaled() + 60; !IsHisTurn(); Pass(1)) {
            if (Service<IPopupsService>()->IsPopupOpen()) Press(Key::Enter);
            if (Time::Unscaled() < end) continue;
            Shot("unanswered");
            throw InvalidOperation(Concat("Nobody answers: ", EnumName(Manager().State()), " in ", Place()));
        }
        EXPECT_GE(Board().Tiles.GetTilesOfLayer(TileLayer::BOARD).size(), 4u);
    }

    void PlayTheWholeTime() {
        constexpr int aQuarterOfAnHour = 2000;
        for (int left = Given("STEPS", 4 * aQuarterOfAnHour); left > 0; left -= aQuarterOfAnHour) {
            Wander(std::min(left, aQuarterOfAnHour));
            PlayAWordAfterAll();
        }
        for (auto& [node, count] : silent) {
            if (count > 1) std::cout << count << " taps without an answer: " << node << '\n';
        }
    }
};

}

TEST_F(Wanderer, DISABLED_PlaysInTheEndWhenHeIsNew) {
    WalkTheRoad();
    Begin();
    RunningGame::Tap("NameField");
    Hand::Type("Walter");
    Hand::Press(Key::Enter);
    Await("ONBOARDING_play_button/Button");
    PlayTheWholeTime();
}

TEST_F(Wanderer, DISABLED_PlaysInTheEndWhenAllIsOpen) {
    settings = {{"ftue-flow-config-abtest", "{}"}, {"terms-of-service-feature-enabled", "false"}};
    Start();
    Give("Gems", 500);
    Give("Coins", 5000);
    ReachLevel(20);
    PlayTheWholeTime();
}
