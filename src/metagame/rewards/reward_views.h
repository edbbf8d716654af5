// View models for rewards and prices, which the templates ui/common/Reward and ui/common/Cost show. They are
// either elements of a list, or get their model from the field "_dataSource".
#pragma once
#include "base/culture.h"
#include "engine/parts.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/enums/metagame.h"

namespace Lexaro {

enum class RewardAssetToDraw : int32_t { NONE, IMAGE, PREFAB, CHEST_IMAGE };
ENUM_NAMES(RewardAssetToDraw, NONE, IMAGE, PREFAB, CHEST_IMAGE)
enum class TooltipChestType : int32_t { NONE, LEAGUE, ARENA };
ENUM_NAMES(TooltipChestType, NONE, LEAGUE, ARENA)

template <class M>
class CommodityVM : public ViewModel<M> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, CommodityVM, _dataSource); }

protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _commodity, _category, _name, _namePlural, _quantity, _quantityLabel, _headerIcon);
        ViewModel<M>::Fields(binder);
    }
    void OnStarted() override {
        _dataSource.BindModel([this](const Ref<Object>& model) { this->Bind(model); });
    }
    void OnModelUpdate() override {
        ViewModel<M>::OnModelUpdate();
        auto& model = *this->Model();
        _commodity.Set(model.CommodityKey);
        _category.Set(model.CategoryKey);
        _name.Set(model.Name);
        _namePlural.Set(model.PluralName);
        _quantity.Set(model.Quantity);
        _quantityLabel.Set(Format("{0:N0}", model.Quantity));
        _headerIcon.Set(model.GetBestHeaderIcon(model.Quantity));
    }

private:
    ObserverOf<ObservableValue> _dataSource;
    Observable<Text> _commodity, _category, _name, _namePlural, _quantityLabel;
    Observable<int> _quantity;
    Observable<Ref<AssetConfig>> _headerIcon;
};

// The reward flies up by itself, unless something in the screen file listens to "_flyUp". The listener must
// call "_flyUpComplete" at the end.
class HarbixRewardVM : public CommodityVM<HarbixRewardModel> {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    virtual void OnInfoButtonPressed();

private:
    void ShowChestContents();
    void FlyUp();

    bool _useBlueSkin = false;  // of the popup with a chest's possible contents
    Observable<HarbixCategoryEnum> _rewardType;
    Observable<RewardAssetToDraw> _rewardAssetToDraw;
    Observable<SpecialRewardType> _specialRewardType;
    Observable<Ref<AssetConfig>> _icon, _prefab, _asset;
    Observable<Ref<CompressedImageDto>> _compressedImageDto;
    Observable<Ref<HarbixRewardModel>> _model;
    Observable<bool> _isAlone, _claimed, _isRoundExtension, _canShowInfo;
    // "Gem" or "Gems", depending on the amount. For card packs, also the level at which they can be opened.
    Observable<Text> _amountName;
    Observable<Action<>> _showInfoAction{{this, &HarbixRewardVM::OnInfoButtonPressed}};

    // The contents of a chest.
    Observable<TooltipChestType> _rewardChestType;
    Observable<int> _rewardGems, _rewardCards, _rewardTickets;
    Observable<bool> _showLexaroMasterCurrency;
    Observable<Text> _lexaroMasterCurrencyKey;
    Observable<Ref<AssetConfig>> _medal;  // the masters' currency, if the chest contains some

    ObservableEvent _flyUp;
    Observable<Action<>> _flyUpComplete;
    Connection _flyUpConnection;
};

// A reward whose name has a colour. A chest's name has the colour of the chest's rarity.
class HarbixRewardRarityVM final : public HarbixRewardVM {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Color _commonColor, _rareColor, _epicColor, _ticketColor, _gemsColor, _xpColor, _defaultColor{0, 0, 0, 1};
    Observable<MetagameRarity> _rarity;
    Observable<std::vector<Text>> _rarityTextParams;  // the colour as RRGGBB, and the rarity's name
    Observable<Color> _nameLabelColor;
};

class HarbixCostVM final : public CommodityVM<HarbixCostModel> {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void Click() {
        _onClickEvent.Raise();
        _clickHandler.InvokeAction();
    }

    ActionObserver _clickHandler;
    Observable<Ref<AssetConfig>> _icon, _hero, _tmpSpriteAsset;
    Observable<Action<>> _onclick{{this, &HarbixCostVM::Click}};
    ObservableEvent _onClickEvent;
};

}
