#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/Database.h"
#include "export/ObjectNames.h"
#include "platform/base/objects/List.h"
#include "platform/base/text/String.h"
#include "shell/frame/FrameMessages.h"

class CADODatabase;
class CEdit;
class CListCtrl;
class CSetName;

namespace exporting {
class ErrorLog;
class ObjectScripts;
class Saver;
class ScriptTarget;
struct Script;
}  // namespace exporting

/// Where one page of the record list begins.
struct ST_ListCtrlPageInfo {
    ULONGLONG m_nPosition = 0;
};

/// One opened backup set as the windows know it: shows its objects in the record list and the script box, and saves
/// them to script files or a live server. The reading and writing itself is the engine's and the export's.
class CMorlithSQLParser {
public:
    static constexpr int kRowsPerPage = 500;

    CMorlithSQLParser();
    virtual ~CMorlithSQLParser();
    CMorlithSQLParser(const CMorlithSQLParser&) = delete;
    CMorlithSQLParser& operator=(const CMorlithSQLParser&) = delete;

    // ---- opening ----

    /// Which set of the file: the one whose pages begin there. The caption is the set's root in the tree.
    void SetSourceOptions(ULONGLONG dataOffset, const CString& caption);
    CString GetSetCaption() const { return m_strCaption; }
    /// `file` is the one at this path in which the set was found. False when it failed, with the reason in the last
    /// error text, which stays empty when the user stopped it.
    bool ReadDatabaseStructure(const CString& path, const engine::BackupFile& file);
    /// What was opened, where another backup than the listed one stood in its place by then. Else null.
    const CSetName* GetNewerSet() const { return m_pNewerSet.get(); }
    CString GetLastErrorText() const { return m_strLastError; }
    /// What the user should know about an opening that worked.
    CString GetRemarks() const;
    /// Of a backup without any object: why it is so, as far as its damage tells; else empty.
    CString GetReasonForNothing() const;

    int m_nVersionClass = -1;  ///< for a set that doesn't tell: 0: 2000, 1: 2005, 2: 2008 and later, -1: to be detected
    bool m_bAdvancedScan = false;
    AbortCallback m_pfnAbort = nullptr;
    void* m_pAbortContext = nullptr;
    /// Runs what reads the backup for the panes: where there is a frame, beside its windows.
    std::function<void(const std::function<void()>& reading)> m_runReading = [](const auto& reading) { reading(); };

    // ---- the catalogue, after opening ----

    engine::Layout GetLayout() const { return m_database->layout(); }
    const engine::Catalogue& GetCatalogue() const { return m_database->catalogue(); }
    const exporting::ObjectNames& GetNames() const;
    std::size_t GetObjectCount() const { return m_database ? GetCatalogue().objects.size() : 0; }

    // ---- showing ----

    /// Shows one object: rows of tables in the list, everything else as a script. What is none gives an empty script.
    void ProcessObject(engine::ObjectId id, CListCtrl* list, CEdit* script);
    void ProcessUserType(int id, CListCtrl* list, CEdit* script);
    /// Shows the server's own table of data types.
    void ProcessTypeTable(const CString& name, CListCtrl* list, CEdit* script);

    /// Fills the list from the read position on and tells the list's view which page that is.
    void LoadTableRows(CListCtrl* list);

    /// Whether rows of the table that is shown are missing or may be wrong, and why, or that the user stopped their
    /// reading; empty when there is nothing to say. As of the last page of rows.
    CString GetShownLoss() const;
    /// Reading more of the table, as a save does, may have shown more: tells the list's view of it.
    void UpdateShownLoss(CListCtrl* list);

    CList<ST_ListCtrlPageInfo> m_listPages;  ///< of the table that is shown, as far as they are known
    POSITION m_posPage = nullptr;
    int m_nPage = 1;
    ULONGLONG m_nReadPosition = 0;

    // ---- saving ----

    /// The folder below which each save to files makes a new one.
    void SetOutputFolder(const CString& folder) { m_strOutputFolder = folder; }
    /// Starts a save with a new log, into files or to the live connection.
    void BeginSaving();
    /// Only the log, where there is nothing to be saved.
    void BeginLog();
    void SaveObject(engine::ObjectId id);
    void SaveUserType(int id);
    /// A key, constraint or default that was chosen without its table: only the log tells of it.
    void TellPartWithoutTable(engine::ObjectId id);
    /// After the last object: what had to wait for others is written, and commit.bat to script files.
    void WriteCommitBatch();
    /// Whether everything was saved. Otherwise the log tells why, or, where it can't be read, this text.
    bool IsSavingClean() const;
    /// Whether it was, though some of it may be wrong.
    bool IsSavingWhole() const;
    /// Whether anything was saved at all.
    bool HasSaved() const { return m_bHasSaved; }
    /// All lines of the log.
    CString GetSavingProblems() const;

    CADODatabase* m_pLiveConnection = nullptr;  ///< the frame's
    bool m_bSaveToFiles = false;
    bool m_bNoIdentity = false;

private:
    class Progress;

    /// Asks often enough for a quick stop, and not so often that asking costs time.
    bool IsAborted() const;
    /// The sets of a file into which somebody has written since it was opened; else nothing.
    std::optional<engine::BackupFile> ListAnew(const engine::InputFile& file) const;
    void OpenSet(const engine::BackupFile& listed);
    /// A wrong choice of the version looks like damage. Empty when the backup itself tells it.
    CString GetChoiceRemark() const;

    /// As in the tree: "dbo.authors".
    CString GetFullName(const engine::Object& object) const;
    void ShowTable(engine::ObjectId table, CListCtrl* list);
    struct Page;
    void ReadPage(Page& page) const;
    static void WidenColumns(CListCtrl* list);
    static void FillList(CListCtrl* list, const Page& page);
    static CString CellText(const engine::Column& column, const engine::Value& value);
    /// `textOf` makes it, for which it may have to read long.
    void ShowScript(const std::function<exporting::Script()>& textOf, CListCtrl* list, CEdit* script) const;

    void StopWhenDiskIsFull();

    mutable DWORD m_nLastAsked = 0;
    CString m_strPath;
    CString m_strCaption;
    CString m_strLastError;
    ULONGLONG m_nDataOffset = 0;
    std::unique_ptr<CSetName> m_pNewerSet;
    bool m_bMayGrow = false;    ///< somebody has written to the file, and its end isn't there yet
    bool m_bHasGrown = false;   ///< it has more sets than when they were listed
    bool m_bOneOfMany = false;  ///< the file has other sets
    std::unique_ptr<Progress> m_progress;
    std::unique_ptr<engine::Database> m_database;
    std::unique_ptr<exporting::ObjectScripts> m_scripts;
    engine::ObjectId m_shownTable = 0;
    engine::TableCondition m_shownCondition;
    bool m_bShownWhole = true;  ///< nobody stopped the reading of the page

    // One save, from the first object to the result.
    std::unique_ptr<exporting::ErrorLog> m_log;
    std::unique_ptr<exporting::ScriptTarget> m_target;
    std::unique_ptr<exporting::Saver> m_saver;
    CString m_strOutputFolder;
    bool m_bDiskIsFull = false;
    bool m_bHasSaved = false;
};
