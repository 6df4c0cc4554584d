#!/bin/sh
# Tests the real program, mostly by letting it play days: play_days.sh PROGRAM CASE [FIRST_DAY].
# The cases are the functions at the end.
set -eu
program=$1
tools=$(dirname "$(readlink -f "$0")")/../../tools
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"

fail() {
  echo "FAILED: $*"
  exit 1
}

# run EXIT_CODE ARGUMENTS...: runs the game, expects this exit code, and keeps the output in `out` and `err`.
run() {
  wanted=$1 code=0
  shift
  "$program" --headless "$@" >out 2>err || code=$?
  cat out err
  [ "$code" = "$wanted" ] || fail "exit code $code instead of $wanted"
}

# play DATA DAYS [ARGUMENTS...]: plays DAYS days and adds the printed lines to DATA.days and DATA.stories.
play() {
  data=$1 days=$2
  shift 2
  run 0 --data "$data" --play-days "$days" "$@"
  ! grep -q '^error: ' err || fail "there are error lines"
  grep -v '^story ' out >>"$data.days"
  sed -n 's/^story \(.*\) played$/\1/p' out >>"$data.stories"
}

# check_four_days FIRST_DAY: checks the lines in save.days. The player must have begun without gold.
check_four_days() {
  [ "$(wc -l <save.days)" = 4 ] || fail "not one line a day"
  day=$1 gold=0 before=
  [ "$day" -lt 4 ] || gold=400 # by then the first task is done, and its reward can't be refused
  while read -r line; do
    echo "$line" | grep -Eq "^day $day [^ ]+ finished at [0-9]+ % after [0-9]+\.[0-9] s, gold $gold -> [0-9]+\$" ||
      fail "day $day, beginning with $gold gold, reads: $line"
    pay=$((${line##* } - gold))
    [ "$pay" -gt 0 ] || fail "day $day paid nothing"
    : "${before:=$pay}"
    [ "$1" -lt 13 ] || [ $((2 * pay <= 3 * before && 2 * before <= 3 * pay)) = 1 ] ||
      fail "day $day pays $pay after $before"
    seconds=${line##* after }
    [ "${seconds%%.*}" -lt 180 ] || fail "day $day is too long"
    day=$((day + 1)) gold=${line##* } before=$pay
  done <save.days
}

# Plays three days, and a fourth after a new launch.
alone() {
  mkdir save
  [ "$1" = 1 ] || echo "{\"Player\": {\"chapter\": $1}}" >save/save.json
  play save 3
  play save 1
  check_four_days "$1"
  [ "$1" != 1 ] || [ "$(head -4 save.stories | xargs)" = "1 2 3 4" ] || fail "the first stories weren't all played"
}

with_the_party() {
  mkdir save
  echo "{\"Player\": {\"chapter\": $1, \"petList\": [101, 102, 103]},
    \"StaffSaveData\": {\"Key_Staff_Role_Friends\": [1]}}" >save/save.json
  play save 4
  check_four_days "$1"
}

# Plays a whole career, from the first minute to the furnished farm.
career() {
  run 0 --data save --career --play-days 70
  ! grep -q '^error: ' err || fail "there are error lines"
  tasks=$tools/../content/Assets/Greenhold/tables/任务表.csv
  last=$(tail -n 1 "$tasks" | cut -d, -f1) # the last task stays open for ever
  stories=$((4 + $(sed 1d "$tasks" | cut -d, -f16 | grep -c .)))
  [ "$(sed -n 's/^task \(.*\) done$/\1/p' out | xargs)" = "$(seq $((last - 1)) | xargs)" ] ||
    fail "70 days weren't enough for all tasks, or they came in another order"
  [ "$(grep -c '^story ' out)" = $stories ] && [ "$(grep '^story ' out | sort -u | wc -l)" = $stories ] ||
    fail "not every story once"
}

# Plays 34 days on the map: both cities, and then days that repeat.
on_the_map() {
  play save 34 --scene WorldScene
  [ "$(cut -d' ' -f2 save.days | xargs)" = "$(seq 34 | xargs)" ] || fail "not every day in its turn"
}

# Plays days from the map and from the house in turn. The last day of a city is played from the house, and the map
# must notice that.
one_save_serves_both_hubs() {
  mkdir save
  echo '{"Player": {"chapter": 15}}' >save/save.json
  for first_scene in WorldScene LoadingScene WorldScene LoadingScene; do
    play save 1 --scene $first_scene
  done
  [ "$(cut -d' ' -f2 save.days | xargs)" = "15 16 17 18" ] || fail "not every day in its turn"
  sed 's/.*gold //; s/ -> /\n/' save.days | sort -nc || fail "gold is lost between the hubs"
}

equal_runs_give_equal_results() {
  play one 2
  play other 2
  diff one.days other.days || fail "the days differ"
  # The ids of an installation are the one thing that must differ.
  diff -I '"checksum"' -I '"Orb\.' -I '"Analytics\.PlayerId"' one/save.json other/save.json || fail "the saves differ"

  # With a player's own save, the clock continues from the last save, or from now if that save is dated in the future.
  for last in 1770000000 9999999999; do
    echo "{\"Player\": {\"lastPlayTimeStamp\": $last}}" >one/save.json
    now=$(date +%s)
    run 0 --data one --after 2
    ended=$(sed -n 's/.*"lastPlayTimeStamp": *\([0-9]*\).*/\1/p' one/save.json)
    waited=$((ended - (last < now ? last : now)))
    [ "$waited" -ge 2 ] && [ "$waited" -lt 60 ] || fail "from $last it came to $ended"
  done
}

says_where_it_is_stuck() {
  run 1 --data save --play-days 1 --scene Look_Room
  grep -q '^error: Stuck in Look_Room: .*Play button' err || fail "it doesn't say where"
  [ ! -s out ] || fail "it reports a day"
}

fails_when_nothing_is_written() {
  : >file
  run 1 --data file --play-days 1
  grep -q '^error: Save: file cannot be opened' err || fail "it doesn't say that it can't save"
  [ ! -s out ] || fail "a day is played for nothing"
  play full 1
  mkdir -p full/save.json.next/taken # a folder in the way of the file that the game writes first
  run 1 --data full --play-days 1
  grep -q '^error: Save: .*tried again' err || fail "it doesn't say that the write has failed"
  run 1 --data save --after 0 --size 18x32 --shot /dev/full
  grep -q '^error: The picture /dev/full' err || fail "it doesn't say that the picture is lost"
  run 1 --data save --after 5 --record /dev/full
  grep -q '^error: The recording /dev/full' err || fail "it doesn't say that the recording is lost"
  run 1 --data save --after 5 --stage file
  grep -q '^error: The picture file/' err || fail "it doesn't say that the pictures are lost"
}

refuses_a_second_game() {
  play save 1
  cp save/save.json before
  exec 9<save
  flock 9 # as a running game does
  run 1 --data save --play-days 1
  grep -q '^error: Save: another running game uses' err || fail "it doesn't say why"
  [ ! -s out ] && cmp before save/save.json || fail "the second game has played"
  exec 9<&-
  play save 1
}

# Builds twice at once, like ./run and ./test --quick. Each leaves a process running, as a compiler cache may.
builds_take_turns() {
  . "$tools/prepare.sh"
  mkdir bin
  echo 'mkdir -p build-play/CMakeFiles; touch build-play/build.ninja build-play/CMakeFiles/rules.ninja' >bin/cmake
  echo 'echo begins >>log; sleep 0.3; echo ends >>log; sleep 30 >/dev/null 2>&1 &' >bin/ninja
  chmod +x bin/*
  PATH=$PWD/bin:$PATH
  began=$(date +%s)
  build play greenhold &
  build play greenhold
  wait
  [ "$(xargs <log)" = "begins ends begins ends" ] || fail "they ran into each other: $(xargs <log)"
  [ $(($(date +%s) - began)) -lt 20 ] || fail "the second one waited for what the first had left running"
}

# When an editor fails to configure a folder, cmake removes rules.ninja and leaves build.ninja behind.
repairs_a_broken_build_folder() {
  . "$tools/prepare.sh"
  mkdir -p bin build-play/CMakeFiles
  echo 'echo again >>log; touch build-play/build.ninja build-play/CMakeFiles/rules.ninja' >bin/cmake
  echo : >bin/ninja
  chmod +x bin/*
  PATH=$PWD/bin:$PATH
  echo "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" >build-play/CMakeCache.txt
  touch build-play/build.ninja
  build play greenhold
  [ -f log ] || fail "it builds in a broken folder"
  build play greenhold
  [ "$(xargs <log)" = again ] || fail "it sets up a folder that already works"
}

"$2" "${3:-}"
