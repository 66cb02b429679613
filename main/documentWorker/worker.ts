import { messageOf } from '#shared/lib'
import { carryOut } from './jobs.ts'
import type { DocumentWorkerMessage, DocumentWorkerRequest } from './protocol.ts'

const { parentPort } = process
const post = (message: DocumentWorkerMessage) => parentPort.postMessage(message)

parentPort.on('message', async ({ data }: { data: DocumentWorkerRequest }) => {
  try {
    post({ type: 'done', result: await carryOut(data) })
  } catch (error) {
    post({ type: 'failed', message: messageOf(error) })
  }
})
post({ type: 'ready' })
