import type { PageValues } from '#shared/ipc'

/** The system as the product names it. */
export const getProcessOS = (platform: NodeJS.Platform): PageValues['processOS'] => {
  if (platform === 'win32') return 'Windows'
  return platform === 'darwin' ? 'MacOS' : 'generic'
}
