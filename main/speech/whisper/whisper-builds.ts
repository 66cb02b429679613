import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { type BuildPlaces, type GpuVendors, ServerBuilds } from '#main/model-runtime/builds'
import type { DeviceCapabilities } from '#shared/models'
import {
  WHISPER_FLAVORS,
  WHISPER_SERVER_EXE,
  WHISPER_VAD_MODEL_FILE,
  type WhisperFlavorId,
} from '#shared/speech'
import type { WhisperLaunchCandidate } from './records.ts'

/** The builds of the server that writes down what people say. */
export class WhisperBuilds extends ServerBuilds<WhisperFlavorId> {
  /** Holds a folder for each downloaded build. */
  readonly downloadedWhisperRoot: string

  constructor(places: BuildPlaces, platform: NodeJS.Platform) {
    const downloadedRoot = join(places.userData, 'storage', 'whisper-bin')
    super({ program: WHISPER_SERVER_EXE, folder: 'whisper', downloadedRoot, places, platform })
    this.downloadedWhisperRoot = downloadedRoot
  }

  /** What can be started here, the best first. */
  resolveWhisperLaunchCandidates(
    capabilities: DeviceCapabilities,
    vendors: GpuVendors,
  ): readonly WhisperLaunchCandidate[] {
    return this.resolveFlavorLadder(capabilities, vendors).flatMap((flavorId) => {
      const serverBinaryPath = this.serverBinaryPath(flavorId)
      const { accelerator } = WHISPER_FLAVORS[flavorId]
      return serverBinaryPath ? { flavorId, serverBinaryPath, accelerator } : []
    })
  }

  /** What tells speech from silence is shipped with the builds. */
  bundledVadModelPath(): string | null {
    const paths = this.bundledRoots.map((root) => join(root, 'models', WHISPER_VAD_MODEL_FILE))
    return paths.find((path) => existsSync(path)) ?? null
  }
}
