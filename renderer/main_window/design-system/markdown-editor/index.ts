/** Where people write Markdown: instructions, and what helps others. */
export { MarkdownBodyEditor } from './markdown-body-editor.tsx'
