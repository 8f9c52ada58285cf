# The target Clipper2: the installed package where there is one, else what tools/get-clipper2 has built.
pkg_check_modules(CLIPPER2 QUIET IMPORTED_TARGET Clipper2)
add_library(Clipper2 INTERFACE)
if(CLIPPER2_FOUND)
    target_link_libraries(Clipper2 INTERFACE PkgConfig::CLIPPER2)
    return()
endif()

execute_process(COMMAND ${CMAKE_SOURCE_DIR}/tools/get-clipper2 RESULT_VARIABLE FAILED)
find_library(CLIPPER2_LIBRARY Clipper2 NO_DEFAULT_PATH PATHS
    $ENV{CLIPPER2_FOLDER}/lib $ENV{HOME}/.cache/brastel/clipper2/lib /var/cache/brastel/clipper2/lib)
if(FAILED OR NOT CLIPPER2_LIBRARY)
    message(FATAL_ERROR "Clipper2 is missing: run tools/get-clipper2, which says why")
endif()
cmake_path(GET CLIPPER2_LIBRARY PARENT_PATH CLIPPER2_FOLDER)
cmake_path(GET CLIPPER2_FOLDER PARENT_PATH CLIPPER2_FOLDER)
target_include_directories(Clipper2 SYSTEM INTERFACE ${CLIPPER2_FOLDER}/include)
target_link_libraries(Clipper2 INTERFACE ${CLIPPER2_LIBRARY})
