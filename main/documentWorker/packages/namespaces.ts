/** The names by which Office files tell what the names of their elements mean. */
export const namespaces = {
  package: 'http://schemas.openxmlformats.org/package/2006',
  office: 'http://schemas.openxmlformats.org/officeDocument/2006/relationships',
  drawing: 'http://schemas.openxmlformats.org/drawingml/2006/main',
  slides: 'http://schemas.openxmlformats.org/presentationml/2006/main',
  word: 'http://schemas.openxmlformats.org/wordprocessingml/2006/main',
  sheets: 'http://schemas.openxmlformats.org/spreadsheetml/2006/main',
} as const
