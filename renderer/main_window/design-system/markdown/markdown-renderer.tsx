import type { ComponentProps } from 'react'
import Markdown, { type Components } from 'react-markdown'
import { isWebAddress } from '#shared/lib'
import { useScrollArea } from '../hooks/index.ts'
import { CenterDisplayMedium, DisplaySmall } from '../type/index.ts'
import { StyledMarkdown } from './markdown-styles.ts'

/** A web page would take the place of the whole interface, without a way back; so would no address at all. */
const MarkdownLink = ({ href = '', ...rest }: ComponentProps<'a'>) => (
  <a {...rest} href={href || undefined} target={isWebAddress(href) ? '_blank' : undefined} />
)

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

/** A description written in plain Markdown. HTML in it is left out. */
export const MarkdownRenderer = ({ children }: { children: string }) => (
  <StyledMarkdown>
    <Markdown components={descriptionElements}>{children}</Markdown>
  </StyledMarkdown>
)
