import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { MixinFocusVisible } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { Tooltip } from '#renderer/design-system/kit'
import type { GenAIModelConfig } from '#shared/cloud'
import { supportedImageFormatLabels } from '#shared/files'
import type { IconName } from '#shared/theme'

const Icons = styled.span`
  display: inline-flex;
  gap: 0.375rem;
  padding: 0.25rem;
  border-radius: 0.25rem;
  ${MixinFocusVisible}
`

const Line = styled.span`
  display: block;
`

const TEXTS = 'common:textGeneration.edit.modelSelection.features'

/** What a model can do, as icons with an explanation. */
export const ModelFeatures = ({ model }: { model: GenAIModelConfig }) => {
  const { t } = useTranslation()
  const features: readonly (readonly [IconName, string] | false)[] = [
    ['textT', t(`${TEXTS}.text`)],
    model.supportsVisionInput === true && [
      'iosPhotos',
      t(`${TEXTS}.images`, { formats: supportedImageFormatLabels.join(', ') }),
    ],
    model.supportsTools === true && ['tools', t(`${TEXTS}.tools`)],
  ]
  const present = features.filter((feature) => feature !== false)
  const title = t(`${TEXTS}.label`)
  const lines = [
    ...present.map(([, label]) => label),
    ...(model.supportsVisionInput ? [] : [t(`${TEXTS}.noImages`)]),
  ]
  const explanation = (
    <>
      <strong>{title}</strong>
      {lines.map((line) => (
        <Line key={line}>{line}</Line>
      ))}
    </>
  )
  return (
    <Tooltip text={explanation}>
      <Icons role="img" tabIndex={0} aria-label={`${title}: ${lines.join('. ')}`}>
        {present.map(([icon]) => (
          <Icon key={icon} name={icon} size={14} />
        ))}
      </Icons>
    </Tooltip>
  )
}
