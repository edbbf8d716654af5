// The rules of the puzzle with a grid of letters. Players trace words through touching tiles. Used tiles
// disappear, the tiles above them fall, and new ones appear at the top.
#pragma once
#include "rules/modes/api/records/word_find_and_tumbler.h"
#include "rules/modes/word_puzzle_module.h"

namespace Lexaro {

// Cells are numbered row by row from the top left. Some cells are holes, which never move.
class VadiRiveGrid : public IPremiumTileCollection {
public:
    static constexpr int TILE_COLLECTION_WIDTH = 7, TILE_COUNT = 49;

    VadiRiveGrid(Ref<VadiRiveTileCollection> grid, GameLocale locale, Ref<GeneratorConfiguration> settings,
        Ref<IRandom> random)
        : _grid(std::move(grid)),
          _locale(locale),
          _settings(std::move(settings)),
          _random(std::move(random)) {}

    int SelectableTilesCount() const override { return int(_grid->Tiles.size()); }
    Ref<PremiumTile> GetSelectableTileByIndex(int index) const override {
        return _grid->Tiles[size_t(index)];
    }
    // Also requires that no cell is selected twice.
    bool ValidateSelection(std::span<const int> selection) const override;
    void SetSelectableTileTemporaryPremiumTypeByIndex(int index, PremiumTileType type) override;
    void MoveSelectedTiles(std::span<const int> selection) override;
    void MoveAllSelectableTiles();

private:
    void UpdateCounts(const PremiumTile& tile, int delta);  // adds `delta` to the grid's counts of such tiles
    Ref<PremiumTile> DrawTile() const;

    Ref<VadiRiveTileCollection> _grid;
    GameLocale _locale;
    Ref<GeneratorConfiguration> _settings;
    Ref<IRandom> _random;
};

std::vector<int> NeighboursOf(int cell);

struct TracedWord {
    Text word;
    std::vector<int> indices;
    int score;
};
// Returns the ten best words. Of words with the same score, the one found first ranks higher. Only words that
// can be lengthened to other words are found.
std::vector<TracedWord> TraceWords(const IPremiumTileCollection& grid, const Dawg& dawg,
    std::span<const Text> submittedWords, const std::function<int(std::span<const int>)>& scoreOf);

// Makes up to twelve grids, and returns the first one that has a word, or else the last.
Ref<VadiRiveTileCollection> GenerateGrid(GameLocale locale, const GeneratorConfiguration& settings,
    std::span<const PremiumTileType> layout, const Dawg& dawg, IRandom& random);

class VadiRiveGameModule : public WordPuzzleGameModule<VadiRiveDataParcel, VadiRivePlayerStateDataParcel> {
public:
    bool HasSolutions() const override { return !BestWords().empty(); }
    std::vector<TracedWord> BestWords() const;  // a hint shows one of them

protected:
    void DealTiles(VadiRivePlayerStateDataParcel& player) override;
    std::unique_ptr<IPremiumTileCollection> Tiles() const override {
        return std::make_unique<VadiRiveGrid>(Grid());
    }
    void ReplaceTiles() override { Grid().MoveAllSelectableTiles(); }

private:
    VadiRiveGrid Grid() const {
        return {PlayerState()->TileCollection, Header->Locale, Data->GeneratorSettings, Random};
    }
};

// Handles the boosts: all tiles are replaced, or plain tiles get premiums. A hint is only counted here,
// because the client shows it.
class VadiRiveBoostModule : public WordPuzzleBoostModule<VadiRiveDataParcel, VadiRivePlayerStateDataParcel> {
protected:
    void ApplyBoost(const Ref<BoostUsageAction>& boost, VadiRivePlayerStateDataParcel& player) override;
};

}
