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

/** The rooms of the main process and of its workers, from the ground to the top: each may import those before it. */
const mainRooms = [
  'node',
  'accessibilityWorker',
  'documentWorker',
  'downloadWorker',
  'keyboardWorker',
  'mcp-client',
  'model-client',
  'pageWatchWorker',
  'whisperWorker',
  'inferenceWorker',
  'workflowWorker',
  'shell',
  'begun',
  'ai-history',
  'model-runtime',
  'downloads',
  'control',
  'model-library',
  'recorder',
  'speech',
  'text-generation',
  'extensions',
  'knowledge',
  'projects',
  'workflow',
  'schedule',
  'automation-api',
  'services',
  'event-hub',
  'start-up',
]

/** The same of the windows. */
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
/** Each program with the name by which its rooms are imported, and their order. */
const programs = [
  { folder: 'main', name: '#main', rooms: mainRooms },
  { folder: 'renderer/main_window', name: '#renderer', rooms: windowRooms },
]

/** Returns the place of a file's room in that order; the most exact entry counts. */
const floorOf = (/** @type {string} */ path, /** @type {string[]} */ rooms) => {
  const fitting = rooms.filter((room) => `${path}/`.startsWith(`${room}/`))
  return rooms.indexOf(fitting.sort((one, other) => other.length - one.length)[0] ?? '')
}

/** Returns a line for each import that leads upwards, or to a room that isn't in the order. */
export const importsUpwards = () =>
  programs.flatMap(({ folder, name, rooms }) => {
    const imported = new RegExp(`'${name}/([\\w/-]+)'`, 'g')
    return readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
      .map((file) => file.replaceAll(sep, '/'))
      .filter(
        (file) =>
          /\/.*\.tsx?$/.test(file) &&
          !/\.test\.|\.gallery\.|^(?:gallery|testing|public)\/|\/testing(?:\/|\.ts$)/.test(file),
      )
      .flatMap((file) => {
        const own = floorOf(file, rooms)
        const imports = readFileSync(join(root, folder, file), 'utf8').matchAll(imported)
        return [...imports].flatMap(([, target = '']) => {
          const floor = floorOf(target, rooms)
          return floor !== -1 && own !== -1 && floor <= own
            ? []
            : [`${folder}/${file} imports ${name}/${target}`]
        })
      })
  })
