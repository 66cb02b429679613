import { type ChildProcess, spawn } from 'node:child_process'
import { createLogger, type ToolRunner } from '#main/node'

const logger = createLogger('[AccessibilityWorker]')

const processIdPattern = /"?pid"?\s*=\s*"?(\d+)/
const namePattern = /"?(?:LSDisplayName|name)"?\s*=\s*"([^"]*)"/
const leadingName = /^\s*"([^"]*)"/

/** Reads what `lsappinfo info` prints; null when a part is missing. */
export const readFrontProcess = (output: string): { processId: number; name: string } | null => {
  const processId = processIdPattern.exec(output)?.[1]
  const name = (namePattern.exec(output) ?? leadingName.exec(output))?.[1]?.trim()
  return processId && name ? { processId: Number(processId), name } : null
}

/** macOS: follows which program is in front, with the system's own tool. */
export class MacForegroundWatcher {
  readonly #runTool: ToolRunner
  readonly #onProcess: (processId: number) => void
  #watcher: ChildProcess | null = null

  constructor(runTool: ToolRunner, onProcess: (processId: number) => void) {
    this.#runTool = runTool
    this.#onProcess = onProcess
  }

  start(): void {
    if (this.#watcher) return
    const watcher = spawn('lsappinfo', ['listen', '+becameFrontMost', 'wait', 'forever'])
    this.#watcher = watcher
    const forget = () => {
      if (this.#watcher === watcher) this.#watcher = null
    }
    watcher.on('exit', forget)
    watcher.on('error', (error) => {
      forget()
      logger.warn('The foreground watcher could not be started:', error.message)
    })
    watcher.stderr.on('data', (chunk) => logger.warn('lsappinfo:', `${chunk}`.trim()))
    watcher.stdout.on('data', () => void this.#readFront())
  }

  stop(): void {
    this.#watcher?.kill()
    this.#watcher = null
  }

  async #readFront(): Promise<void> {
    const query = 'lsappinfo info -only pid,name "$(lsappinfo front)"'
    const output = await this.#runTool('/bin/sh', ['-c', query]).catch(() => null)
    if (output === null) return
    const front = readFrontProcess(output)
    if (front) this.#onProcess(front.processId)
    else logger.warn(`Could not read the foreground app from lsappinfo: ${output.trim()}`)
  }
}
