#!/usr/bin/env bash
# Fails when a file includes one from a floor above its own; see "The folders" in ARCHITECTURE.md.
cd "$(dirname "$0")/.." || exit
only() {  # what these folders may include, the folders
  ! grep -rnE '^#include "(client|engine|platform|server)/' "${@:2}" | grep -vE "#include \"($1)/"
}
ground='engine|platform|client/(proto|config|core|net|data)'
only "$ground" client/{proto,config,core,net,data} && only "$ground|client/ui" client/ui &&
  only engine engine && only 'engine/(system|objects|scene)' engine/scene && exit
echo "These includes reach upwards: declare an interface on the lower floor and implement it above." >&2
exit 1
