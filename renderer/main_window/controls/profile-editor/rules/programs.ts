import { editorRoute } from '../editor-routes.ts'
import type { ConflictIndicator, RuleInput } from '../records.ts'

/** The element that shows one of the associated programs. */
export const associatedProgramId = (position: number): string => `${position}_associated_program_field`

export const getDuplicateAssociatedPrograms = ({
  associatedPrograms,
  profileId,
}: Pick<RuleInput, 'associatedPrograms' | 'profileId'>): ConflictIndicator[] => {
  const names = new Set<string>()
  return associatedPrograms.flatMap((program, position) => {
    const name = program.toLowerCase()
    const isKnown = names.has(name)
    if (name) names.add(name)
    return isKnown
      ? [
          {
            key: 'DuplicateAssociatedProgramsName',
            displayString: program,
            scrollID: associatedProgramId(position),
            pageLink: editorRoute(profileId),
          },
        ]
      : []
  })
}
