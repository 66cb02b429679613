import type { SnapshotNode } from '#shared/accessibility'
import { normalized } from './find-plan-target.ts'
import type { Expectation } from './steps.ts'

const contains = (text: string | undefined, part: string): boolean =>
  normalized(text).includes(normalized(part))

/** What isn't yet as a step of a plan should leave it; null when all is. */
export const unmetExpectation = (
  nodes: readonly SnapshotNode[],
  { app, title, shows }: Expectation,
): string | null => {
  const [window] = nodes
  if (!window) return 'the screen could not be read'
  const { appName: inFront, name } = window
  const appName = inFront || 'an unknown app'
  if (app && !contains(appName, app) && !contains(name, app))
    return `the app in front is ${appName}, not ${app}`
  if (title && !contains(name, title)) return `the window is "${name.slice(0, 80)}", not "${title}"`
  const isShown = (part: string) =>
    nodes.some((node) => contains(node.name, part) || (!node.isPassword && contains(node.value, part)))
  return shows && !isShown(shows) ? `"${shows}" is not on screen (${appName} — "${name.slice(0, 60)}")` : null
}
