/*
 * Leads the player step by step from a phone number to a file with contacts, sends the numbers in
 * it to the server, and marks the contacts who turn out to play. ConnectAddressBook is a coroutine
 * that pauses at each popup, while SendNumber, RequestAnotherCode and VerifyCode do the server's
 * part for the popups. The result is kept in _contacts, which SyncContacts fills with user ids and
 * ContactName searches. At the start, Init has the remembered file read and synced again without
 * any popup.
 */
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
#include "rules/board/api/lexaro_errors.h"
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
    return PlayerKey("contacts:file");
}

static void NotifyConnectedStatus(ConnectedStatus status) {
    DomainEvents::Raise(AddressBookConnectedStatusChangedEvent{status});
    Service<IMetagameObjectService>()->Eval();  // some cosmetics require a connected address book
    ClearSocialPlayerCacheEvent::Raise();
}

// Gives an empty list if the file is missing, too large, unreadable or without usable cards, so
// callers need just one test. It runs on a worker and therefore touches no member of the service.
static std::vector<KnownContact> ReadContacts(const Text& file) {
    constexpr uintmax_t maxBytes = 32 << 20;
    const std::filesystem::path path = file.Str();
    std::error_code error;
    std::vector<KnownContact> contacts;
    // The size is asked first because that call fills in the error. The limit is 32 << 20 =
    // 33,554,432 bytes, and a file of exactly that size is still read.
    if (std::filesystem::file_size(path, error) > maxBytes || error) return contacts;
    const auto cards = ReadFile(path);
    if (!cards) return contacts;
    for (auto& contact : ReadAddressCards(AsChars(*cards))) contacts.push_back({std::move(contact)});
    return contacts;
}

// ---- Connecting ----

// Opens the popup for a step. The answer is true if the player wants to go on.
static Awaited<bool> OpenStepPopup(const char* step) {
    Awaited<bool> goesOn;
    Service<IPopupsService>()->OpenPopup(Make<ContactStepConfig>(step, goesOn.Callback()));
    return goesOn;
}

void ContactsService::StartAddressBookUIFlow(AddressBookIntegrationPoint from) {
    if (!NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup()) return;
    // Once the phone number is verified, the settings offer to disconnect the address book instead.
    if (Self()->IsPhoneNumberVerified && from == AddressBookIntegrationPoint::PLAYER_PROFILE_SETTINGS) {
        return Service<IPopupsService>()->OpenPopup(
            Make<ContactStepConfig>("AddressBookDisconnectPopupContent", nullptr));
    }
    // One flow runs at a time. A second call during it changes nothing, and its starting point is
    // dropped.
    if (!_connectFlow.IsRunning()) _connectFlow = _routines.Start(ConnectAddressBook(from));
}

Routine ContactsService::ConnectAddressBook(AddressBookIntegrationPoint from) {
    static constexpr std::pair<ContactStep, const char*> steps[] = {
        {ContactStep::FindFriends, "AddressBookFindFriendsPopupContent"},
        {ContactStep::PhoneNumber, "PhoneNumberInputPopupContent"},
        {ContactStep::Code, "PhoneNumberVerifySMSPopupContent"}};
    ReportContactStep(ContactStep::Entry, from);
    // The profile is looked up anew for each step, because the number can become verified while a
    // popup is open. A player with a verified number skips all three steps and goes on to the
    // contacts. An unverified one who comes by the deep link sees two popups, for the number and
    // the code.
    for (auto [step, popup] : steps) {
        // This link leads straight to the phone number.
        const bool isSkipped = step == ContactStep::FindFriends &&
            from == AddressBookIntegrationPoint::DEEP_LINK_TO_VALIDATE_PHONE;
        if (isSkipped || Self()->IsPhoneNumberVerified) continue;
        ReportContactStep(step, from);
        if (!co_await OpenStepPopup(popup)) co_return;
    }
    // Contacts that are already loaded, for example by ReloadContacts, are used without asking for
    // a file. Otherwise the player can choose again until a file yields a contact or a popup is
    // refused.
    while (_contacts.empty()) {
        ReportContactStep(ContactStep::ChooseCards, from);
        Awaited<Text> chosenFile;
        Service<IPopupsService>()->OpenPopup(Make<FileChooserConfig>("CONTACTS_FILE",
            std::vector<Text>{".vcf", ".vcard"}, Device::HomeFolder(), chosenFile.Callback()));
        const Text file = co_await chosenFile;
        ReportContactStep(file.Empty() ? ContactStep::CardsRefused : ContactStep::CardsChosen, from);
        if (file.Empty()) co_return;
        _contacts = co_await Worker([file] { return ReadContacts(file); });
        if (!_contacts.empty()) {
            // The path is stored once the file has yielded contacts, so a useless file isn't
            // remembered for the next start.
            PlayerPrefsProxy::PutString(CardsFileKey(), file);
        } else if (!co_await OpenStepPopup("AddressBookNoCardsPopupContent")) {
            co_return;
        }
    }
    // The loading screen and the server answer into the same result. Giving up counts as a failed
    // sync here, but doesn't withdraw the request: a late answer still updates the contacts.
    const Awaited<bool> syncResult;
    Service<ILoadingScreenService>()->StartLoading(
        this, [giveUp = syncResult.Callback()] { giveUp(false); }, LoadingScreenType::SERVER);
    SyncContacts(syncResult.Callback());
    const bool isSynced = co_await syncResult;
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

// Sends a request while the player waits behind the loading screen.
static void SendAndWait(const void* sender, TypedRequest<void> request, CallbackFor<void> callback) {
    Service<ILoadingScreenService>()->StartLoading(sender, nullptr, LoadingScreenType::SERVER);
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [sender, callback = std::move(callback)](const Ref<Response>& answer) {
            Service<ILoadingScreenService>()->StopLoading(sender);
            callback(answer);
        });
}

// WrongCode and WrongNumber share one outcome, as sending a number and verifying a code both end
// here. Any error not listed becomes Failed. TooSoon doesn't come from the server, but from
// SendNumber.
static ContactsService::Outcome OutcomeOf(const Ref<Response>& answer) {
    using namespace LexaroErrors::PhoneNumbers;
    using enum ContactsService::Outcome;
    if (answer->IsSuccess) return Done;
    if (ExpiredCode.Is(answer->Error)) return Expired;
    if (TakenNumber.Is(answer->Error)) return Taken;
    if (WrongCode.Is(answer->Error) || WrongNumber.Is(answer->Error)) return Wrong;
    return Failed;
}

void ContactsService::SendNumber(const Text& countryCode, const Text& number, Answer<Outcome> callback) {
    // The input is stored even if the wait below refuses it, because HasCodeForNumber compares it
    // with the number of the last code. If 123456789 got a code, then 99 is too soon and has none,
    // while 123456789 entered again is also too soon but can go on to the code.
    _countryCode = Text(Trim(countryCode.View()));
    _number = number;
    // The time starts at minus infinity, so the first difference is infinite and the first number
    // passes.
    if (Frame::RealNow() - _lastCodeTime <= Settings::AddressBookSecondsForEnableResendSms()) {
        return callback(Outcome::TooSoon);
    }
    RequestAnotherCode([this, callback = std::move(callback)](Outcome outcome) {
        if (outcome == Outcome::Done) {
            // The wait begins after a success, so a mistyped number can be corrected at once.
            _lastCodeTime = Frame::RealNow();
            _lastCodeNumber = _countryCode + _number;
        }
        callback(outcome);
    });
}

void ContactsService::RequestAnotherCode(Answer<Outcome> callback) {
    auto request = Make<AuthenticateRequest>();
    std::string_view countryCode = _countryCode.View();
    // The request carries the code without its plus sign, "47" for "+47", while _countryCode keeps
    // what the player entered.
    if (countryCode.starts_with('+')) countryCode.remove_prefix(1);
    request->CountryCode = countryCode;
    request->PhoneNumber = _number;
    SendAndWait(this, Api::SendPhoneNumber(request),
        [callback = std::move(callback)](const Ref<Response>& answer) { callback(OutcomeOf(answer)); });
}

void ContactsService::VerifyCode(const Text& code, Answer<Outcome> callback) {
    auto request = Make<VerifyRequest>();
    request->Code = code;
    SendAndWait(
        this, Api::VerifyPhoneNumber(request), [callback = std::move(callback)](const Ref<Response>& answer) {
            if (answer->IsSuccess) NotifyConnectedStatus(ConnectedStatus::PhoneNumberVerified);
            callback(OutcomeOf(answer));
        });
}

// Asks the server which contacts play.
void ContactsService::SyncContacts(Answer<bool> callback) {
    auto request = Make<SynchronizeRequest>();
    std::set<Text> sentNumbers;
    for (auto& contact : _contacts) {
        // Old ids are dropped first, so a contact whom the server no longer reports doesn't keep
        // one.
        contact.UserId = 0;
        for (auto& phone : contact.Phones) {
            // The loop must go on past the limit, since the contacts that follow still need their
            // ids reset. The limit counts different numbers, so duplicates don't use it up.
            if (sentNumbers.size() >= Api::MaxContacts) continue;
            const bool isNew = sentNumbers.insert(phone).second;
            if (isNew) request->PhoneNumbers.push_back(phone);
        }
    }
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::SyncContacts(request), [this, callback = std::move(callback)](const auto& answer) {
            if (answer->IsSuccess && answer->Data) {
                for (auto& [phone, userId] : answer->Data->PhoneNumbersToUserIds) {
                    for (auto& contact : _contacts) {
                        // Numbers are compared as text, so the server must return them just as
                        // they were sent, such as "912 34 567". The search doesn't stop at the
                        // first match, because several cards can hold the same number.
                        if (std::ranges::count(contact.Phones, phone)) contact.UserId = userId;
                    }
                }
                NotifyConnectedStatus(ConnectedStatus::Connected);
                AddressBookContactsSyncFinishedEvent::Raise();
            }
            callback(answer->IsSuccess);
        });
}

void ContactsService::Disconnect(Answer<bool> callback) {
    SendAndWait(
        this, Api::RevokePhoneNumber(), [this, callback = std::move(callback)](const Ref<Response>& answer) {
            // Nothing is forgotten locally unless the server has agreed. Deleting the key also
            // makes a ReloadContacts that is still reading discard its result.
            if (answer->IsSuccess) {
                _contacts.clear();
                PlayerPrefsProxy::DeleteKey(CardsFileKey());
                NotifyConnectedStatus(ConnectedStatus::None);
            }
            callback(answer->IsSuccess);
        });
}

// ---- For other features ----

bool ContactsService::IsConnected() const {
    return Self() && Self()->IsAddressBookConnected && Self()->IsPhoneNumberVerified;
}

Text ContactsService::ContactName(int userId) const {
    // If two cards have the same player's number, the first one in the file gives the name.
    const auto contact = std::ranges::find(_contacts, userId, &KnownContact::UserId);
    return contact == _contacts.end() ? Text() : contact->Name;
}

void ContactsService::Init() {
    const Text file = IsConnected() ? PlayerPrefsProxy::GetString(CardsFileKey()) : Text();
    if (!file.Empty()) _routines.Start(ReloadContacts(file));
}

// The path is taken by value because the coroutine outlives the local variable in Init.
Routine ContactsService::ReloadContacts(Text file) {
    auto contacts = co_await Worker([file] { return ReadContacts(file); });
    // In the meantime, the player may have disconnected the address book, or another player has signed in.
    const bool isCurrent = PlayerPrefsProxy::GetString(CardsFileKey()) == file;
    // If the file is gone, the server still knows the contacts from it, and should keep them.
    if (contacts.empty() || !isCurrent) co_return;
    _contacts = std::move(contacts);
    // The file holds no user ids, so they have to be asked for again after each start.
    SyncContacts(nullptr);
}

}
