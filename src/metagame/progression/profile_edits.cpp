// The player's changes to the profile. They take effect on this device at once, and are then sent to the
// server. If the server refuses a change, it usually isn't undone here: the server's next profile replaces it
// anyway.
#include "base/strings.h"
#include "base/unicode.h"
#include "match/core/api/dictionary_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/records/settings.h"
#include "metagame/api/records/vanity.h"
#include "metagame/progression/profile_service.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/names.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/word_filter/api/bad_word_filter.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/players.h"

namespace Lexaro {

void LexaroProfileService::EditOwnProfile(const ProfileEdit& change) {
    auto dto = _self->Dto;
    // Without a loaded profile the edit is dropped here, but EditAndSend still sends the change to
    // the server.
    if (!dto) return;
    change(*dto);
    // The model and the file are updated before the event is raised, so listeners find the new
    // values in both.
    HydrateSelf(dto);
    _cache.Save(dto);
    LexaroProfileEvent::Raise(_self);
}

// Edits the saved profile, however old it is. A player without one is skipped, and no event is
// raised.
void LexaroProfileService::EditOtherProfile(int userId, const ProfileEdit& change) {
    auto dto = _cache.TryGetCachedPlayer(userId);
    if (!dto) return;
    change(*dto);
    _cache.Save(dto);
    LexaroProfileEvent::Raise(Make<LexaroProfileModel>(dto));
}

// The changes are sent one after the other. If two requests were under way at once, the server could get them
// in the wrong order.
void LexaroProfileService::EditAndSend(
    ProfileEdit change, NetworkRequestConfig request, Answer<HarbixResponse<>> callback) {
    EditOwnProfile(change);
    _changesToSend.push_back({std::move(change), std::move(request), std::move(callback)});
    // The front of the queue is the change that is under way. A size of 1 means that nothing was
    // being sent, so this call has to start. With 2 or more, the answer to the change before this
    // one sends it.
    if (_changesToSend.size() == 1) SendNextChange();
}

// The queue must not be empty. The change stays at the front until its answer arrives, which is
// how EditAndSend knows that a request is under way.
void LexaroProfileService::SendNextChange() {
    Service<INetworkRequestService>()->SendNetworkRequest(
        TypedRequest<void>{_changesToSend.front().request}, [self = Weak(this)](const Ref<Response>& answer) {
            if (!self || self->_changesToSend.empty()) return;
            // Taken out before pop_front destroys it, and called last. If it ran between pop_front
            // and the check for more changes, a change that it adds to an empty queue would be
            // sent by EditAndSend and then a second time here.
            const auto answered = std::move(self->_changesToSend.front().onAnswered);
            self->_changesToSend.pop_front();
            // Goes on after a failure too, so one refused change doesn't hold up the rest.
            if (!self->_changesToSend.empty()) self->SendNextChange();
            answered(HarbixResponse<>(answer));
        });
}

// ---- Name and looks ----

static bool ContainsBadWord(std::string_view text) {
    return Service<IBadWordFilter>()->ContainsBadWord(text);
}

LexaroUsernameResultCodes LexaroProfileService::IsNameValid(const Text& displayName) const {
    using enum LexaroUsernameResultCodes;
    // Spaces at the ends don't count towards the length. SetDisplayName trims in the same way, so
    // the name that is sent is the name checked here.
    const std::string_view name = Trim(displayName);
    // Counts UTF-16 units, not bytes or visible characters: "é" as a single code point counts as
    // one, and most emoji count as two or more.
    if (Utf16Length(name) < DisplayNameMinLength) return ERROR_TOOSHORT;
    if (Utf16Length(name) > DisplayNameMaxLength) return ERROR_TOOLONG;
    if (ContainsBadWord(name)) return ERROR_PROFANITY;
    // Profanity in the plain name has its own code above. Whatever else IsValidDisplayName objects
    // to is reported as ERROR_UNKNOWN.
    return IsValidDisplayName(name, ContainsBadWord) ? OK : ERROR_UNKNOWN;
}

LexaroUsernameResultCodes LexaroProfileService::SetDisplayName(
    const Text& displayName, Function<void(bool)> isFree) {
    auto result = IsNameValid(displayName);
    // For an invalid name isFree is never called, so the caller has to look at the returned code.
    if (result != LexaroUsernameResultCodes::OK) return result;
    auto request = Make<UserUpdateRequest>();
    request->DisplayName = Trim(displayName);
    const Text name = request->DisplayName;
    // The name to go back to, read before the edit replaces it. If A is accepted and B and C are
    // tried quickly, this stays A until B succeeds. A refused C then goes back to B, or to A if B
    // was refused as well.
    if (_acceptedName.Empty()) _acceptedName = _self->DisplayName();
    EditAndSend([name](ProfileDTO& dto) { dto.DisplayName = name; }, Api::UpdateUser(request),
        [self = Weak(this), name, isFree = std::move(isFree)](const HarbixResponse<>& answer) {
            // Only these two errors are about the name itself. Another failure, such as a lost
            // connection, isn't counted as a refusal and leaves the new name in place.
            const bool isRefused = answer.ErrorCode == Errors::Users::UsernameInUse.ErrorCode ||
                answer.ErrorCode == Errors::Users::InvalidUsername.ErrorCode;
            if (self && answer.IsSuccess()) self->_acceptedName = name;
            // The name is compared because a newer change may already have replaced it. The
            // refusal of an older name must not undo the newer one.
            if (self && isRefused && self->_self->DisplayName() == name) {
                self->EditOwnProfile([&](ProfileDTO& dto) { dto.DisplayName = self->_acceptedName; });
            }
            if (isFree) isFree(!isRefused);
        });
    return result;
}

// Creates the list if the profile has none, so edits can set or remove an item without a null
// check.
static OrderedMap<Text, Text>& EquippedItemsOf(ProfileDTO& dto) {
    if (!dto.VanityItems) dto.VanityItems = Make<EquippedVanityItems>();
    return dto.VanityItems->Items;
}

void LexaroProfileService::EquipVanity(const Text& commodityKey) {
    auto commodity = _commodities->GetCommodity(commodityKey);
    if (!commodity) {
        return Log()
            .WithDimension("commodity_key", commodityKey)
            .Error("ProfileService.EquipVanity - not found");
    }
    // Must be read before EditAndSend, which already puts the new item in its place on this
    // device.
    auto previous = _self->GetEquipped(commodity->CategoryKey);
    auto request = Make<EquipVanityItemRequest>();
    // VanityItem carries the category and CommodityKey the item. The category is the key in the
    // profile's map, so a new item replaces the earlier one of the same category.
    request->VanityItem = commodity->CategoryKey;
    request->CommodityKey = commodityKey;
    EditAndSend(
        [request](ProfileDTO& dto) { EquippedItemsOf(dto).Set(request->VanityItem, request->CommodityKey); },
        Api::EquipVanity(request));
    // The old item is announced first, so a listener that keeps one item for each category ends up
    // with the new one. Neither event waits for the server.
    if (previous) LexaroUnequippedEvent::Raise(previous);
    LexaroEquippedEvent::Raise(commodity);
}

void LexaroProfileService::UnequipVanity(const Text& categoryKey) {
    auto previous = _self->GetEquipped(categoryKey);
    auto request = Make<RemoveVanityItemRequest>();
    request->VanityItem = categoryKey;
    EditAndSend([categoryKey](ProfileDTO& dto) { EquippedItemsOf(dto).Remove(categoryKey); },
        Api::RemoveVanity(request));
    // If nothing was equipped, the request is still sent, but there is no item to announce.
    if (previous) LexaroUnequippedEvent::Raise(previous);
}

bool LexaroProfileService::AllowPhotoUpload() const {
    const auto config = Settings::ProfileViewConfig();
    // A configuration without this key allows uploads. Only an explicit false forbids them.
    return !config.Contains("AllowPhotoUpload") || config.Get("AllowPhotoUpload");
}

void LexaroProfileService::DeletePicture() {
    EditAndSend([](ProfileDTO& dto) { dto.PictureUrl = nullptr; }, Api::DeletePicture());
}

// Doesn't go through EditAndSend, because the picture's address is known only from the server's
// answer. So the profile is edited afterwards, and the upload doesn't wait for the queued changes.
Ref<NetworkRequest> LexaroProfileService::UploadPicture(Bytes picture, Answer<HarbixResponse<>> callback) {
    auto request = Make<ImageUpload>();
    request->ImageStream = std::move(picture);
    auto onAnswer = [self = Weak(this), callback = std::move(callback)](
                        const Ref<ResponseOf<ImageUploadResponse>>& answer) {
        if (self && answer->IsSuccess && answer->Data) {
            self->EditOwnProfile([&](ProfileDTO& dto) { dto.PictureUrl = answer->Data->Url; });
        }
        // Called after the edit, so on success the caller finds the new picture in the profile. It
        // is called even if the service has gone.
        callback(HarbixResponse<>(answer));
    };
    auto networkRequest = Service<INetworkRequestService>()->CreateNetworkRequest(
        Api::SetPicture(request).At(NetworkRequestPriority::Alone), std::move(onAnswer));
    Service<NetworkService>()->QueueNetworkRequest(networkRequest);
    return networkRequest;
}

// ---- Languages and settings ----

void LexaroProfileService::SetLanguages(GameLocale primary, std::vector<GameLocale> languages) {
    if (std::ranges::count(languages, primary) == 0) languages.push_back(primary);
    // Checked after the primary language was added, so an unknown primary language is refused too.
    if (std::ranges::count(languages, GameLocale::Unknown) > 0) {
        return Log().Error("Invalid/unknown locales in SetLanguages");
    }
    // The order of the languages doesn't matter. The same ones in another order, with the same
    // primary language, send nothing.
    if (primary == _self->PrimaryLanguage && std::ranges::is_permutation(languages, _self->GameLanguages)) {
        return;
    }
    for (GameLocale language : languages) Service<IDictionaryService>()->PreloadDictionary(language);
    auto request = Make<LanguageUpdateRequest>();
    request->PrimaryLanguage = primary;
    // Empties languages, so the dictionaries have to be preloaded before this.
    request->PlayedLanguages = std::move(languages);
    EditAndSend(
        [request](ProfileDTO& dto) {
            dto.PrimaryLanguage = request->PrimaryLanguage;
            dto.PlayedLanguages = request->PlayedLanguages;
        },
        Api::SetLanguages(request));
    // Comes on top of the profile event from EditAndSend, and after it, so _self already has the
    // new languages.
    LexaroLanguageEvent::Raise(_self);
}

void LexaroProfileService::SetGameRoomsLanguage(GameLocale locale) {
    auto request = Make<LanguageRequest>();
    request->Language = locale;
    EditAndSend([locale](ProfileDTO& dto) { dto.GameRoomsLanguage = locale; },
        Api::SetGameRoomLanguage(request).At(NetworkRequestPriority::Alone));
}

void LexaroProfileService::ChangeDefaultGameMode(
    GameMode mode, bool fromStartingChoice, Answer<HarbixResponse<>> callback) {
    const GameMode previousMode = _self->DefaultGameMode;
    // Choosing the current mode again succeeds without a request. The starting choice is sent even
    // if it equals the current mode.
    if (!fromStartingChoice && mode == previousMode) return callback(HarbixDataState::SUCCESS);
    auto request = Make<SetDefaultGameModeRequest>();
    request->GameMode = mode;
    // Lets the answer see whether a newer change was made. With A to B, B to C and C to B, a late
    // failure of the first finds mode B again, but the count is 3 and not 1, so the newest choice
    // stays.
    const int changeNumber = ++_modeChangeCount;
    EditAndSend([mode](ProfileDTO& dto) { dto.DefaultGameMode = mode; }, Api::SetGameMode(request),
        [self = Weak(this), mode, previousMode, fromStartingChoice, changeNumber,
            callback = std::move(callback)](const HarbixResponse<>& answer) {
            const bool isLatestChange = self && self->_modeChangeCount == changeNumber;
            // The mode is compared as well, because it can also change without a new number, for
            // example when a profile from the server replaces it.
            if (isLatestChange && !answer.IsSuccess() && self->_self->DefaultGameMode == mode) {
                self->EditOwnProfile([&](ProfileDTO& dto) { dto.DefaultGameMode = previousMode; });
                // The event was already raised for the new mode, so listeners have to hear that
                // the old one is back.
                DefaultGameModeChangedEvent::Raise(fromStartingChoice);
            }
            callback(answer);
        });
    DefaultGameModeChangedEvent::Raise(fromStartingChoice);
}

void LexaroProfileService::ChangePlayerSettings(LexaroProfileSettings settings) {
    auto request = Make<PlayerSettingsRequest>();
    request->TileTrailEnabled = settings.EnableParticles;
    request->AudioEnabled = settings.EnableAudio;
    EditAndSend(
        [settings](ProfileDTO& dto) {
            dto.SettingIsTileTrailEnabled = settings.EnableParticles;
            dto.SettingIsAudioEnabled = settings.EnableAudio;
        },
        Api::SetSettings(request));
}

void LexaroProfileService::SetPrivacySettings(PrivacySettings settings) {
    auto request = Make<PrivacyRequest>();
    request->OnlineStatus = settings.AppearOffline ? OnlineStatus::Offline : OnlineStatus::Online;
    request->HideFromSurfacedMatchs = settings.HideFromSearches;
    request->HideFromSocial = settings.HideFromSocial;
    request->HideSensitiveWords = settings.HideSensitiveWords;
    request->ChatGlobalMute = settings.ChatGlobalMute;
    request->RestrictLivePvpGames = settings.RestrictLivePVPGames;
    // The request writes its own values into the profile, so the device and the server get the
    // same settings.
    EditAndSend([request](ProfileDTO& dto) { request->ApplyTo(dto); }, Api::SetPrivacy(request));
}

// ---- Changes that the server already knows ----

void LexaroProfileService::ToggleUserBlocked(int userId, bool blocked) {
    EditOtherProfile(userId, [&](ProfileDTO& dto) { dto.IsBlocked = blocked; });
}

void LexaroProfileService::UpdateLeagueStatus(int trophies, int tierId) {
    // Set on the model directly and before EditOwnProfile, which raises the event. The edit itself
    // writes only the tier to the profile.
    _self->Trophies = trophies;
    EditOwnProfile([&](ProfileDTO& dto) { dto.LeagueTierId = tierId; });
}

void LexaroProfileService::SetMopubGdprStatus(AdsMopubGdprStatus status) {
    // An unchanged status causes no write and no event.
    if (status != _self->AdsMopubGdpr) EditOwnProfile([&](ProfileDTO& dto) { dto.AdsMopubGdpr = status; });
}

void LexaroProfileService::SetNoAdsPeriod(DateTime until) {
    // The period can only grow here. If it already runs until next week, a call with tomorrow
    // changes nothing.
    if (until > _self->NoAdsExpiration) EditOwnProfile([&](ProfileDTO& dto) { dto.NoAdsExpiration = until; });
}

void LexaroProfileService::SetWordPowerMeterExpiration(DateTime until) {
    // An equal or earlier time is ignored, so answers that arrive late or twice can't shorten the
    // period.
    if (until > _self->WordPowerMeterExpiration) {
        EditOwnProfile([&](ProfileDTO& dto) { dto.WPMExpiration = until; });
    }
}

}
