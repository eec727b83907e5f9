#!/usr/bin/env bash
# Sheets of all scenery, taken by the game: a row for each set, all its variants at four times of day.
#     tools/makers/scenery/sheet.sh [FOLDER] [PLACE...]
# Wants ImageMagick and python3. GAME names the program, SIZE the screen.
set -euo pipefail
cd "$(dirname "$0")/../../.."
folder=${1:-build/sheets}
shift || true
places=("$@")
[ ${#places[@]} -gt 0 ] || places=(BG01 BG02 BG03 BG04)

for place in "${places[@]}"; do
  shots="$folder/$place"
  rm -rf "$shots"
  mkdir -p "$shots"
  python3 - "$place" "$shots" >"$shots/script" <<'PYTHON'
import json, sys
place, shots = sys.argv[1:]
print(f"menu\nuntaught\ncall DevTools ShowPlace {place}\nwait 6")
sets = json.load(open(f"content/scenery/{place}.json"))["sets"]
for hour, time in enumerate(("Morning", "Midday", "Sunset", "Night")):
    print(f"call DevTools ShowTimeOfDay {time}\nwait 2")
    for each in sets:
        for variant in each["variants"]:
            # The touch keeps away the finger that helps players who wait.
            print(f"call DevTools LookAtScenery {each['id']}/{variant['choice']}\ntap 4 900\nwait 1.2")
            print(f"shot {shots}/{each['id']}_{variant['choice']}_{hour}{time}.png")
        print(f"call DevTools LookAtScenery {each['id']}/{each['variants'][-1]['choice']}")
print("quit")
PYTHON
  SDL_VIDEODRIVER=${SDL_VIDEODRIVER:-offscreen} "${GAME:-./play}" --headless --seed 1 --scene Menu --size "${SIZE:-360x640}" \
    --input "$shots/script" --data "$shots/player"
  montage -label '%t' "$shots"/*.png -tile 16x -geometry 180x+2+2 "$folder/$place.jpg"
  rm -r "$shots"
done
echo "The sheets are in $folder"
