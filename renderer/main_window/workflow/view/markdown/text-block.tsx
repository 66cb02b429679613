import { styled } from 'styled-components'
import { WorkflowMarkdownContent } from '#renderer/design-system/markdown'
import { firstCharacters } from '#shared/lib'
import { CollapsibleBox } from './clamp.tsx'
import { CopyTextButton } from './copy-text-button.tsx'
import { WorkflowMarkdownView } from './markdown-view.tsx'

const Head = styled.div`
  display: flex;
  align-items: center;
  justify-content: space-between;
  gap: 0.5rem;
  min-height: 1.75rem;
`

export const TextCaption = styled.span`
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.75rem;
  font-weight: 600;
  line-height: 1.5;
  overflow-wrap: anywhere;
`

const Column = styled.div`
  min-width: 0;
`

const Small = styled(WorkflowMarkdownContent)`
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;
  line-height: 1.5;
`

const Raw = styled.pre`
  margin: 0;
  color: ${({ theme }) => theme.color.textBody};
  font-family: 'Fira Code', Consolas, monospace;
  font-size: 0.75rem;
  line-height: 1.5;
  overflow-wrap: anywhere;
  white-space: pre-wrap;
`

/** More than any closed box shows. Whole files aren't laid out for a few lines of them. */
const SHOWN_WHILE_CLOSED = 3000

interface CollapsibleTextBlockProps {
  text: string
  label?: string
  variant?: 'markdown' | 'raw'
  showCopy?: boolean
}

/** A text that a step or a run has read or written. */
export const CollapsibleTextBlock = ({
  text,
  label,
  variant = 'markdown',
  showCopy = true,
}: CollapsibleTextBlockProps) => (
  <Column>
    {(label || showCopy) && (
      <Head>
        <TextCaption>{label}</TextCaption>
        {showCopy && <CopyTextButton text={text} />}
      </Head>
    )}
    <CollapsibleBox>
      {(isCapped) => {
        const shown = isCapped ? firstCharacters(text, SHOWN_WHILE_CLOSED) : text
        return variant === 'raw' ? (
          <Raw>{shown}</Raw>
        ) : (
          <Small>
            <WorkflowMarkdownView content={shown} />
          </Small>
        )
      }}
    </CollapsibleBox>
  </Column>
)
