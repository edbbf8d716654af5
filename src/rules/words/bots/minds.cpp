/*
 * Creates computer players from short descriptions and lets them take turns in a real game.
 * MakeMind turns the text into a Mind, which wraps a simple bot, the play by phases or the
 * imitation of a person. ChooseTurn collects what the mind needs from the game's parcels into an
 * AiSituation, asks the mind for a turn and translates the answer into an action of the game. The
 * bots therefore need to know nothing about parcels or actions.
 */
#include "rules/words/bots/minds.h"

#include "base/numbers.h"
#include "base/strings.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/bot_strategies.h"
#include "rules/words/bots/person.h"
#include "rules/words/bots/win_prob.h"

namespace Lexaro {

namespace {

// Lets a BaseBot choose among all its moves.
class PlainMind : public Mind {
public:
    PlainMind(std::unique_ptr<BaseBot> bot, bool useCommonWords)
        : _bot(std::move(bot)), _useCommonWords(useCommonWords) {}

    // The bot is set up anew for each turn, but stays the same object, so whatever it adapts or
    // learns carries over. The generator that is passed in isn't used here, so its seed doesn't
    // determine the choice.
    BotTurn ChooseTurn(const AiSituation& situation, IRandom&) override {
        _bot->Initialize(situation.rack, situation.layout, situation.board);
        return _bot->Run(ToGameLocale(situation.bag->Locale), ChanceToWin(situation), situation.scoreDelta,
            _useCommonWords, situation.isFirstGame);
    }
    // Bots that learn get a reward for close games.
    void EndGame(int scoreDelta) override {
        // A difference of exactly 15 points still counts as close. The reward refers to the bot's
        // last move, as the final state has no tiles left in the bag.
        const bool isClose = std::abs(scoreDelta) <= 15;
        _bot->Feedback(/*tilesInBag=*/0, scoreDelta, /*reward=*/isClose ? 20 : -1);
    }

protected:
    // A negative number means that the chance is unknown.
    virtual double ChanceToWin(const AiSituation&) const { return -1; }

private:
    const std::unique_ptr<BaseBot> _bot;
    const bool _useCommonWords;
};

// Looks up the chance from the lead and the number of tiles in the bag, so that an AdaptiveBot can
// adjust its strength. For a pair that isn't in the table, the chance is unknown and the strength
// stays as it was.
class AdaptiveMind : public PlainMind {
    using PlainMind::PlainMind;
    double ChanceToWin(const AiSituation& situation) const override {
        return WinProb::Measured().GetWinProb(situation.scoreDelta, situation.bag->TilesLeft());
    }
};

// Plays by phases, and looks at the other player's possible replies (ai_behavior.h).
class PhasedMind : public Mind {
public:
    explicit PhasedMind(BotDifficultyKey difficulty) : _difficulty(difficulty) {}
    BotTurn ChooseTurn(const AiSituation& situation, IRandom& random) override {
        // The situation is constant and comes without a difficulty, so the mind fills in its own
        // in a copy.
        auto ownSituation = situation;
        ownSituation.botDifficultyKey = _difficulty;
        return PlayAiTurn(ownSituation, random);
    }

private:
    const BotDifficultyKey _difficulty;
};

class PersonalMind : public Mind {
public:
    explicit PersonalMind(double skill) : _skill(skill) {}
    BotTurn ChooseTurn(const AiSituation& situation, IRandom& random) override {
        return PlayLikeAPerson(situation, _skill, random);
    }

private:
    const double _skill;
};

using Numbers = std::vector<double>;
using BotPointer = std::unique_ptr<BaseBot>;

// The name of each mind, its default numbers, and the function that makes its bot from the numbers.
const std::initializer_list<std::tuple<std::string_view, Numbers, BotPointer (*)(const Numbers&)>>
    PlainMinds = {
        {"random", {}, [](auto&) -> BotPointer { return std::make_unique<RandomBot>(); }},
        {"medium", {},
            [](auto&) -> BotPointer { return std::make_unique<AdjustableBot>(Difficulty::MEDIUM); }},
        {"hard", {}, [](auto&) -> BotPointer { return std::make_unique<AdjustableBot>(Difficulty::HARD); }},
        {"expert", {},
            [](auto&) -> BotPointer { return std::make_unique<AdjustableBot>(Difficulty::EXPERT); }},
        {"master", {},
            [](auto&) -> BotPointer { return std::make_unique<AdjustableBot>(Difficulty::MASTER); }},
    // The score to aim at in each turn, and by how much it may be missed.
        {"even", {20, 5},
            [](auto& n) -> BotPointer { return std::make_unique<AverageScoreBot>(int(n[0]), int(n[1])); }},
    // The target score, and the exponent that keeps the bot away from it.
        {"curve", {20, 2},
            [](auto& n) -> BotPointer { return std::make_unique<CurveBot>(int(n[0]), float(n[1])); }},
    // The smallest and the greatest lead that the bot wants.
        {"close", {-10, 10},
            [](auto& n) -> BotPointer { return std::make_unique<MinimizeScoreDiffBot>(n[0], n[1]); }},
    // See ElasticBotOffsets: BelowMin, BelowMax, AboveMin, AboveMax, Ceiling and BingoChance.
        {"elastic", {0, 4, 8, 16, 40, 0},
            [](auto& n) -> BotPointer {
                // Equal ends are allowed, and make the bot aim at a single number. A negative
                // ceiling is refused later, by the constructor of ElasticBot.
                if (n[0] > n[1] || n[2] > n[3]) throw InvalidArgument("a range ends below its beginning");
                // The floor is fixed at 0, so a ceiling of 0 means that there is no ceiling.
                const ElasticBot::ElasticBotOffsets offsets{
                    .BelowMin = int(n[0]),
                    .BelowMax = int(n[1]),
                    .AboveMin = int(n[2]),
                    .AboveMax = int(n[3]),
                    .Floor = 0,
                    .Ceiling = int(n[4]),
                    .BingoChance = float(n[5]),
                };
                return std::make_unique<ElasticBot>(offsets, /*favorLongerWords=*/false);
            }},
};

const std::initializer_list<std::pair<std::string_view, BotDifficultyKey>> PhasedMinds = {
    {"phased-beginner", BotDifficultyKey::BEGINNER},
    {"phased-easy", BotDifficultyKey::EASY},
    {"phased-medium", BotDifficultyKey::MEDIUM},
    {"phased-hard", BotDifficultyKey::HARD},
    {"phased-master", BotDifficultyKey::MASTER},
    {"phased-grandmaster", BotDifficultyKey::GRANDMASTER},
    {"middling", BotDifficultyKey::EDUCATION_FIRST_AVAILABLE_MOVE},
};

}

// Reads the numbers behind the name of a mind. Those that are missing keep their default values.
static Numbers ReadNumbers(const std::vector<Text>& words, Numbers numbers, std::string_view description) {
    // The first word is the name, so word 1 belongs to number 0. "even 12" gives 12 and the
    // default 5, while "even 12 3 4" fails at the third number, as there are only two.
    for (size_t i = 1; i < words.size(); ++i) {
        auto number = ParseNumber<double>(words[i]);
        if (!number || i > numbers.size()) {
            throw InvalidArgument(Concat(words[0], " takes ", numbers.size(), " numbers, not ", description));
        }
        numbers[i - 1] = *number;
    }
    return numbers;
}

std::shared_ptr<Mind> MakeMind(std::string_view description, const Ref<MDP>& memory) {
    auto words = Split(description, " ", true);
    // "common" can stand before a name, as in "common hard", and limits the bot to common words.
    // It has no effect on persons and on minds that play by phases.
    const bool isCommon = !words.empty() && words[0] == "common";
    if (isCommon) words.erase(words.begin());
    const Text name = words.empty() ? "" : words[0];
    // A plain number is the strength of an AdjustableBot, whose constructor limits it to the range
    // from 0 to 1.
    if (auto optimal = ParseNumber<double>(name)) {
        return std::make_shared<PlainMind>(std::make_unique<AdjustableBot>(*optimal), isCommon);
    }
    if (name == "adaptive") return std::make_shared<AdaptiveMind>(std::make_unique<AdaptiveBot>(), isCommon);
    // Needs exactly one number, the skill, of which anything above 1 counts as 1. Without a valid
    // number, the search goes on and ends in the error below, since no list contains this name.
    if (name == "person" && words.size() == 2) {
        const auto skill = ParseNumber<double>(words[1]);
        if (skill) return std::make_shared<PersonalMind>(std::min(*skill, 1.0));
    }
    // Learners that are made with the same memory learn together. As an MDP isn't thread-safe,
    // they must not play at the same time.
    if (name == "learner") return std::make_shared<PlainMind>(std::make_unique<MDPBot>(memory), isCommon);

    // The names are collected during the search. If it reaches the end, the list is complete and
    // can be shown in the error.
    std::string allNames = " person adaptive learner";
    for (auto& [mindName, difficulty] : PhasedMinds) {
        if (mindName == name.View()) return std::make_shared<PhasedMind>(difficulty);
        allNames += Concat(" ", mindName);
    }
    for (auto& [mindName, defaultNumbers, makeBot] : PlainMinds) {
        if (mindName == name.View()) {
            // The default numbers are copied for each call, so those in the table stay unchanged.
            auto bot = makeBot(ReadNumbers(words, defaultNumbers, description));
            return std::make_shared<PlainMind>(std::move(bot), isCommon);
        }
        allNames += Concat(" ", mindName);
    }
    throw InvalidArgument(Concat("Nobody thinks like ", description, ", only numbers and", allNames));
}

Ref<CompleteTurnActionBase> ChooseTurn(Mind& mind, const GameDetailDto& game, IRandom& random) {
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game.Data);
    // The header is optional: without it, the game doesn't count as a first one. The classic
    // parcel is required.
    auto header = GetParcel<GameHeaderDataParcel>(game.Data);
    const int ownId = game.CurrentPlayerId;
    const int opponentId = classic->GetNextPlayingUserId(ownId);
    auto rackOf = [&](int userId) {
        // The result is used without a test for the end, so both ids must belong to players of
        // this game.
        auto player = std::ranges::find(classic->Players, userId, [](auto& each) { return each->UserId; });
        return BotMoveHelper::CreateRack(classic->Locale, player->As<LexaroPlayerStateDataParcel>()->Rack);
    };
    // The situation is seen from the bot's side: `userId` is the opponent, and a positive
    // `scoreDelta` means that the bot leads. Board and bag are the game's own objects, so a mind
    // must not change them.
    AiSituation situation{
        .userId = opponentId,
        .botUserId = ownId,
        .gameMode = game.GameMode,
        .botDifficultyKey = std::nullopt,
        .turnNumber = classic->TurnCount(),
        .scoreDelta = classic->TotalScore(ownId) - classic->TotalScore(opponentId),
        .layout = classic->BoardLayout,
        .board = classic->BoardState,
        .bag = classic->TileBag,
        .rack = rackOf(ownId),
        .opponentRack = rackOf(opponentId),
    };
    situation.isFirstGame = header && header->IsFtueGame;

    const BotTurn turn = mind.ChooseTurn(situation, random);
    // Passing is the fallback. It also replaces an exchange if the bag holds fewer tiles than a
    // full rack, as the condition below requires.
    Ref<CompleteTurnActionBase> action = Make<PassTurnAction>();
    if (turn.turnType == TurnActionType::PlaceWord) {
        auto play = Make<PlayTilesAction>();
        play->Tiles = BotMoveHelper::ToTransferTiles(turn.tileSubmissions);
        action = play;
    } else if (turn.turnType == TurnActionType::SwapLetters &&
        classic->TileBag->TilesLeft() >= BoardLayout::RACK_TILE_MAX) {
        auto swap = Make<SwapTilesAction>();
        swap->Tiles = BotMoveHelper::ToTransferTiles(turn.swappingTiles);
        action = swap;
    }
    // Set at the end, so that it applies to whichever action was chosen.
    action->UserId = ownId;
    return action;
}

}
