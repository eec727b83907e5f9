#!/usr/bin/env bash
# Lives through a whole cup with a backend of its own whose two days last half a minute, then through one without a network in its
# middle, and takes pictures.
#     tools/cup.sh [FOLDER] [SIZE]
# BUILD names the folder of programs that are built already. They have to have the developers' menu, which releases lack. On a busy
# machine a cup may end before its level does: SPEED=1500.
set -euo pipefail
cd "$(dirname "$0")/.."
folder=${1:-build/screenshots/Cup}
size=${2:-1080x1920}
build=${BUILD:-build/dev}
[ -n "${BUILD:-}" ] || tools/build.sh dev game backendserver content
if grep -qs "^CMAKE_BUILD_TYPE:.*=Release" "$build/CMakeCache.txt"; then
  echo "The game in $build is as players get it: it lacks the developers' menu, which this needs" >&2
  exit 1
fi
export SDL_VIDEODRIVER=${SDL_VIDEODRIVER:-offscreen}
for script in Cup CupOffline; do
  rm -rf "$folder/player" "$folder/server"
  mkdir -p "$folder/$size" "$folder/player"
  sed "s|^shot |shot $folder/$size/|" "content/scenes/screens/$script.input" >"$folder/script"
  exec 3< <(exec "$build/bin/backendserver" --folder "$folder/server" --speed "${SPEED:-5000}" --until $$)
  server=$!
  read -r backend <&3
  "$build/bin/game" --headless --seed 1 --size "$size" --input "$folder/script" --data "$folder/player" --backend "$backend"
  kill "$server"
done
rm -r "$folder/player" "$folder/server" "$folder/script"
echo "The pictures are in $folder/$size"
