# shellcheck shell=bash
# Shared by the commands of this folder.

fail() { echo "$*" >&2; exit 1; }

# install_packages [LIST]   installs those of the list that are missing
install_packages() {
    local missing=() package admin=()
    while read -r package; do
        [[ $(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null) == installed ]] || missing+=("$package")
    done < "${1:-packages.txt}"
    ((${#missing[@]})) || return 0
    echo "Instaluję brakujące pakiety: ${missing[*]}"
    ((EUID == 0)) || admin=(sudo)
    "${admin[@]}" apt-get update -qq
    "${admin[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# build FOLDER SANITIZERS [TARGET…]
build() {
    local folder=$1 sanitizers=$2 options=()
    shift 2
    # A folder keeps what it began with, or everything would be compiled anew.
    [[ -e $folder/CMakeCache.txt ]] || options=(-DTORVAN_BATCHES="${TORVAN_BATCHES:-ON}")
    options+=(-DTORVAN_SANITIZE="$sanitizers" -DTORVAN_STRICT="${TORVAN_STRICT:-OFF}")
    cmake -S . -B "$folder" -G Ninja "${options[@]}" --log-level=WARNING >/dev/null
    if [[ -t 1 ]]; then ninja -C "$folder" "$@"; else ninja --quiet -C "$folder" "$@"; fi
}

# on_polish_desktop FOLDER COMMAND…   runs it as most users do, with a comma in numbers. The folder keeps their language.
on_polish_desktop() {
    local language=$1/pl_PL.UTF-8
    if [[ ! -d $language ]]; then
        localedef -i pl_PL -f UTF-8 "$language.new"
        mv "$language.new" "$language"
    fi
    LOCPATH=$PWD/$1 LC_ALL=pl_PL.UTF-8 TZ=Europe/Warsaw "${@:2}"
}

is_database() { [[ -f $1 && $(head -c 15 "$1" | tr -d '\0') == "SQLite format 3" ]]; }

# The accounts whose programs have the file open; only root sees those of others.
accounts_at() {
    [[ -e $1 ]] || return 0
    { find -L /proc/[0-9]*/fd -maxdepth 1 -samefile "$1" -printf '%h\n' 2>/dev/null || true; } |
        sort -u | { xargs -r stat -c %U 2>/dev/null || true; } | sort -u | paste -sd' '
}

# A company's file belongs to whom its folder belongs to: one person, or the group of its desks.
own_like_folder() {
    local folder mode=600
    folder=$(dirname "$1")
    [[ ! -g $folder ]] || mode=660
    chown --reference="$folder" -- "$@"
    chmod "$mode" -- "$@"
}
