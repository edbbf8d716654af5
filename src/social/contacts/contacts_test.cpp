#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "base/files.h"
#include "engine/device.h"
#include "engine/hand.h"
#include "engine/label.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "platform/network/network_service.h"
#include "rules/board/api/lexaro_errors.h"
#include "server/core/testing.h"
#include "social/api/contacts.h"
#include "social/api/records/game_rooms.h"
#include "social/chat/chat_room_service.h"
#include "social/contacts/address_cards.h"
#include "social/contacts/country_codes.h"
#include "social/contacts/social_vip.h"
#include "wire/api/records/contacts.h"

using namespace Lexaro;

TEST(AddressCards, AreReadInAllCommonFormats) {
    std::string photo = "BEGIN:VCARD\nFN:Ada\nPHOTO;ENCODING=b;TYPE=JPEG:/9j/4AAQ";
    for (int lines = 0; lines < 50'000; ++lines) photo += "\n " + std::string(74, 'A');
    photo += "==\nTEL:6\nEND:VCARD";
    struct {
        const char *what, *card, *expected;
    } cases[] = {
        {"plain",
            "BEGIN:VCARD\r\nVERSION:3.0\r\nN:Lovelace;Ada;;;\r\nFN:Ada Lovelace\r\nTEL;TYPE=CELL:+44 20 1234\r\nEND:VCARD\r\n",
            "Ada Lovelace +44 20 1234;"},
        {"several", "BEGIN:VCARD\nFN:Al\nTEL:1\nTEL:2\nEND:VCARD\nBEGIN:VCARD\nFN:Bo\nTEL:3\nEND:VCARD",
            "Al 1 2;Bo 3;"},
        {"without a full name", "BEGIN:VCARD\nN:Lovelace;Ada\nTEL:7\nEND:VCARD", "Ada Lovelace 7;"},
        {"folded", "BEGIN:VCARD\nFN:Ada Love\n lace\nitem1.TEL;VALUE=uri:tel:+49-30\nEND:VCARD",
            "Ada Lovelace +49-30;"},
        {"old phones",
            "BEGIN:VCARD\nFN;CHARSET=UTF-8;ENCODING=QUOTED-PRINTABLE:Ren=C3=\n=A9e\nTEL;CELL:5\nEND:VCARD",
            "Renée 5;"},
        {"old phones, with a long beginning",
            "BEGIN:VCARD\nFN;CHARSET=UTF-8;\n ENCODING=QUOTED-PRINTABLE:Ren=C3=\n=A9e\nTEL:5\nEND:VCARD",
            "Renée 5;"},
        {"with a photo of some megabytes", photo.c_str(), "Ada 6;"},
        {"with tags", "BEGIN:VCARD\nFN:Al<size=9> <3\nTEL:1\nEND:VCARD", "Al‹size=9> ‹3 1;"},
        {"without a number", "BEGIN:VCARD\nFN:Nobody\nEND:VCARD", ""},
        {"cut off", "BEGIN:VCARD\nFN:Half\nTEL:1", ""},
        {"no cards", "\x89PNG\r\n\x1a\n:::;;", ""},
    };
    for (auto& [what, card, expected] : cases) {
        std::string contacts;
        for (auto& contact : ReadAddressCards(card)) {
            contacts += contact.Name.Str();
            for (auto& phone : contact.Phones) contacts += " " + phone.Str();
            contacts += ";";
        }
        EXPECT_EQ(contacts, expected) << what;
    }
    EXPECT_EQ(GuessPhoneCode("en_GB"), "44");
    EXPECT_EQ(GuessPhoneCode("es_DO"), "1-809");
    EXPECT_EQ(GuessPhoneCode("fr_"), "");
}

namespace {

// The code that the player has got for the phone number. It is in the inbox: "Lexaro: 1234".
Text CodeOf(const Server::Testing::Client& client) {
    const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    for (auto& entry : inbox->UnclaimedRewards) {
        if (entry->Title.View().starts_with("Lexaro: ")) return entry->Title.View().substr(8);
    }
    return "";
}

struct Contacts : testing::Test, RunningGame {
    static constexpr std::string_view FindFriends = "AddressBookFindFriendsPopupContentPopup";
    static constexpr std::string_view NumberInput = "PhoneNumberInputPopupContentPopup";
    static constexpr std::string_view CodeInput = "PhoneNumberVerifySMSPopupContentPopup";
    static constexpr std::string_view ContactList = "AddressBookContactListPopupContentPopup";
    Service<IAddressBookService> addressBook;

    // The player lives in the United States. The address book has two cards with Alma's number.
    Contacts() {
        const auto home = Device::DataFolder() / "home";
        std::filesystem::create_directories(home);
        WriteFile(home / "people.vcf",
            AsBytes(
                "BEGIN:VCARD\nFN:Cousin Alma\nTEL:(030) 555 666 77\nEND:VCARD\nBEGIN:VCARD\nFN:Zoe\nTEL:0170 1\nEND:VCARD\n"
                "BEGIN:VCARD\nFN:Alma (SIM)\nTEL:(030) 555 666 77\nEND:VCARD\n"));
        setenv("HOME", home.c_str(), true);
        setenv("LANG", "en_US.UTF-8", true);
    }
    ~Contacts() override {
        unsetenv("LANG");
        setenv("HOME", _realHome.c_str(), true);
    }

    // Alma, who has verified her number on another device.
    static Server::Testing::Player RegisterAlma() {
        const Server::Testing::Player alma(Service<NetworkService>()->BaseUrl, "Alma");
        AuthenticateRequest number;
        number.CountryCode = "49";
        number.PhoneNumber = "30 55566677";
        EXPECT_FALSE(alma.Failure(Kindrel::HttpMethod::Post, "phone/authenticate", Server::Pack(number)));
        VerifyRequest proof;
        proof.Code = "none";
        EXPECT_TRUE(alma.Failure(Kindrel::HttpMethod::Post, "phone/verify", Server::Pack(proof)));
        proof.Code = CodeOf(alma);
        EXPECT_FALSE(alma.Failure(Kindrel::HttpMethod::Post, "phone/verify", Server::Pack(proof)));
        return alma;
    }

    void Accept(std::string_view popup) { Tap(Concat(popup, "/Card/Accept")); }
    void OpenNumberInput() {
        addressBook->StartAddressBookUIFlow(AddressBookIntegrationPoint::SEARCH_FOR_FRIENDS);
        Accept(FindFriends);
        AwaitNode(NumberInput);
    }
    // The page for the code leads to the inbox, where the player finds it.
    void EnterCodeFromInbox() {
        Tap(Concat(CodeInput, "/Card/container/Content/Inbox"));
        WaitUntil([] { return Shows("Messages", "Lexaro: "); });
        const std::string messages = TextOf("Messages");
        Hand::Press(Key::Back);
        WaitUntil([] { return !IsShown("InboxPopupContentPopup"); });
        Hand::Type(messages.substr(messages.find("Lexaro: ") + 8, 4));
        Accept(CodeInput);
    }
    // Goes through the steps that connect the address book, from the number to the file with the cards.
    void GiveNumberAndCards() {
        Hand::Type("123456789");
        Accept(NumberInput);
        AwaitNode(CodeInput);
        EnterCodeFromInbox();
        WaitUntil([] { return Shows("FileChooserPopupContentPopup", "people.vcf"); });
        Tap("people.vcf");
    }
    void ConnectAddressBook() {
        OpenNumberInput();
        GiveNumberAndCards();
        AwaitNode(ContactList);
    }

private:
    const std::string _realHome = std::getenv("HOME");
};

}

// Norwegian numbers have only eight digits, and people note the numbers of friends without the country code.
TEST(ContactsServer, LocalNumbersAreFoundAndCodeGuessesAreLimited) {
    using namespace LexaroErrors::PhoneNumbers;
    constexpr int Accepted = 0;
    const Server::Testing::TestServer server;
    const Server::Testing::Player alma(server, "Alma");
    const Server::Testing::Player bobby(server, "Bobby");
    // These return Accepted, or the code of the server's error.
    auto claimNumber = [](const Server::Testing::Client& client, const char* country, const char* number) {
        AuthenticateRequest request;
        request.CountryCode = country;
        request.PhoneNumber = number;
        const auto error =
            client.Failure(Kindrel::HttpMethod::Post, "phone/authenticate", Server::Pack(request));
        return error ? error->ErrorCode : Accepted;
    };
    auto enterCode = [](const Server::Testing::Client& client, const Text& code) {
        VerifyRequest request;
        request.Code = code;
        const auto error = client.Failure(Kindrel::HttpMethod::Post, "phone/verify", Server::Pack(request));
        return error ? error->ErrorCode : Accepted;
    };
    EXPECT_EQ(claimNumber(alma, "47", "91234567"), Accepted);
    EXPECT_EQ(enterCode(alma, CodeOf(alma)), Accepted);
    // Alma asks for another code before her client has heard that the number is verified. It stays verified.
    EXPECT_EQ(claimNumber(alma, "47", "91234567"), Accepted);

    // After five wrong codes, the right one isn't accepted either.
    EXPECT_EQ(claimNumber(bobby, "47", "98765432"), Accepted);
    for (int tries = 0; tries < 5; ++tries) EXPECT_EQ(enterCode(bobby, "none"), WrongCode.ErrorCode);
    EXPECT_EQ(enterCode(bobby, CodeOf(bobby)), ExpiredCode.ErrorCode);
    EXPECT_EQ(claimNumber(bobby, "47", "98765432"), Accepted);
    EXPECT_EQ(enterCode(bobby, CodeOf(bobby)), Accepted);

    // Bobby can't claim Alma's number.
    EXPECT_EQ(claimNumber(bobby, "+47", "912 34 567"), TakenNumber.ErrorCode);

    SynchronizeRequest contacts;
    contacts.PhoneNumbers = {"912 34 567", "+46 912 34 567"};
    const auto userIds =
        bobby.Post<SynchronizeResponse>("address-book/sync", contacts)->PhoneNumbersToUserIds;
    EXPECT_EQ(userIds.Get("912 34 567"), alma.userId);
    EXPECT_FALSE(userIds.Contains("+46 912 34 567"));
    EXPECT_EQ(enterCode(alma, CodeOf(alma)), Accepted)
        << "If the first answer got lost, Alma's client asks for the second code";

    // Alma asks for a code for another number. Until she enters it, she has no verified number.
    EXPECT_EQ(claimNumber(alma, "47", "45678901"), Accepted);
    EXPECT_TRUE(alma.Failure(Kindrel::HttpMethod::Post, "address-book/sync", Server::Pack(contacts)));
}

TEST_F(Contacts, TheListOfCountriesBeginsAtThePlayersOwn) {
    Start();
    OpenNumberInput();

    Tap("Number/Code");
    WaitUntilStill();
    bool isInSight = false;
    AwaitNode("List/Rows").Walk([&](Node& node) {
        auto* label = node.Get<Label>();
        if (label && *label->text == "United States") {
            const auto list = Hand::Find("Content/List").Rect()->WorldRect();
            isInSight |= list.Contains(node.Rect()->WorldRect().Center());
        }
        return node.ActiveSelf();
    });
    EXPECT_TRUE(isInSight) << "The list must scroll to this country, not to Canada, which has the same code";
    Hand::Press(Key::Back);
    WaitUntil([] { return !IsShown("PhoneCodePopupContentPopup"); });
}

TEST_F(Contacts, ACodeFromTheInboxVerifiesThePlayersNumber) {
    Start();
    OpenNumberInput();

    // The player gives a number that is too short, and then the right one.
    Hand::Type("12");
    Accept(NumberInput);
    AwaitNode("Wrong");
    Tap("Number/Digits");
    Hand::Type("3456789");
    Accept(NumberInput);
    AwaitNode(CodeInput);
    Tap(Concat(CodeInput, "/Card/Close"));
    WaitUntil([&] { return !IsShown(CodeInput); });

    // After a code was sent, the player has to wait before another number gets one. The last code can still
    // be entered if the player gives the same number again.
    OpenNumberInput();
    Hand::Type("99");
    Accept(NumberInput);
    WaitUntil([] { return IsShown("Wrong") && TextOf("Wrong").starts_with("A code was sent just now"); });
    Tap("Number/Digits");
    for (int digit = 0; digit < 2; ++digit) Hand::Press(Key::Backspace);
    Hand::Type("123456789");
    Accept(NumberInput);
    AwaitNode(CodeInput);

    EnterCodeFromInbox();
    AwaitNode("FileChooserPopupContentPopup");
}

TEST_F(Contacts, FriendsAreFoundByTheirNumbers) {
    Start();
    const auto alma = RegisterAlma();
    ConnectAddressBook();
    WaitUntil([] { return Shows("Contact/Player", "Cousin Alma | Alma"); });
    WaitUntilStill();
    EXPECT_FALSE(Shows(ContactList, "SIM"))
        << "Alma is listed only once, although the address book has two cards with her number";

    // Blocked players aren't listed. The player blocks Alma on her profile.
    Service<ChatRoomService> chat;
    chat->SetUserBlocked(alma.userId, true);
    WaitUntil([&] { return !Shows(ContactList, "Alma"); });
    chat->SetUserBlocked(alma.userId, false);

    EXPECT_EQ(addressBook->ContactName(alma.userId), "Cousin Alma");
    Ref<LexaroProfileModel> profile;
    Service<ILexaroProfileService>()->GetProfile(
        alma.userId, [&](const auto& answer) { profile = answer.Data; });
    WaitUntil([&] { return profile != nullptr; });
    EXPECT_EQ(profile->DisplayName(), "Cousin Alma");
    EXPECT_TRUE(addressBook->IsConnected());
    Hand::Press(Key::Back);
    AwaitNoPopup();

    // The switch in the settings asks before the server forgets the contacts. Enter keeps them.
    auto switchOff = [&] {
        addressBook->StartAddressBookUIFlow(AddressBookIntegrationPoint::PLAYER_PROFILE_SETTINGS);
        AwaitPopup("AddressBookDisconnectPopupContent");
        WaitUntilStill();
    };
    switchOff();
    Hand::Press(Key::Enter);
    AwaitNoPopup();
    EXPECT_TRUE(addressBook->IsConnected());
    switchOff();
    Tap("Forget");
    AwaitNoPopup();
    EXPECT_FALSE(addressBook->IsConnected());
}

// The server knows Alma only by the name that she has given herself.
TEST_F(Contacts, FriendsAreFoundByTheirNamesInTheAddressBook) {
    Start();
    const auto alma = RegisterAlma();
    ConnectAddressBook();
    Wait(1);
    Hand::Press(Key::Back);
    AwaitNoPopup();

    // In the search for friends.
    Tap("FriendsTab");
    Tap("Find");
    Hand::Type("cousin");
    AwaitNode("InviteCard");
    Service<ChatRoomService> chat;
    chat->SetUserBlocked(alma.userId, true);
    AwaitNode("Hits/Content/Nothing");
    chat->SetUserBlocked(alma.userId, false);
    for (int pages = 0; pages < 3; ++pages) {
        Hand::Press(Key::Back);
        Wait(1);
    }

    // In a game room.
    ASSERT_FALSE(alma.Failure(
        Kindrel::HttpMethod::Put, "game_room/coffee-table/join", Server::Pack(GameRoomJoinRequest())));
    Tap("RoomsButton");
    Tap("Room-coffee-table");
    Tap("Accept");
    AwaitNode("Members");
    Wait(1);
    Tap("Members");
    const std::string row = Concat("Member-", alma.userId);
    AwaitNode(row);
    Tap("Search");
    Hand::Type("x");
    Wait(3);
    Hand::Press(Key::Backspace);
    Hand::Type("cousin");
    Wait(3);  // until the server has answered
    WaitUntilStill();
    EXPECT_TRUE(IsShown(row));
}

// The game offers this tile style to players whom friends can find by their phone number.
TEST_F(Contacts, ConnectingTheAddressBookEarnsATileStyle) {
    Start();
    const auto alma = RegisterAlma();
    const auto butterfly = Service<IVanityService>()->GetTileModel("Tile.Friends.Butterfly");
    EXPECT_EQ(butterfly->State, MetagameObjectStatus::LOCKED);
    Service<IPopupsService>()->OpenPopup(VanityPopups::Details(butterfly));
    Tap("Actions/Connect");
    AwaitPopup("SocialButterflyUpsell");
    Tap("SocialButterflyUpsellPopupContentPopup/Card/container/Content/Contacts");
    Accept(FindFriends);
    AwaitNode(NumberInput);
    GiveNumberAndCards();
    AwaitPopup("SocialButterflyCongratulations");
    Tap("SocialButterflyCongratulationsPopupContentPopup/Card/container/Content/List");
    WaitUntil([] { return Shows("Contact/Player", "Cousin Alma | Alma"); });

    // The player gets the tile style, and can use it.
    WaitUntil([&] { return butterfly->State == MetagameObjectStatus::PENDING_COMPLETION; });
    butterfly->Collect();
    WaitUntil([&] { return butterfly->State == MetagameObjectStatus::OWNED; });
    ReachLevel(3);
    Service<IPopupsService>()->OpenPopup(Make<SocialVipConfig>());
    Tap("Equip");
    WaitUntil([] { return Shows("Grid", "Butterfly"); });
}
