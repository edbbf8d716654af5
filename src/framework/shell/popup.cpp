/*
 * Takes a popup from its opening to its destruction, split between a skeleton that animates and
 * closes, and a content that supplies texts, buttons and hooks. Initialize copies the content's
 * settings into the skeleton and plays the intro. Accept and Cancel start on the content, which
 * restores the header and then asks the skeleton to close. Dismiss plays an outro, runs a hook of
 * the content and ends in Close, which settles the content and passes the popup to the service.
 * Callbacks can close the popup halfway, so the steps check _isClosing and _beingDestroyed.
 */
#include "framework/shell/api/popup.h"

#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/parts.h"
#include "engine/pointer.h"
#include "engine/template.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/tweener.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

// ---- Config ----

PopupConfig::PopupConfig(Text contentAssetName, Text contentAssetBundleName)
    : AssetConfig(std::move(contentAssetName), std::move(contentAssetBundleName)),
      PopupContentAnalyticsModel(
          Make<::Harbix::PopupContentAnalyticsModel>(assetName, assetName, UIScreenType::Popup, "", "", "")) {
}

void PopupConfig::UpdateAnalyticsData(const Ref<::Harbix::PopupContentAnalyticsModel>& model) {
    if (PopupContentAnalyticsModel) {
        // An existing model is changed in place, so whoever holds it sees the new values. Only a
        // config without a model takes over the given one.
        PopupContentAnalyticsModel->Update(*model);
    } else {
        PopupContentAnalyticsModel = model;
    }
}

void DynamicGamePopupConfig::FillDynamicEvent(DynamicContentEvent& event) const {
    event.FeatureId = _featureId;
    event.GameTrigger = _trigger;
    event.ContentType = _contentType;
}

// ---- Content ----

void PopupContent::Describe(PartFields& f) {
    PART_FIELDS(f, PopupContent, overrideDefaultSkeleton, titleLocalizationKey, titleString,
        acceptButtonLocalizationKey, acceptButtonString, isAcceptButtonVisible, isCancelButtonVisible,
        disableCloseFromBlackout, belongsToPlace, toggleHeader, icon, iconColor);
    f.Check(&PopupContent::CheckTextKeys);
}

void PopupContent::CheckTextKeys() const {
    CheckTextKey(titleLocalizationKey);
    CheckTextKey(acceptButtonLocalizationKey);
}

void PopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _onCancelPopup, _onAcceptPopup, _beingClosed);
}

static constexpr const char* HeaderLayer = "Popups";

void PopupContent::ProcessConfig() {
    PopupSkeleton->DisableCloseFromBlackout = disableCloseFromBlackout;
    Service<Lexaro::IRewardService> rewards;
    // The header is disabled only while it is in the popups' layer. The flag remembers this, so
    // that RestoreHeader undoes no more than was done here.
    _headerDisabled = toggleHeader && rewards->GetSortingLayer() == HeaderLayer;
    if (_headerDisabled) rewards->DisableHeader();
}

void PopupContent::RestoreHeader() {
    // Clearing the flag makes a second call harmless: BeginClosing and SettleOnce both come
    // through here for a popup that is accepted or cancelled.
    if (std::exchange(_headerDisabled, false)) Service<Lexaro::IRewardService>()->EnableHeader(HeaderLayer);
}

void PopupContent::BeginClosing() {
    _beingClosed.Set(true);
    RestoreHeader();
}

// Returns true for the first call only, even if settling throws an exception. The flag is set
// before Settle runs, so a Settle that tries to close the popup again is turned away.
bool PopupContent::SettleOnce() {
    if (std::exchange(_beingDestroyed, true)) return false;
    try {
        RestoreHeader();
        Settle();
    } catch (...) {
        MainThread::Report("Settling what a popup owes");
    }
    return true;
}

void PopupContent::Cancel() {
    // The service has already removed the popup, but events can reach it until the end of the frame.
    if (_beingDestroyed) return;
    BeginClosing();
    PopupSkeleton->ClosePopupWithCancel();
}

void PopupContent::Accept() {
    if (_beingDestroyed) return;
    BeginClosing();
    PopupSkeleton->ClosePopupWithAccept();
}

void PopupContent::DestroyPopup() {
    if (!_beingDestroyed) PopupSkeleton->DestroyPopup();
}

void DynamicGamePopupContent::OnDestroyed() {
    if (auto config = popupConfig.As<DynamicGamePopupConfig>()) {
        DomainEvents::Raise(config->GetDynamicEvent<DynamicCloseEvent>());
    } else if (popupConfig) {
        Log::Error("The popup config is meant to inherit from DynamicGamePopupConfig",
            {{"popup_type", TypeName(*this)}});
    }
}

// ---- Skeleton ----

void Popup::Describe(PartFields& f) {
    PART_FIELDS(f, Popup, container, enableBlackout, isPage, isClear, showsBelow);
    f.Field("_blackoutStartColor", &Popup::BlackoutStartColor);
    f.Field("_blackoutEndColor", &Popup::BlackoutEndColor);
    PART_FIELDS(f, Popup, _introTween, _outroTweenOnAccept, _outroTweenOnCancel, introUsesAnimationClip,
        _medallion, _disc, _icon);
    f.Method("OnIntroAnimationEnds", &Popup::OnIntroAnimationEnds);
}

void Popup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _titleString, _titleArgs, _acceptButtonString, _isCancelButtonVisible,
        _isAcceptButtonVisible, _hasHeader, _onCancelPopup, _onAcceptPopup);
}

void Popup::SetTitle(Text label) {
    // Makes Initialize keep this title instead of the content's, so the title can be set before
    // the popup is initialized.
    _titleOverride = true;
    _titleString.Set({{}, std::move(label)});
    _hasHeader.Set(true);
}

void Popup::SetAccept(Text label) {
    _acceptOverride = true;
    _acceptButtonString.Set({{}, std::move(label)});
}

void Popup::Initialize() {
    PopupContent& content = *Content;
    _onCancelPopup.Set({&content, &PopupContent::Cancel});
    _onAcceptPopup.Set({&content, &PopupContent::Accept});
    LocalizableString accept{content.acceptButtonLocalizationKey, content.acceptButtonString};
    if (!_acceptOverride && !accept.Empty()) _acceptButtonString.Set(accept);
    if (!_titleOverride) _titleString.Set({content.titleLocalizationKey, content.titleString});
    _titleArgs.Set(content.TitleArgs);
    _isCancelButtonVisible.Set(content.isCancelButtonVisible);
    _isAcceptButtonVisible.Set(content.isAcceptButtonVisible);
    // A cancel button needs the header even without a title, unless there is an icon. With no
    // title, a cancel button and an icon, there is no header.
    _hasHeader.Set(!_titleString.Value().Empty() || (content.isCancelButtonVisible && !content.icon));
    if (_medallion && content.icon) {
        _medallion->SetActive(true);
        _disc->color = content.iconColor;
        _icon->sprite = content.icon;
    }

    if (_isClosing || introUsesAnimationClip) return;  // ProcessConfig may have closed the popup
    // Has to come before Play, which may call OnIntroAnimationEnds at once. That method does
    // nothing unless _isAnimating is set.
    SetAnimating(true);
    Play(_introTween.Get(), {this, &Popup::OnIntroAnimationEnds});
}

void Popup::SetAnimating(bool animating) {
    _isAnimating = animating;
    // The popup takes no touches while it animates.
    node->GetOrAdd<CanvasGroup>().blocksRaycasts = !animating;
}

// A popup that is covered by another one is inactive, so
// its tweens wouldn't run. `done` is then called at once.
void Popup::Play(Tweener* tween, Action<> done) {
    if (!tween || tween->GetSequencesCount() == 0 || !node->ActiveInHierarchy()) return done();
    tween->SetCompleteAllSequencesDelegate(std::move(done)).StartTweeningSequence(Tweener::AllSequences);
}

void Popup::OnIntroAnimationEnds() {
    if (!_isAnimating || _isClosing) return;
    SetAnimating(false);
    Content->OnIntroComplete();
}

// Plays the outro, then calls the given hook on the content and destroys the popup. A popup that
// is already closing is left alone, so the first outro and hook win.
void Popup::Dismiss(Tweener* outro, Hook afterwards) {
    if (node->IsDestroying()) {
        return Log::Error("Trying to dismiss a \"null\" popup", {{"unique_id", uniqueID}});
    }
    if (_isClosing) return Log::Warn("Trying to dismiss a popup already closing", {{"unique_id", uniqueID}});
    if (_introTween && _introTween->IsTweening()) {
        // The intro is finished before _isClosing is set, because OnIntroAnimationEnds ignores a
        // closing popup and the content would miss OnIntroComplete.
        _introTween->StopTween(true);
        if (_isClosing || node->IsDestroying()) return;  // OnIntroComplete may have closed the popup
    }
    // Set before the event and the service call, so that a handler that dismisses this popup again
    // is refused.
    _isClosing = true;
    SetAnimating(true);
    DismissingPopupEvent::Raise();
    Service<IPopupsService>()->BlackOutFadeOutOnLastPopup(*this);
    // The popup can be destroyed by other means during the outro, so only a weak reference is
    // held.
    Play(outro, [self = Weak(this), afterwards] {
        if (!self) return;
        self->_isAnimating = false;
        try {
            (*self->Content.*afterwards)();
        } catch (...) {
            MainThread::Report("A popup's outro");
        }
        self->DestroyPopup();
    });
}

// The popup is destroyed even if its content throws an exception.
void Popup::Close(void (IPopupsService::*destroy)(Popup*)) {
    if (node->IsDestroying()) return;
    // A second call ends here, so OnClose and the service's destroy method run once for a popup
    // with content.
    if (Content && !Content->SettleOnce()) return;
    try {
        if (Content) Content->OnClose();
    } catch (...) {
        MainThread::Report("Closing a popup");
    }
    (*Service<IPopupsService>().Get().*destroy)(this);
}
void Popup::DestroyPopup() {
    Close(&IPopupsService::DestroyPopup);
}
void Popup::DestroyPopupImmediately() {
    Close(&IPopupsService::DestroyPopupImmediately);
}

}
