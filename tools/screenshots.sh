#!/usr/bin/env bash
# Takes the pictures that a scene's own script asks for (content/scenes/NAME.input), in the three shapes that screens have.
#     tools/screenshots.sh Gallery [FOLDER]
# SCRIPT names another one: SCRIPT=content/scenes/screens/Challenges.input tools/screenshots.sh Menu
# SIZES names other sizes.
# GAME names a program that is built already; otherwise ./play builds it.
set -euo pipefail
cd "$(dirname "$0")/.."
scene=${1:?names a scene, such as Gallery}
folder=${2:-build/screenshots/$scene}
export SDL_VIDEODRIVER=${SDL_VIDEODRIVER:-offscreen}
for size in ${SIZES:-1080x1920 1080x2340 1536x2048}; do
  rm -rf "$folder/player"
  mkdir -p "$folder/$size"
  sed "s|^shot |shot $folder/$size/|" "${SCRIPT:-content/scenes/$scene.input}" >"$folder/$size/script"
  "${GAME:-./play}" --headless --seed 1 --scene "$scene" --size "$size" --input "$folder/$size/script" --data "$folder/player"
  rm "$folder/$size/script"
done
echo "The pictures are in $folder"
