export { type Automation, type HoldUp, openAutomation } from './automation.ts'
export { MissingKeyError } from './missing-key.ts'
