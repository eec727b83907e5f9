# What the game takes from Debian. Headers of these are seen as system headers: no warnings from them.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(ZLIB REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(CURL REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(fmt REQUIRED)
find_package(pugixml REQUIRED)
find_package(nlohmann_json REQUIRED)
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(GLES REQUIRED IMPORTED_TARGET glesv2)
pkg_check_modules(FREETYPE REQUIRED IMPORTED_TARGET freetype2)
pkg_check_modules(HARFBUZZ REQUIRED IMPORTED_TARGET harfbuzz)
pkg_check_modules(ICU REQUIRED IMPORTED_TARGET icu-uc icu-i18n)
pkg_check_modules(OPENAL REQUIRED IMPORTED_TARGET openal)
pkg_check_modules(VORBIS REQUIRED IMPORTED_TARGET vorbisfile)
pkg_check_modules(WEBP REQUIRED IMPORTED_TARGET libwebp)
pkg_check_modules(PNG REQUIRED IMPORTED_TARGET libpng)
pkg_check_modules(ZIP REQUIRED IMPORTED_TARGET libzip)
pkg_check_modules(HTTPLIB REQUIRED IMPORTED_TARGET cpp-httplib) # servers of tests and tools

add_library(game_libraries INTERFACE)
target_link_libraries(game_libraries INTERFACE
  Threads::Threads ZLIB::ZLIB OpenSSL::Crypto CURL::libcurl fmt::fmt pugixml::pugixml nlohmann_json::nlohmann_json
  PkgConfig::SDL2 PkgConfig::GLES PkgConfig::FREETYPE PkgConfig::HARFBUZZ PkgConfig::ICU PkgConfig::OPENAL PkgConfig::VORBIS
  PkgConfig::WEBP PkgConfig::PNG PkgConfig::ZIP)
