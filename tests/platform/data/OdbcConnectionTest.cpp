#include "platform/data/OdbcConnection.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/base/text/HostText.h"
#include "platform/data/AdoDatabase.h"
#include "platform/data/ConnectionString.h"
#include "tests/support/server/DatabaseServer.h"

namespace {

using namespace std::chrono_literals;
using Answer = support::DatabaseServer::Answer;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

constexpr std::u16string_view password = u"p}a;s{s=\"w'ord ü";

class OdbcConnectionTest : public testing::Test {
protected:
    std::u16string access(std::u16string_view given = password) const {
        return data::connectionString({server_.address(), u"Shop; \"1\"", false, u"sa", std::u16string(given)});
    }
    void open() { connection_.open(access(), 10s); }

    support::DatabaseServer server_{u"sa", std::u16string(password)};
    data::OdbcConnection connection_;
};

TEST_F(OdbcConnectionTest, LogsInWithWhatWasGivenAndSendsBatchesAsTheyAre) {
    open();
    // Drivers look for marks of their own in a batch, and must not find any in texts, names and comments.
    const std::u16string batch =
        u"SELECT N'Größe 😀 ''x'' ? {fn NOW()}', [a?{b}]]'], \"c?'\" -- why? it's {x\r\nFROM t /* ? {call p} ' */";
    connection_.execute(batch);
    EXPECT_THAT(server_.batches(), ElementsAre(batch));
    ASSERT_EQ(server_.logins().size(), 1u);
    EXPECT_EQ(server_.logins()[0].database, u"Shop; \"1\"");

    const std::u16string large(3'000'000, u'x');
    connection_.execute(large);
    EXPECT_EQ(server_.batches().back(), large);
}

TEST_F(OdbcConnectionTest, TellsErrorsInTheServersWordsAndNeverThePassword) {
    try {
        connection_.open(access(u"wrong secret"), 10s);
        FAIL() << "a wrong password was taken";
    } catch (const data::DatabaseError& error) {
        EXPECT_THAT(error.what(), HasSubstr("Login failed for user 'sa'."));
        EXPECT_THAT(error.what(), Not(HasSubstr("secret")));
        EXPECT_EQ(error.code(), 18456);
    }
    EXPECT_FALSE(connection_.isOpen());
    EXPECT_THROW(connection_.open(access(u"x};Server=elsewhere"), 10s), data::DatabaseError);
    EXPECT_EQ(server_.logins().size(), 1u);

    open();
    server_.respondWith([](const std::u16string&) { return Answer{Answer::Kind::Refuse, 547, u"Falscher Wert ß."}; });
    try {
        connection_.execute(u"INSERT");
        FAIL() << "an error went unnoticed";
    } catch (const data::DatabaseError& error) {
        EXPECT_STREQ(error.what(), "Falscher Wert ß.");
        EXPECT_EQ(error.code(), 547);
        EXPECT_FALSE(error.isConnectionLost());
    }
    server_.respondWith({});
    connection_.execute(u"SELECT 1");
    EXPECT_EQ(server_.batches().size(), 1u);
}

TEST_F(OdbcConnectionTest, KnowsALostConnection) {
    open();
    server_.respondWith([](const std::u16string&) { return Answer{Answer::Kind::Cut, 0, {}}; });
    try {
        connection_.execute(u"SELECT 1");
        FAIL() << "the cut went unnoticed";
    } catch (const data::DatabaseError& error) {
        EXPECT_TRUE(error.isConnectionLost());
    }
}

TEST_F(OdbcConnectionTest, ServesTheApplicationsClass) {
    CADODatabase database;
    EXPECT_FALSE(database.Open(CString(access(u"wrong"))));
    EXPECT_EQ(ToUtf8(database.GetLastErrorText()), "The server \"" + ToUtf8(CString(server_.address())) +
                                                       "\" refused the connection. Login failed for user 'sa'.");
    EXPECT_FALSE(database.Open(CString(data::connectionString({u"127.0.0.1,1", u"Shop", false, u"sa", u"secret"}))));
    EXPECT_EQ(ToUtf8(database.GetLastErrorText()),
              "The server \"127.0.0.1,1\" could not be reached. The server is unavailable or does not exist.");
    ASSERT_TRUE(database.Open(CString(access())));
    EXPECT_TRUE(database.GetLastErrorText().IsEmpty());
    database.Execute(u"SELECT 1");
    server_.respondWith([](const std::u16string&) { return Answer{Answer::Kind::Refuse, 102, u"Incorrect syntax."}; });
    try {
        database.Execute(u"SELEC 1");
        FAIL() << "an error went unnoticed";
    } catch (const _com_error& error) {
        EXPECT_EQ(error.Description(), CString(u"Incorrect syntax."));
    }
}

/// A server that stops when asked leaves the connection usable; a deaf one is left alone.
TEST_F(OdbcConnectionTest, GivesUpWaitingAtOnce) {
    for (const Answer::Kind kind : {Answer::Kind::Hang, Answer::Kind::Ignore}) {
        open();
        server_.respondWith([&](const std::u16string&) { return Answer{kind, 0, {}}; });
        int asked = 0;
        EXPECT_FALSE(connection_.execute(u"WAITFOR DELAY '01:00'", [&] { return ++asked < 3; }));
        EXPECT_EQ(asked, 3);
        server_.respondWith({});
        if (kind == Answer::Kind::Hang) {
            EXPECT_TRUE(connection_.isOpen());
            EXPECT_TRUE(connection_.execute(u"SELECT 1"));
        } else {
            EXPECT_FALSE(connection_.isOpen());
        }
    }
}

}  // namespace
