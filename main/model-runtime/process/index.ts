/** What the servers of all models have in common: their processes, from the start to the end. */
export { describeCrash, type ServerCrashInfo } from './crash-info.ts'
export { findFreePort } from './free-port.ts'
export { waitForHealth } from './health.ts'
export { answersToKey, LeftoverServer, startedWith } from './leftover-server.ts'
export { LogLineSplitter } from './log-line-splitter.ts'
export {
  type ServerEnd,
  type ServerPriority,
  ServerProcess,
  type SpawnServer,
  spawnServer,
} from './server-process.ts'
