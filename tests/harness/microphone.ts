import { type ChildProcess, execFile, spawn } from 'node:child_process'
import { existsSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { eventually } from './norvanta.ts'

const run = promisify(execFile)

/** Whatever is played on the first one, the second one hears. */
const devices = (socket: string) => `
load-module module-native-protocol-unix socket=${socket} auth-anonymous=1
load-module module-null-sink sink_name=room rate=16000 channels=1
load-module module-null-sink sink_name=loudspeaker
set-default-sink loudspeaker
load-module module-remap-source master=room.monitor source_name=microphone source_properties=device.description=Microphone
set-default-source microphone
`

/** A microphone in a quiet room, in which somebody speaks English. */
export class Microphone {
  readonly #folder: string
  readonly #server: ChildProcess

  private constructor(folder: string, server: ChildProcess) {
    this.#folder = folder
    this.#server = server
  }

  static async plugIn(): Promise<Microphone> {
    const folder = mkdtempSync(join(tmpdir(), 'microphone-'))
    const script = join(folder, 'devices.pa')
    writeFileSync(script, devices(join(folder, 'socket')))
    const server = spawn(
      'pulseaudio',
      ['-n', '--daemonize=no', '--use-pid-file=no', '--exit-idle-time=-1', '--log-level=error', '-F', script],
      { env: { PATH: process.env.PATH, HOME: folder, XDG_RUNTIME_DIR: folder }, stdio: 'ignore' },
    )
    await eventually('A microphone', () => existsSync(join(folder, 'socket')))
    return new Microphone(folder, server)
  }

  /** Tells programs where it is. */
  get env(): { readonly PULSE_SERVER: string } {
    return { PULSE_SERVER: `unix:${join(this.#folder, 'socket')}` }
  }

  /** Settles when the last word has been said. */
  async say(text: string): Promise<void> {
    const file = join(this.#folder, 'speech.wav')
    await run('flite', ['-voice', 'rms', '-t', text, '-o', file])
    await run('paplay', ['--device=room', file], { env: { ...process.env, ...this.env } })
  }

  async isOpen(): Promise<boolean> {
    const { stdout } = await run('pactl', ['list', 'short', 'source-outputs'], {
      env: { ...process.env, ...this.env },
    })
    return stdout.includes('protocol-native')
  }

  unplug(): void {
    this.#server.kill('SIGKILL')
  }
}
