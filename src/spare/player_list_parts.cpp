#include "spare/player_list_parts.h"

#include "metagame/api/commodity_texts.h"

namespace Lexaro {

GameModeDropdownOptionProperties::GameModeDropdownOptionProperties(Option option) {
    using enum Option;
    switch (option) {
        case ALL: return;
        case CLASSIC: Style = GameStyle::NON_TOURNAMENT_STYLE, Mode = GameMode::CLASSIC; return;
        case DUELS: Mode = GameMode::DUEL; return;
        case RARADID: Mode = GameMode::SIT_N_GO, Type = GameType::RARADID; return;
        case WORD_FIND: Mode = GameMode::SIT_N_GO, Type = GameType::WORD_FIND; return;
        case RUSH: Mode = GameMode::SIT_N_GO, Type = GameType::LEXARO; return;
        case EXPRESS: Mode = GameMode::EXPRESS, Type = GameType::LEXARO; return;
    }
}

std::vector<Ref<SocialPlayerModel>> HeadingsOfFavorites(const Text& commodityKey, int quantity) {
    using enum SocialPlayerModel::Templates;
    return {Make<SocialPlayerModel>(INVITE_HEADER, CommodityAmount(commodityKey, quantity)), Make<SocialPlayerModel>(FRIEND_HEADER, "")};
}

void SocialPlayerHeaderVM::Fields(ObservableBinder& binder) {
    FIELDS(binder, _rewardString);
    ViewModel::Fields(binder);
}

void SocialPlayerHeaderVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _rewardString.Set(Model()->RewardString);
}

}
