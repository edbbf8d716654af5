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
// The key for the path of the file that the player has chosen. The file is read again at each start.
static Text CardsFileKey() {
    return OwnKey("contacts:file");
}

static void Tell(ConnectedStatus status) {
    DomainEvents::Raise(AddressBookConnectedStatusChangedEvent{status});
    Service<IMetagameObjectService>()->Eval();  // some cosmetics require a connected address book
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

// ---- Connecting ----

// Opens the popup for a step. The answer is true if the player wants to go on.
static Awaited<bool> Ask(const char* step) {
    Awaited<bool> done;
    Service<IPopupsService>()->OpenPopup(Make<ContactStepConfig>(step, done.Taker()));
    return done;
}

void ContactsService::StartAddressBookUIFlow(AddressBookIntegrationPoint from) {
    if (!NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) return;
    // Once the phone number is verified, the settings offer to disconnect the address book instead.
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
        // This link leads straight to the phone number.
        const bool isSkipped = step == ContactStep::FindFriends &&
            from == AddressBookIntegrationPoint::DEEP_LINK_TO_VALIDATE_PHONE;
        if (isSkipped || Self()->IsPhoneNumberVerified) continue;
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
            PlayerPrefsProxy::PutString(CardsFileKey(), file);
        } else if (!co_await Ask("AddressBookNoCardsPopupContent")) {
            co_return;
        }
    }
    const Awaited<bool> synced;
    Service<ILoadingScreenService>()->StartLoading(
        this, [giveUp = synced.Taker()] { giveUp(false); }, LoadingScreenType::SERVER);
    Sync(synced.Taker());
    const bool isSynced = co_await synced;
    Service<ILoadingScreenService>()->StopLoading(this);
    if (!isSynced) {
        NetworkHealthHelper::ShowNetworkTimeoutPopup();
    } else if (from == AddressBookIntegrationPoint::SOCIAL_VIP_SCREEN) {
        Service<IPopupsService>()->OpenPopup(Make<SocialVipProgressConfig>());
    } else {
        Service<IPopupsService>()->OpenPopup(Make<ContactListConfig>(from));
    }
}

// ---- The server ----

static ContactsService::Outcome OutcomeOf(const Ref<Response>& answer) {
    using enum ContactsService::Outcome;
    // These are the codes of the errors in server/social/contacts.cpp.
    constexpr int wrongCode = 500000, wrongNumber = 500001, expiredCode = 500002, takenNumber = 500003;
    if (answer->IsSuccess) return Done;
    const int code = answer->Error ? answer->Error->ErrorCode : 0;
    if (code == expiredCode) return Expired;
    if (code == takenNumber) return Taken;
    if (code == wrongCode || code == wrongNumber) return Wrong;
    return Failed;
}

void ContactsService::SendNumber(const Text& countryCode, const Text& number, Answer<Outcome> callback) {
    _countryCode = Text(Trim(countryCode.View()));
    _number = number;
    if (Frame::RealNow() - _lastCode <= Settings::AddressBookSecondsForEnableResendSms()) {
        return callback(Outcome::TooSoon);
    }
    SendAnotherCode([this, callback = std::move(callback)](Outcome outcome) {
        if (outcome == Outcome::Done) {
            _lastCode = Frame::RealNow();
            _numberWithCode = _countryCode + _number;
        }
        callback(outcome);
    });
}

void ContactsService::SendAnotherCode(Answer<Outcome> callback) {
    auto request = Make<AuthenticateRequest>();
    std::string_view countryCode = _countryCode.View();
    if (countryCode.starts_with('+')) countryCode.remove_prefix(1);
    request->CountryCode = countryCode;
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

// Asks the server which contacts play.
void ContactsService::Sync(Answer<bool> callback) {
    auto request = Make<SynchronizeRequest>();
    std::set<Text> sent;
    for (auto& contact : _contacts) {
        contact.UserId = 0;
        for (auto& phone : contact.Phones) {
            if (sent.size() >= Api::MostContacts) continue;
            const bool isNew = sent.insert(phone).second;
            if (isNew) request->PhoneNumbers.push_back(phone);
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
                PlayerPrefsProxy::DeleteKey(CardsFileKey());
                Tell(ConnectedStatus::None);
            }
            callback(answer->IsSuccess);
        });
}

// ---- For other features ----

bool ContactsService::IsConnected() const {
    return Self() && Self()->IsAddressBookConnected && Self()->IsPhoneNumberVerified;
}

Text ContactsService::ContactName(int userId) const {
    const auto contact = std::ranges::find(_contacts, userId, &KnownContact::UserId);
    return contact == _contacts.end() ? Text() : contact->Name;
}

void ContactsService::Init() {
    const Text file = IsConnected() ? PlayerPrefsProxy::GetString(CardsFileKey()) : Text();
    if (!file.Empty()) _routines.Start(ReadAgain(file));
}

Routine ContactsService::ReadAgain(Text file) {
    auto contacts = co_await Worker([file] { return KnownFrom(file); });
    // In the meantime, the player may have disconnected the address book, or another player has signed in.
    const bool isCurrent = PlayerPrefsProxy::GetString(CardsFileKey()) == file;
    // If the file is gone, the server still knows the contacts from it, and should keep them.
    if (contacts.empty() || !isCurrent) co_return;
    _contacts = std::move(contacts);
    Sync(nullptr);
}

}
