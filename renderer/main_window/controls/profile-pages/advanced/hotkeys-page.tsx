import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { UnsavedProfileDialog, useEditProfileStore } from '#renderer/controls/profile-editor'
import { QuickButton } from '#renderer/design-system/buttons'
import { CardFrame } from '#renderer/design-system/cards'
import { scrollToWhenReady } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { EmptyContent } from '#renderer/design-system/lists'
import { BodyMedium, LabelMedium } from '#renderer/design-system/type'
import { SaveFooter } from '../frame/save-footer.tsx'
import { SectionPage } from './section-page.tsx'

const Card = styled(CardFrame)`
  display: flex;
  align-items: center;
  gap: 0.75rem;
  min-height: 4rem;
  padding: 0.5rem 1rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  background: ${({ theme }) => theme.color.card};
`

const Name = styled(LabelMedium).attrs({ as: 'h2' })`
  flex: 1;
  min-width: 0;
  margin: 0;
  overflow-wrap: anywhere;
`

const ways = [
  ['moveUp', -1],
  ['moveDown', 1],
] as const

/** The order in which the panel shows the profile's buttons. They are made and named with their controls. */
const HotkeysEditor = () => {
  const { t } = useTranslation()
  const { hotkeys, isPreview, updateHotkeys, setHasChanges } = useEditProfileStore()
  const text = (name: string) => t(`common:profileEditor.buttons.${name}`)
  const buttonId = (localId: string | null | undefined, way: string) => `${localId}-${way}`

  const move = (position: number, step: -1 | 1) => {
    const button = hotkeys[position]
    if (!button) return
    const to = position + step
    updateHotkeys(hotkeys.toSpliced(position, 1).toSpliced(to, 0, button))
    setHasChanges(true)
    // At the end of its way the button that was pressed is gone.
    const hasEnded = to === (step < 0 ? 0 : hotkeys.length - 1)
    const isUp = step < 0 !== hasEnded
    scrollToWhenReady(buttonId(button.localId, isUp ? 'moveUp' : 'moveDown'), { block: 'nearest' })
  }
  return (
    <>
      {hotkeys.length === 0 ? (
        <EmptyContent>{text('empty')}</EmptyContent>
      ) : (
        <BodyMedium>{text('order')}</BodyMedium>
      )}
      {hotkeys.map(({ localId, displayName }, position) => (
        <Card key={localId}>
          <Icon name="virtualButton" size={32} />
          <Name>{displayName}</Name>
          {ways.map(
            ([way, step]) =>
              hotkeys[position + step] && (
                <QuickButton
                  key={way}
                  id={buttonId(localId, way)}
                  startIcon={way}
                  circle
                  label={t(`common:event.${way}`)}
                  disabled={isPreview}
                  onClick={() => move(position, step)}
                />
              ),
          )}
        </Card>
      ))}
      <UnsavedProfileDialog />
      <SaveFooter />
    </>
  )
}

export const HotkeysPage = () => {
  const { t } = useTranslation()
  return (
    <SectionPage
      title={t('common:profileEditor.buttons.title')}
      description={t('common:profileEditor.buttons.description')}
    >
      <HotkeysEditor />
    </SectionPage>
  )
}
