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
