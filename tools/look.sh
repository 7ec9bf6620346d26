#!/usr/bin/env bash
# tools/look.sh FOLDER [DIALOG...]: draws every dialog, or the named ones, with a new and with a rich account. FOLDER
# gets a picture of each in each of its scenes, and sheet.png with each dialog once.
folder=$(realpath -m "${1:?usage: tools/look.sh FOLDER [DIALOG...]}")
shift
source "$(dirname "$(realpath "$0")")/build.sh"
build build/quick quick test_play
mkdir -p "$folder" && rm -f "$folder"/*.{new,rich}.*.png
status=0
PICTURES=$folder DIALOGS="$*" build/quick/test_play --gtest_brief=1 --gtest_filter='EveryDialog.*' || status=$?

cd "$folder"
tiles=()
for name in $(ls | sed -nE 's/^(.*\.(new|rich))\..*\.png$/\1/p' | sort -u); do
  pictures=("$name".*.png)
  [ ! -f "$name.GamePlayScene.png" ] || pictures=("$name.GamePlayScene.png")
  tiles+=(-label "$name" "${pictures[0]}")
done
[ ${#tiles[@]} != 0 ] || { echo "No scene has such a dialog: $*" >&2; exit 1; }
montage -depth 8 -font "$(fc-match -f '%{file}' Dosis)" -pointsize 20 "${tiles[@]}" -tile 10x -geometry 324x720+4+4 sheet.png
echo "$folder/sheet.png"
exit $status
