/*
 * Fills the popups of the help centre and passes the player's actions on to the desk. The
 * conversation, its flags and the count of open popups live in HelpDesk, so the classes here hold
 * little more than copies for display. Data flows one way: a button or the input field calls the
 * desk, the desk raises Changed, and ShowConversation then reads the new state back. Lists hold
 * models such as HelpRow, which the view models turn into observable fields. RegisterHelpPopups
 * must have run before a popup is opened.
 */
#include "sdk/care/help_popups.h"

#include "engine/input_field.h"
#include "engine/parts.h"
#include "engine/scroll_rect.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/popups_service.h"

namespace Lexaro {

namespace {

// The popups need members that HelpDesk declares itself, such as OpenConversation and OpenPopups.
// Callers use the result unchecked, so the registered service must be a HelpDesk.
Ref<HelpDesk> Desk() {
    return Service<ICustomerSupportApi>().Get().As<HelpDesk>();
}

// A popup of the help centre. A visit to it is reported when the first popup opens, and when the last one has
// gone. It may begin with an article, for example from an error message, or with the conversation.
class HelpScreen : public PopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // Counting comes before the check, so the first popup sees 1. An article that opens over
        // the list makes it 2, and nothing is reported.
        const int openPopups = ++Desk()->OpenPopups;
        if (openPopups == 1) TrackHelpEvent("faq_opened");
    }
    void Settle() override {
        // The count is only right if each ProcessConfig is followed by exactly one Settle.
        const int openPopups = --Desk()->OpenPopups;
        if (openPopups == 0) TrackHelpEvent("faq_closed");
        PopupContent::Settle();
    }
};

// ---- Sections and their articles ----

struct HelpRow : ModelBase {
    Text Title;
    const HelpArticle* Article = nullptr;  // null for the heading of a section

    HelpRow(Text title, const HelpArticle* article) : Title(std::move(title)), Article(article) {}
};

class HelpPopupContent final : public HelpScreen {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rows);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        HelpScreen::ProcessConfig();
        auto& sections = HelpDesk::Sections();
        Text sectionId = ConfigAs<HelpConfig>().Section;
        bool isKnown = std::ranges::any_of(sections, [&](auto& section) { return sectionId == section.id; });
        for (auto& section : sections) {
            // With "STORE" this leaves four rows: the heading and its three articles. An empty or
            // unknown id makes isKnown false, so nothing is skipped.
            if (isKnown && sectionId != section.id) continue;
            _rows.Add(Make<HelpRow>(section.Title(), nullptr));
            // The row keeps a pointer to the article. It stays valid because Sections returns a
            // static list and both loops go by reference; a copy of the section would leave it
            // dangling.
            for (auto& article : section.articles) _rows.Add(Make<HelpRow>(article.Title(), &article));
        }
    }
    void OnOutroAfterAcceptComplete() override { Desk()->StartSupportConversation(); }

    ObservableList<Ref<HelpRow>> _rows;
};

class HelpRowVM final : public ViewModel<HelpRow> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _title, _isHeading, _open);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _title.Set(Model()->Title);
        _isHeading.Set(!Model()->Article);
    }

    Observable<Text> _title;
    Observable<bool> _isHeading;
    Observable<Action<>> _open{[this] {
        // Headings use this view model too, but have no article, so opening one does nothing.
        if (auto* article = Model()->Article) Desk()->ShowFAQ(article->id);
    }};
};

class HelpArticlePopupContent final : public HelpScreen {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _text);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        auto& article = ConfigAs<HelpArticleConfig>().Article;
        titleString = article.Title();
        HelpScreen::ProcessConfig();
        _text.Set(article.Body());
    }
    void OnOutroAfterAcceptComplete() override { Desk()->StartSupportConversation(); }

    Observable<Text> _text;
};

// ---- Questions and answers ----

class HelpConversationPopupContent final : public HelpScreen {
public:
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, HelpConversationPopupContent, _input, _scroll);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _messages, _send, _awaitsVerdict, _hasHelped, _hasNotHelped, _awaitsRating, _rate);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        HelpScreen::ProcessConfig();
        _changed = Desk()->Changed.Connect([this] { ShowConversation(); });
        _submitted = _input->submitted.Connect([this](const Text&) { SendQuestion(); });
        // Changed only tells of later changes, so what is there already must be shown once by
        // hand.
        ShowConversation();
    }
    void ShowConversation() {
        auto& conversation = Desk()->OpenConversation();
        // Adds only what the list lacks: with three messages shown and four in the conversation,
        // it starts at index 3. This relies on the desk only appending once the conversation is
        // loaded.
        for (size_t i = size_t(_messages.Count()); i < conversation.size(); ++i) {
            _messages.Add(conversation[i]);
        }
        // Both flags are read on every call, because they can change without a new message:
        // SubmitRating, for instance, only clears one and raises Changed.
        _awaitsVerdict.Set(Desk()->AwaitsVerdict());
        _awaitsRating.Set(Desk()->AwaitsRating());
        // AnswerQuestion raises the unseen count before Changed, so an answer that arrives while
        // this popup is open is counted as seen here.
        Desk()->MarkAnswersSeen();
        Start(ScrollToLastMessage());
    }
    // Shows the end of the conversation. If the last message is higher than the view, shows its beginning.
    Routine ScrollToLastMessage() {
        // The new messages have their heights only after the next layout.
        co_await NextFrame();
        co_await NextFrame();
        const RectTransform& messages = *_scroll->content;
        const float viewHeight = _scroll->View().Size().y;
        const float hiddenHeight = messages.Size().y - viewHeight;
        // There is at least one message, because OpenConversation puts a welcome into an empty
        // conversation.
        const float hiddenOfLast = messages.node.Children().back()->Rect()->Size().y - viewHeight;
        // Position 0 is the end. With messages 1000 high, a view of 400 and a last message of 500,
        // this gives 100 / 600: the view ends 100 above the end and so starts where the last
        // message does. The divisor is positive here, as the content is at least as high as its
        // last message.
        _scroll->SetNormalizedY(hiddenOfLast > 0 ? hiddenOfLast / hiddenHeight : 0);
    }
    // Serves both the button and the field's own submit. The desk ignores a blank question, but
    // the field is emptied all the same.
    void SendQuestion() {
        Desk()->SendQuestion(*_input->text);
        _input->text = "";
        _input->Focus();
    }

    Weak<InputField> _input;
    Weak<ScrollRect> _scroll;
    ObservableList<Ref<HelpMessage>> _messages;
    Observable<Action<>> _send{{this, &HelpConversationPopupContent::SendQuestion}};
    Observable<bool> _awaitsVerdict, _awaitsRating;
    // A second tap does nothing: the desk drops a rating or a verdict that it isn't waiting for.
    Observable<Action<int>> _rate{[](int stars) { Desk()->SubmitRating(stars); }};
    Observable<Action<>> _hasHelped{[] { Desk()->SubmitVerdict(true); }};
    Observable<Action<>> _hasNotHelped{[] { Desk()->SubmitVerdict(false); }};
    Connection _changed, _submitted;
};

class HelpMessageVM final : public ViewModel<HelpMessage> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _text, _isOwn);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _text.Set(Model()->Words);
        _isOwn.Set(Model()->IsOwn);
    }

    Observable<Text> _text;
    Observable<bool> _isOwn;
};

// Shows how many answers the player hasn't read yet: beside "Help", and on the buttons that lead there.
class HelpNotificationPip final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _hasMessages, _messageCount); }
    void OnCreated() override {
        // The event only reports changes, so the stored count is read first. It may include
        // answers from an earlier run.
        ShowCount(Service<ICustomerSupportApi>()->GetPendingNotificationsCount());
        _updated = DomainEvents::RegisterDomainEventHandler<HelpNotificationCountUpdatedEvent>(
            [this](auto& event) { ShowCount(event.Count); });
    }
    void ShowCount(int count) {
        _hasMessages.Set(count > 0);
        _messageCount.Set(count > 0 ? Text(Concat(count)) : Text(""));
    }

    Observable<bool> _hasMessages;
    Observable<Text> _messageCount;
    Connection _updated;
};

}

void RegisterHelpPopups() {
    // The configs name their content class in a string, such as "HelpPopupContent", so a renamed
    // class needs its string changed too.
    REGISTER_PARTS(HelpPopupContent, HelpRowVM, HelpArticlePopupContent, HelpConversationPopupContent,
        HelpMessageVM, HelpNotificationPip);
}

}
