import type { SafeStorage } from 'electron'
import { createLogger } from '#main/node'

/** The operating system's encryption of small texts. */
export type SystemEncryption = Pick<SafeStorage, 'isEncryptionAvailable' | 'encryptString' | 'decryptString'>

const logger = createLogger('[TokenSeal]:')
const PREFIX = 'sealed:'

/** Keeps tokens encrypted wherever they are stored. */
export class TokenSeal {
  readonly #encryption: SystemEncryption

  constructor(encryption: SystemEncryption) {
    this.#encryption = encryption
  }

  /** Seals a token once: a sealed one comes back as it is. Without the system's encryption it stays plain. */
  seal(token: string): string {
    if (token.startsWith(PREFIX)) return token
    if (!this.#encryption.isEncryptionAvailable()) {
      logger.warn('OS encryption unavailable — token stored as it is')
      return token
    }
    return PREFIX + this.#encryption.encryptString(token).toString('base64')
  }

  /** The token in clear; one that was stored in clear comes back as it is. */
  open(stored: string): string {
    if (!stored.startsWith(PREFIX)) return stored
    return this.#encryption.decryptString(Buffer.from(stored.slice(PREFIX.length), 'base64'))
  }
}
