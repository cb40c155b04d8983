#pragma once

#include "platform/base/objects/List.h"
#include "uilib/controls/edits/CalculatorLogic.h"
#include "uilib/controls/pickers/popups/PickerBar.h"

class CCalculatorButton;
class CZavuCalculator;
class CZavuEdit;

/// What a calculator has dropped down from. It may be gone at any of these calls.
class CZavuCalculatorOwner {
public:
    virtual ~CZavuCalculatorOwner() = default;

    /// "=" was pressed, and keys have changed the number.
    virtual void ApplyText(const CString& result) = 0;
    virtual void OnCalculatorUserCommand(CZavuCalculator* calculator, UINT id) = 0;
    /// It takes the keyboard back.
    virtual void OnCalculatorClosed() = 0;
};

/// A pocket calculator: under an edit box, floating, or as a control.
class CZavuCalculator : public CZavuPickerBar {
    DECLARE_SERIAL(CZavuCalculator)

public:
    /// The program's own keys count from here.
    static constexpr UINT kFirstExtraKey = 100;

    explicit CZavuCalculator(double number = 0, UINT command = 0, CZavuEdit* ownerEdit = nullptr);
    ~CZavuCalculator() override;

    /// For owners that are no edit box; before the window is made.
    void SetResultOwner(std::unique_ptr<CZavuCalculatorOwner> owner) { m_pOwner = std::move(owner); }
    virtual BOOL CreateEmbedded(CWnd* parent, const CRect& place, UINT id);
    /// Takes over another's number, memory, keys and command.
    void CopyStateFrom(const CZavuCalculator& source);

    void SetNumber(double number);
    double GetNumber() const { return m_logic.GetNumber(); }
    CString GetDisplayText() const { return m_logic.GetText(); }
    /// Back to 0, without memory and own format.
    void ClearAll();
    /// A printf format for one double; zeros at the end of a fraction are dropped.
    void SetNumberFormat(LPCTSTR format);
    /// "&" marks the letter that presses a key.
    void SetExtraKeys(const CStringList& labels);
    /// Of `CZavuCalculatorLogic::Key`, from `Sine` on.
    void SetFunctionKeys(const CList<UINT, UINT>& keys);
    /// Empty for an unknown key.
    static CString KeyLabel(UINT key);

    // TRUE: the text is still to be drawn.
    virtual BOOL DrawKey(CDC* dc, CRect rect, CCalculatorButton* key, int state, int command);
    virtual BOOL DrawDisplay(CDC* dc, CRect rect, const CString& text, BOOL memory);

    CSize CalcSize(BOOL vertical) override;
    void AdjustLocations() override;
    void DoPaint(CDC* dc) override;
    BOOL OnClick(CZavuToolbarButton* button) override;
    void OnChangeVisualManager() override;
    void Serialize(CArchive& archive) override;
    BOOL PreTranslateMessage(MSG* message) override;

    bool m_bDrawFrame = false;

protected:
    /// One of the program's keys, where there is no owner to tell.
    virtual void OnExtraKey(UINT) {}
    virtual void BuildKeys();
    virtual void AppendDigit(int digit);
    /// `key` is a virtual key or a character. FALSE: it presses nothing.
    virtual BOOL HandleKey(UINT key, BOOL virtualKey);
    void RefreshDisplay();
    bool HasOwnerControl() const override { return m_pOwner != nullptr; }

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    LRESULT OnLookChanged(WPARAM, LPARAM);
    DECLARE_MESSAGE_MAP()

private:
    static constexpr int kColumns = 5;

    int GetRows() const;
    void OnKeysChanged();
    CCalculatorButton* FindKeyCap(UINT key, BOOL virtualKey) const;
    bool IsSpent(const MSG& message) const;
    void PressExtraKey(UINT id);
    void HandOverResult();

    CZavuCalculatorLogic m_logic;
    std::unique_ptr<CZavuCalculatorOwner> m_pOwner;
    std::vector<CString> m_extraKeys;
    std::vector<UINT> m_functionKeys;
};
