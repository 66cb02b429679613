import type { LlamaAccelerator } from '#shared/models'

/** A graphics card as the server lists it. */
export interface LlamaDevice {
  readonly id: string
  readonly description: string
  readonly totalMb: number
  /** Null when the server doesn't tell. */
  readonly freeMb: number | null
}

/** "Vulkan0: AMD Radeon RX 7800 (16384 MiB, 15000 MiB free)" */
const deviceLine = /^\s*([^\s:]+):(.*)\((\d+) *MiB(?:, *(\d+) *MiB free)?\)\s*$/

/** Reads what the server writes when it is asked for its devices. */
export const parseLlamaDevices = (text: string): readonly LlamaDevice[] =>
  text.split('\n').flatMap((line) => {
    const [, id = '', description = '', total = '0', free] = deviceLine.exec(line) ?? []
    const totalMb = Number(total)
    return totalMb > 0
      ? { id, description: description.trim(), totalMb, freeMb: free === undefined ? null : Number(free) }
      : []
  })

/** A device that offers about all of the computer's memory has none of its own. */
const SHARED_SHARE = 0.85
const ownMemoryOfIntel = /\barc\b.*\b[ab]\d{2,3}\b/i
const ownMemoryOfRadeon = /\b(?:rx|pro|vii)\b/i

/** Whether the device works in the computer's own memory. */
export const isSharedMemoryDevice = ({ description, totalMb }: LlamaDevice, ramMb: number): boolean => {
  if (totalMb >= SHARED_SHARE * ramMb) return true
  if (/\bintel\b/i.test(description)) return !ownMemoryOfIntel.test(description)
  if (/\bradeon\b/i.test(description)) return !ownMemoryOfRadeon.test(description)
  return /\badreno\b/i.test(description)
}

const graphicsCards = (devices: readonly LlamaDevice[]) =>
  devices.filter(({ id }) => !id.toLowerCase().startsWith('cpu'))

/** Most accelerators have their devices named after them. */
const namedAfter = (devices: readonly LlamaDevice[], accelerator: LlamaAccelerator) =>
  graphicsCards(devices).filter(({ id }) => id.toLowerCase().startsWith(accelerator))

const largest = (devices: readonly LlamaDevice[]): LlamaDevice | null =>
  devices.reduce<LlamaDevice | null>(
    (best, device) => (best && best.totalMb >= device.totalMb ? best : device),
    null,
  )

/** The device that the server takes: rather one with memory of its own, then the largest. */
export const selectBackendDevice = (
  devices: readonly LlamaDevice[],
  accelerator: LlamaAccelerator,
  ramMb: number,
): LlamaDevice | null => {
  const named = namedAfter(devices, accelerator)
  const usable = named.length > 0 ? named : graphicsCards(devices)
  const discrete = usable.filter((device) => !isSharedMemoryDevice(device, ramMb))
  return largest(discrete.length > 0 ? discrete : usable)
}

/** The device without memory of its own beside one that has some: it may hold more. */
export const selectSharedMemoryDevice = (
  devices: readonly LlamaDevice[],
  accelerator: LlamaAccelerator,
  ramMb: number,
): LlamaDevice | null => {
  const usable = namedAfter(devices, accelerator)
  const shared = usable.filter((device) => isSharedMemoryDevice(device, ramMb))
  return shared.length < usable.length ? largest(shared) : null
}
