import os from 'node:os'
import path from 'node:path'
import type { Computer } from '#shared/path-scope'

/** This computer, as the rules for paths want to know it. */
export const localComputer = (): Computer => ({
  path,
  home: os.homedir(),
  platform: process.platform,
  systemDrive: process.env.SystemDrive,
})
