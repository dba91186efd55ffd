# The texts of all programs have one source, resources/common; the tables that the programs read are made from it.
file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/resources/common/texts/*.txt ${CMAKE_SOURCE_DIR}/resources/common/help/*.txt)
set(folders)
set(tables)
foreach(program tarvik grelmo quorbel)
  set(folder ${CMAKE_BINARY_DIR}/resources/${program}/embedded/Resources)
  list(APPEND folders ${folder})
  list(APPEND tables ${folder}/translation.csv ${folder}/help.csv)
endforeach()
add_custom_command(OUTPUT ${tables} VERBATIM
  COMMAND ${CMAKE_SOURCE_DIR}/tools/make_texts ${folders}
  DEPENDS ${sources} ${CMAKE_SOURCE_DIR}/tools/make_texts ${CMAKE_SOURCE_DIR}/tools/text_source.py)
add_custom_target(text_tables DEPENDS ${tables})
