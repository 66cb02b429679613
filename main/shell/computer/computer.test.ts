import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { invokeFromPage } from '#main/shell/testing'
import { removeFolder } from '#shared/lib/testing'
import { registerPathRequests } from './chosen-paths.ts'
import type { OpenDialog } from './dialogs.ts'
import { getComputerName, getGraphicsMemory, getHardwareId } from './identity.ts'
import { registerComputerRequests } from './requests.ts'
import type { System } from './system.ts'
import { detectSystemInfo } from './system-info.ts'

/** A system on which the named programs print, and the named files hold, the given texts. */
const systemOf = (
  platform: NodeJS.Platform,
  texts: Record<string, string>,
  env: System['env'] = {},
): System => {
  const find = async (name: string) => {
    const text = texts[name]
    if (text === undefined) throw new Error(`${name} is not there`)
    return text
  }
  return {
    platform,
    env,
    hostName: 'host',
    run: (program, args) => find(program === 'powershell' ? program : [program, ...args].join(' ')),
    readText: find,
    listFolder: async (path) => (await find(path)).split(' '),
  }
}

const windows = (found: object) => systemOf('win32', { powershell: `\r\n${JSON.stringify(found)}\r\n` })
const dmi = (entries: Record<string, string>) =>
  systemOf(
    'linux',
    Object.fromEntries(
      Object.entries(entries).map(([name, text]) => [
        name.startsWith('/') ? name : `/sys/class/dmi/id/${name}`,
        `${text}\n`,
      ]),
    ),
  )

test.each([
  [
    'a Windows laptop whose enclosure says nothing',
    windows({
      manufacturer: 'TO BE FILLED BY O.E.M.',
      model: ' XPS 13 ',
      family: '',
      chassis: 2,
      pcSystemType: 2,
      osName: 'Microsoft Windows 11 Pro',
      manufactureYear: 2021,
    }),
    { systemModel: 'XPS 13', formFactor: 'laptop', osName: 'Windows 11 Pro', manufactureYear: 2021 },
  ],
  ['a Windows tower', windows({ chassis: 3, pcSystemType: 2 }), { formFactor: 'desktop' }],
  ['Windows without an answer', systemOf('win32', { powershell: 'Access denied' }), {}],
  [
    'a Mac',
    systemOf('darwin', {
      'system_profiler SPHardwareDataType':
        'Hardware:\n  Model Name: Mac mini\n  Model Identifier: Mac14,3\n',
      'sw_vers -productName': 'macOS\n',
      'sw_vers -productVersion': '26.1\n',
    }),
    {
      systemManufacturer: 'Apple',
      systemFamily: 'Mac mini',
      systemModel: 'Mac14,3',
      formFactor: 'desktop',
      osName: 'macOS 26.1',
    },
  ],
  [
    'a Mac that tells only its model',
    systemOf('darwin', { 'sysctl -n hw.model': 'MacBookPro18,1\n' }),
    { systemManufacturer: 'Apple', systemModel: 'MacBookPro18,1', formFactor: 'laptop' },
  ],
  [
    'a Linux convertible',
    dmi({
      sys_vendor: 'LENOVO',
      chassis_type: '31',
      bios_date: '03/14/2021',
      '/etc/os-release': 'NAME="Debian"\nPRETTY_NAME="Debian GNU/Linux 13 (trixie)"',
    }),
    {
      systemManufacturer: 'LENOVO',
      formFactor: 'convertible',
      osName: 'Debian GNU/Linux 13 (trixie)',
      manufactureYear: 2021,
    },
  ],
  ['a BIOS date that is none', dmi({ bios_date: '01/01/1989' }), {}],
  ['a system that nobody knows', systemOf('freebsd', {}), {}],
])('%s', async (_, system, info) => {
  expect(await detectSystemInfo(system)).toEqual(info)
})

const registry = 'reg query HKLM\\SOFTWARE\\Microsoft\\Cryptography /v MachineGuid /reg:64'

test('the hardware id stays the same, differs between computers and never is the system’s own', async () => {
  const guid = 'a1b2c3d4-0000-4000-8000-a1b2c3d4e5f6'
  const systems = [
    systemOf('win32', { [registry]: `\r\nHKEY\r\n    MachineGuid    REG_SZ    ${guid}\r\n` }),
    systemOf('darwin', { 'ioreg -rd1 -c IOPlatformExpertDevice': `  "IOPlatformUUID" = "${guid}"` }),
    systemOf('linux', { '/etc/machine-id': '', '/var/lib/dbus/machine-id': `${guid}\n` }),
    systemOf('linux', { '/etc/machine-id': 'another' }),
  ]
  const ids = await Promise.all(systems.map(getHardwareId))
  expect(new Set(ids).size).toBe(2)
  for (const id of ids) expect(id).toMatch(/^[0-9a-f]{32}$/)
  expect(await getHardwareId(systemOf('linux', {}))).toBe('')
})

test.each([
  ['win32', {}, { COMPUTERNAME: 'DESK' }, 'DESK'],
  ['darwin', { 'scutil --get ComputerName': 'Robin’s Mac\n' }, {}, 'Robin’s Mac'],
  ['linux', { 'hostnamectl --pretty': '\n' }, {}, 'host'],
  ['linux', {}, {}, 'host'],
] as const)('on %s the computer is called by the name people gave it', async (platform, texts, env, name) => {
  expect(await getComputerName(systemOf(platform, texts, env))).toBe(name)
})

const cards = {
  '/sys/class/drm': 'card0 card0-DP-1 card1 version',
  '/sys/class/drm/card1/device/mem_info_vram_total': '8573157376\n',
}
test.each([
  ['win32', { powershell: '1073741824\r\n8589934592\r\n' }, 8192],
  ['win32', { powershell: '' }, null],
  [
    'darwin',
    { 'system_profiler SPDisplaysDataType': 'VRAM (Dynamic, Max): 1536 MB\nVRAM (Total): 4 GB' },
    4096,
  ],
  ['darwin', { 'system_profiler SPDisplaysDataType': 'Chipset Model: Apple M4' }, null],
  ['linux', cards, 8176],
  ['linux', {}, null],
] as const)('graphics memory on %s, given %j: %s', async (platform, texts, size) => {
  expect(await getGraphicsMemory(systemOf(platform, texts))).toBe(size)
})

test('windows are told at once what was found out before, unless they want it anew', async () => {
  const system = windows({ model: 'XPS 13' })
  const run = vi.spyOn(system, 'run')
  const systemPreferences = { getMediaAccessStatus: () => 'granted' as const }
  registerComputerRequests({ writeText: vi.fn(), readText: vi.fn() }, systemPreferences, system)
  const ask = (force?: boolean) => invokeFromPage('computer-get-system-info', [force])
  expect(await Promise.all([ask(), ask()])).toEqual([{ systemModel: 'XPS 13' }, { systemModel: 'XPS 13' }])
  expect(run).toHaveBeenCalledTimes(1)
  await ask(true)
  expect(run).toHaveBeenCalledTimes(2)
})

test('what people choose is told as a file or a folder, with files of the kinds that were asked for', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'norvanta-paths-'))
  const file = join(folder, 'list.csv')
  writeFileSync(file, '')
  const showOpenDialog = vi.fn(async () => ({
    canceled: false,
    filePaths: [file, folder, join(folder, 'gone')],
  }))
  registerPathRequests({ showOpenDialog } as unknown as OpenDialog)
  const choice = { title: 'Prices', kind: 'file', multiple: true, extensions: ['xlsx'] } as const
  expect(await invokeFromPage('computer-choose-paths', [choice])).toEqual([
    { path: file, isFolder: false },
    { path: folder, isFolder: true },
  ])
  expect(showOpenDialog).toHaveBeenCalledWith({
    title: 'Prices',
    filters: [
      { name: expect.stringContaining('.xlsx'), extensions: expect.arrayContaining(['xlsx', 'csv']) },
    ],
    properties: ['openFile', 'multiSelections'],
  })
  // A double click opens one dialog.
  const answers = Promise.all([1, 2].map(() => invokeFromPage('computer-choose-paths', [choice])))
  expect(await answers).toEqual([[expect.anything(), expect.anything()], []])
  expect(showOpenDialog).toHaveBeenCalledTimes(2)
  expect(await invokeFromPage('computer-paths-outside', [[file, tmpdir()], folder])).toEqual([tmpdir()])
  removeFolder(folder)
})
