import type { PageValues } from '#shared/ipc'

/** The system as the product names it. */
export const getProcessOS = (platform: NodeJS.Platform): PageValues['processOS'] => {
  if (platform === 'win32') return 'Windows'
  return platform === 'darwin' ? 'MacOS' : 'generic'
}

/** From the version of its kernel, which is what a program learns without asking another one. */
export const getMacOSMajorVersion = (platform: NodeJS.Platform, kernel: string): number | null => {
  const major = Number.parseInt(kernel, 10)
  if (platform !== 'darwin' || Number.isNaN(major)) return null
  // Since 2025 the system is named after the year that follows.
  return major >= 25 ? major + 1 : major - 9
}
