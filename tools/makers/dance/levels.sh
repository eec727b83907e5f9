#!/usr/bin/env bash
# One level of each of the story's dances, played by the game: the choice of boosters, full buckets, their steps, the end.
#     tools/makers/dance/levels.sh [FOLDER]
# Wants ImageMagick. GAME names the program, SIZE the screen.
set -euo pipefail
cd "$(dirname "$0")/../../.."
folder=${1:-build/film}
size=${SIZE:-540x960}
shots="$folder/levels"
rm -rf "$shots"
mkdir -p "$shots"

for level in Chapter1:34 Chapter2:48 Chapter3:50 Chapter4:57; do
  picture="shot $shots/${level/:/_}"
  cat >"$shots/script" <<SCRIPT
until BoosterChoicePopup
wait 1.5
$picture.1_choice.png
tap BoosterChoicePopup/Panel/Buttons/Continue
wait 3
call DevTools FillBuckets
wait 6
$picture.2_full.png
tap DanceBuckets/DanceBucket/Button
wait 0.8
$picture.3_step.png
wait 1.2
$picture.4_step.png
level
wait 1
$picture.5_end.png
wait 3
$picture.6_end.png
quit
SCRIPT
  SDL_VIDEODRIVER=${SDL_VIDEODRIVER:-offscreen} "${GAME:-./play}" --headless --seed 1 --level "$level" --size "$size" \
    --input "$shots/script" --data "$shots/player"
done
montage "$shots"/*.png -tile 6x -geometry 360x+2+2 "$folder/levels.jpg"
rm -r "$shots"
echo "The pictures are in $folder/levels.jpg"
