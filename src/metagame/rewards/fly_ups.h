// The swarm that carries a reward to its counter.
#pragma once
#include "engine/label.h"
#include "engine/template.h"
#include "engine/texture.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/reward_service.h"

namespace Lexaro {

struct CompressedImageDto;

// Where fly-ups of one kind go: of several, the one that was enabled last, unless a RewardFlyUpEvent says otherwise.
// It gives a little under each piece that hits it.
class RewardFlyUpTargetVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);
    static RewardFlyUpTargetVM* Primary(RewardFlyUpTarget type);  // or null
    void Hit();

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Enter(bool primary);
    Routine Bounce();

    RewardFlyUpTarget _targetType{};
    bool _isNonHeaderTarget = false;
    float _minRewardTime = 0.3f;  // it stays rewarding after each hit
    Observable<bool> _isRewarding;
    ObservableEvent _onHit;
    RoutineHandle _bounce;
    Connection _focus;
};

// Pieces burst from the source, gather speed towards the target and vanish in it.
class RewardFlyupVM final : public Component {
public:
    struct Plan {
        RewardCommodityConfig Kind;
        Ref<Engine::Texture> Texture{};
        int Quantity = 0;
        Vec3 Source;
        Weak<Node> Into{};  // in place of the kind's counter
        float Delay = 0;
        bool UseExtraTime = false, Stationary = false;
        Action<> OnLanded;  // with each piece
        Action<> OnEnded;  // never within Launch
    };

    static RewardFlyupVM& Launch(Plan plan);  // above everything; whoever launches it destroys its node
    static void Describe(PartFields& f);

private:
    int GetFlyupParticlesAmount() const;
    const Transform* Destination() const;  // or null
    Routine LoadPicture();
    Routine Fly();
    Routine FlyPiece(Vec2 scatter);
    Routine ShowCount();

    Plan _plan;
    Ref<Sprite> _picture;
    Ref<Template> _piece;
    Weak<Label> _count;  // rises from the source
    int _maxPieces = 10;
    float _pieceDelay = 0.04f, _flightTime = 0.75f, _scatter = 150;
    float _extraShowTime = 0;  // after the last piece, for who asks for it
    int _flying = 0;
};

// Sends up from its own place what the fields of a view model say.
class RewardFlyUpBinder final : public Component {
public:
    static void Describe(PartFields& f);

private:
    void OnStarted() override;
    void Changed();
    void Play();

    ObserverOf<Text, std::vector<Text>> _commodity;
    ObserverOf<int, float, std::vector<int>> _quantity;  // one of each, or as many
    ObserverOf<Ref<CompressedImageDto>> _texture;
    ObserverOf<float> _delaySource;
    ObserverOf<bool> _stationary;
    ObserverOf<ObservableEvent> _play;
    ActionObserver _complete;
    bool _autoPlay = false;  // once keys, counts and the picture are there
    bool _useExtraTime = true;

    RewardConfig _config;
    bool _hasImage = false;
    Ref<Texture> _textureAsset;
    Connection _load;
};

}
