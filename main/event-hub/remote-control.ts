import type { SignalRConnectionService } from '#main/shell/hub-connection'
import type { WebRTCPeerManager } from '#main/shell/peers'
import type { UserDeviceProfile } from '#shared/devices'
import type { AccountRecords } from './account-records.ts'

interface RemoteControlParts {
  readonly hub: Pick<SignalRConnectionService, 'connect' | 'silence' | 'disconnect'>
  readonly peers: Pick<WebRTCPeerManager, 'disconnectAll'>
  readonly records: Pick<AccountRecords, 'profileOfThisComputer'>
}

/** Whether other devices may steer this computer. */
export class RemoteControl {
  readonly #parts: RemoteControlParts
  #isAllowed = false

  constructor(parts: RemoteControlParts) {
    this.#parts = parts
  }

  get isAllowed(): boolean {
    return this.#isAllowed
  }

  /** What their commands run against. */
  get currentProfile(): UserDeviceProfile | null {
    return this.#isAllowed ? this.#parts.records.profileOfThisComputer : null
  }

  /** The token is that of this computer's device. */
  allow(token: string): void {
    this.#isAllowed = true
    this.#parts.hub.connect(token)
  }

  /** From here on nothing that another device says has any effect, however it comes. */
  stop(): void {
    this.#isAllowed = false
    this.#parts.hub.silence()
    this.#parts.peers.disconnectAll()
  }

  async disconnect(): Promise<void> {
    this.stop()
    await this.#parts.hub.disconnect()
  }
}
