import { describe, expect, test } from 'vitest'
import { color } from '#shared/theme'
import { type StyleTheme, styleDarkTheme, styleLightTheme } from './style-themes.ts'
import { withAlpha } from './with-alpha.ts'

const channels = (hex: string) =>
  [1, 3, 5].map((start) => Number.parseInt(hex.slice(start, start + 2), 16) / 255)

const luminance = (hex: string): number => {
  const [red = 0, green = 0, blue = 0] = channels(hex).map((value) =>
    value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4,
  )
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

const contrast = (one: string, other: string): number => {
  const [dark = 0, light = 0] = [luminance(one), luminance(other)].sort((a, b) => a - b)
  return (light + 0.05) / (dark + 0.05)
}

/** Text and what it stands on. Roles without a ground of their own stand on the page or on a card. */
const textPairs = ({ color: roles, button, banner, input, tag }: StyleTheme) => {
  const grounds = [roles.background, roles.card, roles.cardHover]
  const texts = (
    'text textBody textBodyLight accent link error warning success secondary neutral danger create automate control'.split(
      ' ',
    ) as (keyof typeof roles)[]
  ).flatMap((role) => grounds.map((ground) => [role, roles[role], ground]))
  const buttons = Object.entries(button)
    .filter(([name]) => name !== 'disabled')
    .flatMap(([name, role]) => [
      [name, role.text, role.background === 'transparent' ? roles.background : role.background],
      [`${name} under the pointer`, role.hoverText, role.hoverBackground],
    ])
  const banners = Object.entries(banner).flatMap(([name, role]) => [
    [name, role.text, role.background],
    // Buttons on a banner fill with the colour of its border under the pointer.
    [`${name} on its border`, role.text, role.border],
    [`link in ${name}`, role.linkText, role.background],
    [`link in ${name} under the pointer`, role.linkHoverText, role.background],
    [`button in ${name}`, role.hoverText ?? role.text, role.hoverBackground ?? role.background],
  ])
  return [
    ...texts,
    ...buttons,
    ...banners,
    ['placeholder', input.placeholder, input.background],
    ['tag', tag.text, tag.background],
    ['remote device', roles.remoteDeviceText, roles.remoteDevice],
    ['accent card', roles.text, roles.accentCard],
  ] as [string, string, string][]
}

describe.each([
  ['light', styleLightTheme],
  ['dark', styleDarkTheme],
])('in the %s theme', (_, theme) => {
  test('every text can be read', () => {
    const unreadable = textPairs(theme).filter(([, text, ground]) => !(contrast(text, ground) >= 4.5))
    expect(unreadable).toEqual([])
  })

  test('focus rings, marks and the edges of fields can be seen', () => {
    const { background, card, accent, indicator, waveVoice, waveDictation } = theme.color
    const shapes = [color.tertiary, accent, indicator, waveVoice, waveDictation, theme.input.border]
    const unseen = shapes.filter((shape) =>
      [background, card].some((ground) => !(contrast(shape, ground) >= 3)),
    )
    expect(unseen).toEqual([])
  })
})

test('a colour is made see-through, and what is none is refused', () => {
  expect(withAlpha('#abc', 0.5)).toBe('rgba(170, 187, 204, 0.5)')
  expect(withAlpha('051321', 1)).toBe('rgba(5, 19, 33, 1)')
  expect(() => withAlpha('#abcd', 0.5)).toThrow('Invalid hex color: #abcd')
})
