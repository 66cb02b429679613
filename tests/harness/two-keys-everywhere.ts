import type { Page } from 'playwright-core'
import { type Stop, TwoKeys } from './two-keys.ts'

/** They lead out of the window, or change what the next presses are about. */
const left =
  /^(?:Sign Out|Import|Export|Choose File|Select Folder|Open Folder|Install$|Duplicate|Download|Record|Copy)/
/** Each page is looked at once, whichever thing it shows. */
const kindOf = (path: string) =>
  path
    .replace(/\?.*/, '')
    .replace(/\/[^/]*\d[^/]*/g, '/…')
    .replace(/\/(open|edit|share|skill)\/.*/, '/$1/…')
    // An organization's app controls have the same editor.
    .replace('/org/…/profiles/new', '/profiles/create')

/**
 * Presses every button of the pages from these on, as far as they are wanted, with Tab and Enter alone, and gets out of
 * what opens. Gives the pages; fails where nothing leads further.
 */
export const pressEverywhere = async (
  page: Page,
  from: readonly string[],
  isWanted: (path: string) => boolean,
): Promise<readonly string[]> => {
  const keys = await TwoKeys.of(page)
  /** Those to which buttons and links lead join them. */
  const paths: string[] = []
  const known = new Set<string>()
  const add = (path: string) => {
    if (isWanted(path) && !known.has(kindOf(path))) paths.push(path)
    known.add(kindOf(path))
  }
  for (const path of from) add(path)
  const pressed = new Set<string>()
  /** What has led to another page. */
  const leading = new Set<string>()
  const isLeading = ({ look, name, path }: Stop) => path !== null || leading.has(look + name)
  for (const path of paths) {
    const go = async () => {
      const goTo = (next: string) => page.evaluate(`location.hash = ${JSON.stringify(next)}`)
      await goTo('/org')
      await keys.leave('')
      await goTo(path)
      await page.waitForTimeout(100)
      return keys.place()
    }
    const start = await go()
    const all = await keys.goRound()
    for (const stop of all) if (stop.path) add(stop.path)
    // Of a list only the first entry, and what stands around every page only once.
    const wanted = all.filter(({ isButton, isInMain, name, look }) => {
      const kind = `${isInMain ? kindOf(path) : ''} ${look}`
      if (!isButton || left.test(name) || pressed.has(kind)) return false
      pressed.add(kind)
      return true
    })
    for (const stop of wanted) {
      const before = await keys.place()
      if (before.path !== start.path || before.open !== start.open) await go()
      // Another press may have taken it away.
      if (!(await keys.press(stop))) continue
      const now = await keys.place()
      if (now.path !== start.path) {
        leading.add(stop.look + stop.name)
        add(now.path)
      }
      if (now.open !== start.open) await keys.leave(now.path === start.path ? start.open : '')
    }
    if (!start.open && !all.some(isLeading)) throw new Error(`${path} leads nowhere`)
  }
  return paths
}
