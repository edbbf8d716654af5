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
    Observable<Text> Stat;  // his average for a word
    Observable<bool> StatVisible, ShowNameOrSearching, IsBlocked;
    Observable<Ref<Sprite>> Tile;  // with which he plays
    Observable<Ref<Template>> TileFX;
    Observable<AssetLoadingState> LoadingState{AssetLoadingState::LOADED};  // of his profile
    Observable<TransitionType> Transition;

    void Fields(ObservableBinder& binder, int seat);  // 0 is the player's own
    bool IsKnown() const;                             // more than a number

    void ShowSelf(const Text& assetContext);
    void ShowSearching(int userId);
    // at once what is known of him, then his profile
    void Show(int userId, Text assetContext, Answer<bool> loaded);

private:
    void ShowProfile(const LexaroProfileModel& profile, const Text& assetContext);

    Connection _changes;
};

}
