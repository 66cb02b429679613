import { afterEach, expect, test } from 'vitest'
import type {
  WorkflowRunParams,
  WorkflowWorkerMessage,
  WorkflowWorkerRequest,
  WorkflowWorkerSettings,
} from '#main/workflowWorker'
import type { WorkflowStatusUpdate } from '#shared/workflow'
import { WorkflowService } from '../../main/workflowWorker/workflow-service.ts'
import type { PracticeRule } from './practice-model.ts'
import { modelServers } from './testing/model-servers.ts'
import { type PlayedRequest, playModel } from './testing/played-model.ts'

/** The assistant's own code with a model that the test plays, behind what plays the model server. */

const { start, practice } = modelServers()
const closing: (() => void)[] = []
afterEach(() => {
  for (const close of closing.splice(0)) close()
})

const answer = (message: string): PracticeRule => ({
  calls: [{ name: 'respond_to_user', arguments: { message } }],
})

const assistant = async (
  play: (request: PlayedRequest) => PracticeRule | Promise<PracticeRule>,
  family = 'mistral',
) => {
  const model = await playModel((request) => (request.last === 'ok' ? {} : play(request)))
  closing.push(model.close)
  const modelPath = practice({ rules: [{ askPort: model.askPort }] }, family)
  const { port, ready, server } = await start(modelPath, '-c', '16384')
  await ready()
  const messages: WorkflowWorkerMessage[] = []
  const service = new WorkflowService((message) => messages.push(message))
  const send = (request: WorkflowWorkerRequest) => service.receive(request)
  const settings = {
    requestId: 'warm',
    modelPath,
    llamaEndpoint: { host: '127.0.0.1', port, apiKey: 'key' },
    slotContextSize: 16_384,
    verbose: true,
    folders: { workspaceFolderPath: null, restrictToFolder: false, newFileFolderPath: null },
    documentTemplates: {},
    cacheDir: '',
    enableMetrics: false,
  } as unknown as WorkflowWorkerSettings
  await send({ type: 'initialize', settings })
  const statuses = (requestId: string): readonly WorkflowStatusUpdate[] =>
    messages.flatMap((message) =>
      message.type === 'status' && message.update.requestId === requestId ? [message.update] : [],
    )
  let runs = 0
  const run = async (goal: string, more: Partial<WorkflowRunParams> = {}) => {
    const requestId = `run-${++runs}`
    const conversation = { conversationId: 'one', messages: [], contentItems: [] }
    await send({
      type: 'start',
      run: { requestId, goal, conversation, contextExpansionAvailable: false, ...more },
    })
    return statuses(requestId)
  }
  return { send, run, messages, statuses, server, requests: model.requests }
}

test('a goal gets an answer, and the next one knows what was said before', async () => {
  const { run, requests, messages } = await assistant(({ last }) => answer(`You said: ${last}`))
  expect(messages.slice(-1)).toMatchObject([
    { type: 'status', update: { requestId: 'warm', status: 'idle' } },
  ])
  const statuses = await run('Hello')
  expect(statuses.map(({ status }) => status)).toEqual([
    'thinking',
    'executing-start',
    'executing-complete',
    'completed',
  ])
  expect(statuses.at(-1)?.message).toBe('You said: Hello')
  expect((await run('And now?')).at(-1)?.message).toBe('You said: And now?')
  const said = requests.at(-1)?.messages.filter(({ role }) => role !== 'system')
  expect(said?.map(({ role, content }) => [role, content])).toEqual([
    ['user', 'Hello'],
    ['assistant', ''],
    ['tool', 'You said: Hello'],
    ['assistant', 'You said: Hello'],
    ['user', 'And now?'],
  ])
})
