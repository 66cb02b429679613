/** The system's encryption of small texts, as far as callers can tell: it opens only what it made. */
export class FakeEncryption {
  isAvailable = true

  isEncryptionAvailable(): boolean {
    return this.isAvailable
  }

  encryptString(text: string): Buffer {
    return Buffer.from(`os:${[...text].reverse().join('')}`)
  }

  decryptString(encrypted: Buffer): string {
    const text = encrypted.toString()
    if (!text.startsWith('os:')) throw new Error('Error while decrypting the ciphertext')
    return [...text.slice(3)].reverse().join('')
  }
}
