const TYPE = 'application/vnd.openxmlformats-package.core-properties+xml'
const KIND = 'http://schemas.openxmlformats.org/package/2006/relationships/metadata/core-properties'
const NAMESPACE = 'http://schemas.openxmlformats.org/package/2006/metadata/core-properties'

/** What a new file says of itself, its entry among the types, and how the file refers to it. */
export const coreProperties = `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>
<cp:coreProperties xmlns:cp="${NAMESPACE}"></cp:coreProperties>`
export const coreType = `<Override PartName="/docProps/core.xml" ContentType="${TYPE}"/>`
export const coreRelationship = `<Relationship Id="rIdCore" Type="${KIND}" Target="docProps/core.xml"/>`

export const encodeParts = (parts: Readonly<Record<string, string>>): Record<string, Uint8Array> => {
  const encoder = new TextEncoder()
  return Object.fromEntries(Object.entries(parts).map(([name, text]) => [name, encoder.encode(text)]))
}
