#!/usr/bin/env bash
# Plays random histories of one player on two phones, and looks whether anything was lost or doubled, or nothing goes on.
#     tools/two_phones.sh [FROM] [TO]      the histories with these numbers, 1 to 200 if nothing is said: ten minutes
# LESSONS=1 plays them with lessons. Each find has a line for repeating it, with what happened on the phones:
#     HISTORY="3 / B shop / A play / B spend 30" build/release/application_tests --gtest_filter='*TwoPhones*'
# It fails when something was found. BUILD names a folder of programs that are there already.
set -euo pipefail
cd "$(dirname "$0")/.."
if [ -z "${BUILD:-}" ]; then
  BUILD=build/release
  tools/build.sh release application_tests content
fi
export SDL_VIDEODRIVER=${SDL_VIDEODRIVER:-offscreen}
export found=build/two-phones program=$BUILD/application_tests
rm -rf "$found"
mkdir -p "$found"
play() {
  SEED=$1 "$program" --gtest_filter='*TwoPhones*' >"$found/$1.txt" 2>&1 && rm "$found/$1.txt"
}
export -f play
seq "${1:-1}" "${2:-200}" | xargs -P "${JOBS:-$(nproc)}" -I{} bash -c 'play {}' || true
finds=("$found"/*)
[ -e "${finds[0]}" ] || { echo "All is well"; exit; }
echo "Something was found in ${#finds[@]} histories: ${finds[*]}"
exit 1
