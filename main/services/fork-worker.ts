import { join } from 'node:path'
import { utilityProcess } from 'electron'
import { logEnvironment } from '#main/node'

/** Runs one of the programs that are built beside this one, in a process of its own. */
export const forkWorker = (programFolder: string, entry: string, serviceName: string) =>
  utilityProcess.fork(join(programFolder, `main/${entry}.js`), [], {
    serviceName,
    env: { ...process.env, ...logEnvironment() },
  })
