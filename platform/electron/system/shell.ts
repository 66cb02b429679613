import { spawn } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { accessSync, constants, existsSync, realpathSync } from 'node:fs'
import { mkdir, rename, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, delimiter, dirname, join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'

const isInstalled = (program: string): boolean =>
  (process.env.PATH ?? '').split(delimiter).some((folder) => {
    try {
      accessSync(join(folder, program), constants.X_OK)
      return true
    } catch {
      return false
    }
  })

/** Programs that the system opens addresses with; a browser of the user's own choice comes first. */
const openers = ['x-www-browser', 'firefox', 'firefox-esr', 'sensible-browser']

/** Chromium as root needs to be told that it may; otherwise it ends at once and without a word. */
const rootSwitches = (program: string): string[] => {
  if (process.getuid?.() !== 0) return []
  const folder = (process.env.PATH ?? '').split(delimiter).find((path) => existsSync(join(path, program)))
  return folder && realpathSync(join(folder, program)).includes('chrom') ? ['--no-sandbox'] : []
}

const start = (program: string, target: string): Promise<void> =>
  new Promise((settle, reject) => {
    const child = spawn(program, [...rootSwitches(program), target], { detached: true, stdio: 'ignore' })
    child.once('error', reject)
    child.once('spawn', () => {
      child.unref()
      settle()
    })
  })

/** What opens files in the programs that the person has chosen. */
const OPENER = 'xdg-open'
/** A program that opens the file may run on for hours; without one the end comes at once. */
const OPENED_MS = 2000

/** Whether the system found a program for the file. */
const opens = (path: string): Promise<boolean> =>
  new Promise((settle) => {
    const child = spawn(OPENER, [path], { detached: true, stdio: 'ignore' })
    const timer = setTimeout(() => settle(true), OPENED_MS)
    child.once('error', () => settle(false))
    child.once('exit', (code) => {
      clearTimeout(timer)
      settle(code === 0)
    })
    child.unref()
  })

/** What the desktop does with files and addresses. Without a program for it, that is said and nothing more. */
export const shell = {
  async openExternal(url: string, _options?: object): Promise<void> {
    if (!URL.canParse(url)) throw new Error('Invalid URL')
    const configured = process.env.BROWSER
    const opener = configured || openers.find(isInstalled)
    if (opener && /^https?:/i.test(url)) await start(opener, url)
    else if (/^mailto:/i.test(url) && isInstalled(OPENER)) await start(OPENER, url)
    else console.log(`[shell] No program here opens ${new URL(url).protocol} addresses: ${url}`)
  },

  async openPath(path: string): Promise<string> {
    try {
      accessSync(path)
    } catch {
      return `No such file or folder: ${path}`
    }
    return isInstalled(OPENER) && (await opens(path)) ? '' : 'No program here opens this'
  },

  showItemInFolder(path: string): void {
    void shell.openPath(dirname(path))
  },

  /** Moves the file or folder to the bin of the user's home, with the note that lets it be restored. */
  async trashItem(path: string): Promise<void> {
    const bin = join(process.env.XDG_DATA_HOME || join(homedir(), '.local/share'), 'Trash')
    await mkdir(join(bin, 'files'), { recursive: true })
    await mkdir(join(bin, 'info'), { recursive: true })
    const name = `${basename(path)}.${randomUUID().slice(0, 8)}`
    const origin = pathToFileURL(resolve(path)).pathname
    const date = new Date().toISOString().slice(0, 19)
    await writeFile(
      join(bin, 'info', `${name}.trashinfo`),
      `[Trash Info]\nPath=${origin}\nDeletionDate=${date}\n`,
    )
    await rename(path, join(bin, 'files', name))
  },

  beep(): void {
    process.stdout.write('\u0007')
  },
}
