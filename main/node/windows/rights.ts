import koffi from 'koffi'
import { closeHandle, LIMITED_INFORMATION, openProcess, processOf } from './desktop.ts'

type Ask = (...values: (number | Buffer)[]) => number

const security = koffi.load('advapi32.dll')
const openToken: Ask = security.func(
  'int __stdcall OpenProcessToken(intptr_t process, uint32_t rights, void *out)',
)
const askToken: Ask = security.func(
  'int __stdcall GetTokenInformation(intptr_t token, int which, void *out, uint32_t size, void *needed)',
)

const QUERY = 8
const INTEGRITY_LEVEL = 25
/** Windows tells nothing of a program that has more rights than whoever asks. */
const UNKNOWN = Number.POSITIVE_INFINITY

const levelOf = (processId: number): number => {
  const process = openProcess(LIMITED_INFORMATION, 0, processId)
  if (!process) return UNKNOWN
  const [out, label] = [Buffer.alloc(8), Buffer.alloc(128)]
  const isOpen = openToken(process, QUERY, out) !== 0
  closeHandle(process)
  if (!isOpen) return UNKNOWN
  const token = Number(out.readBigInt64LE())
  const isKnown = askToken(token, INTEGRITY_LEVEL, label, label.length, Buffer.alloc(4)) !== 0
  closeHandle(token)
  // The label begins with the address of an identifier, whose only part of its own is the level.
  return isKnown ? koffi.decode.uint32(label.readBigUInt64LE() + 8n) : UNKNOWN
}

let ownLevel: number | undefined

/** Whether the window's program has more rights than this one, as an administrator's has: no key of ours arrives there. */
export const isOutOfReach = (window: number): boolean => {
  ownLevel ??= levelOf(process.pid)
  const processId = processOf(window)
  return processId !== 0 && levelOf(processId) > ownLevel
}
