/**
 * What the servers of all models have in common: their processes, from the start to the end.
 *
 * For others:
 * - `ServerProcess`: the server of a model, from its start to its end
 * - `LeftoverServer`: one that outlived an application which was killed
 */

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
