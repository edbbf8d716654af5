// The card of the match of the day. It disappears when the player starts that match.
#include "app/games/cards/game_card_kinds.h"
#include "app/games/api/game_card_service.h"
#include "app/games/cards/game_card_vm.h"
#include "app/games/cards/game_selection_panel.h"
#include "app/games/register.h"
#include "engine/parts.h"
#include "framework/mvvm/observable_list.h"
#include "metagame/api/commodity_model.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_events.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/settings.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

namespace {

// Asks the social service for the match, keeps it in _card, and puts that card into the list's
// cache whenever Init runs. Asking and listing are separate: Init sends no request, it lists what
// the last successful answer brought.
class MatchOfTheDayCardProvider final : public BaseGameCardData {
public:
    explicit MatchOfTheDayCardProvider(GameCardDataService& list) : BaseGameCardData(list) {
        _connections += DomainEvents::RegisterDomainEventHandler<SocialPlayerCacheClearedEvent>(
            [this](auto&) { RequestMatch(); });
        _connections += DomainEvents::RegisterDomainEventHandler<GameRemovedEvent>([this](auto&) {
            // The removed game may be today's match. If the player declined it, it can be started once more.
            if (!_card) {
                // The query's answers are cached for long, so it is marked dirty first; otherwise
                // the request could get the old answer without the match.
                Service<ISocialPlayerService>()->SetDirty(_query);
                RequestMatch();
            }
        });
        RequestMatch();
    }

    void Init() override {
        // Takes out earlier match cards first, so that running Init again doesn't list the match
        // twice.
        std::erase_if(_list.Cache, [](auto& card) { return card->Template == GameCardTemplates::MOTD; });
        if (_card && _list.Config().Shows(GameCardTemplates::MOTD)) _list.Cache.push_back(_card);
    }
    // Holds for the match card once the list has a PvP game under way against the same opponent.
    // It compares with UserID, which StoreMatch must therefore set.
    bool Filter(const GameCards& cards, const GameCardModelBase& card) override {
        return card.Template == GameCardTemplates::MOTD && std::ranges::any_of(cards, [&](auto& other) {
            auto game = other.template As<PvPGameCard>();
            return game && game->OpponentId == card.UserID && game->IsUnderWay();
        });
    }

private:
    void RequestMatch() {
        if (!_list.Config().Shows(GameCardTemplates::MOTD)) return;
        Service<ISocialPlayerService>()->Get(
            _query, [self = Weak(this)](const ISocialPlayerService::Friends& answer) {
                if (self && answer.IsSuccess()) self->StoreMatch(answer.Data.Items);
            });
    }
    void StoreMatch(const std::vector<Ref<FriendsModuleUser>>& players) {
        // Players without a User are passed over, since the card is built from it. If none fits,
        // _card becomes null, and the reload takes the old card off the list.
        auto match = std::ranges::find_if(players,
            [](auto& player) { return player->Source == FriendSource::MATCH_OF_THE_DAY && player->User; });
        _card = match == players.end() ? nullptr : Make<MOTDGameCard>();
        if (_card) {
            _card->Opponent = Make<LexaroPlayerModel>(*(*match)->User);
            _card->UserID = _card->Opponent->UserId;
            _card->Rewards = HarbixRewardModel::CreateRewards((*match)->Rewards);
        }
        Reload();
    }

    const FriendsQuery _query{FriendSortOrder::RECOMMENDED, 1, FriendFilters::MATCH_OF_THEDAY,
        FriendTraits::NONE, ExpirationCacheType::LONG_EXPIRATION};
    // Null until an answer brings a match. The handler of GameRemovedEvent asks again only while
    // it is null.
    Ref<MOTDGameCard> _card;
};

class HomeLobbyMOTDGameCardVM final : public ViewModel<HomeLobbyBaseGameCardModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _opponent, _opponentName, _goal, _rewards, _onClick);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // This view model works only for a MOTDGameCard, because the opponent and the rewards come
        // from it.
        auto card = Model()->GameCardModelBase.As<MOTDGameCard>();
        _opponent.Set(card->Opponent);
        _opponentName.Set(card->Opponent->DisplayName());
        _goal.Set(Settings::MatchOfTheDayPoints());
        _rewards.Update(card->Rewards, false);
    }
    void OnTap() {
        // Keeps its own reference, so the card stays alive even if the interaction replaces the
        // one in the model.
        const auto card = Model()->GameCardModelBase;
        TrackHomeLobbyTap(*card, card->HomeLobbyTemplate);
        Service<IGameCardService>()->HandleInteraction(card);
    }

    Observable<Ref<LexaroPlayerModel>> _opponent;
    Observable<Text> _opponentName;
    Observable<int> _goal;  // the points that win the prize
    ObservableList<Ref<HarbixRewardModel>> _rewards{true};
    Observable<Action<>> _onClick{{this, &HomeLobbyMOTDGameCardVM::OnTap}};
};

}

void AddMatchOfTheDayCard(GameCardKinds& kinds) {
    kinds.AddProvider(GameCardTemplates::MOTD,
        [](auto& list) { return std::make_unique<MatchOfTheDayCardProvider>(list); });
}

void RegisterMatchOfTheDayCard() {
    REGISTER_PARTS(HomeLobbyMOTDGameCardVM);
}

}
