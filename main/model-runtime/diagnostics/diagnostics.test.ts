import { expect, test } from 'vitest'
import {
  describeExitCode,
  detectLoadStage,
  formatLaunchFit,
  formatLaunchReport,
  isLlamaRuntimeNoise,
  LlamaLaunchReportCollector,
  launchReportWarnings,
} from './index.ts'

/** A start on a graphics card, as the server writes it; the second table comes when it ends. */
const log = `0.00.095.025 I cmn  common_param: device_info:
0.00.095.192 I cmn  common_param:   - CUDA0   : NVIDIA GeForce RTX 3060 (12288 MiB, 11000 MiB free)
0.00.095.193 I cmn  common_param:   - CPU     : AMD Ryzen 5 (32000 MiB, 20000 MiB free)
0.00.109.944 I srv    load_model: loading model 'model.gguf'
0.00.110.095 I cmn  common_init_: fitting params to device memory ...
common_memory_breakdown_print: | memory breakdown [MiB] | total   free    self   model   context   compute    unaccounted |
common_memory_breakdown_print: |   - CUDA0 (RTX 3060)   | 12288 = 11000 + (1000 =   700 +     200 +     100) +         -12 |
common_memory_breakdown_print: |   - Host               |                   64 =    60 +       0 +       4                |
print_info: n_swa                 = 1024
print_info: file size   = 5.10 GiB (4.50 BPW)
print_info: model params          = 7.52 B
load_tensors: loading model tensors, this can take a while... (load_mode = mmap)
load_tensors: offloaded 30/35 layers to GPU
load_tensors:   CPU_Mapped model buffer size =   512.50 MiB
load_tensors:        CUDA0 model buffer size =  4700.00 MiB
0.02.000.000 I llama_context: constructing llama_context
llama_kv_cache_iswa: creating non-SWA KV cache, size = 8192 cells
llama_kv_cache:      CUDA0 KV buffer size =   128.00 MiB
llama_kv_cache: size =  128.00 MiB (  8192 cells,   7 layers,  1/1 seqs), K (q8_0):   64.00 MiB, V (q8_0):   64.00 MiB
llama_kv_cache_iswa: creating     SWA KV cache, size = 1280 cells
llama_kv_cache: size =   20.00 MiB (  1280 cells,  28 layers,  1/1 seqs), K (f16):   10.00 MiB, V (f16):   10.00 MiB
sched_reserve:      CUDA0 compute buffer size =   100.00 MiB
sched_reserve:  CUDA_Host compute buffer size =    20.00 MiB
clip_ctx: CLIP using CPU backend
--- vision hparams ---
load_hparams: projector:          gemma3
reserve_compute_meta:        CPU compute buffer size =   200.00 MiB
[mtmd] estimated worst-case memory usage of mmproj is 850.00 MiB
0.05.000.000 I srv    load_model: initializing, n_slots = 1, n_ctx_slot = 8192, kv_unified = 'false'
0.05.000.001 I srv    load_model: prompt cache is enabled, size limit: 1024 MiB
0.05.000.002 I srv    load_model: context checkpoints enabled, max = 32, min spacing = 8192
0.06.500.000 I srv  llama_server: listening on http://127.0.0.1:1
common_memory_breakdown_print: | memory breakdown [MiB] | total   free    self   model   context   compute    unaccounted |
common_memory_breakdown_print: |   - CUDA0 (RTX 3060)   | 12288 = 11000 + (1000 =   700 +     200 +     100) +         -12 |`

const reportOf = (text: string) => {
  const collector = new LlamaLaunchReportCollector()
  // In pieces, as a pipe brings it.
  for (let at = 0; at < text.length; at += 100) collector.feed(text.slice(at, at + 100))
  return { report: collector.build(), phases: collector.serverPhases() }
}

test('a launch is summed up from the server’s log', () => {
  const { report, phases } = reportOf(log)
  const attempts = [
    { flavorId: 'win-vulkan-x64', accelerator: 'vulkan', forceCpu: false, outcome: 'failed', stage: 'ready' },
    { flavorId: 'win-cuda-x64', accelerator: 'cuda', forceCpu: false, outcome: 'ready' },
  ] as const
  expect(formatLaunchReport(report, 6543, attempts).split(' | ')).toEqual([
    '[LlamaLaunchReport] win-cuda-x64 ready in 6.5s',
    'ladder: win-vulkan-x64 failed at "ready" → win-cuda-x64 ready',
    'reported by driver: CUDA0 "NVIDIA GeForce RTX 3060" 12288 MiB, 11000 MiB free',
    'model: 7.52B params, 5.10 GiB file (4.5 BPW), 30/35 layers on GPU',
    [
      'allocated by llama.cpp: weights GPU 4700 + host 513 MiB',
      'KV global 128 MiB (8192 cells × 7 layers, q8_0/q8_0) + SWA 20 MiB (1280 cells × 28 layers, f16/f16; window 1024)',
      'KV on GPU 128 + host 0 MiB',
      'compute GPU 100 + host 20 MiB',
      'vision encoder (gemma3 on CPU) compute GPU 0 + host 200 MiB',
    ].join('; '),
    'measured: process memory not measured on this platform',
    'limits: slot ctx 8192 × 1, prompt cache ≤ 1024 MiB, checkpoints ≤ 32 (spacing 8192)',
  ])
  expect(launchReportWarnings(report, false)).toHaveLength(2)
  expect(launchReportWarnings(report, true)).toEqual([])
  expect(phases.at(0)).toEqual({ phase: 'process start', ms: 95.025 })
  expect(phases.at(-1)).toEqual({ phase: 'creating context', ms: 4500 })
})

test('what the server expected is held against what it took', () => {
  const { report } = reportOf(log)
  const measured = {
    source: 'Windows',
    workingSetMiB: 700,
    gpu: { dedicatedMiB: 1000, sharedMiB: 100 },
  } as const
  expect(formatLaunchFit({ ...report, measured })).toBe(
    '[LlamaLaunchFit] projected by llama.cpp before load: GPU 1000 MiB = language model 1000; host 64 + projector 850 not compared | measured by Windows after load: GPU 1100 MiB = dedicated 1000 + shared 100 | measured − projected: +100 MiB (+10.0%)',
  )
  const mac = { source: 'macOS', ownedMiB: 900, mappedFilesResidentMiB: 57 } as const
  expect(formatLaunchFit({ ...report, measured: mac })).toContain('measured − projected: −957 MiB (−50.0%)')
  expect(formatLaunchFit(reportOf('').report)).toBeNull()
})

test('it is told how far a server came', () => {
  const lines = log.split('\n')
  expect(detectLoadStage(lines)).toBe('ready')
  expect(detectLoadStage(lines.slice(0, 15))).toBe('uploading weights to GPU')
  expect(detectLoadStage(['load_tensors: loading model tensors', 'warming up the model'])).toBe(
    'first GPU run (kernel compile)',
  )
  expect(detectLoadStage([])).toBe('starting process')
})

test.each([
  [null, 'SIGKILL', 'killed (SIGKILL)'],
  [null, null, 'killed'],
  [1, null, '1'],
  [3, null, '3 (abort() — GGML_ABORT or an uncaught C++ exception)'],
  [3221225781, null, '3221225781 (0xC0000135 DLL_NOT_FOUND (a runtime DLL is missing))'],
  [-1073741515, null, '-1073741515 (0xC0000135 DLL_NOT_FOUND (a runtime DLL is missing))'],
])('an end with code %s and signal %s is "%s"', (code, signal, text) => {
  expect(describeExitCode(code, signal)).toBe(text)
})

test.each([
  ['0.14.101.644 I slot launch_slot_: id  0 | task 2 | processing task', true],
  ['0.20.361.094 I srv  update_slots: all slots are idle', true],
  ['\trepeat_last_n = 64', true],
  ['0.10.132.105 I srv    load_model: initializing, n_slots = 1', false],
  ['ggml_vulkan: Device memory allocation failed', false],
])('"%s" explains no failure: %s', (line, isNoise) => {
  expect(isLlamaRuntimeNoise(line)).toBe(isNoise)
})
