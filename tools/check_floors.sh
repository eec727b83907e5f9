#!/usr/bin/env bash
# Reads the #include lines of src/ and names those that reach upward. A room may include the floors below it, and on its own floor the
# rooms that it stands on.
set -euo pipefail
cd "$(dirname "$0")/.."

find src tests/support -name '*.h' -o -name '*.cpp' | sort | xargs awk '
function feature_of(path,  i) {
  for (i = 1; i <= features; ++i) if (index(path, feature[i] "/") == 1) return i
  return 0
}
function floor_of(path) {
  if (path ~ /^engine\//) return 0
  if (path ~ /^(framework|saves|player)\//) return 1
  if (path ~ /^(services|backend|match3\/(rules|levels))\//) return 2
  if (path ~ /^ui\//) return 3
  if (feature_of(path)) return 4
  if (path ~ /^(app|boot)\//) return 5
  return -1
}
function room_of(path,  parts) {
  split(path, parts, "/")
  return parts[1]
}
# Rooms of one floor that stand on each other
function step_of(path) {
  if (path ~ /^(saves|services|match3\/levels)\//) return 1
  if (path ~ /^player\//) return 2
  return feature_of(path)
}
function engine_room(path,  parts) {
  return split(path, parts, "/") > 2 ? parts[2] : ""
}
BEGIN {
  features = split("match3/play match3/view fashion dance menu diary shop tournaments rewards tutorials", feature, " ")
  # which other parts of the engine each part of it sees
  sees["core"] = ""
  sees["data"] = "core"
  sees["net"] = "core data"
  sees["audio"] = "core data"
  sees["display"] = "core data"
  sees["canvas"] = "core data display"
  sees["text"] = "core data display canvas"
  sees["animation"] = "core data display canvas"
}
FNR == 1 { own = FILENAME; sub(/^src\//, "", own); own_floor = floor_of(own) }
own_floor < 0 { next }
/^ *#include "/ {
  include = $0
  sub(/^ *#include "/, "", include)
  sub(/".*/, "", include)
  target = floor_of(include)
  bad = ""
  if (target > own_floor || (target == own_floor && step_of(include) > step_of(own))) {
    bad = "reaches up to"
  } else if (own_floor == 2 && target == 2 && (room_of(own) == "match3") != (room_of(include) == "match3")) {
    bad = "must not know its neighbour"
  } else if (own_floor == 0 && target == 0) {
    from = engine_room(own); to = engine_room(include)
    if (from != "" && to != "" && from != to && (from in sees) && index(" " sees[from] " ", " " to " ") == 0) bad = "must not know"
  }
  if (bad != "") { printf "%s:%d: %s %s\n", FILENAME, FNR, bad, include; found = 1 }
}
END { if (!found) print "Every room sees only what lies below it."; exit found }'
