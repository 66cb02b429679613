import { useTranslation } from 'react-i18next'
import { TinyLabel } from '#renderer/design-system/tiny'

/** A tool is a connector, which brings the assistant tools of others. */
export type ExtensionType = 'skill' | 'tool'

export const extensionTypeVisuals = {
  skill: { icon: 'fileText', variant: 'primary' },
  tool: { icon: 'mcp', variant: 'secondary' },
} as const

/** Says what kind of extension something is. */
export const ExtensionTypeBadge = ({ type }: { type: ExtensionType }) => {
  const { t } = useTranslation()
  return <TinyLabel title={t(`common:extensions.type.${type}`)} {...extensionTypeVisuals[type]} />
}
