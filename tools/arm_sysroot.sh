#!/usr/bin/env bash
# Unpacks Debian's armel libraries into build/deps/armel, unless they are there. apt runs with a state of its own, so
# this needs no rights and the machine's packages stay as they are.
set -euo pipefail
cd "$(dirname "$0")/.."
source tools/setup.sh

list=tools/arm_sysroot.txt
root=$PWD/build/deps/armel
state=$root.apt
cmp -s $list "$root/packages.txt" && exit

rm -rf "$root"
mkdir -p "$root" "$state"/{lists,archives}/partial
touch "$state/status"
apt=(apt-get -o APT::Architecture=armel -o APT::Architectures=armel -o Debug::NoLocking=1
     -o Dir::State="$state" -o Dir::State::status="$state/status" -o Dir::Cache="$state"
     -o APT::Sandbox::User="$(id -un)")
"${apt[@]}" update
"${apt[@]}" install --download-only --yes --no-install-recommends $(packages_in $list)
printf '%s\0' "$state"/archives/*.deb | xargs -0 -P "$(nproc)" -I{} dpkg -x {} "$root"

# An absolute link would lead to this machine's own files.
find "$root" -type l -lname '/*' | while read -r link; do
    ln -sfn "$(realpath -ms --relative-to="$(dirname "$link")" "$root$(readlink "$link")")" "$link"
done

rm -rf "$state"
cp $list "$root/packages.txt"
