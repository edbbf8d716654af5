// The views inside the match summary: a row for each player, and the panel with the best words.
#pragma once
#include "framework/mvvm/view_model.h"
#include "match/summary/match_summary_model.h"
#include "metagame/api/profile_model.h"

namespace Lexaro {

class GridLayout3D;
class TileVM;

// A row of tiles. Its grid is made as wide as the tiles. They are hidden until an animation shows them.
class MatchSummaryWordLayout {
public:
    static constexpr float TOTAL_LAYOUT_COLLIDER_SIZE = 700;
    static void Describe(PartFields& f);

    float CalculateWordColliderSize(size_t tileCount) const;  // the tile size at which so many tiles fit
    // Hides the grid if there are no tiles.
    void ArrangeLayout(const std::vector<Ref<TileModel>>& tiles, float tileSize);
    GridLayout3D* Grid() const { return _gridLayout.Get(); }

private:
    Weak<GridLayout3D> _gridLayout;
    float _maxWidth = TOTAL_LAYOUT_COLLIDER_SIZE, _maxSide = 95;
    std::vector<Weak<TileVM>> _tileViews;
};

class MatchSummaryPlayerVM final : public ViewModel<MatchSummaryPlayerModel> {
public:
    static void Describe(PartFields& f);

    void SetScore(int score);
    void ShowRack(bool isShown) { _showsRack.Set(isShown && !Model()->RackTilesRemaining.empty()); }
    void ShowCrown() { _isCrowned.Set(Model()->IsWinner); }
    void SendTilesTo(const MatchSummaryPlayerVM& collector);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;

    Observable<Ref<LexaroPlayerModel>> _lexaroPlayerModel;
    Observable<Ref<LexaroProfileModel>> _lexaroProfileModel;
    Observable<Text> _playerName;
    Observable<int> _score;
    Observable<Text> _adjustment;  // how much the racks have changed the score so far, with its sign
    Observable<bool> _isSelf, _isWinner, _isPlayerEligibleForRematch, _canFavourite;
    Observable<bool> _showsRack;
    Observable<bool> _isCrowned;  // true for the winner, once the summary has revealed who that is

    MatchSummaryWordLayout _rack;
    Weak<Node> _colliderTargetCollect;  // the tiles that this player collects fly to this node
};

class MatchSummaryGameStatsVM final : public ViewModel<MatchSummaryGameStatsModel> {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

    Observable<bool> _haveBestWords, _haveLongestWord;
    Observable<Ref<LexaroPlayerModel>> _bestWordsPlayer, _longestWordPlayer;
    Observable<Text> _bestWordsPlayerName, _longestWordPlayerName;
    Observable<int> _bestWordsScore, _numBestWords, _longestWordScore, _longestWordLetterCount;

    std::vector<MatchSummaryWordLayout> _bestWordsLayout;
    MatchSummaryWordLayout _longestWordLayout;
    float _bestWordsHeight = 380;  // for all words together
};

}
