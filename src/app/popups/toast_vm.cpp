#include "app/popups/toast_vm.h"

#include "app/lobby/api/home_lobby_service.h"
#include "base/unicode.h"
#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/input.h"
#include "engine/parts.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/mvvm/geometry.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/view/match_place.h"
#include "metagame/api/player_model.h"
#include "modes/api/blitz_clocks.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

static void PlayEndSequence(Tweener& slide) {
    slide.StopTween(false);
    slide.StartTweeningSequenceByName("End");
}

void ToastVM::Describe(PartFields& f) {
    PART_FIELDS(f, ToastVM, _slide, _top, _topInMatch, _topBesideBoard, _secondsInMatch);
}

void ToastVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, titleText, toastText, messageParameter, uiTheme, toastMessage, _image, _hasImage,
        _hasMeter, _showReward, _meterPercent, _meterProgress, _icon, _rewardQuantity, refPlayer, _hasPlayer,
        _hasTitle, onSelect, hide);
    ViewModel::Fields(binder);
}

void ToastVM::OnModelBind() {
    ViewModel::OnModelBind();
    auto& toast = *Model();
    auto textFor = [&](const LocalizableString& own, std::string_view part) {
        return toast.ToastMessage == ToastMessage::CUSTOM
            ? own
            : LocalizableString{Concat(part, EnumName(toast.ToastMessage)), own.Localize()};
    };
    messageParameter.Set(toast.MessageParameters);
    titleText.Set(textFor(toast.Title, "TOAST_TITLE:"));
    toastText.Set(textFor(toast.Message, "TOAST_TEXT:"));
    _hasTitle.Set(!titleText.Value().Empty());
    uiTheme.Set(toast.Theme);
    toastMessage.Set(toast.ToastMessage, true);
    _image.Set(toast.Image);
    _hasImage.Set(toast.Image && toast.Image->IsValid());
    if (auto playerToast = Model().As<PlayerToastModel>()) refPlayer.Set(playerToast->RefPlayer);
    _hasPlayer.Set(bool(refPlayer.Value()));

    if (auto challenge = Model().As<LexaroToastChallengeModel>()) {
        _hasMeter.Set(challenge->Goal > 0);
        _meterProgress.Set(Concat(challenge->Progress, '/', challenge->Goal));
        _showReward.Set(challenge->Reward && challenge->RewardQuantity > 0);
        _rewardQuantity.Set(challenge->RewardQuantity);
        _icon.Set(challenge->Reward);
    }

    _slide->SetCompleteAllSequencesDelegate({this, &ToastVM::OnToastCompleted});
    toast.OnToastSeen();
    ShowToast();
}

void ToastVM::ShowToast() {
    _isHidden = false;
    _shownAt = Time::Now();
    StopAll();
    Start(SlideIn());
    if (auto challenge = Model().As<LexaroToastChallengeModel>()) {
        Start(FillMeter(challenge->FractionDone(challenge->PreviousProgress),
            challenge->FractionDone(challenge->Progress)));
    }
    if (Model()->WaitsForPlayer) {
        Start(SlideOutAfterInput());
    } else if (IsInMatch()) {
        Start(SlideOutAfterReading());
    }
}

bool ToastVM::IsInMatch() {
    return Service<INavigationService>()->Current()->Route == NavigationRoute::GAME;
}

double ToastVM::SecondsToRead() const {
    constexpr double charactersASecond = 20;
    constexpr double maxSeconds = 4.5;  // soon afterwards, the toast slides out by itself
    const auto length = double(Utf16Length(toastText.Value().Localize()));
    return std::max<double>(_secondsInMatch, std::min(length / charactersASecond, maxSeconds));
}

// Updates the toast's place in each frame, because pages may open or close and the window may change.
void ToastVM::OnTick() {
    if (_isHidden || _isKilled) return;
    const bool isInMatch = IsInMatch();
    SetAxis(Rect()->anchorMax, &Vec2::y, isInMatch ? 0.5f : 1);
    node->GetOrAdd<RectMask>().enabled = isInMatch;
    if (isInMatch) {
        PlaceNearBoard();
    } else {
        PlaceClearOfButtons();
    }
}

// At the top of the screen the toast would cover the match's scores. So it comes below the board or, in a
// wide window, beside the board, where it covers the history of moves.
void ToastVM::PlaceNearBoard() {
    const float offsetX = MatchPlace::ColumnMiddle(*Service<IDisplayService>().Get());
    MoveTo(offsetX, offsetX ? _topBesideBoard : _topInMatch, /*isBesideChest=*/false);
}

// Finds a place, outside a match, where the toast covers no buttons. If the window has room for three
// columns, that place is over the lobby's wordmark, but beside the daily chest, which some toasts are about.
// If a page covers the wordmark, the place is beside the head of the page. In a smaller window the toast
// covers some buttons, but never "New game".
void ToastVM::PlaceClearOfButtons() {
    constexpr float columnWidth = 668, gap = 24;
    constexpr float threeColumnsWidth = 3 * columnWidth + 2 * gap;
    const auto& display = *Service<IDisplayService>().Get();
    const bool isOverPage = Service<IPopupsService>()->IsPopupOpen();
    const bool hasRoom = display.Width() >= threeColumnsWidth;
    const bool isBarSeen = !isOverPage || Service<IHomeLobbyService>()->IsPageBelowBar();
    // The clocks of running matches are shown over the wordmark.
    const bool isOverWordmark =
        hasRoom && isBarSeen && Service<IBlitzService>()->GamesWithRunningClock().empty();
    const bool isBesideHead = hasRoom && isOverPage && !isOverWordmark;
    float offsetX = 0;
    if (isBesideHead) {
        offsetX = columnWidth + gap;
    } else if (IsWide(display) && !hasRoom && !isOverPage) {
        offsetX = (columnWidth + gap) / 2;
    }
    const bool isAtTop = hasRoom && (isOverWordmark || !isBarSeen);
    MoveTo(offsetX, isAtTop ? 0 : -_top, isOverWordmark);
}

void ToastVM::MoveTo(float offsetX, float offsetY, bool isBesideChest) {
    constexpr float chestWidth = 100, cardShift = 24;
    Rect()->offsetMin = Vec2{offsetX, 0};
    Rect()->offsetMax = Vec2{offsetX, offsetY};
    const bool wasBesideChest = std::exchange(_isBesideChest, isBesideChest);
    if (wasBesideChest == isBesideChest) return;
    // Beside the chest, the card is narrower and lies further to the left.
    const float sign = isBesideChest ? 1 : -1;
    auto& card = *_slide->node->Rect();
    card.offsetMin -= Vec2{cardShift, 0} * sign;
    card.offsetMax -= Vec2{cardShift + chestWidth, 0} * sign;
}

// Keeps the toast until the player presses something, or until another toast is waiting. A player who has
// just arrived may be looking elsewhere. During a match, others may have to wait for its end anyway.
Routine ToastVM::SlideOutAfterInput() {
    constexpr double minSeconds = 4;
    co_await Seconds(minSeconds);
    _slide->StopTween(false);
    co_await Until([this] {
        return Input::WasAnythingPressed() || !Model()->IsToastValid() ||
            (!IsInMatch() && Service<IToastService>()->TryGetToast([](auto&) { return true; }));
    });
    // The player may be pressing the toast itself, which must stay until the press ends.
    co_await Until([] { return !Input::IsPrimaryHeld(); });
    SlideOut();
}

Routine ToastVM::SlideOutAfterReading() {
    co_await Seconds(SecondsToRead());
    SlideOut();
}

Routine ToastVM::SlideIn() {
    _slide->StopTween(false);
    co_await Seconds(0.2);
    _slide->StartDefaultTweeningSequence();
}

Routine ToastVM::FillMeter(float from, float to) {
    constexpr float delaySeconds = 0.7f, fillSeconds = 0.6f;
    _meterPercent.Set(from);
    co_await Seconds(delaySeconds);
    for (float t = 0; t < 1; t += Time::Delta() / fillSeconds) {
        _meterPercent.Set(from + (to - from) * t);
        co_await NextFrame();
    }
    _meterPercent.Set(to);
}

void ToastVM::SlideOut() {
    StopAll();
    PlayEndSequence(*_slide);
}

bool ToastVM::IsRead() const {
    return !_isHidden && Time::Now() - _shownAt >= SecondsToRead();
}

void ToastVM::HideToast() {
    if (!std::exchange(_isHidden, true)) SlideOut();
}

void ToastVM::KillToast() {
    if (!std::exchange(_isKilled, true)) SlideOut();
}

void ToastVM::Select() {
    Service<INavigationService> navigation;
    auto here = navigation->Current();
    bool inOtherGame = here->Route == NavigationRoute::GAME && here->View != NavigationViews::GAME_LEXARO;
    // While toasts are held back, queued ones can't be selected. Toasts that were shown at once still can.
    bool isHeldBack = Model()->WasQueued && (inOtherGame || Service<IToastService>()->Paused());
    if (_isKilled || isHeldBack || navigation->IsBusy() || Service<ILoadingScreenService>()->IsActive()) {
        return;
    }
    _isKilled = true;
    Model()->OnToastSelected();
}

void ToastVM::OnToastCompleted() {
    if (_isKilled || !_isHidden) Model()->ToastCompleted.Raise();
}

void ToastTouch::Describe(PartFields& f) {
    TouchManager::Describe(f);
    PART_FIELDS(f, ToastTouch, _slideTweener, _dragMin, _dragMax, _onClickObserver);
}

void ToastTouch::OnCreated() {
    disableInteractionEffect = disableInteractionColorChange = disablePointerExitHandler = true;
    _connections += TouchDown.Connect([this](auto&) { _slideTweener->StopTween(false); });
    _connections += TouchMove.Connect([this](auto&) {
        auto& place = Rect()->anchoredPosition;
        place = Vec2(place->x, std::clamp(place->y + deltaMovementPosition.y, _dragMin, _dragMax));
    });
    _connections += TouchUp.Connect([this](auto&) {
        if (std::abs(travelVector.y) >= DISTANCE_THRESHOLD) return;
        LexaroAudioConfig::PlayButtonSound(LexaroButtonAudioType::ButtonClick);
        _onClickObserver.InvokeAction();
    });
}

// The toast has stood still since the press. So it slides out now, wherever the player lets go.
void ToastTouch::TouchUpInteractionEffect(bool) {
    PlayEndSequence(*_slideTweener);
}

}
