import { spawn } from 'node:child_process'
import { once } from 'node:events'
import type { Readable } from 'node:stream'

/** With which Windows minimises and maximises the window in front. */
const windowKeys = [
  '<keybind key="W-Down"><action name="Iconify"/></keybind>',
  '<keybind key="W-Up"><action name="Maximize"/></keybind>',
].join('')

/**
 * Starts a screen, a window manager and a message bus that live exactly as long as this process: the shell
 * waits on a pipe that only we hold open, so they end even when we are killed, and they end with the shell
 * too. The bus learns the screen's name, or the accessibility buses of two screens would share one socket. What its
 * services are set to is nobody's own setting, and goes with them. Programs that begin show what is in their windows
 * only where that is switched on by then.
 * The shell's own process id numbers the screen: where Xvfb picks the number itself, a screen that is just
 * ending can delete the socket of a new one that took over its number. It isn't reset when nobody uses it any
 * more: a program that only has a look at it would take along the window manager that is just beginning. Nobody
 * hears of the screen before the window manager works: what a window asks of it earlier, such as the keyboard,
 * would reach nobody.
 */
const script = `
exec 3>&1 1>&2
trap '' INT HUP PIPE
dir=$(mktemp -d)
finish() { trap - EXIT; kill $wm $bus $x; wait; rm -r "$dir"; exit; }
trap finish TERM EXIT
mkfifo "$dir/number" "$dir/bus" "$dir/manager"
tied=$(command -v setpriv) && tied="$tied --pdeathsig TERM"
$tied Xvfb ":$((100 + $$ % 50000))" -displayfd 4 -screen 0 1920x1080x24 -nolisten tcp -noreset 4>"$dir/number" 3>&- 2>/dev/null & x=$!
read -r number <"$dir/number" || exit
export DISPLAY=":$number"
GSETTINGS_BACKEND=memory $tied dbus-daemon --session --nofork --print-address=5 5>"$dir/bus" 3>&- 2>/dev/null & bus=$!
read -r address <"$dir/bus" || exit
export DBUS_SESSION_BUS_ADDRESS="$address"
dbus-send --session --print-reply --dest=org.a11y.Bus /org/a11y/bus org.freedesktop.DBus.Properties.Set \\
  string:org.a11y.Status string:IsEnabled variant:boolean:true >/dev/null 2>&1 & shown=$!
sed 's|</keyboard>|${windowKeys}&|' /etc/xdg/openbox/rc.xml >"$dir/rc.xml"
begin="sh -c 'echo >\\$0' '$dir/manager'"
$tied openbox --config-file "$dir/rc.xml" --startup "$begin" 3>&- 6>"$dir/manager" >/dev/null 2>&1 & wm=$!
read -r begun <"$dir/manager" || exit
wait $shown
echo "$DISPLAY $address" >&3
exec 3>&-
read -r end
`

export interface VirtualScreen {
  readonly display: string
  readonly bus: string
}

export const startScreen = async (): Promise<VirtualScreen> => {
  const guard = spawn('/bin/sh', ['-c', script], { stdio: ['pipe', 'pipe', 'ignore'], detached: true })
  guard.unref()
  const output = guard.stdout as Readable & { unref(): void }
  const [line] = (await Promise.race([
    once(output, 'data'),
    once(guard, 'exit').then(() => {
      throw new Error('No screen could be started: Xvfb, openbox and dbus-daemon are needed')
    }),
  ])) as [Buffer]
  output.unref()
  ;(guard.stdin as unknown as { unref(): void }).unref()
  const [display = '', bus = ''] = line.toString().trim().split(' ')
  return { display, bus }
}
