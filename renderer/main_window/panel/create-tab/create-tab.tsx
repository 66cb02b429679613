import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { ConnectionRestrictedBanner } from '#renderer/controls/hub-status'
import { TinyButton } from '#renderer/design-system/tiny'
import { MixinTypographyBodyXXSmall } from '#renderer/design-system/type'
import { pageValues } from '#renderer/messaging'
import { CREATE_TASKS, createModes } from '#renderer/modes'
import { useIsRemoteDevice } from '../device/index.ts'
import { focusField } from '../focus/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { CreateTaskCard } from './create-task-card.tsx'
import { TextGenerationDisabledNotice } from './text-generation-disabled-notice.tsx'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.375rem;
`

const Caption = styled.p`
  margin: 0.25rem 0 0;
  color: ${({ theme }) => theme.color.textBodyLight};
  ${MixinTypographyBodyXXSmall}
`

const Report = styled(TinyButton)`
  align-self: flex-start;
  margin-inline-start: -0.4rem;
`

/** What the model on this computer can write. A task is chosen here and asked for in the field. */
export const CreateTab = () => {
  const { t } = useTranslation()
  const panelMode = useDesktopPanelStore((state) => state.panelMode)
  const setPanelMode = useDesktopPanelStore((state) => state.setPanelMode)
  const { feedbackUrl } = pageValues().config
  return (
    <ConnectionRestrictedBanner isRestricted={useIsRemoteDevice()} borderless>
      <TextGenerationDisabledNotice>
        <Column>
          {createModes.map((type) => {
            const { icon, titleKey, descriptionKey } = CREATE_TASKS[type]
            return (
              <CreateTaskCard
                key={type}
                id={`create-task-${type}`}
                title={t(titleKey)}
                description={t(descriptionKey)}
                icon={icon}
                active={type === panelMode}
                onClick={() => {
                  setPanelMode(type)
                  requestAnimationFrame(focusField)
                }}
              />
            )
          })}
          <Caption>{t('common:smartTasks.generatedByAI')}</Caption>
          {feedbackUrl && (
            <Report icon="flag" title={t('common:feedback.bug')} href={feedbackUrl} target="_blank" />
          )}
        </Column>
      </TextGenerationDisabledNotice>
    </ConnectionRestrictedBanner>
  )
}
