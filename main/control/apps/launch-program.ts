import { spawn } from 'node:child_process'

/** Starts a program that goes on when Norvanta ends. Settles once it runs; it may fail after that. */
export const launchProgram = (program: string, argument: string): Promise<void> =>
  new Promise((resolve, reject) => {
    const child = spawn(program, [argument], { detached: true, stdio: 'ignore' })
    child.once('spawn', () => {
      child.unref()
      resolve()
    })
    child.once('error', reject)
  })
