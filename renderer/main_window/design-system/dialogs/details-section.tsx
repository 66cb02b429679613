import type { ReactNode } from 'react'
import type { IconName } from '#shared/theme'
import { Icon } from '../icons/index.ts'
import { Article, Details, Subtitle, Summary } from './details-styles.ts'

interface DetailsSectionProps {
  icon?: IconName
  title: ReactNode
  subtitle?: ReactNode
  children?: ReactNode
}

/** Keeps what few people need out of sight until they ask for it. */
export const DetailsSection = ({ icon, title, subtitle, children }: DetailsSectionProps) => (
  <Details>
    <Summary>
      {icon && <Icon name={icon} size={1.25} />}
      <span>{title}</span>
      {subtitle && <Subtitle>{subtitle}</Subtitle>}
    </Summary>
    <Article>{children}</Article>
  </Details>
)
