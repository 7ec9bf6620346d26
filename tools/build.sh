# Read by ./play, ./check and ./bench: installs what is missing and builds.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."
export PATH=/usr/bin:/bin:$PATH  # so that the programs of packages.txt are taken, not others of their names
export HOME=${HOME:-~}
# The heap in large pages: a start spends a quarter of its time on being handed the small ones.
export GLIBC_TUNABLES=glibc.malloc.hugetlb=1

install_packages() {
  local installed missing=() package
  installed=$(dpkg-query -W -f='${Package} ${db:Status-Status}\n')
  for package in $(cat tools/packages.txt); do
    grep -qx "$package installed" <<<"$installed" || missing+=("$package")
  done
  [ ${#missing[@]} = 0 ] && return
  echo "Installing: ${missing[*]}"
  local sudo=""
  [ "$(id -u)" = 0 ] || sudo=sudo
  $sudo true || { echo "As root: apt-get install ${missing[*]}" >&2; exit 1; }
  $sudo apt-get update -qq || echo "Some lists of packages are out of reach: going on with the others." >&2
  # sudo drops the caller's variables, and a question would wait unseen.
  $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# How many compilers or tests may run at once: one for each processor, as long as each finds 700 MB free.
count_jobs() {
  local fit
  fit=$(awk '$1 == "MemAvailable:" { print int($2 / 700000) }' /proc/meminfo)
  echo $((fit < 1 ? 1 : fit < $(nproc) ? fit : $(nproc)))
}

# build FOLDER KIND [TARGET...]: KIND is checked (sanitizers), quick (neither) or fast (optimised).
build() (
  flock -n 9 || { echo "Waiting for another build in this folder."; flock 9; }
  local folder=$1 kind=$2 ground
  shift 2
  mkdir -p build
  [ -z "$(find build ! -uid "$UID" ! -writable -print -quit)" ] ||
    { echo "Some of build/ belongs to another user. As root: rm -r build" >&2; exit 1; }
  # ccache compiles nothing when its folder can't be written to.
  mkdir -p "$(ccache -k cache_dir)/tmp" 2>/dev/null || export CCACHE_DISABLE=1
  # A build folder holds full paths, and upgraded headers keep their old dates: ninja would notice neither change.
  ground=$(pwd && dpkg-query -W clang-19 '*-dev')
  if [ ! -f "$folder/build.ninja" ] || ! cmp -s - "$folder/ground" <<<"$ground"; then
    [ ! -f "$folder/ground" ] || echo "This folder has moved, or the machine's libraries have changed: building anew."
    rm -rf "$folder"
    cmake -S . -B "$folder" -G Ninja -DKIND="$kind" >/dev/null
    echo "$ground" >"$folder/ground"
  fi
  ninja -C "$folder" -j "$(count_jobs)" --quiet "$@" | { grep -vE '^(ninja: no work to do|-- )' || true; }
) 9<.
