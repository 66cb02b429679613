import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useAlertsStore } from '#renderer/alerts'
import { Button } from '#renderer/design-system/buttons'
import { SettingsRow } from '#renderer/design-system/settings'
import { invokeFromRenderer } from '#renderer/messaging'
import { fileNameFromPath } from '#shared/files'
import type { DocumentTemplates } from '#shared/settings'
import type { SettingWidgetProps } from '../registry.ts'

const Path = styled.code`
  overflow-wrap: anywhere;
`

const Buttons = styled.div`
  display: flex;
  flex-wrap: wrap;
  justify-content: flex-end;
  gap: 0.5rem;
`

/** The folder that files go to while nobody has chosen another. */
const DEFAULT_FOLDER = '~/Norvanta-Work'

interface PathRowProps extends SettingWidgetProps {
  /** Below it in the texts stand the names of the buttons. */
  texts: string
  note: ReactNode
  /** Without one a folder is chosen. */
  fileExtension?: string
  /** Before the button that chooses. */
  children?: ReactNode
}

const PathRow = ({ definition, value, onChange, texts, note, fileExtension, children }: PathRowProps) => {
  const { t } = useTranslation()
  const title = t(definition.labelKey)
  const choose = async () => {
    try {
      const wanted = fileExtension
        ? ({ kind: 'file', extensions: [fileExtension], isExact: true } as const)
        : ({ kind: 'folder' } as const)
      const [chosen] = await invokeFromRenderer('computer-choose-paths', { title, ...wanted })
      if (chosen) onChange(chosen.path, true)
    } catch (error) {
      console.error(`Failed to select ${definition.id}:`, error)
    }
  }
  return (
    <SettingsRow title={title} description={note}>
      <Buttons>
        {typeof value === 'string' && (
          <Button $size="small" $color="secondary" onClick={() => onChange(null, true)}>
            {t(`${texts}.clearButton`)}
          </Button>
        )}
        {children}
        <Button $size="small" onClick={() => void choose()}>
          {t(`${texts}.selectButton`)}
        </Button>
      </Buttons>
    </SettingsRow>
  )
}

/** Where the assistant works. */
export const AiWorkspaceFolderSetting = (props: SettingWidgetProps) => {
  const { t } = useTranslation()
  const { value } = props
  const texts = 'common:appSettings.aiWorkspace'
  const note =
    typeof value === 'string' ? (
      <>
        {t(`${texts}.current`)}
        <Path>{value}</Path>
      </>
    ) : (
      t(`${texts}.none`)
    )
  return <PathRow {...props} texts={texts} note={note} />
}

/** Where files of the assistant go for which nobody named a place. */
export const AiNewFilesFolderSetting = (props: SettingWidgetProps) => {
  const { t } = useTranslation()
  const folder = typeof props.value === 'string' ? props.value : null
  const texts = 'common:appSettings.aiNewFiles'
  const open = async () => {
    const { ok } = await invokeFromRenderer('workflow-open-path', folder ?? DEFAULT_FOLDER).catch(() => ({
      ok: false,
    }))
    if (!ok) useAlertsStore.getState().showError(t(`${texts}.openError`))
  }
  return (
    <PathRow {...props} texts={texts} note={t(`${texts}.${folder ? 'current' : 'default'}`, { folder })}>
      <Button $size="small" $color="secondary" onClick={() => void open()}>
        {t(`${texts}.openButton`)}
      </Button>
    </PathRow>
  )
}

/** A document of the person's own, whose look new documents take on. */
export const documentTemplateSetting =
  (fileExtension: keyof DocumentTemplates) => (props: SettingWidgetProps) => {
    const { t } = useTranslation()
    const { value } = props
    const texts = 'common:appSettings.documentTemplates'
    const note =
      typeof value === 'string' ? (
        <>
          {t(`${texts}.current`)}
          <Path title={value}>{fileNameFromPath(value)}</Path>
        </>
      ) : (
        t(`${texts}.default`)
      )
    return <PathRow {...props} texts={texts} note={note} fileExtension={fileExtension} />
  }
