// The sections of the home lobby. Each section picks its cards from a list and shows only some of them until
// the player expands it.
#pragma once
#include "app/games/api/cards_config.h"
#include "app/games/api/game_card.h"
#include "framework/mvvm/view_interfaces.h"
#include "platform/foundation/api/enums/game_lists.h"

namespace Lexaro {

struct FriendsModuleUser;
struct SearchPlayerDataModel;

// A card in a section.
struct HomeLobbyBaseGameCardModel : ModelBase, IViewTemplateModel {
    HomeLobbyCards Template{};  // chooses the card's view
    Ref<::Lexaro::GameCardModelBase> GameCardModelBase;

    int ViewTemplateValue() const override { return int(Template); }
    bool Equals(const HomeLobbyBaseGameCardModel& other) const {
        return Template == other.Template && GameCardModelBase->Equals(*other.GameCardModelBase);
    }
};
using HomeLobbyGameCards = std::vector<Ref<HomeLobbyBaseGameCardModel>>;

struct HomeLobbyFriendInvitePvpGameCardModel : HomeLobbyBaseGameCardModel {
    Ref<::Lexaro::SearchPlayerDataModel> SearchPlayerDataModel;  // the player to invite

    HomeLobbyFriendInvitePvpGameCardModel(Ref<::Lexaro::SearchPlayerDataModel> offer, const Text& flowName);
};

struct HomeLobbyGameSelectionPanelModel : ModelBase, IViewTemplateModel {
    Text Title;                    // text key
    bool HoldsGames = false;       // true: games of the player; false: ways to start or see something
    HomeLobbyGameCards GameCards;  // those that are shown now
    bool CanBeExpanded = false, IsExpanded = false;

    int ViewTemplateValue() const override { return !HoldsGames; }
};

class HomeLobbyGameSelectionPanelController final : public IController {
public:
    using Pair =
        Ref<ModelControllerPair<HomeLobbyGameSelectionPanelModel, HomeLobbyGameSelectionPanelController>>;

    HomeLobbyGameSelectionPanelController(Ref<HomeLobbyCardsSectionConfig> config, StartContext startContext);

    const Ref<HomeLobbyGameSelectionPanelModel> Model = Make<HomeLobbyGameSelectionPanelModel>();
    Pair ControllerPair() { return PairOf(Model, this); }

    void Hydrate(const GameCards& cards, const std::vector<Ref<FriendsModuleUser>>& sectionPlayers = {});
    void ToggleExpand();

private:
    HomeLobbyGameCards MakeInvitations(const std::vector<Ref<FriendsModuleUser>>& players) const;
    HomeLobbyGameCards CollapsedCards() const;
    void ShowCards(bool expanded);

    const Ref<HomeLobbyCardsSectionConfig> _config;
    const StartContext _startContext;              // for games that start from this section's invitations
    std::vector<HomeLobbyGameCards> _cardsByKind;  // a list for each of _config->Cards, in the same order
    HomeLobbyGameCards _allCards;
};

// The number in the lobby's badge: counts the cards of all sections that hold games with the player's turn.
int CountPips(const std::vector<Ref<HomeLobbyCardsSectionConfig>>& sections, const GameCards& cards);

// The sections of one list of cards. They must be created before they get their cards.
class HomeLobbySections {
public:
    void CreateSections(GameCardContext context, StartContext startContext);
    void CreateSections(
        const std::vector<Ref<HomeLobbyCardsSectionConfig>>& configs, StartContext startContext);
    void SetCards(const GameCards& cards, const std::vector<Ref<FriendsModuleUser>>& sectionPlayers = {});

    // The sections that have cards.
    ObservableList<HomeLobbyGameSelectionPanelModel, HomeLobbyGameSelectionPanelController> ShownSections;

private:
    std::vector<Ref<HomeLobbyGameSelectionPanelController>> _allSections;
};

// Puts the models into the list in this order. If the list has the same models already, their views stay.
template <class T>
void ShowInOrder(ObservableList<T>& list, const std::vector<T>& models) {
    if (!std::ranges::equal(list, models, Same<T>)) list.Clear(false);
    list.AddRange(models);
}

}
