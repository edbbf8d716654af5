#include <gtest/gtest.h>

#include "base/strings.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/showdown.h"
#include "modes/showdown/rack_board.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/puzzle_boost_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "server/core/testing.h"
#include "server/modes/showdown_round.h"

using namespace Lexaro;
using namespace Lexaro::Server;
using namespace Lexaro::Server::Testing;
using namespace LexaroErrors::Showdown;
using Mode = ShowdownGameStartMode;

namespace {

// A player who has unlocked showdowns, on a server of their own.
struct Visitor {
    static constexpr const char* FreeEntry = "FreeEntry.Showdown";
    static constexpr int EntryGems = 15;  // the price after the free entries
    static constexpr int Accepted = 0;

    TestServer server;
    Client player{server};
    int userId = 0, eventId = 0;
    Ref<GameDetailDto> game;

    Visitor() {
        RegisterRules();
        SetClock(DateTime(2027, 3, 10, 15, 0, 0, 0, DateTimeKind::Utc));
        userId = player.Register()->Id;
        player.ReachLevel(12);
        eventId = player.Get<ShowdownOverviewResponse>("showdown")->Events.at(0)->EventId;
    }
    void SetClock(DateTime time) { server.Set("clock=" + time.ToString()); }
    std::string Route(const char* what) const { return Concat("showdown/events/", eventId, '/', what); }

    Text errorMessage;  // of the last error

    // Post, Join, Claim and Report return the code of the server's error, or Accepted.
    int Post(const std::string& route, const Bytes& body = {}) {
        auto error = player.Failure(HttpMethod::Post, route, body);
        if (error) errorMessage = error->Message;
        return error ? error->ErrorCode : Accepted;
    }
    int Join(const Text& commodity, int quantity, Mode mode = Mode::Join, int round = 0) {
        ShowdownStartRequest request;
        request.EventId = eventId;
        request.Locale = GameLocale::English_US;
        request.StartMode = mode;
        request.RoundIndex = round;
        request.ExpectedEntryCost = Make<LineItemAdjustmentDto>();
        request.ExpectedEntryCost->CommodityKey = commodity;
        request.ExpectedEntryCost->Quantity = quantity;
        const int code = Post("showdown/events/join", Pack(request));
        if (code == Accepted) game = player.Get<ShowdownPlayerEventResponse>(Route("me"))->Game;
        return code;
    }
    int Claim(ShowdownExitType exit) {
        ShowdownClaimRewardsRequest request;
        request.ExitType = exit;
        request.RewardsType = ShowdownClaimRewardsType::IMPROVED;
        return Post(Route("claim"), Pack(request));
    }
    // Sends all actions of a round, followed by its end.
    int Report(std::vector<Ref<ActionBase>> actions, int totalScore, int bestScore,
        GameStatus status = GameStatus::Won) {
        auto over = Make<ShowdownGameOverAction>();
        over->UserId = userId;
        over->RoundScore = totalScore;
        over->WordHighScore = bestScore;
        over->ResultingStatus = status;
        ProcessEventsRequest turn;
        turn.Actions = std::move(actions);
        turn.Actions.push_back(over);
        return Post("hxgame/" + game->GameId.Str(), Pack(turn));
    }

    // Plays a round as the player's client does, with the racks that are dealt from the game's seed. The
    // actions are dated so many seconds after the start of the round.
    class Device {
    public:
        explicit Device(const Ref<GameDetailDto>& begunGame) : _rules(DeepCopy(begunGame)) {
            _rules.Init(DictionaryManager::ForLocale(GameLocale::English_US));
            auto& game = *_rules.CurrentGame;
            _board.emplace(_rules.Module<ShowdownModule>(),
                GetParcelOrFail<GameHeaderDataParcel>(game.Data)->RandomSeed,
                SpecialTilesConfig(GetParcelOrFail<ShowdownDataParcel>(game.Data)->SpecialTiles));
            _board->FlushBoardAndAddTiles();
        }
        // Lays the longest word that the rack allows.
        Ref<WordSubmitAction> LayWord(double second) {
            const ShowdownVadiRiveer finder(*DictionaryManager::ForLocale(GameLocale::English_US));
            auto words = finder.GetPossibleMovesWithBoardScores(_board->RackTiles(), _board->Slots());
            const auto longest =
                std::ranges::max(words, {}, [](auto& move) { return move.word.View().size(); });
            auto submit = Make<WordSubmitAction>();
            submit->PlayedWord = Make<WordSubmissionResult>();
            auto& word = *submit->PlayedWord;
            for (auto& tile : finder.ConvertDawgMoveToShowdownWord(longest, _board->RackTiles())) {
                word.Tiles.emplace_back(Make<PremiumTile>())->Letter = tile->Letter;
                _board->AddTileToBoard(tile);
            }
            word.Word = _board->GeneratedWord();
            word.Score = _board->GeneratedWordScore();
            _board->FlushBoardAndAddTiles();
            return Date(second, submit);
        }
        Ref<ActionBase> UseVortex(double second, bool isFree) {
            _board->ReplaceTilesKeepingPremiumStatus();
            auto use = Make<ShowdownVortexAction>();
            if (isFree) use->BoostListing = "";
            return Date(second, use);
        }

    private:
        template <class Action>
        Ref<Action> Date(double second, Ref<Action> action) {
            action->UserId = _rules.CurrentGame->CurrentPlayerId;
            action->TurnDate = _rules.CurrentGame->StartDate.AddSeconds(second);
            return action;
        }
        HxGameProgressManager _rules;
        std::optional<ShowdownRackBoardController> _board;
    };
    // These return the first action of a round.
    Ref<WordSubmitAction> FirstWord(double second) const { return Device(game).LayWord(second); }
    Ref<ActionBase> FirstVortex(double second, bool isFree) const {
        return Device(game).UseVortex(second, isFree);
    }
};

struct ServerShowdown : testing::Test, Visitor {};

}

TEST_F(ServerShowdown, AnEntryCostsItsPriceAndOnlyOneIsOpenAtATime) {
    EXPECT_EQ(Join("Gems", EntryGems), NoPlayerDataFound.ErrorCode);
    EXPECT_EQ(Post(Route("ack")), Accepted);
    EXPECT_EQ(Join("Gems", EntryGems), UserShouldUseFreeEntry.ErrorCode);

    // There are two free entries, and only one can be used at a time.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Join(FreeEntry, 1), Accepted);
        EXPECT_EQ(Join(FreeEntry, 1), PlayerAlreadyAddedToShowdownEvent.ErrorCode);
        EXPECT_EQ(Claim(ShowdownExitType::FORFEIT), Accepted);
    }
    EXPECT_EQ(Post(Route("ack")), Accepted);
    EXPECT_EQ(Join(FreeEntry, 1), NoFreeEntriesAvailable.ErrorCode);

    for (Text key : {"Coins", "Pearls"}) {
        EXPECT_EQ(Join(key, EntryGems), UnexpectedCommodity.ErrorCode);
        EXPECT_EQ(errorMessage, Concat("The commodity ", key, " is not a valid payment mode"));
    }
    EXPECT_EQ(Join("Gems", 1), UnexpectedCommodityQuantity.ErrorCode);
    EXPECT_EQ(Join("ShowdownTickets", 1), UserCannotAffordEntry.ErrorCode);
    EXPECT_EQ(Join("Showdown.VideoAdEntry", 1), UserCannotAffordEntry.ErrorCode);

    const int gems = player.OwnedCount("Gems");
    EXPECT_EQ(Join("Gems", EntryGems), Accepted);
    EXPECT_EQ(player.OwnedCount("Gems"), gems - EntryGems);

    EXPECT_EQ(Post(Concat("showdown/debug/", eventId, "/reset")), Errors::General::Unauthorized.ErrorCode);
    SetClock(game->StartDate.AddDays(1));
    EXPECT_EQ(Join("Gems", EntryGems), PastEvent.ErrorCode);
}

TEST_F(ServerShowdown, LeavingAfterALostFirstRoundBringsAPrize) {
    auto leave = [&] {
        ShowdownClaimRewardsRequest request;
        request.ExitType = ShowdownExitType::FORFEIT;
        return player.Post<ShowdownClaimRewardsResponse>(Route("claim"), request)->InboxRewards;
    };
    Post(Route("ack"));

    // A player who leaves before the first round has been played gets nothing.
    Join(FreeEntry, 1);
    EXPECT_FALSE(leave());

    Join(FreeEntry, 1);
    SetClock(*game->Expires);
    EXPECT_EQ(Report({}, 0, 0, GameStatus::Lost), Accepted);
    const auto prize = leave();
    ASSERT_TRUE(prize);
    EXPECT_EQ(prize->Rewards.at(0)->Quantity, 25);
}

TEST_F(ServerShowdown, RefusesImpossibleRounds) {
    Post(Route("ack"));
    Join(FreeEntry, 1);
    const int gems = player.OwnedCount("Gems");
    const int coins = player.OwnedCount("Coins");
    constexpr int impossible = Errors::Turns::InvalidStateTransition.ErrorCode;
    SetClock(game->StartDate.AddSeconds(20));

    // An honest round, which is reported at the end. The second vortex comes three seconds after the first,
    // but the client's copy of the server's clock stood still for half of that time.
    Device device(game);
    const auto first = device.LayWord(5);
    std::vector<Ref<ActionBase>> honest{
        first, device.UseVortex(6, /*isFree=*/true), device.UseVortex(7.5, /*isFree=*/false)};
    const int firstScore = first->PlayedWord->Score;
    int totalScore = firstScore;
    int bestScore = firstScore;
    for (double second : {10, 15}) {
        const auto word = device.LayWord(second);
        honest.push_back(word);
        totalScore += word->PlayedWord->Score;
        bestScore = std::max(bestScore, word->PlayedWord->Score);
    }

    // A total without words.
    EXPECT_EQ(Report({}, 500, 500), impossible);

    // A score that no word reaches with a single golden tile.
    const auto boasted = FirstWord(5);
    boasted->PlayedWord->Score = 999;
    EXPECT_EQ(Report({boasted}, 999, 999), impossible);

    // The same word twice, although its tiles have left the rack.
    EXPECT_EQ(Report({FirstWord(5), FirstWord(6)}, 2 * firstScore, firstScore), impossible);

    // A word whose letters aren't those of its tiles, or aren't on the rack.
    auto foreign = FirstWord(5);
    foreign->PlayedWord->Word = "quiz";
    EXPECT_EQ(Report({foreign}, firstScore, firstScore), impossible);
    foreign->PlayedWord->Tiles.clear();
    for (Text letter : {"q", "u", "i", "z"}) {
        foreign->PlayedWord->Tiles.emplace_back(Make<PremiumTile>())->Letter = letter;
    }
    EXPECT_EQ(Report({foreign}, firstScore, firstScore), impossible);

    // 25 words within five seconds.
    std::vector<Ref<ActionBase>> hasty;
    int hastyTotal = 0, hastyBest = 0;
    Device hastyDevice(game);
    while (hasty.size() < 25) {
        const auto word = hastyDevice.LayWord(5);
        hasty.push_back(word);
        hastyTotal += word->PlayedWord->Score;
        hastyBest = std::max(hastyBest, word->PlayedWord->Score);
    }
    EXPECT_EQ(Report(hasty, hastyTotal, hastyBest), impossible);

    // A word that is dated in the future.
    EXPECT_EQ(Report({FirstWord(30)}, firstScore, firstScore), impossible);

    // Four vortexes within half a second.
    std::vector<Ref<ActionBase>> vortexes{FirstVortex(5, /*isFree=*/true)};
    for (double second : {5.1, 5.3, 5.5}) vortexes.push_back(FirstVortex(second, /*isFree=*/false));
    EXPECT_EQ(Report(vortexes, 0, 0), impossible);

    // A second vortex that should be free, too.
    EXPECT_EQ(Report({FirstVortex(5, /*isFree=*/true), FirstVortex(15, /*isFree=*/true)}, 0, 0),
        LexaroErrors::Boosts::FreeBoostNotAvailable.ErrorCode);

    // A victory below the target score.
    const auto modest = FirstWord(5);
    modest->PlayedWord->Score = 1;
    EXPECT_EQ(Report({modest}, 1, 1), NotWinningScore.ErrorCode);

    EXPECT_EQ(Join("", 0, Mode::Continue, /*round=*/1), InvalidPlayerStateToContinue.ErrorCode);
    EXPECT_EQ(Report(honest, totalScore, bestScore), Accepted);
    EXPECT_EQ(Report(honest, totalScore, bestScore), InvalidPlayerStateToPlay.ErrorCode);
    EXPECT_EQ(player.OwnedCount("Gems"), gems - 2);

    // The player can go on to the next round, and only to that one, when this round is over.
    EXPECT_EQ(Join("", 0, Mode::Continue, /*round=*/1), InactiveRound.ErrorCode);
    SetClock(*game->Expires);
    EXPECT_EQ(Join("Gems", 5, Mode::BuyBack, /*round=*/0), PlayerIsNotInBuybackStatus.ErrorCode);
    EXPECT_EQ(Join("", 0, Mode::Continue, /*round=*/4), PlayerNotInRound.ErrorCode);
    EXPECT_EQ(Join("", 0, Mode::Continue, /*round=*/1), Accepted);

    // A player who reports no result in time is out, and gets the prize of the round before. The improved
    // prize would take a video ad.
    SetClock(game->Expires->AddMinutes(1));
    EXPECT_EQ(Report({}, 0, 0, GameStatus::Lost), InvalidPlayerStateToPlay.ErrorCode);
    EXPECT_NE(Claim(ShowdownExitType::JACKPOT_WINNER), Accepted);
    EXPECT_EQ(Claim(ShowdownExitType::ELIMINATION), Accepted);
    EXPECT_EQ(Claim(ShowdownExitType::ELIMINATION), RewardsAlreadyGranted.ErrorCode);
    EXPECT_EQ(player.OwnedCount("Coins"), coins + 100);
}

namespace {

struct WholeTournament : Visitor {
    static constexpr int Rounds = 5;

    // Plays a tournament, and returns what the player learns about it, without dates. The player reports each
    // round as soon as the target is reached, or else when the time is up.
    std::string Play(bool reportsEarly) {
        std::string story;
        Post(Route("ack"));
        EXPECT_EQ(Join(FreeEntry, 1), Accepted);
        const Listener listener(player, userId);
        const Text channel = player.Get<ShowdownPlayerEventResponse>(Route("me"))->PusherChannel;
        listener.Subscribe(player, channel);
        for (int round = 0; round < Rounds; ++round) {
            if (round > 0) EXPECT_EQ(Join("", 0, Mode::Continue, round), Accepted);
            // The last round always has its full length.
            const bool endsEarly = reportsEarly && round < Rounds - 1;
            const DateTime reportDate = PlayRound(endsEarly);
            const DateTime end = *Status()->Rounds.at(size_t(round))->EndTime;
            EXPECT_EQ(end, endsEarly ? reportDate.AddSeconds(8) : *game->Expires);

            SetClock(end);
            const auto status = Status();
            status->Rounds.clear();
            for (auto& contestant : status->CurrentPlayers) contestant->PictureUrl = {};  // has the port
            story += ToJson(*status) + '\n';
            for (auto& event : listener.AwaitEvents()) {
                const Text data = event["data"].As<Text>();
                const bool hasPicture = ParseJson(data)["Type"] == Value("ShowdownPlayerJoinedEvent");
                if (event["channel"] == Value(channel) && !hasPicture) story += data.Str() + '\n';
            }
        }
        ShowdownClaimRewardsRequest request;
        request.ExitType = ShowdownExitType::ELIMINATION;
        const auto prizes = player.Post<ShowdownClaimRewardsResponse>(Route("claim"), request)->Adjustments;
        for (auto& prize : prizes->Adjustments) story += ToJson(*prize) + '\n';
        return story;
    }

private:
    Ref<ShowdownEventStatusResponse> Status() const {
        return player.Get<ShowdownEventStatusResponse>(Route("status"));
    }
    // Lays a word each second until the target is reached, and reports the round. Returns the date of that.
    DateTime PlayRound(bool reportsEarly) {
        const int target = GetParcelOrFail<ShowdownDataParcel>(game->Data)->Round->Level->TargetScore;
        Device device(game);
        std::vector<Ref<ActionBase>> words;
        int total = 0, best = 0;
        while (total < target && words.size() < 20) {
            const auto word = device.LayWord(double(words.size() + 1));
            words.push_back(word);
            total += word->PlayedWord->Score;
            best = std::max(best, word->PlayedWord->Score);
        }
        const DateTime date = reportsEarly ? words.back()->TurnDate : *game->Expires;
        SetClock(date);
        EXPECT_EQ(Report(words, total, best), Accepted);
        return date;
    }
};

}

TEST(ServerShowdownTournament, HasTheSameResultsIfItsRoundsEndEarly) {
    const std::string story = WholeTournament().Play(/*reportsEarly=*/false);
    EXPECT_GT(std::ranges::count(story, '\n'), 100);
    EXPECT_EQ(WholeTournament().Play(/*reportsEarly=*/true), story);
}

// A round whose bag has only these letters, each in this number. They all fit on the rack together.
static Ref<GameDetailDto> RoundWith(GameLocale locale, const std::map<Text, int>& letters) {
    RegisterRules();
    auto round = Make<ShowdownDataParcel>();
    round->Locale = locale;
    round->TileBag = ClassicBoard(locale)->TileBagState;
    for (Text letter : CharacterMappings::CharacterMap(locale)) {
        const auto found = letters.find(letter);
        const int count = found == letters.end() ? 0 : found->second;
        while (round->TileBag->Count(letter) > count) round->TileBag->TryPullSpecificLetter(letter);
    }
    round->RiggedRack = Make<RiggedRackConfig>();
    round->RiggedRack->Vowels = round->RiggedRack->Consonants = 0;
    round->Round = Make<ShowdownDataParcelRound>();
    round->Round->Level = Make<ShowdownLevelDto>();
    auto& level = *round->Round->Level;
    for (auto& [letter, count] : letters) level.RackSize += count;
    level.WordSize = 6;
    level.TargetScore = 1;
    level.PremiumSquares.resize(6);
    for (int kind = 0; kind < 3; ++kind) {
        auto& special = *round->SpecialTiles.emplace_back(Make<ShowdownSpecialTile>());
        special.Score = 20;
        special.Probability = 1;
    }
    auto game = NewGame("g", {1}, Lexaro::GameType::RARADID, Lexaro::GameMode::SHOWDOWN, locale);
    game->Config->Modules = {"ShowdownModule"};
    game->Data.insert(game->Data.end(), {round, Make<ShowdownBoostsDataParcel>()});
    game->Expires = game->StartDate.AddSeconds(30);
    return game;
}

// Reports a round in which the same word was laid once for each of the scores. Returns the total that the
// server accepts.
static int JudgeRound(
    const Ref<GameDetailDto>& game, const std::vector<Text>& word, const std::vector<int>& scores) {
    std::vector<Ref<ActionBase>> actions;
    auto over = Make<ShowdownGameOverAction>();
    over->ResultingStatus = GameStatus::Won;
    for (int score : scores) {
        auto submit = Make<WordSubmitAction>();
        submit->PlayedWord = Make<WordSubmissionResult>();
        submit->PlayedWord->Word = Join(word, "");
        submit->PlayedWord->Score = score;
        for (auto& letter : word) {
            submit->PlayedWord->Tiles.emplace_back(Make<PremiumTile>())->Letter = letter;
        }
        over->RoundScore += score;
        over->WordHighScore = std::max(over->WordHighScore, score);
        actions.push_back(submit);
    }
    actions.push_back(over);
    for (auto& action : actions) {
        action->UserId = game->CurrentPlayerId;
        action->TurnDate = game->StartDate;
    }
    return ApplyShowdownRound(game, actions, false).Score;
}

TEST(ShowdownRound, SpanishDoubleLettersCanBeLaidAsTwoTiles) {
    const auto game =
        RoundWith(GameLocale::Spanish, {{"a", 3}, {"n", 1}, {"o", 1}, {"c", 1}, {"h", 1}, {"e", 1}});
    EXPECT_EQ(JudgeRound(game, {"n", "o", "c", "h", "e"}, {10}), 10);
}

// The tile "ch" takes one slot, so "z" lies on the triple letter: 5 + 1 + 3 * 10 + 1 = 37. With two special
// tiles, the word is worth 20 + 1 + 3 * 20 + 1 = 82.
TEST(ShowdownRound, ASpanishDoubleLetterTakesOneSlot) {
    const auto game = RoundWith(GameLocale::Spanish, {{"ch", 1}, {"o", 1}, {"z", 1}, {"a", 1}});
    GetParcelOrFail<ShowdownDataParcel>(game->Data)->Round->Level->PremiumSquares[2] =
        PremiumTileType::TRIPLE_LETTER;
    EXPECT_EQ(JudgeRound(game, {"ch", "o", "z", "a"}, {37, 82}), 119);
}

// Each time that the rack is filled up, one of the new tiles is special. The letter "a" is worth 1, and 20 on
// a special tile.
TEST(ShowdownRound, ASpecialTileCountsOnce) {
    auto play = [](const std::vector<int>& scores) {
        return JudgeRound(RoundWith(GameLocale::English_US, {{"a", 4}}), {"a", "a"}, scores);
    };
    EXPECT_EQ(play({21, 21, 21}), 63);
    EXPECT_EQ(play({2, 40}), 42);
    EXPECT_THROW(play({21, 40}), CommonException);
    EXPECT_THROW(play({2, 40, 40}), CommonException);
}
