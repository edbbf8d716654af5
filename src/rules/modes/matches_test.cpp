// Tests the rules that some matches add to the classic ones: challenges, duels, and rewards for turns.
#include <gmock/gmock.h>

#include "metagame/api/records/metagame_state.h"
#include "metagame/api/records/progression.h"
#include "modes/api/records/leagues.h"
#include "platform/foundation/api/records/inventory.h"
#include "metagame/api/records/metagame_objects.h"
#include "match/core/game_action_event.h"
#include "rules/modes/testing.h"
#include "rules/play/api/player_services.h"
#include "rules/play/api/records/player_actions.h"

using namespace Lexaro;
using testing::ElementsAre;

namespace {

// The tests share this fixture. TestGame gives them the game, its manager and the helpers that
// start games and build actions, and the members below add what the challenge tests repeat.
struct Matches : testing::Test, TestGame {
    // The first player lays the last tiles with this word.
    void PlayLastWord(TurnChallengeType type, std::string_view word) {
        // The 30 seconds only need to be there as a waiting time. No test here lets them run out,
        // because the opponent answers with an action at once.
        auto challenge = Make<TurnChallengeDataParcel>();
        challenge->TurnChallengeType = type;
        challenge->TurnChallengeGameOverWaitingTimeSeconds = 30;
        Start({11, 22}, {"TurnChallengeGameModule"}, {challenge});
        // Without this, a made-up word such as "cxt" could be refused when it is played, and there
        // would be nothing to challenge.
        Data().DoNotValidateWords = true;
        // With an empty bag, the rack can't be refilled after the word. That is what makes these
        // tiles the last ones.
        Data().TileBag->SetAvailableTiles({});
        // One pass for each player brings the turn back to player 11, who then plays the word.
        for (int user : {11, 22}) manager->ProcessAction(By(user, Make<PassTurnAction>()));
        // The rack gets exactly the letters of the word, so that playing it leaves no tile. The
        // opponent keeps a "q" and therefore hasn't finished as well.
        Player(0).Rack.clear();
        for (char letter : word) Player(0).Rack.push_back(std::string(1, letter));
        Player(1).Rack = {"q"};
        manager->ProcessAction(Word(word, 6, 7));
    }
    // Returns the record names of the newest actions, oldest first. `count` must not exceed the
    // number of actions, because std::span::last doesn't accept more than there are.
    std::vector<std::string> LastActions(size_t count) {
        std::vector<std::string> names;
        for (auto& action : std::span(Data().Actions).last(count)) {
            names.push_back(action->recordType().Name());
        }
        return names;
    }
};

}

// Goes through the ways in which a final word can end or continue a game. Every PlayLastWord
// starts a new game, so scores and racks don't carry over from one part to the next.
TEST_F(Matches, TheLastWordCanBeChallenged) {
    using enum TurnChallengeType;
    PlayLastWord(FivePoint, "cat");
    EXPECT_FALSE(game->IsGameOver());
    EXPECT_THAT(LastActions(2), ElementsAre("PlayTilesAction", "GameOverWaitingAction"));
    // While the game waits, the opponent can't go on playing as usual: swapping tiles is refused.
    // The challenge below and the pass further down are accepted.
    EXPECT_EQ(
        TryAction(By(22, Make<SwapTilesAction>())), RefusalCode(LexaroErrors::TurnChallenge::InvalidAction));

    // Read before the challenge, because a challenge to a correct word adds 5 points to the score
    // of the player who laid it.
    const int score = Data().TotalScore(11);
    manager->ProcessAction(By(22, Make<ChallengeWordAction>()));
    EXPECT_THAT(LastActions(3),
        ElementsAre("ChallengeWordAction", "TurnChallengeRewardAction", "ChallengeLastWordAction"));
    EXPECT_EQ(game->WinningPlayerId, 11);
    EXPECT_EQ(Data().TotalScore(11), score + 5);

    // A wrong word is taken back, and the game goes on.
    PlayLastWord(FivePoint, "cxt");
    manager->ProcessAction(By(22, Make<ChallengeWordAction>()));
    EXPECT_FALSE(game->IsGameOver());
    EXPECT_THAT(Player(0).Rack, ElementsAre("c", "x", "t"));
    EXPECT_TRUE(Data().BoardState->Tiles().empty());
    // The score is kept in two places, the classic data and the general player record. Taking back
    // the word must reset both.
    EXPECT_EQ(Data().TotalScore(11), 0);
    EXPECT_EQ(game->Player(11)->Score, 0);

    PlayLastWord(FivePoint, "cxt");  // the opponent doesn't challenge it
    // Passing gives up the challenge. The wrong word then stands, and player 11 wins with it.
    EXPECT_TRUE(manager->ProcessAction(By(22, Make<PassTurnAction>())));
    EXPECT_EQ(game->WinningPlayerId, 11);

    // With double challenges, the rules check the last word themselves.
    PlayLastWord(Double, "cat");
    EXPECT_THAT(LastActions(2), ElementsAre("PlayTilesAction", "ChallengeLastWordAction"));

    // No action of player 22 is needed here. The word is taken back during the same ProcessAction
    // call that played it, and player 11 has the turn again.
    PlayLastWord(Double, "cxt");
    EXPECT_FALSE(game->IsGameOver());
    EXPECT_EQ(game->CurrentPlayerId, 11);
    EXPECT_THAT(Player(0).Rack, ElementsAre("c", "x", "t"));
}

TEST_F(Matches, AChallengeCostsTheLoserTheTurn) {
    auto challenge = Make<TurnChallengeDataParcel>();
    challenge->TurnChallengeType = TurnChallengeType::Double;
    Start({11, 22}, {"TurnChallengeGameModule"}, {challenge});
    Data().DoNotValidateWords = true;
    // Nobody has played a word yet, so there is nothing to challenge.
    EXPECT_EQ(TryAction(By(22, Make<ChallengeWordAction>())),
        RefusalCode(LexaroErrors::TurnChallenge::InvalidTurnChallenge));

    // Both words are in the rack from the start. The second one doesn't depend on the letters that
    // are drawn after the first.
    Player(0).Rack = {"c", "a", "t", "c", "x", "t"};
    manager->ProcessAction(Word("cat", 6, 7));
    manager->ProcessAction(By(22, Make<ChallengeWordAction>()));
    // "cat" is a word, so the challenger loses the turn and player 11 plays twice in a row.
    EXPECT_EQ(game->CurrentPlayerId, 11);

    manager->ProcessAction(Word("cxt", 6, 8));
    manager->ProcessAction(By(22, Make<ChallengeWordAction>()));
    EXPECT_EQ(game->CurrentPlayerId, 22);
    // The three tiles are those of "cat". The challenged word has left the board, while the
    // earlier one stays.
    EXPECT_EQ(Data().BoardState->Tiles().size(), 3u);
    // The letters of "cxt" are back, but the rack has its normal size. Letters drawn in their
    // place must not stay on top of them, which would make ten.
    EXPECT_EQ(Player(0).Rack.size(), 7u);
}

// The second player resigns after a number of passes. After one pass, that player has not had a
// turn, and the game is cancelled. After two, both have had one, and it counts as a resignation.
// Against the negative id -3, the game is rejected even then.
TEST_F(Matches, AnEarlyResignationCancelsTheGame) {
    struct {
        int opponent, turns;
        GameStatus status;
        GameOverReason reason;
    } cases[] = {
        {22, 1, GameStatus::Rejected, GameOverReason::MATCH_CANCELLED},
        {22, 2, GameStatus::Resigned, GameOverReason::USER_RESIGNED},
        {-3, 2, GameStatus::Rejected, GameOverReason::USER_REJECTED},
    };
    for (auto [second, turns, status, reason] : cases) {
        Start({11, second}, {"TurnChallengeGameModule"}, {Make<TurnChallengeDataParcel>()});
        for (int i = 0; i < turns; ++i) {
            // Taking the id from CurrentPlayerId lets the passes alternate between the players,
            // whichever opponent the case has.
            manager->ProcessAction(By(game->CurrentPlayerId, Make<PassTurnAction>()));
        }

        auto resign = By(second, Make<ResignAction>());
        manager->ProcessAction(resign);
        EXPECT_EQ(game->Status, status);
        EXPECT_EQ(game->GameOverReason, reason);
    }
}

TEST_F(Matches, DuelsBeginAfterBothPlayersHavePaid) {
    Start({11, 22}, {"DuelGameModule"});
    manager->ProcessAction(By(11, Make<AnteUpAction>()));
    // Paying twice doesn't replace the opponent's payment. The antes are resolved when player 22
    // pays, too.
    manager->ProcessAction(By(11, Make<AnteUpAction>()));
    EXPECT_EQ(Data().Actions.size(), 3u);

    manager->ProcessAction(By(22, Make<AnteUpAction>()));
    EXPECT_THAT(LastActions(3), ElementsAre("AnteUpAction", "ResolveAntesAction", "ResetTimerAction"));

    manager->ProcessAction(By(11, Make<PassTurnAction>()));
    EXPECT_THAT(LastActions(2), ElementsAre("PassTurnAction", "ResetTimerAction"));
    // The timer is reset for the player whose turn begins, not for the one who has just passed.
    EXPECT_EQ(Data().Actions.back()->UserId, 22);

    manager->Forfeit(11);
    EXPECT_FALSE(manager->ProcessAction(By(22, Make<AnteUpAction>())));
}

TEST_F(Matches, PointsEarnStars) {
    struct League : ICommonLeagueService {
        Ref<LeagueProgressionDto> GetCurrentTier(int userId) override {
            // Player 11 has a place in a league and player 22 has none, so the null case is
            // covered as well.
            return userId == 11 ? Make<LeagueProgressionDto>() : nullptr;
        }
        OrderedMap<int, Ref<LexaroLeagueTierDto>> GetAllTiers() override {
            auto tier = Make<LexaroLeagueTierDto>();
            tier->Metadata.Set("BonusXpPercent", "0.1");
            return {{0, tier}};
        }
    };
    // Registered before Start, so that the service already exists when the module is set up.
    CommonServiceFactory::Register<ICommonLeagueService, League>();
    Start({11, 22}, {"TurnXpRewardsModule"});
    Data().PointsToXpMultiplier = 3.1;

    Player(0).Rack = {"c", "a", "t"};
    auto cat = Word("cat", 6, 7);
    manager->ProcessAction(cat);
    // The quantities below are derived from these 10 points, so the test stops here if the score
    // differs.
    ASSERT_EQ(cat->Score(), 10);

    auto& lines = Player(0).TurnRewardsModel->TurnRewards[cat->Id];
    ASSERT_EQ(lines.size(), 2u);
    // The multiplier turns 10 points into 31. The league's bonus of 0.1 is 3.1 of them, which is
    // expected as 4, and 31 and 4 make the 35 Stars of the other line.
    EXPECT_EQ(lines[0]->Quantity, 4);
    EXPECT_EQ(lines[1]->CommodityKey, "Stars");
    EXPECT_EQ(lines[1]->Quantity, 35);

    manager->ProcessAction(By(22, Make<PassTurnAction>()));
    EXPECT_TRUE(Player(1).TurnRewardsModel->TurnRewards.Empty());
}

TEST_F(Matches, PointsGiveExperienceToTheEquippedBoard) {
    // One class stands in for both services, since the equipped board and the objects must fit
    // together: "Board.Oak" has the id 5, and "Xp.Oak" refers to it with its RootId.
    struct Boards : ICommonInventoryService, ICommonMetagameObjectService {
        static Ref<MetagameObjectDto> NewObject(const char* key, int id, int rootId) {
            auto object = Make<MetagameObjectDto>();
            object->Key = key;
            object->Id = id;
            object->RootId = rootId;
            return object;
        }
        Text GetEquippedItem(int, std::string_view) override { return "Board.Oak"; }
        Ref<MetagameObjectDto> GetObjectByKey(const Text&) override { return NewObject("Board.Oak", 5, 0); }
        std::vector<Ref<MetagameObjectDto>> GetObjectsByType(int, MetagameObjectType) override {
            // The object of another board comes first. Choosing the first object instead of the
            // one with the right RootId would make the test fail.
            return {NewObject("Xp.Ash", 7, 4), NewObject("Xp.Oak", 8, 5)};
        }
        int CommodityCount(int /*userId*/, const Text& /*key*/) override { return 0; }
        bool DebitCommodity(int /*userId*/, const Text& /*key*/, int /*count*/, const LedgerEntry&) override {
            return false;
        }
        bool CreditCommodity(
            int /*userId*/, const Text& /*key*/, int /*count*/, const LedgerEntry&) override {
            return false;
        }
    };
    CommonServiceFactory::Register<ICommonInventoryService, Boards>();
    CommonServiceFactory::Register<ICommonMetagameObjectService, Boards>();
    Start({11, 22}, {"TurnBoardXpRewardsModule"});

    Player(0).Rack = {"c", "a", "t"};
    auto cat = Word("cat", 6, 7);
    manager->ProcessAction(cat);
    // Rewards are stored under the id of the action that earned them. at(0) throws if there is no
    // line, where [] would read past the end.
    auto& line = *Player(0).TurnRewardsModel->TurnRewards[cat->Id].at(0);
    EXPECT_EQ(line.CommodityKey, "Xp.Oak");
    EXPECT_EQ(line.Quantity, 10);
}

TEST_F(Matches, AnalyticsDescribeEachTurn) {
    Start();
    Data().BoardLayout->Extra = Make<BoardExtraFeatures>();
    // The square itself doubles the word. Analytics count the changing multiplier instead.
    Data().BoardLayout->Extra->ChangingMultipliers.Set(112, BoardSquareMultiplier::TL);
    Player(0).Rack = {"c", " ", "t"};
    // The capital letter marks the blank, which is played as an "a". The event reports the word in
    // lower case and counts one blank.
    auto cat = Word("cAt", 6, 7);
    manager->ProcessAction(cat);

    auto eventData = GameActionDataEvent::Generate(*game, cat, {.PlayerLevel = 3})->ToEventSpec();
    // The number of fields is checked, too, so that a field that is added or lost gets noticed
    // even if it isn't in the list below.
    EXPECT_EQ(std::ranges::distance(eventData), 58);
    // The board has 15 squares in a row, so column 6 of row 7 is square 7 * 15 + 6 = 111, and
    // three letters end at 113. The square with the changed multiplier, 112, lies in the middle.
    const Value::Map expected{
        {"word_played", "cat"},
        {"blank_tiles_used", 1},
        {"board_index_start", 111},
        {"board_index_end", 113},
        {"d_w_used", 0},
        {"t_l_used", 1},
        {"premium_spaces_used", 1},
        {"player_score", 0},
        {"player_level", 3},
        {"opponent_id", 22},
        {"player_tile_key", "Tile.Global"},
        {"powertiles_used", "[]"},
        {"players_id", R"([{"P":1,"V":11},{"P":2,"V":22}])"},
    };
    // Numbers and strings are compared as text, which lets one loop check them all.
    for (auto& [key, value] : expected) EXPECT_EQ(eventData.Get(key).ToText(), value.ToText()) << key.Str();

    auto pass = By(22, Make<PassTurnAction>());
    manager->ProcessAction(pass);
    eventData = GameActionDataEvent::Generate(*game, pass, {})->ToEventSpec();
    EXPECT_TRUE(eventData.Get("word_played").None());
    EXPECT_TRUE(eventData.Get("time_left").None());
    EXPECT_EQ(eventData.Get("turn_count").As<int>(), 2);
}

TEST_F(Matches, PlayersCanSwitchTheBoardTheySee) {
    auto boards = Make<MetagameDataParcel>();
    Start({11, -3, 22}, {"MetagameGameModule"}, {boards});
    // Three ids give two entries, as -3 gets none. Index 1 is therefore player 22, not the second
    // id in the list.
    ASSERT_EQ(boards->Players.size(), 2u);
    EXPECT_EQ(boards->Players[1]->EquippedBoard, "Board.Classic");
    EXPECT_TRUE(boards->Players[0]->ViewingSelf);
    EXPECT_FALSE(boards->Players[1]->ViewingSelf);

    auto switchView = By(22, Make<SwitchMetaViewAction>());
    // Choosing the board that player 22 has equipped means looking at one's own board, so
    // ViewingSelf becomes true.
    switchView->MetaView = "Board.Classic";
    manager->ProcessAction(switchView);
    EXPECT_TRUE(boards->Players[1]->ViewingSelf);
}
