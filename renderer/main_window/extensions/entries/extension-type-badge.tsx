import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { TinyLabel } from '#renderer/design-system/tiny'

const feature = { icon: 'joystick', variant: 'accent' } as const

/** How the kinds of extensions look. A tool is a connector, which brings the assistant tools of others. */
export const EXTENSION_TYPE_VISUALS = {
  skill: { icon: 'fileText', variant: 'primary' },
  tool: { icon: 'mcp', variant: 'secondary' },
  feature,
  input: feature,
  build: feature,
  app: feature,
} as const

export type ExtensionType = keyof typeof EXTENSION_TYPE_VISUALS

export const extensionLabelFor = (type: ExtensionType, t: TFunction): string =>
  t(`common:extensions.type.${type}`)

/** Says what kind of extension something is. */
export const ExtensionTypeBadge = ({ type }: { type: ExtensionType }) => {
  const { t } = useTranslation()
  return <TinyLabel title={extensionLabelFor(type, t)} {...EXTENSION_TYPE_VISUALS[type]} />
}
