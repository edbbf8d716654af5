#include "social/inbox/inbox_service.h"

#include "app/popups/api/moment.h"
#include "engine/app.h"
#include "engine/parts.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/quest_model.h"
#include "metagame/challenges/quest_service.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/streamline_service.h"
#include "platform/games/api/deep_link_service.h"
#include "social/api/game_rooms_service.h"
#include "social/api/records/game_rooms.h"
#include "social/inbox/inbox_config.h"

namespace Lexaro {

using Rewards = InboxDataModule::Rewards;

// ---- Configuration ----

RECORD(InboxViewConfig, HeaderEnabled = 1, RewardsEnabled = 2, MessagesEnabled = 3, LiveEventsEnabled = 4,
    TicketsEnabled = 5, SocialEnabled = 6, QuestsEnabled = 7, InvitesEnabled = 8);

Ref<InboxViewConfig> InboxViewConfig::Default() {
    auto all = Make<InboxViewConfig>();
    all->HeaderEnabled = all->RewardsEnabled = all->MessagesEnabled = all->LiveEventsEnabled = true;
    all->TicketsEnabled = all->SocialEnabled = all->QuestsEnabled = all->InvitesEnabled = true;
    return all;
}

void InboxItemTheme::Describe(PartFields& f) {
    PART_FIELDS(f, InboxItemTheme, StyleId, InboxIcon, SortIndex);
}

void InboxThemeRepository::Describe(PartFields& f) {
    PART_FIELDS(f, InboxThemeRepository, Default, Themes);
}

const InboxItemTheme& InboxThemeRepository::GetTheme(InboxTemplateType type) const {
    auto found = std::ranges::find(Themes, type, &InboxItemTheme::StyleId);
    if (found != Themes.end()) return *found;
    return type == InboxTemplateType::GAMEROOMS_MOTD ? GetTheme(InboxTemplateType::MOTD) : Default;
}

// ---- Its life ----

void InboxService::Init() {
    Forget();
    _config = Settings::InboxSections();
    if (!_config) _config = InboxViewConfig::Default();
    _theme = Assets::Load<InboxThemeRepository>("globals/data/inbox/InboxThemeRepository");
    if (!_theme) Log().Error("InboxThemeRepository is missing: entries will have no pictures");
    _connections +=
        DomainEvents::RegisterDomainEventHandler<PrizeBoxPopupOpenedEvent>([this](auto&) { StopWaiting(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<DeepLinkProcessedEvent>([this](auto&) { ClaimComplete(); });
    _tickets->Init();
    Refresh(true);
    OnInitCallback();
}

// ---- The items ----

void InboxService::Refresh(bool force, Answer<Items> callback) {
    if (_claiming || (!force && _lastRefresh && Time::Now() < *_lastRefresh + THROTTLE_REFRESH_SECONDS)) {
        return callback(Dressed());
    }
    _lastRefresh = Time::Now();
    _data->Refresh([this, data = Weak(_data.get()), before = GetInbox(), callback = std::move(callback)] {
        if (!data) return;
        Items items = Dressed();
        const bool hasChanged = items != before;  // also if more lies in an entry than before
        // prizes are taken by themselves; the rest is to be read, as is an arena's result
        if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
            const auto prizes = std::ranges::stable_partition(
                items, [](auto& item) { return item->Rewards.empty() || !item->CanCollectAll(); });
            TakePrizes({prizes.begin(), prizes.end()});
            items.erase(prizes.begin(), prizes.end());
        }
        if (hasChanged) InboxUpdatedEvent::Raise();
        callback(items);
    });
}

IInboxService::Items InboxService::Dressed() {
    const Items items = GetInbox();
    for (int index = 0; auto& item : items) {
        item->Id = item->Id.OrIfEmpty(Concat(index++));
        if (_theme) Dress(*item);
    }
    return items;
}

void InboxService::Dress(InboxModel& item) const {
    const InboxItemTheme& theme = _theme->GetTheme(item.TemplateType);
    item.Image = theme.InboxIcon;
    item.SortIndex = theme.SortIndex;
    if (item.TemplateType == InboxTemplateType::QUEST && !item.StyleId.Empty()) {
        QuestModel quest;
        quest.StyleId = item.StyleId;
        QuestStyle::Hydrate(quest, false);
        item.Image = quest.LogoModel->LogoSprite;
        item.AssetBackground = quest.BackgroundSprite;
    }
    const auto first = item.Rewards.empty() ? nullptr : item.Rewards[0];
    const bool showsPrize = item.TemplateType == InboxTemplateType::CARD_PACK ||
        item.TemplateType == InboxTemplateType::UNCLAIMED_PRIZE_BOX;
    if (showsPrize && first) item.Image = first->GetIcon() ? *first->GetIcon() : theme.InboxIcon;
    // as the room looked, which is over
    if (item.TemplateType == InboxTemplateType::ARENA && !item.StyleId.Empty()) {
        const Text art = Concat("dlc/events/", item.StyleId, "/logo.ab");
        item.Image = AssetConfig("Logo_Static", art);
        item.AssetBackground = AssetConfig("BG", art);
    } else if (item.TemplateType == InboxTemplateType::ARENA) {
        const auto rooms = Service<ILexaroArenaService>()->GetRooms();
        const auto room = std::ranges::find(rooms, item.ArenaTierId, [](auto& room) { return room->TierId; });
        if (room != rooms.end()) item.Image = (*room)->AssetStaticLogo;
    }
    if (item.IsInvite || item.TemplateType == InboxTemplateType::GAMEROOMS_MOTD) {
        if (item.GameRoomId.Empty()) {
            Log().Error("InboxService.HydrateGameRoom item.GameRoomId is null");
        } else {
            item.GameRoomModel = Service<IGameRoomsService>()->GetOrCreateGameRoom(item.GameRoomId);
        }
        if (item.GameRoomModel && !item.IsInvite) item.SubMessage = item.GameRoomModel->Name;
    }
}

Ref<InboxModel> InboxService::Find(const Text& inboxId) {
    for (auto& item : GetInbox()) {
        if (item->Id == inboxId) return item;
    }
    return nullptr;
}

bool InboxService::HasArenaItem() {
    return std::ranges::any_of(
        GetInbox(), [](auto& item) { return item->TemplateType == InboxTemplateType::ARENA; });
}

void InboxService::GetArenaTrophies(bool allowCached, DateTime start, DateTime end, Answer<int> callback) {
    Answer<Items> count = [start, end, callback = std::move(callback)](const Items& items) {
        int trophies = 0;
        for (auto& item : items) {
            if (!item->ArenaCreateDate) continue;
            const DateTime begun = item->ArenaCreateDate->ToUniversalTime();
            if (start <= begun && begun <= end) trophies += item->ArenaTrophyQuantity;
        }
        callback(trophies);
    };
    allowCached && !GetInbox().empty() ? count(GetInbox()) : Refresh(true, std::move(count));
}

// ---- Claims ----

// Whoever doesn't wait may have gone to play: he isn't to find a chest over his match, unless he has the inbox open there.
Routine InboxService::Show(bool isAwaited, Rewards rewards, Answer<> seen) {
    if (rewards.empty()) co_return seen();
    if (!isAwaited) {
        co_await Until([] {
            return !IsAtMatch() || Service<IPopupsService>()->CurrentPopupName() == "InboxPopupContent";
        });
    }
    // The plain game takes prizes by itself. What he opens there by hand are chests that were left to him, and he is told of what is in them.
    const bool isLeftover = isAwaited && Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
    Service<IPrizeBoxService>()->Show(isLeftover ? PrizeBoxPlace::INVENTORY : PrizeBoxPlace::INBOX,
        std::move(rewards), [seen = std::move(seen)](const auto& shown) {
            // the open inbox shows the purse
            if (!shown.IsSuccess()) Service<ILexaroProfileService>()->RefreshInventory();
            seen();
        });
}

bool InboxService::BeginClaim(Answer<>& callback) {
    if (_claiming) return callback(), false;
    _claiming = Make<Claiming>();
    _claiming->callback = std::move(callback);
    return true;
}

Answer<> InboxService::EndOfClaim() {
    return [this, claiming = Weak<Claiming>(_claiming), data = Weak(_data.get())] {
        if (claiming) return ClaimComplete();
        if (!data || _claiming) return;  // the next claim ends it, too
        _data->EndClaim();  // he has given up waiting, and a chest may not have been opened
        InboxUpdatedEvent::Raise();
    };
}

// A prize box shows the currencies itself; behind it the inbox gives the header up, and asks for it anew afterwards.
void InboxService::StopWaiting() {
    if (_claiming && std::exchange(_claiming->raisedHeader, false)) {
        Service<IRewardService>()->RevertDisplayLayer();
    }
    Service<ILoadingScreenService>()->StopLoading(this);
}

void InboxService::ClaimComplete() {
    if (!_claiming) return;
    StopWaiting();
    const Answer<> callback = std::move(std::exchange(_claiming, nullptr)->callback);
    _data->EndClaim();
    InboxUpdatedEvent::Raise();
    callback();
}

void InboxService::Claim(const Text& inboxId, Answer<> callback) {
    if (auto item = Find(inboxId)) return Claim(item, std::move(callback));
    auto waiting = Make<Answer<>>(std::move(callback));
    Service<ILoadingScreenService>()->StartLoading(this, [waiting] { (*waiting)(); });
    Refresh(true, [self = Weak(this), inboxId, waiting](const Items&) {
        if (!self || !*waiting) return;  // he has given up
        Service<ILoadingScreenService>()->StopLoading(self.Get());
        if (auto item = self->Find(inboxId)) return self->Claim(item, std::move(*waiting));
        Log::Warn("Inbox item not found", {{"inbox_id", inboxId}});
        (*waiting)();
    });
}

void InboxService::Claim(const Ref<InboxModel>& item, Answer<> callback) {
    if (!BeginClaim(callback)) return;
    LogInfo().WithDimension("model_id", item->Id).Message("InboxService.Claim");
    switch (item->TemplateType) {
        case InboxTemplateType::ARENA: return ClaimArena(item);
        case InboxTemplateType::GAMEROOMS_INVITE: return ClaimGameRoomInvite(item);
        default: return ClaimDefault(item, false);
    }
}

void InboxService::ClaimDefault(const Ref<InboxModel>& item, bool chestsAndCardpacksOnly) {
    Service<IRewardService>()->SetDisplayLayer("BlackoutLoading");
    _claiming->raisedHeader = true;
    const bool hasChest = item->HasChest();
    auto styled =
        std::ranges::find(item->Rewards, false, [](auto& reward) { return reward->StyleId.Empty(); });
    Service<ILoadingScreenService>()->StartLoading(this, {this, &InboxService::ClaimComplete},
        hasChest ? LoadingScreenType::SERVER_CHEST : LoadingScreenType::SERVER,
        !hasChest || styled == item->Rewards.end() ? Text() : (*styled)->StyleId);
    _data->Claim(item, [this, hasChest, chestsAndCardpacksOnly, end = EndOfClaim()](Rewards rewards) mutable {
        if (!hasChest) Service<ILoadingScreenService>()->StopLoading(this);  // else until the box is there
        if (chestsAndCardpacksOnly) {
            std::erase_if(rewards, [](auto& reward) { return !reward->IsChest() && !reward->IsCardPack(); });
        }
        _routines.Start(Show(bool(_claiming), std::move(rewards), std::move(end)));
    });
}

// The results show all that is loose.
void InboxService::ClaimArena(const Ref<InboxModel>& item) {
    Service<ILexaroArenaService>()->ShowResults(
        *item, [this, claiming = Weak<Claiming>(_claiming), data = Weak(_data.get()), item](bool shown) {
            if (claiming) return shown ? ClaimDefault(item, true) : ClaimComplete();
            if (!shown || !data) return;
            // a link came before the results: nobody waits any more, but he has seen his prizes
            data->Claim(item, [data](const Rewards&) {
                if (data) data->EndClaim();
            });
        });
}

void InboxService::ClaimGameRoomInvite(const Ref<InboxModel>& item) {
    Service<IGameRoomsService> rooms;
    if (item->IsInviteDeclined) {
        rooms->DeclineInvitation(item->GameRoomId);
        return ClaimDefault(item, false);
    }
    rooms->AcceptInvitation(
        item->GameRoomId, [data = Weak(_data.get()), item, end = EndOfClaim()](bool joined) mutable {
            if (joined && data) {
                data->Claim(item, [end = std::move(end)](const Rewards&) { end(); });
            } else {
                end();
            }
        });
}

void InboxService::ClaimAll(const Items& items, Answer<> callback) {
    const bool isAwaited = bool(callback);  // else the plain game takes them by itself
    if (!BeginClaim(callback)) return;
    if (isAwaited) {
        Service<ILoadingScreenService>()->StartLoading(
            this, {this, &InboxService::ClaimComplete}, LoadingScreenType::SERVER);
    }
    _data->ClaimMultiple(items, [this, isAwaited, end = EndOfClaim()](Rewards rewards) mutable {
        Service<ILoadingScreenService>()->StopLoading(this);
        _routines.Start(Show(isAwaited && _claiming, std::move(rewards), std::move(end)));
    });
}

// What comes back, as a chest that can't be opened does, waits for him, or until more has come to it: claimed at each refresh,
// it would never end.
void InboxService::TakePrizes(Items prizes) {
    if (_claiming) return;
    auto contents = [](const Ref<InboxModel>& item) {
        int count = 0;
        for (auto& reward : item->Rewards) count += reward->Quantity;
        return std::pair(item->Id, count);
    };
    std::set<std::pair<Text, int>> listed;
    for (auto& item : prizes) listed.insert(contents(item));
    const auto before = std::exchange(_taken, std::move(listed));
    std::erase_if(prizes, [&](auto& item) {
        return item->TemplateType == InboxTemplateType::CARD_PACK || before.contains(contents(item));
    });
    if (!prizes.empty()) ClaimAll(prizes, nullptr);
}

void InboxService::ClaimAll(Answer<> callback) {
    Items items = GetInbox();
    std::erase_if(items, [](auto& item) { return !item->CanCollectAll(); });
    std::ranges::reverse(items);
    ClaimAll(items, std::move(callback));
}

void InboxService::ClaimTickets(Answer<HarbixResponse<>> callback) {
    _tickets->Claim([this, callback = std::move(callback)](HarbixResponse<Rewards> claimed) mutable {
        const HarbixResponse<> result = claimed;
        _routines.Start(
            Show(false, claimed.Data, [result, callback = std::move(callback)] { callback(result); }));
    });
}

}
