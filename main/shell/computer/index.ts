/** What the windows may know about the computer itself. */
export { registerComputerRequests } from './requests.ts'
