import Markdown, { type Components } from 'react-markdown'
import { isWebAddress } from '#shared/lib'
import { CenterDisplayMedium, DisplaySmall } from '../type/index.ts'
import { StyledMarkdown } from './markdown-styles.ts'

const components: Components = {
  h1: ({ node: _, ...rest }) => <CenterDisplayMedium as="h1" {...rest} />,
  h2: ({ node: _, ...rest }) => <DisplaySmall as="h2" {...rest} />,
  // A web page would take the place of the whole interface, without a way back; so would no address at all.
  a: ({ node: _, href = '', ...rest }) => (
    <a {...rest} href={href || undefined} target={isWebAddress(href) ? '_blank' : undefined} />
  ),
}

/** A description written in plain Markdown. HTML in it is left out. */
export const MarkdownRenderer = ({ children }: { children: string }) => (
  <StyledMarkdown>
    <Markdown components={components}>{children}</Markdown>
  </StyledMarkdown>
)
