import { useEffect, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useSolidWindow } from '#renderer/composer'
import { useAccessibilityStore } from '#renderer/controls/accessibility'
import { MenuPopover } from '#renderer/design-system/kit'
import { Note } from '#renderer/design-system/notices'
import { TinyButton } from '#renderer/design-system/tiny'
import { invokeFromRenderer, useAnswer } from '#renderer/messaging'
import { BackgroundContentList } from './background-content-list.tsx'

const Row = styled.div`
  display: flex;
`

/** As wide as what it belongs to. */
const List = styled(MenuPopover)`
  width: var(--trigger-width);
`

/** There while texts are kept that found no place to be typed. */
export const BackgroundContentBadge = () => {
  const { t } = useTranslation()
  const row = useRef<HTMLDivElement>(null)
  const listId = useId()
  const count = useAccessibilityStore((state) => state.backgroundTypedEntries.length)
  const isCapturing = useAccessibilityStore((state) => state.openBackgroundEntryId !== null)
  const [isWanted, setIsWanted] = useState(false)
  const isOpen = isWanted && count > 0
  useSolidWindow(isOpen)
  useEffect(() => {
    if (count === 0) setIsWanted(false)
  }, [count])

  const isUnstored = useAnswer('begun-storage-changed', () => invokeFromRenderer('begun-is-unstored'))

  if (count === 0) return null
  const title = t('common:backgroundCapture.title')
  return (
    <>
      <Row ref={row}>
        <TinyButton
          icon="keyboard"
          title={title}
          value={count}
          endIcon={isOpen ? 'collapseArrow' : 'expandArrow'}
          variant={isCapturing ? 'accent' : 'diminished'}
          tooltip={t(`common:backgroundCapture.${isCapturing ? 'capturing' : 'tooltip'}`)}
          tooltipPlacement="top"
          aria-haspopup="dialog"
          aria-expanded={isOpen}
          aria-controls={isOpen ? listId : undefined}
          onClick={() => setIsWanted(!isOpen)}
        />
        <List
          triggerRef={row}
          isOpen={isOpen}
          onOpenChange={setIsWanted}
          isNonModal
          shouldCloseOnInteractOutside={(element) => !row.current?.contains(element)}
          placement="bottom start"
          containerPadding={8}
          offset={4}
        >
          <BackgroundContentList id={listId} label={title} onClearAll={() => setIsWanted(false)} />
        </List>
      </Row>
      {isUnstored && <Note>{t('common:backgroundCapture.notStored')}</Note>}
    </>
  )
}
