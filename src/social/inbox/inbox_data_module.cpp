/*
 * Turns the server's list of unclaimed rewards into inbox items, and claims those items. Refresh
 * stores the answer and its version, and HydrateInbox builds the items from it if the version has
 * changed. A claim first withholds its items by id, so that an answer arriving meanwhile doesn't
 * list them again, and ApplyClaimResult then drops them or puts them back. Chests among the
 * claimed rewards stay hidden until EndClaim, which also resets the version so that the next
 * Refresh rebuilds the list. The tickets of a subscriber are separate: they are one number, and
 * setting it raises an event.
 */
#include "social/inbox/inbox_data_module.h"

#include "base/json.h"
#include "base/numbers.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/errors_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/inbox_routes.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/api/records/community_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/errors.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/play/api/records/game.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

using Requests = Service<INetworkRequestService>;
using Rewards = InboxDataModule::Rewards;

// A failed answer may come without an error. Then the log entry has an empty text.
static void LogFailure(const char* what, const Ref<Error>& error) {
    Log::Error(what, {{"response_error", error ? error->Message : Text()}});
}

// ---- Creating items ----

namespace {

// The extra data that an entry carries as JSON text. CreateItem copies most of it into the item.
struct RewardInboxMetadata : Record {
    int AvatarId = 0, TierId = 0, TrophyQuantity = 0, LeagueTierId = 0;
    Text RoomId, TierName, GameRoomId;
    // It matters whether these are present. Without RoomCreateDate the item gets no arena date,
    // and without GrantDate the currencies in its chests stay as they are.
    std::optional<DateTime> RoomCreateDate, GrantDate;
    Text RunningEventAtGrantDate;  // the key of the event's currency

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(RewardInboxMetadata, AvatarId = 1, RoomId = 2, TierId = 3, TierName = 4, TrophyQuantity = 5,
    RoomCreateDate = 6, LeagueTierId = 7, GrantDate = 8, RunningEventAtGrantDate = 9, GameRoomId = 10);

// If the metadata can't be read, the player still gets the reward.
Ref<RewardInboxMetadata> MetadataOf(const LexaroRewardInboxEntryModel& entry) {
    Ref<RewardInboxMetadata> metadata;
    try {
        if (!entry.Metadata.Empty()) metadata = FromJson<RewardInboxMetadata>(entry.Metadata.View());
    } catch (const Exception& failure) {
        Log::Error(failure, {{"inbox_id", entry.RewardId}});
    }
    // The result isn't null: empty text, a failure and a null from the parser all lead to a record
    // with default values. So CreateItem reads it without a check.
    return metadata ? metadata : Make<RewardInboxMetadata>();
}

// Compares the whole name. A missing or unknown type gives DEFAULT, so a new kind of item from the
// server still appears. The result also decides whether CreateItem treats the item as an
// invitation and whether Claim asks for the league bonus.
InboxTemplateType TemplateOf(const Ref<RewardInboxItemTypeV2>& itemType) {
    using enum InboxTemplateType;
    static constexpr std::pair<std::string_view, InboxTemplateType> templates[] = {
        {"ReferralIncentive", AVATAR},
        {"FacebookConnectIncentive", FACEBOOK},
        {"SitAndGo", ARENA},
        {"LeagueReward", LEAGUE},
        {"DailyPointsChest", DAILY},
        {"MatchOfTheDayIncentive", MOTD},
        {"CustomerService", CUSTOMER_SERVICE_CREDIT},
        {"Offerwall", ADS_REWARD},
        {"ChallengeCompleted", QUEST},
        {"ChallengeMilestoneCompleted", QUEST},
        {"UnclaimedPrizeBoxes", UNCLAIMED_PRIZE_BOX},
        {"WelcomePack", FREE_WELCOME_GIFT},
        {"DailyPuzzleDailyPointsChest", DAILY_PUZZLE_EXTRA_REWARD},
        {"UnclaimedLexaroMastersTiles", LEXARO_MASTERS_TILE},
        {"UnclaimedCardPacks", CARD_PACK},
        {"GameRoomMatchOfTheDay", GAMEROOMS_MOTD},
        {"GameRoomInvite", GAMEROOMS_INVITE},
    };
    for (auto& [name, type] : templates) {
        if (itemType && itemType->InternalValue.View() == name) return type;
    }
    return DEFAULT;
}

// A chest can contain the currency of an event: the event that ran when the chest was won. If there was none,
// the currency is removed from the chest.
void HandleLexaroMastersCurrency(HarbixRewardModel& reward, const Text& currency) {
    auto isMasters = [](auto& line) { return IsLexaroMastersCurrency(line->CommodityKey); };
    auto sharedMetadata = reward.Metadata.As<PrizeBoxMetadata>();
    // Most of the work is skipped if no line of the loot is affected, so the metadata is copied
    // just when it has to change.
    if (!sharedMetadata || std::ranges::none_of(sharedMetadata->Loot, isMasters)) return;
    // The metadata is held by reference, so a change in place would reach everything else that
    // holds it. The reward gets a changed copy instead.
    auto ownMetadata = DeepCopy(sharedMetadata);
    // This comes before the loop, so that no line can get an empty key. With a currency, the loop
    // gives its key to each matching line and leaves other loot, such as gems, alone.
    if (currency.Empty()) std::erase_if(ownMetadata->Loot, isMasters);
    for (auto& line : ownMetadata->Loot) {
        if (isMasters(line)) line->CommodityKey = currency;
    }
    reward.Metadata = ownMetadata;
}

// Whether the inbox leaves out an item, for example an invitation while game rooms are switched off.
bool SkipInbox(const InboxModel& item) {
    // Invitations must be checked first: CreateItem gives them no rewards, so the next rule would
    // drop them.
    if (item.IsInvite) return !Service<IGameRoomsService>()->IsConfigEnabled();
    // This also drops an item that had rewards, if CreateItem removed them all for lack of a
    // picture.
    if (item.Rewards.empty()) return !item.IsMessage;
    // Without the collections feature, one card pack hides the whole item, even if it has other
    // rewards too.
    return !Service<ICollectionsService>()->FeatureEnabled() &&
        std::ranges::any_of(item.Rewards, [](auto& reward) { return reward->IsCardPack(); });
}

// Parse returns a list for each line, so the number of rewards can differ from the number of
// lines.
Rewards ParseRewards(const std::vector<Ref<GrantedRewardDto>>& granted, bool hasLeagueBonus) {
    Rewards rewards;
    for (auto& line : granted) {
        auto parsed = HarbixRewardModel::Parse(
            line->CommodityKey, line->Quantity, line->CommodityInstanceIds, hasLeagueBonus);
        std::ranges::move(parsed, std::back_inserter(rewards));
    }
    return rewards;
}

}

// Builds a new object on each call. InboxService compares objects to find out whether the inbox
// has changed, so call this just when an item really needs to be replaced.
Ref<InboxModel> InboxDataModule::CreateItem(const LexaroRewardInboxEntryModel& entry) {
    const auto details = MetadataOf(entry);
    auto item = Make<InboxModel>();
    item->Id = entry.RewardId;
    item->TemplateType = TemplateOf(entry.ItemType);
    item->IsInvite = item->TemplateType == InboxTemplateType::GAMEROOMS_INVITE;
    item->Message = entry.Title.OrIfEmpty(details->TierName);
    item->CreatedOn = entry.Created;
    item->StyleId = entry.StyleId;
    item->IsMessage = entry.ItemType && entry.ItemType->InternalValue == "Message";
    if (entry.LexaroLedgerEntryType) {
        // The entry's type is converted to LedgerEntryType by writing it as JSON and reading it
        // back.
        item->LedgerType = FromJson<LedgerEntryType>(ToJson(entry.LexaroLedgerEntryType));
    }

    const bool refersToPlayer =
        item->TemplateType == InboxTemplateType::AVATAR || item->IsMessage || item->IsInvite;
    // For these items the avatar is in ReferenceId, for the others it is in the metadata. If the
    // reference doesn't parse as a number, the avatar is 0.
    item->AvatarId =
        refersToPlayer ? ParseNumber<int>(entry.ReferenceId.View()).value_or(0) : details->AvatarId;
    item->ArenaInstanceId = details->RoomId;
    item->ArenaTierId = details->TierId;
    item->ArenaTrophyQuantity = details->TrophyQuantity;
    // Local time is kept here. InboxService::GetArenaTrophies converts it back to UTC before it
    // compares dates.
    if (details->RoomCreateDate) item->ArenaCreateDate = details->RoomCreateDate->ToLocalTime();
    item->LeagueTierId = details->LeagueTierId;
    item->GameRoomId = details->GameRoomId;

    if (!item->IsInvite) item->Rewards = HarbixRewardModel::CreateRewards(entry.Rewards);
    // Rewards without a picture can't be shown.
    std::erase_if(item->Rewards, [](auto& reward) {
        // Either picture is enough. A themed coin with a valid icon stays even while its own
        // picture isn't loaded, and GetInbox tries again later.
        const bool hasIcon = reward->IconConfig && reward->IconConfig->IsValid();
        return !hasIcon && !reward->CompressedImageDto;
    });
    for (auto& reward : item->Rewards) {
        // An empty currency means that no event ran, and removes loot. Without a grant date that
        // can't be concluded, so the chest is left alone.
        if (details->GrantDate) HandleLexaroMastersCurrency(*reward, details->RunningEventAtGrantDate);
    }
    return item;
}

// ---- The list ----

void InboxDataModule::HydrateInbox() {
    // Needs _lastAnswer, which Refresh sets just before the call. All items are replaced by new
    // objects.
    _items.clear();
    for (auto& entry : _lastAnswer->UnclaimedRewards) {
        if (!entry) continue;
        // The server may still list an item whose claim is under way, and it lists a chest from a
        // claimed item as an item of its own. Neither may appear before the claim has ended.
        const bool isHidden =
            _idsBeingClaimed.contains(entry->RewardId) || _unopenedChestIds.contains(entry->RewardId);
        if (isHidden) continue;
        if (auto item = CreateItem(*entry); !SkipInbox(*item)) _items.push_back(item);
    }
}

InboxDataModule::Items InboxDataModule::GetInbox() {
    // The picture of a coin may have been loaded since the item was created.
    auto lacksPicture = [](auto& reward) { return reward->IsThemedCoin() && !reward->CompressedImageDto; };
    for (auto& item : _items) {
        if (std::ranges::none_of(item->Rewards, lacksPicture)) continue;
        auto entry = std::ranges::find_if(
            _lastAnswer->UnclaimedRewards, [&](auto& entry) { return entry && entry->RewardId == item->Id; });
        // The new item replaces the old one in _items, without the appearance that InboxService
        // gave it, so PrepareItems has to set that again. _lastAnswer can't be null here, since
        // items get into the list just when there is an answer.
        if (entry != _lastAnswer->UnclaimedRewards.end()) item = CreateItem(**entry);
    }
    return _items;
}

void InboxDataModule::Refresh(Answer<> callback) {
    Requests()->SendNetworkRequest(Api::ListInboxSince(_version),
        [self = Weak(this), callback = std::move(callback)](const auto& answer) {
            if (!self) return;
            if (answer->IsSuccess && answer->Data) {
                self->_lastAnswer = answer->Data;
                const Text oldVersion = std::exchange(self->_version, answer->Data->Version);
                // With the same version, the items stay the same objects, and InboxService sees no
                // change. For example, going from "" to "7" rebuilds the list, and a second "7"
                // keeps it.
                if (oldVersion != answer->Data->Version) self->HydrateInbox();
            } else if (answer->Error) {
                // An empty version makes the next successful answer count as a change, so the
                // items are rebuilt for the new session.
                if (Errors::Sessions::SessionTokenInvalid.Is(answer->Error)) self->_version = "";
                if (!IErrorsService::IsBanRelatedError(answer->Error->ErrorCode)) {
                    LogFailure("InboxDataModule.Refresh", answer->Error);
                }
            }
            // Runs after a failure too, without telling the caller. The inbox then still has its
            // previous items.
            callback();
        });
}

// ---- Claims ----

void InboxDataModule::HideWhileClaiming(const Items& items) {
    // The ids must outlast the removal below: HydrateInbox checks them if a refresh rebuilds the
    // list during the claim.
    for (auto& item : items) _idsBeingClaimed.insert(item->Id);
    std::erase_if(_items, [this](auto& item) { return _idsBeingClaimed.contains(item->Id); });
}

void InboxDataModule::ApplyClaimResult(const Items& items, bool isClaimed) {
    for (auto& item : items) {
        // An item that occurs twice in the list is handled once, because the second erase finds
        // nothing. So a failed claim can't put it back twice.
        const bool wasWithheld = _idsBeingClaimed.erase(item->Id) > 0;
        if (!wasWithheld || !_lastAnswer) continue;
        auto isEntry = [&](auto& entry) { return entry && entry->RewardId == item->Id; };
        if (isClaimed) {
            std::erase_if(_lastAnswer->UnclaimedRewards, isEntry);
        } else if (std::ranges::any_of(_lastAnswer->UnclaimedRewards, isEntry)) {
            // The item returns, at the end of the list, if the latest answer still has it. A
            // refresh during the claim may have shown that it is gone.
            _items.push_back(item);
        }
    }
    // Perhaps the server has granted the rewards, and only its answer was lost. The inbox shows the player's
    // currencies, so they must be right.
    if (!isClaimed) Service<ILexaroProfileService>()->RefreshInventory();
}

// Must run before the next HydrateInbox, or the chest would appear in the inbox before its rewards
// are shown.
Rewards InboxDataModule::RememberChests(Rewards rewards) {
    for (auto& reward : rewards) {
        if (reward->IsChest()) _unopenedChestIds.insert(reward->PrizeBoxId);
    }
    return rewards;
}

void InboxDataModule::EndClaim() {
    const auto opened = std::exchange(_unopenedChestIds, {});
    // If there was no chest, the version stays, and the next Refresh can keep the items. If there
    // was one, HydrateInbox has skipped it, and the same version again wouldn't bring it back.
    if (!opened.empty()) _version = "";  // makes the next Refresh create all items again
}

void InboxDataModule::Claim(const Ref<InboxModel>& item, Answer<Rewards> callback) {
    HideWhileClaiming({item});
    item->IsCollected = true;
    // The rewards are parsed with the league bonus for these two kinds. ClaimMultiple parses
    // without it, whatever its items are.
    const bool hasLeagueBonus =
        item->TemplateType == InboxTemplateType::LEAGUE || item->TemplateType == InboxTemplateType::ARENA;
    Requests()->SendNetworkRequest(Api::ClaimInboxItem(item->Id),
        [self = Weak(this), item, hasLeagueBonus, callback = std::move(callback)](
            const auto& answer) mutable {
            if (!self) return;
            const bool isClaimed = answer->IsSuccess && answer->Data;
            item->IsCollected = isClaimed;
            Rewards rewards;
            if (isClaimed) {
                rewards = self->RememberChests(ParseRewards(answer->Data->RewardsReceived, hasLeagueBonus));
                const bool mayBeEmpty = item->IsInvite || item->IsMessage;
                if (rewards.empty() && !mayBeEmpty) Log::Warn("InboxDataModule.Claim No Rewards");
            } else {
                LogFailure("InboxDataModule.Claim", answer->Error);
            }
            // The result is applied before the refresh, so that a failed item is no longer
            // withheld when the list is rebuilt. The callback waits for that refresh, and gets the
            // rewards even if the refresh fails.
            self->ApplyClaimResult({item}, isClaimed);
            self->Refresh([rewards, callback = std::move(callback)] { callback(rewards); });
        });
}

// One request covers all items, so they succeed or return together. Unlike Claim, this calls back
// without a refresh.
void InboxDataModule::ClaimMultiple(const Items& items, Answer<Rewards> callback) {
    if (items.empty()) {
        Log::Warn("InboxDataModule.ClaimMultiple No Claims");
        return callback(Rewards());
    }
    HideWhileClaiming(items);
    auto request = Make<ClaimMultipleRewardsRequest>();
    for (auto& item : items) request->InboxIds.push_back(item->Id);
    Requests()->SendNetworkRequest(Api::ClaimInboxItems(request),
        [self = Weak(this), items, callback = std::move(callback)](const auto& answer) {
            if (!self) return;
            const bool isClaimed = answer->IsSuccess && answer->Data;
            Rewards rewards;
            if (isClaimed) {
                rewards = self->RememberChests(
                    ParseRewards(answer->Data->RewardsReceived, /*hasLeagueBonus=*/false));
                if (rewards.empty()) Log::Warn("InboxDataModule.Inbox_ClaimMultiple No Rewards");
            } else {
                LogFailure("InboxDataModule.Inbox_ClaimMultiple", answer->Error);
            }
            self->ApplyClaimResult(items, isClaimed);
            callback(rewards);
        });
}

// ---- Tickets ----

void InboxSubscriberModule::Init() {
    // Shown until the server has answered. This program never saves a number, so it is usually 0.
    SetTickets(PlayerPrefsProxy::GetInt("InboxSubscriberModule"));
    Get(nullptr);
}

// Both Get and Claim change the number through here, so listeners hear of it. The event is raised
// even if the number is the same.
void InboxSubscriberModule::SetTickets(int count) {
    _tickets = count;
    InboxSubscriberEvent::Raise(_tickets);
}

void InboxSubscriberModule::Get(Answer<HarbixResponse<int>> callback) {
    Requests()->SendNetworkRequest(Api::ListSubscriberTickets(),
        [self = Weak(this), callback = std::move(callback)](const auto& answer) {
            if (!self) return;
            if (answer->IsSuccess && answer->Data) {
                const Ref<Prize> prize = answer->Data->Reward;
                // A successful answer without a prize, or with a prize other than tickets, means
                // 0. A failed request leaves the number alone.
                self->SetTickets(prize && prize->CommodityKey == "Tickets" ? prize->Quantity : 0);
            }
            // The response joins the current number with the outcome of the request. If 5 tickets
            // were known and the request fails, the caller gets 5 together with the failure.
            callback(HarbixResponse<int>(self->_tickets, HarbixResponse<>(answer)));
        });
}

void InboxSubscriberModule::Claim(Answer<HarbixResponse<Rewards>> callback) {
    Requests()->SendNetworkRequest(Api::ClaimSubscriberTickets(),
        [self = Weak(this), callback = std::move(callback)](const auto& answer) {
            if (!self) return;
            Rewards rewards;
            if (answer->IsSuccess && answer->Data) {
                for (auto& line : answer->Data->Rewards) {
                    auto& reward =
                        *rewards.emplace_back(Make<HarbixRewardModel>(line->CommodityKey, line->Quantity));
                    if (!line->CommodityInstanceIds.empty()) {
                        // A reward holds one box id, so the first is taken.
                        reward.PrizeBoxId = line->CommodityInstanceIds[0];
                    }
                }
                // The number drops to 0 after a successful claim, before the callback runs. After
                // a failure it stays, and the callback gets an empty list with the failed outcome.
                self->SetTickets(0);
            }
            callback(HarbixResponse<Rewards>(rewards, HarbixResponse<>(answer)));
        });
}

}
