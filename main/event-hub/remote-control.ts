import type { SignalRConnectionService } from '#main/shell/hub-connection'
import type { WebRTCPeerManager } from '#main/shell/peers'
import type { UserDeviceProfile } from '#shared/devices'
import { type Clock, systemClock } from '#shared/lib'
import type { AccountRecords } from './account/index.ts'

interface RemoteControlParts {
  readonly hub: Pick<SignalRConnectionService, 'connect' | 'silence' | 'disconnect'>
  readonly peers: Pick<WebRTCPeerManager, 'disconnectAll'>
  readonly records: Pick<AccountRecords, 'profileOfThisComputer' | 'isComputerKnown'>
  readonly clock?: Clock
}

/** The windows tell which device this computer is right after its token; without a device it goes on too. */
const DEVICE_LIMIT_MS = 10_000

/** Whether other devices may steer this computer. */
export class RemoteControl {
  readonly #parts: RemoteControlParts
  #isAllowed = false
  #stopWaiting = () => {}
  #connect = () => {}

  constructor(parts: RemoteControlParts) {
    this.#parts = parts
  }

  get isAllowed(): boolean {
    return this.#isAllowed
  }

  /** The profile that commands of other devices run against. */
  get currentProfile(): UserDeviceProfile | null {
    return this.#isAllowed ? this.#parts.records.profileOfThisComputer : null
  }

  /** The token is that of this computer's device. */
  allow(token: string): void {
    const { hub, records, clock = systemClock } = this.#parts
    this.#isAllowed = true
    this.#stopWaiting()
    this.#connect = () => {
      this.#stopWaiting()
      hub.connect(token)
    }
    // Once the hub knows of us commands come, and without the device's profile they would be lost.
    if (records.isComputerKnown) this.#connect()
    else this.#stopWaiting = clock.after(DEVICE_LIMIT_MS, this.#connect)
  }

  /** The records hold this computer's device from now on. */
  computerKnown(): void {
    if (this.#isAllowed) this.#connect()
  }

  /** From here on nothing that another device says has any effect, however it comes. */
  stop(): void {
    this.#isAllowed = false
    this.#stopWaiting()
    this.#parts.hub.silence()
    this.#parts.peers.disconnectAll()
  }

  async disconnect(): Promise<void> {
    this.stop()
    await this.#parts.hub.disconnect()
  }
}
