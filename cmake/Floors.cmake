# The suite is built in floors: each is one library that sees the headers of the floors below it, and no others.
#
# Every floor gets an include folder of its own that holds links to its source folders. So
# #include "common/files/vn_file.h" works for whoever links the floor that common/files belongs to,
# and is an unknown file for all others.

# What nearly every file needs, compiled once for the floors without widgets and once for those with them.
# Short lists on purpose: loading a precompiled header of all of Qt takes longer than parsing the few headers that a file uses.
set(coreHeaders <QtCore/QByteArray> <QtCore/QDateTime> <QtCore/QHash> <QtCore/QList> <QtCore/QObject> <QtCore/QRect>
    <QtCore/QString> <QtCore/QStringList> <QtCore/QVariant> <QtCore/QVector> <QtGui/QColor>
    <array> <functional> <memory> <optional> <vector>)
set(widgetsHeaders <QtGui/QMouseEvent> <QtGui/QPainter> <QtGui/QPixmap> <QtWidgets/QApplication> <QtWidgets/QBoxLayout>
    <QtWidgets/QLabel> <QtWidgets/QPushButton> <QtWidgets/QWidget>)
foreach(kind Core Widgets)
  file(WRITE ${CMAKE_BINARY_DIR}/precompiled/${kind}.cpp.new "")
  file(COPY_FILE ${CMAKE_BINARY_DIR}/precompiled/${kind}.cpp.new ${CMAKE_BINARY_DIR}/precompiled/${kind}.cpp ONLY_IF_DIFFERENT)
  add_library(precompiled${kind} OBJECT ${CMAKE_BINARY_DIR}/precompiled/${kind}.cpp)
  set_target_properties(precompiled${kind} PROPERTIES AUTOMOC OFF)
endforeach()
target_link_libraries(precompiledCore PUBLIC Qt5::Core Qt5::Gui)
target_precompile_headers(precompiledCore PRIVATE ${coreHeaders})
target_link_libraries(precompiledWidgets PUBLIC Qt5::Widgets)
target_precompile_headers(precompiledWidgets PRIVATE ${coreHeaders} ${widgetsHeaders})

# add_floor(NAME FOLDERS folder... [WIDGETS] LINKS target...)
# One library from all sources below the folders, which are named from the root: "common/files". New files are found by themselves.
function(add_floor name)
  cmake_parse_arguments(FLOOR "WIDGETS" "" "FOLDERS;LINKS" ${ARGN})
  set(include ${CMAKE_BINARY_DIR}/floors/${name})
  set_property(GLOBAL PROPERTY SUITE_FLOOR_HAS_WIDGETS_${name} ${FLOOR_WIDGETS})
  set(sources)
  foreach(folder ${FLOOR_FOLDERS})
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp ${CMAKE_SOURCE_DIR}/${folder}/*.h)
    list(FILTER found EXCLUDE REGEX "/main\\.cpp$")
    list(APPEND sources ${found})
    get_filename_component(parent ${include}/${folder} DIRECTORY)
    file(MAKE_DIRECTORY ${parent})
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${folder} ${include}/${folder} SYMBOLIC)
    set_property(GLOBAL APPEND PROPERTY SUITE_FOLDERS ${folder})
    set_property(GLOBAL PROPERTY SUITE_FLOOR_OF_${folder} ${name})
  endforeach()
  set(bodies ${sources})
  list(FILTER bodies INCLUDE REGEX "\\.cpp$")
  if(NOT bodies)
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${include})
    target_link_libraries(${name} INTERFACE ${FLOOR_LINKS})
    return()
  endif()
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${include})
  target_link_libraries(${name} PUBLIC ${FLOOR_LINKS})
  # In a build folder that has been built before, moc overlooks new headers unless it has to begin anew.
  set(headers ${sources})
  list(FILTER headers INCLUDE REGEX "\\.h$")
  set(known)
  if(EXISTS ${include}/headers.txt)
    file(READ ${include}/headers.txt known)
  endif()
  if(NOT "${headers}" STREQUAL "${known}")
    file(WRITE ${include}/headers.txt "${headers}")
    file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${name}_autogen/timestamp
         ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${name}_autogen.dir/ParseCache.txt)
  endif()
  if(FLOOR_WIDGETS)
    target_precompile_headers(${name} REUSE_FROM precompiledWidgets)
  else()
    target_precompile_headers(${name} REUSE_FROM precompiledCore)
  endif()
endfunction()
