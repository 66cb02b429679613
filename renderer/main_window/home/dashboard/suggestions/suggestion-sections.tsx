import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import type { InterestId } from '#shared/devices'
import { launchPanel } from '../launch/launch-panel.ts'
import { LaunchSection } from '../launch/launch-section.tsx'
import { getAllWorkspacePrompts, getFullPromptCatalog } from './prompt-catalogue.ts'
import { SuggestionRotator } from './suggestion-rotator.tsx'

/** Side by side where there is room, with header, suggestions and link of both on the same lines. */
const Pair = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(18rem, 100%), 1fr));
  gap: 1rem;

  & > section {
    display: grid;
    grid-row: span 3;
    grid-template-rows: subgrid;
    row-gap: 0;
  }
`

const icons = { create: 'sparkles', automate: 'ai' } as const

/** How often the suggestions have been opened: each time they are others. */
let visits = 0

/** What the model on this computer can write, and what the assistant can do: requests to finish in the panel. */
export const SuggestionSections = ({ interests }: { interests: readonly InterestId[] }) => {
  const { t } = useTranslation()
  const { color } = useTheme()
  const [turn] = useState(() => visits++)
  const [pools, catalogs] = useMemo(
    () => [getAllWorkspacePrompts(interests), getFullPromptCatalog(interests)],
    [interests],
  )
  return (
    <Pair>
      {(['create', 'automate'] as const).map((name) => (
        <LaunchSection
          key={name}
          title={t(`common:workspace.${name}.title`)}
          description={t(`common:workspace.${name}.description`)}
          icon={icons[name]}
          accent={color[name]}
        >
          <SuggestionRotator
            pool={pools[name]}
            catalog={catalogs[name]}
            turn={turn}
            sectionLabel={t(`common:workspace.${name}.title`)}
            accent={color[name]}
            onLaunch={launchPanel}
          />
        </LaunchSection>
      ))}
    </Pair>
  )
}
