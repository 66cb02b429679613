/** The services of others that the person lets the assistant use. */
export { chosenConnectors, RunConnectors } from './run-connectors.ts'
