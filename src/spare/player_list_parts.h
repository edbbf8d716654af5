// Additions for lists of players: a choice of game modes, headings that promise a reward for friends who
// join, and a strip of portraits.
#pragma once
#include "engine/parts.h"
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

// The two headings in a list of favorites: one above the players who can be invited, and one above the
// others. The first one promises `quantity` of the commodity for a friend who joins.
std::vector<Ref<SocialPlayerModel>> HeadingsOfFavorites(const Text& commodityKey, int quantity);

class SocialPlayerHeaderVM final : public ViewModel<SocialPlayerModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<Text> _rewardString;
};

// A strip of player portraits. Every few seconds, the last one disappears and another one appears in front.
class GuillotineVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(
            f, GuillotineVM, _cacheCount, _itemSize, _displayRateSeconds, Order, Filter, _randomPicks);
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _players, _playersAny); }
    void OnStarted() override;
    void OnLoad(const std::vector<Ref<FriendsModuleUser>>& users);
    Ref<LexaroPlayerModel> Take();
    Routine Cycle();

    int _cacheCount = 10;
    float _itemSize = 100;
    float _displayRateSeconds = 2;  // 0: the portraits don't change
    FriendSortOrder Order{};
    FriendFilters Filter = FriendFilters::RECOMMENDED;
    bool _randomPicks = false;
    size_t _displayCount = 0;
    std::vector<Ref<LexaroPlayerModel>> _cache;  // the players that aren't shown at the moment
    ObservableList<Ref<LexaroPlayerModel>> _players;
    Observable<bool> _playersAny;
};

}
