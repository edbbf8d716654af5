#include "education/onboarding_service.h"

#include "app/startup/api/account_service.h"
#include "app/startup/app_config.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/random.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "social/api/records/profile.h"

namespace Lexaro {

static constexpr int MAX_LEVEL_FOR_ONBOARDING = 2;
static constexpr int DOVO_PRACTICE_BOT_ID = 8334173;

using Variant = LexaroOnboardingConfig;
const RecordType Variant::record = RecordType::Of<Variant>("LexaroOnboardingConfig", nullptr, {
    {1, "ShowAuthGate", &Variant::ShowAuthGate},
    {2, "ShowStartGamesPopupAfterFirstTurn", &Variant::ShowStartGamesPopupAfterFirstTurn},
    {3, "ShowFbButtonOnStartGamesPopup", &Variant::ShowFbButtonOnStartGamesPopup},
    {4, "ShowFbPopupAfterFirstTurn", &Variant::ShowFbPopupAfterFirstTurn},
    {5, "ShowGemsTutorialOnFirstDpc", &Variant::ShowGemsTutorialOnFirstDpc},
    {6, "TutorialTurnsBeforeEnterLobby", &Variant::TutorialTurnsBeforeEnterLobby},
    {7, "UseNewWordingOnEottTutorial", &Variant::UseNewWordingOnEottTutorial},
    {8, "ShowFbPopupAfterOnboardingFinished", &Variant::ShowFbPopupAfterOnboardingFinished},
    {9, "FirstChallengerBotId", &Variant::FirstChallengerBotId},
});

using AbTest = LexaroOnboardingAbTestConfig;
const RecordType AbTest::record = RecordType::Of<AbTest>("LexaroOnboardingAbTestConfig", nullptr, {
    {1, "Weights", &AbTest::Weights},
    {2, "Configs", &AbTest::Configs},
});

static const LexaroProfileModel& Self() { return *CommonServiceFactory::GetService<ILexaroProfileService>()->Self(); }

int AbTest::ComputeAbTestCaseNumber(int userId) const {
    int64_t total = std::accumulate(Weights.begin(), Weights.end(), int64_t(0));
    int64_t draw = int64_t(GeneralRandom(userId).NextDouble() * double(std::max<int64_t>(0, total - 1)));
    for (size_t i = 0; i < Weights.size(); ++i) {
        if ((draw -= Weights[i]) < 0) return int(i);
    }
    return 0;
}

void LexaroOnboardingService::Init() {
    auto settings = CommonServiceFactory::GetService<IConfigSettingsService>();
    _isFeatureEnabled = settings->GetSetting("lexaro-ftue2-active", true) && !PlayerPrefsProxy::GetBool("onboarding-disabled-by-console") &&
                        AppConfig::IsFeatureSupported(*settings, "onboarding-min-client-version", "1.49.3").IsSupported;
    _ftueConfig = _isFeatureEnabled ? ChooseVariant() : nullptr;
    _turnsPlayed = Self().Stats->UserStats.Get("TurnBased.TurnsTaken");
}

Ref<Variant> LexaroOnboardingService::ChooseVariant() const {
    auto test = CommonServiceFactory::GetService<IConfigSettingsService>()->GetSetting("ftue-flow-config-abtest", Ref<AbTest>());
    if (!test) return nullptr;
    if (CommonServiceFactory::GetService<IAccountService>()->IsNewUser()) {
        PlayerPrefsProxy::PutInt("onboarding-case-number", test->ComputeAbTestCaseNumber(Self().UserId));
    }
    size_t variant = size_t(PlayerPrefsProxy::GetInt("onboarding-case-number"));
    return variant < test->Configs.size() ? test->Configs[variant] : nullptr;
}

bool LexaroOnboardingService::IsPlayingOnboardingTurns() const {
    if (!_ftueConfig || _ftueConfig->TutorialTurnsBeforeEnterLobby <= 0 || Self().Level > MAX_LEVEL_FOR_ONBOARDING) return false;
    if (PlayerPrefsProxy::GetBool("onboarding-fb-connected") || PlayerPrefsProxy::GetBool("switchedMode")) return false;
    return GetPlayedTurns() < _ftueConfig->TutorialTurnsBeforeEnterLobby;
}

int LexaroOnboardingService::GetPlayedTurns() const {
    int turns = 0;
    for (auto& game : _games->Games()) {
        auto classic = GetParcel<ClassicLexaroDataParcel>(game->Data);
        if (!classic) continue;
        for (auto& action : classic->Actions) turns += action.Is<PlayTilesAction>() && action->UserId == Self().UserId;
    }
    return turns;
}

void LexaroOnboardingService::HandleStartupNavigation(Answer<bool> arrived, bool isSwitchingMode) {
    if (isSwitchingMode) PlayerPrefsProxy::PutBool("switchedMode", true);
    if (IsPlayingOnboardingTurns()) NavigateToFirstGame(std::move(arrived));
    else _navigation->Navigate(NavigationViews::LOBBY_HOME, "", std::move(arrived));
}

void LexaroOnboardingService::NavigateToFirstGame(Answer<bool> arrived) {
    for (auto game : _games->Games()) {
        if (game->StartContext == StartContext::FTUEForcedBotPlayGameV2) return Enter(game, std::move(arrived));
    }
    auto request = Make<LexaroGameCreateRequest>();
    request->Locale = Self().PrimaryLanguage;
    request->GameMode = GameMode::MODERN;
    request->GameType = GameType::LEXARO;
    request->StartContext = StartContext::FTUEForcedBotPlayGameV2;
    request->GameCreationFunnel = "CreateGameFTUE_LexaroModern_FTUE";
    request->SetOpponentUserId(_ftueConfig->FirstChallengerBotId >= 1 ? _ftueConfig->FirstChallengerBotId : DOVO_PRACTICE_BOT_ID);
    _games->CreateGame(request, [self = Weak(this), arrived = std::move(arrived)](Ref<ResponseOf<GameDetailDto>> answer) mutable {
        if (self) self->Enter(answer ? answer->Data : nullptr, std::move(arrived));
    });
}

// Whatever goes wrong with the first game, the lobby is there, and with all its cards.
void LexaroOnboardingService::Enter(const Ref<GameDetailDto>& game, Answer<bool> arrived) {
    auto then = [self = Weak(this), arrived = std::move(arrived)](bool entered) mutable {
        if (entered || !self) return arrived(entered);
        self->_ftueConfig = nullptr;
        self->_navigation->Navigate(NavigationViews::LOBBY_HOME, "", std::move(arrived));
    };
    if (game) _navigation->NavigateToGame(game, false, std::move(then));
    else then(false);
}

}
