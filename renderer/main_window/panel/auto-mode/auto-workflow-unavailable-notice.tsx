import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { MixinTypographyBodyXSmall } from '#renderer/design-system/type'
import { borderRadius } from '#shared/theme'
import { focusField } from '../focus/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { Region } from './region.ts'

const Notice = styled.div`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  min-height: 2.5rem;
  padding-inline-start: 0.75rem;
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.tint};
  color: ${({ theme }) => theme.color.text};
  ${MixinTypographyBodyXSmall}

  & > button {
    margin-inline-start: auto;
  }
`

const dismiss = () => {
  useDesktopPanelStore.getState().setAutoWorkflowUnavailable(false)
  // The button goes away, and the keyboard must not go with it.
  focusField()
}

/** A text was something for the assistant, for which this computer has too little memory. */
export const AutoWorkflowUnavailableNotice = () => {
  const { t } = useTranslation()
  const isShown = useDesktopPanelStore((state) => state.autoWorkflowUnavailable)
  return (
    <Region role="status">
      {isShown && (
        <Notice>
          <Icon name="ai" size={1.125} />
          {t('common:smartTasks.aiWorkflows.unavailable.comingSoonTitle')}
          <TinyIconButton icon="closeX" variant="diminished" label={t('common:close')} onClick={dismiss} />
        </Notice>
      )}
    </Region>
  )
}
