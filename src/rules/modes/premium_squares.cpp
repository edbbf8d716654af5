/*
 * Reacts to turns by writing multipliers into the layout's Extra part, while those in Squares stay
 * as they are. The generator module collects the generators that a play covers, lists the squares
 * that may become premium and picks from them at random. The other module first stops the squares
 * under new tiles and then gives the rest a new multiplier. Both return null from ProcessAction,
 * so no further action follows from their changes.
 */
#include "rules/modes/premium_squares.h"

#include "platform/foundation/random_choices.h"
#include "rules/board/api/records/board.h"
#include "rules/board/board_extra_features.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

static constexpr std::array Multipliers{BoardSquareMultiplier::DL, BoardSquareMultiplier::DW,
    BoardSquareMultiplier::TL, BoardSquareMultiplier::TW};

// If `exclude` isn't among the four, for example None, nothing is erased and all four can be
// drawn. With DL excluded, the choice is among DW, TL and TW.
BoardSquareMultiplier GetRandomBoardSquareMultiplier(IRandom& random, BoardSquareMultiplier exclude) {
    std::vector<BoardSquareMultiplier> candidates(Multipliers.begin(), Multipliers.end());
    std::erase(candidates, exclude);
    return PickRandom(candidates, random);
}

// ---- Squares that create premium squares ----

void PremiumSquareGeneratorGameModule::Init(
    const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _random = parameters.Random;
    _generators = GetParcelOrFail<PremiumSquareGeneratorDataParcel>(parcels);
}

Ref<ActionBase> PremiumSquareGeneratorGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    auto play = action.As<PlayTilesAction>();
    auto& extra = _game->BoardLayout->Extra;
    const bool canHaveNewSquares = extra && !extra->FloatingMultipliers.empty() && !extra->Board.empty();
    // Any flag stops the generators, not just Simulate. Without the arrays in Extra there is
    // nowhere to put a new multiplier.
    if (!play || flags != Flags::None || !canHaveNewSquares) return nullptr;
    std::vector<int> coveredGenerators;
    for (int generator : _generators->BoardIndexes) {
        if (std::ranges::any_of(play->Tiles, [&](auto& tile) { return tile->BoardIndex == generator; })) {
            coveredGenerators.push_back(generator);
        }
    }
    if (!coveredGenerators.empty()) GeneratePremiumSquares(*play, coveredGenerators);
    return nullptr;
}

std::vector<int> PremiumSquareGeneratorGameModule::FreeSquares(
    const PlayTilesAction& play, Callee<bool(const Square&)> isWanted) const {
    auto& layout = *_game->BoardLayout;
    std::vector<int> freeSquares;
    for (auto& square : layout.Squares) {
        // Checks the play's own tiles as well as the board, so the result is the same whether or
        // not they have been placed yet.
        bool isCovered = _game->BoardState->HasTileOnIndex(square.Index) ||
            std::ranges::any_of(play.Tiles, [&](auto& tile) { return tile->BoardIndex == square.Index; });
        if (isCovered || square.IsStart || IsSquareDisabledOnExtra(layout, square.Index)) continue;
        if (HasSquareFlag(layout, square.Index, BoardSquareExtraFeatures::SpecialFeature)) continue;
        if (isWanted(square)) freeSquares.push_back(square.Index);
    }
    return freeSquares;
}

// The next better multiplier for a premium square.
static BoardSquareMultiplier BetterMultiplier(const Square& square) {
    using enum BoardSquareMultiplier;
    // Double word becomes triple word, double letter becomes triple letter, and triple letter
    // becomes double word. Triple word squares don't get here because the list of candidates
    // leaves them out.
    if (square.WordMultiplier > 1) return TW;
    if (square.TileMultiplier == 2) return TL;
    return square.TileMultiplier == 3 ? DW : None;
}

void PremiumSquareGeneratorGameModule::GeneratePremiumSquares(
    const PlayTilesAction& play, std::span<const int> coveredGenerators) {
    auto& layout = *_game->BoardLayout;
    // All covered generators draw from this one list, and each chosen square is erased from it. So
    // two generators with a BonusAmount of 2 get four different squares if enough are free.
    auto plainSquares = FreeSquares(play, [](const Square& square) { return !square.IsPremium(); });
    std::optional<std::deque<int>> premiumSquares;  // listed when no plain square is left, the weakest first
    auto listPremiumSquares = [&] {
        auto squares = FreeSquares(
            play, [&](const Square& square) { return square.IsPremium() && square.WordMultiplier != 3; });
        // The shuffle has to come before the stable sort, which keeps the random order among equal
        // squares. The pairs put (1, 2), a double letter, before (1, 3), a triple letter, and (2,
        // 1), a double word, last.
        ShuffleInPlace(squares, *_random);
        std::ranges::stable_sort(squares, {}, [&](int index) {
            const Square& square = layout.Squares[index];
            return std::pair(square.WordMultiplier, square.TileMultiplier);
        });
        return std::deque<int>(squares.begin(), squares.end());
    };

    for (int generator : coveredGenerators) {
        for (int i = 0; i < _generators->BonusAmount; ++i) {
            int square;
            BoardSquareMultiplier multiplier;
            if (!plainSquares.empty()) {
                auto chosenSquare = plainSquares.begin() + _random->Next(0, int(plainSquares.size()));
                square = *chosenSquare;
                plainSquares.erase(chosenSquare);
                multiplier = Multipliers[_random->Next(0, int(Multipliers.size()))];
            } else {
                // Made at most once, so that a square taken from the front can't be improved twice
                // in the same play.
                if (!premiumSquares) premiumSquares = listPremiumSquares();
                if (premiumSquares->empty()) break;
                square = premiumSquares->front();
                premiumSquares->pop_front();
                multiplier = BetterMultiplier(layout.Squares[square]);
            }
            SetMultiplierOnExtra(layout, square, multiplier);
            auto& generatedSquares = _generators->PlayerGenerated[play.UserId];
            if (!generatedSquares) generatedSquares = Make<PlayerGeneratedPremiumSquares>();
            generatedSquares->SourceSquareGenerated[generator].push_back(square);
        }
    }
}

// ---- Squares that change ----

void RandomPremiumSquareGameModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _random = parameters.Random;
    _randomSquares = GetParcelOrFail<RandomPremiumSquareDataParcel>(parcels);
}

Ref<ActionBase> RandomPremiumSquareGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    if (!action.Is<CompleteTurnActionBase>() || HasFlag(flags, Flags::Simulate)) return nullptr;
    auto& squares = _randomSquares->PremiumSquares;
    // Must happen before the loop below, so that a covered square keeps the multiplier it had when
    // the tile was laid.
    if (auto play = action.As<PlayTilesAction>()) {
        for (auto& tile : play->Tiles) {
            if (auto* square = tile->BoardIndex ? squares.Find(*tile->BoardIndex) : nullptr) {
                (*square)->IsSpinning = false;
            }
        }
    }
    for (auto& [index, square] : squares) {
        if (!square->IsSpinning) continue;
        // Excluding the current type makes sure that the multiplier really changes.
        square->Type = GetRandomBoardSquareMultiplier(*_random, square->Type);
        SetChangingMultiplierOnExtra(*_game->BoardLayout, index, square->Type);
    }
    return nullptr;
}

}
