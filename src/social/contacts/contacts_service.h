#pragma once
#include "framework/mvvm/of_player.h"
#include "social/api/contacts.h"
#include "social/contacts/address_cards.h"

namespace Lexaro {

struct KnownContact : Contact {
    int UserId = 0;  // 0: he does not play, or hides
};

struct ContactsOfPlayer {
    Text _countryCode, _number;
    Text _numberWithCode;  // to which the last code went
    std::vector<KnownContact> _contacts;
    RoutineHandle _flow;
    Routines _routines;
};

// Verifies the player's number, so that others find him by it, and looks for his contacts among the players.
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
    // a code comes to the inbox
    void SendNumber(const Text& countryCode, const Text& number, Answer<Outcome> callback);
    // for the same number
    void SendAnotherCode(Answer<Outcome> callback);
    bool HasCodeForNumber() const { return _numberWithCode == _countryCode + _number; }
    void SendCode(const Text& code, Answer<Outcome> callback);
    const Text& CountryCode() const { return _countryCode; }
    const Text& Number() const { return _number; }
    const std::vector<KnownContact>& Contacts() const { return _contacts; }
    void Disconnect(Answer<bool> callback);

private:
    double _lastCode = -std::numeric_limits<double>::infinity();  // whose number it was doesn't matter

    void Init() override;
    Routine Connect(AddressBookIntegrationPoint from);
    Routine ReadAgain(Text file);
    void Sync(Answer<bool> callback);
};

struct AddressBookContactsSyncFinishedEvent : SingletonEvent<AddressBookContactsSyncFinishedEvent> {};

}
