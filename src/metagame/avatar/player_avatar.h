// A player's face wherever he is shown: his picture, or until there is one a tile with his initial.
//
//   {"template": "ui/common/Avatar", "rect": {"width": 96, "height": 96},
//    "PlayerAvatarLoader": {"_user": {"vm": "/:CardVM", "field": "_opponent"}},      // an id, or a player's model
//    "set": {"Level": {"active": true}, "Ring": {"Image": {"color": "gold"}}}}
//
// With "Touch": {"active": true}, a tap opens his profile.
#pragma once
#include "engine/sprite.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "metagame/api/player_model.h"

namespace Lexaro {

class PlayerAvatar final : public ViewModel<LexaroPlayerModel> {
public:
    struct Options {
        bool disableFrame = false, disableTile = false, disablePortrait = false, disableOnlinePip = false;
        bool useProfileName = false;  // also for somebody from the address book
    } options;

    static void Describe(PartFields& f);
    void SetPlayerDisabled(bool disabled) { _isPlayerDisabled.Set(disabled); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    void OnStarted() override;
    void LoadPicture();
    void LoadAdornments();
    void ShowFace();

    std::vector<Color> _tileColors;  // behind the initial; a name always gets the same
    Ref<Sprite> _searchingPicture, _botPicture;

    Observable<Text> _displayName, _letter, _level;
    Observable<Ref<Texture>> _picture;
    Observable<Ref<Sprite>> _symbol;  // for who has neither picture nor name of his own
    Observable<Ref<Sprite>> _frame, _tile;  // that he wears
    Observable<Color> _tileColor;
    Observable<Vec3> _tileAngle;
    Observable<PlayerSocialState> _socialState;
    Observable<bool> _showsLetter, _isOnline, _isLocalUser, _isPlayerDisabled;

    Text _pictureSource;  // of what is shown or on its way
    Text _framePath;
    Connection _load, _frameLoad, _vanityReady;
};

// Tells the avatar on its node whom to show.
class PlayerAvatarLoader final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void BindModel(const Ref<LexaroPlayerModel>& player);
    void ShowProfile();

    ObserverOf<int, ObservableValue> _user;
    ObserverOf<bool> _isPlayerDisabled;  // greys him out
    ObserverOf<bool> _isLeagueEnded;  // then a tap opens nothing
    bool _invertDisabledPlayerValue = false;
    ActionObserver _onShowProfile;
    bool _disableFrame = false, _disableTile = false, _disablePortrait = false, _disableOnlinePip = false,
         _useProfileName = false;
    Observable<bool> _isRealPlayer;
    Observable<Action<>> _showProfile{{this, &PlayerAvatarLoader::ShowProfile}};
    double _lockUntil = 0;  // a tap that was meant for the screen before opens nothing
};

// Who somebody is, in words: for a card beside his face.
class PlayerCardModuleVM final : public ViewModel<LexaroPlayerModel> {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;
    void ShowProfile();

    ObserverOf<ObservableValue> _playerModelToObserve;
    Observable<Text> _displayName, _level, _joinedOn;  // the date may be unknown
    Observable<bool> _isBot, _hasJoinedOn;
    Observable<PlayerSocialState> _socialState;
    Observable<Action<>> _showProfile{{this, &PlayerCardModuleVM::ShowProfile}};
};

}
