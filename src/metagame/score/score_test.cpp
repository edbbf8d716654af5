/*
 * Checks the profile page and the models behind it. The first two tests call the statistics keys
 * and the score meter directly, with plain numbers. The others run the whole game through the
 * Profile fixture: they tap nodes by name, wait for animations and read the texts on the screen.
 * Several of them steer the test server with ControlServer, to fix its seed, to spoil its answers
 * or to hold them back.
 */
#include <gtest/gtest.h>

#include "engine/hand.h"
#include "engine/scroll_rect.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/score_service.h"
#include "metagame/api/testing.h"
#include "metagame/score/score_models.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/word_filter/api/bad_word_filter.h"
#include "social/api/records/profile_stats.h"

using namespace Lexaro;

TEST(StatKeys, CanAddAndRemoveGameTypeAndMode) {
    using namespace LexaroStats;
    // One finished game counts towards several totals at once: by type, by mode, and by the wider
    // groups that the mode belongs to. The comparison is exact, so the order of the keys counts as
    // well.
    EXPECT_EQ(GetImpactedGroupings("W", GameType::LEXARO, Lexaro::GameMode::MODERN),
        (std::vector<Text>{"W.LEXARO", "W.LEXARO.MODERN", "W.MODERN", "W.LEXARO.CONTEMPORARY",
            "W.LEXARO.NON_TOURNAMENT_STYLE", "W.CONTEMPORARY", "W.NON_TOURNAMENT_STYLE"}));

    // The root has to come out the same for no suffix, for a type or a mode alone, for both
    // together and for lower case. The 5 belongs to the root and must survive.
    for (auto* tail :
        {"", ".LEXARO.CLASSIC", ".LEXARO.NON_TOURNAMENT_STYLE", ".CLASSIC", ".LEXARO", ".lexaro.classic"}) {
        EXPECT_EQ(GetRootStat(Concat("Words.Length.5", tail)), "Words.Length.5") << tail;
    }
    EXPECT_EQ(ExtractGameType("X.LEXARO.DAILY_PUZZLE"), GameType::LEXARO);
    EXPECT_EQ(ExtractGameType("X.DAILY_PUZZLE"), GameType::UNDEFINED);
    // A number that can't be a day gives the earliest date instead of overflowing.
    EXPECT_EQ(LastDatePlayed::GetDate(std::numeric_limits<int>::max()), DateTime::Min());
}

TEST(ScoreMeter, SumsItsPartsUpToTheMaximum) {
    auto config = ScoreConfig::GenerateDefault();
    LexaroScore score, nothing;
    score.Core = Make<Core>();
    // The parts add up to 1150, which the meter limits to 1000. Compared with an empty score, the
    // difference is the same 1000.
    score.Core->Score = 950;
    score.Club = Make<Club>();
    score.Club->Score = 200;

    const ScoreMeterModel meter(*config, score, nothing);
    EXPECT_EQ(meter.Score.Value, 1000);
    EXPECT_EQ(meter.Score.Difference(), 1000);
    // All five parts are listed, although only two have a score here.
    EXPECT_EQ(meter.Parts.size(), 5u);
    // The default tiers are 200 points wide and begin at their lower bound: 199 is still tier 0
    // and 200 is tier 1. The last tier also takes in the maximum, so it ends at 1000 and not at
    // 999.
    EXPECT_EQ(meter.TierOf(199), 0);
    EXPECT_EQ(meter.TierOf(200), 1);
    EXPECT_EQ(meter.TierOf(1000), 4);
    EXPECT_EQ(meter.RangeOf(1), std::pair(200, 399));
    EXPECT_EQ(meter.RangeOf(4), std::pair(800, 1000));

    // Settings without tiers or parts must still give a usable meter, with tier 0 and an empty
    // list.
    const ScoreMeterModel unset(ScoreConfig(), score, score);
    EXPECT_EQ(unset.TierOf(unset.Score.Value), 0);
    EXPECT_EQ(unset.Parts.size(), 0u);
}

namespace {

struct Profile : testing::Test, RunningMatch {
    // Replaces the level service for the tests that need an open dial. The range from 10 to 1000
    // is what makes the page show stars out of 990.
    static void UnlockRating() {  // as if the player had reached level 7
        struct Unlocked : QuietLevels {
            int GetLevelByXp(int) const override { return 7; }
            XpRange GetMinMaxXP(int) const override { return {10, 1000}; }
        };
        CommonServiceFactory::Register<ILevelUpService, Unlocked>();
    }
    // The pause lets the animation after a tap finish, so that the next tap doesn't meet a moving
    // page.
    void TapAndWait(const char* node) {
        Tap(node);
        Wait(0.5);
    }
};

}

TEST_F(Profile, ShowsThePlayersWordsGamesAndRating) {
    // A new player has no rating yet. After the match, the page shows what has changed since this visit.
    Start();
    Tap("SettingsButton");
    TapAndWait("Close");
    // This first visit happens before UnlockRating, so the dial has to show its lock and the
    // required level.
    Tap("Header/Avatar/Touch");
    AwaitNode("Meter/Locked");
    Wait(0.5);
    EXPECT_EQ(TextOf("Meter/Locked"), "Level 7 required");
    EXPECT_FALSE(IsShown("Meter/Details"));
    TapAndWait("Back");

    UnlockRating();
    auto self = Service<ILexaroProfileService>()->Self();
    // A fixed seed makes the match run the same way each time.
    ControlServer("seed=7");
    EnterGame(CreateGame()->GameId);
    auto score = [&] { return Board().Rules().Game->Player(self->UserId)->Score; };
    int bestScore = 0;
    for (int turn = 0; turn < 3; ++turn) {
        AwaitTurn();
        // Read after AwaitTurn, so the difference is what this one word earns. The loop keeps the
        // highest of the three for the statistics below.
        const int before = score();
        ASSERT_TRUE(LayWord());
        Tap("Play");
        WaitUntil([&] { return score() > before; });
        bestScore = std::max(bestScore, score() - before);
    }
    AwaitTurn();
    // Resigning ends the match with a known result, one loss, after exactly three words.
    ChooseInMenu({"Resign", "ConfirmResign"});
    Tap("Skip");
    AwaitNode("Rematch");
    Tap("ToLobby");
    AwaitNode("Header/Avatar/Touch");
    Wait(1);

    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE);
    Tap("Meter/Details");
    // Leaves time for the dial to celebrate the new rating, because the cards appear after that.
    Wait(3);
    EXPECT_EQ(TextOf("Experience/Stars"), Concat(self->Xp - 10, " / 990"))
        << "The stars are counted from the beginning of the level";
    auto& stats = *self->Stats;
    EXPECT_EQ(stats.WordStats.At("HighestModernScoringWord")->Score(), bestScore);
    const ProfileStats profileStats(stats);
    EXPECT_EQ(profileStats.GamesPlayed(), 1);
    EXPECT_EQ(profileStats.GameWins(), 0);
    EXPECT_EQ(profileStats.GameLoss(), 1);
    // The total is divided by the three words laid above, and rounded to the nearest whole number.
    EXPECT_EQ(profileStats.WordAverageScore(), std::lround(profileStats.WordTotalScore() / 3.0));
    // The separators on both sides keep a best score of 24 from being found inside 124.
    EXPECT_NE(TextOf("Cards").find(Concat(" | ", bestScore, " | ")), std::string::npos);
    EXPECT_EQ(TextOf("Card/Results"), "Won 0 | Tied 0 | Lost 1");
    const int rating = Service<IScoreService>()->LoadCachedPlayerScore().CurrentScore->Score;
    EXPECT_GT(rating, 0);
    EXPECT_EQ(TextOf("Dial/Open"), Concat(rating));
    // The change equals the whole rating, so the value it is compared with has to be zero.
    EXPECT_EQ(TextOf("Standing/Row/Change"), Concat("+", rating));

    Tap("Meter/Head/Share");
    AwaitNode("Picture/Meter");
    EXPECT_EQ(TextOf("Picture/Meter/Dial/Open"), Concat(rating))
        << "The picture shows the whole score at once, ready to be shared";
    EXPECT_FALSE(IsShown("Picture/Meter/Details"));
    EXPECT_TRUE(Shows("Picture/Meter/Parts", "Matches"));
    TapAndWait("Close");
    Tap("Meter/Head/Info");
    TapAndWait("Close");

    Tap("Part");
    AwaitNode("Chart");
    Wait(0.6);
    EXPECT_EQ(AwaitNode("Chart").Children().size(), 3u);
    TapAndWait("Back");
    TapAndWait("Back");

    // The opponent's profile is compared with the player's. The opponent has won the game.
    Service<ILexaroPlayerService>()->ShowPlayerProfile(11);
    AwaitNode("ComparedMeter");
    Wait(0.6);
    // The player lost the one game between them, so the row reads 0 wins against 1.
    EXPECT_TRUE(TextOf("Cards/Card/ComparedFigures").starts_with("0 | Wins | 1"))
        << TextOf("Cards/Card/ComparedFigures");
}

TEST_F(Profile, TheTabKeyPassesOverFigures) {
    Start();
    UnlockRating();
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE);
    AwaitNode("Cards");
    Wait(1);
    // Two drags bring the figures into view. The assertion after them makes sure that the presses
    // below test something.
    for (int page = 0; page < 2; ++page) {
        Hand::Drag("Scroll", {0, 400});
        Wait(1);
    }
    ASSERT_TRUE(IsShown("Figure"));
    // Twenty presses are meant to take the focus past the figures, and the frame is checked after
    // each one, not just at the end.
    for (int press = 0; press < 20; ++press) {
        Hand::Press(Key::Tab);
        Wait(0.05);
        EXPECT_FALSE(IsShown("Figure/TabFrame")) << "Enter does nothing there";
    }
}

TEST_F(Profile, OfAnotherPlayerOffersFriendshipBlockingAndAGame) {
    Start();
    Service<ILexaroPlayerService>()->ShowPlayerProfile(11);
    AwaitNode("ComparedMeter");
    Wait(0.6);
    for (auto* own : {"MyFrames", "MyTiles"}) EXPECT_FALSE(IsShown(own)) << own;

    // Kept for the whole test, so the favourite flag can be followed on this object after the tap.
    auto opponent = Service<ILexaroPlayerService>()->GetPlayer(11);
    Tap("Favourite");
    WaitUntil([&] { return opponent->IsFavorite(); });

    // The same taps block and unblock, since the row switches to the opposite action. Each run
    // takes the page to the other state.
    auto toggleBlock = [&] {
        Tap("Options");
        Tap("BlockRow");
        Tap("Accept");
        Wait(1);
    };
    toggleBlock();
    // Both buttons must be gone: the expectation fails if either of them is still shown.
    EXPECT_FALSE(IsShown("Favourite") || IsShown("Challenge"));
    toggleBlock();
    EXPECT_TRUE(IsShown("Favourite"));

    Tap("Challenge");
    AwaitNode("VS");
}

TEST_F(Profile, AFailedLoadOfAnotherPlayerCanBeRetried) {
    Start();
    Wait(1);

    // LoadProfile sends four requests for a comparison, a profile and a rating for each player,
    // and there is one spoiled answer for each.
    ControlServer("faults=garbage,garbage,garbage,garbage");
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE, "12");
    AwaitNode("Retry");
    Wait(0.5);
    EXPECT_EQ(TextOf("Cards"), "");

    // The faults are lifted before the retry, so the same popup has to recover without being
    // opened again.
    ControlServer("faults=");
    Tap("Retry");
    AwaitNode("ComparedMeter");
    Wait(0.5);
    EXPECT_FALSE(IsShown("Retry"));
    EXPECT_NE(TextOf("Cards").find("All time"), std::string::npos);
}

TEST_F(Profile, ShowsSavedDataWhileTheServerIsSilent) {
    Start();
    Wait(1);

    const Connection hold = HoldRequests();
    Service<ILexaroPlayerService>()->ShowPlayerProfile(Service<ILexaroProfileService>()->Self()->UserId);
    // The limit of 10 seconds leaves room for the 5 seconds after which the popup gives up waiting
    // for the player's own data.
    WaitUntil([&] { return IsShown("Cards") && TextOf("Cards").starts_with("Words in matches"); }, 10);
    WaitUntilStill();
    EXPECT_FALSE(IsShown("Meter/Locked"));

    ControlServer("hold=off");
    // The answer arrives after the timeout, in a round that has passed, and must still bring up
    // the dial.
    AwaitNode("Meter/Locked");  // comes with the player's first score

    ControlServer("hold=on");
    Service<IPopupsService>()->DestroyAllPopups();
    // For another player there is no saved profile to fall back on, so the silent server leads to
    // the retry button.
    Service<ILexaroPlayerService>()->ShowPlayerProfile(12);
    AwaitNode("Retry");
}

TEST_F(Profile, KeepsExpressGamesApart) {
    StartMatch(Lexaro::GameMode::EXPRESS);
    auto self = Service<ILexaroProfileService>()->Self();
    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitState(BoardManagerStates::TILES_ANIMATE);
    // Read while the tiles are still moving, before the opponent's turn. It is the score of the
    // single word laid here, and so the best Express word.
    const int scored = Board().Rules().Game->Player(self->UserId)->Score;
    AwaitTurn();

    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE);
    AwaitNode("Card/Modes");
    // The card opens on normal games, where the Express word must not appear.
    EXPECT_EQ(TextOf("Card/Figures"), "Average | 0 | Best | 0");
    Tap("Card/Modes/Express");
    // The event makes the popup rebuild its cards. The new card has to stay on Express, or the
    // figures below would be those of normal games.
    LexaroProfileEvent::Raise(self);  // as when the player has chosen another tile
    Wait(0.5);
    EXPECT_TRUE(TextOf("Card/Figures").ends_with(Concat(" | ", scored))) << TextOf("Card/Figures");
    const auto words = TextOf("Card/Words");
    EXPECT_NE(words, "");

    Tap("Card/Modes/Normal");
    Wait(0.1);
    EXPECT_EQ(TextOf("Card/Words"), "");

    // If the player doesn't want to see sensitive words, blank tiles take their place.
    struct StrictFilter : IBadWordFilter {
        bool IsBadWord(std::string_view) const override { return true; }
        bool ContainsBadWord(std::string_view) const override { return true; }
    };
    CommonServiceFactory::Register<IBadWordFilter>(Make<StrictFilter>());
    self->PrivacyHideSensitiveWords = true;
    // Changing the mode builds the words again, now with the filter and the privacy setting in
    // place. Blank tiles add no letters to the text, so it has to be shorter than before.
    Tap("Card/Modes/Express");
    Wait(0.5);
    EXPECT_LT(TextOf("Card/Words").size(), words.size());
}
