// One of the players on the versus screen.
#pragma once
#include "base/answer.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "framework/assets/api/asset_loading_state.h"
#include "framework/mvvm/observable_behaviour.h"
#include "metagame/api/profile_model.h"

namespace Lexaro {

struct MatchStartSeat : Tracked {
    enum class TransitionType : int32_t { NONE = 0, PLAYER = 1, SEARCHING = 2 };

    Observable<Ref<LexaroPlayerModel>> Player;
    Observable<Text> Name;
    Observable<Text> Stat;  // the player's average points for a word
    Observable<bool> StatVisible, ShowNameOrSearching, IsBlocked;
    Observable<Ref<Sprite>> Tile;  // the player's tile design
    Observable<Ref<Template>> TileFX;
    Observable<AssetLoadingState> LoadingState{AssetLoadingState::LOADED};  // of the player's profile
    Observable<TransitionType> Transition;

    void Fields(ObservableBinder& binder, int seat);  // `seat`: 0 for the player, 1 to 3 for the opponents
    bool IsKnown() const;                             // false while only the user id is known

    void ShowSelf(const Text& assetContext);
    void ShowSearching(int userId);
    // Shows at once what is known of the player, and the rest when the profile has been loaded.
    void ShowPlayer(int userId, Text assetContext, Answer<bool> loaded);

private:
    void ShowProfile(const LexaroProfileModel& profile, const Text& assetContext);

    Connection _changes;
};

}
