export { jsonReply, type Reply, type Request } from './message.ts'
export { Refusal } from './refusal.ts'
export { type Call, contentOf, Router } from './router.ts'
export { LocalServer } from './server.ts'
