import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { firstCharacters } from '#shared/lib'
import { CollapsibleTextBlock } from '../markdown/text-block.tsx'
import { WorkflowStepFrame } from './step-frame.tsx'

const Marker = styled(Icon)`
  color: ${({ theme }) => theme.color.automate};
`

/** What the model thought before it acted. */
export const WorkflowThoughtStep = ({ text, isNewKind }: { text: string; isNewKind: boolean }) => {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  return (
    <WorkflowStepFrame
      marker={<Marker name="idea" />}
      title={t('common:aiHistory.trace.thought')}
      subtitle={firstCharacters(text.trim(), 120)}
      isNewKind={isNewKind}
      expandable
      expanded={isOpen}
      onToggle={() => setIsOpen(!isOpen)}
    >
      <CollapsibleTextBlock text={text} />
    </WorkflowStepFrame>
  )
}
