import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { z } from 'zod'
import type { Store } from '../store/index.ts'

const keySchema = z.object({ id: z.string(), key: z.base64().min(43) })

/** Signs what the cloud hands out and wants to recognise later, with a key that never leaves it. */
export class Signer {
  readonly #key: Buffer

  private constructor(key: Buffer) {
    this.#key = key
  }

  static async open(store: Store): Promise<Signer> {
    const keys = await store.collection('keys', keySchema)
    const kept = keys.get('signing')
    if (kept) return new Signer(Buffer.from(kept.key, 'base64'))
    const key = randomBytes(32)
    await keys.change((all) => all.set('signing', { id: 'signing', key: key.toString('base64') }))
    return new Signer(key)
  }

  /** The purpose keeps a signature of one kind from passing for another. */
  sign(purpose: string, text: string): string {
    return createHmac('sha256', this.#key).update(`${purpose}\n${text}`).digest('base64url')
  }

  isSigned(purpose: string, text: string, signature: string): boolean {
    const expected = Buffer.from(this.sign(purpose, text))
    const given = Buffer.from(signature)
    return expected.length === given.length && timingSafeEqual(expected, given)
  }

  /** A JSON Web Token, signed with HS256. */
  webToken(claims: Readonly<Record<string, string | number>>): string {
    const content = [{ alg: 'HS256', typ: 'JWT' }, claims]
      .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
      .join('.')
    return `${content}.${createHmac('sha256', this.#key).update(content).digest('base64url')}`
  }

  /** The claims of a token that was made here; the caller looks at its dates. */
  readWebToken(token: string): Readonly<Record<string, unknown>> | null {
    const [head = '', claims = '', signature = ''] = token.split('.')
    const expected = createHmac('sha256', this.#key).update(`${head}.${claims}`).digest()
    const given = Buffer.from(signature, 'base64url')
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null
    return JSON.parse(Buffer.from(claims, 'base64url').toString('utf8'))
  }
}
