#include <malloc.h>

#include "bench/ProcessorTime.h"
#include "bench/growth/Growth.h"
#include "platform/app/controls/Edit.h"
#include "platform/windows/WindowPlatform.h"
#include "uilib/controls/pickers/dates/DateTimeCtrl.h"

namespace {

constexpr DWORD kOneLine = ES_AUTOHSCROLL;
constexpr DWORD kWrapped = ES_MULTILINE | WS_VSCROLL;
constexpr DWORD kUnwrapped = ES_MULTILINE | WS_VSCROLL | ES_AUTOHSCROLL;

/// A field of its own window, as a user sees it.
class Field {
public:
    explicit Field(DWORD style) {
        m_parent.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 400, 300), nullptr, 0);
        m_edit.Create(WS_CHILD | WS_VISIBLE | style, CRect(0, 0, 400, 300), &m_parent, 1);
        m_edit.SetFocus();
    }
    ~Field() { m_parent.DestroyWindow(); }

    void Set(const std::u16string& text) { m_edit.SetWindowText(text.c_str()); }
    void SetFont(CFont& font) { m_edit.SetFont(&font); }
    void GoTo(int place) { m_edit.SetSel(place, place); }
    void Type(char16_t character) {
        m_edit.SendMessage(WM_CHAR, character);
        m_edit.UpdateWindow();
    }
    void Click(int x) {
        m_edit.SendMessage(WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(x, 5));
        m_edit.SendMessage(WM_LBUTTONUP, 0, MAKELPARAM(x, 5));
        m_edit.UpdateWindow();
    }
    void Resize(int width) {
        m_edit.MoveWindow(CRect(0, 0, width, 300));
        m_edit.UpdateWindow();
    }
    void Append(LPCTSTR line) {
        const int end = m_edit.GetWindowTextLength();
        m_edit.SetSel(end, end);
        m_edit.ReplaceSel(line);
    }

private:
    CWnd m_parent;
    CEdit m_edit;
};

double PasteMixed(int size) {
    Field field(kOneLine);
    static char16_t first = u'a';  // another text each time: a font keeps those that it knows
    const std::u16string text = ++first + Mixed(size);
    return ProcessorTime([&] {
        field.Set(text);
        field.Click(200);
        field.Type(u'x');
    });
}

double TypeInto(DWORD style, const std::u16string& text) {
    Field field(style);
    field.Set(text);
    field.GoTo(static_cast<int>(text.size()) / 2);
    return ProcessorTime([&] {
        for (char16_t letter = u'a'; letter < u'k'; ++letter) {
            field.Type(letter);
        }
    });
}

/// Each key makes another line, and each line is another text that a font might keep.
double KeepTypedLines(int size) {
    constexpr int kCharactersOfKey = 100;
    static int height = 20;  // a font of its own for each call
    CFont font;
    font.CreateFont(++height, 0, 0, 0, FW_NORMAL, FALSE, FALSE, FALSE, DEFAULT_CHARSET, OUT_DEFAULT_PRECIS,
                    CLIP_DEFAULT_PRECIS, DEFAULT_QUALITY, DEFAULT_PITCH, u"Arial");
    Field field(kOneLine);
    field.SetFont(font);
    field.Set(Hebrew(kCharactersOfKey * size));
    const auto megabytes = [] { return static_cast<double>(::mallinfo2().uordblks) / 1024 / 1024; };
    const double before = megabytes();
    for (int key = 0; key < size; ++key) {
        field.Type(u'x');
    }
    return megabytes() - before;
}

double ResizeLines(int size) {
    Field field(kUnwrapped);
    std::u16string text;
    for (int line = 0; line < size; ++line) {
        text += u"    total += row.amount;  // " + Hebrew(40, static_cast<unsigned>(line)) + u"\r\n";
    }
    field.Set(text);
    return ProcessorTime([&] {
        for (int width = 300; width < 400; width += 5) {
            field.Resize(width);
        }
    });
}

double AppendLines(int size) {
    Field field(kUnwrapped);
    return ProcessorTime([&] {
        for (int line = 0; line < size; ++line) {
            field.Append(u"Another line of the report\r\n");
        }
    });
}

/// A letter that no part of a date takes, as when something lies on the keyboard.
double HoldLetterInDate(int size) {
    CWnd parent;
    parent.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 400, 300), nullptr, 0);
    CZavuDateTimeCtrl field;
    field.Create(u"", WS_CHILD | WS_VISIBLE, CRect(0, 0, 300, 24), &parent, 1);
    field.SetFocus();
    const double time = ProcessorTime([&] {
        for (int key = 0; key < size; ++key) {
            field.SendMessage(WM_KEYDOWN, u'X');
            field.UpdateWindow();
        }
    });
    parent.DestroyWindow();
    return time;
}

}  // namespace

std::vector<Job> TextJobs() {
    return {
        {"a long text of two directions, pasted into a field", 8'000, PasteMixed},
        {"ten keys in a wrapped Hebrew paragraph", 8'000, [](int size) { return TypeInto(kWrapped, Hebrew(size)); }},
        {"ten keys in a wrapped Latin paragraph", 64 * 1024,
         [](int size) { return TypeInto(kWrapped, WordsOf(u'a', 26, size)); }},
        {"ten keys in a long line", 512 * 1024,
         [](int size) { return TypeInto(kOneLine, std::u16string(size, u'x')); }},
        {"memory that keys in a long Hebrew line take", 50, KeepTypedLines, "MB"},
        {"a window is made wider over lines with Hebrew comments", 4'000, ResizeLines},
        {"lines appended one by one", 20'000, AppendLines},
        {"a letter held in a field for dates", 256, HoldLetterInDate},
    };
}
