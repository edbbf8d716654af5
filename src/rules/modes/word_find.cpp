/*
 * Deals a grid of letter tiles, replaces tiles that were used, and traces words through
 * neighbouring cells. VadiRiveGrid wraps a tile collection and keeps its counts in step with the
 * tiles it swaps, because these counts steer the next draw. GenerateGrid fills a collection and
 * uses TraceWords to see whether it contains a word; the game uses the same search to list the
 * best words. Client and server must reach the same grid, so the order of random draws is part of
 * the rules.
 */
#include "rules/modes/word_find.h"

#include "rules/board/character_mappings.h"
#include "rules/play/api/records/puzzle_boost_actions.h"

namespace Lexaro {

static constexpr int Width = VadiRiveGrid::TILE_COLLECTION_WIDTH;

static BalancedLetterGenerator MakeLetterGenerator(
    GameLocale locale, const GeneratorConfiguration& settings) {
    return {locale, settings.LetterWeights, settings.MinVowelsRatioPercent, settings.MaxVowelsRatioPercent,
        settings.DefaultSameLetterLimit};
}

static Ref<PremiumTile> NewTile(const LetterWeightData& letter, PremiumTileType type) {
    auto tile = Make<PremiumTile>();
    tile->Letter = letter.Letter;
    tile->Score = letter.Score;
    tile->Type = type;
    return tile;
}

// ---- The grid ----

bool VadiRiveGrid::ValidateSelection(std::span<const int> selection) const {
    // Adds one rule to those of the base class: no cell may be used twice. The set drops
    // duplicates, so its size differs from the selection's if there are any.
    return IPremiumTileCollection::ValidateSelection(selection) &&
        std::set(selection.begin(), selection.end()).size() == selection.size();
}

// The counts decide which tiles are drawn, so client and server need the same ones. They can't be worked out
// from the tiles: in a new grid, they don't match these (see FillGrid).
void VadiRiveGrid::UpdateCounts(const PremiumTile& tile, int delta) {
    // Holes have no letter and were never counted, so they must not be subtracted either.
    if (IsHole(tile)) return;
    if (IsPremium(tile.Type)) _grid->PremiumTilesCount += delta;
    if (IsWordPremium(tile.Type)) _grid->WordPremiumTilesCount += delta;
    const bool isVowel = CharacterMappings::IsVowel(_locale, tile.Letter);
    auto& letterCount = isVowel ? _grid->VowelTilesCount : _grid->ConsonantTilesCount;
    letterCount += delta;
}

void VadiRiveGrid::SetSelectableTileTemporaryPremiumTypeByIndex(int index, PremiumTileType type) {
    IPremiumTileCollection::SetSelectableTileTemporaryPremiumTypeByIndex(index, type);
    // Adds a premium without looking at the tile's former type, so the count fits only if the tile
    // wasn't a premium before.
    ++_grid->PremiumTilesCount;
    _grid->WordPremiumTilesCount += IsWordPremium(type);
}

void VadiRiveGrid::MoveSelectedTiles(std::span<const int> selection) {
    auto& tiles = _grid->Tiles;
    // Takes all used tiles out of the counts before the first draw. Otherwise the first new tiles
    // would be chosen as if the later ones were still in play.
    for (int index : selection) UpdateCounts(*tiles[size_t(index)], -1);
    std::vector<int> sorted(selection.begin(), selection.end());
    // Upper cells must come first. If rows 0 and 2 of a column are used, row 0 gets its new tile,
    // then the used tile of row 2 rises past it and is replaced at the top. In the reverse order,
    // the used tile of row 0 would sink to row 1 and stay there. Sorting also makes the draws
    // independent of the order of selection.
    std::ranges::sort(sorted);
    for (int cell : sorted) {
        // Moves the used tile to the top of its column, where a new one replaces it.
        for (int above = cell - Width; above >= 0; above -= Width) {
            // Holes stay where they are, and tiles fall past them.
            if (IsHole(*tiles[size_t(above)])) continue;
            std::swap(tiles[size_t(above)], tiles[size_t(cell)]);
            cell = above;
        }
        // The used tile is still in the grid during this draw, so DrawTile includes its letter in
        // the letter counts.
        auto tile = DrawTile();
        UpdateCounts(*tile, 1);
        tiles[size_t(cell)] = tile;
    }
}

void VadiRiveGrid::MoveAllSelectableTiles() {
    std::vector<int> cells;
    for (int i = 0; i < SelectableTilesCount(); ++i) {
        // A selected hole would be filled with a new tile, which would change the shape of the
        // grid.
        if (!IsHole(*_grid->Tiles[size_t(i)])) cells.push_back(i);
    }
    MoveSelectedTiles(cells);
}

Ref<PremiumTile> VadiRiveGrid::DrawTile() const {
    const int premiumCount = _grid->PremiumTilesCount;
    auto* weights = &_settings->PremiumWeightsGameBetweenMinMax;
    // Both limits belong to the middle range: with a minimum of 3 and a maximum of 6, counts from
    // 3 to 6 use the weights in between, 2 uses those below and 7 those above.
    if (premiumCount < _settings->MinPremiumTilesGame) {
        weights = &_settings->PremiumWeightsGameBelowMinimum;
    } else if (premiumCount > _settings->MaxPremiumTilesGame) {
        weights = &_settings->PremiumWeightsGameAfterMaximum;
    }
    // The type is drawn before the letter. Swapping the two would give other tiles for the same
    // random sequence.
    const PremiumTileType type =
        PickPremiumType(*weights, _grid->WordPremiumTilesCount < _settings->MaxWordPremiumTiles, *_random);
    OrderedMap<Text, int> letterCounts;
    // Letters are counted afresh from the tiles for each draw, while vowels, consonants and
    // premiums come from the stored counts.
    for (auto& tile : _grid->Tiles) {
        if (!IsHole(*tile)) ++letterCounts[tile->Letter];
    }
    const auto letter =
        MakeLetterGenerator(_locale, *_settings)
            .NextLetter(_grid->ConsonantTilesCount, _grid->VowelTilesCount, letterCounts, {}, *_random);
    return NewTile(*letter, type);
}

// ---- Words in the grid ----

// Counter-clockwise from the top left. The order matters: it decides which of several words with the same
// score is found first.
std::vector<int> NeighboursOf(int cell) {
    static constexpr std::pair<int, int> Steps[] = {
        {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}};
    std::vector<int> neighbours;
    for (auto [columns, rows] : Steps) {
        const int column = cell % Width + columns;
        const int row = cell / Width + rows;
        // Column and row are checked separately because an index alone would wrap: one step left
        // of the first column would land at the end of the row above.
        if (column >= 0 && column < Width && row >= 0 && row < VadiRiveGrid::TILE_COUNT / Width) {
            neighbours.push_back(row * Width + column);
        }
    }
    return neighbours;
}

std::vector<TracedWord> TraceWords(const IPremiumTileCollection& grid, const Dawg& dawg,
    std::span<const Text> submittedWords, const std::function<int(std::span<const int>)>& scoreOf) {
    static constexpr size_t TOP_WORDS_MAX = 10;
    std::vector<int> letters;
    std::vector<std::vector<int>> neighbours;
    for (int i = 0; i < grid.SelectableTilesCount(); ++i) {
        auto tile = grid.GetSelectableTileByIndex(i);
        // Letters and neighbours are worked out once per cell, since the search below visits the
        // same cells many times.
        letters.push_back(IsHole(*tile) ? Dawg::Foreign : Dawg::LetterToIndex(tile->Letter, dawg.Locale()));
        neighbours.push_back(NeighboursOf(i));
    }
    std::vector<TracedWord> bestWords;
    std::vector<int> path;
    auto addWord = [&] {
        Text word = CreateWordFromSelectedIndices(grid, path);
        // Compares the spelling, so a submitted word is left out on whichever path it is found.
        // Words not yet submitted can appear several times, once per path.
        if (std::ranges::count(submittedWords, word)) return;
        const int score = scoreOf(path);
        // Keeps the list sorted from high to low and puts a word behind those with the same score.
        // A new 7 in 9, 7, 7, 4 goes before the 4. The word dropped from a full list is therefore
        // the lowest, and among equals the one found last.
        bestWords.insert(std::ranges::upper_bound(bestWords, score, std::greater(), &TracedWord::score),
            {word, path, score});
        if (bestWords.size() > TOP_WORDS_MAX) bestWords.pop_back();
    };
    auto tracePath = [&](auto& self, int cell, Dawg::List list) -> void {
        const int letter = letters[size_t(cell)];
        // The path is searched for the cell because a tile may be used once per word.
        if (letter < 0 || !list.Has(letter) || std::ranges::count(path, cell)) return;
        const Dawg::List next = dawg.Next(list, letter);
        if (!next.letters) return;  // no word goes on after this letter
        path.push_back(cell);
        if (path.size() > 1 && dawg.CompletesWord(list, letter)) addWord();
        for (int neighbour : neighbours[size_t(cell)]) self(self, neighbour, next);
        // Frees the cell again, so that other paths can use it.
        path.pop_back();
    };
    for (int i = 0; i < grid.SelectableTilesCount(); ++i) tracePath(tracePath, i, dawg.Root());
    return bestWords;
}

// ---- A new grid ----

// Fills the grid with new tiles. Client and server must do this alike, with two oddities: premiums of the
// layout are subtracted twice from those to be drawn, and WordPremiumTilesCount leaves out the drawn ones.
static void FillGrid(VadiRiveTileCollection& grid, GameLocale locale, const GeneratorConfiguration& settings,
    std::span<const PremiumTileType> layout, IRandom& random) {
    const int layoutPremiums = int(std::ranges::count_if(layout, IsPremium));
    const int layoutWordPremiums = int(std::ranges::count_if(layout, IsWordPremium));
    // If the random number is 8 and the layout has 3 premiums, 5 remain here and PremiumTilesCount
    // becomes 8. The loop over the layout takes off the 3 again, which leaves 2 draws.
    int premiumsToDraw = std::max(
        0, random.Next(settings.MinPremiumTilesSetup, settings.MaxPremiumTilesSetup + 1) - layoutPremiums);
    // Clears tiles and counts, as GenerateGrid may fill the same collection several times.
    grid = VadiRiveTileCollection();
    grid.PremiumTilesCount = layoutPremiums + premiumsToDraw;
    grid.WordPremiumTilesCount = layoutWordPremiums;

    const auto letters = MakeLetterGenerator(locale, settings);
    OrderedMap<Text, int> letterCounts;
    std::vector<Ref<PremiumTile>> plainTiles;
    for (PremiumTileType type : layout) {
        // A disabled cell still takes its place in the list, because the position in the list is
        // the cell's index. It uses no random draw and enters no count.
        if (type == PremiumTileType::DISABLED) {
            grid.Tiles.push_back(NewTile({}, type));
            continue;
        }
        // The counts so far influence each letter, so the cells must be filled in the order of the
        // layout.
        auto letter =
            letters.NextLetter(grid.ConsonantTilesCount, grid.VowelTilesCount, letterCounts, {}, random);
        auto tile = grid.Tiles.emplace_back(NewTile(*letter, type));
        if (IsPremium(type)) {
            --premiumsToDraw;
        } else {
            plainTiles.push_back(tile);
        }
        const bool isVowel = CharacterMappings::IsVowel(locale, letter->Letter);
        auto& letterCount = isVowel ? grid.VowelTilesCount : grid.ConsonantTilesCount;
        ++letterCount;
        ++letterCounts[letter->Letter];
    }
    // Starts from the word premiums of the layout, so that these use up part of the allowed
    // maximum.
    for (int wordPremiums = layoutWordPremiums; premiumsToDraw > 0 && !plainTiles.empty(); --premiumsToDraw) {
        auto& tile = plainTiles[size_t(random.Next(0, int(plainTiles.size())))];
        tile->Type = PickPremiumType(
            settings.PremiumWeightsSetup, wordPremiums < settings.MaxWordPremiumTiles, random);
        wordPremiums += IsWordPremium(tile->Type);
    }
}

Ref<VadiRiveTileCollection> GenerateGrid(GameLocale locale, const GeneratorConfiguration& settings,
    std::span<const PremiumTileType> layout, const Dawg& dawg, IRandom& random) {
    if (layout.size() != VadiRiveGrid::TILE_COUNT) {
        throw InvalidArgument(Concat("The layout of a grid has ", layout.size(), " cells"));
    }
    auto grid = Make<VadiRiveTileCollection>();
    static constexpr int MaxAttempts = 12;
    // Tries again until the grid contains a word. The random sequence runs on, so each attempt
    // gets other tiles. After the last attempt the grid is kept even without a word.
    for (int attempt = 0; attempt < MaxAttempts; ++attempt) {
        FillGrid(*grid, locale, settings, layout, random);
        // Settings and random numbers are needed just for drawing tiles, and this grid is only
        // read.
        const VadiRiveGrid tracedGrid(grid, locale, /*settings=*/nullptr, /*random=*/nullptr);
        // All words score 0, since it matters only whether there is one.
        const auto words = TraceWords(tracedGrid, dawg, {}, [](auto) { return 0; });
        if (!words.empty()) break;
    }
    return grid;
}

// ---- The game ----

void VadiRiveGameModule::DealTiles(VadiRivePlayerStateDataParcel& player) {
    // These draws must not count among the game's own draws.
    auto random = ThreadSafeRandom::PseudoProject(Header->RandomSeed, 0);
    // The generator is created anew from the game's seed, so dealing again with the same settings
    // gives the same grid.
    player.TileCollection = GenerateGrid(
        Header->Locale, *Data->GeneratorSettings, Data->BoardLayout, *Dictionary->Dawg(), random);
}

std::vector<TracedWord> VadiRiveGameModule::BestWords() const {
    const VadiRiveGrid grid = Grid();
    // Leaves out words that the player has already submitted, and scores the others on the current
    // grid.
    return TraceWords(grid, *Dictionary->Dawg(), PlayerState()->SubmittedWords,
        [&](auto path) { return ScoreOf(grid, path); });
}

void VadiRiveBoostModule::ApplyBoost(
    const Ref<BoostUsageAction>& boost, VadiRivePlayerStateDataParcel& player) {
    // The wrapper changes the player's own collection, so nothing has to be written back. Other
    // boosts than the two below leave the tiles alone.
    VadiRiveGrid grid(player.TileCollection, Locale, Data->GeneratorSettings, Random);
    if (boost.Is<VadiRiveVortexBoostAction>()) grid.MoveAllSelectableTiles();
    if (boost.Is<VadiRiveUpgradeBoostAction>()) {
        UpgradeTiles(grid, Boosts->UpgradeSpawnPremiumCount, Boosts->UpgradePremiumWeights,
            Data->GeneratorSettings->MaxWordPremiumTiles, *Random);
    }
}

}
