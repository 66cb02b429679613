import { join } from 'node:path'
import type { ToolRunner } from '#main/node'

/** Puts files on the clipboard, so that another program pastes them as if they were copied. */
export interface FileClipboard {
  write(paths: readonly string[]): Promise<void>
  /** Nobody has put anything else there since. */
  isOurs(): Promise<boolean>
}

/** The paths travel in the environment: inside the command they could become commands themselves. */
const PATHS = 'NORVANTA_CLIPBOARD_FILES'
const putFiles = `Set-Clipboard -LiteralPath ($env:${PATHS} -split [char]10)`
const getFiles = '(Get-Clipboard -Format FileDropList | ForEach-Object FullName) -join [char]10'
/** Otherwise it answers in an old code page, which has no signs for many names. */
const inUnicode = '[Console]::OutputEncoding = [Text.Encoding]::UTF8; '

/** Puts the files there when it gets any, and tells how often the clipboard has changed. */
const macScript = `
use framework "Foundation"
use framework "AppKit"
on run paths
  set board to current application's NSPasteboard's generalPasteboard()
  if (count of paths) > 0 then
    set addresses to current application's NSMutableArray's array()
    repeat with onePath in paths
      addresses's addObject:(current application's NSURL's fileURLWithPath:(onePath as text))
    end repeat
    board's clearContents()
    if not ((board's writeObjects:addresses) as boolean) then error "The files could not be put on the clipboard."
  end if
  return (board's changeCount()) as text
end run`

const windowsFileClipboard = (run: ToolRunner, systemRoot: string): FileClipboard => {
  const program = join(systemRoot, 'System32', 'WindowsPowerShell', 'v1.0', 'powershell.exe')
  const ask = async (command: string, paths: string) => {
    const args = ['-NoProfile', '-NonInteractive', '-STA', '-Command', command]
    return (await run(program, args, undefined, { [PATHS]: paths })).trim()
  }
  let written = ''
  return {
    async write(paths) {
      written = paths.join('\n')
      await ask(putFiles, written)
    },
    isOurs: async () => (await ask(inUnicode + getFiles, '')) === written,
  }
}

const macFileClipboard = (run: ToolRunner): FileClipboard => {
  const ask = async (paths: readonly string[]) =>
    Number((await run('/usr/bin/osascript', ['-e', macScript, ...paths])).trim())
  let written = -1
  return {
    async write(paths) {
      written = await ask(paths)
    },
    isOurs: async () => (await ask([])) === written,
  }
}

export const fileClipboard = (
  run: ToolRunner,
  { platform, env }: Pick<NodeJS.Process, 'platform' | 'env'>,
): FileClipboard =>
  platform === 'win32' ? windowsFileClipboard(run, env.SystemRoot ?? 'C:\\Windows') : macFileClipboard(run)
