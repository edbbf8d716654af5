// "Vanity" items, or cosmetics, are the tiles and frames with which players make a style of their own. This
// is the view model of one item: on a card, in its details, or when the player has just got it.
#pragma once
#include "engine/math.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "metagame/api/source_information.h"
#include "metagame/api/vanity_models.h"

namespace Lexaro {

struct HarbixCostModel;
struct LexaroPlayerModel;

class BaseVanityVM : public ViewModel<BaseVanityModel> {
public:
    // What the item's button does, or what is shown instead of the button.
    enum class Offer : int32_t {
        NONE = 0,
        COLLECT = 1,
        EQUIP = 2,
        UNEQUIP = 3,
        PURCHASE = 4,
        IN_USE = 5,
        LOCKED = 6,
        EXPIRED = 7,
        CONNECT = 8  // the player gets the tile for connecting their contacts
    };

    static void Describe(PartFields& f) { PART_FIELDS(f, BaseVanityVM, closeSource); }

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;

    Observable<bool> _isTimeLimited;

private:
    Offer CurrentOffer() const;
    Text ParentProgress() const;
    void Collect();
    void Equip();
    void Unequip();
    void Purchase();
    void TimeOut();

    ActionObserver closeSource;  // called when the player has equipped the item

    Observable<Ref<BaseVanityModel>> _model;
    Observable<Text> _name, _class, _description, _earnedDate, _parts;
    Observable<Text> _parentProgress;  // for a card: its tile, and how many of the cards the player has
    Observable<Ref<Sprite>> _icon, _baseBackground;
    Observable<Ref<Template>> _lobbyFX;
    Observable<MetagameRarity> _rarity;
    Observable<MetagameObjectType> _metagameObjectType;
    Observable<Offer> _offer;
    Observable<int> _levelLockRequirement;
    Observable<float> _progress;
    Observable<bool> _isEquipped, _isComplete, _hasEarnedDate, _showMeter, _hasChildren, _hasParent;
    Observable<DateTime> _expirationDate;
    Observable<Ref<HarbixCostModel>> _price;
    Observable<Ref<LexaroPlayerModel>> _player;  // set for frames, which show the player's picture
    ObservableList<Ref<BaseVanityModel>> _children{true};
    Observable<Action<>> OnCollect{{this, &BaseVanityVM::Collect}};
    Observable<Action<>> OnEquip{{this, &BaseVanityVM::Equip}};
    Observable<Action<>> OnUnequip{{this, &BaseVanityVM::Unequip}};
    Observable<Action<>> OnPurchase{{this, &BaseVanityVM::Purchase}};
    Observable<Action<>> _onTimeOut{{this, &BaseVanityVM::TimeOut}};
};

void RegisterVanityPopups();
void RegisterVanityInventories();
void RegisterVanityLobby();

}
