// The rules of the puzzle with reels. Players spell words with the front letters of the reels. A reel whose
// letter was used turns to its next letter.
#pragma once
#include "rules/modes/api/records/word_find_and_tumbler.h"
#include "rules/modes/word_puzzle_module.h"

namespace Lexaro {

class RaradidReels : public IPremiumTileCollection {
public:
    explicit RaradidReels(Ref<RaradidReelCollection> reels) : _reels(std::move(reels)) {}

    int SelectableTilesCount() const override { return int(_reels->Reels.size()); }
    Ref<PremiumTile> GetSelectableTileByIndex(int index) const override {
        return _reels->Reels[size_t(index)]->Tiles.at(0);
    }
    int UnselectableWordPremiums() const override;  // on the next tile of each reel
    void MoveSelectedTiles(std::span<const int> selection) override;
    void TurnAll();
    // A front tile that turns away loses its temporary premium.
    void TurnReel(int reel, bool isForward);

private:
    Ref<RaradidReelCollection> _reels;
};

struct ReelWords {
    std::vector<Text> PossibleSolutions;  // each word once, submitted ones included
    // The reels that spell the best new word that isn't offensive. Empty if there is none.
    std::vector<int> BestSolution;
    int BestSolutionScore = -1;
};
ReelWords FindReelWords(const RaradidReels& reels, const Ref<Dawg>& dawg,
    std::span<const Text> submittedWords, const std::function<int(std::span<const int>)>& scoreOf);

// Creates the reels for a whole game. A rare letter appears on one tile at most, and other letters hardly
// ever twice on a reel. If the first rack has no word, the reels are turned up to ten times to find one.
Ref<RaradidReelCollection> GenerateReels(GameLocale locale, const BoardConfiguration& board,
    const Veruvov::GeneratorConfiguration& settings, const Ref<Dawg>& dawg, IRandom& random);

class RaradidGameModule : public WordPuzzleGameModule<RaradidDataParcel, RaradidPlayerStateDataParcel> {
public:
    bool HasSolutions() const override { return !FindWords().BestSolution.empty(); }
    ReelWords FindWords() const;

protected:
    void DealTiles(RaradidPlayerStateDataParcel& player) override;
    std::unique_ptr<IPremiumTileCollection> Tiles() const override {
        return std::make_unique<RaradidReels>(PlayerState()->Reels);
    }
    void ReplaceTiles() override { RaradidReels(PlayerState()->Reels).TurnAll(); }
};

// Handles the boosts: all reels turn, or plain tiles get premiums. A hint is only counted here, because the
// client shows it.
class RaradidBoostModule : public WordPuzzleBoostModule<RaradidDataParcel, RaradidPlayerStateDataParcel> {
protected:
    void ApplyBoost(const Ref<BoostUsageAction>& boost, RaradidPlayerStateDataParcel& player) override;
};

}
