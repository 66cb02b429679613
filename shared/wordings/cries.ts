import type { Texts } from './texts/index.ts'

/** People shout that something has to stop in the same way everywhere. Each language has its own words for it. */
const shouts = {
  spaced: [
    '{alarms}{halt}[ {now}][ {now}]',
    '{alarms}{halt}[ {now}][ {alarm}][ {alarm}] {halt}[ {halt}][ {halt}][ **]',
    '{alarms}{halt}[ {now}] {reason}[ **]',
    '{halt} ** {halt}',
    '{reason} ** {halt} {halt}',
  ],
  blankless: [
    '{alarms}{halt}[{now}]',
    '{alarms}{halt}[{alarm}][{alarm}]{halt}[{halt}][{halt}][**]',
    '{alarms}{halt}{reason}[**]',
  ],
}

/** What people shout when everything has to stop, with whatever they add: "stop stop, it deletes my letter". */
export const criesIn = ({ parts, cries }: Texts, hasSpaces: boolean): readonly string[] => {
  // As long as no language is known, nobody cries.
  const common = parts.halt ? shouts[hasSpaces ? 'spaced' : 'blankless'] : []
  const alarms = `[{alarm}${hasSpaces ? ' ' : ''}]`.repeat(5)
  return [...common, ...cries].map((way) => way.replace('{alarms}', alarms))
}

/** The same with nothing added. */
export const bareCries = (cries: readonly string[]): readonly string[] =>
  cries.map((way) => way.replace(/\[ ?\*\*\]/g, '')).filter((way) => !way.includes('**'))
