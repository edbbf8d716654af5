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
    std::deque<Text> _unanswered;
    TickerTimeout _thinking;     // runs until the next question is answered
    Ref<HelpMessage> _unjudged;  // the last answer, until the player says whether it has helped
    bool _awaitsRating = false;
};

class HelpDesk : OfPlayer<QuestionsOfPlayer>, public ICustomerSupportApi, public Tracked {
public:
    static const std::vector<HelpSection>& Sections();
    static const HelpArticle* Find(std::string_view articleId);
    static const HelpArticle* BestFor(const Text& question);  // null if no article fits

    bool IsAvailable() const override { return true; }
    void ShowHelp() override;
    void ShowFAQSection(const Text& id) override;
    void ShowFAQ(const Text& id) override;  // shows all sections if there is no such article
    void StartSupportConversation() override;
    int GetPendingNotificationsCount() const override;

    // The first call loads the conversation, and begins to answer what was left without an answer.
    const std::vector<Ref<HelpMessage>>& Conversation();
    void Ask(const Text& question);
    void SeeAnswers();  // called when the player sees the conversation
    bool AwaitsVerdict() const { return _unjudged && _conversation && _conversation->back() == _unjudged; }
    void Judge(bool hasHelped);  // the player's verdict on the last answer
    bool AwaitsRating() const { return _awaitsRating; }
    void Rate(int stars);
    Signal<> Changed;

private:
    void Add(Text text, bool isOwn);
    void Think();
    void Answer(const Text& question);
    void SetUnseen(int count);
};

// Reports to the collector what the player does in the help centre.
void TellOfHelp(const char* what, const Value& value = true);
void RegisterHelpPopups();

}
