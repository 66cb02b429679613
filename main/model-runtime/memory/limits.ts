import { type KvCacheType, LLAMA_GPU_FIT_TARGET_MIB } from '#shared/models'

/** How models share the computer's memory with everything else that the person runs. Sizes are in MiB. */

/** The caches that are tried in turn; when nothing fits, the last is used. */
export const LLAMA_MEMORY_KV_TYPES: readonly KvCacheType[] = ['f16', 'q8_0']
/** Bits for each number that a cache holds. */
export const LLAMA_KV_CACHE_BITS: Readonly<Record<KvCacheType, number>> = { f16: 16, q8_0: 8.5 }

/** Always left to other programs. */
export const LLAMA_HEADROOM_RESERVE_MIB = 2048
/** What the server needs to compute with, beside the model. */
export const LLAMA_COMPUTE_RESERVE_MIB = 512

/** So much of earlier conversations is remembered: what every workflow begins with fits in. */
export const LLAMA_PROMPT_CACHE_TOKENS = 8192
/** The computer's own memory is slow, so it has to hold that much more than a graphics card. */
export const LLAMA_SYSTEM_MEMORY_MIN_GAIN = 1.5
/** Models that look back only a little keep marks on the way, whatever the length. */
export const LLAMA_PROMPT_CACHE_SMALL_STATES_MIB = 256

/** For a model that sees pictures while nobody knows how large that part is. */
export const LLAMA_VISION_RESERVE_MIB = 1024
/** What that part needs beside its file. */
export const LLAMA_VISION_RUNTIME_MIB = 512

/** Windows below the largest are multiples of this, in tokens. */
export const LLAMA_CONTEXT_STEP_TOKENS = 1024
/** A workflow's tools, its task and its answer don't fit into less. */
export const LLAMA_WORKFLOW_MIN_CONTEXT = 16_384
/** A processor without a graphics card would read more than this for many minutes. */
export const LLAMA_CPU_MAX_CONTEXT = 32_768

/** A window that a model had before only grows when so much stays free. */
export const LLAMA_WINDOW_GROW_MARGIN_MIB = 1024
/** A model is recommended when so much of the graphics card stays free: what a start leaves as well. */
export const LLAMA_DISCRETE_GPU_FIT_TARGET_MIB = LLAMA_GPU_FIT_TARGET_MIB

/** Tables that the server looks up in the model's file instead of loading them. */
export const LLAMA_LAZY_READ_TENSORS: readonly string[] = ['per_layer_token_embd.weight']
