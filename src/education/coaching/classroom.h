// Everything about games with the coach except the board: how to join one, its language, the glossary and the
// player's statistics. "Education" is the name of this feature in code and data.
#pragma once
#include "app/games/start/game_language_popup.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/modes/api/records/coaching.h"

namespace Lexaro {

struct GameDetailDto;

// The language of games with the coach. Until the player chooses one, it is the player's first language.
class EducationLanguageController final : public LanguageSelectionController, public Tracked {
public:
    EducationLanguageController();
    GameLocale Locale() const override;

    Signal<> OnLanguageChanged;

private:
    Ref<PopupConfig> CreatePopupConfig() override;

    Connection _profileLanguage;
};

// Opens and creates games with the coach.
class EducationJoinGameController final : public Tracked {
public:
    EducationJoinGameController(const EducationLanguageController& language, Action<> onLoaded);

    bool IsLoaded() const { return _options != nullptr; }
    Text RecommendedCoachingLevel() const;
    int TeacherId() const { return _options ? _options->RecommendedTeacherId.value_or(0) : 0; }
    static Ref<GameDetailDto> ActiveGame();  // or null

    // Opens the game that is running, or creates one.
    void OpenGame(const Text& funnel, const Text& section, Answer<bool> entered);
    void CreateGame(Answer<Ref<GameDetailDto>> onGameCreate, const Text& funnel);

    Observable<bool> IsJoiningGame;

private:
    void FinishJoining(bool entered);

    const EducationLanguageController& _language;
    Ref<EducationOptionsResponse> _options;
    Answer<bool> _onGameLoaded;
};

class EducationGlossaryController final : public Tracked {
public:
    explicit EducationGlossaryController(Action<> onLoaded) : _onLoaded(std::move(onLoaded)) { Sync(); }
    void Sync();

    Ref<EducationGlossaryResponse> Model;  // null until the server has answered
    int FlowOrder = 0;  // the number of the last step that was reported to analytics

private:
    Action<> _onLoaded;
};

struct EducationStatModel : ModelBase {
    Text Key, Label;
    int Value = 0;
    EducationAggregatedStatProgress Progress{};
};

struct EducationStatsModel : ModelBase {
    // Statistics without a label are left out.
    EducationStatsModel(const OrderedMap<Text, Text>& labelsByKey,
        const std::vector<Ref<EducationStatAggregation>>& aggregations);
    Ref<EducationStatModel> GetStatModel(int gameCount, const Text& key) const;  // or null

    std::map<int, std::vector<Ref<EducationStatModel>>> Stats;  // by the number of games that they cover
};

class EducationStatsController final : public Tracked {
public:
    explicit EducationStatsController(Action<> onLoaded) : _onLoaded(std::move(onLoaded)) { Download(); }
    void Download();
    Ref<EducationStatModel> GetLobbyStatModel() const {
        return Model ? Model->GetStatModel(1, "average-move-score") : nullptr;
    }

    Ref<EducationStatsModel> Model;  // null until the server has answered

private:
    Action<> _onLoaded;
};

// Created when the feature is enabled. It is ready when the server has sent the options for new games, the
// glossary and the statistics.
class Classroom final : public Object {
public:
    explicit Classroom(const Action<>& onLoaded);  // calls onLoaded after each of these three answers
    bool IsReady() const { return Join.IsLoaded() && Glossary.Model && Stats.Model; }

    EducationLanguageController Language;
    EducationJoinGameController Join;
    EducationGlossaryController Glossary;
    EducationStatsController Stats;

private:
    Connection _menuLanguage;
};

}
