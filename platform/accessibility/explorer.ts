/**
 * In the place of the Windows program "explorer.exe": starts an installed program, given as
 * "shell:AppsFolder\" and what the list of programs says is its path.
 */
import { spawn } from 'node:child_process'
import { commandOfProgram } from './programs.ts'

const APPS_FOLDER = 'shell:AppsFolder\\'

const target = process.argv[2] ?? ''
const command = target.startsWith(APPS_FOLDER)
  ? await commandOfProgram(target.slice(APPS_FOLDER.length), process.env)
  : null
const [program, ...args] = command ?? []
if (program) spawn(program, args, { detached: true, stdio: 'ignore' }).unref()
else {
  console.error(`There is no program "${target}"`)
  process.exitCode = 1
}
