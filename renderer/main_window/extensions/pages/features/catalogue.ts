import type { ComponentType } from 'react'
import type { ExtensionType } from '#renderer/extensions/entries'
import type { IconName } from '#shared/theme'
import { AutomateHttpServerCard } from './automation-api/automate-http-server-card.tsx'
import { AutomateHttpServerDetail } from './automation-api/automate-http-server-detail.tsx'

/** A feature of Norvanta itself that people switch on where they need it. */
export interface FeatureExtension {
  readonly id: string
  readonly categoryId: string
  readonly type: ExtensionType
  readonly icon: IconName
  readonly titleKey: string
  readonly descriptionKey: string
  /** Further words by which it is found, in small letters. */
  readonly keywords: readonly string[]
  readonly CardComponent: ComponentType<FeatureCardProps>
  /** What its dialog shows. */
  readonly DetailComponent: ComponentType
}

export interface FeatureCardProps {
  readonly extension: FeatureExtension
  readonly onSelect: () => void
}

/** In the order in which they are shown. */
export const EXTENSION_CATEGORIES = [
  { id: 'buildExtend', labelKey: 'common:extensions.features.category.buildExtend' },
] as const

/** An entry is listed once there is something to open. */
export const EXTENSIONS: readonly FeatureExtension[] = [
  {
    id: 'automate-http-server',
    categoryId: 'buildExtend',
    type: 'build',
    icon: 'terminal',
    titleKey: 'common:extensions.automateHttpServer.title',
    descriptionKey: 'common:extensions.automateHttpServer.description',
    keywords: ['automate', 'api', 'integration', 'http', 'localhost', 'developer', 'evaluation'],
    CardComponent: AutomateHttpServerCard,
    DetailComponent: AutomateHttpServerDetail,
  },
]
