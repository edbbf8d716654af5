/*
 * Turns one flat list of cards into the sections of the lobby. HomeLobbySections makes a panel for
 * each section config; SetCards then has each panel pick its cards and shows the panels that end
 * up with some. A panel keeps its picks both by kind and as one joined list, and fills its model
 * from either, depending on whether it is collapsed. The models in a section point to the same
 * card objects as the list, so a position or section name written there is shared.
 */
#include "app/games/cards/game_selection_panel.h"

#include "app/lobby/api/home_lobby_service.h"
#include "modes/api/express_service.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/records/friends.h"
#include "social/api/search_player_model.h"

namespace Lexaro {

namespace {

using Panel = HomeLobbyGameSelectionPanelController;
using enum HomeLobbyCards;

// The kind that stands for a whole group: PVP_ALL and MULTIPLAYER_ALL for games in any state. All other kinds
// stand for themselves.
HomeLobbyCards GroupOf(HomeLobbyCards kind) {
    // Both checks rely on the order of the enum: a new kind of game must stand between the RESULTS
    // and ALL kinds of its family, or it is treated as a group of its own.
    const bool isPvp = kind >= PVP_RESULTS && kind <= PVP_ALL && kind != PVP_FRIEND_INVITE;
    const bool isMultiplayer = kind >= MULTIPLAYER_RESULTS && kind <= MULTIPLAYER_ALL;
    if (isPvp) return PVP_ALL;
    return isMultiplayer ? MULTIPLAYER_ALL : kind;
}

bool IsGame(HomeLobbyCards kind) {
    return GroupOf(kind) == PVP_ALL || GroupOf(kind) == MULTIPLAYER_ALL;
}

HomeLobbyGameCards CardsOfKind(HomeLobbyCards kind, const GameCards& cards) {
    const auto group = GroupOf(kind);
    const bool areGames = IsGame(kind);
    HomeLobbyGameCards models;
    for (auto& card : cards) {
        // A card fits by its exact kind or by its group: a PVP_PLAY card is taken for PVP_PLAY and
        // for PVP_ALL, but not for PVP_RESULTS.
        if (card->HomeLobbyTemplate != kind && GroupOf(card->HomeLobbyTemplate) != kind) continue;
        // Cards that belong to no section have the HomeLobbyTemplate 0, which is PVP_RESULTS.
        if (areGames && !card.Is<RunningGameCard>()) continue;
        auto& model = *models.emplace_back(Make<HomeLobbyBaseGameCardModel>());
        model.Template = card->Template == GameCardTemplates::BLITZ ? BLITZ : group;
        model.GameCardModelBase = card;
    }
    if (areGames) {
        // Ascending and stable: PvP cards carry the ticks of their last turn as the index, so the
        // game that has waited longest comes first, and equal cards keep the list's order.
        std::ranges::stable_sort(
            models, {}, [](auto& model) { return model->GameCardModelBase->SecondarySortIndex; });
    }
    return models;
}

// Whether the section shows games in which it is the player's turn.
bool ShowsOwnTurns(const HomeLobbyCardsSectionConfig& section) {
    return std::ranges::any_of(
        section.Cards, [](auto kind) { return kind == PVP_PLAY || kind == MULTIPLAYER_PLAY; });
}

// Takes fewer if there are fewer than count. The two lists must be different objects, since insert
// may not read from the vector it grows.
void AppendFirst(HomeLobbyGameCards& to, const HomeLobbyGameCards& cards, size_t count) {
    to.insert(to.end(), cards.begin(), cards.begin() + std::min(count, cards.size()));
}

}

HomeLobbyFriendInvitePvpGameCardModel::HomeLobbyFriendInvitePvpGameCardModel(
    Ref<::Lexaro::SearchPlayerDataModel> offer, const Text& flowName)
    : SearchPlayerDataModel(std::move(offer)) {
    Template = PVP_FRIEND_INVITE;
    GameCardModelBase = Make<::Lexaro::GameCardModelBase>();
    // Reads the member, because offer was moved from in the initializer list. No game exists yet,
    // so the player's ID serves as the card's ID.
    GameCardModelBase->Id = Concat(SearchPlayerDataModel->Player->UserId);
    GameCardModelBase->Template = GameCardTemplates::PVP;
    GameCardModelBase->SetFlowName(flowName);
}

// ---- One section ----

Panel::HomeLobbyGameSelectionPanelController(
    Ref<HomeLobbyCardsSectionConfig> config, StartContext startContext)
    : _config(std::move(config)), _startContext(startContext) {
    Model->Title = _config->HeaderText;
    Model->HoldsGames = std::ranges::any_of(_config->Cards, IsGame);
}

void Panel::Hydrate(const GameCards& cards, const std::vector<Ref<FriendsModuleUser>>& sectionPlayers) {
    _cardsByKind.clear();
    _allCards.clear();
    for (auto kind : _config->Cards) {
        auto& kindCards = _cardsByKind.emplace_back(
            kind == PVP_FRIEND_INVITE ? MakeInvitations(sectionPlayers) : CardsOfKind(kind, cards));
        AppendFirst(_allCards, kindCards, kindCards.size());
    }
    const bool isCapped = _config->CollapsedCap >= 1 && _config->CollapsedCap < int(_allCards.size());
    // The cap alone doesn't decide: with a cap of 2 and three kinds of one card each, the
    // collapsed list already holds all 3 cards, and there is nothing to expand.
    Model->CanBeExpanded = isCapped && CollapsedCards().size() < _allCards.size();
    // An expanded section stays expanded when new cards come, as long as there is still something
    // to expand.
    ShowCards(Model->CanBeExpanded && Model->IsExpanded);
}

HomeLobbyGameCards Panel::MakeInvitations(const std::vector<Ref<FriendsModuleUser>>& players) const {
    HomeLobbyGameCards invitations;
    for (auto& user : players) {
        auto offer = Make<SearchPlayerDataModel>(
            *user, _startContext, Service<ILexaroExpressService>()->DefaultGameMode());
        invitations.push_back(Make<HomeLobbyFriendInvitePvpGameCardModel>(
            offer, HomeLobbyAnalyticsStrings::FlowNames::NewGameInteraction));
    }
    return invitations;
}

void Panel::ToggleExpand() {
    // IsExpanded still holds the old state here, so only opening is reported, not closing.
    if (!Model->IsExpanded) {
        Service<IHomeLobbyService>()->AnalyticsModule().PublishButtonPressedEvent(
            "see_more_opponents", HomeLobbyAnalyticsStrings::FlowNames::NewGameInteraction, Model->Title);
    }
    ShowCards(!Model->IsExpanded);
}

// Takes one card of each kind. The first kind that has cards fills the rest of the places.
HomeLobbyGameCards Panel::CollapsedCards() const {
    HomeLobbyGameCards cards;
    // Leaves one place for each other kind. A cap of 5 with 3 kinds gives max(1, 5 - 3 + 1) = 3
    // cards of the first kind that has any, and 1 of each later one.
    int firstKindCount = std::max(1, _config->CollapsedCap - int(_cardsByKind.size()) + 1);
    for (auto& kindCards : _cardsByKind) {
        AppendFirst(cards, kindCards, cards.empty() ? size_t(firstKindCount) : 1);
    }
    return cards;
}

void Panel::ShowCards(bool expanded) {
    const bool isCollapsed = Model->CanBeExpanded && !expanded;
    // This is a copy, so cutting it to ExpandedCap below leaves _allCards whole for the next
    // toggle.
    Model->GameCards = isCollapsed ? CollapsedCards() : _allCards;
    auto& cards = Model->GameCards;
    if (expanded && _config->ExpandedCap >= 1) {
        cards.resize(std::min(cards.size(), size_t(_config->ExpandedCap)));
    }
    for (int position = 0; auto& model : cards) {
        model->GameCardModelBase->PositionIndex = position++;
        model->GameCardModelBase->AnalyticsSectionName = Model->Title;
    }
    Model->IsExpanded = expanded;
    Model->RaiseChange();
}

// ---- All sections of a list ----

int CountPips(const std::vector<Ref<HomeLobbyCardsSectionConfig>>& sections, const GameCards& cards) {
    size_t count = 0;
    for (auto& section : sections) {
        if (!ShowsOwnTurns(*section)) continue;
        // Counts from the whole list, so cards hidden behind CollapsedCap count too.
        for (auto kind : section->Cards) count += CardsOfKind(kind, cards).size();
    }
    return int(count);
}

void HomeLobbySections::CreateSections(GameCardContext context, StartContext startContext) {
    CreateSections(Service<IHomeLobbyService>()->GetGameCardsSectionConfigs(context), startContext);
}

void HomeLobbySections::CreateSections(
    const std::vector<Ref<HomeLobbyCardsSectionConfig>>& configs, StartContext startContext) {
    _allSections.clear();
    for (auto& config : configs) _allSections.push_back(Base::Make<Panel>(config, startContext));
}

void HomeLobbySections::SetCards(
    const GameCards& cards, const std::vector<Ref<FriendsModuleUser>>& sectionPlayers) {
    std::vector<Panel::Pair> nonEmptySections;
    for (auto& panel : _allSections) {
        panel->Hydrate(cards, sectionPlayers);
        // Must follow Hydrate, which fills GameCards. An empty section stays in _allSections and
        // can appear with later cards.
        if (!panel->Model->GameCards.empty()) nonEmptySections.push_back(panel->ControllerPair());
    }
    ShowInOrder(ShownSections, nonEmptySections);
}

}
