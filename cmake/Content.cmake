# Builds content/ into the folder `content` beside the programs, where they look for it. The target runs in every
# build and is done in no time when nothing has changed. Level sources have a builder of their own that writes into
# content/levels: it belongs here, as another target.
file(GLOB CONTENT_TOOL_SOURCES CONFIGURE_DEPENDS
    tools/content/*.cpp engine/base/*.cpp engine/files/*.cpp engine/object/*.cpp
    engine/data/NumberText.cpp engine/data/Text.cpp)
add_executable(build-content ${CONTENT_TOOL_SOURCES})
target_include_directories(build-content PRIVATE ${CMAKE_SOURCE_DIR})
pkg_check_modules(ICU REQUIRED IMPORTED_TARGET icu-i18n)
target_link_libraries(build-content Libraries PkgConfig::ICU)
# It goes over millions of pixels, so it is fast in every build type.
target_compile_options(build-content PRIVATE -O2 -fno-sanitize=all)
target_link_options(build-content PRIVATE -fno-sanitize=all)

# Sounds and music are played from their scores.
file(GLOB SOUND_TOOL_SOURCES CONFIGURE_DEPENDS
    tools/sounds/*.cpp engine/base/*.cpp engine/files/*.cpp engine/object/*.cpp
    engine/data/NumberText.cpp engine/data/Text.cpp)
add_executable(build-sounds ${SOUND_TOOL_SOURCES})
target_include_directories(build-sounds PRIVATE ${CMAKE_SOURCE_DIR})
target_link_libraries(build-sounds Libraries)
target_compile_options(build-sounds PRIVATE -O2 -fno-sanitize=all)
target_link_options(build-sounds PRIVATE -fno-sanitize=all)

# Levels are written by the game's own code.
file(GLOB LEVEL_TOOL_SOURCES CONFIGURE_DEPENDS tools/levels/*.cpp)
add_executable(build-levels ${LEVEL_TOOL_SOURCES})
target_link_libraries(build-levels shared engine game)

# Side by side, as each writes into folders of its own.
add_custom_target(files
    COMMAND build-content ${CMAKE_SOURCE_DIR}/content ${CMAKE_BINARY_DIR}/content
    COMMENT "Content" VERBATIM)
add_custom_target(sounds
    COMMAND build-sounds ${CMAKE_SOURCE_DIR}/content ${CMAKE_BINARY_DIR}/content/audio
    COMMENT "Sounds" VERBATIM)
# The search for leaks itself crashes now and then, when a thread ends meanwhile.
add_custom_target(levels
    COMMAND ${CMAKE_COMMAND} -E env ASAN_OPTIONS=detect_leaks=0
        $<TARGET_FILE:build-levels> ${CMAKE_SOURCE_DIR}/content/levels ${CMAKE_BINARY_DIR}/content/levels
    COMMENT "Levels" VERBATIM)
add_dependencies(levels files build-levels)
add_custom_target(content ALL DEPENDS files sounds levels)
