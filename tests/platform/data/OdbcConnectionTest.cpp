/*
 * Runs OdbcConnection, and CADODatabase as the application uses it, against a DatabaseServer
 * within the test, which records logins and batches and can be told to refuse, cut or hang. A test
 * opens the connection with a string from access(), sets an answer with respondWith, executes a
 * batch and compares the result with what the server saw. OdbcConnection throws DatabaseError for
 * failures and returns false when the caller's callback ends the wait. CADODatabase returns false
 * from Open and keeps the text of the error, but throws from Execute.
 */
#include "platform/data/OdbcConnection.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>
#include <thread>

#include "platform/base/text/HostText.h"
#include "platform/data/AdoDatabase.h"
#include "platform/data/ConnectionString.h"
#include "platform/data/ServerAddress.h"
#include "tests/server/DatabaseServer.h"

namespace {

using namespace std::chrono_literals;
using Answer = support::DatabaseServer::Answer;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// Holds signs that end or quote a value in connection strings, braces among them, as well as a
// blank and a letter outside ASCII. Each login with it therefore tests the quoting too.
constexpr std::u16string_view password = u"p}a;s{s=\"w'ord ü";

class OdbcConnectionTest : public testing::Test {
protected:
    std::u16string access(std::u16string_view given = password) const {
        return data::connectionString({server_.address(), u"Shop; \"1\"", false, u"sa", std::u16string(given)});
    }
    // The server offers encryption but can't prove who it is, so Encrypted is asked for here and
    // not Certified.
    void open() { connection_.open(access(), data::Protection::Encrypted, 10s); }

    // Declared before the connection, so that it is there first and goes last: members are
    // destroyed in reverse order.
    support::DatabaseServer server_{u"sa", std::u16string(password)};
    data::OdbcConnection connection_;
};

TEST_F(OdbcConnectionTest, LogsInWithWhatWasGivenAndSendsBatchesAsTheyAre) {
    open();
    // Drivers look for marks of their own in a batch, and must not find any in texts, names and comments.
    const std::u16string batch =
        u"SELECT N'Größe 😀 ''x'' ? {fn NOW()}', [a?{b}]]'], \"c?'\" -- why? it's {x\r\nFROM t /* ? {call p} ' */";
    connection_.execute(batch);
    // The comparison is exact, so an escape that was expanded, a doubled brace or a changed line
    // end would show.
    EXPECT_THAT(server_.batches(), ElementsAre(batch));
    ASSERT_EQ(server_.logins().size(), 1u);
    EXPECT_EQ(server_.logins()[0].database, u"Shop; \"1\"");

    // Three million UTF-16 units are 6 MB, far more than a single packet carries, so the batch
    // travels in pieces.
    const std::u16string large(3'000'000, u'x');
    connection_.execute(large);
    EXPECT_EQ(server_.batches().back(), large);
}

TEST_F(OdbcConnectionTest, TellsErrorsInTheServersWordsAndNeverThePassword) {
    try {
        connection_.open(access(u"wrong secret"), data::Protection::Encrypted, 10s);
        // FAIL returns from the test and throws nothing, so the handler below can't mistake it for
        // the expected error.
        FAIL() << "a wrong password was taken";
    } catch (const data::DatabaseError& error) {
        EXPECT_THAT(error.what(), HasSubstr("Login failed for user 'sa'."));
        EXPECT_THAT(error.what(), Not(HasSubstr("secret")));
        EXPECT_EQ(error.code(), 18456);
    }
    EXPECT_FALSE(connection_.isOpen());
    // The server counts refused logins too; a second one would mean that the wrong password was
    // tried again.
    EXPECT_EQ(server_.logins().size(), 1u);
    try {
        // If the brace in this password ended the value, the rest would name another server.
        // Either the driver's limits are reported, or this very server refuses the login.
        connection_.open(access(u"x};Server=elsewhere"), data::Protection::Encrypted, 10s);
        FAIL() << "a wrong password was taken";
    } catch (const data::DatabaseError& error) {
        // Older drivers can't be told of it.
        EXPECT_THAT(error.what(),
                    AnyOf(StartsWith("Names and passwords with"), HasSubstr("Login failed for user 'sa'.")));
    }

    open();
    server_.respondWith([](const std::u16string&) { return Answer{Answer::Kind::Refuse, 547, u"Falscher Wert ß."}; });
    try {
        connection_.execute(u"INSERT");
        FAIL() << "an error went unnoticed";
    } catch (const data::DatabaseError& error) {
        // The server's text comes alone, without the driver's usual prefixes, and keeps its
        // letters outside ASCII.
        EXPECT_STREQ(error.what(), "Falscher Wert ß.");
        EXPECT_EQ(error.code(), 547);
        EXPECT_FALSE(error.isConnectionLost());
    }
    // An empty function brings back the server's normal answers. The refused batch must have left
    // the connection usable.
    server_.respondWith({});
    connection_.execute(u"SELECT 1");
    // This one is the SELECT: the refused INSERT isn't in the list, nor did opening add a batch of
    // its own.
    EXPECT_EQ(server_.batches().size(), 1u);
}

TEST_F(OdbcConnectionTest, KnowsALostConnection) {
    open();
    server_.respondWith([](const std::u16string&) { return Answer{Answer::Kind::Cut, 0, {}}; });
    try {
        connection_.execute(u"SELECT 1");
        FAIL() << "the cut went unnoticed";
    } catch (const data::DatabaseError& error) {
        // Tells a cut from an error that the server reports, such as 547 above, after which the
        // connection goes on.
        EXPECT_TRUE(error.isConnectionLost());
    }
}

/// What a server says to anybody must not cross the network in plain, and nor must anything before the user agrees.
TEST_F(OdbcConnectionTest, SendsNothingUnprotectedUnasked) {
    support::DatabaseServer plain(u"sa", std::u16string(password), support::DatabaseServer::Encryption::None);
    const auto accessTo = [](const support::DatabaseServer& server) {
        return CString(data::connectionString({server.address(), u"Shop", false, u"sa", std::u16string(password)}));
    };
    struct {
        // A reference, so that both cases look at the running servers and what they recorded.
        support::DatabaseServer& server;
        std::string question;
        bool isEncrypted;
    } const cases[] = {{server_, "can't prove who it is", true}, {plain, "offers no encryption", false}};
    for (const auto& [server, question, isEncrypted] : cases) {
        CADODatabase database;
        // With nobody to ask, Open fails and gives the question as its error.
        EXPECT_FALSE(database.Open(accessTo(server)));
        EXPECT_THAT(ToUtf8(database.GetLastErrorText()), HasSubstr(question));

        std::vector<std::string> questions;
        bool answer = false;
        database.SetConfirm([&](const CString& text) {
            // Takes questions and answer by reference: the same callback says no at first and yes
            // once answer is changed below.
            questions.push_back(ToUtf8(text));
            // The question must come before the login, or the password would be on its way before
            // the user agreed.
            EXPECT_TRUE(server.logins().empty());
            return answer;
        });
        EXPECT_FALSE(database.Open(accessTo(server)));
        // A user who declines knows why, so there is no error to show.
        EXPECT_TRUE(database.GetLastErrorText().IsEmpty());
        answer = true;
        ASSERT_TRUE(database.Open(accessTo(server))) << ToUtf8(database.GetLastErrorText());
        database.Execute(u"SELECT 1");
        EXPECT_THAT(questions, testing::Each(AllOf(HasSubstr(question), HasSubstr(ToUtf8(CString(server.address()))))));
        // One for each Open after SetConfirm; a yes isn't followed by a second question.
        EXPECT_EQ(questions.size(), 2u);
        ASSERT_EQ(server.logins().size(), 1u);
        EXPECT_EQ(server.logins()[0].isEncrypted, isEncrypted);
        // Counts batches that came unencrypted: the SELECT is one only on the server without
        // encryption.
        EXPECT_EQ(server.plainBatches(), isEncrypted ? 0u : 1u);
    }
}

/// However long its words are, and however silent it is.
TEST_F(OdbcConnectionTest, NoAnswerToALoginHoldsTheProgram) {
    std::u16string reason;
    for (char16_t message = 0; message < 1000; ++message) {
        // Each message has 2002 units, about two million in all, and a letter of its own, so that
        // leaving out repeated messages would not make the text short.
        reason += std::u16string(2000, u'x') + static_cast<char16_t>(u'一' + message) + u'\n';
    }
    server_.refuseLogins(reason);
    try {
        open();
        FAIL() << "the refusal went unnoticed";
    } catch (const data::DatabaseError& error) {
        EXPECT_THAT(error.what(), HasSubstr("refused the connection. xxx"));
        // The beginning is kept and the rest cut, so that the error can still be shown.
        EXPECT_LT(std::string_view(error.what()).size(), 10'000u);
    }

    // Listens but never accepts. The system completes the connection by itself, so the client gets
    // through and then waits for an answer that doesn't come.
    const int silent = ::socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    ASSERT_EQ(::bind(silent, reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(::listen(silent, 1), 0);
    // The port was left at zero, so the system chose one at bind, and it has to be asked for.
    ASSERT_EQ(::getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size), 0);
    const std::string port = std::to_string(ntohs(address.sin_port));
    const std::u16string server = u"127.0.0.1:" + std::u16string(port.begin(), port.end());
    int asked = 0;
    const auto start = std::chrono::steady_clock::now();
    // The callback says yes twice and no the third time. That ends the wait without an exception,
    // since giving up is no error.
    EXPECT_FALSE(connection_.open(data::connectionString({server, u"Shop", false, u"sa", u"secret"}),
                                  data::Protection::Certified, 10s, [&] { return ++asked < 3; }));
    EXPECT_EQ(asked, 3);
    // Well below the limit of 10 s, so it was the callback that ended the wait and not the
    // timeout.
    EXPECT_LT(std::chrono::steady_clock::now() - start, 5s);
    EXPECT_FALSE(connection_.isOpen());
    ::close(silent);
}

TEST_F(OdbcConnectionTest, SaysWhenAnAccountHasNoTicket) {
    ::setenv("KRB5CCNAME", "FILE:/nowhere/ticket", 1);
    // The variable names a ticket file that doesn't exist, so Kerberos finds none, whatever the
    // user of this machine has.
    try {
        connection_.open(data::connectionString({server_.address(), u"Shop", true, u"", u""}),
                         data::Protection::Certified, 10s);
        FAIL() << "logged in without a ticket";
    } catch (const data::DatabaseError& error) {
        // The message has to tell a missing ticket from a server that is out of reach, and name
        // the command that gets one.
        EXPECT_THAT(error.what(), AllOf(HasSubstr("was reached"), HasSubstr("kinit")));
    }
    ::unsetenv("KRB5CCNAME");
}

TEST(ServerAddress, TakesWhatPeopleWrite) {
    // Without a port it is 1433, the usual one of SQL Server. A port that is given outweighs the
    // instance, which then stays empty, and several colons make an IPv6 address and not a port.
    const struct {
        std::string_view text, host, instance;
        int port;
    } cases[] = {{"(local)", "localhost", "", 1433},
                 {".\\SHOP", "localhost", "SHOP", 1433},
                 {"db.example", "db.example", "", 1433},
                 {"db.example,1500", "db.example", "", 1500},
                 {"db.example:1500", "db.example", "", 1500},
                 {"tcp:db\\SHOP,1500", "db", "", 1500},
                 {"fe80::1", "fe80::1", "", 1433}};
    for (const auto& [text, host, instance, port] : cases) {
        const data::ServerAddress address = data::ServerAddress::parse(text);
        EXPECT_EQ(address.host, host) << text;
        EXPECT_EQ(address.instance, instance) << text;
        EXPECT_EQ(address.port, port) << text;
    }
    // None may become a setting of its own.
    for (const std::string_view text : {"db\nencryption = off", "db#x", "db;x", "db,", "db:http", "db,70000", "a b"}) {
        // Line ends, semicolons and number signs could begin a setting or comment elsewhere. The
        // others have no usable port, such as 70000, which is above 65535, or a blank in the name.
        EXPECT_THROW(data::ServerAddress::parse(text), data::DatabaseError) << text;
    }
}

TEST_F(OdbcConnectionTest, ServesTheApplicationsClass) {
    CADODatabase database;
    // Without this yes, each Open would end at the question about the server's proof and never
    // reach the login.
    database.SetConfirm([](const CString&) { return true; });
    EXPECT_FALSE(database.Open(CString(access(u"wrong"))));
    EXPECT_EQ(ToUtf8(database.GetLastErrorText()), "The server \"" + ToUtf8(CString(server_.address())) +
                                                       "\" refused the connection. Login failed for user 'sa'.");
    // Nothing is expected to listen at port 1, so the connection is refused at once.
    EXPECT_FALSE(database.Open(CString(data::connectionString({u"127.0.0.1,1", u"Shop", false, u"sa", u"secret"}))));
    EXPECT_EQ(ToUtf8(database.GetLastErrorText()),
              "The server \"127.0.0.1,1\" could not be reached. The server is unavailable or does not exist.");
    ASSERT_TRUE(database.Open(CString(access())));
    // A success clears the text that the failed attempts left.
    EXPECT_TRUE(database.GetLastErrorText().IsEmpty());
    database.Execute(u"SELECT 1");
    server_.respondWith([](const std::u16string&) { return Answer{Answer::Kind::Refuse, 102, u"Incorrect syntax."}; });
    try {
        database.Execute(u"SELEC 1");
        FAIL() << "an error went unnoticed";
    } catch (const _com_error& error) {
        // The application catches _com_error, so the server's words must come in its description.
        EXPECT_EQ(error.Description(), CString(u"Incorrect syntax."));
    }
}

/// A server that stops when asked leaves the connection usable; a deaf one is left alone.
TEST_F(OdbcConnectionTest, GivesUpWaitingAtOnce) {
    // Hang stops when the client cancels, Ignore doesn't react to it. The second round opens a
    // connection that is still open from the first.
    for (const Answer::Kind kind : {Answer::Kind::Hang, Answer::Kind::Ignore}) {
        open();
        server_.respondWith([&](const std::u16string&) { return Answer{kind, 0, {}}; });
        int asked = 0;
        EXPECT_FALSE(connection_.execute(u"WAITFOR DELAY '01:00'", [&] { return ++asked < 3; }));
        EXPECT_EQ(asked, 3);
        // Taken back before the round ends, since the answer refers to kind, and so that the
        // SELECT below gets a normal reply.
        server_.respondWith({});
        if (kind == Answer::Kind::Hang) {
            EXPECT_TRUE(connection_.isOpen());
            EXPECT_TRUE(connection_.execute(u"SELECT 1"));
        } else {
            // The batch may still be running there, so the connection can't take another one and
            // is given up.
            EXPECT_FALSE(connection_.isOpen());
        }
    }
    // Whatever a deaf server still has to say, nobody listens any more.
    const auto start = std::chrono::steady_clock::now();
    // The deaf connection is closed without the caller waiting for it, so its end may come a
    // little later. The limit turns a connection that stays into a failure and not an endless
    // loop.
    while (server_.clients() != 0 && std::chrono::steady_clock::now() - start < 10s) {
        std::this_thread::sleep_for(10ms);
    }
    EXPECT_EQ(server_.clients(), 0u);
}

}  // namespace
