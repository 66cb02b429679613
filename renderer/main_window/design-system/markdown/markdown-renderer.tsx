import type { ComponentProps, MouseEvent } from 'react'
import Markdown, { type Components } from 'react-markdown'
import remarkGfm from 'remark-gfm'
import { isWebAddress } from '#shared/lib'
import { mayTextLeadTo } from '#shared/routes'
import { scrollToWhenReady, useScrollArea } from '../hooks/index.ts'
import { CenterDisplayMedium, DisplaySmall } from '../type/index.ts'
import { AsWritten } from './as-written.tsx'
import { isReadableMarkdown } from './is-readable-markdown.ts'
import { StyledMarkdown, StyledMarkdownContainer } from './markdown-styles.ts'

/** A web page would take the place of the whole interface, without a way back; so would no address at all. */
const MarkdownLink = ({ href = '', ...rest }: ComponentProps<'a'>) => {
  if (isWebAddress(href)) return <a {...rest} href={href} target="_blank" rel="noopener noreferrer" />
  const isWithinText = /^#(?!\/)/.test(href)
  const reveal = (event: MouseEvent) => {
    // As an address it would be a page of the application.
    event.preventDefault()
    scrollToWhenReady(decodeURIComponent(href.slice(1)))
  }
  const address = href.startsWith('/') ? `#${href}` : href
  const isOpen = !address.startsWith('#/') || mayTextLeadTo(address.slice(1))
  return <a {...rest} href={(isOpen && address) || undefined} onClick={isWithinText ? reveal : undefined} />
}

const CodeBlock = (props: ComponentProps<'pre'>) => <pre {...props} {...useScrollArea<HTMLPreElement>()} />

/** What every view of Markdown hands to the renderer, whatever else it brings. */
export const markdownElements: Components = {
  a: ({ node: _, ...rest }) => <MarkdownLink {...rest} />,
  pre: ({ node: _, ...rest }) => <CodeBlock {...rest} />,
}

const descriptionElements: Components = {
  ...markdownElements,
  h1: ({ node: _, ...rest }) => <CenterDisplayMedium as="h1" {...rest} />,
  h2: ({ node: _, ...rest }) => <DisplaySmall as="h2" {...rest} />,
}

/** A page for many readers, which is shown once. */
const LONGEST_ARTICLE = 100_000

/** Some texts of strangers would take minutes to be understood. */
const Readable = ({ children, ...how }: ComponentProps<typeof Markdown> & { children: string }) =>
  isReadableMarkdown(children, LONGEST_ARTICLE) ? (
    <Markdown {...how}>{children}</Markdown>
  ) : (
    <AsWritten text={children} />
  )

/** An article or a notification, with tables, lists of tasks and the like. HTML in it is left out. */
export const MarkdownArticle = ({ children, className }: { children: string; className?: string }) => (
  <StyledMarkdownContainer className={className}>
    <Readable remarkPlugins={[remarkGfm]} components={markdownElements}>
      {children}
    </Readable>
  </StyledMarkdownContainer>
)

/** A description written in plain Markdown. HTML in it is left out. */
export const MarkdownRenderer = ({ children }: { children: string }) => (
  <StyledMarkdown>
    <Readable components={descriptionElements}>{children}</Readable>
  </StyledMarkdown>
)
