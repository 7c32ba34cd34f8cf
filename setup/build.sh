# For ./play, ./test and CI: installs what is missing, configures and builds.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

install_packages() {                               # LIST, a file in setup/
    local list=$root/setup/$1 known=$root/build/$1 missing=()
    cmp -s "$list" "$known" && return
    if ! command -v dpkg-query >/dev/null; then
        echo "This is no Debian system: the packages that setup/$1 lists have to be there under this system's names."
        return
    fi
    while read -r package; do
        [[ $package = \#* ]] && continue
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'install ok installed' || missing+=("$package")
    done <"$list"
    if [ ${#missing[@]} -gt 0 ]; then
        echo "These packages are missing and will be installed: ${missing[*]}"
        local as_root=()
        if [ "$(id -u)" != 0 ]; then
            if ! command -v sudo >/dev/null; then
                echo "That takes root's rights. As root, run:"
                echo "    apt-get update && apt-get install --no-install-recommends ${missing[*]}"
                exit 1
            fi
            as_root=(sudo)
        fi
        "${as_root[@]}" apt-get update -qq
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
    fi
    mkdir -p "$root/build"
    cp "$list" "$known"
}

# build FOLDER TARGET [CMAKE OPTION…]: the folder lies in build/, and keeps its options
build() {
    local folder=$root/build/$1 target=$2
    shift 2
    install_packages packages
    if [ $# -gt 0 ] || [ ! -e "$folder/build.ninja" ]; then
        "$root/setup/fonts"
        cmake -S "$root" -B "$folder" -G Ninja "$@" >"$root/build/cmake.log" || { cat "$root/build/cmake.log"; exit 1; }
    fi
    ninja -C "$folder" "$target"
}
