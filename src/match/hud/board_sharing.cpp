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
    FIELDS(binder, _isShareFeatureEnabled, _shareIsVisibleForModeAndPlatform, _isSharePipEnabled);
}

void BoardSharing::Begin() {
    constexpr int bigWordScore = 30;
    auto last = LastTurn();
    _hasBigWord = last && last->CurrentPlayer() == CurrentPlayer::SELF && last->TurnScore >= bigWordScore;
    _isSharePipEnabled.Set(_hasBigWord);
    ClearScreenshot();
}

void BoardSharing::Update(const Situation& now) {
    _now = now;
    bool isOffered = LexaroRulesTypeExtensions::ShouldShowShareButton(now.Rules) ||
        (now.IsViewingEnd && now.Rules == LexaroRulesType::TWO_PLAYER_TIMED);
    _isShareFeatureEnabled.Set(isOffered && !now.IsTournament);
    _shareIsVisibleForModeAndPlatform.Set(
        now.Rules == LexaroRulesType::REGULAR && Service<IShareService>()->IsAvailable());
    if (auto last = LastTurn(); last && last->CurrentPlayer() == CurrentPlayer::OPPONENT) WithdrawPip();
}

void BoardSharing::TakeScreenshot() {
    auto& [rtBoard, rtRack, omittedObjects] = _frames;
    if (!rtBoard || !rtRack || !Service<IShareService>()->IsAvailable()) return;
    std::vector<float> before;
    for (auto& omitted : omittedObjects) {
        auto& group = omitted->GetOrAdd<CanvasGroup>();
        before.push_back(group.alpha);
        group.alpha = 0;
    }
    BoardPicture = ScreenshotUtils::Bake(*rtBoard);
    RackPicture = ScreenshotUtils::Bake(*rtRack);
    for (size_t i = 0; i < before.size(); ++i) omittedObjects[i]->GetOrAdd<CanvasGroup>().alpha = before[i];
}

void BoardSharing::Share() {
    Service<IShareService> share;
    auto word = _hasBigWord ? Service<ILexaroTurnService>()->GetLastWordPlayedTurn() : nullptr;
    _isSharePipEnabled.Set(false);
    TakeScreenshot();
    if (_now.IsViewingEnd) {
        share->ShareSummary(BoardPicture, false);
    } else if (word) {
        share->ShareBigWord(BoardPicture, word);
    } else if (_now.Rules == LexaroRulesType::TWO_PLAYER_TIMED) {
        share->ShareSummary(BoardPicture, true);
    } else {
        share->ShareMyBoard(BoardPicture, RackPicture);
    }
}

}
