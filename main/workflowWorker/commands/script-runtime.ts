import { basename, extname } from 'node:path'
import { SKILL_SCRIPTS } from '#shared/extensions'
import { runProcess } from './run-process.ts'
import type { Shell } from './shell.ts'

const PROBE_TIMEOUT_MS = 5000

export interface ScriptRuntime {
  readonly file: string
  readonly args: readonly string[]
  /** As the person knows the program. */
  readonly label: string
  /** Beside what every program gets. */
  readonly env?: NodeJS.ProcessEnv
}

/** Finds what runs a script on this computer. */
export class ScriptRuntimes {
  readonly #platform: NodeJS.Platform
  readonly #shell: Pick<Shell, 'getPowerShellExecutable'>
  readonly #found = new Set<string>()

  constructor(platform: NodeJS.Platform, shell: Pick<Shell, 'getPowerShellExecutable'>) {
    this.#platform = platform
    this.#shell = shell
  }

  /**
   * Finds what runs a script, or a text that tells the model why nothing does. `node` runs scripts for Node; without
   * it the application's own program does.
   */
  async resolve(path: string, args: readonly string[], node?: string): Promise<ScriptRuntime | string> {
    const isWindows = this.#platform === 'win32'
    switch (extname(path).toLowerCase()) {
      case '.js':
      case '.mjs':
      case '.cjs':
        return {
          file: node ?? process.execPath,
          args: [path, ...args],
          label: 'Node (bundled with Norvanta)',
          // The application's own program would open a window otherwise.
          ...(!node && {
            env: { ELECTRON_RUN_AS_NODE: '1', ...(isWindows && { ELECTRON_NO_ATTACH_CONSOLE: '1' }) },
          }),
        }
      case '.py':
        return (
          (await this.#with(isWindows ? ['python', 'python3', 'py'] : ['python3', 'python'], path, args)) ??
          'This skill script needs Python, which is not installed on this computer. Tell the user to install Python from https://www.python.org before this skill can run.'
        )
      case '.sh':
        return (
          (await this.#with(isWindows ? ['bash'] : ['bash', 'sh'], path, args)) ??
          (isWindows
            ? 'This skill script is a shell script, but no bash is available on this Windows computer. Tell the user to install Git Bash or WSL, or ask the skill author for a .ps1 or .py version.'
            : 'This skill script needs bash or sh, which could not be found on this computer.')
        )
      case '.ps1': {
        if (!isWindows) return 'PowerShell scripts (.ps1) only run on Windows.'
        const program = await this.#shell.getPowerShellExecutable()
        if (!program) return 'PowerShell could not be found on this computer, so this script cannot run.'
        return {
          file: program,
          args: ['-NoProfile', '-NonInteractive', '-File', path, ...args],
          label: program,
        }
      }
      case '.ts':
      case '.tsx':
        return 'TypeScript skill scripts cannot be run directly. Ask the skill author to ship a compiled .js version instead.'
      default:
        return `Cannot run "${basename(path)}" — that file type is not a supported skill script. Supported types: ${SKILL_SCRIPTS.join(', ')}.`
    }
  }

  async #with(
    names: readonly string[],
    path: string,
    args: readonly string[],
  ): Promise<ScriptRuntime | null> {
    for (const name of names)
      if (await this.#has(name)) return { file: name, args: [path, ...args], label: name }
    return null
  }

  /** Whether a program is there. Only a yes is remembered: a missing one may be installed at any time. */
  async #has(name: string): Promise<boolean> {
    if (this.#found.has(name)) return true
    const finder = this.#platform === 'win32' ? 'where' : 'which'
    const { exitCode, stdout } = await runProcess(finder, [name], {
      timeoutMs: PROBE_TIMEOUT_MS,
      platform: this.#platform,
    })
    if (exitCode !== 0 || !stdout.trim()) return false
    this.#found.add(name)
    return true
  }
}
