import { z } from 'zod'
import { createUUID } from '#shared/lib'
import type { Collection, Store } from '../store/index.ts'

const mailSchema = z.object({
  id: z.string().min(1),
  to: z.string(),
  subject: z.string(),
  text: z.string(),
  /** What the mail asks people to do, and where. */
  action: z.string(),
  link: z.string(),
  sentAt: z.string(),
})

type Mail = z.infer<typeof mailSchema>

/** Every mail that this cloud has written: none leaves the computer. */
export class Mailbox {
  readonly #mails: Collection<Mail>
  readonly #clock: () => number

  private constructor(mails: Collection<Mail>, clock: () => number) {
    this.#mails = mails
    this.#clock = clock
  }

  static async open(store: Store, clock: () => number): Promise<Mailbox> {
    return new Mailbox(await store.collection('mails', mailSchema), clock)
  }

  /** The newest first. */
  get mails(): Mail[] {
    return this.#mails.filter(() => true).reverse()
  }

  async send(mail: Omit<Mail, 'id' | 'sentAt'>): Promise<void> {
    const sent = { ...mail, id: createUUID(), sentAt: new Date(this.#clock()).toISOString() }
    await this.#mails.change((mails) => mails.set(sent.id, sent))
  }
}
