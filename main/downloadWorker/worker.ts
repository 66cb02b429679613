import { createLogger } from '#main/node'
import { DownloadService } from './download-service.ts'
import type { DownloadRequest } from './protocol.ts'

const logger = createLogger('[downloadWorker]:')
const { parentPort } = process

const service = new DownloadService((message) => parentPort.postMessage(message))
parentPort.on('message', ({ data }: { data: DownloadRequest }) => void service.receive(data))

process.on('exit', () => service.cleanUp())
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => process.exit(0))
process.on('uncaughtException', (error, origin) => {
  logger.error(origin === 'unhandledRejection' ? 'Unhandled rejection:' : 'Uncaught exception:', error)
  process.exit(1)
})
