# What ./run, ./test and ./benchmark share. They source this from the project's root.

fail() {
    echo "$*" >&2
    exit 1
}

# Blanks, single quotes and letters of any language do no harm, but CMake and ccache trip over these.
unfit='][#$|<>:;"\'
[[ ! $PWD =~ [$unfit] ]] || fail "Move the project: the build can't take any of $unfit in a folder's name, as in $PWD"

# packages_in <lists>...: what the lists name. `package@bookworm` is only in that release of Debian.
packages_in() (
    source /etc/os-release
    sed -E "s/#.*//; s/@${VERSION_CODENAME:-sid}\b//g; s/\S+@\S+//g" "$@"
)

# install_packages <lists>...: installs the listed Debian packages that are missing.
install_packages() {
    command -v dpkg-query >/dev/null || fail "This needs Debian 12 or 13: install what $* list by hand elsewhere."
    local wanted installed missing=() as_root=()
    wanted=$(packages_in "$@")
    installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p')
    for package in $wanted; do
        grep -qxF "$package" <<<"$installed" || missing+=("$package")
    done
    # These may come from elsewhere than Debian.
    command -v npm >/dev/null || missing+=(npm)
    command -v javac >/dev/null || missing+=(default-jdk-headless)
    ((${#missing[@]})) || return 0

    if ((EUID != 0)); then
        command -v sudo >/dev/null || fail "Have these Debian packages installed, then start again: ${missing[*]}"
        as_root=(sudo)
    fi
    echo "Installing ${missing[*]} (the log is build/install.log) ..."
    mkdir -p build
    {
        "${as_root[@]}" apt-get update &&
            "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"
    } >build/install.log 2>&1 || fail "The packages could not be installed; build/install.log says why."
}

# prepare <preset> [<options for cmake>...]: sets build/<preset> up.
prepare() {
    local preset=$1
    shift
    mkdir -p build
    [[ -f build/$preset/build.ninja ]] || echo "Preparing build/$preset; the first build takes a few minutes ..."
    cmake --preset "$preset" "$@" >"build/$preset.log" 2>&1 ||
        fail "The build could not be prepared; build/$preset.log says why."
}

# build <preset> [<targets>...]: brings build/<preset> up to date.
build() {
    local preset=$1
    shift
    cmake --build "build/$preset" ${1:+--target "$@"} || fail "The build failed; the first error above says why."
}
