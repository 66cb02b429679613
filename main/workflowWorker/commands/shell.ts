import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { type ProcessOptions, type ProcessResult, runProcess } from './run-process.ts'

const PROBE_TIMEOUT_MS = 5000
/** Otherwise it prints in the code page of old programs, and each "ü" is lost. Without a console it can't. */
const IN_UTF_8 = 'try { [Console]::OutputEncoding = [Text.UTF8Encoding]::new($false) } catch {}; '

interface ShellInvocation {
  readonly file: string
  readonly args: readonly string[]
  /** The arguments are quoted already. */
  readonly isVerbatim?: boolean
}

/** The shell in which this computer runs its command lines. */
export class Shell {
  readonly #platform: NodeJS.Platform
  #powerShell: Promise<string | null> | undefined

  constructor(platform: NodeJS.Platform) {
    this.#platform = platform
  }

  runShellCommand = async (command: string, options: ProcessOptions): Promise<ProcessResult> => {
    const { file, args, isVerbatim = false } = await this.getShellInvocation(command)
    return runProcess(file, args, { ...options, isVerbatim, platform: this.#platform })
  }

  async getShellInvocation(command: string): Promise<ShellInvocation> {
    if (this.#platform !== 'win32') return { file: '/bin/bash', args: ['-c', command] }
    const powerShell = await this.getPowerShellExecutable()
    if (powerShell)
      return {
        file: powerShell,
        args: ['-NoProfile', '-NonInteractive', '-Command', `${IN_UTF_8}${command}`],
      }
    // It takes one pair of quotes away and runs the rest as it is written.
    return { file: 'cmd.exe', args: ['/d', '/s', '/c', `"${command}"`], isVerbatim: true }
  }

  /** Looked for once: it takes a second to start. */
  getPowerShellExecutable(): Promise<string | null> {
    this.#powerShell ??= this.#detectPowerShellExecutable()
    return this.#powerShell
  }

  async #detectPowerShellExecutable(): Promise<string | null> {
    const args = ['-NoProfile', '-NonInteractive', '-Command', "Write-Output 'test'"]
    const { exitCode } = await runProcess('pwsh.exe', args, {
      timeoutMs: PROBE_TIMEOUT_MS,
      platform: this.#platform,
    })
    if (exitCode === 0) return 'pwsh.exe'
    // Windows brings this one. Its first start can take half a minute, so that it would fail a trial.
    const systemRoot = process.env.SystemRoot ?? 'C:\\Windows'
    const ownProgram = join(systemRoot, 'System32/WindowsPowerShell/v1.0/powershell.exe')
    return existsSync(ownProgram) ? ownProgram : null
  }
}
