// Switches between the whole game and the plain experience, "streamline". The default game mode in the
// player's profile decides: if it is the classic mode, the player has the plain experience.
#include "app/startup/api/auth_service.h"
#include "framework/mvvm/main.h"
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/teardown_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/streamline_service.h"
#include "modes/streamline/popups.h"
#include "modes/streamline/register.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/user_service.h"
#include "sdk/care/api/local_notifications.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/records/profile.h"

namespace Lexaro {
namespace {

using namespace StreamlineUtils;

struct ExperienceOfPlayer {
    bool _isProfileInitialized = false;
    Connection _profileChanges;
};

class StreamlineGameModeService final : public BaseService,
                                        OfPlayer<ExperienceOfPlayer>,
                                        public IStreamlineGameModeService,
                                        public Tracked {
public:
    bool IsGameStreamlineMode() const override { return IsEnabled() && _isStreamlineCurrent; }
    bool IsJustConvertedVaudryUser() const override { return _isJustConvertedVaudryUser; }
    void SetUserGameMode(StreamlineGameMode mode, bool isSwap, Answer<> callback) override;

    bool SkipNextAuthGate() const override { return _skipNextAuthGate; }
    void OnAuthGateSkipped() override { _skipNextAuthGate = false; }

    bool ShouldShowSettingsChoice() const override {
        auto& dto = _profile->Self()->Dto;
        return IsOn(Settings::StreamlineShowSettingsChoice) || IsGameStreamlineMode() ||
            (dto && dto->GameModeClientSwitchEnabled);
    }
    void OpenSettingsChoice() override {
        PublishSettingsEntry();
        if (NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) {
            OpenSelectModePopup(PopupMode::SETTINGS_SWAP);
        }
    }
    void OpenStartMatchConflictPopup(Answer<bool> accepted) override {
        StreamlineUtils::OpenStartMatchConflictPopup(std::move(accepted));
    }
    void PublishGameModeKillSwitchPopupShowEvent() override { PublishKillSwitchShown(); }

private:
    enum class SwapReloadType : int32_t { NOTHING = 0, RELOAD_AND_CLEAR_CACHE = 1, RELOAD = 2, CRASH = 3 };

    void Init() override;
    void ReadSettings() { _featureEnabled = Settings::StreamlineModeEnabled(); }
    void ReadProfile() {
        _isStreamlineCurrent = GameModeExtensions::IsStreamline(_profile->Self()->DefaultGameMode);
    }
    void OnProfileLoaded();
    bool IsEnabled() const { return _featureEnabled; }
    bool IsOn(const Setting<bool>& setting) const { return IsEnabled() && setting(); }
    SwapReloadType ReloadType() const;
    static bool IsFromVaudry() { return Service<IVaudryInstallDetectorService>()->IsInstallFromVaudry(); }

    void TryAutomaticVaudryConversion();
    void TryDisplayStreamlineFeaturePopups();
    bool TryRestartIfForcedGameMode();
    void PutVanityAside();  // takes off the player's tile style and frame
    void RestoreVanity();  // puts them on again
    // Changes the mode on this device at once, and sends it to the server.
    void ChangeGameMode(GameMode mode, bool isSwap, Answer<HarbixResponse<>> onAnswer);
    // The same behind the loading screen. If the player cancels or the server refuses, all is changed back.
    void ChangeGameModeAndWait(GameMode mode, bool isSwap, Answer<> callback);
    // Restarts or ends the client, or only raises a StreamlineModeSetEvent. The settings decide.
    void OnSuccessfullySwitched(bool isSwap);

    bool _featureEnabled = false, _isStreamlineCurrent = false;
    // Both keep their value when the client restarts.
    bool _isJustConvertedVaudryUser = false, _skipNextAuthGate = false;
    Service<ILexaroProfileService> _profile;
    TickerTimeout _restartTimer;
};

void StreamlineGameModeService::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { ReadSettings(); });
    _connections += DomainEvents::RegisterDomainEventHandler<DefaultGameModeChangedEvent>(
        [this](auto&) { ReadProfile(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>(
        [this](auto&) { OnProfileLoaded(); });
    _connections += DomainEvents::RegisterDomainEventHandler<AuthenticationCompleteEvent>([this](auto&) {
        _profileChanges = _profile->Self()->OnChange([this] { TryRestartIfForcedGameMode(); });
        TryDisplayStreamlineFeaturePopups();
    });
    ReadSettings();
}

void StreamlineGameModeService::OnProfileLoaded() {
    const bool isFirstTime = !std::exchange(_isProfileInitialized, true);
    if (isFirstTime) {
        TryAutomaticVaudryConversion();
        ReadProfile();
        return DomainEvents::Raise(
            StreamlineModeSetEvent{_isStreamlineCurrent, StreamlineModeSetEvent::Source::ProfileLoaded});
    }
    const bool wasStreamline = _isStreamlineCurrent;
    ReadProfile();
    // The player may have changed the experience on another device.
    if (wasStreamline != _isStreamlineCurrent) OnSuccessfullySwitched(/*isSwap=*/true);
}

StreamlineGameModeService::SwapReloadType StreamlineGameModeService::ReloadType() const {
    const int type = Settings::GameModeChangeReloadType();
    const bool isKnown = type >= 0 && type <= int(SwapReloadType::CRASH);
    return isKnown ? SwapReloadType(type) : SwapReloadType::RELOAD_AND_CLEAR_CACHE;
}

// ---- At the start ----

// Called when the profile has been loaded. Any earlier, the loaded profile would overwrite the change.
void StreamlineGameModeService::TryAutomaticVaudryConversion() {
    if (_isJustConvertedVaudryUser || !IsOn(Settings::StreamlineAutomaticVaudryConversionEnabled)) return;
    if (!Service<IAccountService>()->IsNewUser() || !IsFromVaudry()) return;
    _isJustConvertedVaudryUser = true;
    PublishExperienceChange(GameMode::MODERN, GameMode::CLASSIC, "vaudry_detected");
    _profile->ChangeDefaultGameMode(GameMode::CLASSIC, /*fromStartingChoice=*/true);
}

void StreamlineGameModeService::TryDisplayStreamlineFeaturePopups() {
    auto raiseClosed = [] { DomainEvents::Raise(StreamlineStartingPopupsClosedEvent()); };
    const bool isOnline = NetworkHealthHelper::IsInternetReachable();
    if (isOnline && _isStreamlineCurrent && !IsEnabled()) {
        return ShowKillswitchPopup([self = Weak(this), raiseClosed] {
            raiseClosed();
            if (!self) return;
            self->SetUserGameMode(StreamlineGameMode::Modern, /*isSwap=*/false, /*callback=*/nullptr);
        });
    }
    const bool isChoiceOn = IsOn(Settings::StreamlineShowStartChoice) ||
        (IsOn(Settings::StreamlineShowStartChoiceVaudry) && IsFromVaudry());
    if (isOnline && isChoiceOn && !_isJustConvertedVaudryUser && Service<IAccountService>()->IsNewUser()) {
        return OpenSelectModePopup(
            IsFromVaudry() ? PopupMode::ONBOARDING_VAUDRY_USER : PopupMode::NEW_USER, raiseClosed);
    }
    if (!TryRestartIfForcedGameMode()) TryShowWelcomePopup(raiseClosed);
}

bool StreamlineGameModeService::TryRestartIfForcedGameMode() {
    const auto dto = _profile->Self()->Dto;
    if (!dto || !dto->ForceDefaultGameMode) return false;
    const bool isStreamlineForced = GameModeExtensions::IsStreamline(*dto->ForceDefaultGameMode);
    if (isStreamlineForced == _isStreamlineCurrent) return false;
    const GameMode forced = *std::exchange(dto->ForceDefaultGameMode, std::nullopt);
    PublishExperienceChange(_profile->Self()->DefaultGameMode, forced, "admin_tool");
    _profileChanges.End();
    ChangeGameModeAndWait(forced, /*isSwap=*/true, /*callback=*/nullptr);
    return true;
}

// ---- The change ----

// The key of a preference with the game mode that the player had before the plain experience, such as
// Express. The player gets this mode back afterwards.
static Text FormerGameModeKey() {
    return PlayerKey("STREAMLINE_ASIDE_MODE");
}

void StreamlineGameModeService::SetUserGameMode(StreamlineGameMode mode, bool isSwap, Answer<> callback) {
    const bool isPlain = mode == StreamlineGameMode::Streamline;
    const GameMode gameMode = isPlain
        ? GameMode::CLASSIC
        : GameMode(PlayerPrefsProxy::GetInt(FormerGameModeKey(), int(GameMode::MODERN)));
    if (ReloadType() != SwapReloadType::NOTHING) {
        return ChangeGameModeAndWait(gameMode, isSwap, std::move(callback));
    }
    ChangeGameMode(gameMode, isSwap, nullptr);
    OnSuccessfullySwitched(isSwap);
    callback();
}

// In the plain experience, the player's own tile style and frame are put aside, and come back afterwards.
static constexpr const char* CategoriesPutAside[] = {"Tiles", "AvatarFrames"};
static constexpr const char* PlainTile = "Tile.Global";
static Text ItemPutAsideKey(const char* category) {
    return PlayerKey(Concat("STREAMLINE_ASIDE_", category));
}

void StreamlineGameModeService::PutVanityAside() {
    auto& dto = _profile->Self()->Dto;
    for (auto* category : CategoriesPutAside) {
        if (!dto || !dto->VanityItems) continue;
        const Text equippedItem = dto->VanityItems->Items.Get(category).Or("");
        // If the items have been put aside before, what is stored must not be overwritten.
        const bool isPlain = equippedItem.Empty() || equippedItem == PlainTile;
        if (!isPlain || !PlayerPrefsProxy::HasKey(ItemPutAsideKey(category))) {
            PlayerPrefsProxy::PutString(ItemPutAsideKey(category), equippedItem);
        }
    }
    _profile->EquipVanity(PlainTile);
    _profile->UnequipVanity("AvatarFrames");
}

void StreamlineGameModeService::RestoreVanity() {
    for (auto* category : CategoriesPutAside) {
        const Text item = PlayerPrefsProxy::GetString(ItemPutAsideKey(category));
        PlayerPrefsProxy::DeleteKey(ItemPutAsideKey(category));
        if (!item.Empty()) _profile->EquipVanity(item);
    }
}

void StreamlineGameModeService::ChangeGameMode(
    GameMode mode, bool isSwap, Answer<HarbixResponse<>> onAnswer) {
    if (GameModeExtensions::IsStreamline(mode)) {
        // The plain experience lacks the features to which these reminders belong.
        for (auto* key : {"duel_timer_reset", "daily_point_chests_timer_reset",
                 "local_exercise_notes:new_week", "next_league_start"}) {
            Service<ILocalNotificationService>()->Clear(key);
        }
        PutVanityAside();
        const GameMode formerMode = _profile->Self()->DefaultGameMode;
        if (!GameModeExtensions::IsStreamline(formerMode)) {
            PlayerPrefsProxy::PutInt(FormerGameModeKey(), int(formerMode));
        }
    } else {
        RestoreVanity();
        _isJustConvertedVaudryUser = false;
    }
    if (isSwap) PlayerPrefsProxy::PutInt(PendingWelcomeKey, 1);
    _profile->ChangeDefaultGameMode(mode, !isSwap, std::move(onAnswer));
}

void StreamlineGameModeService::ChangeGameModeAndWait(GameMode mode, bool isSwap, Answer<> callback) {
    const GameMode formerMode = _profile->Self()->DefaultGameMode;
    auto onDone = Make<Answer<>>(std::move(callback));
    auto isCancelled = std::make_shared<bool>();
    auto cancel = [self = Weak(this), formerMode, onDone, isCancelled] {
        *isCancelled = true;
        // The server may already have made the change, so the former mode is sent again.
        if (self) self->ChangeGameMode(formerMode, /*isSwap=*/false, /*onAnswer=*/nullptr);
        // The player needs no welcome, because nothing has changed.
        PlayerPrefsProxy::DeleteKey(PendingWelcomeKey);
        (*onDone)();
    };
    auto finish = [self = Weak(this), formerMode, isSwap, onDone, isCancelled](
                      const HarbixResponse<>& response) {
        if (!self || *isCancelled) return;
        Service<ILoadingScreenService>()->StopLoading(onDone.Get());
        if (response.IsSuccess()) {
            self->OnSuccessfullySwitched(isSwap);
            // If the client restarts, the popup stays open until then. The one behind it would flash up.
            if (self->_restartTimer) return;
        } else {
            // The server has refused the change, so the player gets back the look of the former mode.
            if (GameModeExtensions::IsStreamline(formerMode)) {
                self->PutVanityAside();
            } else {
                self->RestoreVanity();
            }
            PlayerPrefsProxy::DeleteKey(PendingWelcomeKey);
        }
        (*onDone)();
    };
    Service<ILoadingScreenService>()->StartLoading(onDone.Get(), std::move(cancel));
    ChangeGameMode(mode, isSwap, std::move(finish));
}

void StreamlineGameModeService::OnSuccessfullySwitched(bool isSwap) {
    // The player is back in the whole game. The stored mode must not override later choices.
    if (!_isStreamlineCurrent) PlayerPrefsProxy::DeleteKey(FormerGameModeKey());
    using enum StreamlineModeSetEvent::Source;
    const SwapReloadType type = ReloadType();
    if (type == SwapReloadType::NOTHING) {
        return DomainEvents::Raise(
            StreamlineModeSetEvent{_isStreamlineCurrent, isSwap ? SwapModePopup : StartingChoice});
    }
    if (type == SwapReloadType::CRASH) return Main::Quit();
    _skipNextAuthGate = IsOn(Settings::StreamlineSkipAuthGateEnabled);
    // The restart waits for the next frame, because the server's answer is still being handled.
    _restartTimer = TickerTimeout(0, [type] {
        Service<ITeardownService>()->Teardown("Streamline mode switched",
            /*clearDiskCache=*/type == SwapReloadType::RELOAD_AND_CLEAR_CACHE);
    });
}

}

// On a desktop, this can't be found out.
class NoInstallDetector final : public IVaudryInstallDetectorService {
public:
    bool IsInstallFromVaudry() const override { return false; }
};

void RegisterStreamlineService() {
    CommonServiceFactory::Register<IVaudryInstallDetectorService, NoInstallDetector>();
    CommonServiceFactory::Register<IStreamlineGameModeService, StreamlineGameModeService>();
}

}
