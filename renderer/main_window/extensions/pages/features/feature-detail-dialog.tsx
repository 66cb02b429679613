import { useTranslation } from 'react-i18next'
import { Navigate, useParams } from 'react-router'
import { ExtensionDetailDialog } from '#renderer/extensions/entries'
import { useWayUp } from '#renderer/navigation'
import { offeredExtensions } from './catalogue.ts'
import { FEATURES_PATH } from './paths.ts'

/** The feature that the address names, with everything about it. */
export const OpenFeature = () => {
  const { t } = useTranslation()
  const close = useWayUp(FEATURES_PATH)
  const { featureId } = useParams()
  const extension = offeredExtensions().find(({ id }) => id === featureId)
  if (!extension) return <Navigate to={FEATURES_PATH} replace />
  const { type, icon, titleKey, descriptionKey, DetailComponent } = extension
  return (
    <ExtensionDetailDialog
      type={type}
      icon={icon}
      provenance="norvanta"
      title={t(titleKey)}
      description={t(descriptionKey)}
      onClose={close}
    >
      <DetailComponent onClose={close} />
    </ExtensionDetailDialog>
  )
}
