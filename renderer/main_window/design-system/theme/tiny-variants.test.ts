import { expect, test } from 'vitest'
import { color } from '#shared/theme'
import { styleLightTheme as theme } from './style-themes.ts'
import {
  getTinyVariantBackground,
  getTinyVariantColor,
  getTinyVariantHoverBackground,
  getTinyVariantHoverColor,
} from './tiny-variants.ts'

const { text, textBody, background, error } = theme.color

test.each([
  ['primary', color.primary, color.primary_card_border, color.primary, color.primary_card_border],
  ['diminished', textBody, 'transparent', background, text],
  ['diminished_error', error, 'transparent', error, color.bg_light],
  ['underline_text', text, 'transparent', text, background],
  ['toString', undefined, undefined, text, text],
])('the variant %s', (variant, ...expected) => {
  const looks = [
    getTinyVariantColor,
    getTinyVariantBackground,
    getTinyVariantHoverBackground,
    getTinyVariantHoverColor,
  ].map((look) => look(variant, theme))
  expect(looks).toEqual(expected)
})
