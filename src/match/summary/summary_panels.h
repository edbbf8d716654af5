// The parts of the summary's screen: a row for each player, and the panel with the match's finest words.
#pragma once
#include "framework/mvvm/view_model.h"
#include "match/summary/match_summary_model.h"
#include "metagame/api/profile_model.h"

namespace Lexaro {

class GridLayout3D;
class TileVM;

// Tiles side by side in a grid, which is made as wide as they are. They are hidden until they are told to appear.
class MatchSummaryWordLayout {
public:
    static constexpr float TOTAL_LAYOUT_COLLIDER_SIZE = 700;
    static void Describe(PartFields& f);

    float CalculateWordColliderSize(size_t tiles) const;  // the side of a tile with which so many fit
    // without any, the grid is switched off
    void ArrangeLayout(const std::vector<Ref<TileModel>>& tiles, float side);
    GridLayout3D* Grid() const { return _gridLayout.Get(); }

private:
    Weak<GridLayout3D> _gridLayout;
    float _maxWidth = TOTAL_LAYOUT_COLLIDER_SIZE, _maxSide = 95;
    std::vector<Weak<TileVM>> _views;
};

class MatchSummaryPlayerVM final : public ViewModel<MatchSummaryPlayerModel> {
public:
    static void Describe(PartFields& f);

    void SetScore(int score);
    void ShowRack(bool isShown) { _showsRack.Set(isShown && !Model()->RackTilesRemaining.empty()); }
    void Reveal() { _isCrowned.Set(Model()->IsWinner); }
    void SendTilesTo(const MatchSummaryPlayerVM& collector);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;

    Observable<Ref<LexaroPlayerModel>> _lexaroPlayerModel;
    Observable<Ref<LexaroProfileModel>> _lexaroProfileModel;
    Observable<Text> _playerName;
    Observable<int> _score;
    Observable<Text> _adjustment;  // what the racks have changed so far, with its sign
    Observable<bool> _isSelf, _isWinner, _isPlayerEligibleForRematch, _canFavourite;
    Observable<bool> _showsRack;
    Observable<bool> _isCrowned;  // the winner, once that has been told

    MatchSummaryWordLayout _rack;
    Weak<Node> _colliderTargetCollect;  // where the tiles fly that this player collects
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
    float _bestWordsHeight = 380;  // for all of them together
};

}
