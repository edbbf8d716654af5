#include "social/inbox/inbox_service.h"

#include "app/popups/api/interruptions.h"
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
    all->HeaderEnabled = true;
    all->RewardsEnabled = true;
    all->MessagesEnabled = true;
    all->LiveEventsEnabled = true;
    all->TicketsEnabled = true;
    all->SocialEnabled = true;
    all->QuestsEnabled = true;
    all->InvitesEnabled = true;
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

// ---- The start ----

void InboxService::Init() {
    ClearPlayerData();
    _config = Settings::InboxSections();
    if (!_config) _config = InboxViewConfig::Default();
    _theme = Assets::Load<InboxThemeRepository>("globals/data/inbox/InboxThemeRepository");
    if (!_theme) Log().Error("InboxThemeRepository is missing: entries will have no pictures");
    _connections +=
        DomainEvents::RegisterDomainEventHandler<PrizeBoxPopupOpenedEvent>([this](auto&) { StopWaiting(); });
    // A link leads the player away from the claim.
    _connections +=
        DomainEvents::RegisterDomainEventHandler<DeepLinkProcessedEvent>([this](auto&) { ClaimComplete(); });
    _tickets->Init();
    Refresh(true);
    OnInitCallback();
}

// ---- The items ----

void InboxService::Refresh(bool force, Answer<Items> callback) {
    const bool isRecent = _lastRefreshTime && Time::Now() < *_lastRefreshTime + THROTTLE_REFRESH_SECONDS;
    if (_runningClaim || (isRecent && !force)) return callback(PrepareItems());
    _lastRefreshTime = Time::Now();
    _data->Refresh([this, data = Weak(_data.get()), oldItems = GetInbox(), callback = std::move(callback)] {
        if (!data) return;
        Items items = PrepareItems();
        // This compares objects. If anything has changed on the server, all items are new objects.
        const bool hasChanged = items != oldItems;
        // The streamlined game claims prizes automatically. The player has to read the other items, such as
        // messages and the results of arenas.
        if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
            const auto prizes = std::ranges::stable_partition(
                items, [](auto& item) { return item->Rewards.empty() || !item->CanCollectAll(); });
            ClaimPrizesAutomatically({prizes.begin(), prizes.end()});
            items.erase(prizes.begin(), prizes.end());
        }
        if (hasChanged) InboxUpdatedEvent::Raise();
        callback(items);
    });
}

IInboxService::Items InboxService::PrepareItems() {
    const Items items = GetInbox();
    int index = 0;
    for (auto& item : items) {
        item->Id = item->Id.OrIfEmpty(Concat(index));
        ++index;
        if (_theme) SetAppearance(*item);
    }
    return items;
}

// The arena may be over. If the item has a style, its pictures can still be found.
static void SetArenaPictures(InboxModel& item) {
    if (!item.StyleId.Empty()) {
        const Text archive = Concat("dlc/events/", item.StyleId, "/logo.ab");
        item.Image = AssetConfig("Logo_Static", archive);
        item.AssetBackground = AssetConfig("BG", archive);
        return;
    }
    const auto rooms = Service<ILexaroArenaService>()->GetRooms();
    const auto room = std::ranges::find(rooms, item.ArenaTierId, [](auto& room) { return room->TierId; });
    if (room != rooms.end()) item.Image = (*room)->AssetStaticLogo;
}

static void SetGameRoom(InboxModel& item) {
    if (item.GameRoomId.Empty()) {
        Log().Error("InboxService.HydrateGameRoom item.GameRoomId is null");
    } else {
        item.GameRoomModel = Service<IGameRoomsService>()->GetOrCreateGameRoom(item.GameRoomId);
    }
    if (item.GameRoomModel && !item.IsInvite) item.SubMessage = item.GameRoomModel->Name;
}

void InboxService::SetAppearance(InboxModel& item) {
    using enum InboxTemplateType;
    const InboxItemTheme& theme = _theme->GetTheme(item.TemplateType);
    item.Image = theme.InboxIcon;
    item.SortIndex = theme.SortIndex;
    if (item.TemplateType == QUEST && !item.StyleId.Empty()) {
        QuestModel quest;
        quest.StyleId = item.StyleId;
        QuestStyle::SetPictures(quest, false);
        item.Image = quest.LogoModel->LogoSprite;
        item.AssetBackground = quest.BackgroundSprite;
    }
    const bool showsPrize = item.TemplateType == CARD_PACK || item.TemplateType == UNCLAIMED_PRIZE_BOX;
    if (showsPrize && !item.Rewards.empty()) {
        if (const auto icon = item.Rewards[0]->GetIcon()) item.Image = *icon;
    }
    if (item.TemplateType == ARENA) SetArenaPictures(item);
    if (item.IsInvite || item.TemplateType == GAMEROOMS_MOTD) SetGameRoom(item);
}

Ref<InboxModel> InboxService::FindItem(const Text& inboxId) {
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
    Answer<Items> countTrophies = [start, end, callback = std::move(callback)](const Items& items) {
        int trophies = 0;
        for (auto& item : items) {
            if (!item->ArenaCreateDate) continue;
            const DateTime startDate = item->ArenaCreateDate->ToUniversalTime();
            if (start <= startDate && startDate <= end) trophies += item->ArenaTrophyQuantity;
        }
        callback(trophies);
    };
    if (allowCached && !GetInbox().empty()) {
        countTrophies(GetInbox());
    } else {
        Refresh(true, std::move(countTrophies));
    }
}

// ---- Claims ----

// If the player isn't waiting for the rewards, they may arrive during a match. Then they are shown after the
// match, or when the player opens the inbox during the match.
Routine InboxService::ShowRewards(bool isAwaited, Rewards rewards, Answer<> onSeen) {
    if (rewards.empty()) co_return onSeen();
    if (!isAwaited) {
        co_await Until([] {
            return !IsAtMatch() || Service<IPopupsService>()->CurrentPopupName() == "InboxPopupContent";
        });
    }
    // The streamlined game claims prizes automatically and doesn't show them. So a claim by the player is for
    // a chest that was left over. With INVENTORY, a message tells what was in it.
    const bool isLeftover = isAwaited && Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
    Service<IPrizeBoxService>()->Show(isLeftover ? PrizeBoxPlace::INVENTORY : PrizeBoxPlace::INBOX,
        std::move(rewards), [seen = std::move(onSeen)](const auto& shown) {
            // The inbox shows the player's currencies, so they must be right.
            if (!shown.IsSuccess()) Service<ILexaroProfileService>()->RefreshInventory();
            seen();
        });
}

bool InboxService::TryBeginClaim(Answer<>& callback) {
    if (_runningClaim) {
        callback();
        return false;
    }
    _runningClaim = Make<RunningClaim>();
    _runningClaim->callback = std::move(callback);
    return true;
}

Answer<> InboxService::ClaimEndCallback() {
    return [this, claim = Weak<RunningClaim>(_runningClaim), data = Weak(_data.get())] {
        if (claim) return ClaimComplete();
        // If another claim is running, its end counts for this one. Without `data`, the client has restarted.
        if (!data || _runningClaim) return;
        // The player has stopped waiting. If a chest wasn't opened, it must be listed again.
        _data->EndClaim();
        InboxUpdatedEvent::Raise();
    };
}

// Called when a popup with rewards opens, or when the claim ends. Such a popup shows the currencies itself:
// the inbox below it releases the header, and requests it again afterwards.
void InboxService::StopWaiting() {
    const bool wasRaised = _runningClaim && std::exchange(_runningClaim->isHeaderRaised, false);
    if (wasRaised) Service<IRewardService>()->RevertDisplayLayer();
    Service<ILoadingScreenService>()->StopLoading(this);
}

void InboxService::ClaimComplete() {
    if (!_runningClaim) return;
    StopWaiting();
    const Answer<> callback = std::move(_runningClaim->callback);
    _runningClaim = nullptr;
    _data->EndClaim();
    InboxUpdatedEvent::Raise();
    callback();
}

void InboxService::Claim(const Text& inboxId, Answer<> callback) {
    if (auto item = FindItem(inboxId)) return Claim(item, std::move(callback));
    auto pendingCallback = Make<Answer<>>(std::move(callback));  // empty once it was called
    Service<ILoadingScreenService>()->StartLoading(this, [pendingCallback] { (*pendingCallback)(); });
    Refresh(true, [self = Weak(this), inboxId, pendingCallback](const Items&) {
        if (!self || !*pendingCallback) return;  // the player has cancelled the loading screen
        Service<ILoadingScreenService>()->StopLoading(self.Get());
        if (auto item = self->FindItem(inboxId)) return self->Claim(item, std::move(*pendingCallback));
        Log::Warn("Inbox item not found", {{"inbox_id", inboxId}});
        (*pendingCallback)();
    });
}

void InboxService::Claim(const Ref<InboxModel>& item, Answer<> callback) {
    if (!TryBeginClaim(callback)) return;
    LogInfo().WithDimension("model_id", item->Id).Message("InboxService.Claim");
    switch (item->TemplateType) {
        case InboxTemplateType::ARENA: return ClaimArena(item);
        case InboxTemplateType::GAMEROOMS_INVITE: return ClaimGameRoomInvite(item);
        default: return ClaimDefault(item, false);
    }
}

void InboxService::ClaimDefault(const Ref<InboxModel>& item, bool chestsAndCardpacksOnly) {
    Service<IRewardService>()->SetDisplayLayer("BlackoutLoading");
    _runningClaim->isHeaderRaised = true;
    const bool hasChest = item->HasChest();
    auto styledReward =
        std::ranges::find(item->Rewards, false, [](auto& reward) { return reward->StyleId.Empty(); });
    const auto screen = hasChest ? LoadingScreenType::SERVER_CHEST : LoadingScreenType::SERVER;
    const Text style = !hasChest || styledReward == item->Rewards.end() ? Text() : (*styledReward)->StyleId;
    Service<ILoadingScreenService>()->StartLoading(this, {this, &InboxService::ClaimComplete}, screen, style);
    _data->Claim(
        item, [this, hasChest, chestsAndCardpacksOnly, end = ClaimEndCallback()](Rewards rewards) mutable {
            // For a chest, the loading screen stays until the popup with its rewards opens.
            if (!hasChest) Service<ILoadingScreenService>()->StopLoading(this);
            if (chestsAndCardpacksOnly) {
                std::erase_if(
                    rewards, [](auto& reward) { return !reward->IsChest() && !reward->IsCardPack(); });
            }
            _routines.Start(ShowRewards(bool(_runningClaim), std::move(rewards), std::move(end)));
        });
}

// The popup with the arena's results shows the other rewards. So only chests and card packs are left to show.
void InboxService::ClaimArena(const Ref<InboxModel>& item) {
    Service<ILexaroArenaService>()->ShowResults(
        *item, [this, claim = Weak<RunningClaim>(_runningClaim), data = Weak(_data.get()), item](bool shown) {
            if (claim && shown) return ClaimDefault(item, /*chestsAndCardpacksOnly=*/true);
            if (claim) return ClaimComplete();
            if (!shown || !data) return;
            // The player has followed a link before the results appeared, which has ended the claim. But now
            // the player has seen the rewards, so they are claimed.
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
        item->GameRoomId, [data = Weak(_data.get()), item, end = ClaimEndCallback()](bool joined) mutable {
            if (joined && data) {
                data->Claim(item, [end = std::move(end)](const Rewards&) { end(); });
            } else {
                end();
            }
        });
}

void InboxService::ClaimAll(const Items& items, Answer<> callback) {
    // Without a callback, nobody waits: the streamlined game claims prizes automatically, and the button for
    // card packs lets the player go on.
    const bool isAwaited = bool(callback);
    if (!TryBeginClaim(callback)) return;
    if (isAwaited) {
        Service<ILoadingScreenService>()->StartLoading(
            this, {this, &InboxService::ClaimComplete}, LoadingScreenType::SERVER);
    }
    _data->ClaimMultiple(items, [this, isAwaited, end = ClaimEndCallback()](Rewards rewards) mutable {
        Service<ILoadingScreenService>()->StopLoading(this);
        _routines.Start(ShowRewards(isAwaited && _runningClaim, std::move(rewards), std::move(end)));
    });
}

// Claims prizes automatically. If a prize is listed again after that, such as a chest that can't be opened,
// it waits for the player, or until it contains more. Otherwise, every refresh would claim it again.
void InboxService::ClaimPrizesAutomatically(Items prizes) {
    if (_runningClaim) return;
    auto idAndCount = [](const Ref<InboxModel>& item) {
        int count = 0;
        for (auto& reward : item->Rewards) count += reward->Quantity;
        return std::pair(item->Id, count);
    };
    std::set<std::pair<Text, int>> listedPrizes;
    for (auto& item : prizes) listedPrizes.insert(idAndCount(item));
    const auto previousPrizes = std::exchange(_listedPrizes, std::move(listedPrizes));
    std::erase_if(prizes, [&](auto& item) {
        return item->TemplateType == InboxTemplateType::CARD_PACK ||
            previousPrizes.contains(idAndCount(item));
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
        _routines.Start(ShowRewards(/*isAwaited=*/false, claimed.Data,
            [result, callback = std::move(callback)] { callback(result); }));
    });
}

}
