/**
 * Builds every program of Norvanta into dist/. A target is built again only when something that it
 * could be made of has changed.
 */
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { builtinModules } from 'node:module'
import { isAbsolute, join, relative } from 'node:path'
import {
  characterMaps,
  faceEngine,
  fewerIconWeights,
  firstPageFiles,
  mailScript,
  notePackages,
  onlyUsedModules,
  voiceEngine,
} from './lib/build-plugins.mjs'
import { root } from './lib/paths.mjs'

/**
 * @typedef {object} Target
 * @property {string} name Folder below dist/.
 * @property {Record<string, string>} [entries] Programs for Node: name of the output and its source.
 * @property {string} [page] Without entries, the page to build; index.html when absent.
 * @property {string} [pageRoot] The page's folder, where it isn't that of the windows.
 * @property {'es' | 'cjs' | 'iife'} [format]
 * @property {string[]} sources Folders whose changes make it stale.
 */

/**
 * @typedef {object} Output
 * @property {string} folder
 * @property {string} [flavour] Name of the flavour that these programs are; without one, the production build.
 */

const nodeModules = [/^node:/, ...builtinModules]
/** Packages that load others while they run. The product finds them where they are installed. */
export const productPackages = [
  '@microsoft/signalr',
  '@nut-tree-fork/libnut-darwin',
  '@nut-tree-fork/libnut-win32',
  'koffi',
  'sharp',
  'uiohook-napi',
  'vigemclient',
]
/** Everything that is loaded where it is installed: with the framework, and what only developers' programs need. */
const installed = [
  'electron',
  'x11',
  'dbus-next',
  '@nut-tree-fork/libnut-linux',
  'playwright-core',
  ...productPackages,
]

/** Decided here, so that no variable on somebody's computer changes what they installed. */
const buildFlags = { DISABLE_AUTO_UPDATER: false, DISABLE_ANALYTICS: false }

/** @type {Output} */
const usualOutput = { folder: join(root, 'dist') }

/** @type {Target[]} */
const targets = [
  {
    name: 'main',
    entries: {
      index: 'main/index.ts',
      accessibilityWorker: 'main/accessibilityWorker/worker.ts',
      documentWorker: 'main/documentWorker/worker.ts',
      downloadWorker: 'main/downloadWorker/worker.ts',
      inferenceWorker: 'main/inferenceWorker/worker.ts',
      keyboardWorker: 'main/keyboardWorker/worker.ts',
      pageWatchWorker: 'main/pageWatchWorker/worker.ts',
      whisperWorker: 'main/whisperWorker/worker.ts',
      windowThread: 'main/accessibilityWorker/windows/window-thread.ts',
      workflowWorker: 'main/workflowWorker/worker.ts',
    },
    sources: ['main', 'shared'],
  },
  { name: 'preload', entries: { index: 'preload/index.ts' }, format: 'cjs', sources: ['preload', 'shared'] },
  {
    name: 'web-page',
    entries: { 'web-page': 'preload/web-page/index.ts' },
    format: 'iife',
    sources: ['preload/web-page', 'shared/browser'],
  },
  { name: 'renderer', sources: ['renderer', 'shared'] },
  { name: 'gallery', page: 'gallery/index.html', sources: ['renderer', 'shared'] },
  {
    name: 'platform/electron',
    entries: {
      cli: 'platform/electron/cli.ts',
      hook: 'platform/electron/hook.ts',
      index: 'platform/electron/index.ts',
      utility: 'platform/electron/utility.ts',
      'worker-index': 'platform/electron/worker-index.ts',
    },
    sources: ['platform/electron', 'platform/recogniser', 'shared'],
  },
  {
    name: 'platform/electron-page',
    entries: {
      'helper-world': 'platform/electron/page/helper-world.ts',
      'page-world': 'platform/electron/page/page-world.ts',
      'preload-world': 'platform/electron/page/preload-world.ts',
    },
    format: 'iife',
    sources: ['platform/electron/page', 'platform/electron/wire'],
  },
  {
    name: 'platform/accessibility',
    entries: { index: 'platform/accessibility/index.ts', explorer: 'platform/accessibility/explorer.ts' },
    sources: ['platform/accessibility', 'platform/electron/lib', 'shared'],
  },
  {
    name: 'platform/automation',
    entries: { index: 'platform/automation/index.ts', user32: 'platform/automation/user32.ts' },
    sources: ['platform/automation'],
  },
  {
    name: 'platform/recogniser',
    entries: { index: 'platform/recogniser/cli.ts' },
    sources: ['platform/recogniser'],
  },
  {
    name: 'platform/recogniser-page',
    entries: { 'voice-engine': 'platform/recogniser/page/voice-engine.ts' },
    format: 'iife',
    sources: ['platform/recogniser/page'],
  },
  {
    name: 'platform/llama-server',
    entries: { index: 'platform/llama-server/cli.ts' },
    sources: ['platform/llama-server', 'platform/model-servers'],
  },
  {
    name: 'platform/whisper-server',
    entries: { index: 'platform/whisper-server/cli.ts' },
    sources: ['platform/whisper-server', 'platform/model-servers', 'platform/recogniser'],
  },
  {
    name: 'platform/windows',
    entries: {
      dialog: 'platform/windows/dialog.ts',
      host: 'platform/windows/host.ts',
      programs: 'platform/windows/programs.ts',
    },
    sources: ['platform/windows', 'main', 'shared'],
  },
  {
    name: 'model-server',
    entries: { index: 'scripts/model-server/index.ts' },
    sources: ['scripts/model-server', 'shared'],
  },
  {
    name: 'bench',
    entries: { index: 'scripts/bench/index.ts' },
    sources: ['scripts/bench', 'tests/harness', 'platform', 'main', 'shared'],
  },
  { name: 'bench-page', pageRoot: 'scripts/bench/empty-app', sources: ['scripts/bench/empty-app'] },
  {
    name: 'platform/cloud',
    entries: { index: 'platform/cloud/cli.ts' },
    sources: [
      'platform/cloud',
      'platform/llama-server',
      'platform/whisper-server',
      'main/downloads/testing',
      'main/model-runtime',
      'main/node',
      'shared',
    ],
  },
  {
    name: 'platform/cloud-page',
    pageRoot: 'platform/cloud/remote-page/page',
    sources: ['platform/cloud/remote-page/page', 'platform/cloud/practice-game', 'shared'],
  },
]

/** @param {string} folder @returns {string[]} */
const filesBelow = (folder) =>
  readdirSync(folder, { withFileTypes: true, recursive: true })
    .filter((entry) => entry.isFile() && !/\.test\.tsx?$/.test(entry.name))
    .map((entry) => join(entry.parentPath, entry.name))
    .sort()

/** Files that every target depends on. */
const everyonesSources = [
  'package.json',
  'package-lock.json',
  'scripts/build.mjs',
  'scripts/lib/build-plugins.mjs',
]

/** @param {Target} target */
const stampOf = (target) => {
  const hash = createHash('sha256')
  const files = [...target.sources.flatMap((folder) => filesBelow(join(root, folder)))]
  for (const file of [...files, ...everyonesSources.map((name) => join(root, name))])
    hash.update(relative(root, file)).update('\0').update(readFileSync(file))
  return hash.digest('hex')
}

/**
 * Refuses a module that isn't among the target's sources: after a change to it, the old program would go on running.
 * @param {Target} target @returns {import('vite').Plugin}
 */
const knownSources = ({ name, sources }) => ({
  name: 'known-sources',
  moduleParsed({ id }) {
    const file = relative(root, id.replace(/\?.*/, '')).replaceAll('\\', '/')
    const isOurs = isAbsolute(id) && !/^\.\.|node_modules/.test(file)
    const isKnown = everyonesSources.includes(file) || sources.some((folder) => file.startsWith(`${folder}/`))
    if (isOurs && !isKnown)
      this.error(
        `"${name}" is made of ${file}, too: add its folder to the target's sources in scripts/build.mjs`,
      )
  },
})

/** Scripts that run as they are in a page can't share pieces, so each is a build of its own. */
/** @param {Target} target @param {Output} output @returns {Promise<import('vite').InlineConfig[]>} */
const configsOf = async (target, output) => {
  if (target.format !== 'iife') return [await configOf(target, output)]
  const outDir = join(output.folder, target.name)
  return Object.entries(target.entries ?? {}).map(([name, file], index) => ({
    root,
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    plugins: [knownSources(target)],
    build: {
      outDir,
      emptyOutDir: index === 0,
      target: 'chrome140',
      minify: false,
      lib: {
        entry: join(root, file),
        formats: ['iife'],
        name: name.replace(/-./g, (dash) => dash.slice(1).toUpperCase()),
        fileName: () => `${name}.js`,
      },
    },
  }))
}

/** Workers whose programs may make code while they run, as all below "engines/" may. */
const engines = ['face-worker']

/** @type {Pick<import('vite').Rolldown.CodeSplittingGroup, 'tags'>} */
const first = { tags: ['$initial'] }

/** Tells whose texts a module holds, or puts together. */
const languageOf = (/** @type {string} */ id) =>
  /[\\/]localization[\\/](?:resources|texts)[\\/]([a-z-]+)/.exec(id)?.[1]

/**
 * What every window starts with comes in few files, since each has to be asked for, and of like size, since
 * they are read side by side.
 * @type {import('vite').Rolldown.CodeSplittingOptions}
 */
const startFiles = {
  groups: [
    {
      name: (id) => `texts-${languageOf(id)}`,
      debugName: 'texts',
      test: (id) => languageOf(id) !== undefined,
      priority: 4,
    },
    { name: 'react', test: /node_modules[\\/](?:react|react-dom|scheduler)[\\/]/, ...first, priority: 3 },
    { name: 'libraries', test: /node_modules/, ...first, priority: 2 },
    { name: 'start', ...first, priority: 1 },
  ],
}

/** How pages of the windows are made, built or served. */
export const pageConfig = async () => {
  const { default: react } = await import('@vitejs/plugin-react')
  return {
    root: join(root, 'renderer/main_window'),
    configFile: /** @type {const} */ (false),
    publicDir: 'public',
    base: './',
    plugins: [react(), fewerIconWeights, onlyUsedModules, firstPageFiles],
  }
}

/** @param {Target} target @param {Output} output @returns {Promise<import('vite').InlineConfig>} */
const configOf = async (target, { folder, flavour = 'production' }) => {
  const outDir = join(folder, target.name)
  const define = {
    NORVANTA_BUILD_FLAGS: JSON.stringify(buildFlags),
    NORVANTA_FLAVOUR: JSON.stringify(flavour),
  }
  /** @type {import('vite').InlineConfig} */
  const common = { root, configFile: false, logLevel: 'warn', publicDir: false, define }
  if (!target.entries) {
    const pages = await pageConfig()
    const pageRoot = target.pageRoot ? join(root, target.pageRoot) : pages.root
    return {
      ...common,
      ...pages,
      plugins: [
        ...pages.plugins,
        knownSources(target),
        ...(target.name === 'renderer' ? [voiceEngine, faceEngine, notePackages()] : []),
      ],
      root: pageRoot,
      worker: {
        plugins: () => [knownSources(target), notePackages()],
        rolldownOptions: {
          output: {
            entryFileNames: ({ name }) => `${engines.includes(name) ? 'engines' : 'assets'}/[name]-[hash].js`,
          },
        },
      },
      build: {
        outDir,
        emptyOutDir: true,
        target: 'chrome140',
        chunkSizeWarningLimit: 2000,
        rolldownOptions: {
          input: join(pageRoot, target.page ?? 'index.html'),
          output: { codeSplitting: startFiles },
        },
      },
    }
  }
  const extension = target.format === 'cjs' ? 'cjs' : 'js'
  return {
    ...common,
    plugins: [
      knownSources(target),
      ...(target.name === 'main' ? [mailScript, characterMaps, notePackages()] : []),
    ],
    ssr: { noExternal: true, external: installed },
    build: {
      outDir,
      emptyOutDir: true,
      ssr: true,
      target: 'node20',
      sourcemap: true,
      rolldownOptions: {
        input: Object.fromEntries(
          Object.entries(target.entries).map(([name, file]) => [name, join(root, file)]),
        ),
        external: [...installed, ...nodeModules],
        output: {
          format: target.format ?? 'es',
          entryFileNames: `[name].${extension}`,
          chunkFileNames: `[name]-[hash].${extension}`,
          // Measurements run outside Electron: its own package would try to download it there.
          paths: target.name === 'bench' ? { electron: '../platform/electron/worker-index.js' } : {},
        },
      },
    },
  }
}

/** @param {Target} target @param {Output} output */
const stampFileOf = (target, { folder }) => join(folder, `${target.name.replace('/', '-')}.stamp`)

/**
 * The targets that aren't as their sources would make them now.
 * @param {readonly string[]} [names] Only these targets.
 * @param {Output} [output]
 */
export const staleTargets = (names = [], output = usualOutput) => {
  const wanted = names.length > 0 ? targets.filter((target) => names.includes(target.name)) : targets
  return wanted.filter((target) => {
    const stampFile = stampFileOf(target, output)
    return !existsSync(stampFile) || readFileSync(stampFile, 'utf8') !== stampOf(target)
  })
}

/**
 * Builds what is stale and says whether anything was.
 * @param {readonly string[]} [names] Only these targets.
 * @param {Output} [output]
 */
export const buildAll = async (names = [], output = usualOutput) => {
  const stale = staleTargets(names, output)
  if (stale.length === 0) return false
  const { build } = await import('vite')
  for (const target of stale) {
    const stamp = stampOf(target)
    for (const config of await configsOf(target, output)) await build(config)
    writeFileSync(stampFileOf(target, output), stamp)
  }
  return true
}

if (import.meta.filename === process.argv[1]) await buildAll(process.argv.slice(2))
