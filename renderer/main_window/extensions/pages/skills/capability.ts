import type { TFunction } from 'i18next'
import type { SkillSummary } from '#shared/extensions'
import type { IconName } from '#shared/theme'

interface Capability {
  icon: IconName
  title: string
  tooltip: string
}

/** Tells how much a skill may do on the computer, at most. */
export const capabilityOf = (
  { hasScripts, hasReferences }: Pick<SkillSummary, 'hasScripts' | 'hasReferences'>,
  areScriptsDisabled: boolean,
  t: TFunction,
): Capability => {
  const texts = (kind: 'script' | 'reference' | 'basic', ...more: (string | false)[]) => ({
    title: t(`common:skills.capability.${kind}.label`),
    tooltip: [t(`common:skills.capability.${kind}.tooltip`), ...more].filter(Boolean).join(' '),
  })
  if (hasScripts)
    return {
      icon: 'code',
      ...texts(
        'script',
        hasReferences && t('common:skills.capability.alsoReferences'),
        areScriptsDisabled && t('common:skills.capability.scriptsOff'),
      ),
    }
  return hasReferences ? { icon: 'library', ...texts('reference') } : { icon: 'idea', ...texts('basic') }
}
