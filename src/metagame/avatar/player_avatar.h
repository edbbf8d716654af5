// A player's face wherever he is shown: his picture, or until there is one a tile with his initial.
//
//   {"template": "ui/common/Avatar", "rect": {"width": 96, "height": 96},
//    "PlayerAvatarLoader": {"_user": {"vm": "/:CardVM", "field": "_opponent"}},      // an id, or a player's model
//    "set": {"Level": {"active": true}, "Ring": {"Image": {"color": "gold"}}}}
#pragma once
#include "engine/sprite.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "metagame/api/player_model.h"

namespace Lexaro {

class PlayerAvatar final : public ViewModel<LexaroPlayerModel> {
public:
    struct Options {
        bool disablePortrait = false, disableOnlinePip = false;
        bool useProfileName = false;  // also for somebody from the address book
    } options;

    static void Describe(PartFields& f);
    void SetPlayerDisabled(bool disabled) { _isPlayerDisabled.Set(disabled); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnModelUnBind() override;
    void LoadPicture();
    void ShowFace();

    std::vector<Color> _tileColors;  // behind the initial; a name always gets the same
    Ref<Sprite> _searchingPicture, _botPicture;

    Observable<Text> _displayName, _letter, _level;
    Observable<Ref<Texture>> _picture;
    Observable<Ref<Sprite>> _symbol;  // for who has neither picture nor name of his own
    Observable<Color> _tileColor;
    Observable<Vec3> _tileAngle;
    Observable<PlayerSocialState> _socialState;
    Observable<bool> _showsLetter, _isOnline, _isLocalUser, _isPlayerDisabled;

    Text _pictureSource;  // of what is shown or on its way
    Connection _load;
};

// Tells the avatar on its node whom to show.
class PlayerAvatarLoader final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override { binder.Field("_isRealPlayer", _isRealPlayer); }
    void OnStarted() override;
    void BindModel(const Ref<LexaroPlayerModel>& player);

    Observer _user;
    Observer _isPlayerDisabled;  // greys him out
    bool _invertDisabledPlayerValue = false;
    bool _disablePortrait = false, _disableOnlinePip = false, _useProfileName = false;
    Observable<bool> _isRealPlayer;
};

}
