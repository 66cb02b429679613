import type { ComponentType } from 'react'

interface Example {
  title: string
  Show: ComponentType
}

export interface Room {
  id: string
  title: string
  /** Every screen may be built with it; the others belong to one part of the application. */
  isShared: boolean
  examples: Example[]
}

/** "AsLinks" reads "As links". */
const readable = (name: string) => {
  const words = name.replace(/[-_]/g, ' ').replace(/(?<=\w)[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`)
  return words.charAt(0).toUpperCase() + words.slice(1)
}

/**
 * A room joins with a file `<name>.gallery.tsx` beside its components: every component that it exports is
 * one example, shown under its name.
 */
const files = import.meta.glob<Record<string, ComponentType>>('../**/*.gallery.tsx', { eager: true })

export const rooms = Object.entries(files).map(([path, examples]): Room => {
  const id = path.replace(/^.*\/|\.gallery\.tsx$/g, '')
  return {
    id,
    title: readable(id),
    isShared: path.includes('/design-system/'),
    examples: Object.entries(examples).map(([name, Show]) => ({ title: readable(name), Show })),
  }
})
