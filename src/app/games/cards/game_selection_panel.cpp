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
    const bool isPvp = kind >= PVP_RESULTS && kind <= PVP_ALL && kind != PVP_FRIEND_INVITE;
    const bool isMultiplayer = kind >= MULTIPLAYER_RESULTS && kind <= MULTIPLAYER_ALL;
    if (isPvp) return PVP_ALL;
    return isMultiplayer ? MULTIPLAYER_ALL : kind;
}

bool AreGames(HomeLobbyCards kind) {
    return GroupOf(kind) == PVP_ALL || GroupOf(kind) == MULTIPLAYER_ALL;
}

HomeLobbyGameCards CardsOfKind(HomeLobbyCards kind, const GameCards& cards) {
    const auto group = GroupOf(kind);
    const bool areGames = AreGames(kind);
    HomeLobbyGameCards found;
    for (auto& card : cards) {
        if (card->HomeLobbyTemplate != kind && GroupOf(card->HomeLobbyTemplate) != kind) continue;
        // Cards that belong to no section have the HomeLobbyTemplate 0, which is PVP_RESULTS.
        if (areGames && !card.Is<RunningGameCard>()) continue;
        auto& model = *found.emplace_back(Make<HomeLobbyBaseGameCardModel>());
        model.Template = card->Template == GameCardTemplates::BLITZ ? BLITZ : group;
        model.GameCardModelBase = card;
    }
    if (areGames) {
        std::ranges::stable_sort(
            found, {}, [](auto& model) { return model->GameCardModelBase->SecondarySortIndex; });
    }
    return found;
}

// Whether the section shows games in which it is the player's turn.
bool HoldsTurns(const HomeLobbyCardsSectionConfig& section) {
    return std::ranges::any_of(
        section.Cards, [](auto kind) { return kind == PVP_PLAY || kind == MULTIPLAYER_PLAY; });
}

void AddFirst(HomeLobbyGameCards& to, const HomeLobbyGameCards& cards, size_t count) {
    to.insert(to.end(), cards.begin(), cards.begin() + std::min(count, cards.size()));
}

}

HomeLobbyFriendInvitePvpGameCardModel::HomeLobbyFriendInvitePvpGameCardModel(
    Ref<::Lexaro::SearchPlayerDataModel> offer, const Text& flowName)
    : SearchPlayerDataModel(std::move(offer)) {
    Template = PVP_FRIEND_INVITE;
    GameCardModelBase = Make<::Lexaro::GameCardModelBase>();
    GameCardModelBase->Id = Concat(SearchPlayerDataModel->Player->UserId);
    GameCardModelBase->Template = GameCardTemplates::PVP;
    GameCardModelBase->SetFlowName(flowName);
}

// ---- One section ----

Panel::HomeLobbyGameSelectionPanelController(
    Ref<HomeLobbyCardsSectionConfig> config, StartContext startContext)
    : _config(std::move(config)), _startContext(startContext) {
    Model->Title = _config->HeaderText;
    Model->HoldsGames = std::ranges::any_of(_config->Cards, AreGames);
}

void Panel::Hydrate(const GameCards& cards, const std::vector<Ref<FriendsModuleUser>>& sectionPlayers) {
    _gamesByType.clear();
    _allGameCards.clear();
    for (auto kind : _config->Cards) {
        auto& ofKind = _gamesByType.emplace_back(
            kind == PVP_FRIEND_INVITE ? Invitations(sectionPlayers) : CardsOfKind(kind, cards));
        AddFirst(_allGameCards, ofKind, ofKind.size());
    }
    const bool isCapped = _config->CollapsedCap >= 1 && _config->CollapsedCap < int(_allGameCards.size());
    Model->CanBeExpanded = isCapped && CollapsedCards().size() < _allGameCards.size();
    Show(Model->CanBeExpanded && Model->IsExpanded);
}

HomeLobbyGameCards Panel::Invitations(const std::vector<Ref<FriendsModuleUser>>& players) const {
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
    if (!Model->IsExpanded) {
        Service<IHomeLobbyService>()->AnalyticsModule().PublishButtonPressedEvent(
            "see_more_opponents", HomeLobbyAnalyticsStrings::FlowNames::NewGameInteraction, Model->Title);
    }
    Show(!Model->IsExpanded);
}

// Takes one card of each kind. The first kind that has cards fills the rest of the places.
HomeLobbyGameCards Panel::CollapsedCards() const {
    HomeLobbyGameCards cards;
    int ofFirst = std::max(1, _config->CollapsedCap - int(_gamesByType.size()) + 1);
    for (auto& ofKind : _gamesByType) AddFirst(cards, ofKind, cards.empty() ? size_t(ofFirst) : 1);
    return cards;
}

void Panel::Show(bool expanded) {
    const bool isCollapsed = Model->CanBeExpanded && !expanded;
    Model->GameCards = isCollapsed ? CollapsedCards() : _allGameCards;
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
        if (!HoldsTurns(*section)) continue;
        for (auto kind : section->Cards) count += CardsOfKind(kind, cards).size();
    }
    return int(count);
}

void HomeLobbySections::Make(GameCardContext context, StartContext startContext) {
    Make(Service<IHomeLobbyService>()->GetGameCardsSectionConfigs(context), startContext);
}

void HomeLobbySections::Make(
    const std::vector<Ref<HomeLobbyCardsSectionConfig>>& configs, StartContext startContext) {
    _all.clear();
    for (auto& config : configs) _all.push_back(Base::Make<Panel>(config, startContext));
}

void HomeLobbySections::Hydrate(
    const GameCards& cards, const std::vector<Ref<FriendsModuleUser>>& sectionPlayers) {
    std::vector<Panel::Pair> withCards;
    for (auto& panel : _all) {
        panel->Hydrate(cards, sectionPlayers);
        if (!panel->Model->GameCards.empty()) withCards.push_back(panel->ControllerPair());
    }
    ShowInOrder(Shown, withCards);
}

}
