#include "rules/modes/premium_squares.h"

#include "platform/foundation/algorithms.h"
#include "rules/board/api/records/board.h"
#include "rules/board/board_extra_features.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

static constexpr std::array Multipliers{BoardSquareMultiplier::DL, BoardSquareMultiplier::DW,
    BoardSquareMultiplier::TL, BoardSquareMultiplier::TW};

BoardSquareMultiplier GetRandomBoardSquareMultiplier(IRandom& random, BoardSquareMultiplier exclude) {
    std::vector<BoardSquareMultiplier> candidates(Multipliers.begin(), Multipliers.end());
    std::erase(candidates, exclude);
    return PickRandom(candidates, random);
}

// ---- Squares that create premium squares ----

void PremiumSquareGeneratorGameModule::Init(
    const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _classic = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _random = parameters.Random;
    _generators = GetParcelOrFail<PremiumSquareGeneratorDataParcel>(parcels);
}

Ref<ActionBase> PremiumSquareGeneratorGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    auto play = action.As<PlayTilesAction>();
    auto& extra = _classic->BoardLayout->Extra;
    const bool canHaveNewSquares = extra && !extra->FloatingMultipliers.empty() && !extra->Board.empty();
    if (!play || flags != Flags::None || !canHaveNewSquares) return nullptr;
    std::vector<int> covered;
    for (int generator : _generators->BoardIndexes) {
        if (std::ranges::any_of(play->Tiles, [&](auto& tile) { return tile->BoardIndex == generator; })) {
            covered.push_back(generator);
        }
    }
    if (!covered.empty()) Generate(*play, covered);
    return nullptr;
}

std::vector<int> PremiumSquareGeneratorGameModule::FreeSquares(
    const PlayTilesAction& play, Callee<bool(const Square&)> isWanted) const {
    auto& layout = *_classic->BoardLayout;
    std::vector<int> free;
    for (auto& square : layout.Squares) {
        bool isCovered = _classic->BoardState->HasTileOnIndex(square.Index) ||
            std::ranges::any_of(play.Tiles, [&](auto& tile) { return tile->BoardIndex == square.Index; });
        if (isCovered || square.IsStart || IsSquareDisabledOnExtra(layout, square.Index)) continue;
        if (HasSquareFlag(layout, square.Index, BoardSquareExtraFeatures::SpecialFeature)) continue;
        if (isWanted(square)) free.push_back(square.Index);
    }
    return free;
}

// The next better multiplier for a premium square.
static BoardSquareMultiplier Better(const Square& square) {
    using enum BoardSquareMultiplier;
    if (square.WordMultiplier > 1) return TW;
    if (square.TileMultiplier == 2) return TL;
    return square.TileMultiplier == 3 ? DW : None;
}

void PremiumSquareGeneratorGameModule::Generate(const PlayTilesAction& play, std::span<const int> covered) {
    auto& layout = *_classic->BoardLayout;
    auto plain = FreeSquares(play, [](const Square& square) { return !square.IsPremium(); });
    std::optional<std::deque<int>> premium;  // listed when no plain square is left, the weakest first
    auto listPremium = [&] {
        auto squares = FreeSquares(
            play, [&](const Square& square) { return square.IsPremium() && square.WordMultiplier != 3; });
        ShuffleInPlace(squares, *_random);
        std::ranges::stable_sort(squares, {}, [&](int index) {
            const Square& square = layout.Squares[index];
            return std::pair(square.WordMultiplier, square.TileMultiplier);
        });
        return std::deque<int>(squares.begin(), squares.end());
    };

    for (int generator : covered) {
        for (int i = 0; i < _generators->BonusAmount; ++i) {
            int square;
            BoardSquareMultiplier multiplier;
            if (!plain.empty()) {
                auto chosen = plain.begin() + _random->Next(0, int(plain.size()));
                square = *chosen;
                plain.erase(chosen);
                multiplier = Multipliers[_random->Next(0, int(Multipliers.size()))];
            } else {
                if (!premium) premium = listPremium();
                if (premium->empty()) break;
                square = premium->front();
                premium->pop_front();
                multiplier = Better(layout.Squares[square]);
            }
            SetMultiplierOnExtra(layout, square, multiplier);
            auto& own = _generators->PlayerGenerated[play.UserId];
            if (!own) own = Make<PlayerGeneratedPremiumSquares>();
            own->SourceSquareGenerated[generator].push_back(square);
        }
    }
}

// ---- Squares that change ----

void RandomPremiumSquareGameModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _classic = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _random = parameters.Random;
    _randomSquares = GetParcelOrFail<RandomPremiumSquareDataParcel>(parcels);
}

Ref<ActionBase> RandomPremiumSquareGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    if (!action.Is<CompleteTurnActionBase>() || Has(flags, Flags::Simulate)) return nullptr;
    auto& squares = _randomSquares->PremiumSquares;
    if (auto play = action.As<PlayTilesAction>()) {
        for (auto& tile : play->Tiles) {
            if (auto* square = tile->BoardIndex ? squares.Find(*tile->BoardIndex) : nullptr) {
                (*square)->IsSpinning = false;
            }
        }
    }
    for (auto& [index, square] : squares) {
        if (!square->IsSpinning) continue;
        square->Type = GetRandomBoardSquareMultiplier(*_random, square->Type);
        SetChangingMultiplierOnExtra(*_classic->BoardLayout, index, square->Type);
    }
    return nullptr;
}

}
