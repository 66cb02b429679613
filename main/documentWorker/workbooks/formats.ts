import type { XmlElement } from '../packages/index.ts'

/** How the number in a cell is meant. */
export type NumberKind = 'number' | 'percent' | 'date' | 'time'

const isWithin = (id: number, ranges: readonly (readonly [number, number])[]): boolean =>
  ranges.some(([first, last]) => id >= first && id <= last)

/** Formats that have a number instead of a description. */
const builtInKind = (id: number): NumberKind => {
  const times = [
    [18, 21],
    [32, 35],
    [45, 47],
    [55, 56],
  ] as const
  const dates = [
    [14, 22],
    [27, 36],
    [50, 58],
  ] as const
  if (id === 9 || id === 10) return 'percent'
  return isWithin(id, times) ? 'time' : isWithin(id, dates) ? 'date' : 'number'
}

/** "d.m.yyyy" is a date, "[h]:mm" a time; quoted texts and colours in a format don't count. */
const kindOfFormat = (format: string): NumberKind => {
  const signs = format.replace(/"[^"]*"|\\.|[_*].|\[(?!h+\]|m+\]|s+\])[^\]]*\]/gi, '')
  if (/[yd]|mmm/i.test(signs)) return 'date'
  if (/[hs]/i.test(signs)) return 'time'
  return signs.includes('%') ? 'percent' : 'number'
}

export interface NumberFormat {
  readonly kind: NumberKind
  /** As the workbook describes it, such as '#,##0.00 "€"'. */
  readonly description?: string
}

export const readNumberFormats = (styles: XmlElement): readonly NumberFormat[] => {
  const custom = new Map(
    styles
      .child('numFmts')
      ?.all('numFmt')
      .map((format) => {
        const description = format.attribute('formatCode') ?? ''
        return [format.attribute('numFmtId'), { kind: kindOfFormat(description), description }]
      }),
  )
  return (styles.child('cellXfs')?.all('xf') ?? []).map((style) => {
    const id = style.attribute('numFmtId')
    return custom.get(id) ?? { kind: builtInKind(Number(id)) }
  })
}

/** In decimals, however large or small it is: "1.5e-7" would be no number for most who read it. */
export const decimalText = (number: number): string => {
  const text = `${number}`
  const [, sign = '', whole = '', part = '', exponent] = /^(-?)(\d)(?:\.(\d+))?e([+-]\d+)$/.exec(text) ?? []
  if (exponent === undefined) return text
  const [digits, point] = [`${whole}${part}`, Number(exponent) + 1]
  return point > 0 ? `${sign}${digits.padEnd(point, '0')}` : `${sign}0.${'0'.repeat(-point)}${digits}`
}

const DAY_MS = 86_400_000
/** 1 January 1970, counted as spreadsheets count days. */
const EPOCH_DAY = 25_569
/** Some workbooks count from 1904. */
const DAYS_TO_1904 = 1462
/** They think that 1900 was a leap year. */
const FALSE_LEAP_DAY = 60
/** 31 December 9999. */
const LAST_DAY = 2_958_465

export const dateOfSerial = (serial: number, is1904: boolean): string | null => {
  const day = serial + (is1904 ? DAYS_TO_1904 : 0)
  if (day < 0 || day >= LAST_DAY + 1) return null
  const days = day - EPOCH_DAY + (day < FALSE_LEAP_DAY ? 1 : 0)
  return new Date(Math.round(days * DAY_MS)).toISOString().slice(0, 10)
}

export const serialOfDate = (date: string, is1904: boolean): number | null => {
  const time = /^\d{4}-\d\d-\d\d$/.test(date) ? Date.parse(date) : Number.NaN
  const day = time / DAY_MS + EPOCH_DAY
  return day >= FALSE_LEAP_DAY ? day - (is1904 ? DAYS_TO_1904 : 0) : null
}

/** "14:30:00", also for more than a day. */
export const timeOfSerial = (serial: number): string => {
  const seconds = Math.round(Math.abs(serial) * 86_400)
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
  return `${serial < 0 ? '-' : ''}${parts.map((part) => `${part}`.padStart(2, '0')).join(':')}`
}
