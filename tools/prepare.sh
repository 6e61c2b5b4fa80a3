# Sourced by the scripts beside the README: installs what the machine lacks and builds only what changed.

export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1 MSBUILDDISABLENODEREUSE=1

# Without a desktop session this is unset, and the window system's libraries complain at every start.
export XDG_RUNTIME_DIR=${XDG_RUNTIME_DIR:-${TMPDIR:-/tmp}}

say()  { printf '%s\n' "$*" >&2; }
stop() { say "$*"; exit 1; }

# A library or program that must be there, and the Debian package that brings it.
readonly needed='
libGL.so.1        libgl1
libEGL.so.1       libegl1
libGLX_mesa.so.0  libglx-mesa0
libEGL_mesa.so.0  libegl-mesa0
libX11.so.6       libx11-6
libXext.so.6      libxext6
libXcursor.so.1   libxcursor1
libXi.so.6        libxi6
libXrandr.so.2    libxrandr2
libXss.so.1       libxss1
libxkbcommon.so.0 libxkbcommon0
libfontconfig.so.1 libfontconfig1
ffmpeg            ffmpeg
espeak-ng         espeak-ng
xdg-open          xdg-utils'

missing_packages() {
  local libraries name package
  libraries=$(/sbin/ldconfig -p 2>/dev/null)
  [[ $libraries == *libicuuc.so.* ]] || printf 'libicu '
  while read -r name package; do
    [[ -z $name || $libraries == *"$name "* ]] || command -v "$name" >/dev/null || printf '%s ' "$package"
  done <<<"$needed${also_needed:-}"
}

# Web pages are shown by any of these programs; the lightest is installed where there is none. A page of an edition lies in its folder "pages".
want_browser() {
  command -v chromium-headless-shell chromium chromium-browser google-chrome google-chrome-stable >/dev/null ||
    also_needed+=$'\nchromium-headless-shell chromium-headless-shell'
}

# has_pages FOLDER: whether that edition has web pages, or any on which it is built. Those passed on the way follow it: they may form a circle.
has_pages() {
  local passed base below
  [[ ! -d $1/pages ]] || return 0
  for passed in "${@:2}"; do [[ ! $passed -ef $1 ]] || return 1; done
  base=$(sed -nE '\%^ *//%!s/.*"basedOn" *: *"([^"]+)".*/\1/p' "$1/configuration.json" 2>/dev/null) && [[ -n $base ]] || return 1
  for below in "editions/$base" "$1/$base" "$1/../$base" "$base"; do
    if [[ -f $below/configuration.json ]]; then has_pages "$below" "$@"; return; fi
  done
  return 1
}

# The culture data's package carries its version in its name.
newest_icu() { apt-cache pkgnames libicu | grep -xE 'libicu[0-9]+' | sort -V | tail -1; }

# Installs missing system packages when this user may; says what to do otherwise.
install_missing() {
  command -v dotnet >/dev/null || stop 'The .NET 10 SDK is missing: see https://dotnet.microsoft.com/download'
  [[ $(uname) == Linux ]] || return 0
  local packages as_root=()
  packages=$(missing_packages)
  [[ -n $packages ]] || return 0
  if ((EUID != 0)); then
    sudo -n true 2>/dev/null || { say "Missing system packages. Please install them: sudo apt install $packages"; return 0; }
    as_root=(sudo -n)
  fi
  command -v apt-get >/dev/null || { say "Missing on this system: $packages"; return 0; }
  say "Installing $packages"
  "${as_root[@]}" apt-get update -qq &&
    packages=${packages/libicu /$(newest_icu) } &&
    DEBIAN_FRONTEND=noninteractive "${as_root[@]}" apt-get install -qq -y --no-install-recommends $packages >/dev/null ||
    say "Could not install everything; going on without."
}

# build PROJECT [publish]: compiles it and what it stands on, if a source is newer than the last build.
# Published programs are compiled down to machine code, so that no view waits for it when it first opens.
build() {
  local project=$1 how=${2:-build} stamp=artifacts/built/${1//\//.}.${2:-build} log
  if is_built; then return; fi
  say 'Building…'
  mkdir -p "${stamp%/*}"
  # Copies that are started at once take turns; whoever has waited finds it built. The compiler may outlive its turn.
  {
    flock 9
    if is_built; then return; fi
    touch "$stamp.new"
    log=$(dotnet "$how" "$project" -c Release -v quiet -clp:NoSummary 2>&1 9>&-) || { rm "$stamp.new"; stop "$(sed -nE 's/ \[[^]]*\]$//; /(error|MSB)/p' <<<"$log" | sort -u)"; }
    mv "$stamp.new" "$stamp"
  } 9>artifacts/built/turn
}

# Within build: whether no source is newer than the last one.
is_built() { [[ -e $stamp && -z $(find "$project" src Directory.* -newer "$stamp" -print -quit) ]]; }

# begin PROJECT PROGRAM ARGUMENTS…: builds the project and becomes its program, in the folder where the person is.
begin() {
  local project=$1 program=$PWD/artifacts/bin/${1##*/}/release/$2
  shift 2
  install_missing
  build "$project"
  cd "$from"
  exec "$program" "$@"
}
