#include "metagame/api/vanity_popups.h"

#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/vanity_service.h"
#include "metagame/cosmetics/vanity_views.h"
#include "modes/api/events_lobby_service.h"

namespace Lexaro {

namespace {

struct VanityConfig : PopupConfig {
    VanityConfig(Text asset, Ref<BaseVanityModel> model) : PopupConfig(std::move(asset), "lobby/vanity.ab"), Model(std::move(model)) {}
    Text GetId() const override { return Concat(PopupConfig::GetId(), '_', Model->CommodityKey); }  // a card's may stand over its tile's

    const Ref<BaseVanityModel> Model;
    Action<> Closed;
};

// A tile, a card or a frame.
class BaseVanityDetailPopupContent : public PopupContent {
protected:
    void Fields(ObservableBinder& binder) override {
        binder.Field("_model", _model);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _model.Set(ConfigAs<VanityConfig>().Model);
        titleString = _model.Value()->Name;
    }

    Observable<Ref<BaseVanityModel>> _model;
};

// The steps of a tile that grows, one of them in detail.
class UpgradeableTileDetailPopupContent final : public BaseVanityDetailPopupContent {
    void Fields(ObservableBinder& binder) override {
        binder.Field("_tileCards", _tileCards);
        binder.Field("_canEarn", _canEarn);
        binder.Field("_openEventPopup", _openEventPopup);
        BaseVanityDetailPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        BaseVanityDetailPopupContent::ProcessConfig();
        _tile = _model.Value().As<UpgradeableTileModel>();
        titleString = LocalizableString{"COMMODITY_NAME:" + _tile->Collection->Dto->Key, _tile->Collection->Dto->Name}.Localize();
        for (auto& step : _tile->Upgrades) {
            auto card = Make<VanityTileModel>(*step);
            card->Selected = {this, &UpgradeableTileDetailPopupContent::OnSelect};
            card->VanityContextPlace = _tile->VanityContextPlace;
            _tileCards.Add(card);
            if (card->CommodityKey == _tile->CommodityKey) OnSelect(card);
        }
        _connections += _tile->OnChange([this] { Refresh(); });
        _connections += DomainEvents::RegisterDomainEventHandler<LexaroMastersEvent>([this](auto&) { Refresh(); });
        Refresh();
    }
    void OnSelect(Ref<BaseVanityModel> chosen) {
        for (auto card : _tileCards) {
            card->IsSelected = card == chosen;
            card->RaiseChange();
        }
        _model.Set(chosen);
        _canEarn.Set(_tile->IsEventActive() && chosen->State < MetagameObjectStatus::PENDING_COMPLETION);
    }
    void Refresh() {
        for (int i = 0; i < _tileCards.Count(); ++i) {
            _tileCards[i]->Update(*_tile->Upgrades[size_t(i)], false);
            _tileCards[i]->IsExpired = !_tile->IsEventActive();
        }
        OnSelect(_model);
    }

    Ref<UpgradeableTileModel> _tile;
    ObservableList<Ref<BaseVanityModel>> _tileCards{true};
    Observable<bool> _canEarn;
    Observable<Action<>> _openEventPopup{[] { Service<ILexaroMastersService>()->OpenMastersPopup(); }};
    Connections _connections;
};

class BaseVanityAcquiredPopupContent final : public BaseVanityDetailPopupContent {
public:
    enum class AnimationState : int32_t { INTRO = 0, GIGGLE = 1, IMPLOSION = 2, EXPLOSION = 3, TITLES = 4, EQUIP_INTRO = 5 };

private:
    void Fields(ObservableBinder& binder) override {
        binder.Field("_animationState", _animationState);
        BaseVanityDetailPopupContent::Fields(binder);
    }
    void OnStarted() override {
        BaseVanityDetailPopupContent::OnStarted();
        Start(Celebrate());
    }
    Routine Celebrate() {
        co_await Seconds(0.1);
        VanityPopupOpenedEvent::Raise();
        for (double seconds : {0.3, 0.7, 0.2, 0.3, 0.3}) {
            co_await Seconds(seconds);
            _animationState.Set(AnimationState(int(_animationState.Value()) + 1));
        }
    }
    void OnDisabled() override { _animationState.Set(AnimationState::EQUIP_INTRO); }  // another popup has covered it
    void OnDestroyed() override {
        BaseVanityDetailPopupContent::OnDestroyed();
        if (popupConfig && ConfigAs<VanityConfig>().Closed) ConfigAs<VanityConfig>().Closed();
    }

    Observable<AnimationState> _animationState;
};

}

Ref<PopupConfig> VanityPopups::Details(const Ref<BaseVanityModel>& model) {
    if (!model) return nullptr;
    model->VanityContextPlace = "Inventory";
    auto config = Make<VanityConfig>(model.Is<UpgradeableTileModel>() ? "UpgradeableTileDetailPopupContent" : "BaseVanityDetailPopupContent", model);
    if (model->Type == MetagameObjectType::Tile) {
        config->PopupContentAnalyticsModel = Make<PopupContentAnalyticsModel>("tile_details", "tile_detail_" + model->Name, UIScreenType::Popup, "", "", "");
    }
    return config;
}

Ref<PopupConfig> VanityPopups::RewardDetails(const Text& commodityKey) { return Details(Service<IVanityService>()->GetBaseVanityModelByKey(commodityKey)); }

Ref<PopupConfig> VanityPopups::Acquired(Ref<BaseVanityModel> model, Text contextPlace, Action<> closed) {
    model->VanityContextPlace = std::move(contextPlace);
    auto config = Make<VanityConfig>("BaseVanityAcquiredPopupContent", std::move(model));
    config->Closed = std::move(closed);
    return config;
}

void RegisterVanityPopups() {
    Parts::Register<BaseVanityAcquiredPopupContent>("BaseVanityAcquiredPopupContent");
    Parts::Register<BaseVanityDetailPopupContent>("BaseVanityDetailPopupContent");
    Parts::Register<UpgradeableTileDetailPopupContent>("UpgradeableTileDetailPopupContent");
}

}
