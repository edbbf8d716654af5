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
    EXPECT_EQ(GetImpactedGroupings("W", GameType::LEXARO, Lexaro::GameMode::MODERN),
        (std::vector<Text>{"W.LEXARO", "W.LEXARO.MODERN", "W.MODERN", "W.LEXARO.CONTEMPORARY",
            "W.LEXARO.NON_TOURNAMENT_STYLE", "W.CONTEMPORARY", "W.NON_TOURNAMENT_STYLE"}));

    for (auto* tail :
        {"", ".LEXARO.CLASSIC", ".LEXARO.NON_TOURNAMENT_STYLE", ".CLASSIC", ".LEXARO", ".lexaro.classic"}) {
        EXPECT_EQ(GetRootStat(Concat("Words.Length.5", tail)), "Words.Length.5") << tail;
    }
    EXPECT_EQ(ExtractGameType("X.LEXARO.DAILY_PUZZLE"), GameType::LEXARO);
    EXPECT_EQ(ExtractGameType("X.DAILY_PUZZLE"), GameType::UNDEFINED);
    EXPECT_EQ(LastDatePlayed::GetDate(std::numeric_limits<int>::max()), DateTime::Min());
}

TEST(ScoreMeter, SumsItsPartsUpToTheMaximum) {
    auto config = ScoreConfig::GenerateDefault();
    LexaroScore score, nothing;
    score.Core = Make<Core>();
    score.Core->Score = 950;
    score.Club = Make<Club>();
    score.Club->Score = 200;

    const ScoreMeterModel meter(*config, score, nothing);
    EXPECT_EQ(meter.Score.Value, 1000);
    EXPECT_EQ(meter.Score.Difference(), 1000);
    EXPECT_EQ(meter.Parts.size(), 5u);
    EXPECT_EQ(meter.TierOf(199), 0);
    EXPECT_EQ(meter.TierOf(200), 1);
    EXPECT_EQ(meter.TierOf(1000), 4);
    EXPECT_EQ(meter.RangeOf(1), std::pair(200, 399));
    EXPECT_EQ(meter.RangeOf(4), std::pair(800, 1000));

    const ScoreMeterModel unset(ScoreConfig(), score, score);
    EXPECT_EQ(unset.TierOf(unset.Score.Value), 0);
    EXPECT_EQ(unset.Parts.size(), 0u);
}

TEST(Profile, ShowsThePlayersWordsGamesAndRating) {
    struct Unlocked : QuietLevels {
        int GetLevelByXp(int) const override { return 7; }
        XpRange GetMinMaxXP(int) const override { return {10, 1000}; }
    };
    RunningMatch game;
    auto leave = [&] {
        game.Tap("Back");
        game.Wait(0.5);
    };
    auto closePopup = [&] {
        game.Tap("Close");
        game.Wait(0.5);
    };

    // A new player has no rating yet.
    game.Start();
    game.Tap("SettingsButton");
    closePopup();
    game.Tap("Header/Avatar/Touch");
    game.AwaitNode("Meter/Locked");
    game.Wait(0.5);
    EXPECT_EQ(game.TextOf("Meter/Locked"), "Level 7 required");
    EXPECT_FALSE(game.IsShown("Meter/Details"));
    leave();

    CommonServiceFactory::Register<ILevelUpService, Unlocked>();
    auto self = Service<ILexaroProfileService>()->Self();
    game.ControlServer("seed=7");
    game.EnterGame(game.CreateGame()->GameId);
    auto score = [&] { return game.Board().Rules().Game->Player(self->UserId)->Score; };
    int bestScore = 0;
    for (int turn = 0; turn < 3; ++turn) {
        game.AwaitTurn();
        const int before = score();
        ASSERT_TRUE(game.LayWord());
        game.Tap("Play");
        game.WaitUntil([&] { return score() > before; });
        bestScore = std::max(bestScore, score() - before);
    }

    game.AwaitTurn();
    game.ChooseInMenu({"Resign", "ConfirmResign"});
    game.Tap("Skip");
    game.AwaitNode("Rematch");
    game.Tap("ToLobby");
    game.AwaitNode("Header/Avatar/Touch");
    game.Wait(1);

    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE);
    game.Tap("Meter/Details");
    game.Wait(3);
    EXPECT_EQ(game.TextOf("Experience/Stars"), Concat(self->Xp - 10, " / 990"))
        << "The stars are counted from the beginning of the level";
    auto& stats = *self->Stats;
    EXPECT_EQ(stats.WordStats.At("HighestModernScoringWord")->Score(), bestScore);
    const ProfileStats profileStats(stats);
    EXPECT_EQ(profileStats.GamesPlayed(), 1);
    EXPECT_EQ(profileStats.GameWins(), 0);
    EXPECT_EQ(profileStats.GameLoss(), 1);
    EXPECT_EQ(profileStats.WordAverageScore(), std::lround(profileStats.WordTotalScore() / 3.0));
    EXPECT_NE(game.TextOf("Cards").find(Concat(" | ", bestScore, " | ")), std::string::npos);
    EXPECT_EQ(game.TextOf("Card/Results"), "Won 0 | Tied 0 | Lost 1");
    const int rating = Service<IScoreService>()->LoadCachedPlayerScore().CurrentScore->Score;
    EXPECT_GT(rating, 0);
    EXPECT_EQ(game.TextOf("Dial/Open"), Concat(rating));
    EXPECT_EQ(game.TextOf("Standing/Row/Change"), Concat("+", rating));

    game.Tap("Meter/Head/Share");
    game.AwaitNode("Picture/Meter");
    EXPECT_EQ(game.TextOf("Picture/Meter/Dial/Open"), Concat(rating))
        << "The picture shows the whole score at once, ready to be shared";
    EXPECT_FALSE(game.IsShown("Picture/Meter/Details"));
    closePopup();

    game.Tap("Meter/Head/Info");
    closePopup();

    game.Tap("Part");
    game.AwaitNode("Chart");
    game.Wait(0.6);
    EXPECT_EQ(game.AwaitNode("Chart").Children().size(), 3u);
    leave();

    for (int page = 0; page < 2; ++page) {
        Hand::Drag("Scroll", {0, 400});
        game.Wait(1);
    }
    for (int press = 0; press < 20; ++press) {
        Hand::Press(Key::Tab);
        game.Wait(0.05);
        EXPECT_FALSE(game.IsShown("Figure/TabFrame"))
            << "Tab passes over figures, because Enter does nothing there";
    }
    leave();

    // The opponent's profile is compared with the player's. The opponent has won the game.
    Service<ILexaroPlayerService>()->ShowPlayerProfile(11);
    game.AwaitNode("ComparedMeter");
    game.Wait(0.6);
    for (auto* own : {"MyFrames", "MyTiles"}) EXPECT_FALSE(game.IsShown(own)) << own;
    EXPECT_TRUE(game.TextOf("Cards/Card/ComparedFigures").starts_with("0 | Wins | 1"))
        << game.TextOf("Cards/Card/ComparedFigures");

    auto opponent = Service<ILexaroPlayerService>()->GetPlayer(11);
    game.Tap("Favourite");
    game.WaitUntil([&] { return opponent->IsFavorite(); });

    auto toggleBlock = [&] {
        game.Tap("Options");
        game.Tap("BlockRow");
        game.Tap("Accept");
        game.Wait(1);
    };
    toggleBlock();
    EXPECT_FALSE(game.IsShown("Favourite") || game.IsShown("Challenge"));
    toggleBlock();
    EXPECT_TRUE(game.IsShown("Favourite"));

    game.Tap("Challenge");
    game.AwaitNode("VS");
}

TEST(Profile, AFailedLoadOfAnotherPlayerCanBeRetried) {
    RunningGame game;
    game.Start();
    game.Wait(1);

    game.ControlServer("faults=garbage,garbage,garbage,garbage");
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE, "12");
    game.AwaitNode("Retry");
    game.Wait(0.5);
    EXPECT_EQ(game.TextOf("Cards"), "");

    game.ControlServer("faults=");
    game.Tap("Retry");
    game.AwaitNode("ComparedMeter");
    game.Wait(0.5);
    EXPECT_FALSE(game.IsShown("Retry"));
    EXPECT_NE(game.TextOf("Cards").find("All time"), std::string::npos);
}

TEST(Profile, ShowsSavedDataWhileTheServerIsSilent) {
    RunningGame game;
    game.Start();
    game.Wait(1);

    const Connection hold = RunningGame::HoldRequests();
    Service<ILexaroPlayerService>()->ShowPlayerProfile(Service<ILexaroProfileService>()->Self()->UserId);
    game.WaitUntil(
        [&] { return game.IsShown("Cards") && game.TextOf("Cards").starts_with("Words in matches"); }, 10);
    game.WaitUntilStill();
    EXPECT_FALSE(game.IsShown("Meter/Locked"));

    game.ControlServer("hold=off");
    game.AwaitNode("Meter/Locked");  // comes with the player's first score

    game.ControlServer("hold=on");
    Service<IPopupsService>()->DestroyAllPopups();
    Service<ILexaroPlayerService>()->ShowPlayerProfile(12);
    game.AwaitNode("Retry");
}

TEST(Profile, KeepsExpressGamesApart) {
    RunningMatch game;
    game.StartMatch(Lexaro::GameMode::EXPRESS);
    auto self = Service<ILexaroProfileService>()->Self();
    ASSERT_TRUE(game.LayWord());
    game.Tap("Play");
    game.AwaitState(BoardManagerStates::TILES_ANIMATE);
    const int scored = game.Board().Rules().Game->Player(self->UserId)->Score;
    game.AwaitTurn();

    Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE);
    game.AwaitNode("Card/Modes");
    EXPECT_EQ(game.TextOf("Card/Figures"), "Average | 0 | Best | 0");
    game.Tap("Card/Modes/Express");
    LexaroProfileEvent::Raise(self);  // as when the player has chosen another tile
    game.Wait(0.5);
    EXPECT_TRUE(game.TextOf("Card/Figures").ends_with(Concat(" | ", scored))) << game.TextOf("Card/Figures");
    const auto words = game.TextOf("Card/Words");
    EXPECT_NE(words, "");

    game.Tap("Card/Modes/Normal");
    game.Wait(0.1);
    EXPECT_EQ(game.TextOf("Card/Words"), "");

    // If the player doesn't want to see sensitive words, blank tiles take their place.
    struct StrictFilter : IBadWordFilter {
        bool IsBadWord(std::string_view) const override { return true; }
        bool ContainsBadWord(std::string_view) const override { return true; }
    };
    CommonServiceFactory::Register<IBadWordFilter>(Make<StrictFilter>());
    self->PrivacyHideSensitiveWords = true;
    game.Tap("Card/Modes/Express");
    game.Wait(0.5);
    EXPECT_LT(game.TextOf("Card/Words").size(), words.size());
}
