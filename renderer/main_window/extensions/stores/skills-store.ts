import { useEffect, useMemo } from 'react'
import { create } from 'zustand'
import { latestList, onRendererEvent, requestTo } from '#renderer/messaging'
import type { SignOutStep } from '#renderer/session'
import type { SkillSummary } from '#shared/extensions'

/** They change the library alone; the list comes anew once the main process says so. */
const requests = {
  createSkill: requestTo('skills-create'),
  updateSkill: requestTo('skills-update'),
  disableSkills: requestTo('skills-disable'),
  duplicateSkill: requestTo('skills-duplicate'),
  deleteSkill: requestTo('skills-delete'),
  importSkill: requestTo('skills-import'),
  saveArchive: requestTo('skills-save-archive'),
  revealSkill: requestTo('skills-open-folder'),
  getBody: requestTo('skills-body'),
  listFiles: requestTo('skills-files'),
  pickFiles: requestTo('skills-pick-files'),
  addFile: requestTo('skills-add-file'),
  addFileContents: requestTo('skills-add-file-contents'),
  deleteFile: requestTo('skills-delete-file'),
  openFile: requestTo('skills-open-file'),
  exportBundle: requestTo('skills-export'),
  installFromUrl: requestTo('skills-install-from-url'),
  setRemoteMeta: requestTo('skills-set-remote-meta'),
}

type SkillsState = typeof requests & {
  skills: readonly SkillSummary[]
  /** A first answer has arrived, or failed to. */
  isLoaded: boolean
  load(): Promise<void>
}

/** The skills of the person who is signed in, as the main process keeps them. */
export const useSkillsStore = create<SkillsState>()((set) => {
  const list = latestList(requestTo('skills-list'))
  return {
    ...requests,
    skills: [],
    isLoaded: false,
    async load() {
      const latest = await list()
      if (latest) set({ ...(latest.answer && { skills: latest.answer }), isLoaded: true })
    },
  }
})

/** Keeps the list in step with the library as long as something shows it. */
export const useSkillsSync = (): void =>
  useEffect(() => {
    const { load } = useSkillsStore.getState()
    void load()
    return onRendererEvent('skills-changed', () => void load())
  }, [])

export const useEnabledSkills = (): readonly SkillSummary[] => {
  const skills = useSkillsStore((state) => state.skills)
  return useMemo(() => skills.filter(({ enabled }) => enabled), [skills])
}

/** The next user's skills are another list. */
export const skillsSignOut: SignOutStep = {
  name: 'skills',
  forget: () => useSkillsStore.setState({ skills: [], isLoaded: false }),
}
