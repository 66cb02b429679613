import type { IconName } from '#shared/theme'
import { actions } from './glyphs/actions.ts'
import { apps } from './glyphs/apps.ts'
import { controls } from './glyphs/controls.ts'
import { first } from './glyphs/first.ts'
import type { Glyph } from './glyphs/glyph.ts'
import { own } from './glyphs/own.tsx'
import { people } from './glyphs/people.ts'
import { things } from './glyphs/things.ts'

/** Every icon of the interface by the name that screens and stored records call it. */
export const iconMap: Readonly<Record<IconName, Glyph>> = {
  ...first,
  ...actions,
  ...controls,
  ...things,
  ...people,
  ...apps,
  ...own,
}
