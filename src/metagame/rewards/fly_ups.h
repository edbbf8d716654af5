// Fly-ups: the animation in which the pieces of a reward fly to the player's counter.
#pragma once
#include "engine/label.h"
#include "engine/template.h"
#include "engine/texture.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/reward_service.h"

namespace Lexaro {

struct CompressedImageDto;

// The place where fly-ups of one kind arrive. If a kind has several targets, fly-ups go to the one that was
// enabled last, unless a RewardFlyUpEvent chooses another. The target bounces when a piece arrives.
class RewardFlyUpTargetVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);
    static RewardFlyUpTargetVM* FindPrimary(RewardFlyUpTarget type);  // null if there is no target
    void OnPieceLanded();

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void SetPrimary(bool isPrimary);
    Routine Bounce();

    RewardFlyUpTarget _targetType{};
    bool _isNonHeaderTarget = false;
    float _minRewardTime = 0.3f;  // seconds for which _isRewarding stays true after a hit
    Observable<bool> _isRewarding;
    ObservableEvent _onHit;
    RoutineHandle _bounce;
    Connection _focusConnection;
};

// One fly-up. Its pieces burst out of the source, speed up towards the target and disappear there.
class RewardFlyupVM final : public Component {
public:
    struct Plan {
        RewardCommodityConfig Kind;
        Ref<Engine::Texture> Texture{};
        int Quantity = 0;
        Vec3 Source;
        Weak<Node> CustomTarget{};  // where the pieces fly instead of the kind's counter
        float Delay = 0;
        bool UseExtraTime = false, Stationary = false;
        Action<> OnLanded;  // called for each piece that arrives
        Action<> OnEnded;  // called once at the end, unless the fly-up is destroyed before
    };

    // Starts a fly-up in front of everything else. The caller has to destroy its node.
    static RewardFlyupVM& Launch(Plan plan);
    static void Describe(PartFields& f);

private:
    int GetFlyupParticlesAmount() const;
    const Transform* FindDestination() const;  // null if the pieces have no target
    Routine LoadPicture();
    Routine Fly();
    Routine FlyPiece(Vec2 scatter);
    Routine ShowCount();

    Plan _plan;
    Ref<Sprite> _picture;
    Ref<Template> _piece;
    Weak<Label> _count;  // shows the amount and rises from the source
    int _maxPieces = 10;
    float _pieceDelay = 0.04f, _flightTime = 0.75f, _scatter = 150;
    float _extraShowTime = 0;  // seconds after the last piece, if the plan has UseExtraTime
    int _flyingPieces = 0;
};

// Starts a fly-up at its own node. The fields, which screen files bind, say what flies and when.
class RewardFlyUpBinder final : public Component {
public:
    static void Describe(PartFields& f);

private:
    void OnStarted() override;
    void PlayWhenComplete();
    void Play();

    ObserverOf<Text, std::vector<Text>> _commodity;
    ObserverOf<int, float, std::vector<int>> _quantity;  // one number, or one for each commodity
    ObserverOf<Ref<CompressedImageDto>> _texture;
    ObserverOf<float> _delaySource;
    ObserverOf<bool> _stationary;
    ObserverOf<ObservableEvent> _play;
    ActionObserver _complete;
    bool _autoPlay = false;  // plays as soon as keys, counts and the picture are known
    bool _useExtraTime = true;

    RewardConfig _config;
    bool _hasImage = false;
    Ref<Texture> _textureAsset;
    Connection _textureConnection;
};

}
