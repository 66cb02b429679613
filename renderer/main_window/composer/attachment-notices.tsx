import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { PanelAttachment } from '#renderer/context'
import { Notice } from '#renderer/design-system/notices'
import { invokeFromRenderer } from '#renderer/messaging'
import { useLocalSettingsStore } from '#renderer/settings'
import { useWorkflowImageInputCapability } from '#renderer/workflow/run'
import { isImageFilePath } from '#shared/files'

interface AttachmentNoticeProps {
  attachments: readonly PanelAttachment[]
}

/** The assistant's model can't look at the pictures. */
export const ImageInputNotice = ({ attachments }: AttachmentNoticeProps) => {
  const { t } = useTranslation()
  const capability = useWorkflowImageInputCapability()
  const count = attachments.filter(({ kind, path }) => kind === 'file' && isImageFilePath(path)).length
  if (count === 0 || !capability || capability.supported) return null
  const { reason, modelSupportsImages } = capability
  // It will, as soon as it is there.
  if (reason === 'model-not-loaded' && modelSupportsImages) return null
  const name = reason === 'projector-missing' ? 'imagesUnavailableProjector' : 'imagesUnavailableModel'
  return <Notice>{t(`common:microphone.context.${name}`, { count })}</Notice>
}

/** The assistant may open nothing outside of its folder. */
export const AttachmentsOutsideWorkspaceNotice = ({ attachments }: AttachmentNoticeProps) => {
  const { t } = useTranslation()
  const folder = useLocalSettingsStore(({ draft }) =>
    draft.restrictAiToFolder ? draft.aiWorkspaceFolder : null,
  )
  const [outside, setOutside] = useState<readonly string[]>([])
  useEffect(() => {
    let isWanted = true
    const paths = attachments.map(({ path }) => path)
    const found =
      folder && paths.length > 0 ? invokeFromRenderer('computer-paths-outside', paths, folder) : []
    Promise.resolve(found).then(
      (answer) => isWanted && setOutside(answer),
      () => undefined,
    )
    return () => {
      isWanted = false
    }
  }, [attachments, folder])
  if (outside.length === 0) return null
  const setting = t('common:appSettings.aiWorkspace.restrictQuestion')
  const values = { count: outside.length, folder, setting }
  return <Notice>{t('common:microphone.context.attachmentsOutsideWorkspace', values)}</Notice>
}
