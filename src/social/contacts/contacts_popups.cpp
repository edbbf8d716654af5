/*
 * Shows the popups for connecting the address book and the list of contacts. The steps derive from
 * ContactStepPopupContent: they leave requests to ContactsService, and call the base Accept only
 * when the answer lets the player go on. The config's OnFinished tells the opener of a step how it
 * ended. Callbacks of requests hold their popup or row weakly, because it can be gone before the
 * answer comes. The contact list isn't a step: it builds its rows from the service's contacts, and
 * the rows can invite, mark a favorite or start a match.
 */
#include "social/contacts/contacts_popups.h"

#include "app/games/api/start_match.h"
#include "base/culture.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "engine/scroll_rect.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/auto_scroll.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/express_service.h"
#include "modes/shared/motion.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"
#include "social/api/chat_room_service.h"
#include "social/api/records/settings.h"
#include "social/api/share_service.h"
#include "social/contacts/contacts_service.h"
#include "social/contacts/country_codes.h"
#include "social/invites/invite_analytics.h"

namespace Lexaro {

namespace {

// One step of connecting the address book. On its own, this class serves steps that only explain something:
// the accept button leads to the next step.
class ContactStepPopupContent : public PopupContent {
protected:
    using Outcome = ContactsService::Outcome;

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        if (IsReported()) {
            // The popup for the number begins the reported flow, and the one for the code
            // continues it.
            const bool isFirst = popupConfig->assetName == "PhoneNumberInputPopupContent";
            _analytics->TrackImpression(
                AnalyticsScreen(), isFirst ? InviteStep::StartFlow : InviteStep::NextFlow);
        }
        _networkChanges = DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& event) {
            // A lost connection takes the same way as the close button, so in a reported step it
            // also counts as a click on "close".
            if (!event.IsReachable()) Cancel();
        });
    }
    // OnFinished(true) must come before the base call, since closing leads to OnClose, which
    // answers false. The check at the start keeps a second tap from reporting and answering again
    // while the popup closes.
    void Accept() override {
        if (IsBeingClosed()) return;
        ReportContinue();
        // This opens the next step, so that no popup below this one shows up in between.
        ConfigAs<ContactStepConfig>().OnFinished(true);
        PopupContent::Accept();
    }
    void Cancel() override {
        if (IsBeingClosed()) return;
        if (IsReported()) _analytics->TrackClick(AnalyticsScreen(), InviteStep::FinishFlow, "close");
        PopupContent::Cancel();
    }
    void OnClose() override {
        PopupContent::OnClose();
        ConfigAs<ContactStepConfig>().OnFinished(false);  // unless it was accepted
    }
    void ReportContinue() {
        if (IsReported()) _analytics->TrackClick(AnalyticsScreen(), InviteStep::NextFlow, "continue");
    }
    // Only the steps for the phone number are reported, and only if the player has come from the invitations.
    bool IsReported() const {
        return _analytics->IsFollowingRewardInviteFlow() &&
            popupConfig->assetName.View().starts_with("PhoneNumber");
    }
    InviteAnalytics::Screen AnalyticsScreen() const {
        if (popupConfig->assetName == "PhoneNumberVerifySMSPopupContent") {
            return {InviteSource::Other, "verify_phone_flow_code", "verify_phone_sms_code",
                InviteAnalytics::PhoneFlow};
        }
        return {
            InviteSource::Other, "verify_phone_flow_no", "verify_phone_show_no", InviteAnalytics::PhoneFlow};
    }

    Service<ContactsService> _contacts;

private:
    Service<InviteAnalytics> _analytics;
    Connection _networkChanges;
};

// Asks whether to disconnect the address book.
class AddressBookDisconnectPopupContent final : public ContactStepPopupContent {
    void Accept() override {
        // Sets the flag and tests its old value in one step, so further taps do nothing until the
        // answer has arrived.
        if (std::exchange(_isDisconnecting, true)) return;
        _contacts->Disconnect([self = Weak(this)](bool success) {
            if (!self) return;
            self->_isDisconnecting = false;
            if (success) {
                // The base class is named on purpose. A plain Accept() would call this override
                // again and send another request to disconnect.
                self->ContactStepPopupContent::Accept();
            } else {
                // The address book is still connected, so this popup stays open.
                NetworkHealthHelper::ShowNetworkTimeoutPopup();
            }
        });
    }
    bool _isDisconnecting = false;
};

// ---- The phone number ----

struct PhoneCodeModel final : ModelBase {
    const Text Prefix, Country;
    const bool IsSelected;
    PhoneCodeModel(Text prefix, std::string_view country, bool isSelected)
        : Prefix(std::move(prefix)), Country(country), IsSelected(isSelected) {}
};

// Opens a list of country codes. If the player closes it without a choice, `OnChosen` isn't called.
struct PhoneCodeConfig final : PopupConfig {
    Text Selected;
    Answer<Text> OnChosen;
    PhoneCodeConfig(Text selected, Answer<Text> onChosen)
        : PopupConfig("PhoneCodePopupContent", "popups/addressbook.ab"),
          Selected(std::move(selected)),
          OnChosen(std::move(onChosen)) {}
};

class PhoneCodePopupContent final : public PopupContent {
public:
    // The choice must be passed on before Accept, because closing leads to Settle, which drops the
    // callback.
    void SelectCode(const PhoneCodeModel& code) {
        ConfigAs<PhoneCodeConfig>().OnChosen(code.Prefix);
        Accept();
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _countryCodes, _selectedCountryScrollPercentage, _searchKey);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _searchChanges = _searchKey.AddListener([this](const Text&) { FillCodeList(); });
    }
    void Settle() override { ConfigAs<PhoneCodeConfig>().OnChosen.Forget(); }
    void FillCodeList() {
        // An empty search text is found in each name, so all countries are listed until the player
        // types something.
        const std::string searchText = ToLower(Trim(_searchKey.Value().View()));
        std::optional<int> selected;
        _countryCodes.Clear(false);
        for (auto& country : CountryCodes()) {
            // A country can have several codes, separated by commas, and gets one row for each:
            // "1, 44" would give the rows "+1" and "+44".
            for (auto& code : Split(country.PhoneCode, ",")) {
                const Text prefix = Concat('+', Trim(code.View()));
                // The text may stand anywhere in the name or the code. Thus "4" finds "+49" as
                // well as "+34", while "+4" finds only those codes that begin with 4.
                const bool isMatch = ToLower(country.Name).find(searchText) != std::string::npos ||
                    prefix.View().find(searchText) != std::string_view::npos;
                if (!isMatch) continue;
                const bool isSelected = prefix == ConfigAs<PhoneCodeConfig>().Selected;
                // Several countries can have the selected code, such as the USA and Canada. The list scrolls
                // to the player's own country if it is among them, otherwise to the first.
                if (isSelected && (!selected || country.IsoCode == Device::Region())) {
                    // The row is added below, so the count before that is its index.
                    selected = _countryCodes.Count();
                }
                _countryCodes.Add(Make<PhoneCodeModel>(prefix, country.Name, isSelected));
            }
        }
        // The position is the row's share of the list: index 50 of 200 rows gives 0.25. Without a
        // selected row it is 0, which also avoids a division by zero if the search finds nothing.
        // It is set by force because a refilled list has to scroll even if the number is the same
        // as before.
        _selectedCountryScrollPercentage.Set(
            selected ? float(*selected) / float(_countryCodes.Count()) : 0, /*forceSet=*/true);
    }

    ObservableList<Ref<PhoneCodeModel>> _countryCodes;
    Observable<float> _selectedCountryScrollPercentage;
    Observable<Text> _searchKey{""};
    Connection _searchChanges;
};

class PhoneCodeRowVM final : public ViewModel<PhoneCodeModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _phonePrefix, _countryName, _isSelected, _select);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _phonePrefix.Set(Model()->Prefix);
        _countryName.Set(Model()->Country);
        _isSelected.Set(Model()->IsSelected);
    }
    // The row finds its popup through its parents, so it must stand below the popup in the node
    // tree.
    void Select() { node->GetInParents<PhoneCodePopupContent>()->SelectCode(*Model()); }

    Observable<Text> _phonePrefix, _countryName;
    Observable<bool> _isSelected;
    Observable<Action<>> _select{{this, &PhoneCodeRowVM::Select}};
};

class PhoneNumberInputPopupContent final : public ContactStepPopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _countryCode, _phoneNumber, _isInvalidPhoneNumber, _problem, _isBusy,
            _showCountryCodeSelector);
        ContactStepPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        ContactStepPopupContent::ProcessConfig();
        // Guesses the code from a locale such as "en_US". The plus belongs to the value: the code
        // list compares it with prefixes that have one too, and would otherwise find no selected
        // row.
        _countryCode.Set("+" + GuessPhoneCode(Concat(Device::Language(), '_', Device::Region().Or(""))));
    }
    void Accept() override {
        // Ignores taps while a number is being sent, and an empty number. The popup stays open
        // meanwhile, because the base Accept is called only from the answer.
        if (_isBusy || _phoneNumber.Value().Empty()) return;
        _isBusy.Set(true);
        _isInvalidPhoneNumber.Set(false);
        _contacts->SendNumber(_countryCode, _phoneNumber, [self = Weak(this)](Outcome outcome) {
            if (!self) return;
            // Cleared before the cases are told apart, so that the player can try again after each
            // kind of refusal.
            self->_isBusy.Set(false);
            // If a code was sent to this number a moment ago, the player can still use it.
            const bool hasCode = outcome == Outcome::Done ||
                (outcome == Outcome::TooSoon && self->_contacts->HasCodeForNumber());
            if (hasCode) return self->ContactStepPopupContent::Accept();
            // The base Accept reports this click itself. Here it is reported for the answers that
            // don't get that far, so each answered attempt counts once.
            self->ReportContinue();
            if (outcome == Outcome::Failed) return NetworkHealthHelper::ShowNetworkTimeoutPopup();
            // The text is set before the flag, so that the message doesn't appear with the text of
            // an earlier problem.
            self->_problem.Set(ProblemOf(outcome));
            self->_isInvalidPhoneNumber.Set(true);
        });
    }
    // Done and Failed have been dealt with before this call, as has TooSoon if there is a code for
    // the number. Whatever isn't named here counts as a wrong number.
    static LocalizableString ProblemOf(Outcome outcome) {
        if (outcome == Outcome::TooSoon) return "CONTACTS_NUMBER_TOO_SOON"_text;
        if (outcome == Outcome::Taken) return "CONTACTS_NUMBER_TAKEN"_text;
        return "CONTACTS_NUMBER_WRONG"_text;
    }
    void OpenCodeList() {
        Service<IPopupsService>()->OpenPopup(
            Make<PhoneCodeConfig>(_countryCode, [self = Weak(this)](const Text& code) {
                if (self) self->_countryCode.Set(code);
            }));
    }

    Observable<Text> _countryCode, _phoneNumber{""};
    Observable<bool> _isInvalidPhoneNumber, _isBusy;
    Observable<LocalizableString> _problem;
    Observable<Action<>> _showCountryCodeSelector{{this, &PhoneNumberInputPopupContent::OpenCodeList}};
};

// ---- The code that verifies the phone number ----

class PhoneNumberVerifySMSPopupContent final : public ContactStepPopupContent {
public:
    static void Describe(PartFields& f) {
        ContactStepPopupContent::Describe(f);
        PART_FIELDS(f, PhoneNumberVerifySMSPopupContent, _digits);
    }

private:
    enum class PhoneVerificationResult : int32_t {
        None = 0,
        Mismatch = 1,
        CodeExpired = 2,
        Success = 3,
        NumberTaken = 4
    };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _verificationCode, _verificationResult, _fullPhoneNumberDisplayText,
            _resendTimerEndTime, _canResend, _resend, _onFinishResendTimer, _openInbox);
        ContactStepPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        ContactStepPopupContent::ProcessConfig();
        _fullPhoneNumberDisplayText.Set(Concat(_contacts->CountryCode(), ' ', _contacts->Number()));
        ResetTimer();
    }
    void Accept() override {
        // Ignores taps while a code is being checked or the digits still shake from the last
        // refusal, so two checks or two shakes never overlap.
        if (_isBusy || _shake.IsRunning() || _verificationCode.Value().Empty()) return;
        _isBusy = true;
        _contacts->VerifyCode(
            Text(Trim(_verificationCode.Value().View())), [self = Weak(this)](Outcome outcome) {
                if (!self) return;
                self->_isBusy = false;
                if (outcome == Outcome::Done) return self->ContactStepPopupContent::Accept();
                if (outcome == Outcome::Failed) return NetworkHealthHelper::ShowNetworkTimeoutPopup();
                // Set by force, because two wrong codes in a row give the same result, and the
                // second must be shown as well.
                self->_verificationResult.Set(ResultOf(outcome), /*forceSet=*/true);
                self->_shake = self->Start(Shake(self->_digits));
            });
    }
    // Only called for refusals: Done and Failed return earlier. Outcomes without a result of their
    // own are shown as a mismatch.
    static PhoneVerificationResult ResultOf(Outcome outcome) {
        if (outcome == Outcome::Expired) return PhoneVerificationResult::CodeExpired;
        if (outcome == Outcome::Taken) return PhoneVerificationResult::NumberTaken;
        return PhoneVerificationResult::Mismatch;
    }
    // The button is turned off before the request, so a second tap can't ask for another code.
    // After success it stays off until the new waiting time is over; after a failure it comes back
    // at once, since no new code is on its way.
    void Resend() {
        if (!_canResend) return;
        _canResend.Set(false);
        _contacts->RequestAnotherCode([self = Weak(this)](Outcome outcome) {
            if (!self) return;
            if (outcome == Outcome::Done) return self->ResetTimer();
            self->_canResend.Set(true);
            NetworkHealthHelper::ShowNetworkTimeoutPopup();
        });
    }
    // Starts the waiting time for the next code, both when the popup opens and after a code was
    // requested again. The old result is removed, because it was about an earlier code. The end is
    // a point in server time, not a duration, and _onFinishResendTimer turns the button on again.
    void ResetTimer() {
        _verificationResult.Set(PhoneVerificationResult::None);
        _resendTimerEndTime.Set(Clock::Instance()->ServerTime() +
            TimeSpan::FromSeconds(Settings::AddressBookSecondsForEnableResendSms()));
        _canResend.Set(false);
    }

    // The node that shakes when a code is refused. The screen file sets it.
    Weak<Node> _digits;
    Observable<Text> _verificationCode{""}, _fullPhoneNumberDisplayText;
    Observable<PhoneVerificationResult> _verificationResult;
    Observable<std::optional<DateTime>> _resendTimerEndTime;
    Observable<bool> _canResend;
    bool _isBusy = false;
    RoutineHandle _shake;
    Observable<Action<>> _resend{{this, &PhoneNumberVerifySMSPopupContent::Resend}},
        _onFinishResendTimer{[this] { _canResend.Set(true); }};
    Observable<Action<>> _openInbox{
        [] { Service<INavigationService>()->Navigate(NavigationViews::POPUP_INBOX); }};
};

// ---- The list of contacts ----

struct ContactRowModel final : ModelBase {
    const KnownContact Contact;
    Ref<LexaroPlayerModel> Player{};  // null if the contact doesn't play
    explicit ContactRowModel(KnownContact contact) : Contact(std::move(contact)) {}
};

// Reports a click on a button of the list. Without a button, reports that the list was shown.
void ReportContactList(InviteStep step, const char* button = nullptr) {
    Service<InviteAnalytics> analytics;
    // Nothing is reported if the player has come to the list by another way than the invitations.
    if (!analytics->IsFollowingRewardInviteFlow()) return;
    const InviteAnalytics::Screen screen{InviteSource::Other, "friend_invite_flow_contacts_list",
        "friend_invite_popup_contact_list", InviteAnalytics::InviteFlow};
    if (button) {
        analytics->TrackClick(screen, step, button);
    } else {
        analytics->TrackImpression(screen, step);
    }
}

class ContactRowVM final : public ViewModel<ContactRowModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _name, _playerName, _player, _plays, _isFavorite, _onInvite, _onPlay, _onToggleFavorite);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const auto& player = Model()->Player;
        _name.Set(Model()->Contact.Name);
        _plays.Set(bool(player));
        _player.Set(player);
        // The assignment also ends the connection to the player whom this row showed before. For a
        // contact who doesn't play, an empty connection does that, so a row that is used again
        // doesn't react to its former player.
        _playerChanges = player ? player->OnChange([this] { ShowPlayer(); }) : Connection();
        ShowPlayer();
    }
    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        // ShowPlayer reads Model(), so it must not be called any more once the row has no model.
        _playerChanges = {};
    }
    // Called again when the server has sent the player's data.
    void ShowPlayer() {
        const auto& player = Model()->Player;
        _playerName.Set(player ? player->DisplayProfileName() : "");
        _isFavorite.Set(player && player->IsFavorite());
    }
    // Needs a contact who plays, as does StartMatch; _plays tells the screen file whether this is
    // so. The new state is fixed at the click, because _isFavorite can change before the answer
    // comes. It is shown only after success, so a failed request leaves the row as it was.
    void ToggleFriend() {
        Service<ILexaroPlayerService>()->FavoritePlayer(
            Model()->Player, !_isFavorite,
            [self = Weak(this), willBeFavorite = !_isFavorite](const HarbixResponse<>& answer) {
                if (self && answer.IsSuccess()) self->_isFavorite.Set(willBeFavorite);
            },
            /*fromProfile=*/true);
    }

    void StartMatch() {
        const StartMatchData match{.MatchReason = MatchReason::ADDRESS_BOOK_FRIEND,
            .StartContext = StartContext::Username,
            .GameMode = Service<ILexaroExpressService>()->DefaultGameMode()};
        Service<INavigationService>()->Navigate(Make<LexaroMatchStartNavigationModel>(
            Concat(Model()->Player->UserId), Make<StartMatchData>(match)));
    }

    Connection _playerChanges;
    Observable<Text> _name, _playerName;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<bool> _plays, _isFavorite;
    // The invitation shares a general link. It uses nothing of the row, so it is the same for each
    // contact.
    Observable<Action<>> _onInvite{[] {
        ReportContactList(InviteStep::NextFlow, "invite");
        Service<IShareService>()->ShareLink(ShareApplication::AddressBook);
    }};
    Observable<Action<>> _onToggleFavorite{{this, &ContactRowVM::ToggleFriend}},
        _onPlay{{this, &ContactRowVM::StartMatch}};
};

// Lists the contacts who play, and below them the others, whom the player can invite. If the player has come
// to invite somebody, the list scrolls to the others.
class AddressBookContactListPopupContent final : public PopupContent {
public:
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, AddressBookContactListPopupContent, _inviteSection);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _players, _others, _hasPlayers, _hasOthers, _isNobodyPlaying, _searchKey, _isEmpty);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        using enum AddressBookIntegrationPoint;
        PopupContent::ProcessConfig();
        // The lists are built anew when a sync has finished or a player was blocked or unblocked,
        // since both change who belongs in them while the popup is open.
        _connections += DomainEvents::RegisterDomainEventHandler<AddressBookContactsSyncFinishedEvent>(
            [this](auto&) { FillContactLists(); });
        _connections += DomainEvents::RegisterDomainEventHandler<ChatRoomUserBlockStateChanged>(
            [this](auto&) { FillContactLists(); });
        _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& event) {
            if (!event.IsReachable()) Cancel();
        });
        const auto from = ConfigAs<ContactListConfig>().From;
        _isToInvite = from == INVITE_FRIENDS || from == PLAY_WITH_FRIENDS;
        _connections += _searchKey.AddListener([this](const Text&) {
            // The position is reset before the lists are filled, because filling them can start
            // the scroll to the others, which must have the last word.
            _inviteSection->node.GetInParents<ScrollRect>()->SetNormalizedY(1);
            FillContactLists();
        });
        ReportContactList(InviteStep::NextFlow);
    }
    void Cancel() override {
        // Only the first call is reported. Another one can follow while the popup closes, for
        // example if the connection is lost at that moment.
        if (!IsBeingClosed()) ReportContactList(InviteStep::FinishFlow, "close");
        PopupContent::Cancel();
    }

    // Builds both lists from nothing on each call: it drops blocked players and contacts that
    // don't match the search, sorts the rest by name, and then updates the flags that tell the
    // screen what to show.
    void FillContactLists() {
        const std::string searchText = ToLower(Trim(_searchKey.Value().View()));
        auto isMatch = [&](const Text& name) { return ToLower(name).find(searchText) != std::string::npos; };
        std::vector<Ref<ContactRowModel>> players, others;
        std::set<int>
            listedPlayerIds;  // players who are in the list already; a contact can have several cards
        for (auto& contact : Service<ContactsService>()->Contacts()) {
            if (Service<IChatRoomLexaroService>()->IsUserBlocked(contact.UserId)) continue;
            // A UserId of 0 means that the contact doesn't play. Such a contact gets no player and
            // goes to the others.
            const auto player =
                contact.UserId ? Service<ILexaroPlayerService>()->GetPlayer(contact.UserId) : nullptr;
            // A contact is found by the name on the card or by the player's profile name, as the
            // row shows both.
            if (!isMatch(contact.Name) && !(player && isMatch(player->DisplayProfileName()))) continue;
            // This must come after the search. If player 7 has the cards "Ann" and "Mum", a search
            // for "mum" skips the first card and lists the second. With the order reversed, "Ann"
            // would take the id, and the player would be missing. Contacts without a player have
            // no id to compare, so each of their cards is listed.
            const bool isNew = !player || listedPlayerIds.insert(player->UserId).second;
            if (!isNew) continue;
            auto& rows = player ? players : others;
            rows.emplace_back(Make<ContactRowModel>(contact))->Player = player;
        }
        for (auto [list, rows] : {std::pair(&_players, &players), {&_others, &others}}) {
            // Sorts by the name on the card in the order of the player's language. Cards with
            // equal names keep the order of the service, so they don't change places when the list
            // is filled again.
            std::ranges::stable_sort(*rows, [](auto& a, auto& b) {
                return Culture::Current().Compare(a->Contact.Name, b->Contact.Name) < 0;
            });
            list->Clear(false);
            list->AddRange(*rows);
        }
        _hasPlayers.Set(!players.empty());
        _hasOthers.Set(!others.empty());
        // Said only without a search text. A search that finds just contacts who don't play
        // doesn't mean that none of the contacts plays.
        _isNobodyPlaying.Set(players.empty() && !others.empty() && searchText.empty());
        // Also true if there are contacts but the search finds none.
        _isEmpty.Set(players.empty() && others.empty());
        // While the player searches, the list stays where it is, so that matches among the players
        // aren't skipped. Without a search text, each refill scrolls again, such as the one after
        // a sync, because new rows above move the others down.
        if (_isToInvite && searchText.empty() && !others.empty()) Start(ScrollToOthers());
    }
    Routine ScrollToOthers() {
        co_await NextFrame();  // by then, the rows have been laid out
        // With a duration of 0 the list jumps to the section without a visible movement.
        co_await AutoScrollHelper{
            _inviteSection->node.GetInParents<ScrollRect>(), _inviteSection, AutoScrollAnchorPoint::START}
            .AutoScroll(/*duration=*/0);
    }

    Weak<RectTransform> _inviteSection;
    ObservableList<Ref<ContactRowModel>> _players, _others;
    Observable<Text> _searchKey{""};
    Observable<bool> _hasPlayers, _hasOthers, _isEmpty;
    Observable<bool> _isNobodyPlaying;  // the player has contacts, but none of them plays
    bool _isToInvite = false;  // the player has come to invite somebody
    Connections _connections;
};

}

void RegisterContactPopups() {
    // The base class of the steps is registered too, since some steps use it directly.
    REGISTER_PARTS(ContactStepPopupContent, AddressBookDisconnectPopupContent, PhoneCodePopupContent,
        PhoneCodeRowVM, PhoneNumberInputPopupContent, PhoneNumberVerifySMSPopupContent, ContactRowVM,
        AddressBookContactListPopupContent);
}

}
