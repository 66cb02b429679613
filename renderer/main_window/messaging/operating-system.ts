const userAgent = () => navigator.userAgent.toLowerCase()

export const isWindows = (): boolean => userAgent().includes('windows')

/** The system as its browser names it; a page outside the application knows nothing better. */
export const getOS = (): 'MacOS' | 'Windows' | 'ChromeOS' | 'generic' => {
  if (userAgent().includes('macintosh')) return 'MacOS'
  if (isWindows()) return 'Windows'
  return userAgent().includes('cros') ? 'ChromeOS' : 'generic'
}
