import { parentPort, workerData } from 'node:worker_threads'
import { createLogger } from '#main/node'
import { messageOf } from '#shared/lib'
import type { WatchMemory, WatchMessage } from './protocol.ts'
import { LOOK_EVERY_MS, Standstill } from './standstill.ts'

const logger = createLogger('[pageWatchWorker]:')

const standstill = new Standstill(workerData as WatchMemory, (processId) => {
  logger.warn('A web page holds everything up, and its process is ended')
  try {
    process.kill(processId, 'SIGKILL')
  } catch (error) {
    logger.warn('It could not be ended:', messageOf(error))
  }
})
parentPort?.on('message', ({ id, page }: WatchMessage) => {
  if (page) standstill.follow(id, page)
  else standstill.forget(id)
})
setInterval(() => standstill.look(), LOOK_EVERY_MS)
