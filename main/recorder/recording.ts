import { type AccessibilityElement, isNorvanta, type Point } from '#shared/accessibility'
import {
  type CondenseOptions,
  emptyWalk,
  followEvents,
  type RecordedChange,
  type RecordedClick,
  type RecordedElement,
  type RecordedEvent,
  type RecordedKey,
  type RecordedScroll,
  type RecordedText,
  stepsOf,
} from '#shared/recorder'
import { isCommand } from './keys.ts'
import { type ListState, type RecordedScreen, toRecordedElement } from './screen.ts'
import { findTerminalPasswords } from './terminal-passwords.ts'
import { redact, TypedFields, takesText } from './typed-fields.ts'

/** Keys that may take the focus elsewhere. */
const movingKeys: ReadonlySet<string | undefined> = new Set(['Tab', 'Enter'])
/** Steps can change as long as somebody looks at the screen for them, but not for ever. */
const MOST_OPEN_EVENTS = 200
const ECHO_MS = 500

const isList = ({ controlType = '' }: RecordedElement): boolean => /^combo ?box$/i.test(controlType)
const isItem = ({ controlType = '' }: RecordedElement): boolean => /item$/i.test(controlType)

export interface CollectedRecording {
  readonly recordingId: string
  readonly startedAtEpochMs: number
  readonly endedAtEpochMs: number
  readonly events: readonly RecordedEvent[]
  readonly goal?: string
}

interface RecordingParts {
  readonly id: string
  readonly goal: string | undefined
  readonly screen: RecordedScreen
  readonly platform: NodeJS.Platform
}

/** Everything that one recording has heard so far. It stays in memory. */
export class Recording {
  readonly id: string
  readonly startedAt = Date.now()
  lastInputAt = this.startedAt
  endedAt: number | null = null
  readonly events: RecordedEvent[] = []
  readonly #parts: RecordingParts
  readonly #options: CondenseOptions
  readonly #fields: TypedFields
  /** Events that somebody still looks at the screen for. */
  readonly #open = new Map<RecordedEvent, Promise<unknown>>()
  readonly #dropped = new Set<RecordedEvent>()
  /** The list that the last click may have opened. */
  #list: ListState | null = null
  /** The steps of the events before this place, which don't change any more. */
  #settledWalk = emptyWalk
  #settledCount = 0

  constructor(parts: RecordingParts) {
    this.id = parts.id
    this.#parts = parts
    this.#options = { platform: parts.platform }
    this.#fields = new TypedFields(parts.screen)
  }

  addKey(key: Pick<RecordedKey, 'char' | 'keyName' | 'modifiers'>): void {
    const element = this.#fields.focused
    const event = this.#add<RecordedKey>({ type: 'key', ...key, ...(element && { element }) })
    if (key.char && (!isCommand(key.modifiers ?? []) || this.#typesSign(key))) this.#fields.type(event)
    else if (movingKeys.has(key.keyName)) this.#fields.move()
    else this.#fields.edit(event)
  }

  addText(text: string, field: RecordedElement | undefined, done: Promise<boolean>): void {
    const element = field ?? this.#fields.focused
    const event = this.#add<RecordedText>({ type: 'text', text, ...(element && { element }) })
    if (field) this.#fields.typeInto(event, field)
    else this.#fields.type(event)
    const check = done.then((isTyped) => {
      // It is kept in the panel then.
      if (!isTyped) this.#dropped.add(event)
    })
    this.#enrich(event, check)
  }

  addClick(
    click: Point & Pick<RecordedClick, 'button'>,
    find: () => Promise<AccessibilityElement | null>,
  ): void {
    const event = this.#add<RecordedClick>({ type: 'click', ...click })
    const arrive = this.#fields.move()
    const { screen } = this.#parts
    const list = this.#list
    this.#list = null
    const look = async () => {
      const found = await find()
      const element = isNorvanta(found?.appName) ? undefined : toRecordedElement(found)
      if (!element) return
      const chosen = list && !isItem(element) && (await screen.chosenSince(list))
      event.element = chosen || element
      if (chosen) return
      arrive(element)
      await screen.addScreenContext(element, click)
      if (isList(element)) this.#list = { element, value: (await screen.findField(element))?.value }
    }
    this.#enrich(event, look())
  }

  /** Something was pressed by its name. */
  addPress(pressed: AccessibilityElement): void {
    const last = this.events.at(-1)
    const isEcho = last?.type === 'click' && Date.now() - last.epochMs < ECHO_MS
    if (isEcho) this.#dropped.add(last)
    const element = toRecordedElement(pressed)
    const event = this.#add<RecordedClick>({ type: 'click', button: 'left', ...(element && { element }) })
    const arrive = this.#fields.move()
    if (!element) return
    arrive(element)
    this.#enrich(event, this.#parts.screen.addScreenContext(element))
  }

  addScroll(scrollDirection: RecordedScroll['scrollDirection']): void {
    const element = this.#fields.focused
    this.#add<RecordedScroll>({ type: 'scroll', scrollDirection, ...(element && { element }) })
  }

  addChange(
    type: 'app-change' | 'view-change',
    element: RecordedElement | undefined,
    summarize: () => Promise<string | undefined>,
  ): void {
    const event = this.#add<RecordedChange>({ type, ...(element && { element }) })
    if (type === 'app-change') this.#fields.leave()
    const look = async () => {
      const screen = await summarize()
      if (screen) event.screen = screen
    }
    this.#enrich(event, look())
  }

  addFocus(element: RecordedElement | undefined): void {
    const event = this.#add<RecordedChange>({ type: 'focus-change', ...(element && { element }) })
    if (!element) return
    this.#fields.focus(element)
    if (takesText(element)) this.#enrich(event, this.#parts.screen.addScreenContext(element))
  }

  /** Takes back the keys that were a shortcut of Norvanta itself. */
  dropShortcut(): void {
    const last = this.events.at(-1)
    if (last?.type === 'key' && isCommand(last.modifiers ?? []) && Date.now() - last.epochMs < ECHO_MS)
      this.#dropped.add(last)
  }

  /** Each event is followed once, however often somebody asks. */
  countSteps(): number {
    const { events } = this
    const isSettled = (event: RecordedEvent) =>
      !this.#open.has(event) || events.length - this.#settledCount > MOST_OPEN_EVENTS
    const from = this.#settledCount
    for (let event = events[from]; event && isSettled(event); event = events[this.#settledCount])
      this.#settledCount++
    this.#settledWalk = this.#walk(this.#settledWalk, events.slice(from, this.#settledCount))
    return stepsOf(this.#walk(this.#settledWalk, events.slice(this.#settledCount))).length
  }

  /** Settles when everything was found that belongs to the events. */
  async settled(): Promise<void> {
    await Promise.all(this.#open.values())
  }

  fieldsSettled(): Promise<void> {
    return this.#fields.settled()
  }

  /** Nothing of a password is in it. */
  collect(): CollectedRecording {
    for (const event of this.#fields.close()) this.#dropped.add(event)
    for (const event of findTerminalPasswords(this.events)) redact(event)
    const { goal } = this.#parts
    return {
      recordingId: this.id,
      startedAtEpochMs: this.startedAt,
      endedAtEpochMs: this.endedAt ?? Date.now(),
      events: this.events.filter((event) => !this.#dropped.has(event)),
      ...(goal && { goal }),
    }
  }

  #walk(walk: typeof emptyWalk, events: readonly RecordedEvent[]) {
    return followEvents(
      walk,
      events.filter((event) => !this.#dropped.has(event)),
      this.#options,
    )
  }

  /** On many keyboards signs such as "@" are typed with the right Alt key, and on a Mac with Option. */
  #typesSign({ modifiers = [] }: Pick<RecordedKey, 'modifiers'>): boolean {
    const hasControl = modifiers.includes('Control')
    return (
      modifiers.includes('Alt') &&
      !modifiers.includes('Meta') &&
      hasControl !== (this.#parts.platform === 'darwin')
    )
  }

  #add<Event extends RecordedEvent>(event: Omit<Event, 'epochMs'>): Event {
    const epochMs = Date.now()
    const added = { ...event, epochMs } as Event
    this.events.push(added)
    if (!added.type.endsWith('-change')) this.lastInputAt = epochMs
    return added
  }

  #enrich(event: RecordedEvent, look: Promise<unknown>): void {
    const done = look.catch(() => undefined).then(() => this.#open.delete(event))
    this.#open.set(event, done)
  }
}
