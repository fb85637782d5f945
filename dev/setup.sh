# Sourced by ./play and ./test: installs missing packages and builds, without ever asking anything.

export DEBIAN_FRONTEND=noninteractive
export CCACHE_BASEDIR=$root CCACHE_NOHASHDIR=1 # so that another clone of the project finds its objects

install_packages() {
    local missing sudo=
    missing=$(sed 's/#.*//' "$root/dev/packages.txt" | while read -r name; do
        [ -z "$name" ] || dpkg-query -W -f '${db:Status-Status}' "$name" 2>/dev/null | grep -qx installed ||
            echo "$name"
    done)
    [ -n "$missing" ] || return 0
    if [ "$(id -u)" != 0 ]; then
        sudo="sudo -n DEBIAN_FRONTEND=noninteractive"
        sudo -n true 2>/dev/null || {
            echo "These packages are missing, and sudo needs a password to install them:" $missing >&2
            return 1
        }
    fi
    echo "Installing:" $missing
    $sudo apt-get -qq -o DPkg::Lock::Timeout=600 update </dev/null &&
        $sudo apt-get -qq -y -o DPkg::Lock::Timeout=600 --no-install-recommends install $missing </dev/null >/dev/null
}

# build PRESET [TARGET...]
build() {
    local preset=$1
    shift
    [ -f "$root/build/$preset/build.ninja" ] || (cd "$root" && cmake --preset "$preset" >/dev/null) || return
    cmake --build "$root/build/$preset" ${1:+--target "$@"} -- --quiet | sed -u '/no work to do/d'
}
