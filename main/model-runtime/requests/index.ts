/** What windows ask about the computer that runs their models. */
export { registerCapabilityRequests } from './capability-requests.ts'
