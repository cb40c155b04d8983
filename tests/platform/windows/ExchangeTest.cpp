#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstring>
#include <stdexcept>

#include "platform/base/time/Clock.h"
#include "platform/desktop/Clipboard.h"
#include "platform/windows/queue/Exceptions.h"
#include "platform/windows/queue/Life.h"
#include "platform/windows/transfer/Clipboard.h"
#include "platform/windows/transfer/DragDrop.h"
#include "tests/platform/windows/Recorder.h"

namespace {

HGLOBAL Block(std::string_view bytes) {
    const HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
    std::memcpy(GlobalLock(block), bytes.data(), bytes.size());
    GlobalUnlock(block);
    return block;
}

std::string Bytes(HGLOBAL block) {
    const auto* bytes = static_cast<const char*>(GlobalLock(block));
    std::string copy = bytes ? std::string(bytes, GlobalSize(block)) : std::string();
    GlobalUnlock(block);
    return copy;
}

std::string Wide(std::u16string_view text) {
    return {reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t)};
}

std::vector<std::byte> Raw(std::string_view text) {
    const auto* first = reinterpret_cast<const std::byte*>(text.data());
    return {first, first + text.size()};
}

TEST(ClipboardPictures, GoOutAndComeInAsFiles) {
    const DWORD pixels[] = {0xFF102030, 0xFF405060};
    const HBITMAP given = CreateBitmap(2, 1, 1, 32, pixels);
    OpenClipboard(nullptr);
    EmptyClipboard();
    SetClipboardData(CF_BITMAP, given);
    CloseClipboard();
    // The same file once more, as if from another program.
    desktop::Clipboard::Set(std::make_unique<desktop::ReadyOffer>(
        desktop::Transfer{{"image/png", desktop::Clipboard::Contents()->Read("image/png")}}));

    ASSERT_TRUE(IsClipboardFormatAvailable(CF_BITMAP));
    OpenClipboard(nullptr);
    EXPECT_EQ(GetObjectType(given), 0u) << "the clipboard owned it";
    DWORD taken[2] = {};
    GetBitmapBits(static_cast<HBITMAP>(GetClipboardData(CF_BITMAP)), sizeof taken, taken);
    CloseClipboard();
    EXPECT_THAT(taken, testing::ElementsAreArray(pixels));
}

TEST(ClipboardPictures, ComeInAsAnyFileThatOtherProgramsOffer) {
    // A picture of one pixel.
    constexpr unsigned char kBmp[] = {'B', 'M', 58, 0, 0, 0, 0, 0, 0,  0, 54, 0, 0, 0, 0x28, 0,    0,    0, 1, 0,
                                      0,   0,   1,  0, 0, 0, 1, 0, 24, 0, 0,  0, 0, 0, 4,    0,    0,    0, 0, 0,
                                      0,   0,   0,  0, 0, 0, 0, 0, 0,  0, 0,  0, 0, 0, 0x30, 0x20, 0x10, 0};
    desktop::Clipboard::Set(std::make_unique<desktop::ReadyOffer>(desktop::Transfer{
        {"text/plain", Raw("a picture")}, {"image/bmp", Raw({reinterpret_cast<const char*>(kBmp), sizeof kBmp})}}));
    ASSERT_TRUE(IsClipboardFormatAvailable(CF_BITMAP));
    OpenClipboard(nullptr);
    DWORD taken = 0;
    GetBitmapBits(static_cast<HBITMAP>(GetClipboardData(CF_BITMAP)), sizeof taken, &taken);
    CloseClipboard();
    EXPECT_EQ(taken, 0xFF102030);
}

TEST(ClipboardCalls, SeveralFormatsComeBackAsTheyWereGiven) {
    const UINT html = RegisterClipboardFormat(u"HTML Format");
    const UINT own = RegisterClipboardFormat(u"ZEDADUVO test");
    const UINT empty = RegisterClipboardFormat(u"ZEDADUVO empty");
    EXPECT_EQ(RegisterClipboardFormat(u"html format"), html);
    const std::string text = Wide(std::u16string_view(u"Grüße\r\nzwei\0", 12));

    ASSERT_TRUE(OpenClipboard(nullptr));
    EmptyClipboard();
    SetClipboardData(CF_UNICODETEXT, Block(text));
    SetClipboardData(own, Block(std::string_view("a\0b", 3)));
    SetClipboardData(empty, nullptr);
    CloseClipboard();

    EXPECT_TRUE(IsClipboardFormatAvailable(CF_TEXT)) << "made from the wide text";
    EXPECT_FALSE(IsClipboardFormatAvailable(html));
    EXPECT_EQ(GetClipboardData(CF_UNICODETEXT), nullptr) << "only while it is open";
    ASSERT_TRUE(OpenClipboard(nullptr));
    EXPECT_EQ(Bytes(GetClipboardData(CF_UNICODETEXT)), text);
    EXPECT_EQ(Bytes(GetClipboardData(own)), std::string("a\0b", 3));
    EXPECT_EQ(GetClipboardData(empty), nullptr);
    CloseClipboard();
    // Other programs see plain UTF-8 with their own line ends.
    EXPECT_EQ(desktop::Clipboard::Contents()->Read("text/plain"), Raw("Grüße\nzwei"));
}

TEST(ClipboardCalls, TheWindowThatEmptiedItOwnsItUntilAnotherProgramHasIt) {
    Recorder recorder;
    const HWND window = recorder.Create("window", {});
    OpenClipboard(window);
    EmptyClipboard();
    CloseClipboard();
    OpenClipboard(nullptr);
    CloseClipboard();
    EXPECT_EQ(GetClipboardOwner(), window);
    desktop::Clipboard::Set(std::make_unique<desktop::ReadyOffer>(desktop::Transfer{{"text/plain", Raw("one")}}));
    EXPECT_EQ(GetClipboardOwner(), nullptr);
}

TEST(ClipboardCalls, OtherProgramsTextAndHtmlAreTranslated) {
    const UINT html = RegisterClipboardFormat(u"HTML Format");
    desktop::Clipboard::Set(std::make_unique<desktop::ReadyOffer>(
        desktop::Transfer{{"text/plain", Raw("one\ntwo")}, {"text/html", Raw("<b>x</b>")}}));
    ASSERT_TRUE(OpenClipboard(nullptr));
    EXPECT_EQ(Bytes(GetClipboardData(CF_UNICODETEXT)), Wide(std::u16string_view(u"one\r\ntwo\0", 9)));
    const std::string block = Bytes(GetClipboardData(html));
    CloseClipboard();
    const auto offset = [&](const char* keyword) {
        return std::stoul(block.substr(block.find(keyword) + std::strlen(keyword)));
    };
    const std::size_t start = offset("StartFragment:");
    EXPECT_EQ(block.substr(start, offset("EndFragment:") - start), "<b>x</b>");
    EXPECT_EQ(offset("EndHTML:"), block.size() - 1);
}

TEST(ClipboardCalls, OwnHtmlSaysHowItsLettersAreWritten) {
    ASSERT_TRUE(OpenClipboard(nullptr));
    EmptyClipboard();
    SetClipboardData(RegisterClipboardFormat(u"HTML Format"),
                     Block("Version:0.9\r\nStartHTML:0000000055\r\nEndHTML:0000000069\r\n<b>Grüße</b>"));
    CloseClipboard();
    const std::vector<std::byte> offered = desktop::Clipboard::Contents()->Read("text/html");
    const std::string_view html(reinterpret_cast<const char*>(offered.data()), offered.size());
    EXPECT_TRUE(html.starts_with("<meta ") && html.find("charset=utf-8") != html.npos) << html;
    EXPECT_TRUE(html.ends_with("<b>Grüße</b>")) << html;
}

TEST(ClipboardCalls, HtmlBlockWithFalseOffsetsGivesNothing) {
    const UINT html = RegisterClipboardFormat(u"HTML Format");
    ASSERT_TRUE(OpenClipboard(nullptr));
    EmptyClipboard();
    SetClipboardData(html, Block("Version:0.9\r\nStartHTML:0000000010\r\nEndHTML:0000099999\r\n"));
    CloseClipboard();
    EXPECT_TRUE(desktop::Clipboard::Contents()->Read("text/html").empty());
}

constexpr CLIPFORMAT kFormat = 0xC123;

class Data : public IDataObject {
public:
    std::vector<CLIPFORMAT> Formats() override { return {kFormat}; }
    HGLOBAL GetData(CLIPFORMAT format) override { return format == kFormat ? Block("data") : nullptr; }
};

class Source : public IDropSource {
public:
    HRESULT QueryContinueDrag(BOOL escape, DWORD keys) override {
        wasEscape = escape;
        return escape || (keys & MK_RBUTTON) ? DRAGDROP_S_CANCEL : keys & MK_LBUTTON ? S_OK : DRAGDROP_S_DROP;
    }
    HRESULT GiveFeedback(DROPEFFECT) override { return DRAGDROP_S_USEDEFAULTCURSORS; }

    BOOL wasEscape = FALSE;
};

class Target : public IDropTarget {
public:
    explicit Target(std::vector<std::string>& log, DROPEFFECT answer) : log_(log), answer_(answer) {}

    HRESULT DragEnter(IDataObject*, DWORD, POINT, DROPEFFECT* effect) override { return Note("enter", effect); }
    HRESULT DragOver(DWORD, POINT, DROPEFFECT* effect) override {
        *effect = answer_;
        return S_OK;
    }
    HRESULT DragLeave() override {
        log_.push_back("leave");
        return S_OK;
    }
    HRESULT Drop(IDataObject* data, DWORD, POINT, DROPEFFECT* effect) override {
        const HGLOBAL block = data->GetData(kFormat);
        const HRESULT result = Note("drop " + Bytes(block), effect);
        GlobalFree(block);
        return result;
    }

private:
    HRESULT Note(const std::string& what, DROPEFFECT* effect) {
        log_.push_back(what);
        *effect = answer_;
        return S_OK;
    }

    std::vector<std::string>& log_;
    DROPEFFECT answer_;
};

/// Two siblings: the left one takes drops as moves, the right one refuses.
class Drag : public testing::Test {
protected:
    Drag() {
        recorder.Pump();
        RegisterDragDrop(left, &taking);
        RegisterDragDrop(right, &refusing);
        PressButton(310, 250);
        recorder.Pump();
    }
    DROPEFFECT Run() {
        DROPEFFECT effect = DROPEFFECT_LINK;
        DoDragDrop(&data, &source, DROPEFFECT_COPY | DROPEFFECT_MOVE, &effect);
        return effect;
    }

    Recorder recorder;
    HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE});
    HWND left = recorder.CreateChild("left", main, {0, 0, 100, 100});
    HWND right = recorder.CreateChild("right", main, {100, 0, 200, 100});
    std::vector<std::string> log;
    Target taking{log, DROPEFFECT_MOVE};
    Target refusing{log, DROPEFFECT_NONE};
    Data data;
    Source source;
};

TEST_F(Drag, EndsInTheTargetUnderThePointer) {
    MovePointer(250, 150);
    ReleaseButton(150, 150);
    EXPECT_EQ(Run(), DROPEFFECT_MOVE);
    EXPECT_THAT(log, testing::Contains("drop data"));
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(Drag, RefusedOrCancelledIsNoMove) {
    MovePointer(250, 150);
    ReleaseButton(250, 150);
    EXPECT_EQ(Run(), DROPEFFECT_NONE);
    EXPECT_THAT(log, testing::ElementsAre("enter", "leave"));
    log.clear();
    PressButton(310, 250);
    recorder.Pump();
    MovePointer(150, 150);
    PressKey(VK_ESCAPE);
    EXPECT_EQ(Run(), DROPEFFECT_NONE);
    EXPECT_THAT(log, testing::ElementsAre("enter", "leave"));
    ReleaseKey(VK_ESCAPE);
    ReleaseButton(150, 150);
}

TEST_F(Drag, WhatCallsItOffDoesNothingElse) {
    recorder.Take();
    recorder.Only({WM_LBUTTONUP, WM_RBUTTONUP, WM_CONTEXTMENU});
    MovePointer(150, 150);
    PressButton(150, 150, desktop::MouseButton::Right);
    EXPECT_EQ(Run(), DROPEFFECT_NONE);
    ReleaseButton(150, 150, desktop::MouseButton::Right);
    ReleaseButton(150, 150);
    recorder.Pump();
    EXPECT_THAT(recorder.Take(), testing::IsEmpty());
}

TEST_F(Drag, IsCalledOffWhenAnotherProgramComesBetween) {
    MovePointer(150, 150);
    desktop::Display::Instance().Simulate({main, 0, desktop::FocusChanged{false, false}});
    MovePointer(160, 150);
    EXPECT_EQ(Run(), DROPEFFECT_NONE);
    EXPECT_TRUE(source.wasEscape);
}

TEST_F(Drag, GoesOnWithoutATargetThatThrows) {
    struct Throwing : Target {
        using Target::Target;
        HRESULT DragEnter(IDataObject* data, DWORD keys, POINT point, DROPEFFECT* effect) override {
            return entered++ == 0 ? throw std::runtime_error("enter") : Target::DragEnter(data, keys, point, effect);
        }
        HRESULT Drop(IDataObject*, DWORD, POINT, DROPEFFECT*) override { throw std::runtime_error("drop"); }
        int entered = 0;
    };
    static std::vector<std::string> told;
    told.clear();
    windows::SetExceptionTeller([](const std::exception& error, const MSG&) { told.emplace_back(error.what()); });
    Throwing throwing(log, DROPEFFECT_MOVE);
    RevokeDragDrop(left);
    RegisterDragDrop(left, &throwing);
    ReleaseButton(150, 150);
    EXPECT_EQ(Run(), DROPEFFECT_NONE);
    PressButton(310, 250);
    recorder.Pump();
    ReleaseButton(150, 150);
    EXPECT_EQ(Run(), DROPEFFECT_NONE);
    EXPECT_EQ(GetCapture(), nullptr);
    const ULONGLONG end = GetTickCount64() + 1000;
    while ((told.empty() || told.back() != "drop") && GetTickCount64() < end) {
        recorder.Pump();
    }
    EXPECT_THAT(told, testing::ElementsAre("enter", "drop"));
    windows::SetExceptionTeller(nullptr);
}

TEST_F(Drag, WhatATargetRemovesStaysUntilItIsDone) {
    static bool isEnded;
    isEnded = false;
    struct Passing {
        virtual ~Passing() { isEnded = true; }
        static void operator delete(Passing* passing, std::destroying_delete_t) { windows::Life::End(passing); }
        virtual void OnGone() {}

        windows::Life m_life;
    };
    struct Slow : Target {
        using Target::Target;
        HRESULT Drop(IDataObject* data, DWORD keys, POINT point, DROPEFFECT* effect) override {
            delete new Passing;
            MSG message;
            PeekMessage(&message, nullptr, 0, 0, PM_NOREMOVE);
            EXPECT_FALSE(isEnded);
            return Target::Drop(data, keys, point, effect);
        }
    };
    Slow slow(log, DROPEFFECT_MOVE);
    RevokeDragDrop(left);
    RegisterDragDrop(left, &slow);
    ReleaseButton(150, 150);
    EXPECT_EQ(Run(), DROPEFFECT_MOVE);
    EXPECT_TRUE(isEnded);
}

TEST_F(Drag, TargetsMayDisappear) {
    DestroyWindow(left);
    ReleaseButton(150, 150);
    EXPECT_EQ(Run(), DROPEFFECT_NONE);
    EXPECT_TRUE(log.empty());
    EXPECT_EQ(RevokeDragDrop(left), DRAGDROP_E_NOTREGISTERED);
}

}  // namespace
