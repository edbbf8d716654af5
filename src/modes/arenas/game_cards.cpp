// The cards of the arenas: one for each room, or a single locked card until the player's level opens them.
#include "app/games/cards/game_card_kinds.h"
#include "app/games/cards/game_selection_panel.h"
#include "engine/parts.h"
#include "framework/mvvm/view_model.h"
#include "metagame/api/level_up_service.h"
#include "modes/api/arena_models.h"
#include "modes/arenas/arena_service.h"
#include "modes/arenas/register.h"

namespace Lexaro {

namespace {

using enum GameCardTemplates;

// Keeps the arena cards in the list's cache in step with the rooms. An arena update, an expired
// room or a changed feature lock triggers Reload. Init starts from scratch and adds either one
// locked card or a card for each room, and Filter drops rooms that aren't open. In the lobby, the
// view model passes the room of a card on to its view.
class ArenasGameCardData final : public BaseGameCardData {
public:
    explicit ArenasGameCardData(GameCardDataService& list) : BaseGameCardData(list) {
        _connections +=
            DomainEvents::RegisterDomainEventHandler<LexaroArenaUpdateEvent>([this](auto&) { Reload(); });
        _connections +=
            DomainEvents::RegisterDomainEventHandler<RoomExpiredEvent>([this](auto&) { Reload(); });
        _connections +=
            DomainEvents::RegisterDomainEventHandler<FeatureLockEvent>([this](auto&) { Reload(); });
    }

    void Init() override {
        // Runs before the early returns, so that no arena card is left behind when the list is
        // offline or arenas are switched off. Only the two templates added here are removed.
        std::erase_if(_list.Cache,
            [](auto& card) { return card->Template == ARENA || card->Template == LOCKED_ARENAS; });
        if (!_list.IsOnline() || !_list.Config().ShowArena()) return;
        if (Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::ARENAS)) return AddLockedCard();
        for (auto& room : TheArenas()->GetRooms()) AddRoom(room);
    }
    // Only rooms that are open now keep their card.
    bool Filter(const GameCards&, const GameCardModelBase& card) override {
        // True takes a card off the list; the locked card and cards of other kinds stay.
        if (card.Template != ARENA) return false;
        auto& arena = dynamic_cast<const ArenaGameCard&>(card);
        if (arena.GameState != ArenaGameStates::ACTIVE) return true;
        // By server time, a card goes at the very moment of TimerExpire; without one it stays.
        return arena.TimerExpire && *arena.TimerExpire <= Clock::Instance()->ServerTime();
    }

private:
    void AddLockedCard() {
        if (!_list.Config().Shows(LOCKED_ARENAS)) return;
        auto& card = *_list.Cache.emplace_back(Make<StaticGameCard>());
        card.Id = "ARENA";
        card.Template = LOCKED_ARENAS;
        card.HomeLobbyTemplate = HomeLobbyCards::LOCKED_ARENAS;
        card.Locked = true;
    }
    void AddRoom(const Ref<LexaroArenaModel>& room) {
        auto card = Make<ArenaGameCard>();
        card->Id = room->Id;
        card->Room = room;
        // Converted by number, so the values of both enums have to match.
        card->GameState = ArenaGameStates(int(room->GameState));
        card->TimerExpire = room->ExpiresOn;
        card->SecondarySortIndex = room->SortIndex;
        _list.Cache.push_back(card);
    }
};

class HomeLobbyArenaGameCardVM final : public ViewModel<HomeLobbyBaseGameCardModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _room);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // Any other kind of card leaves the former room in place.
        if (auto card = Model()->GameCardModelBase.As<ArenaGameCard>()) _room.Set(card->Room);
    }
    Observable<Ref<LexaroArenaModel>> _room;
};

}

void AddArenaGameCards() {
    Service<GameCardKinds>()->AddProvider(
        ARENA, [](auto& list) { return std::make_unique<ArenasGameCardData>(list); });
}

void RegisterArenaGameCards() {
    REGISTER_PARTS(HomeLobbyArenaGameCardVM);
}

}
