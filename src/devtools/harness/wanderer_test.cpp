// An automatic player, who taps, drags, types and plays words at random for hours of simulated time.
// Meanwhile days pass, the connection breaks, the server dies and links arrive. Again and again the player
// must find the way home and play a word.
//
// These tests are disabled, because every new screen changes the player's way. After large changes, run them
// with several seeds: whatever the player breaks is a fault, and the output tells how the player came there.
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
#include "platform/network/network_service.h"

using namespace Lexaro;

namespace {

int NumberFromEnvironment(const char* name, int fallback) {
    const char* set = std::getenv(name);
    return set ? std::atoi(set) : fallback;
}

struct Wanderer : testing::Test, RunningMatch {
    std::mt19937 random{uint32_t(NumberFromEnvironment("SEED", 1))};
    std::map<std::string, int> tapsByNode;  // by the node's path
    // By the node's path: how many taps have had no effect, or -1 once a tap has had one.
    std::map<std::string, int> vainTapsByNode;
    int errors = 0;  // in the log so far
    double onlineAt = 0;  // when the connection comes back; 0 while there is one

    // Lets time pass with ten frames a second, which are enough here.
    void Pass(double seconds) {
        for (double end = Time::Unscaled() + seconds; Time::Unscaled() < end;) Frame(0.1);
    }
    Vec2 RandomPoint() {
        const Vec2 size = Screen::Size();
        return {float(random() % uint32_t(size.x)), float(random() % uint32_t(size.y))};
    }
    static std::string Place() {
        Service<IPopupsService> popups;
        return popups->IsPopupOpen() ? popups->CurrentPopupName().Str()
                                     : Service<INavigationService>()->Current()->ToString();
    }
    static bool TakesClicks(Node* node) {
        for (; node; node = node->Parent()) {
            if (!node->GetAll<IPointerClick>().empty() || !node->GetAll<IPointerDown>().empty()) return true;
        }
        return false;
    }
    // Prints what the player does. The entries of the log come in between.
    void PrintStep(const std::string& what) { std::cout << "    " << Place() << ": " << what << std::endl; }
    void SendPointer(Input::Event::Kind kind, Vec2 at) {
        Input::Post({kind, Input::Mouse, at});
        Frame();
    }

    void Press(Key key) {
        PrintStep(Concat("the key ", EnumName(key)));
        Hand::Press(key);
    }
    void Drag() {
        const Vec2 from = RandomPoint();
        const Vec2 way = RandomPoint() - from;
        PrintStep("drags");
        SendPointer(Input::Event::Move, from);
        SendPointer(Input::Event::Down, from);
        for (float part : {0.3f, 0.7f, 1.f}) SendPointer(Input::Event::Move, from + way * part);
        SendPointer(Input::Event::Up, from + way);
    }
    // Looks at some random points of the screen, and taps the node that was tapped least so far.
    void Tap() {
        std::map<int, std::pair<std::string, Vec2>> seen;
        for (int tries = 0; tries < 12; ++tries) {
            const Vec2 at = RandomPoint();
            const auto hits = EventSystem::RaycastAll(at);
            if (hits.empty() || !TakesClicks(hits[0].component->node)) continue;
            const auto node = hits[0].component->node->Path();
            seen.try_emplace(tapsByNode[node], node, at);
        }
        if (seen.empty()) return Press(Key::Back);
        auto& [node, at] = seen.begin()->second;
        const bool isHasty = random() % 8 == 0;
        const int count = ++tapsByNode[node];
        const bool checksEffect = count <= 3;  // then it's worth finding out if the tap has an effect
        PrintStep(Concat(isHasty ? "double-clicks " : "taps ", node));
        SendPointer(Input::Event::Move, at);
        const auto before = checksEffect ? Display::Picture().pixels : Pixels();
        for (int times = 0; times <= isHasty; ++times) {
            SendPointer(Input::Event::Down, at);
            SendPointer(Input::Event::Up, at);
        }
        if (!checksEffect) return;
        Pass(0.6);
        int& tapsInVain = vainTapsByNode[node];
        if (tapsInVain >= 0 && Display::Picture().pixels == before) {
            ++tapsInVain;
        } else {
            tapsInVain = -1;
        }
    }
    bool IsPlayersTurn() {
        return IsOnBoard() && Manager().State() == BoardManagerStates::READY_SELF_PLAYER &&
            !Board().Tiles.IsBusy;
    }
    void PlayIfPossible() {
        if (!IsPlayersTurn() || Service<IPopupsService>()->IsPopupOpen()) return Tap();
        PrintStep("lays a word");
        try {
            LayWord(0.5);
        } catch (const Exception&) {
            return PrintStep("something prevents it");
        }
        Pass(0.5);
        Press(Key::Enter);
        Pass(2);
    }

    // ---- What may happen at any time ----

    void ComeOnline() {
        onlineAt = 0;
        Device::SetNetwork(Reachability::LocalNetwork);
    }
    void SpoilAnswers(const Text& faults) {
        PrintStep(Concat("the server's next answers: ", faults));
        try {
            ControlServer(Concat("faults=", faults));
        } catch (const Exception&) {
            PrintStep("the server is gone");
        }
    }
    // Taps the first of these buttons that is on the screen. Returns false if there is none.
    bool TapAny(std::initializer_list<std::string_view> buttons) {
        for (auto button : buttons) {
            if (!IsShown(button)) continue;
            try {
                RunningGame::Tap(button);
            } catch (const Exception&) {
                PrintStep("something prevents it");  // for instance, the popup closes by itself
            }
            return true;
        }
        return false;
    }
    void StartAgain() {
        PrintStep("closes the game and starts it again");
        ComeOnline();
        const size_t complaintsBefore = complaints.size();
        // During a match, the client may not have counted the prize of a new level yet, or not have sent the
        // use of a booster.
        allowsOtherBalance = IsOnBoard();
        Quit();
        allowsOtherBalance = false;
        for (size_t i = complaintsBefore; i < complaints.size(); ++i) std::cout << complaints[i] << std::endl;
        BeginStart();

        const auto startup = CommonServiceFactory::GetService<IStartupService>();
        for (const double end = Time::Unscaled() + 120; !startup->IsComplete(); Pass(1)) {
            // A server that was started again asks the player to accept the terms.
            if (!TapAny({"Guest", "Accept"}) && IsShown("Dialog")) Hand::Press(Key::Enter);
            if (Time::Unscaled() < end) continue;
            throw InvalidOperation(Concat("The start ends in ", EnumName(startup->State())));
        }
    }
    void ComeBackAfter(TimeSpan time) {
        if (IsShown("AdsOverlay/Advert")) return;  // the event that it pays for may be over by then
        PrintStep(Concat("comes back after ", time.TotalHours(), " hours"));
        const bool wasWaiting = !Service<NetworkService>()->IsIdle();
        Skip(time);
        if (!wasWaiting) return;
        // The server may refuse what the client requested before the pause, and the log may say so.
        Pass(5);
        errors = Testing::UnheardErrors();
    }
    void FollowNotice() {
        auto places = EnumValues<TopLevelRoute>();
        std::erase_if(places, [](auto place) {
            // The first two need an argument. The last one logs an error, because nobody can sign in there.
            using enum TopLevelRoute;
            return place == GAME || place == GAMEROOMS_TOURNAMENT || place == FACEBOOK_CONNECT;
        });
        const auto place = places[random() % places.size()];
        PrintStep(Concat("follows a notice to ", EnumName(place)));
        DomainEvents::Raise(DeepLinkActivatedDomainEvent{
            Make<DeepLinkRoute>(IDeepLinkService::FormatDeepLink(nullptr, place), true)});
    }
    void BeInterrupted() {
        switch (random() % 8) {
            case 0: return ComeBackAfter(TimeSpan::FromHours(5));
            case 1: return ComeBackAfter(TimeSpan::FromDays(1));
            case 2: {
                constexpr std::pair<int, int> sizes[] = {{366, 650}, {800, 450}, {450, 450}, {300, 640}};
                const auto [width, height] = sizes[random() % std::size(sizes)];
                PrintStep(Concat("makes the window ", width, " x ", height));
                return Display::OpenHidden(width, height);
            }
            case 3:
                PrintStep("loses the connection");
                onlineAt = Time::Unscaled() + double(1 + random() % 20);
                return Device::SetNetwork(Reachability::None);
            case 4: return SpoilAnswers("503,cut,twice");
            case 5: return SpoilAnswers("die");
            case 6: return FollowNotice();
            default: return StartAgain();
        }
    }

    // ---- What the player does ----

    void ActAtRandom() {
        if (onlineAt && Time::Unscaled() > onlineAt) ComeOnline();
        if (Place().starts_with("Quit")) return Press(Key::Back);  // the player doesn't quit
        if (random() % 150 == 0) return BeInterrupted();
        // Without this, hardly any match would come to its end.
        if (random() % 5 == 0 && IsPlayersTurn()) return PlayIfPossible();
        switch (random() % 16) {
            case 0: return Press(Key::Back);
            case 1: return Press(Key::Enter);
            case 2: return Drag();
            case 3: return Pass(2);
            case 4: {
                PrintStep("turns the wheel");
                return SendPointer(Input::Event::Wheel, {0, random() % 2 ? 3.f : -3.f});
            }
            case 5: {
                PrintStep("types");
                return Hand::Type(random() % 2 ? "tea" : "x");
            }
            default: return Tap();
        }
    }

    void Wander(int steps) {
        std::map<std::string, int> visits;
        errors = Testing::UnheardErrors();
        for (int step = 0; step < steps; ++step) {
            ActAtRandom();
            if (random() % 4) Pass(0.3);
            ++visits[Place().substr(0, 40)];
            const int errorsBefore = std::exchange(errors, Testing::UnheardErrors());
            if (errors != errorsBefore) ADD_FAILURE() << "An error in the log";
        }
        for (auto& [place, count] : visits) std::cout << count << " steps in " << place << '\n';
    }
    // Closes what is open and answers what asks, mostly with the keyboard.
    void GoHome() {
        Service<INavigationService> navigation;
        auto isHome = [&] {
            return navigation->Current()->View == NavigationViews::LOBBY_HOME && !navigation->IsBusy() &&
                !Service<IPopupsService>()->IsPopupOpen() && !IsShown("Ftue_VM");
        };
        PrintStep("wants to go home");
        ComeOnline();
        SpoilAnswers("");

        for (int tries = 0; !isHome(); ++tries) {
            if (tries == 150) throw InvalidOperation(Concat("The player is lost in ", Place()));
            // The last three of these buttons confirm that the player wants to leave a match. Some questions
            // come back after each answer, so the player also tries the keys.
            const bool isAnswered = random() % 2 &&
                TapAny({"Guest", "Accept", "Buttons/Button1", "Buttons/Reject", "QuitPrompt/Box/GiveUp"});
            if (!isAnswered && tries % 8 == 5) {
                PlayIfPossible();
            } else if (!isAnswered) {
                // Some questions need several Back keys in a row, and some need Enter.
                Press(random() % 3 || Place().starts_with("Quit") ? Key::Back : Key::Enter);
            }
            Pass(1);
        }
    }
    void GoHomeAndPlayAWord() {
        GoHome();
        EnterGame(CreateGame()->GameId);
        AwaitTurn();
        // The lobby may have opened a popup before the player left it. Some popups only close with Enter.
        for (int tries = 0; Service<IPopupsService>()->IsPopupOpen(); ++tries) {
            if (tries == 60) throw InvalidOperation(Concat("The player can't close ", Place()));
            Press(tries % 2 ? Key::Enter : Key::Back);
            Pass(1);
        }
        ASSERT_TRUE(LayWord());
        Pass(0.5);
        RunningGame::Tap("Play");
        WaitUntil([] { return Manager().State() != BoardManagerStates::READY_SELF_PLAYER; });

        // Popups may celebrate what the player has won, and wait to be closed.
        for (const double end = Time::Unscaled() + 60; !IsPlayersTurn(); Pass(1)) {
            if (Service<IPopupsService>()->IsPopupOpen()) Press(Key::Enter);
            if (Time::Unscaled() < end) continue;
            throw InvalidOperation(Concat("Nobody answers: ", EnumName(Manager().State()), " in ", Place()));
        }
        EXPECT_GE(Board().Tiles.GetTilesOfLayer(TileLayer::BOARD).size(), 4u);
    }

    void PlayTheWholeTime() {
        constexpr int quarterOfAnHour = 2000;  // steps
        for (int left = NumberFromEnvironment("STEPS", 4 * quarterOfAnHour); left > 0;
            left -= quarterOfAnHour) {
            Wander(std::min(left, quarterOfAnHour));
            GoHomeAndPlayAWord();
        }
        // At home, the client must soon count the same coins and gems as the server. This is checked when the
        // test ends.
        for (int times = 0; times < 3; ++times) {  // popups may still open
            GoHome();
            Pass(5);
        }
        for (auto& [node, count] : vainTapsByNode) {
            if (count > 1) std::cout << count << " taps without an answer: " << node << '\n';
        }
    }
};

}

TEST_F(Wanderer, DISABLED_CanAlwaysPlayAsANewPlayer) {
    // The usual settings hold from the start, because a server that has died comes back with them. If the
    // adverts were off until then, the client would still offer old prices, and the server would refuse them.
    settings.clear();
    BeginStart();
    RunningGame::Tap("NameField");
    Hand::Type("Walter");
    Hand::Press(Key::Enter);
    AwaitNode("ONBOARDING_play_button/Button");
    PlayTheWholeTime();
}

TEST_F(Wanderer, DISABLED_CanAlwaysPlayWithEverythingUnlocked) {
    settings = {{"ftue-flow-config-abtest", "{}"}, {"terms-of-service-feature-enabled", "false"}};
    Start();
    Give("Gems", 500);
    Give("Coins", 5000);
    ReachLevel(20);
    PlayTheWholeTime();
}
