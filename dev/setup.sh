# Sourced by ./play and ./test: installs missing packages and builds. Only in a terminal sudo may ask for a password.

export CCACHE_BASEDIR=$root CCACHE_NOHASHDIR=1 # so that another clone of the project finds its objects
trap 'exit 130' INT                            # some programs end by Ctrl+C as if they had done their work

# install_packages [SECTION]: of dev/packages.txt, or all of them
install_packages() {
    local missing sudo=
    missing=$(awk -v section="${1-}" '/^\[/ { name = substr($1, 2, length($1) - 2); next }
        /^[^#]/ && (section == "" || section == name) { print $1 }' "$root/dev/packages.txt" | while read -r name; do
        dpkg-query -W -f '${db:Status-Status}' "$name" 2>/dev/null | grep -qx installed || echo "$name"
    done)
    [ -n "$missing" ] || return 0
    echo "Installing:" $missing
    if [ "$(id -u)" != 0 ]; then
        sudo=sudo
        [ -t 0 ] || sudo="sudo -n"
        $sudo true || { # where only commands go without a password, -v asks for one
            echo "This needs an administrator: apt-get install" $missing >&2
            return 1
        }
    fi
    update_lists "$sudo"
    $sudo env DEBIAN_FRONTEND=noninteractive apt-get -qq -y -o DPkg::Lock::Timeout=600 \
        --no-install-recommends install $missing </dev/null >/dev/null
}

# apt-get waits for whoever installs, but not for whoever fetches the lists, as new machines do when they start. What
# fails here may be somebody else's source: whether the packages are to be had shows when they are installed.
update_lists() {
    local said end=$((SECONDS + 600))
    while
        said=$($1 env LC_ALL=C apt-get -qq update 2>&1 </dev/null)
        [[ $said == *"Could not get lock"* ]] && ((SECONDS < end))
    do
        sleep 1
    done
    [ -z "$said" ] || echo "$said" >&2
}

# build PRESET [TARGET...]: one at a time, since two would write the same files
build() {
    local folder=$root/build/$1
    mkdir -p "$folder"
    {
        flock -n 9 2>/dev/null || [ $? != 1 ] || { # not every disk can lock
            echo "Waiting for another build of $1"
            flock 9
        }
        build_alone "$@"
    } 9>"$folder/lock"
}

build_alone() {
    local preset=$1 folder=$root/build/$1
    shift
    local opened=${root//[!\[]/} closed=${root//[!\]]/}
    if [[ $root == *\;* || ${#opened} != "${#closed}" ]]; then
        echo "cmake can't build in a folder whose name has ; or a single bracket: $root" >&2
        return 1
    fi
    # In a project that was moved or copied it would build the sources in the former place.
    if [ ! -f "$folder/build.ninja" ] ||
        ! grep -sqxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt"; then
        rm -f "$folder/build.ninja" # if this is broken off, too
        (cd "$root" && cmake --fresh --preset "$preset" >/dev/null) || return
    elif [ /var/lib/dpkg/status -nt "$folder/build.ninja" ]; then
        cmake "$folder" >/dev/null || return # which may find what was installed since, such as the tests' library
    fi
    if [ -t 1 ]; then
        NINJA_STATUS=$'\a%f %t %e ' cmake --build "$folder" ${1:+--target "$@"} | show_progress "$preset"
    else
        cmake --build "$folder" ${1:+--target "$@"} -- --quiet | sed -u '/no work to do/d'
    fi
}

# Keeps one line of the build's steps in the terminal, and whatever else it says.
show_progress() {
    local line done total seconds left status=
    while IFS= read -r line; do
        if [[ $line == $'\a'* ]]; then
            read -r done total seconds _ <<<"${line#?}"
            left=$((${seconds%.*} * (total - done) / (done + 1)))
            status="Building $1: $((100 * done / total)) %"
            ((${seconds%.*} < 5)) || status+=", about $((left / 60)):$(printf %02d $((left % 60))) minutes left"
            printf '\r\e[K%s' "$status"
        elif [[ $line != *"no work to do"* ]]; then
            printf '%s%s\n' "${status:+$'\r\e[K'}" "$line"
            status=
        fi
    done
    printf '%s' "${status:+$'\r\e[K'}"
}
