/**
 * Files that are archives of other files, as those of Word, PowerPoint and Excel are.
 *
 * For others:
 * - `OfficePackage`: Word and PowerPoint files, changed in places with all else as it was
 */

export { coreProperties, coreRelationship, coreType, encodeParts } from './core-properties.ts'
export { namespaces } from './namespaces.ts'
export { OfficePackage } from './office-package.ts'
export { changeXml, encodeXml, type XmlChange, XmlElement } from './xml.ts'
export { readXml, readXmlBytes, type XmlPlace, type XmlReader } from './xml-events.ts'
