import { type InterestId, interestIds } from '#shared/devices'
import type { IconName } from '#shared/theme'

const icons: Readonly<Record<InterestId, IconName>> = {
  create_design: 'palette',
  analyze_report: 'presentationChart',
  communicate_collaborate: 'communicate',
  build_develop: 'build',
  game_play: 'game',
  learn_teach: 'library',
  manage_organize: 'clipboard',
  adapt_access: 'wheelchairMotion',
  everything: 'discoball',
}

/** In the order in which people choose; the texts are translation keys. */
export const INTERESTS = interestIds.map((id) => ({
  id,
  icon: icons[id],
  labelKey: `usecases:interests.${id}.label`,
}))

/** The picture of what something is for, from its list of interests; most say more than "everything". */
export const interestIconOf = (ids: readonly string[] | null | undefined): IconName | undefined => {
  const known = interestIds.filter((id) => ids?.some((own) => own.toLowerCase() === id))
  const [first] = known
  return first && icons[first]
}
