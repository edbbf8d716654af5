/*
 * Orders and matches social cards, first by kind and then by content. Cards for finding players
 * and the match of the day have fixed groups at the front, and only cards in the last group are
 * compared further.
 */
#include "social/api/social_card_model.h"

#include "base/order.h"
#include "framework/mvvm/sameness.h"
#include "metagame/api/player_model.h"

namespace Lexaro {

using enum SocialCardModel::CardType;

static constexpr int LastGroup = 4;

static int GroupOf(SocialCardModel::CardType type) {
    switch (type) {
        case FACEBOOK: return 0;
        case ADDRESS_BOOK_DISCONNECTED:
        case ADDRESS_BOOK_NEED_SYNC: return 1;
        case ADDRESS_BOOK_CONNECTED: return 2;
        case MATCH_OF_THE_DAY: return 3;
        default: return LastGroup;
    }
}

int SocialCardModel::CompareTo(const SocialCardModel& other) const {
    // Cards of one front group tie here, whatever their SortingIndex.
    if (GroupOf(Template) != LastGroup || GroupOf(other.Template) != LastGroup) {
        return Sign(GroupOf(Template) <=> GroupOf(other.Template));
    }
    if (Template != PLAYER || other.Template != PLAYER || !PlayerModel || !other.PlayerModel) {
        return Sign(SortingIndex <=> other.SortingIndex);
    }
    auto sortKey = [](const SocialCardModel& card) {
        // False sorts before true, so cards with the Friend context come first, and then those
        // with the earlier LastDatePlayed.
        return std::pair(card.Context != StartContext::Friend, card.PlayerModel->LastDatePlayed);
    };
    return Sign(sortKey(*this) <=> sortKey(other));
}

bool SocialCardModel::Equals(const SocialCardModel& other) const {
    auto showsPlayer = [](CardType type) { return type == PLAYER || type == MATCH_OF_THE_DAY; };
    // A PLAYER card can equal a MATCH_OF_THE_DAY card if both show the same player.
    return showsPlayer(Template) && showsPlayer(other.Template) ? Same(PlayerModel, other.PlayerModel)
                                                                : Template == other.Template;
}

}
