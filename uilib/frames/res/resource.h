// Resources of the frames.

#define IDS_ZAVU_TOO_MANY_TOOLBARS 16243
