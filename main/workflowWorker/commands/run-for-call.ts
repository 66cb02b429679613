import { savedContentOf } from '../content/index.ts'
import type { ToolContext } from '../tools/index.ts'
import {
  DEFAULT_COMMAND_TIMEOUT_MS,
  MAX_COMMAND_TIMEOUT_MS,
  type ProcessOptions,
  type ProcessResult,
} from './run-process.ts'

/** How an organization may name what runs commands. */
export const TERMINALS = ['terminal', 'shell', 'command prompt']

/** Takes out variables that only concern the application, before other programs get the rest. */
export const environmentFor = (env: NodeJS.ProcessEnv): NodeJS.ProcessEnv =>
  Object.fromEntries(Object.entries(env).filter(([name]) => !/^norvanta_/i.test(name)))

/** Runs a program for a call of a tool, and gives what came of it. It ends with the run. */
export const runForCall = async (
  context: ToolContext,
  label: string,
  timeoutSeconds: number,
  run: (options: ProcessOptions) => Promise<ProcessResult>,
): Promise<string> => {
  const asked = timeoutSeconds > 0 ? timeoutSeconds * 1000 : DEFAULT_COMMAND_TIMEOUT_MS
  const timeoutMs = Math.min(asked, MAX_COMMAND_TIMEOUT_MS)
  const { signal } = context
  let ended = () => {}
  const onStart = (pid: number) => {
    context.noteProgram(pid, true)
    ended = () => context.noteProgram(pid, false)
  }
  const { stdout, stderr, exitCode, timedOut } = await run({ timeoutMs, signal, onStart })
  ended()
  signal.throwIfAborted()
  const output = `${stdout}${stderr && `\n${stderr}`}`.trim()
  if (output) savedContentOf(context).registerContent(context, { kind: 'observed', label, text: output })
  context.notes.hasGoneWrong = exitCode !== 0
  return [
    timedOut ? `Result: TIMED OUT after ${timeoutMs / 1000}s` : `Exit code: ${exitCode ?? 'unknown'}`,
    `--- stdout ---\n${stdout || '(empty)'}`,
    ...(stderr ? [`--- stderr ---\n${stderr}`] : []),
  ].join('\n')
}
