// The views of a tournament outside its own page: the card on the page of its game room, its name and picture
// elsewhere, and the popup for the winner.
#include "engine/parts.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/mvvm/observable_list.h"
#include "framework/shell/delayed_callback.h"
#include "metagame/api/player_service.h"
#include "modes/shared/motion.h"
#include "modes/tournaments/register.h"
#include "modes/tournaments/tournament_popups.h"
#include "modes/tournaments/tournament_service.h"

namespace Lexaro {

using enum LexaroTournamentStatus;

namespace {

class TournamentInfoVM : public ViewModel<TournamentModel> {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _name, _type, _image);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _name.Set(Model()->DisplayName());
        _type.Set(Model()->Type);
        // Without an address the card keeps the picture that it has.
        if (Model()->ImageUrl.Empty()) return;
        // Each record made below is a new object, even for the same picture. Comparing the
        // addresses keeps an unchanged picture from being set again with each update of the model.
        const bool isShown = _image.Value() && _image.Value()->OriginalUrl == Model()->ImageUrl;
        if (isShown) return;
        auto image = Make<CompressedImageDto>();
        image->OriginalUrl = Model()->ImageUrl;
        _image.Set(image);
    }

private:
    Observable<Text> _name;
    Observable<LexaroTournamentType> _type;
    Observable<Ref<CompressedImageDto>> _image;
};

// The texts and the remark follow each change of the model at once. The faces follow later,
// through _pageTurn, except when the card gets its model: then ShowPage runs directly.
class TournamentPreviewVM final : public TournamentInfoVM {
public:
    enum class Remark : int32_t { JOIN = 0, WAITING = 1, YOUR_TURN = 2, RUNNING = 3, OVER = 4 };

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _playerCountText, _remark, _playersLeft, _positions, _onOpen);
        TournamentInfoVM::Fields(binder);
    }
    // Found by the id of the model at each call, so the card needs a model before anything here is
    // used.
    TournamentController& Controller() const {
        return *Service<TournamentService>()->GetOrCreateController(Model()->Id);
    }
    void OnModelBind() override {
        TournamentInfoVM::OnModelBind();
        ShowPage();
    }
    void OnModelUpdate() override {
        TournamentInfoVM::OnModelUpdate();
        auto& tournament = *Model();
        const int players = tournament.TotalPlayersInTournament();
        node->name = "Tournament-" + tournament.Id;
        _playerCountText.Set(Concat(players, '/', tournament.MaxPlayers));
        _playersLeft.Set(tournament.PlayersLeft);
        _pageTurn.Start(1.5);  // whoever takes the last place on a page is seen first
        using enum Remark;
        // The order matters. A player whose turn it is plays in a tournament that is mostly ACTIVE
        // as well, so the turn must be checked before that status, or the card would show RUNNING.
        if (tournament.Status == FINISHED) {
            _remark.Set(OVER);
        } else if (Controller().IsPlayersTurn()) {
            _remark.Set(YOUR_TURN);
        } else if (tournament.Status == ACTIVE) {
            _remark.Set(RUNNING);
        } else {
            _remark.Set(tournament.CanJoin() ? JOIN : WAITING);
        }
    }

    void ShowPage() {
        // The call can come 1.5 seconds after the last change, when the card may have lost its
        // model.
        if (Model()) _positions.Update(Model()->EntrantsOf(PageOf(*Model())), false);
    }

    // Returns the page of players that the card shows. It has the next free place or, once the tournament has
    // begun, the player's own place.
    static int PageOf(const TournamentModel& tournament) {
        // Places count from 0, so with 5 players the next free place has index 5. A full
        // tournament of 16 has no place 16; the cap gives 15, which is on the last page.
        const int last = std::min(tournament.TotalPlayersInTournament(), tournament.MaxPlayers - 1) /
            TournamentModel::PLAYERS_PER_BRACKET;
        if (tournament.Status == OPEN) return last;
        // Page 0 needs no search, since it is the result when the player is on none of the others.
        // This also covers somebody who only watches.
        for (int page = last; page > 0; --page) {
            if (std::ranges::count(tournament.EntrantsOf(page), tournament.UserId,
                    [](auto& seat) { return seat->UserId; })) {
                return page;
            }
        }
        return 0;
    }

    DelayedCallback _pageTurn{[this] { ShowPage(); }};
    Observable<Text> _playerCountText;
    Observable<Remark> _remark;
    Observable<int> _playersLeft;
    ObservableList<Ref<TournamentPositionModel>> _positions{true};  // the places on one page
    Observable<Action<>> _onOpen{[this] { Controller().Open(); }};
};
ENUM_NAMES(TournamentPreviewVM::Remark, JOIN, WAITING, YOUR_TURN, RUNNING, OVER)

// A player's face on the card.
class TournamentEntrantVM final : public ViewModel<TournamentPositionModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _player, _hasPlayer, _isOut);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // The seat alone can't tell whether its player is still in the tournament, as later
        // matches have seats of their own. The face therefore also listens to the whole tournament
        // of the card around it.
        _tournament = node->GetInParents<TournamentPreviewVM>()->Model();
        _tournamentChanges = _tournament->OnChange([this] { UpdateIsOut(); });
        // Hides the face of an earlier seat until the player of this one is known.
        _hasPlayer.Set(false);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        if (Model()->IsEmpty()) return ShowPlayer(nullptr);
        // The face appears as soon as it is known.
        Service<ILexaroPlayerService>()->GetPlayer(
            Model()->UserId, [self = Weak(this), seat = Model()](const auto& player) {
                // The answer may come when this view is gone or already stands for another seat,
                // whose face it must not replace.
                if (self && self->Model() == seat) self->ShowPlayer(player);
            });
    }
    void ShowPlayer(const Ref<LexaroPlayerModel>& player) {
        _hasPlayer.Set(player != nullptr);
        _player.Set(player);
        UpdateIsOut();
    }
    // The player's last seat decides. Somebody who won the first match and lost the second is out,
    // although the first seat was a winning one. Without a known player or a seat, nobody is
    // marked as out.
    void UpdateIsOut() {
        if (!Model()) return;  // the card now shows another page
        const auto last = _hasPlayer ? _tournament->LastPositionOf(Model()->UserId) : nullptr;
        _isOut.Set(last && last->IsEliminated);
    }

    Ref<TournamentModel> _tournament;
    Connection _tournamentChanges;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<bool> _hasPlayer, _isOut;
};

}

// ---- The winner ----

void TournamentWinnerPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    // The popup gets the player model at once; the screen is bound to the model and not to a copy
    // of the name.
    _player.Set(Service<ILexaroPlayerService>()->GetPlayer(ConfigAs<Config>().UserId));
    _final.Set(ConfigAs<Config>().Final);
    PlayNamedSound("match_won");
}

// Tells the opener that the popup is closed. The lobby uses this to turn to the page with the
// player's current place.
void TournamentWinnerPopup::OnClose() {
    PopupContent::OnClose();
    ConfigAs<Config>().Close();
}

void TournamentWinnerPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _player, _final);
    PopupContent::Fields(binder);
}

void RegisterTournamentCards() {
    REGISTER_PARTS(TournamentInfoVM, TournamentPreviewVM, TournamentEntrantVM, TournamentWinnerPopup);
}

}
