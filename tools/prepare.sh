# Functions for ./run, ./test and some tools. Call `build` in the clone's top folder.

# Ubuntu 24.04 and its derivatives have nothing newer than clang 19. CMakeLists.txt looks for the same two versions.
if grep -qs '^UBUNTU_CODENAME=noble' /etc/os-release; then CLANG=19; else CLANG=22; fi

PACKAGES="clang-$CLANG libclang-rt-$CLANG-dev llvm-$CLANG clang-format-$CLANG cmake ninja-build ccache mold pkg-config
  libsdl2-dev libgles-dev libegl-dev libegl-mesa0 libgl1-mesa-dri libbullet-dev librecast-dev libglm-dev
  libopenal-dev libstb-dev libfreetype-dev fonts-wqy-microhei libimgui-dev nlohmann-json3-dev
  libcurl4-openssl-dev ca-certificates zlib1g-dev libmpg123-dev
  libgtest-dev libgmock-dev libbenchmark-dev libcpp-httplib-dev libssl-dev"
# Gives the window a title bar on GNOME. The game runs without it, so it is only installed along with other packages.
EXTRAS=libdecor-0-plugin-1-cairo

say() { echo "greenhold: $*" >&2; }
fail() {
  say "$*"
  exit 1
}

install_missing() {
  command -v dpkg-query >/dev/null ||
    fail "this script needs Debian or Ubuntu. On other systems, install distrobox, then run:
  distrobox create --name greenhold --image debian:stable
  distrobox enter greenhold -- $0"
  have=" $(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $PACKAGES 2>/dev/null |
    sed -n 's/^installed //p' | tr '\n' ' ')"
  missing=''
  for package in $PACKAGES; do
    case $have in *" $package "*) ;; *) missing="$missing $package" ;; esac
  done
  [ -n "$missing" ] || return 0

  missing="$missing $EXTRAS"
  say "installing$missing
(this takes a few minutes, or longer if the system is installing updates)"
  as_root=''
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null && sudo true 2>/dev/null ||
      fail "you need root rights to install packages; ask an administrator to run: apt-get install$missing"
    as_root=sudo
  fi
  log=$(mktemp)
  for second in $(seq 60); do # a machine that has just started may have locked the package lists
    $as_root apt-get update >"$log" 2>&1 && break # if it fails, the existing lists may be good enough
    grep -q lists/lock "$log" || break
    sleep 1
  done
  $as_root env DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=600 \
    install -y --no-install-recommends $missing >>"$log" 2>&1 ||
    fail "installing failed: $(grep '^E:' "$log" | tail -n 1) (full log: $log)"
  rm -f "$log"
}

# build PRESET TARGET... Only one build runs in a folder at a time; others wait.
build() (
  preset=$1
  folder=build-$1
  shift
  if ! mkdir -p "$folder" 2>/dev/null || [ ! -w "$folder" ]; then
    for target; do
      [ -x "$folder/$target" ] || fail "can't build $target: $PWD is read-only"
    done
    say "$PWD is read-only; using the existing build"
    return 0
  fi
  exec 9<"$folder" # the lock; closed for cmake and ninja, as a process they leave running would keep it
  flock -n 9 || {
    say "waiting for another build in $folder"
    flock 9
  }
  home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
  # Set the folder up if it is new, the clone has moved, or an editor's attempt to configure it has failed.
  if [ ! -f "$folder/build.ninja" ] || [ ! -f "$folder/CMakeFiles/rules.ninja" ] || [ ! "$home" -ef . ]; then
    say "setting up $folder; the first build takes a few minutes"
    rm -f "$folder/build.ninja"
    cmake --fresh --preset "$preset" >"$folder/setup.log" 2>&1 9<&- || fail "setting up the build failed; see $folder/setup.log"
  fi
  say "building"
  ninja -C "$folder" ${JOBS:+-j"$JOBS"} "$@" >&2 9<&- || fail "the build failed; see above"
)
