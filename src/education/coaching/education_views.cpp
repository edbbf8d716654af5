/*
 * Supplies the popup configs and view models for the coach's lobby, glossary and statistics. A
 * popup reads its data from its config in ProcessConfig and copies it into the observables that
 * Fields hands to the binder; the elements of its lists do the same from their model in
 * OnModelUpdate. A press on a topic or on a span of games goes from the element up to its popup,
 * which is found through the node tree. The lobby, glossary and topic popups pass on one
 * Classroom, and the two glossary popups number their analytics steps with the FlowOrder counter
 * in it.
 */
#include "education/coaching/education_views.h"

#include "base/strings.h"
#include "education/api/education_service.h"
#include "education/api/enums/ftue_sequences.h"
#include "education/coaching/education_analytics.h"
#include "education/coaching/move_assessment.h"
#include "education/coaching/register.h"
#include "engine/device.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/player_model.h"
#include "platform/games/api/game_events.h"

namespace Lexaro {

namespace {

// The server sends either the key of a text or the text itself.
Text Translate(const Text& text) {
    // The text goes in twice, as key and as fallback, so that both cases work without having to
    // tell them apart.
    return LocalizableString(text, text).Localize();
}

// One config type serves the lobby, the glossary and the topic popup, so they share the same
// Classroom object.
struct ClassroomConfig : PopupConfig {
    Ref<Classroom> Room;
    // Stays null for the lobby and the glossary. OpenTopic sets it before it opens the topic
    // popup, which dereferences it in ProcessConfig.
    Ref<EducationGlossaryTopic> Topic;

    // The inherited member PopupContentAnalyticsModel has the same name as its type, so the
    // parameter's type is written with its full namespace.
    ClassroomConfig(
        Text asset, Text archive, Ref<Classroom> room, Ref<::Harbix::PopupContentAnalyticsModel> screen)
        : PopupConfig(std::move(asset), std::move(archive)), Room(std::move(room)) {
        PopupContentAnalyticsModel = std::move(screen);
    }
};

// ---- The lobby ----

// Shows the coach on cards that lead to the coach.
class CoachVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _coach, _isFirstTime); }
    // Both values are read afresh whenever the component is enabled. Nothing here listens for
    // changes in between.
    void OnEnabled() override {
        Service<IEducationService> education;
        _coach.Set(education->GetTeacherModel());
        _isFirstTime.Set(education->IsFtuePending());
    }
    Observable<Ref<LexaroPlayerModel>> _coach;
    Observable<bool> _isFirstTime;
};

// The match and the language can change while the lobby is open, so Refresh reads them again on
// every such event. The statistic is read only in ProcessConfig.
class EducationLobbyPopup final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _hasMatch, _isJoining, _onPlayPressed, _currentLocale, _openLanguagePopup,
            _onStatsPressed, _onGlossaryPressed, _stat, _hasStat);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // Drops the listeners of an earlier run. Without this, a second ProcessConfig would leave
        // two sets, and each event would be handled twice.
        _connections.Clear();
        _connections +=
            Room().Join.IsJoiningGame.AddListener([this](bool isJoining) { _isJoining.Set(isJoining); });
        _connections += Room().Language.OnLanguageChanged.Connect([this] { Refresh(); });
        _connections +=
            DomainEvents::RegisterDomainEventHandler<GameCacheUpdatedEvent>([this](auto&) { Refresh(); });
        _stat.Set(Room().Stats.GetLobbyStatModel());
        // A statistic that is missing or still 0 counts as none: a null model or a Value of 0
        // gives false, a Value of 3 gives true.
        _hasStat.Set(_stat.Value() && _stat.Value()->Value > 0);
        Refresh();
    }
    // The introduction is triggered only for a player without an active match. This relies on
    // ProcessConfig having called Refresh, which sets _hasMatch.
    void OnIntroComplete() override {
        if (!_hasMatch) {
            Service<ITriggerService>()->CheckTrigger(
                FtueSequences::EDUCATION_LOBBY, /*callback=*/nullptr, /*allowDynamic=*/false);
        }
    }

    // The reference points into the config, which holds the Ref. Code that passes the room on to
    // another popup takes the Ref from the config instead.
    Classroom& Room() const { return *ConfigAs<ClassroomConfig>().Room; }
    // Reads both values whichever event came, so the handlers needn't know what has changed.
    void Refresh() {
        _hasMatch.Set(EducationJoinGameController::ActiveGame() != nullptr);
        _currentLocale.Set(Room().Language.Locale());
    }
    void Play() {
        // Ignores further presses while a game is being joined, so that a double tap doesn't open
        // it twice.
        if (!_isJoining) Room().Join.OpenGame("EducationLobby", /*section=*/"", /*entered=*/nullptr);
    }
    void ShowStats() {
        EducationAnalytics::SendStatsPressed();
        Service<IPopupsService>()->OpenPopup(EducationPopups::Stats(Room().Stats.Model));
    }
    void ShowGlossary() {
        EducationAnalytics::SendGlossaryPressed();
        Service<IPopupsService>()->OpenPopup(EducationPopups::Glossary(ConfigAs<ClassroomConfig>().Room));
    }

    Observable<bool> _hasMatch, _isJoining, _hasStat;
    Observable<GameLocale> _currentLocale;
    Observable<Ref<EducationStatModel>> _stat;
    // The actions look up the room when they are pressed, not when these members are initialized.
    Observable<Action<>> _onPlayPressed{[this] { Play(); }};
    Observable<Action<>> _openLanguagePopup{[this] { Room().Language.OpenDictionaryLanguage(); }};
    Observable<Action<>> _onStatsPressed{[this] { ShowStats(); }};
    Observable<Action<>> _onGlossaryPressed{[this] { ShowGlossary(); }};
    Connections _connections;
};

// ---- The glossary ----

class EducationGlossaryPopup final : public PopupContent {
public:
    // Opens the popup of a topic and counts two steps for it, one for the tap here and one when
    // the topic has appeared. After the glossary has opened with step 2, the tap is sent as 3 and
    // the topic's own opening as 4. The counter goes up before the event is sent, because the
    // event carries the number of the new step.
    void OpenTopic(const Ref<EducationGlossaryTopic>& topic) {
        auto& room = ConfigAs<ClassroomConfig>().Room;
        ++room->Glossary.FlowOrder;
        EducationAnalytics::SendGlossaryTopicPressed(topic->Key, room->Glossary.FlowOrder);
        auto screen = EducationAnalytics::TopicScreen(topic->Key);
        auto config =
            Make<ClassroomConfig>("EducationGlossaryTopicPopup", "lobby/education/glossary.ab", room, screen);
        config->Topic = topic;
        Service<IPopupsService>()->OpenPopup(config);
    }

private:
    static constexpr int INITIAL_FLOW_ORDER = 2;  // the first step is the tap on the glossary's card

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _categories);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // The list is emptied first because AddRange appends; a second run would otherwise show
        // the categories twice.
        _categories.Clear();
        _categories.AddRange(ConfigAs<ClassroomConfig>().Room->Glossary.Model->Categories);
    }
    void OnIntroComplete() override {
        // This must be a reference, since the topic popups go on counting from the value stored in
        // the classroom.
        int& flowOrder = ConfigAs<ClassroomConfig>().Room->Glossary.FlowOrder;
        // Starts the count again, so that a new visit to the glossary doesn't continue the numbers
        // of the last one.
        flowOrder = INITIAL_FLOW_ORDER;
        EducationAnalytics::SendGlossaryOpened(flowOrder);
    }

    ObservableList<Ref<EducationGlossaryCategory>> _categories;
};

// Shows one category: its translated title and the list of its topics.
class EducationGlossaryCategoryElementVM final : public ViewModel<EducationGlossaryCategory> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _title, _topics);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _title.Set(Translate(Model()->Title));
        _topics.Clear();
        _topics.AddRange(Model()->Topics);
    }

    Observable<Text> _title;
    ObservableList<Ref<EducationGlossaryTopic>> _topics;
};

// Shows a topic as an entry of a category. It must sit below an EducationGlossaryPopup in the node
// tree, because a press looks for that popup among the parents and hands it the topic.
class EducationGlossaryTopicElementVM final : public ViewModel<EducationGlossaryTopic> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _image, _title, _content, _onViewPressed);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _image.Set(Model()->TopicLogo);
        _title.Set(Translate(Model()->Title));
        _content.Set(Translate(Model()->Description));
    }

    Observable<Ref<CompressedImageDto>> _image;
    Observable<Text> _title, _content;
    Observable<Action<>> _onViewPressed{
        [this] { node->GetInParents<EducationGlossaryPopup>()->OpenTopic(Model()); }};
};

// Shows a single topic with its blocks. Its config must have Topic set, as OpenTopic does.
class EducationGlossaryTopicPopup final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _logo, _description, _blocks);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        const auto& topic = *ConfigAs<ClassroomConfig>().Topic;
        // titleString belongs to the base class, so it is missing from this class's own Fields.
        titleString = Translate(topic.Title);
        _logo.Set(topic.TopicLogo);
        _description.Set(Translate(topic.Description));
        _blocks.Clear();
        _blocks.AddRange(topic.Blocks);
    }
    void OnIntroComplete() override {
        int& flowOrder = ConfigAs<ClassroomConfig>().Room->Glossary.FlowOrder;
        // Continues the glossary's count instead of resetting it, so that opening a topic is a
        // later step of the same visit.
        ++flowOrder;
        EducationAnalytics::SendGlossaryOpened(flowOrder);
    }

    Observable<Ref<CompressedImageDto>> _logo;
    Observable<Text> _description;
    ObservableList<Ref<EducationGlossaryItemBlock>> _blocks;
};

// A paragraph, picture or link of a topic. Videos are shown as links, which open in the browser.
class EducationGlossaryBlockElementVM final : public ViewModel<EducationGlossaryItemBlock> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _contentType, _content, _image, _onClick);
        ViewModel::Fields(binder);
    }
    // Turns a block into what the screen can show. A Text block gets translated content and no
    // image; an Image block gets an image that loads from its content; a Video block keeps its
    // content as it is and is presented as a Hyperlink.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const auto type = Model()->ContentType;
        // For other types the image is set to null, which also removes the picture of a model
        // shown here before.
        auto image = type == EducationGlossaryContentType::Image ? Make<CompressedImageDto>() : nullptr;
        if (image) image->OriginalUrl = Model()->Content;
        _image.Set(image);
        // Only text is translated. The content of the other types is an address and must reach the
        // screen unchanged.
        _content.Set(
            type == EducationGlossaryContentType::Text ? Translate(Model()->Content) : Model()->Content);
        _contentType.Set(
            type == EducationGlossaryContentType::Video ? EducationGlossaryContentType::Hyperlink : type);
    }

    Observable<EducationGlossaryContentType> _contentType;
    Observable<Text> _content;
    Observable<Ref<CompressedImageDto>> _image;
    Observable<Action<>> _onClick{[this] { Engine::System::OpenUrl(Model()->Content); }};
};

// ---- Statistics ----

// A button that chooses how many of the last games the statistics cover.
struct GameSpanModel : ModelBase {
    // Also the key of this span's statistics in EducationStatsModel::Stats.
    int Games = 0;
    // Written by EducationStatsPopup::Select, which keeps at most one span selected.
    bool IsSelected = false;
};

// Lets the player switch between spans of games. The popup owns the selection; the buttons only
// report a press to Select and redraw when their model changes.
class EducationStatsPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<EducationStatsModel> Model;
        explicit Config(Ref<EducationStatsModel> model)
            : PopupConfig("EducationStatsPopup", "lobby/education/stats.ab"), Model(std::move(model)) {}
    };

    // Marks one span and shows its statistics. The number must be a key of Stats, and the callers
    // ensure this by passing the Games of a span made from that map. With spans of 5, 10 and 20
    // games, Select(10) sets IsSelected to false, true and false and then lists the entries stored
    // under 10.
    void Select(int games) {
        for (auto span : _spans) {
            span->IsSelected = span->Games == games;
            // IsSelected is a plain field, so its button learns of the new value only through this
            // call. The span that loses the selection needs it too.
            span->RaiseChange();
        }
        _stats.Clear();
        _stats.AddRange(ConfigAs<Config>().Model->Stats.at(games));
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _spans, _hasChoice, _stats);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _spans.Clear();
        for (auto& [games, stats] : ConfigAs<Config>().Model->Stats) {
            auto span = Make<GameSpanModel>();
            span->Games = games;
            _spans.Add(span);
        }
        // With a single span there is nothing to choose between.
        _hasChoice.Set(_spans.Count() > 1);
        // Comes after the loop, because Select goes through _spans to mark the chosen one. If
        // there are no statistics at all, nothing is selected.
        if (_spans.Any()) Select(_spans[0]->Games);
    }

    ObservableList<Ref<GameSpanModel>> _spans;
    ObservableList<Ref<EducationStatModel>> _stats;
    Observable<bool> _hasChoice;
};

class EducationStatsSpanVM final : public ViewModel<GameSpanModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _label, _isSelected, _onSelected);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // The singular has its own text: 1 game takes the first key, 5 games take the second.
        const auto label = Model()->Games == 1 ? "EDUCATION_STATS_AGGREGATION_LAST_SINGLE"_text
                                               : "EDUCATION_STATS_AGGREGATION_LAST_PLURAL"_text;
        // The number is put in after translation, so each language can place {0} where its grammar
        // needs it.
        _label.Set(Replace(label.Localize(), "{0}", Concat(Model()->Games)));
        _isSelected.Set(Model()->IsSelected);
    }

    Observable<Text> _label;
    Observable<bool> _isSelected;
    Observable<Action<>> _onSelected{
        [this] { node->GetInParents<EducationStatsPopup>()->Select(Model()->Games); }};
};

class EducationStatElementVM final : public ViewModel<EducationStatModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, EducationStatElementVM, _icons); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _title, _value, _progress);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _title.Set(Translate(Model()->Label));
        _value.Set(Model()->Value);
        _progress.Set(Model()->Progress);
        // Shows the icon whose node name equals the statistic's key and hides the others. A key
        // without a matching child leaves no icon visible, so a new statistic also needs a node
        // with its name.
        for (Node* icon : _icons->Children()) icon->SetActive(icon->name == Model()->Key);
    }

    Weak<Node> _icons;  // has one child for each statistic, named by its key
    Observable<Text> _title;
    Observable<int> _value;
    Observable<EducationAggregatedStatProgress> _progress;
};

}

// Like the two functions below, this only builds the config; the caller opens the popup with it.
Ref<PopupConfig> EducationPopups::Lobby(const Ref<Classroom>& classroom) {
    return Make<ClassroomConfig>(
        "EducationLobbyPopup", "lobby/education.ab", classroom, EducationAnalytics::LobbyScreen());
}

Ref<PopupConfig> EducationPopups::Glossary(const Ref<Classroom>& classroom) {
    return Make<ClassroomConfig>("EducationGlossaryPopup", "lobby/education/glossary.ab", classroom,
        EducationAnalytics::GlossaryScreen());
}

Ref<PopupConfig> EducationPopups::Stats(const Ref<EducationStatsModel>& stats) {
    return Make<EducationStatsPopup::Config>(stats);
}

// The views above are in an unnamed namespace and can't be listed from elsewhere, so a new one
// must be added here. EducationAssessmentVM comes from move_assessment.h.
void RegisterCoaching() {
    REGISTER_PARTS(CoachVM, EducationAssessmentVM, EducationGlossaryBlockElementVM,
        EducationGlossaryCategoryElementVM, EducationGlossaryPopup, EducationGlossaryTopicElementVM,
        EducationGlossaryTopicPopup, EducationLobbyPopup, EducationStatElementVM, EducationStatsPopup,
        EducationStatsSpanVM);
}

}
