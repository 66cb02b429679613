import { createLogger, reportProblem } from '#main/shell/lib'
import type { Macro, UserDeviceProfile } from '#shared/devices'
import type { CommandRoad, PeerMessage } from '#shared/remote-control'

const logger = createLogger('[CommandRoad]:')

/** Hands what another device asks for to the command engine, as its remote entries expect it. */
export class RemoteCommands {
  readonly #road: CommandRoad
  readonly #device: { readonly currentProfile: UserDeviceProfile | null }
  readonly #arrived = { command: 0, macro: 0, text: 0 }

  constructor(road: CommandRoad, device: { readonly currentProfile: UserDeviceProfile | null }) {
    this.#road = road
    this.#device = device
  }

  /** Without a profile there is nothing that a command could mean. */
  runCommand(command: string): void {
    const { currentProfile } = this.#device
    if (!currentProfile) return
    this.#note('command')
    this.#road.tryCommandV2(command, currentProfile, true, false).catch((error: unknown) => {
      reportProblem({ message: 'A command from another device failed', error })
    })
  }

  runMacro(command: string, macro: Macro): void {
    this.#note('macro')
    this.#road.tryCommandMacro(command, macro, true)
  }

  typeText(text: string): void {
    this.#note('text')
    this.#road.type(text, false)
  }

  /** What a peer sent over its own connection. */
  run(message: PeerMessage): void {
    if (message.type === 'command') this.runCommand(message.command)
    else this.runMacro(message.command, message.macro)
  }

  /** That something came, never what. */
  #note(type: 'command' | 'macro' | 'text'): void {
    this.#arrived[type]++
    logger.info(`${type} ${this.#arrived[type]}`)
  }
}
