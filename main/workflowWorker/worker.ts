import './no-tracing.ts'
import type { WorkflowWorkerMessage, WorkflowWorkerRequest } from './protocol.ts'
import { WorkflowService } from './workflow-service.ts'

const { parentPort } = process
const post = (message: WorkflowWorkerMessage) => parentPort.postMessage(message)

const service = new WorkflowService(post)
parentPort.on('message', ({ data }: { data: WorkflowWorkerRequest }) => void service.receive(data))
post({ type: 'ready' })
