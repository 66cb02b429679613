import { type ChildProcess, execFile, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { eventually } from '../norvanta.ts'

const run = promisify(execFile)

/** Hears whatever is played in the room. */
const microphone = (name: string) => [
  'module-remap-source',
  'master=room.monitor',
  `source_name=${name}`,
  `source_properties=device.description=${name}`,
]

const devices = (folder: string) => `
load-module module-native-protocol-unix socket=${join(folder, 'socket')} auth-anonymous=1
load-module module-cli-protocol-unix socket=${join(folder, 'commands')}
load-module module-null-sink sink_name=room rate=16000 channels=1
load-module module-null-sink sink_name=loudspeaker
set-default-sink loudspeaker
load-module ${microphone('Microphone').join(' ')}
`

/**
 * The sound server works ahead of everything else, and would be ended for that when a busy machine has kept it
 * waiting. When it shares memory with programs it now and then miscounts what they have given back, and aborts.
 */
const soundSettings = `
daemonize = no
use-pid-file = no
exit-idle-time = -1
log-level = error
rlimit-rttime = -1
enable-shm = no
`

/** A quiet room with a microphone, in which somebody speaks English. */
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
    writeFileSync(script, devices(folder))
    const settings = join(folder, 'daemon.conf')
    writeFileSync(settings, soundSettings)
    // Whoever runs the tests may be killed, and it would go on ahead of everything else.
    const server = spawn('setpriv', ['--pdeathsig', 'KILL', 'pulseaudio', '-n', '-F', script], {
      env: { PATH: process.env.PATH, HOME: folder, XDG_RUNTIME_DIR: folder, PULSE_CONFIG: settings },
      stdio: 'ignore',
    })
    await eventually('A microphone', () => existsSync(join(folder, 'socket')))
    return new Microphone(folder, server)
  }

  /** Plugs in another one, in the same room. The system prefers the first, whose name is "Microphone". */
  async connect(name: string): Promise<void> {
    await this.#control('load-module', ...microphone(name))
  }

  /** Unplugs the microphone. Who listens on it is told by silence, which takes browsers some seconds. */
  async pullOut(name: string): Promise<void> {
    const [source] = await this.#find('sources', (line) => line[1] === name)
    const listeners = await this.#find('source-outputs', (line) => line[1] === source)
    const [module = ''] = await this.#find('modules', ([, , given = '']) =>
      given.includes(`source_name=${name} `),
    )
    await this.#control('unload-module', module)
    // The sound system would have them listen to something else, without a word.
    const commands = connect(join(this.#folder, 'commands'))
    commands.end(listeners.map((id) => `kill-source-output ${id}\n`).join(''))
    await once(commands, 'close')
  }

  /** Tells programs where it is. */
  get env(): { readonly PULSE_SERVER: string } {
    return { PULSE_SERVER: `unix:${join(this.#folder, 'socket')}` }
  }

  /** Settles when the last word has been said, by one of the voices of `flite`. */
  async say(text: string, voice = 'rms'): Promise<void> {
    const file = join(this.#folder, 'speech.wav')
    await run('flite', ['-voice', voice, '-t', text, '-o', file])
    await run('paplay', ['--device=room', file], { env: { ...process.env, ...this.env } })
  }

  async isOpen(): Promise<boolean> {
    return (await this.#control('list', 'short', 'source-outputs')).includes('protocol-native')
  }

  /** The ids of what is there now, by their line in the sound system's lists. */
  async #find(kind: string, isWanted: (line: readonly string[]) => boolean): Promise<string[]> {
    const lines = (await this.#control('list', 'short', kind)).split('\n').map((line) => line.split('\t'))
    return lines.filter(isWanted).map(([id = '']) => id)
  }

  async #control(...args: string[]): Promise<string> {
    const { stdout } = await run('pactl', args, { env: { ...process.env, ...this.env } })
    return stdout
  }

  unplug(): void {
    this.#server.kill('SIGKILL')
  }
}
