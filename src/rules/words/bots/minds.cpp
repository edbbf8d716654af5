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

// One choice of all its moves.
class PlainMind : public Mind {
public:
    PlainMind(std::unique_ptr<BaseBot> bot, bool useCommonWords)
        : _bot(std::move(bot)), _useCommonWords(useCommonWords) {}

    BotTurn Choose(const AiSituation& situation, IRandom&) override {
        _bot->Initialize(situation.rack, situation.layout, situation.board);
        return _bot->Run(ToGameLocale(situation.bag->Locale), ChanceToWin(situation), situation.scoreDelta,
            _useCommonWords, situation.isFirstGame);
    }
    // A close game is what it learns for.
    void EndGame(int scoreDelta) override {
        _bot->Feedback(0, scoreDelta, std::abs(scoreDelta) <= 15 ? 20 : -1);
    }

protected:
    virtual double ChanceToWin(const AiSituation&) const { return -1; }

private:
    const std::unique_ptr<BaseBot> _bot;
    const bool _useCommonWords;
};

class AdaptiveMind : public PlainMind {
    using PlainMind::PlainMind;
    double ChanceToWin(const AiSituation& situation) const override {
        return WinProb::Measured().GetWinProb(situation.scoreDelta, situation.bag->TilesLeft());
    }
};

// By phases, and with the other player's replies in view.
class PhasedMind : public Mind {
public:
    explicit PhasedMind(BotDifficultyKey difficulty) : _difficulty(difficulty) {}
    BotTurn Choose(const AiSituation& situation, IRandom& random) override {
        auto own = situation;
        own.botDifficultyKey = _difficulty;
        return PlayAiTurn(own, random);
    }

private:
    const BotDifficultyKey _difficulty;
};

class PersonalMind : public Mind {
public:
    explicit PersonalMind(double skill) : _skill(skill) {}
    BotTurn Choose(const AiSituation& situation, IRandom& random) override {
        return PlayLikeAPerson(situation, _skill, random);
    }

private:
    const double _skill;
};

using Numbers = std::vector<double>;
using Made = std::unique_ptr<BaseBot>;

const std::initializer_list<std::tuple<std::string_view, Numbers, Made (*)(const Numbers&)>> plainMinds = {
    {"random", {}, [](auto&) -> Made { return std::make_unique<Rando>(); }},
    {"medium", {}, [](auto&) -> Made { return std::make_unique<AdjustableBot>(Difficulty::MEDIUM); }},
    {"hard", {}, [](auto&) -> Made { return std::make_unique<AdjustableBot>(Difficulty::HARD); }},
    {"expert", {}, [](auto&) -> Made { return std::make_unique<AdjustableBot>(Difficulty::EXPERT); }},
    {"master", {}, [](auto&) -> Made { return std::make_unique<AdjustableBot>(Difficulty::MASTER); }},
    // The score of each turn, and how far it may be off.
    {"even", {20, 5},
        [](auto& n) -> Made { return std::make_unique<AverageScoreBot>(int(n[0]), int(n[1])); }},
    // The score that it comes near, and how seldom it does.
    {"curve", {20, 2}, [](auto& n) -> Made { return std::make_unique<CurveBot>(int(n[0]), float(n[1])); }},
    // The least and the greatest lead that it wants.
    {"close", {-10, 10}, [](auto& n) -> Made { return std::make_unique<MinimizeScoreDiffBot>(n[0], n[1]); }},
    // What it adds to its arrears, from and to; what it plays for when it leads, from and to; the most that it makes up for in one
    // turn; how often it may lay all its tiles.
    {"elastic", {0, 4, 8, 16, 40, 0},
        [](auto& n) -> Made {
            return std::make_unique<ElasticBot>(ElasticBot::ElasticBotOffsets{int(n[0]), int(n[1]), int(n[2]),
                                                    int(n[3]), 0, int(n[4]), float(n[5])},
                false);
        }},
};

const std::initializer_list<std::pair<std::string_view, BotDifficultyKey>> phasedMinds = {
    {"phased-beginner", BotDifficultyKey::BEGINNER},
    {"phased-easy", BotDifficultyKey::EASY},
    {"phased-medium", BotDifficultyKey::MEDIUM},
    {"phased-hard", BotDifficultyKey::HARD},
    {"phased-master", BotDifficultyKey::MASTER},
    {"phased-grandmaster", BotDifficultyKey::GRANDMASTER},
    {"middling", BotDifficultyKey::EDUCATION_FIRST_AVAILABLE_MOVE},
};

}

std::shared_ptr<Mind> MakeMind(std::string_view description, const Ref<MDP>& memory) {
    auto words = Split(description, " ", true);
    const bool isCommon = !words.empty() && words[0] == "common";
    if (isCommon) words.erase(words.begin());
    const Text name = words.empty() ? "" : words[0];
    if (auto optimal = ParseNumber<double>(name)) {
        return std::make_shared<PlainMind>(std::make_unique<AdjustableBot>(*optimal), isCommon);
    }
    if (name == "adaptive") return std::make_shared<AdaptiveMind>(std::make_unique<AdaptiveBot>(), isCommon);
    if (name == "person" && words.size() == 2) {
        if (auto skill = ParseNumber<double>(words[1])) return std::make_shared<PersonalMind>(*skill);
    }
    if (name == "learner") return std::make_shared<PlainMind>(std::make_unique<MDPBot>(memory), isCommon);

    std::string known = " person adaptive learner";
    for (auto& [called, difficulty] : phasedMinds) {
        if (called == name.View()) return std::make_shared<PhasedMind>(difficulty);
        known += Concat(" ", called);
    }
    for (auto& [called, usual, make] : plainMinds) {
        known += Concat(" ", called);
        if (called != name.View()) continue;
        auto numbers = usual;
        for (size_t i = 1; i < words.size(); ++i) {
            auto number = ParseNumber<double>(words[i]);
            if (!number || i > numbers.size()) {
                throw InvalidArgument(Concat(name, " takes ", numbers.size(), " numbers, not ", description));
            }
            numbers[i - 1] = *number;
        }
        return std::make_shared<PlainMind>(make(numbers), isCommon);
    }
    throw InvalidArgument(Concat("Nobody thinks like ", description, ", only numbers and", known));
}

Ref<CompleteTurnActionBase> ChooseTurn(Mind& mind, const GameDetailDto& game, IRandom& random) {
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game.Data);
    auto header = GetParcel<GameHeaderDataParcel>(game.Data);
    const int own = game.CurrentPlayerId, next = classic->GetNextPlayingUserId(own);
    auto rackOf = [&](int userId) {
        auto player = std::ranges::find(classic->Players, userId, [](auto& each) { return each->UserId; });
        return BotMoveHelper::CreateRack(classic->Locale, player->As<LexaroPlayerStateDataParcel>()->Rack);
    };
    AiSituation situation{next, own, game.GameMode, std::nullopt, classic->TurnCount(),
        classic->TotalScore(own) - classic->TotalScore(next), classic->BoardLayout, classic->BoardState,
        classic->TileBag, rackOf(own), rackOf(next)};
    situation.isFirstGame = header && header->IsFtueGame;

    const BotTurn turn = mind.Choose(situation, random);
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
    action->UserId = own;
    return action;
}

}
