#!/bin/sh
# Installs the pictures and fonts of other makers unless they are there: a game may be reading them.
# Usage: tools/install_pictures.sh FILE (from the project's root). The file comes last and says that all is there.
set -e
if cmp -s package-lock.json "$1"; then exit; fi
rm -f "$1"
npm ci --no-audit --no-fund --loglevel=error
cp package-lock.json "$1"
