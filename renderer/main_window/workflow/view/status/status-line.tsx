import { styled } from 'styled-components'
import type { WorkflowStatusUpdate } from '#shared/workflow'
import { useWorkflowStatusText } from '../../status-text/index.ts'
import { CopyableMarkdown } from '../markdown/copyable-markdown.tsx'
import { WorkflowFailureView } from './failure.tsx'
import { WorkflowStatusIcon } from './status-icon.tsx'

const Row = styled.div<{ $isDimmed: boolean }>`
  display: flex;
  align-items: flex-start;
  gap: 0.625rem;
  color: ${({ theme, $isDimmed }) => theme.color[$isDimmed ? 'textBodyLight' : 'text']};
  font-size: 0.875rem;
  line-height: 1.25rem;

  & > svg {
    flex-shrink: 0;
  }
`

const Words = styled.div`
  min-width: 0;
  overflow-wrap: anywhere;
`

/** A run's status in words, and why it failed if it did. */
export const WorkflowStatusLine = ({ data }: { data: WorkflowStatusUpdate }) => {
  const text = useWorkflowStatusText(data)
  if (data.status === 'failed') return <WorkflowFailureView data={data} />
  return (
    <Row $isDimmed={data.status === 'executing-complete'}>
      <WorkflowStatusIcon status={data.status} />
      <Words>{data.status === 'completed' ? <CopyableMarkdown content={text ?? ''} /> : text}</Words>
    </Row>
  )
}
