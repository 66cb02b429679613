import { access } from 'node:fs/promises'
import { basename } from 'node:path'
import { isDeepStrictEqual } from 'node:util'
import { SystemMessage } from '@langchain/core/messages'
import { createLogger, getProcessOS } from '#main/node'
import { messageOf } from '#shared/lib'
import { AVG_CHARS_PER_TOKEN, LLAMA_SLOT_CONTEXT, resolveThinkingBudgetTokens } from '#shared/models'
import { UiStateTracker } from '#shared/screen-summary'
import { WORKFLOW_PROCESS_REQUEST_ID, type WorkflowStatusUpdate } from '#shared/workflow'
import { createClientTool, enforcedSchemaOf, ledConversationOf } from './callers/index.ts'
import { connectorsForGoal, RunConnectors } from './connectors/index.ts'
import { savedContentOf } from './content/index.ts'
import { getWorkspaceScopeGuidance } from './files/index.ts'
import { type Pictures, picturesOf } from './images/index.ts'
import { ChatServer, LlamaServerChatProvider, type OpenAITool, toOpenAITool } from './model/index.ts'
import { offeredTools } from './offered-tools.ts'
import {
  buildSystemPrompt,
  describeOutputContract,
  detectProfile,
  type ModelProfile,
  withSampling,
} from './prompts/index.ts'
import type {
  WorkflowEndpointUpdate,
  WorkflowRunParams,
  WorkflowWorkerInitParams,
  WorkflowWorkerMessage,
  WorkflowWorkerRequest,
} from './protocol.ts'
import {
  AgentConversation,
  AgentRun,
  blockedControlsOf,
  ContextWindow,
  describeSkills,
  HostLink,
  measure,
} from './run/index.ts'
import type { ActiveSkill, OfferedFor, Tool } from './tools/index.ts'

const logger = createLogger('[WorkflowService]:')

/** People go on with the last conversation; older ones come back with their messages. */
const KEPT_CONVERSATIONS = 2

/** The model as it was prepared for this worker. */
interface Ready {
  readonly settings: WorkflowWorkerInitParams
  readonly profile: ModelProfile
  readonly server: ChatServer
}

const activeSkillsOf = ({ skills, allowSkillScripts }: WorkflowRunParams): readonly ActiveSkill[] =>
  skills.map(({ name, dirPath, files }) => ({
    name,
    dirPath,
    scripts: files.flatMap(({ kind, relPath }) => (allowSkillScripts && kind === 'script' ? [relPath] : [])),
  }))

/**
 * The goal with all that helps to reach it. Among the instructions, which stand before every conversation, it would have
 * the server read everything anew.
 */
const goalWithHelp = (
  {
    goal,
    skills,
    allowSkillScripts,
    callerInstructions,
    outputContract = '',
    knowledgePrompt,
  }: WorkflowRunParams,
  { trimming, toldSkills }: AgentConversation,
  freeTokens: number,
): string => {
  const learned = describeSkills(skills, {
    free: freeTokens * AVG_CHARS_PER_TOKEN,
    told: toldSkills,
    isTrimmed: trimming.isTrimmed,
    allowsScripts: allowSkillScripts,
  })
  const help = knowledgePrompt && `## NORVANTA HELP\n\n${knowledgePrompt}`
  return [goal, help, learned, callerInstructions, describeOutputContract(outputContract)]
    .filter(Boolean)
    .join('\n\n')
}

/** Carries out what people ask of the assistant, one run at a time. */
export class WorkflowService {
  readonly #post: (message: WorkflowWorkerMessage) => void
  readonly #host: HostLink
  readonly #screen = new UiStateTracker()
  readonly #conversations = new Map<string, AgentConversation>()
  readonly #tools: readonly Tool[]
  readonly #definitions: ReadonlyMap<Tool, OpenAITool>
  #ready: Ready | null = null
  #isInitializing = false
  #run: AgentRun | null = null

  constructor(post: (message: WorkflowWorkerMessage) => void, tools = offeredTools) {
    this.#post = post
    this.#host = new HostLink(post)
    this.#tools = tools
    this.#definitions = new Map(
      tools.map((tool) => {
        const { name, description, input: schema } = tool
        return [tool, toOpenAITool({ name, description, schema })]
      }),
    )
  }

  /** Never fails: a request that can't be handled is reported. */
  async receive(request: WorkflowWorkerRequest): Promise<void> {
    try {
      await this.#handle(request)
    } catch (error) {
      logger.error('Error handling message', error)
      const message = messageOf(error, 'Unknown worker error')
      this.#tell({
        requestId: request.type === 'start' ? request.run.requestId : WORKFLOW_PROCESS_REQUEST_ID,
        status: 'failed',
        message,
        errorCode: 'EXECUTION_FAILED',
      })
    }
  }

  async #handle(request: WorkflowWorkerRequest): Promise<void> {
    switch (request.type) {
      case 'initialize':
        return this.#initialize(request.settings)
      case 'start':
        return this.#start(request.run)
      case 'cancel':
        return this.#cancel(request.requestId)
      case 'terminate':
        return this.#terminate()
      case 'answer-question':
        return this.#host.settleQuestion(request.answer)
      case 'decide-tools':
        return this.#host.settleApproval(request.decisions.requestId, request.decisions.decisions)
      case 'tool-results':
        return this.#host.settleToolCalls(request.results)
      case 'answer-call':
        return this.#host.settleCall(request.callbackId, request.answer)
      case 'call-progress':
        return this.#host.tellProgress(request.callbackId, request.progress)
      case 'endpoint':
        return this.#changeEndpoint(request.endpoint)
      case 'folders':
        return this.#change({ folders: request.folders })
      case 'templates':
        return this.#change({ documentTemplates: request.documentTemplates })
      case 'disabled-buttons':
        return this.#change({ disableButtonNames: request.names })
      case 'automation-rules':
        return this.#change({ automationRules: request.rules })
      case 'metrics':
        return this.#change({ enableMetrics: request.enabled })
      case 'forget-conversations':
        // The main process hands over again what a run of one that is left needs.
        this.#conversations.clear()
        return this.#ready?.server.cache.forgetConversations()
      case 'screen':
        return this.#follow(request)
    }
  }

  async #initialize(settings: WorkflowWorkerInitParams): Promise<void> {
    if (this.#isInitializing) {
      logger.debug('Already initializing, ignoring duplicate initialize request')
      return
    }
    this.#isInitializing = true
    const { requestId, modelPath, llamaEndpoint } = settings
    const noteReady = measure(settings, requestId, 'workflow_initialize')
    try {
      const missing = `Reasoning model not found at path: ${modelPath || '(none provided)'}. The main process should download models before initializing the worker.`
      if (!modelPath) throw new Error(missing)
      if (!llamaEndpoint?.port)
        throw new Error(
          'No llama-server endpoint provided. The main process must start the shared llama-server before initializing the workflow worker.',
        )
      await access(modelPath).catch(() => {
        throw new Error(missing)
      })
      const profile = detectProfile(modelPath)
      const server = this.#ready?.server ?? new ChatServer(llamaEndpoint)
      server.setEndpoint(llamaEndpoint)
      this.#ready = { settings, profile, server }
      const tools = this.#toolsFor({ words: '', skills: [] })
      const prompt = new SystemMessage(this.#writePrompt(this.#ready, tools))
      this.#createModel(this.#ready, this.#definitionsOf(tools)).warmUp(prompt)
      noteReady({ reasoning_model: basename(modelPath), exec_provider: 'llama-server' })
      this.#tell({ requestId, status: 'idle' })
    } catch (error) {
      logger.error('Initialization failed:', error)
      const details = settings.verbose && error instanceof Error ? error.message : ''
      this.#tell({
        requestId,
        status: 'failed',
        message: `Initialization failed. ${details}`,
        errorCode: 'MODEL_LOAD_FAILED',
      })
    } finally {
      this.#isInitializing = false
    }
  }

  async #start(params: WorkflowRunParams): Promise<void> {
    if (!this.#ready) throw new Error('The assistant isn’t ready')
    if (this.#run && !this.#run.isOver) throw new Error('Another run is at work')
    const { settings } = this.#ready
    const { additionalWorkflowPrompt = settings.additionalWorkflowPrompt } = params
    const { disableButtonNames = settings.disableButtonNames } = params
    this.#change({
      ...(additionalWorkflowPrompt !== undefined && { additionalWorkflowPrompt }),
      disableButtonNames,
    })
    const run = this.#createRun(params, this.#ready)
    this.#run = run
    await run.start()
  }

  readonly #getContextTokens = (): number => this.#ready?.settings.slotContextSize || LLAMA_SLOT_CONTEXT

  #createRun(params: WorkflowRunParams, ready: Ready): AgentRun {
    const { server } = ready
    const conversation = this.#conversationOf(params)
    const equipment = this.#equip(params, ready, conversation)
    const { tools, definitions, model, systemPrompt } = equipment
    const ownCharacters = systemPrompt.length + JSON.stringify(definitions).length
    const freeTokens = this.#getContextTokens() - ownCharacters / AVG_CHARS_PER_TOKEN - model.outputTokens
    const connectors = new RunConnectors({ ...connectorsForGoal(params, conversation), freeTokens })
    const goal = goalWithHelp(params, conversation, freeTokens)
    const blockedControls = [...blockedControlsOf(params.skills), ...(params.blockedControls ?? [])]
    return new AgentRun({ ...params, goal }, conversation, {
      ...equipment,
      post: this.#post,
      host: this.#host,
      server,
      window: new ContextWindow({
        requestId: params.requestId,
        server,
        host: this.#host,
        trimming: conversation.trimming,
        outputTokens: model.outputTokens,
        // Tools may join in the middle of the run.
        get tools() {
          return [...tools, ...connectors.tools]
        },
        get fixedCharacters() {
          return ownCharacters + JSON.stringify(connectors.definitions).length
        },
        getContextTokens: this.#getContextTokens,
        mayExpand: params.contextExpansionAvailable,
        changeEndpoint: (endpoint) => this.#changeEndpoint(endpoint),
      }),
      connectors,
      screen: this.#screen,
      getSettings: () => {
        const { settings } = this.#ready ?? ready
        return {
          ...settings,
          blockedControls,
          disableButtonNames: [...settings.disableButtonNames, ...blockedControls],
        }
      },
    })
  }

  /** Gives the assistant the equipment of a run: its tools, the model that uses them, and its first message. */
  #equip(params: WorkflowRunParams, ready: Ready, conversation: AgentConversation) {
    const inConversation = { forConversation: conversation.stateOf.bind(conversation) }
    const skills = activeSkillsOf(params)
    const answerSchema = enforcedSchemaOf(params, this.#getContextTokens())
    const instructions = params.skills.map(({ body }) => body)
    const words = [conversation.words, params.goal, ...instructions].join('\n')
    const ownTools = answerSchema ? [] : this.#toolsFor({ words, skills }, params)
    const clientTools = this.#clientToolsOf(params)
    const definitions = [...this.#definitionsOf(ownTools), ...clientTools.map(({ definition }) => definition)]
    const led = ledConversationOf(params, ownTools, savedContentOf(inConversation))
    return {
      skills,
      tools: [...ownTools, ...clientTools.map(({ tool }) => tool)],
      definitions,
      model: this.#createModel(ready, definitions, { ...params, answerSchema }, picturesOf(inConversation)),
      systemPrompt:
        led?.systemPrompt ??
        this.#writePrompt(ready, ownTools, conversation.startedOn, params.project?.prompt),
      callerMessages: led?.messages ?? null,
    }
  }

  async #cancel(requestId: string): Promise<void> {
    if (this.#run?.requestId === requestId) await this.#run.stop()
    this.#tell({ requestId, status: 'canceled' })
  }

  async #terminate(): Promise<void> {
    const server = this.#ready?.server
    this.#ready = null
    const stopped = this.#run?.stop()
    server?.stop()
    await stopped
    this.#tell({
      requestId: 'service_termination',
      status: 'terminated',
      message: 'Workflow service terminated',
    })
  }

  /** The one that the run names, or a new one from what was said before. */
  #conversationOf({ agentMode, conversation: given }: WorkflowRunParams): AgentConversation {
    if (agentMode === 'model') return new AgentConversation(given)
    const known = this.#conversations.get(given.conversationId)
    const conversation = known ?? new AgentConversation(given)
    if (!known && conversation.isRestored) this.#ready?.server.cache.restoreConversationOnNextRequest()
    this.#conversations.delete(conversation.id)
    this.#conversations.set(conversation.id, conversation)
    for (const id of [...this.#conversations.keys()].slice(0, -KEPT_CONVERSATIONS))
      this.#conversations.delete(id)
    return conversation
  }

  /** Picks the tools that the run may need. One of its own takes the place of ours with the same name. */
  #toolsFor(
    run: OfferedFor,
    { allowedBuiltInTools: allowed, clientToolDefinitions = [] }: Partial<WorkflowRunParams> = {},
  ): readonly Tool[] {
    const taken = clientToolDefinitions.map(({ name }) => name)
    return this.#tools.filter(
      (tool) =>
        (tool.isOffered?.(run) ?? true) &&
        !taken.includes(tool.name) &&
        (!allowed || allowed.some((name) => name === tool.name)),
    )
  }

  #clientToolsOf({ clientToolDefinitions = [] }: WorkflowRunParams) {
    return clientToolDefinitions.map((definition) =>
      createClientTool(definition, (...call) => this.#host.callClientTool(...call)),
    )
  }

  #definitionsOf(tools: readonly Tool[]): readonly OpenAITool[] {
    return tools.flatMap((tool) => this.#definitions.get(tool) ?? [])
  }

  #createModel(
    { settings, profile, server }: Ready,
    definitions: readonly OpenAITool[],
    {
      agentMode,
      sampling,
      answerSchema,
      thinkingLevel = settings.thinkingLevel,
    }: Partial<WorkflowRunParams> = {},
    pictures?: Pictures,
  ): LlamaServerChatProvider {
    const isLed = agentMode === 'model'
    const config = {
      server,
      profile: withSampling(profile, isLed, sampling),
      thinkingBudgetTokens: resolveThinkingBudgetTokens(thinkingLevel),
      verbose: settings.verbose,
      pictures,
      mayAnswerAtOnce: isLed,
      hasFixedLength: isLed && sampling?.maxTokens !== undefined,
      answerSchema,
    }
    return new LlamaServerChatProvider(config, definitions)
  }

  #writePrompt({ settings }: Ready, tools: readonly Tool[], today = new Date(), projectContext = ''): string {
    return buildSystemPrompt(tools, {
      workspaceScope: `## FILES\n\n${getWorkspaceScopeGuidance(settings.folders)}`,
      additionalWorkflowPrompt: settings.additionalWorkflowPrompt ?? '',
      projectContext,
      system: getProcessOS(process.platform),
      today,
    })
  }

  #change(changes: Partial<WorkflowWorkerInitParams>): void {
    if (this.#ready) this.#ready = { ...this.#ready, settings: { ...this.#ready.settings, ...changes } }
  }

  #follow({ change, state }: Extract<WorkflowWorkerRequest, { type: 'screen' }>): void {
    if (change === 'view') this.#screen.viewChanged(state)
    // Somebody who has only been in a window of ours comes back to the same.
    else if (!isDeepStrictEqual(state, this.#screen.current)) this.#screen.appChanged(state)
  }

  #changeEndpoint({ llamaEndpoint, backendInfo, slotContextSize }: WorkflowEndpointUpdate): void {
    this.#ready?.server.setEndpoint(llamaEndpoint)
    this.#change({ llamaEndpoint, backendInfo, ...(slotContextSize > 0 && { slotContextSize }) })
  }

  #tell(update: Omit<WorkflowStatusUpdate, 'timestamp'>): void {
    this.#post({ type: 'status', update: { ...update, timestamp: Date.now() } })
  }
}
