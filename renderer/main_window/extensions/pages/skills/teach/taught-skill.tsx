import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useSearchParams } from 'react-router'
import { RichDialog } from '#renderer/design-system/dialogs'
import { extensionKinds } from '#renderer/extensions/entries'
import { Governed } from '#renderer/extensions/governance'
import { useSkillGenerationStore } from '#renderer/extensions/teaching'
import { type SkillDraft, teachDraftPath } from '#shared/extensions'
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

const DraftReview = ({ draftId, leave }: { draftId: string; leave(): void }) => {
  const { t } = useTranslation()
  const draft = useDraft(draftId)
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
  const navigate = useNavigate()
  const [query] = useSearchParams()
  const draftId = query.get('teachDraft')
  const shown = useRef(new Set<string>())
  useEffect(() => {
    if (draftId) shown.current.add(draftId)
  }, [draftId])

  const leave = async () => {
    // Another recording may have ended while the person was still reading about this one.
    for (const other of shown.current) {
      shown.current.delete(other)
      const isLeft = other !== draftId && (await useSkillGenerationStore.getState().getDraft(other))
      if (isLeft) return navigate(teachDraftPath(other), { replace: true })
    }
    // The way back doesn't lead to what is done.
    return navigate(extensionKinds.skill.path, { replace: true })
  }
  return draftId && <DraftReview key={draftId} draftId={draftId} leave={() => void leave()} />
}
