export { type Automation, openAutomation } from './automation.ts'
export { MissingKeyError } from './missing-key.ts'
