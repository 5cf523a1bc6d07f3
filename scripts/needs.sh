# Sourced by ./test and ./play: finds what they need, installs it where it may, and otherwise says what to install.

need_dotnet() {
    # What is built looks for the runtime in the system's own folder only, but it may be anywhere that `dotnet` is.
    DOTNET_ROOT=$(dotnet --list-runtimes 2>/dev/null | sed -n 's|^Microsoft.NETCore.App 10\..*\[\(.*\)[/\\]shared.*|\1|p' | tail -n 1) || true
    if [ -z "$DOTNET_ROOT" ]; then
        echo "The .NET 10 SDK is missing. Install it from https://dotnet.microsoft.com/download and try again." >&2
        exit 1
    fi
    export DOTNET_ROOT
}

# Each argument is package:thing, where thing is a command or a shared library.
need_packages() {
    [ "$(uname -s)" = Linux ] || return 0
    local pair thing libraries missing=()
    libraries=$(ldconfig -p 2>/dev/null || /sbin/ldconfig -p 2>/dev/null) || true
    for pair in "$@"; do
        thing=${pair#*:}
        command -v "$thing" >/dev/null || [[ $libraries == *"$thing "* ]] || missing+=("${pair%%:*}")
    done
    [ ${#missing[@]} -gt 0 ] || return 0
    if command -v apt-get >/dev/null && [ "$(id -u)" -eq 0 ]; then
        echo "Installing ${missing[*]}"
        local log
        log=$(mktemp)
        if ! { apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"; } >"$log" 2>&1; then
            cat "$log" >&2
            exit 1
        fi
        rm -f "$log"
    else
        echo "Some system packages are missing. On Debian or Ubuntu, install them with:" >&2
        echo "    sudo apt-get install ${missing[*]}" >&2
        exit 1
    fi
}

need_screen() {
    [ "$(uname -s)" = Linux ] || return 0
    if [ -z "${DISPLAY:-}${WAYLAND_DISPLAY:-}" ]; then
        echo "There is no screen to open a window on. A virtual one will do: install xvfb and xauth, then" >&2
        echo "    xvfb-run ./play" >&2
        exit 1
    fi
}
