/*
 * Checks that connection strings are built with the right quoting and can be read back without
 * loss, and that the password can be masked.
 */
#include "platform/data/ConnectionString.h"

#include <gtest/gtest.h>

using data::ConnectionString;

TEST(ConnectionString, KeepsPlainValuesAndQuotesTheRest) {
    // The database is quoted even when plain, as "Shop" below shows, and quotes within it are
    // doubled.
    EXPECT_EQ(data::connectionString({u"SRV\\SQL,1433", u"My \"DB\"", false, u"sa", u"secret"}),
              u"Provider=SQLOLEDB.1;Password=secret;Persist Security Info=True;User ID=sa;"
              u"Initial Catalog=\"My \"\"DB\"\"\";Data Source=SRV\\SQL,1433");
    // With integrated security the user and password are left out, although they were given.
    EXPECT_EQ(data::connectionString({u"(local)", u"Shop", true, u"sa", u"secret"}),
              u"Provider=SQLOLEDB.1;Integrated Security=SSPI;Persist Security Info=False;"
              u"Initial Catalog=\"Shop\";Data Source=(local)");
}

TEST(ConnectionString, GivesEveryValueBackAndNoneChangesAnother) {
    const std::u16string_view passwords[] = {
        u"plain", u"a;Data Source=evil", u"=x=", u"quote\"s\"\"", u"it's", u" blank ", u"{brace}", u"", u"\"", u"ünï😀"};
    for (const std::u16string_view password : passwords) {
        const std::u16string text =
            data::connectionString({u"server", u"a;b\"c", false, u"us;er", std::u16string(password)});
        const ConnectionString settings(text);
        // The text says "Password", so a value is found under any of the names asked for, whatever
        // their case.
        EXPECT_EQ(settings.find({u"PWD", u"password"}), password);
        EXPECT_EQ(settings.find({u"User ID"}), u"us;er");
        EXPECT_EQ(settings.find({u"Initial Catalog"}), u"a;b\"c");
        EXPECT_EQ(settings.find({u"Data Source"}), u"server");
        // The masked text is the same for each password, so it doesn't tell its length or signs
        // either.
        EXPECT_EQ(settings.withoutPassword(),
                  u"Provider=SQLOLEDB.1;Password=***;Persist Security Info=True;"
                  u"User ID=\"us;er\";Initial Catalog=\"a;b\"\"c\";Data Source=server");
    }
}
