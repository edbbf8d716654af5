#include "modes/adventures/special_squares.h"

#include "match/board/manager/timing.h"
#include "match/board/path_finder.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"
#include "modes/api/records/settings.h"
#include "rules/board/board_extra_features.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

namespace {

constexpr float Apart = 0.2f;         // seconds between two generators
constexpr double AnimationLimit = 5;  // seconds

LexaroGameData& OpenGame() {
    return *Service<ILexaroGameService>()->Game();
}

// Returns an empty parcel if the game has none of this type.
template <class P>
Ref<P> Parcel() {
    auto parcel = GetParcel<P>(OpenGame().GameDetailDto->Data);
    return parcel ? parcel : Make<P>();
}

SquareModifier ModifierOf(BoardSquareMultiplier multiplier) {
    using enum SquareModifier;
    switch (multiplier) {
        case BoardSquareMultiplier::DL: return DOUBLE_LETTER;
        case BoardSquareMultiplier::TL: return TRIPLE_LETTER;
        case BoardSquareMultiplier::DW: return DOUBLE_WORD;
        case BoardSquareMultiplier::TW: return TRIPLE_WORD;
        default: return DEFAULT;
    }
}

// The squares on which the last turn has laid tiles, ascending.
std::vector<int> PlayedSquares() {
    auto newestFirst = OpenGame().ClassicLexaroDataParcel->Actions | std::views::reverse;
    auto lastTurn = std::ranges::find_if(
        newestFirst, [](auto& action) { return action.template Is<CompleteTurnActionBase>(); });
    auto word = lastTurn == newestFirst.end() ? nullptr : lastTurn->As<PlayTilesAction>();
    std::vector<int> squares;
    if (!word) return squares;
    for (auto& tile : word->Tiles) {
        if (tile->BoardIndex) squares.push_back(*tile->BoardIndex);
    }
    std::ranges::sort(squares);
    return squares;
}

// Whether only boards of adventures have such a square.
bool IsSpecial(const SquareModel& square) {
    using enum SquareModifier;
    return square.Modifier == GENERATOR || square.Modifier == GOLDEN_TILE || square.Modifier == FINISH_LINE ||
        square.Template == SquareTemplate::RandomPremiumSquare;
}

}

// ---- Setting up ----

void SpecialSquares::GenerateTiles(BoardSquares& squares) {
    using enum SquareTemplate;
    auto make = [&](int index, SquareModifier modifier, SquareTemplate look) {
        auto square = squares.GetSquare(index);
        if (!square) return;
        square->Modifier = modifier;
        square->Template = look;
        square->RaiseChange();
    };
    auto& layout = *OpenGame().BoardLayout();
    squares.TakePremiums(layout);
    const auto generators = Parcel<PremiumSquareGeneratorDataParcel>();
    const auto golden = Parcel<GoldenTileDataParcel>();
    const auto changing = Parcel<RandomPremiumSquareDataParcel>();
    const auto finish = Parcel<FinishLineDataParcel>();
    for (int index : generators->BoardIndexes) make(index, SquareModifier::GENERATOR, Generator);
    for (auto& floating : GetFloatingMultiplierLocations(layout)) {
        make(floating.Index, ModifierOf(floating.Multiplier), AdventuresPremium);
    }
    for (int index : golden->BoardIndexes) make(index, SquareModifier::GOLDEN_TILE, GoldenTile);
    for (auto& [index, square] : changing->PremiumSquares) {
        make(index, ModifierOf(square->Type), RandomPremiumSquare);
    }
    for (int index : finish->FinishLines) make(index, SquareModifier::FINISH_LINE, FinishLine);
}

// The record says which golden tiles and how many special blanks the player has, but not where on the rack.
// So the first new tile with the letter of a golden tile becomes that one, and new blanks become special
// until their number is right.
void SpecialSquares::ModifyScores(
    int userId, const std::vector<Ref<TileModel>>& kept, const std::vector<Ref<TileModel>>& drawn) {
    auto golden = Parcel<GoldenTileDataParcel>()->GeneratedTilesPerPlayer.Get(userId);
    auto player = PlayerOf(*OpenGame().ClassicLexaroDataParcel, userId);
    int specialBlanks = player ? player->SpecialBlankTiles : 0;
    for (auto& tile : kept) {
        if (tile->GoldenTile) {
            std::erase_if(golden,
                [&](auto& own) { return own->SourceBoardIndex == tile->GoldenTile->SourceBoardIndex; });
        } else if (tile->IsSpecialBlank) {
            --specialBlanks;
        }
    }
    for (auto& tile : drawn) {
        auto own = std::ranges::find(golden, tile->Content, [](auto& each) { return each->Letter; });
        if (own != golden.end()) {
            tile->SetGoldenTile(*own);
            golden.erase(own);
        } else if (tile->IsBlank && specialBlanks > 0) {
            --specialBlanks;
            tile->IsSpecialBlank = true;
            tile->SetAdventuresBlankTile(uint16_t(Settings::AdventuresBlankTileScore()));
        }
    }
}

void RenameSquaresForFtue(const BoardTiles& tiles) {
    std::map<Text, int> counts;
    for (auto& square : tiles.Squares.Squares) {
        const bool isStart = square->Modifier == SquareModifier::START;
        if (tiles.GetTile(square->Index, TileLayer::BOARD)) {
            square->SetFtueGameObjectName(isStart ? "StartingPoint" : nullptr);
        } else if (isStart || IsSpecial(*square)) {
            const Text kind = isStart ? Text("StartingPoint") : EnumName(square->Template);
            square->SetFtueGameObjectName(Concat("FtueElement_", kind, '_', counts[kind]++));
        }
    }
}

// ---- After a word ----

EndTurnAnimationsController::EndTurnAnimationsController(BoardModel& board)
    : _board(board), _played(PlayedSquares()) {}

Routine EndTurnAnimationsController::Run() {
    using Self = EndTurnAnimationsController;
    for (auto start :
        {&Self::ActivateGenerators, &Self::ScatterPremiums, &Self::SendGoldenTiles, &Self::ChangePremiums}) {
        _running = std::make_shared<int>(0);
        (this->*start)();
        if (*_running > 0) co_await Until([this] { return *_running <= 0; }, AnimationLimit);
    }
}

// The squares that this generator has turned into premium squares.
std::vector<int> EndTurnAnimationsController::GeneratedBy(int generator) const {
    auto own = Parcel<PremiumSquareGeneratorDataParcel>()->PlayerGenerated.Get(OpenGame().SelfUserId);
    return own ? own->SourceSquareGenerated.Get(generator) : std::vector<int>();
}

void EndTurnAnimationsController::ActivateGenerators() {
    for (int index : _played) {
        if (!GeneratedBy(index).empty()) {
            _board.Squares.GetSquare(index)->SetSpecialAnimation(
                SquareAnimationType::ACTIVATE, 0, Count<int>());
        }
    }
}

void EndTurnAnimationsController::ScatterPremiums() {
    const auto floating = GetFloatingMultiplierLocations(*OpenGame().BoardLayout());
    float delay = Apart / 2;
    for (int generator : _played) {
        const auto made = GeneratedBy(generator);
        if (made.empty()) continue;
        _board.Squares.GetSquare(generator)->SetSpecialAnimation(SquareAnimationType::SPIN, delay);
        for (auto& premium : floating) {
            if (std::ranges::count(made, premium.Index)) {
                _board.Squares.GetSquare(premium.Index)
                    ->Fly(generator, delay, ModifierOf(premium.Multiplier), Count<int>());
            }
        }
        delay += Apart;
    }
}

void EndTurnAnimationsController::SendGoldenTiles() {
    auto golden = Parcel<GoldenTileDataParcel>()->GeneratedTilesPerPlayer.Get(OpenGame().SelfUserId);
    std::erase_if(
        golden, [this](auto& tile) { return std::ranges::count(_played, tile->SourceBoardIndex) == 0; });
    if (golden.empty()) return;
    std::ranges::stable_sort(golden, {}, [](auto& tile) { return tile->SourceBoardIndex; });
    *_running += _board.Tiles.AddGoldenTilesFlying(
        golden, [board = Weak(&_board), running = _running](Ref<GoldenTile> arrived) {
            --*running;
            if (board) board->AddLetterToRack(arrived);
        });
}

void EndTurnAnimationsController::ChangePremiums() {
    const auto changing = Parcel<RandomPremiumSquareDataParcel>();
    for (auto& [index, premium] : changing->PremiumSquares) {
        auto square = _board.Squares.GetSquare(index);
        if (!square || !premium->IsSpinning) continue;
        square->Modifier = ModifierOf(premium->Type);
        square->SetSpecialAnimation(SquareAnimationType::SPIN, 0, Count<int>());
    }
}

// ---- The finish line ----

int SquaresToFinishLine(const BoardTiles& tiles) {
    std::vector<int> finish, covered, starts;
    for (auto& square : tiles.Squares.Squares) {
        if (square->Template == SquareTemplate::FinishLine) finish.push_back(square->Index);
        if (tiles.GetTile(square->Index, TileLayer::BOARD)) {
            covered.push_back(square->Index);
        } else if (square->Modifier == SquareModifier::START) {
            starts.push_back(square->Index);
        }
    }
    const LexaroBoardPathFinder finder(tiles.Squares);
    int shortest = std::numeric_limits<int>::max();
    for (int from : covered.empty() ? starts : covered) {
        for (int to : finish) {
            if (auto path = finder.GetPath(from, to); path.IsPathComplete) {
                shortest = std::min(shortest, int(path.Squares.size()) - 1);
            }
        }
    }
    return shortest;
}

}
