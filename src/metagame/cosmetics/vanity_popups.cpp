/*
 * Builds the configs for the popups that show a cosmetic's details or celebrate a new one, and
 * holds the contents of these popups. Each VanityPopups function wraps a model in a VanityConfig
 * and names the content to show; the content then takes the model out of the config in
 * ProcessConfig. The place from which a popup was opened is stored in the model itself, where
 * later analytics events read it.
 */
#include "metagame/api/vanity_popups.h"

#include "framework/shell/api/popup_content.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/upgradeable_tile_popup.h"
#include "metagame/api/vanity_service.h"
#include "metagame/cosmetics/vanity_views.h"
#include "modes/api/masters_service.h"

namespace Lexaro {

namespace {

struct VanityConfig : PopupConfig {
    VanityConfig(Text asset, Ref<BaseVanityModel> model)
        : PopupConfig(std::move(asset), "lobby/vanity.ab"), Model(std::move(model)) {}
    // Unique for each cosmetic, because the popup of a card may open above the popup of its tile.
    Text GetId() const override { return Concat(PopupConfig::GetId(), '_', Model->CommodityKey); }

    const Ref<BaseVanityModel> Model;
    // Set only by AcquiredItem; the detail popups leave it empty.
    Answer<bool> OnClosed;
};

// Shows the details of a tile, a card or a frame.
class BaseVanityDetailPopupContent : public PopupContent {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _model);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _model.Set(ConfigAs<VanityConfig>().Model);
        // A copy of the current name, so a later Update of the model doesn't change the title from
        // here.
        titleString = _model.Value()->Name;
    }

    Observable<Ref<BaseVanityModel>> _model;
};

class UpgradeableTileDetailPopupContent final : public UpgradeableTilePopupContent {
    using enum MastersInteraction;

    // Calls the version of PopupContent directly and then hands over the tile together with the
    // key of its current step. The config has to hold an upgradeable tile, which Details ensures
    // by choosing this content only for that type.
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& tile = ConfigAs<VanityConfig>().Model;
        Show(tile.As<UpgradeableTileModel>(), tile->CommodityKey);
        _masters->ReportInteraction(DETAIL_SHOWN);
    }
    void OnEarn() override {
        _masters->ReportInteraction(DETAIL_HOW_TO_EARN);
        _masters->OpenMastersPopup();
    }
    void OnCollectOrEquip(bool collects) override {
        _masters->ReportInteraction(collects ? DETAIL_COLLECT : DETAIL_EQUIP);
    }
    void Cancel() override {
        _masters->ReportInteraction(DETAIL_CLOSED);
        PopupContent::Cancel();
    }

    Service<ILexaroMastersService> _masters;
};

// Celebrates a cosmetic that the player has just got.
class BaseVanityAcquiredPopupContent final : public BaseVanityDetailPopupContent {
public:
    // Celebrate goes through the states after INTRO in this order, and OnDisabled jumps to the
    // last one.
    enum class AnimationState : int32_t {
        INTRO = 0,
        GIGGLE = 1,
        IMPLOSION = 2,
        EXPLOSION = 3,
        TITLES = 4,
        EQUIP_INTRO = 5
    };

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _animationState);
        BaseVanityDetailPopupContent::Fields(binder);
    }
    void OnStarted() override {
        BaseVanityDetailPopupContent::OnStarted();
        Start(Celebrate());
    }
    // Each pause comes before its state. With the first 0.1 seconds added, GIGGLE starts after 0.4
    // seconds, IMPLOSION after 1.1, EXPLOSION after 1.3, TITLES after 1.6 and EQUIP_INTRO after
    // 1.9.
    Routine Celebrate() {
        using enum AnimationState;
        static constexpr struct {
            double pauseSeconds;
            AnimationState next;
        } steps[] = {{0.3, GIGGLE}, {0.7, IMPLOSION}, {0.2, EXPLOSION}, {0.3, TITLES}, {0.3, EQUIP_INTRO}};
        co_await Seconds(0.1);
        VanityPopupOpenedEvent::Raise();
        for (auto& step : steps) {
            co_await Seconds(step.pauseSeconds);
            _animationState.Set(step.next);
        }
    }
    // Another popup has covered this one, which ends the animation. So this popup goes to its last state.
    void OnDisabled() override { _animationState.Set(AnimationState::EQUIP_INTRO); }
    void OnClose() override {
        BaseVanityDetailPopupContent::OnClose();
        ConfigAs<VanityConfig>().OnClosed(true);
    }
    // Answers false if the popup goes away without being closed, so the caller isn't left waiting.
    // The config is checked because the content may be destroyed before it has one.
    void OnDestroyed() override {
        BaseVanityDetailPopupContent::OnDestroyed();
        if (popupConfig) ConfigAs<VanityConfig>().OnClosed(false);  // has no effect after OnClose
    }

    Observable<AnimationState> _animationState;
};

}

// A null model gives a null config, which lets RewardDetails pass on the result of its search
// unchecked.
Ref<PopupConfig> VanityPopups::Details(const Ref<BaseVanityModel>& model) {
    if (!model) return nullptr;
    // Read later as the context of the event that reports equipping or unequipping.
    model->VanityContextPlace = "Inventory";
    const bool isUpgradeable = model.Is<UpgradeableTileModel>();
    if (isUpgradeable) {
        Service<ILexaroMastersService>()->ReportInteraction(MastersInteraction::INVENTORY_CARD);
    }
    auto config = Make<VanityConfig>(
        isUpgradeable ? "UpgradeableTileDetailPopupContent" : "BaseVanityDetailPopupContent", model);
    // A tile with the name "Ruby" is reported as "tile_detail_Ruby".
    if (model->Type == MetagameObjectType::Tile) {
        config->PopupContentAnalyticsModel = Make<PopupContentAnalyticsModel>(
            "tile_details", "tile_detail_" + model->Name, UIScreenType::Popup, "", "", "");
    }
    return config;
}

// The key may belong to a tile, a card, a collection or a frame. An unknown key gives null.
Ref<PopupConfig> VanityPopups::RewardDetails(const Text& commodityKey) {
    return Details(Service<IVanityService>()->GetBaseVanityModelByKey(commodityKey));
}

// The model must not be null here, unlike in Details, because it is written to straight away.
// `closed` gets true when the popup closes and false when it is destroyed without closing.
Ref<PopupConfig> VanityPopups::AcquiredItem(
    Ref<BaseVanityModel> model, Text contextPlace, Answer<bool> closed) {
    model->VanityContextPlace = std::move(contextPlace);
    auto config = Make<VanityConfig>("BaseVanityAcquiredPopupContent", std::move(model));
    config->OnClosed = std::move(closed);
    return config;
}

// Details and AcquiredItem refer to these classes by name in strings, so a renamed content has to
// be changed there as well.
void RegisterVanityPopups() {
    REGISTER_PARTS(
        BaseVanityAcquiredPopupContent, BaseVanityDetailPopupContent, UpgradeableTileDetailPopupContent);
}

}
