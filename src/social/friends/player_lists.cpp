// A list of players, and its rows. The screen file chooses the kind of players, and the player can change it
// in a menu.
#include "app/games/api/game_create_source.h"
#include "app/games/api/start_match.h"
#include "app/games/language_select_vm.h"
#include "base/culture.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/time_texts.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/dropdown.h"
#include "framework/shell/api/navigation_service.h"
#include "modes/api/express_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"
#include "social/api/contacts.h"
#include "social/api/search_player_model.h"
#include "social/api/social_player_model.h"
#include "social/api/social_player_service.h"
#include "social/friends/register.h"

namespace Lexaro {
namespace {

// Shows one page of players, of the kind in _context and with the filter from the menu. DoLoad
// asks for them, and OnPlayersReceived turns the answer into rows. The visual state is also a
// lock: while it is LOADING, DoLoad refuses to start, so code that replaces a running request must
// set DEFAULT first.
class SocialPlayerListVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, SocialPlayerListVM, _context, _filter, _pageSize); }

private:
    enum class VisualState : int32_t { DEFAULT = 0, LOADING = 1, COMPLETE = 2 };

    // The menu shows the choices in this order, and the chosen index leads back to the filter, so
    // the menu elements must stay in step with this array.
    static constexpr struct {
        FriendFilters filter;
        const char* textKey;
    } Choices[] = {{AllFriends | FriendFilters::RECOMMENDED, "FRIENDS_DROP_DOWN_ALL"},
        {FriendFilters::FAVORITES, "FRIENDS_DROP_DOWN_FAVORITES"},
        {FriendFilters::RECOMMENDED, "FRIENDS_DROP_DOWN_RECOMMENDED"}};

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _players, _playersAny, _visualState, _filterMenu);
    }
    void OnCreated() override {
        auto menu = Make<DropdownModel>();
        for (auto& choice : Choices) {
            // The size before the push is the index of this choice. The default filter,
            // RECOMMENDED, selects index 2. A filter that isn't among the choices leaves the
            // selection as the model has it.
            if (choice.filter == _filter) menu->Selected = int(menu->Elements.size());
            menu->Elements.push_back(LocalizableString{choice.textKey}.Localize());
        }
        menu->OnSelected = [this](int chosen) {
            _filter = Choices[chosen].filter;
            _isLoaded = false;
            // Without this, DoLoad would refuse a choice made during loading. The answer to the
            // older request is dropped later, because its number is no longer the latest.
            _visualState.Set(VisualState::DEFAULT);
            DoLoad();
        };
        _filterMenu.Set(menu);
        _attachedConnection =
            DomainEvents::RegisterDomainEventHandler<FacebookAttachedEvent>([this](auto&) { DoLoad(); });
    }
    void OnEnabled() override {
        // This also retries after a failure, which leaves _isLoaded false although the visual
        // state is COMPLETE.
        if (!_isLoaded && _visualState != VisualState::LOADING) DoLoad();
    }
    void DoLoad() {
        if (_visualState == VisualState::LOADING) return Log::Warn("DoLoad - IsBusy");
        // The state stays DEFAULT here, so the list can still load later, on FacebookAttachedEvent
        // or when the view is enabled again.
        if (_context == FriendSortOrder::FRIENDS && !Service<IFacebookService>()->IsConnected()) return;
        _visualState.Set(VisualState::LOADING);
        FriendsQuery query(
            _context, _pageSize, _filter, FriendTraits::NONE, ExpirationCacheType::LONG_EXPIRATION);
        // Get can call back before it returns if the answer is cached, so the loading state and
        // the number must be set by then.
        ++_requestCount;
        Service<ISocialPlayerService>()->Get(
            query, [self = Weak(this), request = _requestCount](const ISocialPlayerService::Friends& answer) {
                if (self && self->_requestCount == request) self->OnPlayersReceived(answer);
            });
    }
    void OnPlayersReceived(const ISocialPlayerService::Friends& answer) {
        // The friends service cancels waiting queries when it clears its caches. The list still
        // needs its players, so it unlocks itself and asks again at once.
        if (WasCancelled(answer)) {
            _visualState.Set(VisualState::DEFAULT);
            return DoLoad();
        }
        _players.Clear();
        _visualState.Set(VisualState::COMPLETE);
        _isLoaded = answer.IsSuccess();
        for (auto& user : answer.Data.Items) {
            _players.Add(Make<SocialPlayerModel>(Make<LexaroPlayerModel>(*user->User)));
        }
        _playersAny.Set(_players.Any());
    }

    FriendSortOrder _context{};
    FriendFilters _filter = FriendFilters::RECOMMENDED;
    int _pageSize = 10;
    bool _isLoaded = false;
    int _requestCount = 0;  // so far; only the answer to the latest one is used
    ObservableList<Ref<SocialPlayerModel>> _players;
    Observable<Ref<DropdownModel>> _filterMenu;
    Observable<bool> _playersAny;
    Observable<VisualState> _visualState;
    Connection _attachedConnection;
};

// One row of the list, which offers to play with the player or to invite them. Submit sets
// _isBusy, and the callback of the navigation or the invitation clears it, so a second click in
// between only logs a warning.
class SocialPlayerItemVM final : public ViewModel<SocialPlayerModel> {
    enum class VisualState : int32_t { PLAY = 0, INVITE = 1, INVITE_COMPLETE = 2 };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _player, _displayName, _description, _joinDescription, _locales, _visualState,
            _isBusy, _submit);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& player = Model()->Player;
        _player.Set(player);
        _displayName.Set(player->DisplayName());
        _description.Set(DescribeLastSeen(*player));
        _joinDescription.Set(player->AccountCreated ? DescribeJoining(*player->AccountCreated) : "");
        // Removes the languages from an earlier update, which would otherwise pile up.
        _locales.Clear();
        for (GameLocale language : player->GameLanguages) {
            auto model = Make<LexaroLanguageModel>();
            model->Language = language;
            _locales.Add(model);
        }
        // The state starts over from the model, so an update turns INVITE_COMPLETE back into
        // INVITE if the template is still INVITE.
        _visualState.Set(Model()->Template == SocialPlayerModel::Templates::INVITE ? VisualState::INVITE
                                                                                   : VisualState::PLAY);
    }
    static Text DescribeJoining(DateTime time) {
        const Text since = FormattedTimeSince(time);
        // The time arrives as localized text, so it has to be compared with the localized
        // JUST_NOW. That case has a sentence of its own, because "just now" wouldn't fit into the
        // one that takes a duration.
        if (since == "JUST_NOW"_text.Localize()) return "FB_FRIEND_JOINED_NOW"_text.Localize();
        return Format("FB_FRIEND_JOINED"_text.Localize(), since);
    }
    void Submit() {
        const bool canPlay = _visualState == VisualState::PLAY;
        if (_isBusy) return Log::Warn(canPlay ? "Play - IsBusy" : "Invite - IsBusy");
        _isBusy.Set(true);
        if (canPlay) {
            StartMatch();
        } else {
            InvitePlayer();
        }
    }
    void StartMatch() {
        auto match = Make<StartMatchData>(StartMatchData{.StartContext = StartContext::Username,
            .GameMode = Service<ILexaroExpressService>()->DefaultGameMode()});
        // The funnel is filled in only if a parent of this node has a GameCreateSource.
        if (auto* source = node->GetInParents<GameCreateSource>()) {
            match->GameCreationFunnel = source->GameSource;
        }
        Service<INavigationService>()->Navigate(
            Make<LexaroMatchStartNavigationModel>(Concat(_player.Value()->UserId), match),
            [self = Weak(this)](bool) {
                // The row becomes usable again whatever the navigation reports. It may be gone by
                // then, hence the weak pointer.
                if (self) self->_isBusy.Set(false);
            });
    }
    void InvitePlayer() {
        Service<IFacebookService>()->InviteSingle(
            _player.Value()->InviteToken, [self = Weak(this)](bool invited) {
                if (!self) return;
                // Cleared before the result is checked, so that the player can try again after an
                // invitation that wasn't sent.
                self->_isBusy.Set(false);
                if (!invited) return;
                self->_visualState.Set(VisualState::INVITE_COMPLETE);
                SocialPlayerEvent::Raise(self->_player.Value());
            });
    }

    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _displayName, _description, _joinDescription;
    ObservableList<Ref<LexaroLanguageModel>> _locales;
    Observable<VisualState> _visualState;
    Observable<bool> _isBusy;
    Observable<Action<>> _submit{{this, &SocialPlayerItemVM::Submit}};
};

}

void RegisterPlayerLists() {
    REGISTER_PARTS(SocialPlayerListVM, SocialPlayerItemVM);
}

}
