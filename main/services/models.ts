import { join } from 'node:path'
import { app, screen } from 'electron'
import { LlamaBinaryManager, ModelDownloadManager } from '#main/model-library'
import { FlavorFailures, getGpuDriverKey, LlamaBuilds, LoadHistory } from '#main/model-runtime/builds'
import { AiWorkflowsSignal, LastWindows, ModelRecommender, SlotContexts } from '#main/model-runtime/context'
import { GpuEnvironmentReader } from '#main/model-runtime/diagnostics'
import { DeviceVram, MemoryPools } from '#main/model-runtime/memory'
import { answersToKey, LeftoverServer } from '#main/model-runtime/process'
import { LlamaServerManager } from '#main/model-runtime/server'
import { tellWindows } from '#main/shell/ipc'
import { readLlamaBuildSource } from '#shared/models'
import { buildPlaces } from './build-places.ts'
import { forkWorker } from './fork-worker.ts'
import type { ShellServices } from './shell.ts'

/** Builds what runs language models on this computer: their files, the builds of their server, and the server. */
export const buildModelServices = ({ config, programFolder, windows }: ShellServices) => {
  const { platform, arch, env } = process
  const buildSource = readLlamaBuildSource(env, config.downloadUrl)
  const llamaBuilds = new LlamaBuilds(app, buildPlaces(), platform)
  const { downloadedLlamaRoot } = llamaBuilds
  const leftoverModelServer = new LeftoverServer(
    join(downloadedLlamaRoot, 'running-server.json'),
    answersToKey,
  )
  const loadHistory = new LoadHistory(downloadedLlamaRoot)
  const server = new LlamaServerManager({
    leftover: leftoverModelServer,
    failures: new FlavorFailures(downloadedLlamaRoot),
    history: loadHistory,
    environment: new GpuEnvironmentReader({ app, screen, platform, env, llamaTag: buildSource.binaryTag }),
    driverKey: () => getGpuDriverKey(app),
    platform,
    env,
  })
  const memoryPools = new MemoryPools({ platform, arch })
  const aiWorkflowsSignal = new AiWorkflowsSignal()
  return {
    models: new ModelDownloadManager({
      cacheDir: join(app.getPath('userData'), 'storage', 'models'),
      forkWorker: () => forkWorker(programFolder, 'downloadWorker', 'Norvanta Model Download Worker'),
    }),
    llamaBuilds,
    llamaBinaryManager: new LlamaBinaryManager({
      builds: llamaBuilds,
      source: buildSource,
      forkWorker: () => forkWorker(programFolder, 'downloadWorker', 'Norvanta Llama Binary Download Worker'),
      broadcast(update) {
        tellWindows(windows, 'models-build-update', update)
      },
    }),
    leftoverModelServer,
    server,
    aiWorkflowsSignal,
    loadHistory,
    memoryPools,
    deviceVram: new DeviceVram(llamaBuilds, memoryPools),
    slotContexts: new SlotContexts({
      pools: memoryPools,
      signal: aiWorkflowsSignal,
      lastWindows: new LastWindows(downloadedLlamaRoot),
      platform,
    }),
    modelRecommender: new ModelRecommender({
      builds: llamaBuilds,
      pools: memoryPools,
      server,
    }),
  }
}

export type ModelServices = ReturnType<typeof buildModelServices>
