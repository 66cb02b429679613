import { readFileSync } from 'node:fs'
import { Metrics } from '../app/metrics.ts'
import { defaultProfile, markOfDefaultProfile } from '../chromium/chromium.ts'
import type { Fields } from '../chromium/connection.ts'
import type { PageEvent, PageLink } from './page-link.ts'

interface TracedEvent {
  readonly name: string
  readonly args: { readonly data?: { readonly frames?: readonly { frame: string; processId: number }[] } }
}

/** The browser keeps one record at a time. */
let lastRecord: Promise<unknown> = Promise.resolve()

const commandLineOf = (processId: number): string => {
  try {
    return readFileSync(`/proc/${processId}/cmdline`, 'latin1')
  } catch {
    return ''
  }
}

/** Processes of all pages, as far as they are known. */
const known = new Set<number>()

/**
 * The process of the system that shows a page; it may be another one after each navigation. The browser names it
 * only at the beginning of a record of what it does, and late when the page keeps it busy. Until then the youngest
 * process without a page is taken for it, but never that of a window with another profile: whoever ends the page
 * would end that window.
 */
export class PageProcess {
  readonly #link: PageLink
  readonly #frameId: string
  readonly #isWanted: boolean
  readonly #hasDefaultProfile: boolean
  #id = 0
  #soughtAt = Date.now()
  #endRecord: () => void = () => undefined

  /** Looking for it costs something, and isn't done where nobody asks. */
  constructor(link: PageLink, frameId: string, isWanted: boolean, profile: string) {
    this.#link = link
    this.#frameId = frameId
    this.#isWanted = isWanted
    this.#hasDefaultProfile = profile === defaultProfile
  }

  get id(): number {
    return this.#id
  }

  handle({ method, params }: PageEvent): void {
    if (method === 'Page.frameNavigated' && !(params.frame as Fields).parentId && this.#isWanted) this.#find()
    if (method === 'Tracing.dataCollected') this.#read(params)
    if (method === 'Tracing.tracingComplete') this.#endRecord()
  }

  /** The page has gone, and nothing more is heard of it. */
  end(): void {
    this.#set(0)
    this.#endRecord()
  }

  #find(): void {
    this.#set(this.#guess())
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
  }

  #read({ value }: Fields): void {
    for (const { name, args } of value as readonly TracedEvent[]) {
      if (name !== 'TracingStartedInBrowser') continue
      const shown = args.data?.frames?.find(({ frame }) => frame === this.#frameId)
      if (shown) this.#set(shown.processId)
    }
  }

  #set(id: number): void {
    known.delete(this.#id)
    this.#id = id
    if (id) known.add(id)
  }

  /** Without a new one it still has the process of the page before. */
  #guess(): number {
    const since = this.#soughtAt
    this.#soughtAt = Date.now()
    const [youngest] = new Metrics()
      .read(new Map())
      .filter(({ pid, type, creationTime }) => type === 'Tab' && creationTime > since && !known.has(pid))
      .sort((a, b) => b.creationTime - a.creationTime)
      .filter(({ pid }) => this.#mayShowPage(commandLineOf(pid)))
    return youngest?.pid ?? this.#id
  }

  #mayShowPage(commandLine: string): boolean {
    return (
      commandLine !== '' &&
      !commandLine.includes('--top-chrome-webui') &&
      commandLine.includes(markOfDefaultProfile) === this.#hasDefaultProfile
    )
  }
}
