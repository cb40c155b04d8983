#pragma once

#include "platform/app/core/Wnd.h"
#include "uilib/foundation/LifeToken.h"

class CZavuBaseRibbonElement;

/// The small label beside an element of the ribbon that can be reached by typing. The element says where it stands and
/// draws it. It never takes the focus.
class CZavuRibbonKeyTip : public CWnd {
public:
    /// `menu`: it stands for the element's menu part, which has keys of its own.
    CZavuRibbonKeyTip(CZavuBaseRibbonElement* element, BOOL menu);
    ~CZavuRibbonKeyTip() override;

    CZavuBaseRibbonElement* GetElement() const { return pElement; }
    BOOL IsMenu() const { return bIsMenu; }
    /// What is to be typed, in upper case; empty once the element is gone.
    CString GetKeys() const;

    /// One that is there already keeps its place unless `reposition`. FALSE: the element has no place for it.
    BOOL Show(BOOL reposition = FALSE);
    void Hide();

    CZavuWeakPtr<CZavuBaseRibbonElement> pElement;
    CRect rectScreen;
    BOOL bIsMenu;

protected:
    void OnPaint();
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    /// Menus whose shadow shows what lay under the label take it anew.
    void UpdateMenuShadow() const;
    CRect GetWantedRect() const;
    BOOL CreateTip(const CRect& screen);
};
