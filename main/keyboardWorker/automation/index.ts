export { type Automation, openAutomation } from './automation.ts'
