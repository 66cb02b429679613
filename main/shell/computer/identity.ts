import { createHash } from 'node:crypto'
import { powerShell, type System, textOf } from './system.ts'

const machineId = async ({ platform, run, readText }: System): Promise<string | undefined> => {
  if (platform === 'win32') {
    const key = 'HKLM\\SOFTWARE\\Microsoft\\Cryptography'
    const answer = await textOf(run('reg', ['query', key, '/v', 'MachineGuid', '/reg:64']))
    return /MachineGuid\s+REG_SZ\s+(\S+)/.exec(answer ?? '')?.[1]
  }
  if (platform === 'darwin') {
    const answer = await textOf(run('ioreg', ['-rd1', '-c', 'IOPlatformExpertDevice']))
    return /"IOPlatformUUID" = "([^"]+)"/.exec(answer ?? '')?.[1]
  }
  return (await textOf(readText('/etc/machine-id'))) ?? (await textOf(readText('/var/lib/dbus/machine-id')))
}

/**
 * Names this computer to the account. The system's own id is known to other programs too, so it leaves
 * the computer only as a hash that nobody else makes. Empty when the system has none.
 */
export const getHardwareId = async (system: System): Promise<string> => {
  const id = await machineId(system)
  return id ? createHash('sha256').update(`norvanta:${id.toLowerCase()}`).digest('hex').slice(0, 32) : ''
}

/** The name that people gave this computer. */
export const getComputerName = async ({ platform, env, hostName, run }: System): Promise<string> => {
  if (platform === 'win32') return env.COMPUTERNAME || hostName
  if (platform === 'darwin') return (await textOf(run('scutil', ['--get', 'ComputerName']))) ?? hostName
  if (platform === 'linux') return (await textOf(run('hostnamectl', ['--pretty']))) ?? hostName
  return hostName
}

const MIB = 1024 * 1024

/** The video class of Windows' devices; the drivers write down how much memory a card has. */
const windowsScript = `
$class = 'HKLM:\\SYSTEM\\CurrentControlSet\\Control\\Class\\{4d36e968-e325-11ce-bfc1-08002be10318}\\0*'
(Get-ItemProperty $class -ErrorAction SilentlyContinue).'HardwareInformation.qwMemorySize'
`

const readSizes = async ({ platform, run, readText, listFolder }: System): Promise<number[]> => {
  if (platform === 'win32')
    return (await run('powershell', powerShell(windowsScript))).split(/\s+/).map((size) => Number(size) / MIB)
  if (platform === 'darwin') {
    // Macs whose processor and graphics share one memory print no line of this kind.
    const profile = await run('system_profiler', ['SPDisplaysDataType'])
    const lines = [...profile.matchAll(/VRAM[^:\n]*:\s*([\d.]+)\s*(GB|MB)/g)]
    return lines.map(([, size, unit]) => Number(size) * (unit === 'GB' ? 1024 : 1))
  }
  const cards = (await listFolder('/sys/class/drm')).filter((name) => /^card\d+$/.test(name))
  const sizes = await Promise.all(
    cards.map((card) => textOf(readText(`/sys/class/drm/${card}/device/mem_info_vram_total`))),
  )
  return sizes.map((size) => Number(size ?? 0) / MIB)
}

/** The memory of the largest graphics card in MiB, or null when there is none or it doesn't say. */
export const getGraphicsMemory = async (system: System): Promise<number | null> => {
  const sizes = await readSizes(system).catch(() => [])
  const largest = Math.round(Math.max(0, ...sizes.filter(Number.isFinite)))
  return largest > 0 ? largest : null
}
