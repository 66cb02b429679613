import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { OfferedConnector, WorkflowWorkerMessage } from '#main/workflowWorker'
import type { RunSkill } from '#shared/extensions'
import { removeFolder } from '#shared/lib/testing'
import { playModel } from '../../platform/llama-server/testing/played-model.ts'
import { type Extras, startBareAssistant } from './bare-assistant.ts'
import { referenceServer } from './connector-tools.ts'
import type { Measurement } from './measurement.ts'

const STEPS = 10

/** Does ten steps, each with a thought before it, and reads a file in each. */
const run = async (folder: string, extras?: Extras): Promise<readonly WorkflowWorkerMessage[]> => {
  let step = 0
  const model = await playModel(({ last }) => {
    if (last === 'ok') return {}
    if (step++ === STEPS) return { calls: [{ name: 'respond_to_user', arguments: { message: 'Done' } }] }
    const filePath = join(folder, `${step}.txt`)
    writeFileSync(filePath, `Line ${step} of the notes\n`.repeat(100))
    return {
      thinks: 'Let me look at the next file. '.repeat(5),
      calls: [{ name: 'read_user_file', arguments: { filePath } }],
    }
  })
  const assistant = await startBareAssistant(folder, model.askPort, extras)
  try {
    await assistant.run('Read my notes')
    return assistant.messages
  } finally {
    assistant.end()
    model.close()
  }
}

/** `known` is what the server has read before the run: the assistant's own instructions. */
const measure = async (extras?: Extras, known?: number) => {
  const folder = mkdtempSync(join(tmpdir(), 'norvanta-reading-'))
  const events = (await run(folder, extras)).flatMap((message) =>
    message.type === 'event' ? [message.event] : [],
  )
  removeFolder(folder)
  const used = events.flatMap((event) => (event.type === 'context-usage' ? [event.usage.usedTokens] : []))
  const read = events.find((event) => event.type === 'usage-metrics')?.metrics.inputTokens ?? Number.NaN
  const [first = 0, last = 0] = [used[0], used.at(-1)]
  const added = last - (known ?? first)
  const baseline = `${read} tokens read, ${added} new ones in ${used.length} requests`
  // The server had read all but the goal when the run began.
  return { value: read / added, baseline, known: first - (read - added) }
}

const skill: RunSkill = {
  id: 'notes',
  name: 'notes',
  description: 'Reads notes and sums them up',
  dirPath: '/skills/notes',
  isChosen: true,
  isForGoal: true,
  isOwn: true,
  body: '1. Read one file after the other.\n2. Sum up each in a line.\n'.repeat(20),
  version: '1',
  files: [],
  blockedControls: [],
}

const server: OfferedConnector = {
  id: 'everything',
  name: 'everything',
  description: 'Shows everything that a service can do with notes',
  activation: 'auto',
  requireApproval: false,
  cachedTools: [{ name: 'echo', description: 'Echoes notes back', tokenEstimate: 50 }],
}

export const assistantReading: readonly Measurement[] = [
  {
    name: 'assistant-reading',
    about: `what the model server has to read in a run of ${STEPS} steps`,
    unit: 'times what is new',
    goal: 1.1,
    run: () => measure(),
  },
  {
    name: 'assistant-extensions',
    about: `the same with a skill and a service`,
    unit: 'times what is new',
    goal: 1.1,
    run: async () => {
      const { known } = await measure()
      const connectors = { offered: [server], choosesTools: true }
      return measure(
        {
          given: { skills: [skill], connectors, selectedMcpServerIds: [server.id] },
          answer: ({ name }) => (name === 'reach-connector' ? referenceServer : null),
        },
        known,
      )
    },
  },
]
