import { openAutomation } from './automation/index.ts'
import { KeyboardService } from './keyboard-service.ts'
import type { KeyboardWorkerMessage, KeyboardWorkerRequest } from './protocol.ts'

const { parentPort, platform } = process
const post = (message: KeyboardWorkerMessage) => parentPort.postMessage(message)

const service = new KeyboardService({
  automation: await openAutomation(platform),
  platform,
  post,
  exit: () => process.exit(0),
})
parentPort.on('message', ({ data }: { data: KeyboardWorkerRequest }) => void service.receive(data))
process.on('exit', () => service.letGo())
post({ type: 'ready' })
