/** Files that are archives of other files, as those of Word, PowerPoint and Excel are. */
export { coreProperties, coreRelationship, coreType, encodeParts } from './core-properties.ts'
export { namespaces } from './namespaces.ts'
export { OfficePackage } from './office-package.ts'
export { changeXml, encodeXml, type XmlChange, XmlElement } from './xml.ts'
export { readXml, readXmlBytes, type XmlPlace, type XmlReader } from './xml-events.ts'
