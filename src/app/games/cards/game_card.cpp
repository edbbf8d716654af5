#include "app/games/api/game_card.h"

#include "app/games/api/cards_config.h"
#include "app/lobby/api/enums/lobby.h"
#include "match/core/api/game_modes.h"

namespace Lexaro {

// The server's layout records use GameCardType for some of these kinds, so the numbers must be the same.
#define SAME(kind) int(HomeLobbyCards::kind) == int(GameCardType::kind)
static_assert(SAME(PVP_RESULTS) && SAME(PVP_CHALLENGE) && SAME(PVP_PLAY) && SAME(PVP_WAITING) &&
    SAME(PVP_UPDATE) && SAME(PVP_NUDGE) && SAME(PVP_INVITED) && SAME(PVP_FRIEND_INVITE) && SAME(PVP_ALL) &&
    SAME(MATCHHISTORY) && SAME(FACEBOOK) && SAME(MOTD) && SAME(NEWGAME) && SAME(NEWGAME_CLASSIC) &&
    SAME(PUSH) && SAME(PRACTICEBOT) && SAME(BACK_TO_LOBBY) && SAME(ADDRESS_BOOK) && SAME(MATCH_ME) &&
    SAME(NATIVE_INVITE) && SAME(DAILY_PUZZLE) && SAME(GAUNTLET) && SAME(GAME_ROOMS) && SAME(EDUCATION) &&
    SAME(BLITZ) && int(HomeLobbyCards::ARENA) == int(GameCardType::ARENAS));
#undef SAME

int GameCardModelBase::CompareTo(const GameCardModelBase& other) const {
    auto order = std::tie(SortIndex, SecondarySortIndex, Id) <=>
        std::tie(other.SortIndex, other.SecondarySortIndex, other.Id);
    return order < 0 ? -1 : order > 0;
}

void RunningGameCard::SetGameState(GameStates state) {
    using enum HomeLobbyCards;
    // Indexed by GameCardState. PVP_RESULTS is 0, so these kinds are also their distances from the first
    // one, and games against several opponents have their kinds in the same order.
    static constexpr HomeLobbyCards kinds[] = {
        PVP_PLAY, PVP_WAITING, PVP_RESULTS, PVP_CHALLENGE, PVP_RESULTS, PVP_UPDATE, PVP_NUDGE, PVP_INVITED};
    _gameState = state;
    if (size_t(state) < std::size(kinds)) {
        HomeLobbyTemplate = HomeLobbyCards(int(ResultsTemplate()) + int(kinds[size_t(state)]));
    }
}

Text PvPGameCard::FlowName() const {
    return GameModeExtensions::IsCoached(GameMode) ? "enter_education_practice" : RunningGameCard::FlowName();
}

// ---- Sections ----

RECORD(HomeLobbyCardsSectionConfig, HeaderText = 1, CollapsedCap = 2, ExpandedCap = 3, Cards = 4);
RECORD(HomeLobbyCardsConfig, Sections = 1);

Ref<HomeLobbyCardsConfig> HomeLobbyCardsConfig::Default() {
    using enum HomeLobbyCards;
    auto config = Make<HomeLobbyCardsConfig>();
    auto add = [&](Text header, int collapsedCap, int expandedCap, std::vector<HomeLobbyCards> cards) {
        auto& section = *config->Sections.emplace_back(Make<HomeLobbyCardsSectionConfig>());
        section.HeaderText = std::move(header);
        section.CollapsedCap = collapsedCap;
        section.ExpandedCap = expandedCap;
        section.Cards = std::move(cards);
    };
    add("PLAY VS PLAYERS", /*collapsedCap=*/3, /*expandedCap=*/6, {PVP_ALL, MATCH_ME});
    add("PLAY VS THE CPU", /*collapsedCap=*/0, /*expandedCap=*/0, {PRACTICEBOT});
    add("OTHERS", /*collapsedCap=*/0, /*expandedCap=*/0, {NEWGAME_CLASSIC});
    return config;
}

}
