import { type ReactNode, useContext, useEffect } from 'react';
import { Link } from 'react-router';
import { DraftStoreContext } from '../editing/DraftStoreContext.ts';
import { releasePlanDrafts } from '../editing/planDrafts.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  /** The closure or POP. */
  readonly ownerId: string;
  readonly isApproved: boolean;
  readonly children?: ReactNode;
}

/** Stands where a plan can be changed with the advanced tools only. */
export function LockedPlan({ projectId, ownerId, isApproved, children }: Props) {
  const { t } = useTexts();
  const drafts = useContext(DraftStoreContext);
  useEffect(() => {
    if (drafts) releasePlanDrafts(drafts, ownerId);
  }, [drafts, ownerId]);
  return (
    <section className="panel stack">
      <p role="status">{t(isApproved ? 'planningFlow.approved' : 'planningFlow.revisionNeeded')}</p>
      {children}
      <Link className="button" to={`/projects/${projectId}/network-planning/advanced`}>
        {t('planningFlow.revision')}
      </Link>
    </section>
  );
}
