// What lists of players can have besides: a choice of games, and headings that promise something for friends who join.
#pragma once
#include "framework/mvvm/view_model.h"
#include "rules/play/api/enums/game.h"
#include "social/api/social_player_model.h"

namespace Lexaro {

struct GameModeDropdownOptionProperties {
    enum class Option : int32_t { ALL = 0, CLASSIC = 1, DUELS = 2, RARADID = 3, WORD_FIND = 4, RUSH = 5, EXPRESS = 6 };

    GameStyle Style{};
    std::optional<GameMode> Mode;
    GameType Type{};

    explicit GameModeDropdownOptionProperties(Option option);
};

// In a list of favourites: above those who can be invited, and above the others.
std::vector<Ref<SocialPlayerModel>> HeadingsOfFavorites(const Text& commodityKey, int quantity);  // for a friend who joins

class SocialPlayerHeaderVM final : public ViewModel<SocialPlayerModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<Text> _rewardString;
};

}
