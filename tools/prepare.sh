# Read by ./play and ./test, from the project's folder: what both do before they run something.

say() { printf '\n== %s\n' "$*"; }

# Prints the lines of the package lists of which nothing is installed.
missing_packages() {
    local have names name
    have=" $(dpkg-query --show --showformat='${db:Status-Status}:${Package} ' | tr -d '\n')"
    grep -hv -e '^#' -e '^$' "$@" | while read -r names; do
        for name in $names; do
            [[ $have == *" installed:$name "* ]] && continue 2
        done
        echo "$names"
    done
}

# The first name on each line that this release of Debian knows.
known_names() {
    local names name
    while read -r names; do
        for name in $names; do
            apt-cache show "$name" >/dev/null 2>&1 && break
        done
        echo "$name"
    done
}

# install_packages LIST...
install_packages() {
    local missing root=()
    if ! command -v apt-get >/dev/null; then
        echo "This isn't Debian: please see to the packages in $* yourself."
        return
    fi
    missing=$(missing_packages "$@")
    if [ -z "$missing" ]; then
        echo "All there."
        return
    fi
    if [ "$(id -u)" != 0 ]; then
        if ! command -v sudo >/dev/null; then
            printf 'Only root can install what is missing:\n%s\n' "$missing" >&2
            return 1
        fi
        root=(sudo)
    fi
    "${root[@]}" apt-get update -q
    mapfile -t missing < <(known_names <<<"$missing")
    echo "Installing ${#missing[@]} packages: ${missing[*]}"
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -q -y --no-install-recommends -o Dpkg::Progress-Fancy=1 "${missing[@]}"
}

# build PRESET [TARGET...]
build() {
    cmake --preset "$1" >/dev/null
    cmake --build --preset "$1" ${2:+--target "${@:2}"}
}
