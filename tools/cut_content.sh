#!/usr/bin/env bash
# Cuts files of the content in half, each in turn, and plays a round through the game with it. Names those that make it crash or
# hang, which none may: a damaged file costs a screen its look at most.
#     tools/cut_content.sh [FILE...]      all scenes, templates, tables and levels unless files are named
# GAME names a program that is built already, JOBS how many games play at once.
set -euo pipefail
cd "$(dirname "$0")/.."
export GAME=$(realpath "${GAME:-build/release/bin/game}") PROJECT=$PWD
export FOLDER=$(mktemp -d)
trap 'rm -rf "$FOLDER"' EXIT

play_without() {
  local place=$FOLDER/$$ file=$1 code=0
  if [ ! -d "$place" ]; then
    mkdir -p "$place"
    cp -r "$PROJECT/content" "$place/content"
    ln -s "$PROJECT/build" "$PROJECT/node_modules" "$place"
  fi
  cd "$place"
  head -c $(($(stat -c %s "$PROJECT/$file") / 2)) "$PROJECT/$file" >"$file"
  rm -rf player
  timeout 120 "$GAME" --headless --backend none --seed 1 --data player --input "$PROJECT/tools/round.input" >log 2>&1 || code=$?
  cp "$PROJECT/$file" "$file"
  case $code in
    0) ;;
    1) echo "$file: the round ended early: $(tail -n 1 log)" >&2 ;; # worth a look: something is missing on the way
    *) echo "$file: code $code"; tail -n 5 log ;;
  esac
}
export -f play_without

if [ $# -eq 0 ]; then
  mapfile -t files < <(find content -name '*.json' -o -iname '*.xml' | sort)
  set -- "${files[@]}"
fi
found=$(printf '%s\0' "$@" | xargs -0 -P "${JOBS:-4}" -n 50 bash -c 'for file; do play_without "$file"; done' _)
echo "${found:-$# files: the game went on without any of them}"
[ -z "$found" ]
