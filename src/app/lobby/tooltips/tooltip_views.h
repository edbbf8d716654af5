#pragma once
#include "app/lobby/api/tooltip_service.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/touch_manager.h"
#include "framework/mvvm/observer.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/enums/metagame.h"

namespace Lexaro {

class Bubble;

void RegisterTooltips();

// A button that tells where it is.
class TooltipBinder final : public TouchManager {
public:
    static void Describe(PartFields& f);

private:
    void OnClick();

    ObserverOf<Action<Vec2>> _onClickObserver;
    Connection _clicked = TouchUp.Connect([this](TouchManager&) { OnClick(); });
};

// On what can be tapped for a tooltip. Of its fields, an observer that is set goes before the fixed value.
class TooltipVM : public ObservableBehaviour {
public:
    explicit TooltipVM(TooltipTypes type) : _type(type) {}
    static void Describe(PartFields& f);

    void OnClick(Vec2 position);
    void CloseTooltip();

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    Text TextOf(const Observer& observed, const LocalizableString& fixed, const Observer& params) const;
    Text ChestContents() const;

    const TooltipTypes _type;
    Observable<Action<Vec2>> _onClick{{this, &TooltipVM::OnClick}};
    Observable<Action<>> _onClose{{this, &TooltipVM::CloseTooltip}};

    bool useScreenPosition = true;  // it opens towards the middle of the screen; or else as `toPosition` says
    Vec2 topOffset{0, 40}, bottomOffset{0, -40};
    TooltipPosition toPosition{};
    Vec2 offsetPosition;
    float width = TooltipConfig::StandardWidth;

    // opens it, too: nobody has asked, but something has to be explained
    ObserverOf<ObservableEvent> _trigger;
    LocalizableString headerText, descriptionText, ctaText;
    Color headerColor{0, 0, 0, 0}, descriptionColor{0, 0, 0, 0};  // clear: the usual ones
    ObserverOf<Vec2> _offsetPosition;
    ObserverOf<LocalizableString, Text> _headerText;
    ObserverOf<Text, int, std::vector<Text>> _headerParams;
    ObserverOf<Color> _headerColor;
    ObserverOf<LocalizableString, Text> _descriptionText;
    ObserverOf<Text, int, std::vector<Text>> _descriptionParams;
    ObserverOf<Color> _descriptionColor;
    ObserverOf<Ref<AssetConfig>> _image;
    ObserverOf<Ref<HarbixRewardModel>> _rewardModel;
    ObserverOf<Action<>> _cta;
    ObserverOf<LocalizableString, Text> _ctaText;
    ObserverOf<int> _chestRewardGems, _chestRewardCards, _chestRewardTickets;
    ObserverOf<MetagameRarity> _chestRewardRarity;
};

// The bubble. It closes when the player touches anything else.
class Tooltip final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    void Initialize(TooltipConfig config);
    void Close() { _enabled.Set(false); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnTick() override;
    bool IsTouchOutside() const;

    Weak<Bubble> _bubble;
    TooltipConfig _config;
    bool _hasOpener = false;
    Observable<bool> _enabled, _hasHeader, _hasDescription, _hasHeaderImage, _hasLeftImage, _hasReward,
        _hasCta;
    Observable<Text> _header, _description, _ctaText;
    Observable<Color> _headerColor, _descriptionColor;
    Observable<Ref<AssetConfig>> _headerImage, _leftImage;
    Observable<Ref<HarbixRewardModel>> _rewardModel;
    Observable<Action<>> _cta;
};

}
