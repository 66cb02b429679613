/**
 * Lets other programs of this computer ask the assistant, over HTTP and with a key.
 *
 * For others:
 * - `AutomationApi`: the server with all that it answers, and when it may
 */
export { AutomationApi } from './automation-api.ts'
