#!/usr/bin/env bash
# Film strips of the couple above the board, taken by the game: a row for each move, from left to right in time.
#     tools/makers/dance/film.sh [FOLDER] [STYLE...]
# Wants ImageMagick. GAME names the program, SIZE the screen.
set -euo pipefail
cd "$(dirname "$0")/../../.."
folder=${1:-build/film}
shift || true
styles=("$@")
[ ${#styles[@]} -gt 0 ] || styles=(Waltz Jive Salsa Quickstep Tango ChaCha Charleston Jazz Breakdance)
size=${SIZE:-540x960}
moves=("Step 1" "Step 2" "Step 3" "Step 4" "Step 5" "HalfStep 1" "HalfStep 3" "Victory" "Bow 3" "Result 0" "LastMove")
pictures=9 interval=0.35

for style in "${styles[@]}"; do
  shots="$folder/$style"
  rm -rf "$shots"
  mkdir -p "$shots"
  {
    echo "untaught"
    echo "wait 6"
    echo "call DevTools ShowDance $style"
    echo "wait 5"
    for row in "${!moves[@]}"; do
      echo "call DevTools ShowMove \"${moves[row]}\""
      for ((i = 0; i < pictures; i++)); do
        echo "wait $interval"
        printf 'shot %s/%02d_%02d.png\n' "$shots" "$row" "$i"
      done
      case "${moves[row]}" in
        Bow* | Result*) printf 'call DevTools ShowMove Idle\nwait 6\n' ;;
        Victory) ;;
        *) echo "wait 1" ;;
      esac
    done
    echo quit
  } >"$shots/script"
  SDL_VIDEODRIVER=${SDL_VIDEODRIVER:-offscreen} "${GAME:-./play}" --headless --seed 1 --level Chapter1:5 --size "$size" \
    --input "$shots/script" --data "$shots/player"
  # The stage is the upper quarter of the screen, and the couple dances between the two signs.
  montage "$shots"/*.png -gravity north -crop "56%x26%+0+0" +repage -tile "${pictures}x" -geometry 300x+2+2 "$folder/$style.jpg"
  rm -r "$shots"
done
echo "The strips are in $folder"
