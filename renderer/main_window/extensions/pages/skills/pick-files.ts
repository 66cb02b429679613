import { useSkillsStore } from '#renderer/extensions/stores'
import { publish } from '#shared/events'
import { MAX_SKILL_FILE_SIZE, type SkillFileKind } from '#shared/extensions'
import { i18n } from '#shared/localization'

const MEGABYTE = 1024 * 1024

/** Has the person choose files for a skill, and names those that are too large for one. */
export const pickSkillFiles = async (kind: SkillFileKind): Promise<readonly string[]> => {
  const { paths, tooLarge } = await useSkillsStore.getState().pickFiles(kind)
  if (tooLarge.length > 0)
    publish('alertError', {
      message: i18n.t('common:skills.files.tooLarge', {
        files: tooLarge.join(', '),
        size: MAX_SKILL_FILE_SIZE / MEGABYTE,
      }),
    })
  return paths
}
