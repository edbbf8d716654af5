// What lists of players can have besides: a choice of games, headings that promise something for friends who join, and a strip
// of faces.
#pragma once
#include "framework/mvvm/view_model.h"
#include "rules/play/api/enums/game.h"
#include "social/api/social_player_model.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

struct GameModeDropdownOptionProperties {
    enum class Option : int32_t {
        ALL = 0,
        CLASSIC = 1,
        DUELS = 2,
        RARADID = 3,
        WORD_FIND = 4,
        RUSH = 5,
        EXPRESS = 6
    };

    GameStyle Style{};
    std::optional<GameMode> Mode;
    GameType Type{};

    explicit GameModeDropdownOptionProperties(Option option);
};

// In a list of favourites: above those who can be invited, and above the others.
// for a friend who joins
std::vector<Ref<SocialPlayerModel>> HeadingsOfFavorites(const Text& commodityKey, int quantity);

class SocialPlayerHeaderVM final : public ViewModel<SocialPlayerModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<Text> _rewardString;
};

// A strip of faces: every few seconds the last one makes way for another.
class GuillotineVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(
            f, GuillotineVM, _cacheCount, _itemSize, _displayRateSeconds, Order, Filter, _randomPicks);
    }

private:
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _players, _playersAny); }
    void OnStarted() override;
    void OnLoad(const std::vector<Ref<FriendsModuleUser>>& users);
    Ref<LexaroPlayerModel> Take();
    Routine Cycle();

    int _cacheCount = 10;
    float _itemSize = 100, _displayRateSeconds = 2;  // 0: they stay
    FriendSortOrder Order{};
    FriendFilters Filter = FriendFilters::RECOMMENDED;
    bool _randomPicks = false;
    size_t _displayCount = 0;
    std::vector<Ref<LexaroPlayerModel>> _cache;  // not shown just now
    ObservableList<Ref<LexaroPlayerModel>> _players;
    Observable<bool> _playersAny;
};

}
