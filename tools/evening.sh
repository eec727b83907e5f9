#!/usr/bin/env bash
# What an evening with the game costs a phone: plays through all screens and prints a table of them. Takes some minutes.
#     tools/evening.sh [FILE]      another evening than bench/evening.input
# BUILD names a folder of programs that are there already.
set -euo pipefail
cd "$(dirname "$0")/.."
if [ -z "${BUILD:-}" ]; then
  BUILD=build/release
  tools/build.sh release evening_bench backendserver content
fi
export MALLOC_ARENA_MAX=2 MALLOC_MMAP_THRESHOLD_=131072 MALLOC_TRIM_THRESHOLD_=131072 # as the game sets them
folder=$(mktemp -d)
exec 3< <(exec "$BUILD/bin/backendserver" --folder "$folder" --until $$)
server=$!
trap 'kill "$server"; wait "$server" || true; rm -r "$folder"' EXIT
read -r backend <&3
"$BUILD/bin/evening_bench" "$backend" "${1:-bench/evening.input}"
