import type { FormFactor, SystemInfo } from '#shared/ipc'
import { powerShell, type System, textOf } from './system.ts'

const QUICK_MS = 5000

/** Enclosure types of the SMBIOS standard. */
const chassisTypes: Readonly<Record<FormFactor, readonly number[]>> = {
  laptop: [8, 9, 10, 14],
  desktop: [3, 4, 5, 6, 7, 15, 16, 24, 34, 35, 36],
  handheld: [11],
  'all-in-one': [13],
  tablet: [30],
  convertible: [31],
  detachable: [32],
  server: [17, 23, 25, 28, 29],
}
/** How Windows itself sees the computer, for enclosures that say nothing. */
const pcSystemTypes: Readonly<Partial<Record<FormFactor, readonly number[]>>> = {
  laptop: [2],
  desktop: [1, 3, 6],
  server: [4, 5, 7],
}

const formFactorOf = (types: typeof pcSystemTypes, type: unknown): FormFactor | undefined =>
  (Object.keys(types) as FormFactor[]).find((formFactor) => types[formFactor]?.includes(Number(type)))

/** What makers leave in a field that they never filled in. */
const placeholders = [
  'to be filled by o.e.m.',
  'system manufacturer',
  'system product name',
  'system version',
  'default string',
  'not applicable',
  'not specified',
  'none',
  'oem',
  'o.e.m.',
  'unknown',
  'n/a',
  '',
]

const withoutPlaceholders = (info: SystemInfo): SystemInfo =>
  Object.fromEntries(
    Object.entries(info).flatMap(([field, value]) => {
      const kept = typeof value === 'string' ? value.trim() : value
      const isFilled = kept !== undefined && !placeholders.includes(String(kept).toLowerCase())
      return isFilled ? [[field, kept]] : []
    }),
  )

/** One start of PowerShell for everything: each takes its time. */
const windowsScript = `
$ErrorActionPreference = 'SilentlyContinue'
[Console]::OutputEncoding = [System.Text.Encoding]::UTF8
$computer = Get-CimInstance Win32_ComputerSystem
$system = Get-CimInstance Win32_OperatingSystem
$bios = Get-CimInstance Win32_BIOS
$enclosure = Get-CimInstance Win32_SystemEnclosure
@{
  manufacturer = $computer.Manufacturer
  model = $computer.Model
  family = $computer.SystemFamily
  chassis = if ($enclosure.ChassisTypes) { $enclosure.ChassisTypes[0] } else { $null }
  pcSystemType = $computer.PCSystemType
  osName = $system.Caption
  manufactureYear = if ($bios.ReleaseDate) { $bios.ReleaseDate.Year } else { $null }
} | ConvertTo-Json -Compress
`

const text = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined)

const readWindows = async ({ run }: System): Promise<SystemInfo> => {
  const found: Record<string, unknown> = JSON.parse(
    (await run('powershell', powerShell(windowsScript))).trim(),
  )
  return {
    systemManufacturer: text(found.manufacturer),
    systemModel: text(found.model),
    systemFamily: text(found.family),
    formFactor: formFactorOf(chassisTypes, found.chassis) ?? formFactorOf(pcSystemTypes, found.pcSystemType),
    osName: text(found.osName)?.replace(/^Microsoft\s+/i, ''),
    manufactureYear: typeof found.manufactureYear === 'number' ? found.manufactureYear : undefined,
  }
}

/** Parts of a Mac's name, the first that fits. */
const macFormFactors: readonly (readonly [part: string, formFactor: FormFactor])[] = [
  ['macbook', 'laptop'],
  ['imac', 'all-in-one'],
  ['mac mini', 'desktop'],
  ['macmini', 'desktop'],
  ['mac studio', 'desktop'],
  ['mac pro', 'desktop'],
]

const readMac = async ({ run }: System): Promise<SystemInfo> => {
  const profile = (await textOf(run('system_profiler', ['SPHardwareDataType']))) ?? ''
  const systemFamily = /Model Name:(.*)/.exec(profile)?.[1]?.trim()
  const systemModel =
    /Model Identifier:(.*)/.exec(profile)?.[1]?.trim() ||
    (await textOf(run('sysctl', ['-n', 'hw.model'], QUICK_MS)))
  const name = (systemFamily || systemModel || '').toLowerCase()
  const osName = await Promise.all([
    textOf(run('sw_vers', ['-productName'], QUICK_MS)),
    textOf(run('sw_vers', ['-productVersion'], QUICK_MS)),
  ])
  return {
    systemManufacturer: 'Apple',
    systemFamily,
    systemModel,
    formFactor: macFormFactors.find(([part]) => name.includes(part))?.[1],
    osName: osName.filter(Boolean).join(' '),
  }
}

const readLinux = async ({ readText }: System): Promise<SystemInfo> => {
  const entry = (name: string) => textOf(readText(`/sys/class/dmi/id/${name}`))
  const [systemManufacturer, systemModel, systemFamily, chassis, biosDate, release] = await Promise.all([
    entry('sys_vendor'),
    entry('product_name'),
    entry('product_family'),
    entry('chassis_type'),
    entry('bios_date'),
    textOf(readText('/etc/os-release')),
  ])
  const year = Number.parseInt(biosDate?.split('/').at(-1) ?? '', 10)
  return {
    systemManufacturer,
    systemModel,
    systemFamily,
    formFactor: formFactorOf(chassisTypes, chassis),
    osName: /^PRETTY_NAME=(["']?)(.*)\1$/m.exec(release ?? '')?.[2],
    manufactureYear: year > 1990 && year < 2100 ? year : undefined,
  }
}

const readers: Partial<Record<NodeJS.Platform, (system: System) => Promise<SystemInfo>>> = {
  win32: readWindows,
  darwin: readMac,
  linux: readLinux,
}

/** What kind of computer this is. What can't be found out is left out. */
export const detectSystemInfo = async (system: System): Promise<SystemInfo> =>
  withoutPlaceholders((await readers[system.platform]?.(system).catch(() => ({}))) ?? {})
