const marker = '[embedded data omitted]'
const dataUrl = /data:[\w.+-]+\/[\w.+-]+;base64,[A-Za-z\d+/]+={0,2}/g
const encodedRun = /[A-Za-z\d+/]{200,}={0,2}/g

/** Takes pictures and other files out of a text: they say nothing to a reader, and fill a model's memory. */
export const stripEncodedContent = <Text extends string | null | undefined>(text: Text): Text | string =>
  text ? text.replace(dataUrl, marker).replace(encodedRun, marker) : text
