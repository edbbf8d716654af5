/*
 * Decides when the share button and its pip appear, and sends pictures of the match to the share
 * service. OnMatchStarted and OnCelebrationPlayed note a big word, Update adapts the button to the
 * situation and drops the word once the opponent has moved, and Share picks the popup from both.
 */
#include "match/hud/board_sharing.h"

#include "engine/canvas.h"
#include "engine/parts.h"
#include "match/hud/screenshot_utils.h"
#include "match/core/api/turn_service.h"
#include "match/core/turn_data.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/share_service.h"

namespace Lexaro {

static Ref<LexaroTurnData> LastTurn() {
    auto& turns = Service<ILexaroTurnService>()->Turns();
    return turns.empty() ? nullptr : turns.back();
}

void BoardSharing::Frames::Describe(PartFields& f) {
    PART_FIELDS(f, Frames, rtBoard, rtRack, omittedObjects);
}

void BoardSharing::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _isShareFeatureEnabled, _shareIsVisibleForModeAndPlatform, _isSharePipEnabled);
}

void BoardSharing::OnMatchStarted() {
    constexpr int bigWordScore = 30;
    auto lastTurn = LastTurn();
    // Brings the pip back when a match is reopened: the player's own last turn counts from 30
    // points, so 29 is too few.
    _hasBigWord =
        lastTurn && lastTurn->CurrentPlayer() == CurrentPlayer::SELF && lastTurn->TurnScore >= bigWordScore;
    _isSharePipEnabled.Set(_hasBigWord);
    ClearScreenshot();
}

void BoardSharing::Update(const Situation& situation) {
    _situation = situation;
    // A timed match for two also offers the button once it is over and the player views the board.
    bool isOffered = LexaroRulesTypeExtensions::ShouldShowShareButton(situation.Rules) ||
        (situation.IsViewingEnd && situation.Rules == LexaroRulesType::TWO_PLAYER_TIMED);
    _isShareFeatureEnabled.Set(isOffered && !situation.IsTournament);
    _shareIsVisibleForModeAndPlatform.Set(
        situation.Rules == LexaroRulesType::REGULAR && Service<IShareService>()->IsAvailable());
    if (auto lastTurn = LastTurn(); lastTurn && lastTurn->CurrentPlayer() == CurrentPlayer::OPPONENT) {
        HidePip();
    }
}

void BoardSharing::TakeScreenshot() {
    auto& [rtBoard, rtRack, omittedObjects] = _frames;
    if (!rtBoard || !rtRack || !Service<IShareService>()->IsAvailable()) return;
    std::vector<float> oldAlphas;
    for (auto& omitted : omittedObjects) {
        auto& group = omitted->GetOrAdd<CanvasGroup>();
        // The old values are kept in the order of `omittedObjects`, since a node may have been
        // partly or fully transparent already.
        oldAlphas.push_back(group.alpha);
        group.alpha = 0;
    }
    BoardPicture = ScreenshotUtils::RenderForSharing(*rtBoard);
    RackPicture = ScreenshotUtils::RenderForSharing(*rtRack);
    for (size_t i = 0; i < oldAlphas.size(); ++i) {
        omittedObjects[i]->GetOrAdd<CanvasGroup>().alpha = oldAlphas[i];
    }
}

void BoardSharing::Share() {
    Service<IShareService> share;
    // Only the pip goes out here. `_hasBigWord` stays set, so sharing again before the opponent's
    // turn still offers the word.
    auto word = _hasBigWord ? Service<ILexaroTurnService>()->GetLastWordPlayedTurn() : nullptr;
    _isSharePipEnabled.Set(false);
    TakeScreenshot();
    // The order matters: the end of a match outranks a big word, which outranks the summary of a
    // running duel.
    if (_situation.IsViewingEnd) {
        share->ShareSummary(BoardPicture, false);
    } else if (word) {
        share->ShareBigWord(BoardPicture, word);
    } else if (_situation.Rules == LexaroRulesType::TWO_PLAYER_TIMED) {
        share->ShareSummary(BoardPicture, true);
    } else {
        share->ShareMyBoard(BoardPicture, RackPicture);
    }
}

}
