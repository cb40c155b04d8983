#pragma once

#include <memory>

#include "platform/app/drawing/Dc.h"
#include "uilib/themes/ThemeFunctions.h"

class CWnd;
class CZavuButtonState;
class CZavuControlRenderer;

/// Which of the system's own themes is on.
enum WinXpTheme { WinXpTheme_None = -1, WinXpTheme_NonStandard, WinXpTheme_Blue, WinXpTheme_Olive, WinXpTheme_Silver };

/// Draws parts of controls with the system's theme. Every operation answers whether it drew; after FALSE the caller
/// draws in its own way.
class CZavuWinXPThemeManager : public CObject {
public:
    CZavuWinXPThemeManager();
    ~CZavuWinXPThemeManager() override;

    /// Closes all themes and opens them anew, after the system's theme has changed.
    void OpenThemeHandles();
    void CloseThemeHandles();
    /// Leaves null in `theme`.
    static void CloseThemeHandle(HTHEME& theme);

    virtual BOOL DrawCaptionButtonThemed(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL highlighted,
                                         BOOL active);
    virtual BOOL DrawPushButtonThemed(CDC* dc, CRect rect, CZavuButtonState* button, UINT itemState);
    virtual BOOL DrawProgressBarThemed(CDC* dc, CWnd* statusBar, CRect rect, int total, int current, COLORREF barColor,
                                       COLORREF barEndColor, COLORREF textColor, BOOL showText);
    virtual BOOL DrawComboDropButtonThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted);
    virtual BOOL DrawComboBorderThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted);
    /// Without a theme, in the colour of bars.
    virtual void DrawRebarBackgroundThemed(CDC* dc, CWnd* bar, CRect rect);
    virtual BOOL DrawCheckBoxThemed(CDC* dc, CRect rect, BOOL highlighted, int check, BOOL enabled, BOOL pressed);
    virtual BOOL DrawRadioButtonThemed(CDC* dc, CRect rect, BOOL highlighted, BOOL checked, BOOL enabled, BOOL pressed);
    virtual BOOL DrawProgressBarPartsThemed(CDC* dc, CRect bar, CRect chunk, BOOL infinite, BOOL vertical, int pos,
                                            int min, int max);
    virtual WinXpTheme GetStandardWinXPTheme();

    static inline ThemeFunctions functions;

protected:
    BOOL DrawPart(HTHEME theme, CDC* dc, int part, int state, const CRect& rect, const CRect* clip = nullptr) const;
    /// `fallback` when the theme has no such colour.
    COLORREF GetPartColor(HTHEME theme, int part, int state, int property, COLORREF fallback) const;

    // Null when the system's theme has no such class.
    HTHEME m_hThemeWindow = nullptr;
    HTHEME m_hThemeToolBar = nullptr;
    HTHEME m_hThemeRebar = nullptr;
    HTHEME m_hThemeButton = nullptr;
    HTHEME m_hThemeStatusBar = nullptr;
    HTHEME m_hThemeComboBox = nullptr;
    HTHEME m_hThemeProgress = nullptr;
    HTHEME m_hThemeHeader = nullptr;
    HTHEME m_hThemeScrollBar = nullptr;
    HTHEME m_hThemeExplorerBar = nullptr;
    HTHEME m_hThemeTree = nullptr;
    HTHEME m_hThemeStartPanel = nullptr;
    HTHEME m_hThemeTaskBand = nullptr;
    HTHEME m_hThemeTaskBar = nullptr;
    HTHEME m_hThemeSpin = nullptr;
    HTHEME m_hThemeTab = nullptr;
    HTHEME m_hThemeToolTip = nullptr;
    HTHEME m_hThemeTrack = nullptr;
    HTHEME m_hThemeMenu = nullptr;
    HTHEME m_hThemeNavigation = nullptr;

private:
    struct ThemeClass {
        LPCWSTR name;
        HTHEME CZavuWinXPThemeManager::*handle;
    };
    static const ThemeClass kThemeClasses[];

    /// Made on first use, and kept empty when the theme has no such picture.
    std::shared_ptr<CZavuControlRenderer> m_pCaptionButtonRenderer;
};
