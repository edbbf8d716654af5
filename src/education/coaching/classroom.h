// "Education" is the coach: lessons, tips at the board, and what he makes of past games.
// What there is of coaching once the player may have it: his game, its language, the glossary and his statistics.
#pragma once
#include "app/games/start/game_language_popup.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/modes/api/records/coaching.h"

namespace Lexaro {

struct GameDetailDto;

// The player's own, until he chooses one.
class EducationLanguageController final : public LanguageSelectionController, public Tracked {
public:
    EducationLanguageController();
    GameLocale Locale() const override;

    Signal<> OnLanguageChanged;

private:
    Ref<PopupConfig> CreatePopupConfig() override;

    Connection _following;
};

// The one way into a coached game.
class EducationJoinGameController final : public Tracked {
public:
    EducationJoinGameController(const EducationLanguageController& language, Action<> onLoaded);

    bool IsLoaded() const { return _options != nullptr; }
    Text RecommendedCoachingLevel() const;
    int TeacherId() const { return _options ? _options->RecommendedTeacherId.value_or(0) : 0; }
    static Ref<GameDetailDto> ActiveGame();  // or null

    // the one that runs, or a new one
    void OpenGame(const Text& funnel, const Text& section, Answer<bool> entered);
    void CreateGame(Answer<Ref<GameDetailDto>> onGameCreate, const Text& funnel);

    Observable<bool> IsJoiningGame;

private:
    void Arrive(bool entered);

    const EducationLanguageController& _language;
    Ref<EducationOptionsResponse> _options;
    Answer<bool> _onGameLoaded;
};

class EducationGlossaryController final : public Tracked {
public:
    explicit EducationGlossaryController(Action<> onLoaded) : _onLoaded(std::move(onLoaded)) { Sync(); }
    void Sync();

    Ref<EducationGlossaryResponse> Model;  // null until it has come
    int FlowOrder = 0;  // of the last step that analytics have heard of

private:
    Action<> _onLoaded;
};

struct EducationStatModel : ModelBase {
    Text Key, Label;
    int Value = 0;
    EducationAggregatedStatProgress Progress{};
};

struct EducationStatsModel : ModelBase {
    // A statistic without a label is left out.
    EducationStatsModel(const OrderedMap<Text, Text>& labelsByKey,
        const std::vector<Ref<EducationStatAggregation>>& aggregations);
    Ref<EducationStatModel> GetStatModel(int aggregation, const Text& key) const;  // or null

    std::map<int, std::vector<Ref<EducationStatModel>>> Stats;  // by the number of games
};

class EducationStatsController final : public Tracked {
public:
    explicit EducationStatsController(Action<> onLoaded) : _onLoaded(std::move(onLoaded)) { Sync(); }
    void Sync();
    Ref<EducationStatModel> GetLobbyStatModel() const {
        return Model ? Model->GetStatModel(1, "average-move-score") : nullptr;
    }

    Ref<EducationStatsModel> Model;  // null until they have come

private:
    Action<> _onLoaded;
};

class Classroom final : public Object {
public:
    explicit Classroom(const Action<>& onLoaded);  // told whenever one of the server's three answers has come
    bool IsReady() const { return Join.IsLoaded() && Glossary.Model && Stats.Model; }

    EducationLanguageController Language;
    EducationJoinGameController Join;
    EducationGlossaryController Glossary;
    EducationStatsController Stats;

private:
    Connection _menuLanguage;
};

}
