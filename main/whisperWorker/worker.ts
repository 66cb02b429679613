import type { WhisperMessage, WhisperRequest } from './protocol.ts'
import { WhisperWorkerService } from './whisper-worker-service.ts'

const { parentPort } = process
const post = (message: WhisperMessage) => parentPort.postMessage(message)

const service = new WhisperWorkerService(post)
parentPort.on('message', ({ data }: { data: WhisperRequest }) => void service.receive(data))
post({ type: 'ready' })
