/*
 * Runs tables of accepted and refused texts through the checks for addresses and names, and
 * compares the plain form of names with the expected one. The loops over the checks add the text
 * to the failure message, so that a failing row can be told from its neighbours.
 */
#include "platform/foundation/names.h"

#include <gtest/gtest.h>

using namespace Kindrel;

TEST(Names, EmailAddressesAreValidated) {
    // The last row has the highest number that a part of a numeric host may have: 255 passes here,
    // and 256 is refused below.
    for (auto address : {"a@mail.com", "anna.b-c_d@sub.mail.info", "é1@mail.com", "me.2@10.0.255.1"}) {
        EXPECT_TRUE(IsValidEmailAddress(address)) << address;
    }
    for (auto address : {"", "@", "anna", "anna@", "1@mail.com", "é@mail.com", ".a@mail.com", "a..b@mail.com",
             "a b@mail.com", "anna@mail", "anna@m.com", "anna@1mail.com", "anna@mail.museum", "anna@mail.c",
             "anna@@mail.com", "anna@10.0.256.1", "anna@10.0.-1.1", "anna@mail.com\n"}) {
        EXPECT_FALSE(IsValidEmailAddress(address)) << address;
    }
}

TEST(Names, UnusualEmailAddressesAreRecognised) {
    for (auto address :
        {"anna@firma.online", "anna+game@mail.com", "a@163.com", "o'neil@m.co.uk", "änne@müller.berlin"}) {
        EXPECT_TRUE(LooksLikeEmailAddress(address)) << address;
    }
    // "an.na@mail" has its only dot before the @, so it shows that the dot must come after it.
    for (auto address : {"", "@", "anna", "anna@", "@mail.com", "anna@mail", "anna@.com", "anna@mail.",
             "an.na@mail", "anna@@mail.com", "a b@mail.com", "anna@mail.com\n"}) {
        EXPECT_FALSE(LooksLikeEmailAddress(address)) << address;
    }
}

TEST(Names, DisplayNamesAreValidated) {
    // Compares whole words only. So "d.a r,n" is refused only if the check drops the other
    // characters before it asks, and "drat it" only if it also asks with the space kept.
    auto isBadWord = [](std::string_view word) { return word == "darn" || word == "drat it"; };
    for (auto name : {"  Anna  ", "Ann.", "Ольга 2", "Ελένη", "abcdefghij0123456789"}) {
        EXPECT_TRUE(IsValidDisplayName(name, isBadWord)) << name;
    }
    // "Ann" is one unit too short and the row with 21 characters one too long; their neighbours
    // above have exactly 4 and 20.
    for (auto name : {"", "    ", "Ann", "abcdefghij01234567890", "René", "Señor", "a-nna", "an_na", "anna😀",
             "darn", "d.a r,n", "drat it"}) {
        EXPECT_FALSE(IsValidDisplayName(name, isBadWord)) << name;
    }
}

TEST(Names, ANameCanBeReducedToPlainLetters) {
    for (auto [name, plain] : {std::pair{"Jürgen", "Jurgen"}, {"Işıl", "Isil"}, {"İpek", "Ipek"},
             {"Jean-Luc", "Jean Luc"}, {"João", "Joao"}, {"Strauß", "Strauss"}, {"Anna😀", "Anna"},
             {"Łukasz", "Lukasz"}, {"Đorđe", "Dorde"}, {"Þór", "Thor"}}) {
        EXPECT_EQ(PlainName(name), plain);
    }
    EXPECT_EQ(PlainName("Jürgen Strauß", true), "Juergen Strauss");
}

TEST(Names, TournamentNamesAllowOnlySomeCharacters) {
    for (auto name : {"Ann & Bob 2", "Лига", "“Quoted”"}) EXPECT_TRUE(IsValidCharSet(name)) << name;
    for (auto name : {"Été", "😀"}) EXPECT_FALSE(IsValidCharSet(name)) << name;
}
