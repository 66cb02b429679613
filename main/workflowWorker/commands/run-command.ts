import { resolve } from 'node:path'
import { z } from 'zod'
import { commandActs, filesWrittenBy } from '#shared/consent'
import { contentPreview } from '../content/index.ts'
import { defineFileTool, notFoundMessage, smartResolve, statSafe, type UserFiles } from '../files/index.ts'
import { count, failed } from '../tools/index.ts'
import { isDangerousCommand } from './dangerous-command.ts'
import { environmentFor, runForCall, TERMINALS } from './run-for-call.ts'
import type { ProcessOptions } from './run-process.ts'
import { Shell } from './shell.ts'

/** The folder that the model means, or why there is none. */
const workingFolder = async (files: UserFiles, cwd: string | undefined) => {
  if (!cwd?.trim()) return { path: files.paths.getDefaultCwd(files.scope) }
  // The person has agreed to this folder, and "rm *" in one that is called nearly so would be another command.
  const found = await smartResolve(files, cwd, { kind: 'directory', isExact: true })
  return found.exists ? { path: found.path } : { refusal: notFoundMessage('run_command', cwd, found) }
}

const changingFolder = /(?:^|[;&|(]\s*)(?:cd|pushd|set-location)\b/i

/** Whether a command writes a file anew that is there already. In another folder, or behind a variable, it may be any. */
const overwrites = async (command: string, folder: string, { paths, scope }: UserFiles): Promise<boolean> => {
  const names = filesWrittenBy(command)
  if (changingFolder.test(command) || names.some((name) => /[$%*?`]/.test(name))) return names.length > 0
  const places = names.map((name) => (name.startsWith('~') ? name : resolve(folder, name)))
  const files = await Promise.all(places.map((place) => statSafe(paths.resolvePath(place, scope))))
  return files.some(Boolean)
}

export const runCommandTool = (shell: Pick<Shell, 'runShellCommand'>) =>
  defineFileTool({
    name: 'run_command',
    touches: ({ command }) => ({ names: TERMINALS, command }),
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
      return commandActs(command, command, await overwrites(command, folder.path, files))
    },
    run: async ({ command, cwd, timeoutSeconds = 0 }, files, context) => {
      const folder = await workingFolder(files, cwd)
      if (folder.refusal !== undefined) return folder.refusal
      const run = (options: ProcessOptions) =>
        shell.runShellCommand(command, { ...options, cwd: folder.path, env: environmentFor(process.env) })
      const outcome = await runForCall(
        context,
        `Command output: ${contentPreview(command, 40)}`,
        timeoutSeconds,
        run,
      )
      return [`Command: ${command}`, `Working directory: ${folder.path}`, outcome].join('\n')
    },
  })

export const runCommand = runCommandTool(new Shell(process.platform))
