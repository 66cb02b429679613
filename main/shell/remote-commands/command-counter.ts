import { createLogger } from '#main/shell/lib'
import type { CommandRoad, VoiceCommandOutcome } from '#shared/remote-control'

const logger = createLogger('[CommandRoad]:')

/**
 * The end of the road while no command engine is there to act: it counts what arrives and logs its type,
 * never its content. Tests and measurements read it here.
 */
export class CommandCounter implements CommandRoad {
  readonly arrived = { command: 0, macro: 0, text: 0 }

  async tryCommandV2(): Promise<VoiceCommandOutcome> {
    this.#count('command')
    return { addToVoiceChain: false, command: '' }
  }

  tryCommandMacro(): boolean {
    this.#count('macro')
    return false
  }

  type(): void {
    this.#count('text')
  }

  #count(type: keyof CommandCounter['arrived']): void {
    this.arrived[type]++
    logger.info(`${type} ${this.arrived[type]}`)
  }
}
