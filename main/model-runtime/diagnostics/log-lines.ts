/** What the server's own log says. */

/** How far the server is, told by a part of a line. The last that a line holds counts. */
const stages: readonly [marker: string | RegExp, stage: string][] = [
  ['device_info:', 'enumerating devices'],
  ['load_model: loading model', 'reading model metadata'],
  ['fitting params to device memory', 'fitting model to device memory'],
  ['fitting params to free memory took', 'reading model metadata (after fit)'],
  ['load_tensors: loading model tensors', 'loading tensors'],
  ['load_tensors: offload', 'offloading layers to GPU'],
  [/(?:Vulkan|CUDA|SYCL)\d+ model buffer size/, 'uploading weights to GPU'],
  ['llama_context: constructing', 'creating context'],
  ['KV buffer size', 'allocating KV cache'],
  ['sched_reserve: reserving', 'reserving compute graph'],
  ['warming up the model', 'first GPU run (kernel compile)'],
  ['clip_model_loader: model name', 'loading multimodal projector'],
  ['listening on', 'ready'],
]

export const loadStageOf = (line: string): string | null =>
  stages.findLast(([marker]) =>
    typeof marker === 'string' ? line.includes(marker) : marker.test(line),
  )?.[1] ?? null

/** How far the server came that wrote these lines. */
export const detectLoadStage = (lines: readonly string[]): string =>
  lines.map(loadStageOf).findLast((stage) => stage !== null) ?? 'starting process'

const statusTexts = new Map([
  [0xc0000005, 'ACCESS_VIOLATION (native crash)'],
  [0xc0000135, 'DLL_NOT_FOUND (a runtime DLL is missing)'],
  [0xc0000139, 'ENTRYPOINT_NOT_FOUND (a DLL is too old for this build)'],
  [0xc0000142, 'DLL_INIT_FAILED'],
  [0xc000007b, 'INVALID_IMAGE_FORMAT (wrong-architecture DLL)'],
  [0xc000001d, 'ILLEGAL_INSTRUCTION (CPU lacks an instruction this build uses)'],
  [0xc00000fd, 'STACK_OVERFLOW'],
  [0xc0000374, 'HEAP_CORRUPTION'],
  [0xc0000409, 'FAIL_FAST (abort / stack buffer overrun)'],
  [0xc0000017, 'NO_MEMORY'],
  [0xe06d7363, 'UNHANDLED_CPP_EXCEPTION'],
])

/** Says in words how a process ended; the codes are those of Windows. */
export const describeExitCode = (code: number | null, signal: string | null): string => {
  if (code === null) return signal ? `killed (${signal})` : 'killed'
  const status = code >>> 0
  const text = statusTexts.get(status)
  if (text) return `${code} (0x${status.toString(16).toUpperCase()} ${text})`
  return code === 3 ? '3 (abort() — GGML_ABORT or an uncaught C++ exception)' : String(code)
}

const noise =
  /^\s|^\S+ I slot |^\S+ I srv\s+(?:get_availabl|update|load|prompt_save|server_strea|operator\(\)|update_slots):/

/** What a working server writes for every request: it explains no failure. */
export const isLlamaRuntimeNoise = (line: string): boolean => noise.test(line)
