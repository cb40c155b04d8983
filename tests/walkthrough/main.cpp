// A database server for programs that are driven from outside: it keeps what it is told, and refuses to make an object
// twice, as the real one does.
//
// Usage: sample_server USER PASSWORD FILE [MILLISECONDS]
// The first line of its output is its address. FILE takes every batch it ran, each ended by a zero byte, in UTF-8. Each
// takes it so many milliseconds.
// A line of input makes it stop answering at batches that begin with that text; an empty line ends that. It says
// "ready" when it knows, and "hangs" when it stops. It runs until its input ends.

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <mutex>
#include <regex>
#include <set>
#include <thread>

#include "engine/values/Unicode.h"
#include "tests/server/DatabaseServer.h"
#include "tools/Usage.h"

namespace {

using Answer = support::DatabaseServer::Answer;

class Catalogue {
public:
    explicit Catalogue(const char* path) : m_file(path, std::ios::binary) {}

    void HangAt(const std::string& start) {
        const std::lock_guard lock(m_mutex);
        m_hangingStart = start;
    }

    Answer Run(const std::u16string& batch) {
        const std::lock_guard lock(m_mutex);
        const std::string text = engine::toUtf8(batch);
        if (!m_hangingStart.empty() && text.starts_with(m_hangingStart)) {
            std::cout << "hangs" << std::endl;
            return {Answer::Kind::Hang, 0, {}};
        }
        // The name, in brackets, quotes or plain, right behind what is made.
        static const std::regex kObject(
            R"(^\s*(?:CREATE\s+(?:TABLE|TYPE|VIEW|PROC(?:EDURE)?|TRIGGER|FUNCTION|DEFAULT|RULE))"
            R"(|ALTER TABLE .* ADD CONSTRAINT)\s+((?:(?:\[(?:[^\]]|\]\])*\]|"(?:[^"]|"")*")\.?)+|[^\s(]+))",
            std::regex::icase);
        constexpr std::size_t kLongestStart = 500;
        const std::string start = text.substr(0, kLongestStart);
        std::smatch match;
        if (std::regex_search(start, match, kObject) && !m_names.insert(match[1]).second) {
            constexpr int kNameIsTaken = 2714;
            return {Answer::Kind::Refuse, kNameIsTaken,
                    engine::toUtf16("There is already an object named '" + match[1].str() + "' in the database.")};
        }
        m_file << text << '\0' << std::flush;
        return {};
    }

private:
    std::mutex m_mutex;
    std::ofstream m_file;
    std::set<std::string> m_names;
    std::string m_hangingStart;
};

}  // namespace

int main(int argc, char** argv) {
    if (argc != 4 && argc != 5) {
        return TellUsage(argc, argv, "usage: sample_server USER PASSWORD FILE [MILLISECONDS]\n");
    }
    const std::chrono::milliseconds pause(argc == 5 ? std::atoi(argv[4]) : 0);
    Catalogue catalogue(argv[3]);
    support::DatabaseServer server(engine::toUtf16(argv[1]), engine::toUtf16(argv[2]));
    server.respondWith([&](const std::u16string& batch) {
        std::this_thread::sleep_for(pause);
        return catalogue.Run(batch);
    });
    std::cout << engine::toUtf8(server.address()) << std::endl;
    for (std::string line; std::getline(std::cin, line);) {
        catalogue.HangAt(line);
        std::cout << "ready" << std::endl;
    }
    return 0;
}
