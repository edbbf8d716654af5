/*
 * Fetches from the server what games with the coach need, and opens or creates these games. The
 * controllers for the options, the glossary and the statistics each send a request from their
 * constructor and call the same callback once they have stored the answer, so its owner can test
 * each time whether everything is there. A join keeps its caller's answer in the controller until
 * FinishJoining hands it out, whichever way the join ends. The chosen language lives in the
 * player's preferences, not in a member, and is read again for each new game.
 */
#include "education/coaching/classroom.h"

#include "app/games/api/start_match.h"
#include "app/lobby/api/join_game_service.h"
#include "education/coaching/education_analytics.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/profile_model.h"
#include "metagame/api/profile_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/user_service.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/modes/api/records/puzzle_routes.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

namespace {

Text LanguageKey() {
    return PlayerKey("education-saved-language");
}

// Sends a request to the server. `store` is only called if the answer has data and `owner` still exists.
template <class R>
void RequestData(Tracked& owner, TypedRequest<R> request, const char* name,
    std::type_identity_t<Function<void(const Ref<R>&)>> store) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [self = Weak(&owner), name, store = std::move(store)](const auto& answer) {
            // The callers' `store` functions capture a plain `this`, which is the same object as
            // `owner`. This check keeps them from running after it is gone.
            if (!self) return;
            if (!answer->IsSuccess) {
                return Log::Error(Concat(name, " response error"),
                    {{"error_code", answer->Error ? answer->Error->ErrorCode : 0}});
            }
            // A failed or empty answer is logged and nothing else: the caller's callback isn't
            // run, what was stored before stays, and no new request is sent from here.
            if (!answer->Data) return Log::Error(Concat(name, " response is null"));
            store(answer->Data);
        });
}

}

// Language is declared before Join, which keeps a reference to it, so it is constructed earlier
// and destroyed later. The callback must bear more than three calls, because each later download
// that succeeds runs it again.
Classroom::Classroom(const Action<>& onLoaded)
    : Join(Language, onLoaded), Glossary(onLoaded), Stats(onLoaded) {
    // The old glossary and statistics stay in place until the new ones arrive, so IsReady doesn't
    // fall back to false in between. The options for new games aren't fetched again.
    _menuLanguage = DomainEvents::RegisterDomainEventHandler<MenuLanguageChangedEvent>([this](auto&) {
        Glossary.Sync();
        Stats.Download();
    });
}

// ---- The language ----

EducationLanguageController::EducationLanguageController() {
    _profileLanguage = DomainEvents::RegisterDomainEventHandler<LexaroLanguageEvent>([this](auto&) {
        // Once the player has saved a language for the coach, Locale() no longer looks at the
        // profile, so a change there is of no interest to the listeners.
        if (!PlayerPrefsProxy::HasKey(LanguageKey())) OnLanguageChanged.Raise();
    });
}

GameLocale EducationLanguageController::Locale() const {
    return GameLocale(
        PlayerPrefsProxy::GetInt(LanguageKey(), int(Service<ILexaroProfileService>()->PrimaryLanguage())));
}

Ref<PopupConfig> EducationLanguageController::CreatePopupConfig() {
    auto config = Make<LanguageSelectorPopupContent::Config>();
    config->AvailableLocales = {BaseLanguagePopup::GameLocales.begin(), BaseLanguagePopup::GameLocales.end()};
    config->PrimaryLocale = Locale();
    config->OnAcceptHandler = [self = Weak(this)](GameLocale locale) {
        // Saved before the signal is raised, so that listeners who call Locale() get the new
        // language. The choice is also kept if the controller is gone by the time the player
        // accepts.
        PlayerPrefsProxy::PutInt(LanguageKey(), int(locale));
        if (self) self->OnLanguageChanged.Raise();
    };
    return config;
}

// ---- The game ----

EducationJoinGameController::EducationJoinGameController(
    const EducationLanguageController& language, Action<> onLoaded)
    : _language(language) {
    RequestData(*this, Api::GetCoachingOptions(), "Education Options", [this, onLoaded](auto& options) {
        _options = options;
        onLoaded();
    });
}

// Takes the first level in the server's list as the recommended one. Without options, or with an
// empty list, the result is null, and CreateGame passes it on like that.
Text EducationJoinGameController::RecommendedCoachingLevel() const {
    return _options && !_options->CoachingLevels.empty() ? _options->CoachingLevels[0]->Key : nullptr;
}

Ref<GameDetailDto> EducationJoinGameController::ActiveGame() {
    auto games = Service<IGameDataService>()->GetGamesForGameMode(GameMode::EDUCATION, /*onlyActive=*/true);
    return games.empty() ? nullptr : games[0];
}

void EducationJoinGameController::OpenGame(const Text& funnel, const Text& section, Answer<bool> entered) {
    using EducationAnalytics::CardClick;
    auto game = ActiveGame();
    IsJoiningGame.Set(true);
    // Must be stored before navigating, because each way out of the join ends in FinishJoining,
    // which takes the answer from here.
    _onGameLoaded = std::move(entered);
    EducationAnalytics::SendEducationCardClicked(game ? CardClick::CONTINUE : CardClick::CREATE, section);
    Service<INavigationService> navigation;
    if (game) {
        return navigation->Navigate(
            NavigationViews::GAME_LEXARO, game->GameId, [self = Weak(this)](bool isThere) {
                // The popups are closed only if the player has reached the game; after a failure
                // they stay open. This happens even if the controller no longer exists.
                if (isThere) Service<IPopupsService>()->DestroyAllPopups();
                if (self) self->FinishJoining(isThere);
            });
    }
    StartMatchData match{.StartContext = StartContext::Education,
        .GameMode = GameMode::EDUCATION,
        .GameCreationFunnel = funnel};
    navigation->Navigate(
        Make<LexaroMatchStartNavigationModel>(Concat(TeacherId()), Make<StartMatchData>(match)),
        [self = Weak(this)](bool) {
            // The match start popup has closed. If it has created a game, CreateGame has called
            // FinishJoining already.
            if (self) self->FinishJoining(false);
        });
}

void EducationJoinGameController::CreateGame(Answer<Ref<GameDetailDto>> onGameCreate, const Text& funnel) {
    auto onCreated = [self = Weak(this), onGameCreate = std::move(onGameCreate)](
                         const Ref<GameDetailDto>& game) {
        if (!game) {
            Log::Error(
                "[EducationJoinGameController] GameCreated response is null or has no data. Couldn't create game");
            // The server may have created the game although the answer was lost. Then the player can continue
            // it from the coach's lobby.
            Service<IGameDataService>()->Refresh();
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_EDUCATION_LOBBY);
        }
        // The join is ended before the caller learns of the game, so IsJoiningGame is already
        // false in onGameCreate. The caller gets its answer, a game or null, even if the
        // controller is gone.
        if (self) self->FinishJoining(game != nullptr);
        onGameCreate(game);
    };
    Service<IJoinGameService>()->PlayEducation(
        TeacherId(), RecommendedCoachingLevel(), _language.Locale(), funnel, std::move(onCreated));
}

void EducationJoinGameController::FinishJoining(bool entered) {
    IsJoiningGame.Set(false);
    // The exchange empties the member before the call. So a second FinishJoining, as when the
    // start popup closes after CreateGame, answers nobody twice, and the answer itself may begin
    // another join without losing its own callback.
    if (auto onGameLoaded = std::exchange(_onGameLoaded, nullptr)) onGameLoaded(entered);
}

// ---- The glossary and the statistics ----

void EducationGlossaryController::Sync() {
    RequestData(*this, Api::GetCoachingGlossary(), "Education Glossary", [this](auto& glossary) {
        // An empty glossary counts as no answer: it doesn't replace an earlier one, and on the
        // first download the classroom doesn't become ready.
        if (glossary->Categories.empty()) return Log::Error("Education Glossary has no categories");
        Model = glossary;
        _onLoaded();
    });
}

void EducationStatsController::Download() {
    RequestData(*this, Api::GetCoachingStatistics(), "Education Stats", [this](auto& stats) {
        if (stats->Aggregations.empty()) return Log::Error("Education Stats has no aggregations");
        Model = Make<EducationStatsModel>(stats->LocalizedLabelsByKey, stats->Aggregations);
        _onLoaded();
    });
}

EducationStatsModel::EducationStatsModel(const OrderedMap<Text, Text>& labelsByKey,
    const std::vector<Ref<EducationStatAggregation>>& aggregations) {
    for (auto& aggregation : aggregations) {
        // The assignment starts an empty list, so if two aggregations cover the same number of
        // games, the later one replaces the earlier. If none of its statistics has a label, the
        // list stays empty but its entry remains.
        auto& stats = Stats[aggregation->AggregatedGames] = {};
        for (auto& stat : aggregation->AggregatedStats) {
            if (!labelsByKey.Contains(stat->Key)) continue;
            auto& model = *stats.emplace_back(Make<EducationStatModel>());
            model.Key = stat->Key;
            model.Label = labelsByKey.At(stat->Key);
            model.Value = stat->Value;
            model.Progress = stat->Progress;
        }
    }
}

// Looks first for the span of games, then for the key within it; null if either is missing. With 1
// and "average-move-score", it searches the list that covers one game, which is how the lobby gets
// its figure.
Ref<EducationStatModel> EducationStatsModel::GetStatModel(int gameCount, const Text& key) const {
    auto stats = Stats.find(gameCount);
    if (stats == Stats.end()) return nullptr;
    auto stat = std::ranges::find(stats->second, key, [](auto& stat) { return stat->Key; });
    return stat == stats->second.end() ? nullptr : *stat;
}

}
