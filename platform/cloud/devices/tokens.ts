import type { Sessions, Signer, User } from '../session/index.ts'
import type { Devices, StoredDevice } from './devices.ts'

const PREFIX = 'device'

/** With which devices connect, and which others need to command them. */
export class DeviceTokens {
  readonly #signer: Signer
  readonly #devices: Devices
  readonly #sessions: Sessions

  constructor(signer: Signer, devices: Devices, sessions: Sessions) {
    this.#signer = signer
    this.#devices = devices
    this.#sessions = sessions
  }

  issue({ id, tokenKey }: StoredDevice, { sessionId }: User): string {
    return `${PREFIX}.${id}.${sessionId}.${this.#signer.sign(PREFIX, `${id}.${sessionId}.${tokenKey}`)}`
  }

  /** The device of a token, with the sign-in through which the token was had; it ends with that one. */
  read(token: string): { readonly device: StoredDevice; readonly sessionId: string } | null {
    const [prefix, id = '', sessionId = '', signature = ''] = token.split('.')
    const device = prefix === PREFIX ? this.#devices.find(id) : null
    if (!device || !this.#sessions.isOpen(sessionId)) return null
    const isOurs = this.#signer.isSigned(PREFIX, `${id}.${sessionId}.${device.tokenKey}`, signature)
    return isOurs ? { device, sessionId } : null
  }
}
