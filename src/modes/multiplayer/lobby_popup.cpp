/*
 * Connects the custom match screens to the model and controller of the selection. The popup gets
 * the controller from its config, publishes it together with the model as a field, and refreshes
 * its own fields whenever the model changes. The edit page filters the model's lists for display
 * and decides when a search starts. Taps on rows, slots and buttons go to the controller, and the
 * result comes back as a model change or an error. The views keep no selection of their own; they
 * mirror the model's slots.
 */
#include "modes/multiplayer/lobby_popup.h"

#include "base/strings.h"
#include "engine/next_touch.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/triggers.h"
#include "modes/multiplayer/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {
namespace {

using Selection = MultiplayerCustomMatchModel;
using Player = Ref<LexaroPlayerModel>;

// The opponents' slots, as fields for the screen file.
struct Slots {
    // The position in the array is the slot number, so free slots stay visible as null between
    // taken ones.
    std::array<Observable<Player>, Selection::MAX_SELECTED_OPPONENTS> players;

    void Update(const Selection& selection) {
        for (size_t i = 0; i < players.size(); ++i) {
            // A slot is set only if it holds a different player object, so a change elsewhere in
            // the model doesn't touch the fields of the other slots.
            if (players[i].Value() != selection.SelectedOpponents[i]) {
                players[i].Set(selection.SelectedOpponents[i]);
            }
        }
    }
};

// Shows the slots and the buttons that start a game. The page on which the player changes the opponents is a
// part of it.
class MultiplayerCustomMatchPopup final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _self);
        // The slots are array elements without member names of their own, so their field names are
        // written out here.
        binder.Field("_playerOpponent1", _slots.players[0]);
        binder.Field("_playerOpponent2", _slots.players[1]);
        binder.Field("_playerOpponent3", _slots.players[2]);
        SCREEN_FIELDS(binder, _showEditMatchScreen, _isStartMatchButtonEnabled, _isPlayerListLoading,
            _customMatchModelControllerPair, _customMatchError, _onOpenEdit, _onCloseEdit, _onStartMatch,
            _onStartRandomMatch);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _controller = ConfigAs<MultiplayerCustomMatchPopupConfig>().CustomMatchController;
        _self.Set(Service<ILexaroProfileService>()->Self());
        _customMatchModelControllerPair.Set(PairOf(_controller->Model, _controller.Get()));
        _connections += _controller->Model->OnChange([this] { UpdateFields(); });
        _connections +=
            _controller->OnCustomMatchError.Connect([this](CustomMatchError error) { ShowError(error); });
        // The model may have been filled before the popup began to listen, so the fields are set
        // once without waiting for a change.
        UpdateFields();
    }
    void OnIntroComplete() override {
        if (Service<IMultiplayerService>()->IsMultiplayerVisible()) {
            Service<ITriggerService>()->CheckTrigger(Triggers::MultiplayerLobbyFtueReplay);
        }
    }
    void Cancel() override {
        // With the edit page open, cancelling closes just that page. The next cancel is passed on
        // and applies to the popup itself.
        if (_showEditMatchScreen) {
            _showEditMatchScreen.Set(false);
        } else {
            PopupContent::Cancel();
        }
    }
    void OnDestroyed() override {
        _connections = {};
        // The controller is null if the config was never processed. Otherwise the proposal has to
        // end here, or a cleared cache would go on renewing it for a closed popup.
        if (_controller) _controller->EndPreselection();
    }

    void UpdateFields() {
        _slots.Update(*_controller->Model);
        _isStartMatchButtonEnabled.Set(_controller->Model->HasSelectedOpponent());
        // The loading flag is a plain member of the controller and raises nothing by itself, so it
        // is read again with each model change.
        _isPlayerListLoading.Set(_controller->PreSelectedPlayersLoading);
    }
    void ShowError(CustomMatchError error) {
        _customMatchError.Set(error);
        // The routine of an earlier error is stopped first. Otherwise both would wait for the same
        // touch or the older one could hide the new error.
        _errorDisplay.Stop();
        _errorDisplay = Start(HideErrorAfterTouch());
    }
    Routine HideErrorAfterTouch() {
        co_await NextFrame();  // the tap that has led to the error doesn't count
        co_await NextTouch();
        _customMatchError.Set(CustomMatchError::NONE);
    }
    void OpenEditPage() {
        // The page opens without waiting for the lists. Rows from an earlier visit can be seen
        // until the answers arrive, and each answer then raises a change.
        _controller->LoadPlayerSuggestions();
        _showEditMatchScreen.Set(true);
    }
    void StartMatch() {
        _controller->TryStartMatch();
        MultiplayerAnalytics::TrackStartFromLobby(PreviousScreen());
    }
    void StartRandomMatch() {
        _controller->StartMatchMeGame();
        MultiplayerAnalytics::TrackMatchMeFromLobby(PreviousScreen());
    }
    MultiplayerAnalytics::PreviousScreen PreviousScreen() const {
        return ConfigAs<MultiplayerCustomMatchPopupConfig>().PreviousScreenAndCategory;
    }

    using Self = MultiplayerCustomMatchPopup;
    Ref<MultiplayerCustomMatchController> _controller;
    Observable<Player> _self;
    Slots _slots;
    Observable<bool> _showEditMatchScreen, _isStartMatchButtonEnabled, _isPlayerListLoading;
    Observable<Ref<IModelControllerPair>> _customMatchModelControllerPair;
    Observable<CustomMatchError> _customMatchError;
    Observable<Action<>> _onOpenEdit{{this, &Self::OpenEditPage}};
    Observable<Action<>> _onCloseEdit{[this] { _showEditMatchScreen.Set(false); }};
    Observable<Action<>> _onStartMatch{{this, &Self::StartMatch}};
    Observable<Action<>> _onStartRandomMatch{{this, &Self::StartRandomMatch}};
    RoutineHandle _errorDisplay;
    Connections _connections;
};

// The page on which the player changes the opponents. It lists suggested players and the results of a search.
class MultiplayerEditCustomMatchVM final : public ViewModel<Selection, MultiplayerCustomMatchController> {
    static constexpr float SUBMIT_SEARCH_DELAY = 1;
    static constexpr size_t MAX_FLAGS_ALLOWED = 3;
    using List = ObservableList<Ref<SearchPlayerDataModel>>;

    void Fields(ObservableBinder& binder) override {
        binder.Field("_opponent1", _slots.players[0]);
        binder.Field("_opponent2", _slots.players[1]);
        binder.Field("_opponent3", _slots.players[2]);
        SCREEN_FIELDS(binder, _friendsAndFavourites, _otherSuggestedPlayers, _searchFriendsPlayers,
            _searchResultPlayerList, _availableLocales, _hasFriends, _hasSuggestions, _showSearchList,
            _searchStarted, _noPlayersFound, _searchKey, _submitSearch, _onFindPlayer, _onPlayerRemove);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // Binding can happen more than once, so the old flags are removed before up to three are
        // added.
        _availableLocales.Clear();
        for (GameLocale locale :
            Service<ILexaroProfileService>()->GameLanguages() | std::views::take(MAX_FLAGS_ALLOWED)) {
            _availableLocales.Add(locale);
        }
        _searchKeyChanges = _searchKey.AddListener([this](const Text&) { OnTextChange(); });
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& model = *Model();
        // Results count only while the search list is shown and no search is running. During a
        // search, the old results are therefore hidden and the page doesn't claim that nobody was
        // found.
        const bool hasResults = _showSearchList && !_searchStarted;
        _slots.Update(model);
        ShowUnselectedPlayers(_friendsAndFavourites, model.FriendsAndFavourites);
        ShowUnselectedPlayers(_otherSuggestedPlayers, model.OtherSuggestedPlayers);
        // These lists also show selected players. Otherwise, a search for one of them would find nobody.
        _searchFriendsPlayers.Update(
            hasResults ? model.SearchFriendsPlayers : Selection::Rows(), /*disposeObjects=*/false);
        _searchResultPlayerList.Update(
            hasResults ? model.SearchNoneFriendsPlayers : Selection::Rows(), /*disposeObjects=*/false);
        // These two flags are read from the filtered lists, so a heading can depend on what is
        // really shown. If all friends are selected, _hasFriends is false although the model still
        // has their rows.
        _hasFriends.Set(_friendsAndFavourites.Any());
        _hasSuggestions.Set(_otherSuggestedPlayers.Any());
        _noPlayersFound.Set(
            hasResults && model.SearchFriendsPlayers.empty() && model.SearchNoneFriendsPlayers.empty());
    }
    // Shows those players who aren't selected yet.
    void ShowUnselectedPlayers(List& list, Selection::Rows rows) {
        // The rows are a copy, so the model keeps the selected players in its lists. They reappear
        // here as soon as they are deselected.
        std::erase_if(rows, [this](auto& row) { return !Model()->CanAddPlayer(*row->Player); });
        list.Update(rows, /*disposeObjects=*/false);
    }

    void OnTextChange() {
        // Each keystroke restarts the delay. Typing "an" and then "ann" before it has passed leads
        // to one search, for "ann". Emptied text gets a delay of 0, so the search list closes
        // without the usual wait.
        _searchDelay.Stop();
        _searchDelay =
            After(_searchKey.Value().Empty() ? 0 : SUBMIT_SEARCH_DELAY, [this] { SubmitSearch(); });
    }
    // Runs when the delay has passed and also when the player submits the text. Whichever comes
    // second finds the same query and does nothing.
    void SubmitSearch() {
        // Spaces at the ends don't count, so "ann " after "ann" starts no new search.
        const Text query = Trim(_searchKey.Value().View());
        const Text previousQuery = std::exchange(_lastSearchKey, query);
        if (previousQuery == query) return;
        _showSearchList.Set(!query.Empty());
        _searchStarted.Set(!query.Empty());
        // The two flags above belong to the page and not to the model, so no model change follows
        // from them. This call takes the previous results off the page.
        OnModelUpdate();
        // Emptying the text doesn't cancel a running search. Its results may still reach the
        // model, but they stay hidden because the search list is closed.
        if (query.Empty()) return;
        Controller()->SearchPlayers(query, [self = Weak(this)] {
            // The controller calls this just before it raises the change, so OnModelUpdate then
            // sees a finished search and shows the results.
            if (self) self->_searchStarted.Set(false);
        });
    }

    using Self = MultiplayerEditCustomMatchVM;
    Slots _slots;
    List _friendsAndFavourites, _otherSuggestedPlayers, _searchFriendsPlayers, _searchResultPlayerList;
    ObservableList<GameLocale> _availableLocales{true};
    Observable<bool> _hasFriends, _hasSuggestions, _showSearchList, _searchStarted, _noPlayersFound;
    Observable<Text> _searchKey;
    Observable<Action<>> _submitSearch{{this, &Self::SubmitSearch}};
    Observable<Action<>> _onFindPlayer{[this] { Controller()->TrySelectRandomPlayer(); }};
    Observable<Action<Player>> _onPlayerRemove{
        [this](Player player) { Controller()->RemoveSelectedPlayer(std::move(player)); }};
    Text _lastSearchKey = "";
    RoutineHandle _searchDelay;  // starts the search when the player has stopped typing
    Connection _searchKeyChanges;
};

class MultiplayerPlayerRowVM final : public ViewModel<SearchPlayerDataModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _player, _playerName, _playerLevel, _playerAvailability, _onSelect);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _player.Set(Model()->Player);
        _playerName.Set(Model()->Player->DisplayName());
        _playerLevel.Set({Concat(Model()->Player->Level)});
        _playerAvailability.Set(Model()->PlayerAvailability);
    }
    void OnSelect() {
        // Rows of players who can't join are still listed with the reason, but a tap on them does
        // nothing. For the others, OnSelected leads to TrySelectPlayer, which checks the slots.
        if (auto row = Model(); row && row->PlayerAvailability == SearchPlayerAvailability::AVAILABLE) {
            row->OnSelected();
        }
    }

    Observable<Player> _player;
    Observable<Text> _playerName;
    Observable<std::vector<Text>> _playerLevel;
    Observable<SearchPlayerAvailability> _playerAvailability;
    Observable<Action<>> _onSelect{{this, &MultiplayerPlayerRowVM::OnSelect}};
};

// One slot. If the screen file sets _playerRemoved, the slot has a button that removes its player.
class MultiplayerPlayerSocketView final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, MultiplayerPlayerSocketView, _playerModelSource, _playerRemoved);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _playerModel, _playerName, _playerSelected, _showRemoveButton, _onRemovePlayer);
    }
    void OnEnabled() override {
        // The slot can get another player while it is shown. Assigning _playerChanges ends the
        // subscription to the previous player, whose later changes would otherwise redraw this
        // slot for nothing.
        _playerModelSource.Bind<Player>([this](const Player& player) {
            _playerModel.Set(player);
            // The player's name may be loaded later.
            _playerChanges = player ? player->OnChange([this] { Show(); }) : Connection();
            Show();
        });
    }
    void OnDisabled() override {
        // Undoes OnEnabled, so a hidden slot follows neither its source nor its player. Enabling
        // it binds the source again.
        _playerModelSource.UnBind();
        _playerChanges = {};
    }
    void Show() {
        auto& player = _playerModel.Value();
        // There are three cases: a stranger who is still being searched for gets a localized text,
        // a known player gets a name, and a free slot gets none.
        if (player && player->IsSearchingPlayer()) {
            _playerName.Set("MULTIPLAYER_ANYBODY"_text.Localize());
        } else {
            _playerName.Set(player ? player->DisplayNameOrYou() : "");
        }
        _playerSelected.Set(player != nullptr);
        // The button needs both a player to remove and a bound action. Where the screen gives no
        // action, the slot is for display only.
        _showRemoveButton.Set(player && _playerRemoved.HasObservable());
    }
    void OnRemove() {
        // The local copy keeps the player for the whole call. Removing the player empties the slot
        // in the model, and the update that follows can set _playerModel to null before the action
        // returns.
        if (Player player = _playerModel.Value()) _playerRemoved.InvokeAction(player);
    }

    ObserverOf<Player> _playerModelSource;
    ObserverOf<Action<Player>> _playerRemoved;
    Observable<Player> _playerModel;
    Observable<Text> _playerName;
    Observable<bool> _playerSelected, _showRemoveButton;
    Observable<Action<>> _onRemovePlayer{{this, &MultiplayerPlayerSocketView::OnRemove}};
    Connection _playerChanges;
};

}

void RegisterMultiplayer() {
    // The four types are in an unnamed namespace, so other source files can't name them. This
    // registration is what makes them available outside; a new view or popup in here has to be
    // added to the list.
    REGISTER_PARTS(MultiplayerCustomMatchPopup, MultiplayerEditCustomMatchVM, MultiplayerPlayerRowVM,
        MultiplayerPlayerSocketView);
}

}
