import { app } from 'electron'
import type { BuildPlaces } from '#main/model-runtime/builds'

/** Where the builds of model servers lie. */
export const buildPlaces = (): BuildPlaces => ({
  isPackaged: app.isPackaged,
  appPath: app.getAppPath(),
  resourcesPath: process.resourcesPath,
  userData: app.getPath('userData'),
})
