import { join } from 'node:path'

/** The file of a connector in a folder. Ids come from windows, and none leads out of it. */
export const ownFile = (folder: string, id: string): string => {
  if (/[\\/]|^\.*$/.test(id)) throw new Error('Invalid MCP server id.')
  return join(folder, `${id}.json`)
}
