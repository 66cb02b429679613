import { spawn } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { WorkflowHostCall, WorkflowRunParams, WorkflowWorkerMessage } from '#main/workflowWorker'
import { WorkflowService } from '../../main/workflowWorker/workflow-service.ts'
import { practiceModel } from '../../platform/llama-server/practice-model.ts'
import { eventually } from '../../tests/harness/index.ts'

const PORT = 18_438
const CONTEXT = 32_768

export interface Extras {
  /** What a run begins with beside its goal. */
  readonly given?: Partial<WorkflowRunParams>
  /** Answers the assistant in the place of the application; null for whatever isn't there. */
  readonly answer?: (call: WorkflowHostCall) => unknown
}

/** The assistant without an application around it, asking a model that is played at this port. */
export const startBareAssistant = async (
  folder: string,
  askPort: number,
  { given, answer = () => null }: Extras = {},
) => {
  const modelPath = join(folder, 'gemma.gguf')
  writeFileSync(modelPath, practiceModel({ name: 'gemma', rules: [{ askPort }] }))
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
  const service = new WorkflowService((message) => {
    messages.push(message)
    if (message.type !== 'call') return
    const { callbackId, call } = message
    void service.receive({ type: 'answer-call', callbackId, answer: { success: true, result: answer(call) } })
  })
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
      automationRules: [],
      folders: { workspaceFolderPath: folder, restrictToFolder: false, newFileFolderPath: null },
      documentTemplates: {},
    },
  })
  let runs = 0
  return {
    messages,
    /** Settles when the goal is reached. Each has a conversation of its own. */
    run: (goal: string): Promise<void> => {
      const id = `run${runs++}`
      const conversation = { conversationId: id, messages: [], contentItems: [] }
      const run = {
        requestId: id,
        goal,
        conversation,
        skills: [],
        allowSkillScripts: true,
        contextExpansionAvailable: false,
        ...given,
      }
      return service.receive({ type: 'start', run })
    },
    end: () => server.kill(),
  }
}
