import { useEffect, useState } from 'react'
import type { IconName } from '#shared/theme'
import { first } from './glyphs/first.ts'
import type { Glyph } from './glyphs/glyph.ts'

type Glyphs = Readonly<Partial<Record<IconName, Glyph>>>

let all: Glyphs | undefined
let loading: Promise<Glyphs> | undefined

/** Fetches every icon, before somebody waits for one. */
export const loadIcons = (): Promise<Glyphs> => {
  loading ??= import('./icon-map.ts').then(({ iconMap }) => {
    all = iconMap
    return iconMap
  })
  return loading
}

const glyphOf = (glyphs: Glyphs, name: IconName) => (Object.hasOwn(glyphs, name) ? glyphs[name] : undefined)

/**
 * The drawing of an icon; most come a moment after the first of them is wanted. Records from elsewhere may name
 * an icon that this version doesn't have: there will be none then.
 */
export const useGlyph = (name: IconName): Glyph | 'coming' | undefined => {
  const [, redraw] = useState<Glyphs>()
  const glyph = glyphOf(all ?? first, name)
  const isLoaded = all !== undefined
  useEffect(() => {
    if (glyph || isLoaded) return
    let isShown = true
    loadIcons().then(
      (glyphs) => isShown && redraw(glyphs),
      (error) => isShown && console.error('The icons are missing', error),
    )
    return () => {
      isShown = false
    }
  }, [glyph, isLoaded])
  return glyph ?? (isLoaded ? undefined : 'coming')
}
