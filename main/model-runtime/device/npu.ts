import type { DeviceCapabilities } from '#shared/models'

interface Npu {
  readonly type: Exclude<DeviceCapabilities['npuType'], ''>
  readonly provider: DeviceCapabilities['primaryProvider']
  readonly tops: number
  readonly name: string
}

interface Processor {
  readonly platform: DeviceCapabilities['platform']
  readonly cpuName: string
  readonly hasQnn: boolean
}

/** A processor's names, all of which its full name holds, with what its NPU does. The first that fits. */
type Table = readonly (readonly [names: readonly RegExp[], tops: number, name: string])[]

const snapdragon = /snapdragon/
const amdAi = [/amd/, /ryzen/, /ai/]
const intelUltra = [/intel/, /ultra/]

const qualcommNpus: Table = [
  [[snapdragon, /8 gen 3|8cx gen 3/], 45, 'Snapdragon 8 Gen 3 NPU'],
  [[snapdragon, /8 gen 2/], 35, 'Snapdragon 8 Gen 2 NPU'],
  [[snapdragon, /x elite|x1e/], 45, 'Snapdragon X Elite NPU'],
  [[snapdragon], 20, 'Snapdragon NPU'],
  [[], 15, 'Unknown Qualcomm NPU'],
]

const directMlNpus: Table = [
  [[...amdAi, /hx ?370/], 50, 'AMD Ryzen AI 9 HX 370 NPU (Strix Point)'],
  [amdAi, 50, 'AMD Ryzen AI NPU (Strix Point)'],
  [[...intelUltra, /100/], 11.5, 'Intel Meteor Lake NPU'],
  [[...intelUltra, /200/], 48, 'Intel Lunar Lake NPU'],
  [[], 10, 'DirectML NPU'],
]

const appleNpus: Table = [
  [[/m4/], 38, 'Apple M4 Neural Engine'],
  [[/m3/], 35, 'Apple M3 Neural Engine'],
  [[/m2/], 15.8, 'Apple M2 Neural Engine'],
  [[/m1/], 11.5, 'Apple M1 Neural Engine'],
  [[/a17/], 35, 'Apple A17 Pro Neural Engine'],
  [[/a16/], 17, 'Apple A16 Bionic Neural Engine'],
  [[], 11.5, 'Apple Neural Engine'],
]

/** The models of Intel's "Ultra" that have one. */
const ultraModels = /100|200|155|165|185|226|258|288/

const find = (table: Table, cpuName: string) => {
  const [, tops = 0, name = ''] = table.find(([names]) => names.every((part) => part.test(cpuName))) ?? []
  return { tops, name }
}

/** The part of a processor that is made for models, told by the processor's name. */
export const detectNpu = (
  { platform, cpuName, hasQnn }: Processor,
  env: Partial<Record<string, string>>,
): Npu | null => {
  const name = cpuName.toLowerCase()
  const has = (...parts: readonly RegExp[]) => parts.every((part) => part.test(name))
  if (hasQnn) return { type: 'QNN', provider: 'QNNExecutionProvider', ...find(qualcommNpus, name) }
  if (platform === 'windows' && (has(...intelUltra, ultraModels) || has(...amdAi)))
    return {
      type: 'DirectML_NPU',
      provider: 'DirectMLExecutionProvider',
      ...(env.RYZEN_AI_INSTALLATION_PATH
        ? { tops: 50, name: 'AMD Ryzen AI NPU (via RYZEN_AI_INSTALLATION_PATH)' }
        : find(directMlNpus, name)),
    }
  if (platform === 'mac' && has(/apple|m[1-4]/))
    return { type: 'Apple_Neural_Engine', provider: 'CoreMLExecutionProvider', ...find(appleNpus, name) }
  return null
}
