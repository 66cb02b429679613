import { createRequire } from 'node:module'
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

/** Connectors that run on this computer as they are. */
export const offeredConnectors = (): { details: Details; isOfficial: boolean; isFeatured: boolean }[] => {
  const example = findExample()
  if (!example) return []
  return [
    {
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
        commandArgs: [example, 'stdio'],
        authType: 'None',
      },
      isOfficial: true,
      isFeatured: true,
    },
  ]
}
