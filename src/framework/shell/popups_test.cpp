/*
 * Runs the popup service with the real loading screen and native dialogs in a hidden window, while
 * the popups' contents are made on the spot. The fixture registers the services, builds the canvas
 * and lets time pass in steps through Wait. RecordingPopup writes its hook calls into one string,
 * so that a test can compare their order, and refusedCount counts the opens that were answered
 * with null. The tests compare these with what the canvas shows and with pixels of the screen.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/assets/asset_service.h"
#include "framework/mvvm/back_button_binder.h"
#include "framework/mvvm/main.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/testing.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/loading_screen.h"
#include "framework/shell/native_popups_service.h"
#include "framework/shell/popups_service.h"
#include "platform/foundation/testing.h"
#include "all_features.h"

using namespace Harbix;
using Services = CommonServiceFactory;

namespace {

// The hooks of popups that have been called, each with the popup's name.
std::string hookCalls;

class RecordingPopup final : public PopupContent {
    void AddCall(std::string_view what) {
        hookCalls += Concat(hookCalls.empty() ? "" : ", ", popupConfig->assetName, ' ', what);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // Thrown before the call is recorded, at a point where the popup is already in the stack.
        // So the service has to remove a popup that is half initialised.
        if (popupConfig->assetName == "Broken") throw InvalidOperation("on purpose");
        AddCall("config");
    }
    void OnFocus() override { AddCall("focus"); }
    void OnIntroComplete() override { AddCall("intro"); }
    void OnOutroAfterCancelComplete() override { AddCall("cancelled"); }
    void OnOutroAfterAcceptComplete() override { AddCall("accepted"); }
    void Settle() override {
        AddCall("settled");
        DestroyPopup();  // has no effect, because the popup is already being destroyed
    }
    void OnClose() override {
        PopupContent::OnClose();
        AddCall("close");
    }
};

// Makes a Teller of each asset in "test.ab": at once or, if `isSlow` is set, when the test raises `loaded`.
class TestAssets final : public AssetService {
public:
    bool isSlow = false;
    Signal<> loaded;

    Connection CreateGameObjectAsync(
        const AssetConfig& config, Function<void(Node*)> done, Node* parent, const Text& context) override {
        // The skeleton and the blackout are real assets, so their bundles are left to the real
        // service.
        if (config.assetBundleName != "test.ab") {
            return AssetService::CreateGameObjectAsync(config, std::move(done), parent, context);
        }
        auto make = [parent, done = std::move(done), isBeside = config.assetName == "Chat"] {
            Node& made = Node::New("Teller", parent);
            made.Rect()->SetSize({560, 200});
            auto& teller = made.Add<RecordingPopup>();
            if (isBeside) {
                teller.overrideDefaultSkeleton =
                    Assets::Load<Template>("globals/immediate/all/Popup_Skeleton_Beside");
            }
            done(&made);
        };
        // The content then arrives long after OpenPopup has returned. Otherwise it arrives within
        // the call, which is the other path through LoadPopup.
        if (isSlow) return loaded.Connect(std::move(make));
        make();
        return {};
    }
};

class Popups : public testing::Test {
protected:
    Popups() {
        // The string is global and would otherwise carry calls over from the test before.
        hookCalls.clear();
        RegisterAllFeatures();
        Display::OpenHidden(122, 217);
        Services::Register<IAssetService>(assets);
        Services::Register<IPopupsService>(popups);
        Services::Register<ILoadingScreenService>(loading);
        Services::Register<IDisplayService, QuietDisplay>();
        Services::Register<INativePopupsService, NativePopupsService>();
        Services::Register<ITriggerService, QuietTriggers>();
        Services::Register<INavigationService, QuietNavigation>();
        auto& main = Node::New("Main", /*parent=*/nullptr, /*rect=*/false).Add<Main>();
        canvas = &Node::New("Popups", main.node);
        canvas->Add<Canvas>();
        main.popupsCanvas = canvas;
    }
    ~Popups() override {
        App::ShutDown();
        Main::ShutDown();
        Testing::Reset();
        Display::Close();
    }

    static void Wait(double seconds = 0.5) {
        for (double t = 0; t < seconds; t += 0.05) App::Step(0.05);
    }
    Weak<PopupContent> Open(const char* name, bool forceNew = false, bool ignorePause = false) {
        // Shared with the callback, which may run after this method has returned. With slow assets
        // the result is therefore null, even if the popup opens later.
        auto opened = Make<Weak<PopupContent>>();
        popups->OpenPopup(
            Make<PopupConfig>(name, "test.ab"), forceNew,
            [this, opened](PopupContent* content) {
                *opened = content;
                refusedCount += !content;
            },
            ignorePause);
        return *opened;
    }
    // The active nodes of the popups' canvas.
    std::string Shown() const {
        std::string names;
        // The names come in the order of the children, so the blackout has to be first, behind the
        // popups.
        for (Node* child : canvas->Children()) names += child->ActiveSelf() ? child->name.Str() + " " : "";
        return names;
    }
    static std::string ConsumeCalls() { return std::exchange(hookCalls, ""); }

    Ref<TestAssets> assets = Make<TestAssets>();
    Ref<IPopupsService> popups = Make<PopupsService>();
    Ref<ILoadingScreenService> loading = Make<LoadingScreenService>();
    Node* canvas;
    int refusedCount = 0;
};

}

TEST_F(Popups, EveryWayToCloseRunsTheHooksInOrder) {
    // The second press comes while the popup is closing. It must not cancel it again, so
    // "cancelled" is expected once.
    const auto pressBackTwice = [] {
        Hand::Press(Key::Back);
        Hand::Press(Key::Back);
    };
    const std::pair<void (*)(), const char*> ways[] = {
        {[] { Hand::Tap("Accept"); }, "accepted"},
        {[] { Hand::Tap("Close"); }, "cancelled"},
        {pressBackTwice, "cancelled"},
        {[] { Service<IPopupsService>()->FadeOutTopmostPopup(); }, "cancelled"},
    };
    for (auto [close, outcome] : ways) {
        auto content = Open("A");
        Wait();
        EXPECT_EQ(Shown(), "PopupBlackOut APopup ");

        close();
        Wait();

        EXPECT_EQ(ConsumeCalls(), Concat("A config, A intro, A ", outcome, ", A settled, A close"));
        EXPECT_FALSE(content);
        EXPECT_EQ(Shown(), "");
    }
}

TEST_F(Popups, TheBackdropShowsTheScreenWithoutOtherPopups) {
    auto behind = [this] { return *canvas->FindDeep("PopupBlackOut")->Get<RawImage>()->texture; };
    Open("A");
    Wait();
    auto screen = behind();
    ASSERT_TRUE(screen);

    Open("B");
    Wait();
    // The same texture, not just an equal one: B isn't a page, so no new picture is taken when it
    // opens.
    EXPECT_EQ(behind(), screen);

    Hand::Press(Key::Enter);  // accepts the topmost popup
    Wait();
    EXPECT_EQ(behind(), screen);
    EXPECT_EQ(ConsumeCalls(), "A config, A intro, B config, B intro, B accepted, B settled, B close");

    auto& lobby = Node::New("Lobby");
    // Below the popups' canvas, so that it belongs to the screen that the picture shows.
    lobby.Add<Canvas>().sortingOrder = -1;
    lobby.Add<Image>().color = {1, 0, 0, 1};
    DomainEvents::Raise(
        LobbyPanelNavigationEvent{LobbyPanelNavigationEvent::NavigationState::NAVIGATION_COMPLETED, {}});
    EXPECT_NE(behind(), screen);
    // Popup A lies over the middle of the screen, so pure red there shows that it was hidden while
    // the picture was taken.
    EXPECT_EQ(behind()->GetPixel(behind()->Width() / 2, behind()->Height() / 2), (Color{1, 0, 0, 1}));

    // The window gets another shape.
    Display::OpenHidden(320, 180);
    Wait();
    const auto seen = *canvas->FindDeep("PopupBlackOut")->Get<RawImage>()->uvRect;
    // uvRect holds fractions of the texture, so the products are the visible part in pixels. The
    // picture still comes from the window of 122 by 217, but the part shown must have the new
    // ratio of 320 / 180, about 1.78.
    const float seenWidth = seen.width * float(behind()->Width());
    const float seenHeight = seen.height * float(behind()->Height());
    EXPECT_NEAR(seenWidth / seenHeight, 320 / 180.f, 0.01f) << "The picture should be cropped, not squeezed";
    // The new picture is taken 0.1 seconds later, well within the wait that follows.
    Service<IDisplayService>()->Resized.Raise();
    Wait();
    EXPECT_GT(behind()->Width(), behind()->Height());
}

TEST_F(Popups, TheBoardBesideTheChatKeepsUpdating) {
    auto& board = Node::New("Board");
    board.Add<Canvas>().sortingOrder = -1;
    auto& boardImage = board.Add<Image>();
    auto corner = [] { return Display::Picture().Row(0)[0]; };
    Open("Chat");

    constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1};
    // The colour changes after the chat has opened, so a picture taken at that time would fail for
    // at least one of the two.
    for (Color color : {red, green}) {
        boardImage.color = color;
        Wait();
        EXPECT_EQ(corner(), Color32(color));
    }

    Open("B");
    Wait();
    EXPECT_NE(corner(), Color32(green));  // other popups darken the board

    Hand::Press(Key::Back);
    Wait();
    EXPECT_EQ(corner(), Color32(green));
}

TEST_F(Popups, TheBackKeyInterruptsAnIntroButTapsDoNot) {
    Open("A");
    // Has no effect, because the intro is still playing.
    popups->FadeOutTopmostPopup();
    EXPECT_EQ(ConsumeCalls(), "A config");

    Hand::Press(Key::Back);
    Wait();
    // The intro's hook is called even though the intro was cut short, so contents can rely on it
    // before the outcome.
    EXPECT_EQ(ConsumeCalls(), "A intro, A cancelled, A settled, A close");

    Open("A")->disableCloseFromBlackout = true;
    Hand::Press(Key::Back);
    Wait();
    EXPECT_TRUE(popups->IsPopupOpen());
}

TEST_F(Popups, EarlyClicksDoNotCloseAnUnexpectedPopup) {
    auto clickBeside = [] {
        for (const uint32_t type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            SDL_Event event;
            SDL_zero(event);
            event.type = type;
            event.button.button = SDL_BUTTON_LEFT;
            // Near the corner, where the popup doesn't reach, so the click lands on the blackout.
            event.button.x = 2;
            event.button.y = 2;
            Display::Events().Raise(event);
            App::Step(0.05);
        }
    };
    auto press = [](SDL_Keycode code) {
        SDL_Event key;
        SDL_zero(key);
        key.type = SDL_KEYDOWN;
        key.key.keysym.sym = code;
        Display::Events().Raise(key);
    };

    // A popup opens by itself while the player is typing. At first, clicks and Escape don't close it.
    Wait(1);
    press(SDLK_a);
    Open("A");
    Wait();
    clickBeside();
    press(SDLK_ESCAPE);
    Wait();
    EXPECT_TRUE(popups->IsPopupOpen());

    // The popup has been open long enough by now, so this click closes A. If it didn't, A would
    // still be open at the end.
    clickBeside();
    Open("B");  // opened by the player's click, so the next click counts
    Wait();
    clickBeside();
    Wait();
    EXPECT_FALSE(popups->IsPopupOpen());
}

TEST_F(Popups, OnlyTheTopmostIsShown) {
    auto a = Open("A");
    Open("B");
    Wait();
    EXPECT_EQ(Shown(), "PopupBlackOut BPopup ");
    EXPECT_EQ(popups->PreviousPopupName(), "A");

    ConsumeCalls();
    // The stack goes from A, B to B, A without a new load, so the same content comes back and
    // "config" isn't called again.
    EXPECT_EQ(Open("A"), a);
    EXPECT_EQ(ConsumeCalls(), "A focus");
    EXPECT_EQ(Shown(), "PopupBlackOut APopup ");

    // Now the stack is B, A, A, as forceNew skips the search for an open popup.
    EXPECT_NE(Open("A", /*forceNew=*/true), a);
    EXPECT_EQ(popups->PopupCount(), 3);

    // The lower A leaves the stack at once, without a wait for an outro. The back key then closes
    // the other A, which leaves B.
    a->Cancel();  // while another popup covers it
    EXPECT_EQ(popups->PopupCount(), 2);
    Hand::Press(Key::Back);
    Wait();
    EXPECT_EQ(Shown(), "PopupBlackOut BPopup ");
}

TEST_F(Popups, AClosingPopupFinishesWhileAnotherOpens) {
    auto a = Open("A");
    Wait();
    a->Accept();
    Wait(0.05);
    // The first A is still playing its outro, so it can't be brought to the front and a second A
    // is made.
    Open("A");
    EXPECT_GT(canvas->FindDeep("PopupBlackOut")->Get<RawImage>()->color->a, 0.5f) << "The screen lit up";

    auto b = Open("B");
    Wait();

    b->Accept();
    EXPECT_NE(Open("B"), b);
    Wait();

    EXPECT_FALSE(b);
    // The second A and the second B. Both closing popups have left the stack.
    EXPECT_EQ(popups->PopupCount(), 2);
    EXPECT_EQ(Shown(), "PopupBlackOut BPopup ");
}

TEST_F(Popups, APopupThatCannotOpenReportsNull) {
    popups->OpenPopup(
        /*config=*/nullptr, /*forceNew=*/false, [&](PopupContent* content) { refusedCount += !content; });
    popups->OpenPopup(Make<PopupConfig>("Nothing", "globals/prefabs.ab"), /*forceNew=*/false,
        [&](PopupContent* content) { refusedCount += !content; });
    Open("Broken");
    popups->Pause();
    Open("A");
    Wait();

    // One each for the missing config, the asset that doesn't exist, the exception in "Broken" and
    // the pause.
    EXPECT_EQ(refusedCount, 4);
    EXPECT_EQ(Shown(), "");
    EXPECT_TRUE(Open("A", /*forceNew=*/false, /*ignorePause=*/true));
}

TEST_F(Popups, AnInterruptedLoadStillCallsItsCallback) {
    assets->isSlow = true;
    const auto loadWhilePaused = [&] {
        // The pause begins after Open has accepted the request, so the content has to be turned
        // away on arrival.
        popups->Pause();
        assets->loaded.Raise();
        popups->Unpause();
    };
    const Function<void()> ends[] = {
        [&] { loading->CancelLoading(); },
        [&] { TeardownStartEvent::Raise(); },
        loadWhilePaused,
    };
    for (auto& end : ends) {
        refusedCount = 0;
        Open("A");
        Open("A");
        // The second request is refused at once, because the first one for the same id is still
        // loading. The first is answered when the load is interrupted.
        EXPECT_EQ(refusedCount, 1);
        EXPECT_TRUE(loading->IsActive());

        end();
        // The content arrives too late here and must not lead to another answer or a popup.
        assets->loaded.Raise();
        EXPECT_EQ(refusedCount, 2);
        EXPECT_FALSE(loading->IsActive() || popups->IsLoadingAnyPopup() || popups->IsPopupOpen());
    }

    Open("A");
    assets->loaded.Raise();
    EXPECT_EQ(popups->CurrentPopupName(), "A");
    EXPECT_FALSE(loading->IsActive());
}

TEST_F(Popups, DestroyAllPopupsSettlesThemAndSparesExceptions) {
    Open("Shop");
    Open("Gift");
    Open("Error");
    ConsumeCalls();

    // "Sho" is part of "ShopPopup" and "Err" of "ErrorPopup", so Gift alone goes. The next call
    // then removes Shop, as Error is the topmost.
    popups->DestroyAllPopups(std::vector<Text>{"Sho", "Err"});
    EXPECT_EQ(popups->PreviousPopupName(), "Shop");
    popups->DestroyAllPopupsButLast();
    EXPECT_EQ(Shown(), "PopupBlackOut ErrorPopup ");
    EXPECT_EQ(ConsumeCalls(), "Gift settled, Shop settled");

    // The teardown skips the picture of removed popups and destroys the blackout without a fade,
    // so the canvas is empty after a single step.
    TeardownStartEvent::Raise();
    Wait(0.05);
    EXPECT_EQ(canvas->ChildCount(), 0u);
}

TEST_F(Popups, RemovedPopupsFadeOut) {
    Open("A");
    Wait();
    popups->DestroyAllPopups();
    // The popup itself is gone at once. The blackout and the picture need a few more steps to
    // fade.
    EXPECT_EQ(Shown(), "PopupBlackOut RemovedPopups ");
    Wait();
    EXPECT_EQ(Shown(), "");
}

TEST_F(Popups, LeavingAPlaceClosesItsPages) {
    Open("Page")->belongsToPlace = true;
    Open("Gift");

    popups->DestroyPagesOfPlace();
    // The page was covered by Gift, so its removal can't be noticed and no "RemovedPopups"
    // appears.
    EXPECT_EQ(Shown(), "PopupBlackOut GiftPopup ");
    EXPECT_EQ(popups->PopupCount(), 1);
}

TEST_F(Popups, TheBackKeyReachesCoversThenPopupsThenScreens) {
    Open("A");
    Wait();
    Node& below = Node::New("Header", Scene::Add("Game"));
    Node& above = Node::New("Cover");
    above.SurviveSceneChanges();
    // The header's handler is called before that of the popups, but leaves the key to them.
    below.Add<AndroidBackButtonBinder>();
    above.Add<AndroidBackButtonBinder>();

    // The cover takes the key before the popups do, so A stays open.
    Hand::Press(Key::Back);
    Wait();
    EXPECT_TRUE(popups->IsPopupOpen());

    above.DestroyNow();
    Hand::Press(Key::Back);
    Wait();
    EXPECT_FALSE(popups->IsPopupOpen());
}

TEST_F(Popups, ALongLoadOffersACancelButtonAndThenTimesOut) {
    int one = 0, other = 0;  // senders, of which only the addresses matter
    int cancelled = 0;
    // The same sender starts twice, and both callbacks must be kept. The 100 would give away a
    // call for the sender that has stopped.
    loading->StartLoading(&one, [&] { ++cancelled; });
    loading->StartLoading(&other, [&] { cancelled += 100; }, LoadingScreenType::CHEST);
    loading->StartLoading(&one, [&] { ++cancelled; });
    loading->StopLoading(&other);

    // Brackets the moment at which each node appears: the shade between about 0.8 and 1.2 seconds
    // after the start, the cancel button between about 4.7 and 5.1.
    for (auto [seconds, node] : {std::pair{0.8, "LoadingShade"}, {3.5, "CancelLoading"}}) {
        Wait(seconds);
        EXPECT_FALSE(Hand::TryFind(node));
        Wait(0.4);
        EXPECT_TRUE(Hand::TryFind(node));
    }

    Wait(19);
    EXPECT_EQ(cancelled, 0);
    Wait(1);
    // Both callbacks of `one` have run, and the one that adds 100 hasn't.
    EXPECT_EQ(cancelled, 2);
    EXPECT_FALSE(Hand::TryFind("LoadingCover"));

    loading->StartLoading(&one, [&] { ++cancelled; });
    Wait(6);
    Hand::Tap("CancelLoading");
    EXPECT_EQ(cancelled, 3);
}

TEST_F(Popups, ANativeDialogReportsAcceptCancelOrDismiss) {
    using enum NativePopupContent::PopupActionStates;
    std::vector<NativePopupContent::PopupActionStates> outcomes;
    for (const char* button : {"Accept", "Refuse", ""}) {
        auto dialog = Make<NativePopupDialog>();
        dialog->Message = {{}, "Go on?"};
        dialog->AcceptButton = {{}, "Yes"};
        dialog->CancelButton = {{}, "No"};
        // The dialog lives on until it is answered.
        std::exchange(dialog, nullptr)->Display([&](auto outcome) { outcomes.push_back(outcome); });
        Wait(0.05);

        // The empty name stands for leaving the dialog without a button, which has to count as a
        // dismissal and not as a refusal.
        if (*button) {
            Hand::Tap(button);
        } else {
            Hand::Press(Key::Back);
        }
        Wait(0.05);
    }
    EXPECT_EQ(outcomes, (std::vector{ACCEPT_ACTION, CANCEL_ACTION, DISMISS_ACTION}));
}
