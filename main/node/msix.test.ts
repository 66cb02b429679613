import { expect, test } from 'vitest'
import { getMsixUserDataPath, getPackageFamilyNameFromExePath, isMsixPackage } from './msix.ts'

const inPackage = (folder: string) => `C:\\Program Files\\WindowsApps\\${folder}\\app\\Norvanta.exe`
const packaged = inPackage('Tavicor.Norvanta_4.6.1.0_x64__8wekyb3d8bbwe')

test.each([
  [packaged, 'Tavicor.Norvanta_8wekyb3d8bbwe'],
  [packaged.replaceAll('\\', '/').toLowerCase(), 'tavicor.norvanta_8wekyb3d8bbwe'],
  [inPackage('Norvanta_4.6.1.0_x64_publisher'), null],
  [inPackage('Norvanta_4.6.1.0_x64__a_b'), null],
  [inPackage('_4.6.1.0_x64__publisher'), null],
  ['C:\\Program Files\\Nor_van_ta__x\\Norvanta.exe', null],
  ['C:\\WindowsApps', null],
])('%s belongs to the package family %s', (path, family) => {
  expect(getPackageFamilyNameFromExePath(path)).toBe(family)
})

test('the user data of a package lies in its own cache', () => {
  const folder = getMsixUserDataPath(packaged, 'C:\\Users\\a\\AppData\\Local', 'Norvanta')
  expect(folder).toBe(
    'C:\\Users\\a\\AppData\\Local\\Packages\\Tavicor.Norvanta_8wekyb3d8bbwe\\LocalCache\\Roaming\\Norvanta',
  )
  expect(getMsixUserDataPath(packaged, undefined, 'Norvanta')).toBeNull()
  expect(getMsixUserDataPath('C:\\Norvanta.exe', 'C:\\Local', 'Norvanta')).toBeNull()
})

test.each([
  ['win32', packaged, undefined, true],
  ['win32', 'C:\\Norvanta.exe', true, true],
  ['win32', 'C:\\Norvanta.exe', undefined, false],
  ['darwin', packaged, true, false],
] as const)(
  'on %s, %s with the framework saying %s is a Store package: %s',
  (platform, execPath, windowsStore, yes) => {
    expect(isMsixPackage({ platform, execPath, windowsStore })).toBe(yes)
  },
)
