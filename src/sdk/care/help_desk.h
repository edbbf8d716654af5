// The help centre: articles in sections, and a conversation in which the player asks questions. The
// answers come from the program itself, which looks for the article that fits best.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/of_player.h"
#include "platform/foundation/clock.h"
#include "sdk/care/api/customer_care.h"

namespace Lexaro {

struct HelpArticle {
    // The texts of an article are HELP_<id>, its title, and HELP_<id>_TEXT. HELP_<id>_WORDS lists
    // words by which FindBestArticle recognises questions about it.
    const char* id;
    Text Title() const;
    Text Body() const;
};
struct HelpSection {
    const char* id;  // its title is HELP_SECTION_<id>
    std::vector<HelpArticle> articles;
    Text Title() const;
};

struct HelpMessage : ModelBase {
    Text Words;
    bool IsOwn;  // the player's

    HelpMessage(Text words, bool isOwn) : Words(std::move(words)), IsOwn(isOwn) {}
};

struct QuestionsOfPlayer {
    std::optional<std::vector<Ref<HelpMessage>>> _conversation;  // empty until it has been loaded
    std::deque<Text> _unansweredQuestions;
    TickerTimeout _answerTimer;     // runs until the next question is answered
    Ref<HelpMessage> _unjudgedAnswer;  // the last answer, until the player says whether it has helped
    bool _awaitsRating = false;
};

class HelpDesk : OfPlayer<QuestionsOfPlayer>, public ICustomerSupportApi, public Tracked {
public:
    static const std::vector<HelpSection>& Sections();
    static const HelpArticle* FindArticle(std::string_view articleId);
    static const HelpArticle* FindBestArticle(const Text& question);  // null if no article fits

    bool IsAvailable() const override { return true; }
    void ShowHelp() override;
    void ShowFAQSection(const Text& id) override;
    void ShowFAQ(const Text& id) override;  // shows all sections if there is no such article
    void StartSupportConversation() override;
    int GetPendingNotificationsCount() const override;

    // The first call loads the conversation, and begins to answer what was left without an answer.
    const std::vector<Ref<HelpMessage>>& OpenConversation();
    void SendQuestion(const Text& question);
    void MarkAnswersSeen();  // called when the player sees the conversation
    bool AwaitsVerdict() const {
        return _unjudgedAnswer && _conversation && _conversation->back() == _unjudgedAnswer;
    }
    void SubmitVerdict(bool hasHelped);  // the player's verdict on the last answer
    bool AwaitsRating() const { return _awaitsRating; }
    void SubmitRating(int stars);
    Signal<> Changed;
    int OpenPopups = 0;  // of the help centre

private:
    void AddMessage(Text text, bool isOwn);
    void ScheduleAnswer();
    void AnswerQuestion(const Text& question);
    void SetUnseenCount(int count);
};

// Reports to the collector what the player does in the help centre.
void TrackHelpEvent(const char* name, const Value& value = true);
void RegisterHelpPopups();

}
