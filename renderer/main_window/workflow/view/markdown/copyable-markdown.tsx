import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import { useScrollArea } from '#renderer/design-system/hooks'
import { nodeText, WorkflowMarkdownContent } from '#renderer/design-system/markdown'
import { CopyTextButton } from './copy-text-button.tsx'
import { WorkflowMarkdownView } from './markdown-view.tsx'

const Block = styled.div`
  position: relative;

  /* Room for the button. */
  && > pre {
    padding-inline-end: 2.5rem;
  }

  & > :last-child {
    position: absolute;
    inset-block-start: 0.375rem;
    inset-inline-end: 0;
    padding-inline-end: 0.375rem;
    background: ${({ theme }) => theme.color.card};
  }
`

/** A block of code that can be taken along. */
const CopyablePre = ({ children }: { children?: ReactNode }) => (
  <Block>
    <pre {...useScrollArea<HTMLPreElement>()}>{children}</pre>
    <span>
      <CopyTextButton text={nodeText(children).replace(/\n$/, '')} />
    </span>
  </Block>
)

const components = { pre: CopyablePre }

/** An answer in a conversation. */
export const CopyableMarkdown = ({ content }: { content: string }) => (
  <WorkflowMarkdownContent>
    <WorkflowMarkdownView content={content} components={components} />
  </WorkflowMarkdownContent>
)
