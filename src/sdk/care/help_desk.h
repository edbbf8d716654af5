// Help for the player: articles in sections, and a conversation in which each question gets an answer. Nobody sits at this
// desk: it looks for the article that says most about what was asked.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/of_player.h"
#include "platform/foundation/clock.h"
#include "sdk/care/api/customer_care.h"

namespace Lexaro {

struct HelpArticle {
    const char* id;  // its texts are HELP_<id> and HELP_<id>_TEXT; HELP_<id>_WORDS says what it answers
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
    std::optional<std::vector<Ref<HelpMessage>>> _conversation;  // none before it is read
    std::deque<Text> _unanswered;
    TickerTimeout _thinking;
    Ref<HelpMessage> _unjudged;  // an article that was found for him
    bool _awaitsRating = false;
};

class HelpDesk : OfPlayer<QuestionsOfPlayer>, public ICustomerSupportApi, public Tracked {
public:
    static const std::vector<HelpSection>& Sections();
    static const HelpArticle* Find(std::string_view articleId);
    static const HelpArticle* BestFor(const Text& question);  // null when none says anything about it

    bool IsAvailable() const override { return true; }
    void ShowHelp() override;
    void ShowFAQSection(const Text& id) override;
    void ShowFAQ(const Text& id) override;  // the sections when there is no such article
    void StartSupportConversation() override;
    int GetPendingNotificationsCount() const override;

    const std::vector<Ref<HelpMessage>>& Conversation();
    void Ask(const Text& question);
    void SeeAnswers();  // they are on the screen
    bool AwaitsVerdict() const { return _unjudged && _conversation && _conversation->back() == _unjudged; }
    void Judge(bool hasHelped);  // the last answer
    bool AwaitsRating() const { return _awaitsRating; }
    void Rate(int stars);
    Signal<> Changed;

private:
    void Add(Text text, bool isOwn);
    void Think();
    void Answer(const Text& question);
    void SetUnseen(int count);
};

void TellOfHelp(const char* what, const Value& value = true);  // the collector
void RegisterHelpPopups();

}
