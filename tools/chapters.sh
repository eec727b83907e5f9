#!/usr/bin/env bash
# Pictures of the hall and the other places as the story changes them: each star of the first chapter, then the first and the last
# day of each chapter.
#     tools/chapters.sh [FOLDER] [DAY...]      such as 5-1 for a day's beginning, 5-6:12 for after twelve of its levels
# Wants programs that are built: BIN names their folder. SIZE is that of the screen.
set -euo pipefail
cd "$(dirname "$0")/.."
folder=${1:-build/chapters}
shift || true
bin=${BIN:-build/release/bin}
size=${SIZE:-540x960}
export SDL_VIDEODRIVER=${SDL_VIDEODRIVER:-offscreen}
mkdir -p "$folder"

days=("$@")
if [ ${#days[@]} -eq 0 ]; then
  levels=(3 4 5 7 6 9)
  for day in 1 2 3 4 5 6; do
    for level in $(seq 0 $((levels[day - 1] - 1))); do days+=("1-$day:$level"); done
  done
  for chapter in 2 3 4 5 6 7 8; do days+=("$chapter-1" "$chapter-6"); done
fi

take() {
  local day=${1%:*} level=0 name=${1/:/_}
  [[ $1 = *:* ]] && level=${1#*:}
  local player="$folder/player_$name"
  rm -rf "$player"
  mkdir -p "$player"
  "$bin/profile" story "$player/PlayerProfile.dat" "$day" "$level" >/dev/null
  printf 'menu\nwait 1\nshot %s\nquit\n' "$folder/$name.png" >"$player/script"
  "$bin/game" --headless --seed 1 --scene Menu --size "$size" --input "$player/script" --data "$player" --backend none >/dev/null
  rm -rf "$player"
}
export -f take
export folder bin size
printf '%s\n' "${days[@]}" | xargs -P "${JOBS:-2}" -I{} bash -c 'take {}'
echo "The pictures are in $folder"
