import type { App } from 'electron'

/** A graphics card as the framework tells of it. */
export interface Gpu {
  readonly vendorId: number
  readonly deviceId: number
  readonly driverVersion?: string
  readonly active?: boolean
}

export type GpuReader = Pick<App, 'getGPUInfo'>

/** Fails when the framework can't tell. */
export const readGpus = async (app: GpuReader): Promise<readonly Gpu[]> => {
  const { gpuDevice } = (await app.getGPUInfo('basic')) as { gpuDevice?: readonly Gpu[] }
  return gpuDevice ?? []
}
