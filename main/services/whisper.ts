import { join } from 'node:path'
import { app } from 'electron'
import { detectDeviceCapabilities } from '#main/model-runtime/device'
import { LeftoverServer, startedWith } from '#main/model-runtime/process'
import {
  SharedWhisperServer,
  WhisperAssetManager,
  WhisperBuilds,
  WhisperServerManager,
} from '#main/speech/whisper'
import { readWhisperSource } from '#shared/speech'
import { buildPlaces } from './build-places.ts'
import { forkWorker } from './fork-worker.ts'
import type { ModelServices } from './models.ts'
import type { ShellServices } from './shell.ts'

/** Builds Whisper on this computer: its models, and the server that writes down what people say. */
export const buildWhisperServices = ({
  config,
  programFolder,
  llamaBuilds,
  deviceVram,
}: ShellServices & ModelServices) => {
  const { platform, env } = process
  const builds = new WhisperBuilds(buildPlaces(), platform)
  const leftoverWhisperServer = new LeftoverServer(
    join(builds.downloadedWhisperRoot, 'running-server.json'),
    startedWith(platform),
  )
  const whisperServerManager = new WhisperServerManager({ leftover: leftoverWhisperServer, platform, env })
  const whisperAssetManager = new WhisperAssetManager({
    builds,
    source: readWhisperSource(env, config.downloadUrl),
    modelCacheDir: join(app.getPath('userData'), 'storage', 'whisper-models'),
    forkWorker: () => forkWorker(programFolder, 'downloadWorker', 'Norvanta Whisper Download Worker'),
  })
  return {
    leftoverWhisperServer,
    whisperServerManager,
    whisperAssetManager,
    sharedWhisperServer: new SharedWhisperServer({
      builds,
      assets: whisperAssetManager,
      server: whisperServerManager,
      detectDevice: detectDeviceCapabilities,
      detectGpuVendors: () => llamaBuilds.detectGpuVendors(),
      detectVramMb: () => deviceVram.detectDeviceVramMb(),
    }),
  }
}

export type WhisperServices = ReturnType<typeof buildWhisperServices>
