import { createRequire } from 'node:module'
import { DATE_SERVICE_PATH } from '../../date-service/index.ts'
import type { Details } from '../records.ts'
import { iconsOf } from './icons.ts'

/** The protocol's own example, which is there wherever Norvanta is developed; null elsewhere. */
const findExample = (): string | null => {
  try {
    return createRequire(import.meta.url).resolve('@modelcontextprotocol/server-everything/dist/index.js')
  } catch {
    return null
  }
}

interface Offer {
  readonly details: Details
  readonly isOfficial: boolean
  readonly isFeatured: boolean
}

const exampleAt = (program: string): Offer => ({
  details: {
    name: 'everything',
    displayName: 'Everything',
    shortDescription: 'The protocol’s own example: small tools to try connectors with.',
    description:
      'Adds numbers, repeats a text, and shows what else a connector can do. It runs on this computer, sends nothing anywhere and needs no account.',
    categories: ['Examples'],
    ...iconsOf('blocks'),
    transportType: 'Stdio',
    command: process.execPath,
    commandArgs: [program, 'stdio'],
    authType: 'None',
  },
  isOfficial: true,
  isFeatured: false,
})

/** Connectors that run on this computer as they are. */
export const offeredConnectors = (origin: string): Offer[] => {
  const example = findExample()
  const dates: Offer = {
    details: {
      name: 'dates',
      displayName: 'Dates',
      shortDescription: 'Counts days, weeks and working days without a mistake.',
      description:
        'Finds the date ten working days from now, the days until a deadline, and the week in which a date lies. Use it for every question that counts with dates.',
      categories: ['Planning'],
      ...iconsOf('calendar'),
      transportType: 'Http',
      serverUrl: `${origin}${DATE_SERVICE_PATH}`,
      authType: 'None',
    },
    isOfficial: true,
    isFeatured: true,
  }
  return example ? [dates, exampleAt(example)] : [dates]
}
