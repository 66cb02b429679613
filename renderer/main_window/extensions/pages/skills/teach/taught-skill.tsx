import { useCallback, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useSearchParams } from 'react-router'
import { RichDialog } from '#renderer/design-system/dialogs'
import { Governed } from '#renderer/extensions/governance'
import { useSkillGenerationStore } from '#renderer/extensions/teaching'
import type { SkillDraft } from '#shared/extensions'
import { SKILLS_PATH } from '../paths.ts'
import { TeachSkillDialog } from './teach-skill-dialog.tsx'

/** Undefined until it is known, null when there is none. */
const useDraft = (draftId: string): SkillDraft | null | undefined => {
  const [draft, setDraft] = useState<SkillDraft | null>()
  useEffect(() => {
    let isShown = true
    useSkillGenerationStore
      .getState()
      .getDraft(draftId)
      .catch(() => null)
      .then((found) => isShown && setDraft(found))
    return () => {
      isShown = false
    }
  }, [draftId])
  return draft
}

const DraftReview = ({ draftId }: { draftId: string }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const draft = useDraft(draftId)
  // The way back doesn't lead to what is done.
  const leave = useCallback(() => void navigate(SKILLS_PATH, { replace: true }), [navigate])
  const discard = () => {
    void useSkillGenerationStore.getState().discard(draftId)
    leave()
  }
  if (draft)
    return (
      <Governed extensionType="skill" onClose={discard}>
        <TeachSkillDialog draft={draft} onClose={discard} />
      </Governed>
    )
  // It takes no time to get: a dialog that changes at once would only flicker.
  if (draft === undefined) return null
  return (
    <RichDialog
      open
      title={t('common:skills.teach.heading')}
      description={t('common:skills.teach.notFound')}
      confirmButtonText={t('common:skills.teach.backToSkills')}
      onConfirm={leave}
      onClose={leave}
    />
  )
}

/** Stands above the skills while a new one is to be reviewed, which the route names. */
export const TaughtSkill = () => {
  const [query] = useSearchParams()
  const draftId = query.get('teachDraft')
  return draftId && <DraftReview key={draftId} draftId={draftId} />
}
