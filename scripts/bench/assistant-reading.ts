import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { WorkflowWorkerMessage } from '#main/workflowWorker'
import { removeFolder } from '#shared/lib/testing'
import { playModel } from '../../platform/llama-server/testing/played-model.ts'
import { startBareAssistant } from './bare-assistant.ts'
import type { Measurement } from './measurement.ts'

const STEPS = 10

/** Does ten steps, each with a thought before it, and reads a file in each. */
const run = async (folder: string): Promise<readonly WorkflowWorkerMessage[]> => {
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
  const assistant = await startBareAssistant(folder, model.askPort)
  await assistant.run('Read my notes')
  assistant.end()
  model.close()
  return assistant.messages
}

export const assistantReading: Measurement = {
  name: 'assistant-reading',
  about: `what the model server has to read in a run of ${STEPS} steps`,
  unit: 'times what is new',
  goal: 1.1,
  run: async () => {
    const folder = mkdtempSync(join(tmpdir(), 'norvanta-reading-'))
    const events = (await run(folder)).flatMap((message) => (message.type === 'event' ? [message.event] : []))
    removeFolder(folder)
    const used = events.flatMap((event) => (event.type === 'context-usage' ? [event.usage.usedTokens] : []))
    const read = events.find((event) => event.type === 'usage-metrics')?.metrics.inputTokens ?? Number.NaN
    const [first = 0, last = 0] = [used[0], used.at(-1)]
    const baseline = `${read} tokens read, ${last - first} new ones in ${used.length} requests`
    return { value: read / (last - first), baseline }
  },
}
