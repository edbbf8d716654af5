/*
 * Turns a choice of game mode into a style, mode and type, builds the headings of a favorites
 * list, and runs a strip of portraits. The strip asks for enough friends to fill it and a reserve.
 * OnLoad shows the first ones and keeps the rest in _cache, from which Cycle takes replacements.
 */
#include "spare/player_list_parts.h"

#include "engine/random.h"
#include "metagame/api/commodity_texts.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

GameModeDropdownOptionProperties::GameModeDropdownOptionProperties(Option option) {
    using enum Option;
    switch (option) {
        // Mode stays empty, and Style and Type keep their defaults.
        case ALL: return;
        case CLASSIC:
            Style = GameStyle::NON_TOURNAMENT_STYLE;
            Mode = GameMode::CLASSIC;
            return;
        case DUELS: Mode = GameMode::DUEL; return;
        case RARADID:
            Mode = GameMode::SIT_N_GO;
            Type = GameType::RARADID;
            return;
        case WORD_FIND:
            Mode = GameMode::SIT_N_GO;
            Type = GameType::WORD_FIND;
            return;
        case RUSH:
            Mode = GameMode::SIT_N_GO;
            Type = GameType::LEXARO;
            return;
        case EXPRESS:
            Mode = GameMode::EXPRESS;
            Type = GameType::LEXARO;
            return;
    }
}

std::vector<Ref<SocialPlayerModel>> HeadingsOfFavorites(const Text& commodityKey, int quantity) {
    using enum SocialPlayerModel::Templates;
    return {Make<SocialPlayerModel>(INVITE_HEADER, CommodityAmount(commodityKey, quantity)),
        Make<SocialPlayerModel>(FRIEND_HEADER, "")};
}

void SocialPlayerHeaderVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _rewardString);
    ViewModel::Fields(binder);
}

void SocialPlayerHeaderVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _rewardString.Set(Model()->RewardString);
}

void GuillotineVM::OnStarted() {
    const Vec2 size = Rect()->Size();
    // The longer side counts, so the strip can lie or stand: 450 by 100 with items of 100 has room
    // for 4.
    _displayCount = size_t(std::max(size.x, size.y) / _itemSize);
    FriendsQuery query(Order, _cacheCount + int(_displayCount), Filter, FriendTraits::NONE,
        ExpirationCacheType::LONG_EXPIRATION);
    // The weak reference lets the answer arrive after the strip is gone.
    Service<ISocialPlayerService>()->Get(
        query, [self = Weak(this)](const ISocialPlayerService::Friends& answer) {
            if (self && answer.IsSuccess()) self->OnLoad(answer.Data.Items);
        });
}

void GuillotineVM::OnLoad(const std::vector<Ref<FriendsModuleUser>>& users) {
    for (auto& user : users) {
        auto known = [&](auto& player) { return player->UserId == user->User->UserId; };
        // The null check comes first because `known` reads user->User.
        if (user->User && std::ranges::none_of(_cache, known)) {
            _cache.push_back(Make<LexaroPlayerModel>(*user->User));
        }
    }
    while (!_cache.empty() && size_t(_players.Count()) < _displayCount) _players.Insert(0, Take());
    _playersAny.Set(_players.Any());
    // Without a reserve there would be nothing to swap in.
    if (!_cache.empty() && _players.Any() && _displayRateSeconds > 0) Start(Cycle());
}

Ref<LexaroPlayerModel> GuillotineVM::Take() {
    const size_t at = _randomPicks ? size_t(Random::Range(0, int(_cache.size()))) : 0;
    auto taken = _cache[at];
    _cache.erase(_cache.begin() + ptrdiff_t(at));
    return taken;
}

Routine GuillotineVM::Cycle() {
    for (;;) {
        co_await Seconds(_displayRateSeconds);
        const auto last = _players[_players.Count() - 1];
        _players.Remove(last);
        // The replacement is taken before the old portrait returns to _cache, so the same player
        // can't come straight back. One leaves _cache and one enters it, so Take finds a player in
        // each round.
        _players.Insert(0, Take());
        _cache.push_back(last);
    }
}

}
