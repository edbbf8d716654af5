// What shows rewards: the counters, a reward by itself, and the swarm that flies from one to the other.
#pragma once
#include "engine/template.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/reward_service.h"

namespace Lexaro {

// Binds itself. With a canvas of its own, it goes to the layer that the model says.
class RewardHeaderVM final : public ViewModel<RewardHeaderModel> {
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnModelUpdate() override;

    Observable<int> _level, _xp, _coins, _gems, _tickets, _lexaroMasters;
    Observable<float> _xpPercent;
    Observable<Text> _xpLabel, _ticketLabel;
    Observable<bool> _isVisible, _isEnabled, _isAlternativeMode, _isRedeemingReward, _canClick;
};

class HarbixRewardVM final : public ViewModel<HarbixRewardModel> {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    void FlyUp();

    Observer _dataSource;
    Observable<Text> _commodity, _name, _namePlural, _quantityLabel;
    Observable<int> _quantity;
    Observable<Ref<AssetConfig>> _icon, _headerIcon;
    Observable<bool> _claimed;
    Connection _flyUpAsked;
};

// Where fly-ups of one kind go: of several, the one that was enabled last, unless a RewardFlyUpEvent says otherwise.
// It gives a little under each piece that hits it.
class RewardFlyUpTargetVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);
    static RewardFlyUpTargetVM* Primary(RewardFlyUpTarget type);  // or null
    void Hit();

private:
    void Fields(ObservableBinder& binder) override { binder.Field("_onHit", _onHit); }
    void OnEnabled() override;
    void OnDisabled() override;
    void Enter(bool primary);
    Routine Bounce();

    RewardFlyUpTarget _targetType{};
    bool _isNonHeaderTarget = false;
    ObservableEvent _onHit;
    RoutineHandle _bounce;
    Connection _focus;
};

// Pieces burst from the source, gather speed towards the target and vanish in it.
class RewardFlyupVM final : public Component {
public:
    struct Plan {
        Ref<AssetConfig> Icon;
        int Quantity = 0;
        RewardFlyUpTarget Target{};
        Vec3 Source;
        float Delay = 0;
        bool Stationary = false;
        Action<> OnLanded;  // with each piece
        Action<> OnEnded;   // never within Launch
    };

    static RewardFlyupVM& Launch(Plan plan);  // above everything; whoever launches it destroys its node
    static void Describe(PartFields& f);

private:
    Routine Fly();
    Routine FlyPiece(Vec2 scatter);

    Plan _plan;
    Ref<Template> _piece;
    int _maxPieces = 10;
    float _pieceDelay = 0.04f, _flightTime = 0.75f, _scatter = 150;
    int _flying = 0;
};

}
