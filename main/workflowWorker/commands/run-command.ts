import { z } from 'zod'
import { contentPreview, savedContentOf } from '../content/index.ts'
import { defineFileTool, notFoundMessage, smartResolve, type UserFiles } from '../files/index.ts'
import { count, failed } from '../tools/index.ts'
import { isDangerousCommand } from './dangerous-command.ts'
import { DEFAULT_COMMAND_TIMEOUT_MS, MAX_COMMAND_TIMEOUT_MS, type ProcessResult } from './run-process.ts'
import { Shell } from './shell.ts'

/** What the application was told when it started is no business of other programs. */
const environmentFor = (env: NodeJS.ProcessEnv): NodeJS.ProcessEnv =>
  Object.fromEntries(Object.entries(env).filter(([name]) => !/^norvanta_/i.test(name)))

const report = (command: string, folder: string, limitMs: number, result: ProcessResult): string => {
  const { stdout, stderr, exitCode, timedOut } = result
  return [
    `Command: ${command}`,
    `Working directory: ${folder}`,
    timedOut ? `Result: TIMED OUT after ${limitMs / 1000}s` : `Exit code: ${exitCode ?? 'unknown'}`,
    `--- stdout ---\n${stdout || '(empty)'}`,
    ...(stderr ? [`--- stderr ---\n${stderr}`] : []),
  ].join('\n')
}

/** The folder that the model means, or why there is none. */
const workingFolder = async (files: UserFiles, cwd: string | undefined) => {
  if (!cwd?.trim()) return { path: files.paths.getDefaultCwd(files.scope) }
  const found = await smartResolve(files, cwd, { kind: 'directory' })
  return found.exists ? { path: found.path } : { refusal: notFoundMessage('run_command', cwd, found) }
}

export const runCommandTool = (shell: Pick<Shell, 'runShellCommand'>) =>
  defineFileTool({
    name: 'run_command',
    touches: () => ['terminal', 'shell', 'command prompt'],
    input: z.object({
      command: z.string().describe(process.platform === 'win32' ? 'For PowerShell' : 'For bash'),
      cwd: z.string().optional().describe('The working folder when left out'),
      timeoutSeconds: count(),
    }),
    brings: 'private',
    acts: async ({ command, cwd }, files) => {
      if (!command.trim()) return failed('Error: A command is required.')
      const danger = isDangerousCommand(command)
      if (danger.dangerous)
        return {
          text: `Refused to run a potentially destructive command (${danger.reason}). Inform the user this command cannot be run.`,
          status: 'executing-destructive-block',
          details: { elementName: contentPreview(command, 60) },
        }
      const folder = await workingFolder(files, cwd)
      if (folder.refusal !== undefined) return folder.refusal
      await files.assertAllowed(folder.path, 'read')
      return [{ does: 'run', target: command }]
    },
    run: async ({ command, cwd, timeoutSeconds = 0 }, files, context) => {
      const folder = await workingFolder(files, cwd)
      if (folder.refusal !== undefined) return folder.refusal
      const asked = timeoutSeconds > 0 ? timeoutSeconds * 1000 : DEFAULT_COMMAND_TIMEOUT_MS
      const timeoutMs = Math.min(asked, MAX_COMMAND_TIMEOUT_MS)
      const { signal } = context
      const env = environmentFor(process.env)
      let ended = () => {}
      const onStart = (pid: number) => {
        context.noteProgram(pid, true)
        ended = () => context.noteProgram(pid, false)
      }
      const result = await shell.runShellCommand(command, {
        cwd: folder.path,
        timeoutMs,
        env,
        signal,
        onStart,
      })
      ended()
      signal.throwIfAborted()
      const output = `${result.stdout}${result.stderr && `\n${result.stderr}`}`.trim()
      if (output)
        savedContentOf(context).registerContent(context, {
          kind: 'observed',
          label: `Command output: ${contentPreview(command, 40)}`,
          text: output,
        })
      context.notes.hasGoneWrong = result.exitCode !== 0
      return report(command, folder.path, timeoutMs, result)
    },
  })

export const runCommand = runCommandTool(new Shell(process.platform))
