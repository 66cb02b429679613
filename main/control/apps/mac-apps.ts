import { createLogger, type ToolRunner } from '#main/node'
import type { AppSystem, OpenApp } from './system.ts'

const logger = createLogger('[DeviceControlsService]:')

/** The first time macOS asks the person whether we may, and would have to ask again if nobody waited. */
const ANSWER_MS = 120_000
const folders = ['/Applications', '/System/Applications', '/System/Applications/Utilities']
const listOpen = [
  'set text item delimiters to linefeed',
  'tell application "System Events" to (name of every application process whose background only is false) as text',
]
/** The process comes as an argument, so that its name can't become a part of the script. */
const hide = [
  'on run {processName}',
  'tell application "System Events" to set visible of process processName to false',
  'end run',
]

const linesOf = (text: string): string[] => text.split(/[\r\n]+/).filter((line) => line.trim() !== '')
const scriptOf = (lines: readonly string[]): string[] => lines.flatMap((line) => ['-e', line])

/** Programs of macOS. One that is asked to close is hidden, as people there are used to. */
export class MacApps implements AppSystem {
  readonly #runTool: ToolRunner

  constructor(runTool: ToolRunner) {
    this.#runTool = runTool
  }

  applyAlias(name: string): string {
    return name
  }

  async listInstalledNames(): Promise<readonly string[]> {
    try {
      const listings = await Promise.all(folders.map((folder) => this.#runTool('/bin/ls', [folder])))
      return ['Finder', ...listings.flatMap(linesOf)]
    } catch (error) {
      logger.error('Error loading macOS installed apps:', error)
      return []
    }
  }

  async open(name: string): Promise<string> {
    await this.#runTool('/usr/bin/open', ['-a', name])
    return name.replace(/\.app$/, '')
  }

  async listOpenApps(): Promise<readonly OpenApp[]> {
    const output = await this.#runTool('/usr/bin/osascript', scriptOf(listOpen), ANSWER_MS)
    return linesOf(output)
      .map((processName, index) => ({ id: String(index), processName }))
      .sort((one, other) => one.processName.localeCompare(other.processName))
  }

  async close(processName: string): Promise<void> {
    await this.#runTool('/usr/bin/osascript', [...scriptOf(hide), '--', processName], ANSWER_MS)
  }
}
