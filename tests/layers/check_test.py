"""The checks of includes and names, tried on small trees."""

import pathlib
import tempfile
import unittest

import check_names
from check_layers import faults

TABLE = (pathlib.Path(__file__).parents[2] / "uilib/layers.txt").read_text()

CASES = [
    ("uilib/docking/A.cpp", '"uilib/tabs/B.h"', True),
    ("uilib/docking/deep/A.cpp", '"platform/base/Types.h"', True),
    ("uilib/docking/A.cpp", '"uilib/tabs/panes/B.h"', False),
    ("uilib/docking/A.cpp", "<uilib/toolbars/B.h>", False),
    ("uilib/docking/A.cpp", '"uilib/tabs/../toolbars/B.h"', False),
    ("uilib/planner/calendar/A.h", '"uilib/planner/B.h"', False),
    ("uilib/grid/A.cpp", '"platform/bars/ToolBar.h"', False),
    ("uilib/grid/A.h", '"uilib/themes/VisualManager.h"', False),
    ("uilib/themes/looks/xp/A.h", '"uilib/themes/VisualManager.h"', True),
    ("uilib/unknown/A.cpp", "<vector>", False),
    ("engine/A.cpp", '"platform/base/Types.h"', False),
    ("export/A.cpp", '"tests/support/Page.h"', False),
    ("platform/desktop/A.cpp", "<QWindow>", True),
    ("platform/desktop/A.h", "<QWindow>", False),
    ("platform/windows/A.cpp", '"platform/desktop/qt/X11.h"', False),
]


class Check(unittest.TestCase):
    def test_cases(self):
        for path, included, is_allowed in CASES:
            with self.subTest(path=path, included=included), tempfile.TemporaryDirectory() as folder:
                root = pathlib.Path(folder)
                for name, text in (("uilib/layers.txt", TABLE), (path, f"#include {included}\n")):
                    (root / name).parent.mkdir(parents=True, exist_ok=True)
                    (root / name).write_text(text)
                self.assertEqual([fault.split(" ")[0] for fault in faults(root)], [] if is_allowed else [path + ":1:"])

    def test_names_that_two_files_share(self):
        cases = [
            ("int Answer() {\n", "int Answer() {\n", True),
            ("int Answer() {\n", "int Answer(int question) {\n", False),
            ("int Answer(int question) {\n", "int Answer(int asked) {\n", True),
            ("bool IsIn(const CRect& place, int x) {\n", "bool IsIn(const CRect& area, int left) {\n", True),
            ("constexpr int kMost = 3;\n", "int kMost[] = {3};\n", True),
            ("struct Place {\n", "class Place : public CPoint {\n", True),
            ("using Look = CLook;\n", "using Look = CLook;\n", False),
            ("void Run() {\n    int count = 0;\n", "void Walk() {\n    int count = 0;\n", False),
        ]
        for first, second, is_fault in cases:
            with self.subTest(first=first, second=second), tempfile.TemporaryDirectory() as folder:
                files = pathlib.Path(folder) / "uilib/grid"
                files.mkdir(parents=True)
                for name, text in (("A.cpp", first), ("B.cpp", second)):
                    (files / name).write_text("namespace {\n" + text + "}  // namespace\n")
                self.assertEqual(len(list(check_names.faults(pathlib.Path(folder)))), is_fault)


unittest.main()
