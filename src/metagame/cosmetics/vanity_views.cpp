/*
 * Turns a vanity item model into the observable values that its screens show, and turns clicks on
 * those screens into calls on the model or on services. Binding sets the model and the player and
 * loads assets; each model update then recomputes the other values, asking services for a matching
 * quest or a parent tile. The list card builds on the base view model and calls its update first,
 * because it then overrides one of the results. The preview and source views have no such link:
 * each works from its own bound model. Registration at the end makes the view models known by
 * name.
 */
#include "metagame/cosmetics/vanity_views.h"

#include "framework/mvvm/time_texts.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/tiles/tile_config.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/quest_service.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "metagame/cosmetics/charms/charm_views.h"
#include "metagame/cosmetics/common.h"
#include "metagame/cosmetics/register.h"
#include "metagame/cosmetics/where_to_find.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

// ---- Common to all views of an item ----

void BaseVanityVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _model, _name, _class, _description, _icon, _baseBackground, _lobbyFX, _rarity,
        _metagameObjectType, _player);

    SCREEN_FIELDS(binder, _offer, _isEquipped, _isComplete, _levelLockRequirement, _price, _earnedDate,
        _hasEarnedDate, _isTimeLimited, _expirationDate, _showMeter, _progress, _parts, _children,
        _hasChildren, _hasParent, _parentProgress);

    SCREEN_FIELDS(binder, OnCollect, OnEquip, OnUnequip, OnPurchase, _onTimeOut);
    ViewModel::Fields(binder);
}

// Load is paired with the Unload in OnModelUnBind. The values that depend on the item's state are
// left to OnModelUpdate.
void BaseVanityVM::OnModelBind() {
    ViewModel::OnModelBind();
    _model.Set(Model());
    _player.Set(Model().Is<FrameModel>() ? Service<ILexaroProfileService>()->Self() : nullptr);
    Model()->Load(AssetContextName());
}

// Undoes OnModelBind: gives back what Load took, then drops the model and the children so that
// this view holds no references to them.
void BaseVanityVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    Model()->Unload();
    _model.Set(nullptr);
    _children.Clear(false);
}

// Finds the quest that rewards this tile by comparing commodity keys; the first match wins. Gives
// null for anything but a tile, for a tile the player already has, and where no quest service
// exists, so callers must check the result.
static Ref<QuestModel> FindQuestFor(const BaseVanityModel& tile) {
    const auto quests = CommonServiceFactory::GetServiceIfExists<IQuestService>();
    if (!quests || tile.Type != MetagameObjectType::Tile || tile.IsComplete()) return nullptr;
    for (auto& quest : quests->GetQuests()) {
        if (quest->HarbixRewardModel && quest->HarbixRewardModel->CommodityKey == tile.CommodityKey) {
            return quest;
        }
    }
    return nullptr;
}

// Recomputes the values from the model. The order matters: the quest block has to come after the
// description and the meter are set, since it replaces them.
void BaseVanityVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    const BaseVanityModel& item = *Model();
    _name.Set(item.Name);
    _class.Set(item.Class);
    _description.Set(item.Description);
    _rarity.Set(item.Rarity);
    _metagameObjectType.Set(item.Type);
    _icon.Set(item.Icon);
    _baseBackground.Set(item.Config ? item.Config->BaseBackground : nullptr);
    // Set only on a change, so an update that keeps the same effect leaves the observable alone.
    if (auto effect = item.Config ? item.Config->LobbyFX : nullptr; effect != _lobbyFX.Value()) {
        _lobbyFX.Set(effect);
    }

    _offer.Set(CurrentOffer());
    _isEquipped.Set(item.IsEquipped);
    _isComplete.Set(item.IsComplete());
    _levelLockRequirement.Set(item.LevelLockRequirement);
    // The price shown is the first debit of the purchase. Without a purchase model it isn't
    // touched, and CurrentOffer doesn't return PURCHASE then.
    if (item.PurchaseModel) {
        _price.Set(Make<HarbixCostModel>(
            item.PurchaseModel->FirstDebit().CommodityKey, item.PurchaseModel->FirstDebitQuantity()));
    }
    _hasEarnedDate.Set(item.IsComplete() && IsRealDate(item.EarnedDate));
    if (_hasEarnedDate) _earnedDate.Set(FormatShortDate(item.EarnedDate.ToLocalTime()));
    // An item that the player already has, or that has expired, gets no countdown even if the
    // model marks it as time limited.
    const bool isTimeLimited = item.IsTimeLimited && !item.IsExpired && !item.IsComplete();
    // Set before the timer appears. Otherwise the timer would start with an old date and end at once.
    if (isTimeLimited) _expirationDate.Set(item.ExpirationDate);
    _isTimeLimited.Set(isTimeLimited);

    _showMeter.Set(item.State == MetagameObjectStatus::UNLOCKED && item.PartsTotalNeeded > 0);
    // The lower bound of 1 avoids a division by zero when no parts are needed. With 3 of 10 parts
    // the result is 0.3; with 0 of 0 it is 0 / 1 = 0.
    _progress.Set(float(item.PartsCollected) / float(std::max(item.PartsTotalNeeded, 1)));
    _parts.Set(Concat(item.PartsCollected, "/", item.PartsTotalNeeded));
    // A tile that is a quest's reward shows the progress of the quest instead of its parts, and
    // the meter appears whatever the tile's state is.
    if (const auto quest = FindQuestFor(item)) {
        _description.Set(quest->DisplayDescription);
        _showMeter.Set(true);
        _progress.Set(quest->ProgressModel->Percentage());
        _parts.Set(quest->ProgressLabel());
    }
    // An empty text stands for "no parent", and _hasParent is derived from it, so the two can't
    // disagree.
    _parentProgress.Set(ParentProgress());
    _hasParent.Set(!_parentProgress.Value().Empty());
    // If the player has got the tile without collecting all of its cards, the cards aren't shown.
    const bool wasGiven = item.IsComplete() && item.NeededCardsLeft() > 0;
    _children.Update(wasGiven ? std::vector<Ref<BaseVanityModel>>() : item.Children, false);
    // Counted after the update above, so a tile whose cards are held back also reports that it has
    // no children.
    _hasChildren.Set(_children.Count() > 0);
}

// For a card, finds its tile through ParentId and counts the complete cards among all those of the
// tile. If 2 of 5 are complete, the result is the tile's name followed by "2/5". Any other item,
// or a card whose tile isn't found, gives an empty text.
Text BaseVanityVM::ParentProgress() const {
    Service<IVanityService> vanity;
    const bool isCard = Model()->Type == MetagameObjectType::Card;
    const auto tile = isCard ? vanity->GetBaseVanityModelByRefId(Model()->ParentId) : nullptr;
    if (!tile) return "";
    const auto cards = vanity->GetBaseVanityModelsByParentId(tile->RefId, tile->CategoryKey);
    const auto owned = std::ranges::count_if(cards, [](auto& card) { return card->IsComplete(); });
    return Concat(tile->Name, " ", owned, "/", cards.size());
}

// The checks run from top to bottom and the first match wins, so their order is part of the rule.
// An item that is both equipped and complete must not get EQUIP, and one that is both ready and
// expired still gets COLLECT.
BaseVanityVM::Offer BaseVanityVM::CurrentOffer() const {
    const BaseVanityModel& item = *Model();
    if (item.Type == MetagameObjectType::Card) return Offer::NONE;
    // Only an avatar frame can be taken off. Other equipped items just show that they are in use.
    if (item.IsEquipped) return item.Type == MetagameObjectType::AvatarFrame ? Offer::UNEQUIP : Offer::IN_USE;
    if (item.IsComplete()) return Offer::EQUIP;
    if (item.IsReadyToComplete()) return Offer::COLLECT;
    if (item.IsExpired) return Offer::EXPIRED;
    if (item.State == MetagameObjectStatus::LOCKED && item.LevelLockRequirement > 0) return Offer::LOCKED;
    if (item.State == MetagameObjectStatus::LOCKED && item.LockReason == MetagameLockReason::SOCIAL) {
        // If there is a source, it has a button of its own.
        const auto tile = Model().As<VanityTileModel>();
        // FindSources leaves out promotions that have ended, so a tile whose only source was such
        // a promotion gets CONNECT again. An item that isn't a tile gets NONE.
        return tile && FindSources(tile->SourceFeatureIds).empty() ? Offer::CONNECT : Offer::NONE;
    }
    // Purchase() needs the purchase model, so a purchasable item without one gets no button.
    return item.State == MetagameObjectStatus::PURCHASABLE && item.PurchaseModel ? Offer::PURCHASE
                                                                                 : Offer::NONE;
}

void BaseVanityVM::Unequip() {
    Service<IVanityService>()->Unequip(*Model());
}
void BaseVanityVM::TimeOut() {
    Model()->TimeOut();
}

// The callback is told before the model acts. Its argument tells the two cases apart: true for
// collecting, false for equipping.
void BaseVanityVM::Collect() {
    if (Model()->OnCollectedOrEquipped) Model()->OnCollectedOrEquipped(true);
    Model().As<VanityTileModel>()->Collect();
}

// The source is closed last, after the model has been told to equip.
void BaseVanityVM::Equip() {
    if (Model()->OnCollectedOrEquipped) Model()->OnCollectedOrEquipped(false);
    Model()->Equip();
    closeSource.InvokeAction();
}

// The callback only logs. Nothing in the view changes here; the button gets its new state when the
// model next updates.
void BaseVanityVM::Purchase() {
    auto purchase = Make<LexaroPurchaseModel>(Model()->PurchaseModel);
    purchase->AddCallback([](const Ref<PurchaseTransaction>& transaction) {
        if (transaction->IsSuccesfulPurchase()) Log::Info("Successfully purchased");
    });
    Service<ILexaroPurchaseService>()->Buy(purchase);
}

namespace {

// ---- An item in a list ----

class VanityCardVM final : public BaseVanityVM {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isNew, _isSelected, OnClick);
        BaseVanityVM::Fields(binder);
    }
    void OnModelUpdate() override {
        // Must run first: it sets _isTimeLimited, which the end of this method may switch off.
        BaseVanityVM::OnModelUpdate();
        _isNew.Set(Model()->IsNew && !Model()->IsComplete());
        _isSelected.Set(Model()->IsSelected);
        constexpr double MaxCountdownDays = 7;
        const TimeSpan timeLeft = Model()->ExpirationDate - Clock::Instance()->ServerTime();
        // Hides the countdown while the end is far off: with 10 days left it is hidden, with
        // exactly 7 it stays. This can only switch the timer off, so an item without a time limit
        // isn't affected. It is checked on model updates, not as time passes.
        if (timeLeft > TimeSpan::FromDays(MaxCountdownDays)) _isTimeLimited.Set(false);
    }
    void Click() {
        // A handler on the model takes the click over completely; the details popup opens only if
        // there is none.
        if (Model()->Selected) return Model()->Selected(Model());
        Service<ICollectionsService>()->OpenCollectionsVanityDetailsPopup(Model());
    }

    Observable<bool> _isNew, _isSelected;
    Observable<Action<>> OnClick{{this, &VanityCardVM::Click}};
};

// ---- An item's details ----

// Shows a tile as it looks on the rack.
class BoardTilePreviewVM final : public ViewModel<BaseVanityModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _boardTileConfig, _inkColor, _show3DModel);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        if (auto tile = Model().As<VanityTileModel>()) {
            // The tile's style may not be loaded yet, so ShowTileStyle is passed as the callback.
            // Other items have no style to wait for and go straight to hiding the 3D model.
            tile->LoadBoardTile(AssetContextName(), {this, &BoardTilePreviewVM::ShowTileStyle});
        } else {
            ShowTileStyle();
        }
    }
    void ShowTileStyle() {
        const auto tile = Model().As<VanityTileModel>();
        const auto style = tile ? tile->BoardTileConfig : nullptr;
        // Set before the early return, so that a missing style hides the model. The previous style
        // and ink color stay in place behind it.
        _show3DModel.Set(style != nullptr);
        if (!style || style == _boardTileConfig.Value()) return;
        LexaroTileConfig tileConfig;
        tileConfig.SelfTile = style;
        // The color is set before the style, so whoever reacts to the new style already finds the
        // matching ink.
        _inkColor.Set(tileConfig.ColorsOf(TileVisualState::DEFAULT_RACK).LabelColor);
        _boardTileConfig.Set(style);
    }

    Observable<Ref<BoardTileConfig>> _boardTileConfig;
    Observable<Color> _inkColor;
    Observable<bool> _show3DModel;
};

// Shows where the player can get a missing tile.
class WhereToFindVM final : public ViewModel<BaseVanityModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _sources);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const auto tile = Model().As<VanityTileModel>();
        // A tile that can be collected or has expired isn't missing. Then an empty list of ids is
        // passed, which clears sources left from an earlier update.
        const bool isMissing = tile && !tile->IsComplete() && !tile->IsReadyToComplete() && !tile->IsExpired;
        _sources.Update(Service<IVanityService>()->GetWhereToFindModelsByIds(
                            isMissing ? tile->SourceFeatureIds : std::vector<int>()),
            true);
    }

    ObservableList<Ref<DynamicSourceInformationModel>> _sources;
};

class DynamicSourceInfoVM final : public ViewModel<DynamicSourceInformationModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _sourceType, _titleCopy, _descriptionCopy, _ctaButtonLabel, _ctaButtonAction,
            _hasButton, _hasTimer, _isFutureEvent, _endDate, _logo, _background, _hasLogo);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        if (const auto promo = Model()->EventPromo) {
            // The load may finish after this view is gone or shows another source. The weak
            // reference covers the first case, the comparison the second: if the view moved from
            // promotion A to B, the late images of A are dropped. Whether the load succeeded isn't
            // checked; a null logo just gives _hasLogo = false.
            promo->Load([self = Weak(this), promo](bool) {
                if (!self || !self->Model() || self->Model()->EventPromo != promo) return;
                self->_logo.Set(promo->LogoSprite);
                self->_background.Set(promo->Background);
                self->_hasLogo.Set(promo->LogoSprite != nullptr);
            });
        }
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const auto& source = *Model();
        _sourceType.Set(source.SourceType);
        _titleCopy.Set(source.TitleCopy);
        _descriptionCopy.Set(source.DescriptionCopy);
        _ctaButtonLabel.Set(source.CTAButtonLabel);
        // The button goes away when the source has ended, and also when there is no label to put
        // on it.
        _hasButton.Set(!source.IsEnded() && !source.CTAButtonLabel.Empty());
        _hasTimer.Set(source.EndDate.has_value());
        _isFutureEvent.Set(source.EventPromo && source.EventPromo->IsFutureEvent);
        _endDate.Set(source.EndDate);
    }

    Observable<SourceType> _sourceType;
    Observable<Text> _titleCopy, _descriptionCopy, _ctaButtonLabel;
    Observable<bool> _hasButton, _hasTimer, _isFutureEvent, _hasLogo;
    Observable<Ref<AssetConfig>> _logo, _background;  // set if the source is a promotion
    Observable<std::optional<DateTime>> _endDate;
    // The click may close this view, so Ref keeps the model alive.
    Observable<Action<>> _ctaButtonAction{[this] { Ref(Model())->CTAButtonClick(); }};
};

}

// The view models in the anonymous namespace can be named only in this file, so they have to be
// registered here.
void RegisterCosmetics() {
    Assets::RegisterData<TileConfig>("TileConfig");
    REGISTER_PARTS(BaseVanityVM, BoardTilePreviewVM, DynamicSourceInfoVM, VanityCardVM, WhereToFindVM);
    RegisterVanityPopups();
    RegisterVanityInventories();
    RegisterVanityLobby();
    RegisterCharmViews();
}

}
