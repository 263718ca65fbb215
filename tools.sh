# Shared by ./run and ./test.

# Installs those of packages.txt that are missing.
install_packages() {
    local missing=() package admin=()
    while read -r package; do
        [[ $(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null) == installed ]] || missing+=("$package")
    done < packages.txt
    ((${#missing[@]})) || return 0
    echo "Instaluję brakujące pakiety: ${missing[*]}"
    ((EUID == 0)) || admin=(sudo)
    "${admin[@]}" apt-get update -qq
    "${admin[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# build FOLDER SANITIZERS [TARGET…]
build() {
    local folder=$1 sanitizers=$2
    shift 2
    cmake -S . -B "$folder" -G Ninja -DTORVAN_SANITIZE="$sanitizers" -DTORVAN_STRICT="${TORVAN_STRICT:-OFF}" --log-level=WARNING >/dev/null
    if [[ -t 1 ]]; then ninja -C "$folder" "$@"; else ninja --quiet -C "$folder" "$@"; fi
}
