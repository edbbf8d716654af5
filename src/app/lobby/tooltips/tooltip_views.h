// The parts of tooltips that screen files use: what the player taps, and the bubble that opens.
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

// Makes an element clickable. A click passes the element's position to _onClickObserver.
class TooltipBinder final : public TouchManager {
public:
    static void Describe(PartFields& f);

private:
    void OnClick();

    ObserverOf<Action<Vec2>> _onClickObserver;
    Connection _clicked = TouchUp.Connect([this](TouchManager&) { OnClick(); });
};

// Opens a tooltip of one type. Screen files set its fields. Where a field exists as a fixed value and as an
// observer, such as headerText and _headerText, the fixed value is used only if the observer isn't set.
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

    // true: the tooltip opens towards the middle of the screen.
    // false: toPosition and offsetPosition say where it opens.
    bool useScreenPosition = true;
    Vec2 topOffset{0, 40};      // used when it opens above the element
    Vec2 bottomOffset{0, -40};  // used when it opens below
    TooltipPosition toPosition{};
    Vec2 offsetPosition;
    float width = TooltipConfig::StandardWidth;

    // Opens the tooltip without a tap, when the game has something to explain.
    ObserverOf<ObservableEvent> _trigger;
    LocalizableString headerText, descriptionText, ctaText;
    // A transparent colour stands for the default one.
    Color headerColor{0, 0, 0, 0}, descriptionColor{0, 0, 0, 0};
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

// The view of a tooltip. It closes when the player taps elsewhere or presses a key.
class Tooltip final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    void Initialize(TooltipConfig config);
    void Close() { _enabled.Set(false); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnTick() override;
    bool IsDismissedByPlayer() const;

    Weak<Bubble> _bubble;
    TooltipConfig _config;
    bool _hasOpener = false;  // stays true when the opener is destroyed
    Observable<bool> _enabled, _hasHeader, _hasDescription, _hasHeaderImage, _hasLeftImage, _hasReward,
        _hasCta;
    Observable<Text> _header, _description, _ctaText;
    Observable<Color> _headerColor, _descriptionColor;
    Observable<Ref<AssetConfig>> _headerImage, _leftImage;
    Observable<Ref<HarbixRewardModel>> _rewardModel;
    Observable<Action<>> _cta;
};

}
