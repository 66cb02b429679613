import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { WorkflowMarkdownContent } from '#renderer/design-system/markdown'
import { TinyIconButton, TinySection } from '#renderer/design-system/tiny'
import { HelpTargetList } from '#renderer/help'
import { CollapsibleBox, WorkflowMarkdownView } from '#renderer/workflow/view'
import { borderRadius } from '#shared/theme'
import { focusField, WAITS_FOR_ANSWER } from '../focus/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { Region } from './region.ts'

const Card = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  padding: 0 0.75rem 0.75rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
`

const dismiss = () => {
  useDesktopPanelStore.getState().setHelpAnswer(null)
  // The button goes away, and the keyboard must not go with it.
  focusField()
}

/** The answer of the help center to a question, with buttons that do what it tells. */
export const HelpAnswerCard = () => {
  const { t } = useTranslation()
  const answer = useDesktopPanelStore((state) => state.helpAnswer)
  return (
    <Region role="status">
      {answer && (
        <Card {...WAITS_FOR_ANSWER}>
          <TinySection
            as="h2"
            icon="help"
            title={answer.article.title}
            description={t('common:knowledge.answer.label')}
          >
            <TinyIconButton
              icon="closeX"
              variant="diminished"
              label={t('common:knowledge.answer.dismiss')}
              onClick={dismiss}
            />
          </TinySection>
          <CollapsibleBox key={answer.section.text} collapsedMaxHeight={160}>
            <WorkflowMarkdownContent>
              <WorkflowMarkdownView content={answer.section.text} />
            </WorkflowMarkdownContent>
          </CollapsibleBox>
          <HelpTargetList article={answer.article} isAnswer />
        </Card>
      )}
    </Region>
  )
}
