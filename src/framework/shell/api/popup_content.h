// A popup's own view. It stands in a skeleton (popup.h), which gives it a card, a title, buttons and its way in and out.
//
//   class GiftPopup : public PopupContent {
//   public:
//       struct Config : PopupConfig {
//           int Coins;
//           explicit Config(int coins) : PopupConfig("GiftPopup", "popups/gifts.ab"), Coins(coins) {}
//       };
//       void ProcessConfig() override {
//           PopupContent::ProcessConfig();
//           _coins.Set(ConfigAs<Config>().Coins);
//       }
//       …
//   };
//   _popups->OpenPopup(Make<GiftPopup::Config>(50));
//
// globals/prefabs/QuitAppPopupContent.json is the smallest file of a popup. Its root is 560 wide, and as high as it likes.
//
// Life: ProcessConfig → OnIntroComplete → Cancel or Accept → OnOutroAfter…Complete → Settle → OnClose → OnDestroyed. One
// that the service takes away goes straight to Settle and OnDestroyed. OnCreated and OnEnabled come before there is a config.
#pragma once
#include "engine/math.h"
#include "framework/assets/api/asset_context.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/popup_config.h"

namespace Engine {
class Sprite;
class Template;
}

namespace Harbix {

class Popup;

class PopupContent : public ObservableBehaviour, public IAssetContextHolder {
public:
    static void Describe(PartFields& f);

    // ---- What its file or ProcessConfig says of the skeleton ----
    // In globals/immediate/all: Popup_Skeleton_Bare shows nothing but the content, Popup_Skeleton_Fullscreen fades it in.
    Ref<Template> overrideDefaultSkeleton;
    Text titleLocalizationKey, titleString, TitleArgs;
    Text acceptButtonLocalizationKey, acceptButtonString;  // "OK" without them
    bool isAcceptButtonVisible = true, isCancelButtonVisible = true;
    bool disableCloseFromBlackout = false;  // nor with the back key
    // a page of the lobby or board below: it goes once another one has been reached
    bool belongsToPlace = false;
    // the currencies, when they stand in front of popups, make way for this one
    bool toggleHeader = false;
    Ref<Sprite> icon;  // on a medallion above the title
    Color iconColor;  // of the medallion

    // ---- Set by the service ----
    Weak<Popup> PopupSkeleton;
    Ref<PopupConfig> popupConfig;
    template <class C>
    C& ConfigAs() const {
        return *popupConfig.As<C>();
    }

    virtual void ProcessConfig();  // overrides call it first
    virtual void Cancel();  // the close button, the back key, a tap beside the popup
    virtual void Accept();
    void DestroyPopup();  // now, without an outro
    bool IsBeingClosed() const { return _beingClosed; }

    using Component::OnFocus;
    virtual void OnFocus() {}  // it was asked for again, and is in front now
    virtual void OnIntroComplete() {}
    virtual void OnOutroAfterCancelComplete() {}
    virtual void OnOutroAfterAcceptComplete() {}
    // What the popup still owes, however it goes: an answer, a prize, a setting, a lock. Called exactly once.
    virtual void Settle() {}
    // What leads on, navigation or the next popup: only when it was closed, not when it was taken away.
    virtual void OnClose() {}
    virtual Vec2 GetSize() const { return Rect()->Size(); }

    Text GetAssetContext() const override {
        return popupConfig ? popupConfig->GetId() : Text(AssetContext::OTHER);
    }
    PopupContentAnalyticsModule analyticsModule;
    virtual void OnAnalyticsReadyToTrack() { analyticsModule.SetAnalyticsAsTriggered(); }
    void SetAnalyticsData(const Ref<PopupContentAnalyticsModel>& model) {
        popupConfig->UpdateAnalyticsData(model);
    }

protected:
    void Fields(ObservableBinder& binder) override;

    Observable<Action<>> _onCancelPopup{{this, &PopupContent::Cancel}},
        _onAcceptPopup{{this, &PopupContent::Accept}};
    Observable<bool> _beingClosed;
    bool _beingDestroyed = false;  // it has settled, or is about to

private:
    friend class Popup;
    friend class PopupsService;
    void CheckKeys() const;
    void BeginClosing();
    void BringBackHeader();
    bool SettleOnce();
    bool _headerDisabled = false;
};

}
