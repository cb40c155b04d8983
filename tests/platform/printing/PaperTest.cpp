/*
 * Prints through a printer device context into a PDF file, then reads the file back as text or as
 * a picture to compare words, colours and line breaks. A test changes the settings first, because
 * Open makes a new context from them; Print then runs a callback for the pages between StartDoc
 * and EndDoc. Some failures are provoked on purpose, to see that an older file survives them. The
 * last test starts its own cupsd and prints to it from a child process.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <clocale>
#include <csignal>
#include <fstream>

#include "platform/app/drawing/Dc.h"
#include "platform/base/files/Path.h"
#include "platform/base/text/HostText.h"
#include "platform/base/time/Clock.h"
#include "platform/graphics/printing/Printing.h"
#include "tests/platform/printing/Pdf.h"
#include "tests/support/Command.h"
#include "tests/support/TemporaryFolder.h"

namespace {

namespace fs = std::filesystem;
using support::OutputOf;
using testing::HasSubstr;

constexpr LPCTSTR kParagraph =
    u"The quick brown fox jumps over the lazy dog, and then it goes on until the line is full and has to be broken, "
    u"not once but several times, so that there is something to compare.";

class Paper : public testing::Test {
protected:
    Paper() {
        settings.file = FromHostPath(file.string());
        // A negative height leaves out the internal leading: 100 dots at 600 to the inch are 12
        // points.
        font.CreateFont(-100, 0, 0, 0, FW_NORMAL, 0, 0, 0, 0, 0, 0, 0, 0, u"Arial");
    }
    // Makes a new context from the present settings, so a change to them counts from the next
    // call. The old context goes first because Attach needs an empty CDC, and the font is selected
    // again because a new context starts with stock objects.
    void Open() {
        dc.DeleteDC();
        ASSERT_TRUE(dc.Attach(::CreatePrinterDC(settings)));
        dc.SelectObject(&font);
    }
    /// Whether the document came out.
    bool Print(const std::function<void()>& page, int pages = 1) {
        Open();
        // The first failure ends the loop and skips EndDoc. With pages at 0 no page is started,
        // and EndDoc has to judge an empty document.
        bool works = dc.StartDoc(u"Trial") > 0;
        while (works && pages-- > 0) {
            dc.StartPage();
            page();
            works = dc.EndPage() > 0;
        }
        return works && dc.EndDoc() > 0;
    }
    /// One dot of the picture is ten of the page.
    desktop::Picture Rendered() const { return PictureOfPdf(file, 496, 702); }
    // Takes dots of the printable area. The margin is added to count from the paper's edge, then
    // ten dots become one pixel: (100, 200) is column 336 / 10 = 33 and row 436 / 10 = 43, so the
    // index is 43 * 496 + 33 = 21361.
    static COLORREF ColorAt(const desktop::Picture& picture, int x, int y) {
        constexpr int kMargin = 236;
        const DWORD pixel =
            picture.pixels.at(static_cast<std::size_t>((y + kMargin) / 10 * picture.width + (x + kMargin) / 10));
        // The picture keeps red in bits 16 to 23, a COLORREF in the lowest byte.
        return RGB(pixel >> 16 & 0xFF, pixel >> 8 & 0xFF, pixel & 0xFF);
    }
    auto FileCount() const { return std::distance(fs::directory_iterator(folder.path()), {}); }

    // The order of these members matters: file is built from folder, and destruction runs
    // backwards, so dc goes before the font selected into it and before the folder it prints to.
    support::TemporaryFolder folder;
    fs::path file = folder.path() / "out.pdf";
    PrinterSettings settings;
    CFont font;
    CDC dc;
};

TEST_F(Paper, TwelvePointsAreASixthOfAnInch) {
    Open();
    CFont letters;
    letters.CreatePointFont(120, u"Arial", &dc);
    LOGFONT described{};
    letters.GetLogFont(&described);
    EXPECT_EQ(described.lfHeight * -6, dc.GetDeviceCaps(LOGPIXELSY));
}

TEST_F(Paper, TextsCanBeReadBackExactly) {
    const CString lines[] = {u"Office waffles (50 %) for Zo\u00EB & J\u00FCrgen",
                             u"\u039A\u03B1\u03BB\u03B7\u03BC\u03AD\u03C1\u03B1 \u03BA\u03CC\u03C3\u03BC\u03B5",
                             u"\u0417\u0434\u0440\u0430\u0432\u0441\u0442\u0432\u0443\u0439, \u043C\u0438\u0440"};
    std::string expected;
    ASSERT_TRUE(Print(
        [&] {
            // The callback runs once per page, so two pages put the lines into expected twice.
            for (int index = 0; index < 3; ++index) {
                dc.TextOut(100, 200 * index, lines[index]);
                expected += ToUtf8(lines[index]) + '\n';
            }
            expected += '\f';
        },
        2));
    EXPECT_EQ(TextOfPdf(file), expected);
    EXPECT_THAT(OutputOf({"qpdf", "--check", file}), testing::Not(HasSubstr("[failed]")));
    EXPECT_THAT(OutputOf({"pdfinfo", file}), HasSubstr("(A4)"));
    EXPECT_EQ(FileCount(), 1);
}

TEST_F(Paper, TheContextHasThePagesMeasures) {
    settings.isLandscape = true;
    settings.margins = {2540, 0, 0, 0};
    settings.paper.unreachable = {254, 0, 0, 0};
    Open();
    EXPECT_EQ(dc.GetDeviceCaps(LOGPIXELSX), 600);
    // A4 on its side is 7016 by 4961 dots. The margin of 2540 is an inch, or 600 dots. The
    // unreachable strip of 254, or 60 dots, lies at the paper's left edge, which runs along the
    // width once the sheet is turned, so it shortens the height.
    EXPECT_EQ(dc.GetDeviceCaps(HORZRES), 7016 - 600);
    EXPECT_EQ(dc.GetDeviceCaps(VERTRES), 4961 - 2 * 60);
    dc.SetMapMode(MM_LOENGLISH);
    CPoint inch(100, 0);
    dc.LPtoDP(&inch);
    EXPECT_EQ(inch.x, 600);
    // 300 mm are more than the 297 mm of the long side, so no printable area is left.
    settings.margins.right = 30000;
    EXPECT_EQ(::CreatePrinterDC(settings), nullptr);
}

TEST_F(Paper, EveryKindOfDrawingArrives) {
    constexpr COLORREF kRed = RGB(255, 0, 0), kBlue = RGB(0, 0, 255), kGreen = RGB(0, 255, 0),
                       kWhite = RGB(255, 255, 255);
    ASSERT_TRUE(Print([&] {
        CBitmap bitmap;
        // One red and one white pixel. Stretched to 800 dots each covers 400, so probes lie 100
        // and 700 dots into a picture.
        bitmap.CreateBitmap(2, 1, 1, 32, std::array<DWORD, 2>{0xFFFF0000, 0xFFFFFFFF}.data());
        CDC memory;
        memory.CreateCompatibleDC(&dc);
        memory.SelectObject(&bitmap);
        // The ground has to come first: white under SRCAND leaves it as it is, and the key colour
        // lets it show through.
        dc.FillSolidRect(0, 0, 4000, 400, kGreen);
        dc.StretchBlt(0, 0, 800, 400, &memory, 0, 0, 2, 1, SRCCOPY);
        dc.StretchBlt(1000, 0, 800, 400, &memory, 0, 0, 2, 1, SRCAND);
        dc.TransparentBlt(2000, 0, 800, 400, &memory, 0, 0, 2, 1, kRed);
        dc.InvertRect(CRect(3000, 0, 4000, 400));

        // Channels have 16 bits here, so 0xFF00 is full strength: the first corner is red, the
        // other two are blue. The band uses the first two corners.
        TRIVERTEX corners[] = {{0, 500, 0xFF00, 0, 0, 0}, {2000, 900, 0, 0, 0xFF00, 0}, {0, 1400, 0, 0, 0xFF00, 0}};
        GRADIENT_RECT band{0, 1};
        dc.GradientFill(corners, 3, &band, 1, GRADIENT_FILL_RECT_H);
        GRADIENT_TRIANGLE triangle{0, 1, 2};
        dc.SetViewportOrg(2200, 0);
        dc.GradientFill(corners, 3, &triangle, 1, GRADIENT_FILL_TRIANGLE);
        dc.SetViewportOrg(0, 0);

        // A circle around (500, 2000) with a radius of 500. The probe at (50, 1550) is 450 off
        // both ways, about 636 from the centre, and must stay white.
        CRgn round;
        round.CreateEllipticRgn(0, 1500, 1000, 2500);
        dc.SelectClipRgn(&round);
        dc.FillSolidRect(0, 1500, 1000, 1000, kBlue);
        dc.SelectClipRgn(nullptr);
        // The pattern mixes the text colour with the background colour, which FillSolidRect has
        // left blue. Half blue and half black average to about 128 in the smaller picture.
        dc.FillRect(CRect(1200, 1500, 2000, 2500), CDC::GetHalftoneBrush());
        dc.MoveTo(2200, 1500);
        dc.LineTo(3200, 2500);
        dc.DrawState(CPoint(0, 2600), CSize(900, 200), u"Disabled", DSS_DISABLED);
        EXPECT_EQ(dc.GetPixel(10, 10), CLR_INVALID);
        EXPECT_FALSE(dc.ExtFloodFill(10, 10, 0, FLOODFILLBORDER));
    }));
    const desktop::Picture page = Rendered();
    const std::tuple<const char*, int, int, COLORREF> probes[] = {{"copy", 100, 200, kRed},
                                                                  {"copy of white", 700, 200, kWhite},
                                                                  {"and", 1100, 200, kRed},
                                                                  {"and with white", 1700, 200, kGreen},
                                                                  {"key colour", 2100, 200, kGreen},
                                                                  {"beside the key", 2700, 200, kWhite},
                                                                  {"inverting", 3500, 200, kGreen},
                                                                  {"inside the clip", 500, 2000, kBlue},
                                                                  {"outside the clip", 50, 1550, kWhite},
                                                                  {"outside the triangle", 4000, 1300, kWhite}};
    for (const auto& [name, x, y, color] : probes) {
        EXPECT_EQ(ColorAt(page, x, y), color) << name;
    }
    // A quarter of the way along the band's 2000 dots: 255 * 3 / 4 = 191.
    EXPECT_NEAR(GetRValue(ColorAt(page, 500, 700)), 191, 6) << "gradient";
    // Without the shift of 2200 this is (50, 600), where the red corner weighs 0.875: 255 * 0.875
    // is about 223.
    EXPECT_GT(GetRValue(ColorAt(page, 2250, 600)), 200) << "triangle";
    EXPECT_LT(GetGValue(ColorAt(page, 2250, 600)), 20) << "triangle";
    EXPECT_NEAR(GetGValue(ColorAt(page, 1600, 2000)), 0, 2) << "pattern of black and the last ground, blue";
    EXPECT_NEAR(GetBValue(ColorAt(page, 1600, 2000)), 128, 3) << "pattern";
    EXPECT_NE(ColorAt(page, 2700, 2000), kWhite) << "slanted line";
    EXPECT_LT(fs::file_size(file), 150'000u) << "pictures keep their own size";
}

TEST_F(Paper, ThePreviewBreaksAndPlacesLinesAsTheFileDoes) {
    const auto page = [&] {
        dc.DrawText(kParagraph, CRect(300, 300, 2500, 3000), DT_WORDBREAK);
        dc.DrawText(kParagraph, CRect(2000, 1500, 4400, 1700), DT_SINGLELINE | DT_END_ELLIPSIS);
        dc.MoveTo(100, 2000);
        dc.LineTo(4000, 2000);
    };
    ASSERT_TRUE(Print(page));
    // A4 at 600 dots to the inch, 4961 by 7016, divided by five.
    constexpr CSize kSize(992, 1403);
    const desktop::Picture printed = PictureOfPdf(file, kSize.cx, kSize.cy);
    CBitmap shown;
    shown.CreateBitmap(kSize.cx, kSize.cy, 1, 32, nullptr);
    ASSERT_GT(::StartPreviewPage(dc, shown, CRect(CPoint(), kSize)), 0);
    page();
    dc.EndPage();
    std::vector<DWORD> previewed(printed.pixels.size());
    ::GetBitmapBits(shown, static_cast<LONG>(previewed.size() * sizeof(DWORD)), previewed.data());

    // The box around each band of rows with ink.
    const auto linesIn = [&](const std::vector<DWORD>& pixels) {
        std::vector<CRect> lines;
        for (int y = 0; y < kSize.cy; ++y) {
            for (int x = 0; x < kSize.cx; ++x) {
                if ((pixels[static_cast<std::size_t>(y * kSize.cx + x)] & 0xFF) > 215) {
                    continue;
                }
                const CRect dot(x, y, x + 1, y + 1);
                // A box's bottom is one past its last row with ink: after ink in row 10 it is 11,
                // so row 11 still joins the box and row 12 opens a new one.
                if (lines.empty() || lines.back().bottom < y) {
                    lines.push_back(dot);
                }
                lines.back() |= dot;
            }
        }
        return lines;
    };
    const std::vector<CRect> expected = linesIn(printed.pixels);
    const std::vector<CRect> found = linesIn(previewed);
    // Four lines of the broken paragraph, the one with the ellipsis, and the drawn rule.
    ASSERT_EQ(expected.size(), 6u);
    ASSERT_EQ(found.size(), expected.size());
    for (std::size_t line = 0; line < found.size(); ++line) {
        for (const auto side : {&RECT::left, &RECT::top, &RECT::right, &RECT::bottom}) {
            EXPECT_NEAR(found[line].*side, expected[line].*side, 2) << "line " << line;
        }
    }
}

TEST_F(Paper, WhatFailsLeavesTheOldFileAndSaysWhy) {
    std::ofstream(file) << "old";
    const auto page = [&] { dc.TextOut(0, 0, kParagraph); };

    // Files may not grow beyond this, as on a full disk.
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    // The hard limit stays, because a process without privileges could not raise it again.
    const rlimit tight{2000, usual.rlim_max};
    // By default this signal ends the process; ignored, it lets the write fail with an error that
    // can be reported.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &tight);
    const bool worked = Print(page, 3);
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, handler);
    EXPECT_FALSE(worked);
    EXPECT_THAT(ToUtf8(::GetLastPrintError()), HasSubstr("not enough room"));

    EXPECT_FALSE(Print(page, 0));
    EXPECT_EQ(::GetLastPrintError(), u"There is nothing to print.");
    // Goes on with the context the last Print left behind and drops it in the middle of a page.
    // The old text must have survived this and both failures before it.
    dc.StartDoc(u"Left half way");
    dc.StartPage();
    dc.DeleteDC();
    EXPECT_EQ(BytesOf(file), "old");
    EXPECT_EQ(FileCount(), 1);

    settings.file = FromHostPath((folder.path() / "missing/out.pdf").string());
    EXPECT_FALSE(Print(page));
    EXPECT_THAT(ToUtf8(::GetLastPrintError()), HasSubstr("missing/out.pdf can't be written"));
    settings.file.Empty();
    EXPECT_FALSE(Print(page));
    EXPECT_THAT(ToUtf8(::GetLastPrintError()), HasSubstr("no printer"));
}

/// A print server of the test's own, with one queue that prints nowhere and keeps its jobs.
class Server {
public:
    // Writes the configuration, starts cupsd, waits for its socket and then adds the queue, since
    // lpadmin needs a running server.
    explicit Server(const fs::path& root) {
        fs::permissions(root, fs::perms::group_exec | fs::perms::others_exec, fs::perm_options::add);
        const std::string at = root.string();
        std::ofstream(root / "cupsd.conf")
            << "Listen " << at << "/socket\nPreserveJobFiles Yes\nBrowsing No\nWebInterface No\n"
            << "<Policy default>\n<Limit All>\nOrder deny,allow\n</Limit>\n</Policy>\n";
        std::ofstream files(root / "files.conf");
        files << "FileDevice Yes\nPrintcap " << at << "/printcap\nAccessLog /dev/null\nPageLog /dev/null\nErrorLog "
              << at << "/errors\n";
        for (const char* name : {"ServerRoot", "RequestRoot", "CacheDir", "StateDir", "TempDir"}) {
            fs::create_directory(root / name);
            files << name << ' ' << at << '/' << name << '\n';
        }
        // Unlike the temporary streams, this one would otherwise hold its text until the
        // constructor ends, after the server has read the file.
        files.close();
        // Sizes are in points: the left edge of A5 at 36 points is half an inch, or the 1270
        // hundredths of a millimetre that the test expects.
        std::ofstream(root / "queue.ppd")
            << "*PPD-Adobe: \"4.3\"\n*FormatVersion: \"4.3\"\n*FileVersion: \"1\"\n*LanguageVersion: English\n"
               "*LanguageEncoding: ISOLatin1\n*PCFileName: \"Q.PPD\"\n*Manufacturer: \"None\"\n*Product: \"(Q)\"\n"
               "*ModelName: \"Q\"\n*ShortNickName: \"Q\"\n*NickName: \"Q\"\n*PSVersion: \"(3010) 0\"\n"
               "*cupsFilter2: \"application/pdf application/pdf 0 -\"\n"
               "*OpenUI *PageSize: PickOne\n*DefaultPageSize: A5\n*PageSize A5: \"\"\n*PageSize A4: \"\"\n*CloseUI: "
               "*PageSize\n"
               "*DefaultImageableArea: A5\n*ImageableArea A5: \"36 36 384 559\"\n*ImageableArea A4: \"36 36 559 806\"\n"
               "*DefaultPaperDimension: A5\n*PaperDimension A5: \"420 595\"\n*PaperDimension A4: \"595 842\"\n";
        setenv("CUPS_SERVER", (at + "/socket").c_str(), 1);
        // The server's reasons come in the user's language.
        setenv("LC_ALL", "C.UTF-8", 1);
        std::setlocale(LC_ALL, "");

        // posix_spawn wants writable characters, so these strings own what the list points to.
        // With -f the server stays in the foreground, and process_ is the one to end later.
        std::string words[] = {"/usr/sbin/cupsd", "-f", "-c", at + "/cupsd.conf", "-s", at + "/files.conf"};
        char* const arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(),
                                   words[4].data(), words[5].data(), nullptr};
        EXPECT_EQ(posix_spawn(&process_, arguments[0], nullptr, nullptr, arguments, environ), 0);
        // Waits up to 600 * 50 ms, or 30 seconds; without a socket the lpadmin checks below fail.
        for (int tries = 0; tries < 600 && !fs::exists(root / "socket"); ++tries) {
            ::Sleep(50);
        }
        const auto succeeded = testing::Not(HasSubstr("[failed]"));
        const char* const program = "/usr/sbin/lpadmin";
        // After -p, the option -E enables the queue and makes it accept jobs.
        EXPECT_THAT(OutputOf({program, "-p", "Office", "-v", "file:///dev/null", "-E", "-P", at + "/queue.ppd"}),
                    succeeded);
        EXPECT_THAT(OutputOf({program, "-d", "Office"}), succeeded);
    }
    ~Server() {
        // kill with 0 would signal the test's whole process group. Waiting for the end keeps the
        // server from outliving its folder.
        if (process_ > 0) {
            kill(process_, SIGTERM);
            waitpid(process_, nullptr, 0);
        }
    }

private:
    pid_t process_ = 0;
};

// The printing system's library reads the server's address once in a process.
TEST_F(Paper, AJobReachesThePrintServerOrTheUserLearnsWhyNot) {
    // This style starts the test program anew for the child, so the library has not read an
    // address there yet.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto trial = [&] {
        const Server server(folder.path());
        EXPECT_THAT(::GetPrinterNames(), testing::Contains(CString(u"Office")));
        settings = ::GetDefaultPrinterSettings();
        EXPECT_EQ(settings.printer, u"Office");
        EXPECT_EQ(settings.paper.title, u"A5");
        EXPECT_EQ(settings.paper.unreachable.left, 1270);
        EXPECT_EQ(::GetPaperSizes(settings.printer).size(), 2u);

        const auto page = [&] { dc.TextOut(0, 0, u"On paper"); };
        EXPECT_TRUE(Print(page)) << ToUtf8(::GetLastPrintError());
        EXPECT_EQ(TextOfPdf(folder.path() / "RequestRoot/d00001-001"), "On paper\n\f");

        OutputOf({"/usr/sbin/cupsreject", "Office"});
        EXPECT_FALSE(Print(page));
        EXPECT_THAT(ToUtf8(::GetLastPrintError()), HasSubstr("not accepting"));
    };
    // The parent doesn't see which checks failed in the child, so they are printed and turned into
    // the exit code. _Exit runs no destructors, hence the folder is removed by hand.
    const auto report = [&] {
        const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
        for (int index = 0; index < result.total_part_count(); ++index) {
            std::cerr << result.GetTestPartResult(index);
        }
        fs::remove_all(folder.path());
        std::_Exit(result.Failed());
    };
    EXPECT_EXIT((trial(), report()), testing::ExitedWithCode(0), "");
}

}  // namespace
