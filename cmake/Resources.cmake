# add_resources(TARGET SCRIPT.rc [PROGRAM])
#
# Packs a resource script (see tools/rescompiler/ScriptParser.h) and puts it into every program that links TARGET.
# The resources are those of the module GetModuleHandle("TARGET") or, with PROGRAM, the program's own.
# Includes are looked for beside the script, then from the root of the library, wherever the program itself lies.
function(add_resources target script)
  cmake_path(GET CMAKE_CURRENT_FUNCTION_LIST_DIR PARENT_PATH root)
  cmake_parse_arguments(PARSE_ARGV 2 arg "PROGRAM" "" "")
  set(module ${target})
  if(arg_PROGRAM)
    set(module program)
  endif()
  get_filename_component(script ${script} ABSOLUTE)
  set(output ${CMAKE_CURRENT_BINARY_DIR}/${target}_resources)
  add_custom_command(
    OUTPUT ${output}.cpp ${output}.bin
    COMMAND rescompiler --include ${root} --module ${module} --output ${output} ${script}
    DEPENDS rescompiler ${script}
    DEPFILE ${output}.d
    VERBATIM)
  # An object of its own: the linker would leave it out of an archive, since nothing calls it.
  add_library(${target}_resources OBJECT ${output}.cpp)
  target_include_directories(${target}_resources PRIVATE ${root})
  target_compile_features(${target}_resources PRIVATE cxx_std_20)
  set_source_files_properties(${output}.cpp PROPERTIES OBJECT_DEPENDS ${output}.bin)
  get_target_property(type ${target} TYPE)
  if(type STREQUAL EXECUTABLE)
    target_sources(${target} PRIVATE $<TARGET_OBJECTS:${target}_resources>)
  else()
    set(consumer $<TARGET_PROPERTY:TYPE>)
    target_sources(${target} INTERFACE $<$<STREQUAL:${consumer},EXECUTABLE>:$<TARGET_OBJECTS:${target}_resources>>)
  endif()
endfunction()

# add_folder_resources(TARGET [PROGRAM])
#
# As add_resources, with all scripts in and below the current folder as one.
function(add_folder_resources target)
  cmake_path(GET CMAKE_CURRENT_FUNCTION_LIST_DIR PARENT_PATH root)
  file(GLOB_RECURSE scripts CONFIGURE_DEPENDS RELATIVE ${root} *.rc)
  list(TRANSFORM scripts REPLACE ".+" "#include \"\\0\"\n")
  string(JOIN "" includes ${scripts})
  file(CONFIGURE OUTPUT ${target}.rc CONTENT "${includes}")
  add_resources(${target} ${CMAKE_CURRENT_BINARY_DIR}/${target}.rc ${ARGN})
endfunction()
