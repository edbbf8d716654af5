#include "social/contacts/contacts_service.h"

#include "app/popups/api/error_popups.h"
#include "app/popups/file_chooser.h"
#include "base/awaited.h"
#include "base/files.h"
#include "engine/device.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/profile_service.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/user_service.h"
#include "social/api/records/invite_routes.h"
#include "social/api/records/settings.h"
#include "social/api/social_player_service.h"
#include "social/contacts/contact_analytics.h"
#include "social/contacts/contacts_popups.h"
#include "social/contacts/social_vip.h"

namespace Lexaro {

static Ref<LexaroProfileModel> Self() {
    return Service<ILexaroProfileService>()->Self();
}
// that he has chosen: it is read again at each start
static Text CardsFile() {
    return OwnKey("contacts:file");
}

static void Tell(ConnectedStatus status) {
    DomainEvents::Raise(AddressBookConnectedStatusChangedEvent{status});
    Service<IMetagameObjectService>()->Eval();  // some cosmetics are for who is connected
    ClearSocialPlayerCacheEvent::Raise();
}

static std::vector<KnownContact> KnownFrom(const Text& file) {
    constexpr uintmax_t mostBytes = 32 << 20;
    const std::filesystem::path path = file.Str();
    std::error_code gone;
    std::vector<KnownContact> contacts;
    if (std::filesystem::file_size(path, gone) > mostBytes || gone) return contacts;
    const auto cards = ReadFile(path);
    if (!cards) return contacts;
    for (auto& contact : ReadAddressCards(AsChars(*cards))) contacts.push_back({std::move(contact)});
    return contacts;
}

// ---- The way to the contacts ----

static Awaited<bool> Ask(const char* step) {
    Awaited<bool> done;
    Service<IPopupsService>()->OpenPopup(Make<ContactStepConfig>(step, done.Taker()));
    return done;
}

void ContactsService::StartAddressBookUIFlow(AddressBookIntegrationPoint from) {
    if (!NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) return;
    // others find him by it already
    if (Self()->IsPhoneNumberVerified && from == AddressBookIntegrationPoint::PLAYER_PROFILE_SETTINGS) {
        return Service<IPopupsService>()->OpenPopup(
            Make<ContactStepConfig>("AddressBookDisconnectPopupContent", nullptr));
    }
    if (!_flow.Running()) _flow = _routines.Start(Connect(from));
}

Routine ContactsService::Connect(AddressBookIntegrationPoint from) {
    static constexpr std::pair<ContactStep, const char*> steps[] = {
        {ContactStep::FindFriends, "AddressBookFindFriendsPopupContent"},
        {ContactStep::PhoneNumber, "PhoneNumberInputPopupContent"},
        {ContactStep::Code, "PhoneNumberVerifySMSPopupContent"}};
    ReportContactStep(ContactStep::Entry, from);
    for (auto [step, popup] : steps) {
        const bool isAsked = step == ContactStep::FindFriends &&
            from == AddressBookIntegrationPoint::DEEP_LINK_TO_VALIDATE_PHONE;
        if (isAsked || Self()->IsPhoneNumberVerified) continue;
        ReportContactStep(step, from);
        if (!co_await Ask(popup)) co_return;
    }
    while (_contacts.empty()) {
        ReportContactStep(ContactStep::ChooseCards, from);
        Awaited<Text> chosen;
        Service<IPopupsService>()->OpenPopup(Make<FileChooserConfig>(
            "CONTACTS_FILE", std::vector<Text>{".vcf", ".vcard"}, Device::HomeFolder(), chosen.Taker()));
        const Text file = co_await chosen;
        ReportContactStep(file.Empty() ? ContactStep::CardsRefused : ContactStep::CardsChosen, from);
        if (file.Empty()) co_return;
        _contacts = co_await Worker([file] { return KnownFrom(file); });
        if (!_contacts.empty()) {
            PlayerPrefsProxy::PutString(CardsFile(), file);
        } else if (!co_await Ask("AddressBookNoCardsPopupContent")) {
            co_return;
        }
    }
    const Awaited<bool> found;
    Service<ILoadingScreenService>()->StartLoading(
        this, [giveUp = found.Taker()] { giveUp(false); }, LoadingScreenType::SERVER);
    Sync(found.Taker());
    const bool areKnown = co_await found;
    Service<ILoadingScreenService>()->StopLoading(this);
    if (!areKnown) {
        NetworkHealthHelper::ShowNetworkTimeoutPopup();
    } else if (from == AddressBookIntegrationPoint::SOCIAL_VIP_SCREEN) {
        Service<IPopupsService>()->OpenPopup(Make<SocialVipProgressConfig>());
    } else {
        Service<IPopupsService>()->OpenPopup(Make<ContactListConfig>(from));
    }
}

// ---- The server ----

static ContactsService::Outcome OutcomeOf(const Ref<Response>& answer) {
    constexpr int wrongCode = 500000, wrongNumber = 500001, expiredCode = 500002, takenNumber = 500003;
    if (answer->IsSuccess) return ContactsService::Outcome::Done;
    const int code = answer->Error ? answer->Error->ErrorCode : 0;
    return code == expiredCode                     ? ContactsService::Outcome::Expired
        : code == takenNumber                      ? ContactsService::Outcome::Taken
        : code == wrongCode || code == wrongNumber ? ContactsService::Outcome::Wrong
                                                   : ContactsService::Outcome::Failed;
}

void ContactsService::SendNumber(const Text& countryCode, const Text& number, Answer<Outcome> callback) {
    _countryCode = Text(Trim(countryCode.View())), _number = number;
    if (Frame::RealNow() - _lastCode <= Settings::AddressBookSecondsForEnableResendSms()) {
        return callback(Outcome::TooSoon);
    }
    SendAnotherCode([this, callback = std::move(callback)](Outcome outcome) {
        if (outcome == Outcome::Done) _lastCode = Frame::RealNow(), _numberWithCode = _countryCode + _number;
        callback(outcome);
    });
}

void ContactsService::SendAnotherCode(Answer<Outcome> callback) {
    auto request = Make<AuthenticateRequest>();
    request->CountryCode = _countryCode.View().substr(_countryCode.View().starts_with('+'));
    request->PhoneNumber = _number;
    Service<INetworkRequestService>()->SendNetworkRequest(Api::SendPhoneNumber(request),
        [callback = std::move(callback)](const Ref<Response>& answer) { callback(OutcomeOf(answer)); });
}

void ContactsService::SendCode(const Text& code, Answer<Outcome> callback) {
    auto request = Make<VerifyRequest>();
    request->Code = code;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::VerifyPhoneNumber(request), [callback = std::move(callback)](const Ref<Response>& answer) {
            if (answer->IsSuccess) Tell(ConnectedStatus::PhoneNumberVerified);
            callback(OutcomeOf(answer));
        });
}

void ContactsService::Sync(Answer<bool> callback) {
    auto request = Make<SynchronizeRequest>();
    std::set<Text> known;
    for (auto& contact : _contacts) {
        contact.UserId = 0;
        for (auto& phone : contact.Phones) {
            if (known.size() < Api::MostContacts && known.insert(phone).second) {
                request->PhoneNumbers.push_back(phone);
            }
        }
    }
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::SyncContacts(request), [this, callback = std::move(callback)](const auto& answer) {
            if (answer->IsSuccess && answer->Data) {
                for (auto& [phone, userId] : answer->Data->PhoneNumbersToUserIds) {
                    for (auto& contact : _contacts) {
                        if (std::ranges::count(contact.Phones, phone)) contact.UserId = userId;
                    }
                }
                Tell(ConnectedStatus::Connected);
                AddressBookContactsSyncFinishedEvent::Raise();
            }
            callback(answer->IsSuccess);
        });
}

void ContactsService::Disconnect(Answer<bool> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::RevokePhoneNumber(), [this, callback = std::move(callback)](const Ref<Response>& answer) {
            if (answer->IsSuccess) {
                _contacts.clear();
                PlayerPrefsProxy::DeleteKey(CardsFile());
                Tell(ConnectedStatus::None);
            }
            callback(answer->IsSuccess);
        });
}

// ---- What others ask ----

bool ContactsService::IsConnected() const {
    return Self() && Self()->IsAddressBookConnected && Self()->IsPhoneNumberVerified;
}

Text ContactsService::ContactName(int userId) const {
    const auto contact = std::ranges::find(_contacts, userId, &KnownContact::UserId);
    return contact == _contacts.end() ? Text() : contact->Name;
}

void ContactsService::Init() {
    const Text file = IsConnected() ? PlayerPrefsProxy::GetString(CardsFile()) : Text();
    if (!file.Empty()) _routines.Start(ReadAgain(file));
}

Routine ContactsService::ReadAgain(Text file) {
    auto contacts = co_await Worker([file] { return KnownFrom(file); });
    const bool isStillHis = PlayerPrefsProxy::GetString(CardsFile()) == file;
    if (contacts.empty() || !isStillHis) co_return;  // a file that has gone is no wish to forget them all
    _contacts = std::move(contacts);
    Sync(nullptr);
}

}
