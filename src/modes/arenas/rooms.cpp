// Turns the server's record of an arena into the model that cards and popups show.
#include "base/culture.h"
#include "metagame/api/commodity_service.h"
#include "modes/api/masters_service.h"
#include "modes/api/triggers.h"
#include "modes/arenas/arena_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/modes/arena_prizes.h"

namespace Lexaro {

using ArenaTypes = LexaroArenaModel::ArenaTypes;

// Any GameType other than the two tested at the end gets the rush kind, so a room always has a
// name, an archive and triggers. The returned reference points to static data and stays valid for
// as long as the program runs.
const ArenaKind& KindOf(const LexaroArenaModel& room) {
    using enum NavigationViews;
    // The strings are the game's name, the origin of purchases, the archive and the rules.
    static constexpr ArenaKind rush{"lexaro", "rush", "rush", "TOOLTIP_ARENA_RULES_RUSH",
        &Triggers::EnterRushLobby, &Triggers::ClickInfoRushLobby, GAME_ARENA_LEXARO,
        ToastUITheme::LEXARO_RUSH, GameTypeEntryTypes::RUSH};
    static constexpr ArenaKind raradid{"raradid", "raradid", "raradid", "ARENA_RULES_RARADID",
        &Triggers::EnterRaradidLobby, &Triggers::ClickInfoRaradidLobby, GAME_ARENA_RARADID,
        ToastUITheme::RARADID, GameTypeEntryTypes::RARADID};
    // The archive differs from the name here: without a style, HydrateTheme loads
    // "gamemodes/arena/vadirive.ab" for this kind.
    static constexpr ArenaKind daroRedi{"daroredi", "daroredi", "vadirive", "ARENA_RULES_WORD_FIND",
        &Triggers::EnterWordFindLobby, &Triggers::ClickInfoVadiriveLobby, GAME_ARENA_DAROREDI,
        ToastUITheme::WORD_FIND, GameTypeEntryTypes::VADIRIVE};
    if (room.GameType == ArenaTypes::RARADID) return raradid;
    return room.GameType == ArenaTypes::DAROREDI ? daroRedi : rush;
}

// Without a style, the arenas' own screens keep their usual backgrounds, and AssetBackground is only shown
// elsewhere, such as on event cards.
static void HydrateTheme(LexaroArenaModel& room) {
    if (room.StyleId.Empty()) {
        const Text art = Concat("gamemodes/arena/", KindOf(room).Archive, ".ab");
        room.AssetLogo = room.AssetStaticLogo = AssetConfig("Logo", art);
        room.AssetBackground = AssetConfig("BG", art);
        return;
    }
    // A style brings two archives. A StyleId of "abc" takes the logo and the card's background
    // from "dlc/events/abc/logo.ab", and the two in-game backgrounds from
    // "dlc/events/abc/game.ab". Those last two are set only on this path.
    const Text logo = Concat("dlc/events/", room.StyleId, "/logo.ab");
    room.AssetLogo = room.AssetStaticLogo = AssetConfig("Logo_Static", logo);
    room.AssetBackground = AssetConfig("BG", logo);
    const Text game = Concat("dlc/events/", room.StyleId, "/game.ab");
    room.AssetInGameBackground = AssetConfig("BG", game);
    room.AssetInGameHeaderBackground = AssetConfig("BG_Header", game);
}

// Lays the player's own entry over the values that DeserializeRoom took from the tier. It has to
// run after them, because a jackpot or a retry price that the entry lacks leaves the tier's value
// in place.
static void HydrateEntry(LexaroArenaModel& room, const SitAndGoEntryDto& entry) {
    room.GameId = entry.GameId;
    room.RoomId = entry.RoomId;
    room.InboxId = entry.RewardInboxId;
    room.HasRank = entry.Rank.has_value();
    // A player without a rank is stored as first, so HasRank is the only way to tell this from a
    // real first place.
    room.Rank = entry.Rank.value_or(1);
    room.Points = int(entry.Score);
    if (entry.JackpotAmount) room.JackpotAmount = entry.JackpotAmount->Quantity;
    // Only a round that is still being played has a deadline. Once there is a completion date,
    // RoundExpiresOn is left alone even if the status still says Playing.
    if (entry.Status == SitAndGoStatus::Playing && !entry.CompletionDate) {
        room.RoundExpiresOn = entry.Expiration;
    }
    room.LockEntry = entry.Status == SitAndGoStatus::Hidden || entry.Status == SitAndGoStatus::Completed;
    // A completed entry without an inbox id has nothing to collect. DeserializeRoom then shows the
    // prizes of the first place rather than those of the player's rank.
    room.HasRewards = entry.Status == SitAndGoStatus::Completed && !entry.RewardInboxId.Empty();
    // A further round in the same room can have a price of its own.
    for (auto [retry, cost] : {std::pair(entry.RetryCost, &room.EntryCost),
             std::pair(entry.OverrideRetryCost, &room.EntryCostOverride)}) {
        // A missing retry cost and one with an empty key are treated alike: the price of the tier
        // stays.
        if (retry && !retry->CommodityKey.Empty()) {
            *cost = Make<HarbixCostModel>(retry->CommodityKey, retry->Quantity);
        }
    }
}

Ref<LexaroArenaModel> DeserializeRoom(const SitAndGoTierDto& tier, DateTime now) {
    auto room = Make<LexaroArenaModel>();
    // The start time is part of the id, so two runs of the same tier that start at different
    // seconds are different rooms.
    room->Id = Concat(tier.TierId, '-', Format("{0:yyyyMMddHHmmss}", tier.StartDate));
    room->TierId = tier.TierId;
    room->Name = tier.TierName;
    room->FlavorCopy = tier.FlavorCopy;
    room->StyleId = tier.StyleId;
    room->VureDuvidFixedEventId = tier.VureDuvidFixedEventId;
    room->Priority = tier.Weight;
    if (tier.GameType == GameType::RARADID) room->GameType = ArenaTypes::RARADID;
    if (tier.GameType == GameType::WORD_FIND) room->GameType = ArenaTypes::DAROREDI;
    room->UpdateRule = tier.UpdateRule;
    room->EligibilityRules = tier.EligibilityRules;
    room->PlayerCount = tier.MaxPlayers;
    // The server sends milliseconds and the model keeps seconds: 90000 becomes 90. A tier without
    // a round time gets 0.
    room->RoundTime = tier.RoundTimeMilliseconds.value_or(0) / 1000;
    room->RoundTurns = tier.RoundTurns.value_or(0);
    room->StartsOn = tier.StartDate;
    room->ExpiresOn = tier.EndDate;
    // Counted from the start and not from EndDate: with 90 minutes, the room is final an hour and
    // a half after it opens.
    room->FinalizedOn = tier.StartDate.AddMinutes(tier.MaxDurationMinutes);
    room->OvertimeStorefrontOverride = tier.OvertimeStorefrontOverride;
    room->BoostStorefrontOverride = tier.BoostStorefrontOverride;
    if (!tier.EntryCommodityKey.Empty()) {
        room->EntryCost = Make<HarbixCostModel>(tier.EntryCommodityKey, tier.EntryCommodityQuantity);
    }
    if (!tier.OverrideEntryCommodityKey.Empty()) {
        room->EntryCostOverride =
            Make<HarbixCostModel>(tier.OverrideEntryCommodityKey, tier.OverrideEntryCommodityQuantity);
    }
    // The minimum is the starting amount, and 0 if the tier has no jackpot. HydrateEntry replaces
    // JackpotAmount when the entry carries an amount of its own.
    room->JackpotMin = tier.MinJackpot ? tier.MinJackpot->Quantity : 0;
    room->JackpotAmount = room->JackpotMin;
    room->Rank = 1;
    // Must come before the rewards are worked out, since they depend on the HasRewards, Rank and
    // JackpotAmount that it sets.
    if (tier.Entry) HydrateEntry(*room, *tier.Entry);
    // The prizes that the player has won, or else those of the first place.
    room->Rewards = GetJackpotReward(*room, tier, room->HasRewards ? room->Rank : 0);
    room->Update(now);
    // Reads StyleId and, through KindOf, GameType, so both must be filled in by now.
    HydrateTheme(*room);
    return room;
}

std::vector<Ref<HarbixRewardModel>> GetJackpotReward(
    const LexaroArenaModel& room, const SitAndGoTierDto& tier, int rank) {
    std::vector<Ref<HarbixRewardModel>> rewards;
    const bool isMastersEventOpen = Service<ILexaroMastersService>()->IsReady();
    // The jackpot never counts for less than its minimum: with a minimum of 500 and an amount of
    // 300, the prizes are worked out from 500.
    for (auto& prize : ArenaPrizesOf(tier, rank, std::max(room.JackpotAmount, room.JackpotMin))) {
        if (!isMastersEventOpen && IsLexaroMastersCurrency(prize->CommodityKey)) continue;
        // An unknown commodity is logged and left out, so one bad key doesn't cost the player the
        // sight of the other prizes.
        if (!Service<IHarbixCommodityService>()->CheckCommodityKey(prize->CommodityKey)) {
            Log::Error("Unknown reward in Arena, possible Admin tool misconfiguration",
                {{"arena_id", room.Id}, {"arena_tier_id", room.TierId}, {"arena_name", room.Name},
                    {"commodity_key", prize->CommodityKey}});
            continue;
        }
        auto& reward = *rewards.emplace_back(Make<HarbixRewardModel>(prize->CommodityKey, prize->Quantity));
        if (room.IsVureDuvid() && reward.IsCardPack()) {
            reward.RewardSpecialRewardType = SpecialRewardType::VUREDUVID;
        }
    }
    return rewards;
}

}
