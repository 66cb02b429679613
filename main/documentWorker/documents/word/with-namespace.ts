import type { XmlElement } from '../../packages/index.ts'

/** Makes a new element part of a file that may call Word's namespace by another name, or use another edition. */
export const withNamespace = (xml: string, { namespace }: Pick<XmlElement, 'namespace'>): string =>
  xml.replace(/^<w:\w+/, (start) => `${start} xmlns:w="${namespace}"`)
