import { accessSync, constants, existsSync, statfsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const programs = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome']

/** The browser's program itself where that is known: the script in front of it only costs time. */
export const findChromium = (path = process.env.PATH ?? ''): string => {
  const folders = path.split(delimiter).filter(Boolean)
  const candidates = [
    '/usr/lib/chromium/chromium',
    ...programs.flatMap((name) => folders.map((folder) => join(folder, name))),
  ]
  const found = candidates.find((file) => {
    try {
      accessSync(file, constants.X_OK)
      return true
    } catch {
      return false
    }
  })
  if (!found) throw new Error('Chromium is needed to show windows: install the package "chromium"')
  return found
}

/** The browser keeps pictures of pages in shared memory, and crashes when that is too small. */
const hasSharedMemory = (): boolean => {
  try {
    const { bavail, bsize } = statfsSync('/dev/shm')
    return bavail * bsize > 1024 ** 3
  } catch {
    return false
  }
}

const off = [
  'background-networking',
  'background-timer-throttling',
  'backgrounding-occluded-windows',
  'breakpad',
  'component-extensions-with-background-pages',
  'component-update',
  'default-apps',
  'domain-reliability',
  'extensions',
  // On a busy computer the part that draws is slow, not broken.
  'gpu-process-crash-limit',
  'gpu-watchdog',
  'hang-monitor',
  'prompt-on-repost',
  'renderer-backgrounding',
  'search-engine-choice-screen',
  'sync',
]
const featuresOff = [
  // A page that is gone back to loads again, as in the framework.
  'BackForwardCache',
  'MediaRouter',
  'OptimizationHints',
  'PasswordManagerOnboarding',
  // A process for a page that may never come costs more than it spares.
  'SpareRendererForSitePerProcess',
  'Translate',
]

/** How the browser has to behave to be no browser but the windows of an application. */
export const switchesFor = (userAgent: string, hostRules: readonly string[]): string[] => [
  ...off.map((name) => `--disable-${name}`),
  `--disable-features=${featuresOff.join(',')}`,
  // Keys count from the first moment of a page, as in the framework, where a slow one holds nobody up.
  '--allow-pre-commit-input',
  // Pages must not think that a test drives them.
  '--disable-blink-features=AutomationControlled',
  '--autoplay-policy=no-user-gesture-required',
  // What the application hasn't granted is refused; a question would wait for ever in a window that nobody sees.
  '--deny-permission-prompts',
  // What stands in our windows can be read and pressed from outside, as on Windows. The browser would wait for a
  // screen reader that announces itself.
  '--force-renderer-accessibility',
  // A run that was cut off is nothing to ask a person about.
  '--hide-crash-restore-bubble',
  '--no-default-browser-check',
  '--no-pings',
  '--password-store=basic',
  // Windows are taken into frames of ours at birth; one that comes too late for that is at least out of sight.
  '--window-position=-20000,-20000',
  `--user-agent=${userAgent}`,
  ...(hostRules.length > 0 ? [`--host-resolver-rules=${hostRules.join(',')}`] : []),
  // Without a graphics card the processor draws, WebGL included.
  ...(existsSync('/dev/dri') ? [] : ['--disable-gpu', '--enable-unsafe-swiftshader']),
  ...(hasSharedMemory() ? [] : ['--disable-dev-shm-usage']),
  // The browser refuses to run its sandbox as root.
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
]

export const userAgentOf = (appName: string, appVersion: string, chromeVersion: string) => {
  const [major = '0'] = chromeVersion.split('.')
  const product = `${appName.replaceAll(/[^\w.-]/g, '')}/${appVersion}`
  const userAgent = `Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) ${product} Chrome/${major}.0.0.0 Electron/45.8.2 Safari/537.36`
  return {
    userAgent,
    platform: 'Win32',
    userAgentMetadata: {
      brands: [{ brand: 'Chromium', version: major }],
      fullVersionList: [{ brand: 'Chromium', version: chromeVersion }],
      platform: 'Windows',
      platformVersion: '15.0.0',
      architecture: 'x86',
      bitness: '64',
      model: '',
      mobile: false,
    },
  }
}
