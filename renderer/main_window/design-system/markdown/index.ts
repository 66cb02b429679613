/** How Markdown looks: descriptions, articles and answers. */
export { AsWritten } from './as-written.tsx'
export { isReadableMarkdown } from './is-readable-markdown.ts'
export { MarkdownArticle, MarkdownRenderer, markdownElements } from './markdown-renderer.tsx'
export { StyledMarkdownContainer, WorkflowMarkdownContent } from './markdown-styles.ts'
export { nodeText } from './node-text.ts'
