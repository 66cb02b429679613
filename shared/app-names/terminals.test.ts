import { expect, test } from 'vitest'
import { keysRunCommand, type ProgramInFront, textRunsCommand } from './index.ts'

test.each<[program: ProgramInFront | null, runsLines: boolean]>([
  [{ appName: 'WindowsTerminal.exe' }, true],
  [{ appName: 'cmd.exe' }, true],
  [{ appName: 'PowerShell 7' }, true],
  [{ appName: 'ubuntu2204.exe' }, true],
  [{ appName: 'Ubuntu 24.04 LTS' }, true],
  [{ appName: 'mintty.exe', title: 'MINGW64:/c/Users/ada' }, true],
  [{ appName: 'explorer.exe', title: 'Ausführen' }, true],
  [{ appName: 'backup.exe', title: 'Administrator: C:\\Windows\\System32\\cmd.exe' }, true],
  [{ appName: 'iTerm2' }, true],
  [{ appName: 'XTerm' }, true],
  [{ appName: 'Code.exe', field: 'Terminal 1, bash' }, true],
  [{ appName: 'Script Editor', title: 'Untitled' }, true],
  [{ appName: 'Finder', title: 'Downloads' }, true],
  [{ appName: 'Spotlight' }, true],
  [{ appName: 'pythonw', title: 'IDLE Shell 3.12.1' }, true],
  [{ appName: 'python3.12' }, true],
  [{ appName: 'EXCEL.EXE', title: 'Microsoft Visual Basic for Applications - [Module1]' }, true],
  [{ appName: 'Task Manager', title: 'Create new task' }, true],
  [{ appName: 'Microsoft Edge', title: 'DevTools - example.com', field: 'Console prompt' }, true],
  [{ appName: 'PowerToys.PowerLauncher' }, true],
  [null, true],
  [{ appName: 'WINWORD.EXE', title: 'Terminal.docx - Word' }, false],
  [{ appName: 'Code.exe', field: 'main.ts' }, false],
  [{ appName: 'Google Chrome', title: 'How PowerShell works' }, false],
])('a line that ends in %o runs there: %s', (program, runsLines) => {
  expect(keysRunCommand(program, ['enter'], 'win32')).toBe(runsLines)
  expect(textRunsCommand(program, 'dir\n')).toBe(runsLines)
  expect(textRunsCommand(program, 'dir\t')).toBe(false)
})

test.each<[chord: string, platform: string, inTerminal: boolean, elsewhere: boolean]>([
  ['numpad_enter', 'win32', true, false],
  ['shift+enter', 'win32', true, false],
  ['leftcontrol+j', 'win32', true, false],
  ['ctrl+d', 'win32', true, false],
  ['ctrl+v', 'win32', true, false],
  ['cmd+r', 'win32', true, true],
  ['cmd+r', 'darwin', true, false],
  ['f5', 'win32', true, false],
  ['cmd+down', 'darwin', true, false],
  ['ctrl+c', 'win32', false, false],
  ['alt+tab', 'win32', false, false],
  ['left', 'win32', false, false],
  ['shift+a', 'win32', false, false],
])('%s on %s runs something in a terminal: %s, elsewhere: %s', (chord, platform, inTerminal, elsewhere) => {
  const runs = (appName: string) => keysRunCommand({ appName }, chord.split('+'), platform)
  expect([runs('Terminal'), runs('Notepad')]).toEqual([inTerminal, elsewhere])
})
