// Takes pictures of every place that a link can name, and of a match, in windows of several shapes. It is
// meant for people: after a change of many screens or of a language, put the pictures side by side. The
// output also lists texts that are hard to read.
//
//   LC_ALL=fr_FR SIZES=549x975,1600x900 PLACES=STORE,INBOX LEXARO_SHOTS=FOLDER \
//       build/check/lexaro-tests --gtest_also_run_disabled_tests --gtest_filter=Tour.*
#include <gtest/gtest.h>

#include "engine/display.h"
#include "engine/hand.h"
#include "engine/label.h"
#include "engine/scene.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/match_testing.h"

using namespace Lexaro;

namespace {

// The values of an environment variable, which are separated by commas.
std::vector<std::string> ListFromEnvironment(const char* name, const char* fallback) {
    const char* set = std::getenv(name);
    std::vector<std::string> parts;
    std::stringstream text(set ? set : fallback);
    for (std::string part; std::getline(text, part, ',');) parts.push_back(part);
    return parts;
}

struct Tour : Match {
    void SavePictures(std::string_view place) {
        for (auto& size : ListFromEnvironment("SIZES", "549x975,1600x900")) {
            int width = 0, height = 0;
            std::sscanf(size.c_str(), "%dx%d", &width, &height);
            Display::OpenHidden(width, height);
            Wait(0.6);
            SavePicture(Concat(place, "-", size));
            PrintSmallTexts(Concat(place, "-", size));
        }
    }
    // Prints the texts that are smaller than 20 units or cut off.
    static void PrintSmallTexts(std::string_view picture) {
        auto printIfSmall = [&](Node& node) {
            auto* label = node.ActiveInHierarchy() ? node.Get<Label>() : nullptr;
            if (!label || label->text->Empty()) return node.ActiveInHierarchy();
            const float size = label->UsedFontSize() * node.Rect()->World().Scale().y /
                node.Rect()->Root().World().Scale().y;
            if (size > 19.5f && !label->IsCutOff()) return true;
            std::string path = node.name.Str();
            for (Node* above = node.Parent(); above; above = above->Parent()) {
                path = Concat(above->name, "/", path);
            }
            std::printf("TYPE %.1f%s\t%s\t%s\t%s\n", size, label->IsCutOff() ? " cut" : "",
                label->text->CStr(), std::string(picture).c_str(), path.c_str());
            return true;
        };

        for (auto& scene : Scene::All()) {
            for (auto& root : scene->Roots()) root->Walk(printIfSmall);
        }
        std::fflush(stdout);
    }
    // Whether this place is wanted. The environment variable PLACES lists parts of the names of places.
    // Without it, all places are wanted.
    static bool IsRequested(std::string_view place) {
        const auto requestedPlaces = ListFromEnvironment("PLACES", "");
        return requestedPlaces.empty() ||
            std::ranges::any_of(requestedPlaces, [&](auto& part) { return place.find(part) != place.npos; });
    }
    void GoHome() {
        for (int i = 0; i < 9 && Service<IPopupsService>()->IsPopupOpen(); ++i) {
            Hand::Press(Key::Back);
            Wait(0.8);
        }
        Service<IPopupsService>()->DestroyAllPopups();
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
        Wait(1);
    }
};

}

TEST_F(Tour, DISABLED_OfAllPlaces) {
    Start();
    Give("Gems", 1500);
    Give("Coins", 12000);
    ReachLevel(20);
    CollectPrizes();
    for (auto& [name, view] : EnumNamesOf(NavigationViews::NONE).Members()) {
        const std::string place(name);
        const bool isPlace = place.starts_with("LOBBY") || place.starts_with("POPUP");
        if (!isPlace || place.ends_with("MAX") || !IsRequested(place)) continue;
        try {
            Service<INavigationService>()->Navigate(NavigationViews(view));
            Wait(3);
            SavePictures(place);
            GoHome();
        } catch (const std::exception& error) {
            ADD_FAILURE() << place << ": " << error.what();
        }
    }
}

TEST_F(Tour, DISABLED_OfAMatch) {
    StartMatch();
    SavePictures("match");
    ASSERT_TRUE(LayWord());
    SavePictures("match-laid");
    Tap("Play");
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    AwaitTurn();
    SavePictures("match-answered");
    for (auto& panel : {"Menu", "TileBag"}) {
        Tap(panel);
        Wait(0.6);
        SavePictures(Concat("match-", panel));
        Hand::Press(Key::Back);
        Wait(0.6);
    }
    ChooseInMenu({"Resign", "ConfirmResign"});
    AwaitState(BoardManagerStates::ROUND_OVER);
    Wait(8);
    SavePictures("match-over");

    ReachLevel(20);
    CollectPrizes();
    EnterGame(CreateGame(Lexaro::GameMode::MODERN)->GameId);
    SavePictures("match-with-boosters");
}

// Takes twenty pictures a second of what moves when the player goes from place to place and plays a word.
TEST_F(Tour, DISABLED_OfAnimations) {
    auto film = [this](std::string_view name, auto move, double seconds = 0.7) {
        move();
        for (int i = 0; i < seconds * 20; ++i) {
            Frame(0.05);
            SavePicture(Concat(name, '-', i / 10, i % 10));
        }
        Wait(1);
    };
    auto go = [](NavigationViews view) { return [view] { Service<INavigationService>()->Navigate(view); }; };
    auto back = [] { Hand::Press(Key::Back); };

    Start();
    ReachLevel(20);
    CollectPrizes();
    GoHome();

    film("tab", [] { Hand::Tap("EventsTab"); });
    film("tab-back", [] { Hand::Tap("HomeTab"); });
    film("page", [] { Hand::Tap("NewGame"); });
    film("page-back", back);
    film("popup", go(NavigationViews::POPUP_PROFILE_OPTIONS));
    film("popup-back", back);
    EnterGame(CreateGame(Lexaro::GameMode::MODERN)->GameId);
    ASSERT_TRUE(LayWord());
    film("word", [] { Hand::Tap("Play"); }, 2);
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    film("answer", [] {}, 3);
    AwaitTurn();
    film("menu", [] { Hand::Tap("Menu"); });
    film("menu-back", back);
    film("home", back, 2);
}
