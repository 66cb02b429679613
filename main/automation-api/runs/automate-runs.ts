import type { IncomingMessage, ServerResponse } from 'node:http'
import { createLogger } from '#main/node'
import type { WorkflowChannel } from '#main/workflow'
import { type ClientToolResult, resolveRunToolAllowList } from '#shared/automation'
import { messageOf } from '#shared/lib'
import { type AutomationStartRequest, WORKFLOW_PROCESS_REQUEST_ID } from '#shared/workflow'
import { AutomateHttpError, type AutomatePreferences, json, SseStream } from '../server/index.ts'
import type { AnswerFormat } from './answer-format.ts'
import { AutomateRunSession, type RunListener, type RunOutcome } from './automate-run-session.ts'
import { joinTexts } from './conversation.ts'
import { Repeats } from './repeats.ts'
import { answerSchemaOf, responseFormatInstruction } from './response-format.ts'
import { httpStatusOf, type RecordOrigin, recordOf } from './run-record.ts'
import { validateRunRequest } from './run-request.ts'

const logger = createLogger('[AutomateHttpServer]')

/** A run waits so long for tools of its program. */
const SUSPENSION_MS = 120_000

export interface AutomateRunsParts {
  readonly host: Pick<
    WorkflowChannel,
    | 'start'
    | 'endRun'
    | 'provideUserInput'
    | 'provideToolDecision'
    | 'provideToolResults'
    | 'terminateProcess'
    | 'getRuntimeInfo'
  >
  readonly preferences: () => Promise<AutomatePreferences>
  /** Names of the person's connectors. */
  readonly registeredServers: () => Promise<readonly string[]>
  /** The person's organizations let them use connectors of their own. */
  readonly mayBringConnectors: () => boolean
  /** False while the person has yet to accept new terms. */
  readonly mayBegin: () => boolean
  readonly origin: () => RecordOrigin
  /** Why the run can't go on with this model; null where it can. */
  readonly problemWithModel: (modelName: string | undefined) => string | null
  /** The folder of runs that want one of their own. */
  readonly workspace: string
}

interface Waiting {
  readonly request: IncomingMessage
  readonly response: ServerResponse
}

/** Runs of other programs: one at a time, and none beside one of the person. */
export class AutomateRuns {
  readonly #parts: AutomateRunsParts
  readonly #repeats = new Repeats()
  /** The run or change of model that keeps new runs from starting. Only its own end lets go of it. */
  #holder: object | null = null
  #suspended: { readonly session: AutomateRunSession; readonly timer: NodeJS.Timeout } | null = null
  /** The run that somebody waits for, or that stands still. */
  #session: AutomateRunSession | null = null
  /** Nobody is signed in whose assistant could work. */
  #isClosed = true

  constructor(parts: AutomateRunsParts) {
    this.#parts = parts
  }

  get isBusy(): boolean {
    return this.#holder !== null
  }

  get isAwaitingToolResults(): boolean {
    return this.#suspended !== null
  }

  /** Runs begin only between a sign-in and the first step of the sign-out. */
  setOpen(isOpen: boolean): void {
    this.#isClosed = !isOpen
    if (!isOpen) this.stop('The user is signing out of Norvanta')
  }

  /** Ends what goes on for other programs. */
  stop(reason = 'The Automate HTTP server stopped'): void {
    const session = this.#session
    if (!session) return
    this.#resume()
    void session.end(reason)
    this.#letGo(session)
  }

  /** Does something during which no run can begin. */
  async occupy<Result>(busyMessage: string, work: () => Promise<Result>): Promise<Result> {
    if (this.isBusy) throw new AutomateHttpError(409, busyMessage)
    const holder = {}
    this.#holder = holder
    try {
      return await work()
    } finally {
      if (this.#holder === holder) this.#holder = null
    }
  }

  /** Starts a run, and answers when it is over or calls tools of the program. */
  async begin(
    { request, response }: Waiting,
    body: unknown,
    read: (body: unknown) => { readonly wish: unknown; readonly format: AnswerFormat },
  ): Promise<void> {
    this.#repeats.refuse(request, body)
    const [preferences, servers] = await Promise.all([
      this.#parts.preferences(),
      this.#parts.registeredServers(),
    ])
    // Nobody would end a run whose program has gone before it began.
    if (response.destroyed) return
    this.#requireIdle()
    const { wish, format } = read(body)
    const checked = validateRunRequest(wish, servers)
    if (checked.mcpServers && !this.#parts.mayBringConnectors())
      throw new Error(
        'mcpServers can’t be used: an organization of the user allows no connectors of their own',
      )
    const session = new AutomateRunSession(checked, this.#parts.host)
    this.#holder = session
    this.#session = session
    void session.start(this.#startRequestOf(session, preferences)).then(() => this.#closeSuspended(session))
    await this.#respond(response, session, format, () => this.#repeats.note(body, () => session.isOver))
  }

  /** The run that waits for results under this token. */
  findSuspended(resumeToken: string): AutomateRunSession | null {
    const { session } = this.#suspended ?? {}
    return session?.resumeToken === resumeToken ? session : null
  }

  /** Goes on with the results of the program's tools. */
  async goOn(
    response: ServerResponse,
    body: unknown,
    session: AutomateRunSession,
    results: readonly ClientToolResult[],
    format: AnswerFormat,
  ): Promise<void> {
    this.#repeats.note(body, () => session.isOver)
    this.#resume()
    session.takeResults(results)
    await this.#respond(response, session, format)
  }

  /** Ends whatever run there is, also one of the person's own. With force the worker ends, too. */
  cancelActiveRun(isForced: boolean) {
    const { host } = this.#parts
    const { activeRequestId: requestId, workerRunning, status: workflowStatus } = host.getRuntimeInfo()
    if (requestId === null && !(workerRunning && isForced))
      return { stopped: false, mode: 'none', requestId, workflowStatus }
    if (isForced) void host.terminateProcess({ requestId: requestId ?? WORKFLOW_PROCESS_REQUEST_ID })
    else if (requestId) void host.endRun(requestId)
    logger.info(`${isForced ? 'Terminated the workflow worker' : 'Cancelled the active workflow'} on request`)
    return { stopped: true, mode: isForced ? 'terminate' : 'cancel', requestId, workflowStatus }
  }

  #requireIdle(): void {
    if (this.#isClosed) throw new AutomateHttpError(409, 'Nobody is signed in to Norvanta')
    if (!this.#parts.mayBegin())
      throw new AutomateHttpError(409, 'The user has yet to accept the new Terms of Service of Norvanta')
    const { status } = this.#parts.host.getRuntimeInfo()
    if (this.isBusy || (status !== 'idle' && status !== 'terminated'))
      throw new AutomateHttpError(409, `The on-device assistant is already running or preparing (${status})`)
  }

  #startRequestOf(
    { requestId, request }: AutomateRunSession,
    { toolPolicy, defaultThinkingLevel }: AutomatePreferences,
  ): AutomationStartRequest {
    const { mode, responseFormat, answerContract } = request
    const allowed = resolveRunToolAllowList(mode, request.builtInTools, toolPolicy)
    // Who names tools wants them used.
    const answerSchema =
      mode === 'model' && !request.builtInTools?.allow?.length ? answerSchemaOf(responseFormat) : undefined
    const thinkingLevel = request.thinkingLevel ?? defaultThinkingLevel
    return {
      requestId,
      // Without a goal to show, as these aren't the person's own words.
      goal: request.prompt,
      isUnattended: true,
      isAwaited: true,
      deviceInfo: { supportsAIWorkflows: true },
      agentMode: mode,
      callerInstructions: request.additionalWorkflowPrompt,
      outputContract: joinTexts(answerContract, responseFormatInstruction(responseFormat)),
      restrictToRunWorkspace: request.restrictToWorkspace === true,
      runWorkspaceFolderPath: this.#parts.workspace,
      continuation: request.continuation === true,
      ...(thinkingLevel && { thinkingLevel }),
      selectedSkillIds: request.selectedSkillIds,
      selectedMcpServerIds: request.selectedMcpServerIds,
      inlineMcpServers: request.mcpServers,
      clientToolDefinitions: request.clientTools,
      modelSystemPrompt: request.modelSystemPrompt,
      conversation: request.conversation,
      ...(answerSchema && { answerSchema }),
      ...(allowed && { allowedBuiltInTools: allowed }),
      blockedControls: request.blockedControls,
      sampling: request.sampling,
    }
  }

  async #respond(
    response: ServerResponse,
    session: AutomateRunSession,
    format: AnswerFormat,
    onBegin = () => {},
  ): Promise<void> {
    response.on('close', () => {
      if (response.writableFinished || session.isOver) return
      logger.info('Client disconnected mid-run; cancelling', session.requestId)
      void session.end()
    })
    const stream = format.isStreamed ? new SseStream(response) : null
    if (stream) format.open(stream, session)
    try {
      const outcome = await session.next(this.#listenerFor(session, stream, format, onBegin))
      const record = recordOf(session, this.#requireBegun(outcome), this.#parts.origin())
      if (outcome.kind === 'tool-calls') this.#suspend(session)
      if (stream) format.finish(stream, record)
      else json(response, httpStatusOf(record), format.toJson(record))
    } catch (error) {
      if (!stream) throw error
      logger.error('Streamed run failed:', messageOf(error))
      format.fail(stream, messageOf(error))
    } finally {
      stream?.end()
      if (this.#suspended?.session !== session) this.#letGo(session)
    }
  }

  /** Makes the listener that tells a program of its run, from the moment on in which the assistant begins. */
  #listenerFor(
    session: AutomateRunSession,
    stream: SseStream | null,
    format: AnswerFormat,
    onBegin: () => void,
  ): RunListener {
    let follow: RunListener | null = session.hasBegun && stream ? format.begin(stream, session) : null
    return (event) => {
      if (!follow && session.hasBegun) {
        follow = stream ? format.begin(stream, session) : () => undefined
        onBegin()
        const problem = this.#parts.problemWithModel(this.#parts.host.getRuntimeInfo().modelName)
        if (problem) void session.end(problem)
      }
      follow?.(event)
    }
  }

  /** A run that somebody has stopped ends as stopped, however early that was: clients would repeat a conflict. */
  #requireBegun(outcome: RunOutcome): RunOutcome {
    if (outcome.kind === 'tool-calls' || outcome.report.hasBegun) return outcome
    const { message = 'Assistant initialization failed', errorCode, status } = outcome.report.end
    const isInTheWay = this.#parts.host.getRuntimeInfo().activeRequestId !== null
    if (status === 'terminated' || (errorCode === 'CANCELED' && !isInTheWay)) return outcome
    throw new AutomateHttpError(errorCode === 'CANCELED' || status === 'canceled' ? 409 : 400, message)
  }

  #suspend(session: AutomateRunSession): void {
    const timer = setTimeout(() => {
      logger.warn('No tool results arrived; cancelling the suspended run', session.requestId)
      void session.end()
    }, SUSPENSION_MS)
    this.#suspended = { session, timer }
  }

  #resume(): void {
    clearTimeout(this.#suspended?.timer)
    this.#suspended = null
  }

  /** Somebody may end a run while its program carries out tools. */
  #closeSuspended(session: AutomateRunSession): void {
    if (this.#suspended?.session !== session) return
    this.#resume()
    this.#letGo(session)
  }

  #letGo(session: AutomateRunSession): void {
    if (this.#holder === session) this.#holder = null
    if (this.#session === session) this.#session = null
  }
}
