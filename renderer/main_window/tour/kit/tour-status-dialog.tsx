import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Dialog } from '#renderer/design-system/kit'
import { useTourStore } from '../store/index.ts'
import { DialogBody } from './tour-dialog.tsx'
import { TourProgressHeader } from './tour-progress-header.tsx'

/** Says in the main window that the tour goes on in the panel. */
export const TourStatusDialog = () => {
  const { t } = useTranslation()
  const titleId = useId()
  const isElsewhere = useTourStore(
    ({ steps, stepIndex, source }) => steps[stepIndex] && steps[stepIndex].targetWindow !== source,
  )
  if (!isElsewhere) return null
  return (
    <Dialog open maxWidth="xs" fullWidth aria-labelledby={titleId}>
      <DialogBody>
        <TourProgressHeader />
        <h2 id={titleId}>{t('tour:tour.statusDialog')}</h2>
      </DialogBody>
    </Dialog>
  )
}
