import { respondToUser, type Tool } from './tools/index.ts'

/** What the assistant can do; every room of tools adds its own. */
export const offeredTools: readonly Tool[] = [respondToUser]
