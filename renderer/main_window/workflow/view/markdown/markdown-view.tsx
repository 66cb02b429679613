import { Component, memo, type ReactNode } from 'react'
import Markdown, { type Components, defaultUrlTransform } from 'react-markdown'
import remarkGfm from 'remark-gfm'
import { styled } from 'styled-components'
import { AsWritten, isReadableMarkdown } from '#renderer/design-system/markdown'
import { HELP_LINK_SCHEME } from '#shared/help-links'
import { fenceJsonBlocks } from '../../run-data/index.ts'
import { answerElements } from './markdown-elements.tsx'

/** Models and plain texts mean the end of a line where they write one. */
const Lines = styled.div`
  & p {
    white-space: pre-line;
  }
`

interface FallBackProps {
  to: ReactNode
  children: ReactNode
}

/** A text that can't be read as Markdown must not take the window with it. */
class FallBack extends Component<FallBackProps, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override render() {
    return this.state.hasFailed ? this.props.to : this.props.children
  }
}

const passAddress = (address: string): string =>
  address.startsWith(HELP_LINK_SCHEME) ? address : defaultUrlTransform(address)

/** Looks once for each end: of a page that only opens comments, a pattern would look through the rest again and again. */
const withoutComments = (text: string): string => {
  const kept: string[] = []
  let from = 0
  for (;;) {
    const start = text.indexOf('<!--', from)
    const end = start < 0 ? -1 : text.indexOf('-->', start + 4)
    if (end < 0) return `${kept.join('')}${text.slice(from)}`
    kept.push(text.slice(from, start))
    from = end + 3
  }
}

interface WorkflowMarkdownViewProps {
  content: string
  /** In the place of the usual elements. */
  components?: Components
}

/** What the assistant wrote, or read. Comments in it are meant for itself. */
export const WorkflowMarkdownView = memo(({ content, components }: WorkflowMarkdownViewProps) => {
  const text = withoutComments(content).trimEnd()
  const asWritten = <AsWritten text={text} />
  const prepared = isReadableMarkdown(text) ? fenceJsonBlocks(text) : ''
  if (!prepared || !isReadableMarkdown(prepared)) return asWritten
  return (
    <FallBack key={text} to={asWritten}>
      <Lines>
        <Markdown
          remarkPlugins={[remarkGfm]}
          urlTransform={passAddress}
          components={{ ...answerElements, ...components }}
        >
          {prepared}
        </Markdown>
      </Lines>
    </FallBack>
  )
})
