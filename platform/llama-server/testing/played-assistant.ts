import { afterEach, vi } from 'vitest'
import { carryOut } from '#main/documentWorker/testing'
import type {
  WorkflowConversation,
  WorkflowHostCalls,
  WorkflowRunParams,
  WorkflowWorkerEvent,
  WorkflowWorkerInitParams,
  WorkflowWorkerMessage,
  WorkflowWorkerRequest,
} from '#main/workflowWorker'
import type { StoredMessage, WorkflowStatusUpdate } from '#shared/workflow'
import type { Tool } from '../../../main/workflowWorker/tools/index.ts'
import { WorkflowService } from '../../../main/workflowWorker/workflow-service.ts'
import type { PracticeRule } from '../practice-model.ts'
import { modelServers } from './model-servers.ts'
import { type PlayedRequest, playModel } from './played-model.ts'

type Play = (request: PlayedRequest) => PracticeRule | Promise<PracticeRule>

interface Options {
  readonly tools: readonly Tool[]
  /** What the model's file is called. */
  readonly family?: string
  readonly contextTokens?: number
  /** What the assistant is told that the server holds, where that is less. */
  readonly toldTokens?: number
  readonly readsImages?: boolean
  /** Where the server puts conversations aside. */
  readonly slotFolder?: string
  /** What the main process answers, beside what its documents' process does. */
  readonly host?: Partial<HostCalls>
}

type HostCalls = {
  readonly [Name in keyof WorkflowHostCalls]: (
    ...args: Parameters<WorkflowHostCalls[Name]>
  ) => ReturnType<WorkflowHostCalls[Name]>
}

export const call = (name: string, values: object | string = {}): PracticeRule => ({
  calls: [{ name, arguments: values }],
})

export const answer = (message: string): PracticeRule => call('respond_to_user', { message })

/** The assistant's own code, with a model that the test plays behind what plays the model server. */
export const playedAssistants = () => {
  const { start, practice } = modelServers()
  const closing: (() => void)[] = []
  afterEach(() => {
    for (const close of closing.splice(0)) close()
  })

  return async (
    play: Play,
    {
      tools,
      family = 'mistral',
      contextTokens = 16_384,
      toldTokens = contextTokens,
      readsImages = false,
      slotFolder,
      host = {},
    }: Options,
  ) => {
    // The request that only warms up has nothing to say.
    const model = await playModel((request) => (request.last === 'ok' ? {} : play(request)))
    closing.push(model.close)
    const modelPath = practice({ rules: [{ askPort: model.askPort }], readsImages }, family)
    const { port, ready, server } = await start(
      modelPath,
      ...['-c', String(contextTokens)],
      ...(readsImages ? ['--mmproj', modelPath] : []),
      ...(slotFolder ? ['--slot-save-path', slotFolder] : []),
    )
    await ready()
    const messages: WorkflowWorkerMessage[] = []
    const service = new WorkflowService((message) => {
      messages.push(message)
      void answerCall(message)
    }, tools)
    const send = (request: WorkflowWorkerRequest) => service.receive(request)
    /** What the main process does, and what it has its documents' process do. */
    const answerCall = async (message: WorkflowWorkerMessage) => {
      if (message.type !== 'call') return
      const { name, args } = message.call
      const act = host[name] as ((...given: typeof args) => unknown) | undefined
      if (!act && name !== 'run-document-job') return
      const result = act ? Promise.resolve(act(...args)) : carryOut(args[0] as Parameters<typeof carryOut>[0])
      const answer = await result.then(
        (result) => ({ success: true, result }) as const,
        (error: Error) => ({ success: false, error: error.message }) as const,
      )
      await send({ type: 'answer-call', callbackId: message.callbackId, answer })
    }
    const settings = {
      requestId: 'warm',
      modelPath,
      llamaEndpoint: {
        host: '127.0.0.1',
        port,
        apiKey: 'key',
        ...(slotFolder && { slotSaveDir: slotFolder, slotSnapshotKey: 'same' }),
      },
      backendInfo: { accelerator: 'cpu', cpuFallback: false },
      slotContextSize: toldTokens,
      verbose: true,
      modalities: { vision: readsImages, audio: false },
      folders: { workspaceFolderPath: null, restrictToFolder: false, newFileFolderPath: null },
      documentTemplates: {},
      disableButtonNames: [],
      automationRules: [],
      cacheDir: '',
      dataFolder: '/nowhere',
      enableMetrics: false,
    } as unknown as WorkflowWorkerInitParams
    await send({ type: 'initialize', settings })

    const statuses = (requestId: string): readonly WorkflowStatusUpdate[] =>
      messages.flatMap((message) =>
        message.type === 'status' && message.update.requestId === requestId ? [message.update] : [],
      )
    const events = <Type extends WorkflowWorkerEvent['type']>(type: Type) =>
      messages.flatMap((message) =>
        message.type === 'event' && message.event.type === type
          ? [message.event as Extract<WorkflowWorkerEvent, { type: Type }>]
          : [],
      )
    let runs = 0
    /** Gives the last status once the run has ended. */
    const run = async (goal: string, more: Partial<WorkflowRunParams> = {}) => {
      const requestId = `run-${++runs}`
      const conversation: WorkflowConversation = { conversationId: 'one', messages: [], contentItems: [] }
      const params = {
        requestId,
        goal,
        conversation,
        skills: [],
        allowSkillScripts: true,
        contextExpansionAvailable: false,
        ...more,
      }
      await send({ type: 'start', run: params })
      return statuses(requestId).at(-1)
    }
    /** Ends the assistant. Its patience never runs out here, so that all its work has ended afterwards. */
    const terminate = async () => {
      vi.useFakeTimers({ toFake: ['setTimeout'] })
      await send({ type: 'terminate' })
      vi.useRealTimers()
    }
    const approval = (index = 0) =>
      vi.waitUntil(() => events('tool-approval')[index]?.approval, { timeout: 30_000 })
    /** What the main process would keep. */
    const kept = (): readonly StoredMessage[] => events('conversation').at(-1)?.messages ?? []
    return {
      settings,
      send,
      run,
      terminate,
      messages,
      statuses,
      events,
      approval,
      kept,
      server,
      requests: model.requests,
    }
  }
}
