import type { Fields } from '../chromium/connection.ts'
import type { PageEvent, PageLink } from './page-link.ts'

interface TracedEvent {
  readonly name: string
  readonly args: { readonly data?: { readonly frames?: readonly { frame: string; processId: number }[] } }
}

/** The browser keeps one record at a time. */
let lastRecord: Promise<unknown> = Promise.resolve()

/**
 * The process of the system that shows a page; it may be another one after each navigation. The browser names it
 * only at the beginning of a record of what it does.
 */
export class PageProcess {
  readonly #link: PageLink
  readonly #frameId: string
  #id = 0
  #endRecord: () => void = () => undefined

  constructor(link: PageLink, frameId: string) {
    this.#link = link
    this.#frameId = frameId
  }

  /** Zero while it isn't known. */
  get id(): number {
    return this.#id
  }

  find(): Promise<void> {
    this.#id = 0
    const found = lastRecord.then(async () => {
      const isComplete = new Promise<void>((resolve) => {
        this.#endRecord = resolve
      })
      const traceConfig = {
        includedCategories: ['disabled-by-default-devtools.timeline'],
        excludedCategories: ['*'],
      }
      await this.#link.command('Tracing.start', { transferMode: 'ReportEvents', traceConfig })
      await this.#link.command('Tracing.end')
      await isComplete
    })
    lastRecord = found.catch(() => undefined)
    return found
  }

  handle({ method, params }: PageEvent): void {
    if (method === 'Tracing.dataCollected') this.#read(params)
    if (method === 'Tracing.tracingComplete') this.#endRecord()
  }

  /** The page has gone, and nothing more is heard of it. */
  end(): void {
    this.#id = 0
    this.#endRecord()
  }

  #read({ value }: Fields): void {
    for (const { name, args } of value as readonly TracedEvent[]) {
      if (name !== 'TracingStartedInBrowser') continue
      const shown = args.data?.frames?.find(({ frame }) => frame === this.#frameId)
      if (shown) this.#id = shown.processId
    }
  }
}
