import { useTranslation } from 'react-i18next'
import { Navigate, useNavigate, useParams } from 'react-router'
import { ExtensionDetailDialog } from '#renderer/extensions/entries'
import { offeredExtensions } from './catalogue.ts'
import { FEATURES_PATH } from './paths.ts'

/** The feature that the address names, with everything about it. */
export const OpenFeature = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { featureId } = useParams()
  const extension = offeredExtensions().find(({ id }) => id === featureId)
  if (!extension) return <Navigate to={FEATURES_PATH} replace />
  const { type, icon, titleKey, descriptionKey, DetailComponent } = extension
  const close = () => void navigate(FEATURES_PATH)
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
