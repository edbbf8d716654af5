// Connects the player's address book. It verifies the player's phone number, by which friends can find the
// player, and asks the server which contacts play.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/of_player.h"
#include "social/api/contacts.h"
#include "social/contacts/address_cards.h"

namespace Lexaro {

struct KnownContact : Contact {
    int UserId = 0;  // 0 if the contact doesn't play, or hides from searches
};

struct ContactsOfPlayer {
    Text _countryCode, _number;
    Text _lastCodeNumber;  // the number for which the last code was sent
    std::vector<KnownContact> _contacts;
    RoutineHandle _connectFlow;
    Routines _routines;
};

class ContactsService final : public BaseService,
                              OfPlayer<ContactsOfPlayer, TeardownExitEvent>,
                              public IAddressBookService {
public:
    bool IsEnabled() const override { return true; }
    bool IsConnected() const override;
    Text ContactName(int userId) const override;
    void StartAddressBookUIFlow(AddressBookIntegrationPoint from) override;

    // ---- For the popups ----

    enum class Outcome { Done, Wrong, Taken, Expired, TooSoon, Failed };
    // The server sends a code to the player's inbox.
    void SendNumber(const Text& countryCode, const Text& number, Answer<Outcome> callback);
    // Sends another code for the same number, even if the last one was sent a moment ago.
    void RequestAnotherCode(Answer<Outcome> callback);
    bool HasCodeForNumber() const { return _lastCodeNumber == _countryCode + _number; }
    void VerifyCode(const Text& code, Answer<Outcome> callback);
    const Text& CountryCode() const { return _countryCode; }
    const Text& Number() const { return _number; }
    const std::vector<KnownContact>& Contacts() const { return _contacts; }
    void Disconnect(Answer<bool> callback);

private:
    // When the last code was sent, in seconds of real time. It also counts for the next player who signs in.
    double _lastCodeTime = -std::numeric_limits<double>::infinity();

    void Init() override;
    Routine ConnectAddressBook(AddressBookIntegrationPoint from);
    Routine ReloadContacts(Text file);
    void SyncContacts(Answer<bool> callback);
};

struct AddressBookContactsSyncFinishedEvent : SingletonEvent<AddressBookContactsSyncFinishedEvent> {};

}
