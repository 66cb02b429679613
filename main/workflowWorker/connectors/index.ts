/** The services of others that the person lets the assistant use. */
export { connectorsForGoal } from './connectors-for-goal.ts'
export { withPlainRules } from './plain-rules.ts'
export { RunConnectors } from './run-connectors.ts'
