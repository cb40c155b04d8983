# Writes the desktop's menu entry, which names the folder that the program is installed in. TEMPLATE, PROGRAMS and DATA are
# set before: the entry's text, and the folders of programs and of their data, from the prefix or absolute.
cmake_path(ABSOLUTE_PATH PROGRAMS BASE_DIRECTORY "${CMAKE_INSTALL_PREFIX}")
cmake_path(ABSOLUTE_PATH DATA BASE_DIRECTORY "${CMAKE_INSTALL_PREFIX}")

# Inside the quotes of a command some characters need a backslash, which stands twice in this kind of file.
string(REGEX REPLACE "([\"`$])" "\\\\\\\\\\1" program "${PROGRAMS}/zedaduvo")
string(REPLACE "%" "%%" program "${program}")

set(entry "$ENV{DESTDIR}${DATA}/applications/zedaduvo.desktop")
message(STATUS "Installing: ${entry}")
configure_file("${TEMPLATE}" "${entry}" @ONLY)
list(APPEND CMAKE_INSTALL_MANIFEST_FILES "${DATA}/applications/zedaduvo.desktop")
