import { createLogger, loadNativeAccessibility, runTool } from '#main/node'
import { MacForegroundWatcher } from './mac-foreground.ts'
import { MessageLoop } from './message-loop.ts'
import type { AccessibilityWorkerRequest } from './protocol.ts'

const logger = createLogger('[AccessibilityWorker]')
const { parentPort, platform } = process

const loop = new MessageLoop({
  post: (message) => parentPort.postMessage(message),
  loadModule: async () => (await loadNativeAccessibility((error) => logger.warn(String(error)))) ?? {},
  ...(platform === 'darwin' && {
    createForegroundWatcher: (onProcess) => new MacForegroundWatcher(runTool, onProcess),
  }),
})
parentPort.on('message', ({ data }: { data: AccessibilityWorkerRequest }) => void loop.receive(data))
