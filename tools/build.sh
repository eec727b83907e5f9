#!/usr/bin/env bash
# Builds targets of a preset and says nothing unless that fails. Two of these at once take turns.
#     tools/build.sh PRESET TARGET...
set -euo pipefail
cd "$(dirname "$0")/.."
mkdir -p build
exec 9>"build/$1.lock"
flock 9
log=build/$1.log
if { cmake --preset "$1" && cmake --build --preset "$1" --target "${@:2}"; } >"$log" 2>&1; then exit; fi
tail -n 40 "$log" >&2
echo "The game could not be built. The whole output is in $log" >&2
exit 1
