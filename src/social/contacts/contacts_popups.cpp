#include "social/contacts/contacts_popups.h"

#include "app/games/api/start_match.h"
#include "base/culture.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "framework/binders/auto_scroll.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_interfaces.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/player_service.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"
#include "social/api/share_service.h"
#include "social/contacts/contacts_service.h"
#include "social/contacts/country_codes.h"
#include "social/invites/invite_analytics.h"

namespace Lexaro {

namespace {

// A step that only explains; accepting leads on.
class ContactStepPopupContent : public PopupContent {
protected:
    using Outcome = ContactsService::Outcome;

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        if (_analytics->IsFollowingRewardInviteFlow()) _analytics->Impression(Here(), InviteStep::NextFlow);
    }
    void Accept() override {
        if (IsBeingClosed()) return;
        if (_analytics->IsFollowingRewardInviteFlow()) _analytics->Click(Here(), InviteStep::NextFlow, "continue");
        _hasGoneOn = true;
        PopupContent::Accept();
    }
    void Cancel() override {
        if (IsBeingClosed()) return;
        if (_analytics->IsFollowingRewardInviteFlow()) _analytics->Click(Here(), InviteStep::FinishFlow, "close");
        PopupContent::Cancel();
    }
    void OnClose() override {
        PopupContent::OnClose();
        ConfigAs<ContactStepConfig>().Done(_hasGoneOn);
    }
    virtual InviteAnalytics::Screen Here() const { return {InviteSource::Other, "friend_invite_flow_contacts", "friend_invite_popup_contacts", InviteAnalytics::InviteFlow}; }

    Service<ContactsService> _contacts;

private:
    Service<InviteAnalytics> _analytics;
    bool _hasGoneOn = false;
};

class AddressBookDisconnectPopupContent final : public ContactStepPopupContent {
    void Accept() override {
        if (!std::exchange(_isAsking, true)) _contacts->Disconnect([self = Weak(this)](bool) {
            if (self) self->ContactStepPopupContent::Accept();
        });
    }
    bool _isAsking = false;
};

// ---- His number ----

struct PhoneCodeModel final : ModelBase {
    const Text Prefix, Country;
    const bool IsSelected;
    PhoneCodeModel(Text prefix, std::string_view country, bool isSelected) : Prefix(std::move(prefix)), Country(country), IsSelected(isSelected) {}
};

struct PhoneCodeConfig final : PopupConfig {
    Text Selected;
    Answer<Text> Chosen;
    PhoneCodeConfig(Text selected, Answer<Text> chosen)
        : PopupConfig("PhoneCodePopupContent", "popups/addressbook.ab"), Selected(std::move(selected)), Chosen(std::move(chosen)) {}
};

class PhoneCodePopupContent final : public PopupContent {
public:
    void Choose(const PhoneCodeModel& code) {
        ConfigAs<PhoneCodeConfig>().Chosen(code.Prefix);
        Accept();
    }

private:
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _countryCodes, _searchKey, _onTextChange);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        Fill();
    }
    void OnClose() override {
        PopupContent::OnClose();
        ConfigAs<PhoneCodeConfig>().Chosen.Forget();
    }
    void Fill() {
        const std::string wanted = ToLower(Trim(_searchKey.Value().View()));
        _countryCodes.Clear(false);
        int own = 0;
        for (auto& country : CountryCodes()) {
            for (auto& code : Split(country.PhoneCode, ",")) {
                const Text prefix = Concat('+', Trim(code.View()));
                const bool fits = ToLower(country.Name).find(wanted) != std::string::npos || prefix.View().find(wanted) != std::string_view::npos;
                const bool isOwn = prefix == ConfigAs<PhoneCodeConfig>().Selected;
                if (isOwn) own = _countryCodes.Count();
                if (fits) _countryCodes.Add(Make<PhoneCodeModel>(prefix, country.Name, isOwn));
            }
        }
        if (wanted.empty()) Start(ScrollToRow(node->GetInChildren<ScrollRect>().front(), own, _countryCodes.Count()));
    }

    ObservableList<Ref<PhoneCodeModel>> _countryCodes;
    Observable<Text> _searchKey{""};
    Observable<Action<>> _onTextChange{{this, &PhoneCodePopupContent::Fill}};
};

class PhoneCodeRowVM final : public ViewModel<PhoneCodeModel> {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _phonePrefix, _countryName, _isSelected, _select);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _phonePrefix.Set(Model()->Prefix);
        _countryName.Set(Model()->Country);
        _isSelected.Set(Model()->IsSelected);
    }
    void Select() { node->GetInParents<PhoneCodePopupContent>()->Choose(*Model()); }

    Observable<Text> _phonePrefix, _countryName;
    Observable<bool> _isSelected;
    Observable<Action<>> _select{{this, &PhoneCodeRowVM::Select}};
};

class PhoneNumberInputPopupContent final : public ContactStepPopupContent {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _countryCode, _phoneNumber, _isInvalidPhoneNumber, _isBusy, _showCountryCodeSelector);
        ContactStepPopupContent::Fields(binder);
    }
    InviteAnalytics::Screen Here() const override { return {InviteSource::Other, "verify_phone_flow_no", "verify_phone_show_no", InviteAnalytics::PhoneFlow}; }
    void ProcessConfig() override {
        ContactStepPopupContent::ProcessConfig();
        _countryCode.Set("+" + GuessPhoneCode(Concat(Device::Language(), '_', Device::Region().Or(""))));
    }
    void Accept() override {
        if (_isBusy || _phoneNumber.Value().Empty()) return;
        _isBusy.Set(true);
        _isInvalidPhoneNumber.Set(false);
        _contacts->SendNumber(_countryCode, _phoneNumber, [self = Weak(this)](Outcome outcome) {
            if (!self) return;
            self->_isBusy.Set(false);
            if (outcome == Outcome::Done) self->ContactStepPopupContent::Accept();
            else if (outcome == Outcome::Failed) NetworkHealthHelper::ShowNetworkTimeoutPopup();
            else self->_isInvalidPhoneNumber.Set(true);
        });
    }
    void ChooseCode() {
        Service<IPopupsService>()->OpenPopup(Make<PhoneCodeConfig>(_countryCode, [self = Weak(this)](const Text& code) {
            if (self) self->_countryCode.Set(code);
        }));
    }

    Observable<Text> _countryCode, _phoneNumber{""};
    Observable<bool> _isInvalidPhoneNumber, _isBusy;
    Observable<Action<>> _showCountryCodeSelector{{this, &PhoneNumberInputPopupContent::ChooseCode}};
};

// ---- The code that proves it ----

class PhoneNumberVerifySMSPopupContent final : public ContactStepPopupContent {
    static constexpr double SecondsBetweenCodes = 20;
    enum class PhoneVerificationResult : int32_t { None = 0, Mismatch = 1, CodeExpired = 2, Success = 3 };

    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _verificationCode, _verificationResult, _fullPhoneNumberDisplayText, _resendTimerEndTime, _canResend, _resend,
            _onFinishResendTimer, _openInbox);
        ContactStepPopupContent::Fields(binder);
    }
    InviteAnalytics::Screen Here() const override { return {InviteSource::Other, "verify_phone_flow_code", "verify_phone_sms_code", InviteAnalytics::PhoneFlow}; }
    void ProcessConfig() override {
        ContactStepPopupContent::ProcessConfig();
        _fullPhoneNumberDisplayText.Set(Concat(_contacts->CountryCode(), ' ', _contacts->Number()));
        ResetTimer();
    }
    void Accept() override {
        if (_isBusy || _verificationCode.Value().Empty()) return;
        _isBusy = true;
        _contacts->SendCode(Text(Trim(_verificationCode.Value().View())), [self = Weak(this)](Outcome outcome) {
            using enum PhoneVerificationResult;
            if (!self) return;
            self->_isBusy = false;
            if (outcome == Outcome::Done) return self->ContactStepPopupContent::Accept();
            if (outcome == Outcome::Failed) return NetworkHealthHelper::ShowNetworkTimeoutPopup();
            self->_verificationResult.Set(outcome == Outcome::Expired ? CodeExpired : Mismatch, true);
        });
    }
    void Resend() {
        if (!_canResend) return;
        _contacts->SendNumber(_contacts->CountryCode(), _contacts->Number(), [self = Weak(this)](Outcome) {
            if (self) self->ResetTimer();
        });
    }
    void ResetTimer() {
        _verificationResult.Set(PhoneVerificationResult::None);
        _resendTimerEndTime.Set(Clock::Instance()->ServerTime() + TimeSpan::FromSeconds(SecondsBetweenCodes));
        _canResend.Set(false);
    }

    Observable<Text> _verificationCode{""}, _fullPhoneNumberDisplayText;
    Observable<PhoneVerificationResult> _verificationResult;
    Observable<std::optional<DateTime>> _resendTimerEndTime;
    Observable<bool> _canResend;
    bool _isBusy = false;
    Observable<Action<>> _resend{{this, &PhoneNumberVerifySMSPopupContent::Resend}}, _onFinishResendTimer{[this] { _canResend.Set(true); }};
    Observable<Action<>> _openInbox{[] { Service<INavigationService>()->Navigate(NavigationViews::POPUP_INBOX); }};
};

// ---- The contacts ----

struct ContactRowModel final : ModelBase, IViewTemplateModel {
    enum class Kind { Contact, HeadingOfPlayers, HeadingOfOthers };
    const Kind What;
    const KnownContact Contact;
    Ref<LexaroPlayerModel> Player{};  // of who plays
    explicit ContactRowModel(KnownContact contact) : What(Kind::Contact), Contact(std::move(contact)) {}
    explicit ContactRowModel(Kind heading) : What(heading) {}
    int ViewTemplateValue() const override { return int(What); }
};

const InviteAnalytics::Screen ContactList{InviteSource::Other, "friend_invite_flow_contacts_list", "friend_invite_popup_contact_list", InviteAnalytics::InviteFlow};

class ContactRowVM final : public ViewModel<ContactRowModel> {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _name, _playerName, _player, _plays, _isFavorite, _onInvite, _onPlay, _onToggleFavorite);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const auto& player = Model()->Player;
        _name.Set(Model()->Contact.Name);
        _plays.Set(bool(player));
        _player.Set(player);
        _following = player ? player->OnChange([this] { ShowPlayer(); }) : Connection();
        ShowPlayer();
    }
    // What the server knows of him may come later.
    void ShowPlayer() {
        const auto& player = Model()->Player;
        _playerName.Set(player ? player->DisplayProfileName() : "");
        _isFavorite.Set(player && player->IsFavorite());
    }
    void Play() {
        const StartMatchData match{.MatchReason = MatchReason::ADDRESS_BOOK_FRIEND, .StartContext = StartContext::Username, .GameMode = GameMode::MODERN};
        Service<INavigationService>()->Navigate(Make<LexaroMatchStartNavigationModel>(Concat(Model()->Player->UserId), Make<StartMatchData>(match)));
    }
    void ToggleFriend() {
        Service<ILexaroPlayerService>()->FavoritePlayer(Model()->Player, !_isFavorite, [self = Weak(this), wanted = !_isFavorite](const HarbixResponse<>& answer) {
            if (self && answer.IsSuccess()) self->_isFavorite.Set(wanted);
        }, true);
    }

    Connection _following;
    Observable<Text> _name, _playerName;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<bool> _plays, _isFavorite;
    Observable<Action<>> _onInvite{[] {
        Service<InviteAnalytics>()->Click(ContactList, InviteStep::NextFlow, "invite");
        Service<IShareService>()->ShareLink(ShareApplication::AddressBook);
    }};
    Observable<Action<>> _onToggleFavorite{{this, &ContactRowVM::ToggleFriend}}, _onPlay{{this, &ContactRowVM::Play}};
};

class AddressBookContactListPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _rows, _searchKey, _onTextChange, _isEmpty);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _connections += DomainEvents::RegisterDomainEventHandler<AddressBookContactsSyncFinishedEvent>([this](auto&) { Fill(); });
        _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& event) {
            if (!event.IsReachable()) PopupContent::Cancel();
        });
        Fill();
        Service<InviteAnalytics> analytics;
        if (analytics->IsFollowingRewardInviteFlow()) analytics->Impression(ContactList, InviteStep::NextFlow);
    }
    void Cancel() override {
        if (IsBeingClosed()) return;
        Service<InviteAnalytics>()->Click(ContactList, InviteStep::FinishFlow, "close");
        PopupContent::Cancel();
    }

    // Who plays comes first.
    void Fill() {
        const std::string wanted = ToLower(Trim(_searchKey.Value().View()));
        std::vector<Ref<ContactRowModel>> rows;
        for (auto& contact : Service<ContactsService>()->Contacts()) {
            auto row = Make<ContactRowModel>(contact);
            if (contact.UserId) row->Player = Service<ILexaroPlayerService>()->GetPlayer(contact.UserId);
            auto fits = [&](const Text& name) { return ToLower(name.OrIfEmpty("")).find(wanted) != std::string::npos; };
            if (fits(contact.Name) || (row->Player && fits(row->Player->DisplayProfileName()))) rows.push_back(row);
        }
        std::ranges::stable_sort(rows, [](auto& a, auto& b) {
            if (bool(a->Player) != bool(b->Player)) return bool(a->Player);
            return Culture::Current().Compare(a->Contact.Name, b->Contact.Name) < 0;
        });
        _isEmpty.Set(rows.empty());
        const auto players = std::ranges::count_if(rows, [](auto& row) { return bool(row->Player); }), others = std::ssize(rows) - players;
        if (others > 0) rows.insert(rows.begin() + players, Make<ContactRowModel>(ContactRowModel::Kind::HeadingOfOthers));
        if (players > 0) rows.insert(rows.begin(), Make<ContactRowModel>(ContactRowModel::Kind::HeadingOfPlayers));
        _rows.Clear(false);
        _rows.AddRange(rows);

        // Who is about to invite somebody sees at once whom.
        const auto from = ConfigAs<ContactListConfig>().From;
        const bool invites = from == AddressBookIntegrationPoint::INVITE_FRIENDS || from == AddressBookIntegrationPoint::PLAY_WITH_FRIENDS;
        if (rows.empty() || std::exchange(_wasShown, true) || !invites || others == 0) return;
        Start(ScrollToRow(node->GetInChildren<ScrollRect>().front(), int(players) + 3, _rows.Count()));
    }

    ObservableList<Ref<ContactRowModel>> _rows;
    Observable<Text> _searchKey{""};
    Observable<bool> _isEmpty;
    bool _wasShown = false;
    Observable<Action<>> _onTextChange{{this, &AddressBookContactListPopupContent::Fill}};
    Connections _connections;
};

}

void RegisterContactPopups() {
    REGISTER_PARTS(ContactStepPopupContent, AddressBookDisconnectPopupContent, PhoneCodePopupContent, PhoneCodeRowVM, PhoneNumberInputPopupContent,
        PhoneNumberVerifySMSPopupContent, ContactRowVM, AddressBookContactListPopupContent);
}

}
