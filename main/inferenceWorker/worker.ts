import { InferenceService } from './inference-service.ts'
import type { InferenceMessage, InferenceRequest } from './protocol.ts'

const { parentPort } = process
const post = (message: InferenceMessage) => parentPort.postMessage(message)

const service = new InferenceService(post)
parentPort.on('message', ({ data }: { data: InferenceRequest }) => void service.receive(data))
post({ type: 'ready' })
