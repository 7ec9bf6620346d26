# Read by ./play, ./check and ./bench: installs what is missing and builds.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."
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
  $sudo apt-get update -qq
  DEBIAN_FRONTEND=noninteractive $sudo apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# build FOLDER KIND [TARGET...]: KIND is checked (sanitizers), quick (neither) or fast (optimised).
build() {
  local folder=$1 kind=$2
  shift 2
  [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja -DKIND="$kind" >/dev/null
  ninja -C "$folder" --quiet "$@" | { grep -vE '^(ninja: no work to do|-- )' || true; }
}
