#include "sdk/care/help_desk.h"

#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/popups_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/names.h"
#include "platform/services/user_service.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/care/help_popups.h"
#include "sdk/care/notifications.h"

namespace Lexaro {

static constexpr const char* ConversationKey = "HelpConversation";
static constexpr const char* UnseenCountKey = "HelpUnseenAnswers";
static constexpr size_t MaxMessages = 60;
static constexpr float SecondsToAnswer = 3;

// ---- Articles ----

static Text HelpText(const std::string& key) {
    return LocalizableString{"HELP_" + key}.Localize();
}
Text HelpArticle::Title() const {
    return HelpText(id);
}
Text HelpArticle::Body() const {
    return HelpText(Concat(id, "_TEXT"));
}
Text HelpSection::Title() const {
    return HelpText(Concat("SECTION_", id));
}

const std::vector<HelpSection>& HelpDesk::Sections() {
    static const std::vector<HelpSection> sections{
        {"PLAYING",
            {{"FIRST_WORD"}, {"KEYBOARD"}, {"POINTS"}, {"BAD_LETTERS"}, {"INVALID_WORD"}, {"TIME"},
                {"ENDING"}, {"LEVELS"}, {"PRIZES"}}},
        {"PEOPLE", {{"OPPONENTS"}, {"CHAT"}}},
        {"ACCOUNT", {{"SETTINGS"}, {"RECOVERY"}, {"TWO_DEVICES"}, {"REMINDERS"}, {"PRIVACY"}}},
        {"STORE", {{"GEMS"}, {"6169"}, {"ADVERTS"}}},
        {"MORE", {{"3112"}, {"SLOW"}}},
    };
    return sections;
}

const HelpArticle* HelpDesk::FindArticle(std::string_view articleId) {
    for (auto& section : Sections()) {
        for (auto& article : section.articles) {
            if (article.id == articleId) return &article;
        }
    }
    return nullptr;
}

static std::string ToPlainText(const Text& text) {
    return Replace(ToLower(text), "’", "'");
}

// Splits a text into words in lower case and without accents: "C’était" becomes "c" and "etait".
static std::vector<Text> PlainWords(const Text& text) {
    std::string letters;
    for (char32_t c : CodePoints(text)) AppendCodePoint(letters, IsLetterOrDigit(c) ? c : U' ');
    return Split(ToLower(PlainName(letters)), " ", true);
}

// HELP_<id>_WORDS lists how words begin that belong to an article. An entry with a full stop is a whole
// word: "ad." doesn't match "add".
static bool MatchesBeginning(std::string_view word, std::string_view beginning) {
    return beginning.ends_with('.') ? word == beginning.substr(0, beginning.size() - 1)
                                    : word.starts_with(beginning);
}

// The same for words with a typing error, such as "pasword" or "freind". The first letter must be right.
// Short words must be spelt correctly.
static bool MatchesWithTypo(std::string_view word, std::string_view beginning) {
    const bool isLongEnough = beginning.size() >= 6 && word.size() >= 5;
    if (!isLongEnough || beginning.ends_with('.') || word[0] != beginning[0]) return false;
    const size_t sameLength = size_t(std::ranges::mismatch(word, beginning).in1 - word.begin());
    if (sameLength == word.size()) return sameLength + 1 == beginning.size();
    const std::string_view typed = word.substr(sameLength);
    const std::string_view meant = beginning.substr(sameLength);
    const bool isSwapped =
        typed.size() > 1 && meant.size() > 1 && typed[0] == meant[1] && typed[1] == meant[0];
    if (typed.starts_with(meant.substr(1))) return true;            // a letter is missing
    if (typed.substr(1).starts_with(meant)) return true;            // there is a letter too many
    if (typed.substr(1).starts_with(meant.substr(1))) return true;  // a letter is wrong
    return isSwapped && typed.substr(2).starts_with(meant.substr(2));
}

// Scores how likely the question is about each article. Each word of the question has 60 points, which are
// divided among the articles that it belongs to. So a word that fits few articles counts more.
static std::vector<std::pair<const HelpArticle*, int>> ScoreArticles(const Text& question) {
    std::vector<std::pair<const HelpArticle*, int>> likely;
    std::vector<std::vector<Text>> beginningsByArticle;  // for each article, the beginnings of its words
    for (auto& section : HelpDesk::Sections()) {
        for (auto& article : section.articles) {
            // An article that is about no particular subject has no such text.
            const LocalizableString beginnings{Concat("HELP_", article.id, "_WORDS"), ""};
            // Translators may separate them by commas, and begin some with a capital.
            const std::string words = Replace(ToPlainText(beginnings.Localize()), ",", " ");
            beginningsByArticle.push_back(Split(words, " ", true));
            likely.emplace_back(&article, 0);
        }
    }
    for (auto& word : PlainWords(question)) {
        for (auto* matches : {&MatchesBeginning, &MatchesWithTypo}) {
            std::vector<size_t> articles;
            for (size_t i = 0; i < beginningsByArticle.size(); ++i) {
                if (std::ranges::any_of(
                        beginningsByArticle[i], [&](auto& beginning) { return matches(word, beginning); })) {
                    articles.push_back(i);
                }
            }
            for (size_t i : articles) likely[i].second += 60 / int(articles.size());
            if (!articles.empty()) break;
        }
    }
    return likely;
}

// If two articles are equally likely, the one whose own text has more words of the question wins. A word
// in the title counts three times as much as one in the text.
const HelpArticle* HelpDesk::FindBestArticle(const Text& question) {
    std::set<std::string> words;
    for (auto& word : Split(Replace(Replace(ToPlainText(question), "?", " "), ",", " "), " ", true)) {
        if (word.Size() > 3) words.insert(word.Str());
    }
    const HelpArticle* best = nullptr;
    std::pair highest{0, 0};
    for (auto& [article, likeliness] : ScoreArticles(question)) {
        if (likeliness == 0) continue;
        std::pair score{likeliness, 0};
        const std::string title = ToPlainText(article->Title());
        const std::string body = ToPlainText(article->Body());
        for (auto& word : words) {
            score.second += 3 * (title.find(word) != title.npos) + (body.find(word) != body.npos);
        }
        if (!best || score > highest) {
            highest = score;
            best = article;
        }
    }
    return best;
}

// ---- Screens ----

static void OpenHelpPopup(Ref<PopupConfig> config) {
    Service<IPopupsService>()->OpenPopup(std::move(config));
}

void HelpDesk::ShowHelp() {
    OpenHelpPopup(Make<HelpConfig>());
}
void HelpDesk::ShowFAQSection(const Text& id) {
    OpenHelpPopup(Make<HelpConfig>(id));
}
void HelpDesk::ShowFAQ(const Text& id) {
    auto* article = FindArticle(id);
    if (article) {
        OpenHelpPopup(Make<HelpArticleConfig>(*article));
    } else {
        ShowHelp();
    }
}

void HelpDesk::StartSupportConversation() {
    OpenHelpPopup(Make<PopupConfig>("HelpConversationPopupContent", "popups/help.ab"));
}

// ---- Questions ----

void TrackHelpEvent(const char* name, const Value& value) {
    Service<IAnalyticsEventApi>()->TrackCustomEvent("helpshift", {{name, value}});
}

static Value::List ReadConversation() {
    Text stored = PlayerPrefsProxy::GetString(PlayerKey(ConversationKey));
    return stored.Empty() ? Value::List() : ParseJson(stored).As<Value::List>();
}

const std::vector<Ref<HelpMessage>>& HelpDesk::OpenConversation() {
    if (!_conversation) {
        _conversation.emplace();
        auto messages = ReadConversation();
        // Old messages are only dropped here, so that none disappears while the player reads.
        if (messages.size() > MaxMessages) messages.erase(messages.begin(), messages.end() - MaxMessages);
        for (auto& message : messages) {
            _conversation->push_back(
                Make<HelpMessage>(message["words"].ToText(), message["own"] == Value(true)));
        }
        if (_conversation->empty()) AddMessage(HelpText("WELCOME"), false);
        // The player may have closed the program before the last questions were answered.
        for (auto& message : *_conversation | std::views::reverse) {
            if (!message->IsOwn) break;
            _unansweredQuestions.push_front(message->Words);
        }
        ScheduleAnswer();
    }
    return *_conversation;
}

void HelpDesk::AddMessage(Text text, bool isOwn) {
    _conversation->push_back(Make<HelpMessage>(std::move(text), isOwn));
    Value::List savedMessages;
    for (auto& message : *_conversation) {
        savedMessages.push_back(Value::Map{{"words", message->Words}, {"own", message->IsOwn}});
    }
    PlayerPrefsProxy::PutString(PlayerKey(ConversationKey), ToJson(Value(savedMessages)));
}

void HelpDesk::SendQuestion(const Text& question) {
    if (Trim(question).empty()) return;
    OpenConversation();
    if (_conversation->size() == 1) TrackHelpEvent("unique_conversation_started");
    AddMessage(question, true);
    TrackHelpEvent("user_responded");
    _awaitsRating = false;
    _unansweredQuestions.push_back(question);
    Changed.Raise();
    ScheduleAnswer();
}

void HelpDesk::ScheduleAnswer() {
    if (_unansweredQuestions.empty() || _answerTimer) return;
    _answerTimer = TickerTimeout(SecondsToAnswer, [this] {
        const Text question = _unansweredQuestions.front();
        _unansweredQuestions.pop_front();
        AnswerQuestion(question);
        ScheduleAnswer();
    });
}

void HelpDesk::AnswerQuestion(const Text& question) {
    auto* article = FindBestArticle(question);
    AddMessage(
        article ? Concat(article->Title(), "\n\n", article->Body()) : HelpText("NO_ANSWER").Str(), false);
    _unjudgedAnswer = article ? _conversation->back() : nullptr;
    SetUnseenCount(GetPendingNotificationsCount() + 1);
    Service<PushNotificationService>()->Notify(article ? article->Title() : HelpText("TITLE"),
        PushNotificationService::MakeServerData(/*deepLink=*/nullptr, /*contentId=*/nullptr, "helpshift"));
    Changed.Raise();
}

void HelpDesk::SubmitVerdict(bool hasHelped) {
    if (!AwaitsVerdict()) return;
    _unjudgedAnswer = nullptr;
    TrackHelpEvent(hasHelped ? "accepted_resolution" : "rejected_resolution");
    AddMessage(HelpText(hasHelped ? "HELPED" : "NOT_HELPED"), false);
    _awaitsRating = hasHelped;
    Changed.Raise();
}

void HelpDesk::SubmitRating(int stars) {
    if (!std::exchange(_awaitsRating, false)) return;
    TrackHelpEvent("survey_score", stars);
    Changed.Raise();
}

int HelpDesk::GetPendingNotificationsCount() const {
    return PlayerPrefsProxy::GetInt(PlayerKey(UnseenCountKey));
}
void HelpDesk::MarkAnswersSeen() {
    if (GetPendingNotificationsCount() > 0) SetUnseenCount(0);
}
void HelpDesk::SetUnseenCount(int count) {
    PlayerPrefsProxy::PutInt(PlayerKey(UnseenCountKey), count);
    DomainEvents::Raise(HelpNotificationCountUpdatedEvent{count});
}

}
