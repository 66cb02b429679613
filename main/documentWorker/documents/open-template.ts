import { readFile } from 'node:fs/promises'
import { createLogger } from '#main/node'
import { OfficePackage } from '../packages/index.ts'
import type { DocumentWriteOptions } from '../protocol.ts'

const logger = createLogger('[documentWorker]:')

/** Makes a document from the person's template. One that can't be used never keeps them from their document. */
export const openTemplate = async (
  template: DocumentWriteOptions['template'],
  builtIn: () => Readonly<Record<string, Uint8Array>>,
  write: (file: OfficePackage) => Uint8Array,
): Promise<Uint8Array> => {
  if (template?.userFilePath)
    try {
      return write(OfficePackage.open(await readFile(template.userFilePath)))
    } catch (error) {
      logger.warn('The template could not be used:', error)
    }
  return write(new OfficePackage(builtIn()))
}
