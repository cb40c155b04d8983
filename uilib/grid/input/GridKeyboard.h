#pragma once

#include "platform/windows/input/VirtualKeys.h"
#include "uilib/grid/GridTypes.h"
#include "uilib/grid/GridWeakPtr.h"

/// The part of a grid that answers keys while no editor is open.
class CZavuGridKeyboard {
public:
    enum Direction : DWORD {
        // With a tab, the first two say where to go on at the end of the row.
        GoUp = 0x1,
        GoDown = 0x2,
        GoLeft = 0x4,
        GoRight = 0x8,
        GoBackwardTab = 0x10,
        GoForwardTab = 0x20,
        GoFirstColumn = 0x40,
        GoLastColumn = 0x80,
        GoRowUp = 0x100,
        GoRowDown = 0x200,
        GoHome = 0x400,
        GoEnd = 0x800,
    };

    /// Moves as the keys would without Shift and Ctrl. TRUE: another item is current now.
    /// `next`: where a step up or down leads, if the rows have come anew since the user has seen it there.
    BOOL NavigateByFlags(DWORD directions, CZavuGridItem* next = nullptr);
    /// Where that step leads now. Null also for a heading, and among virtual rows.
    CZavuGridItem* FindItemBeside(DWORD directions) const;
    virtual BOOL IsSelectionKey(UINT key, UINT repeat, UINT flags) const;
    virtual BOOL CanBeginInplaceEditOnChar(UINT character, UINT repeat, UINT flags) const;

    /// As it was when the message at hand came, however long that has waited.
    static bool IsKeyHeld(int key);
    // The same, but not while the grid presses keys itself.
    bool IsShiftDown() const { return !m_bNavigating && IsKeyHeld(VK_SHIFT); }
    bool IsCtrlDown() const { return !m_bNavigating && IsKeyHeld(VK_CONTROL); }

protected:
    explicit CZavuGridKeyboard(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridKeyboard() = default;

    /// False: the key is left to the system.
    bool HandleKey(UINT key);
    void HandleCharacter(UINT character, UINT repeat, UINT flags);
    /// Alt with Down or Right. False: there is no row that could have a list.
    bool OpenListByKey(UINT key);

private:
    bool DispatchKey(UINT key);
    bool IsExtending() const;
    /// Where a move starts.
    CZavuGridItemID GetMovingEnd() const;
    void SelectByKey(CZavuGridItemID id);
    void MoveTo(CZavuGridItemID id);
    bool SelectItemIfNone(bool forward);
    /// The row itself if it can be selected, else the next one in that direction that can; -1 when there is none.
    int FindSelectable(int id, bool forward) const;
    void MoveSideways(bool forward);
    int FindRowBeside(CZavuGridItemID start, bool forward) const;
    void MoveVertically(bool forward);
    void MoveByPage(bool forward);
    void MoveToEnd(bool forward);
    bool ExpandCurrentRow(bool expand);
    bool EditByKey(DWORD reason);
    bool SelectBySpace();
    void MoveByTab();

    CZavuGridCtrl& m_Grid;
    bool m_bNavigating = false;
    CZavuWeakPtr<CZavuGridItem> m_pNext;  ///< while it navigates
    bool m_bKeyToggledRow = false;        ///< the character of that key is not typed into an editor as well
};
