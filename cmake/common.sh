# What ./play, ./check and .ci/run share. Sourced from the top of the repository.

say() { printf '\033[1m%s\033[0m\n' "$*" >&2; }

# quietly LOG COMMAND...: shows the command's output only when it fails.
quietly() {
    local log=$1
    shift
    mkdir -p "$(dirname "$log")"
    "$@" >"$log" 2>&1 || { tail -n 60 "$log" >&2; say "Failed: $* (all of it is in $log)"; exit 1; }
}

# install_missing SECTION...: the packages of these sections of packages.txt.
install_missing() {
    local wanted missing as_root=()
    wanted=$(awk -v sections=" $* " '/^#/ { next }
        /^\[/ { on = index(sections, " " substr($1, 2, length($1) - 2) " "); next }
        on { for (i = 1; i <= NF; i++) print $i }' packages.txt)
    missing=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' |
        grep -vxFf - <(echo "$wanted") | xargs) || true
    [ -n "$missing" ] || return 0

    say "Installing with apt, which takes a few minutes: $missing"
    [ "$(id -u)" = 0 ] || { as_root=(sudo); sudo -v; }
    quietly build/apt.log update_packages "${as_root[@]}"
    quietly build/apt.log "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get -o DPkg::Lock::Timeout=600 install -y --no-install-recommends $missing
}

# update_packages [sudo]: waits for another apt, as on a machine that has just started; "update" has no option for it.
update_packages() {
    local output
    for _ in {1..120}; do
        output=$("$@" env LC_ALL=C apt-get update 2>&1) && return
        [[ $output == *"Could not get lock"* ]] || break
        sleep 5
    done
    echo "$output"
    return 1
}

# build PRESET TARGET...
build() {
    local preset=$1 cache=build/$1/CMakeCache.txt lock
    shift
    mkdir -p build
    exec {lock}>"build/$preset.lock"
    flock --nonblock "$lock" || { say "Waiting for another build of build/$preset"; flock "$lock"; }
    # In a folder that was moved or copied, CMake refuses its old cache or goes on with the sources of the old place.
    if [ -f "$cache" ] && ! [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache")" -ef . ]; then
        say "Removing build/$preset, which belongs to another folder"
        rm -rf "build/$preset"
    fi
    # Asked for the tests, configure again: their packages may have come since ./play configured without them.
    if [ ! -f "build/$preset/build.ninja" ] || { [ "$1" = all ] && [ ! -d "build/$preset/tests" ]; }; then
        say "Configuring build/$preset"
        quietly "build/$preset-configure.log" cmake --preset "$preset"
    fi
    say "Building build/$preset"
    if [ -t 2 ]; then
        cmake --build --preset "$preset" --target "$@" >&2
    else
        quietly "build/$preset-build.log" cmake --build --preset "$preset" --target "$@"
    fi
    exec {lock}>&-
}

# run_tests PRESET [CTEST-OPTION...]: prints what fails, and the sum.
run_tests() {
    say "Testing build/$1"
    ctest --preset "$1" -j "$(nproc)" --no-tests=error "${@:2}" | grep -vE '^ +Start +[0-9]+:|\.\.\. +Passed +[0-9.]+ sec$'
}
