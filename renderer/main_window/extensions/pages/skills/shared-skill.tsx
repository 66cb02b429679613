import { Navigate, useParams } from 'react-router'
import { extensionKinds } from '#renderer/extensions/entries'
import { useExtensionGovernance } from '#renderer/extensions/governance'
import { useAgentSkillsRemoteStore, usePublication } from '#renderer/extensions/registry'
import { useSkillsStore } from '#renderer/extensions/stores'
import { useWayUp } from '#renderer/navigation'
import type { SkillSummary } from '#shared/extensions'
import { ShareExtension } from '../sharing/share-extension.tsx'

const ShareSkill = ({ skill }: { skill: SkillSummary }) => {
  const { publishSkill, withdrawSkill } = useAgentSkillsRemoteStore.getState()
  return (
    <ShareExtension
      kind="skill"
      item={skill}
      publication={usePublication('skill', skill)}
      governance={useExtensionGovernance('skill')}
      share={(metadata) => publishSkill(skill, metadata)}
      withdraw={() => withdrawSkill(skill)}
      onClose={useWayUp(extensionKinds.skill.path)}
    />
  )
}

/** Shares the skill that the route names. */
export const SharedSkill = () => {
  const { skillId } = useParams()
  const skill = useSkillsStore(({ skills }) => skills.find(({ id }) => id === skillId))
  const isLoaded = useSkillsStore((state) => state.isLoaded)
  if (skill) return <ShareSkill skill={skill} />
  return isLoaded && <Navigate replace to={extensionKinds.skill.path} />
}
