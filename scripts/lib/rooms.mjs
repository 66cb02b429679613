import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, sep } from 'node:path'
import { root } from './paths.mjs'

/** Each folder in one of these is a room; the first that holds a file decides. */
const buildings = ['main/shell', 'main/control', 'main', 'preload', 'renderer/main_window', 'shared']
const relativeImport = /(?:\bfrom|\bimport)\s*\(?\s*'(\.[^']+\.tsx?)'/g

/** Returns the room of a file; one beside the rooms, such as a program's start, may reach all of them. */
const roomOf = (/** @type {string} */ file) => {
  const building = buildings.find((folder) => file.startsWith(`${folder}/`)) ?? ''
  const [room, ...inside] = file.slice(building.length + 1).split('/')
  return inside.length > 0 ? `${building}/${room}/` : `${building}/`
}

/**
 * Returns a line for each relative import that leads into another room. Only imports by a "#…" name are held
 * to the order of the layers, so a relative one would get around it.
 */
export const importsFromOtherRooms = () =>
  ['main', 'preload', 'renderer/main_window', 'shared'].flatMap((program) =>
    readdirSync(join(root, program), { recursive: true, encoding: 'utf8' })
      .filter((file) => /\.tsx?$/.test(file))
      .flatMap((name) => {
        const file = join(program, name).replaceAll(sep, '/')
        const imports = readFileSync(join(root, file), 'utf8').matchAll(relativeImport)
        return [...imports].flatMap(([, path = '']) => {
          const target = join(dirname(file), path).replaceAll(sep, '/')
          return target.startsWith(roomOf(file)) ? [] : [`${file} imports ${path}`]
        })
      }),
  )

/** The windows' rooms, from the ground to the top: each may import those before it. */
const windowRooms = [
  'messaging',
  'begun',
  'navigation',
  'design-system',
  'session',
  'alerts',
  'settings',
  'media-devices',
  'speech',
  'sounds',
  'interests',
  'controls',
  'modes',
  'context',
  'models',
  'text-generation',
  'files',
  'workflow',
  'extensions/stores',
  'extensions/registry',
  'extensions/governance',
  'extensions/mentions',
  'extensions/teaching',
  'composer',
  'projects/schedule',
  'projects/store',
  'camera',
  'command-feed',
  'languages',
  'tour',
  'help',
  'panel',
  'ai-history',
  'projects',
  'analytics',
  'browser',
  'extensions',
  'organizations',
  'home',
  'app',
]
const windows = 'renderer/main_window'

/** Returns the place of a file's room in that order; the most exact entry counts. */
const floorOf = (/** @type {string} */ path) => {
  const fitting = windowRooms.filter((room) => `${path}/`.startsWith(`${room}/`))
  return windowRooms.indexOf(fitting.sort((one, other) => other.length - one.length)[0] ?? '')
}

/** Returns a line for each import of the windows that leads upwards, or to a room that isn't in the order. */
export const importsUpwards = () =>
  readdirSync(join(root, windows), { recursive: true, encoding: 'utf8' })
    .map((name) => name.replaceAll(sep, '/'))
    .filter(
      (name) =>
        /\/.*\.tsx?$/.test(name) &&
        !/\.test\.|\.gallery\.|^(?:gallery|testing|public)\/|\/testing\//.test(name),
    )
    .flatMap((name) => {
      const imports = readFileSync(join(root, windows, name), 'utf8').matchAll(/'#renderer\/([\w/-]+)'/g)
      return [...imports].flatMap(([, target = '']) => {
        const floor = floorOf(target)
        return floor !== -1 && floorOf(name) !== -1 && floor <= floorOf(name)
          ? []
          : [`${windows}/${name} imports #renderer/${target}`]
      })
    })
