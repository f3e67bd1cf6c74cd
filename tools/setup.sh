# Shared by ./play, ./test and .ci/run: what a fresh Debian machine lacks, then the build.

say() { printf '\n\033[1m%s\033[0m\n' "$*"; }

# What root makes in somebody's folder belongs to its owner: else he couldn't build or play there any more.
leave_to_owner() {
	[ -O . ] || chown -Rh --reference=. .dev build* 2>/dev/null || true
}

# Few programs that fail on a full disk say so, or which one it is.
at_end() {
	local code=$?
	leave_to_owner
	[ $code -ne 0 ] || return 0
	df -BM --output=avail,target . ~ "${mine:-.}" "${data:-.}" "${TMPDIR:-/tmp}" 2>/dev/null | sed 1d | sort -u |
		while read -r left disk; do
			[ "${left%M}" -ge 50 ] || echo "The disk of $disk is full: ${left%M} MB are left." >&2
		done
}
trap at_end EXIT

# Those of packages.txt, and others by name. Asks for the administrator's rights only when something is missing.
install_packages() {
	local wanted missing=() as_root=()
	wanted="$(sed 's/#.*//' packages.txt) $*"
	for package in $wanted; do
		dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
	done
	[ ${#missing[@]} -eq 0 ] && return
	say "Installing ${#missing[@]} packages: ${missing[*]}"
	if [ "$(id -u)" -ne 0 ]; then
		if ! command -v sudo >/dev/null; then
			echo "Please install them as root: apt-get install ${missing[*]}" >&2
			exit 1
		fi
		as_root=(sudo)
	fi
	"${as_root[@]}" apt-get update -q
	"${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends "${missing[@]}"
}

# build FOLDER "CMake options" [target ...]
build() {
	local folder=$1 options=$2
	shift 2
	export CCACHE_SLOPPINESS=${CCACHE_SLOPPINESS-pch_defines,time_macros}
	export CCACHE_DEPEND=${CCACHE_DEPEND-1}  # what it doesn't know yet isn't preprocessed a second time
	say "Building in $folder"
	# One that was moved or copied here remembers where it was made.
	local made
	made=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null) || true
	[ -z "$made" ] || { [ "$made" -ef . ] && [ -f "$folder/build.ninja" ]; } || rm -rf "$folder/CMakeCache.txt" "$folder/CMakeFiles"
	# shellcheck disable=SC2086
	cmake -S . -B "$folder" -G Ninja $options >"$folder.log" 2>&1 || { cat "$folder.log" >&2; rm "$folder.log"; exit 1; }
	rm "$folder.log"
	cmake --build "$folder" ${1:+--target "$@"}
}

# Some tests wait for real sockets, so on a busy machine one may need a second try.
run_tests() {
	local folder=$1
	shift
	say "Testing in $folder"
	(cd "$folder" && ctest -j"$(nproc)" --output-on-failure --repeat until-pass:2 "$@")
}
