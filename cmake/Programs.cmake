# What becomes a program, and what lies in it and beside it.
#
#   resources/<program>/embedded/x.png  is ":/<Product>/x.png" in the program and in its tests
#   resources/<program>/beside/x        is copied into the program folder, next to the program
#
# Pictures that a program in tools/ draws go the same two ways.
#
# All programs share one program folder, since they start one another from there.

# draw_resources(tarvik Tarvik source [file...]): builds draw_tarvik from tools/pictures/tarvik and the files, and runs
# it: it fills a folder with "embedded", "embedded.qrc" and "beside". Names the source file that takes in what is
# embedded, for add_resources.
function(draw_resources program product result)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/pictures/${program}/*.cpp)
  add_executable(draw_${program} ${sources} ${ARGN})
  target_link_libraries(draw_${program} PRIVATE picture_drawing)
  set_target_properties(draw_${program} PROPERTIES AUTOMOC OFF RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tools/pictures)
  file(GLOB tables CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/resources/${program}/icons*.txt)
  set(folder ${CMAKE_BINARY_DIR}/resources/${program}_drawn)
  add_custom_command(OUTPUT ${folder}.rcc DEPENDS draw_${program} ${tables} VERBATIM COMMENT "Drawing the pictures of ${product}"
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${folder}
    COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}/beside
    COMMAND draw_${program} ${folder}
    COMMAND Qt5::rcc --binary --output ${folder}.rcc ${folder}/embedded.qrc)
  configure_file(${CMAKE_SOURCE_DIR}/cmake/embedded.cpp.in ${folder}.cpp @ONLY)
  set_source_files_properties(${folder}.cpp PROPERTIES OBJECT_DEPENDS ${folder}.rcc)
  set_property(GLOBAL PROPERTY SUITE_DRAWN_${program} ${folder})
  set(${result} ${folder}.cpp PARENT_SCOPE)
endfunction()

# add_resources(tarvik Tarvik [MADE file...] [SOURCES source...]): the library resources_tarvik with all that is embedded.
# Who links it has the files. MADE names what the build makes in the same place below the build folder,
# resources/<program>/embedded; SOURCES bring resources of their own.
function(add_resources program product)
  cmake_parse_arguments(RESOURCES "" "" "MADE;SOURCES" ${ARGN})
  set(root ${CMAKE_SOURCE_DIR}/resources/${program}/embedded)
  set(list ${CMAKE_BINARY_DIR}/resources/${program}.qrc)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${root} ${root}/*)
  if(NOT files AND NOT RESOURCES_MADE AND NOT RESOURCES_SOURCES)
    add_library(resources_${program} INTERFACE)
    return()
  endif()
  set(text "<RCC>\n<qresource prefix=\"/${product}\">\n")
  foreach(file ${files})
    string(APPEND text "<file alias=\"${file}\">${root}/${file}</file>\n")
  endforeach()
  foreach(file ${RESOURCES_MADE})
    string(APPEND text "<file alias=\"${file}\">${CMAKE_BINARY_DIR}/resources/${program}/embedded/${file}</file>\n")
  endforeach()
  file(CONFIGURE OUTPUT ${list} CONTENT "${text}</qresource>\n</RCC>\n" @ONLY)
  qt5_add_resources(source ${list})
  add_library(resources_${program} OBJECT ${source} ${RESOURCES_SOURCES})
  set_target_properties(resources_${program} PROPERTIES AUTOMOC OFF)
  target_link_libraries(resources_${program} PUBLIC Qt5::Core)
endfunction()

# add_program(tarvik Tarvik tarvik/shell LINKS floor...)
# The program, as soon as its folder has a main.cpp.
function(add_program program product folder)
  cmake_parse_arguments(PROGRAM "" "" "LINKS" ${ARGN})
  file(GLOB main CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/main.cpp)
  if(NOT main)
    return()
  endif()
  add_suite_executable(${program} ${main})
  set_target_properties(${program} PROPERTIES OUTPUT_NAME ${product} RUNTIME_OUTPUT_DIRECTORY ${SUITE_PROGRAM_DIR})
  target_link_libraries(${program} PRIVATE ${PROGRAM_LINKS} resources_${program})
  if(TARGET probe)
    target_link_libraries(${program} PRIVATE probe)
  endif()
  target_precompile_headers(${program} REUSE_FROM precompiledWidgets)
  set_property(GLOBAL APPEND PROPERTY SUITE_PROGRAMS ${program})

  set(beside ${CMAKE_SOURCE_DIR}/resources/${program}/beside)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${beside}/*)
  if(files)
    set(stamp ${CMAKE_BINARY_DIR}/resources/${program}.copied)
    add_custom_command(OUTPUT ${stamp} DEPENDS ${files} VERBATIM
      COMMAND ${CMAKE_COMMAND} -E copy_directory ${beside} ${SUITE_PROGRAM_DIR}
      COMMAND ${CMAKE_COMMAND} -E touch ${stamp})
    add_custom_target(${program}_folder DEPENDS ${stamp})
    add_dependencies(${program} ${program}_folder)
  endif()

  get_property(drawn GLOBAL PROPERTY SUITE_DRAWN_${program})
  if(drawn)
    add_custom_command(OUTPUT ${drawn}.copied DEPENDS ${drawn}.rcc VERBATIM
      COMMAND ${CMAKE_COMMAND} -E copy_directory ${drawn}/beside ${SUITE_PROGRAM_DIR}
      COMMAND ${CMAKE_COMMAND} -E touch ${drawn}.copied)
    add_custom_target(${program}_drawn_folder DEPENDS ${drawn}.copied)
    add_dependencies(${program} ${program}_drawn_folder)
  endif()
endfunction()
