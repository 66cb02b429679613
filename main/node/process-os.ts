import type { PageValues } from '#shared/ipc'

/** The system as the product names it. */
export const getProcessOS = (platform: NodeJS.Platform): PageValues['processOS'] => {
  if (platform === 'win32') return 'Windows'
  return platform === 'darwin' ? 'MacOS' : 'generic'
}

/** 15 for a system of the version "15.2"; null on other systems. */
export const getMacOSMajorVersion = (platform: NodeJS.Platform, systemVersion: string): number | null => {
  const major = Number.parseInt(systemVersion, 10)
  return platform === 'darwin' && !Number.isNaN(major) ? major : null
}
