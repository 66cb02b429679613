import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { WorkflowWorkerMessage } from '#main/workflowWorker'
import { WorkflowService } from '../../main/workflowWorker/workflow-service.ts'
import { practiceModel } from '../../platform/llama-server/practice-model.ts'
import { playModel } from '../../platform/llama-server/testing/played-model.ts'
import { eventually } from '../../tests/harness/index.ts'
import type { Measurement } from './measurement.ts'

const PORT = 18_438
const STEPS = 10
const CONTEXT = 32_768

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
  const modelPath = join(folder, 'gemma.gguf')
  writeFileSync(modelPath, practiceModel({ name: 'gemma', rules: [{ askPort: model.askPort }] }))
  const program = join(process.cwd(), 'platform/resources/llama/win-cpu-x64/llama-server.exe')
  const args = ['-m', modelPath, '--port', String(PORT), '-c', String(CONTEXT), '--jinja']
  const server = spawn(program, args, { stdio: 'ignore' })
  await eventually('The model server', () =>
    fetch(`http://127.0.0.1:${PORT}/health`).then(
      ({ ok }) => ok,
      () => false,
    ),
  )
  const messages: WorkflowWorkerMessage[] = []
  const service = new WorkflowService((message) => messages.push(message))
  await service.receive({
    type: 'initialize',
    settings: {
      requestId: 'ready',
      modelPath,
      llamaEndpoint: { host: '127.0.0.1', port: PORT, apiKey: '' },
      backendInfo: { accelerator: 'cpu', cpuFallback: false },
      slotContextSize: CONTEXT,
      modalities: { vision: false, audio: false },
      verbose: false,
      cacheDir: folder,
      enableMetrics: false,
      dataFolder: join(folder, 'data'),
      disableButtonNames: [],
      folders: { workspaceFolderPath: folder, restrictToFolder: false, newFileFolderPath: null },
      documentTemplates: {},
    },
  })
  const conversation = { conversationId: 'one', messages: [], contentItems: [] }
  const params = { requestId: 'run', goal: 'Read my notes', conversation, contextExpansionAvailable: false }
  await service.receive({ type: 'start', run: params })
  server.kill()
  model.close()
  return messages
}

export const assistantReading: Measurement = {
  name: 'assistant-reading',
  about: `what the model server has to read in a run of ${STEPS} steps`,
  unit: 'times what is new',
  goal: 1.1,
  run: async () => {
    const folder = mkdtempSync(join(tmpdir(), 'norvanta-reading-'))
    const events = (await run(folder)).flatMap((message) => (message.type === 'event' ? [message.event] : []))
    rmSync(folder, { recursive: true })
    const used = events.flatMap((event) => (event.type === 'context-usage' ? [event.usage.usedTokens] : []))
    const read = events.find((event) => event.type === 'usage-metrics')?.metrics.inputTokens ?? Number.NaN
    const [first = 0, last = 0] = [used[0], used.at(-1)]
    const baseline = `${read} tokens read, ${last - first} new ones in ${used.length} requests`
    return { value: read / (last - first), baseline }
  },
}
