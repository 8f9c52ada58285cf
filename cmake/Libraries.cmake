# The libraries that the engine stands on, from the system's packages, and those that tools/get-libraries builds with
# the simulation's own flags. Two targets: all of them, and those that a program without a screen takes.
# What becomes part of the programs, as headers or static libraries do, has its licence in NOTICES.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(ZLIB REQUIRED)
find_package(CURL REQUIRED)
pkg_check_modules(SHARED_PACKAGES REQUIRED IMPORTED_TARGET pugixml sqlite3 libsodium)
pkg_check_modules(PACKAGES REQUIRED IMPORTED_TARGET
    sdl2 epoxy freetype2 harfbuzz fribidi fontconfig openal sndfile pugixml sqlite3 libsodium)

execute_process(COMMAND ${CMAKE_SOURCE_DIR}/tools/get-libraries RESULT_VARIABLE FAILED)
set(PLACES $ENV{LIBRARIES_FOLDER} $ENV{HOME}/.cache/brastel /var/cache/brastel)
find_path(CLIPPER2_PLACE clipper2/lib/libClipper2.a NO_DEFAULT_PATH PATHS ${PLACES})
set(BOX2D box2d-2.4-least-inertia)
find_path(BOX2D_PLACE ${BOX2D}/lib/libbox2d.a NO_DEFAULT_PATH PATHS ${PLACES})
if(FAILED OR NOT CLIPPER2_PLACE OR NOT BOX2D_PLACE)
    message(FATAL_ERROR "Clipper2 or Box2D is missing: run tools/get-libraries, which says why")
endif()

add_library(Clipper2 STATIC IMPORTED)
set_target_properties(Clipper2 PROPERTIES
    IMPORTED_LOCATION ${CLIPPER2_PLACE}/clipper2/lib/libClipper2.a
    INTERFACE_INCLUDE_DIRECTORIES ${CLIPPER2_PLACE}/clipper2/include)
add_library(Box2D STATIC IMPORTED)
set_target_properties(Box2D PROPERTIES
    IMPORTED_LOCATION ${BOX2D_PLACE}/${BOX2D}/lib/libbox2d.a
    INTERFACE_INCLUDE_DIRECTORIES ${BOX2D_PLACE}/${BOX2D}/include)

add_library(Libraries INTERFACE)
target_link_libraries(Libraries INTERFACE
    PkgConfig::PACKAGES CURL::libcurl Box2D Clipper2 OpenSSL::SSL OpenSSL::Crypto ZLIB::ZLIB Threads::Threads)
add_library(SharedLibraries INTERFACE)
target_link_libraries(SharedLibraries INTERFACE
    PkgConfig::SHARED_PACKAGES CURL::libcurl Box2D Clipper2 OpenSSL::SSL OpenSSL::Crypto ZLIB::ZLIB Threads::Threads)
