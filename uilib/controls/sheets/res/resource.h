// Resources of the property sheet. The arrows are disabled, normal, hot and pressed.

#define IDB_ZAVU_WIZARD_BACK 17110
#define IDB_ZAVU_WIZARD_BACK_PLAIN 17112
#define IDB_ZAVU_WIZARD_BACK_LARGE 17114

#define IDS_ZAVU_WIZARD_BACK 21002
