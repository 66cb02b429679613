import { execFile } from 'node:child_process'

/** Runs a program of the operating system and gives what it printed. */
export type ToolRunner = (
  program: string,
  args: readonly string[],
  timeoutMs?: number,
  /** Added to the environment of this process. */
  env?: Readonly<Record<string, string>>,
  /** Where the program runs. */
  folder?: string,
) => Promise<string>

const TIMEOUT_MS = 10_000
const MAX_OUTPUT_BYTES = 4 * 1024 * 1024

/** Without a shell, so that no argument can become a command. Fails with the program. */
export const runTool: ToolRunner = (program, args, timeoutMs = TIMEOUT_MS, env = {}, folder) =>
  new Promise((resolve, reject) => {
    const options = {
      timeout: timeoutMs,
      maxBuffer: MAX_OUTPUT_BYTES,
      windowsHide: true,
      encoding: 'utf8',
      env: { ...process.env, ...env },
      cwd: folder,
    } as const
    execFile(program, args, options, (error, output) => (error ? reject(error) : resolve(output)))
  })
