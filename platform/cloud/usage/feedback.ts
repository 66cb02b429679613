import { z } from 'zod'
import type { WorkflowFeedback } from '#shared/cloud'
import { createUUID } from '#shared/lib'
import type { Collection, Store } from '../store/index.ts'

const stored = z.looseObject({ id: z.string().min(1), accountId: z.string() })

type StoredFeedback = z.infer<typeof stored>

/** What people said about their workflows, in whatever form the application asked them. */
export class Feedback {
  readonly #records: Collection<StoredFeedback>

  private constructor(records: Collection<StoredFeedback>) {
    this.#records = records
  }

  static async open(store: Store): Promise<Feedback> {
    return new Feedback(await store.collection('workflow-feedback', stored))
  }

  async create(accountId: string, content: WorkflowFeedback): Promise<StoredFeedback> {
    const record = { ...content, id: createUUID(), accountId }
    await this.#records.change((records) => records.set(record.id, record))
    return record
  }

  async update(accountId: string, id: string, details: WorkflowFeedback): Promise<StoredFeedback | null> {
    return this.#records.change((records) => {
      const record = records.get(id)
      if (record?.accountId !== accountId) return null
      const updated = { ...record, ...details, id, accountId }
      records.set(id, updated)
      return updated
    })
  }

  async forget(accountId: string): Promise<void> {
    await this.#records.change((records) => {
      for (const [id, record] of records) if (record.accountId === accountId) records.delete(id)
    })
  }
}
