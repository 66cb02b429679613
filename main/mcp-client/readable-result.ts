import type { CallToolResult, ContentBlock } from '@modelcontextprotocol/client'

/** The answer of a server's tool, as the assistant can read it. */
export interface ReadResult {
  readonly text: string
  /** In base64. */
  readonly images: readonly { readonly data: string; readonly mimeType: string }[]
  readonly isFailed: boolean
}

/** A blank text would only leave an empty line. */
const joined = (texts: readonly string[]): string => texts.filter((text) => text.trim() !== '').join('\n')

const textOf = (block: ContentBlock): string => {
  if (block.type === 'text') return block.text
  if (block.type === 'resource') return 'text' in block.resource ? block.resource.text : ''
  return block.type === 'resource_link' ? `[resource: ${block.uri}]` : ''
}

/** Servers may answer with values or links alone, which are read when there is nothing else. */
export const readableResult = ({
  content = [],
  structuredContent,
  isError = false,
}: CallToolResult): ReadResult => {
  const images = content.flatMap((block) =>
    block.type === 'image' ? [{ data: block.data, mimeType: block.mimeType }] : [],
  )
  const written = joined(content.filter(({ type }) => type === 'text').map(textOf))
  const values = structuredContent ? [JSON.stringify(structuredContent)] : []
  const text = written || images.length > 0 ? written : joined([...values, ...content.map(textOf)])
  return { text, images, isFailed: isError }
}
