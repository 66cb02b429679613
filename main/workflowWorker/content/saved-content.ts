import { createLogger } from '#main/node'
import type { ContentLedgerItem } from '#shared/workflow'
import type { CallNotes, ToolContext } from '../tools/index.ts'
import { combineContentItems } from './combine.ts'
import { savedContentHint } from './hints.ts'
import { MAX_FILE_READ_BYTES, SAVED_PREVIEW_CHARS, TOOL_RESULT_CAP } from './limits.ts'

const logger = createLogger('[SavedContent]')

const MAX_CONTENT_ITEMS = 100

/** The call of a tool that reads or writes a text. */
export interface ContentCall {
  readonly callId: string
  readonly notes: Pick<CallNotes, 'saved' | 'consumedIds' | 'produced'>
}

interface NewContent {
  readonly kind: ContentLedgerItem['kind']
  /** One line that tells the model what it is. */
  readonly label: string
  readonly text: string
  readonly url?: string
  /** Reached by its id alone: no tool takes it unasked. */
  readonly byRefOnly?: boolean
}

interface FoundContent {
  readonly content: string
  /** Where it came from, for the log. */
  readonly source: string
}

interface TransformSource {
  readonly text: string
  readonly items: readonly ContentLedgerItem[]
  readonly label: string
}

const kindOf = (id: string): ContentLedgerItem['kind'] => (id.startsWith('s') ? 'observed' : 'generated')
const idsOf = (items: readonly ContentLedgerItem[]): string => items.map(({ id }) => id).join('+')

/**
 * The long texts of one conversation. The model sees their beginnings and ids, and hands an id to whichever
 * tool needs the whole text.
 */
export class SavedContent {
  #items: ContentLedgerItem[] = []
  readonly #lastNumbers = { observed: 0, generated: 0 }
  #lastGenerated = ''
  #lastSelected = ''
  /** Sources that were gathered last, for tools that are given none. */
  #lastGatheredIds: string[] = []

  /** `told` are the conversation's messages. They may name texts that were too long to be kept. */
  constructor(earlier: readonly Partial<ContentLedgerItem>[] = [], told = '') {
    this.restoreStoredContent(earlier)
    // The model would take a new text of the same id for the one that it has read.
    for (const [id] of told.matchAll(/\b[sg]\d{1,3}\b/g)) this.#skipNumberOf(id, kindOf(id))
  }

  get items(): readonly ContentLedgerItem[] {
    return this.#items
  }

  registerContent(call: ContentCall | null, { kind, ...content }: NewContent): ContentLedgerItem {
    const item: ContentLedgerItem = {
      id: `${kind === 'generated' ? 'g' : 's'}${++this.#lastNumbers[kind]}`,
      kind,
      ...content,
      createdAt: Date.now(),
      ...(call && { toolCallId: call.callId }),
    }
    this.#items = [...this.#items, item].slice(-MAX_CONTENT_ITEMS)
    call?.notes.saved.push(item)
    if (!item.byRefOnly) this.#remember(item)
    if (!item.byRefOnly && kind === 'generated' && call) call.notes.produced = item
    logger.debug(`REGISTER ${item.id} [${kind}] = ${item.text.length} chars`)
    return item
  }

  /** What an earlier run of the conversation had kept. New ids go on after the restored ones. */
  restoreStoredContent(earlier: readonly Partial<ContentLedgerItem>[]): void {
    const known = new Set(this.#items.map(({ id }) => id))
    for (const { id, kind: given, label, text } of earlier) {
      if (!id || !text || known.has(id)) continue
      const kind = given ?? kindOf(id)
      const item = { id, kind, label: label || `Restored: ${id}`, text, createdAt: Date.now() }
      this.#items.push(item)
      this.#skipNumberOf(id, kind)
      this.#remember(item)
    }
  }

  /** The items that a reference names, such as "s3" or "s3, g1"; unknown ids are left out. */
  getContentItems(reference: string | undefined): ContentLedgerItem[] {
    const ids = reference?.split(/[\s,;]+/).filter(Boolean) ?? []
    return ids.flatMap((id) => this.#items.find((item) => item.id === id) ?? [])
  }

  /**
   * What a tool is to write or to type: the items that are named, else its own argument, else what the run
   * wrote, gathered or read last. Nothing when the text that is named isn't there: another one would be wrong.
   */
  resolveStoredContent(
    call: ContentCall,
    content: string | undefined,
    reference: string | undefined,
  ): FoundContent {
    const named = this.getContentItems(reference)
    if (named.length > 0) return this.#take(call, named, 'ref')
    if (content) return { content, source: 'arg' }
    if (reference?.trim()) return { content: '', source: 'none' }
    if (this.#lastGenerated) return this.#takeLast(call, this.#lastGenerated, 'generated')
    const gathered = this.#gathered()
    if (gathered.length > 0) return this.#take(call, gathered, 'gathered')
    return this.#lastSelected
      ? this.#takeLast(call, this.#lastSelected, 'selected')
      : { content: '', source: 'none' }
  }

  /**
   * What a tool is to make a new text of: the items that are named, else the sources that were gathered last,
   * else what was read last. Never what the run wrote itself, unless it is named.
   */
  resolveTransformSource(call: ContentCall, reference: string | undefined): TransformSource | null {
    const named = this.getContentItems(reference)
    const items = named.length > 0 ? named : this.#gathered()
    if (items.length > 0) {
      const { content, source } = this.#take(call, items, named.length > 0 ? 'ref' : 'gathered')
      return { text: content, items, label: source }
    }
    return this.#lastSelected ? { text: this.#lastSelected, items: [], label: 'selected' } : null
  }

  /** Sources that belong together: whoever is given none takes all of them. */
  setLastGathered(items: readonly ContentLedgerItem[]): void {
    this.#lastGatheredIds = items.map(({ id }) => id)
  }

  /** A text that was written to a file counts as the one in front of the person. */
  setLastSelected(text: string): void {
    this.#lastSelected = text
  }

  /** Keeps a long answer of a tool that has saved nothing itself, so that the model can read what is cut off. */
  saveLargeResult(call: ContentCall, toolName: string, text: string): void {
    if (text.length <= TOOL_RESULT_CAP || call.notes.saved.length > 0) return
    const isCut = text.length > MAX_FILE_READ_BYTES
    this.registerContent(call, {
      kind: 'observed',
      label: `Result of ${toolName}${isCut ? ` (first ${MAX_FILE_READ_BYTES} chars)` : ''}`,
      text: text.slice(0, MAX_FILE_READ_BYTES),
      byRefOnly: true,
    })
  }

  /** A long message of a conversation that is handed over whole: the model gets its beginning. */
  storeConversationTurn(label: string, text: string): string {
    if (text.length <= TOOL_RESULT_CAP) return text
    const { id } = this.registerContent(null, { kind: 'observed', label, text })
    this.#lastGatheredIds.push(id)
    return `${text.slice(0, SAVED_PREVIEW_CHARS)}\n…\n[This is only the start of a ${text.length}-character message. ${savedContentHint([id], SAVED_PREVIEW_CHARS)}]`
  }

  #skipNumberOf(id: string, kind: ContentLedgerItem['kind']): void {
    const number = Number.parseInt(id.replace(/^\D+/, ''), 10)
    if (number > this.#lastNumbers[kind]) this.#lastNumbers[kind] = number
  }

  #remember({ kind, text }: Pick<ContentLedgerItem, 'kind' | 'text'>): void {
    if (kind === 'generated') this.#lastGenerated = text
    else this.#lastSelected = text
  }

  #gathered(): ContentLedgerItem[] {
    return this.#items.filter(({ id }) => this.#lastGatheredIds.includes(id))
  }

  #take(call: ContentCall, items: readonly ContentLedgerItem[], origin: string): FoundContent {
    for (const { id } of items) call.notes.consumedIds.add(id)
    return { content: combineContentItems(items), source: `${origin}:${idsOf(items)}` }
  }

  #takeLast(call: ContentCall, text: string, source: 'generated' | 'selected'): FoundContent {
    const kind = source === 'generated' ? 'generated' : 'observed'
    const item = this.#items.findLast((other) => other.kind === kind && other.text === text)
    if (item) call.notes.consumedIds.add(item.id)
    return { content: text, source }
  }
}

const openSavedContent = (earlier: readonly ContentLedgerItem[], told: string) =>
  new SavedContent(earlier, told)

/** That of the conversation which the call belongs to. */
export const savedContentOf = (context: Pick<ToolContext, 'forConversation'>): SavedContent =>
  context.forConversation(openSavedContent)
