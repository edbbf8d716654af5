// Words from the front letters of a row of reels. A reel whose letter was used turns to its next one.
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
    int OtherWordPremiums() const override;  // on the tiles that come next
    void MoveSelectedTiles(std::span<const int> selection) override;
    void MoveAllNext();
    void Turn(int reel, bool isForward);  // a premium for a time does not last longer than this

private:
    Ref<RaradidReelCollection> _reels;
};

struct ReelWords {
    std::vector<Text> PossibleSolutions;  // each once, submitted ones too
    // reels of the best decent word that has not been submitted; none when there is none
    std::vector<int> BestSolution;
    int BestSolutionScore = -1;
};
ReelWords FindReelWords(const RaradidReels& reels, const Ref<Dawg>& dawg, std::span<const Text> submitted,
    const std::function<int(std::span<const int>)>& scoreOf);

// For a whole game. Rare letters come once at most, others hardly ever twice on a reel; the first rack has a word, if ten turns can bring one.
Ref<RaradidReelCollection> GenerateReels(GameLocale locale, const BoardConfiguration& board,
    const Veruvov::GeneratorConfiguration& settings, const Ref<Dawg>& dawg, IRandom& random);

class RaradidGameModule : public WordPuzzleGameModule<RaradidDataParcel, RaradidPlayerStateDataParcel> {
public:
    bool HasSolutions() const override { return !Words().BestSolution.empty(); }
    ReelWords Words() const;

protected:
    void Deal(RaradidPlayerStateDataParcel& player) override;
    std::unique_ptr<IPremiumTileCollection> Tiles() const override {
        return std::make_unique<RaradidReels>(PlayerState()->Reels);
    }
    void ReplaceTiles() override { RaradidReels(PlayerState()->Reels).MoveAllNext(); }
};

// A turn of all reels, premiums for plain tiles, or a hint, which the client shows.
class RaradidBoostModule : public WordPuzzleBoostModule<RaradidDataParcel, RaradidPlayerStateDataParcel> {
protected:
    void Apply(const Ref<BoostUsageAction>& boost, RaradidPlayerStateDataParcel& player) override;
};

}
