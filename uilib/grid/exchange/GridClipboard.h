#pragma once

#include <memory>
#include <utility>

#include "platform/base/system/GlobalMemory.h"
#include "platform/base/text/String.h"
#include "uilib/grid/GridTypes.h"

class CArchive;
class COleDataObject;
class CZavuGridReplacedItems;
class CZavuGridSerializeManager;

/// The part of a grid that the owner's commands Cut, Copy, Paste, Clear and Delete are wired to.
class CZavuGridClipboard {
public:
    /// HTML and text with tabs.
    static constexpr DWORD kUsualFormats = 0xFFFFFFFF;

    // ---- the commands; `flags` are those of the export. While the user types in the grid, Cut, Copy, Paste and Clear
    // work on that text ----

    virtual BOOL Cut(DWORD flags = kUsualFormats);
    /// The grid's own format is always there. The others hold the last range only, but all that is cut.
    virtual BOOL Copy(DWORD flags = kUsualFormats);
    /// Of the whole grid when nothing is selected.
    virtual BOOL CopyHTML();
    /// Takes the grid's own format only.
    virtual BOOL Paste();
    BOOL PasteFromDataObject(COleDataObject* data, int row, int column, BOOL updateWindow = TRUE);
    /// All of them or, when one may not be changed, none.
    virtual BOOL ClearSelectedItems(BOOL confirm = TRUE);
    virtual BOOL DeleteSelection();

    // Whether the commands would do anything now, for the menu.
    virtual BOOL CanCut();
    virtual BOOL CanCopy();
    virtual BOOL CanCopyToClipboard() const { return TRUE; }
    virtual BOOL CanPaste();
    virtual BOOL CanClear();
    virtual BOOL CanDelete();
    // These ask the user.
    virtual BOOL ConfirmClear();
    virtual BOOL ConfirmDelete();

    // ---- one format each, onto the open clipboard; null when that failed ----

    static HGLOBAL PutHtmlOnClipboard(LPCTSTR html, int length);
    static HGLOBAL PutTextOnClipboard(LPCTSTR text, int length);
    /// With `cut`, the next paste into this grid clears the source.
    HGLOBAL PutGridDataOnClipboard(BOOL cut);

    // ---- the grid's own format; the reading operations throw on damaged data ----

    virtual BOOL CreateSerializeManager();
    /// The grid owns it.
    void SetSerializeManager(CZavuGridSerializeManager* manager);
    /// Null until the grid has had a window.
    CZavuGridSerializeManager* GetSerializeManager() const { return m_pManager.get(); }
    // The caller owns what these answer.
    virtual CZavuGridRow* ReadRow(CArchive& archive, int id);
    virtual CZavuGridItem* ReadItem(CArchive& archive, int row, int column);
    /// Puts the item that is read in the place of the row's own.
    virtual BOOL ReadRowItems(CArchive& archive, CZavuGridRow* row, int column, BOOL testOnly);
    /// Adds the item that is read behind the row's others.
    virtual BOOL ReadRowItem(CArchive& archive, CZavuGridRow* row, int column);

    // ---- among the parts of the grid ----

    /// Answers the former one.
    CZavuGridReplacedItems* SetReplacedItems(CZavuGridReplacedItems* kept) { return std::exchange(m_pReplaced, kept); }
    /// The item that was read last is hidden by a merged cell, and leaves the place where it comes as it is.
    bool HasReadCovered() const { return m_bReadCovered; }
    /// Takes an item that another has replaced, if a paste is under way that may have to put it back.
    bool KeepReplacedItem(std::unique_ptr<CZavuGridItem>& item);
    /// `ConfirmClear`, whose question also names cells that the user does not see.
    BOOL ConfirmReplacing(bool alsoHidden);
    /// For a key in an open editor: Cut, Copy or Paste as WM_CUT and so on. FALSE: the editor's text is meant.
    BOOL RunForEditedCell(UINT message);

protected:
    explicit CZavuGridClipboard(CZavuGridCtrl& grid);
    ~CZavuGridClipboard();

private:
    bool MayChangeItems() const;
    /// An editor is open, but only since the cell was clicked: nobody has typed into it or set the caret.
    bool IsEditedCellMeant() const;
    /// The same, and Copy and Cut take that cell. Where whole rows are selected they take the text in the editor: by
    /// the click the user has chosen it from its row.
    bool IsEditedCellCopied() const;
    /// One cell is pasted into an open editor as its text.
    bool IsPastedOverEditor();
    /// In a row that a filter or a search has hidden, say.
    bool IsHidden(CZavuGridItemID id) const;
    /// False: nobody types.
    bool PassToTypingBox(UINT message) const;
    /// Replaces what is on the clipboard. The text of an empty cell is there, too.
    bool Publish(const CString& html, const CString& text, bool withOwnFormat);

    CZavuGridCtrl& m_Grid;
    std::unique_ptr<CZavuGridSerializeManager> m_pManager;
    CZavuGridReplacedItems* m_pReplaced = nullptr;
    bool m_bCutting = false;
    bool m_bReadCovered = false;
    bool m_bMeetsHidden = false;
    bool m_bCut = false;   ///< the next paste clears the source
    UINT m_nCutMoves = 0;  ///< of the grid's rows and columns before the cut
};
