# The libraries that the engine stands on, all from the system's packages: those that every program takes, and those
# that only one with a screen needs.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(ZLIB REQUIRED)
find_package(box2d REQUIRED)
pkg_check_modules(SHARED_PACKAGES REQUIRED IMPORTED_TARGET libcurl pugixml sqlite3 libsodium)
pkg_check_modules(PACKAGES REQUIRED IMPORTED_TARGET
    sdl2 epoxy freetype2 harfbuzz fribidi fontconfig openal sndfile libcurl pugixml sqlite3 libsodium)
include(cmake/Clipper2.cmake)

add_library(SharedLibraries INTERFACE)
target_link_libraries(SharedLibraries INTERFACE
    PkgConfig::SHARED_PACKAGES box2d::box2d Clipper2 OpenSSL::SSL OpenSSL::Crypto ZLIB::ZLIB Threads::Threads)
add_library(Libraries INTERFACE)
target_link_libraries(Libraries INTERFACE
    PkgConfig::PACKAGES box2d::box2d Clipper2 OpenSSL::SSL OpenSSL::Crypto ZLIB::ZLIB Threads::Threads)
