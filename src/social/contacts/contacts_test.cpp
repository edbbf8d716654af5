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
#include "metagame/api/vanity_service.h"
#include "platform/network/network_service.h"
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
        const char *what, *card, *read;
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
    for (auto& [what, card, read] : cases) {
        std::string all;
        for (auto& contact : ReadAddressCards(card)) {
            all += contact.Name.Str();
            for (auto& phone : contact.Phones) all += " " + phone.Str();
            all += ";";
        }
        EXPECT_EQ(all, read) << what;
    }
    EXPECT_EQ(GuessPhoneCode("en_GB"), "44");
    EXPECT_EQ(GuessPhoneCode("es_DO"), "1-809");
    EXPECT_EQ(GuessPhoneCode("fr_"), "");
}

namespace {

struct Contacts : testing::Test, RunningGame {};

Text CodeOf(const Server::Testing::Client& who) {
    const auto inbox = who.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    for (auto& entry : inbox->UnclaimedRewards) {
        if (entry->Title.View().starts_with("Lexaro: ")) return entry->Title.View().substr(8);
    }
    return "";
}

}

// Norwegian numbers have only eight digits, and people note the numbers of friends without the country code.
TEST(ContactsServer, LocalNumbersAreFoundAndCodeGuessesAreLimited) {
    const Server::Testing::TestServer server;
    Server::Testing::Client alma(server);
    Server::Testing::Client bobby(server);
    const int almaId = alma.Register("Alma")->Id;
    bobby.Register("Bobby");
    auto claim = [](const Server::Testing::Client& who, const char* number) {
        AuthenticateRequest request;
        request.CountryCode = "47";
        request.PhoneNumber = number;
        EXPECT_FALSE(who.Failure(Kindrel::HttpMethod::Post, "phone/authenticate", Server::Pack(request)));
    };
    auto prove = [](const Server::Testing::Client& who, const Text& code) {
        VerifyRequest proof;
        proof.Code = code;
        const auto error = who.Failure(Kindrel::HttpMethod::Post, "phone/verify", Server::Pack(proof));
        return error ? error->ErrorCode : 0;
    };
    constexpr int wrong = 500000, tooOld = 500002;
    claim(alma, "91234567");
    EXPECT_EQ(prove(alma, CodeOf(alma)), 0);
    // Alma asks for another code before her client has heard that the number is verified. It stays verified.
    claim(alma, "91234567");

    // After five wrong codes, the right one isn't accepted either.
    claim(bobby, "98765432");
    for (int tries = 0; tries < 5; ++tries) EXPECT_EQ(prove(bobby, "none"), wrong);
    EXPECT_EQ(prove(bobby, CodeOf(bobby)), tooOld);
    claim(bobby, "98765432");
    EXPECT_EQ(prove(bobby, CodeOf(bobby)), 0);

    // Bobby can't claim Alma's number.
    AuthenticateRequest hers;
    hers.CountryCode = "+47";
    hers.PhoneNumber = "912 34 567";
    const auto taken = bobby.Failure(Kindrel::HttpMethod::Post, "phone/authenticate", Server::Pack(hers));
    ASSERT_TRUE(taken);
    EXPECT_EQ(taken->ErrorCode, 500003);

    SynchronizeRequest cards;
    cards.PhoneNumbers = {"912 34 567", "+46 912 34 567"};
    const auto found = bobby.Post<SynchronizeResponse>("address-book/sync", cards)->PhoneNumbersToUserIds;
    EXPECT_EQ(found.Get("912 34 567"), almaId);
    EXPECT_FALSE(found.Contains("+46 912 34 567"));
    EXPECT_EQ(prove(alma, CodeOf(alma)), 0)
        << "If the first answer got lost, Alma's client asks for the second code";
}

TEST_F(Contacts, FriendsAreFoundByTheirNumbers) {
    const auto home = Device::DataFolder() / "home";
    std::filesystem::create_directories(home);
    WriteFile(home / "people.vcf",
        AsBytes(
            "BEGIN:VCARD\nFN:Cousin Alma\nTEL:(030) 555 666 77\nEND:VCARD\nBEGIN:VCARD\nFN:Zoe\nTEL:0170 1\nEND:VCARD\n"
            "BEGIN:VCARD\nFN:Alma (SIM)\nTEL:(030) 555 666 77\nEND:VCARD\n"));
    const std::string before = std::getenv("HOME");
    setenv("HOME", home.c_str(), true);
    Start();

    Server::Testing::Client alma(Service<NetworkService>()->BaseUrl);
    const int almaId = alma.Register("Alma")->Id;
    AuthenticateRequest number;
    number.CountryCode = "49";
    number.PhoneNumber = "30 55566677";
    ASSERT_FALSE(alma.Failure(Kindrel::HttpMethod::Post, "phone/authenticate", Server::Pack(number)));
    VerifyRequest proof;
    proof.Code = "none";
    EXPECT_TRUE(alma.Failure(Kindrel::HttpMethod::Post, "phone/verify", Server::Pack(proof)));
    proof.Code = CodeOf(alma);
    ASSERT_FALSE(alma.Failure(Kindrel::HttpMethod::Post, "phone/verify", Server::Pack(proof)));

    // The game offers a special tile style to players whom friends can find by their phone number.
    const auto butterfly = Service<IVanityService>()->GetTileModel("Tile.Friends.Butterfly");
    EXPECT_EQ(butterfly->State, MetagameObjectStatus::LOCKED);
    butterfly->Collect();
    AwaitPopup("SocialButterflyUpsell");
    Look("contacts-offer");
    Tap("SocialButterflyUpsellPopupContentPopup/Card/container/Content/Contacts");
    setenv("LANG", "en_US.UTF-8", 1);
    Tap("AddressBookFindFriendsPopupContentPopup/Card/Accept");
    Await("PhoneNumberInputPopupContentPopup");
    Shot("contacts-number");
    Tap("Number/Code");
    Look("contacts-countries");
    bool isInSight = false;
    Await("List/Rows").Walk([&](Node& node) {
        auto* label = node.Get<Label>();
        if (label && *label->text == "United States") {
            const auto list = Hand::Find("Content/List").Rect()->WorldRect();
            isInSight |= list.Contains(node.Rect()->WorldRect().Center());
        }
        return node.ActiveSelf();
    });
    EXPECT_TRUE(isInSight) << "The list must scroll to this country, not to Canada, which has the same code";
    Hand::Press(Key::Back);
    Until([] { return !Sees("PhoneCodePopupContentPopup"); });
    Hand::Type("12");  // too short
    Tap("PhoneNumberInputPopupContentPopup/Card/Accept");
    Await("Wrong");
    Tap("Number/Digits");
    Hand::Type("3456789");
    Tap("PhoneNumberInputPopupContentPopup/Card/Accept");
    Await("PhoneNumberVerifySMSPopupContentPopup");
    Shot("contacts-code");
    Tap("PhoneNumberVerifySMSPopupContentPopup/Card/Close");
    Until([] { return !Sees("PhoneNumberVerifySMSPopupContentPopup"); });
    Tap("SocialButterflyUpsellPopupContentPopup/Card/container/Content/Contacts");
    Tap("AddressBookFindFriendsPopupContentPopup/Card/Accept");
    Await("PhoneNumberInputPopupContentPopup");
    // After a code was sent, the player has to wait before another number gets one. The last code can still
    // be entered if the player gives the same number again.
    for (const char* number : {"99", "\b\b123456789"}) {
        for (const char* key = number; *key; ++key) {
            if (*key == '\b') {
                Hand::Press(Key::Backspace);
            } else {
                Hand::Type(std::string(1, *key));
            }
        }
        Tap("PhoneNumberInputPopupContentPopup/Card/Accept");
        if (number[0] != '9') continue;
        Until([] { return Sees("Wrong") && Reads("Wrong").starts_with("A code was sent just now"); });
        Tap("Number/Digits");
    }
    Await("PhoneNumberVerifySMSPopupContentPopup");
    Tap("PhoneNumberVerifySMSPopupContentPopup/Card/container/Content/Inbox");
    Until([] { return Sees("Messages") && Reads("Messages").find("Lexaro: ") != std::string::npos; });
    Shot("contacts-inbox");
    const std::string words = Reads("Messages");
    Hand::Press(Key::Back);
    Until([] { return !Sees("InboxPopupContentPopup"); });
    Hand::Type(words.substr(words.find("Lexaro: ") + 8, 4));
    Tap("PhoneNumberVerifySMSPopupContentPopup/Card/Accept");
    Until([] {
        return Sees("FileChooserPopupContentPopup") &&
            Reads("FileChooserPopupContentPopup").find("people.vcf") != std::string::npos;
    });
    Shot("contacts-file");
    Tap("people.vcf");
    AwaitPopup("SocialButterflyCongratulations");
    Look("contacts-thanks");
    Tap("SocialButterflyCongratulationsPopupContentPopup/Card/container/Content/List");
    Until([] {
        return Sees("Contact/Player") &&
            Reads("Contact/Player").find("Cousin Alma | Alma") != std::string::npos;
    });
    Look("contacts");
    EXPECT_EQ(Reads("AddressBookContactListPopupContentPopup").find("SIM"), std::string::npos)
        << "Alma is listed only once, although the address book has two cards with her number";

    // Blocked players aren't listed. The player blocks Alma on her profile.
    Service<ChatRoomService> chat;
    chat->SetUserBlocked(almaId, true);
    Until([] { return Reads("AddressBookContactListPopupContentPopup").find("Alma") == std::string::npos; });
    chat->SetUserBlocked(almaId, false);

    EXPECT_EQ(Service<IAddressBookService>()->ContactName(almaId), "Cousin Alma");
    Ref<LexaroProfileModel> profile;
    Service<ILexaroProfileService>()->GetProfile(almaId, [&](const auto& answer) { profile = answer.Data; });
    Until([&] { return profile != nullptr; });
    EXPECT_EQ(profile->DisplayName(), "Cousin Alma");
    EXPECT_TRUE(Service<IAddressBookService>()->IsConnected());

    // The player can also find Alma by the name in the address book: in the search for friends, and in a game
    // room, although the server knows her only as Alma.
    ASSERT_FALSE(alma.Failure(
        Kindrel::HttpMethod::Put, "game_room/coffee-table/join", Server::Pack(GameRoomJoinRequest())));
    for (int popups = 0; popups < 2; ++popups) {
        Hand::Press(Key::Back);
        Wait(1);
    }
    Tap("FriendsTab");
    Tap("Find");
    Hand::Type("cousin");
    Await("InviteCard");
    chat->SetUserBlocked(almaId, true);
    Await("Hits/Content/Nothing");
    chat->SetUserBlocked(almaId, false);
    for (int pages = 0; pages < 2; ++pages) {
        Hand::Press(Key::Back);
        Wait(1);
    }
    Tap("RoomsButton");
    Tap("Room-coffee-table");
    Tap("Accept");
    Await("Members");
    Wait(1);
    Tap("Members");
    const std::string row = Concat("Member-", almaId);
    Await(row);
    Tap("Search");
    Hand::Type("x");
    Wait(3);
    Hand::Press(Key::Backspace);
    Hand::Type("cousin");
    Wait(3);  // until the server has answered
    Look("contacts-room");
    EXPECT_TRUE(Sees(row));

    Until([&] { return butterfly->State == MetagameObjectStatus::PENDING_COMPLETION; });
    butterfly->Collect();
    Until([&] { return butterfly->State == MetagameObjectStatus::OWNED; });
    ReachLevel(3);
    Service<IPopupsService>()->OpenPopup(Make<SocialVipConfig>());
    Tap("Equip");
    Until([] { return Sees("Grid") && Reads("Grid").find("Butterfly") != std::string::npos; });
    unsetenv("LANG");
    setenv("HOME", before.c_str(), true);
}
