import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { linkSync, mkdirSync, readFileSync, unlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const prefix = Buffer.from('v10')
const nonceLength = 12
const tagLength = 16

/** Encrypts with a key that only this user can read, where other systems ask their key store. */
export class SafeStorage {
  readonly #folder: () => string
  #key: Buffer | undefined

  constructor(folder: () => string) {
    this.#folder = folder
  }

  isEncryptionAvailable(): boolean {
    return true
  }

  encryptString(text: string): Buffer {
    if (typeof text !== 'string') throw new TypeError('Only text can be encrypted')
    const nonce = randomBytes(nonceLength)
    const cipher = createCipheriv('aes-256-gcm', this.#readKey(), nonce)
    const sealed = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
    return Buffer.concat([prefix, nonce, cipher.getAuthTag(), sealed])
  }

  decryptString(encrypted: Buffer): string {
    const start = prefix.length + nonceLength + tagLength
    if (encrypted.length < start || !encrypted.subarray(0, prefix.length).equals(prefix))
      throw new Error('Error while decrypting the ciphertext provided to safeStorage.decryptString.')
    const nonce = encrypted.subarray(prefix.length, prefix.length + nonceLength)
    const decipher = createDecipheriv('aes-256-gcm', this.#readKey(), nonce)
    decipher.setAuthTag(encrypted.subarray(prefix.length + nonceLength, start))
    return Buffer.concat([decipher.update(encrypted.subarray(start)), decipher.final()]).toString('utf8')
  }

  /** The key appears whole or not at all, so that two processes never hold different ones. */
  #readKey(): Buffer {
    if (this.#key) return this.#key
    const folder = this.#folder()
    const file = join(folder, 'safe-storage.key')
    mkdirSync(folder, { recursive: true })
    const fresh = `${file}.${process.pid}`
    try {
      this.#key = readFileSync(file)
    } catch {
      writeFileSync(fresh, randomBytes(32), { mode: 0o600 })
      try {
        linkSync(fresh, file)
      } catch {
        // Another process was faster.
      } finally {
        unlinkSync(fresh)
      }
      this.#key = readFileSync(file)
    }
    return this.#key
  }
}
