import type { GpuVendors } from '#main/model-runtime/builds'
import type { DeviceCapabilities } from '#shared/models'
import { AUTO_DICTATION_MODEL } from '#shared/settings'
import { resolveWhisperThreads, type WhisperModelId } from '#shared/speech'
import { WhisperServerStartCancelledError } from './errors.ts'
import {
  resolveChosenWhisperModelId,
  resolveMaxWhisperModelId,
  resolveWhisperModelId,
  selectLaunchWhisperModel,
} from './model-tiers.ts'
import type { RunningWhisperServer, WhisperModelTiers, WhisperServerRequest } from './records.ts'
import type { WhisperAssetManager } from './whisper-asset-manager.ts'
import type { WhisperBuilds } from './whisper-builds.ts'
import type { WhisperServerManager } from './whisper-server-manager.ts'

interface SharedWhisperServerParts {
  readonly builds: Pick<WhisperBuilds, 'bundledVadModelPath' | 'resolveWhisperLaunchCandidates'>
  readonly assets: Pick<WhisperAssetManager, 'ensureModel' | 'isModelDownloaded' | 'prefetchModel'>
  readonly server: Pick<WhisperServerManager, 'ensureStarted' | 'getActiveBackendInfo'>
  readonly detectDevice: () => Promise<DeviceCapabilities>
  readonly detectGpuVendors: () => Promise<GpuVendors>
  /** In MiB; null when nobody can tell. */
  readonly detectVramMb: () => Promise<number | null>
}

/** The one server for all speech: decides what it runs, and has it run. */
export class SharedWhisperServer {
  readonly #parts: SharedWhisperServerParts
  #tiers: Promise<WhisperModelTiers> | null = null

  constructor(parts: SharedWhisperServerParts) {
    this.#parts = parts
  }

  /**
   * Has the model here and the server ready, or gives the one that runs. Fails with a
   * `WhisperServerStartCancelledError` when nobody needs it any more.
   */
  async ensureSharedWhisperServer(request: WhisperServerRequest = {}): Promise<RunningWhisperServer> {
    const { builds, assets, server, detectDevice, detectGpuVendors } = this.#parts
    const { languageCode: language = '', onProgress, isCancelled, verbose = false } = request
    const [capabilities, vendors] = await Promise.all([detectDevice(), detectGpuVendors()])
    const modelId = request.modelIdOverride ?? (await this.#chooseModel(capabilities, request.modelChoice))
    const modelPath = await assets.ensureModel(modelId, onProgress)
    if (isCancelled?.()) throw new WhisperServerStartCancelledError()
    const candidates = builds.resolveWhisperLaunchCandidates(capabilities, vendors)
    if (candidates.length === 0)
      throw new Error('[sharedWhisperServer] No runnable whisper.cpp binary available for this device')
    const threads = resolveWhisperThreads(capabilities.cpuCores)
    const endpoint = await server.ensureStarted({
      candidates,
      modelPath,
      threads,
      language: language || 'en',
      vadModelPath: builds.bundledVadModelPath(),
      verbose,
    })
    return {
      modelId,
      modelPath,
      endpoint,
      threads,
      backendInfo: { ...server.getActiveBackendInfo(), modelId },
    }
  }

  /** Found out once; a failure is forgotten. */
  resolveDictationModelTiers(): Promise<WhisperModelTiers> {
    const tiers = this.#tiers ?? this.#resolveTiers()
    this.#tiers = tiers
    tiers.catch(() => {
      if (this.#tiers === tiers) this.#tiers = null
    })
    return tiers
  }

  async #resolveTiers(): Promise<WhisperModelTiers> {
    const { detectDevice, detectGpuVendors, detectVramMb } = this.#parts
    const [capabilities, vendors, vramMb] = await Promise.all([
      detectDevice(),
      detectGpuVendors(),
      detectVramMb().catch(() => null),
    ])
    return {
      defaultId: resolveWhisperModelId(capabilities),
      maxId: resolveMaxWhisperModelId(capabilities, { vendors, vramMb }),
    }
  }

  async #chooseModel(capabilities: DeviceCapabilities, choice: string | undefined): Promise<WhisperModelId> {
    // The graphics card is only asked when somebody wants more than the usual model.
    if (!choice || choice === AUTO_DICTATION_MODEL) return resolveWhisperModelId(capabilities)
    const { assets } = this.#parts
    const { defaultId, maxId } = await this.resolveDictationModelTiers()
    const chosenId = resolveChosenWhisperModelId(choice, defaultId, maxId)
    const { launch, prefetch } = selectLaunchWhisperModel(defaultId, chosenId, (id) =>
      assets.isModelDownloaded(id),
    )
    if (prefetch) assets.prefetchModel(prefetch)
    return launch
  }
}
