#pragma once

#include "platform/app/frames/ScrollView.h"

/// A view made of the controls of a dialog template. It scrolls when the window is smaller than the template.
class CFormView : public CScrollView {
    DECLARE_DYNAMIC(CFormView)

public:
    explicit CFormView(UINT templateId) : CFormView(MAKEINTRESOURCE(templateId)) {}
    explicit CFormView(LPCTSTR templateName) : m_lpszTemplateName(templateName) {}

    BOOL Create(LPCTSTR className, LPCTSTR text, DWORD style, const RECT& rect, CWnd* parent, UINT id,
                CCreateContext* context = nullptr) override;
    /// The controls get the members' values.
    void OnInitialUpdate() override;
    void OnDraw(CDC*) override {}
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    DECLARE_MESSAGE_MAP()

    LPCTSTR m_lpszTemplateName;

private:
    CCreateContext* context_ = nullptr;  ///< during `Create`
};
