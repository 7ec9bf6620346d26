#!/usr/bin/env bash
# Fails when a file includes what its floor may not; see "The folders" in ARCHITECTURE.md.
cd "$(dirname "$0")/.." || exit
status=0
only() {  # what these folders may include, the folders
  if grep -rnE '^#include "[a-z]+/' "${@:2}" | grep -vE "#include \"($1)"; then status=1; fi
}
unseen='engine/(objects|system|scene|ui|contacts)/|engine/sound/sound\.h'  # all that needs no window
ground="$unseen|client/(proto|config|core|net|data)/"
screens=(startup board battle stages team arena tutorial services shop)
above="$ground|platform/|client/(ui|$(IFS='|' && echo "${screens[*]}"))/"

only 'engine/' engine
only 'engine/(system|objects|scene)/' engine/scene
only "$unseen|platform/" platform
only 'server/|client/proto/|client/config/config\.pb\.h' server
only "$ground" client/{proto,config,core,net,data}
only "$ground|client/ui/" client/ui
only "$above|client/devtools/battle_designer_ctrl\.h" "${screens[@]/#/client/}"
only "$above|client/devtools/" client/devtools

[ $status = 0 ] || echo "These includes leave their floor: declare an interface below and implement it above." >&2
exit $status
