/*
 * Fills the views inside the match summary from their models. Both views put their tiles on the
 * screen through MatchSummaryWordLayout, which first tells the size at which a row fits and then
 * replaces the row's old tiles by new ones. A player's row starts with the score from before the
 * racks are counted and without a crown. Whoever runs the summary then moves it on with SetScore,
 * ShowCrown and SendTilesTo, while a change of the model renews only the name and the profile.
 */
#include "match/summary/summary_panels.h"

#include "base/culture.h"
#include "base/strings.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "match/board/tiles/tile_vm.h"
#include "match/board/view/drop_targets.h"

namespace Lexaro {

// ---- A row of tiles ----

void MatchSummaryWordLayout::Describe(PartFields& f) {
    PART_FIELDS(f, MatchSummaryWordLayout, _gridLayout, _maxWidth, _maxSide);
}

float MatchSummaryWordLayout::CalculateWordColliderSize(size_t tileCount) const {
    // With the default limits, 5 tiles would get 700 / 5 = 140 and are held at 95, while 10 tiles
    // get 70. An empty row counts as one tile, which avoids a division by zero.
    return std::min(_maxSide, _maxWidth / float(std::max<size_t>(tileCount, 1)));
}

void MatchSummaryWordLayout::ArrangeLayout(const std::vector<Ref<TileModel>>& tiles, float tileSize) {
    // The list is emptied before the old views are removed, so the new row starts from nothing. A
    // view may already be gone, hence the check.
    for (auto& view : std::exchange(_tileViews, {})) {
        if (view) view->Remove();
    }
    _gridLayout->node->SetActive(!tiles.empty());
    if (tiles.empty()) return;
    _gridLayout->Rect()->SetSize({tileSize * float(tiles.size()), tileSize});
    _gridLayout->Arrange(int(tiles.size()), 1, TileLayer::CUSTOM);
    for (auto& tile : tiles) {
        tile->SetAnimationState(TileAnimationType::INTRO_HIDE, false);
        _tileViews.push_back(&TileVM::Show(tile, *_gridLayout));
    }
}

// ---- A player ----

void MatchSummaryPlayerVM::Describe(PartFields& f) {
    PART_FIELDS(f, MatchSummaryPlayerVM, _rack, _colliderTargetCollect);
}

void MatchSummaryPlayerVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _lexaroPlayerModel, _lexaroProfileModel, _playerName, _score, _adjustment, _isSelf,
        _isWinner, _isPlayerEligibleForRematch, _canFavourite, _showsRack, _isCrowned);
    ViewModel::Fields(binder);
}

void MatchSummaryPlayerVM::OnModelBind() {
    ViewModel::OnModelBind();
    auto& player = *Model();
    _lexaroPlayerModel.Set(player.PlayerModel);
    _isSelf.Set(player.PlayerModel->IsSelf());
    _isWinner.Set(player.IsWinner);
    // A row can be bound again to another summary, and an old crown would give away the winner too
    // early.
    _isCrowned.Set(false);
    _isPlayerEligibleForRematch.Set(player.IsPlayerEligibleForRematch);
    SetScore(player.Score);
    _rack.ArrangeLayout(
        player.RackTilesRemaining, _rack.CalculateWordColliderSize(player.RackTilesRemaining.size()));
}

void MatchSummaryPlayerVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    // The score is left alone here, because a profile that arrives during the count must not set
    // it back.
    _playerName.Set(Model()->PlayerModel->DisplayNameOrYou());
    _lexaroProfileModel.Set(Model()->Profile);
}

void MatchSummaryPlayerVM::SetScore(int score) {
    // The change is measured from the score at the start of the count, not from the last one
    // shown. If that was 300, then 288 shows 12 points lost for tiles left, 315 shows +15, and 300
    // shows nothing.
    const int change = score - Model()->Score;
    _score.Set(score);
    if (change < 0) {
        _adjustment.Set(Format("SUMMARY_TILES_LEFT"_text.Localize(), -change));
    } else {
        _adjustment.Set(change > 0 ? Concat('+', change) : "");
    }
}

void MatchSummaryPlayerVM::SendTilesTo(const MatchSummaryPlayerVM& collector) {
    // This only sets the destination. It doesn't start any movement.
    _rack.Grid()->CollectingPlace = collector._colliderTargetCollect;
}

// ---- The best words ----

void MatchSummaryGameStatsVM::Describe(PartFields& f) {
    PART_FIELDS(f, MatchSummaryGameStatsVM, _bestWordsLayout, _bestWordsHeight, _longestWordLayout);
}

void MatchSummaryGameStatsVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _haveBestWords, _bestWordsPlayer, _bestWordsPlayerName, _bestWordsScore,
        _numBestWords, _haveLongestWord, _longestWordPlayer, _longestWordPlayerName, _longestWordScore,
        _longestWordLetterCount);
    ViewModel::Fields(binder);
}

void MatchSummaryGameStatsVM::OnModelBind() {
    ViewModel::OnModelBind();
    auto& stats = *Model();
    auto nameOf = [](const Ref<LexaroPlayerModel>& player) {
        return player ? player->DisplayNameOrYou() : Text();
    };

    _haveBestWords.Set(!stats.BestWords.empty());
    _bestWordsPlayer.Set(stats.BestWordsPlayer);
    const Text bestBy = nameOf(stats.BestWordsPlayer);
    _bestWordsPlayerName.Set(
        stats.IsLongestOfBest ? Text(Format("SUMMARY_ALSO_LONGEST_WORD"_text.Localize(), bestBy)) : bestBy);
    _bestWordsScore.Set(stats.BestWordsTotalScore);
    _numBestWords.Set(int(stats.BestWords.size()));
    auto best = stats.BestWords;
    // Missing words become empty ones, whose rows ArrangeLayout hides. Words without a row are cut
    // off.
    best.resize(_bestWordsLayout.size());
    // All words are shown with tiles of the same size.
    float tileSize = _bestWordsHeight / float(std::max(1, _numBestWords.Value()));
    for (size_t i = 0; i < best.size(); ++i) {
        // Four words share the height of 380 at 95 each, but a word of 10 tiles brings all of them
        // down to 70. The rows can be arranged only after this loop, when the smallest size is
        // known.
        tileSize = std::min(tileSize, _bestWordsLayout[i].CalculateWordColliderSize(best[i].Tiles.size()));
    }
    for (size_t i = 0; i < best.size(); ++i) _bestWordsLayout[i].ArrangeLayout(best[i].Tiles, tileSize);

    auto longest = stats.LongestWord.value_or(MatchSummaryWord());
    // If the longest word belongs to the best turn, it is shown there already.
    _haveLongestWord.Set(stats.LongestWord && !stats.IsLongestOfBest);
    _longestWordPlayer.Set(stats.LongestWordPlayer);
    _longestWordPlayerName.Set(nameOf(stats.LongestWordPlayer));
    _longestWordScore.Set(longest.Score);
    _longestWordLetterCount.Set(int(longest.Tiles.size()));
    // Without a longest word, this is an empty row, so tiles from an earlier summary disappear.
    _longestWordLayout.ArrangeLayout(
        longest.Tiles, _longestWordLayout.CalculateWordColliderSize(longest.Tiles.size()));
}

}
