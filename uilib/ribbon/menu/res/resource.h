// Resources of the application menu.

#define IDS_ZAVU_PIN_FILE 17238
#define IDS_ZAVU_UNPIN_FILE 17239
