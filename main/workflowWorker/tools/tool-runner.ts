import { createLogger } from '#main/node'
import { firstCharacters, messageOf } from '#shared/lib'
import { type ChatContent, textBlock } from '#shared/text-tasks'
import { REPLY_TOOL, type WorkflowStatusUpdate } from '#shared/workflow'
import { Approvals, type Approve } from './approvals.ts'
import { CallGuard, restrictionCodes } from './call-guard.ts'
import { checkInput } from './check-input.ts'
import type { CallNotes, ToolContext } from './context.ts'
import { reportsFailure } from './failures.ts'
import { isAppOrDomainBlocked } from './organization-rules.ts'
import type { NeededConsent, Tool, ToolAnswer, ToolRefusal } from './tool.ts'
import { displayToolArgs, LONGEST_SHOWN_VALUE, type ToolCall } from './tool-call.ts'
import { normalizeToolCallArgs, resolveAgentToolName } from './tool-names.ts'

const logger = createLogger('[ToolExec]')

interface ToolRunnerLinks {
  /** Aborted at the end of the run, however it ends: no further call is made. */
  readonly over: AbortSignal
  readonly tools: readonly Tool[]
  /** What the model reads of a result: long ones are cut, and kept whole for it. */
  readonly shorten: (text: string, context: ToolContext, toolName: string) => string
  readonly tell: (status: Omit<WorkflowStatusUpdate, 'requestId' | 'timestamp'>) => void
  readonly createContext: (
    callId: string,
    notes: CallNotes,
  ) => Omit<ToolContext, 'tellProgress' | 'callTool' | 'completedTools'>
  readonly approve: Approve
}

interface Answer {
  /** What the conversation goes on with. */
  readonly text: string
  /** What the person reads instead, where that is more. */
  readonly reply?: CallNotes['reply']
}

interface Result {
  readonly text: string
  readonly images?: CallNotes['images']
  readonly isFailed: boolean
}

const newNotes = (): CallNotes => ({ saved: [], consumedIds: new Set() })

const failed = (text: string): Result => ({ text, isFailed: true })

/** Some models write a whole call into the name, with the person's own words in it. */
const loggedName = (name: string): string => (/^[\w-]{1,64}$/.test(name) ? name : '…')

/** Carries out what the model calls for in one run, and asks the person where that is needed. */
export class DesktopToolsService {
  readonly #links: ToolRunnerLinks
  readonly #guard = new CallGuard()
  readonly #approvals: Approvals
  readonly #started = new Set<string>()
  /** By their names. */
  readonly #completed = new Set<string>()
  #turn: readonly ToolCall[] = []
  #running: readonly Promise<unknown>[] = []
  #answer: Answer | null = null
  #count = 0
  #hasActed = false
  #uselessTurns = 0

  constructor(links: ToolRunnerLinks) {
    this.#links = links
    this.#approvals = new Approvals(links.approve)
  }

  /** Once the assistant has given it. */
  get answer(): Answer | null {
    return this.#answer
  }

  /** Calls that were really made. */
  get count(): number {
    return this.#count
  }

  /** The last thing that was to be done, and not only read or asked, is done. */
  get hasActed(): boolean {
    return this.#hasActed
  }

  /** So many turns have passed since a call last did something. */
  get uselessTurns(): number {
    return this.#uselessTurns
  }

  /** Settles when nothing is being done any more. */
  async idle(): Promise<void> {
    await Promise.allSettled(this.#running)
  }

  /** The calls as they are going to be made: by their right names, as the person has approved or changed them. */
  async prepare(calls: readonly ToolCall[]): Promise<readonly ToolCall[]> {
    const names = this.#links.tools.map(({ name }) => name)
    const repaired = calls.map((call): ToolCall => {
      const name = resolveAgentToolName(call.name, names) ?? call.name
      if (name !== call.name) logger.info(`resolved tool "${loggedName(call.name)}" -> "${name}"`)
      return { ...call, name, args: this.#repair(name, call.args) }
    })
    this.#turn = await this.#askFor(repaired)
    return this.#turn
  }

  /**
   * Makes the calls that were prepared. Those that only read run side by side, all others one after the other; the
   * answer to the person comes last, once it is known how the others went.
   */
  runAll(): ReadonlyMap<string, Promise<ChatContent>> {
    const calls = this.#turn
    const results = new Map<string, Promise<Result>>()
    let before: Promise<unknown> = Promise.resolve()
    const others = calls.filter(({ name }) => name !== REPLY_TOOL)
    for (const call of others) {
      const earlier = [...results.values()]
      const isReading = this.#find(call.name)?.category === 'observe'
      const start = isReading ? before : Promise.allSettled(earlier)
      const result = start.then(() => this.#make(call))
      results.set(call.id, result)
      if (!isReading) before = result.catch(() => undefined)
    }
    for (const call of calls.filter((one) => !others.includes(one))) {
      const earlier = Promise.all(results.values())
      const result = earlier.then((made) =>
        made.some(({ isFailed }) => isFailed)
          ? failed('NOT FINISHED. Another call of this turn failed: look at its result first.')
          : this.#make(call),
      )
      results.set(call.id, result)
    }
    this.#running = [...results.values()]
    void Promise.allSettled(results.values()).then((made) => {
      const isUseful = made.some((call) => call.status === 'fulfilled' && !call.value.isFailed)
      this.#uselessTurns = isUseful ? 0 : this.#uselessTurns + 1
    })
    return new Map(
      Array.from(results, ([id, result]) => {
        const content = result.then(({ text, images }) => (images ? [textBlock(text), ...images] : text))
        // A stopped run no longer listens to all of them.
        content.catch(() => undefined)
        return [id, content]
      }),
    )
  }

  #find(name: string): Tool | undefined {
    return this.#links.tools.find((tool) => tool.name === name)
  }

  /** Arguments as the tool of that name looks for them. */
  #repair(name: string, args: ToolCall['args']): ToolCall['args'] {
    return normalizeToolCallArgs(args, Object.keys(this.#find(name)?.input.shape ?? {}))
  }

  async #askFor(calls: readonly ToolCall[]): Promise<readonly ToolCall[]> {
    const asked = calls.flatMap((call) => {
      const tool = this.#find(call.name)
      if (!tool?.approval || call.problem || this.#guard.isBlocked(tool, call.args)) return []
      const checked = checkInput(tool, call.args)
      const context = this.#links.createContext(call.id, newNotes())
      // Nobody is asked about what isn't done anyway.
      if (!('values' in checked) || this.#forbiddenBy(tool, checked.values, context)) return []
      return [{ call, tool, question: tool.approval }]
    })
    if (asked.length === 0) return calls
    for (const { call } of asked) this.#tellStart(call)
    const decided = new Map((await this.#approvals.ask(asked)).map((call) => [call.id, call]))
    return calls.map((call) => decided.get(call.id) ?? call)
  }

  #tellStart({ id, name, args }: ToolCall): void {
    if (this.#started.has(id)) return
    this.#started.add(id)
    this.#links.tell({
      status: 'executing-start',
      toolName: name,
      toolCallId: id,
      message: displayToolArgs(args),
    })
  }

  async #make(call: ToolCall, agreedApp?: string): Promise<Result> {
    this.#links.over.throwIfAborted()
    const tool = this.#find(call.name)
    if (!tool)
      return failed(
        `Tool "${call.name}" is not available. Please use only the tools listed in the available tools.`,
      )
    const isNew = agreedApp === undefined && !call.problem
    const refusal = isNew ? this.#guard.refuse(tool, call.args) : null
    // Most refused calls only repeat an earlier one, so whether something was done stays as it is.
    if (refusal !== null) return this.#tellFailure(call, refusal)
    const made = await this.#carryOut(call, tool, agreedApp)
    if (tool.category !== 'observe' && tool.category !== 'interact') this.#hasActed = !made.isFailed
    return made
  }

  async #carryOut(call: ToolCall, tool: Tool, agreedApp: string | undefined): Promise<Result> {
    const { name, args, problem } = call
    if (problem) return failed(`Tool error: "${name}" was not called, as ${problem}`)
    const checked = checkInput(tool, args)
    if (!('values' in checked)) return this.#tellFailure(call, checked.problem)
    const notes = newNotes()
    const context = this.#contextOf(call, notes, agreedApp)
    const forbidden = this.#forbiddenBy(tool, checked.values, context)
    if (forbidden) return this.#refuse(call, tool, forbidden)
    if (tool.approval && !this.#approvals.isAllowed(call)) return this.#reject(call, tool, args)
    const consent = agreedApp === undefined && (await tool.needsConsent?.(checked.values, context))
    if (consent) return this.#makeWithConsent(call, tool, consent)
    this.#tellStart(call)
    this.#count++
    const answer = await this.#ask(tool, checked.values, context)
    if (typeof answer !== 'string') return this.#refuse(call, tool, answer)
    // What people are told may well begin like a failure: "Error 404 means …".
    const isFailed = name === REPLY_TOOL ? !notes.reply : reportsFailure(answer)
    if (!isFailed) {
      this.#guard.noteCompleted(tool, args)
      this.#completed.add(name)
    }
    if (name === REPLY_TOOL && !isFailed) this.#answer = { text: answer, reply: notes.reply }
    const text = this.#links.shorten(answer, context, name)
    if (name !== REPLY_TOOL) notes.resultSummary ??= firstCharacters(answer, LONGEST_SHOWN_VALUE)
    this.#tellEnd(call, notes, isFailed)
    return { text, isFailed, images: notes.images }
  }

  #contextOf({ id, name }: ToolCall, notes: CallNotes, agreedApp?: string): ToolContext {
    let steps = 0
    return {
      ...this.#links.createContext(id, notes),
      agreedApp,
      completedTools: this.#completed,
      tellProgress: (progress) =>
        this.#links.tell({ status: 'executing-progress', toolName: name, toolCallId: id, ...progress }),
      callTool: (inner, args) =>
        this.#makeStep({ id: `${id}_${++steps}`, name: inner, args: this.#repair(inner, args) }, id, notes),
    }
  }

  /** People see a step of another call by itself only when there is something to ask or to tell them. */
  async #makeStep(step: ToolCall, callId: string, notes: CallNotes): Promise<Result> {
    this.#links.over.throwIfAborted()
    const tool = this.#find(step.name)
    if (!tool || tool.approval) return failed(`Error: "${step.name}" can't be a step here.`)
    const checked = checkInput(tool, step.args)
    if (!('values' in checked)) return failed(checked.problem)
    const context = this.#contextOf({ ...step, id: callId }, notes)
    const forbidden = this.#forbiddenBy(tool, checked.values, context)
    if (forbidden) return this.#refuse(step, tool, forbidden)
    const consent = await tool.needsConsent?.(checked.values, context)
    if (consent) return this.#makeWithConsent(step, tool, consent)
    const text = await this.#ask(tool, checked.values, context)
    if (typeof text !== 'string') return this.#refuse(step, tool, text)
    return { text, isFailed: reportsFailure(text) }
  }

  async #makeWithConsent(call: ToolCall, tool: Tool, consent: NeededConsent): Promise<Result> {
    const { question, appName, shown } = consent
    // Elsewhere the same call may be harmless.
    const act = { ...call.args, ...shown, appName }
    if (this.#guard.isBlocked(tool, act)) return this.#reject(call, tool, act)
    this.#tellStart(call)
    const [decided = call] = await this.#approvals.ask([{ call, tool, question, shown }])
    if (!this.#approvals.isAllowed(call)) return this.#reject(call, tool, act)
    const made = await this.#make(decided, appName)
    return decided.isEdited
      ? { ...made, text: `The user changed the arguments to ${displayToolArgs(decided.args)}. ${made.text}` }
      : made
  }

  #forbiddenBy(
    tool: Tool,
    values: Readonly<Record<string, unknown>>,
    context: Pick<ToolContext, 'settings' | 'screen'>,
  ): ToolRefusal | null {
    const touched = tool.touches?.(values)
    if (!touched) return null
    return isAppOrDomainBlocked(context, tool.name, touched === 'program in front' ? undefined : touched)
  }

  #refuse(call: ToolCall, tool: Tool, { text, status, details = {} }: ToolRefusal): Result {
    this.#tellStart(call)
    this.#links.tell({ status, toolName: tool.name, toolCallId: call.id, message: JSON.stringify(details) })
    const code = restrictionCodes[status]
    // In another program the same call may be allowed, and rules change.
    if (status === 'executing-org-block') return failed(`Error: ${code} - ${text}`)
    // A text that found no place can be typed once its field was clicked.
    if (status !== 'executing-type-focus-block') this.#guard.noteBlocked(tool, call.args)
    return failed(`${code}: ${text}`)
  }

  #reject(call: ToolCall, tool: Tool, act: Readonly<Record<string, unknown>>): Result {
    this.#guard.noteBlocked(tool, act)
    return this.#tellFailure(
      call,
      `The user rejected this "${call.name}" call. It was not made. Do not try to reach the same by another way.`,
    )
  }

  async #ask(
    tool: Tool,
    values: Readonly<Record<string, unknown>>,
    context: ToolContext,
  ): Promise<ToolAnswer> {
    const { signal } = context
    try {
      signal.throwIfAborted()
      const answer = await tool.run(values, context)
      signal.throwIfAborted()
      return answer
    } catch (error) {
      if (signal.aborted) throw signal.reason
      const message = messageOf(error)
      return `Tool error: Please check your input and try again. (${message})`
    }
  }

  /** A step that people have seen begin doesn't stay open. */
  #tellFailure(call: ToolCall, text: string): Result {
    if (this.#started.has(call.id)) this.#tellEnd(call, { ...newNotes(), resultSummary: text }, true)
    return failed(text)
  }

  #tellEnd(
    { id, name, args }: ToolCall,
    { saved, consumedIds, produced, reply: _reply, images: _images, ...more }: CallNotes,
    isFailed: boolean,
  ) {
    this.#links.tell({
      status: 'executing-complete',
      toolName: name,
      toolCallId: id,
      ...more,
      // Those that it was made with: the person may have changed them.
      message: displayToolArgs(args),
      ...(isFailed && { isFailed }),
      ...(saved.length > 0 && { contentItems: saved }),
      ...(consumedIds.size > 0 && { consumedContentIds: [...consumedIds] }),
      ...(produced && { producedContent: produced.text, producedContentId: produced.id }),
    })
  }
}
