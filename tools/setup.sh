#!/usr/bin/env bash
# Makes sure that everything the game is built with is there. Installs a Debian package only where what it gives is missing.
# Usage: tools/setup.sh (from the project's root)
set -euo pipefail

# what must exist | package that brings it. "lib:x" asks pkg-config, "/..." is a file, anything else a command.
needs="
clang++-19                                  clang-19
ld.lld-19                                   lld-19
/usr/lib/llvm-19/lib/clang/19/lib/linux     libclang-rt-19-dev
cmake                                       cmake
ninja                                       ninja-build
ccache                                      ccache
flock                                       util-linux
pkg-config                                  pkg-config
node                                        nodejs
npm                                         npm
rsvg-convert                                librsvg2-bin
openssl                                     openssl
lib:sdl2                                    libsdl2-dev
lib:glesv2                                  libgles-dev
lib:egl                                     libegl-dev
/usr/lib/*/dri/swrast_dri.so                libgl1-mesa-dri
/usr/include/glm/glm.hpp                    libglm-dev
lib:freetype2                               libfreetype-dev
lib:harfbuzz                                libharfbuzz-dev
lib:icu-uc                                  libicu-dev
lib:openal                                  libopenal-dev
lib:vorbisfile                              libvorbis-dev
lib:libwebp                                 libwebp-dev
lib:libpng                                  libpng-dev
/usr/include/tiny_gltf.h                    libtinygltf-dev
/usr/include/pugixml.hpp                    libpugixml-dev
/usr/include/nlohmann/json.hpp              nlohmann-json3-dev
lib:zlib                                    zlib1g-dev
lib:libzip                                  libzip-dev
lib:openssl                                 libssl-dev
lib:libcurl                                 libcurl4-openssl-dev
/usr/include/httplib.h                      libcpp-httplib-dev
lib:fmt                                     libfmt-dev
/usr/include/gtest/gtest.h                  libgtest-dev
/usr/include/gmock/gmock.h                  libgmock-dev
/usr/include/benchmark/benchmark.h          libbenchmark-dev
/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc  fonts-noto-cjk
"

has() {
  case $1 in
    lib:*) pkg-config --exists "${1#lib:}" 2>/dev/null ;;
    /*) compgen -G "$1" >/dev/null ;;
    *) command -v "$1" >/dev/null ;;
  esac
}

missing=()
while read -r what package; do
  [ -z "$what" ] || has "$what" || missing+=("$package")
done <<<"$needs"

if [ ${#missing[@]} -gt 0 ]; then
  if ! command -v apt-get >/dev/null; then
    echo "Please install what these Debian packages bring, then try again: ${missing[*]}" >&2
    exit 1
  fi
  as_root=()
  if [ "$(id -u)" != 0 ]; then
    if ! command -v sudo >/dev/null; then
      echo "Please install these packages as root, then try again: apt-get install ${missing[*]}" >&2
      exit 1
    fi
    as_root=(sudo)
  fi
  echo "Installing: ${missing[*]}"
  log=build/setup.log
  mkdir -p build
  if ! { "${as_root[@]}" apt-get update -qq &&
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"; } >"$log" 2>&1; then
    echo "These packages could not be installed: ${missing[*]}. Is there a network? What apt-get says is in $log" >&2
    exit 1
  fi
fi
