/*
 * Fills one seat of the versus screen and binds its values to the view. ShowSelf and ShowPlayer
 * set the player first and then pass a profile to ShowProfile, which reads the player back to find
 * the tile; ShowSearching needs no profile. Opponents' profiles and the tiles arrive through
 * callbacks that hold the seat weakly.
 */
#include "app/games/start/match_start_seat.h"

#include "metagame/api/commodity_model.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/vanity_service.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/records/profile_stats.h"

namespace Lexaro {

void MatchStartSeat::Fields(ObservableBinder& binder, int seat) {
    // Each column belongs to the field at the same position in `fields`, so both lists must keep
    // one order. The first row is shorter; its missing names are empty, and the loop skips them.
    static constexpr std::string_view names[][10] = {
        {"_self", "_selfName", "_selfStat", "_selfStatVisible", "_selfTile", "_selfTileFX"},
        {"_opponent", "_opponentName", "_opponentStat", "_opponentStatVisible", "_opponentTile",
            "_opponentTileFX", "_opponentLoadingState", "_opponentTransitionType",
            "_opponentShowNameOrSearching", "_opponent_1_IsBlocked"},
        {"_opponent_2", "_opponent_2_Name", "_opponent_2_Stat", "_opponent_2_StatVisible", "_opponent_2_Tile",
            "_opponent_2_TileFX", "_opponent_2_LoadingState", "_opponent_2_TransitionType",
            "_opponent_2_ShowNameOrSearching", "_opponent_2_IsBlocked"},
        {"_opponent_3", "_opponent_3_Name", "_opponent_3_Stat", "_opponent_3_StatVisible", "_opponent_3_Tile",
            "_opponent_3_TileFX", "_opponent_3_LoadingState", "_opponent_3_TransitionType",
            "_opponent_3_ShowNameOrSearching", "_opponent_3_IsBlocked"},
    };
    ObservableBase* fields[] = {&Player, &Name, &Stat, &StatVisible, &Tile, &TileFX, &LoadingState,
        &Transition, &ShowNameOrSearching, &IsBlocked};
    for (size_t i = 0; i < std::size(fields); ++i) {
        if (!names[seat][i].empty()) binder.Field(names[seat][i], *fields[i]);
    }
}

bool MatchStartSeat::IsKnown() const {
    return Player.Value() &&
        (LoadingState == AssetLoadingState::LOADED ||
            Player.Value()->DisplayName() != LexaroPlayerModel::DEFAULT_DISPLAY_NAME);
}

void MatchStartSeat::ShowSelf(const Text& assetContext) {
    auto self = Service<ILexaroProfileService>()->Self();
    Player.Set(self);
    Name.Set(self->DisplayNameOrYou());
    ShowProfile(*self, assetContext);
}

void MatchStartSeat::ShowSearching(int userId) {
    Player.Set(Make<LexaroPlayerModel>(userId, nullptr));
    Name.Set(Player.Value()->DisplayName());
    Transition.Set(TransitionType::SEARCHING);
    ShowNameOrSearching.Set(true);
}

void MatchStartSeat::ShowPlayer(int userId, Text assetContext, Answer<bool> loaded) {
    auto player = Service<ILexaroPlayerService>()->GetPlayer(userId);
    Player.Set(player);
    auto showName = [this] {
        Name.Set(IsKnown() ? Player.Value()->DisplayName() : "…");
        IsBlocked.Set(Player.Value()->IsBlocked);
    };
    showName();
    _changes = player->OnChange(showName);
    Transition.Set(TransitionType::PLAYER);
    ShowNameOrSearching.Set(true);

    LoadingState.Set(AssetLoadingState::LOADING);
    Service<ILexaroProfileService>()->GetProfile(
        userId, [self = Weak(this), assetContext, showName, loaded = std::move(loaded)](auto answer) {
            // showName holds a plain pointer to the seat, so it must not run once the seat is
            // gone. `loaded` isn't called then either.
            if (!self) return;
            if (answer.IsSuccess()) self->ShowProfile(*answer.Data, assetContext);
            // Set before showName, because IsKnown reads it: after a success even the default name
            // is shown, after a failure that name becomes "…".
            self->LoadingState.Set(
                answer.IsSuccess() ? AssetLoadingState::LOADED : AssetLoadingState::FAILED);
            showName();
            // Called last, so the receiver finds the name and the loading state up to date.
            loaded(answer.IsSuccess());
        });
}

void MatchStartSeat::ShowProfile(const LexaroProfileModel& profile, const Text& assetContext) {
    const int average = ProfileStats(*profile.Stats).WordAverageScore();
    // An average of 0 hides the number and leaves the old text in Stat; 17 shows as "17".
    if (average > 0) Stat.Set(Concat(average));
    StatVisible.Set(average > 0);

    auto tile = Player.Value()->GetEquipped("Tiles");
    // Without an equipped tile, Tile and TileFX keep their values.
    if (!tile) return;
    Service<IVanityService>()->LoadTile(
        tile->CommodityKey, assetContext, [self = Weak(this)](auto& sprite, auto& effect) {
            if (!self) return;
            self->Tile.Set(sprite);
            self->TileFX.Set(effect);
        });
}

}
