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

static constexpr const char* conversationKey = "HelpConversation";
static constexpr const char* unseenCountKey = "HelpUnseenAnswers";
static constexpr size_t mostMessages = 60;
static constexpr float secondsToAnswer = 3;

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
                {"ENDING"}, {"LEVELS"}}},
        {"PEOPLE", {{"OPPONENTS"}, {"CHAT"}}},
        {"ACCOUNT", {{"SETTINGS"}, {"RECOVERY"}, {"TWO_DEVICES"}, {"REMINDERS"}, {"PRIVACY"}}},
        {"STORE", {{"GEMS"}, {"6169"}, {"ADVERTS"}}},
        {"MORE", {{"3112"}, {"SLOW"}}},
    };
    return sections;
}

const HelpArticle* HelpDesk::Find(std::string_view articleId) {
    for (auto& section : Sections()) {
        for (auto& article : section.articles) {
            if (article.id == articleId) return &article;
        }
    }
    return nullptr;
}

static std::string AsTyped(const Text& text) {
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
static bool Begins(std::string_view word, std::string_view beginning) {
    return beginning.ends_with('.') ? word == beginning.substr(0, beginning.size() - 1)
                                    : word.starts_with(beginning);
}

// The same for words with a typing error, such as "pasword" or "freind". The first letter must be right.
// Short words must be spelt correctly.
static bool BeginsWithSlip(std::string_view word, std::string_view beginning) {
    const bool isLongEnough = beginning.size() >= 6 && word.size() >= 5;
    if (!isLongEnough || beginning.ends_with('.') || word[0] != beginning[0]) return false;
    const size_t same = size_t(std::ranges::mismatch(word, beginning).in1 - word.begin());
    if (same == word.size()) return same + 1 == beginning.size();
    const std::string_view typed = word.substr(same);
    const std::string_view meant = beginning.substr(same);
    const bool isSwapped =
        typed.size() > 1 && meant.size() > 1 && typed[0] == meant[1] && typed[1] == meant[0];
    if (typed.starts_with(meant.substr(1))) return true;            // a letter is missing
    if (typed.substr(1).starts_with(meant)) return true;            // there is a letter too many
    if (typed.substr(1).starts_with(meant.substr(1))) return true;  // a letter is wrong
    return isSwapped && typed.substr(2).starts_with(meant.substr(2));
}

// Scores how likely the question is about each article. Each word of the question has 60 points, which are
// divided among the articles that it belongs to. So a word that fits few articles counts more.
static std::vector<std::pair<const HelpArticle*, int>> LikelyArticles(const Text& question) {
    std::vector<std::pair<const HelpArticle*, int>> likely;
    std::vector<std::vector<Text>> known;  // for each article, the beginnings of its words
    for (auto& section : HelpDesk::Sections()) {
        for (auto& article : section.articles) {
            // An article that is about no particular subject has no such text.
            const LocalizableString beginnings{Concat("HELP_", article.id, "_WORDS"), ""};
            known.push_back(Split(beginnings.Localize(), " ", true));
            likely.emplace_back(&article, 0);
        }
    }
    for (auto& word : PlainWords(question)) {
        for (auto* fits : {&Begins, &BeginsWithSlip}) {
            std::vector<size_t> articles;
            for (size_t i = 0; i < known.size(); ++i) {
                if (std::ranges::any_of(known[i], [&](auto& beginning) { return fits(word, beginning); })) {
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
const HelpArticle* HelpDesk::BestFor(const Text& question) {
    std::set<std::string> words;
    for (auto& word : Split(Replace(Replace(AsTyped(question), "?", " "), ",", " "), " ", true)) {
        if (word.Size() > 3) words.insert(word.Str());
    }
    const HelpArticle* best = nullptr;
    std::pair highest{0, 0};
    for (auto& [article, likeliness] : LikelyArticles(question)) {
        if (likeliness == 0) continue;
        std::pair score{likeliness, 0};
        const std::string title = AsTyped(article->Title());
        const std::string body = AsTyped(article->Body());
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

static void Open(Ref<PopupConfig> config) {
    Service<IPopupsService>()->OpenPopup(std::move(config));
}

void HelpDesk::ShowHelp() {
    Open(Make<HelpConfig>());
}
void HelpDesk::ShowFAQSection(const Text& id) {
    Open(Make<HelpConfig>(id));
}
void HelpDesk::ShowFAQ(const Text& id) {
    auto* article = Find(id);
    if (article) {
        Open(Make<HelpArticleConfig>(*article));
    } else {
        ShowHelp();
    }
}

void HelpDesk::StartSupportConversation() {
    Open(Make<PopupConfig>("HelpConversationPopupContent", "popups/help.ab"));
}

// ---- Questions ----

void TellOfHelp(const char* what, const Value& value) {
    Service<IAnalyticsEventApi>()->TrackCustomEvent("helpshift", {{what, value}});
}

static Value::List ReadKept() {
    Text stored = PlayerPrefsProxy::GetString(OwnKey(conversationKey));
    return stored.Empty() ? Value::List() : ParseJson(stored).As<Value::List>();
}

const std::vector<Ref<HelpMessage>>& HelpDesk::Conversation() {
    if (!_conversation) {
        _conversation.emplace();
        auto messages = ReadKept();
        // Old messages are only dropped here, so that none disappears while the player reads.
        if (messages.size() > mostMessages) messages.erase(messages.begin(), messages.end() - mostMessages);
        for (auto& message : messages) {
            _conversation->push_back(
                Make<HelpMessage>(message["words"].ToText(), message["own"] == Value(true)));
        }
        if (_conversation->empty()) Add(HelpText("WELCOME"), false);
        // The player may have closed the program before the last questions were answered.
        for (auto& message : *_conversation | std::views::reverse) {
            if (!message->IsOwn) break;
            _unanswered.push_front(message->Words);
        }
        Think();
    }
    return *_conversation;
}

void HelpDesk::Add(Text text, bool isOwn) {
    _conversation->push_back(Make<HelpMessage>(std::move(text), isOwn));
    Value::List all;
    for (auto& message : *_conversation) {
        all.push_back(Value::Map{{"words", message->Words}, {"own", message->IsOwn}});
    }
    PlayerPrefsProxy::PutString(OwnKey(conversationKey), ToJson(Value(all)));
}

void HelpDesk::Ask(const Text& question) {
    if (Trim(question).empty()) return;
    Conversation();
    if (_conversation->size() == 1) TellOfHelp("unique_conversation_started");
    Add(question, true);
    TellOfHelp("user_responded");
    _awaitsRating = false;
    _unanswered.push_back(question);
    Changed.Raise();
    Think();
}

void HelpDesk::Think() {
    if (_unanswered.empty() || _thinking) return;
    _thinking = TickerTimeout(secondsToAnswer, [this] {
        const Text question = _unanswered.front();
        _unanswered.pop_front();
        Answer(question);
        Think();
    });
}

void HelpDesk::Answer(const Text& question) {
    auto* article = BestFor(question);
    Add(article ? Concat(article->Title(), "\n\n", article->Body()) : HelpText("NO_ANSWER").Str(), false);
    _unjudged = article ? _conversation->back() : nullptr;
    SetUnseen(GetPendingNotificationsCount() + 1);
    Service<PushNotificationService>()->Notify(article ? article->Title() : HelpText("TITLE"),
        PushNotificationService::FromServer(/*deepLink=*/nullptr, /*contentId=*/nullptr, "helpshift"));
    Changed.Raise();
}

void HelpDesk::Judge(bool hasHelped) {
    if (!AwaitsVerdict()) return;
    _unjudged = nullptr;
    TellOfHelp(hasHelped ? "accepted_resolution" : "rejected_resolution");
    Add(HelpText(hasHelped ? "HELPED" : "NOT_HELPED"), false);
    _awaitsRating = hasHelped;
    Changed.Raise();
}

void HelpDesk::Rate(int stars) {
    if (!std::exchange(_awaitsRating, false)) return;
    TellOfHelp("survey_score", stars);
    Changed.Raise();
}

int HelpDesk::GetPendingNotificationsCount() const {
    return PlayerPrefsProxy::GetInt(OwnKey(unseenCountKey));
}
void HelpDesk::SeeAnswers() {
    if (GetPendingNotificationsCount() > 0) SetUnseen(0);
}
void HelpDesk::SetUnseen(int count) {
    PlayerPrefsProxy::PutInt(OwnKey(unseenCountKey), count);
    DomainEvents::Raise(HelpNotificationCountUpdatedEvent{count});
}

}
