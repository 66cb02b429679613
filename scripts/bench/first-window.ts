import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { Norvanta, signUp } from '../../tests/harness/index.ts'
import type { Measurement } from './measurement.ts'

const ROUNDS = 5

export interface Start {
  /** From the start of the program until its window shows what was looked for, in ms. */
  readonly total: number
  /** How much of it was the page's own time. */
  readonly page: number
}

/** When the page drew the largest thing that is on it. */
const drawnAt = (page: Page): Promise<number> =>
  page.evaluate(`new Promise((resolve) =>
    new PerformanceObserver((list) => resolve(list.getEntries().at(-1).startTime)).observe({
      type: 'largest-contentful-paint',
      buffered: true,
    }),
  )`)

export const start = async (norvanta: Norvanta, look: (page: Page) => Promise<unknown>): Promise<Start> => {
  const began = performance.now()
  await norvanta.start()
  const page = await norvanta.window()
  await look(page)
  const total = performance.now() - began
  const drawn = await drawnAt(page)
  await norvanta.quit()
  return { total, page: drawn }
}

/** What else this machine does only ever slows things down, so the fastest start counts. */
export const fastest = (starts: readonly Start[]): Start => ({
  total: Math.min(...starts.map(({ total }) => total)),
  page: Math.min(...starts.map(({ page }) => page)),
})

const landing = (page: Page) => page.getByRole('link', { name: 'Create Account' }).waitFor()
const workspace = (page: Page) => page.locator('[id^="workspace-"]').first().waitFor()

/** Starts three applications in turn: one with an empty page, Norvanta, and Norvanta with somebody signed in. */
const measure = async () => {
  const machines = [
    await Norvanta.install({ application: 'scripts/bench/empty-app' }),
    await Norvanta.install(),
    await Norvanta.install(),
  ] as const
  const [empty, fresh, used] = machines
  const starts = { empty: [] as Start[], fresh: [] as Start[], used: [] as Start[] }
  try {
    await used.start()
    await signUp(used)
    await workspace(await used.window())
    await used.quit()
    for (let round = 0; round < ROUNDS; round++) {
      starts.empty.push(await start(empty, (page) => page.getByRole('heading').waitFor()))
      starts.fresh.push(await start(fresh, landing))
      starts.used.push(await start(used, workspace))
    }
  } finally {
    for (const machine of machines) await machine.uninstall()
  }
  return { empty: fastest(starts.empty), fresh: fastest(starts.fresh), used: fastest(starts.used) }
}

let measured: ReturnType<typeof measure> | undefined
const results = () => {
  measured ??= measure()
  return measured
}

const built = join(process.cwd(), 'dist/renderer')
const sizeOf = (folder: string, file: string) => statSync(join(folder, file)).size / 1000

/** The texts of a window in the longest of the languages, in kB. Two: English stands in for what the other lacks. */
const weighTexts = () => {
  const folder = join(built, 'assets')
  const texts = readdirSync(folder).filter((file) => file.startsWith('texts-'))
  const page = readFileSync(join(built, 'index.html'), 'utf8')
  const isAlways = (file: string) => page.includes(`href="./assets/${file}"`)
  const sizes = (files: readonly string[]) => files.map((file) => sizeOf(folder, file))
  const always = sizes(texts.filter(isAlways)).reduce((sum, size) => sum + size, 0)
  return {
    always,
    all: always + Math.max(0, ...sizes(texts.filter((file) => !isAlways(file)))),
  }
}

/** What the main process reads before it can begin: its program with all that this imports at once, in kB. */
const weighMain = () => {
  const folder = join(process.cwd(), 'dist/main')
  const files = new Set(['index.js'])
  for (const file of files)
    for (const [, next = ''] of readFileSync(join(folder, file), 'utf8').matchAll(
      /^(?:import|export)\b[^'"\n]*["']\.\/([^"']+\.js)["']/gm,
    ))
      files.add(next)
  return [...files].map((file) => ({ file, size: sizeOf(folder, file) }))
}

/** Scripts and styles that the page asks for before its first screen, in kB. */
const weigh = (firstPage: 'landing' | 'account') => {
  const page = readFileSync(join(built, 'index.html'), 'utf8')
  const own = [...page.matchAll(/(?:src|href)="\.\/([^"]+\.(?:js|css))"/g)].map(([, file = '']) => file)
  const [, more = ''] = new RegExp(`data-${firstPage}="([^"]*)"`).exec(page) ?? []
  const sizes = [...own, ...more.split(' ')].map((file) => [file, statSync(join(built, file)).size] as const)
  const sum = (isWanted: (file: string) => boolean) =>
    sizes.reduce((total, [file, size]) => total + (isWanted(file) ? size : 0), 0) / 1000
  const isText = (file: string) => file.includes('/texts-')
  return { code: sum((file) => !isText(file)), texts: sum(isText) }
}

export const firstWindow: readonly Measurement[] = [
  {
    name: 'first-screen',
    about: 'From the start to the first routed screen, beside an application with an empty React page',
    unit: 'times',
    goal: 2,
    async run() {
      const { fresh, empty } = await results()
      const both = (part: keyof Start) => `${fresh[part].toFixed(0)} ms beside ${empty[part].toFixed(0)} ms`
      return {
        value: fresh.total / empty.total,
        baseline: `${both('total')}; the pages alone: ${both('page')}`,
      }
    },
  },
  {
    name: 'signed-in-start',
    about: 'From the start to the workspace of somebody who is signed in',
    unit: 'ms',
    goal: 5000,
    async run() {
      const { used, empty } = await results()
      return { value: used.total, baseline: `an empty page: ${empty.total.toFixed(0)} ms` }
    },
  },
  {
    name: 'first-window',
    about: 'Scripts and styles of the first window, without its texts',
    unit: 'kB',
    goal: 900,
    run() {
      const account = weigh('account')
      const baseline = `with nobody signed in ${weigh('landing').code.toFixed(0)} kB; the texts: ${account.texts.toFixed(0)} kB`
      return { value: account.code, baseline }
    },
  },
  {
    name: 'window-texts',
    about: 'Texts that a window reads in the longest of its languages',
    unit: 'kB',
    goal: 500,
    run() {
      const { always, all } = weighTexts()
      return { value: all, baseline: `English alone: ${always.toFixed(0)} kB` }
    },
  },
  {
    name: 'main-program',
    about: 'What the main process reads before its first window, English texts included',
    unit: 'kB',
    goal: 3300,
    run() {
      const files = weighMain()
      const [largest] = files.toSorted((one, other) => other.size - one.size)
      return {
        value: files.reduce((sum, { size }) => sum + size, 0),
        baseline: `${files.length} files, of which ${largest?.file} has ${largest?.size.toFixed(0)} kB`,
      }
    },
  },
]
