import { z } from 'zod'
import type { AppInterfaceControlOverride } from '#shared/devices'
import type { Collection, Store } from '../store/index.ts'

export const appOverrideList: z.ZodType<AppInterfaceControlOverride[]> = z.array(
  z.object({ appInterfaceControlId: z.string(), commands: z.array(z.string()) }),
)
/** One record for each account that has phrases of its own. */
const phrasesSchema = z.object({ id: z.string(), overrides: appOverrideList })

/** The phrases that people gave to global controls. */
export class OwnPhrases {
  readonly #records: Collection<z.infer<typeof phrasesSchema>>

  private constructor(records: Collection<z.infer<typeof phrasesSchema>>) {
    this.#records = records
  }

  static async open(store: Store): Promise<OwnPhrases> {
    return new OwnPhrases(await store.collection('global-controls', phrasesSchema))
  }

  of(accountId: string): AppInterfaceControlOverride[] {
    return this.#records.get(accountId)?.overrides ?? []
  }

  async change(accountId: string, changed: AppInterfaceControlOverride[]): Promise<void> {
    const ids = changed.map(({ appInterfaceControlId }) => appInterfaceControlId)
    await this.#records.change((records) => {
      const others = (records.get(accountId)?.overrides ?? []).filter(
        ({ appInterfaceControlId }) => !ids.includes(appInterfaceControlId),
      )
      const overrides = [...others, ...changed.filter(({ commands }) => commands.length > 0)]
      records.set(accountId, { id: accountId, overrides })
    })
  }

  async forget(accountId: string): Promise<void> {
    await this.#records.change((records) => records.delete(accountId))
  }
}
