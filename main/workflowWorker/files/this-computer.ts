import os from 'node:os'
import path from 'node:path'
import type { Computer } from '#shared/path-scope'

export const thisComputer = (): Computer => ({
  path,
  home: os.homedir(),
  platform: process.platform,
  systemDrive: process.env.SystemDrive,
})
