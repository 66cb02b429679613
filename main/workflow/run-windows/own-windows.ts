import type { FormerFront } from '#main/control/accessibility'
import { createLogger } from '#main/node'
import type { AccessibilityApp } from '#shared/accessibility'
import type { ProgramInFront } from '#shared/app-names'
import { subscribe } from '#shared/events/main'
import { type Clock, together } from '#shared/lib'
import { OwnDocument } from './own-document.ts'
import { OwnField, type OwnFieldParts } from './own-field.ts'
import type { Presses } from './presses.ts'

const logger = createLogger('[RunWindows]:')

/** The title of another document comes so soon after somebody has turned to it. */
const TURNS_WITHIN_MS = 1000

export interface OwnWindowsParts extends OwnFieldParts {
  /** The windows of other programs in the order in which they came to the front. */
  readonly fronts: () => readonly FormerFront[]
  readonly presses: Pick<Presses, 'latest' | 'latestMove' | 'hasAny'>
  /** The program that the person works in, also while a window of ours has the keyboard. */
  readonly appInFront: () => Promise<ProgramInFront | null>
  /** Names every window that is open. */
  readonly listWindows: () => Promise<readonly string[]>
  readonly isWindowOpen: (window: string) => Promise<boolean>
  /** Whether the person is in our panel or main window. In our browser they work as in any program. */
  readonly isWithUs: () => boolean
  readonly clock: Clock
}

/** Mostly somebody waits for what another program asks for, in a window that nobody here knows. */
export type Asker = 'person' | 'program' | 'schedule'

export interface Asked {
  readonly by: Asker
  /** Gives the window in which the person was; null when they were in none, or while nobody can tell. */
  readonly findProgram: () => ProgramInFront | null
}

/** Whether a program is the one that was to come; `isNew` tells that nobody has pressed anything for its window. */
export type IsMeant = (program: ProgramInFront, isNew: boolean) => boolean

/** Something done on the desktop that may bring a window. */
interface Step {
  readonly from: number
  to: number
  /** How long after its end a window may come. */
  readonly withinMs: number
  /** What it may bring of other programs. */
  isMeant: IsMeant
  /** It may come inside a window that is there, as a page does in a browser. */
  readonly isInside: boolean
  /** The window that was in front. */
  readonly before: ProgramInFront | null
}

/** Whose window it is, and why, as the log tells it. */
interface Verdict {
  readonly isOwn: boolean
  readonly why: string
}
const own = (why: string): Verdict => ({ isOwn: true, why })
const theirs = (why: string): Verdict => ({ isOwn: false, why })

export const titleOf = ({ title, appName }: ProgramInFront): string => title || appName
/** Where the system tells no window apart, a program is one. */
export const nameOf = ({ window, appName }: ProgramInFront): string => window ?? appName

/**
 * Knows in which windows a run works: the one where it was asked for, and those that its own steps have brought to the
 * front since. A step brings windows of the program in which it is done, and of others only what it names: messages and
 * reminders come up by themselves. People go on with something else meanwhile, and whatever is in front then is theirs.
 */
export class OwnWindows {
  readonly #parts: OwnWindowsParts
  readonly #asked: Asked
  readonly #answeredAt: () => number
  /** In the order in which the run has come to them. */
  #own = new Map<string, ProgramInFront>()
  /** Opened before the run, and not where a person has asked for it: they may have begun something there. */
  readonly #borrowed = new Set<string>()
  #current: ProgramInFront | null = null
  #document = new OwnDocument()
  /** Where it writes there. */
  readonly field: OwnField
  #cameAt = Number.NEGATIVE_INFINITY
  #next: 'known' | 'awaited' | 'missing' = 'known'
  #isFirstKnown = false
  #step: Step | null = null
  /** The window that people have found in front again after the step. */
  #givenBack: string | undefined
  /** Those that were open before the latest step that may open others. */
  #there: Promise<ReadonlySet<string>>
  #told = ''
  /** Ends it. */
  readonly end: () => void

  constructor(parts: OwnWindowsParts, asked: Asked, answeredAt: () => number) {
    this.#parts = parts
    this.#asked = asked
    this.#answeredAt = answeredAt
    this.#there = this.#listWindows()
    this.field = new OwnField(parts)
    this.end = together(
      () => this.field.end(),
      subscribe('accessibilityViewChange', ({ element }) => this.#followTitle(element)),
      subscribe('accessibilityAppChange', ({ currentApp }) => currentApp && this.#followTitle(currentApp)),
    )
    this.#findFirst()
  }

  /** Where the next step belongs, unless that isn't there yet. */
  get current(): ProgramInFront | null {
    return this.#current
  }

  /** What people have pressed there since then was for their own work. */
  get cameAt(): number {
    return this.#cameAt
  }

  /** A program was opened, and the next step belongs in its window, which isn't there yet. */
  get isAwaited(): boolean {
    return this.#next === 'awaited'
  }

  /** The window where the next step belongs isn't there. It would go into another text in the one before. */
  get isMissing(): boolean {
    return this.#next === 'missing'
  }

  /** Whether somebody has turned to another document in the current one. */
  get isLeft(): boolean {
    return this.#document.isLeft
  }

  /** Gives the program in front. Its window joins those of the run if a step has brought it. */
  async look(): Promise<ProgramInFront | null> {
    const program = await this.#parts.appInFront()
    this.#findFirst()
    if (!program || this.has(program)) return program
    const { isOwn, why } = await this.#judge(program)
    if (isOwn) {
      if (!this.knows(program) && (await this.#wasOpen(program))) this.#borrowed.add(nameOf(program))
      this.take(program, why)
    } else this.#tell(program, `is the person’s: ${why}`)
    return program
  }

  /** Whether the next step belongs there. */
  has(program: ProgramInFront | null): boolean {
    if (this.isAwaited) return false
    // Nobody tells what is in front, and nothing is typed there either.
    if (!program) return this.#asked.by === 'person' && !this.#current
    return this.#current !== null && !this.isLeft && nameOf(program) === nameOf(this.#current)
  }

  /** Whether the run has worked in that window, whatever it shows now. */
  knows(program: ProgramInFront): boolean {
    return this.#own.has(nameOf(program))
  }

  /** Whether it works there now, and nobody has turned to another document. */
  isAt(program: ProgramInFront): boolean {
    return this.knows(program) && !this.isLeft
  }

  /** Whether texts of the person may stand there that the run has to leave alone. */
  isBorrowed(program: ProgramInFront | null): program is ProgramInFront {
    return program !== null && this.#borrowed.has(nameOf(program))
  }

  /** From now on the run works there. */
  take(program: ProgramInFront, why: string): void {
    this.#tell(program, `is the run’s: ${why}`)
    this.#next = 'known'
    this.#current = program
    this.#cameAt = this.#parts.clock.now()
    this.#document = new OwnDocument(program.title)
    this.followField()
    this.#own.delete(nameOf(program))
    this.#own.set(nameOf(program), program)
  }

  /** The person gives it away, with all that stands there. */
  takeOver(program: ProgramInFront): void {
    this.#borrowed.delete(nameOf(program))
    this.take(program, 'the person has handed it over')
  }

  /** The run goes on in the window in front, if that is one of its own, or when it has none: then it joins whoever works there. */
  async join(isMeant: IsMeant): Promise<ProgramInFront | null> {
    const program = await this.look()
    const isFirst = !this.#current
    if (!program || !isMeant(program, false) || !(isFirst || this.isAt(program))) return null
    this.#next = 'known'
    if (!this.has(program)) this.take(program, 'it shows already what the step opens')
    if (isFirst) {
      this.#borrowed.add(nameOf(program))
      this.#cameAt = Number.NEGATIVE_INFINITY
    }
    return program
  }

  /** The next step belongs in a window that has to come first. */
  expect(): void {
    this.#next = 'awaited'
  }

  /** Nothing comes any more. */
  miss(): void {
    this.#next = 'missing'
  }

  /** Remembers which windows are open before a step that may open others. */
  async noteOpen(): Promise<void> {
    this.#there = this.#listWindows()
    await this.#there
  }

  begin(step: Pick<Step, 'withinMs'> & Partial<Step>): Step {
    const from = this.#parts.clock.now()
    this.#givenBack = undefined
    this.#step = {
      from,
      to: Number.POSITIVE_INFINITY,
      isMeant: () => false,
      isInside: false,
      before: this.#current,
      ...step,
    }
    return this.#step
  }

  /** The run has done something there, and writes on where that has led. */
  followField(): void {
    if (this.#current) void this.field.follow(titleOf(this.#current), this.#step !== null)
  }

  /** Somebody was there before the step, and has that window again. */
  noteGivenBack(program: ProgramInFront): void {
    this.#givenBack = nameOf(program)
  }

  /** Whatever comes up from now on is the person's. */
  rest(): void {
    this.#step = null
  }

  /** Whether the latest step isn't over for longer than that. */
  isWithin(time: number): boolean {
    return this.#parts.clock.now() < (this.#step?.to ?? 0) + time
  }

  /** Gives the one in which the run has worked last, of those that are still open. */
  async findLatest(isMeant: IsMeant = () => true): Promise<ProgramInFront | null> {
    for (const program of [...this.#own.values()].reverse())
      if (isMeant(program, false) && (await this.#isOpen(program))) return program
    return null
  }

  /**
   * Whether the current window is still open. Otherwise the one before takes its place, but whoever closes the window in
   * which a run works hasn't said that it should go on in another one.
   */
  async isStillOpen(): Promise<boolean> {
    if (this.#current && (await this.#isOpen(this.#current))) return true
    this.#current = await this.findLatest()
    if (this.#current) this.take(this.#current, 'the one after it was closed')
    return false
  }

  async #isOpen({ window }: ProgramInFront): Promise<boolean> {
    return window === undefined || this.#parts.isWindowOpen(window)
  }

  async #listWindows(): Promise<ReadonlySet<string>> {
    return new Set(await this.#parts.listWindows())
  }

  /** Right after the start of Norvanta nobody tells yet where people are. */
  #findFirst(): void {
    if (this.#isFirstKnown || this.#asked.by === 'schedule') return
    const program = this.#asked.findProgram()
    if (!program) return
    this.#isFirstKnown = true
    if (this.#asked.by === 'program') this.#borrowed.add(nameOf(program))
    if (this.#current || this.isAwaited) this.#own = new Map([[nameOf(program), program], ...this.#own])
    else this.take(program, 'it was in front when somebody asked')
  }

  #followTitle(app: AccessibilityApp): void {
    const program = this.#current
    if (!program || nameOf(app) !== nameOf(program)) return
    const { presses, clock, isWithUs, fronts } = this.#parts
    const { latestMove } = presses
    // Until then they answered the run, or came to this window.
    const since = Math.max(this.#answeredAt() + TURNS_WITHIN_MS, fronts().at(-1)?.at ?? 0)
    const isByPerson = latestMove > since && clock.now() - latestMove < TURNS_WITHIN_MS && !isWithUs()
    this.#document.follow(app.name, isByPerson)
    if (this.isLeft) {
      this.#tell(program, 'shows another document, to which the person has turned')
      return
    }
    this.#current = { ...program, title: app.name }
    this.#own.set(nameOf(program), this.#current)
  }

  /** Whether a window was open before the latest step. */
  async #wasOpen(program: ProgramInFront): Promise<boolean> {
    const name = nameOf(program)
    const { from = 0 } = this.#step ?? {}
    const wasInFront = this.#parts.fronts().some(({ app, at }) => at < from && nameOf(app) === name)
    return wasInFront || (await this.#there).has(name)
  }

  /** Whether the latest step has brought the window to the front. People may go to one at the same moment. */
  async #judge(program: ProgramInFront): Promise<Verdict> {
    const step = this.#step
    if (!step) return theirs('no step could have brought it')
    const { fronts: getFronts, presses } = this.#parts
    const name = nameOf(program)
    if (name === this.#givenBack) return theirs('they have it again')
    const fronts = getFronts()
    const index = fronts.findLastIndex(({ app }) => nameOf(app) === name)
    const arrival = fronts[index]
    // What was missed may still come.
    const isLate = (arrival?.at ?? 0) > step.to + step.withinMs && !this.isMissing
    if (!arrival || arrival.at < step.from || isLate)
      return this.#hasTurned(program, step)
        ? own('a step has opened something in it')
        : theirs('no step could have brought it')
    const isByPerson = presses.hasAny(step.from, arrival.at)
    const isNew = !(await this.#wasOpen(program))
    const isMeant = step.isMeant(program, isNew && !isByPerson)
    // What somebody presses meanwhile opens windows of the program in which they are.
    const left = fronts.slice(0, index).findLast(({ app, at }) => at <= step.from || !this.knows(app))
    const isOfSameProgram = arrival.app.processId === left?.app.processId
    if (isByPerson && (isOfSameProgram || !isMeant))
      return theirs('they had pressed something before it came')
    if (this.knows(program)) return own('a step has brought it back')
    if (!isMeant && !(isNew && isOfSameProgram)) return theirs('it came up by itself')
    return own(isNew ? 'a step has opened it' : 'a step has brought it forward')
  }

  /** Whether a page or a document has opened inside the window that was in front all the time. */
  #hasTurned(program: ProgramInFront, { isInside, from, before }: Step): boolean {
    return (
      this.isAwaited &&
      isInside &&
      before?.window === program.window &&
      before?.title !== program.title &&
      !this.#parts.presses.hasAny(from, this.#parts.clock.now())
    )
  }

  /** People's titles stand in no file. */
  #tell(program: ProgramInFront, what: string): void {
    const told = `${nameOf(program)} ${what}`
    if (told === this.#told) return
    this.#told = told
    logger.info(`A window of ${program.appName} ${what}`)
    logger.debug(program.title)
  }
}
