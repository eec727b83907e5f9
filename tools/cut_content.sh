#!/usr/bin/env bash
# Cuts files of the content in half, some at a time, and plays a round through the game with them. Names those that make it crash or
# hang, which none may: a damaged file costs a screen its look at most.
#     tools/cut_content.sh [FILE...]      all scenes, templates, tables and levels unless files are named
# GAME names a program that is built already, JOBS how many games play at once, TOGETHER how many files are cut for one round.
set -euo pipefail
cd "$(dirname "$0")/.."
export GAME=$(realpath "${GAME:-build/release/bin/game}") PROJECT=$PWD
export FOLDER=$(mktemp -d)
trap 'rm -rf "$FOLDER"' EXIT

play_without() {
  local place=$FOLDER/$$ code=0 file
  if [ ! -d "$place" ]; then
    mkdir -p "$place"
    cp -r "$PROJECT/content" "$place/content"
    ln -s "$PROJECT/build" "$PROJECT/node_modules" "$place"
  fi
  cd "$place"
  for file; do head -c $(($(stat -c %s "$PROJECT/$file") / 2)) "$PROJECT/$file" >"$file"; done
  rm -rf player
  timeout 120 "$GAME" --headless --backend none --seed 1 --data player --input "$PROJECT/tools/round.input" >log 2>&1 || code=$?
  for file; do cp "$PROJECT/$file" "$file"; done
  [ $code -lt 2 ] || { echo "$*: code $code"; tail -n 5 log; }
  if [ $code -ne 0 ] && [ $# -gt 1 ]; then # which of them was it? The others have not been seen to the end either
    play_without "${@:1:$#/2}"
    play_without "${@:$#/2+1}"
  elif [ $code -eq 1 ]; then
    echo "$1: the round ended early: $(tail -n 1 log)" >&2 # worth a look: something is missing on the way
  fi
}
export -f play_without

if [ $# -eq 0 ]; then
  mapfile -t files < <(find content -name '*.json' -o -iname '*.xml' | sort)
  set -- "${files[@]}"
fi
# Neighbours often need each other, so they are mixed, always in the same way.
found=$(printf '%s\0' "$@" | shuf -z --random-source=<(yes) |
  xargs -0 -P "${JOBS:-4}" -n "${TOGETHER:-6}" bash -c 'play_without "$@"; rm -rf "$FOLDER/$$"' _)
echo "${found:-$# files: the game went on without any of them}"
[ -z "$found" ]
