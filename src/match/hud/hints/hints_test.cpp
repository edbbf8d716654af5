/*
 * Drives hints and tooltips through a running client and checks what the player would see. A test
 * pushes a hint as server content, checks its trigger or lets the player sit idle, and then reads
 * the text of the hint layer, the state of the trigger service or the ids of the impressions
 * raised. The waits are matched to the delays and timeouts in the hints' data, so the two have to
 * be changed together. Other tests measure where the card stands in a wide window, and the last
 * one covers tooltips, which open without a hint.
 */
#include <gmock/gmock.h>

#include "app/lobby/api/tooltip_service.h"
#include "app/lobby/tooltips/visible_rects.h"
#include "base/json.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/node.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/hints/hint_views.h"
#include "match/board/testing.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/records/dynamic_content.h"

using namespace Lexaro;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Hints : testing::Test, RunningMatch {
    // Sends the client a hint, as the server does. The client shows it when that trigger is checked.
    static void PushHint(
        int id, int priority, const char* trigger, const char* data, const char* type = "HINT_CONFIG") {
        PushDynamicContentDomainEvent pushed;
        pushed.DynamicDTO = FromJson<LocalTriggerDTO>(Concat(
            "{'ContentType': 'DATA', 'MaxImpressions': 1, 'FeatureId': ", id, ", 'Priority': ", priority,
            ", 'GameTriggers': ['", trigger, "'], 'ServerComponents': [{'Type': '", type, "'}]}"));
        // The data is JSON text itself. Set on the parsed record, it needs no escaping, as it
        // would inside the outer text.
        pushed.DynamicDTO->ServerComponents[0]->Data = data;
        DomainEvents::Raise(pushed);
    }
    static void AttachHints(const char* node, const char* trigger) {
        Hand::Find(node).Add<HintsBinder>()._trigger = trigger;
    }
    static void CheckTrigger(const char* trigger) { DomainEvents::Raise(HintCheckEvent{trigger}); }
    void TapBoard() {
        TapAt(PositionOf(TileLayer::BOARD, 0));
        Wait(0.5);
    }

    Service<ITriggerService> triggers;
    std::vector<int> seenIds;  // the ids of the hints that the player has seen
    // Declared after seenIds, which its handler fills: members are destroyed in reverse order, so
    // the list outlives the connection.
    Connection impressions = DomainEvents::RegisterDomainEventHandler<DynamicImpressionEvent>(
        [this](auto& event) { seenIds.push_back(event.FeatureId); });
};

}

TEST_F(Hints, AppearByPriorityAndOnlyAsOftenAsAllowed) {
    StartMatch();
    AttachHints("Play", "HINT_START_GAME");
    AttachHints("ShuffleRecall", "HINT_BOOST_SCHOLAR");
    // The hints are pushed after this pause, so whatever the new binders check when they are
    // enabled, there is nothing to show yet.
    Wait(0.2);
    PushHint(9001, 5, "HINT_START_GAME", R"({"HintType": 1, "Text": "Lesser", "Timeout": -1})");
    PushHint(9002, 9, "HINT_BOOST_SCHOLAR",
        R"({"HintType": 2, "Title": "First", "Text": "Greater", "Delay": 1, "Timeout": 2})");

    // The trigger of the lesser hint is checked first, so that priority has to decide and not the
    // order of the checks. The wait of 0.6 is shorter than the greater hint's delay of 1, which is
    // why no impression is expected right after the first call.
    auto checkBothTriggers = [&] {
        CheckTrigger("HINT_START_GAME");
        CheckTrigger("HINT_BOOST_SCHOLAR");
        Wait(0.6);
    };

    checkBothTriggers();
    EXPECT_THAT(seenIds, ElementsAre());
    WaitUntilStill();
    EXPECT_EQ(TextOf("HintVM"), "First | Greater");
    Wait(2);
    EXPECT_FALSE(triggers->HintRunning());

    // The greater hint has used up its single impression (MaxImpressions is 1), so the lesser one
    // gets its turn. Its timeout of -1 keeps it open until the tap.
    checkBothTriggers();
    WaitUntilStill();
    EXPECT_EQ(TextOf("HintVM"), "Lesser");
    TapBoard();
    EXPECT_EQ(TextOf("HintVM"), "");
    checkBothTriggers();
    EXPECT_THAT(seenIds, ElementsAre(9002, 9001));
}

TEST_F(Hints, AreNotShownOverAnOpenMenu) {
    StartMatch();
    AttachHints("Play", "HINT_START_GAME");
    Wait(0.2);
    PushHint(9001, 5, "HINT_START_GAME", R"({"HintType": 2, "Text": "Here", "Timeout": -1})");

    Tap("Menu");
    Wait(0.6);
    CheckTrigger("HINT_START_GAME");
    Wait(0.6);
    EXPECT_FALSE(triggers->HintRunning());

    Tap("Close");
    Wait(0.6);
    // The refused check must not have used up the hint's one impression, or this second check
    // would find nothing to show.
    CheckTrigger("HINT_START_GAME");
    Wait(0.6);
    EXPECT_EQ(TextOf("HintVM"), "Here");
}

TEST_F(Hints, WithAButtonCanBeClosedUnlessAClickIsForced) {
    StartMatch();
    AttachHints("Play", "HINT_START_GAME");
    Wait(0.2);
    PushHint(9000, 5, "HINT_START_GAME",
        R"({"HintType": 1, "Text": "Here", "Timeout": -1, "CTAButtonLabel": "Go", "CTADeeplinkPath": "INBOX"})",
        "HINT_CONFIG_CTA");

    CheckTrigger("HINT_START_GAME");
    Wait(0.6);
    Tap("CloseHint");
    WaitUntil([&] { return !triggers->HintRunning(); }, 1);

    PushHint(9001, 5, "HINT_START_GAME",
        R"({"HintType": 0, "Text": "Look", "Timeout": -1, "ForceClick": true, "ShowArrow": true,
                                         "CTAButtonLabel": "Go", "CTADeeplinkPath": "GEM_STORE"})",
        "HINT_CONFIG_CTA");
    CheckTrigger("HINT_START_GAME");
    Wait(0.6);
    // With ForceClick, a tap beside the hint must leave it open, and there is no close button
    // either. The hint's own button is the way out.
    TapBoard();
    EXPECT_EQ(TextOf("HintVM"), "Look | Go");
    EXPECT_FALSE(IsShown("CloseHint"));

    Text followedLink;
    auto links = DomainEvents::RegisterDomainEventHandler<DynamicLinkEvent>(
        [&](auto& link) { followedLink = link.Path; });
    Tap("HintButton");
    EXPECT_EQ(followedLink, "GEM_STORE");
    EXPECT_FALSE(triggers->HintRunning());
}

TEST_F(Hints, PointIdlePlayersAtABooster) {
    settings["modern-board-idle-time"] = "2";
    StartMatch(Lexaro::GameMode::MODERN);
    PushHint(9001, 5, "HINT_BOOST_LEXARO_QUICKWORD_FREE",
        R"({"HintType": 2, "StyleID": 2, "Title": "HINT_WORD_TITLE", "Text": "HINT_WORD_TEXT", "Timeout": 1})");
    // No trigger is checked here: idling for the 2 set above has to be enough, and the limit of 4
    // leaves some slack.
    WaitUntil([&] { return !seenIds.empty(); }, 4);
    EXPECT_THAT(TextOf("HintVM"), HasSubstr("Spin for a word"));
    // Outlasts the hint's timeout of 1, so that it is gone before the shuffle button is tapped.
    Wait(1.5);

    // The booster's button also draws attention to itself when the player shuffles for the second time.
    int nudgeCount = 0;
    auto nudged = Service<ILexaroGameService>()
                      ->Boosts()
                      .GetBoostByType(BoostType::QuickWordV2Boost)
                      ->OnProactiveHint.Connect([&] { ++nudgeCount; });

    // The first shuffle must give 0 nudges and the second 1, hence shuffles - 1.
    for (int shuffles : {1, 2}) {
        Tap("ShuffleRecall");
        Wait(1);
        EXPECT_EQ(nudgeCount, shuffles - 1);
    }
}

TEST_F(Hints, KeepTheirFullSizeInAWideWindow) {
    StartMatch();
    Display::OpenHidden(1600, 900);
    AttachHints("Share", "HINT_START_GAME");
    Wait(1);

    PushHint(9001, 5, "HINT_START_GAME",
        R"({"HintType": 2, "Title": "A title", "Text": "So much text that it stands on more than one line", "Timeout": -1})");
    CheckTrigger("HINT_START_GAME");
    Wait(0.6);

    auto& layer = Hand::Find("TooltipHint");
    // Measured in the layer's own coordinates, so that the card can be compared with the layer's
    // local rectangle.
    const auto card = RectSeenFrom(Hand::Find("TooltipHint/HintBubble/Body/Card"), layer);
    EXPECT_GT(card.height, 120);
    EXPECT_LT(card.Max().x, layer.Rect()->LocalRect().Max().x)
        << "Beside the button, there would only be room for a smaller hint";
}

TEST_F(Hints, AboutTheProfileDoNotCoverNewGameInAWideWindow) {
    Display::OpenHidden(1680, 1000);
    Start();
    PushHint(9001, 5, "HINT_HOME_HEADER_PROFILE",
        R"({"HintType": 2, "Title": "HINT_HOME_HEADER_PROFILE_TITLE", "Text": "HINT_HOME_HEADER_PROFILE_TEXT", "Timeout": -1})");
    CheckTrigger("HINT_HOME_HEADER_PROFILE");

    WaitUntil([&] { return !seenIds.empty(); });
    // The impression can be raised while the card is still moving, so its place is measured once
    // everything rests.
    WaitUntilStill();
    auto& layer = Hand::Find("TooltipHint");
    const auto card = RectSeenFrom(Hand::Find("TooltipHint/HintBubble/Body/Card"), layer);
    EXPECT_EQ(CoveredArea({RectSeenFrom(Hand::Find("NewGame"), layer)}, card), 0);
}

TEST_F(Hints, ATapOpensAndClosesATooltip) {
    StartMatch(Lexaro::GameMode::EXPRESS);
    // Each call taps the button again, so the expectations below depend on their order: open,
    // closed, open.
    auto isShownAfterTap = [&] {
        Tap("TurnsLeft");
        Wait(0.5);
        return IsShown("TooltipHeaderText/Bubble/Body");
    };
    EXPECT_TRUE(isShownAfterTap());
    EXPECT_THAT(TextOf("TooltipHeaderText"), HasSubstr("only a few turns"));
    EXPECT_FALSE(isShownAfterTap());
    EXPECT_TRUE(isShownAfterTap());
    TapBoard();
    EXPECT_FALSE(IsShown("TooltipHeaderText/Bubble/Body"));

    int pressCount = 0;
    // The tooltip points at a spot near the edge of the screen, where its button must still be
    // within reach of a tap.
    Service<ITooltipService>()->OpenTooltip({.Type = TooltipTypes::TextCTA,
        .Position = {340, 0},
        .DescriptionText = "At the edge",
        .CTAText = "Go",
        .CTA = [&] { ++pressCount; }});
    Tap("Cta");
    Wait(0.5);
    EXPECT_EQ(pressCount, 1);
    EXPECT_FALSE(IsShown("Cta"));
}
