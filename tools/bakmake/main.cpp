// Writes sample backups for tests, benchmarks and trying things out.

#include <charconv>
#include <cstring>
#include <iostream>
#include <stdexcept>
#include <string>
#include <vector>

#include "tests/support/BackupWriter.h"
#include "tests/support/Samples.h"
#include "tools/Usage.h"

namespace {

constexpr const char* usage =
    "usage:\n"
    "  bakmake walkthrough FOLDER               A.bak to D.bak\n"
    "  bakmake shop FILE [--version N]          a small database with every kind of object\n"
    "  bakmake orders FILE --rows N [--version N]\n"
    "  bakmake sized FILE --size N[K|M|G] [--version N]\n"
    "N behind --version is the number that a server gives its databases: 539 (2000), 611 (2005), 655 (2008),\n"
    "661 (2008 R2), 706 (2012), 782 (2014), 852 (2016), 869 (2017), 904 (2019), 957 (2022).\n";

/// Called in a way that makes no sense.
class Misused : public std::exception {};

std::uint64_t number(const std::string& text) {
    std::uint64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    const std::string unit(end, text.data() + text.size());
    const std::size_t shift = unit.empty() ? 0 : unit == "K" ? 10 : unit == "M" ? 20 : unit == "G" ? 30 : 64;
    if (error != std::errc() || shift == 64) {
        throw std::invalid_argument("not a number: " + text);
    }
    return value << shift;
}

/// The year of a server is no version, nor is its own number: what was made would be a backup of no server at all.
std::uint16_t databaseVersion(std::uint64_t value) {
    constexpr std::uint64_t oldest = 515;
    constexpr std::uint64_t newest = 999;
    if (value < oldest || value > newest) {
        throw std::invalid_argument("no version of a database: " + std::to_string(value) + "; see bakmake --help");
    }
    return static_cast<std::uint16_t>(value);
}

void run(const std::vector<std::string>& arguments) {
    std::uint64_t rows = 1'000'000;
    std::uint64_t size = 64 << 20;
    std::uint16_t version = 904;
    for (std::size_t i = 2; i + 1 < arguments.size(); i += 2) {
        const std::uint64_t value = number(arguments[i + 1]);
        if (arguments[i] == "--rows") {
            rows = value;
        } else if (arguments[i] == "--size") {
            size = value;
        } else if (arguments[i] == "--version") {
            version = databaseVersion(value);
        } else {
            throw Misused();
        }
    }
    if (arguments.size() < 2 || arguments.size() % 2) {
        throw Misused();
    }
    const std::string& kind = arguments[0];
    const std::string& path = arguments[1];
    if (kind == "walkthrough") {
        support::writeWalkthrough(path);
    } else if (kind == "shop") {
        support::BackupWriter(path).addFull(support::shopDatabase(version), {.name = "Shop-Full"});
    } else if (kind == "orders") {
        support::BackupWriter(path).addFull(support::ordersDatabase(version, rows), {.name = "Orders"});
    } else if (kind == "sized") {
        support::BackupWriter(path).addFull(support::sizedDatabase(version, size), {.name = "Sized"});
    } else {
        throw Misused();
    }
}

}  // namespace

int main(int argc, char** argv) {
    try {
        run({argv + 1, argv + argc});
        return 0;
    } catch (const Misused&) {
        return TellUsage(argc, argv, usage);
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
