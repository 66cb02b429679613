/** The services of others that the person lets the assistant use. */
export { withPlainRules } from './plain-rules.ts'
export { chosenConnectors, RunConnectors } from './run-connectors.ts'
