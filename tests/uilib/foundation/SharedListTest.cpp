#include "uilib/foundation/settings/SharedList.h"

#include <sys/wait.h>
#include <unistd.h>

#include "platform/app/core/WinApp.h"
#include "uilib/foundation/Registry.h"
#include "uilib/foundation/RegistryPath.h"

#include <gtest/gtest.h>

namespace {

TEST(SharedList, ChangesAreAddedToWhatIsThere) {
    using Names = std::vector<std::pair<int, std::string>>;
    const Names base{{1, "one"}, {2, "two"}, {3, "three"}};
    const struct {
        const char* change;
        Names mine, theirs, merged;
    } cases[] = {
        {"none here", base, {{3, "three"}, {4, "four"}}, {{3, "three"}, {4, "four"}}},
        {"none there", {{3, "three"}, {2, "II"}, {2, "again"}}, base, {{3, "three"}, {2, "II"}, {2, "again"}}},
        {"removed here, added there",
         {{1, "one"}, {3, "three"}},
         {{1, "one"}, {2, "two"}, {3, "three"}, {4, "four"}},
         {{1, "one"}, {3, "three"}, {4, "four"}}},
        {"renamed here, removed there",
         {{1, "one"}, {2, "II"}, {3, "three"}},
         {{1, "one"}, {3, "three"}},
         {{1, "one"}, {2, "II"}, {3, "three"}}},
        {"renamed and added in both",
         {{1, "I"}, {2, "two"}, {3, "three"}, {4, "mine"}},
         {{1, "eins"}, {2, "two"}, {3, "three"}, {4, "theirs"}},
         {{1, "I"}, {2, "two"}, {3, "three"}, {4, "mine"}}},
        {"moved here, removed there",
         {{3, "three"}, {1, "one"}, {2, "two"}},
         {{1, "one"}, {2, "two"}},
         {{1, "one"}, {2, "two"}}},
        {"removed here, moved there",
         {{1, "one"}, {2, "two"}},
         {{3, "three"}, {1, "one"}, {2, "two"}},
         {{1, "one"}, {2, "two"}}},
        {"moved here, moved there",
         {{3, "three"}, {1, "one"}, {2, "two"}},
         {{2, "two"}, {1, "one"}, {3, "three"}},
         {{3, "three"}, {2, "two"}, {1, "one"}}},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(MergeLists(base, each.mine, each.theirs), each.merged) << each.change;
    }
}

TEST(SharedList, ProgramsThatSaveAtOnceLoseNothing) {
    constexpr int kPrograms = 4;
    constexpr int kSaves = 40;
    const CString section(u"Software\\Shared list tests");
    CZavuRegistry().DeleteKey(section);
    pid_t programs[kPrograms];
    for (int program = 0; program < kPrograms; ++program) {
        programs[program] = fork();
        if (programs[program] != 0) {
            continue;
        }
        CZavuRegistry registry;
        registry.CreateKey(section);
        CZavuSharedList<int> shared;
        shared.Note(section, {});
        std::vector<int> own;
        for (int save = 0; save < kSaves; ++save) {
            own.push_back(program * kSaves + save);
            const auto read = [&]() -> std::optional<std::vector<int>> {
                std::vector<BYTE> data;
                if (!registry.ReadBinary(u"Numbers", data)) {
                    return {};
                }
                const auto* const first = reinterpret_cast<const int*>(data.data());
                return std::vector(first, first + data.size() / sizeof(int));
            };
            shared.Save(section, own, read, [&](const std::vector<int>& numbers) {
                return registry.WriteBinary(u"Numbers", numbers.data(), numbers.size() * sizeof(int)) != FALSE;
            });
        }
        _exit(0);
    }
    for (const pid_t program : programs) {
        waitpid(program, nullptr, 0);
    }
    CZavuRegistry registry;
    std::vector<BYTE> data;
    ASSERT_TRUE(registry.Open(section) && registry.ReadBinary(u"Numbers", data));
    EXPECT_EQ(data.size(), kPrograms * kSaves * sizeof(int));
}

}  // namespace
