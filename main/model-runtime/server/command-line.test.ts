import { expect, test } from 'vitest'
import type { LlamaLaunchCandidate } from '../builds/index.ts'
import { buildArgs, type CommandLineOptions, resolvePromptCacheRamMiB } from './command-line.ts'
import type { LlamaLaunchConfig } from './records.ts'

const rung: LlamaLaunchCandidate = {
  flavorId: 'win-vulkan-x64',
  serverBinaryPath: 'llama-server',
  accelerator: 'vulkan',
  gpuLayers: 'auto',
  args: ['--device', 'Vulkan1'],
}

const lineOf = (config: Partial<LlamaLaunchConfig>, options: Partial<CommandLineOptions> = {}) =>
  buildArgs({ candidates: [rung], modelPath: 'm.gguf', promptCacheRamMiB: 1, ...config }, rung, {
    port: 5,
    forceCpu: false,
    cacheTypeK: 'f16',
    cacheTypeV: 'f16',
    totalMemoryBytes: 0,
    ...options,
  }).join(' ')

const start = (context: string, layers: string | number, slots = 1) =>
  `-m m.gguf --host 127.0.0.1 --port 5${context} -ngl ${layers} --parallel ${slots} --jinja --cache-ram 1 -lv 4`
const gpu = (fit = '-fitt 2048') => `-fit on ${fit} -b 2048 -ub 512`

test.each([
  ['plain', {}, {}, `${start(' -c 8192', 'auto')} ${gpu()} --device Vulkan1`],
  [
    'fitted to the graphics card',
    { contextSize: 16384, fitMinContextSize: 16384, projectorReserveMiB: 3000, lazyReads: true },
    {},
    `${start('', 'auto')} ${gpu('-fitt 3000 -fitc 16384')} --lazy-mode on --device Vulkan1`,
  ],
  [
    'without the graphics card',
    { contextSize: 4096, fitMinContextSize: 16384, lazyReads: true, parallel: 2 },
    { forceCpu: true, cacheTypeK: 'q8_0', cacheTypeV: 'q8_0' },
    `${start(' -c 4096', 0, 2)} -ctk q8_0 -ctv q8_0 --device none --kv-unified`,
  ],
  [
    'with pictures and conversations put aside',
    { slotSavePath: 'slots', projectorPath: 'mmproj.gguf' },
    {},
    `${start(' -c 8192', 'auto')} --slot-save-path slots --swa-full --mmproj mmproj.gguf ${gpu()} --device Vulkan1`,
  ],
] as const)('the server is started %s', (_, config, options, line) => {
  expect(lineOf(config, options)).toBe(line)
})

test.each([
  [4, 1024],
  [16, 1638],
  [128, 8192],
])('with %i GiB of memory the server remembers conversations in %i MiB', (gib, mib) => {
  expect(resolvePromptCacheRamMiB(gib * 1024 ** 3)).toBe(mib)
})
