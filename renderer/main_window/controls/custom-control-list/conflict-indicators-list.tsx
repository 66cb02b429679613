import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { dictationRoute, editorRoute, keyBindingsRoute } from '#renderer/controls/profile-editor'
import { Button } from '#renderer/design-system/buttons'
import { DetailsSection } from '#renderer/design-system/dialogs'
import { Icon } from '#renderer/design-system/icons'
import { borderRadius } from '#shared/theme'
import type { ControlConflict } from './use-control-conflicts.ts'

const Warning = styled.div`
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.banner.warning.background};

  details,
  article {
    border-color: ${({ theme }) => theme.banner.warning.icon};
    color: ${({ theme }) => theme.banner.warning.text};
  }

  p {
    font-size: 0.9375rem;
    line-height: 1.4;
  }
`

const Lines = styled.ul`
  display: flex;
  flex-direction: column;
  margin: 0;
  padding: 0;
  list-style: none;
`

const Line = styled.li`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0 0.5rem;
  font-size: 0.9375rem;
`

const Profile = styled(Button).attrs({ $color: 'text' })`
  min-height: 2.5rem;
  color: inherit;
  text-decoration: underline;
  overflow-wrap: anywhere;
`

const routes = { macro: editorRoute, key: keyBindingsRoute, dictationCommand: dictationRoute }

/** The page of the profile that uses the phrase, where it scrolls to what has it. */
const placeOf = ({ profileSource, profileId, macroOrKeyId }: ControlConflict): string =>
  routes[profileSource](profileId) +
  (macroOrKeyId ? `?${new URLSearchParams({ scrollToId: macroOrKeyId })}` : '')

/** Warns of phrases that profiles use too, and leads to where these are changed. */
export const ConflictIndicatorsList = ({ data }: { data: readonly ControlConflict[] }) => {
  const { t } = useTranslation()
  const text = (name: string) => t(`common:customControls.conflictIndicators.${name}`)
  if (data.length === 0) return null
  // Somebody's phrase may hold whatever the translations use as marks.
  const [before, , after] = text('line').split(/<\/?strong>/)
  return (
    <Warning>
      <DetailsSection icon="warningTriangle" title={`${text('warning')}${text('title')}`}>
        <p>{t('common:profile.conflictIndicators.customControlsDescription')}</p>
        <Lines>
          {data.map((conflict) => {
            const { controlId, value, profileId, profileSource, profileName, macroOrKeyId } = conflict
            return (
              <Line key={[controlId, value, profileId, profileSource, macroOrKeyId].join(' ')}>
                <Icon name="voiceControl" size={1.25} />
                <span>
                  {before}
                  <strong> {value} </strong>
                  {after}
                </span>
                <Profile to={placeOf(conflict)}>{profileName}</Profile>
              </Line>
            )
          })}
        </Lines>
      </DetailsSection>
    </Warning>
  )
}
