# Sourced by ./play and ./check: installs the packages that are missing and configures a build folder.

install_packages() {
    local missing=()
    local installed
    installed=$(dpkg-query -W -f='${Package} ${db:Status-Abbrev}\n' 2>/dev/null | awk '$2 == "ii" {print $1}')
    while read -r package; do
        case "$package" in ""|\#*) continue ;; esac
        grep -qxF "$package" <<< "$installed" || missing+=("$package")
    done < packages.txt
    [ ${#missing[@]} -eq 0 ] && return

    echo "Installing: ${missing[*]}"
    local as_root=()
    if [ "$(id -u)" -ne 0 ]; then
        command -v sudo > /dev/null || { echo "These Debian packages are missing and there is no sudo to install them: ${missing[*]}" >&2; exit 1; }
        as_root=(sudo)
    fi
    "${as_root[@]}" apt-get update -q > /dev/null
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends "${missing[@]}" > /dev/null ||
        { echo "Could not install: ${missing[*]}" >&2; exit 1; }
}

# configure FOLDER [CMAKE OPTION...]
configure() {
    local folder=$1
    shift
    [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "$@" > /dev/null
}
