/*
 * Connects the adventure data in the open game's record with the board, the rack and the
 * animations after a word. The board's squares are set from the layout and the parcels, and rack
 * tiles are marked golden or special by comparing them with the player's record. After a word, the
 * controller takes the squares of the last turn once, in its constructor, and then starts one kind
 * of animation after another, with a shared counter telling Run() when to go on. The finish line
 * distance and the tutorial names are worked out afresh from the board at each call.
 */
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

constexpr float GeneratorInterval = 0.2f;  // seconds between two generators
// The limit holds for each kind of animation, not for the whole sequence, so four kinds can hold
// up Run() for up to 20 seconds.
constexpr double MaxAnimationSeconds = 5;

// Needs an open game, because the result is dereferenced unchecked.
LexaroGameData& OpenGame() {
    return *Service<ILexaroGameService>()->Game();
}

// Returns an empty parcel if the game has none of this type.
template <class P>
Ref<P> ParcelOrEmpty() {
    // The empty parcel lets callers loop over its lists without a null check.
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
    // Actions that don't complete a turn are skipped. If the newest completed turn wasn't a played
    // word, the result is empty; an earlier word is not looked up instead.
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
    // A changing premium square carries an ordinary modifier such as DOUBLE_LETTER, so only its
    // template tells it apart.
    return square.Modifier == GENERATOR || square.Modifier == GOLDEN_TILE || square.Modifier == FINISH_LINE ||
        square.Template == SquareTemplate::RandomPremiumSquare;
}

}

// ---- Setting up ----

void SpecialSquares::GenerateTiles(BoardSquares& squares) {
    using enum SquareTemplate;
    auto setSquare = [&](int index, SquareModifier modifier, SquareTemplate squareTemplate) {
        auto square = squares.GetSquare(index);
        // An index from the record that isn't on this board is ignored.
        if (!square) return;
        square->Modifier = modifier;
        square->Template = squareTemplate;
        square->RaiseChange();
    };
    auto& layout = *OpenGame().BoardLayout();
    // The ordinary premiums come first because the calls below overwrite squares. If two kinds
    // name the same square, the later one wins, so a finish line square replaces whatever was set
    // before.
    squares.UpdatePremiums(layout);
    const auto generators = ParcelOrEmpty<PremiumSquareGeneratorDataParcel>();
    const auto goldenTiles = ParcelOrEmpty<GoldenTileDataParcel>();
    const auto changingPremiums = ParcelOrEmpty<RandomPremiumSquareDataParcel>();
    const auto finishLine = ParcelOrEmpty<FinishLineDataParcel>();
    for (int index : generators->BoardIndexes) setSquare(index, SquareModifier::GENERATOR, Generator);
    for (auto& premium : GetFloatingMultiplierLocations(layout)) {
        setSquare(premium.Index, ModifierOf(premium.Multiplier), AdventuresPremium);
    }
    for (int index : goldenTiles->BoardIndexes) setSquare(index, SquareModifier::GOLDEN_TILE, GoldenTile);
    for (auto& [index, square] : changingPremiums->PremiumSquares) {
        setSquare(index, ModifierOf(square->Type), RandomPremiumSquare);
    }
    for (int index : finishLine->FinishLines) setSquare(index, SquareModifier::FINISH_LINE, FinishLine);
}

// The record says which golden tiles and how many special blanks the player has, but not where on the rack.
// So the first new tile with the letter of a golden tile becomes that one, and new blanks become special
// until their number is right.
void SpecialSquares::ModifyScores(
    int userId, const std::vector<Ref<TileModel>>& keptTiles, const std::vector<Ref<TileModel>>& drawnTiles) {
    auto goldenTiles = ParcelOrEmpty<GoldenTileDataParcel>()->GeneratedTilesPerPlayer.Get(userId);
    auto player = PlayerOf(*OpenGame().ClassicLexaroDataParcel, userId);
    int specialBlanks = player ? player->SpecialBlankTiles : 0;
    // Kept tiles are subtracted first, so that only what isn't on the rack yet is given to new
    // tiles. With 2 special blanks in the record and 1 among the kept tiles, 1 is left: the first
    // drawn blank becomes special and a second one stays plain.
    for (auto& tile : keptTiles) {
        if (tile->GoldenTile) {
            std::erase_if(goldenTiles, [&](auto& goldenTile) {
                // The source square identifies a golden tile. The letter wouldn't do, as two
                // golden tiles can have the same one.
                return goldenTile->SourceBoardIndex == tile->GoldenTile->SourceBoardIndex;
            });
        } else if (tile->IsSpecialBlank) {
            --specialBlanks;
        }
    }
    for (auto& tile : drawnTiles) {
        auto goldenTile =
            std::ranges::find(goldenTiles, tile->Content, [](auto& each) { return each->Letter; });
        if (goldenTile != goldenTiles.end()) {
            tile->SetGoldenTile(*goldenTile);
            // Each golden tile is used once: with one golden E and two drawn E's, only the first E
            // becomes golden. The erase must follow SetGoldenTile(), because it invalidates the
            // iterator.
            goldenTiles.erase(goldenTile);
        } else if (tile->IsBlank && specialBlanks > 0) {
            --specialBlanks;
            tile->IsSpecialBlank = true;
            tile->SetAdventuresBlankTile(uint16_t(Settings::AdventuresBlankTileScore()));
        }
    }
}

// Must run again when tiles have been laid, because only free squares are numbered, in the order
// of the board's list. If the first of three golden tile squares gets covered, the other two
// become numbers 0 and 1. A covered start keeps a name without a number, and other covered squares
// lose theirs.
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
    : _board(board), _coveredSquares(PlayedSquares()) {}

Routine EndTurnAnimationsController::Run() {
    using Self = EndTurnAnimationsController;
    for (auto startAnimations :
        {&Self::ActivateGenerators, &Self::ScatterPremiums, &Self::SendGoldenTiles, &Self::ChangePremiums}) {
        // Replaced before the animations start, since their callbacks hold on to the counter that
        // is current at that moment.
        _animationCount = std::make_shared<int>(0);
        (this->*startAnimations)();
        if (*_animationCount > 0) {
            co_await Until([this] { return *_animationCount <= 0; }, MaxAnimationSeconds);
        }
    }
}

// The squares that this generator has turned into premium squares.
std::vector<int> EndTurnAnimationsController::PremiumsMadeBy(int generator) const {
    // Only the player's own premiums count. An empty result also means that the square isn't a
    // generator that has made something, which the callers use to pick generators out of the
    // covered squares.
    auto ownPremiums =
        ParcelOrEmpty<PremiumSquareGeneratorDataParcel>()->PlayerGenerated.Get(OpenGame().SelfUserId);
    return ownPremiums ? ownPremiums->SourceSquareGenerated.Get(generator) : std::vector<int>();
}

void EndTurnAnimationsController::ActivateGenerators() {
    for (int index : _coveredSquares) {
        if (!PremiumsMadeBy(index).empty()) {
            _board.Squares.GetSquare(index)->SetSpecialAnimation(
                SquareAnimationType::ACTIVATE, 0, AwaitAnimation<int>());
        }
    }
}

void EndTurnAnimationsController::ScatterPremiums() {
    const auto premiums = GetFloatingMultiplierLocations(*OpenGame().BoardLayout());
    // The delay grows only for generators that have made premiums, so they start at 0.1, 0.3 and
    // 0.5 seconds without gaps for other squares. Run() waits for the flying premiums, but not for
    // the spin of the generator.
    float delay = GeneratorInterval / 2;
    for (int generator : _coveredSquares) {
        const auto madePremiums = PremiumsMadeBy(generator);
        if (madePremiums.empty()) continue;
        _board.Squares.GetSquare(generator)->SetSpecialAnimation(SquareAnimationType::SPIN, delay);
        // The generator's list holds only indexes, so the multiplier is looked up in the layout.
        for (auto& premium : premiums) {
            if (std::ranges::count(madePremiums, premium.Index)) {
                _board.Squares.GetSquare(premium.Index)
                    ->Fly(generator, delay, ModifierOf(premium.Multiplier), AwaitAnimation<int>());
            }
        }
        delay += GeneratorInterval;
    }
}

void EndTurnAnimationsController::SendGoldenTiles() {
    auto goldenTiles =
        ParcelOrEmpty<GoldenTileDataParcel>()->GeneratedTilesPerPlayer.Get(OpenGame().SelfUserId);
    // The record also lists golden tiles from earlier turns. Only those whose source square was
    // covered by the last word may fly now.
    std::erase_if(goldenTiles,
        [this](auto& tile) { return std::ranges::count(_coveredSquares, tile->SourceBoardIndex) == 0; });
    if (goldenTiles.empty()) return;
    std::ranges::stable_sort(goldenTiles, {}, [](auto& tile) { return tile->SourceBoardIndex; });
    *_animationCount += _board.Tiles.AddGoldenTilesFlying(
        goldenTiles, [board = Weak(&_board), running = _animationCount](Ref<GoldenTile> arrivedTile) {
            // The count goes down even if the board is gone by then, and the tile reaches the rack
            // only if the board still exists.
            --*running;
            if (board) board->AddLetterToRack(arrivedTile);
        });
}

void EndTurnAnimationsController::ChangePremiums() {
    const auto changing = ParcelOrEmpty<RandomPremiumSquareDataParcel>();
    for (auto& [index, premium] : changing->PremiumSquares) {
        auto square = _board.Squares.GetSquare(index);
        // Squares that aren't spinning keep their modifier and aren't waited for.
        if (!square || !premium->IsSpinning) continue;
        square->Modifier = ModifierOf(premium->Type);
        square->SetSpecialAnimation(SquareAnimationType::SPIN, 0, AwaitAnimation<int>());
    }
}

// ---- The finish line ----

int SquaresToFinishLine(const BoardTiles& tiles) {
    std::vector<int> finishLine, coveredSquares, startSquares;
    for (auto& square : tiles.Squares.Squares) {
        // Not part of the if/else below: a finish square stays a destination when it is covered,
        // and a path of that one square then gives 0.
        if (square->Template == SquareTemplate::FinishLine) finishLine.push_back(square->Index);
        if (tiles.GetTile(square->Index, TileLayer::BOARD)) {
            coveredSquares.push_back(square->Index);
        } else if (square->Modifier == SquareModifier::START) {
            startSquares.push_back(square->Index);
        }
    }
    const LexaroBoardPathFinder finder(tiles.Squares);
    int shortest = std::numeric_limits<int>::max();
    // The start squares matter only while the board is empty. After that, the way can begin at any
    // covered square.
    for (int from : coveredSquares.empty() ? startSquares : coveredSquares) {
        for (int to : finishLine) {
            if (auto path = finder.GetPath(from, to); path.IsPathComplete) {
                // The path includes the square it starts from. A path of 4 squares from a covered
                // one leaves 3 to fill.
                shortest = std::min(shortest, int(path.Squares.size()) - 1);
            }
        }
    }
    // Still the largest int if there is no finish line or no complete path, so callers must test
    // for it before calculating with it.
    return shortest;
}

}
