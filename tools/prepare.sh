# What ./run and ./test share: install what is missing, then build. Sourced, from the clone's top folder.

# Ubuntu 24.04, and what is made from it, has no newer one.
if grep -qs '^UBUNTU_CODENAME=noble' /etc/os-release; then CLANG=19; else CLANG=22; fi
export CLANG

PACKAGES="clang-$CLANG libclang-rt-$CLANG-dev llvm-$CLANG clang-format-$CLANG cmake ninja-build ccache mold pkg-config
  libsdl2-dev libgles-dev libegl-dev libegl-mesa0 libgl1-mesa-dri libbullet-dev librecast-dev libglm-dev
  libopenal-dev libstb-dev libfreetype-dev fonts-wqy-microhei libimgui-dev nlohmann-json3-dev
  libcurl4-openssl-dev ca-certificates zlib1g-dev libmpg123-dev
  libgtest-dev libgmock-dev libbenchmark-dev libcpp-httplib-dev libssl-dev"

say() { echo "greenhold: $*" >&2; }
fail() {
  say "$*"
  exit 1
}

install_missing() {
  command -v dpkg-query >/dev/null ||
    fail "this needs the packages of Debian or Ubuntu. Elsewhere install distrobox, then:
  distrobox create --name greenhold --image debian:stable
  distrobox enter greenhold -- $0"
  have=" $(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $PACKAGES 2>/dev/null |
    sed -n 's/^installed //p' | tr '\n' ' ')"
  missing=''
  for package in $PACKAGES; do
    case $have in *" $package "*) ;; *) missing="$missing $package" ;; esac
  done
  [ -n "$missing" ] || return 0

  say "installing$missing
(this takes some minutes, and longer while the system installs updates of its own)"
  as_root=''
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null && sudo true 2>/dev/null ||
      fail "no right to install; have an administrator run: apt-get install$missing"
    as_root=sudo
  fi
  log=$(mktemp)
  for second in $(seq 60); do # a machine that has just started may hold the lists
    $as_root apt-get update >"$log" 2>&1 && break # if it fails, the lists at hand may do
    grep -q lists/lock "$log" || break
    sleep 1
  done
  $as_root env DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=600 \
    install -y --no-install-recommends $missing >>"$log" 2>&1 ||
    fail "installing failed: $(grep '^E:' "$log" | tail -n 1) (all of it in $log)"
  rm -f "$log"
}

# build PRESET TARGET... One at a time in a folder: a second one waits.
build() (
  preset=$1
  folder=build-$1
  shift
  if ! mkdir -p "$folder" 2>/dev/null || [ ! -w "$folder" ]; then
    for target; do
      [ -x "$folder/$target" ] || fail "nothing can be written in $PWD, and $target isn't built there"
    done
    say "nothing can be written in $PWD; using what is built there"
    return 0
  fi
  exec 9<"$folder" # the lock; what a build may leave running, such as a compiler cache, is started without it
  flock -n 9 || {
    say "waiting for another build in $folder"
    flock 9
  }
  home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
  if [ ! -f "$folder/build.ninja" ] || [ ! "$home" -ef . ]; then # new here, or moved
    say "setting up $folder; the first build takes a few minutes"
    rm -f "$folder/build.ninja"
    cmake --fresh --preset "$preset" >"$folder/setup.log" 2>&1 9<&- || fail "setting up failed, see $folder/setup.log"
  fi
  say "building"
  ninja -C "$folder" ${JOBS:+-j"$JOBS"} "$@" >&2 9<&- || fail "the build failed, see above"
)
