#!/usr/bin/env bash
# Looks for places that can't be left, and for money that goes astray, along all ways of tests/boot/ways: a quarter of an hour.
#     tools/dead_ends.sh [PAIRS] [WAY...]      so many pairs of actions from each moment of a way, 60 if nothing is said
# SEED=2 draws other pairs, DEPTH=1 also looks at what one action opens, BREAKS=3 lets each third call to the backend fail, and
# STORE=Slow (Declined, Pending, Interrupted) makes payments go like that. Each find has a line for repeating it step by step:
#     WAY=Wheel REPEAT="20.50 / tap 540 300" build/release/application_tests --gtest_filter='*DeadEnds*AreNotFound*'
# It fails when something was found, or when a way broke off. BUILD names a folder of programs that are there already.
set -euo pipefail
cd "$(dirname "$0")/.."
if [ -z "${BUILD:-}" ]; then
  BUILD=build/release
  tools/build.sh release application_tests content
fi
export PAIRS=${1:-60} SDL_VIDEODRIVER=${SDL_VIDEODRIVER:-offscreen}
ways=("${@:2}")
[ ${#ways[@]} -gt 0 ] || mapfile -t ways < <(basename -s .input tests/boot/ways/*.input)
export found=build/dead-ends program=$BUILD/application_tests
mkdir -p "$found"
try() {
  WAY=$1 "$program" --gtest_filter='*DeadEnds*AreNotFound*' >"$found/$1.txt" 2>&1
  local status=$?
  grep "pairs from" "$found/$1.txt" || echo "$1 broke off"
  return $status
}
export -f try
status=0
printf '%s\n' "${ways[@]}" | xargs -P "$(nproc)" -I{} bash -c 'try {}' || status=1
for way in "${ways[@]}"; do cat "$found/$way.txt"; done |
  awk -v ways=${#ways[@]} '/ pairs from / { whole++; pairs += $2; finds += $7 }
    END { printf "%d pairs in %d of %d ways, %d finds. More is in ", pairs, whole, ways, finds }'
echo "$found"
exit $status
