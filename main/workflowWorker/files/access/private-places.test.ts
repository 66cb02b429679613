import { posix, win32 } from 'node:path'
import { expect, test } from 'vitest'
import { PrivatePlaces } from './private-places.ts'

const windows = { path: win32, home: 'C:\\Users\\Me', platform: 'win32', systemDrive: 'C:' }
const mac = { path: posix, home: '/Users/me', platform: 'darwin' }
const startUp = 'Microsoft\\Windows\\Start Menu\\Programs\\Startup'

test.each<[computer: typeof windows | typeof mac, path: string, isPrivate: boolean]>([
  [windows, 'c:\\users\\me\\.ssh\\id', true],
  [windows, 'C:\\Users\\Me\\Documents\\.hidden', false],
  [windows, `C:\\Users\\Me\\AppData\\Roaming\\${startUp}\\a.bat`, true],
  [windows, `C:\\ProgramData\\${startUp}`, true],
  [windows, 'C:\\Users\\Me\\AppData\\Roaming\\Norvanta\\keys', true],
  [windows, 'C:\\Users\\Me\\AppData\\Roaming\\Norvanta2', false],
  [windows, 'C:\\Users\\Me\\AppData\\Roaming\\Norvanta\\automate-http-workspace\\a.txt', false],
  [windows, 'C:\\Users\\Me\\AppData\\Roaming\\Norvanta\\automate-http-workspace\\..\\keys', true],
  [windows, 'C:\\Users\\Me\\OneDrive\\Documents\\PowerShell\\Microsoft.PowerShell_profile.ps1', true],
  [windows, '\\\\?\\C:\\Users\\Me\\a.txt', true],
  [windows, '\\\\server\\share\\a.txt', false],
  [mac, '/users/ME/.zshrc', true],
  [mac, '/Users/me/Library/LaunchAgents/a.plist', true],
  [mac, '/Users/me', false],
  [mac, '/Users/me/Documents/a.txt', false],
])('%#: whether %s is private: %s', (computer, path, isPrivate) => {
  const dataFolder = computer.path.join(computer.home, 'AppData/Roaming/Norvanta')
  expect(new PrivatePlaces(computer, dataFolder).has(path)).toBe(isPrivate)
})
