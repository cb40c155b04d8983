// Resources of the ribbon's elements.

#define IDS_ZAVU_SEPARATOR 17095
