// The avatar of a player: the player's picture or, without one, a tile with the initial of the name.
//
//   {"template": "ui/common/Avatar", "rect": {"width": 96, "height": 96},
//    "PlayerAvatarLoader": {"_user": {"vm": "/:CardVM", "field": "_opponent"}},
//    "set": {"Level": {"active": true}, "Ring": {"Image": {"color": "gold"}}}}
//
// The field for `_user` has the player's id or model. With "Touch": {"active": true}, a tap opens the
// player's profile.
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
        bool useProfileName = false;  // even if the player has another name in the address book
    } options;

    static void Describe(PartFields& f);
    void SetPlayerDisabled(bool disabled) { _isPlayerDisabled.Set(disabled); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    void OnStarted() override;
    void LoadPicture();
    void LoadFrameAndTile();
    void ShowSymbolOrLetter();

    std::vector<Color> _tileColors;  // for the tile with the initial; chosen by the name
    Ref<Sprite> _searchingPicture, _botPicture;

    Observable<Text> _displayName, _letter, _level;
    Observable<Ref<Texture>> _picture;
    Observable<Ref<Sprite>> _symbol;  // for practice opponents, and while an opponent is searched for
    Observable<Ref<Sprite>> _frame, _tile;  // the cosmetics that the player has equipped
    Observable<Color> _tileColor;
    Observable<Vec3> _tileAngle;
    Observable<PlayerSocialState> _socialState;
    Observable<bool> _showsLetter, _isOnline, _isLocalUser, _isPlayerDisabled;

    Text _pictureSource;  // of the current picture, or of the one that is being loaded
    Text _tileKey, _framePath;  // of what the avatar shows, or is loading
    Connection _pictureLoad, _frameLoad, _vanityInitialized;
};

// Tells the PlayerAvatar on the same node which player to show.
class PlayerAvatarLoader final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void BindModel(const Ref<LexaroPlayerModel>& player);
    void ShowProfile();

    ObserverOf<int, ObservableValue> _user;
    ObserverOf<bool> _isPlayerDisabled;  // greys the avatar out
    ObserverOf<bool> _isLeagueEnded;     // a tap doesn't open the profile any more
    bool _invertDisabledPlayerValue = false;
    ActionObserver _onShowProfile;
    bool _disableFrame = false, _disableTile = false, _disablePortrait = false, _disableOnlinePip = false,
         _useProfileName = false;
    Observable<bool> _isRealPlayer;
    Observable<Action<>> _showProfile{{this, &PlayerAvatarLoader::ShowProfile}};
    double _ignoreTapsUntil = 0;  // earlier taps are ignored, because they were meant for the previous screen
};

// Shows facts about a player as texts, on a card beside the avatar.
class PlayerCardModuleVM final : public ViewModel<LexaroPlayerModel> {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelUpdate() override;
    void ShowProfile();

    ObserverOf<ObservableValue> _playerModelToObserve;
    Observable<Text> _displayName, _level, _joinedOn;  // _joinedOn is empty if the date isn't known
    Observable<bool> _isBot, _hasJoinedOn;
    Observable<PlayerSocialState> _socialState;
    Observable<Action<>> _showProfile{{this, &PlayerCardModuleVM::ShowProfile}};
};

}
