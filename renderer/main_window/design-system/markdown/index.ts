/** How Markdown looks: descriptions, articles and answers. */
export { MarkdownArticle, MarkdownRenderer, markdownElements } from './markdown-renderer.tsx'
export { StyledMarkdownContainer, WorkflowMarkdownContent } from './markdown-styles.ts'
export { nodeText } from './node-text.ts'
