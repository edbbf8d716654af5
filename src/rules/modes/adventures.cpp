/*
 * Deals racks, returns played letters to the bag and ends games that are stuck, in response to the
 * actions of an adventure. The methods share two parcels of the game's state, which Init has to
 * fetch first. After a play, expired letters go back, the new ones are recorded, and only then are
 * racks dealt: several are tried, and GetRackDistance picks the one to keep. The functions at the
 * end derive goals and turn limits for repeated runs.
 */
#include "rules/modes/adventures.h"

#include "base/numbers.h"
#include "base/unicode.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_refill.h"
#include "rules/play/rack_tiles.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

void AdventuresGameModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    _adventure = GetParcelOrFail<AdventureDataParcel>(parcels);
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _dictionary = parameters.DictionaryManager;
    _random = parameters.Random;
}

Ref<ActionBase> AdventuresGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    if (action.Is<ExtendGameAction>()) ++_adventure->PurchasedExtensions;
    if (action.Is<StartGameAction>() && _game->DelegateRackRefill) DealSuitableRacks(false);
    if (auto play = action.As<PlayTilesAction>(); play && flags == Flags::None) {
        // Expired letters go back before the refill, so that the new rack can contain them.
        ReturnExpiredQuarantineTiles();
        PutTilesToQuarantine(*play);
        if (_game->DelegateRackRefill) {
            play->TilesReceived = RefillRack(play->UserId, true);
            std::ranges::sort(play->TilesReceived);
        }
    }
    auto reshuffle = action.As<RackReshuffleAction>();
    if (!reshuffle) return nullptr;
    if (_game->DelegateRackRefill) reshuffle->TilesReceived = ReshuffleRack(reshuffle->UserId);
    auto player = PlayerOf(*_game, reshuffle->UserId);
    // Checks the new rack, and with the full word list, although racks are dealt by common words:
    // the player loses only if no word at all fits.
    if (player && !FindMoves(*player, DawgType::Full).empty()) return nullptr;
    return EndGame(*action, GameOverReason::NO_MORE_VALID_MOVES, GameStatus::Lost, action->UserId,
        action->TurnDate, flags);
}

// ---- Letters in quarantine ----

void AdventuresGameModule::ReturnExpiredQuarantineTiles() {
    auto& quarantined = _adventure->QuarantinedLetters;
    for (uint16_t square : quarantined.Keys()) {
        auto letter = quarantined.Get(square);
        // With QuarantineTurns at 3, a letter from turn 5 stays through turn 7 and returns in turn
        // 8.
        if (_game->TurnCount() - letter->Turn < _adventure->QuarantineTurns) continue;
        _game->TileBag->ReturnLetter({_dictionary->Locale(), letter->Letter});
        quarantined.Remove(square);
    }
}

void AdventuresGameModule::PutTilesToQuarantine(const PlayTilesAction& play) {
    auto& quarantined = _adventure->QuarantinedLetters;
    for (auto& word : play.WordsPlayed) {
        for (auto& tile : word->Tiles) {
            const bool isBlank = Tile::IsBlankTile(tile->Flags);
            // A tile where two words cross occurs in both, and the square as the key keeps its
            // letter from being recorded twice. Blanks are not recorded, so they do not return to
            // the bag here.
            if (isBlank || !tile->BoardIndex || quarantined.Contains(*tile->BoardIndex)) continue;
            auto letter = Make<QuarantineTurnLetter>();
            letter->Letter = Tile::GetLetterForFlag(_dictionary->Locale(), tile->Flags).value();
            letter->Turn = _game->TurnCount();
            quarantined.Set(*tile->BoardIndex, letter);
        }
    }
}

// ---- Racks ----

std::vector<Text> AdventuresGameModule::RefillRack(int userId, bool inTurn) {
    auto player = PlayerOf(*_game, userId);
    if (!player) return {};
    const size_t keptCount = player->Rack.size();
    DealSuitableRacks(inTurn);
    // The new letters are found by position, which relies on dealing to leave the old ones in
    // front. If 4 letters were kept and the rack now has 7, the last 3 are returned.
    return {player->Rack.begin() + ptrdiff_t(keptCount), player->Rack.end()};
}

std::vector<Text> AdventuresGameModule::ReshuffleRack(int userId) {
    auto player = PlayerOf(*_game, userId);
    if (!player) return {};
    // With an empty rack, RefillRack counts no kept letters and returns the whole new rack.
    ClearRack(*_game, *player, _dictionary->Locale());
    return RefillRack(userId, true);
}

std::vector<Move> AdventuresGameModule::FindMoves(
    const LexaroPlayerStateDataParcel& player, DawgType wordList) const {
    auto rack = BotMoveHelper::CreateRack(_dictionary->Locale(), player.Rack);
    return DawgBoardScanner(DawgFile{_dictionary->Locale(), wordList})
        .Scan(*_game->BoardLayout, *_game->BoardState, rack);
}

// Deals several times from the same bag, and keeps the racks that suit the level best.
void AdventuresGameModule::DealSuitableRacks(bool inTurn) {
    // Racks and bag must be saved and restored together, or letters would be lost or doubled.
    struct Deal {
        std::vector<std::vector<Text>> racks;
        TileBagState bag;
    };
    std::vector<Ref<LexaroPlayerStateDataParcel>> players;
    for (auto& player : _game->Players) players.push_back(player.As<LexaroPlayerStateDataParcel>());
    auto saveDeal = [&] {
        Deal deal{{}, *_game->TileBag};
        for (auto& player : players) deal.racks.push_back(player->Rack);
        return deal;
    };
    auto restoreDeal = [&](const Deal& deal) {
        for (size_t i = 0; i < players.size(); ++i) players[i]->Rack = deal.racks[i];
        *_game->TileBag = deal.bag;
    };

    const auto& modifiers = *_adventure->AdventuresRackModifiers;
    const auto constraints =
        GetRackConstraints(*_game, _dictionary->Locale(), GameMode::ADVENTURE, *_random, inTurn);
    // If the first seat has no real user, there must be a second one, or at() throws below.
    const size_t humanSeat = Constants::UserConstants::IsRealUser(players.at(0)->UserId) ? 0 : 1;
    const Deal initialDeal = saveDeal();
    std::optional<Deal> bestDeal;
    int bestDistance = std::numeric_limits<int>::max();
    for (int i = 0; i < std::max(1, modifiers.MaxRackRetries) && bestDistance > 0; ++i) {
        // Each attempt starts from the same racks and bag. The random generator is not reset, so
        // the attempts can differ.
        restoreDeal(initialDeal);
        CommonRackRefill(*_game, GameMode::ADVENTURE, *_random, constraints);
        int distance =
            GetRackDistance(*modifiers.RackType, FindMoves(*players.at(humanSeat), DawgType::Common));
        // The first deal is kept even if it allows no move. As the loop runs at least once,
        // bestDeal is set when it ends.
        if (bestDeal && distance >= bestDistance) continue;
        bestDeal = saveDeal();
        bestDistance = distance;
    }
    restoreDeal(*bestDeal);
}

// Suppose the level wants 5 words with averages of 10 points and 4 letters. Two moves with 10 and
// 15 points and with 3 and 4 letters give 3 + 2 + 1 = 6, because the averages 12.5 and 3.5 are cut
// to 12 and 3.
int GetRackDistance(const AdventuresRackTypeConfig& rackType, std::span<const Move> moves) {
    // Ranks a rack without moves last, and avoids dividing by zero below.
    if (moves.empty()) return std::numeric_limits<int>::max();
    float score = 0;
    int letters = 0;
    for (auto& move : moves) {
        score += move.score;
        letters += int(CodePoints(move.word).size());
    }
    const int moveCount = int(moves.size());
    return std::abs(moveCount - rackType.PossibleWords) +
        std::abs(int(score / float(moveCount)) - rackType.WordsAvgScore) +
        std::abs(letters / moveCount - rackType.WordsAvgLength);
}

// ---- Runs ----

int CalculateRunTargetScore(
    const Ref<AdventuresRunDifficultyConfig>& config, int baseScoreGoal, int currentRun) {
    if (!config || !config->ScoreIncrement) return baseScoreGoal;
    // The percentage stops at Maximum: with an interval of 10 and a maximum of 50, run 7 adds 50
    // percent, not 70, and a goal of 50 becomes 75.
    int percent = std::min(currentRun * config->ScoreIncrement->Interval, config->ScoreIncrement->Maximum);
    return baseScoreGoal + RoundToInt(baseScoreGoal * percent / 100.0);
}

int CalculateRunTurnsLimit(const Ref<AdventuresRunDifficultyConfig>& config, int baseTurns, int currentRun) {
    if (!config || !config->TurnsDecrement || baseTurns == 0) return baseTurns;
    // With an interval of 2 and a maximum of 6, run 5 leaves 14 of 20 turns. Maximum has to be
    // lower than baseTurns for the result to stay positive.
    return baseTurns -
        std::min(currentRun * config->TurnsDecrement->Interval, config->TurnsDecrement->Maximum);
}

}
