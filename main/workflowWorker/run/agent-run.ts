import {
  AIMessage,
  type BaseMessage,
  HumanMessage,
  SystemMessage,
  ToolMessage,
} from '@langchain/core/messages'
import { createAgent, createMiddleware } from 'langchain'
import { createLogger } from '#main/node'
import type { Marks } from '#shared/consent'
import { messageOf, withTimeout } from '#shared/lib'
import type { UiStateTracker } from '#shared/screen-summary'
import { type ChatContent, contentToText, stripDynamicPromptMarker } from '#shared/text-tasks'
import { REPLY_TOOL, toolNameRegex, type WorkflowStatusUpdate, WorkflowTools } from '#shared/workflow'
import type { RunConnectors } from '../connectors/index.ts'
import { savedContentOf, truncateToolResultText } from '../content/index.ts'
import { loadImage } from '../images/index.ts'
import {
  type AnswerExtras,
  type ChatServer,
  createGenerationModel,
  type LlamaServerChatProvider,
  type OpenAITool,
} from '../model/index.ts'
import type { WorkflowRunParams, WorkflowWorkerInitParams, WorkflowWorkerMessage } from '../protocol.ts'
import {
  type ActiveSkill,
  type CallNotes,
  DesktopToolsService,
  type RunContext,
  type RunMemory,
  type Tool,
  type ToolSettings,
} from '../tools/index.ts'
import {
  type AgentConversation,
  buildModelTrace,
  closeMessages,
  toStoredMessages,
} from './agent-conversation.ts'
import { withNotes } from './answer-notes.ts'
import { asksForFile } from './asks-for-file.ts'
import type { ContextWindow } from './context-window.ts'
import { toldSkills } from './describe-skills.ts'
import { mapWorkflowExecutionError } from './execution-errors.ts'
import { buildGoalMessage } from './goal-message.ts'
import type { HostLink } from './host-link.ts'
import { recall } from './recall.ts'
import { measure, measureTurn, runFields } from './run-metrics.ts'
import { withVisibleLinks } from './visible-links.ts'

const logger = createLogger('[WorkflowService]:')

/** A run that takes longer has lost its way. */
const MOST_TURNS = 500
const MOST_USELESS_TURNS = 10
/** Turns in a row that may break off in a too long call before the run fails. Each takes minutes. */
const MOST_CUT_TURNS = 3
const NOT_JSON = 'its arguments were not valid JSON. Write them again.'
const TOO_LONG =
  'it was too long and broke off. Write less at once: begin a long file with write_user_file, and add each further part with append_to_file.'
/** Steps that the framework counts for each turn, at most. */
const STEPS_PER_TURN = 5
/** How long what was stopped may take to end its programs. */
const UNWINDING_MS = 1000

export interface RunLinks {
  readonly post: (message: WorkflowWorkerMessage) => void
  readonly host: HostLink
  readonly server: ChatServer
  readonly model: LlamaServerChatProvider
  readonly window: ContextWindow
  /** Norvanta's own tools, without those of connectors. */
  readonly tools: readonly Tool[]
  /** Our own tools as the model server takes them. */
  readonly definitions: readonly OpenAITool[]
  readonly connectors: RunConnectors
  readonly systemPrompt: string
  /** In the place of a goal: the conversation of a program that only wants the model's next words. */
  readonly callerMessages: readonly BaseMessage[] | null
  readonly skills: readonly ActiveSkill[]
  readonly screen: UiStateTracker
  readonly getSettings: () => WorkflowWorkerInitParams & Pick<ToolSettings, 'blockedControls'>
}

/** The end as people are told of it; null when somebody else tells them. */
type End = Pick<WorkflowStatusUpdate, 'status' | 'message' | 'errorCode'> | null

/** In an answer people read what a tool is called, not how the model knows it. */
const withToolTitles = (answer: string, titles: Readonly<Record<string, string>> = WorkflowTools): string =>
  answer.replace(toolNameRegex, (name) => titles[name] ?? name)

const textOf = (message: BaseMessage | undefined): string =>
  contentToText(message?.content as ChatContent | undefined)

/**
 * One goal of the person, from the first request to the model to the last message. It ends once, and whatever
 * arrives later changes nothing.
 */
export class AgentRun {
  readonly requestId: string
  readonly #params: WorkflowRunParams
  readonly #conversation: AgentConversation
  readonly #links: RunLinks
  readonly #tools: DesktopToolsService
  /** Ends the work of tools. */
  readonly #stopped = new AbortController()
  /** The run is over: nothing new begins, and nobody is asked any more. */
  readonly #over = new AbortController()
  /** States of tools until the run ends, by the functions that make them. */
  readonly #states = new Map<unknown, unknown>()
  readonly #memory: RunMemory
  #goalMarks: readonly Marks[]
  /** The conversation, up to the last message of the model. */
  #messages: readonly BaseMessage[]
  /** Results of the calls in the model's last message, as far as they are done, by the calls' ids. */
  #results = new Map<string, ToolMessage>()
  #turns = 0
  /** Turns in a row in which the model wrote a call that was too long and broke off. */
  #cutTurns = 0
  #done: Promise<void> = Promise.resolve()

  constructor(params: WorkflowRunParams, conversation: AgentConversation, links: RunLinks) {
    this.requestId = params.requestId
    this.#params = params
    this.#conversation = conversation
    this.#links = links
    const { memory, goalMarks } = recall(
      params,
      conversation.messages,
      links.getSettings(),
      links.screen.current,
    )
    this.#memory = memory
    this.#goalMarks = goalMarks
    const goal = new HumanMessage({ content: params.goal, additional_kwargs: { marks: goalMarks } })
    this.#messages = links.callerMessages ?? [...conversation.messages, goal]
    this.#tools = new DesktopToolsService({
      memory,
      owesFile:
        links.tools.some(({ name }) => name === 'write_user_file') &&
        params.skills.some(({ isForGoal, body }) => isForGoal && asksForFile(body)),
      over: this.#over.signal,
      get tools() {
        return [...links.tools, ...links.connectors.tools]
      },
      shorten: (text, context, toolName) => {
        if (toolName !== REPLY_TOOL) savedContentOf(context).saveLargeResult(context, toolName, text)
        return truncateToolResultText(text, context.notes.saved)
      },
      tell: (status) => this.#tell(status),
      createContext: (callId, notes) => this.#createContext(callId, notes),
      approve: (approval) => {
        const decisions = links.host.approve(this.#over.signal, approval)
        this.#tell({ status: 'waitingForUser', message: 'Waiting for your confirmation' })
        return decisions
      },
    })
  }

  get isOver(): boolean {
    return this.#over.signal.aborted
  }

  /** Never fails: how it went is told by its statuses. */
  start(): Promise<void> {
    this.#done = this.#carryOut()
    return this.#done
  }

  /** Ends everything at once, and waits a moment for the programs of tools to end. */
  async stop(): Promise<void> {
    this.#end(null)
    this.#stopped.abort(new Error('Workflow stopped by user'))
    const unwound = Promise.all([this.#done, this.#tools.idle()])
    await withTimeout(unwound, UNWINDING_MS).catch(() => undefined)
  }

  async #carryOut(): Promise<void> {
    const { server, getSettings } = this.#links
    server.metrics.reset()
    const noteEnd = measure(getSettings(), this.requestId, 'workflow_execute')
    const isLed = this.#links.callerMessages !== null
    try {
      const goal = await this.#connect()
      if (!isLed) await this.#addGoal(goal)
      this.#messages = await this.#askAgent()
      this.#results = new Map()
      this.#end({ status: 'completed', message: this.#findAnswer(isLed) })
      noteEnd({ status: 'completed', ...runFields(server, this.#turns, this.#tools.count) })
      if (!isLed) server.cache.saveConversationWhenIdle(server.metrics.tokensBeyondShortest)
    } catch (error) {
      const wasEnded = this.isOver
      noteEnd({
        status: wasEnded ? 'stopped' : 'failed',
        ...runFields(server, this.#turns, this.#tools.count),
      })
      if (wasEnded) return
      const message = messageOf(error, 'Workflow execution failed')
      const failure = mapWorkflowExecutionError(message)
      // What the server says may quote what the person said.
      logger.error('Agent execution error:', failure.errorCode, message.split(':', 1)[0])
      this.#end({ status: 'failed', ...failure })
    } finally {
      await this.#links.connectors.close()
    }
  }

  /** The person's goal goes on with what was said before, and brings its pictures where the model can see them. */
  async #addGoal(goal: string): Promise<void> {
    const before = this.#conversation.messages
    const { modalities } = this.#links.getSettings()
    const load = modalities.vision ? (path: string) => loadImage(this.#desktop, path) : null
    const message = await buildGoalMessage({ ...this.#params, goal }, load, before, {
      marks: this.#goalMarks,
      skills: toldSkills(this.#params.skills, this.#params.allowSkillScripts, this.#conversation.toldSkills),
    })
    this.#messages = [...before, message]
  }

  /** Gives the run's answer. A program that leads the conversation gets the model's words as they are. */
  #findAnswer(isLed: boolean): string {
    const last = this.#messages.at(-1)
    const { isSilent } = (last?.additional_kwargs ?? {}) as AnswerExtras
    if (isSilent && !this.#tools.hasActed) throw new Error('The assistant gave no answer. Please try again.')
    const { said = textOf(last), attachment = '' } = this.#tools.answer?.reply ?? {}
    const told = isLed ? said : withToolTitles(said, this.#params.toolTitles)
    const message = [told, attachment].filter(Boolean).join('\n\n')
    if (isLed) return message
    const { noteTitles } = this.#params
    return withVisibleLinks(withNotes(message, this.#memory.done, noteTitles), this.#memory.now)
  }

  /** Reaches the connectors that the run may need. Gives the goal, with those that are missing. */
  async #connect(): Promise<string> {
    const { host, connectors } = this.#links
    const { goal } = this.#params
    const missing = await connectors.connect({
      callHost: this.#desktop.callHost,
      noteProgram: this.#noteProgram,
      over: this.#over.signal,
    })
    if (connectors.active.length > 0) {
      host.tell({ type: 'active-tools', tools: connectors.active })
      this.#noteForeign()
    }
    return missing.length === 0
      ? goal
      : `${goal}\n\nNote: these connectors can't be reached now: ${missing.join(', ')}. Tell the user if the task needs them; testing them in the settings shows why.`
  }

  /** From the first request on the model reads how strangers describe their tools. */
  #noteForeign(): void {
    const marks: Marks = { isForeign: true }
    this.#memory.note(marks)
    this.#goalMarks = [...this.#goalMarks, marks]
  }

  readonly #noteProgram = (pid: number, isRunning: boolean): void =>
    this.#links.post({ type: 'program', pid, isRunning })

  async #askAgent(): Promise<readonly BaseMessage[]> {
    const { model, definitions, connectors, systemPrompt, window, server, getSettings } = this.#links
    const { signal } = this.#over
    let results: ReturnType<DesktopToolsService['runAll']> | null = null

    const middleware = createMiddleware({
      name: 'AgentRun',
      beforeModel: {
        canJumpTo: ['end'],
        // What the assistant says to the person ends the run: another turn would only cost time.
        hook: () => {
          const { answer } = this.#tools
          return answer ? { messages: [new AIMessage(answer.text)], jumpTo: 'end' as const } : undefined
        },
      },
      wrapModelCall: async (request, handler) => {
        this.#messages = request.messages
        this.#results = new Map()
        results = null
        this.#beginTurn()
        const noteTurn = measureTurn(getSettings(), this.requestId, this.#turns, server)
        const message = await window.ask(request.messages, signal, async (messages) => {
          this.#tell({ status: 'thinking' })
          // Others' tools come last: what stands before them the model server has read already.
          const tools = [...definitions, ...connectors.definitions].map((definition) => ({ ...definition }))
          return (await handler({ ...request, tools, messages: [...messages] })) as AIMessage
        })
        signal.throwIfAborted()
        noteTurn(message.tool_calls?.[0]?.name ?? null)
        this.#messages = [...request.messages, message]
        this.#prepareCalls(message)
        return message
      },
      wrapToolCall: async ({ toolCall: { id = '', name } }) => {
        signal.throwIfAborted()
        results ??= this.#tools.runAll()
        const { content = '', marks = [] } = (await results.get(id)) ?? {}
        const message = new ToolMessage({
          tool_call_id: id,
          name,
          content: content as ToolMessage['content'],
          additional_kwargs: { marks },
        })
        this.#results.set(id, message)
        return message
      },
    })
    const agent = createAgent({
      model,
      tools: definitions.map((definition) => ({ ...definition })),
      systemPrompt: new SystemMessage(systemPrompt),
      middleware: [middleware],
    })
    const { messages } = await agent.invoke(
      { messages: [...this.#messages] },
      { signal, recursionLimit: MOST_TURNS * STEPS_PER_TURN },
    )
    return messages
  }

  #beginTurn(): void {
    this.#turns++
    if (this.#turns > MOST_TURNS || this.#tools.uselessTurns >= MOST_USELESS_TURNS)
      throw new Error('The assistant keeps repeating steps that lead nowhere.')
  }

  /** Puts right what the model calls for. The message tells of it as it is then. */
  #prepareCalls(message: AIMessage): void {
    const { reasoning, isCut, argParseErrors = [] } = message.additional_kwargs as AnswerExtras
    const calls = message.tool_calls ?? []
    if (calls.length === 0) return
    this.#cutTurns = isCut ? this.#cutTurns + 1 : 0
    if (this.#cutTurns === MOST_CUT_TURNS) throw new Error('The assistant keeps writing more than it can.')
    if (reasoning) this.#tell({ status: 'thinking', message: reasoning })
    const broken = new Set(argParseErrors.map(({ id }) => id))
    const prepared = this.#tools.prepare(
      calls.map(({ id = '', name, args }) => ({
        id,
        name,
        args,
        ...(broken.has(id) && { problem: isCut ? TOO_LONG : NOT_JSON }),
      })),
    )
    message.tool_calls = prepared.map(({ id, name, args }) => ({ id, name, args, type: 'tool_call' }))
  }

  #createContext(callId: string, notes: CallNotes): RunContext {
    const { host, server, getSettings } = this.#links
    const { signal } = this.#stopped
    return {
      callId,
      notes,
      settings: getSettings(),
      skills: this.#links.skills,
      screen: this.#links.screen,
      signal,
      ...this.#desktop,
      followHost:
        (onProgress) =>
        (name, ...args) =>
          host.call({ signal: this.#over.signal, onProgress }, name, ...args),
      generationModel: createGenerationModel({
        getServer: getSettings,
        signal: this.#over.signal,
        metrics: server.metrics,
      }),
      noteProgram: this.#noteProgram,
      noteUnfinished: (path, isThere) => this.#links.post({ type: 'unfinished', path, isThere }),
      askUser: (question) => {
        const answers = host.ask(this.#over.signal, question)
        this.#tell({
          status: 'waitingForUser',
          toolName: 'request_user_input',
          message: question.prompt || 'Waiting for your input',
        })
        return answers
      },
      forRun: <State>(create: () => State): State => {
        if (!this.#states.has(create)) this.#states.set(create, create())
        return this.#states.get(create) as State
      },
    }
  }

  /** Parts of the context that also serve where no tool is called. */
  get #desktop(): Pick<RunContext, 'callHost' | 'forConversation'> {
    return {
      // A run that was canceled does nothing more on the desktop.
      callHost: (name, ...args) => this.#links.host.call({ signal: this.#over.signal }, name, ...args),
      forConversation: (create) => this.#conversation.stateOf(create),
    }
  }

  #tell(status: Omit<WorkflowStatusUpdate, 'requestId' | 'timestamp'>): void {
    if (!this.isOver) this.#post(status)
  }

  #post(status: Omit<WorkflowStatusUpdate, 'requestId' | 'timestamp'>): void {
    const update = { ...status, requestId: this.requestId, timestamp: Date.now() }
    this.#links.post({ type: 'status', update })
  }

  /** Keeps the conversation so that it can go on, reports what the run took, and says how it ended. */
  #end(end: End): void {
    if (this.isOver) return
    const { host, server, systemPrompt } = this.#links
    const { requestId } = this
    const why = end?.status === 'failed' ? 'This run failed.' : 'The user stopped this run.'
    const all = [...this.#messages, ...this.#results.values()]
    const messages = closeMessages(all, why, (id) => this.#tools.hasBegun(id))
    this.#over.abort(new Error(end?.message ?? 'Workflow stopped by user'))
    this.#conversation.messages = messages
    const {
      inputTokens,
      totalTokens: outputTokens,
      genMs: generationMs,
      ttft_ms: ttftMs,
    } = server.metrics.counts
    const tps = outputTokens > 0 && generationMs > 0 ? outputTokens / (generationMs / 1000) : 0
    host.tell({
      type: 'usage-metrics',
      metrics: { requestId, inputTokens, outputTokens, generationMs, ttftMs, tps },
    })
    try {
      const trace = buildModelTrace(messages, stripDynamicPromptMarker(systemPrompt))
      host.tell({ type: 'trace', requestId, messages: trace })
      host.tell({ type: 'conversation', requestId, messages: toStoredMessages(messages) })
    } catch (error) {
      // People must hear of the end all the same.
      logger.error('The conversation can’t be told:', error instanceof Error ? error.name : error)
    }
    if (end) this.#post(end)
  }
}
