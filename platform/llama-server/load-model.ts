import { closeSync, openSync, readFileSync } from 'node:fs'
import { readMetadata } from './gguf.ts'
import { log } from './log.ts'
import type { Options } from './options.ts'
import { modelOf, type PracticeModel, type PracticeStart } from './practice-model.ts'

export interface LoadedModel extends PracticeModel {
  readonly path: string
  /** What the slot holds, in tokens. */
  readonly context: number
  readonly isMute: boolean
}

const LEAST_CONTEXT = 4096
/** What a token takes of the memory in a small model. */
const KIB_PER_TOKEN = 154

/** Ends the process the way the model says, as far as it says one. */
export const endAsTold = ({ exits, killed, logs = [] }: Omit<PracticeStart, 'on'>): void => {
  for (const line of logs) log(line, 'E')
  if (killed) process.kill(process.pid, killed)
  if (exits !== undefined) process.exit(exits)
}

const fail = (...lines: string[]): never => {
  for (const line of lines) log(line, 'E')
  log('srv  llama_server: exiting due to model loading error', 'E')
  process.exit(1)
}

const read = (path: string): PracticeModel => {
  try {
    closeSync(openSync(path, 'r'))
  } catch {
    fail(`srv    load_model: failed to load model, '${path}'`)
  }
  return (
    modelOf(readMetadata(readFileSync(path))) ??
    fail('gguf_init_from_reader: invalid file', `srv    load_model: failed to load model, '${path}'`)
  )
}

/** The context that was asked for, or the largest that the memory holds where that is left to the server. */
const contextOf = (options: Options, { contextLength = 32_768, memoryMib, kibPerToken }: PracticeModel) => {
  const perToken = (kibPerToken ?? KIB_PER_TOKEN) * (options.cacheTypeK === 'q8_0' ? 8.5 / 16 : 1)
  const room = memoryMib === undefined ? Number.POSITIVE_INFINITY : Math.floor((memoryMib * 1024) / perToken)
  const wanted = Number(options.context ?? 0) || null
  if (wanted === null)
    return Math.max(Math.min(contextLength, room), Number(options.fitContext ?? LEAST_CONTEXT))
  if (wanted <= room) return wanted
  return fail(
    `ggml_backend_cpu_buffer_type_alloc_buffer: failed to allocate buffer of size ${wanted * perToken * 1024}`,
    'llama_init_from_model: failed to initialize the context: failed to allocate buffer for kv cache',
    `cmn  common_init_: failed to create context with model '${options.model}'`,
  )
}

/** Loads the model and tells of it as the real server does. Null for one that is never ready. */
export const loadModel = (options: Options): LoadedModel | null => {
  const { model: path = '', cacheTypeK = 'f16', cacheTypeV = 'f16', layers = 'auto' } = options
  const isOnGpu = layers !== '0'
  log('cmn  common_param: device_info:')
  log('cmn  common_param:   - CPU     : Practice processor (16384 MiB, 12000 MiB free)')
  log(`srv    load_model: loading model '${path}'`)
  const model = read(path)
  log('print_info: model params          = 4.88 M')
  log('print_info: file size   = 9.31 MiB (16.00 BPW) ')
  log('load_tensors: loading model tensors, this can take a while... (load_mode = mmap)')
  if (isOnGpu) log('load_tensors: offloaded 2/2 layers to GPU')
  const start = model.start?.find(
    ({ on, cacheType }) => (!on || (on === 'gpu') === isOnGpu) && (!cacheType || cacheType === cacheTypeK),
  )
  if (start) endAsTold(start)
  const context = contextOf(options, model)
  const cacheMib = ((context * (model.kibPerToken ?? KIB_PER_TOKEN)) / 1024).toFixed(2)
  log('llama_context: constructing llama_context')
  log(`llama_kv_cache:        CPU KV buffer size = ${cacheMib} MiB`)
  log(
    `llama_kv_cache: size = ${cacheMib} MiB (${context} cells,   2 layers,  1/1 seqs), K (${cacheTypeK}):    0.50 MiB, V (${cacheTypeV}):    0.50 MiB`,
  )
  log('sched_reserve: reserving ...')
  log('cmn  common_init_: warming up the model with an empty run - please wait ... (--no-warmup to disable)')
  if (start?.hangs) return null
  log(
    `srv    load_model: initializing, n_slots = ${options.slots ?? 1}, n_ctx_slot = ${context}, kv_unified = 'false'`,
  )
  log(`srv    load_model: prompt cache is enabled, size limit: ${options.promptCache ?? 8192} MiB`)
  log('srv    load_model: context checkpoints enabled, max = 32, min spacing = 8192')
  // Without its other file it reads no pictures.
  const readsImages = model.readsImages === true && options.projector !== undefined
  return { ...model, path, context, readsImages, isMute: start?.isMute === true }
}
