import { spawn } from 'node:child_process'

interface ProgramEnd {
  /** Null when it didn't start or was killed. */
  readonly code: number | null
  readonly errors: string
}

interface ProgramListener {
  /** Gets all that it has printed so far, whenever there is more. */
  readonly onOutput: (output: string) => void
  readonly onEnd: (end: ProgramEnd) => void
}

/** Starts a program of the system that is followed while it runs. The result kills it. */
export type StartProgram = (program: string, args: readonly string[], listener: ProgramListener) => () => void

/** Without a shell, so that no argument can become a command. */
export const startProgram: StartProgram = (program, args, { onOutput, onEnd }) => {
  const child = spawn(program, args, { windowsHide: true, stdio: ['ignore', 'pipe', 'pipe'] })
  let output = ''
  let errors = ''
  child.stdout.setEncoding('utf8').on('data', (piece: string) => {
    output += piece
    onOutput(output)
  })
  child.stderr.setEncoding('utf8').on('data', (piece: string) => {
    errors += piece
  })
  child.once('error', ({ message }) => onEnd({ code: null, errors: message }))
  child.once('close', (code) => onEnd({ code, errors }))
  return () => void child.kill()
}
