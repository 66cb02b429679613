import { createLogger } from '#main/node'
import type { Clock } from '#shared/lib'
import type { LlamaFlavorId } from '#shared/models'
import { LLAMA_VULKAN_SAFE_ENV, type LlamaLaunchCandidate } from '../builds/index.ts'

const logger = createLogger('[LlamaServerManager]')

/** A build that crashed so often in this run of Norvanta isn't started again in it. */
const LLAMA_GPU_CRASHES_BEFORE_DEGRADE = 2
/** A graphics driver needs some time to recover. */
const LLAMA_GPU_RELAUNCH_BACKOFF_MS = 10_000

/** Remembers for one run of Norvanta how builds fared with the graphics driver after they were ready. */
export class GpuCrashes {
  readonly #clock: Clock
  readonly #counts = new Map<LlamaFlavorId, number>()
  #lastAt = Number.NEGATIVE_INFINITY
  #minStartIndex = 0

  constructor(clock: Clock) {
    this.#clock = clock
  }

  /** The first build of the list that may still be started. */
  get minStartIndex(): number {
    return this.#minStartIndex
  }

  /** How long the next start with a graphics card has to wait. */
  get pauseMs(): number {
    return Math.max(0, this.#lastAt + LLAMA_GPU_RELAUNCH_BACKOFF_MS - this.#clock.now())
  }

  /** What a build needs on its graphics card; more once it has crashed there. */
  gpuEnvFor({ flavorId, accelerator, env }: LlamaLaunchCandidate): Readonly<Record<string, string>> {
    return {
      ...env,
      ...(accelerator === 'vulkan' && this.#counts.has(flavorId) && LLAMA_VULKAN_SAFE_ENV),
      ...(accelerator === 'openvino' && {
        GGML_OPENVINO_DEVICE: 'GPU',
        GGML_OPENVINO_STATEFUL_EXECUTION: '1',
      }),
    }
  }

  /** The second crash of a build ends its use: it and better ones aren't started any more. */
  count(candidates: readonly LlamaLaunchCandidate[], rung: LlamaLaunchCandidate) {
    const { flavorId } = rung
    const count = (this.#counts.get(flavorId) ?? 0) + 1
    this.#counts.set(flavorId, count)
    this.#lastAt = this.#clock.now()
    if (count < LLAMA_GPU_CRASHES_BEFORE_DEGRADE) {
      logger.warn(
        `Runtime crash #${count} on GPU (${flavorId}) — relaunching on the same GPU in safe mode next time (a display change can reset the driver); another crash this session degrades a tier`,
      )
      return { count, degradedTo: null }
    }
    this.#minStartIndex = Math.max(this.#minStartIndex, candidates.indexOf(rung) + 1)
    const degradedTo = candidates[this.#minStartIndex]?.flavorId ?? 'CPU'
    logger.warn(
      `Runtime crash #${count} on GPU (${flavorId}) — degrading to ${degradedTo} for the rest of this session`,
    )
    return { count, degradedTo }
  }
}
