#pragma once

#include "uilib/foundation/settings/SavedScale.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"

/// A button that is a control of its own width while its bar is horizontal, and a plain button on a vertical one.
class CZavuControlButton : public CZavuToolbarButton {
public:
    /// The control's frame is lit: the mouse or the keyboard is in it.
    void SetHotState(BOOL hot);
    /// What the user has typed counts from now on, and the program is to be told. FALSE: there is nothing new, or it
    /// counts as it is typed.
    virtual bool TakeTyped() { return false; }
    /// It isn't wanted after all.
    virtual void CallOffTyping() {}
    /// The button itself is changing its control's text.
    bool IsSettingText() const { return m_bSettingText; }

    BOOL HasControlWindow() const override { return TRUE; }
    BOOL CanBeStretched() const override { return TRUE; }
    void OnSize(int width) override;
    void SetStyle(UINT style) override;
    void CopyFrom(const CZavuToolbarButton& source) override;
    /// Becomes like a button of its command that is on a toolbar.
    void OnAddToCustomizePage() override;
    HBRUSH OnCtlColor(CDC* dc, UINT kind) override;
    BOOL FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) override;

    int m_nWidth = UsualWidth();
    UINT m_nContextMenuId = 0;        ///< a menu resource in the place of the edit box's own menu
    CString m_strPrompt;              ///< shown while there is no text
    COLORREF m_clrPrompt = CLR_NONE;  ///< CLR_NONE: the look's

    /// While a toolbar's saved state is read: that of the screen it was saved on.
    static inline CZavuSavedScale m_savedScale;

protected:
    static int UsualWidth();

    CZavuControlButton() = default;
    CZavuControlButton(UINT command, int image, int width)
        : CZavuToolbarButton(command, image), m_nWidth(width > 0 ? width : UsualWidth()) {}

    void Initialize();
    void LoadWidth(CArchive& archive);
    /// Stored buttons have what came with that version of the library.
    static bool IsStoredSince(int version);
    static bool IsPromptStored();

    bool HasLabel() const { return bTextBelow && m_bOnHorizontalBar && !strText.IsEmpty(); }
    /// Into `sizeText`.
    void MeasureLabel(CDC* dc, int height);
    /// Of a control that stands in the middle of the button, above its label.
    int GetCenteredTop(int controlHeight) const;
    void DrawLabel(CDC* dc, CRect place, int controlBottom, BOOL highlighted);
    /// The button's line in a list of commands, with an empty box at its end. Answers the box.
    CRect DrawLineWithBox(CDC* dc, const CRect& line, BOOL selected, int narrowest, int inset);

    bool m_bOnHorizontalBar = true;
    bool m_bHot = false;
    bool m_bSettingText = false;
};
