// A section of the home lobby: it picks its cards out of a list, and shows as many as it may.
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
    HomeLobbyCards Template{};  // of its view
    Ref<::Lexaro::GameCardModelBase> GameCardModelBase;

    int ViewTemplateValue() const override { return int(Template); }
    bool Equals(const HomeLobbyBaseGameCardModel& other) const {
        return Template == other.Template && GameCardModelBase->Equals(*other.GameCardModelBase);
    }
};
using HomeLobbyGameCards = std::vector<Ref<HomeLobbyBaseGameCardModel>>;

struct HomeLobbyFriendInvitePvpGameCardModel : HomeLobbyBaseGameCardModel {
    Ref<::Lexaro::SearchPlayerDataModel> SearchPlayerDataModel;  // whom to ask for a game

    HomeLobbyFriendInvitePvpGameCardModel(Ref<::Lexaro::SearchPlayerDataModel> offer, const Text& flowName);
};

struct HomeLobbyGameSelectionPanelModel : ModelBase, IViewTemplateModel {
    Text Title;                    // a key of the texts
    bool HoldsGames = false;       // those that the player has; else what he may begin or see
    HomeLobbyGameCards GameCards;  // to be seen now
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
    HomeLobbyGameCards Invitations(const std::vector<Ref<FriendsModuleUser>>& players) const;
    HomeLobbyGameCards CollapsedCards() const;
    void Show(bool expanded);

    const Ref<HomeLobbyCardsSectionConfig> _config;
    const StartContext _startContext;  // of the games to which it invites
    std::vector<HomeLobbyGameCards> _gamesByType;  // in the order of the config's kinds
    HomeLobbyGameCards _allGameCards;
};

// How many games the sections name that wait for the player, among all the lobby's cards.
int CountPips(const std::vector<Ref<HomeLobbyCardsSectionConfig>>& sections, const GameCards& cards);

// The sections of one list of cards.
class HomeLobbySections {
public:
    void Make(GameCardContext context, StartContext startContext);
    void Make(const std::vector<Ref<HomeLobbyCardsSectionConfig>>& configs, StartContext startContext);
    void Hydrate(const GameCards& cards, const std::vector<Ref<FriendsModuleUser>>& sectionPlayers = {});

    // those with cards
    ObservableList<HomeLobbyGameSelectionPanelModel, HomeLobbyGameSelectionPanelController> Shown;

private:
    std::vector<Ref<HomeLobbyGameSelectionPanelController>> _all;
};

// While the same ones stay in the same order, so do their views.
template <class T>
void ShowInOrder(ObservableList<T>& list, const std::vector<T>& models) {
    if (!std::ranges::equal(list, models, Same<T>)) list.Clear(false);
    list.AddRange(models);
}

}
