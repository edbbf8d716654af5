/*
 * Keeps the players' charms in the table charms and matches them with the variants in charms.json.
 * A row is either kept, waiting for its activation, or active; `until` is the deadline in the
 * first case and the end of the effect in the second. Tokens come in through GrantCharms as kept
 * rows, ActivateStoredCharm turns one into active time, and ActiveCharm tells other code what is
 * in force. Reads go through CharmsOf, which drops what has run out. The commodities and the
 * platform's buffs are further views of the same variants.
 */
#include "server/economy/charms.h"

#include "app/startup/api/records/settings.h"
#include "base/encoding.h"
#include "base/hash.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/api/records/buff_routes.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/modes/charm_rules.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/economy/adverts.h"
#include "server/modes/calendar.h"

namespace Lexaro::Server {

namespace {

using Charms = std::vector<Ref<UserCharmDto>>;

// The token "Charm.NoAds.2h" stands for the variant "BF.Charms.NoAds.2h": VariantOfToken and
// TokenOfVariant swap one prefix for the other.
constexpr std::string_view TokenPrefix = "Charm.", VariantPrefix = "BF.Charms.";
const TimeSpan StorageTime = TimeSpan::FromDays(14);  // if the player doesn't activate it

void CheckCharms(CharmVariantsManifestResponse& file) {
    for (auto& charm : file.CharmVariants) {
        // Later code cuts off the prefix by its length and calls Duration.value() without a test;
        // this check at loading is what allows it.
        const bool isComplete =
            charm->Id.View().starts_with(VariantPrefix) && charm->Buff && charm->Buff->Duration;
        if (isComplete) continue;
        throw FormatError(Concat(
            charm->Id, ": a charm needs an Id such as BF.Charms.NoAds.2h, and a Buff with a Duration"));
    }
}

const Content<CharmVariantsManifestResponse> charmsFile{"charms.json", CheckCharms};

std::string_view WithoutDuration(const Text& id) {
    // "BF.Charms.NoAds.2h" gives "BF.Charms.NoAds". The result points into the text of `id`, and
    // mustn't outlive it.
    return id.View().substr(0, id.View().rfind('.'));
}

// If an update has changed the durations of a kind of charm, older ones count as the
// first variant of that kind.
Ref<CharmVariantDto> FindVariant(const Text& id) {
    const auto& variants = charmsFile->CharmVariants;
    auto found = std::ranges::find(variants, id, [](auto& variant) { return variant->Id; });
    // If the file lists NoAds.1h before NoAds.3h, a stored BF.Charms.NoAds.2h becomes the 1h
    // variant. The exact match is tried first, as otherwise 3h would turn into 1h, too.
    if (found == variants.end()) {
        found = std::ranges::find(
            variants, WithoutDuration(id), [](auto& variant) { return WithoutDuration(variant->Id); });
    }
    return found == variants.end() ? nullptr : *found;
}

Ref<CharmVariantDto> VariantOfToken(const Text& token) {
    return FindVariant(Concat(VariantPrefix, token.View().substr(TokenPrefix.size())));
}
Text TokenOfVariant(const CharmVariantDto& variant) {
    return Concat(TokenPrefix, variant.Id.View().substr(VariantPrefix.size()));
}

Charms CharmsOf(Database& database, int userId) {
    Charms charms;
    // The order by id puts the newest charm last, on which GiveDebugCharm relies. Charms that have
    // run out are passed over, not deleted.
    for (auto& row :
        database.Run("SELECT id, variant, active, until FROM charms WHERE user = ? AND until > ? ORDER BY id",
            {userId, Now().Ticks()})) {
        auto charm = Make<UserCharmDto>();
        charm->InboxRewardId = row[0].ToText();
        charm->CharmVariant = FindVariant(row[1].ToText());
        charm->IsActive = row[2].To<int>();
        charm->Expiration = DateTime(row[3].To<int64_t>(), DateTimeKind::Utc);
        // A charm whose kind is gone from charms.json is left out, so callers can use CharmVariant
        // without a test.
        if (charm->CharmVariant) charms.push_back(charm);
    }
    return charms;
}

Ref<UserCharmDto> FindCharm(Database& database, int userId, Callee<bool(const UserCharmDto&)> matches) {
    for (auto& charm : CharmsOf(database, userId)) {
        if (matches(*charm)) return charm;
    }
    return nullptr;
}

// For a kept charm, `duration` is the time in which it can be activated, not the time that it will
// last.
void InsertCharm(
    Database& database, int userId, const CharmVariantDto& variant, bool active, TimeSpan duration) {
    database.Run("INSERT INTO charms (user, variant, active, until) VALUES (?, ?, ?, ?)",
        {userId, variant.Id, int(active), (Now() + duration).Ticks()});
}

Ref<Response> SendCharms(Charms charms) {
    auto answer = Make<UserCharmsResponse>();
    answer->UserCharms = std::move(charms);
    return Response::Success<UserCharmsResponse>(answer);
}

// Activates a charm. If one of its group is active already, that one lasts longer.
Ref<Response> ActivateCharm(Call& call, const CharmVariantDto& variant, TimeSpan duration) {
    const auto active = ActiveCharm(call.database, call.userId, variant.Buff->Group);
    if (active && !AreCharmsCompatible(*active->CharmVariant, variant)) {
        return Response::Failure(LexaroErrors::Charms::ActivateIncompatibleCharms);
    }
    if (active) {
        // The running charm keeps its row and its variant; just its end moves. With 20 minutes
        // left, a charm of 30 minutes makes 50. So activation doesn't give a group a second active
        // charm.
        call.database.Run(
            "UPDATE charms SET until = until + ? WHERE id = ?", {duration.Ticks(), active->InboxRewardId});
    } else {
        InsertCharm(call.database, call.userId, variant, /*active=*/true, duration);
    }
    // The profile has its own end of the time without adverts, which must grow along with the
    // charm.
    if (variant.Buff->Group == "NoAds") GrantNoAds(call.database, call.userId, duration);
    return SendCharms({ActiveCharm(call.database, call.userId, variant.Buff->Group)});
}

// Activates a charm that the player has kept. After a video it lasts longer.
template <bool AfterVideo>
Ref<Response> ActivateStoredCharm(Call& call) {
    // CharmsOf asks for the caller's charms alone, so the id of somebody else's charm isn't found.
    const auto token = FindCharm(call.database, call.userId,
        [&](auto& charm) { return !charm.IsActive && charm.InboxRewardId == call.pathArguments[0]; });
    if (!token) return Response::Failure(Errors::General::EntityNotFound);
    // The full time of the variant, however much of the storage time is left.
    TimeSpan duration = token->CharmVariant->Buff->Duration.value();
    if (AfterVideo) {
        const auto mapping = Settings::CharmsRewardedVideoExtensionMapping();
        duration = duration +
            CalculateCharmExtendedDurationWithVideoAd(mapping, *token->CharmVariant).value_or(TimeSpan());
    }
    auto answer = ActivateCharm(call, *token->CharmVariant, duration);
    // Deleted only after success: if an incompatible charm is active, the player keeps this one
    // for later.
    if (answer->IsSuccess) call.database.Run("DELETE FROM charms WHERE id = ?", {token->InboxRewardId});
    return answer;
}

Ref<Response> GetManifest(Call& call) {
    auto manifest = charmsFile.Copy();
    // The hash is made from the whole list, before it may be emptied below. An empty list with the
    // same version tells the client that nothing has changed.
    manifest->Version = HexLower(Md5(Pack(*manifest)));
    if (std::ranges::count(call.pathArguments, manifest->Version)) manifest->CharmVariants.clear();
    return Response::Success<CharmVariantsManifestResponse>(manifest);
}

// For developers: gives the player a charm, which is active at once or kept.
template <bool Active>
Ref<Response> GiveDebugCharm(Call& call) {
    if (!Settings::DeveloperCommandsEnabled() && !Settings::InventoryAdjustMayCredit()) {
        return Response::Failure(Errors::General::Unauthorized);
    }
    const auto request = call.Body<CharmRequest>();
    const auto variant = FindVariant(request->CharmId);
    // 0 stands for a duration that isn't given, and selects the default below. A negative one is
    // refused.
    const TimeSpan requestedDuration = TimeSpan::FromSeconds(request->DurationSeconds.value_or(0));
    if (!variant || requestedDuration < TimeSpan()) {
        return Response::Failure(Errors::General::ParameterValidationFailed);
    }
    if (Active) {
        return ActivateCharm(call, *variant,
            requestedDuration > TimeSpan() ? requestedDuration : variant->Buff->Duration.value());
    }
    InsertCharm(call.database, call.userId, *variant, /*active=*/false,
        requestedDuration > TimeSpan() ? requestedDuration : StorageTime);
    return SendCharms({CharmsOf(call.database, call.userId).back()});
}

Ref<Response> EndCharm(Call& call) {
    // The request succeeds even if there was no such charm. The end of the time without adverts in
    // the profile stays as it is.
    call.database.Run(
        "DELETE FROM charms WHERE user = ? AND variant = ? AND active", {call.userId, call.pathArguments[0]});
    return Response::Success();
}

}

Ref<UserCharmDto> ActiveCharm(Database& database, int userId, const Text& group) {
    return FindCharm(database, userId,
        [&](auto& charm) { return charm.IsActive && charm.CharmVariant->Buff->Group == group; });
}

void MoveCharms(Database& database, TimeSpan by) {
    // Now() is past the move already, so Now() - by is the old time: charms that had run out by
    // then aren't revived.
    database.Run("UPDATE charms SET until = until + ? WHERE until > ?", {by.Ticks(), (Now() - by).Ticks()});
}

bool GrantCharms(Database& database, int userId, const Text& commodityKey, int count) {
    if (!commodityKey.View().starts_with(TokenPrefix)) return false;
    // Tested before the first insert, so a refused count leaves nothing behind.
    if (count > 100) throw InvalidArgument(Concat("Nobody gets ", count, " of ", commodityKey));
    const auto variant = VariantOfToken(commodityKey);
    if (!variant) {
        // An update has removed this charm. Other rewards that come with it are still given.
        Log::Error("There is no such charm any more", {{"key", commodityKey}});
        return true;
    }
    // Each token becomes a row of its own, so the charms can be activated one by one.
    for (int i = 0; i < count; ++i) InsertCharm(database, userId, *variant, /*active=*/false, StorageTime);
    return true;
}

Text CurrentKeyOf(const Text& commodityKey) {
    // Through the second search in FindVariant, "Charm.NoAds.2h" can become "Charm.NoAds.1h". A
    // key without a variant comes back unchanged.
    const auto variant =
        commodityKey.View().starts_with(TokenPrefix) ? VariantOfToken(commodityKey) : nullptr;
    return variant ? TokenOfVariant(*variant) : commodityKey;
}

std::vector<Ref<CommodityDto>> CharmCommodities() {
    std::vector<Ref<CommodityDto>> commodities;
    for (auto& variant : charmsFile->CharmVariants) {
        if (!CommodityKeyHelper::IsCharmCommodityKey(variant->Id)) {
            throw FormatError(Concat(variant->Id, " must begin with ", VariantPrefix));
        }
        // Each variant yields two commodities: its kind, with the buff's type as the key, and the
        // token. Variants with the same type yield the same kind again. The token's metadata leads
        // back to the kind and the variant.
        auto kind = Make<CommodityDto>();
        auto token = Make<CommodityDto>();
        auto metadata = Make<InboxTokenMetadata>();
        kind->Key = metadata->StyleId = variant->Buff->Type;
        kind->CategoryKey = "Charms";
        kind->Name = token->Name = variant->Buff->Name;
        metadata->RedemptionValueCommodityKey = variant->Id;
        token->Key = TokenOfVariant(*variant);
        token->CategoryKey = "InboxTokens";
        token->MetaData = metadata;
        commodities.insert(commodities.end(), {kind, token});
    }
    return commodities;
}

// ---- Charms as the platform knows them: each is a buff ----

static Ref<BuffDto> BuffOf(const CharmVariantDto& variant) {
    // A deep copy, because the ids are set on it and the variant belongs to the shared content.
    auto buff = DeepCopy(variant.Buff);
    buff->Id = buff->CommodityKey = variant.Id;
    return buff;
}

static Ref<Response> GetBuffsManifest(Call& call) {
    auto manifest = Make<BuffsManifest>();
    for (auto& variant : charmsFile->CharmVariants) manifest->Buffs.Set(variant->Id, BuffOf(*variant));
    manifest->Version = HexLower(Md5(Pack(*manifest)));
    // The client has this version already.
    if (call.query.Get("version", "") == manifest->Version) manifest->Buffs.Clear();
    return Response::Success<BuffsManifest>(manifest);
}

static Ref<Response> GetActiveBuffs(Call& call) {
    std::vector<Ref<UserBuffDto>> buffs;
    for (auto& charm : CharmsOf(call.database, call.userId)) {
        if (!charm->IsActive) continue;
        auto& buff = *buffs.emplace_back(Make<UserBuffDto>());
        CopyFields(*BuffOf(*charm->CharmVariant), buff);
        buff.Expiry = charm->Expiration;
    }
    return Response::Success<std::vector<Ref<UserBuffDto>>>(buffs);
}

Routes CharmRoutes() {
    return {
        {Api::GetCharmManifest, GetManifest},
        {Api::GetCharmManifestSince, GetManifest},
        {Api::GetCharms, [](Call& call) { return SendCharms(CharmsOf(call.database, call.userId)); }},
        {Api::ActivateCharm, ActivateStoredCharm<false>},
        {Api::ActivateCharmExtended, ActivateStoredCharm<true>},
        {Api::DebugActivateCharm, GiveDebugCharm<true>},
        {Api::DebugGrantCharm, GiveDebugCharm<false>},
        {Api::DebugEndCharm, EndCharm},
        {Api::GetBuffsManifest, GetBuffsManifest},
        {Api::GetActiveBuffs, GetActiveBuffs},
    };
}

}
